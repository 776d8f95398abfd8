#include "Classes/UI/TeamDungeon/TeamDungeonBattleReportFrame.h"

#include <algorithm>
#include <array>
#include <utility>

#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/TeamRooms/TeamRooms.h"
#include "Classes/Net/NetCenter/TeamDefendMessages.h"
#include "Classes/Net/NetCenter/TeamDungeonMessages.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Battle/BattleFinale.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "Classes/UI/Battle/Loot.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/Festivals/FestivalItem.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "engine/base/FormatText.h"
#include "engine/base/Random.h"
#include "engine/base/Time.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextFirstReward = 36542,
    TextWon = 992901,
    TextRuins = 992903,
    TextHeld = 992904,
    TextPickChest = 992911
};
constexpr int BoxEffect = 13;
constexpr float SecondsToChoose = 5;        // after this time, a box opens by itself
constexpr bool Once = false, Twice = true;  // values for `claim`

std::string pathOf(int box) { return formatText("Pane.RewardCanvas.CanvasItem_%d", box + 1); }

}  // namespace

void TeamDungeonBattleReportFrame::_initUI() {
    BaseFrame::_initUI();
    for (int i = 0; i < Boxes; ++i)
        onClick(
            pathOf(i), [=, this] { open(i); }, Silent);
    onClick("ButtonCa.ExitBtn", [this] { exit(); });
    onClick("ButtonCa.DoubleBtn", [this] { buySecond(); });
}

void TeamDungeonBattleReportFrame::_setText() {
    BaseFrame::_setText();
    setText("ButtonCa.DoubleBtn.Label", Texts::TakeDouble);
    setText("Pane.RewardCanvas.FirstRewardCanvas.LabelName", TextFirstReward);
    setText("Pick.LabelPick", TextPickChest);
}

const TeamStage* TeamDungeonBattleReportFrame::stage() const {
    if (m_kind == ReportDefend) return teamTables().GetTeamDefendInfo(m_result.stage);
    return teamTables().GetTeamDungeonInfo(m_result.stage);
}

void TeamDungeonBattleReportFrame::Show(const MSG_RESP_ROOM_RESULT& result, E_ReportType kind) {
    m_result = result;
    m_kind = kind;
    if (IsShow())
        showResult();
    else
        BaseFrame::Show();
}

void TeamDungeonBattleReportFrame::showBoxes(E_ReportType kind) {
    if (!IsShow() || kind != m_kind) return;
    m_result.isFirst = 0;
    showResult();
}

void TeamDungeonBattleReportFrame::showResult() {
    const TeamStage* stage = this->stage();
    const bool won = m_result.won, boxes = won && !showsFirstReward();
    m_claimed = m_mayExit = m_isBoxOpen = false;
    m_secondsLeft = boxes ? SecondsToChoose : 0;
    showCourse();
    BattleFinale::Ending ending{.won = won, .light = BattleFinale::GuardLight};
    if (won) ending.word = GetTextInfo(TextWon);
    BattleFinale::show(m_effects, get<D_Canvas>("EffectCanvas"), ending);
    for (int i = 0; i < Boxes; ++i) {
        show(pathOf(i), boxes);
        showClosedBox(i);
    }
    show("Pick", boxes);
    setText("Pick.LabelTime", secondsText(int(m_secondsLeft)));
    show("Pane.RewardCanvas", won);
    const bool hasFirstReward = showsFirstReward() && stage;
    show("Pane.RewardCanvas.FirstRewardCanvas", hasFirstReward);
    if (hasFirstReward)
        showReward(get<D_Canvas>("Pane.RewardCanvas.FirstRewardCanvas.CanvasItem"), firstRewardOf(*stage),
                   this);
    show("ButtonCa.ExitBtn", !boxes);
    show("ButtonCa.DoubleBtn", false);
    setText("ButtonCa.ExitBtn.Label", won ? Texts::Take : Texts::Leave);
    get("ButtonCa.ExitBtn.Bkg")
        ->SetBackground(ImgFile, won ? "ui/base/button.png" : "ui/base/button_danger.png");
    setText("ButtonCa.DoubleBtn.NumLabel", std::to_string(stage ? stage->DoubleCash : 0));
    // The buttons take the place of the hint to choose a box.
    BattleFinale::gather(get<D_Canvas>("EffectCanvas"), get<D_Canvas>("Pane"),
                         {get("Pick"), get("ButtonCa")});
    PlayFestivalItemEffect(get("Pane.RewardCanvas"));
}

