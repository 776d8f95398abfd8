// Best of three: the season, the player's three line-ups and his opponents; then a match, in which each
// line-up fights one round until one side has won two.
#pragma once

#include <array>
#include <span>
#include <vector>

#include "Classes/Net/NetCenter/BestOfThreeMessages.h"
#include "Classes/Platform/base/Signal.h"

class SceneStage;
struct HeroSpec;

// Sent to the mode's screens: what has changed.
enum class Best3News {
    Season,   // the opponents or the score
    Lineups,  // the line-ups; or a match was refused, and the player can choose their order again
    Battles,  // how many battles and refreshes are left
    Reward,   // no reward waits any more
};

// Which screen opens when the player closes his line-ups. `Season`: the season's screen, if it was open
// before.
enum class Best3Return { Season, Town };

class BestOfThree {
public:
    static BestOfThree* Instance();

    static inline Signal<Best3News> news;
    static inline Signal<Best3Return> lineupsMissing;  // the player has to set his line-ups
    // Sent until the season ends, with the seconds that have passed.
    static inline Signal<float> secondPassed;
    static inline Signal<const MSG_RESP_BEST3_RANKING&> rankingArrived;
    // The message can be a refusal.
    static inline Signal<const MSG_RESP_BEST3_OPPONENT_LINEUP&> opponentLineupArrived;
    static inline Signal<const MSG_RESP_BEST3_BATTLE_ROUND&> roundIsOver;
    static inline Signal<const MSG_RESP_BEST3_BATTLE_RESULT&> matchIsOver;  // `info` still has the old score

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
    int battlesLeft() const;  // how many battles are left today
    int refreshesLeft() const;
    bool ReqBest3Refresh();  // requests other opponents; if none are left today, says so and returns false
    // Null if this player isn't offered as an opponent now.
    const Best3Opponent* opponent(int64_t user) const;

    // --- Line-ups. Only one hero of each family can be in them.
    int GetBest3EmptyLineup() const;  // how many are empty; -1 while they aren't known
    static constexpr bool SaveOnDevice = true, DontSave = false;
    // Stores the line-ups without heroes who can't take part. If there were such heroes, returns false, and
    // saves nothing on the device.
    bool SetBest3Lineup(const Best3Lineups& lineups, bool save);
    void MakeBest3LineupValid();  // removes heroes who can't take part any more
    const Best3Lineups& lineups() const { return m_lineups; }

    // --- A match
    using Order = std::array<int, Best3Rounds>;  // the round, from 0, in which each line-up fights
    void AttackBest3Player(int64_t opponent, const Order& order);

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

    // --- The rounds of a match, from 1 (Best3Rounds.cpp)
    // What the server has sent about the player's heroes and about his opponent's.
    struct Match {
        MSG_RESP_BEST3_BATTLE_WITH_LINEUP own;
        MSG_RESP_BEST3_BATTLE_WITH_LINEUP_EX ownArms;
        MSG_RESP_BEST3_BATTLE_WITH_LINEUP_HEROADDATTR ownSkins;
        MSG_RESP_BEST3_BATTLE_OPPONENT other;
        MSG_RESP_BEST3_BATTLE_OPPONENT_EX otherArms;
        MSG_RESP_BEST3_BATTLE_OPPONENT_HEROADDATTR otherSkins;
    } match{};
    void showRound(int round);  // shows the heroes of both sides on the map
    // Returns the heroes of one side, with their positions on the map. The sample servers call it, too.
    static std::vector<HeroSpec> fightersIn(const Match& match, int round, bool own, const SceneStage& stage);

private:
    // Why the server has refused a request. `PageGone`: the ranking no longer has this page.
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
    // Removes heroes who can't take part. Returns whether there were any.
    static bool _checkBest3LineupValid(Best3Lineups& lineups);
    void _readBest3Lineup();  // reads the line-ups that `_saveBest3Lineup` has stored on the device
    void _saveBest3Lineup() const;
    void setOpponents(std::span<const Best3Opponent> opponents);

    Best3Lineups m_lineups{};
    bool m_hasLineups = false;  // false: `m_lineups` wasn't loaded yet
    bool m_offered = false;     // the line-ups were sent to the server, since it had none
};
