// The world boss: one enemy for all players, whom they wear down in four ways. This model knows how far they
// have come together, what the player has done for it, and which rewards wait for him.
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
    float GetCoolTime() const { return m_coolTime; }  // until it opens, or is asked again
    bool IsInit() const { return m_info.user != 0; }
    bool IsSelfInit() const { return m_self.user != 0; }
    bool IsNeedRefreshInfo() const { return !IsInit() || !IsSelfInit() || m_refresh <= 0; }
    bool isOpen() const { return m_info.isOpen == 1; }
    const MSG_RESP_WORLDBOSS_INFO& info() const { return m_info; }
    const MSG_RESP_WORLDBOSS_SELF& self() const { return m_self; }
    // Once at a time.
    void MyRequestWorldBossInfo();

    // --- An activity
    bool isCompleted(int activity) const { return m_info.completed[activity]; }
    int GetActivityCompleteRate(int activity) const { return int(m_info.rate[activity]); }
    // Never a whole hundred before its time.
    std::string GetActivityCompleteRateDes(int activity) const;
    float rewardSeconds(int activity) const { return m_rewardTime[activity]; }
    // Why it can't be tried now, as a text; 0: it can.
    uint32_t whyNotNow(int activity) const;
    // Once at a time.
    void MyRequestChallengeTrick();
    bool asksForTrick() const { return m_trickAsked.isTaken(); }
    void Server_RespChallengeTrick(const MSG_RESP_WORLDBOSS_CHALLENGETRICK& run);
    void Server_RespGetTrickEvent(const MSG_RESP_WORLDBOSS_GETTRICKEVENT& event);
    void Server_RespDealTrickEvent(const MSG_RESP_WORLDBOSS_DEALTRICKEVENT& result);

    // --- Heroes against the leader of the legion: those whom the player has chosen, as far as he has them
    static constexpr size_t MostHeroes = 6;
    static HeroIds leaderHeroes();
    void DoRequestWorldBossLegionStart();
    void Server_RespWorldBossLegionAttackResult(const MSG_RESP_WORLDBOSS_LEGIONATTACKRESULT& result);

    // --- Rewards
    enum WB_RewardStatus {
        RewardClosed = 0,
        RewardRuns = 1,
        RewardNone = 2,
        RewardCounted = 3,
        RewardTaken = 4,
        RewardReady = 5,
    };
    WB_RewardStatus GetRewardStatus(int activity) const;
    static void ShowRewardErrorMsg(WB_RewardStatus status);
    // By rank, for the donation by what was given.
    static std::vector<T_WorldRewardItem> GetReward(int activity, int64_t value);
    int64_t rewardValue(int activity) const;
    WB_RewardStatus MyRequestWorldGainReward(int activity);

    // Only long numbers are parted; below 0 there is nothing.
    static std::string FormatThousandsSeparator(int64_t value);

    static inline Signal<> changed;  // and once a second

    void Clear();
    void Update(float seconds);

private:
    WorldBossMgr() = default;
    void askForWhoLooks();  // nobody else needs news
    enum WB_ERROR : uint8_t {
        NoChallenge = 1,
        EventClosed = 2,
        Completed = 3,
        Failed = 4,
        NotNow = 7,
        StillRuns = 8,
        StillCounted = 9,
        AlreadyTaken = 10,
        NoRoom = 11,
    };
    void handleError(WB_ERROR error, int activity);
    void failed(int result, int activity);  // as the answers to challenges number it; 0: it hasn't
    void Server_RespWorldBossInfo(const MSG_RESP_WORLDBOSS_INFO& message);
    void Server_RespWorldBossLegionStart(const MSG_RESP_WORLDBOSS_LEGIONSTART& message);
    void Server_RespDonateRes(const MSG_RESP_WORLDBOSS_DONATERES& message);
    void Server_RespWorldGainReward(const MSG_RESP_WORLDBOSS_GAINREWARD& message);
    friend void InstallWorldBoss();

    State m_state = Waits;
    RequestLock m_asked, m_trickAsked{[this] {
        if (!m_trickAsked.isTaken()) changed();
    }};
    float m_coolTime = 0, m_refresh = 0;  // until what is known is too old
    float m_rewardTime[WBActivities] = {};
    MSG_RESP_WORLDBOSS_INFO m_info{};
    MSG_RESP_WORLDBOSS_SELF m_self{};
};
