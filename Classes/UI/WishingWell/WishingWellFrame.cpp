#include "Classes/UI/WishingWell/WishingWellFrame.h"

#include <algorithm>

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Data/WishingWellTable.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Activity/ActivityExFrame.h"
#include "Classes/UI/Activity/ActivityGameFrame.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Common/EventHelpFrame.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/WishingWell/WishingWellSelectFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

using Theme = MSG_RESP_WISHING_WELL_THEME;
constexpr int ExtraGlow = 120;

enum : uint32_t {
    TextMakeWish = 993702,
    TextSoul = 41298,
    TextSoulTip = 42226,
    TextInBox = 116001,
    TextHint = 116002,
    TextNoProps = 116003,
    TextNotOpen = 116004,
    TextEmptyBox = 116005,
    TextPopTitle = 116006,
    TextRewardTip = 116015,
    TextFreeWishes = 116016,
    TextPaidWishes = 116017,
    TextTitle = 993700
};

const T_WishingWellItem* itemOf(uint8_t mark) {
    return wishingWellTable().GetWishingWellItem(wishingWell->theme().theme, mark);
}

// Whether the player chooses his wishes from the catalogue.
bool hasCatalogue() { return wishingWell->theme().theme == WishingWell::ChosenTheme; }

// The marks of all wishes in the message: the normal ones, then the additional ones.
std::vector<uint8_t> marksOf(const Theme& theme) {
    std::vector<uint8_t> marks;
    for (const Theme::Wish& wish : Message::entries(theme.normal, theme.normalCount))
        marks.push_back(wish.mark);
    for (const Theme::Wish& wish : Message::entries(theme.extra, theme.extraCount))
        marks.push_back(wish.mark);
    return marks;
}

std::string wishCell(int number) { return formatText("AllCanvas.Item_%d", number + 1); }
std::string extraCell(int number) { return formatText("AllCanvas.ExtraItem_%d", number + 1); }

}  // namespace

Goods goodsOf(const T_WishingWellItem& item) {
    const int type = WISHING_WELL_REWARDS_ITEM::typeOf(item.Type);
    return {.type = type, .id = type == RewardHeroSoul ? item.SoulId : item.PropId, .amount = item.BaseNum};
}

std::string nameOfWish(const T_WishingWellItem& wish) {
    const Goods goods = goodsOf(wish);
    if (goods.type == RewardItem) {
        const T_ItemInfo* item = itemTables().GetItemDBInfo(wish.PropId);
        return item ? GetTextInfo(uint32_t(item->NameId)) : "";
    }
    const T_HeroInfo* hero = heroTables().GetHeroInfo(wish.SoulId);
    return hero ? formatText(GetTextInfo(TextSoul), GetTextInfo(uint32_t(hero->NameID))) : "";
}

std::string tipOfWish(const T_WishingWellItem& wish) {
    return goodsOf(wish).type == RewardItem ? GetItemDesc(wish.PropId, 1) : GetTextInfo(TextSoulTip);
}

// --- The well

void WishingWellFrame::_initUI() {
    FormBase::_initUI();
    m_wishPop.attach(this, "CanvasPopWishing", "CanvasShade");
    m_rewardsPop.attach(this, "CanvasPopGetReward", "CanvasRewardShade");
    m_waitingPop.attach(this, "CanvasRewardTip", "TipShade");
    onClick("BackBtn", [this] {
        Close();
        Screens::show("ActivityExFrame");
    });
    onClick("HelpCanvas", [] { EventHelpFrame::Instance()->Show(nullptr, EventHelpWishingWell); });
    onClick("CanvasMain.BoxCanvas", [this] { boxClick(); });
    for (int i = 0; i < Wishes; ++i) {
        onClick(wishCell(i), &WishingWellFrame::wishClick);
        m_wishPlaces[i] = get(wishCell(i));
    }
    for (int i = 0; i < Extras; ++i) onClick(extraCell(i), &WishingWellFrame::wishClick);
    onClick("AllCanvas.AddItemCanvas", [this] {
        Close();
        WishingWellSelectFrame::Instance()->Show();
    });
    get("CanvasPopWishing.CloseImg")->RemoveAllEvent();  // the removed handler would only hide the pop-up
    onClick("CanvasPopWishing.CloseImg", [this] { closeWish(); });
    onClick("CanvasPopWishing.WishingBtn", [this] { wish(); });
    onClick("CanvasPopGetReward.GetBtn", [this] { takeRewards(); });
    m_animations.attach(get<D_Canvas>("CanvasWishingAni"), get("CanvasMain.BoxCanvas"), [this] {
        showBottom();
        if (m_animations.isPlaying()) m_waitingPop.hide();
    });
}

void WishingWellFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText("AllCanvas.TipLabel", TextHint);
    setText("CanvasPopWishing.TitleLabel", TextPopTitle);
    setText("CanvasPopWishing.WishingBtn.Label", TextMakeWish);
    setText("CanvasRewardTip.TitleLabel", TextInBox);
    setText("CanvasPopGetReward.TitleLabel", Texts::WhatYouWin);
    setText("CanvasPopGetReward.HeadLabel", TextRewardTip);
    setText("CanvasPopGetReward.GetBtn.Label", Texts::Take);
}

