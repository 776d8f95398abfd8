// Trains, upgrades and dismisses soldiers. `InstallBarracks` at the end lists the requests; `finishTraining`
// ends what is due in each step.
#include "server/Barracks.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <span>
#include <utility>

#include "Classes/Data/SharedRules.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/BaseRecords.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "Classes/Net/SoldierRecords.h"
#include "server/Deeds.h"
#include "server/Feature.h"
#include "server/Town.h"

namespace sample {

template Barracks& Account::get();

namespace {

void sendLevels(Account& owner, Account& reader) {
    MSG_RESP_SOLDIERLEVEL m{};
    m.userId = owner.userId;
    const Barracks& barracks = owner.get<Barracks>();
    m.upgrading = int16_t(barracks.upgrading > 0 ? barracks.upgrading : -1);
    m.seconds = barracks.upgrading > 0 ? secondsUntil(barracks.upgradeEnds) : 0;
    for (auto [soldier, level] : barracks.levels)
        if (m.count < std::size(m.levels)) m.levels[m.count++] = {.soldier = soldier, .level = level};
    reader.send(m, m.levels, m.count);
}

void sendSoldiers(Account& owner, Account& reader) {
    const auto& yards = owner.get<Barracks>().soldiers;
    for (const auto& [yard, soldiers] : yards) {
        MSG_RESP_SOLDIERINFO m{{1401}};
        m.barracks = uint16_t(yard);
        m.last = yard == yards.rbegin()->first;
        m.userId = owner.userId;
        for (auto [soldier, count] : soldiers)
            if (size_t(m.count) < std::size(m.soldiers)) m.soldiers[m.count++] = {soldier, count};
        reader.send(m, m.soldiers, m.count);
    }
}

// The soldiers of one kind that are in training in a yard.
struct Group {
    int32_t soldier;
    uint16_t count;
    double time;  // milliseconds to train all soldiers of the group, without the groups before it
};
std::vector<Group> groupsIn(const Barracks& barracks, int32_t yard) {
    std::vector<Group> groups;
    double before = now();
    for (const Barracks::Recruit& recruit : barracks.recruits) {
        if (recruit.barracks != yard) continue;
        const double time = std::max(recruit.ends - before, 0.);
        before = std::max(before, recruit.ends);
        auto group = std::ranges::find(groups, recruit.soldier, &Group::soldier);
        if (group == groups.end()) group = groups.insert(group, {.soldier = recruit.soldier});
        ++group->count;
        group->time += time;
    }
    return groups;
}

// Sends the soldiers that are being trained in a yard: the count and time of each kind.
void sendRecruits(Account& me, int32_t yard) {
    MSG_RESP_BUILDSOLDIERINFO m{};
    m.barracks = yard;
    for (const Group& group : groupsIn(me.get<Barracks>(), yard)) {
        if (size_t(m.count) == std::size(m.soldiers)) break;
        m.soldiers[m.count++] = {.soldier = uint16_t(group.soldier),
                                 .count = group.count,
                                 .seconds = int32_t(std::lround(group.time / ms(1)))};
    }
    me.send(m, m.soldiers, m.count);
}

void sendQueue(Account& me, const MSG_REQUEST_VALUE& m) { sendRecruits(me, m.value); }  // message 1408

// Returns the table row of a soldier's level, or of the level `higher` above it. Null if there is none, or if
// other soldiers need higher levels first.
const T_SoldierLvlInfo* openLevel(Account& me, int32_t soldier, int higher = 0) {
    const bool isId = std::in_range<uint16_t>(soldier);
    const T_SoldierInfo* row = isId ? tables().GetSoldierInfo(uint16_t(soldier)) : nullptr;
    if (!row) return nullptr;
    const Barracks& barracks = me.get<Barracks>();
    for (const SoldierDepend& need : row->needs)
        if (barracks.soldierLevel(uint16_t(need.id)) < need.level) return nullptr;
    const size_t index = size_t(barracks.soldierLevel(uint16_t(soldier)) - 1 + higher);
    return index < row->levels.size() ? &row->levels[index] : nullptr;
}

int spaceOf(int32_t soldier) {
    const T_SoldierInfo* row = tables().GetSoldierInfo(uint16_t(soldier));
    return row ? row->Space : 0;
}

// Returns the space that the soldiers in training will need in a yard.
int spaceForRecruits(Account& me, int32_t yard) {
    int space = 0;
    for (const Barracks::Recruit& recruit : me.get<Barracks>().recruits)
        if (recruit.barracks == yard) space += spaceOf(recruit.soldier);
    return space;
}

// Returns the space that the trained soldiers leave in a yard.
int freeSpace(Account& me, int32_t id) {
    const Building* yard = me.get<Town>().find(id);
    const T_BuildLvlInfo* level = yard ? levelOf(*yard) : nullptr;
    const auto& yards = me.get<Barracks>().soldiers;
    const auto trained = yards.find(id);
    int space = level ? level->Soldiers_Total_Number : 0;
    if (trained != yards.end())
        for (auto [soldier, count] : trained->second) space -= count * spaceOf(soldier);
    return space;
}

// --- Training

// Returns how long a yard of this level trains a soldier, in milliseconds.
double timeFor(const T_SoldierLvlInfo& soldier, const T_BuildLvlInfo& yard) {
    return seconds(trainingSeconds(soldier.BuildTime, yard.Shorten_Time));
}

// Starts to train soldiers. Returns by how many seconds that makes the yard's training longer; 0: it can't
// train them.
int32_t enlist(Account& me, int32_t id, int32_t soldier, int count) {
    const Building* yard = me.get<Town>().find(id);
    const T_BuildLvlInfo* yardLevel = yard && yard->baseId == Houses::DrillYard ? levelOf(*yard) : nullptr;
    const T_SoldierLvlInfo* level = openLevel(me, soldier);
    if (!yardLevel || !level || count < 1) return 0;
    if (spaceForRecruits(me, id) + count * spaceOf(soldier) > yardLevel->Soldiers_Total_Number) return 0;
    const double each = timeFor(*level, *yardLevel);
    auto& recruits = me.get<Barracks>().recruits;
    const auto isAlike = [=](const Barracks::Recruit& other) {
        return other.barracks == id && other.soldier == soldier;
    };
    // A yard trains one kind after the other, as the game shows it: new soldiers come after those of their
    // kind, and the kinds behind them wait longer.
    const auto lastAlike = std::find_if(recruits.rbegin(), recruits.rend(), isAlike);
    const auto place = lastAlike == recruits.rend() ? recruits.end() : lastAlike.base();
    double begins = now();
    for (auto other = recruits.begin(); other != recruits.end(); ++other) {
        if (other->barracks != id) continue;
        if (other < place)
            begins = std::max(begins, other->ends);
        else
            other->ends += count * each;
    }
    std::vector<Barracks::Recruit> added;
    for (int i = 1; i <= count; ++i)
        added.push_back(
            {.barracks = id, .soldier = soldier, .ends = begins + i * each, .cost = level->BuildCrystal});
    recruits.insert(place, added.begin(), added.end());
    return std::max(int32_t(count * each / ms(1)), 1);
}

void train(Account& me, const MSG_REQUEST_CREATESOLDIER& m) {  // message 1403
    const T_SoldierLvlInfo* level = openLevel(me, m.soldier);
    const auto before = me.get<Barracks>().recruits;  // to undo the order if it can't be paid
    const int32_t time = enlist(me, m.barracks, m.soldier, m.count);
    if (!time || !payWithSparks(me, Dew, int64_t(level->BuildCrystal) * m.count, m.credits)) {
        me.get<Barracks>().recruits = before;
        return;
    }
    me.send(MSG_RESP_SOLDIER{
        .head = {1404}, .barracks = m.barracks, .soldier = m.soldier, .seconds = time, .count = m.count});
}

// Trains all soldiers of an order, or none of them if one can't be trained or paid.
void trainFallen(Account& me, MSG_RESP_CREATESOLDIER_BATCH& m, bool sparksHelp) {
    const auto before = me.get<Barracks>().recruits;
    int64_t price = 0;
    for (SoldierBatchCreate& batch : std::span(m.barracks, m.count))
        for (SoldierBatchCreate::Entry& entry : std::span(batch.soldiers, batch.count)) {
            entry.seconds = uint16_t(enlist(me, batch.barracks, entry.soldier, entry.count));
            if (!entry.seconds) m.failed = true;
            if (const T_SoldierLvlInfo* level = openLevel(me, entry.soldier))
                price += int64_t(level->BuildCrystal) * entry.count;
        }
    m.failed = m.failed || !payWithSparks(me, Dew, price, sparksHelp);
    if (m.failed) me.get<Barracks>().recruits = before;
}

// Adds trained soldiers to a yard. They count for `Deed::TrainSoldier` only now, since cancelling the
// training of a soldier pays his price back.
void join(Account& me, int32_t yard, uint16_t soldier, uint16_t count = 1) {
    uint16_t& there = me.get<Barracks>().soldiers[yard][soldier];
    there = uint16_t(there + count);
    did(me, Deed::TrainSoldier, count);
}

// Removes soldiers from a yard's training. Each soldier that remains is ready sooner by the time of those
// removed before him.
template <class Condition>
void removeRecruits(std::vector<Barracks::Recruit>& recruits, int32_t yard, Condition isRemoved) {
    std::vector<Barracks::Recruit> remaining;
    double before = now(), saved = 0;
    for (const Barracks::Recruit& recruit : recruits) {
        const bool isHere = recruit.barracks == yard;
        if (isHere) {
            const double time = std::max(recruit.ends - before, 0.);
            before = std::max(before, recruit.ends);
            if (isRemoved(recruit)) {
                saved += time;
                continue;
            }
        }
        remaining.push_back(recruit);
        if (isHere) remaining.back().ends -= saved;
    }
    recruits = std::move(remaining);
}

// Finishes the training of the requested yards for sparks: kind by kind, as far as there is space.
void finishYards(Account& me, MSG_RESP_CREATESOLDIER_BATCH& m) {
    Barracks& barracks = me.get<Barracks>();
    std::vector<Barracks::Recruit> remaining = barracks.recruits;
    double bought = 0;  // the training time that sparks pay for, in milliseconds, in all yards
    for (SoldierBatchCreate& batch : std::span(m.barracks, m.count)) {
        batch.count = 0;
        const auto isSame = [&](const auto& other) { return other.barracks == batch.barracks; };
        if (std::any_of(m.barracks, &batch, isSame)) continue;  // each yard once
        int space = freeSpace(me, batch.barracks);
        for (const Group& group : groupsIn(barracks, batch.barracks)) {
            space -= group.count * spaceOf(group.soldier);
            if (space < 0 || batch.count == std::size(batch.soldiers)) break;
            bought += group.time;
            batch.soldiers[batch.count++] = {.soldier = uint16_t(group.soldier), .count = group.count};
        }
        const std::span kinds(batch.soldiers, batch.count);
        removeRecruits(remaining, batch.barracks, [=](const Barracks::Recruit& recruit) {
            return std::ranges::find(kinds, recruit.soldier, &SoldierBatchCreate::Entry::soldier) !=
                   kinds.end();
        });
    }
    m.credits = bought > 0 ? Player::SoldierTimeExchange(secondsUntil(now() + bought)) : 0;
    m.failed = !pay(me, Sparks, m.credits);
    if (m.failed) return;
    barracks.recruits = remaining;
    for (const SoldierBatchCreate& batch : Message::entries(m.barracks, m.count))
        for (const auto& entry : Message::entries(batch.soldiers, batch.count))
            join(me, batch.barracks, entry.soldier, entry.count);
}

void trainMany(Account& me, const MSG_REQUEST_CREATESOLDIER_BATCH& request) {  // message 1420
    MSG_RESP_CREATESOLDIER_BATCH m{};
    std::copy(std::begin(request.barracks), std::end(request.barracks), m.barracks);
    m.count = std::min<uint8_t>(request.count, BatchSize);
    for (SoldierBatchCreate& batch : m.barracks)
        batch.count = std::min<uint8_t>(batch.count, std::size(batch.soldiers));
    m.mode = request.mode;
    if (m.mode == BatchTrains)
        trainFallen(me, m, request.credits);
    else
        finishYards(me, m);
    me.send(m);
}

void cancelTraining(Account& me, const MSG_REQUEST_SOLDIER& m) {  // message 1405
    auto& recruits = me.get<Barracks>().recruits;
    auto last = std::find_if(recruits.rbegin(), recruits.rend(), [&](const Barracks::Recruit& recruit) {
        return recruit.barracks == m.barracks && recruit.soldier == m.soldier;
    });
    if (last == recruits.rend()) return;
    const int32_t cost = last->cost;  // the price may have risen since
    const Barracks::Recruit* cancelled = &*last;
    removeRecruits(recruits, m.barracks, [=](const auto& recruit) { return &recruit == cancelled; });
    earn(me, Dew, cost);
    me.send(MSG_RESP_SOLDIER{.head = {1406}, .barracks = m.barracks, .soldier = m.soldier});
}

void hurry(Account& me, const MSG_REQUEST_VALUE& m) {  // message 1414: finishes all training in a yard
    const int32_t yard = m.value;
    auto& recruits = me.get<Barracks>().recruits;
    if (freeSpace(me, yard) < spaceForRecruits(me, yard)) return;
    double ends = 0;
    for (const Barracks::Recruit& recruit : recruits)
        if (recruit.barracks == yard) ends = std::max(ends, recruit.ends);
    if (ends == 0 || !pay(me, Sparks, Player::SoldierTimeExchange(secondsUntil(ends)))) return;
    for (Barracks::Recruit& recruit : recruits)
        if (recruit.barracks == yard) recruit.ends = 0;  // `finishTraining` then moves him out
}

void dismiss(Account& me, const MSG_REQUEST_SOLDIER& m) {  // message 1416
    auto& yards = me.get<Barracks>().soldiers;
    const auto yard = yards.find(m.barracks);
    if (yard == yards.end()) return;
    const auto soldier = yard->second.find(uint16_t(m.soldier));
    if (soldier == yard->second.end() || !soldier->second) return;
    --soldier->second;
    me.send(MSG_RESP_SOLDIER{.head = {1417}, .barracks = m.barracks, .soldier = m.soldier});
}

// --- Levels of soldiers

void upgrade(Account& me, const MSG_REQUEST_VALUE& m) {  // message 1411
    const int32_t soldier = m.value;
    Barracks& barracks = me.get<Barracks>();
    if (barracks.upgrading > 0 || !openLevel(me, soldier, 1)) return;
    const T_SoldierLvlInfo* level = openLevel(me, soldier);
    constexpr bool sparksHelp = true;
    if (!payWithSparks(me, Coins, level->UpgradeMoney, sparksHelp)) return;
    barracks.upgrading = soldier;
    barracks.upgradeEnds = now() + seconds(level->UpgradeTime);
    me.send(MSG_RESP_UPGRADESOLDIER{
        .head = {1412}, .soldier = soldier, .seconds = secondsUntil(barracks.upgradeEnds)});
}

void hurryUpgrade(Account& me) {  // message 1415
    Barracks& barracks = me.get<Barracks>();
    if (barracks.upgrading > 0 && pay(me, Sparks, Player::TimeExchange(secondsUntil(barracks.upgradeEnds))))
        barracks.upgradeEnds = 0;
}

// --- What ends by itself

struct Drill {
    double seen = 0;  // when `finishTraining` ran last
};

// Moves soldiers out of training, one after the other. While the yard has no space for the next one, its
// training stands still: the time since `from` doesn't count for those who remain.
void drill(Account& me, int32_t yard, double from) {
    Barracks& barracks = me.get<Barracks>();
    const auto isHere = [yard](const Barracks::Recruit& recruit) { return recruit.barracks == yard; };
    for (;;) {
        const auto next = std::ranges::find_if(barracks.recruits, isHere);
        if (next == barracks.recruits.end()) return;
        if (freeSpace(me, yard) < spaceOf(next->soldier)) break;
        if (now() < next->ends) return;
        from = std::max(from, next->ends);
        join(me, yard, uint16_t(next->soldier));
        me.send(MSG_RESP_SOLDIER{.head = {1407}, .barracks = yard, .soldier = next->soldier});
        barracks.recruits.erase(next);
    }
    for (Barracks::Recruit& recruit : barracks.recruits)
        if (isHere(recruit)) recruit.ends += now() - from;
}

std::set<int32_t> yardsWithRecruits(Account& me) {
    std::set<int32_t> yards;
    for (const Barracks::Recruit& recruit : me.get<Barracks>().recruits) yards.insert(recruit.barracks);
    return yards;
}

void finishTraining(Account& me) {
    double& seen = me.get<Drill>().seen;
    for (int32_t yard : yardsWithRecruits(me)) drill(me, yard, seen > 0 ? seen : now());
    seen = now();
    Barracks& barracks = me.get<Barracks>();
    if (barracks.upgrading > 0 && now() >= barracks.upgradeEnds) {
        const int32_t soldier = std::exchange(barracks.upgrading, 0);
        ++barracks.levels[uint16_t(soldier)];
        me.send(MSG_RESP_UPGRADESOLDIER{.head = {1413}, .soldier = soldier});
    }
}

}  // namespace

Barracks::Barracks(Account& owner) {
    if (owner.userId == Newcomer) {
        levels = {{Panhead, 0}};
        return;
    }
    // The soldiers have the level of their yards; in the account `Learner` they have the first level.
    for (const Building& yard : owner.get<Town>().buildings) {
        const T_BuildLvlInfo* level = yard.baseId == Houses::DrillYard ? levelOf(yard) : nullptr;
        if (!level) continue;
        // Two kinds of soldiers get 12/34 of the space each, which leaves room for a few larger ones.
        const auto each = uint16_t(level->Soldiers_Total_Number * 12 / 34);
        soldiers[yard.id] = {{Panhead, each}, {Pebbler, each}};
        constexpr int fourthLevel = 3;  // levels count from 0
        if (yard.level >= fourthLevel) soldiers[yard.id][BigLadle] = 2;
        for (auto [soldier, count] : soldiers[yard.id])
            levels[soldier] = owner.userId == Learner ? 0 : uint8_t(yard.level);
    }
}

int Barracks::count(uint16_t soldier) const {
    int all = 0;
    for (const auto& [yard, trained] : soldiers)
        if (const auto kind = trained.find(soldier); kind != trained.end()) all += kind->second;
    return all;
}

int Barracks::total() const {
    int all = 0;
    for (const auto& [yard, trained] : soldiers)
        for (auto [soldier, count] : trained) all += count;
    return all;
}

void hurryRecruits(Account& me, int32_t id) {
    const Building* yard = me.get<Town>().find(id);
    const T_BuildLvlInfo* yardLevel = yard ? levelOf(*yard) : nullptr;
    double before = now(), saved = 0;
    for (Barracks::Recruit& recruit : me.get<Barracks>().recruits) {
        const T_SoldierLvlInfo* level = openLevel(me, recruit.soldier);
        if (recruit.barracks != id || !yardLevel || !level) continue;
        const double time = std::max(recruit.ends - before, 0.);
        before = std::max(before, recruit.ends);
        saved += std::max(time - timeFor(*level, *yardLevel), 0.);
        recruit.ends -= saved;
    }
    sendRecruits(me, id);
}

void InstallBarracks() {
    on(train);
    on(1405, cancelTraining);
    on(1411, upgrade);
    on(1414, hurry);
    on(1415, hurryUpgrade);
    on(1416, dismiss);
    on(trainMany);
    ofTown(sendLevels);
    ofTown(sendSoldiers);
    on(1408, sendQueue);
    ofTown([](Account& owner, Account& reader) {
        if (&owner != &reader) return;  // visitors don't see who is in training
        for (int32_t yard : yardsWithRecruits(owner)) sendRecruits(owner, yard);
    });
    eachStep(finishTraining);
}

}  // namespace sample
