#include "Classes/UI/Activity/TruntableFrame.h"

#include <algorithm>

#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Mail/Mail.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Activity/ActivityExFrame.h"
#include "Classes/UI/Bag/GetRewardFrame.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Progress.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

using Info = MSG_RESP_AC_TAG_TRUNTABLE_INFO;
constexpr int BoxEffect = 164, RareEffects[] = {165, 166, 167}, HitEffect = 168;
constexpr int StepSound = 1057, HitSound = 1058;

enum : uint32_t {
    TextTitle = 993750,
    TextLuck = 1901,
    TextSpins = 1904,
    TextOnce = 993751,
    TextTenTimes = 993752
};

// The state of the box for this number of spins; null until the player has reached the number.
Info::Reached* reachedBox(Info& info, int spins) {
    const size_t count = std::min<size_t>(info.reachedCount, std::size(info.reached));
    for (size_t i = 0; i < count; ++i)
        if (info.reached[i].spins == spins) return &info.reached[i];
    return nullptr;
}

// Wobbles a box that can be opened.
void wobble(Node* node) {
    node->run(RepeatForever::create(Sequence::create(
        {Delay::create(0.4f), ScaleTo::create(0.08f, 1.2f, 0.95f), ScaleTo::create(0.05f, 0.95f, 1.2f),
         ScaleTo::create(0.03f, 1), Delay::create(2.1f)})));
}

}  // namespace

TruntableFrame::TruntableFrame() : ActivityGame("Truntable.xml", TextTitle) {}

D_Canvas* TruntableFrame::cell(int index) const {
    return get<D_Canvas>(formatText("FormCanvas.Item_%d", index + 1));
}

void TruntableFrame::_initUI() {
    ActivityGameFrame::_initUI();
    onClick("FormCanvas.CenterCanvas.Go_1", [this] { spin(1); });
    onClick("FormCanvas.CenterCanvas.Go_10", [this] { spin(TenAtOnce); });
    for (int i = 0; i < Boxes; ++i)
        onClick(formatText("RewardCanvas.RewardItem_%d", i + 1), [this, i] { boxClick(i); });
}

void TruntableFrame::_setText() {
    ActivityGameFrame::_setText();
    const std::string center = "FormCanvas.CenterCanvas.";
    setText(center + "LuckyLabel", TextLuck);
    setText(center + "Go_1.Label", TextOnce);
    setText(center + "Go_10.Label", TextTenTimes);
}

void TruntableFrame::begin() {
    m_index = NoCell;
    m_hits.clear();
    const auto ring = activities->list<MSG_RESP_AC_TAG_TRUNTABLE_GRIDREWARD>();
    for (int i = 0; i < Cells; ++i) {
        D_Canvas* canvas = cell(i);
        const AC_Reward_Info& reward = ring.cells[i];
        canvas->Show("Bkg", reward.mark == MSG_RESP_AC_TAG_TRUNTABLE_GRIDREWARD::Rare);
        if (reward.kind) showReward(canvas->Find<D_Canvas>("Reward"), goodsOf(reward), this);
        canvas->Show("Reward", reward.kind);
    }
    clearMarks();
    enableSpins(true);
}

void TruntableFrame::refresh() {
    const Info record = info();
    const std::string center = "FormCanvas.CenterCanvas.";
    setText(center + "TipLabel", formatText(GetTextInfo(TextSpins), record.spins));
    showCoinPrice(get<D_Canvas>(center + "Go_1.Price"), record.price);
    showCoinPrice(get<D_Canvas>(center + "Go_10.Price"), TenAtOnce * record.price);
    // The luck after a spin is shown when the light has stopped.
    if (m_index == NoCell) setText(center + "LuckyNum", formatText("+%d%%", record.luck));
    showBoxes();
}

void TruntableFrame::enableSpins(bool on) {
    enable("FormCanvas.CenterCanvas.Go_1", on);
    enable("FormCanvas.CenterCanvas.Go_10", on);
}

// --- Boxes for many spins

std::vector<AC_Reward_Info> TruntableFrame::boxes() const {
    const auto list = activities->list<MSG_RESP_AC_TAG_TRUNTABLE_COUNTREWARD>();
    const auto all = Message::entries(list.rewards, list.count);
    std::vector<AC_Reward_Info> sorted(all.begin(), all.end());
    std::ranges::stable_sort(sorted, {}, [](const AC_Reward_Info& reward) { return reward.extra; });
    return sorted;
}

void TruntableFrame::showBoxes() {
    Info record = info();
    const std::vector<AC_Reward_Info> all = boxes();
    int lastReached = 0;  // the number of the last box that the player has reached, from 1; 0: none
    m_boxShine.stop();
    for (int i = 0; i < Boxes; ++i) {
        auto* box = get<D_Canvas>(formatText("RewardCanvas.RewardItem_%d", i + 1));
        auto* image = box->Find<D_Image>("Img");
        image->stopActions();
        image->setScale(1);
        box->setVisible(size_t(i) < all.size());
        if (size_t(i) >= all.size()) continue;
        const Info::Reached* reached = reachedBox(record, all[size_t(i)].extra);
        box->SetText("Num", std::to_string(all[size_t(i)].extra));
        image->SetImage(reached && reached->taken ? "ui/res/dunge/box1_open.png" : "ui/res/domain/box1.png");
        image->SetGray(!reached);
        box->SetTouchEnable(!reached || !reached->taken);
        if (!reached) continue;
        lastReached = i + 1;
        if (reached->taken) continue;
        m_boxShine.add(BoxEffect, box);
        wobble(image);
    }
    // Each box is in the middle of its part of the bar. After the last box, the bar is full.
    auto* bar = get<D_Progress>("RewardCanvas.RewardBkg");
    bar->SetMaximum(2 * Boxes);
    const int boxCount = std::min(int(all.size()), Boxes);
    if (!lastReached)
        bar->SetContentValue(0);
    else
        bar->SetContentValue(lastReached == boxCount ? 2 * Boxes : 2 * lastReached - 1);
}

