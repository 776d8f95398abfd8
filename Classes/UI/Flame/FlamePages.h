// The pages of the flame's window, except that on which the player chooses a hero: it is in FlameHeroes.h.
#pragma once

#include <cstdint>

#include "Classes/Net/NetCenter/FlameMessages.h"
#include "Classes/UI/Base/Pager.h"
#include "Classes/UI/Guild/GuildLook.h"

class FlameFrame;
struct T_HeroInfo;

enum E_FlameFrameTab {
    FlameOverview = 1,
    FlameGrabList = 2,
    FlameDefendList = 3,
    FlameGrab = 4,    // choose a hero who steals from another flame
    FlameDefend = 5,  // choose a hero who stops a thief
    FlameRecords = 6,
};

class FlamePage {
public:
    virtual ~FlamePage() = default;
    virtual void attach(FlameFrame* frame) = 0;  // called when the window is built
    virtual void setText() {}
    virtual void reset() {}                  // called when the window opens
    virtual void open() {}                   // called when the player turns to the page, before `refresh`
    virtual void refresh() {}                // updates everything but the lists
    virtual void update(int /*seconds*/) {}  // called once a second while the page is open
    virtual bool isList() const { return false; }  // above lists, the window shows the player's guild
    void show(bool shown) { m_page->setVisible(shown); }

protected:
    FlameFrame* m_frame = nullptr;
    D_Canvas* m_page = nullptr;  // null until the window opens for the first time
};

class FlameOverviewPage : public FlamePage {
public:
    void attach(FlameFrame* frame) override;
    void setText() override;
    void open() override;
    void refresh() override;
    void update(int) override { refresh(); }
    void stop() { m_banner.stop(); }  // stops the banner's glow

private:
    BannerView m_banner;
};

// A list that arrives in parts of ten rows. It is filled even if another page of the window is open by now,
// since the player can return to it.
class FlameListPage : public FlamePage {
public:
    void reset() override { m_pager.forget(); }
    void open() override { m_pager.ask(m_pager.page()); }
    bool isList() const override { return true; }
    int part() const { return m_pager.page(); }  // which part is listed; the first is 0

protected:
    D_ListBox* m_list = nullptr;
    Pager m_pager;
};

class FlameGuildsPage : public FlameListPage {
public:
    void attach(FlameFrame* frame) override;
    void reset() override;
    void AppendRankInfo(const MSG_RESP_FLAME_RANK& m);

private:
    void listOnlyHigh(bool onlyHigh);

    bool m_onlyHigh = false;  // whether only guilds with high flames are listed
};

class FlameThievesPage : public FlameListPage {
public:
    void attach(FlameFrame* frame) override;
    void setText() override;
    void update(int seconds) override;
    void AppendDefendInfo(const MSG_RESP_FLAME_DEFEND_LIST& m);

private:
    void showThieves();

    MSG_RESP_FLAME_DEFEND_LIST m_thieves{};  // the thieves who are listed
};

class FlameRecordsPage : public FlameListPage {
public:
    void attach(FlameFrame* frame) override;
    void setText() override;
    void AppendFlameRecordInfo(const MSG_RESP_FLAME_RECORD& m);
};

// Shows how far a hero has come: his portrait moves along the bar. `kind` is null for unknown heroes.
void showWay(D_Canvas* row, const T_HeroInfo* kind, int travelled, int total);
