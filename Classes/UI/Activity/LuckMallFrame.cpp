#include "Classes/UI/Activity/LuckMallFrame.h"

#include <algorithm>
#include <cmath>

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Mail/Mail.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Activity/ActivityExFrame.h"
#include "Classes/UI/Activity/SmashEggRewardFrame.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/Price.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

using Info = MSG_RESP_AC_TAG_LUCKMALL_INFO;
constexpr int DigitEffect = 228;
const std::string Right = "RightCanvas.";

enum : uint32_t {
    TextTitle = 993757,
    TextBest = 1920,
    TextBestIs = 1921,
    TextNextFree = 1922,
    TextGoods = 1924,
    TextFree = 36529
};

std::span<const AC_LuckMallGoods> goodsIn(const Info& info) {
    return Message::entries(info.goods, info.count);
}

// Shows a price in the currency of the good; red if the player has too little.
bool showGoodPrice(D_Canvas* canvas, const AC_LuckMallGoods& good, int price) {
    return good.currency == AC_LuckMallGoods::Credits
               ? showPrice(canvas, {.type = RewardCredits, .amount = price})
               : showCoinPrice(canvas, price);
}

// Replaces the goods by those of an answer.
void putGoods(Info& info, const decltype(Info::goods)& goods, int count) {
    info.count = uint8_t(count);
    std::copy(std::begin(goods), std::end(goods), info.goods);
}

// Stores the coins from an answer. Returns false if there is nothing more to do: the game is unknown, or it
// has ended. In the second case its screen closes.
template <class Answer>
bool storeCoins(const Answer& m) {
    if (m.result == ActivityDone) activities->setCoins(m.coins);
    if (!activities->get<Info>(m.mark)) return false;
    if (!eventHasEnded(m.result)) return true;
    ActivityExFrame::Instance()->end(m.mark);
    return false;
}

}  // namespace

LuckMallFrame::LuckMallFrame() : ActivityGame("LuckMall.xml", TextTitle) {}

int LuckMallFrame::priceOf(const AC_LuckMallGoods& good, int discount) {
    return int(double(good.price) * (100 - std::clamp(discount, 0, 100)) / 100 + 0.5);
}

void LuckMallFrame::_initUI() {
    ActivityGameFrame::_initUI();
    m_offer.attach(this, "OfferCanvas", "OfferShade");
    onClick("OfferCanvas.Btn", [this] { buy(); });
    onClick(Right + "BtnFree", [this] { newDiscount(Free); });
    onClick(Right + "Btn", [this] { newDiscount(Paid); });
    onClick("LeftCanvas.Btn", [this] { newGoods(); });
    onClick("BtnMore", [this] {
        const auto pool = activities->list<MSG_RESP_AC_TAG_LUCKMALL_REWARD>();
        SmashEggRewardFrame::Instance()->Show(Message::entries(pool.rewards, pool.count), this, PoolOfGoods);
    });
    for (int i = 0; i < Cells; ++i) onClick(formatText("LeftCanvas.Item_%d", i + 1), [this, i] { offer(i); });
}

void LuckMallFrame::_setText() {
    ActivityGameFrame::_setText();
    setText(Right + "DiscountLabel", TextBest);
    setText(Right + "BtnFree.Label", TextFree);
    setText(Right + "Btn.Label", Texts::Refresh);
    setText("LeftCanvas.Btn.Label", Texts::Refresh);
    setText("BtnMore.Label", TextGoods);
    setText("OfferCanvas.Btn.Label", Texts::Buy);
}

void LuckMallFrame::begin() {
    m_offer.hide();
    m_lock.release();
    showDiscount(Still);
}

void LuckMallFrame::refresh() {
    showGoods();
    if (!isStillOffered()) m_offer.hide();
    showCoinPrice(get<D_Canvas>("LeftCanvas.Btn.Price"), info().newGoodsPrice);
    showCoinPrice(get<D_Canvas>(Right + "Btn.Price"), info().newDiscountPrice);
    setText(Right + "MaxDiscount", formatText(GetTextInfo(TextBestIs), info().bestDiscount));
}

