// The screen of the battle against the world boss's legion. First the player arranges a town: he has three
// plans, and a box with the buildings that aren't on the map. Then he watches the battle.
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
    // Called once a second, in accelerated battles in each frame.
    void Update(float seconds);
    void Close(bool animated = false) override;

    E_BattleStatus GetStatus() const override;
    void ShowLegionWave(uint16_t wave) override;
    bool awaitsResult() const;
    int wave() const { return m_wave; }  // the wave of this battle, or of the last one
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
    std::vector<D_Control*> m_tips;  // the buttons that are shown for a building
    int32_t m_tipsFor = 0;           // the building for which `m_tips` are shown
    int m_wave = 0;
    BattleCourse m_course;
    GuardianPanel m_planned, m_guardian;
};
