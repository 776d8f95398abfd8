// The world boss: an enemy against whom all players fight together, in four activities. Stores their common
// progress, what the player has done, and which rewards wait for him.
#pragma once

#include <string>
#include <vector>

#include "Classes/Data/EventTables.h"
#include "Classes/Logic/LocalData/LocalRecords.h"
#include "Classes/Net/NetCenter/WorldBossMessages.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/Signal.h"

class WorldBossMgr {
public:
    static WorldBossMgr* Instance();

    // --- The event
    enum State {
        Waits = 0,      // closed; the time until it opens is known
        Open = 1,       // players can take part
        AsksAgain = 2,  // closed; the time isn't known, and is requested again after some seconds
    };
    State state() const { return m_state; }
    float GetCoolTime() const { return m_coolTime; }  // seconds until the event opens, or is requested again
    bool isOpen() const { return m_info.isOpen == 1; }
    const MSG_RESP_WORLDBOSS_INFO& info() const { return m_info; }  // what all players have done
    const MSG_RESP_WORLDBOSS_SELF& self() const { return m_self; }  // what the player has done
    bool IsInit() const { return m_info.user != 0; }                // whether `info` has arrived
    bool IsSelfInit() const { return m_self.user != 0; }            // whether `self` has arrived
    // Whether `info` or `self` is missing, or they are too old.
    bool IsNeedRefreshInfo() const { return !IsInit() || !IsSelfInit() || m_refresh <= 0; }
    // Requests `info` and `self`. Does nothing while a request waits for its answer.
    void MyRequestWorldBossInfo();

    // --- An activity, which is a `WB_ActivityType`
    bool isCompleted(int activity) const { return m_info.completed[activity]; }
    int GetActivityCompleteRate(int activity) const { return int(m_info.rate[activity]); }  // in percent
    // The progress as text, which shows 100 % only at the end.
    std::string GetActivityCompleteRateDes(int activity) const;
    // The id of a text that tells why the player can't take part now, or 0. Doesn't check whether the leader
    // has appeared.
    uint32_t whyNotNow(int activity) const;

    // --- The series of small games
    // Starts a series. Does nothing while a request waits for its answer.
    void MyRequestChallengeTrick();
    bool isTrickRequested() const { return m_trickAsked.isTaken(); }
    // Called by Classes/UI/WorldBoss/WorldBoss.cpp, which also shows these answers.
    void Server_RespChallengeTrick(const MSG_RESP_WORLDBOSS_CHALLENGETRICK& run);
    void Server_RespGetTrickEvent(const MSG_RESP_WORLDBOSS_GETTRICKEVENT& event);
    void Server_RespDealTrickEvent(const MSG_RESP_WORLDBOSS_DEALTRICKEVENT& end);

    // --- The battles. The one against the legion begins in WorldBossOnePlayer.h.
    static constexpr size_t MostHeroes = 6;  // how many heroes can fight against the leader
    static HeroIds leaderHeroes();           // the heroes whom the player has chosen against the leader
    // Begins the battle against the leader, or tells the player why he can't.
    void DoRequestWorldBossLegionStart();
    // Called by Classes/UI/WorldBoss/WorldBoss.cpp, which also shows the report.
    void Server_RespWorldBossLegionAttackResult(const MSG_RESP_WORLDBOSS_LEGIONATTACKRESULT& result);

    // --- Rewards
    // Whether the reward for an activity can be collected.
    enum WB_RewardStatus {
        RewardClosed = 0,        // the event isn't open
        RewardRuns = 1,          // the activity isn't over yet
        RewardNone = 2,          // the player gets no reward
        RewardStillCounted = 3,  // the server still counts the results
        RewardTaken = 4,
        RewardReady = 5,
    };
    WB_RewardStatus GetRewardStatus(int activity) const;
    static void ShowRewardErrorMsg(WB_RewardStatus status);  // shows nothing if the reward is ready
    // Seconds until the reward can be collected.
    float rewardSeconds(int activity) const { return m_rewardTime[activity]; }
    // The rewards for a rank, or for the value of all donations.
    static std::vector<T_WorldRewardItem> GetReward(int activity, int64_t value);
    // The `value` with which `GetReward` returns the player's own rewards.
    int64_t rewardValue(int activity) const;
    // Requests the reward if it is ready. Returns its status before the request.
    WB_RewardStatus MyRequestWorldGainReward(int activity);

    // Separates the digits of numbers above 9999. Negative values become 0.
    static std::string FormatThousandsSeparator(int64_t value);

    // For open screens: what they show may have changed.
    static inline Signal<> changed;

    void Clear();                // called at each login
    void Update(float seconds);  // called once a second

private:
    WorldBossMgr() = default;
    void askAgainLater();
    void requestForOpenScreens();  // requests new data if a screen of the world boss is open
    void useChallenge(int activity);
    using WB_ERROR = WB_Challenge::Result;
    // Tells the player why the server has refused something, and stores what this says about the activity.
    // Does nothing if the server hasn't refused it.
    void handleError(WB_ERROR error, int activity);
    void beginLeaderBattle();
    void Server_RespWorldBossInfo(const MSG_RESP_WORLDBOSS_INFO& message);
    void Server_RespWorldBossLegionStart(const MSG_RESP_WORLDBOSS_LEGIONSTART& message);
    void Server_RespDonateRes(const MSG_RESP_WORLDBOSS_DONATERES& message);
    void Server_RespWorldGainReward(const MSG_RESP_WORLDBOSS_GAINREWARD& message);
    friend void InstallWorldBoss();

    State m_state = Waits;
    RequestLock m_asked;
    // The button that starts the games is disabled before the request. This shows it enabled again.
    RequestLock m_trickAsked{[this] {
        if (!m_trickAsked.isTaken()) changed();
    }};
    float m_coolTime = 0;
    float m_refresh = 0;  // seconds until the data are too old
    float m_rewardTime[WBActivities] = {};
    MSG_RESP_WORLDBOSS_INFO m_info{};
    MSG_RESP_WORLDBOSS_SELF m_self{};
};
