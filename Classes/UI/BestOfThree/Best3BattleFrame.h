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
    // The server has sent the result of a round that another one follows, or the result of the whole match.
    void ShowBattleRoundReport(const MSG_RESP_BEST3_BATTLE_ROUND& m);
    void ShowBattleReport(const MSG_RESP_BEST3_BATTLE_RESULT& m);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    void enter(int status);  // begins a phase
    void callNext();         // lets the next side enter; after the last one, prepares the fight
    void begin();            // begins the fight of this round
    void endRound();
    void nextRound();
    void giveUp();
    void showResult();
    bool _checkBattleEnd() const;  // whether the match ends with this round
    void flyCup();

    BattleCourse m_course;
    GuardianPanel m_guardian;
    int m_side = 0;  // the side that enters next
    int m_round = 0;
    std::array<uint8_t, 3> m_won{};  // whether the player has won each round
    // The message that names the next round; empty until it has arrived.
    std::optional<MSG_RESP_BEST3_BATTLE_ROUND> m_next;
    bool m_isOver = false;  // the result has arrived, and is shown after the cup
    MSG_RESP_BEST3_BATTLE_RESULT m_result{};
    uint32_t m_score = 0, m_receipts = 0;  // before the match
    Effects m_cups, m_flight;
};
