#include "Classes/UI/Activity/TreasureFrame.h"

#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Activity/SmashEggRewardFrame.h"
#include "Classes/UI/Bag/GetRewardFrame.h"
#include "Classes/UI/Common/Price.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

using Info = MSG_RESP_AC_TAG_TREASURE_INFO;
constexpr int PrizeCells = 4;  // for the first prizes of the pool
constexpr uint8_t FreeDraw = 0;

enum : uint32_t { TextTitle = 993755, TextTip = 34932 };

MSG_RESP_AC_TAG_TREASURE_REWARD pool() { return activities->list<MSG_RESP_AC_TAG_TREASURE_REWARD>(); }

int priceOf(const Info& info, int draws) { return draws == TenAtOnce ? info.priceOfTen : info.price; }

// Draws again at the prices that were shown. With too few sparks, it offers to get more and returns false.
bool drawAgain(const Info& info, int count) {
    const int price = priceOf(info, count);
    if (ownCredit() < price) {
        GetRewardFrame::Instance()->Close();
        FunctionHelp::WantToDo(HelpTreasure, {info.mark, count, price}, TreasureFrame::Instance());
        return false;
    }
    return RequestAcTreasureBegin(info.mark, uint8_t(count));
}

}  // namespace

TreasureFrame::TreasureFrame() : ActivityGame("Treasure.xml", TextTitle) {}

void TreasureFrame::_initUI() {
    ActivityGameFrame::_initUI();
    onClick("FormCanvas.BtnMore", [this] {
        const auto all = pool();
        SmashEggRewardFrame::Instance()->Show(Message::entries(all.rewards, all.count), this);
    });
    for (const char* button : {"Btn", "BtnFree", "Box"})
        onClick(std::string("FormCanvas.Canvas_X1.") + button, [this] { draw(1); });
    for (const char* button : {"Btn", "Box"})
        onClick(std::string("FormCanvas.Canvas_X10.") + button, [this] { draw(TenAtOnce); });
}

void TreasureFrame::_setText() {
    ActivityGameFrame::_setText();
    setText("FormCanvas.BtnMore.Label", Texts::AllPrizes);
    setText("FormCanvas.LabelTip", TextTip);
    setText("FormCanvas.TipLabel", Texts::ComesByMail);
    setText("FormCanvas.Canvas_X1.BtnFree.Label", Texts::Free);
}

void TreasureFrame::begin() {
    const auto texts = activities->get<MSG_RESP_AC_TAG_TREASURE_TEXT>(mark());
    setText("FormCanvas.Canvas_X1.Label", texts ? text(texts->one) : "");
    setText("FormCanvas.Canvas_X10.Label", texts ? text(texts->ten) : "");
}

void TreasureFrame::refresh() {
    const Info record = info();
    const auto all = pool();
    const auto rewards = Message::entries(all.rewards, all.count);
    showCells("FormCanvas.Item_", rewards, PrizeCells);
    showPrice(get<D_Canvas>("FormCanvas.Canvas_X1.Btn.Price"),
              {.type = RewardCredits, .amount = record.price});
    showPrice(get<D_Canvas>("FormCanvas.Canvas_X10.Btn.Price"),
              {.type = RewardCredits, .amount = record.priceOfTen});
    const int withoutDiscount = TenAtOnce * record.price;
    show("FormCanvas.Canvas_X10.FormerPrice", record.priceOfTen < withoutDiscount);
    setText("FormCanvas.Canvas_X10.FormerPrice.Label", std::to_string(withoutDiscount));
}

bool TreasureFrame::isFree() const {
    return info().hasFree == 1 && int64_t(activities->untilNext(mark())) == 0;
}

void TreasureFrame::tick() {
    const double next = activities->untilNext(mark());
    const bool isFreeNow = isFree();
    show("FormCanvas.Canvas_X1.BtnFree", isFreeNow);
    show("FormCanvas.Canvas_X1.Btn", !isFreeNow);
    show("FormCanvas.Canvas_X1.TimeLabel", info().hasFree == 1 && !isFreeNow);
    setText("FormCanvas.Canvas_X1.TimeLabel", formatText(GetTextInfo(Texts::FreeIn), activityTime(next)));
}

void TreasureFrame::draw(int count) {
    if (!activities->get<Info>(mark())) return;
    const Info record = info();
    if (count == 1 && isFree())
        RequestAcTreasureBegin(record.mark, FreeDraw);
    else
        PayAlertFrame::Instance()->DoPay(PayCredits, priceOf(record, count), PayTreasure,
                                         {record.mark, count}, this);
}

void TreasureFrame::Server_RespAcTreasureBegin(const MSG_RESP_AC_TREASURE_BEGIN& m) {
    using Reply = MSG_RESP_AC_TREASURE_BEGIN;
    GetRewardFrame::Instance()->ResetBuyBtn();
    const bool isMine = answered(m, {{Reply::MailFull, Texts::LettersFull}});
    if (m.result == ActivityDone && m.hasFree == 1) activities->setNext(m.mark, m.nextFree);
    if (!isMine) return;
    change([&](Info& record) {
        record.hasFree = m.hasFree;
        record.seen = m.seen;
        record.nextFree = m.nextFree;
    });
    // After a free draw, the button that draws again offers a single draw.
    const int draws = m.draws == TenAtOnce ? TenAtOnce : 1;
    const Info record = info();
    const auto again = [record, draws] { return drawAgain(record, draws); };
    GetRewardFrame::Instance()->Show(
        {.rewards = goodsOf(Message::entries(m.rewards, m.count)),
         .after = [] { TreasureFrame::Instance()->ShowFrame(); },
         .again = {.text = timesText(draws), .price = priceOf(record, draws), .request = again}});
    Close();
}
