#include "Classes/UI/Activity/BingoFrame.h"

#include <algorithm>

#include "Classes/Logic/Mail/Mail.h"
#include "Classes/Platform/base/Helpers.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Activity/SmashEggRewardFrame.h"
#include "Classes/UI/Bag/GetRewardFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

using Info = MSG_RESP_AC_TAG_BINGO_INFO;
using Rewards = MSG_RESP_AC_TAG_BINGO_GRIDREWARD;
constexpr int Prizes = 20, Squares = 16, RewardSlots = 3;
constexpr int PrizeEffect = 170, SignEffect = 169;

enum : uint32_t { TextTitle = 993753, TextPrice = 1905, TextEach = 1907, TextAll = 1908 };

// Null for a prize that the record doesn't list yet.
BingoPrize* prizeOf(Info& info, int number) {
    const int count = std::min<int>(info.prizeCount, Prizes);
    BingoPrize* end = info.prizes + count;
    BingoPrize* found =
        std::find_if(info.prizes, end, [=](const BingoPrize& p) { return p.number == number; });
    return found == end ? nullptr : found;
}

bool isSigned(const Info& info, int square) {
    return std::ranges::count(Message::entries(info.cells, info.signedCount), square) > 0;
}

// Swings the picture of a prize that can be taken.
void swing(Node* node) {
    node->setAnchor({0.5f, 0.4f});
    node->run(RepeatForever::create(
        Sequence::create({Delay::create(0.4f), RotateBy::create(0.12f, -20), RotateBy::create(0.08f, 35),
                          RotateBy::create(0.06f, -30), RotateBy::create(0.03f, 15), Delay::create(1.2f)})));
}

// Makes the face on a square pulse, with random pauses so that the squares don't move together.
void pulse(Node* node) {
    const auto between = [](int low, int high) { return float(randomBetweenInt(low, high)) / 100; };
    node->run(RepeatForever::create(
        Sequence::create({Delay::create(between(10, 60)), ScaleTo::create(between(6, 10), 1.15f, 0.9f),
                          ScaleTo::create(between(3, 5), 0.9f, 1.15f), ScaleTo::create(between(3, 5), 1),
                          Delay::create(between(100, 160))})));
}

std::string square(int number) { return formatText("FormCanvas.Sign_%d", number); }

}  // namespace

BingoFrame::BingoFrame() : ActivityGame("Bingo.xml", TextTitle) {}

void BingoFrame::_initUI() {
    ActivityGameFrame::_initUI();
    for (int i = 1; i <= Prizes; ++i)
        onClick(formatText("FormCanvas.Reward_%d", i), [this, i] { prizeClick(i); });
    for (int i = 1; i <= Squares; ++i)
        onClick(square(i), [this, i] {
            if (!isSigned(info(), i) && canPay(info().price)) RequestAcBingoSign(uint8_t(mark()), uint8_t(i));
        });
}

void BingoFrame::_setText() {
    ActivityGameFrame::_setText();
    setText("RightCanvas.LabelNum_2", TextPrice);
    setText("RightCanvas.Tip_1", TextEach);
    setText("RightCanvas.Tip_2", TextAll);
}

void BingoFrame::Close(bool animated) {
    m_signed.stop();
    ActivityGameFrame::Close(animated);
}

void BingoFrame::begin() {
    m_signed.stop();
    showSquares(0);
}

void BingoFrame::refresh() {
    const auto rewards = activities->list<Rewards>();
    showCoinPrice(get<D_Canvas>("RightCanvas.Price"), info().price);
    showCells("RightCanvas.Item_1_", Message::entries(rewards.sign, rewards.signCount), RewardSlots);
    showCells("RightCanvas.Item_2_", Message::entries(rewards.card, rewards.cardCount), RewardSlots);
    showPrizes();
}

void BingoFrame::recordCame() {
    if (info().status != Info::Renewed) return Reflash();
    change([](Info& record) { record.status = 0; });
    _initData();
}

