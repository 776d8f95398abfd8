// Shows what another star changes for a hero and what it costs, and buys it.
#pragma once

#include <cstdint>

#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"

class Hero;

class HeroPromotionFrame : public FormBase {
public:
    HeroPromotionFrame();
    static HeroPromotionFrame* Instance() { return single<HeroPromotionFrame>(); }

    void Show(const Hero* hero);  // null: does nothing
    void ShowFor(const ScreenTarget& target) override;
    void RespUpgradeHeroStar();        // called when a hero has got another star
    void RefreshReqUpgradeHeroStar();  // called when a star was requested: the button is disabled

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control* control) override;

private:
    using FormBase::Show;
    const Hero* hero() const;                          // null if the player doesn't have him any more
    void _promotion_setCurHeroInfo(const Hero& hero);  // fills the whole window
    void enableButton(bool on);
    void _promoteClick(D_Control*);
    void _backClick(D_Control*);

    uint32_t m_hero = 0;  // the hero's id
    // Locked while a star is requested. When it opens, even without an answer, the button works again.
    RequestLock m_lock{[this] {
        if (IsShow() && !m_lock.isTaken()) _initData();
    }};
    Effects m_effects;
    D_Canvas* m_info = nullptr;
};
