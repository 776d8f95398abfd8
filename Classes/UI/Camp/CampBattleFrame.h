// The screen over battles on the Folk paths (camp dungeon). On a floor, it shows the reward for the first
// victory there. Against the boss, it shows the guardian's pep talk: a spell that the player has bought.
#pragma once

#include "Classes/Net/NetCenter/CampMessages.h"
#include "Classes/UI/Battle/BattleFrame.h"

class CampBattleFrame : public BattleFrame {
public:
    CampBattleFrame() : BattleFrame("CampBattle.xml") {}
    static CampBattleFrame* Instance() { return single<CampBattleFrame>(); }

    // Closes the screen, and opens the report if the player has fought.
    void ShowBossBattleResult(const MSG_RESP_CAMP_BOSS_BATTLE_RESULT& result);
    // Returns to the Folk paths. After the boss, his page opens, too, unless a guide runs.
    static void leave();

protected:
    void _setText() override;
    void _initData() override;
    void useHeldBuffs() override;  // casts the pep talk
    void report(const MSG_RESP_FINISHBATTLE& result) override;
    void goHome() override { leave(); }

private:
    void updateCampDungeonCanvas();  // updates the floor's name and reward, which are hidden against the boss
    void updateCampBossCanvas();     // updates the pep talk, which is hidden on a floor
};