void WishingWellFrame::_initData() {
    FormBase::_initData();
    m_wishPop.hide();
    if (wishingWell->IsNeedReqWishingWell()) wishingWell->request();
    Refresh();
}

void WishingWellFrame::Refresh() {
    if (!IsShow()) return;
    m_animations.stop();
    showTheme();
    m_waitingPop.hide();
    // When the window opens, it may request the theme, and the answer calls this function. A wish that was
    // chosen in the catalogue stays open then.
    if (!hasCatalogue() || wishingWell->IsWishingRewardsCanGet()) m_wishPop.hide();
    m_rewardsPop.hide();
    showBottom();
    if (wishingWell->IsWishingRewardsCanGet()) boxClick();
}

void WishingWellFrame::Close(bool animated) {
    const bool wasShown = IsShow();
    m_animations.stop();
    m_extraGlows.stop();
    FormBase::Close(animated);
    if (wasShown) City::refreshBar();
}

void WishingWellFrame::showTheme() {
    const Theme& theme = wishingWell->theme();
    const bool isOpen = wishingWell->isOpen(), hasRewards = theme.rewardCount;
    const std::string main = "CanvasMain.";
    for (const char* label : {"HeadLab", "SubHeadLab", "FreeTimesLab", "CoinTimesLab", "SurplusTimeLab"})
        show(main + label, isOpen);
    show(main + "NotOpenLabel", !isOpen);
    setText(main + "NotOpenLabel", wishingWell->status() == Theme::Closed ? Texts::NotNow : TextNotOpen);
    setText(main + "HeadLab", text(theme.title));
    setText(main + "SubHeadLab", text(theme.subtitle));
    // The first wish is free, the others are paid for.
    const int paid = std::max(0, WishingWell::mostWishes() - 1);
    const int paidLeft = std::clamp(paid - std::max(theme.wishes - 1, 0), 0, paid);
    setText(main + "FreeTimesLab", formatText(GetTextInfo(TextFreeWishes), theme.wishes ? 0 : 1, 1));
    setText(main + "CoinTimesLab", formatText(GetTextInfo(TextPaidWishes), paidLeft, paid));
    get(main + "BoxCanvas")->SetTouchEnable(isOpen || hasRewards);
    get<D_Image>(main + "BoxCanvas.boxImg")->SetGray(!hasRewards);
    showTimes();
}

void WishingWellFrame::Update() {
    if (IsShow()) showTimes();
}

void WishingWellFrame::showTimes() {
    setText("CanvasMain.SurplusTimeLab", activityTime(wishingWell->themeLeft()));
    setText("CanvasRewardTip.TimeLabel", activityTime(wishingWell->boxLeft()));
}

// Shows the wishes that the player can choose from, or the button for the catalogue; nothing while an
// animation plays.
void WishingWellFrame::showBottom() {
    m_extraGlows.stop();
    const Theme& theme = wishingWell->theme();
    const T_WishingWellTheme* row = wishingWellTable().GetWishingWellTheme(theme.theme);
    const bool shown = !m_animations.isPlaying() && row && row->Id && wishingWell->GetCanWishingNum() > 0 &&
                       !wishingWell->IsWishingRewardsCanGet();
    show("AllCanvas", shown);
    if (!shown) return;
    show("AllCanvas.AddItemCanvas", hasCatalogue());
    const bool hasExtras = showExtras(row->ItemNum);
    showWishes(hasCatalogue() ? 0 : std::min<int>(row->ItemNum, Wishes), hasExtras);
}

bool WishingWellFrame::showExtras(int normalWishes) {
    const Theme& theme = wishingWell->theme();
    const std::vector<uint8_t> marks = marksOf(theme);
    const size_t normalCount = Message::entries(theme.normal, theme.normalCount).size();
    const int open = hasCatalogue() ? 0 : theme.wishes;
    bool any = false;
    for (int i = 0; i < Extras; ++i) {
        const size_t at = size_t(normalWishes + i);
        // If the message has too many normal wishes, the surplus ones aren't shown as additional wishes.
        const bool isShown = i < open && at >= normalCount && at < marks.size();
        show(extraCell(i), isShown);
        if (!isShown) continue;
        any = true;
        showWish(extraCell(i), marks[at]);
        m_extraGlows.add(ExtraGlow, get(extraCell(i)));
    }
    return any;
}

void WishingWellFrame::showWishes(int count, bool hasExtras) {
    const std::vector<uint8_t> marks = marksOf(wishingWell->theme());
    const Point aside{hasExtras ? 0 : distanceToMiddle(), 0};
    for (int i = 0; i < Wishes; ++i) {
        const bool isShown = i < count && size_t(i) < marks.size();
        show(wishCell(i), isShown);
        if (!isShown) continue;
        // Three wishes are in the middle of the row, each halfway between two of the six places.
        const Point own = m_wishPlaces[i];
        get(wishCell(i))->setPosition(aside + (count == 3 ? (own + m_wishPlaces[i + 3]) * 0.5f : own));
        showWish(wishCell(i), marks[size_t(i)]);
    }
}

