// The town against the legion of the world boss: first the player lays it out, with a box of what isn't on
// the map and three plans; then he watches how it holds.
#pragma once

#include "Classes/Battle/BattleHub.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Battle/BattleCourse.h"
#include "Classes/UI/Battle/GuardianPanel.h"
#include "Classes/UI/HomeLayout/StoreBox.h"

class Building;

class WorldBossOneBattleFrame : public BaseFrame, public BattleScreen, public Refreshable {
public:
    WorldBossOneBattleFrame();
    static WorldBossOneBattleFrame* Instance() { return single<WorldBossOneBattleFrame>(); }

    void Refresh() override;
    // Once a second, and every frame while it goes fast.
    void Update(float seconds);
    void Close(bool animated = false) override;

    E_BattleStatus GetStatus() const override;
    void ShowLegionWave(uint16_t wave) override;
    bool awaitsResult() const;
    int wave() const { return m_wave; }  // of this battle, or of the last one
    void SetMonsterTime(int frames) override;
    void RequestFinishBattle() override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    void showTips();
    void tip(int kind);
    void attack();
    void leave();

    StoreBox m_box;
    std::vector<D_Control*> m_tips;  // the buttons that are shown
    int32_t m_tipsFor = 0;           // a building
    int m_wave = 0;
    BattleCourse m_course;
    GuardianPanel m_planned, m_guardian;
};
