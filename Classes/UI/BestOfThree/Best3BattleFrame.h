// The screen over a match of best of three. In each round both sides enter and fight against the clock, and a
// cup flies to the winner. The first with two cups wins the match.
#pragma once

#include <array>
#include <optional>

#include "Classes/Net/NetCenter/BestOfThreeMessages.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/PlayerInfoFrame.h"
#include "Classes/UI/Battle/BattleCourse.h"
#include "Classes/UI/Battle/GuardianPanel.h"

class Best3BattleFrame : public PlayerInfoFrame {
public:
    Best3BattleFrame();
    static Best3BattleFrame* Instance() { return single<Best3BattleFrame>(); }

    enum E_Best3BattleStatus { HeroesEnter = 0, Prepares = 1, Fights = 2, RoundEnded = 3, MatchEnded = 4 };
    int status() const { return m_course.phase(); }
    int round() const { return m_round; }  // from 0
    void Update(float seconds);
    void Close(bool animated = false) override;
    // Called when the server has sent the result of a round, after which the match goes on, or of the whole
    // match.
    void ShowBattleRoundReport(const MSG_RESP_BEST3_BATTLE_ROUND& m);
    void ShowBattleReport(const MSG_RESP_BEST3_BATTLE_RESULT& m);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    void enter(E_Best3BattleStatus status);
    void enterNextSide();  // lets the heroes of a side enter; after both sides, begins `Prepares`
    void startFight();
    void timeIsUp();
    void endRound();               // begins the pause after a round
    void leaveRound();             // after the pause: begins the next round, or ends the match
    bool _checkBattleEnd() const;  // whether the match ends with this round
    void giveUp();
    void showResult();
    void flyCup();  // lets a cup fly to the side that has won this round

    BattleCourse m_course;
    GuardianPanel m_guardian;
    int m_side = 0;  // the side that enters next: 0 the opponent's, 1 the player's
    int m_round = 0;
    std::array<uint8_t, Best3Rounds> m_won{};  // 1: the player has won this round
    // Both are empty until the server has sent them. `m_next`: the next round, from 1.
    std::optional<int> m_next;
    std::optional<MSG_RESP_BEST3_BATTLE_RESULT> m_result;
    uint32_t m_score = 0, m_receipts = 0;  // what the player had before the match
    Effects m_cups, m_flight;              // on the cups that were won, and on the flying one
};