void LuckMallFrame::showGoods() {
    const Info record = info();
    const auto goods = goodsIn(record);
    for (int i = 0; i < Cells; ++i) {
        auto* item = get<D_Canvas>(formatText("LeftCanvas.Item_%d", i + 1));
        item->setVisible(size_t(i) < goods.size());
        if (size_t(i) >= goods.size()) continue;
        const AC_LuckMallGoods& good = goods[size_t(i)];
        auto* cell = item->Find<D_Canvas>("Reward");
        showReward(cell, goodsOf(good.good));
        item->SetText("FormerPrice.Label", std::to_string(good.price));
        showGoodPrice(item->Find<D_Canvas>("Price"), good, priceOf(good, record.discount));
        for (D_Canvas* part : {cell, item->Find<D_Canvas>("Price")}) part->SetGray(good.bought);
        item->SetTouchEnable(!good.bought);
    }
}

void LuckMallFrame::tick() {
    const double next = activities->untilNext(mark());
    const bool isFree = int64_t(next) == 0;
    show(Right + "BtnFree", isFree);
    show(Right + "Btn", !isFree);
    show(Right + "FreeTime", isRunning() && !isFree);
    setText(Right + "FreeTime", formatText(GetTextInfo(TextNextFree), activityTime(next)));
}

void LuckMallFrame::enableButtons(bool on) {
    for (const std::string& button : {Right + "BtnFree", Right + "Btn", std::string("LeftCanvas.Btn")})
        enable(button, on);
}

void LuckMallFrame::showDiscount(Digits digits) {
    const std::string canvas = Right + "DiscountCanvas.", tens = canvas + "L_1", ones = canvas + "L_2";
    const int discount = std::min<int>(info().discount, 99);
    setText(tens, std::to_string(discount / 10));
    setText(ones, std::to_string(discount % 10));
    m_digits.stop();
    const auto stand = [this, tens, ones] {
        show(tens);
        show(ones);
        enableButtons(!m_lock.isTaken());
        get(Right + "Btn")->markAsNew();
    };
    const bool roll = digits == Rolling &&
                      m_digits.add(DigitEffect, get(canvas + "Effect_1"), [stand](int) { stand(); }) >= 0;
    if (!roll) return stand();
    m_digits.add(DigitEffect, get(canvas + "Effect_2"));
    show(tens, false);
    show(ones, false);
    // Until the digits stand still, the player can't request another discount. He can still request other
    // goods.
    enable(Right + "BtnFree", false);
    enable(Right + "Btn", false);
}

// --- Another discount, other goods

void LuckMallFrame::newDiscount(Payment payment) {
    if (payment == Paid && !canPay(info().newDiscountPrice)) return;
    constexpr bool newGoods = false;
    m_lock.ask([&] { return RequestAcLuckMallReflash(uint8_t(mark()), newGoods, payment == Paid); });
}

void LuckMallFrame::newGoods() {
    if (!canPay(info().newGoodsPrice)) return;
    const Info record = info();
    if (std::ranges::any_of(goodsIn(record), [](const AC_LuckMallGoods& good) { return good.bought; }))
        return AlertFrame::Instance()->Show(AlertNewGoods, {}, this);
    DoRequestAcLuckMallReflash();
}

void LuckMallFrame::DoRequestAcLuckMallReflash() {
    constexpr bool newGoods = true, paid = true;
    m_lock.ask([this] { return RequestAcLuckMallReflash(uint8_t(mark()), newGoods, paid); });
}

