#include "Classes/UI/Gifts/GiftBagFrame.h"

#include <utility>

#include "Classes/Data/ShopConfig.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Mail/Mail.h"
#include "Classes/Logic/Marketing/Marketing.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/UI/Activity/CashRewardFrame.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/InfoFrame.h"
#include "Classes/UI/Common/Price.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextAtOnce = 34813,
    TextLater = 34814,
    TextTopUp = 47007,
    TextTitle = 47010,
    TextCurrencies = TextTitle,  // this id plus an `E_Currency` is the text with the currency's sign
    TextLeft = 47024,
    TextLocked = 47025
};

const std::string Content = "CanvasMain.CanvasContent.";  // path of the chosen page

// How many cells for rewards the layout has: for a pack, for each of a weekly pack's two lists, and for an
// offer in a list.
constexpr size_t PackCells = 4, WeeklyCells = 3, OfferCells = 6;

template <size_t N>
std::vector<Goods> goodsOf(const GiftReward (&rewards)[N], int count, size_t room) {
    std::vector<Goods> goods;
    for (const GiftReward& reward : Message::entries(rewards, count))
        if (goods.size() < room) goods.push_back({reward.type, reward.id, reward.amount});
    return goods;
}

// Shows the former price, crossed out.
void showFormerPrice(D_Canvas* canvas, const GiftOffer& offer, bool shown) {
    canvas->Show("FormerPrice", shown);
    if (shown)
        canvas->SetText("FormerPrice.Label", GiftBagFrame::fullPrice(offer.currency, offer.formerPrice));
}

enum ButtonState { Disabled, Enabled };
void showButton(D_Canvas* canvas, const std::string& text, ButtonState state = Enabled) {
    canvas->Show("Btn");
    canvas->SetText("Btn.Label", text);
    canvas->Enable("Btn", state == Enabled);
}
// Fills the button for an offer that the player has taken and can't get again.
void showTaken(D_Canvas* canvas) { showButton(canvas, GetTextInfo(Texts::Taken), Disabled); }

// A gift for buying sparks. The player gets these gifts one after the other.
void showTopUp(D_Canvas* row, const GiftOffer& offer) {
    const GiftTasks::Page* page = giftTasks->GetGiftTaskComment(offer.mark);
    const GiftTask* current = giftTasks->GetContinuityCurGiftTask(offer.mark);
    if (!page || !current) return;
    const auto place = [&](uint16_t task) { return std::ranges::find(page->offers, task, &GiftOffer::task); };
    const bool isCurrent = offer.task == current->id;
    if (place(offer.task) < place(current->id) || (isCurrent && current->taken))
        showTaken(row);
    else if (isCurrent)
        showButton(row, GetTextInfo(TextTopUp));
}

// An offer for money that the player has to unlock. `task` is null if its progress is unknown.
void showLocked(D_Canvas* row, const GiftOffer& offer, const GiftTask* task) {
    constexpr float leastPrice = 0.05f;  // lower former prices aren't shown
    showFormerPrice(row, offer, offer.formerPrice >= leastPrice);
    row->Show("TipLabel");
    row->SetText("TipLabel", GiftBagFrame::fullPrice(offer.currency, offer.price));
    if (!task) return;
    row->Show("Lock", !task->reached && !task->taken);
    // `taken` is checked first: an offer that was bought must not be sold again, though the server may still
    // mark it as `reached`.
    if (task->taken) {
        showTaken(row);
    } else if (task->reached) {
        showButton(row, GetTextInfo(Texts::Buy));
    } else if (task->progress < offer.needed) {
        showButton(row, "");  // a tap shows a message
        row->Find("Btn")->SetGray(true);
    }
}

}  // namespace

std::string GiftBagFrame::MakePriceText(int currency, float price) {
    switch (E_Currency(currency)) {
        case CurrencyUSD:
        case CurrencyEUR:
        case CurrencyTRY:
        case CurrencyBRL: return decimalText(formatText("%.2f", price));
        case CurrencyTWD:
        case CurrencyJPY:
        case CurrencyKRW: return FormatThousandsSeparator(int(price));
        case CurrencyIRR: return FormatThousandsSeparator(int(price / 10));  // shown in tomans
        case CurrencyRUB: return decimalText(formatText("%.1f", price));
        case CurrencyVND: return formatText("%.0f", price);
        case CurrencyNone:
        case CurrencyCNY:
        case CurrencyTHB: break;
    }
    return std::to_string(int(price));
}

std::string GiftBagFrame::fullPrice(int currency, float price) {
    const std::string& sign = GetTextInfo(uint32_t(TextCurrencies + std::max<int>(currency, CurrencyUSD)));
    return priceText(sign, MakePriceText(currency, price));
}

// --- Pages

void GiftBagFrame::_initUI() {
    FormBase::_initUI();
    find(m_pages, "CanvasMain.CanvasLeft.GiftListBox");
    find(m_offers, Content + "OtherCanvas.TaskListBox");
    onClick("HelpCanvas", [this] { AlertFrame::Instance()->Show(AlertLeadToPage, {}, this); });
}

void GiftBagFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText("CanvsLoading.Label", Texts::UntyingRibbons);
    for (const char* pack : {"FirstCanvas", "WeekCanvas"}) setText(Content + pack + ".Label_1", TextAtOnce);
    setText(Content + "WeekCanvas.Label_2", TextLater);
}

void GiftBagFrame::Show() {
    giftTasks->DoRequestGiftTaskInfo();
    if (giftTasks->isOn()) FormBase::Show();
}

void GiftBagFrame::_initData() {
    FormBase::_initData();
    const bool complete = giftTasks->isComplete() && !giftTasks->pages().empty();
    show("HelpCanvas", IsHeroPropWebShowOpen());
    show("CanvsLoading", !complete);
    show("CanvasMain", complete);
    if (!complete) return;
    m_pages->RemoveAll();
    for (const GiftTasks::Page& page : giftTasks->pages()) {
        auto* row = m_pages->Append()->Find<D_Canvas>("ItemCanvas");
        row->setTag(page.mark);
        row->Show("ImgHot", page.hot == 1);
        row->SetText("LabelTitle", text(page.title));
        onTap(row, this, [this, mark = page.mark] { choose(mark); });
    }
    choose(giftTasks->GetGiftTaskComment(m_mark) ? m_mark : giftTasks->pages()[0].mark);
}

void GiftBagFrame::Refresh() {
    if (!IsShow()) return;
    if (giftTasks->isOn())
        _initData();
    else
        Close();
}

void GiftBagFrame::RefreshMark(uint8_t mark) {
    if (IsShow() && giftTasks->isComplete() && mark == m_mark) choose(mark);
}

void GiftBagFrame::choose(uint8_t mark) {
    const GiftTasks::Page* page = giftTasks->GetGiftTaskComment(mark);
    if (!page) return;
    // Once a pack is bought, its page closes, and the next page may have its button at the same position. A
    // second tap must not buy the offer of the next page, too.
    if (std::exchange(m_mark, mark) != mark) get("CanvasMain.CanvasContent")->markAsNew();
    for (D_Canvas* row : m_pages->GetItems())
        row->Show("ItemCanvas.SelectBk", row->Find("ItemCanvas")->getTag() == mark);
    const GiftKind kind = giftKind(mark);
    const bool isPack = kind == GiftPack || kind == GiftWeekly;
    setText(Content + "Title", text(page->title));
    show(Content + "FirstCanvas", kind == GiftPack);
    show(Content + "WeekCanvas", kind == GiftWeekly);
    show(Content + "OtherCanvas", !isPack);
    if (isPack)
        showPack(*page);
    else
        showOffers(*page);
    Update();
}

void GiftBagFrame::Update() {
    const GiftTasks::Page* page = IsShow() ? giftTasks->GetGiftTaskComment(m_mark) : nullptr;
    if (!page) return;
    show(Content + "Time", showsClock(page->left));
    setText(Content + "Time.Label", besideClock(timeLeftText(int64_t(page->left))));
}

// --- One pack for money, or one for a week

void GiftBagFrame::showPack(const GiftTasks::Page& page) {
    const bool weekly = giftKind(page.mark) == GiftWeekly;
    auto* canvas = get<D_Canvas>(Content + (weekly ? "WeekCanvas" : "FirstCanvas"));
    canvas->SetText("Comment", text(page.text));
    // The canvas is shared by several pages: the button must not sell the offer of the page before.
    canvas->Find("Btn")->RemoveAllEvent();
    // The server may send a page before its offers.
    const GiftOffer* offer = page.offers.empty() ? nullptr : &page.offers[0];
    if (weekly)
        showDetails(canvas, page);
    else
        showDiscount(canvas, page);
    showPicture(canvas, page, offer);

    const GiftTask* task = offer ? giftTasks->GetGiftTask(offer->task) : nullptr;
    for (const char* part : {"Btn", "Rewards"}) canvas->Show(part, task);
    canvas->Show("Label_1", task && offer->rewardCount > 0);
    if (weekly) showLater(canvas, offer, task);
    if (!task) return;
    showRewards(canvas->Find<D_Canvas>("Rewards"),
                goodsOf(offer->rewards, offer->rewardCount, weekly ? WeeklyCells : PackCells), this);
    if (!task->taken)
        showButton(canvas, fullPrice(offer->currency, offer->price));
    else if (weekly)
        showButton(canvas, GetTextInfo(Texts::Take));  // leads to the rewards of the week
    else
        showTaken(canvas);
    onTap(canvas->Find("Btn"), this, [this, offer = *offer] { buttonClick(offer); });
}

// Shows what the pack gives later in the week.
void GiftBagFrame::showLater(D_Canvas* canvas, const GiftOffer* offer, const GiftTask* task) {
    constexpr float leastPrice = 0.01f;  // lower former prices aren't shown
    canvas->Show("ExRewards", task);
    canvas->Show("Label_2", task && offer->extraCount > 0);
    canvas->Show("FormerPrice", false);
    if (!task) return;
    showRewards(canvas->Find<D_Canvas>("ExRewards"), goodsOf(offer->extra, offer->extraCount, WeeklyCells),
                this);
    showFormerPrice(canvas, *offer, offer->formerPrice > leastPrice && !task->taken);
}

