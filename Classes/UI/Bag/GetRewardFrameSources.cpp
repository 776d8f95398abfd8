// The part of `GetRewardFrame` that finds out what was won: in parcels, draws and valleys.
#include <algorithm>
#include <iterator>
#include <map>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/ItemFiles.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Bag/ItemGifts.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Bag/BagFrame.h"
#include "Classes/UI/Bag/GetRewardFrame.h"
#include "Classes/UI/Bag/Reward.h"
#include "Classes/UI/Common/RewardCell.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t { TextMore = 42084, TextOpenMore = 34612 };

void backToItemShop() { Screens::show("ItemShopFrame"); }
void backToBag() {
    if (GameLogic::Instance()->GetState() == StateMainCity) BagFrame::Instance()->newShow();
}

int32_t priceOf(E_ItemDraw draws) { return itemTables().drawPrice(draws == TenDraws); }

// Returns false if no request was sent, for example since the player has too few sparks.
bool drawAgain(E_ItemDraw draws) {
    if (CItemMgr::Instance()->CheckBagGridIsFull(1, nullptr)) return false;
    if (ownCredit() < priceOf(draws)) {
        GetRewardFrame::Instance()->Close();
        FunctionHelp::WantToDo(draws == TenDraws ? HelpTenDraws : HelpDraw,
                               dynamic_cast<FormBase*>(Screens::get("ItemShopFrame")));
        return false;
    }
    return RequestItemLottery(draws);
}

// Returns false if the gift can't be opened.
bool openAgain(uint16_t gift) {
    if (playerItemGifts->IsBatchOpenGift(gift)) return playerItemGifts->BatchOpenGift(gift, 1) == GiftOpens;
    if (int error = playerItemUse->CheckUseItemValid(gift)) {
        GetRewardFrame::Instance()->Close();
        playerItemUse->AlertUseItemError(error, BagFrame::Instance());
        return false;
    }
    FunctionHelp::useAtOnce(gift, nullptr);
    return true;
}

std::string iconOf(uint16_t item) {
    return itemTables().GetItemDBInfo(item) ? pictureOf({RewardItem, item, 1}).icon : "";
}

bool needsHeroPlace(uint16_t parcel) {
    const T_ItemInfo* item = itemTables().GetItemDBInfo(parcel);
    const T_Gift* gift = item ? giftIn(*item) : nullptr;
    return gift && gift->Herospace;
}

}  // namespace

void GetRewardFrame::Show(Won won) {
    playerNotices->tell([this, won = std::move(won)] { present(won); });
}

// --- Parcels

bool GetRewardFrame::open(ItemInfo parcel) {
    const auto batch = std::min<uint16_t>(parcel.count, ItemGifts::MostAtOnce);
    if (playerItemGifts->BatchOpenGift(parcel.id, batch) != GiftOpens) return false;
    m_askedFor.push_back({parcel.id, uint16_t(parcel.count - batch)});
    return true;
}

void GetRewardFrame::ShowParcels(const std::vector<ItemInfo>& parcels) {
    std::vector<ItemInfo> closed;
    for (ItemInfo parcel : parcels)
        if (needsHeroPlace(parcel.id) || !open(parcel)) closed.push_back(parcel);
    if (closed.empty()) return;

    const auto openAll = [this, closed] {
        bool opensAny = false;
        for (ItemInfo parcel : closed)
            if (open(parcel)) opensAny = true;
        return opensAny;
    };
    Won won{.again = {.text = GetTextInfo(Texts::Open), .request = openAll}};
    for (ItemInfo parcel : closed) won.rewards.push_back({RewardItem, parcel.id, parcel.count});
    Show(std::move(won));
}

