// Over the battles under the Folk Moot, where heroes go alone: what a floor pays the first time, or the boss and
// the word that a guardian has with the player's people.
#pragma once

#include "Classes/Net/NetCenter/CampMessages.h"
#include "Classes/UI/Battle/BattleFrame.h"

class CampBattleFrame : public BattleFrame {
public:
    CampBattleFrame() : BattleFrame("CampBattle.xml") {}
    static CampBattleFrame* Instance() { return single<CampBattleFrame>(); }

    void ShowBossBattleResult(const MSG_RESP_CAMP_BOSS_BATTLE_RESULT& result);
    // To the steps, and from the boss to his page.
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
