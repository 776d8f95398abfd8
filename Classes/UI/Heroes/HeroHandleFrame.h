// The window in which a hero learns from books, for his level or for his skill. Once he has reached the limit
// of his stars, the player can buy him another star here.
#pragma once

#include <array>
#include <vector>

#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Heroes/BookFeeder.h"
#include "Classes/UI/Heroes/HeroBars.h"

class Hero;
struct T_ItemInfo;

enum E_HeroHandle { HandleExp = 0, HandleSkill = 1 };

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
    void changeTab(int tab);
    void _tabBtnClick(D_Control* tab);
    void _heroesClick(D_Control*);
    void _backClick(D_Control*);

    // --- Books
    int valueOf(uint16_t item) const;  // experience from an item; 0: the hero can't use it
    int64_t room() const;              // experience that the hero can still learn
    uint32_t limitText() const;
    std::vector<const T_ItemInfo*> books() const;
    void btnUpgradeClick(D_Control*);

    // --- The hero's level and skill, now and after the chosen books
    void ShowHeroInfo();
    void refreshExpAddNumLabel();
    int levelAfter() const;  // level of the hero or his skill after the chosen books
    HeroBar barAfter() const;
    bool atTop() const;

    // --- Stars
    bool _isHeroCanPromotion() const;
    void _updateBtnUpgradeUI();
    void _refreshBottomUI();
    void _refreshPromotionUI();
    void btnPromotionClick(D_Control* button);

    void play(int effect, D_Control* control);
    void stopEffects();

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
