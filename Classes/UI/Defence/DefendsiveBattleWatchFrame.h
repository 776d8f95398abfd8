// The screen over the town while Grumbles attack: night after night, until the last one of a level is won or
// a night is lost.
#pragma once

#include <map>

#include "Classes/UI/Battle/WatchFrame.h"
#include "Classes/UI/Defence/DefensiveBattleReportFrame.h"

struct MSG_RESP_INSTANCE_REWARD;
struct MSG_RESP_INSTANCE_STATUS;

class DefendsiveBattleWatchFrame : public WatchFrame {
public:
    DefendsiveBattleWatchFrame() : WatchFrame("DefensiveBattleWatchFrame.xml", StateDefence) {}
    static DefendsiveBattleWatchFrame* Instance() { return single<DefendsiveBattleWatchFrame>(); }

    void RespInstanceStatus(const MSG_RESP_INSTANCE_STATUS& message);
    void RespInstanceReward(const MSG_RESP_INSTANCE_REWARD& message);
    void RequestFinishBattle() override;

protected:
    void _initData() override;
    std::string battleName() const override;
    void requestAttackers() override;
    void BattleDelayEnd() override;
    void ShowRewardDone() override;
    // This screen also reports dead attackers for teams that defend a town together, since the teams' own
    // screen doesn't.
    bool reportsDeaths(int state) const override {
        return state == StateDefence || state == StateTeamDefendBattle;
    }

private:
    void TryStartNextBattle();  // starts the next battle, or opens the report if the level is over
    void ShowReward();
    void report(DefensiveBattleReportFrame::Mode result);  // ends the battle, and opens the report

    static constexpr int Nothing = -1;
    bool m_continued = false;  // the first night of this run is won
    int m_speed = 1;           // the speed that the player has chosen for the last night
    // What was in the last box: `m_boxKind` is an `E_NightReward`, or `Nothing`.
    int m_boxKind = Nothing, m_boxAmount = 0;
    std::map<int, int> m_totals;  // what this run has brought besides items, by `E_NightReward`
};