void TeamDungeonBattleReportFrame::showCourse() {
    if (m_kind == ReportDefend) {
        const auto held = int64_t(SceneBattleInterface::Instance()->GetBattleTimeMS() / 1'000);
        setText("Pane.TipLabel",
                formatText(GetTextInfo(TextHeld), held ? FormateTimeTrim(held) : secondsText(0)));
    } else {
        setText("Pane.TipLabel", formatText(GetTextInfo(TextRuins), BattleFrame::Instance()->damage()));
    }
    const BattleFrame::Loot home = BattleFrame::Instance()->broughtHome(),
                            left = BattleFrame::Instance()->leftBehind();
    showLoot(get<D_Canvas>("Pane.Loot.Money"), home.money, left.money);
    showLoot(get<D_Canvas>("Pane.Loot.Crystal"), home.crystal, left.crystal);
    centerRewards(get<D_Canvas>("Pane.Loot"));
    show("Pane.Loot", home.money || home.crystal || left.money || left.crystal);
}

void TeamDungeonBattleReportFrame::Update(float seconds) {
    if (!IsShow() || m_secondsLeft < 1) return;
    m_secondsLeft = std::max(m_secondsLeft - float(int(seconds + 0.5f)), 0.f);
    setText("Pick.LabelTime", secondsText(int(m_secondsLeft)));
    if (m_secondsLeft <= 0) open(engine::randomInt() % Boxes);
}

// --- The boxes

void TeamDungeonBattleReportFrame::showClosedBox(int box) {
    auto* canvas = get<D_Canvas>(pathOf(box));
    canvas->Show("BoxCanvas");
    canvas->Show("RewardCanvas", false);
    canvas->SetTouchEnable(true);
    canvas->SetText("LabelName", "");
}

void TeamDungeonBattleReportFrame::showOpenBox(int box, const RoomPlayerReward& reward) {
    auto* canvas = get<D_Canvas>(pathOf(box));
    canvas->Show("BoxCanvas", false);
    canvas->Show("RewardCanvas");
    canvas->SetTouchEnable(false);
    canvas->SetText("LabelName", text(reward.name));
    const bool known = itemTables().GetItemDBInfo(uint16_t(reward.item));
    canvas->Show("RewardCanvas.CanvasItem", known);
    if (known)
        showReward(canvas->Find<D_Canvas>("RewardCanvas.CanvasItem"),
                   {.type = RewardItem, .id = int32_t(reward.item), .amount = reward.count}, this);
    m_effects.add(BoxEffect, canvas->Find("RewardCanvas"));
}

// Whichever box the player opens, his own reward is in it.
void TeamDungeonBattleReportFrame::open(int box) {
    if (m_isBoxOpen || !m_result.won || showsFirstReward()) return;
    m_isBoxOpen = true;
    m_secondsLeft = 0;
    RoomPlayerReward own{};
    for (const RoomPlayerReward& reward : Message::entries(m_result.rewards, m_result.count))
        if (reward.userId == ownId()) own = reward;
    ::setText(own.name, ownName());
    showOpenBox(box, own);
    showOthersRewards(box);
    show("Pick", false);
    show("ButtonCa.ExitBtn");
    show("ButtonCa.DoubleBtn");
}

// Shows the teammates' rewards in the other boxes, beginning with a random box.
void TeamDungeonBattleReportFrame::showOthersRewards(int ownBox) {
    std::array<bool, Boxes> isOpen{};
    isOpen[size_t(ownBox)] = true;
    constexpr int starts = 10;  // so that the first two boxes are a little more likely
    int box = engine::randomInt() % starts % Boxes;
    for (const RoomPlayerReward& reward : Message::entries(m_result.rewards, m_result.count)) {
        if (!reward.userId || reward.userId == ownId()) continue;
        if (!std::ranges::count(isOpen, false)) return;  // the list lacks the player himself
        while (isOpen[size_t(box)]) box = (box + 1) % Boxes;
        isOpen[size_t(box)] = true;
        showOpenBox(box, reward);
    }
}

// --- Buttons

void TeamDungeonBattleReportFrame::claim(bool second) {
    if (std::exchange(m_claimed, true)) return;
    m_claimedAt = engine::Time::now();
    const bool fromBox = !showsFirstReward();
    if (m_kind == ReportDefend)
        RequestTeamDefendReward(fromBox, second);
    else
        RequestRoomDungeonReward(fromBox, second);
}

// After the reward for a first victory, the answer shows the boxes. If it doesn't arrive within five seconds,
// the next tap leaves.
void TeamDungeonBattleReportFrame::exit() {
    constexpr double patience = 5'000;  // ms
    const bool isAnswerLost = m_claimed && engine::Time::now() > m_claimedAt + patience;
    const bool boxesFollow = showsFirstReward() && !m_mayExit && !isAnswerLost;
    claim(Once);
    if (!boxesFollow) leave();
}

void TeamDungeonBattleReportFrame::buySecond() {
    const int price = stage() ? stage()->DoubleCash : 0;
    if (ownCredit() < price) return say(Texts::NeedSparks);
    PayAlertFrame::Instance()->DoPay(PayCredits, price, PayTeamDungeonReward, {}, this);
}

void TeamDungeonBattleReportFrame::SendRequestRewardByCredit() {
    claim(Twice);
    leave();
}

void TeamDungeonBattleReportFrame::leave() {
    Close();
    BattleFrame::Instance()->Close();
    Battles::home();
}

void TeamDungeonBattleReportFrame::Close(bool animated) {
    m_effects.stop();
    StopFestivalRewardEffect();
    BaseFrame::Close(animated);
}
