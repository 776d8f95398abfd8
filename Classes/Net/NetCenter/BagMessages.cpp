#include "Classes/Net/NetCenter/BagMessages.h"

#include <algorithm>
#include <iterator>

#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/base/NetHooks.h"

namespace {

struct MSG_REQUEST_BUYSHOPITEM {
    Head<MSG_REQUEST_BUYSHOPITEM, 2514> head;
    uint32_t sequence;
    uint16_t slot, spare;
};

struct MSG_REQUEST_SPECIALITEMINFO {
    Head<MSG_REQUEST_SPECIALITEMINFO, 2516> head;
    uint32_t sequence;
    int64_t userId;
    uint64_t zero;
};
static_assert(sizeof(MSG_REQUEST_SPECIALITEMINFO) == 24);

// The server answers with the new count of the item.
constexpr Change WithNewCount{numberOf<MSG_RESP_UPDATEONEITEM>};

}  // namespace

bool RequestUseItem(int target, E_UseItem way, const std::vector<ItemInfo>& items) {
    if (items.empty()) return false;
    auto m = request<MSG_REQUEST_USEITEM>();
    m.target = target;
    m.way = way;
    m.count = uint16_t(std::min(items.size(), std::size(m.items)));
    std::copy_n(items.begin(), m.count, m.items);
    // The game goes on at once after these. Of the others, the player would use more while he sees no effect.
    const bool goesOn = way == UseOne || way == UseGifts || way == UsePetGift;
    return goesOn ? sendAnyway(m, WithNewCount) : sendOnce(m, WithNewCount);
}

void RequestSellItem(uint16_t item, uint16_t count) {
    auto m = request<MSG_REQUEST_SELLITEM>();
    m.item = {item, count};
    sendOnce(m, WithNewCount);
}

void RequestRefreshShopItem() { sendOnce(request(2512)); }
void RequestAddItemGrid() { sendOnce(request(2518)); }
void RequestAddHeroGrid() { sendOnce(request(1512)); }
void RequestItemLotteryTime() { send(request(2510)); }
void RequestGainDailyAward() { sendOnce(request(1912)); }

bool RequestItemLottery(E_ItemDraw draws) { return sendOnce(request(2508, int32_t(draws)), {.alone = true}); }

void RequestBuyShopItemEx(uint16_t good, uint16_t count) {
    auto m = request<MSG_REQUEST_BUYSHOPITEMEX>();
    m.good = good;
    m.count = count;
    sendOnce(m);
}

bool RequestBuyShopItem(uint16_t slot) {
    auto m = request<MSG_REQUEST_BUYSHOPITEM>();
    m.slot = slot;
    return sendOnce(m, {numberOf<MSG_RESP_SHOPITEMINFO>});
}

bool RequestBuyBest3ShopItem(uint8_t slot, uint16_t count) {
    auto m = request<MSG_REQUEST_BUYBEST3SHOPITEM>();
    m.one = 1;
    m.slot = slot;
    m.count = count;
    return sendOnce(m, WithNewCount);
}

void RequestSpecialItemInfo() {
    auto m = request<MSG_REQUEST_SPECIALITEMINFO>();
    m.userId = me();
    send(m);
}
