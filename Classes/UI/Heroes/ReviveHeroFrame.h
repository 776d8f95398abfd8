// Opens before an attack if heroes on porches are dead: the player revives them for sparks, fights without
// them, or cancels the attack.
#pragma once

#include <functional>

#include "Classes/UI/Base/BaseFrame.h"

class ReviveHeroFrame : public BaseFrame {
public:
    ReviveHeroFrame() : BaseFrame("ReviveHero.xml") {}
    static ReviveHeroFrame* Instance() { return single<ReviveHeroFrame>(); }

    // Calls `decided` with whether heroes are revived: at once if none on a porch is dead, and never if the
    // player cancels.
    void CheckRevive(BaseFrame* caller, std::function<void(bool revive)> decided);

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void _closeClick(D_Control*);
    void _fightClick(D_Control*);
    void _reviveClick(D_Control*);
    void decide(bool revive);

    std::function<void(bool)> m_decided;
};
