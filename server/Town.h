// A town as the game server keeps it: what stands where, what is being worked on, and what the works cost.
#pragma once

#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Player/BuildingSkins.h"
#include "Classes/Net/BaseRecords.h"
#include "server/Account.h"
#include "server/Purse.h"

struct T_BuildLvlInfo;

namespace sample {

using Building = BuildingEntry;

struct Town {
    explicit Town(Account& owner);

    struct Job {
        int32_t building;
        double ends;
        bool removes;
    };
    std::vector<Building> buildings;
    std::vector<Job> jobs;
    std::map<int32_t, double> counted;  // up to when a mill's or press's work is in its store
    uint8_t builders = 4;
    double protectedUntil = 0;
    auto fields() { return std::tie(buildings, jobs, counted, builders, protectedUntil); }

    Building* find(int32_t id);
    Building& add(uint8_t kind, uint16_t x, uint16_t y);
    void remove(int32_t id);
};

// What the building is and gives now; null during its first construction.
const T_BuildLvlInfo* levelOf(const Building& building);
bool isA(const Building& building, HouseKind kind);
bool isA(const Building& building, HouseType type);
int highestLevel(Account& me, uint8_t kind);  // level; 0: he has none
template <uint8_t House>
bool hasBuilt(Account& me) {
    return highestLevel(me, House) > 0;
}

bool holdsHero(const Building& house);  // one, on its porch or as a post
// One of them stands in the other, by more than the edge of a hedge.
bool overlaps(const Building& one, const Building& other);
// Whatever has just been moved stands free, or goes back.
void settleMoves(Account& owner);

// The town as it is seen: cellars and cisterns hold what is in the purse.
std::vector<Building> filledTown(Account& owner);

// Of its houses, with what it does for them. HouseSkins.cpp.
BuildingSkins paintOf(Account& owner);

// --- Builders.cpp

// Nobody's house stands where no raider gets.
bool isOnHill(uint8_t baseId, int x, int y);
// A free builder, or whoever costs least to be free at once; false when nobody pays for that. Clearing the
// ground is left to its end if there is another one.
bool findBuilder(Account& me, double byTheTables, bool sparksHelp);
// The builders begin: a new house or a level more, or they take it away.
void build(Account& me, Building& building, double byTheTables);
void removeBuilding(Account& me, Building& building, double byTheTables);

// --- Gathering.cpp

// How much the cellars or cisterns can take.
int32_t roomFor(Account& me, Money kind);
// What the mills and presses have made since.
void produce(Account& me);

}  // namespace sample