float WishingWellFrame::distanceToMiddle() const {
    const float board = get("AllCanvas")->getContentSize().width;
    const float cell = get(wishCell(0))->getContentSize().width;
    return (board - cell - m_wishPlaces[0].x() - m_wishPlaces[Wishes - 1].x()) / 2;
}

void WishingWellFrame::showWish(const std::string& path, uint8_t mark) {
    const T_WishingWellItem* item = itemOf(mark);
    auto* cell = get<D_Canvas>(path);
    cell->setVisible(item);
    cell->setTag(mark);
    if (item) showReward(cell->Find<D_Canvas>("Reward"), goodsOf(*item));
}

// --- One wish

void WishingWellFrame::wishClick(D_Control* cell) {
    if (wishingWell->theme().wishes >= WishingWell::mostWishes()) return say(Texts::OftenEnough);
    openWish(uint8_t(cell->getTag()));
}

void WishingWellFrame::openWish(uint8_t mark) {
    const T_WishingWellItem* item = itemOf(mark);
    if (!item) return;
    m_mark = mark;
    auto* pop = m_wishPop.canvas();
    showReward(pop->Find<D_Canvas>("Reward"), goodsOf(*item), this);
    pop->SetText("NameLabel", nameOfWish(*item));
    pop->SetText("TipLabel", tipOfWish(*item));
    const int price = wishingWell->price(), held = CItemMgr::Instance()->GetItemNumByID(WishingWell::Prop);
    pop->Show("WishingBtn", wishingWell->GetCanWishingNum() > 0);
    pop->Show("FreeLabel", !price);
    pop->SetText("FreeLabel", Texts::Free);
    pop->Show("Price", price);
    pop->SetPicture("Price.Icon", pictureOf({.type = RewardItem, .id = WishingWell::Prop}).icon);
    pop->SetText("Price.Num", formatText("%d/%d", held, price));
    pop->Find<D_Label>("Price.Num")->SetColor(enoughColor(held >= price));
    m_wishPop.show();
}

void WishingWellFrame::ShowSelectWishingItem(uint8_t theme, uint8_t mark) {
    Show();
    if (IsShow() && theme == wishingWell->theme().theme) openWish(mark);
}

// Closes the wish. If it was chosen in the catalogue, returns there.
void WishingWellFrame::closeWish() {
    m_wishPop.hide();
    m_waitingPop.hide();
    if (!wishingWell->isOpen() || !hasCatalogue()) return;
    Close();
    WishingWellSelectFrame::Instance()->Show();
}

void WishingWellFrame::wish() {
    m_wishPop.hide();
    if (!wishingWell->isOpen()) return say(TextNotOpen);
    if (wishingWell->IsWishingRewardsCanGet()) return say(Texts::RewardReady);
    if (CItemMgr::Instance()->GetItemNumByID(WishingWell::Prop) < wishingWell->price())
        return say(TextNoProps);
    const T_WishingWellItem* item = itemOf(m_mark);
    if (!item || !wishingWell->MyRequestWishing(m_mark)) return;
    ActivityExFrame::Instance()->refreshLinkTabs();
    showTheme();
    m_animations.add(goodsOf(*item));
}

// --- The box

void WishingWellFrame::boxClick() {
    if (wishingWell->rewards().empty()) return say(TextEmptyBox);
    if (wishingWell->IsWishingRewardsCanGet()) {
        auto* cells = m_rewardsPop.canvas()->Find<D_Canvas>("Rewards");
        showRewards(cells, wishingWell->rewards(), this);
        centerRewards(cells);
        m_rewardsPop.show();
    } else if (m_waitingPop.isShown()) {
        m_waitingPop.hide();
    } else {
        showWaiting();
        m_waitingPop.show();
    }
}

void WishingWellFrame::showWaiting() {
    showRewards(m_waitingPop.canvas()->Find<D_Canvas>("Rewards"), wishingWell->rewards(), this);
}

void WishingWellFrame::takeRewards() {
    m_rewardsPop.hide();
    std::vector<ItemInfo> items;
    for (const Goods& reward : wishingWell->rewards())
        if (reward.type == RewardItem) items.push_back({uint16_t(reward.id), uint16_t(reward.amount)});
    if (CItemMgr::Instance()->CheckBunchItemsIsFull(items, this)) return;
    wishingWell->MyRequestWishingWellRewards();
    showTheme();
    showBottom();
}

void WishingWellFrame::RespWishingWellWishing(const MSG_RESP_WISHING& answer) {
    if (!IsShow()) return;
    m_wishPop.hide();
    if (answer.result != MSG_RESP_WISHING::Granted) return showBottom();
    showTheme();
    showWaiting();
    m_animations.add(answer.reward);
}
