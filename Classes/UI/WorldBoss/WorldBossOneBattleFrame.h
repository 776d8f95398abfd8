// The screen of the battle against the world boss's legion. First the player arranges a town: he has three
// plans (the layouts of `WorldBossOnePlayer`), and a box with the buildings that aren't on the map. Then he
// watches the battle.
#pragma once

#include "Classes/Battle/BattleHub.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Battle/BattleCourse.h"
#include "Classes/UI/Battle/GuardianPanel.h"
#include "Classes/UI/HomeLayout/StoreBox.h"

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
    bool awaitsResult() const;  // whether the battle is over, and its report isn't open yet
    // The number of the last wave that has come in this battle, or in the one before; 0: none.
    int wave() const { return m_wave; }
    void SetMonsterTime(int frames) override;
    void RequestFinishBattle() override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    void showPlan();
    void showActions();  // shows the buttons for the chosen building
    void beginBattle();
    void leave();

    StoreBox m_box;
    int32_t m_actionsFor = 0;  // id of the building whose buttons are shown; 0: none
    GuardianPanel m_planned;   // the guardian of the plan
    int m_wave = 0;
    BattleCourse m_course;
    GuardianPanel m_guardian;  // the guardian in the battle
};
