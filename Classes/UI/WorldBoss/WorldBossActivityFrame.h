// The base of the windows of activities against the world boss: the progress of all players, a ranking, and
// the reward at the end. Two activities with a number of tries per day follow below.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Classes/Logic/WorldBoss/WorldBossMgr.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

// Returns the id of the text with an activity's name. `activity`: a `WB_ActivityType`.
uint32_t worldBossActivityName(int activity);
// Shows an activity's rewards in a row of cells, as `showRewards` does.
void showWorldBossRewards(D_Canvas* cells, const std::vector<T_WorldRewardItem>& items, BaseFrame* frame);

class WorldBossActivityFrame : public FormBase, public Refreshable {
public:
    void Refresh() override;
    // Called once a second: shows the time until the rewards can be taken.
    virtual void Update();

protected:
    WorldBossActivityFrame(std::string layout, WB_ActivityType activity)
        : FormBase(std::move(layout)), m_activity(activity) {}

    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;
    virtual void showActivity() = 0;  // shows the part that differs between activities
    // Connects a button that begins the activity, and shows how many tries are left today. If the player
    // can't begin now, a tap shows why.
    void onChallenge(const std::string& button, std::function<void()> begin);
    // Connects a button that uses `item`, which gives one more try. The button is hidden if the player can't
    // use the item, or still has all his tries.
    void offerTicket(const std::string& canvas, uint16_t item);

    const WB_ActivityType m_activity;

private:
    void takeReward();
    void showTries();

    std::vector<std::string> m_challengeButtons;
    struct {
        std::string button;
        uint16_t item = 0;  // 0: the activity has no ticket
    } m_ticket;
    Effects m_shine;
};

// What differs between the two activities that a `WorldBossChallengeFrame` shows.
struct WorldBossChallenge {
    WB_ActivityType activity;
    uint32_t lastTitle, allTitle;  // texts over the two `Results`
    uint32_t beginText;            // text on the button that begins the activity
    uint16_t ticket;               // an item that gives one more try
};

// An activity that shows the player's results beside one button that begins.
class WorldBossChallengeFrame : public WorldBossActivityFrame {
protected:
    WorldBossChallengeFrame(std::string layout, const WorldBossChallenge& challenge)
        : WorldBossActivityFrame(std::move(layout), challenge.activity), m_challenge(challenge) {}

    void _initUI() override;
    void _setText() override;
    void showActivity() override;
    struct Results {
        int64_t last;  // the player's last result
        int64_t all;   // the player's best result, or the sum of all his results
    };
    virtual Results results() const = 0;
    virtual void begin() = 0;

private:
    const WorldBossChallenge m_challenge;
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
    // Closes the window if the games begin, or if the server has failed to begin them.
    void RespMsgChallengeTrick(const MSG_RESP_WORLDBOSS_CHALLENGETRICK& run);

protected:
    Results results() const override;
    void begin() override;
};
