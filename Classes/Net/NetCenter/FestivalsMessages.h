// Messages about festivals, in which players exchange goods or heroes for rewards.
#pragma once

#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/Net/Message.h"

struct FestivalGoods {
    uint16_t type, id, amount;  // `type`: an `E_RewardType`
    operator Goods() const { return {type, id, amount}; }
};

struct FestivalHeroInfo {
    uint16_t kind;              // 0: no hero is needed
    uint8_t level, skillLevel;  // what the hero needs at least; with more stars, a lower `level` is enough
};

struct FestivalExchange {
    FestivalHeroInfo heroes[2];          // the heroes whom the player has to give away
    FestivalGoods costs[5], rewards[5];  // the first unused entry ends each list
    uint16_t limit;  // how often a player can make this exchange during the festival; 0: unlimited
    uint16_t id;
};
static_assert(sizeof(FestivalExchange) == 72);

// One festival. The list is complete when `number` equals `ofAll`.
struct MSG_RESP_FESTIVAL_INFO {
    enum State : uint8_t { Near = 2, Open = 3 };               // the game ignores festivals in other states
    enum Kind : uint8_t { SwapsGoods = 1, SwapsHeroes = 11 };  // from `SwapsHeroes` on, players give heroes
    struct Taken {
        uint16_t exchange, times;  // how often the player has made this exchange
    };
    Head<MSG_RESP_FESTIVAL_INFO, 1661> head;
    uint8_t spare4[4];
    uint32_t guideText;  // id of the guide's text; the guide runs again if the first festival has a new one
    uint32_t seconds;    // until the festival ends
    uint8_t id, state, exchangeCount, takenCount;
    uint8_t kind;                     // a `Kind`
    uint8_t ofAll, number, order;     // the player sees the festivals sorted by `order`
    uint32_t name, banner, helpText;  // `banner`: number of a picture; the others: ids of texts
    FestivalExchange exchanges[10];
    Taken taken[10];

    bool isOpen() const { return state == Open; }
    bool takesHeroes() const { return kind >= SwapsHeroes; }
};
static_assert(sizeof(MSG_RESP_FESTIVAL_INFO) == 796);

struct MSG_REQUEST_FESTIVAL_EXCHANGE {
    Head<MSG_REQUEST_FESTIVAL_EXCHANGE, 1662> head;
    uint32_t sequence;
    uint32_t heroes[5];  // ids of the player's heroes whom he gives away
    uint16_t exchange, count;
    uint8_t festival, heroCount, spare[2];
};
static_assert(sizeof(MSG_REQUEST_FESTIVAL_EXCHANGE) == 36);

struct MSG_RESP_FESTIVAL_EXCHANGE {
    // After `Over` and `Closed` the game requests the festivals anew.
    enum Result : uint8_t { Done = 0, TooLittle = 1, TooOften = 2, Over = 3, Failed = 4, Closed = 5 };
    Head<MSG_RESP_FESTIVAL_EXCHANGE, 1663> head;
    uint8_t result, festival, spare, heroCount;
    uint16_t exchange, times;  // how often the player has made it by now
    uint32_t heroes[250];      // heroes that were given away
};

struct MSG_RESP_FESTIVAL_BATTLE_ITEM {
    Head<MSG_RESP_FESTIVAL_BATTLE_ITEM, 1664> head;
    uint16_t item, value;        // `value` isn't shown
    uint8_t spare[36], dropped;  // `dropped` 0: no item was found
};
static_assert(offsetof(MSG_RESP_FESTIVAL_BATTLE_ITEM, dropped) == 44);

struct MSG_REQUEST_FESTIVAL_INFO {
    Head<MSG_REQUEST_FESTIVAL_INFO, 1660> head;
    uint32_t sequence;
    uint8_t spare[16];
};
static_assert(sizeof(MSG_REQUEST_FESTIVAL_INFO) == 24);

inline void RequestFestivalInfo() { send(request<MSG_REQUEST_FESTIVAL_INFO>()); }
inline bool RequestFestivalExchange(uint8_t festival, uint16_t exchange, uint16_t count,
                                    const std::vector<uint32_t>& heroes) {
    auto m = request<MSG_REQUEST_FESTIVAL_EXCHANGE>();
    m.festival = festival;
    m.exchange = exchange;
    m.count = count;
    for (uint32_t hero : heroes)
        if (m.heroCount < std::size(m.heroes)) m.heroes[m.heroCount++] = hero;
    return sendOnce(m);
}
