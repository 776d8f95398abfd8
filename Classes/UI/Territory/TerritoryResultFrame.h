// The result of a war for territory: the places of its guilds, and the player's reward.
#pragma once

#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Refreshable.h"

class TerritoryResultFrame : public BaseFrame, public Refreshable {
public:
    TerritoryResultFrame() : BaseFrame("TerritoryResult.xml") {}
    static TerritoryResultFrame* Instance() { return single<TerritoryResultFrame>(); }

    void onBackKey() override;
    void Refresh() override;  // shows the reward, which arrives with the timetable

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    void showButtons(bool hasReward);  // `hasReward`: the player can take a reward

    bool m_hadReward = false;  // whether there has been a reward since the window opened
};
