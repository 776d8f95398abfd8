// Fields of the Sand Table, and the hero's moves. `InstallSandTable` at the end lists the requests.
#include "server/SandTable.h"

#include <algorithm>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/SandTableTables.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/SandTable/PuzzleMapRegion.h"
#include "server/BattlePower.h"
#include "server/TriesLeft.h"

namespace sample {

namespace {

using namespace SandTableRequests;

constexpr int Refill = 300;  // seconds until a point of stamina returns

// Adds to `stored` the ink that a field has produced since `counted`, up to the limit of its level, and sets
// `counted` to now.
void addInk(double& stored, double& counted, const T_STL_BuildLvlInfo* level) {
    const double hours = (now() - counted) / ms(Hour);
    counted = now();
    stored =
        level ? std::min(stored + hours * level->Resource_Productivity, double(level->Resources_Stored)) : 0;
}
void addInk(SandTable::Patch& patch) {
    addInk(patch.stored, patch.counted, tables().GetBuildSTLLvlInfo(OwnBuilding, patch.level));
}

// Finds take turns from field to field. The strength of guards depends on the level that their field needs.
SandTable::Meeting newMeeting(const T_STL_PLOT& plot, int cell) {
    constexpr int finds = 9, strongest = 60;
    const int strength = std::clamp(int(plot.NeedLv) * 2 + cell % 3 - 1, 1, strongest);
    return {.id = uint16_t(plot.Type == Find ? 1 + cell % finds : strength)};
}

// The simulated player who holds a shared field at first. Some fields were taken an hour ago, and are still
// protected.
SandTable::FieldHolder firstHolder(int cell) {
    const auto players = World::simulatedPlayers();
    const int hoursAgo = cell % 3 ? 5 : 1;
    return {.owner = players[size_t(cell) % players.size()].userId,
            .exp = 100,  // half of the experience that level 2 needs
            .since = now() - ms(hoursAgo * Hour),
            .counted = now() - ms(Hour) / 3};
}

// Fills the fields that the hero's level has unlocked: with ink, an owner, a find or guards.
void fillFields(Account& me) {
    SandTable& table = me.get<SandTable>();
    // When its time is over, the chest is removed, and its field is free again.
    if (now() >= table.chestEnds) table.chest.cell = -1;
    constexpr double firstInk = 12;
    const uint8_t level = table.level();
    for (int cell = 0; cell < PuzzleMapRegion::Cells; ++cell) {
        const T_STL_PLOT* plot = sandTables().GetSTLPlotInfo(cell);
        if (!plot || !plot->ImgId || plot->NeedLv > level) continue;
        if (plot->Type == Resource && !table.patches.contains(cell))
            table.patches[cell] = {.stored = firstInk, .counted = now()};
        if (plot->Type == Shared && !table.holders.contains(cell)) table.holders[cell] = firstHolder(cell);
        SandTable::Meeting& meeting = table.meetings[cell];
        // Nothing returns to a field with an event, or to where the hero stands.
        const bool returns = meeting.over && now() >= meeting.returns && cell != table.surprise &&
                             cell != table.chest.cell && cell != table.cell;
        if ((plot->Type == Find || plot->Type == Guards) && (!meeting.id || returns))
            meeting = newMeeting(*plot, cell);
    }
}

int& purchasesToday(SandTable& table) {
    if (isNewDay(table.day)) table.purchases = 0;
    return table.purchases;
}

// --- Messages to the game

void sendPatches(Account& me) {
    MSG_RESP_SANDTABLEBUILDINFO m{};
    for (auto& [cell, patch] : me.get<SandTable>().patches) {
        if (size_t(m.count) == std::size(m.fields)) break;
        addInk(patch);
        m.fields[m.count++] = {.cell = int16_t(cell), .level = patch.level, .stored = uint32_t(patch.stored)};
    }
    me.send(m);
}

// Writes the finds or the guards on the table to a list of a message. Returns how many it has written.
template <size_t N>
int16_t listMeetings(Account& me, FieldKind kind, MSG_RESP_SANDTABLEVENT_TEMP (&list)[N]) {
    size_t count = 0;
    for (const auto& [cell, meeting] : me.get<SandTable>().meetings)
        if (fieldKind(cell) == kind && count < N)
            list[count++] = {.cell = int16_t(cell), .id = meeting.id, .state = meeting.over};
    return int16_t(count);
}
void sendFinds(Account& me) {
    MSG_RESP_SANDTABLEVENT m{};
    m.count = listMeetings(me, Find, m.events);
    me.send(m);
}
void sendShared(Account& me) {
    MSG_RESP_SANDTABLEPVPFIELD m{};
    for (const auto& [cell, holder] : me.get<SandTable>().holders)
        if (m.count < std::size(m.fields)) m.fields[m.count++] = sharedField(me, cell);
    me.send(m, m.fields, m.count);
}

void sendAll(Account& me) {
    fillFields(me);
    tellSandTable(me);
    sendPatches(me);
    sendFinds(me);
    tellGuards(me);
}

// --- The hero's moves

void moveHero(Account& me, const MSG_REQUEST_MOVEPLOTPOINT& m) {
    SandTable& table = me.get<SandTable>();
    const T_STL_PLOT* plot = sandTables().GetSTLPlotInfo(m.cell);
    const bool reaches =
        m.steps <= table.stamina && int(m.steps) >= PuzzleMapRegion::leastSteps(table.cell, m.cell);
    if (!plot || plot->NeedLv > table.level() || !reaches) return tellSandTable(me);
    table.cell = m.cell;
    const bool wasRested = table.nextStamina < now();
    table.spendStamina(int(m.steps));
    if (wasRested) tellSandTable(me);  // otherwise the game knows when stamina returns
}

void goBack(Account& me) {
    me.get<SandTable>().cell = 0;
    tellSandTable(me);
}

void buyStamina(Account& me) {
    SandTable& table = me.get<SandTable>();
    const T_STL_LevelExp* level = sandTables().GetSTLvlInfo(table.level());
    int& purchases = purchasesToday(table);
    if (!level || purchases >= level->BuySP || !pay(me, Sparks, sandTables().GetBuySPNeedCredit(purchases)))
        return tellSandTable(me);
    ++purchases;
    table.stamina = uint16_t(table.stamina + sandTables().GetRestoreSP());
    tellSandTable(me);
}

void openFind(Account& me) {
    SandTable& table = me.get<SandTable>();
    SandTable::Meeting& find = table.meetings[table.cell];
    const T_STL_Event* event =
        fieldKind(table.cell) == Find && !find.over ? tables().GetSTLEvent(find.id) : nullptr;
    if (!event || !take(me, uint16_t(event->Condition_Item))) return;
    constexpr uint16_t each = 2;
    constexpr int experience = 40;  // level 2 needs 200
    MSG_RESP_GETCURRENTEVENT m{};
    for (size_t i = 0; i < event->items.size() && m.count < std::size(m.items); ++i) {
        m.items[m.count++] = {uint16_t(event->items[i]), each};
        put(me, uint16_t(event->items[i]), each);
    }
    find.over = 1;
    find.returns = now() + seconds(Hour);
    me.send(m);
    sendFinds(me);
    gainTableExperience(me, experience);
}

// --- Fields that give ink

// Returns the cell of a shared field: games number these fields from 1, and cells from 0.
int cellOf(int64_t field) { return int(std::clamp<int64_t>(field, 0, INT32_MAX)) - 1; }

// Gives the player the ink of a field, as far as he has room for it.
void takeInk(Account& me, double& stored) {
    const int32_t room = std::max(SandTableRules::MostInk - me.get<Purse>()[BlueInk], 0);
    const int32_t amount = std::min(int32_t(stored), room);
    stored -= amount;
    earn(me, BlueInk, amount);
}

void gather(Account& me, const MSG_REQUEST_VALUE& m) {
    const auto patch = me.get<SandTable>().patches.find(m.value);
    if (patch == me.get<SandTable>().patches.end()) return;
    SandTable::Patch& field = patch->second;
    addInk(field);
    takeInk(me, field.stored);
    me.send(MSG_RESP_GAINSANDTABLEBUILDRES{.cell = m.value, .stored = uint32_t(field.stored)});
}

void upgrade(Account& me, const MSG_REQUEST_VALUE& m) {
    SandTable& table = me.get<SandTable>();
    const auto patch = table.patches.find(m.value);
    if (patch == table.patches.end()) return;
    SandTable::Patch& field = patch->second;
    const auto* next = tables().GetBuildSTLLvlInfo(OwnBuilding, uint8_t(field.level + 1));
    if (!next || next->level > table.level() || !pay(me, RedInk, next->cost)) return;
    ++field.level;
    me.send(MSG_RESP_UPGRADESANDTABLERESBUILD{
        .cell = int16_t(m.value), .stored = uint32_t(field.stored), .level = field.level});
}

void collectShared(Account& me, const MSG_REQUEST_SHAREDFIELD& m) {
    SandTable::FieldHolder* holder = holderOfField(me, m.field);
    if (!holder) return;
    const bool isOwn = holder->owner == me.userId;
    MSG_RESP_COLLECTPVPFIELD answer{};
    answer.field = sharedField(me, cellOf(m.field));  // also updates `holder->stored`
    answer.result = !isOwn;                           // not 0: there is nothing to gather
    if (isOwn) {
        takeInk(me, holder->stored);
        std::erase(me.get<Spoils>().cells, answer.field.cell);
    }
    answer.field.stored = isOwn ? uint32_t(holder->stored) : 0;
    me.send(answer);
}

void upgradeShared(Account& me, const MSG_REQUEST_SHAREDFIELD& m) {
    using Answer = MSG_RESP_UPDATE_PVPFIELD;
    SandTable::FieldHolder* holder = holderOfField(me, m.field);
    if (!holder) return;
    Answer answer{};
    const auto* level = tables().GetBuildSTLLvlInfoByExp(SharedBuilding, holder->exp);
    const auto* next = tables().GetBuildSTLLvlInfo(SharedBuilding, uint8_t(level->level + 1));
    if (holder->owner != me.userId)
        answer.result = Answer::NotYours;
    else if (!next || next->level > me.get<SandTable>().level() || !pay(me, RedInk, next->cost))
        answer.result = Answer::TooPoor;  // also sent if the field can't be upgraded
    else
        holder->exp = next->UpExp;
    answer.field = sharedField(me, cellOf(m.field));
    me.send(answer);
}

void nameOwner(Account& me, const MSG_REQUEST_SANDTABLEOWNERINFO& m) {
    const auto& holders = me.get<SandTable>().holders;
    const auto holder = holders.find(m.cell);
    Account* owner = holder == holders.end() ? nullptr : me.world.find(holder->second.owner);
    if (!owner) return;
    MSG_RESP_SANDTABLEOWNERINFO answer{};
    answer.user = owner->userId;
    setText(answer.name, owner->get<Profile>().name);
    me.send(answer);
}

// Gives back a point of stamina every `Refill` seconds, up to the most that the hero's level allows.
void regainStamina(Account& me) {
    SandTable& table = me.get<SandTable>();
    const T_STL_LevelExp* level = table.nextStamina ? sandTables().GetSTLvlInfo(table.level()) : nullptr;
    if (level && regain(table.stamina, level->MaxSP, table.nextStamina, Refill)) tellSandTable(me);
}

void useSandwiches(Account& me, int sandwiches) {
    const int stamina = tables().GetItemDBInfo(StaminaItem)->Data;  // of each sandwich
    me.get<SandTable>().stamina = uint16_t(me.get<SandTable>().stamina + sandwiches * stamina);
    tellSandTable(me);
}

}  // namespace

// Accounts that begin at level 10 or higher meet a boss at once.
SandTable::SandTable(Account& owner) : boss(owner.begins.level >= 10 ? 1 : 0), bossHP(bossHealth(boss)) {}

uint8_t SandTable::level() const { return uint8_t(sandTables().GetSandTableLvl(exp)); }

void SandTable::spendStamina(int points) {
    stamina = uint16_t(stamina - points);
    if (nextStamina < now()) nextStamina = now() + seconds(Refill);
}

StaticDB_ST& sandTables() { return readAll<StaticDB_ST>(); }

int fieldKind(int cell) {
    const T_STL_PLOT* plot = sandTables().GetSTLPlotInfo(cell);
    return plot ? plot->Type : 0;
}

void tellSandTable(Account& me) {
    SandTable& table = me.get<SandTable>();
    MSG_RESP_SP_INFO m{};
    m.recovery = uint32_t(secondsUntil(table.nextStamina));
    m.purchases = purchasesToday(table);
    m.stamina = table.stamina;
    m.exp = table.exp;
    m.cell = uint16_t(table.cell);
    m.blueEssence = uint32_t(me.get<Purse>()[BlueInk]);
    m.redEssence = uint32_t(me.get<Purse>()[RedInk]);
    me.send(m);
}

void tellGuards(Account& me) {
    MSG_RESP_SANDTABLEECTYPE m{};
    m.count = listMeetings(me, Guards, m.teams);
    me.send(m);
}

MSG_RESP_SANDTABLEPVPFIELD_TEMP sharedField(Account& me, int cell) {
    SandTable::FieldHolder& holder = me.get<SandTable>().holders[cell];
    addInk(holder.stored, holder.counted, tables().GetBuildSTLLvlInfoByExp(SharedBuilding, holder.exp));
    MSG_RESP_SANDTABLEPVPFIELD_TEMP field{};
    field.id = cell + 1;
    field.owner = holder.owner;
    field.seconds = int32_t((now() - holder.since) / ms(1));
    field.stored = uint32_t(holder.stored);
    field.exp = holder.exp;
    field.toGather = std::ranges::count(me.get<Spoils>().cells, cell) ? int32_t(holder.stored) : 0;
    field.cell = uint8_t(cell);
    return field;
}

SandTable::FieldHolder* holderOfField(Account& me, int64_t field) {
    auto& holders = me.get<SandTable>().holders;
    const auto holder = holders.find(cellOf(field));
    return holder == holders.end() ? nullptr : &holder->second;
}

void gainTableExperience(Account& me, int amount) {
    SandTable& table = me.get<SandTable>();
    const uint8_t before = table.level();
    table.exp += amount;
    if (table.level() != before)
        sendAll(me);
    else
        tellSandTable(me);
}

void InstallSandTable() {
    whenUsed(StaminaItem, useSandwiches);
    inTriesLeft([](Account& me, TriesLeft& m) { m.sandTable = me.get<SandTable>().stamina > 0; });
    on(+[](Account& me, const MSG_REQUEST_SANDTABLEINFO&) {
        sendAll(me);
        sendTableEvents(me);
    });
    on(+[](Account& me, const MSG_REQUEST_SANDTABLEPVPFIELD&) {
        fillFields(me);
        sendShared(me);
    });
    onlyWhile([](Account& me) { return hasReached(me, sandTables().GetSTPowerLimit()); },
              {FightOwner, GatherInk, numberOf<MSG_REQUEST_MOVEPLOTPOINT>});
    on(CollectShared, collectShared);
    on(BuyStamina, buyStamina);
    on(GoBack, goBack);
    on(GatherInk, gather);
    on(OpenFind, openFind);
    on(moveHero);
    on(UpgradeField, upgrade);
    on(nameOwner);
    on(UpgradeShared, upgradeShared);
    eachStep(regainStamina);
}

}  // namespace sample
