#include "Classes/UI/Uncharted/UNC_BattleReportFrame.h"
#include "Classes/UI/Common/RewardName.h"

#include "Classes/Battle/BattleGround.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/Uncharted/Player_Uncharted.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Battle/BattleFinale.h"
#include "Classes/UI/Common/Price.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/SandTable/TableGoods.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/Uncharted/SeasonRewards.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t { TextPass = 34318, TextStillThere = 993208 };
constexpr int Given = 13;  // effect on the rewards

Player_Uncharted& lands() { return *Player_Uncharted::Instance(); }

}  // namespace

void UNC_BattleReportFrame::Show(const MSG_RESP_UNCHARTED_BATTLE_RESULT& result) {
    m_result = result;
    openOrUpdate();
}

void UNC_BattleReportFrame::_initUI() {
    FormBase::_initUI();
    for (const char* exit : {"ExitBtn", "FailButtonCanvas.ExitBtn"}) onClick(exit, [this] { leave(); });
    onClick("FailButtonCanvas.PassBtn", [this] { pass(); });
}

void UNC_BattleReportFrame::_setText() {
    FormBase::_setText();
    for (const char* exit : {"ExitBtn.Label", "FailButtonCanvas.ExitBtn.Label"}) setText(exit, Texts::Leave);
    setText("Pane.LabelLost", TextStillThere);
}

void UNC_BattleReportFrame::_initData() {
    FormBase::_initData();
    const bool won = m_result.won == 1, canPass = !won && m_result.kind != m_result.Boss;
    show("Pane.RewardCanvas", won);
    show("Pane.LabelLost", !won);
    show("ExitBtn", !canPass);
    show("FailButtonCanvas", canPass);
    shine();
    if (won) showRewards();
    if (canPass) showPass();
    BattleFinale::gather(get<D_Canvas>("WinEffectCanvas"), get<D_Canvas>("Pane"),
                         {get("ExitBtn"), get("FailButtonCanvas")});
    BattleGround::celebrate(won, true);
}

// Called when the window is shown again, for example after the question whether to pay.
void UNC_BattleReportFrame::ShowFrame() {
    FormBase::ShowFrame();
    if (!m_shine.isPlaying()) shine();
}

void UNC_BattleReportFrame::shine() {
    BattleFinale::shine(m_shine, get<D_Canvas>("WinEffectCanvas"),
                        {.won = m_result.won == 1, .light = BattleFinale::GuardLight});
}

void UNC_BattleReportFrame::showRewards() {
    const bool hasItem = m_result.kind == m_result.Boss && itemTables().GetItemDBInfo(m_result.item);
    show("Pane.RewardCanvas.PropRewardCanvas", hasItem);
    constexpr float bothResources = 336;  // width of the score and the stamina
    centerPrizes(get<D_Canvas>("Pane.RewardCanvas"), bothResources);
    if (hasItem) {
        const Goods item{RewardItem, m_result.item, m_result.count};
        showReward(get<D_Canvas>("Pane.RewardCanvas.PropRewardCanvas.Reward"), item, this);
        setText("Pane.RewardCanvas.PropRewardCanvas.LabelName",
                formatText("%s x%d", rewardName(item), item.amount));
        m_shine.add(Given, get("Pane.RewardCanvas.PropRewardCanvas"));
    }
    const std::string score = "Pane.RewardCanvas.ResourceRewardCanvas.CanvasReward_0",
                      stamina = "Pane.RewardCanvas.ResourceRewardCanvas.CanvasReward_1";
    show(score, m_result.score);
    setText(score + ".LabelNum", scoreText(m_result.score));
    show(stamina, m_result.sp);
    setText(stamina + ".LabelNum", std::to_string(m_result.sp));
}

void UNC_BattleReportFrame::showPass() {
    const std::string button = "FailButtonCanvas.PassBtn";
    const int most = StaticDB_Uncharted::Instance()->GetMightLim()->SpikeMax;
    showPrice(get<D_Canvas>(button + ".Price"), {RewardCredits, 0, lands().GetKillGem()});
    setText(button + ".Label", nameAndCount(GetTextInfo(TextPass), lands().info().passes, most));
    get<D_Image>(button + ".ImgBkg")->SetGray(!lands().info().passes);
}

void UNC_BattleReportFrame::pass() {
    if (!lands().info().passes) return say(Texts::OftenEnough);
    const int price = lands().GetKillGem();
    if (ownCredit() < price) return say(Texts::NeedSparks);
    PayAlertFrame::Instance()->DoPay(PayCredits, price, PayUnchartedForce, {}, this);
}

void UNC_BattleReportFrame::leave() {
    Close();
    lands().ReturnUnchartedFromBattle();
}

void UNC_BattleReportFrame::_doClose() {
    FormBase::_doClose();
    m_shine.stop();
}