void BingoFrame::showPrizes() {
    Info record = info();
    m_shine.stop();
    for (int i = 1; i <= Prizes; ++i) {
        auto* prize = get<D_Canvas>(formatText("FormCanvas.Reward_%d", i));
        auto* image = prize->Find<D_Image>("Img");
        image->stopActions();
        image->setRotation(0);
        const BingoPrize* state = prizeOf(record, i);
        const bool taken = state && state->taken;
        image->setVisible(!taken);
        prize->Show("ImgTick", taken);
        prize->SetTouchEnable(!taken);
        if (!state || !state->reached || taken) continue;
        m_shine.add(PrizeEffect, prize);
        swing(image);
    }
}

void BingoFrame::showSquares(int fresh) {
    constexpr float turnSeconds = 0.15f;
    const Info record = info();
    for (int i = 1; i <= Squares; ++i) {
        auto* canvas = get<D_Canvas>(square(i));
        D_Control *smile = canvas->Find("ImgSmile"), *star = canvas->Find("ImgStar");
        const bool done = isSigned(record, i);
        canvas->Show("Sel", done);
        canvas->SetTouchEnable(!done);
        if (!done) {
            star->setVisible(false);
            if (fresh && smile->isVisible()) continue;  // its animation continues
            smile->stopActions();
            smile->setScale(1);
            smile->setVisible(true);
            pulse(smile);
            continue;
        }
        smile->stopActions();
        star->stopActions();
        smile->setScale(1);
        star->setScale(1);
        smile->setVisible(i == fresh);
        star->setVisible(i != fresh);
        if (i != fresh) continue;
        m_signed.add(SignEffect, canvas);
        smile->run(Sequence::create({ScaleTo::create(turnSeconds, 0, 1), Call::create(bind(smile, [=](Node*) {
                                         smile->setVisible(false);
                                         smile->setScale(1);
                                         star->setScale(0, 1);
                                         star->setVisible(true);
                                         star->run(ScaleTo::create(turnSeconds, 1, 1));
                                     }))}));
    }
}

void BingoFrame::Server_RespAcBingoSign(const MSG_RESP_AC_BINGO_SIGN& m) {
    using Reply = MSG_RESP_AC_BINGO_SIGN;
    if (!answered(m, {{Reply::MailFull, Texts::LettersFull}, {Reply::TooPoor, Texts::TooFewButtons}})) return;
    activities->setCoins(m.coins);
    change([&](Info& record) {
        for (const BingoPrize& reached : Message::entries(m.prizes, m.prizeCount)) {
            if (BingoPrize* known = prizeOf(record, reached.number))
                known->reached = 1;
            else if (record.prizeCount < Prizes)
                record.prizes[record.prizeCount++] = reached;
        }
        if (!isSigned(record, m.cell) && record.signedCount < Squares)
            record.cells[record.signedCount++] = m.cell;
    });
    if (!IsShow()) return;
    showSquares(m.cell);
    Reflash();
    const auto rewards = activities->list<Rewards>();
    std::vector<RewardFlights::Flight> flights;
    const auto fly = [&](const char* slot, std::span<const AC_Reward_Info> won) {
        for (size_t i = 0; i < won.size(); ++i)
            flights.push_back({get("RightCanvas." + (slot + std::to_string(i + 1))), goodsOf(won[i])});
    };
    fly("Item_1_", Message::entries(rewards.sign, rewards.signCount));
    if (info().signedCount >= Squares) fly("Item_2_", Message::entries(rewards.card, rewards.cardCount));
    m_flights.start(this, flights);
}

void BingoFrame::prizeClick(int number) {
    Info record = info();
    const BingoPrize* prize = prizeOf(record, number);
    if (prize && !prize->taken) {  // requests the prize; if the mailbox is full, opens it instead
        if (playerMail->ChecktGoodsEmailCount()) RequestAcBingoGain(uint8_t(mark()), uint8_t(number));
        return;
    }
    const auto rewards = activities->list<Rewards>();
    SmashEggRewardFrame::Instance()->Show(Message::entries(rewards.pool, rewards.poolCount), this);
}

void BingoFrame::Server_RespAcBingoGain(const MSG_RESP_AC_BINGO_GAIN& m) {
    using Reply = MSG_RESP_AC_BINGO_GAIN;
    if (!answered(m, {{Reply::MailFull, Texts::LettersFull}})) return;
    change([&](Info& record) {
        if (BingoPrize* prize = prizeOf(record, m.prize)) prize->taken = 1;
    });
    Reflash();
    GetRewardFrame::Instance()->Show({.rewards = {goodsOf(m.reward)}});
}
