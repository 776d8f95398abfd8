// The window of the player's heroes, with three views: the list, everything about one hero, and his lessons
// from other heroes. Each page has a class of its own; this one has the shown hero, and functions that open
// the window.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

#include "Classes/Platform/base/ScreenTabs.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/HeroFate/FateUpgradePanel.h"
#include "Classes/UI/Heroes/HeroBasePage.h"
#include "Classes/UI/Heroes/HeroDevourPage.h"
#include "Classes/UI/Heroes/HeroFigurePanel.h"
#include "Classes/UI/Heroes/HeroListPage.h"
#include "Classes/UI/Heroes/HeroSources.h"
#include "Classes/UI/Runes/HeroPosyPage.h"
#include "Classes/UI/SoulArms/HeroSoulArmsPage.h"

class Hero;

class HeroFrame : public FormBase, public Refreshable {
public:
    HeroFrame();
    static HeroFrame* Instance();

    // Without a Calling Bell, only tells the player that he needs one.
    void Show() override;
    void ShowFor(const ScreenTarget& target) override;
    void ChangeTab(E_HeroFrameTab tab);
    // Updates the page about a hero, or his lessons. If he was removed, the list opens.
    void Refresh() override;
    void Update();  // once a second
    void LoadFrame() override { m_lessons.update(); }

    // --- Opening it for a hero
    void ShowHeroInfo(const Hero* hero);        // the window has to be open
    void DirectShowHeroInfo(const Hero* hero);  // for other screens; does nothing while the window is open
    void ShowHeroTalentInfo(const Hero* hero);  // opens the panel with the hero's talents
    // Opens the lessons of the hero who was shown last, or else of the first hero in the list.
    void ShowHeroDevour();
    void DirectShowHeroDevour(const Hero* hero);  // does nothing while the window is open
    // Opens a hero's verse. Without an argument, that of the best hero who can have one; returns false if
    // there is none, or if the player can't write verses yet.
    bool ShowHeroPosy();
    void ShowHeroPosy(const Hero* hero) { showPage(hero, PageInscriptions); }
    void DirectShowHeroInfo_SoulArms(const Hero* hero) { showPage(hero, PageSoulArms); }
    void SetReturnFrame(BaseFrame* frame) { m_return = frame; }  // the screen to which the back button leads

    // --- Answers of the server, for the page that is open
    void MainCanvas_AddHeroGrid();  // called when the player has more places for heroes
    void RespActiveTalent(uint32_t hero, int kind, bool success);  // `kind`: an `E_TalentSkill`
    void ReflashPetList();                                         // updates the panel of the hero's pet
    void RespInlayHeroPosy(const MSG_RESP_INLAYHEROPOSY& answer);
    void RespHeroFateUpgrade(const MSG_RESP_HEROFATE_UPGRADE& answer);
    void DoReqUpgrade(bool credits) { m_fate.DoReqUpgrade(credits); }  // upgrades the hero's fate
    void ReflashItem();                                                // items have changed

    // --- The open lessons: as `HeroDevourPage`
    void choose(uint32_t teacher) { m_lessons.choose(teacher); }
    void DevourHeros() { m_lessons.DevourHeros(); }

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control* control) override;
    void _doClose() override;

private:
    // The pages about one hero. Their tabs have these numbers as tags.
    enum Page { PageBase = 0, PageInscriptions = 1, PageSoulArms = 2, PageFate = 3 };
    static constexpr size_t PageCount = PageFate + 1;

    Hero* hero() const;  // the hero who was shown last; null: none
    bool open();
    bool isOn(Page page) const { return IsShow() && m_tab == HeroTabInfo && m_page == page; }
    void goBack();
    void leaveLessons();  // leads to the screen of `SetReturnFrame`, or to the hero's page

    // Opens the window on a page about a hero.
    void showPage(const Hero* hero, Page page);
    // Opens a page about the hero who is shown.
    void _HeroInfo_ChangeTab(Page page);
    // `Keep`: what the player has opened on a page stays open.
    static constexpr bool Anew = false, Keep = true;
    void _showHeroInfo(bool keep);  // `Anew` also opens the first page
    void refreshPage(bool keep);
    void _refreshFateUpgrade(const Hero& hero, bool keep);
    void _showAddMoreAttribute();  // shows what adds to the hero's values
    void goToSource(HeroSource source);
    void showTabs();
    void _tabBtnClick(D_Control* tab);

    E_HeroFrameTab m_tab = HeroTabList;
    Page m_page = PageBase;
    uint32_t m_hero = 0;  // id of the hero who was shown last
    engine::Weak<BaseFrame> m_return;
    Effects m_effects;
    std::array<D_Canvas*, PageCount> m_tabs{};  // the tabs of the pages about a hero, or of the lessons
    D_Canvas* m_info = nullptr;                 // the view with everything about one hero

    HeroListPage m_list;
    HeroDevourPage m_lessons;
    HeroFigurePanel m_figure;
    HeroBasePage m_base;
    HeroPosyPage m_posy;
    HeroSoulArmsPage m_soulArms;
    FateUpgradePanel m_fate;
    HeroSourcesPanel m_sources;
};
