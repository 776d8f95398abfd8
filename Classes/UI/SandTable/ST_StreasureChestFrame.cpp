#include "Classes/UI/SandTable/ST_StreasureChestFrame.h"

#include <algorithm>
#include <cmath>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/Common/RewardName.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr uint32_t TextChest = 34427;
constexpr int ClosedEffect = 242, OpensEffect = 13, FoundEffect = 14;
constexpr uint16_t OpenSound = 1041;
constexpr int Boxes = ChestInfo::Boxes;
const char* const canvases[Boxes] = {"OneCanvas", "TwoCanvas", "ThreeCanvas"};

SandTableEvents& events() { return GetPuzzlePlayer()->events(); }
// Returns the path of a control in the canvas of a box.
std::string in(int box, const char* part) { return std::string(canvases[box]) + "." + part; }

}  // namespace

void ST_StreasureChestFrame::_initUI() {
    FormBase::_initUI();
    for (int box = 0; box < Boxes; ++box) {
        onClick(in(box, "BuyBtn"), [this, box] { buy(box); });
        onClick(in(box, "Reward"), [this, box] { showDetails(events().chest().boxes[box].item); });
    }
    get("ButtomCanvas.EssenceCanvas.Image")->setTag(Resource::BlueInk);
    onClick("ButtomCanvas.EssenceCanvas.Image", &ST_StreasureChestFrame::_IconClick, Silent);
    m_details.attach(this, "CanvasPop", "ShadeBg");
}

void ST_StreasureChestFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextChest));
    setText("CanvasPop.TitleLabel", Texts::Item);
}

void ST_StreasureChestFrame::_initData() {
    FormBase::_initData();
    m_requested = 0;
    m_details.hide();
    for (int box = 0; box < Boxes; ++box) showBox(box);
    showInk();
    Update();
}

void ST_StreasureChestFrame::Refresh() {
    if (!IsShow()) return;
    for (int box = 0; box < Boxes; ++box) showBox(box);
}

void ST_StreasureChestFrame::showInk() {
    if (!IsShow()) return;
    setText("ButtomCanvas.EssenceCanvas.Label", amountText(GetMainPlayer()->GetBlueEssence()));
    showPrices();
}

void ST_StreasureChestFrame::Update() {
    if (!IsShow()) return;
    const float left = events().chestSeconds();
    show("CountDown", left > 0);
    if (left > 0)
        setText("CountDown", formatText(GetTextInfo(Texts::TimeLeft),
                                        FormateTime(int64_t(std::ceil(left)), FormateSeconds)));
    else if (events().chest().opened() < Boxes)
        Close();
}

void ST_StreasureChestFrame::showPrices() {
    const ChestInfo& chest = events().chest();
    m_price = chest.prices[std::min(chest.opened() + m_requested, Boxes - 1)];
    for (int box = 0; box < Boxes; ++box) {
        auto* label = get<D_Label>(in(box, "BuyBtn.NumLabel"));
        label->SetText(std::to_string(m_price));
        label->SetColor(enoughColor(GetMainPlayer()->GetBlueEssence() >= m_price));
    }
}

void ST_StreasureChestFrame::showBox(int box) {
    const ChestInfo::Box& found = events().chest().boxes[box];
    m_shine[box].stop();
    show(in(box, "BoxImage"), !found.opened);
    show(in(box, "BuyBtn"), !found.opened);
    show(in(box, "Reward"), found.opened);
    show(in(box, "LabelName"), found.opened);
    D_Control* reward = get(in(box, "Reward"));
    reward->stopActions();
    reward->setScale(1);
    if (found.opened) {
        const Goods goods{.type = RewardItem, .id = found.item, .amount = found.count};
        showReward(get<D_Canvas>(in(box, "Reward")), goods);
        setText(in(box, "LabelName"), rewardName(goods));
    } else {
        setPicture(in(box, "BoxImage"), "ui/res/defensivebattle/close_box.png");
        m_shine[box].play(ClosedEffect, get(in(box, "BoxImage")));
    }
}

void ST_StreasureChestFrame::buy(int box) {
    constexpr int cells = 1;  // free places in the bag for what is in the box
    if (CItemMgr::Instance()->CheckBagGridIsFull(cells, this)) return;
    const uint32_t ink = GetMainPlayer()->GetBlueEssence();
    if (ink < m_price) return say(formatText(GetTextInfo(Texts::NeedMore), GetTextInfo(Texts::BlueInk)));
    BuyItem(box);
}

void ST_StreasureChestFrame::BuyItem(int box) {
    if (!IsShow() || box < 0 || box >= Boxes || events().chest().boxes[box].opened) return;
    // If no answer has arrived, the player can request again, but pays only once.
    if (!RequestChestOpen(uint8_t(box)) || m_paid[box]) return;
    const uint32_t ink = GetMainPlayer()->GetBlueEssence();
    m_paid[box] = std::min(m_price, ink);
    ++m_requested;
    GetMainPlayer()->SetBlueEssence(ink - m_paid[box]);
    showPrices();
}

void ST_StreasureChestFrame::UpdateChest(const MSG_RESP_CHESTOPEN& opened) {
    if (opened.box >= Boxes) return;
    const uint32_t paid = std::exchange(m_paid[opened.box], 0u);
    m_requested = std::max(m_requested - 1, 0);
    if (opened.result != opened.Opened) {
        GetMainPlayer()->SetBlueEssence(GetMainPlayer()->GetBlueEssence() + paid);
        showInk();
        return Refresh();
    }
    if (!IsShow()) return;
    constexpr float opens = 0.8f;  // seconds
    const int box = opened.box;
    D_Control* picture = get(in(box, "BoxImage"));
    setPicture(in(box, "BoxImage"), "ui/res/defensivebattle/open_box.png");
    showPrices();
    show(in(box, "BuyBtn"), false);
    m_shine[box].play(OpensEffect, picture);
    AudioManager::Instance()->PlayEffect(OpenSound);
    const auto presentIt = bind(this, [this, box] { present(box); });
    picture->run(Sequence::create(Delay::create(opens), Call::create(presentIt)));
}

void ST_StreasureChestFrame::present(int box) {
    if (!IsShow() || !events().chest().boxes[box].opened) return;
    constexpr float small = 0.1f, seconds = 0.2f;  // the reward grows from the size `small`
    showBox(box);
    D_Control* reward = get(in(box, "Reward"));
    reward->setScale(small);
    reward->run(ScaleTo::create(seconds, 1));
    m_shine[box].play(FoundEffect, reward);
}

void ST_StreasureChestFrame::showDetails(int item) {
    if (item <= 0) return;
    constexpr int one = 1;
    const Goods goods{.type = RewardItem, .id = item};  // without an amount
    showReward(get<D_Canvas>("CanvasPop.CanvasMain.Reward"), goods);
    setText("CanvasPop.CanvasMain.NameLabel", rewardName(goods));
    setText("CanvasPop.CanvasMain.TipLabel", GetItemDesc(uint16_t(item), one));
    m_details.show();
}

void ST_StreasureChestFrame::_doClose() {
    FormBase::_doClose();
    for (Effects& shine : m_shine) shine.stop();
    for (int box = 0; box < Boxes; ++box) get(in(box, "BoxImage"))->stopActions();
}
