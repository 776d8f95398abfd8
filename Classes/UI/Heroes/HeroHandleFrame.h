// A hero's lessons: he reads books from the bag, for his level or for his skill. Once he has learned all that
// his stars allow, he can get another one here.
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

    // The arrow leads back to where he came from; without that, to the hero.
    void goShow(uint32_t hero, E_HeroHandle mode, BaseFrame* from = nullptr);
    void ShowFor(const ScreenTarget& target) override;
    // He reads what has been chosen.
    void DevourItemForHero();

    void Refresh() override { learned(m_mode); }

    // --- Answers
    void RespUpgradeHeroExp() { learned(HandleExp); }
    void RespUpgradeHeroSkillExp() { learned(HandleSkill); }
    void RespUpgradeHeroStar();
    void RefreshReqUpgradeHeroStar();  // asked for: the button waits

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
    int valueOf(uint16_t item) const;  // 0 for what he can't use
    int64_t room() const;              // what he can still learn
    uint32_t whatHelps() const;
    std::vector<const T_ItemInfo*> books() const;
    void btnUpgradeClick(D_Control*);

    // --- What he knows, and will know
    void ShowHeroInfo();
    void refreshExpAddNumLabel();
    int levelAfter() const;  // of the hero or his skill, with what has been chosen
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
