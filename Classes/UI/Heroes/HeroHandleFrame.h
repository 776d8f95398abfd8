// The window in which a hero learns from books, for his level or for his skill. The player can also buy him
// another star here.
#pragma once

#include <array>
#include <cstdint>

#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/ScreenTabs.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Heroes/BookFeeder.h"

class Hero;
struct BookLesson;
struct BookProgress;

class HeroHandleFrame : public FormBase, public Refreshable {
public:
    HeroHandleFrame();
    static HeroHandleFrame* Instance() { return single<HeroHandleFrame>(); }

    // Opens the window. Its back button leads to `caller`; if that is null, to the hero's page.
    void goShow(uint32_t hero, E_HeroHandle mode, BaseFrame* caller = nullptr);
    void ShowFor(const ScreenTarget& target) override;  // `target.tab` is an `E_HeroHandle`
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
    Hero* hero() const;  // null if the player doesn't have him any more
    // The open lesson, and how far the hero is in it, with the experience from the `chosen` books.
    const BookLesson& lesson() const;
    BookProgress progress(int64_t chosen = 0) const;
    void learned(E_HeroHandle mode);  // updates the lesson if it is the open one
    void showLesson();
    void changeTab(int tab);  // marks the tab
    void _tabBtnClick(D_Control* tab);
    void _heroesClick(D_Control*);  // opens the hero's lessons from other heroes
    void _backClick(D_Control*);

    // --- Books
    // The experience that the hero gets from an item; 0 if he can't use it, or the player has none.
    int valueOf(uint16_t item) const;
    void btnUpgradeClick(D_Control*);  // gives the chosen books, but asks first if one is precious

    // --- The hero's level or skill, now and after the chosen books
    void ShowHeroInfo();
    void showProgress();

    // --- Stars
    bool needsStar() const;      // whether the hero's next step is another star
    void _updateBtnUpgradeUI();  // shows the button that gives books, unless the hero needs a star
    void _refreshBottomUI();     // shows the shelf, or if the hero needs a star, its price
    void _refreshPromotionUI();  // shows the price of a star
    void btnPromotionClick(D_Control* button);  // buys the star

    uint32_t m_hero = 0;
    // Locked while another star is requested.
    RequestLock m_lock{[this] {
        if (IsShow() && !m_lock.isTaken()) _initData();
    }};
    E_HeroHandle m_mode = HandleExp;
    BookFeeder m_books;
    Effects m_effects;
    Effects m_learned;  // on a book that was read; plays on while the page is updated
    std::array<D_Canvas*, 2> m_views{}, m_tabs{};  // the lessons' views and tabs, by `E_HeroHandle`
    D_Canvas* m_view = nullptr;                    // the view of the open lesson
    // `m_choice`: the shelf with books. `m_promotion`: a star's price, which replaces it if needed.
    D_Canvas *m_choice = nullptr, *m_promotion = nullptr;
};
