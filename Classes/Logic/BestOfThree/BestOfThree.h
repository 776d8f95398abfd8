// Best of three: the season, the player's three line-ups and his opponents; then a match, in which each
// line-up fights one round until one side has won two.
#pragma once

#include <initializer_list>
#include <string>
#include <utility>
#include <vector>

#include "Classes/Net/NetCenter/BestOfThreeMessages.h"
#include "Classes/Platform/base/Signal.h"

class SceneStage;
struct HeroSpec;

// Sent to the mode's screens: what has changed.
enum class Best3News { Season, Lineups, Battles, Reward };

class BestOfThree {
public:
    static BestOfThree* Instance();

    static inline Signal<Best3News> news;
    // Sent when the player has to set his line-ups. True: when he closes them, the season's screen opens
    // again, if it was open before.
    static inline Signal<bool> lineupsMissing;
    static inline Signal<float> secondPassed;
    static inline Signal<const MSG_RESP_BEST3_RANKING&> ranked;
    static inline Signal<const MSG_RESP_BEST3_OPPONENT_LINEUP&> looked;
    static inline Signal<const MSG_RESP_BEST3_BATTLE_ROUND&> roundIsOver;
    static inline Signal<const MSG_RESP_BEST3_BATTLE_RESULT&> matchIsOver;

    // Called before each login.
    void clear() { *this = {}; }

    // --- The season
    float remaining = 0;         // seconds until the season ends
    MSG_RESP_BEST3_INFO info{};  // its `key` is 0 until the server has sent it today
    // Opens the season's screen, or the line-ups if one is empty, as soon as the data are there. Returns
    // false if the player hasn't unlocked the mode.
    bool GoToBest3Racing();
    void askInfo();         // its answer opens the next screen if the player still waits for it
    void ClearBest3Info();  // called when a new day begins
    void _best3Update(float seconds);
    int battlesLeft() const;
    int refreshesLeft() const;
    bool ReqBest3Refresh();
    const Best3Opponent* opponent(int64_t user) const;

    // --- Line-ups. Only one hero of each family can be in them.
    int GetBest3EmptyLineup() const;  // how many are empty; -1 while they aren't known
    // Stores the line-ups without heroes who can't take part. If there were such heroes, returns false, and
    // saves nothing on the device.
    bool SetBest3Lineup(const Best3Lineups& lineups, bool save);
    void MakeBest3LineupValid();
    const Best3Lineups& lineups() const { return m_lineups; }

    // --- A match. `order`: the round, from 0, in which each line-up fights.
    void AttackBest3Player(int64_t opponent, const std::array<int, 3>& order);
    // Shows both sides of a round on the map. Rounds begin with 1.
    void showRound(int round);

    // --- Messages of the server
    void Server_RespBest3Info(const MSG_RESP_BEST3_INFO& message);
    void Server_RespBest3GetLineup(const MSG_RESP_BEST3_GET_LINEUP& message);
    void Server_RespBest3SetLineup(const MSG_RESP_BEST3_SET_LINEUP& message);
    void Server_RespBest3OpponentLineup(const MSG_RESP_BEST3_OPPONENT_LINEUP& message);
    void Server_RespBest3Refresh(const MSG_RESP_BEST3_REFRESH& message);
    void Server_RespBest3Ranking(const MSG_RESP_BEST3_RANKING& message);
    void Server_RespBest3Battle(const MSG_RESP_BEST3_BATTLE_WITH_LINEUP& message);
    void Server_RespBest3BattleRound(const MSG_RESP_BEST3_BATTLE_ROUND& message);
    void Server_RespBest3BattleResult(const MSG_RESP_BEST3_BATTLE_RESULT& message);
    void Server_RespBest3WinRefresh(const MSG_RESP_BEST3_WIN_REFRESH& message);
    void Server_RespBest3Reward(const MSG_RESP_BEST3_REWARD& message);
    void Server_RespBestSynNumber(const MSG_RESP_BEST3_SYN_NUMBER& message);

    // The data of a match, which several messages contain.
    struct Match {
        MSG_RESP_BEST3_BATTLE_OPPONENT others;
        MSG_RESP_BEST3_BATTLE_WITH_LINEUP own;
        MSG_RESP_BEST3_BATTLE_OPPONENT_EX otherArms;
        MSG_RESP_BEST3_BATTLE_WITH_LINEUP_EX ownArms;
        MSG_RESP_BEST3_BATTLE_OPPONENT_HEROADDATTR otherSkins;
        MSG_RESP_BEST3_BATTLE_WITH_LINEUP_HEROADDATTR ownSkins;
    } match{};
    // The heroes of one side in a round from 1 to 3, with their positions on the map.
    static std::vector<HeroSpec> fightersIn(const Match& match, int round, bool own, const SceneStage& stage);

private:
    enum BEST3_ERROR {
        NotOpen = 1,
        WrongLineup = 2,
        OpponentGone = 3,
        NoRefreshLeft = 4,
        PageGone = 5,
        NoBattleLeft = 6,
        LineupChanged = 7,
    };
    void _handleBest3Error(BEST3_ERROR error);
    void beginMatch(const MSG_RESP_BEST3_BATTLE_WITH_LINEUP& message);
    static bool _checkBest3LineupValid(Best3Lineups& lineups);
    void _readBest3Lineup();
    void _saveBest3Lineup() const;
    void setOpponents(std::span<const Best3Opponent> opponents);

    Best3Lineups m_lineups{};
    // `m_offered`: the line-ups were sent to the server, since it had none.
    bool m_hasLineups = false, m_offered = false;
};
