#include "Classes/UI/Camp/CampBattleReportFrame.h"
#include "Classes/Data/SharedRules.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Battle/BattleFinale.h"
#include "Classes/UI/Battle/FallenList.h"
#include "Classes/UI/Camp/CampBattleFrame.h"
#include "Classes/UI/Camp/CampRewards.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

namespace {

enum : uint32_t { TextPassed = 31225, TextDamage = 992201, TextRazed = 992202 };

}  // namespace

void CampBattleReportFrame::_initUI() {
    BaseFrame::_initUI();
    onClick("ExitBtn", [this] { leave(); });
}

void CampBattleReportFrame::_setText() {
    BaseFrame::_setText();
    setText("ExitBtn.Label", Texts::Leave);
    nameFallenLists(get<D_Canvas>("CanvasLeft"), get<D_Canvas>("CanvasRight"));
}

void CampBattleReportFrame::open(Kind kind) {
    Show();
    for (const char* losses : {"CanvasLeft", "CanvasRight"}) show(losses, kind == OfFloor);
    for (const char* pane : {"CanvasWin", "CanvasBossWin", "CanvasLost"}) show(pane, false);
}

D_Canvas* CampBattleReportFrame::end(const char* pane, const BattleFinale::Ending& ending) {
    auto *head = get<D_Canvas>("WinEffectCanvas"), *shown = get<D_Canvas>(pane);
    shown->setVisible(true);
    BattleFinale::gather(head, shown, {get("ExitBtn")});
    BattleFinale::show(m_cheer, head, ending);
    return shown;
}

void CampBattleReportFrame::Show(const MSG_RESP_FINISHBATTLE& result) {
    constexpr int everything = 3;  // the stars of a complete victory
    const bool won = starsOf(result.result) == everything;
    open(OfFloor);
    setText("CanvasLost.LabelContent", engine::formatText(GetTextInfo(TextRazed), percentOf(result.result)));
    setText("CanvasWin.LabelContent", DungePlayer::Instance()->GetName());
    std::vector<Goods> gifts;
    for (const auto& gift : Message::entries(result.campRewards, result.campRewardCount))
        gifts.push_back({gift.kind, gift.item, gift.amount});
    showCampGifts(get<D_Canvas>("CanvasWin.Gifts"), gifts, this);
    centerRewards(get<D_Canvas>("CanvasWin.Gifts"));
    BattleFinale::Ending ending{.won = won, .light = BattleFinale::PointsLight};
    if (won) ending.word = GetTextInfo(TextPassed);
    D_Canvas* pane = end(won ? "CanvasWin" : "CanvasLost", ending);

    const auto lists = {get<D_Canvas>("CanvasLeft"), get<D_Canvas>("CanvasRight")};
    for (D_Canvas* list : lists) list->Find<D_ListBox>("ListBoxBattle")->RemoveAll();
    listFallen(text(result.units), get<D_ListBox>("CanvasLeft.ListBoxBattle"),
               get<D_ListBox>("CanvasRight.ListBoxBattle"));
    gatherFallenLists({get("CanvasLeft"), get("CanvasRight")}, pane);
    fitFallenLists(lists, pane);
}

void CampBattleReportFrame::ShowBossBattleResult(const MSG_RESP_CAMP_BOSS_BATTLE_RESULT& result) {
    const bool paid = result.result == MSG_RESP_CAMP_BOSS_BATTLE_RESULT::Paid;
    open(OfBoss);
    const DungePlayer& boss = *DungePlayer::Instance();
    // Rounded up, so that any damage counts.
    const int64_t most = std::max(boss.GetBossMaxHP(), 1);
    const int taken = int((int64_t(boss.GetBossAttackHP()) * 100 + most - 1) / most);
    for (const char* pane : {"CanvasBossWin", "CanvasLost"})
        setText(pane + std::string(".LabelContent"), engine::formatText(GetTextInfo(TextDamage), taken));
    if (paid) {
        // Any damage is rewarded, even if the boss is still alive.
        showBossGifts(get<D_Canvas>("CanvasBossWin.Gifts"), Message::entries(result.gifts, result.count),
                      this);
        centerRewards(get<D_Canvas>("CanvasBossWin.Gifts"));
    }
    end(paid ? "CanvasBossWin" : "CanvasLost",
        {.won = paid, .light = BattleFinale::PointsLight, .hurt = paid || taken > 0});
}

void CampBattleReportFrame::Close(bool animated) {
    m_cheer.stop();
    BaseFrame::Close(animated);
}

void CampBattleReportFrame::leave() {
    const bool guides =
        GameLogic::Instance()->GetState() == StateCampDungeon && !DungePlayer::Instance()->GetUserId();
    Close();
    if (guides)
        Battles::home();
    else
        CampBattleFrame::leave();
}
