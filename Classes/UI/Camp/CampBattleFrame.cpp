/*
 * Adapts the battle screen to the camp's two kinds of battle, the dungeon floors and the boss.
 * `isBoss` tells them apart by the current game state, and nearly everything here depends on it:
 * the floor's name and first rewards appear only in the dungeon, the pep talk only against the
 * boss. The results go to `CampBattleReportFrame`.
 */
#include "Classes/UI/Camp/CampBattleFrame.h"

#include "Classes/Data/GameStates.h"
#include "Classes/Data/MagicTables.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Camp/Player_Camp.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/scene/act/MagicPlayer.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Camp/CampBattleReportFrame.h"
#include "Classes/UI/Common/RewardCell.h"

namespace {

constexpr uint32_t TextFirstTime = 125625;

bool isBoss() { return GameLogic::Instance()->GetState() == StateCampBoss; }
// The spell of the pep talk in a battle against the boss; 0: none.
uint32_t pepTalk() { return isBoss() ? playerCamp->seasonInfo().buff : 0; }

}  // namespace

void CampBattleFrame::_setText() {
    BattleFrame::_setText();
    setText("CanvasCampDungeon.LabelLoot", TextFirstTime);
}

void CampBattleFrame::_initData() {
    BattleFrame::_initData();
    show("CanvasMagic", false);
    updateCampDungeonCanvas();
    updateCampBossCanvas();
}

void CampBattleFrame::updateCampDungeonCanvas() {
    const int floor = Player_Camp::floorInBattle();
    // Null in a battle against the boss, which hides the whole dungeon part.
    const T_CampDungeonInfo* row = isBoss() ? nullptr : dungeonTables().GetCampDungeonInfo(floor);
    show("CanvasCampDungeon", row);
    if (!row) return;
    setText("CanvasCampDungeon.LabelName", DungePlayer::Instance()->GetName());
    std::vector<Goods> rewards;
    // Stays empty unless this is the first attack on the floor. The name then gets its own
    // background instead of the one for the rewards.
    if (playerCamp->IsCampDungeonFirstAttack(floor)) rewards = Player_Camp::floorRewards(row->firstRewards);
    for (const char* part : {"CanvasCampDungeon.Ground", "CanvasCampDungeon.LabelLoot"})
        show(part, !rewards.empty());
    show("CanvasCampDungeon.NameGround", rewards.empty());
    showRewards(get<D_Canvas>("CanvasCampDungeon"), rewards, this);
}

void CampBattleFrame::updateCampBossCanvas() {
    const uint32_t spell = pepTalk();
    // Null without a pep talk, but also if the table doesn't know the spell; either way the
    // picture is hidden.
    const T_MagicInfo* row = spell ? magicTables().GetMagicInfo(uint16_t(spell)) : nullptr;
    show("CanvasHeldBuff", row);
    if (row) setPicture("CanvasHeldBuff.ImgMagic", row->ImageIcon);
}

void CampBattleFrame::useHeldBuffs() {
    const uint32_t spell = pepTalk();
    if (!spell) return;
    // The server is told which spell was used, and then the spell is cast in the battle here.
    RequesBattleLosing(UsedCampBuff, spell);
    constexpr int level = 1;            // each level of the pep talk is a spell of its own
    constexpr engine::Point noPlace{};  // the player chooses no place for this spell
    MagicPlayer::GetInstance()->AddMagic(uint16_t(spell), level, noPlace);
}

void CampBattleFrame::report(const MSG_RESP_FINISHBATTLE& result) {
    CampBattleReportFrame::Instance()->Show(result);
}

void CampBattleFrame::ShowBossBattleResult(const MSG_RESP_CAMP_BOSS_BATTLE_RESULT& result) {
    if (!IsShow()) return;
    const bool hasFought = hasBegun();  // read first, since `Close` resets it
    SetStatus(BattleEnded);
    Close();
    // If the result arrives before the battle has begun, the screen closes without a report.
    if (hasFought) CampBattleReportFrame::Instance()->ShowBossBattleResult(result);
}

void CampBattleFrame::leave() {
    // Read before `Battles::home`, since `isBoss` depends on the game state, which leaving the
    // battle may change.
    const bool boss = isBoss();
    Battles::home("CampDungeonFrame");
    // While a guide is running, the boss's window stays closed, so that it doesn't get in the
    // guide's way.
    if (boss && !StepManager::Instance()->IsRunning()) Screens::show("CampBossFrame");
}
