// The activity in which heroes fight the world boss himself, the leader of his legion: his description, the
// time that is left, and the choice of heroes, which is saved on the device.
#pragma once

#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/PagedText.h"
#include "Classes/UI/Heroes/HeroPicker.h"
#include "Classes/UI/WorldBoss/WorldBossActivityFrame.h"

class WorldBossActivityLeaderFrame : public WorldBossActivityFrame {
public:
    WorldBossActivityLeaderFrame() : WorldBossActivityFrame("WorldBossActivityLeader.xml", WBLeader) {}
    static WorldBossActivityLeaderFrame* Instance() { return single<WorldBossActivityLeaderFrame>(); }

    void Update() override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;
    void showActivity() override;

private:
    enum Page { BossPage, HeroPage };
    void turnTo(Page page);
    void showTeam();

    HeroPicker m_team;
    InnerPop m_about;   // opens over the first page
    PagedText m_story;  // the boss's story in `m_about`
};
