// Requests about items.
#pragma once

#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/Net/Message.h"

// How an item is used. Heroes, pets and soul arms have further ways.
enum E_UseItem { UseOne = 0, UseSeveral = 3, UseGifts = 5, UsePetItem = 7, UsePetGift = 8 };

struct MSG_REQUEST_USEITEM {
    Head<MSG_REQUEST_USEITEM, 2504> head;
    uint32_t sequence;
    int32_t target, way;
    uint16_t count;
    ItemInfo items[5];
    uint16_t spare;
};
static_assert(sizeof(MSG_REQUEST_USEITEM) == 40);

// What the target means depends on the way. At most five kinds of items; nothing is sent without any.
void RequestUseItem(int target, int way, const std::vector<ItemInfo>& items);
void RequestSellItem(uint16_t item, uint16_t count);
void RequestRefreshShopItem();
void RequestBuyShopItem(uint16_t slot);
void RequestBuyBest3ShopItem(uint8_t slot, uint16_t count);
void RequestSpecialItemInfo();
void RequestItemLottery(int draws);  // 1, or 2 for ten
void RequestItemLotteryTime();       // until the next free one
void RequestGainDailyAward();
void RequestAddItemGrid();
void RequestAddHeroGrid();  // one more place for a hero
void RequestBuyShopItemEx(uint16_t good, uint16_t count);

struct MSG_REQUEST_BUYBEST3SHOPITEM {
    Head<MSG_REQUEST_BUYBEST3SHOPITEM, 2521> head;
    uint32_t sequence;
    uint8_t one, slot;
    uint16_t count;
};
static_assert(sizeof(MSG_REQUEST_BUYBEST3SHOPITEM) == 12);

struct MSG_RESP_UPDATEONEITEM {
    Head<MSG_RESP_UPDATEONEITEM, 2501> head;
    ItemInfo item;
};
