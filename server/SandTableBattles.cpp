// Battles on the Sand Table: against guards, the owner of a field, or the boss. The player's heroes are at
// the right side of the map, in three rows. The left column of a line-up is at the top.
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

struct TableFight {
    enum : uint8_t { None, WithGuards, WithOwner, WithBoss } kind = None;
    int cell = 0;
    int32_t damage = 0;                   // damage to the boss in the server's simulation
    auto fields() { return std::tie(); }  // not saved
};

void tellAttacksLeft(Account& me) {
    const SandTable& table = me.get<SandTable>();
    me.send(MSG_RESP_ADDATTACKBOSSNUM{.attacks = table.attacks,
                                      .seconds = uint32_t(secondsUntil(table.nextAttack))});
}

struct Place {
    uint16_t x, y;
};
enum Side : bool { Theirs, Own };
Place placeOf(int slot, Side side) {
    constexpr int middleX = 1536, middleY = 960, ahead = 192, deep = 288, beside = 240;
    const int far = ahead + slot / 3 * deep;
    return {uint16_t(middleX + (side == Own ? far : -far)), uint16_t(middleY + (1 - slot % 3) * beside)};
}

// A player's line-up: at most `most` heroes with their values and positions.
using Lineup = std::vector<HeroSpec>;
Lineup lineupOf(Account& owner, size_t most, Side side = Own) {
    Lineup found;
    const std::array<uint8_t, 9>& lineup = homeLineup(owner);
    for (size_t slot = 0; slot < lineup.size() && found.size() < most; ++slot)
        if (const Hero* hero = lineup[slot] ? owner.get<Heroes>().find(lineup[slot]) : nullptr) {
            HeroSpec& spec = found.emplace_back(specOf(owner, *hero));
            const Place at = placeOf(int(slot), side);
            spec.x = at.x, spec.y = at.y;
        }
    return found;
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

// Starts a battle. The caller adds all enemies to the returned list.
std::map<int32_t, bool>& begin(Account& me, decltype(TableFight::None) kind, int cell) {
    startWatchedBattle(me);
    me.get<TableFight>() = {kind, cell};
    return me.get<Raid>().foes;
}

// Players give no orders in these battles. So the server simulates them at the start, and then knows what the
// game can report.
UnseenFight::Side sideOf(const Lineup& heroes) {
    return [heroes](const SceneStage&) { return heroes; };
}
UnseenFight::Side sideOf(std::span<const FoeEntry> entries) {
    Lineup heroes;
    for (const FoeEntry& entry : entries) {
        HeroSpec& hero = heroes.emplace_back(HeroSpec::of(entry));
        hero.skillLevel = entry.skillLevel + 1;  // counted from 0 in `FoeEntry`
        hero.x = entry.x, hero.y = entry.y;
    }
    return sideOf(heroes);
}
void foresee(Account& me, UnseenFight fight) {
    constexpr int longest = 181;  // seconds
    fight.seed = me.get<Raid>().seed;
    fight.seconds = longest;
    fight.attackersLook = Facing::UpLeft, fight.othersLook = Facing::DownRight;
    const UnseenFight::End end = fight.play();
    for (auto& [foe, canFall] : me.get<Raid>().foes) canFall = end.fallen.contains(foe);
    me.get<TableFight>().damage = end.damage;
}

void fightGuards(Account& me) {  // message 2120
    SandTable& table = me.get<SandTable>();
    const SandTable::Meeting& guards = table.meetings[table.cell];
    MSG_RESP_SAND_TABLE_BATTLE m{};
    const int price = sandTables().GetKillSTMosterSPCost(guards.id);
    m.result = fieldKind(table.cell) != Guards || guards.over || table.stamina < price;
    if (m.result) return me.send(m);
    table.spendStamina(price);
    tellSandTable(me);
    auto& foes = begin(me, TableFight::WithGuards, table.cell);
    StaticDB_ST::Team team;
    sandTables().GetSTMonsterTeam(guards.id, team);
    for (size_t slot = 0; slot < team.size() && m.foeCount < std::size(m.foes); ++slot) {
        if (!team[slot].hero) continue;
        const Place at = placeOf(int(slot), Theirs);
        const auto id = uint8_t(slot + 1);
        m.foes[m.foeCount++] = {.x = at.x,
                                .y = at.y,
                                .kind = uint16_t(team[slot].hero),
                                .id = id,
                                .level = uint8_t(team[slot].level)};
        foes[id] = false;
    }
    const Lineup own = lineupOf(me, std::size(m.own));
    write(own, {.heroes = m.own,
                .heroCount = m.ownCount,
                .pets = m.pets,
                .petCount = m.petCount,
                .arms = m.arms,
                .armsCount = m.armsCount});
    foresee(me, {.mode = StateSandTableMonster,
                 .attackers = sideOf(own),
                 .defenders = sideOf(Message::entries(m.foes, m.foeCount))});
    me.send(m);
}

void fightOwner(Account& me, const MSG_REQUEST_SHAREDFIELD& m) {  // message 2107
    using Answer = MSG_RESP_SANDTABLEPLAYER;
    const SandTable::FieldHolder* holder = holderOfField(me, m.field);
    Account* owner = holder ? me.world.find(holder->owner) : nullptr;
    const double since = holder ? (now() - holder->since) / 1000 : 0;
    const bool isThere = m.field == me.get<SandTable>().cell + 1;
    auto result = Answer::May;
    if (since < SandTableRules::ProtectionSeconds) result = Answer::IsProtected;
    if (!owner || owner == &me || !isThere) result = Answer::NotTheirs;
    me.send(Answer{.result = result, .user = owner ? owner->userId : 0});
    if (result != Answer::May) return;
    auto& foes = begin(me, TableFight::WithOwner, int(m.field - 1));
    MSG_RESP_SAND_TABLE_PVP fight{};
    MSG_RESP_SAND_TABLE_PVP_EX arms{};
    const Lineup own = lineupOf(me, std::size(fight.own)),
                 others = lineupOf(*owner, std::size(fight.others), Theirs);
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
    for (const HeroSpec& hero : others) foes[hero.id] = false;
    foresee(me, {.mode = StateSandTablePlayer,
                 .map = gameState(StateSandTableMonster).map,  // as in `Server_RespSandTablePvp`
                 .attackers = sideOf(own),
                 .defenders = sideOf(others)});
    me.send(fight);
    me.send(arms);
}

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
    double& rests = me.get<SandTable>().rests[userId];  // until this time
    if (rests >= now()) return {};
    Lineup heroes = lineupOf(*helper, most);
    constexpr int aside = 110;  // the player's own heroes may have the same slots
    for (HeroSpec& hero : heroes) hero.y = uint16_t(hero.y + aside);
    rests = now() + seconds(SandTableRules::HelperRestSeconds);
    return heroes;
}

