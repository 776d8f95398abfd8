// How a team's battle has ended. After a victory four boxes are there: the player opens one, the others get
// what is left, and for sparks he may take a second time. What the first victory pays comes before them.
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
    // The first victory's reward is taken: now the boxes.
    void ShowRandomDungeonReward() { showBoxes(ReportDungeon); }
    void ShowRandomTeamDefendReward() { showBoxes(ReportDefend); }
    // There is nothing more to come: the next tap on exit leaves.
    void AllowExit() { m_mayExit = true; }
    void Update(float seconds);
    // Paid for.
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
