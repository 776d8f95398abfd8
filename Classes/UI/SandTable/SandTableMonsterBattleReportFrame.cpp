#include "Classes/UI/SandTable/SandTableMonsterBattleReportFrame.h"
#include "Classes/UI/Common/RewardName.h"

#include "Classes/Battle/BattleGround.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/StaticDB_ST.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Battle/BattleFinale.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/SandTable/TableGoods.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextPass = 34318,
    TextTaken = 34326,
    TextKept = 34327,
    TextGone = 993203,
    TextDamage = 993204,
    TextGuards = 993205
};
constexpr int Given = 13;  // effect on an item that the player has won
constexpr int Cells = 4;

}  // namespace

void SandTableMonsterBattleReportFrame::Show(const MSG_RESP_SAND_TABLE_BATTLE_RESULT& result) {
    m_result = result;
    openOrUpdate();
}

void SandTableMonsterBattleReportFrame::_initUI() {
    FormBase::_initUI();
    for (const char* exit : {"ExitBtn", "FailButtonCanvas.ExitBtn"}) onClick(exit, [this] { leave(); });
    onClick("FailButtonCanvas.PassBtn", [this] { pass(); });
}

void SandTableMonsterBattleReportFrame::_setText() {
    FormBase::_setText();
    for (const char* exit : {"ExitBtn.Label", "FailButtonCanvas.ExitBtn.Label"}) setText(exit, Texts::Leave);
    setText("FailButtonCanvas.PassBtn.Label", TextPass);
}

void SandTableMonsterBattleReportFrame::_initData() {
    FormBase::_initData();
    const bool won = m_result.won == 1;
    const int state = GameLogic::Instance()->GetState();
    show("Pane.RewardCanvas", false);
    show("FailButtonCanvas", false);
    show("ExitBtn", true);
    m_ending = {
        .won = won,
        .light = state == StateSandTablePlayer ? BattleFinale::PointsLight : BattleFinale::GuardLight};
    if (state == StateSandTablePlayer) setText("Pane.LabelContent", won ? TextTaken : TextKept);
    if (state == StateSandTableBoss) showBossResult();
    BattleFinale::shine(m_shine, get<D_Canvas>("WinEffectCanvas"), m_ending);
    if (state != StateSandTablePlayer && state != StateSandTableBoss) showGuardsResult();
    BattleFinale::gather(get<D_Canvas>("WinEffectCanvas"), get<D_Canvas>("Pane"),
                         {get("ExitBtn"), get("FailButtonCanvas")});
    if (state != StateSandTablePlayer) BattleGround::celebrate(won, true);
}

// Called when the window is shown again, for example after the question whether to pay.
void SandTableMonsterBattleReportFrame::ShowFrame() {
    FormBase::ShowFrame();
    if (!m_shine.isPlaying()) BattleFinale::shine(m_shine, get<D_Canvas>("WinEffectCanvas"), m_ending);
}

// Shows the damage to the boss. The rewards for beating him are shown on the map.
void SandTableMonsterBattleReportFrame::showBossResult() {
    if (m_result.won == 1) return setText("Pane.LabelContent", TextGone);
    const auto& boss = GetPuzzlePlayer()->events().boss();
    const auto percent = [&](int64_t hp) { return int(hp * 100 / std::max<int64_t>(boss.maxHP, 1)); };
    const int left = percent(boss.hp), before = percent(DungePlayer::Instance()->GetBossHP(0));
    m_ending.hurt = before > left;
    setText("Pane.LabelContent", formatText(GetTextInfo(TextDamage), std::max(before - left, 0), left));
}

void SandTableMonsterBattleReportFrame::showGuardsResult() {
    setText("Pane.LabelContent", m_result.won == 1 ? "" : GetTextInfo(TextGuards));
    if (m_result.won == 1) {
        show("Pane.RewardCanvas");
        return showRewards();
    }
    const int price = StaticDB_ST::Instance()->GetGodKillSTMosterCost(m_result.monster);
    show("ExitBtn", false);
    show("FailButtonCanvas");
    auto* label = get<D_Label>("FailButtonCanvas.PassBtn.CostCanvas.NumLabel");
    label->SetText(std::to_string(price));
    label->SetColor(GetMainPlayer()->GetCredit() < price ? Red : White);
}

void SandTableMonsterBattleReportFrame::showRewards() {
    const Goods item{RewardItem, m_result.item, m_result.count};
    const bool hasItem = itemTables().GetItemDBInfo(m_result.item);
    show("Pane.RewardCanvas.PropRewardCanvas", hasItem);
    if (hasItem) {
        showReward(get<D_Canvas>("Pane.RewardCanvas.PropRewardCanvas.Reward"), item, this);
        setText("Pane.RewardCanvas.PropRewardCanvas.LabelName",
                formatText("%s x%d", rewardName(item), item.amount));
        m_shine.add(Given, get("Pane.RewardCanvas.PropRewardCanvas"));
    }
    const std::string place = "Pane.RewardCanvas.ResourceRewardCanvas.";
    int cells = 0, experience = 0;
    for (const auto& resource : Message::entries(m_result.resources, m_result.resourceCount)) {
        // Resources that are listed after the experience aren't shown.
        if (resource.type == resource.Experience) {
            experience = resource.amount;
            break;
        }
        if (cells >= Cells) continue;
        showFound(get<D_Canvas>(formatText("%sCanvasReward_%d", place, cells++)), goodsOf(resource), this);
    }
    constexpr int cellWidth = 104, experienceWidth = 200;
    centerPrizes(get<D_Canvas>("Pane.RewardCanvas"),
                 float(std::max(cells * cellWidth, experience ? experienceWidth : 0)));
    while (cells < Cells) show(formatText("%sCanvasReward_%d", place, cells++), false);
    show(place + "CanvasExp", experience);
    setText(place + "CanvasExp.LabelNum", formatText(GetTextInfo(Texts::Experience), amountText(experience)));
}

void SandTableMonsterBattleReportFrame::pass() {
    const int price = StaticDB_ST::Instance()->GetGodKillSTMosterCost(m_result.monster);
    if (GetMainPlayer()->GetCredit() < price) return say(Texts::NeedSparks);
    PayAlertFrame::Instance()->DoPay(PayCredits, price, PaySandTableSnatch, {}, this);
}

void SandTableMonsterBattleReportFrame::leave() {
    Close();
    GetMainPlayer()->GoToPuzzle();
}

void SandTableMonsterBattleReportFrame::_doClose() {
    FormBase::_doClose();
    m_shine.stop();
}
