#include "Classes/UI/SandTable/SandTableMonsterBattleReportFrame.h"

#include "Classes/Battle/BattleGround.h"
#include "Classes/Data/GameStates.h"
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
#include "Classes/UI/SandTable/TableGoods.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextWinIt = 34318,
    TextFieldTaken = 34326,
    TextFieldKept = 34327,
    TextBossGone = 993203,
    TextBossHurt = 993204,
    TextGuardsStay = 993205
};

}  // namespace

void SandTableMonsterBattleReportFrame::Show(const MSG_RESP_SAND_TABLE_BATTLE_RESULT& result) {
    m_result = result;
    openOrUpdate();
}

void SandTableMonsterBattleReportFrame::_initUI() {
    FormBase::_initUI();
    for (const char* exit : {"ExitBtn", "FailButtonCanvas.ExitBtn"}) onClick(exit, [this] { leave(); });
    onClick("FailButtonCanvas.PassBtn", [this] { payForVictory(); });
}

void SandTableMonsterBattleReportFrame::_setText() {
    FormBase::_setText();
    for (const char* exit : {"ExitBtn.Label", "FailButtonCanvas.ExitBtn.Label"}) setText(exit, Texts::Leave);
    setText("FailButtonCanvas.PassBtn.Label", TextWinIt);
}

void SandTableMonsterBattleReportFrame::_initData() {
    FormBase::_initData();
    const int state = GameLogic::Instance()->GetState();
    const bool foughtPlayer = state == StateSandTablePlayer, foughtBoss = state == StateSandTableBoss,
               foughtGuards = !foughtPlayer && !foughtBoss;
    const bool getsPrize = foughtGuards && won(), canPay = foughtGuards && !won();
    show("Pane.RewardCanvas", getsPrize);
    show("ExitBtn", !canPay);
    show("FailButtonCanvas", canPay);

    m_ending = {.won = won(), .light = foughtPlayer ? BattleFinale::PointsLight : BattleFinale::GuardLight};
    if (foughtPlayer) setText("Pane.LabelContent", won() ? TextFieldTaken : TextFieldKept);
    if (foughtGuards) setText("Pane.LabelContent", won() ? "" : GetTextInfo(TextGuardsStay));
    if (foughtBoss) showBossResult();  // can change `m_ending`
    BattleFinale::shine(m_shine, get<D_Canvas>("WinEffectCanvas"), m_ending);
    if (getsPrize) showPrize();  // after `shine`, which stops all effects of the report
    if (canPay) showPrice();
    BattleFinale::gather(get<D_Canvas>("WinEffectCanvas"), get<D_Canvas>("Pane"),
                         {get("ExitBtn"), get("FailButtonCanvas")});
    if (!foughtPlayer) BattleGround::celebrate(won());
}

// Called when the window is shown again, for example after the question whether to pay.
void SandTableMonsterBattleReportFrame::ShowFrame() {
    FormBase::ShowFrame();
    if (!m_shine.isPlaying()) BattleFinale::shine(m_shine, get<D_Canvas>("WinEffectCanvas"), m_ending);
}

// Shows the damage to the boss. The rewards for beating him are shown on the map.
void SandTableMonsterBattleReportFrame::showBossResult() {
    if (won()) return setText("Pane.LabelContent", TextBossGone);
    constexpr uint16_t tableBoss = 0;  // the boss's number in `DungePlayer`
    const auto& boss = GetPuzzlePlayer()->events().boss();
    const auto percent = [&](int64_t hp) { return int(hp * 100 / std::max<int64_t>(boss.maxHP, 1)); };
    const int left = percent(boss.hp), before = percent(DungePlayer::Instance()->GetBossHP(tableBoss));
    m_ending.hurt = before > left;
    setText("Pane.LabelContent", formatText(GetTextInfo(TextBossHurt), std::max(before - left, 0), left));
}

// --- Guards

void SandTableMonsterBattleReportFrame::showPrize() {
    auto* prizes = get<D_Canvas>("Pane.RewardCanvas");
    showWonItem(prizes, {m_result.item, m_result.count}, m_shine, this);

    auto* others = prizes->Find<D_Canvas>("ResourceRewardCanvas");
    constexpr int cells = 4;
    const auto cell = [=](int index) { return others->Find<D_Canvas>(formatText("CanvasReward_%d", index)); };
    int filled = 0, experience = 0;
    for (const auto& resource : Message::entries(m_result.resources, m_result.resourceCount)) {
        if (resource.type == resource.Experience) {
            experience = resource.amount;
            break;  // resources that are listed after the experience aren't shown
        }
        if (filled < cells) showFound(cell(filled++), goodsOf(resource), this);
    }
    for (int i = filled; i < cells; ++i) cell(i)->setVisible(false);
    others->Show("CanvasExp", experience);
    others->SetText("CanvasExp.LabelNum", formatText(GetTextInfo(Texts::Experience), amountText(experience)));

    constexpr int cellWidth = 104, experienceWidth = 200;
    centerPrizes(prizes, float(std::max(filled * cellWidth, experience ? experienceWidth : 0)));
}

int SandTableMonsterBattleReportFrame::price() const {
    return StaticDB_ST::Instance()->GetGodKillSTMosterCost(m_result.monster);
}

void SandTableMonsterBattleReportFrame::showPrice() {
    auto* label = get<D_Label>("FailButtonCanvas.PassBtn.CostCanvas.NumLabel");
    label->SetText(std::to_string(price()));
    label->SetColor(enoughColor(GetMainPlayer()->GetCredit() >= price()));
}

void SandTableMonsterBattleReportFrame::payForVictory() {
    if (GetMainPlayer()->GetCredit() < price()) return say(Texts::NeedSparks);
    PayAlertFrame::Instance()->DoPay(PayCredits, price(), PaySandTableSnatch, {}, this);
}

// --- Closing

void SandTableMonsterBattleReportFrame::leave() {
    Close();
    GetMainPlayer()->GoToPuzzle();
}

void SandTableMonsterBattleReportFrame::_doClose() {
    FormBase::_doClose();
    m_shine.stop();
}
