// Pedlars put up their tents, and mills and presses are emptied.
#include <utility>

#include "Classes/Data/Goods.h"
#include "server/Feature.h"
#include "server/Records.h"
#include "server/Town.h"

namespace sample {

namespace {

struct MSG_RESP_GOBLINS {  // 1342
    MsgHead head;
    struct {
        int32_t building;
        uint8_t id, spare;
        uint16_t offer;
    } pedlars[5];
    uint32_t refresh;
    uint8_t count;
};
struct MSG_RESP_GOBLIN_SETTLES {  // 1345
    MsgHead head;
    int32_t spare4, building;
    uint8_t spare12[8], pedlar, spare21[5], error, spare27;
};
struct MSG_RESP_GOBLIN_RECEIVE {  // 1347
    MsgHead head;
    int32_t building, amount;
    ItemInfo items[5];
    uint16_t type;
    uint8_t itemCount, error;
};

enum : uint8_t { Mill = 4, Press = 5, CoinTent = 41, DewTent = 42, ThingsTent = 43 };
constexpr uint32_t Hour = 3'600;

void gather(Account& me, const MSG_REQUEST_VALUE& m) {  // 1319
    Building* building = me.get<Town>().find(m.value);
    if (!building || (building->baseId != Mill && building->baseId != Press)) return;
    me.send(answer(1320, m.value, 0));
    earn(me, building->baseId == Mill ? Coins : Dew, std::exchange(building->stored, 0));
}

void settle(Account& me, const Message& m) {  // 1344: offers of one kind are three apart
    const auto tent = uint8_t(CoinTent + (number<int32_t>(m, 8) - 1) % 3);
    Building& building = me.get<Town>().add(tent, number<uint16_t>(m, 16), number<uint16_t>(m, 18));
    const int32_t id = building.id;
    build(me, building);
    me.send(MSG_RESP_GOBLIN_SETTLES{
        {sizeof(MSG_RESP_GOBLIN_SETTLES), 1345}, 0, id, {}, number<uint8_t>(m, 14), {}, 0, 0});
}

// What a pedlar has made, once or twice. He takes his tent down then.
void receive(Account& me, const Message& message) {  // 1346
    const auto id = number<int32_t>(message, 8);
    Building* tent = me.get<Town>().find(id);
    if (!tent || tent->baseId < CoinTent || tent->baseId > ThingsTent) return;
    const auto times = number<uint8_t>(message, 12);
    MSG_RESP_GOBLIN_RECEIVE m{{sizeof m, 1347}, id, 0, {}, 9, 0, 0};
    const bool coins = tent->baseId == CoinTent;
    if (tent->baseId == ThingsTent) {
        m.items[m.itemCount++] = {17, uint16_t(2 * times)};
    } else {
        m.type = coins ? 1 : 2;
        m.amount = 5'300 * times;
    }
    me.send(m);
    if (m.amount) earn(me, coins ? Coins : Dew, m.amount);
    takeAway(me, *tent);
}

}  // namespace

void InstallGoblin() {
    on(1319, gather);
    on(1344, settle);
    on(1346, receive);
    atLogin([](Account& me) {
        me.send(MSG_RESP_GOBLINS{
            {sizeof(MSG_RESP_GOBLINS), 1342}, {{-1, 1, 0, 1}, {-1, 2, 0, 5}, {-1, 3, 0, 3}}, Hour, 3});
    });
}

}  // namespace sample
