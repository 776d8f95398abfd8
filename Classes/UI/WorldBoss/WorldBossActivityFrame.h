// The base of the windows of activities against the world boss: the progress of all players, a ranking, and
// the reward at the end. Two activities with a number of tries per day follow below.
#pragma once

#include "Classes/Logic/WorldBoss/WorldBossMgr.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

// Returns the text with the name of an activity.
uint32_t worldBossActivityName(int activity);

class WorldBossActivityFrame : public FormBase, public Refreshable {
public:
    void Refresh() override;
    // Shows the time until the rewards are known.
    virtual void Update();

protected:
    WorldBossActivityFrame(std::string layout, WB_ActivityType activity)
        : FormBase(std::move(layout)), m_activity(activity) {}

    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;
    virtual void showActivity() = 0;
    // Connects a button that shows how many tries are left today. If the player can't begin now, a tap shows
    // why.
    void onChallenge(const std::string& button, std::function<void()> begin);
    // Connects a button that uses `item`, which gives one more try. The button is hidden if the player can't
    // use the item, or still has all his tries.
    void offerTicket(const std::string& canvas, uint16_t item);

    const WB_ActivityType m_activity;

private:
    void takeReward();
    void showTries();

    std::vector<std::string> m_challenges;
    struct {
        std::string button;
        uint16_t item = 0;  // 0: the activity has no ticket
    } m_ticket;
    Effects m_shine;
};

struct WorldBossChallenge {
    WB_ActivityType activity;
    uint32_t last, all, begin;  // texts: titles of the two `Results`, and the button to begin
    uint16_t ticket;            // an item that gives one more try
};

class WorldBossChallengeFrame : public WorldBossActivityFrame {
protected:
    WorldBossChallengeFrame(std::string layout, const WorldBossChallenge& kind)
        : WorldBossActivityFrame(std::move(layout), kind.activity), m_kind(kind) {}

    void _initUI() override;
    void _setText() override;
    void showActivity() override;
    struct Results {
        int64_t last, all;  // `all`: the best result, or the sum of all
    };
    virtual Results results() const = 0;
    virtual void begin() = 0;

private:
    const WorldBossChallenge m_kind;
};

// The battle against the boss's legion, for which the player arranges a town.
class WorldBossActivityOneFrame : public WorldBossChallengeFrame {
public:
    WorldBossActivityOneFrame();
    static WorldBossActivityOneFrame* Instance() { return single<WorldBossActivityOneFrame>(); }

protected:
    Results results() const override;
    void begin() override;
};

// Small games of chance and memory.
class WorldBossActivityTrickFrame : public WorldBossChallengeFrame {
public:
    WorldBossActivityTrickFrame();
    static WorldBossActivityTrickFrame* Instance() { return single<WorldBossActivityTrickFrame>(); }
    void RespMsgChallengeTrick(const MSG_RESP_WORLDBOSS_CHALLENGETRICK& run);

protected:
    Results results() const override;
    void begin() override;
};