void GetRewardFrame::GoShowItem(const MSG_RESP_GETITEMGIFT& m) {
    if (itemTables().GetItemDBInfo(m.gift)) CItemMgr::Instance()->setCount({m.gift, m.left});
    if (const auto asked = std::ranges::find(m_askedFor, m.gift, &ItemInfo::id); asked != m_askedFor.end()) {
        const ItemInfo stillClosed = *asked;
        m_askedFor.erase(asked);
        addContents(rewardsOf(m));
        if (stillClosed.count) open(stillClosed);
        return;
    }
    Won won{.rewards = rewardsOf(m)};
    // Mostly leads back to the bag, which the question before the use has closed. If the player has opened
    // another window since, he stays there. The next gifts lead to the same place as the first one.
    if (IsShow())
        won.after = m_waiting.empty() ? m_won.after : m_waiting.back().after;
    else if (BagFrame::Instance()->IsShow() || !Screens::isWindowOpen())
        won.after = backToBag;
    // The usual pictures show a surprise parcel, closed and open. Gifts that look different have a single
    // picture.
    const std::string icon = iconOf(m.gift);
    if (!icon.empty() && icon != iconOf(SurpriseParcel)) won.box = won.openBox = icon;
    if (m.gift && m.left && !playerItemUse->CheckUseItemValid(m.gift)) {
        won.again.text = playerItemGifts->IsBatchOpenGift(m.gift) ? GetTextInfo(TextOpenMore)
                                                                  : formatText(GetTextInfo(TextMore), m.left);
        won.again.request = [gift = m.gift] { return openAgain(gift); };
    }
    Show(std::move(won));
}

// Adds the contents of parcels to the last box. If that box is already open or contains something else, the
// contents get a box of their own.
void GetRewardFrame::addContents(const std::vector<Goods>& things) {
    const bool isClosed = m_state == Flying && !m_launched;
    Won* box = isClosed ? &m_won : nullptr;
    if (!m_waiting.empty()) box = &m_waiting.back();
    if (!box || !box->grows) return Show({.rewards = things, .grows = true});
    for (const Goods& thing : things) {
        const auto same = std::ranges::find_if(box->rewards, [&](const Goods& other) {
            return other.type == thing.type && other.id == thing.id;
        });
        if (same == box->rewards.end())
            box->rewards.push_back(thing);
        else
            same->amount += thing.amount;
    }
}

// --- Draws

void GetRewardFrame::GoShowItemLottery(const MSG_RESP_ITEMLOTTERY& m) {
    const E_ItemDraw draws = m.draws > OneDraw ? TenDraws : OneDraw;
    Won won{.after = backToItemShop,
            .again = {.text = timesText(draws == TenDraws ? 10 : 1),
                      .price = priceOf(draws),
                      .request = [draws] { return drawAgain(draws); }}};
    for (ItemInfo item : Message::entries(m.items, m.count))
        won.rewards.push_back({RewardItem, item.id, item.count});
    Show(std::move(won));
}

void GetRewardFrame::GoShowSepcialItemLottery(const MSG_RESP_SPECIALITEMLOTTERY& message) {
    const ItemInfo item = message.item;
    Show({.rewards = {{RewardItem, item.id, item.count}}, .after = backToItemShop});
}

// --- Valleys

void GetRewardFrame::GoShowEctypeReward(uint16_t valley, int first, int last) {
    constexpr int kinds[] = {RewardKeepsakes, RewardHonor, RewardCredits};  // by the `id` of a gift for stars
    constexpr int boxes = 3;  // the first gifts have boxes of their own
    const T_DungenGroup* row = dungeonTables().GetDungenGroup(valley);
    std::map<uint16_t, int32_t> sums;  // by kind
    for (int i = std::max(first, 0); row && i <= last && i < int(row->starRewards.size()); ++i)
        for (ItemInfo gift : row->starRewards[size_t(i)].items) sums[gift.id] += gift.count;
    Won won{.bigBox = true};
    if (Screens::isShown("DungenMainFrame")) won.after = [] { Screens::showAgain("DungenMainFrame"); };
    for (auto [kind, sum] : sums)
        if (kind < std::size(kinds)) won.rewards.push_back({kinds[kind], 0, sum});
    if (first == last && first >= 0 && first < boxes) {
        won.box = formatText("ui/res/domain/box%d.png", first + 1);
        won.openBox = formatText("ui/res/dunge/box%d_open.png", first + 1);
    }
    if (!won.rewards.empty()) Show(std::move(won));
}
