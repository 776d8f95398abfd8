// Battles on the Sand Table: against guards, the owner of a field, or the boss.
#include <algorithm>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Net/NetCenter/BossRecords.h"
#include "server/Friends.h"
#include "server/HeroTeams.h"
#include "server/Heroes.h"
#include "server/Pets.h"
#include "server/Raid.h"
#include "server/SandTable.h"
#include "server/UnseenFight.h"

namespace sample {

namespace {

// The player's current battle on the Sand Table, or the last one.
struct TableFight {
    enum Kind : uint8_t { None, WithGuards, WithOwner, WithBoss };
    Kind kind = None;                     // `None`: no battle runs
    int cell = 0;                         // cell of the guards or of the shared field
    int32_t damage = 0;                   // damage to the boss in the server's simulation
    auto fields() { return std::tie(); }  // not saved
};

void tellAttacksLeft(Account& me) {
    const SandTable& table = me.get<SandTable>();
    me.send(MSG_RESP_ADDATTACKBOSSNUM{.attacks = table.attacks,
                                      .seconds = uint32_t(secondsUntil(table.nextAttack))});
}

// --- Line-ups

enum class Side : bool { Theirs, Own };
struct Place {
    uint16_t x, y;
};
// Returns the position of a slot on the map. The player's heroes are at the right side, in three rows. The left
// column of a line-up is at the top.
Place placeOf(size_t slot, Side side) {
    constexpr int middleX = 1536, middleY = 960, toFirstRow = 192, betweenRows = 288, betweenColumns = 240;
    constexpr int slotsInRow = 3;
    const int row = int(slot) / slotsInRow, column = int(slot) % slotsInRow;
    const int fromMiddle = toFirstRow + row * betweenRows;
    return {.x = uint16_t(middleX + (side == Side::Own ? fromMiddle : -fromMiddle)),
            .y = uint16_t(middleY + (1 - column) * betweenColumns)};
}

// The heroes in a player's line-up for the table, with their slots.
struct Slot {
    size_t index;
    const Hero& hero;
};
std::vector<Slot> filledSlots(Account& owner) {
    std::vector<Slot> filled;
    const std::array<uint8_t, 9>& lineup = homeLineup(owner);
    for (size_t i = 0; i < lineup.size(); ++i)
        if (const Hero* hero = lineup[i] ? owner.get<Heroes>().find(lineup[i]) : nullptr)
            filled.push_back({i, *hero});
    return filled;
}

// Heroes with the values and positions that they have in the battle.
using Lineup = std::vector<HeroSpec>;

// Returns a player's line-up for the table, with at most `most` heroes.
Lineup lineupOf(Account& owner, size_t most, Side side = Side::Own) {
    Lineup lineup;
    for (const auto& [slot, hero] : filledSlots(owner)) {
        if (lineup.size() == most) break;
        HeroSpec& spec = lineup.emplace_back(specOf(owner, hero));
        const Place at = placeOf(slot, side);
        spec.x = at.x, spec.y = at.y;
    }
    return lineup;
}
Lineup lineupOf(std::span<const FoeEntry> entries) {
    Lineup lineup;
    for (const FoeEntry& entry : entries) {
        HeroSpec& spec = lineup.emplace_back(HeroSpec::of(entry));
        spec.skillLevel = entry.skillLevel + 1;  // counted from 0 in `FoeEntry`
        spec.x = entry.x, spec.y = entry.y;
    }
    return lineup;
}

// The lists of a message that describe a line-up. Pets and soul arms have lists of their own.
struct LineupLists {
    FighterEntry* heroes;
    uint8_t& heroCount;
    FighterPet* pets;
    uint8_t& petCount;
    EctypeSoulArms* arms;
    uint8_t& armsCount;
};
void write(const Lineup& lineup, LineupLists to) {
    for (const HeroSpec& hero : lineup) {
        FighterEntry& entry = to.heroes[to.heroCount++];
        describe(entry, hero);
        entry.id = uint8_t(hero.id);
        entry.level = uint8_t(std::min(hero.level, 255u));
        entry.skillLevel = uint8_t(hero.skillLevel);
        entry.skin = hero.skin;
        entry.x = hero.x, entry.y = hero.y;
        if (const HeroSpec::Pet& pet = hero.pet; pet.kind)
            to.pets[to.petCount++] = {.skillExp = pet.skillExp.value_or(0),
                                      .kind = pet.kind,
                                      .level = uint16_t(pet.level),
                                      .hero = entry.id};
        if (hero.soulArms.id) to.arms[to.armsCount++] = hero.soulArms;
    }
}

// --- Starting battles

void begin(Account& me, TableFight::Kind kind, int cell) {
    startWatchedBattle(me);
    me.get<TableFight>() = {.kind = kind, .cell = cell};
}

UnseenFight::Side sideOf(const Lineup& lineup) {
    return [lineup](const SceneStage&) { return lineup; };
}

// Simulates the battle that has begun, against `foes`. Players give no orders in it, so the server knows from
// the start what the game can report.
void foresee(Account& me, const Lineup& foes, UnseenFight fight) {
    constexpr int longestSeconds = 181;  // the game ends the battle within this time
    Raid& raid = me.get<Raid>();
    fight.defenders = sideOf(foes);
    fight.seed = raid.seed;
    fight.seconds = longestSeconds;
    fight.attackersLook = Facing::UpLeft, fight.othersLook = Facing::DownRight;
    const UnseenFight::End end = fight.play();
    for (const HeroSpec& foe : foes) raid.foes[foe.id] = end.fallen.contains(foe.id);
    me.get<TableFight>().damage = end.damage;
}

void fightGuards(Account& me) {  // message 2120
    SandTable& table = me.get<SandTable>();
    const SandTable::Meeting& guards = table.meetings[table.cell];
    const int price = sandTables().GetKillSTMosterSPCost(guards.id);
    MSG_RESP_SAND_TABLE_BATTLE m{};
    m.result = fieldKind(table.cell) != Guards || guards.over || table.stamina < price;
    if (m.result) return me.send(m);
    table.spendStamina(price);
    tellSandTable(me);
    begin(me, TableFight::WithGuards, table.cell);
    StaticDB_ST::Team team;
    sandTables().GetSTMonsterTeam(guards.id, team);
    for (size_t slot = 0; slot < team.size() && m.foeCount < std::size(m.foes); ++slot) {
        if (!team[slot].hero) continue;
        const Place at = placeOf(slot, Side::Theirs);
        m.foes[m.foeCount++] = {.x = at.x,
                                .y = at.y,
                                .kind = uint16_t(team[slot].hero),
                                .id = uint8_t(slot + 1),
                                .level = uint8_t(team[slot].level)};
    }
    const Lineup own = lineupOf(me, std::size(m.own));
    write(own, {.heroes = m.own,
                .heroCount = m.ownCount,
                .pets = m.pets,
                .petCount = m.petCount,
                .arms = m.arms,
                .armsCount = m.armsCount});
    foresee(me, lineupOf(Message::entries(m.foes, m.foeCount)),
            {.mode = StateSandTableMonster, .attackers = sideOf(own)});
    me.send(m);
}

void fightOwner(Account& me, const MSG_REQUEST_SHAREDFIELD& m) {  // message 2107
    using Answer = MSG_RESP_SANDTABLEPLAYER;
    const int cell = me.get<SandTable>().cell;
    const bool isThere = m.field == cell + 1;  // shared fields are numbered from 1, cells from 0
    const SandTable::FieldHolder* holder = holderOfField(me, m.field);
    Account* owner = holder ? me.world.find(holder->owner) : nullptr;
    Answer answer{.result = Answer::May, .user = owner ? owner->userId : 0};
    if (!owner || owner == &me || !isThere)
        answer.result = Answer::NotTheirs;
    else if (now() - holder->since < ms(SandTableRules::ProtectionSeconds))
        answer.result = Answer::IsProtected;
    me.send(answer);
    if (answer.result != Answer::May) return;

    begin(me, TableFight::WithOwner, cell);
    MSG_RESP_SAND_TABLE_PVP fight{};
    MSG_RESP_SAND_TABLE_PVP_EX arms{};
    const Lineup own = lineupOf(me, std::size(fight.own)),
                 others = lineupOf(*owner, std::size(fight.others), Side::Theirs);
    write(own, {.heroes = fight.own,
                .heroCount = fight.ownCount,
                .pets = fight.ownPets,
                .petCount = fight.ownPetCount,
                .arms = arms.own,
                .armsCount = arms.ownCount});
    write(others, {.heroes = fight.others,
                   .heroCount = fight.otherCount,
                   .pets = fight.otherPets,
                   .petCount = fight.otherPetCount,
                   .arms = arms.others,
                   .armsCount = arms.otherCount});
    foresee(me, others,
            {.mode = StateSandTablePlayer,
             .map = gameState(StateSandTableMonster).map,  // as in `DungePlayer::Server_RespSandTablePvp`
             .attackers = sideOf(own)});
    me.send(fight);
    me.send(arms);
}

// --- The boss

// The players who can help against the boss: friends, then simulated players.
std::vector<int64_t> helpersOf(Account& me) {
    std::vector<int64_t> helpers = me.get<Friends>().friends;
    for (const PlayerStart& simulated : World::simulatedPlayers())
        if (!isIn(helpers, simulated.userId)) helpers.push_back(simulated.userId);
    return helpers;
}

// Uses a free attack on the boss, or takes the price of one. False if the player can't attack now.
bool useAttack(Account& me, bool paid) {
    SandTable& table = me.get<SandTable>();
    if (paid) return pay(me, Sparks, SandTableRules::BossAttackPrice);
    if (!table.attacks) return false;
    --table.attacks;
    if (table.nextAttack < now()) table.nextAttack = now() + seconds(SandTableRules::BossAttackSeconds);
    return true;
}

// Returns the heroes of a friend who helps against the boss. If the friend can't help now, there are none.
Lineup callHelper(Account& me, int64_t userId, size_t most) {
    Account* helper = isIn(helpersOf(me), userId) ? me.world.find(userId) : nullptr;
    if (!helper) return {};
    double& restsUntil = me.get<SandTable>().rests[userId];
    if (restsUntil >= now()) return {};
    restsUntil = now() + seconds(SandTableRules::HelperRestSeconds);
    Lineup heroes = lineupOf(*helper, most);
    constexpr int aside = 110;  // the player's own heroes may have the same slots
    for (HeroSpec& hero : heroes) hero.y = uint16_t(hero.y + aside);
    return heroes;
}

void fightBoss(Account& me, const MSG_REQUEST_STBOSSATTACK& request) {  // message 2150
    const auto info = tableBoss(me.get<SandTable>());
    const T_ST_Boss* boss = sandTables().GetSTBossInfo(info.id);
    MSG_RESP_SAND_TABLE_BOSS m{};
    if (!boss || !useAttack(me, request.paid)) {
        me.send(m);  // without a boss: no battle begins, and the game stops waiting
        tellAttacksLeft(me);
        return tellTableBoss(me);
    }
    constexpr int noField = 0;
    begin(me, TableFight::WithBoss, noField);
    constexpr size_t middleSlot = 4;  // here no other hero hides the boss
    const Place at = placeOf(middleSlot, Side::Theirs);
    const int level = 10 + 10 * info.id;
    m.boss = {.x = at.x, .y = at.y, .kind = uint16_t(boss->monster), .id = 1, .level = uint8_t(level)};
    m.maxHP = info.maxHP;
    m.hp = info.hp;
    MSG_RESP_SAND_TABLE_BOSS_EX arms{};
    const Lineup own = lineupOf(me, std::size(m.own)),
                 friends = callHelper(me, request.helper, std::size(m.friends));
    write(own, {.heroes = m.own,
                .heroCount = m.ownCount,
                .pets = m.ownPets,
                .petCount = m.ownPetCount,
                .arms = arms.own,
                .armsCount = arms.ownCount});
    write(friends, {.heroes = m.friends,
                    .heroCount = m.friendCount,
                    .pets = m.friendPets,
                    .petCount = m.friendPetCount,
                    .arms = arms.friends,
                    .armsCount = arms.friendCount});
    foresee(me, lineupOf(std::span<const FoeEntry>(&m.boss, 1)),
            {.mode = StateSandTableBoss,
             .attackers = sideOf(own),
             .helpers = sideOf(friends),
             .hp = m.hp,
             .maxHP = m.maxHP});
    me.send(m);
    me.send(arms);
    tellAttacksLeft(me);
}

// The game reports the HP that the boss has left. Damage beyond that in the server's simulation doesn't
// count.
void hurtBoss(Account& me, const MSG_REQUEST_VALUE& m) {  // message 2145
    const TableFight& battle = me.get<TableFight>();
    if (battle.kind != TableFight::WithBoss || !takeBossReport(me)) return;
    int32_t& hp = me.get<SandTable>().bossHP;
    const int32_t reported = hp - std::clamp(m.value, 0, hp);
    hp -= std::min(reported, battle.damage);
}

void regainAttacks(Account& me) {
    SandTable& table = me.get<SandTable>();
    if (table.nextAttack &&
        regain(table.attacks, SandTable::MostAttacks, table.nextAttack, SandTableRules::BossAttackSeconds))
        tellAttacksLeft(me);
}

void listHelpers(Account& me) {  // message 2148
    constexpr uint32_t most = 6;
    MSG_RESP_SANDTABLEBOSSATTACKFRIENDINFO m{};
    for (int64_t userId : helpersOf(me)) {
        if (m.count == most) break;
        Account* helper = me.world.find(userId);
        SandTableFriend& entry = m.friends[m.count++];
        setText(entry.name, helper->get<Profile>().name);
        entry.user = helper->userId;
        entry.power = int32_t(helper->get<Profile>().battlePower());
        entry.wait = uint32_t(secondsUntil(me.get<SandTable>().rests[helper->userId]));
    }
    me.send(m);
}

void sendHelpersLineup(Account& me, const MSG_REQUEST_STBOSSATTACK& request) {  // message 2151
    Account* helper = me.world.find(request.helper);
    if (!helper) return;
    MSG_RESP_SANDTABLEINVITEFRIENDLINEUPINFO m{};
    MSG_RESP_SANDTABLEINVITEFRIENDLINEUPINFO_EX extras{};
    m.user = extras.user = helper->userId;
    for (const auto& [slot, hero] : filledSlots(*helper)) {
        const HeroSpec spec = specOf(*helper, hero);
        m.heroes[m.heroCount++] = {.kind = hero.kind,
                                   .id = hero.id,
                                   .exp = hero.exp,
                                   .skillExp = hero.skillExp,
                                   .talent = hero.talent,
                                   .lineup = uint8_t(slot + 1)};
        if (spec.pet.kind) m.pets[m.petCount++] = {.hero = hero.id, .kind = spec.pet.kind};
        auto& extra = extras.heroes[extras.count++];
        extra.hero = hero.id;
        extra.fateLevel = spec.fateLevel;
        extra.protectorLevel = spec.protectorLevel;
        std::ranges::copy(spec.skin, extra.skin);
    }
    me.send(extras);
    me.send(m);
}

// --- Results

using Result = MSG_RESP_SAND_TABLE_BATTLE_RESULT;
using Won = SandTableRewardResource;

// Adds a resource to those that the game shows.
void list(Result& m, Won::Kind resource, int amount) {
    m.resources[m.resourceCount++] = {.type = resource, .amount = uint16_t(amount)};
}

// Gives red ink, and more of it for the player's pets. The game adds the pets' part itself, so it isn't
// listed.
void winInk(Account& me, Result& m, int ink) {
    earn(me, RedInk, ink + habitOf(me, PetsSandTable));
    list(m, Won::RedInk, ink);
}

// The key that guards leave: if possible, for a find on the table whose key the player doesn't have yet.
uint16_t keyOfGuards(Account& me) {
    uint16_t key = CopperKey;
    for (const auto& [cell, find] : me.get<SandTable>().meetings) {
        const T_STL_Event* event =
            fieldKind(cell) == Find && !find.over ? tables().GetSTLEvent(find.id) : nullptr;
        if (!event) continue;
        key = uint16_t(event->Condition_Item);
        if (!countOf(me, key)) break;
    }
    return key;
}

// Gives the player the prize for beating guards, and writes it to `m`. Returns the hero's experience, which
// `leaveGuards` adds.
int winGuards(Account& me, int cell, Result& m) {
    SandTable& table = me.get<SandTable>();
    SandTable::Meeting& guards = table.meetings[cell];
    guards.over = 1;
    guards.returns = now() + seconds(Hour);
    const int strength = guards.id;
    const int ink = 40 + 10 * strength, coins = 20 * ink, dew = 10 * ink, experience = 111 + 3 * strength;
    m.won = 1;
    m.item = keyOfGuards(me);
    m.count = 1;
    put(me, m.item);
    winInk(me, m, ink);
    earn(me, Coins, coins);
    earn(me, Dew, dew);
    list(m, Won::Coins, coins);
    list(m, Won::Dew, dew);
    list(m, Won::Experience, experience);
    // A chest, shop or boss appears on the guards' field, unless an earlier one still waits.
    if (table.surprise < 0 && table.chest.cell != cell) table.surprise = cell;
    me.get<TableFight>() = {};  // `snatch` can't beat the next guards for this battle
    return experience;
}

// Called when the prize has been sent: sends what has changed on the table, and adds the hero's experience.
void leaveGuards(Account& me, int experience) {
    tellGuards(me);
    tellSurprise(me);
    gainTableExperience(me, experience);
}

void snatch(Account& me) {  // message 2123: beats the guards by lightning, for sparks
    const int cell = me.get<TableFight>().cell;
    const SandTable::Meeting& guards = me.get<SandTable>().meetings[cell];
    MSG_RESP_SAND_TABLE_BATTLE_SNATCH m{};
    m.result = guards.over || fieldKind(cell) != Guards ||
               !pay(me, Sparks, sandTables().GetGodKillSTMosterCost(guards.id));
    if (m.result) return me.send(m);
    Result prize{};
    const int experience = winGuards(me, cell, prize);
    m.item = prize.item;
    m.count = prize.count;
    m.resourceCount = prize.resourceCount;
    std::ranges::copy(prize.resources, m.resources);
    me.send(m);
    leaveGuards(me, experience);
}

void winBoss(Account& me, Result& m) {
    SandTable& table = me.get<SandTable>();
    const int ink = 400 * table.boss, coins = 9'000 * table.boss;
    m.won = 1;
    m.item = OldRecipe;
    m.count = uint16_t(3 * table.boss);
    put(me, m.item, m.count);
    winInk(me, m, ink);
    earn(me, Coins, coins);
    list(m, Won::Coins, coins);
    table.boss = 0;
}

// The next three functions send the result of a battle, and give what a victory brings.
void endWithGuards(Account& me, int cell) {
    const SandTable::Meeting& guards = me.get<SandTable>().meetings[cell];
    // Guards that lightning has already beaten give no second prize.
    const bool won = me.get<Raid>().foes.empty() && !guards.over;
    Result m{};
    m.monster = guards.id;
    const int experience = won ? winGuards(me, cell, m) : 0;
    me.send(m);
    if (won) leaveGuards(me, experience);
}

void endWithOwner(Account& me, int cell) {
    const bool won = me.get<Raid>().foes.empty();
    Result m{};
    m.won = won;
    me.send(m);
    if (!won) return;
    SandTable::FieldHolder& holder = me.get<SandTable>().holders[cell];
    holder.stored = sharedField(me, cell).stored;  // the new owner gets the ink that is there, in whole units
    holder.owner = me.userId;
    holder.since = now();
    me.get<Spoils>().cells.push_back(cell);
    MSG_RESP_FINISHPVPFIELD taken{};
    taken.field = sharedField(me, cell);
    me.send(taken);
}

void endWithBoss(Account& me) {
    Result m{};
    m.kind = Result::Boss;
    if (me.get<SandTable>().bossHP == 0) winBoss(me, m);
    me.send(m);
    tellTableBoss(me);
}

bool finish(Account& me, const BattleEnd&) {
    TableFight& battle = me.get<TableFight>();
    switch (std::exchange(battle.kind, TableFight::None)) {
        case TableFight::None: return false;
        case TableFight::WithGuards: endWithGuards(me, battle.cell); break;
        case TableFight::WithOwner: endWithOwner(me, battle.cell); break;
        case TableFight::WithBoss: endWithBoss(me); break;
    }
    return true;
}

}  // namespace

void InstallSandTableBattles() {
    beforeNextBattle([](Account& me) { me.get<TableFight>().kind = TableFight::None; });
    onBattleEnd(finish);
    using namespace SandTableRequests;
    on(FightGuards, fightGuards);
    on(SnatchGuards, snatch);
    on(FightOwner, fightOwner);
    on(AttackBoss, fightBoss);
    on(ReportBoss, hurtBoss);
    on(numberOf<MSG_REQUEST_BOSSINVITEFRIEND>, listHelpers);
    on(AskForHelper, sendHelpersLineup);
    eachStep(regainAttacks);
}

}  // namespace sample