void fightBoss(Account& me, const MSG_REQUEST_STBOSSATTACK& request) {  // message 2150
    constexpr uint8_t bossId = 1;
    const auto info = tableBoss(me.get<SandTable>());
    const T_ST_Boss* boss = sandTables().GetSTBossInfo(info.id);
    MSG_RESP_SAND_TABLE_BOSS m{};
    if (!boss || !useAttack(me, request.paid)) {
        me.send(m);  // without a boss: no battle begins, and the game stops waiting
        tellAttacksLeft(me);
        return tellTableBoss(me);
    }
    auto& foes = begin(me, TableFight::WithBoss, 0);
    m.maxHP = info.maxHP;
    m.hp = info.hp;
    constexpr int middle = 4;  // the slot in which no hero hides him
    const Place at = placeOf(middle, Theirs);
    m.boss = {.x = at.x,
              .y = at.y,
              .kind = uint16_t(boss->monster),
              .id = bossId,
              .level = uint8_t(10 + 10 * info.id)};
    foes[bossId] = false;
    MSG_RESP_SAND_TABLE_BOSS_EX arms{};
    const Lineup own = lineupOf(me, std::size(m.own));
    write(own, {.heroes = m.own,
                .heroCount = m.ownCount,
                .pets = m.ownPets,
                .petCount = m.ownPetCount,
                .arms = arms.own,
                .armsCount = arms.ownCount});
    const Lineup friends = callHelper(me, request.helper, std::size(m.friends));
    write(friends, {.heroes = m.friends,
                    .heroCount = m.friendCount,
                    .pets = m.friendPets,
                    .petCount = m.friendPetCount,
                    .arms = arms.friends,
                    .armsCount = arms.friendCount});
    foresee(me, {.mode = StateSandTableBoss,
                 .attackers = sideOf(own),
                 .defenders = sideOf(std::span<const FoeEntry>(&m.boss, 1)),
                 .helpers = sideOf(friends),
                 .hp = m.hp,
                 .maxHP = m.maxHP});
    me.send(m);
    me.send(arms);
    tellAttacksLeft(me);
}

void bossLeft(Account& me, const MSG_REQUEST_VALUE& m) {  // message 2145
    SandTable& table = me.get<SandTable>();
    const TableFight& battle = me.get<TableFight>();
    if (battle.kind != TableFight::WithBoss) return;
    const int32_t damage = table.bossHP - std::clamp(m.value, 0, table.bossHP);
    if (takeBossReport(me)) table.bossHP -= std::min(damage, battle.damage);
}

