// Opens before an attack if heroes on porches are dead: the player revives them for sparks, fights without
// them, or cancels the attack.
#pragma once

#include <functional>

#include "Classes/UI/Base/BaseFrame.h"

class ReviveHeroFrame : public BaseFrame {
public:
    ReviveHeroFrame() : BaseFrame("ReviveHero.xml") {}
    static ReviveHeroFrame* Instance() { return single<ReviveHeroFrame>(); }

    // Calls `decided` with true if the player revives the heroes, else with false. If no hero on a porch is
    // dead, calls it at once. If the player cancels, doesn't call it. The window only asks: the request for
    // the attack revives the heroes and pays for it. The window closes with `caller`, which may be null.
    void CheckRevive(BaseFrame* caller, std::function<void(bool revive)> decided);

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void _closeClick(D_Control*);  // cancels the attack
    void _fightClick(D_Control*);  // attacks without the dead heroes
    void _reviveClick(D_Control*);
    void decide(bool revive);

    std::function<void(bool)> m_decided;  // empty once it was called
};
