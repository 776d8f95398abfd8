// Shows what a floor of the Folk paths (camp dungeon) gives: once when it is cleared, and then every day
// until the player has cleared a higher one.
#pragma once

#include "Classes/UI/Base/BaseFrame.h"

class CampDungeonRewardPopFrame : public BaseFrame {
public:
    CampDungeonRewardPopFrame();
    static CampDungeonRewardPopFrame* Instance() { return single<CampDungeonRewardPopFrame>(); }

    // Does nothing if the floor doesn't exist.
    void Show(int floor);

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    using BaseFrame::Show;
    int m_floor = 0;
};