void LuckMallFrame::Server_RespAcLuckMallReflash(const MSG_RESP_AC_LUCKMALLL_REFRESH& m) {
    constexpr double tolerated = 3;  // seconds: the countdown is only corrected if it is wrong by more
    m_lock.release();
    if (!storeCoins(m)) return;
    const int before = activities->get<Info>(m.mark)->discount;
    const bool hasNewGoods = m.newGoods == 1;
    if (m.result == ActivityDone) {
        activities->change<Info>(m.mark, [&](Info& record) {
            if (hasNewGoods) putGoods(record, m.goods, m.count);
            record.nextFree = m.nextFree;
            record.discount = m.discount;
        });
        if (std::abs(activities->untilNext(m.mark) - m.nextFree) > tolerated)
            activities->setNext(m.mark, m.nextFree);
    }
    withdrawQuestion();
    if (m.result != ActivityDone || !IsShow() || m.mark != mark()) return;
    m_flights.stop();
    if (hasNewGoods)
        get("LeftCanvas.Btn")->markAsNew();  // so that a second tap doesn't replace the new goods
    if (!hasNewGoods || m.discount != before) showDiscount(Rolling);
    Reflash();
}

// --- Buying

void LuckMallFrame::offer(int index) {
    const Info record = info();
    const auto goods = goodsIn(record);
    if (size_t(index) >= goods.size() || goods[size_t(index)].bought) return;
    m_offered = goods[size_t(index)];
    m_price = priceOf(m_offered, record.discount);
    auto* canvas = m_offer.canvas();
    showReward(canvas->Find<D_Canvas>("Reward"), goodsOf(m_offered.good), this);
    showGoodPrice(canvas->Find<D_Canvas>("Price"), m_offered, m_price);
    m_offer.show();
}

// The server is sent only the slot of a good, in which there may be another good by now.
bool LuckMallFrame::isStillOffered() const {
    const Info record = info();
    return std::ranges::any_of(goodsIn(record), [&](const AC_LuckMallGoods& good) {
        return !good.bought && good.good == m_offered.good && good.currency == m_offered.currency &&
               priceOf(good, record.discount) == m_price;
    });
}

// If the player is just being asked to pay for a good that has changed, closes the question and shows the new
// goods.
void LuckMallFrame::withdrawQuestion() {
    PayAlertFrame* question = PayAlertFrame::Instance();
    if (!question->isOpenFor({PayLuckyMall}) || isStillOffered()) return;
    question->Close();
    ShowFrame();
}

void LuckMallFrame::buy() {
    const auto number = uint8_t(m_offered.good.extra);  // its number in this mall
    if (m_offered.currency != AC_LuckMallGoods::Credits) {
        if (canPay(m_price)) RequestAcLuckMallBuy(uint8_t(mark()), number);
    } else if (!IsPlayerResEnough(PayCredits, m_price)) {
        AlertFrame::Instance()->Show(AlertNoSparks, {}, this);
    } else {
        PayAlertFrame::Instance()->DoPay(PayCredits, m_price, PayLuckyMall, {m_price, mark(), number}, this);
    }
}

void LuckMallFrame::Server_RespAcLuckMallBuy(const MSG_RESP_AC_LUCKMALLL_BUY& m) {
    using Reply = MSG_RESP_AC_LUCKMALLL_BUY;
    if (!storeCoins(m)) return;
    if (m.result == Reply::MailFull) Mail::openFullMail();
    if (m.result != ActivityDone && m.result != Reply::NewGoods) return;

    std::vector<RewardFlights::Flight> flights;
    const Info before = info();
    const auto shown = goodsIn(before);
    for (size_t i = 0; i < std::min<size_t>(shown.size(), Cells); ++i)
        if (shown[i].good.extra == m.number)
            flights.push_back({get(formatText("LeftCanvas.Item_%d", int(i) + 1)), goodsOf(shown[i].good)});

    activities->change<Info>(m.mark, [&](Info& record) {
        if (m.result == Reply::NewGoods) {
            putGoods(record, m.goods, m.count);
            record.discount = m.discount;
            return;
        }
        for (AC_LuckMallGoods& good : record.goods)
            if (good.good.extra == m.number) good.bought = 1;
    });
    withdrawQuestion();
    if (!IsShow() || m.mark != mark()) return;
    m_flights.start(this, flights);
    if (m.result == Reply::NewGoods) showDiscount(Rolling);
    Reflash();
}

void LuckMallFrame::Close(bool animated) {
    m_digits.stop();
    ActivityGame::Close(animated);
}
