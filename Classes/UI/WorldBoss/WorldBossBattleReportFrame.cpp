#include "Classes/UI/WorldBoss/WorldBossBattleReportFrame.h"

#include "Classes/Battle/FightCamera.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/WorldBoss/WorldBossMgr.h"
#include "Classes/Logic/WorldBoss/WorldBossOnePlayer.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/BattleFinale.h"
#include "Classes/UI/WorldBoss/WorldBossOneBattleFrame.h"
#include "engine/base/FormatText.h"

namespace {
enum : uint32_t { TextDamage = 110095, TextWellFought = 993206, TextWaves = 993207 };

}  // namespace

void WorldBossBattleReportFrame::_initUI() {
    BaseFrame::_initUI();
    onClick("ExitBtn", [this] {
        Close();
        Battles::home("WorldBossFrame");
        Screens::show(m_leader ? "WorldBossActivityLeaderFrame" : "WorldBossActivityOneFrame");
    });
}

void WorldBossBattleReportFrame::_setText() {
    BaseFrame::_setText();
    setText("ExitBtn.Label", Texts::Leave);
    setText("CanvasCenter.LabelTitle", TextDamage);
}

void WorldBossBattleReportFrame::ShowWorldBossBattleResult(
    const MSG_RESP_WORLDBOSS_LEGIONATTACKRESULT& result) {
    m_leader = result.kind == LegionLeader;
    Show();
    BattleFinale::raiseFlag(m_cheers, get("CanvasWinFlag.CanvasPlay"), true, true);
    if (!m_leader) FightCamera::showTown();  // the last wave may have come far from it
    setText("CanvasWinFlag.CanvasPlay.Word", result.damage > 0 ? TextWellFought : Texts::NotThisTime);
    setText("CanvasCenter.LabelContent", WorldBossMgr::FormatThousandsSeparator(result.damage));
    for (const char* part : {"CanvasCenter.BossImg", "CanvasCenter.BossLabel"}) show(part, m_leader);
    const int wave = m_leader ? 0 : WorldBossOneBattleFrame::Instance()->wave();
    show("CanvasCenter.LabelDamage", wave > 0);
    setText("CanvasCenter.LabelDamage", engine::formatText(GetTextInfo(TextWaves), wave));
    setText("CanvasCenter.BossLabel", timesText(result.kills));
}

void WorldBossBattleReportFrame::Close(bool animated) {
    m_cheers.stop();
    BaseFrame::Close(animated);
}
