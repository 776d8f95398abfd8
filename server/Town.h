// A player's town on the server: its buildings, and the jobs of its builders.
#pragma once

#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Player/BuildingSkins.h"
#include "Classes/Net/BaseRecords.h"
#include "server/Account.h"
#include "server/Purse.h"

struct T_BuildLvlInfo;

namespace sample {

using Building = BuildingEntry;  // `level` counts from 0, but in the tables from 1

struct Town {
    explicit Town(Account& owner);

    struct Job {
        int32_t building;
        double ends;
        bool removes;  // false: constructs or upgrades the building
    };
    std::vector<Building> buildings;
    std::vector<Job> jobs;              // one for each builder who works
    std::map<int32_t, double> counted;  // by building: the time from which its further production counts
    uint8_t builders = 4;               // how many the player has
    double protectedUntil = 0;          // until then nobody can raid the town
    auto fields() { return std::tie(buildings, jobs, counted, builders, protectedUntil); }

    // Null for an unknown id. These pointers and references are valid until a building is added or removed.
    Building* find(int32_t id);
    // The new building has level -1, as during its first construction.
    Building& add(uint8_t baseId, uint16_t x, uint16_t y);
    void remove(int32_t id);
};
extern template Town& Account::get();

// The table row of the building's level; null during its first construction.
const T_BuildLvlInfo* levelOf(const Building& building);
bool isA(const Building& building, HouseKind kind);
bool isA(const Building& building, HouseType type);
int highestLevel(Account& me, uint8_t baseId);  // levels count from 1; 0: no such building is complete
template <uint8_t House>
bool hasBuilt(Account& me) {  // a condition for `onlyWhile`
    return highestLevel(me, House) > 0;
}

bool holdsHero(const Building& house);  // porches and Carved Posts take one hero
// Whether two buildings overlap by more than one cell.
bool overlaps(const Building& one, const Building& other);
// Checks the latest moves of buildings: if one of them overlaps another building, all are moved back.
void checkMoves(Account& owner);

// A copy of the buildings as games show them: the cellars and cisterns contain the player's coins and dew.
std::vector<Building> filledTown(Account& owner);

// The skins of the town's buildings, and their bonuses. In HouseSkins.cpp.
BuildingSkins paintOf(Account& owner);

// --- Builders.cpp

// Whether a building there leaves the cells at the edge of the map free, since attackers land on them.
bool isOnHill(uint8_t baseId, int x, int y);
// Ensures that a builder is free. If none is, it completes the cheapest job at once; if that costs sparks and
// the player doesn't pay them, it returns false. Jobs that remove plants or rocks are chosen last. A job that
// takes no time needs no builder.
bool findBuilder(Account& me, double byTheTables, bool sparksHelp);
// Start a job: to construct or upgrade a building, or to remove it. `byTheTables`: the seconds that it takes;
// with 0 it is done at once, without a builder.
void build(Account& me, Building& building, double byTheTables);
void removeBuilding(Account& me, Building& building, double byTheTables);

// --- Gathering.cpp

// How much all Coin Cellars or Dew Cisterns can hold together.
int32_t capacityFor(Account& me, Money kind);
// Updates what the mills and presses hold.
void produce(Account& me);

}  // namespace sample