void TruntableFrame::boxClick(int index) {
    const std::vector<AC_Reward_Info> all = boxes();
    if (size_t(index) >= all.size()) return;
    const AC_Reward_Info& box = all[size_t(index)];
    Info record = info();
    const Info::Reached* reached = reachedBox(record, box.extra);
    if (reached && !reached->taken) {
        if (playerMail->ChecktGoodsEmailCount()) RequestAcTruntableGain(uint8_t(mark()), box.extra);
        return;
    }
    ShowRewardPopInfo({box.kind, box.id, box.amount}, this);
}

void TruntableFrame::Server_RespAcTruntableGain(const MSG_RESP_AC_TRUNTABLE_GAIN& m) {
    if (!answered(m)) return;
    change([&](Info& record) {
        if (Info::Reached* box = reachedBox(record, m.reward.extra)) box->taken = 1;
    });
    Reflash();
    GetRewardFrame::Instance()->Show({.rewards = {goodsOf(m.reward)}, .box = "ui/res/domain/box1.png"});
}

// --- A spin

void TruntableFrame::spin(int count) {
    // Only the price of one spin is checked. If the player can't pay ten, the server refuses.
    if (!canPay(info().price) || !playerMail->ChecktGoodsEmailCount()) return;
    m_lock.ask([&] { return RequestAcTruntableBegin(uint8_t(mark()), uint8_t(count)); });
}

void TruntableFrame::Server_RespAcTruntableBegin(const MSG_RESP_AC_TRUNTABLE_BEGIN& m) {
    using Reply = MSG_RESP_AC_TRUNTABLE_BEGIN;
    m_lock.release();
    // Sets the red dot after refusals, too. `answered` sets it only after a success.
    ActivityExFrame::Instance()->SetHitFlag(ActivityEntry, m.mark, m.seen);
    if (!answered(m, {{Reply::TooPoor, Texts::TooFewButtons},
                      {Reply::MailFull, Texts::LettersFull},
                      {Reply::Vanished, GameIsOver}})) {
        if (m.mark == mark()) Reflash();
        return;
    }
    m_hits.clear();
    // Cells that don't exist are skipped, since the light would never find them.
    for (uint8_t hit : Message::entries(m.cells, m.count))
        if (hit >= 1 && hit <= Cells) ++m_hits[hit - 1];
    activities->setCoins(m.coins);
    const std::vector<AC_Reward_Info> all = boxes();
    change([&](Info& record) {
        record.spins = m.spins;
        record.luck = m.luck;
        for (const AC_Reward_Info& box : all)
            if (m.spins >= box.extra && !reachedBox(record, box.extra) && record.reachedCount < Boxes)
                record.reached[record.reachedCount++] = {.spins = box.extra};
    });
    if (!IsShow()) return;
    startSpin();
    Reflash();
}

void TruntableFrame::startSpin() {
    enableSpins(false);  // until the light stops
    m_interval = 1;
    m_growth = 0.008;
    m_frames = -1;
    m_slowsDown = false;
    m_stops = false;
    clearMarks();
    m_index = 0;
    moveLight(m_index);
    if (m_hits.empty()) endSpin();
}

void TruntableFrame::LoadFrame() {
    constexpr int firstSlowCell = 10;
    constexpr double slowEnough = 6;  // frames in each cell; at this speed, the light can stop
    if (m_index == NoCell) return;
    if (m_slowsDown && !m_stops) {
        m_interval += m_growth;
        m_growth += 0.1;
        m_stops = m_interval >= slowEnough;
    }
    if (++m_frames < m_interval) return;
    m_frames = 0;
    if (m_index + 1 >= firstSlowCell) m_slowsDown = true;
    m_index = (m_index + 1) % Cells;
    moveLight(m_index);
    if (m_hits.empty()) endSpin();
}

void TruntableFrame::moveLight(int index) {
    const bool hits = m_stops && m_hits.contains(index);
    if (hits) m_won[index] = m_hits.extract(index).mapped();
    showMarks(index);
    AudioManager::Instance()->PlayEffect(hits ? HitSound : StepSound);
    if (!hits) return;
    const bool isRare = cell(index)->Find("Bkg")->isVisible();
    if (isRare)
        for (int effect : RareEffects) m_shine.add(effect, cell(index));
    else
        m_shine.add(HitEffect, cell(index));
}

void TruntableFrame::showMarks(int light) {
    for (int i = 0; i < Cells; ++i) {
        D_Canvas* canvas = cell(i);
        const int count = m_won.contains(i) ? m_won[i] : 0;
        canvas->Show("Sel", count || i == light);
        canvas->Show("Num", count > 1);
        if (count > 1) canvas->SetText("Num", timesText(count));
    }
}

void TruntableFrame::clearMarks() {
    m_won.clear();
    m_shine.stop();
    showMarks(NoCell);
}

void TruntableFrame::endSpin() {
    m_index = NoCell;
    enableSpins(true);
    Reflash();
    const auto ring = activities->list<MSG_RESP_AC_TAG_TRUNTABLE_GRIDREWARD>();
    std::vector<RewardFlights::Flight> flights;
    for (auto [index, count] : m_won) flights.push_back({cell(index), goodsOf(ring.cells[index])});
    m_flights.start(this, flights);
    if (!m_won.empty()) say(Texts::ComesByMail);
}

void TruntableFrame::Close(bool animated) {
    m_boxShine.stop();
    m_index = NoCell;
    ActivityGame::Close(animated);
}
