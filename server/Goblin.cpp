// Goblins, whom players know as pedlars. A player gives one a place for his tent, and there he produces what
// he has offered.
#include <algorithm>
#include <functional>

#include "Classes/Data/GoblinTable.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Net/NetCenter/GoblinMessages.h"
#include "server/BattlePower.h"
#include "server/Feature.h"
#include "server/Rewards.h"
#include "server/Town.h"

namespace sample {

namespace {

struct Pedlars {
    static constexpr int32_t NoTent = -1;
    struct Goblin {
        int32_t building;  // his tent, or `NoTent`
        uint8_t id;
        uint16_t offer;  // id in the table of their offers
    };
    std::vector<Goblin> visitors{{.building = NoTent, .id = 1, .offer = 1},
                                 {.building = NoTent, .id = 2, .offer = 5},
                                 {.building = NoTent, .id = 3, .offer = 3}};
    uint16_t lastOffer = 3;  // goes up with each new goblin, and chooses his offer
    double nextCome = 0;     // when places of goblins who have left are filled; 0: not set yet
    auto fields() { return std::tie(visitors, lastOffer, nextCome); }
};

// Whether the goblin has no tent in the town.
bool isFree(const Pedlars::Goblin& goblin) { return goblin.building < 0; }

// Returns the goblins. If a tent was removed, its goblin has none any more, even if another building has its
// id now.
std::vector<Pedlars::Goblin>& visitorsOf(Account& me) {
    auto& visitors = me.get<Pedlars>().visitors;
    for (Pedlars::Goblin& goblin : visitors)
        if (const Building* tent = me.get<Town>().find(goblin.building);
            !tent || !isA(*tent, HouseType::Tent))
            goblin.building = Pedlars::NoTent;
    return visitors;
}

// Whether a tent can be placed there: on the hill, and not over another building.
bool canStandAt(Account& me, uint8_t tent, uint16_t x, uint16_t y) {
    const Building wanted{.x = x, .y = y, .baseId = tent};
    return isOnHill(tent, x, y) && std::ranges::none_of(me.get<Town>().buildings, [&](const Building& house) {
               return overlaps(wanted, house);
           });
}

// Fills the places of goblins who have left. Those without a tent stay until midnight: if they changed earlier,
// the client would still show their first offer.
void fillPlaces(Pedlars& goblins) {
    constexpr uint8_t places = 3;
    const size_t offers = goblinTable().events.size();  // their ids count from 1, without gaps
    if (!offers) return;                                // the table is missing
    // Whether midnight has passed since the next goblins were due.
    const bool isNewDay = goblins.nextCome <= midnight() - ms(Day);
    if (isNewDay) std::erase_if(goblins.visitors, isFree);
    for (uint8_t id = 1; id <= places; ++id)
        if (std::ranges::find(goblins.visitors, id, &Pedlars::Goblin::id) == goblins.visitors.end())
            goblins.visitors.push_back(
                {.building = Pedlars::NoTent, .id = id, .offer = uint16_t(goblins.lastOffer++ % offers + 1)});
}

// Sends the goblins. Once an hour, and at midnight, others come in place of those who have left.
void sendGoblins(Account& me) {  // message 1349
    Pedlars& goblins = me.get<Pedlars>();
    if (goblins.nextCome != 0 && now() >= goblins.nextCome) {
        fillPlaces(goblins);
        goblins.nextCome = 0;
    }
    if (goblins.nextCome == 0) goblins.nextCome = std::min(now() + ms(Hour), midnight());
    // With less battle power the client doesn't let players talk to goblins, so none comes.
    const bool come =
        int64_t(me.get<Profile>().battlePower()) >= Player_Power::GetFeatureOpenBattlePower(FeatureGoblin);
    MSG_RESP_GOBLIN_EVENT_INFO m{.refresh = uint32_t(secondsUntil(goblins.nextCome))};
    for (const Pedlars::Goblin& goblin : visitorsOf(me))
        if (come || !isFree(goblin))
            m.goblins[m.count++] = {.building = goblin.building, .id = goblin.id, .kind = goblin.offer};
    me.send(m);
}

// Builds a goblin's tent at the requested cell.
void placeGoblin(Account& me, const MSG_REQUEST_GOBLIN_EVENT_TRIGGER& request) {  // message 1344
    MSG_RESP_GOBLIN_EVENT_TRIGGER m{.goblin = request.goblin, .error = 1};
    auto& visitors = visitorsOf(me);
    const auto goblin = std::ranges::find(visitors, request.goblin, &Pedlars::Goblin::id);
    const bool isInvited = goblin != visitors.end() && isFree(*goblin);
    const T_GoblinEvent* offer = isInvited ? goblinTable().GetGoblinEventInfo(goblin->offer) : nullptr;
    const auto tents = std::ranges::count_if(visitors, std::not_fn(isFree));
    const bool hasRoom = tents < goblinTable().GetGoblinEventNum(me.get<Town>().builders);
    if (offer && hasRoom && canStandAt(me, uint8_t(offer->BuildingId), request.x, request.y) &&
        findBuilder(me, offer->ProductionTime, request.credits)) {
        Building& tent = me.get<Town>().add(uint8_t(offer->BuildingId), request.x, request.y);
        goblin->building = tent.id;
        m.building = tent.id;
        m.error = 0;
        build(me, tent, offer->ProductionTime);
    }
    me.send(m);
}

// Gives the player what a goblin has produced, or twice as much for sparks, and removes his tent.
void receive(Account& me, const MSG_REQUEST_GOBLIN_RECEIVE& request) {  // message 1346
    constexpr int twice = 2;
    const int times = request.multiplier == twice ? twice : 1;
    MSG_RESP_GOBLIN_RECEIVE m{.building = request.building, .error = 1};
    auto& visitors = visitorsOf(me);
    const auto goblin = std::ranges::find(visitors, request.building, &Pedlars::Goblin::building);
    Building* tent = me.get<Town>().find(request.building);
    const T_GoblinEvent* offer =
        goblin == visitors.end() ? nullptr : goblinTable().GetGoblinEventInfo(goblin->offer);
    const bool isDone = tent && offer && tent->workTime <= 0;
    if (!isDone || (times == twice && !pay(me, Sparks, offer->DoubleCash))) return me.send(m);
    // Players of higher rank get more.
    const T_NobilityInfo* rank =
        tables().GetNobilityInfoByBattlePower(int32_t(me.get<Profile>().battlePower()));
    const auto made = [&](double amount) {
        return times * (amount + amount / 100 * (rank ? rank->GoblinAdd : 0));
    };
    m.error = 0;
    m.type = offer->Type;
    m.amount = int32_t(made(offer->BaseYield));
    for (const ItemInfo& item : offer->Item)
        if (m.itemCount < std::size(m.items))
            m.items[m.itemCount++] = {.id = item.id, .count = uint16_t(made(item.count))};
    visitors.erase(goblin);
    me.send(m);
    if (m.type == CostItem)
        for (int i = 0; i < m.itemCount; ++i) put(me, m.items[i].id, m.items[i].count);
    else
        give(me, rewardOf(CostKinds, {.type = m.type, .amount = m.amount}));
    constexpr double atOnce = 0;
    removeBuilding(me, *tent, atOnce);
}

}  // namespace

void InstallGoblin() {
    onlyWhile(hasOpened<FeatureGoblin>, {numberOf<MSG_REQUEST_GOBLIN_EVENT_TRIGGER>});
    on(placeGoblin);
    on(receive);
    on(1349, sendGoblins);
    atLogin(sendGoblins);
}

}  // namespace sample
