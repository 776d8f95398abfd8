// The guild's flame: its reward, other guilds from whose flames the player can steal, thieves whom he can
// stop, and a ranking of the members who have stolen, or have stopped thieves, most often. On a separate
// page, the player chooses the hero who steals or who stops a thief. Each page has a class of its own.
#pragma once

#include <array>

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Flame/FlameHeroes.h"
#include "Classes/UI/Flame/FlamePages.h"

class FlameFrame : public FormBase {
public:
    FlameFrame() : FormBase("Flame.xml") {}
    static FlameFrame* Instance() { return single<FlameFrame>(); }

    // `page`: one that has a tab. `caller`: the window to return to, or null.
    void Show(E_FlameFrameTab page, FormBase* caller);
    void Show() override { Show(FlameOverview, nullptr); }
    void ShowFrame() override;
    void Close(bool animated = false) override;

    void Reflash();                   // updates everything but the lists
    void Update(float seconds);       // called once a second
    void open(E_FlameFrameTab page);  // pages without a tab are only opened by `heroes`
    bool isOn(E_FlameFrameTab page) const { return IsShow() && m_page == page; }

    FlameGuildsPage guilds;
    FlameThievesPage thieves;
    FlameRecordsPage records;
    FlameHeroesPage heroes;

protected:
    void _initUI() override;
    void _setText() override;
    void _doClose() override;

private:
    FlamePage& page();  // the page that is open
    void tapTab(int tab);
    void back();
    void showOwnGuild();

    FlameOverviewPage m_overview;
    const std::array<FlamePage*, 5> m_pages{&m_overview, &guilds, &thieves, &records, &heroes};
    E_FlameFrameTab m_page = FlameOverview;
    TabStrip m_tabs;
};
