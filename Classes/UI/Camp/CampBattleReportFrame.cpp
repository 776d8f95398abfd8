#include "Classes/UI/Camp/CampBattleReportFrame.h"

#include <algorithm>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Camp/Player_Camp.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Battle/FallenList.h"
#include "Classes/UI/Camp/CampBattleFrame.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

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

void CampBattleReportFrame::showGifts(const std::string& cells, const std::vector<Goods>& rewards) {
    showRewards(get<D_Canvas>(cells), rewards, this);
    centerRewards(get<D_Canvas>(cells));
}

D_Canvas* CampBattleReportFrame::end(const char* pane, const BattleFinale::Ending& ending) {
    auto *head = get<D_Canvas>("WinEffectCanvas"), *shown = get<D_Canvas>(pane);
    shown->setVisible(true);
    BattleFinale::gather(head, shown, {get("ExitBtn")});
    BattleFinale::show(m_cheer, head, ending);
    return shown;
}

// --- A floor

void CampBattleReportFrame::Show(const MSG_RESP_FINISHBATTLE& result) {
    constexpr int everything = std::size(PercentForStar);  // the stars of a complete victory
    const bool won = starsOf(result.result) == everything;
    open(OfFloor);
    setText("CanvasLost.LabelContent", formatText(GetTextInfo(TextRazed), percentOf(result.result)));
    setText("CanvasWin.LabelContent", DungePlayer::Instance()->GetName());
    showGifts("CanvasWin.Gifts", rewardsOf(Message::entries(result.campRewards, result.campRewardCount)));
    BattleFinale::Ending ending{.won = won, .light = BattleFinale::PointsLight};
    if (won) ending.word = GetTextInfo(TextPassed);
    showFallen(text(result.units), end(won ? "CanvasWin" : "CanvasLost", ending));
}

void CampBattleReportFrame::showFallen(const std::string& units, D_Canvas* pane) {
    auto *own = get<D_Canvas>("CanvasLeft"), *theirs = get<D_Canvas>("CanvasRight");
    auto *ownList = own->Find<D_ListBox>("ListBoxBattle"),
         *theirList = theirs->Find<D_ListBox>("ListBoxBattle");
    ownList->RemoveAll();
    theirList->RemoveAll();
    listFallen(units, ownList, theirList);
    gatherFallenLists({own, theirs}, pane);
    fitFallenLists({own, theirs}, pane);
}

// --- The boss

void CampBattleReportFrame::ShowBossBattleResult(const MSG_RESP_CAMP_BOSS_BATTLE_RESULT& result) {
    // Any damage is rewarded, even if the boss is still alive.
    const bool paid = result.result == result.Paid;
    open(OfBoss);
    const int64_t maxHP = std::max(DungePlayer::Instance()->GetBossMaxHP(), 1);
    const int64_t damage = DungePlayer::Instance()->GetBossAttackHP();
    const int percent = int((damage * 100 + maxHP - 1) / maxHP);  // rounded up, so that any damage counts
    for (const char* label : {"CanvasBossWin.LabelContent", "CanvasLost.LabelContent"})
        setText(label, formatText(GetTextInfo(TextDamage), percent));
    if (paid) showGifts("CanvasBossWin.Gifts", rewardsOf(Message::entries(result.gifts, result.count)));
    end(paid ? "CanvasBossWin" : "CanvasLost",
        {.won = paid, .light = BattleFinale::PointsLight, .hurt = paid || percent > 0});
}

// --- Leaving

void CampBattleReportFrame::Close(bool animated) {
    m_cheer.stop();
    BaseFrame::Close(animated);
}

void CampBattleReportFrame::leave() {
    // After the battle at the entrance, the next guide begins in the town.
    const bool inGuide = GameLogic::Instance()->GetState() == StateCampDungeon &&
                         Player_Camp::floorInBattle() == Player_Camp::Entrance;
    Close();
    if (inGuide)
        Battles::home();
    else
        CampBattleFrame::leave();
}
