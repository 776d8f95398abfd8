// The world boss: an enemy against whom all players fight together, in four activities. Stores their common
// progress, what the player has done, and which rewards wait for him.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Classes/Data/EventTables.h"
#include "Classes/Data/Goods.h"
#include "Classes/Logic/LocalData/LocalRecords.h"
#include "Classes/Net/NetCenter/WorldBossMessages.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/Signal.h"

class WorldBossMgr {
public:
    static WorldBossMgr* Instance();

    // --- The event
    enum State { Waits = 0, Open = 1, AsksAgain = 2 };
    State state() const { return m_state; }
    float GetCoolTime() const { return m_coolTime; }  // seconds until the event opens, or is requested again
    bool IsInit() const { return m_info.user != 0; }
    bool IsSelfInit() const { return m_self.user != 0; }
    bool IsNeedRefreshInfo() const { return !IsInit() || !IsSelfInit() || m_refresh <= 0; }
    bool isOpen() const { return m_info.isOpen == 1; }
    const MSG_RESP_WORLDBOSS_INFO& info() const { return m_info; }
    const MSG_RESP_WORLDBOSS_SELF& self() const { return m_self; }
    // Does nothing while a request waits for its answer.
    void MyRequestWorldBossInfo();

    // --- An activity, which is a `WB_ActivityType`
    bool isCompleted(int activity) const { return m_info.completed[activity]; }
    int GetActivityCompleteRate(int activity) const { return int(m_info.rate[activity]); }
    // The progress as text, which shows 100 % only at the end.
    std::string GetActivityCompleteRateDes(int activity) const;
    float rewardSeconds(int activity) const { return m_rewardTime[activity]; }
    // The id of a text that tells why the player can't take part now, or 0. Doesn't check whether the leader
    // has appeared.
    uint32_t whyNotNow(int activity) const;
    // Does nothing while a request waits for its answer.
    void MyRequestChallengeTrick();
    bool isTrickRequested() const { return m_trickAsked.isTaken(); }
    void Server_RespChallengeTrick(const MSG_RESP_WORLDBOSS_CHALLENGETRICK& run);
    void Server_RespGetTrickEvent(const MSG_RESP_WORLDBOSS_GETTRICKEVENT& event);
    void Server_RespDealTrickEvent(const MSG_RESP_WORLDBOSS_DEALTRICKEVENT& result);

    // --- The heroes whom the player has chosen against the leader of the legion
    static constexpr size_t MostHeroes = 6;
    static HeroIds leaderHeroes();
    void DoRequestWorldBossLegionStart();
    void Server_RespWorldBossLegionAttackResult(const MSG_RESP_WORLDBOSS_LEGIONATTACKRESULT& result);

    // --- Rewards
    // Whether the reward for an activity can be collected.
    enum WB_RewardStatus {
        RewardClosed = 0,   // the event isn't open
        RewardRuns = 1,     // the activity isn't over yet
        RewardNone = 2,     // the player gets no reward
        RewardCounted = 3,  // the server still counts the results
        RewardTaken = 4,
        RewardReady = 5,
    };
    WB_RewardStatus GetRewardStatus(int activity) const;
    static void ShowRewardErrorMsg(WB_RewardStatus status);
    // The rewards for a rank, or for the value of all donations.
    static std::vector<T_WorldRewardItem> GetReward(int activity, int64_t value);
    int64_t rewardValue(int activity) const;
    // Requests the reward if it is ready. Returns its status before the request.
    WB_RewardStatus MyRequestWorldGainReward(int activity);

    // Separates the digits of numbers above 9999. Negative values become 0.
    static std::string FormatThousandsSeparator(int64_t value);

    // For open screens: what they show may have changed.
    static inline Signal<> changed;

    void Clear();
    void Update(float seconds);

private:
    WorldBossMgr() = default;
    void updateOpenScreens();  // requests new data if a screen of the world boss is open
    enum WB_ERROR : uint8_t {
        NoChallenge = 1,
        EventClosed = 2,
        Completed = 3,
        Refused = 4,
        TryAgain = 7,
        StillRuns = 8,
        StillCounted = 9,
        AlreadyTaken = 10,
        NoRoom = 11,
    };
    // Tells the player of an error, and notes what it says about the activity.
    void handleError(WB_ERROR error, int activity);
    void rewardRefused(WB_ERROR error) { handleError(error, WBLegion); }  // for errors without an activity
    void failed(int result, int activity);  // `result`: the error as in answers to challenges; 0: none
    void Server_RespWorldBossInfo(const MSG_RESP_WORLDBOSS_INFO& message);
    void Server_RespWorldBossLegionStart(const MSG_RESP_WORLDBOSS_LEGIONSTART& message);
    void Server_RespDonateRes(const MSG_RESP_WORLDBOSS_DONATERES& message);
    void Server_RespWorldGainReward(const MSG_RESP_WORLDBOSS_GAINREWARD& message);
    friend void InstallWorldBoss();

    State m_state = Waits;
    RequestLock m_asked, m_trickAsked{[this] {
        if (!m_trickAsked.isTaken()) changed();
    }};
    float m_coolTime = 0, m_refresh = 0;  // `m_refresh`: seconds until the data are too old
    float m_rewardTime[WBActivities] = {};
    MSG_RESP_WORLDBOSS_INFO m_info{};
    MSG_RESP_WORLDBOSS_SELF m_self{};
};
