#include "Classes/UI/Camp/CampBattleReportFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/BattleFinale.h"
#include "Classes/UI/Battle/FallenList.h"
#include "Classes/UI/Camp/CampBattleFrame.h"
#include "Classes/UI/Camp/CampRewards.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

namespace {

enum : uint32_t {
    TextPassed = 31225,
    TextNotYet = 992200,
    TextDamage = 992201,
    TextRazed = 992202,
    TextWellFought = 993206
};

}  // namespace

void CampBattleReportFrame::_initUI() {
    BaseFrame::_initUI();
    onClick("ExitBtn", [this] { leave(); });
}

void CampBattleReportFrame::_setText() {
    BaseFrame::_setText();
    setText("ExitBtn.Label", Texts::Leave);
    nameFallenLists(get<D_Canvas>("CanvasLeft"), get<D_Canvas>("CanvasRight"));
    setText("CanvasWin.LabelTitle", TextPassed);
    setText("WinEffectCanvas.Word", TextWellFought);
}

void CampBattleReportFrame::open(bool boss, bool won) {
    Show();
    for (const char* steps : {"CanvasLeft", "CanvasRight"}) show(steps, !boss);
    gatherFallenLists({get("CanvasLeft"), get("CanvasRight")}, get("CanvasWin"));
    show("CanvasWin", !boss && won);
    show("CanvasBossWin", boss && won);
    show("CanvasLost", !won);
    for (const char* part : {"WinEffectCanvas.Victory", "WinEffectCanvas.Word"}) show(part, won);
    BattleFinale::show(m_cheer, get("WinEffectCanvas"), won, BattleFinale::InPoints);
}

// How far it went.
void CampBattleReportFrame::showDefeat(uint32_t achieved, int percent) {
    setText("CanvasLost.LabelTitle", TextNotYet);
    setText("CanvasLost.LabelContent", engine::formatText(GetTextInfo(achieved), percent));
}

void CampBattleReportFrame::Show(const MSG_RESP_FINISHBATTLE& result) {
    constexpr int everything = 3;  // stars
    const uint16_t flag = Player::GetWinFlag(result.result);
    const bool won = flag >> 8 == everything;
    open(false, won);
    showDefeat(TextRazed, flag & 0xff);
    auto *left = get<D_ListBox>("CanvasLeft.ListBoxBattle"),
         *right = get<D_ListBox>("CanvasRight.ListBoxBattle");
    left->RemoveAll();
    right->RemoveAll();
    listFallen(text(result.units), left, right);
    fitFallenLists({get<D_Canvas>("CanvasLeft"), get<D_Canvas>("CanvasRight")},
                   get<D_Canvas>(won ? "CanvasWin" : "CanvasLost"));
    if (!won) return;
    setText("CanvasWin.LabelContent", DungePlayer::Instance()->GetName());
    std::vector<Goods> gifts;
    for (const auto& gift : Message::entries(result.campRewards, result.campRewardCount))
        gifts.push_back({gift.kind, gift.item, gift.amount});
    showCampGifts(get<D_Canvas>("CanvasWin.Gifts"), gifts, this);
    centerRewards(get<D_Canvas>("CanvasWin.Gifts"));
}

void CampBattleReportFrame::ShowBossBattleResult(const MSG_RESP_CAMP_BOSS_BATTLE_RESULT& result) {
    const bool paid = result.result == MSG_RESP_CAMP_BOSS_BATTLE_RESULT::Paid;
    open(true, paid);
    const DungePlayer& boss = *DungePlayer::Instance();
    // The first scratch counts, too.
    const int64_t most = std::max(boss.GetBossMaxHP(), 1);
    const int taken = int((int64_t(boss.GetBossAttackHP()) * 100 + most - 1) / most);
    showDefeat(TextDamage, taken);
    if (!paid) return;
    // Whatever was taken off him pays, and he may still stand.
    setText("CanvasBossWin.LabelContent", engine::formatText(GetTextInfo(TextDamage), taken));
    showBossGifts(get<D_Canvas>("CanvasBossWin.Gifts"), Message::entries(result.gifts, result.count), this);
    centerRewards(get<D_Canvas>("CanvasBossWin.Gifts"));
}

void CampBattleReportFrame::Close(bool animated) {
    m_cheer.stop();
    BaseFrame::Close(animated);
}

void CampBattleReportFrame::leave() {
    const bool guides =
        GameLogic::Instance()->GetState() == StateCampDungeon && !DungePlayer::Instance()->GetUserId();
    Close();
    guides ? Battles::home() : CampBattleFrame::leave();
}
