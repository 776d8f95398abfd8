#include "Classes/UI/GuildBattle/ConsortiaBattleReportFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Battle/BattleFinale.h"
#include "Classes/UI/Battle/FallenList.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t { TextLost = 992602, TextTooLate = 34600, TextTryAgain = 992604, TextYouBeat = 992607 };

}  // namespace

void ConsortiaBattleReportFrame::ShowConsortiaBattleResult(const MSG_RESP_CONSORTIA_BATTLE_RESULT& message) {
    m_result = message;
    openOrUpdate();
}

void ConsortiaBattleReportFrame::Close(bool animated) {
    m_shine.stop();
    BaseFrame::Close(animated);
}

void ConsortiaBattleReportFrame::_initUI() {
    BaseFrame::_initUI();
    find(m_lost, "CanvasLeft.ListBoxBattle");
    onClick("ExitBtn", [this] { leave(); });
}

void ConsortiaBattleReportFrame::_setText() {
    BaseFrame::_setText();
    setText("ExitBtn.Label", Texts::Leave);
    setText("CanvasCenter.LabelOutTime", TextTooLate);
    setText("CanvasLeft.LabelTitle", TextLost);
}

void ConsortiaBattleReportFrame::_initData() {
    BaseFrame::_initData();
    const bool won = m_result.stars > 0;
    const std::string enemy = ChoosePlayer::Instance()->GetName();
    setText("CanvasCenter.LabelTitle",
            won ? formatText(GetTextInfo(TextYouBeat), enemy) : GetTextInfo(TextTryAgain));
    setText("CanvasCenter.LabelEnemy", won ? "" : enemy);
    setText("CanvasCenter.CanvasIntegra.LabelNum", formatText("+%d", m_result.points));
    // If the season ended before the attack did, the window only shows a message about that.
    for (const char* part : {"LabelTitle", "LabelEnemy", "CanvasIntegra"})
        show(std::string("CanvasCenter.") + part, m_result.counted);
    show("CanvasCenter.LabelOutTime", !m_result.counted);

    auto *head = get<D_Canvas>("CanvasWinFlag"), *pane = get<D_Canvas>("CanvasCenter"),
         *left = get<D_Canvas>("CanvasLeft");
    BattleFinale::gather(head, pane, {get("ExitBtn")});
    BattleFinale::show(m_shine, head, {.won = won, .stars = int(m_result.stars)});
    m_lost->RemoveAll();
    if (won && m_result.counted) listOwnLosses(m_lost);
    left->setVisible(m_lost->Count());
    gatherFallenLists({left}, pane);
    fitFallenLists({left}, pane);
}

void ConsortiaBattleReportFrame::leave() {
    Close();
    ChoosePlayer::Instance()->ResetAll();
    Battles::home();
}
