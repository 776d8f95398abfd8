#include "Classes/Net/NetCenter/BagMessages.h"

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

}  // namespace

bool RequestUseItem(int target, int way, const std::vector<ItemInfo>& items) {
    if (items.empty()) return false;
    auto m = request<MSG_REQUEST_USEITEM>();
    m.target = target;
    m.way = way;
    m.count = uint16_t(std::min(items.size(), std::size(m.items)));
    std::copy_n(items.begin(), m.count, m.items);
    return send(m);
}

void RequestSellItem(uint16_t item, uint16_t count) {
    auto m = request<MSG_REQUEST_SELLITEM>();
    m.item = {item, count};
    send(m);
}

void RequestRefreshShopItem() { send(request(2512)); }
void RequestAddItemGrid() { send(request(2518)); }
void RequestAddHeroGrid() { send(request(1512)); }
void RequestItemLotteryTime() { send(request(2510)); }
void RequestGainDailyAward() { send(request(1912)); }

bool RequestItemLottery(int draws) { return send(request(2508, draws)); }

void RequestBuyShopItemEx(uint16_t good, uint16_t count) {
    auto m = request<MSG_REQUEST_BUYSHOPITEMEX>();
    m.good = good;
    m.count = count;
    send(m);
}

bool RequestBuyShopItem(uint16_t slot) {
    auto m = request<MSG_REQUEST_BUYSHOPITEM>();
    m.slot = slot;
    return send(m);
}

bool RequestBuyBest3ShopItem(uint8_t slot, uint16_t count) {
    auto m = request<MSG_REQUEST_BUYBEST3SHOPITEM>();
    m.one = 1;
    m.slot = slot;
    m.count = count;
    return send(m);
}

void RequestSpecialItemInfo() {
    auto m = request<MSG_REQUEST_SPECIALITEMINFO>();
    m.userId = me();
    send(m);
}
