// Moves of buildings, and questions about them. Builders.cpp constructs and upgrades buildings, Gathering.cpp
// produces coins and dew, HouseSkins.cpp has the skins.
#include "server/Town.h"

#include <algorithm>
#include <cstdio>
#include <sstream>

#include "Classes/Data/ShopConfig.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "server/Feature.h"
#include "server/Raid.h"

namespace sample {

template Town& Account::get();

namespace {

// The buildings that have just been moved. A row of walls arrives wall by wall, and a large town in several
// messages, so overlaps are checked after the last move.
struct Moves {
    std::map<uint16_t, std::pair<uint16_t, uint16_t>> from;  // old positions of the moved buildings, by id
    double last = 0;                                         // when the last building was moved
    auto fields() { return std::tie(); }                     // isn't saved
};

void moveTo(Account& me, Building& house, uint16_t x, uint16_t y) {
    if (!isOnHill(house.baseId, x, y)) return;
    Moves& moves = me.get<Moves>();
    moves.from.try_emplace(house.id, house.x, house.y);
    moves.last = now();
    house.x = x, house.y = y;
}

// Checks the latest moves once no further ones arrive, or once the player is offline.
void checkLatestMoves(Account& owner) {
    constexpr double aMoment = 3'000;  // milliseconds in which further moves may arrive
    if (!owner.online || now() >= owner.get<Moves>().last + aMoment) checkMoves(owner);
}

void move(Account& me, const MSG_REQUEST_MOVEBUILD& m) {
    Building* building = me.get<Town>().find(m.building);
    if (!building) return;
    moveTo(me, *building, m.x, m.y);
    me.send(MSG_RESP_BUILDMOVE{.building = building->id, .x = building->x, .y = building->y});
}

// Moves many buildings. A large town needs several messages, of which only the last one is answered.
void arrange(Account& me, const MSG_REQUEST_CHANGEBUILDINGPOS& m) {
    for (const auto& wanted : Message::entries(m.buildings, m.count))
        if (Building* building = me.get<Town>().find(wanted.building))
            moveTo(me, *building, wanted.x, wanted.y);
    // After a full message the game sends another one, even if no buildings are left for it.
    const bool isFull = m.count == std::ssize(m.buildings);
    if (!isFull) me.send(MSG_RESP_CHANGEBUILDINGPOS{.error = 0});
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

// Returns what a building of a new town contains. `before`: how many of its kind the town already has.
int32_t firstContents(const Building& house, size_t before) {
    // What mills and presses have made today, in turns.
    constexpr int32_t madeToday[] = {9'000, 4'000, 500, 1'000};
    if (isA(house, HouseKind::HeroPorch)) return int32_t(before + 1);  // the id of the hero on the porch
    if (!isA(house, HouseKind::PennyMill) && !isA(house, HouseKind::DewPress)) return 0;
    const T_BuildLvlInfo* row = levelOf(house);
    return row ? std::min(madeToday[before % std::size(madeToday)], row->Resources_Stored) : 0;
}

}  // namespace

// --- The town

void checkMoves(Account& owner) {
    const auto from = std::exchange(owner.get<Moves>().from, {});
    if (from.empty()) return;
    auto& houses = owner.get<Town>().buildings;
    const bool fits = std::ranges::none_of(houses, [&](const Building& moved) {
        return from.contains(moved.id) &&
               std::ranges::any_of(houses, [&](const Building& other) { return overlaps(moved, other); });
    });
    if (fits) return;
    for (Building& house : houses) {
        const auto old = from.find(house.id);
        if (old == from.end()) continue;
        std::tie(house.x, house.y) = old->second;
        owner.send(MSG_RESP_BUILDMOVE{.building = house.id, .x = house.x, .y = house.y});
    }
}

// Builds the town of the plan that `PlayerStart` explains. A word such as "8*2" is a building and its level.
// The words after it are its positions: "25,39", or "34,38-44,38" for a row of walls.
Town::Town(Account& owner) {
    std::istringstream plan(owner.begins.town);
    std::map<int, size_t> counts;  // how many buildings of each `baseId` there are so far
    int baseId = 0, level = 0;
    for (std::string word; plan >> word;) {
        int x = 0, y = 0, lastX = 0, lastY = 0;
        if (word.find('*') != std::string::npos) {
            std::sscanf(word.c_str(), "%d*%d", &baseId, &level);
            continue;
        }
        const bool isRow = std::sscanf(word.c_str(), "%d,%d-%d,%d", &x, &y, &lastX, &lastY) == 4;
        if (!isRow) lastX = x, lastY = y;
        constexpr int wall = 2;  // cells
        for (int column = x; column <= lastX; column += wall)
            for (int row = y; row <= lastY; row += wall) {
                Building& house = add(uint8_t(baseId), uint16_t(column), uint16_t(row));
                house.level = int8_t(level - 1);
                house.stored = firstContents(house, counts[baseId]++);
            }
    }
}

Building* Town::find(int32_t id) {
    const auto found = std::ranges::find(buildings, id, &Building::id);
    return found == buildings.end() ? nullptr : &*found;
}

Building& Town::add(uint8_t baseId, uint16_t x, uint16_t y) {
    uint16_t lastId = 0;
    for (const Building& other : buildings) lastId = std::max(lastId, other.id);
    return buildings.emplace_back(
        Building{.x = x, .y = y, .id = uint16_t(lastId + 1), .baseId = baseId, .level = -1});
}

void Town::remove(int32_t id) {
    std::erase_if(buildings, [=](const Building& building) { return building.id == id; });
}

int highestLevel(Account& me, uint8_t baseId) {
    int level = 0;
    for (const Building& building : me.get<Town>().buildings)
        if (building.baseId == baseId) level = std::max(level, building.level + 1);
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
    const T_BuildInfo* oneRow = tables().GetBuildInfo(one.baseId);
    const T_BuildInfo* otherRow = tables().GetBuildInfo(other.baseId);
    if (one.id == other.id || !oneRow || !otherRow) return false;
    // `start`, `otherStart`: their first column or row.
    const auto overlap = [&](int start, int otherStart) {
        return start + oneRow->Lattice1 > otherStart + 1 && otherStart + otherRow->Lattice1 > start + 1;
    };
    return overlap(one.x, other.x) && overlap(one.y, other.y);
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
    // Fills one store after the other, until all coins and dew are distributed.
    std::map<HouseKind, int32_t> toStore{{HouseKind::CoinCellar, owner.get<Purse>()[Coins]},
                                         {HouseKind::DewCistern, owner.get<Purse>()[Dew]}};
    for (Building& store : buildings)
        for (auto& [kind, left] : toStore)
            if (const T_BuildLvlInfo* level = levelOf(store); level && isA(store, kind)) {
                store.stored = std::min(left, level->Resources_Stored);
                left -= store.stored;
            }
    return buildings;
}

void InstallTown() {
    on(move);
    on(1331, protect);
    on(arrange);
    ofTown(sendBuildings);
    // Checks all players, since no steps run for those who are offline.
    eachStep([](Account& me) {
        for (Account* player : me.world.players()) checkLatestMoves(*player);
    });
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) {
        m.protectTime = uint32_t(secondsUntil(owner.get<Town>().protectedUntil));
    });
}

}  // namespace sample
