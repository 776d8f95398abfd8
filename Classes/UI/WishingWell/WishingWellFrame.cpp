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
constexpr int ExtraEffect = 120;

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

}  // namespace

Goods goodsOf(const T_WishingWellItem& item) {
    return item.Type == WISHING_WELL_REWARDS_ITEM::HeroSoul ? Goods{RewardHeroSoul, item.SoulId, item.BaseNum}
                                                            : Goods{RewardItem, item.PropId, item.BaseNum};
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
    m_wish.attach(this, "CanvasPopWishing", "CanvasShade");
    m_rewards.attach(this, "CanvasPopGetReward", "CanvasRewardShade");
    m_waiting.attach(this, "CanvasRewardTip", "TipShade");
    onClick("BackBtn", [this] {
        Close();
        Screens::show("ActivityExFrame");
    });
    onClick("HelpCanvas", [] { EventHelpFrame::Instance()->Show(nullptr, EventHelpWishingWell); });
    onClick("CanvasMain.BoxCanvas", [this] { boxClick(); });
    for (int i = 1; i <= Wishes; ++i)
        onClick(formatText("AllCanvas.Item_%d", i), &WishingWellFrame::wishClick);
    for (int i = 1; i <= Extras; ++i)
        onClick(formatText("AllCanvas.ExtraItem_%d", i), &WishingWellFrame::wishClick);
    onClick("AllCanvas.AddItemCanvas", [this] {
        Close();
        WishingWellSelectFrame::Instance()->Show();
    });
    get("CanvasPopWishing.CloseImg")->RemoveAllEvent();
    onClick("CanvasPopWishing.CloseImg", [this] { closeWish(); });
    onClick("CanvasPopWishing.WishingBtn", [this] { wish(); });
    onClick("CanvasPopGetReward.GetBtn", [this] { takeRewards(); });
    m_show.attach(get<D_Canvas>("CanvasWishingAni"), get("CanvasMain.BoxCanvas"), [this] {
        showBottom();
        if (m_show.isPlaying()) m_waiting.hide();
    });
    for (int i = 0; i < Wishes; ++i) m_wishPlaces[i] = get(formatText("AllCanvas.Item_%d", i + 1));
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
    m_wish.hide();
    if (wishingWell->IsNeedReqWishingWell()) wishingWell->request();
    Refresh();
}

void WishingWellFrame::Refresh() {
    if (!IsShow()) return;
    m_show.stop();
    showTheme();
    m_waiting.hide();
    // When the window opens, it may request the theme, and the answer calls this function. A wish that was
    // chosen in the catalogue stays open then.
    if (wishingWell->theme().theme != WishingWell::ChosenTheme || wishingWell->IsWishingRewardsCanGet())
        m_wish.hide();
    m_rewards.hide();
    showBottom();
    if (wishingWell->IsWishingRewardsCanGet()) boxClick();
}

