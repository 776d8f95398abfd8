// Builds, upgrades, evolves and removes buildings: prices, conditions, and free builders.
#include <algorithm>
#include <tuple>

#include "Classes/Data/GoblinTable.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/map/GroundEdge.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "server/Barracks.h"
#include "server/Feature.h"
#include "server/Pets.h"
#include "server/Town.h"

namespace sample {

namespace {

constexpr bool SparksHelp = true;  // sparks pay for missing coins

const T_BuildInfo* rowOf(uint8_t baseId) { return tables().GetBuildInfo(baseId); }
const T_BuildLvlInfo* levelRow(uint8_t baseId, int level) {
    return tables().GetBuildLvlInfo(baseId, uint8_t(level));
}

// Null after the last level.
const T_BuildLvlInfo* nextLevelOf(const Building& building) {
    const int next = building.level + 2;  // the tables count from 1, and `Building::level` from 0
    return levelRow(building.baseId, next);
}

// --- Prices and conditions

struct Price {
    Money money;
    int64_t amount;
    uint16_t item = 0;  // not 0: the price is `amount` of this item, not of `money`
};

Price priceOf(const T_BuildLvlInfo& level) {
    if (level.Upgrade_Gold) return {Coins, level.Upgrade_Gold};
    if (level.Upgrade_Crystal) return {Dew, level.Upgrade_Crystal};
    if (level.Upgrade_Point) return {Sparks, level.Upgrade_Point};
    return {Coins, level.UpgradeItemNum, level.UpgradeItemId};
}

// Pets make upgrades cheaper and shorter. New buildings, and prices in sparks or items, stay as they are.
Price priceFor(Account& me, const T_BuildLvlInfo& level) {
    Price price = priceOf(level);
    if (level.Lvl > 1 && !price.item && price.money != Sparks)
        price.amount = int64_t(float(price.amount) * habitFactor(me, PetsBuildPrice));
    return price;
}
double timeFor(Account& me, const T_BuildLvlInfo& level) {
    return level.Upgrade_Time * (level.Lvl > 1 ? habitFactor(me, PetsBuildTime) : 1);
}

bool charge(Account& me, const Price& price, bool sparksHelp) {
    if (price.item) return take(me, price.item, int(price.amount));
    return payWithSparks(me, price.money, price.amount, sparksHelp);
}

int levelOfLamp(const Town& town) {
    for (const Building& building : town.buildings)
        if (building.baseId == Houses::GreatLamp) return building.level + 1;
    return 0;
}

// Whether the town has the buildings that this level needs.
bool isAllowed(const Town& town, const T_BuildLvlInfo& level) {
    return std::ranges::all_of(level.UpgradeCondition, [&](const BuildingDepend& need) {
        return std::ranges::any_of(town.buildings, [&](const Building& building) {
            return building.baseId == need.First && building.level + 1 >= need.Second;
        });
    });
}

bool allowsOneMore(const Town& town, uint8_t baseId) {
    const T_BuildLvlInfo* lamp = levelRow(Houses::GreatLamp, levelOfLamp(town));
    if (!lamp) return false;
    const auto most = lamp->BuildingNum.find(baseId);
    const auto count = std::ranges::count_if(town.buildings, [=](const Building& building) {
        const T_BuildInfo* row = rowOf(building.baseId);
        return row && row->countsAs() == baseId;
    });
    return most != lamp->BuildingNum.end() && count < most->second;
}

// The square of cells that a building occupies. It includes the path around its walls, where nothing else can
// be built; `x` and `y` of a building are where the walls begin.
struct Ground {
    int x, y, length;
};
Ground groundOf(const T_BuildInfo& row, int x, int y) {
    constexpr int cellsOfTile = 2;
    return {x - row.Lattice2, y - row.Lattice2, cellsOfTile * row.Size};
}

bool isFree(const Town& town, const T_BuildInfo& row, int x, int y) {
    const Ground wanted = groundOf(row, x, y);
    return std::ranges::none_of(town.buildings, [=](const Building& other) {
        const T_BuildInfo* otherRow = rowOf(other.baseId);
        if (!otherRow) return false;
        const Ground taken = groundOf(*otherRow, other.x, other.y);
        return wanted.x < taken.x + taken.length && taken.x < wanted.x + wanted.length &&
               wanted.y < taken.y + taken.length && taken.y < wanted.y + wanted.length;
    });
}

// --- Builders

void endJobs(Account& me, int32_t id) {
    std::erase_if(me.get<Town>().jobs, [=](const Town::Job& job) { return job.building == id; });
}

enum Work : bool { Builds, Removes };
void begin(Account& me, Building& building, double byTheTables, Work work) {
    const double ends = now() + seconds(byTheTables);
    building.workTime = secondsUntil(ends);
    me.get<Town>().jobs.push_back({building.id, ends, work == Removes});
}

// Mousetraps can't be upgraded, so a new one gets the highest level that the Great Lamp allows.
void raiseToLamp(Account& me, Building& trap) {
    int level = levelOfLamp(me.get<Town>());
    while (level > 1 && !levelRow(trap.baseId, level)) --level;
    if (level <= 1) return;
    trap.level = int8_t(level - 1);
    me.send(MSG_RESP_CHANGEBUILDING{.building = trap.id, .baseId = trap.baseId, .level = trap.level});
}

// Ends the construction or upgrade of a building, which then has its new level.
void complete(Account& me, Building& building) {
    endJobs(me, building.id);
    building.workTime = 0;
    ++building.level;
    me.get<Town>().counted[building.id] = now();
    me.send(MSG_RESP_BUILDCOMPLETED{.building = building.id});
    if (building.baseId == Houses::DrillYard) hurryRecruits(me, building.id);
    if (building.level == 0 && isA(building, HouseKind::Mousetrap)) raiseToLamp(me, building);
}

// `job` is a copy, since the function removes the one in the list.
void finish(Account& me, const Town::Job job) {
    Town& town = me.get<Town>();
    Building* building = town.find(job.building);
    if (!building) return endJobs(me, job.building);
    if (!job.removes) return complete(me, *building);
    constexpr int sparksInTheWild = 2;
    const int found = isA(*building, HouseType::Wild) ? sparksInTheWild : 0;
    endJobs(me, job.building);
    town.remove(job.building);
    me.send(MSG_RESP_DELBUILDINGCOMPLETED{.building = job.building, .amount = found});
    if (found) earn(me, Sparks, found);
}

HouseType typeOf(Account& me, const Town::Job& job) {
    const Building* building = me.get<Town>().find(job.building);
    const T_BuildInfo* row = building ? rowOf(building->baseId) : nullptr;
    return row ? typeOf(*row) : HouseType::Town;
}

// Returns how many sparks finish a job now, as the client shows it. The last minutes of a building are free,
// and goblins' tents have prices of their own.
int sparksFor(Account& me, const Town::Job& job) {
    const int32_t left = secondsUntil(job.ends);
    return typeOf(me, job) == HouseType::Tent ? goblinTable().GoblinTimeExchange(left)
                                              : Player::TimeExchange(left);
}

void finishWork(Account& me) {
    const std::vector<Town::Job> jobs = me.get<Town>().jobs;  // a copy, since `finish` removes jobs
    for (const Town::Job& job : jobs)
        if (now() >= job.ends) finish(me, job);
}

// --- Requests of the player

void buildOrUpgrade(Account& me, const MSG_REQUEST_BUILD& m) {
    Town& town = me.get<Town>();
    const Building* known = town.find(m.building);
    if (!known && (m.baseId < 1 || m.baseId > LastHomeBuilding)) return;
    const auto baseId = known ? known->baseId : uint8_t(m.baseId);
    const T_BuildInfo* row = rowOf(baseId);
    const T_BuildLvlInfo* level = known ? nextLevelOf(*known) : levelRow(baseId, 1);
    if (!row || !level || typeOf(*row) == HouseType::Tent || !isAllowed(town, *level)) return;
    const bool canBegin =
        known ? known->workTime <= 0
              : allowsOneMore(town, baseId) && isOnHill(baseId, m.x, m.y) && isFree(town, *row, m.x, m.y);
    if (!canBegin) return;
    if (!findBuilder(me, level->Upgrade_Time, m.credits) || !charge(me, priceFor(me, *level), m.credits))
        return;
    // `known` may be invalid, since `findBuilder` can have removed a building.
    build(me, known ? *town.find(m.building) : town.add(baseId, m.x, m.y), timeFor(me, *level));
}

void cancel(Account& me, const MSG_REQUEST_VALUE& m) {  // message 1305
    Town& town = me.get<Town>();
    Building* building = town.find(m.value);
    const auto job = std::ranges::find(town.jobs, m.value, &Town::Job::building);
    if (!building || job == town.jobs.end())
        return me.send(MSG_RESP_CANCELBUILD{.building = m.value, .error = 1});
    const T_BuildLvlInfo* level = job->removes ? nullptr : nextLevelOf(*building);
    const Price price = level ? priceFor(me, *level) : Price{Coins, 0};
    endJobs(me, m.value);
    building->workTime = 0;
    if (building->level < 0) town.remove(m.value);
    me.send(MSG_RESP_CANCELBUILD{.building = m.value});
    if (price.amount > 1 && !price.item) earn(me, price.money, price.amount / 2);
}

void hurry(Account& me, const MSG_REQUEST_VALUE& m) {  // message 1311
    for (const Town::Job& job : me.get<Town>().jobs)
        if (job.building == m.value && pay(me, Sparks, sparksFor(me, job))) return finish(me, job);
}

void hurryWithItem(Account& me, const MSG_REQUEST_SPEEDBUILDITEM& m) {
    const T_ItemInfo* hourglass = tables().GetItemDBInfo(m.item);
    Town& town = me.get<Town>();
    Building* building = town.find(m.building);
    const auto job = std::ranges::find(town.jobs, m.building, &Town::Job::building);
    if (!building || job == town.jobs.end() || !hourglass || hourglass->ItemType != HourglassKind) return;
    if (!take(me, m.item, m.count)) return;
    job->ends -= ms(double(hourglass->Data) * m.count * Minute);
    building->workTime = std::max(secondsUntil(job->ends), 1);  // 0 would mean that no work goes on
    me.send(MSG_RESP_SPEEDBUILDITEM{.building = m.building, .seconds = building->workTime});
}

void evolve(Account& me, const MSG_REQUEST_BUILDING_WITH& m) {  // message 1321
    Building* building = me.get<Town>().find(m.building);
    const T_BuildLvlInfo* level = building && !building->workTime ? levelOf(*building) : nullptr;
    if (!level) return;
    for (const BuildingDepend& next : level->Evolution) {
        if (next.First != m.value) continue;
        const T_BuildLvlInfo* evolved = levelRow(uint8_t(next.First), next.Second);
        if (!evolved || !payWithSparks(me, Coins, evolved->Upgrade_Gold, SparksHelp)) continue;
        building->baseId = uint8_t(next.First);
        building->level = int8_t(next.Second - 1);
        return me.send(MSG_RESP_CHANGEBUILDING{
            .building = m.building, .baseId = building->baseId, .level = building->level});
    }
}

void demolish(Account& me, const MSG_REQUEST_BUILDING_WITH& m) {  // message 1325
    Building* building = me.get<Town>().find(m.building);
    const T_BuildLvlInfo* level = building && !building->workTime ? levelOf(*building) : nullptr;
    if (!level) return;
    const bool wild = isA(*building, HouseType::Wild);
    // Ornaments and traps are removed at once, free of charge; the town's other buildings can't be removed.
    if (!wild && !isA(*building, HouseType::Ornament) && !isA(*building, HouseType::Trap)) return;
    const bool sparksHelp = m.value != 0;
    if (wild &&
        (!findBuilder(me, level->Upgrade_Time, sparksHelp) || !charge(me, priceOf(*level), sparksHelp)))
        return;
    // `building` may be invalid, since `findBuilder` can have removed another one.
    removeBuilding(me, *me.get<Town>().find(m.building), wild ? level->Upgrade_Time : 0);
}

// Upgrades all of the named walls whose next level is allowed, at once.
void upgradeHedges(Account& me, const MSG_REQUEST_UPGRADEWALL& m) {
    MSG_RESP_UPGRADEWALL reply{};
    Town& town = me.get<Town>();
    int64_t coins = 0;
    for (uint16_t id : Message::entries(m.walls, m.count)) {
        const Building* hedge = town.find(id);
        const bool isNamedTwice = std::ranges::count(Message::entries(reply.walls, reply.count), id) > 0;
        if (!hedge || isNamedTwice || !isA(*hedge, HouseKind::HedgeWall)) continue;
        const T_BuildLvlInfo* level = nextLevelOf(*hedge);
        if (!level || !isAllowed(town, *level)) continue;
        coins += priceFor(me, *level).amount;
        reply.walls[reply.count++] = hedge->id;
    }
    if (!reply.count || !payWithSparks(me, Coins, coins, SparksHelp)) return;
    for (int32_t i = 0; i < reply.count; ++i) ++town.find(reply.walls[i])->level;
    me.send(reply, reply.walls, reply.count);
}

void hireBuilder(Account& me) {  // message 1328
    Town& town = me.get<Town>();
    constexpr int free = 2;  // all players have at least these
    const int32_t price = tables().GetAddQueueCredit(uint8_t(town.builders - free));
    if (town.builders >= MostBuilders || !pay(me, Sparks, price)) return;
    ++town.builders;
    me.send(MSG_RESP_ADDBUILDINGQUEUE{.builders = town.builders});
}

}  // namespace

bool isOnHill(uint8_t baseId, int x, int y) {
    const T_BuildInfo* row = rowOf(baseId);
    if (!row) return false;
    const Ground ground = groundOf(*row, x, y);
    return std::min(ground.x, ground.y) >= GroundEdge &&
           std::max(ground.x, ground.y) + ground.length < HillCells;
}

bool findBuilder(Account& me, double byTheTables, bool sparksHelp) {
    Town& town = me.get<Town>();
    if (byTheTables <= 0 || town.jobs.size() < town.builders) return true;
    const auto costs = [&](const Town::Job& job) {
        return std::tuple(typeOf(me, job) == HouseType::Wild, sparksFor(me, job), job.ends);
    };
    const Town::Job cheapest = *std::ranges::min_element(town.jobs, {}, costs);
    const int price = sparksFor(me, cheapest);
    if (price > 0 && (!sparksHelp || !pay(me, Sparks, price))) return false;
    finish(me, cheapest);
    return true;
}

void build(Account& me, Building& building, double byTheTables) {
    const bool atOnce = byTheTables <= 0;
    if (!atOnce) begin(me, building, byTheTables, Builds);
    me.send(MSG_RESP_CREATEBUILDING{.baseId = building.baseId,
                                    .level = building.level,
                                    .building = building.id,
                                    .workTime = building.workTime,
                                    .x = building.x,
                                    .y = building.y});
    if (atOnce) complete(me, building);
}

void removeBuilding(Account& me, Building& building, double byTheTables) {
    const int32_t id = building.id;
    if (byTheTables > 0) {
        begin(me, building, byTheTables, Removes);
        return me.send(MSG_RESP_DELBUILDING{.building = id, .seconds = building.workTime});
    }
    me.get<Town>().remove(id);
    me.send(MSG_RESP_DELBUILDING{.building = id, .seconds = 0});
}

void InstallBuilders() {
    on(buildOrUpgrade);
    on(1305, cancel);
    on(1311, hurry);
    on(hurryWithItem);
    on(1321, evolve);
    on(1325, demolish);
    on(1328, hireBuilder);
    on(upgradeHedges);
    eachStep(finishWork);
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) { m.buildingQueueMax = owner.get<Town>().builders; });
}

}  // namespace sample
