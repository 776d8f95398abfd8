// The screen over battles on the Folk paths. It shows the reward for the first victory on a floor, or against
// the boss the guardian's pep talk, which is a spell.
#pragma once

#include "Classes/Net/NetCenter/CampMessages.h"
#include "Classes/UI/Battle/BattleFrame.h"

class CampBattleFrame : public BattleFrame {
public:
    CampBattleFrame() : BattleFrame("CampBattle.xml") {}
    static CampBattleFrame* Instance() { return single<CampBattleFrame>(); }

    void ShowBossBattleResult(const MSG_RESP_CAMP_BOSS_BATTLE_RESULT& result);
    // Returns to the Folk paths. After the boss, his page opens, too, unless a guide runs.
    static void leave();

protected:
    void _setText() override;
    void _initData() override;
    void useHeldBuffs() override;
    void report(const MSG_RESP_FINISHBATTLE& result) override;
    void goHome() override { leave(); }

private:
    void updateCampDungeonCanvas();
    void updateCampBossCanvas();
};
