#include "Classes/UI/Uncharted/UNC_BattleReportFrame.h"

#include "Classes/Battle/BattleGround.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/Uncharted/Player_Uncharted.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Battle/BattleFinale.h"
#include "Classes/UI/Common/Price.h"
#include "Classes/UI/SandTable/TableGoods.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/Uncharted/SeasonRewards.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"

namespace {

enum : uint32_t { TextWinIt = 34318, TextStillThere = 993208 };

Player_Uncharted& lands() { return *Player_Uncharted::Instance(); }

}  // namespace

void UNC_BattleReportFrame::Show(const MSG_RESP_UNCHARTED_BATTLE_RESULT& result) {
    m_result = result;
    openOrUpdate();
}

void UNC_BattleReportFrame::_initUI() {
    FormBase::_initUI();
    for (const char* exit : {"ExitBtn", "FailButtonCanvas.ExitBtn"}) onClick(exit, [this] { leave(); });
    onClick("FailButtonCanvas.PassBtn", [this] { payForVictory(); });
}

void UNC_BattleReportFrame::_setText() {
    FormBase::_setText();
    for (const char* exit : {"ExitBtn.Label", "FailButtonCanvas.ExitBtn.Label"}) setText(exit, Texts::Leave);
    setText("Pane.LabelLost", TextStillThere);
}

void UNC_BattleReportFrame::_initData() {
    FormBase::_initData();
    const bool canPay = !won() && !foughtBoss();
    show("Pane.RewardCanvas", won());
    show("Pane.LabelLost", !won());
    show("ExitBtn", !canPay);
    show("FailButtonCanvas", canPay);
    shine();
    if (won()) showPrize();  // after `shine`, which stops all effects of the report
    if (canPay) showOffer();
    BattleFinale::gather(get<D_Canvas>("WinEffectCanvas"), get<D_Canvas>("Pane"),
                         {get("ExitBtn"), get("FailButtonCanvas")});
    BattleGround::celebrate(won());
}

// Called when the window is shown again, for example after the question whether to pay.
void UNC_BattleReportFrame::ShowFrame() {
    FormBase::ShowFrame();
    if (!m_shine.isPlaying()) shine();
}

void UNC_BattleReportFrame::shine() {
    BattleFinale::shine(m_shine, get<D_Canvas>("WinEffectCanvas"),
                        {.won = won(), .light = BattleFinale::GuardLight});
}

// Shows the boss's gift, and the score and stamina that were won.
void UNC_BattleReportFrame::showPrize() {
    auto* prizes = get<D_Canvas>("Pane.RewardCanvas");
    const ItemInfo gift = foughtBoss() ? ItemInfo{m_result.item, m_result.count} : ItemInfo{};
    showWonItem(prizes, gift, m_shine, this);
    constexpr float scoreAndStamina = 336;  // the width of both together
    centerPrizes(prizes, scoreAndStamina);
    const std::string score = "ResourceRewardCanvas.CanvasReward_0",
                      stamina = "ResourceRewardCanvas.CanvasReward_1";
    prizes->Show(score, m_result.score);
    prizes->SetText(score + ".LabelNum", scoreText(m_result.score));
    prizes->Show(stamina, m_result.sp);
    prizes->SetText(stamina + ".LabelNum", std::to_string(m_result.sp));
}

// --- Winning after all, for sparks

void UNC_BattleReportFrame::showOffer() {
    const std::string button = "FailButtonCanvas.PassBtn";
    const int left = lands().info().passes, most = StaticDB_Uncharted::Instance()->GetMightLim()->SpikeMax;
    showPrice(get<D_Canvas>(button + ".Price"), {.type = RewardCredits, .amount = lands().GetKillGem()});
    setText(button + ".Label", nameAndCount(GetTextInfo(TextWinIt), left, most));
    get<D_Image>(button + ".ImgBkg")->SetGray(!left);
}

void UNC_BattleReportFrame::payForVictory() {
    if (!lands().info().passes) return say(Texts::OftenEnough);
    const int price = lands().GetKillGem();
    if (ownCredit() < price) return say(Texts::NeedSparks);
    PayAlertFrame::Instance()->DoPay(PayCredits, price, PayUnchartedForce, {}, this);
}

// --- Closing

void UNC_BattleReportFrame::leave() {
    Close();
    lands().ReturnUnchartedFromBattle();
}

void UNC_BattleReportFrame::_doClose() {
    FormBase::_doClose();
    m_shine.stop();
}
