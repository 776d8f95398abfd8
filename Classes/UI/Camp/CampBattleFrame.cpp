#include "Classes/UI/Camp/CampBattleFrame.h"

#include "Classes/Data/GameStates.h"
#include "Classes/Data/Goods.h"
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
#include "Classes/UI/Camp/CampRewards.h"

namespace {

constexpr uint32_t TextFirstTime = 125625;

bool isBoss() { return GameLogic::Instance()->GetState() == StateCampBoss; }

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
    const auto floor = int(DungePlayer::Instance()->GetUserId());
    const T_CampDungeonInfo* row = isBoss() ? nullptr : dungeonTables().GetCampDungeonInfo(floor);
    show("CanvasCampDungeon", row);
    if (!row) return;
    setText("CanvasCampDungeon.LabelName", DungePlayer::Instance()->GetName());
    const bool pays = playerCamp->IsCampDungeonFirstAttack(floor) && !row->firstRewards.empty();
    for (const char* part : {"Ground", "LabelLoot"}) show(std::string("CanvasCampDungeon.") + part, pays);
    show("CanvasCampDungeon.NameGround", !pays);
    showCampGifts(get<D_Canvas>("CanvasCampDungeon"), pays ? row->firstRewards : std::vector<Goods>(), this);
}

void CampBattleFrame::updateCampBossCanvas() {
    const uint32_t buff = isBoss() ? playerCamp->seasonInfo().buff : 0;
    const T_MagicInfo* row = buff ? magicTables().GetMagicInfo(uint16_t(buff)) : nullptr;
    show("CanvasHeldBuff", row);
    if (row) setPicture("CanvasHeldBuff.ImgMagic", row->ImageIcon);
}

// Casts the guardian's pep talk, which works from the beginning of the battle.
void CampBattleFrame::useHeldBuffs() {
    const uint32_t buff = isBoss() ? playerCamp->seasonInfo().buff : 0;
    if (!buff) return;
    RequesBattleLosing(UsedCampBuff, buff, -1);
    MagicPlayer::GetInstance()->AddMagic(uint16_t(buff), 1, {});
}

void CampBattleFrame::report(const MSG_RESP_FINISHBATTLE& result) {
    CampBattleReportFrame::Instance()->Show(result);
}

void CampBattleFrame::ShowBossBattleResult(const MSG_RESP_CAMP_BOSS_BATTLE_RESULT& result) {
    if (!IsShow()) return;
    const bool worthAReport = hasBegun();
    SetStatus(BattleEnded);
    Close();
    if (worthAReport) CampBattleReportFrame::Instance()->ShowBossBattleResult(result);
}

void CampBattleFrame::leave() {
    const bool boss = isBoss();
    Battles::home("CampDungeonFrame");
    if (boss && !StepManager::Instance()->IsRunning()) Screens::show("CampBossFrame");
}
