// What the screens of all activities against the world boss have in common: how far everybody has come, who
// leads, and the reward that waits at the end. Below it come the two whose challenges are counted by the day.
#pragma once

#include "Classes/Logic/WorldBoss/WorldBossMgr.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

class WorldBossActivityFrame : public FormBase, public Refreshable {
public:
    void Refresh() override;
    // Once a second.
    virtual void Update();

protected:
    WorldBossActivityFrame(std::string layout, WB_ActivityType activity, uint32_t title)
        : FormBase(std::move(layout)), m_activity(activity), m_title(title) {}

    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;
    virtual void showActivity() = 0;
    // A button with how many tries are left today. Nothing begins when there is none, or it isn't the time.
    void onChallenge(const std::string& button, std::function<void()> begin);
    // Gives one more, when the player has it.
    void offerTicket(const std::string& canvas, uint16_t item);

    const WB_ActivityType m_activity;

private:
    void takeReward();
    void showTries();

    const uint32_t m_title;
    std::vector<std::string> m_challenges;
    std::pair<std::string, uint16_t> m_ticket;
    Effects m_shine;
};

struct WorldBossChallenge {
    WB_ActivityType activity;
    uint32_t title, last, all, begin;  // texts
    uint16_t ticket;                   // an item that gives one more
};

class WorldBossChallengeFrame : public WorldBossActivityFrame {
protected:
    WorldBossChallengeFrame(std::string layout, const WorldBossChallenge& kind)
        : WorldBossActivityFrame(std::move(layout), kind.activity, kind.title), m_kind(kind) {}

    void _initUI() override;
    void _setText() override;
    void showActivity() override;
    virtual std::pair<int64_t, int64_t> results() const = 0;  // the last one, and the best or all
    virtual void begin() = 0;

private:
    const WorldBossChallenge m_kind;
};

// The boss's legion, against a town that the player lays out for it.
class WorldBossActivityOneFrame : public WorldBossChallengeFrame {
public:
    WorldBossActivityOneFrame()
        : WorldBossChallengeFrame("WorldBossActivityOne.xml",
                                  {WBLegion, 110038, 110039, 110040, 993212, 46}) {}
    static WorldBossActivityOneFrame* Instance() { return single<WorldBossActivityOneFrame>(); }

protected:
    std::pair<int64_t, int64_t> results() const override;
    void begin() override;
};

// Games of chance and memory.
class WorldBossActivityTrickFrame : public WorldBossChallengeFrame {
public:
    WorldBossActivityTrickFrame()
        : WorldBossChallengeFrame("WorldBossActivityTrick.xml",
                                  {WBTrick, 110041, 110042, 110043, Texts::Fight, 45}) {}
    static WorldBossActivityTrickFrame* Instance() { return single<WorldBossActivityTrickFrame>(); }
    void RespMsgChallengeTrick(const MSG_RESP_WORLDBOSS_CHALLENGETRICK& run);

protected:
    std::pair<int64_t, int64_t> results() const override;
    void begin() override;
};
