// The report of a team's battle. After a victory the player opens one of four boxes; the others show his
// teammates' rewards. For sparks he gets his reward twice. The reward for a first victory is shown before the
// boxes.
#pragma once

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
    // These show the boxes, once the player has taken the reward for a first victory.
    void ShowRandomDungeonReward() { showBoxes(ReportDungeon); }
    void ShowRandomTeamDefendReward() { showBoxes(ReportDefend); }
    // Called when no boxes follow: the next tap on the exit leaves.
    void AllowExit() { m_mayExit = true; }
    void Update(float seconds);  // called once a second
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

    const TeamStage* stage() const;  // null if the tables don't have it
    // Whether the reward for a first victory is shown, and not yet the boxes.
    bool showsFirstReward() const { return m_result.isFirst == 1; }
    void showBoxes(E_ReportType kind);
    void showResult();
    void showCourse();  // how long the team has held out, or how much it has destroyed, and its loot
    void showClosedBox(int box);
    void showOpenBox(int box, const RoomPlayerReward& reward);
    void showOthersRewards(int ownBox);
    void open(int box);
    void claim(bool second);  // `second`: sparks pay for the same reward once more
    void exit();
    void buySecond();
    void leave();

    MSG_RESP_ROOM_RESULT m_result{};  // `isFirst` becomes 0 when the boxes are shown
    E_ReportType m_kind = ReportDungeon;
    float m_secondsLeft = 0;   // until a box opens by itself; 0: no box will do so
    bool m_isBoxOpen = false;  // whether the player has opened his box
    bool m_claimed = false;    // whether the reward that is shown was requested
    double m_claimedAt = 0;    // when the reward was requested, by engine::Time::now()
    bool m_mayExit = false;    // see `AllowExit`
    Effects m_effects;
};