void GiftBagFrame::showDetails(D_Canvas* canvas, const GiftTasks::Page& page) {
    const std::string details = giftTasks->GetGiftTaskDetailComment(page.mark);
    canvas->Show("ViewBtn", !details.empty());
    canvas->Find("ViewBtn")->RemoveAllEvent();  // handlers of the page that was shown before
    onTap(canvas->Find("ViewBtn"), this, [this, details, title = text(page.title)] {
        InfoFrame::Instance()->ShowText(title, details, this);
    });
}

void GiftBagFrame::showDiscount(D_Canvas* canvas, const GiftTasks::Page& page) {
    const auto* info = giftTasks->GetGiftTaskExtendUrlInfo(page.mark);
    canvas->Show("TipInfo", info);
    if (info) canvas->SetText("TipInfo.Label", formatText("-%d%%", info->discount));
}

// Some packs have a picture that is downloaded.
void GiftBagFrame::showPicture(D_Canvas* canvas, const GiftTasks::Page& page, const GiftOffer* offer) {
    const uint8_t mark = page.mark;
    const auto* info = giftKind(mark) == GiftWeekly ? nullptr : giftTasks->GetGiftTaskExtendUrlInfo(mark);
    const std::string address = info ? text(info->address) : "";
    std::string picture;
    if (!address.empty())
        picture = m_pictures.get(address);  // empty until the picture is downloaded
    else if (offer)
        picture = formatText("icon/Gift/%d.png", offer->picture);
    canvas->Show("Hero", !picture.empty());
    if (!picture.empty()) canvas->SetPicture("Hero", picture);
}

// --- Several offers

void GiftBagFrame::showOffers(const GiftTasks::Page& page) {
    const engine::Point offset = m_offers->GetViewOffset();
    const bool isSamePage = m_offers->getTag() == page.mark;
    m_offers->setTag(page.mark);
    m_offers->RemoveAll();
    for (const GiftOffer& offer : page.offers)
        showOffer(m_offers->Append()->Find<D_Canvas>("ItemCanvas"), offer);
    if (isSamePage)
        m_offers->AdjustViewOffset(offset);
    else
        m_offers->AdjustViewAtIndex(0);
}

void GiftBagFrame::showOffer(D_Canvas* row, const GiftOffer& offer) {
    const GiftKind kind = giftKind(offer.mark);
    const GiftTask* task = giftTasks->GetGiftTask(offer.task);
    const uint32_t progress = task ? task->progress : 0;
    row->SetText("Title", kind == GiftFree ? nameAndCount(text(offer.title), progress, offer.value)
                                           : text(offer.title));
    showRewards(row->Find<D_Canvas>("Rewards"), goodsOf(offer.rewards, offer.rewardCount, OfferCells), this);
    for (const char* part : {"Btn", "Btn_1", "Lock", "FormerPrice", "TipLabel"}) row->Show(part, false);
    for (const char* button : {"Btn", "Btn_1"})
        onTap(row->Find(button), this, [this, offer] { buttonClick(offer); });

    switch (kind) {
        case GiftTopUp: return showTopUp(row, offer);
        case GiftLocked: return showLocked(row, offer, task);
        case GiftFree:
            if (task && task->taken && task->reached)
                showTaken(row);
            else if (task && task->reached)
                showButton(row, GetTextInfo(Texts::TakeIt));
            return;
        case GiftForCredits:
            row->Show("TipLabel");
            row->SetText("TipLabel",
                         formatText(GetTextInfo(TextLeft), std::max(int(offer.needed) - int(progress), 0)));
            row->Show("Btn_1", task && progress < offer.needed);
            showPrice(row->Find<D_Canvas>("Btn_1.Price"),
                      {.type = RewardCredits, .amount = int32_t(offer.value)});
            return;
        case GiftPack:
        case GiftWeekly: return;
    }
}

void GiftBagFrame::buttonClick(const GiftOffer& offer) {
    const int64_t user = ownId();
    const GiftTask* task = giftTasks->GetGiftTask(offer.task);
    if (!user || !task) return;
    // Each reward counts as a parcel, and the player can't have more than `MostParcels` parcels.
    if (playerMail->parcelCount() > Mail::MostParcels - offer.rewardCount) return say(Texts::ParcelsPileUp);
    const auto buy = [&] { PlatformImpl::getInstance()->BuyItem(int(offer.value), user); };
    switch (giftKind(offer.mark)) {
        case GiftTopUp: return Screens::show("ShopFrame", {.tab = ShopSparks});
        case GiftLocked: return task->reached ? buy() : say(TextLocked);
        case GiftPack: return buy();
        case GiftWeekly: return task->taken ? Screens::show("CashRewardFrame", {.tab = TaskListTab}) : buy();
        case GiftFree: return RequestGainGiftTaskReward(offer.task);
        case GiftForCredits:
            return PayAlertFrame::Instance()->DoPay(PayCredits, int(offer.value), PayGiftBag, {offer.task},
                                                    this);
    }
}
