// The screen over the town while a hero invades it. Afterwards it shows the result and the reward.
// `WatchFrame` explains the phases of the battle.
#pragma once

#include "Classes/Net/NetCenter/HeroBattleMessages.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Battle/WatchFrame.h"

class HeroBattleWatchFrame : public WatchFrame {
public:
    HeroBattleWatchFrame() : WatchFrame("HeroBattleWatchFrame.xml", StateHeroInvasion) {}
    static HeroBattleWatchFrame* Instance() { return single<HeroBattleWatchFrame>(); }

    void RespHeroBattleResult(const MSG_RESP_HERO_INVADE_RESULT& message);
    void RespHeroBattleReward(const MSG_RESP_HERO_INVADE_REWARD& message);
    void ReturnHome() override;
    void BattleBegin(int attackers) override;
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    std::string battleName() const override;
    void requestAttackers() override;
    void BattleDelayEnd() override { ShowReward(); }
    void ShowRewardDone() override { finish(); }

private:
    void ShowReward();          // shows the report of a victory, with `m_reward`
    void showResult(bool won);  // shows the report
    void gather();              // fits the report to what it shows, and centres it

    bool m_invadersRequested = false;
    MSG_RESP_HERO_INVADE_REWARD m_reward{};
    Effects m_result;  // the light and the stars of the report
};
