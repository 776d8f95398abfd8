// Over a match of best of three: both sides walk in, fight against the clock, and a cup flies to whoever has won
// the round; until somebody has two.
#pragma once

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
    // A round has been won, and there will be another; or the whole match.
    void ShowBattleRoundReport(const MSG_RESP_BEST3_BATTLE_ROUND& m);
    void ShowBattleReport(const MSG_RESP_BEST3_BATTLE_RESULT& m);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    void enter(int status);
    void callNext();
    void begin();
    void endRound();
    void nextRound();
    void giveUp();
    void showResult();
    bool _checkBattleEnd() const;
    void flyCup();

    BattleCourse m_course;
    GuardianPanel m_guardian;
    int m_side = 0;  // that comes next
    int m_round = 0;
    std::array<uint8_t, 3> m_won{};  // by the player, each round
    std::optional<MSG_RESP_BEST3_BATTLE_ROUND> m_next;
    bool m_isOver = false;  // the result is there, and waits for the cup
    MSG_RESP_BEST3_BATTLE_RESULT m_result{};
    uint32_t m_score = 0, m_receipts = 0;  // before the result
    Effects m_cups, m_flight;
};
