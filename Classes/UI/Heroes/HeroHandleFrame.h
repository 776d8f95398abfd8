// The window in which a hero learns from books, for his level or for his skill. The player can also buy him
// another star here.
#pragma once

#include <array>

#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/ScreenTabs.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Heroes/BookFeeder.h"

class Hero;

class HeroHandleFrame : public FormBase, public Refreshable {
public:
    HeroHandleFrame();
    static HeroHandleFrame* Instance() { return single<HeroHandleFrame>(); }

    // Opens the window. Its back button leads to `from`; if that is null, to the hero's page.
    void goShow(uint32_t hero, E_HeroHandle mode, BaseFrame* from = nullptr);
    void ShowFor(const ScreenTarget& target) override;
    // Gives the chosen books to the hero.
    void DevourItemForHero();

    void Refresh() override { learned(m_mode); }

    // --- Answers of the server
    void RespUpgradeHeroExp() { learned(HandleExp); }
    void RespUpgradeHeroSkillExp() { learned(HandleSkill); }
    void RespUpgradeHeroStar();
    void RefreshReqUpgradeHeroStar();  // called when a star was requested: the button is disabled

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control* control) override;

private:
    Hero* hero() const;
    void learned(E_HeroHandle mode);
    void showLesson();
    void changeTab(int tab);
    void _tabBtnClick(D_Control* tab);
    void _heroesClick(D_Control*);
    void _backClick(D_Control*);

    // --- Books
    int valueOf(uint16_t item) const;  // experience from an item, or 0
    void btnUpgradeClick(D_Control*);

    // --- The hero's level or skill, now and after the chosen books
    void ShowHeroInfo();
    void showProgress();

    // --- Stars
    bool needsStar() const;  // whether the hero's next step is another star
    void _updateBtnUpgradeUI();
    void _refreshBottomUI();
    void _refreshPromotionUI();
    void btnPromotionClick(D_Control* button);

    uint32_t m_hero = 0;
    RequestLock m_lock{[this] {
        if (IsShow() && !m_lock.isTaken()) _initData();
    }};
    E_HeroHandle m_mode = HandleExp;
    BookFeeder m_books;
    BaseFrame* m_return = nullptr;
    Effects m_effects;
    std::array<D_Canvas*, 2> m_views{}, m_tabs{};
    D_Canvas *m_view = nullptr, *m_choice = nullptr, *m_promotion = nullptr;
};
