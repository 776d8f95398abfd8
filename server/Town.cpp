// Moves of buildings, and questions about them. Builders.cpp constructs and upgrades buildings, Gathering.cpp
// produces coins and dew, HouseSkins.cpp has the skins.
#include "server/Town.h"

#include <algorithm>
#include <sstream>

#include "Classes/Data/ShopConfig.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "server/Feature.h"
#include "server/Raid.h"

namespace sample {

template Town& Account::get();

namespace {

// The buildings that have just been moved, and their old positions. A row of walls arrives wall by wall, and
// a large town in several messages, so overlaps are checked after the last move.
struct Moves {
    std::map<uint16_t, std::pair<uint16_t, uint16_t>> from;
    double last = 0;
    auto fields() { return std::tie(); }  // isn't saved
};

void place(Account& me, Building& house, uint16_t x, uint16_t y) {
    if (!isOnHill(house.baseId, x, y)) return;
    Moves& moves = me.get<Moves>();
    moves.from.try_emplace(house.id, house.x, house.y);
    moves.last = now();
    house.x = x, house.y = y;
}

void checkLatestMoves(Account& owner) {
    constexpr double aMoment = 3'000;
    if (!owner.online || now() >= owner.get<Moves>().last + aMoment) checkMoves(owner);
}

void move(Account& me, const MSG_REQUEST_MOVEBUILD& m) {
    Building* building = me.get<Town>().find(m.building);
    if (!building) return;
    place(me, *building, m.x, m.y);
    me.send(MSG_RESP_BUILDMOVE{.building = building->id, .x = building->x, .y = building->y});
}

// Moves many buildings. A large town needs several messages; only the last one isn't full, and is answered.
void arrange(Account& me, const MSG_REQUEST_CHANGEBUILDINGPOS& m) {
    for (const auto& wanted : Message::entries(m.buildings, m.count))
        if (Building* placed = me.get<Town>().find(wanted.building)) place(me, *placed, wanted.x, wanted.y);
    if (m.count != std::ssize(m.buildings)) me.send(MSG_RESP_CHANGEBUILDINGPOS{{}, 0});
}

void protect(Account& me, const MSG_REQUEST_BUILDING_WITH& m) {  // message 1331
    const T_ShopData* shelf = ShopConfig::Instance()->GetShopData(ShopShields);
    const bool exists = shelf && size_t(m.value) < shelf->entries.size();
    const T_PayData* shield = exists ? &shelf->entries[size_t(m.value)] : nullptr;
    const bool sold = shield && pay(me, Sparks, int64_t(shield->price));
    double& until = me.get<Town>().protectedUntil;
    if (sold) until = std::max(until, now()) + ms(double(shield->amount) * Hour);
    me.send(MSG_RESP_BUILDINGSHOPING{.error = !sold, .article = m.value, .seconds = secondsUntil(until)});
}

void sendBuildings(Account& owner, Account& reader) {
    const Raid& raid = reader.get<Raid>();
    const bool robs = raid.enemy == owner.userId && raid.robs();
    const std::vector<Building> buildings = robs ? townForRaiders(owner) : filledTown(owner);
    for (size_t from = 0; from < buildings.size();) {
        MSG_RESP_BUILDINGINFO m{};
        const size_t count = std::min(buildings.size() - from, std::size(m.buildings));
        m.last = from + count == buildings.size();
        m.count = int16_t(count);
        m.userId = owner.userId;
        std::copy_n(buildings.begin() + long(from), count, m.buildings);
        reader.send(m, m.buildings, count);
        from += count;
    }
}

}  // namespace

// --- The town

void checkMoves(Account& owner) {
    const auto before = std::exchange(owner.get<Moves>().from, {});
    if (before.empty()) return;
    auto& houses = owner.get<Town>().buildings;
    const bool fits = std::ranges::none_of(houses, [&](const Building& moved) {
        return before.contains(moved.id) &&
               std::ranges::any_of(houses, [&](const Building& other) { return overlaps(moved, other); });
    });
    if (fits) return;
    for (Building& house : houses) {
        const auto place = before.find(house.id);
        if (place == before.end()) continue;
        std::tie(house.x, house.y) = place->second;
        owner.send(MSG_RESP_BUILDMOVE{.building = house.id, .x = house.x, .y = house.y});
    }
}

Town::Town(Account& owner) {
    // What the mills and presses hold, by turns.
    constexpr int32_t madeToday[] = {9'000, 4'000, 500, 1'000};
    std::map<int, size_t> counts;
    const auto addHouse = [&](int baseId, int level, int x, int y) {
        Building& house = add(uint8_t(baseId), uint16_t(x), uint16_t(y));
        house.level = int8_t(level - 1);
        const size_t before = counts[baseId]++;  // how many of this kind the town already had
        const T_BuildLvlInfo* row = levelOf(house);
        if (isA(house, HouseKind::HeroPorch))
            house.stored = int32_t(before + 1);  // the id of the hero on the porch
        if (row && (isA(house, HouseKind::PennyMill) || isA(house, HouseKind::DewPress)))
            house.stored = std::min(madeToday[before % std::size(madeToday)], row->Resources_Stored);
    };
    // `PlayerStart` explains the plan. A word such as "8*2" is a building and its level. The words after it are
    // its positions: "25,39", or "34,38-44,38" for a row of walls.
    std::istringstream plan(owner.begins.town);
    int baseId = 0, level = 0;
    for (std::string word; plan >> word;) {
        std::istringstream text(word);
        int first = 0, second = 0;
        char mark = 0;
        text >> first >> mark >> second;
        if (mark == '*') {
            baseId = first, level = second;
            continue;
        }
        int toX = first, toY = second;
        if (text >> mark && mark == '-') text >> toX >> mark >> toY;
        constexpr int wall = 2;  // cells
        for (int x = first; x <= toX; x += wall)
            for (int y = second; y <= toY; y += wall) addHouse(baseId, level, x, y);
    }
}

Building* Town::find(int32_t id) {
    auto found =
        std::find_if(buildings.begin(), buildings.end(), [=](const Building& b) { return b.id == id; });
    return found == buildings.end() ? nullptr : &*found;
}

Building& Town::add(uint8_t kind, uint16_t x, uint16_t y) {
    uint16_t id = 0;
    for (const Building& other : buildings) id = std::max(id, other.id);
    return buildings.emplace_back(
        Building{.x = x, .y = y, .id = uint16_t(id + 1), .baseId = kind, .level = -1});
}

void Town::remove(int32_t id) {
    std::erase_if(buildings, [=](const Building& building) { return building.id == id; });
}

int highestLevel(Account& me, uint8_t kind) {
    int level = 0;
    for (const Building& building : me.get<Town>().buildings)
        if (building.baseId == kind) level = std::max(level, building.level + 1);
    return level;
}

const T_BuildLvlInfo* levelOf(const Building& building) {
    return building.level < 0 ? nullptr
                              : tables().GetBuildLvlInfo(building.baseId, uint8_t(building.level + 1));
}

bool isA(const Building& building, HouseKind kind) {
    const T_BuildInfo* row = tables().GetBuildInfo(building.baseId);
    return row && kindOf(*row) == kind;
}
bool isA(const Building& building, HouseType type) {
    const T_BuildInfo* row = tables().GetBuildInfo(building.baseId);
    return row && typeOf(*row) == type;
}

bool overlaps(const Building& one, const Building& other) {
    const T_BuildInfo *row = tables().GetBuildInfo(one.baseId), *its = tables().GetBuildInfo(other.baseId);
    const auto overlap = [&](int from, int to) {
        return from + row->Lattice1 > to + 1 && to + its->Lattice1 > from + 1;
    };
    return one.id != other.id && row && its && overlap(one.x, other.x) && overlap(one.y, other.y);
}

bool holdsHero(const Building& house) {
    return isA(house, HouseKind::HeroPorch) || isA(house, HouseKind::CarvedPost);
}

std::vector<Building> filledTown(Account& owner) {
    produce(owner);
    auto buildings = owner.get<Town>().buildings;
    for (const Town::Job& job : owner.get<Town>().jobs)
        for (Building& building : buildings)
            if (building.id == job.building) building.workTime = std::max(secondsUntil(job.ends), 1);
    std::map<HouseKind, int32_t> purse{{HouseKind::CoinCellar, owner.get<Purse>()[Coins]},
                                       {HouseKind::DewCistern, owner.get<Purse>()[Dew]}};
    for (Building& store : buildings)
        for (auto& [kind, left] : purse)
            if (const T_BuildLvlInfo* level = levelOf(store); level && isA(store, kind))
                left -= store.stored = std::min(left, level->Resources_Stored);
    return buildings;
}

void InstallTown() {
    on(move);
    on(1331, protect);
    on(arrange);
    ofTown(sendBuildings);
    eachStep([](Account& me) {
        for (Account* player : me.world.players()) checkLatestMoves(*player);
    });
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) {
        m.protectTime = uint32_t(secondsUntil(owner.get<Town>().protectedUntil));
    });
}

}  // namespace sample