void WishingWellFrame::Close(bool animated) {
    const bool wasShown = IsShow();
    m_show.stop();
    m_extras.stop();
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

// Shows the wishes that the player can choose from; none while an animation plays.
void WishingWellFrame::showBottom() {
    m_extras.stop();
    const Theme& theme = wishingWell->theme();
    const T_WishingWellTheme* row = wishingWellTable().GetWishingWellTheme(theme.theme);
    const bool shown = !m_show.isPlaying() && row && row->Id && wishingWell->GetCanWishingNum() > 0 &&
                       !wishingWell->IsWishingRewardsCanGet();
    show("AllCanvas", shown);
    if (!shown) return;
    const bool chooses = theme.theme == WishingWell::ChosenTheme;
    show("AllCanvas.AddItemCanvas", chooses);
    const bool more = showExtras(chooses ? 0 : theme.wishes, row->ItemNum);
    showWishes(chooses ? 0 : std::min<int>(row->ItemNum, Wishes), !more);
}

// Shows the additional wishes: one for each wish that was already made. Returns false if none is shown. If
// the message has fewer normal wishes than `normalWishes`, its first additional ones are shown among them.
bool WishingWellFrame::showExtras(int open, int normalWishes) {
    const Theme& theme = wishingWell->theme();
    const auto extra = Message::entries(theme.extra, theme.extraCount);
    const int first = normalWishes - int(Message::entries(theme.normal, theme.normalCount).size());
    bool any = false;
    for (int i = 0; i < Extras; ++i) {
        const std::string cell = formatText("AllCanvas.ExtraItem_%d", i + 1);
        const int at = first + i;
        const bool has = i < open && at >= 0 && size_t(at) < extra.size();
        show(cell, has);
        any |= has;
        if (!has) continue;
        showWish(cell, extra[size_t(at)].mark);
        m_extras.add(ExtraEffect, get(cell));
    }
    return any;
}

void WishingWellFrame::showWishes(int count, bool alone) {
    const Theme& theme = wishingWell->theme();
    const auto normal = Message::entries(theme.normal, theme.normalCount);
    const auto extra = Message::entries(theme.extra, theme.extraCount);
    // If there are no additional wishes, the others are in the middle of the board.
    Point aside;
    if (alone)
        aside.x =
            (get("AllCanvas")->getContentSize().width - get("AllCanvas.Item_1")->getContentSize().width -
             m_wishPlaces[0].x() - m_wishPlaces[Wishes - 1].x()) /
            2;
    for (int i = 0; i < Wishes; ++i) {
        const std::string cell = formatText("AllCanvas.Item_%d", i + 1);
        const size_t at = size_t(i);
        const auto* wish = at < normal.size()                  ? &normal[at]
                           : at - normal.size() < extra.size() ? &extra[at - normal.size()]
                                                               : nullptr;
        show(cell, i < count && wish);
        if (i >= count || !wish) continue;
        // Three wishes are in the middle of the row.
        const Point own = m_wishPlaces[i];
        get(cell)->setPosition(aside + (count == 3 ? (own + m_wishPlaces[i + 3]) * 0.5f : own));
        showWish(cell, wish->mark);
    }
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
    auto* pop = m_wish.canvas();
    showReward(pop->Find<D_Canvas>("Reward"), goodsOf(*item), this);
    pop->SetText("NameLabel", nameOfWish(*item));
    pop->SetText("TipLabel", tipOfWish(*item));
    const int props = wishingWell->props(), held = CItemMgr::Instance()->GetItemNumByID(WishingWell::Prop);
    pop->Show("WishingBtn", wishingWell->GetCanWishingNum() > 0);
    pop->Show("FreeLabel", !props);
    pop->SetText("FreeLabel", Texts::Free);
    pop->Show("Price", props);
    pop->SetPicture("Price.Icon", pictureOf({RewardItem, WishingWell::Prop, 1}).icon);
    pop->SetText("Price.Num", formatText("%d/%d", held, props));
    pop->Find<D_Label>("Price.Num")->SetColor(held < props ? Red : White);
    m_wish.show();
}

void WishingWellFrame::ShowSelectWishingItem(uint8_t theme, uint8_t mark) {
    Show();
    if (IsShow() && theme == wishingWell->theme().theme) openWish(mark);
}

// Closes the wish. If it was chosen in the catalogue, returns there.
void WishingWellFrame::closeWish() {
    m_wish.hide();
    m_waiting.hide();
    if (!wishingWell->isOpen() || wishingWell->theme().theme != WishingWell::ChosenTheme) return;
    Close();
    WishingWellSelectFrame::Instance()->Show();
}

void WishingWellFrame::wish() {
    m_wish.hide();
    if (!wishingWell->isOpen()) return say(TextNotOpen);
    if (wishingWell->IsWishingRewardsCanGet()) return say(Texts::RewardReady);
    if (CItemMgr::Instance()->GetItemNumByID(WishingWell::Prop) < wishingWell->props())
        return say(TextNoProps);
    const T_WishingWellItem* item = itemOf(m_mark);
    if (!item || !wishingWell->MyRequestWishing(m_mark)) return;
    ActivityExFrame::Instance()->refreshLinkTabs();
    showTheme();
    m_show.add(goodsOf(*item));
}

// --- The box

void WishingWellFrame::boxClick() {
    if (wishingWell->rewards().empty()) return say(TextEmptyBox);
    if (!wishingWell->IsWishingRewardsCanGet()) {
        showBox();
        return m_waiting.isShown() ? m_waiting.hide() : m_waiting.show();
    }
    showRewards(m_rewards.canvas()->Find<D_Canvas>("Rewards"), wishingWell->rewards(), this);
    centerRewards(m_rewards.canvas()->Find<D_Canvas>("Rewards"));
    m_rewards.show();
}

void WishingWellFrame::showBox() {
    showRewards(m_waiting.canvas()->Find<D_Canvas>("Rewards"), wishingWell->rewards(), this);
}

void WishingWellFrame::takeRewards() {
    m_rewards.hide();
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
    m_wish.hide();
    if (answer.result) return showBottom();
    showTheme();
    showBox();
    m_show.add(answer.reward);
}
