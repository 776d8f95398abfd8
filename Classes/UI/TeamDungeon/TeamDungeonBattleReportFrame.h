// The report of a team's battle. After a victory the player opens one of four boxes; the others show his
// teammates' rewards. For sparks he gets his reward twice. The reward for a first victory is shown before the
// boxes.
#pragma once

#include <array>

#include "Classes/Net/NetCenter/TeamRoomsMessages.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Effects.h"

struct TeamStage;

enum E_ReportType { ReportDungeon = 1, ReportDefend = 3 };

class TeamDungeonBattleReportFrame : public BaseFrame {
public:
    TeamDungeonBattleReportFrame() : BaseFrame("TeamDungeonBattleReport.xml") {}
    static TeamDungeonBattleReportFrame* Instance() { return single<TeamDungeonBattleReportFrame>(); }

    void Show(const MSG_RESP_ROOM_RESULT& result, E_ReportType kind);
    void ShowRespTeamDefendResult(const MSG_RESP_ROOM_RESULT& result) { Show(result, ReportDefend); }
    // Show the boxes. Called when the reward for a first victory was taken.
    void ShowRandomDungeonReward() { showBoxes(ReportDungeon); }
    void ShowRandomTeamDefendReward() { showBoxes(ReportDefend); }
    // Called when no boxes follow: the next tap on the exit leaves.
    void AllowExit() { m_mayExit = true; }
    void Update(float seconds);
    // Called when the player agrees to pay for a second reward.
    void SendRequestRewardByCredit();
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override { showResult(); }

private:
    static constexpr int Boxes = 4;
    using BaseFrame::Show;

    const TeamStage* stage() const;
    void showBoxes(E_ReportType kind);
    void showResult();
    void showCourse();  // how long the team has held out, or how much it has destroyed, and its loot
    void showFirstReward(const Goods& reward);
    void showBox(int box, bool open, const RoomPlayerReward* reward);
    void open(int box);
    void claim(bool second);
    void exit();
    void buySecond();
    void leave();

    MSG_RESP_ROOM_RESULT m_result{};
    E_ReportType m_kind = ReportDungeon;
    float m_secondsLeft = 0;  // seconds until a box opens by itself
    bool m_opened = false, m_claimed = false, m_mayExit = false;
    double m_claimedAt = 0;
    Effects m_effects;
};
