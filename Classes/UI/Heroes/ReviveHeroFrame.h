// Before an attack with fallen heroes: the player revives them for credits, fights without them, or stays.
#pragma once

#include <functional>

#include "Classes/UI/Base/BaseFrame.h"

class ReviveHeroFrame : public BaseFrame {
public:
    ReviveHeroFrame() : BaseFrame("ReviveHero.xml") {}
    static ReviveHeroFrame* Instance() { return single<ReviveHeroFrame>(); }

    // Calls back with whether they are revived: at once when all are well, never when the player stays.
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