void sendHelpers(Account& me) {  // message 2148
    MSG_RESP_SANDTABLEBOSSATTACKFRIENDINFO m{};
    for (int64_t userId : helpersOf(me)) {
        constexpr uint32_t most = 6;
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

void sendHelper(Account& me, const MSG_REQUEST_STBOSSATTACK& request) {  // message 2151
    Account* helper = me.world.find(request.helper);
    if (!helper) return;
    MSG_RESP_SANDTABLEINVITEFRIENDLINEUPINFO_EX extras{};
    MSG_RESP_SANDTABLEINVITEFRIENDLINEUPINFO m{};
    extras.user = m.user = helper->userId;
    const std::array<uint8_t, 9>& lineup = homeLineup(*helper);
    for (size_t slot = 0; slot < lineup.size(); ++slot)
        if (const Hero* hero = lineup[slot] ? helper->get<Heroes>().find(lineup[slot]) : nullptr) {
            m.heroes[m.heroCount++] = {.kind = hero->kind,
                                       .id = hero->id,
                                       .exp = hero->exp,
                                       .skillExp = hero->skillExp,
                                       .talent = hero->talent,
                                       .lineup = uint8_t(slot + 1)};
            const HeroSpec spec = specOf(*helper, *hero);
            auto& extra = extras.heroes[extras.count++];
            extra.hero = hero->id, extra.fateLevel = spec.fateLevel,
            extra.protectorLevel = spec.protectorLevel;
            std::ranges::copy(spec.skin, extra.skin);
            if (spec.pet.kind) m.pets[m.petCount++] = {.hero = hero->id, .kind = spec.pet.kind};
        }
    me.send(extras);
    me.send(m);
}

// --- Results

using Result = MSG_RESP_SAND_TABLE_BATTLE_RESULT;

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

void show(Result& m, uint8_t resource, int amount) {
    m.resources[m.resourceCount++] = {resource, 0, uint16_t(amount)};
}

// Gives the prize for guards, and writes it to `m`. Returns the hero's experience, which the caller adds after
// it has sent `m`.
int winGuards(Account& me, int cell, Result& m) {
    using R = SandTableRewardResource;
    SandTable& table = me.get<SandTable>();
    SandTable::Meeting& guards = table.meetings[cell];
    const int strength = guards.id;
    guards.over = 1;
    guards.returns = now() + seconds(Hour);
    m.won = 1;
    m.item = keyOfGuards(me);
    m.count = 1;
    const int ink = 40 + 10 * strength, coins = 20 * ink, dew = 10 * ink, experience = 111 + 3 * strength;
    show(m, R::RedInk, ink);
    show(m, R::Coins, coins);
    show(m, R::Dew, dew);
    show(m, R::Experience, experience);
    put(me, m.item);
    earn(me, RedInk, ink + habitOf(me, PetsSandTable));
    earn(me, Coins, coins);
    earn(me, Dew, dew);
    if (table.surprise < 0 && table.chest.cell != cell) table.surprise = cell;
    me.get<TableFight>() = {};  // `snatch` can't beat the next guards for this battle
    return experience;
}

// Sends what has changed on the table after a victory over guards, and adds the hero's experience.
void leaveGuards(Account& me, int experience) {
    tellGuards(me);
    tellSurprise(me);
    gainTableExperience(me, experience);
}

void winBoss(Account& me, Result& m) {
    using R = SandTableRewardResource;
    SandTable& table = me.get<SandTable>();
    m.won = 1;
    m.item = OldRecipe;
    m.count = uint16_t(3 * table.boss);
    const int ink = 400 * table.boss, coins = 9'000 * table.boss;
    show(m, R::RedInk, ink);
    show(m, R::Coins, coins);
    put(me, m.item, m.count);
    earn(me, RedInk, ink + habitOf(me, PetsSandTable));
    earn(me, Coins, coins);
    table.boss = 0;
}

void snatch(Account& me) {  // message 2123: beats the guards by lightning, for sparks
    TableFight& battle = me.get<TableFight>();
    SandTable& table = me.get<SandTable>();
    MSG_RESP_SAND_TABLE_BATTLE_SNATCH m{};
    const SandTable::Meeting& guards = table.meetings[battle.cell];
    m.result = guards.over || fieldKind(battle.cell) != Guards ||
               !pay(me, Sparks, sandTables().GetGodKillSTMosterCost(guards.id));
    if (m.result) return me.send(m);
    Result won{};
    const int experience = winGuards(me, battle.cell, won);
    m.item = won.item;
    m.count = won.count;
    m.resourceCount = won.resourceCount;
    std::copy(std::begin(won.resources), std::end(won.resources), m.resources);
    me.send(m);
    leaveGuards(me, experience);
}

void regainAttacks(Account& me) {
    SandTable& table = me.get<SandTable>();
    if (table.nextAttack &&
        regain(table.attacks, SandTable::MostAttacks, table.nextAttack, SandTableRules::BossAttackSeconds))
        tellAttacksLeft(me);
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
    holder.stored = sharedField(me, cell).stored;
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
    on(FightOwner, fightOwner);
    on(FightGuards, fightGuards);
    on(SnatchGuards, snatch);
    on(ReportBoss, bossLeft);
    on(numberOf<MSG_REQUEST_BOSSINVITEFRIEND>, sendHelpers);
    on(AttackBoss, fightBoss);
    on(AskForHelper, sendHelper);
    eachStep(regainAttacks);
}

}  // namespace sample
