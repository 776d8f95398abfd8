#include "Classes/UI/WorldBoss/WorldBossBattleReportFrame.h"

#include "Classes/Battle/FightCamera.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/WorldBoss/WorldBossMgr.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Battle/BattleFinale.h"
#include "Classes/UI/WorldBoss/WorldBossOneBattleFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "engine/base/FormatText.h"

namespace {
enum : uint32_t { TextDamage = 110095, TextWaves = 993207 };
}  // namespace

void WorldBossBattleReportFrame::_initUI() {
    BaseFrame::_initUI();
    onClick("ExitBtn", [this] {
        Close();
        Battles::home("WorldBossFrame");
        Screens::show(m_isLeader ? "WorldBossActivityLeaderFrame" : "WorldBossActivityOneFrame");
    });
}

void WorldBossBattleReportFrame::_setText() {
    BaseFrame::_setText();
    setText("ExitBtn.Label", Texts::Leave);
    setText("CanvasCenter.LabelTitle", TextDamage);
}

void WorldBossBattleReportFrame::ShowWorldBossBattleResult(
    const MSG_RESP_WORLDBOSS_LEGIONATTACKRESULT& result) {
    m_isLeader = result.kind == LegionLeader;
    Show();
    if (!m_isLeader) FightCamera::showTown();  // the last wave may have moved the camera far away
    setText("CanvasCenter.LabelContent", WorldBossMgr::FormatThousandsSeparator(result.damage));
    const int waves = m_isLeader ? 0 : WorldBossOneBattleFrame::Instance()->wave();
    setText("CanvasCenter.LabelDamage", waves > 0 ? engine::formatText(GetTextInfo(TextWaves), waves) : "");
    show("CanvasCenter.Beaten", m_isLeader);
    setText("CanvasCenter.Beaten.BossLabel", timesText(result.kills));
    auto* head = get<D_Canvas>("CanvasWinFlag");
    BattleFinale::gather(head, get<D_Canvas>("CanvasCenter"), {get("ExitBtn")});
    BattleFinale::Ending end{.won = true, .hurt = true};
    if (result.damage <= 0) end.word = GetTextInfo(Texts::NotThisTime);
    BattleFinale::show(m_cheers, head, end);
}

void WorldBossBattleReportFrame::Close(bool animated) {
    m_cheers.stop();
    BaseFrame::Close(animated);
}
