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

enum : uint32_t { TextTitle = 993753, TextPrice = 1905, TextPerSquare = 1907, TextPerCard = 1908 };
// Paths, without the final number, of the cells with the rewards for each square and for a whole card.
constexpr const char *PerSquare = "RightCanvas.Item_1_", *PerCard = "RightCanvas.Item_2_";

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

// Makes the face on a square pulse, with random pauses so that the squares don't move together.
void pulse(Node* node) {
    const auto between = [](int low, int high) { return float(randomBetweenInt(high, low)) / 100; };
    node->run(RepeatForever::create(
        Sequence::create({Delay::create(between(10, 60)), ScaleTo::create(between(6, 10), 1.15f, 0.9f),
                          ScaleTo::create(between(3, 5), 0.9f, 1.15f), ScaleTo::create(between(3, 5), 1),
                          Delay::create(between(100, 160))})));
}

std::string squarePath(int square) { return formatText("FormCanvas.Sign_%d", square); }
std::string prizePath(int prize) { return formatText("FormCanvas.Reward_%d", prize); }

}  // namespace

BingoFrame::BingoFrame() : ActivityGame("Bingo.xml", TextTitle) {}

void BingoFrame::_initUI() {
    ActivityGameFrame::_initUI();
    for (int prize = 1; prize <= Prizes; ++prize)
        onClick(prizePath(prize), [this, prize] { prizeClick(prize); });
    for (int square = 1; square <= Squares; ++square)
        onClick(squarePath(square), [this, square] {
            if (!isSigned(info(), square) && canPay(info().price))
                RequestAcBingoSign(uint8_t(mark()), uint8_t(square));
        });
}

void BingoFrame::_setText() {
    ActivityGameFrame::_setText();
    setText("RightCanvas.LabelNum_2", TextPrice);
    setText("RightCanvas.Tip_1", TextPerSquare);
    setText("RightCanvas.Tip_2", TextPerCard);
}

void BingoFrame::Close(bool animated) {
    m_signed.stop();
    ActivityGameFrame::Close(animated);
}

void BingoFrame::begin() {
    m_signed.stop();
    showSquares(NoSquare);
}

void BingoFrame::refresh() {
    const auto rewards = activities->list<Rewards>();
    showCoinPrice(get<D_Canvas>("RightCanvas.Price"), info().price);
    showCells(PerSquare, Message::entries(rewards.sign, rewards.signCount), RewardSlots);
    showCells(PerCard, Message::entries(rewards.card, rewards.cardCount), RewardSlots);
    showPrizes();
}

void BingoFrame::recordCame() {
    if (info().status != Info::Renewed) return Reflash();
    change([](Info& record) { record.status = ActivityDone; });
    _initData();
}

void BingoFrame::showPrizes() {
    constexpr float pause = 0.4f, rest = 1.2f;
    Info record = info();
    m_shine.stop();
    for (int prize = 1; prize <= Prizes; ++prize) {
        auto* canvas = get<D_Canvas>(prizePath(prize));
        auto* image = canvas->Find<D_Image>("Img");
        image->stopActions();
        image->setRotation(0);
        const BingoPrize* state = prizeOf(record, prize);
        const bool taken = state && state->taken;
        image->setVisible(!taken);
        canvas->Show("ImgTick", taken);
        canvas->SetTouchEnable(!taken);
        if (!state || !state->reached || taken) continue;
        m_shine.add(PrizeEffect, canvas);
        rock(image, pause, rest);
    }
}

void BingoFrame::showSquares(int fresh) {
    const Info record = info();
    for (int square = 1; square <= Squares; ++square) {
        auto* canvas = get<D_Canvas>(squarePath(square));
        D_Control *smile = canvas->Find("ImgSmile"), *star = canvas->Find("ImgStar");
        const bool done = isSigned(record, square);
        canvas->Show("Sel", done);
        canvas->SetTouchEnable(!done);
        if (!done && fresh != NoSquare && smile->isVisible()) {
            star->setVisible(false);
            continue;  // the face goes on pulsing
        }
        smile->stopActions();
        star->stopActions();
        smile->setScale(1);
        star->setScale(1);
        smile->setVisible(!done || square == fresh);
        star->setVisible(done && square != fresh);
        if (!done)
            pulse(smile);
        else if (square == fresh)
            turnOver(canvas);
    }
}

void BingoFrame::turnOver(D_Canvas* square) {
    constexpr float seconds = 0.15f;  // for each half of the turn
    D_Control *smile = square->Find("ImgSmile"), *star = square->Find("ImgStar");
    m_signed.add(SignEffect, square);
    smile->run(Sequence::create(ScaleTo::create(seconds, 0, 1), Call::create(bind(smile, [=](Node*) {
                                    smile->setVisible(false);
                                    smile->setScale(1);
                                    star->setScale(0, 1);
                                    star->setVisible(true);
                                    star->run(ScaleTo::create(seconds, 1, 1));
                                }))));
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
    const auto fly = [&](const char* cells, std::span<const AC_Reward_Info> won) {
        for (size_t i = 0; i < won.size(); ++i)
            flights.push_back({get(cells + std::to_string(i + 1)), goodsOf(won[i])});
    };
    fly(PerSquare, Message::entries(rewards.sign, rewards.signCount));
    if (info().signedCount >= Squares) fly(PerCard, Message::entries(rewards.card, rewards.cardCount));
    m_flights.start(this, flights);
}

void BingoFrame::prizeClick(int number) {
    Info record = info();
    const BingoPrize* prize = prizeOf(record, number);
    if (prize && !prize->taken) {  // the servers check whether the prize is reached
        // If the mailbox is full, opens the mailbox instead.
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
