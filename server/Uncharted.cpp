// The uncharted lands on the server: the player's floor, the monsters on it, and his score in the season.
#include <algorithm>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Data/StaticDB_Uncharted.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/SandTable/PuzzleMapRegion.h"
#include "Classes/Net/NetCenter/BossRecords.h"
#include "Classes/Net/NetCenter/UnchartedMessages.h"
#include "engine/base/Time.h"
#include "server/BattlePower.h"
#include "server/Feature.h"
#include "server/HeroTeams.h"
#include "server/Heroes.h"
#include "server/Pets.h"
#include "server/Raid.h"
#include "server/Ranking.h"
#include "server/Rewards.h"
#include "server/TownField.h"
#include "server/UnseenFight.h"

namespace sample {

namespace {

constexpr int Refill = 300;  // seconds until a point of stamina returns
constexpr int SeasonSeconds = 7 * Day;
constexpr uint8_t FreeResets = 2, NoCell = 255;
constexpr uint32_t RichScore = 3000;  // a good score, with which the game compares the player's

// What the player has reached in this season.
struct Moor {
    int32_t floor = 1;
    uint16_t sp = 60;                   // stamina, which steps and battles take
    double nextSp = 0;                  // when the next point of stamina returns
    int cell = 0;                       // where the player is
    std::vector<int32_t> beaten;        // cells where he has won
    uint8_t resets = FreeResets;        // how often he may still begin a floor anew for free
    uint8_t passes = 3;                 // how many lost battles he may still win on this floor by paying
    uint32_t score = 0, lastScore = 0;  // `lastScore`: of his last season, until its reward is collected
    int64_t season = 0;                 // number of the season, as in `presentSeason`; 0: none yet
    bool bossRewarded = false;          // whether he has got the gift of this floor's boss
    auto fields() {
        return std::tie(floor, sp, nextSp, cell, beaten, resets, passes, score, lastScore, season,
                        bossRewarded);
    }
};

// What fights on a cell.
enum class Foes { None, Monsters, Boss };

// The battle that runs, or the last one.
struct MoorBattle {
    bool runs = false;
    Foes foes = Foes::None;
    int cell = 0;
    auto fields() { return std::tie(); }  // not saved
};

using Sync = MSG_RESP_UNCHARTED_SYNC_MAPINFO;
using Result = MSG_RESP_UNCHARTED_BATTLE_RESULT;

StaticDB_Uncharted& unchartedTables() { return readAll<StaticDB_Uncharted>(); }
const UnchartedSettings& rules() { return *unchartedTables().GetMightLim(); }

// Returns which of the three maps and bosses a floor has, from 1 to 3. They take turns.
int turnOf(const Moor& moor) {
    constexpr int turns = 3;
    return 1 + (moor.floor - 1) % turns;
}
// Returns the id of the floor's `T_UNC_GROUP`: there is one for every two floors, and the last one is for all
// floors from the ninth on.
uint8_t groupId(const Moor& moor) {
    constexpr int groups = 5;
    return uint8_t(std::min((moor.floor + 1) / 2, groups));
}
const T_UNC_GROUP& groupOf(const Moor& moor) { return *unchartedTables().GetGroupInfo(groupId(moor)); }
uint8_t bossOf(const Moor& moor) { return uint8_t(turnOf(moor)); }
const StaticDB_Uncharted::Plots& mapOf(const Moor& moor) {
    return *unchartedTables().GetMap(uint16_t(turnOf(moor)));
}

// The cells with monsters: some of the plain ones in the second and third ring around the middle. The boss is on
// the last of them.
std::vector<int> monsterCells(const Moor& moor) {
    constexpr int secondRing = 9, fourthRing = 49;  // numbers of the first cells in these rings
    std::vector<int> plain;
    for (const auto& [cell, plot] : mapOf(moor))
        if (plot.Type == PlainPlot && plot.ImgId && cell >= secondRing && cell < fourthRing)
            plain.push_back(cell);
    constexpr size_t most = 7;  // six groups of monsters, and the boss
    std::vector<int> chosen;
    const size_t step = std::max<size_t>(plain.size() / most, 1);
    for (size_t i = step - 1; i < plain.size() && chosen.size() < most; i += step) chosen.push_back(plain[i]);
    return chosen;
}
bool isBeaten(const Moor& moor, int cell) { return std::ranges::count(moor.beaten, cell) > 0; }
// Returns who is still on this cell.
Foes foesAt(const Moor& moor, int cell) {
    const std::vector<int> cells = monsterCells(moor);
    if (!std::ranges::count(cells, cell) || isBeaten(moor, cell)) return Foes::None;
    return cell == cells.back() ? Foes::Boss : Foes::Monsters;
}

UnchartedMap mapRecord(const Moor& moor) {
    constexpr const char* names[] = {"The Bog Campers", "The Fog Choir", "Lost Ramblers"};
    UnchartedMap map{};
    map.map = uint16_t(turnOf(moor));
    map.group = groupId(moor);
    map.heroCell = uint8_t(moor.cell);
    map.boss = bossOf(moor);
    map.bossCell = NoCell;
    map.noBoss = 1;
    map.bossRewardTaken = moor.bossRewarded;
    for (int cell : monsterCells(moor)) {
        const Foes foes = foesAt(moor, cell);
        if (foes == Foes::Boss) {
            map.bossCell = uint8_t(cell);
            map.noBoss = 0;
        } else if (foes == Foes::Monsters) {
            UnchartedMonster& monster = map.monsters[map.monsterCount++];
            setText(monster.name, names[size_t(cell) % std::size(names)]);
            monster.cell = uint8_t(cell);
        }
    }
    return map;
}

// --- Seasons, which last a week

int64_t presentSeason() { return engine::Time::calendar() / SeasonSeconds; }  // the season's number
uint32_t seasonLeft() { return uint32_t(SeasonSeconds - engine::Time::calendar() % SeasonSeconds); }

// If a new week has begun, starts a new season: the player returns to the first floor, and his score to 0.
// The old score is stored, so that he can collect its reward.
void turnSeason(Moor& moor) {
    const int64_t season = presentSeason();
    if (moor.season == season) return;
    const uint32_t lastScore = moor.season ? moor.score : 0;
    moor = {.sp = moor.sp, .nextSp = moor.nextSp, .lastScore = lastScore, .season = season};
}

// Whether the player's season has ended. If so, he can't move or fight until his game requests the map again,
// which starts the new season.
bool hasEnded(const Moor& moor) { return moor.season != presentSeason(); }

// A player who moves or fights without having requested the map takes part in the present season.
void joinSeason(Moor& moor) {
    if (!moor.season) moor.season = presentSeason();
}

// --- What the game gets

// Fills in what two messages have in common.
void describe(const Moor& moor, auto& m) {
    m.reference = RichScore;
    m.score = moor.score;
    m.sp = moor.sp;
    m.floor = uint16_t(moor.floor);
    m.freeResets = moor.resets;
    m.passes = moor.passes;
    m.map = mapRecord(moor);
}

void sendInfo(Account& me, const MSG_REQUEST_UNCHARTED_INFO&) {  // message 3800
    Moor& moor = me.get<Moor>();
    turnSeason(moor);
    MSG_RESP_UNCHARTED_INFO m{};
    m.scoreSeconds = m.season = seasonLeft();
    m.rewardWaits = moor.lastScore > 0;
    describe(moor, m);
    me.send(m);
}

using SyncKind = decltype(Sync::kind);
void sync(Account& me, SyncKind kind) {
    Sync m{.kind = kind};
    describe(me.get<Moor>(), m);
    me.send(m);
}

// --- Moves

bool spend(Moor& moor, int sp) {
    if (moor.sp < sp) return false;
    moor.sp = uint16_t(moor.sp - sp);
    if (moor.nextSp < now()) moor.nextSp = now() + seconds(Refill);
    return true;
}

bool walk(Moor& moor, const MSG_REQUEST_UNCHARTED_MOVE& request) {
    if (!mapOf(moor).contains(request.cell) ||
        request.steps < PuzzleMapRegion::leastSteps(moor.cell, request.cell) ||
        !spend(moor, request.steps * rules().MovAf))
        return false;
    moor.cell = request.cell;
    return true;
}

bool goDown(Moor& moor) {
    const T_UNC_PLOT& plot = mapOf(moor).at(uint16_t(moor.cell));
    if (plot.Type != ExitPlot || moor.floor >= rules().MaxNum) return false;
    ++moor.floor;
    moor.bossRewarded = false;
    return true;
}

bool useFreeReset(Moor& moor) {
    if (!moor.resets) return false;
    --moor.resets;
    return true;
}

// Lets the player begin the floor that he has reached.
void beginFloor(Account& me) {
    Moor& moor = me.get<Moor>();
    moor.cell = 0;
    moor.beaten.clear();
    moor.passes = uint8_t(rules().SpikeMax);
    me.get<MoorBattle>() = {};  // `pass` can't win an earlier battle any more
}

// Does what the player requests. Returns false if he can't do it.
bool carryOut(Account& me, const MSG_REQUEST_UNCHARTED_MOVE& request) {
    Moor& moor = me.get<Moor>();
    bool may = false;
    switch (request.kind) {
        case UnchartedWalks: return walk(moor, request);
        case UnchartedDown: may = goDown(moor); break;
        case UnchartedFree: may = useFreeReset(moor); break;
        case UnchartedPaid: may = pay(me, Sparks, rules().PayRefreshPrice); break;
    }
    if (may) beginFloor(me);
    return may;
}

void move(Account& me, const MSG_REQUEST_UNCHARTED_MOVE& request) {  // message 3802
    Moor& moor = me.get<Moor>();
    joinSeason(moor);
    MSG_RESP_UNCHARTED_REFRESH m{.result = UnchartedRefused, .kind = request.kind};
    if (hasEnded(moor))
        m.result = UnchartedOver;
    else if (carryOut(me, request))
        m.result = UnchartedDone;
    m.sp = moor.sp;
    m.cell = uint8_t(moor.cell);
    me.send(m);
    if (m.result != UnchartedDone) return;
    static_assert(int(Sync::Moved) == int(UnchartedWalks) && int(Sync::NextFloor) == int(UnchartedDown) &&
                  int(Sync::FreeReset) == int(UnchartedFree) && int(Sync::PaidReset) == int(UnchartedPaid));
    sync(me, SyncKind(request.kind));
}

// --- Battles

// The rewards for a victory over monsters. Those for a victory over a boss are in the tables.
constexpr uint8_t MonstersSp = 1;
uint16_t scoreForMonsters(const Moor& moor) { return uint16_t(10 * moor.floor); }

UnchartedMonsters monstersAt(const Moor& moor, int cell) {
    constexpr uint16_t kinds[] = {OldBodkin, SomebodyElse, TamParcel, MartaRye, GrannyThistle};
    UnchartedMonsters m{};
    m.head.length = 704;  // real servers send room for 9 monsters, not for the record's 13
    m.isThere = 1;
    m.score = scoreForMonsters(moor);
    m.sp = MonstersSp;
    constexpr int least = 2, most = 5, highestLevel = 60;
    const int count = std::min(least + unchartedTables().GetPlotArea(uint16_t(cell)), most);
    for (int i = 0; i < count; ++i) {
        auto& monster = m.monsters[m.count++];
        monster.id = int16_t(i + 1);
        monster.kind = kinds[size_t(cell + i) % std::size(kinds)];
        monster.level = uint8_t(std::min(6 + 4 * moor.floor, highestLevel));
        monster.position = uint8_t(2 * i + 1);  // every other cell of the line-up
        monster.skillLevel = 1;
    }
    return m;
}

void sendMonsters(Account& me, const MSG_REQUEST_UNCHARTED_MONSTER_LINEUP& request) {  // message 3807
    me.send(monstersAt(me.get<Moor>(), request.cell));
}

// The factor by which HP or attack have grown since the first floor.
double grown(const Moor& moor, int32_t step) {
    constexpr int all = 10'000;  // `step` is in 1/10,000
    return double(step * (moor.floor - 1) + all) / all;
}

// The bosses of a floor and their positions.
Lair lairOn(const Moor& moor) {
    constexpr uint8_t platformLevel = 4;  // the level that the platform has in the game
    constexpr int32_t full = 0;           // this value means full HP
    const T_UNC_GROUP& group = groupOf(moor);
    Lair lair{.map = ::Maps::FogRoad, .bosses = {}, .isGuarded = true};
    for (const T_UNC_BOSS_HERO& spot : unchartedTables().GetBossInfo(bossOf(moor))->heroes)
        lair.bosses.push_back({.hero = {.kind = spot.hero,
                                        .id = int32_t(lair.bosses.size() + 1),
                                        .level = group.heroLevel,
                                        .skillLevel = group.skillLevel,
                                        .talent = spot.talent},
                               .x = uint16_t(spot.x),
                               .y = uint16_t(spot.y),
                               .platform = platformLevel,
                               .hp = full,
                               .maxHP = full,
                               .attack = grown(moor, rules().AddAttBoss),
                               .health = grown(moor, rules().AddHpBoss)});
    return lair;
}

// Puts a hero at a position of the battle's map. If there is no such position, he is left out.
void stand(std::vector<HeroSpec>& side, HeroSpec hero, const SceneStage& stage, int position) {
    const T_Positon* cell = unchartedTables().GetBattlePosition(uint8_t(position));
    if (!cell) return;
    constexpr bool centre = true;
    const battle::Point at = stage.GetMapPositionByCell(int(cell->PosX), int(cell->PosY), centre);
    hero.x = uint16_t(at.x), hero.y = uint16_t(at.y);
    side.push_back(hero);
}
std::vector<HeroSpec> ownSide(Account& me, const SceneStage& stage) {
    std::vector<HeroSpec> side;
    const std::array<uint8_t, 9>& lineup = unchartedLineup(me);
    for (size_t i = 0; i < lineup.size(); ++i)
        if (const Hero* hero = me.get<Heroes>().find(lineup[i]))
            stand(side, specOf(me, *hero), stage, int(i + 1));
    return side;
}
std::vector<HeroSpec> monsterSide(const UnchartedMonsters& monsters, const SceneStage& stage) {
    std::vector<HeroSpec> side;
    for (const auto& monster : Message::entries(monsters.monsters, monsters.count)) {
        HeroSpec hero = HeroSpec::of(monster);
        hero.skillLevel = monster.skillLevel;
        stand(side, hero, stage, monster.position + StaticDB_Uncharted::MonsterPositions);
    }
    return side;
}

// Simulates the battle, in which players give no orders, and returns the monsters that die in it.
std::set<int32_t> beatenMonsters(Account& me, const UnchartedMonsters& monsters) {
    constexpr int longestSeconds = 181;  // the game ends the battle within this time
    const Moor& moor = me.get<Moor>();
    return UnseenFight{.mode = StateUnchartedMonster,
                       .seed = me.get<Raid>().seed,
                       .seconds = longestSeconds,
                       .attackers = [&](const SceneStage& stage) { return ownSide(me, stage); },
                       .defenders = [&](const SceneStage& stage) { return monsterSide(monsters, stage); },
                       .attackersLook = Facing::UpLeft,
                       .othersLook = Facing::DownRight,
                       .defendersHP = grown(moor, rules().AddHp),
                       .defendersAttack = grown(moor, rules().AddAtt)}
        .play()
        .fallen;
}

void beginBossFight(Account& me, int cell) {
    startBattle(me, {.practice = true});
    me.get<MoorBattle>() = {.runs = true, .foes = Foes::Boss, .cell = cell};
    const Lair lair = lairOn(me.get<Moor>());
    // Bosses can die in the server's simulation, which gets the player's orders.
    constexpr bool canDie = true;
    for (const Lair::Boss& boss : lair.bosses) me.get<Raid>().foes[boss.hero.id] = canDie;
    sendChosenHeroes(me);
    const std::span<const uint8_t> noSpells;
    attackLair(me, lair, StateUnchartedBoss, noSpells);
}

void beginMonsterFight(Account& me, int cell) {
    startWatchedBattle(me);
    me.get<MoorBattle>() = {.runs = true, .foes = Foes::Monsters, .cell = cell};
    const UnchartedMonsters monsters = monstersAt(me.get<Moor>(), cell);
    const std::set<int32_t> canFall = beatenMonsters(me, monsters);
    for (int foe = 1; foe <= monsters.count; ++foe) me.get<Raid>().foes[foe] = canFall.contains(foe);
}

void fight(Account& me, const MSG_REQUEST_UNCHARTED_BATTLE& request) {  // message 3809
    using Answer = MSG_RESP_UNCHARTED_BATTLE;
    Moor& moor = me.get<Moor>();
    joinSeason(moor);
    const bool againstBoss = request.kind == Answer::Boss;
    const Foes wanted = againstBoss ? Foes::Boss : Foes::Monsters;
    const bool areThere = moor.cell == request.cell && foesAt(moor, request.cell) == wanted;
    Answer m{.result = UnchartedRefused, .kind = againstBoss ? Answer::Boss : Answer::Monsters};
    if (hasEnded(moor)) {
        m.result = UnchartedOver;
    } else if (areThere && spend(moor, againstBoss ? rules().AccBossAf : rules().AccAf)) {
        m.result = UnchartedDone;
        if (againstBoss)
            beginBossFight(me, request.cell);
        else
            beginMonsterFight(me, request.cell);
    }
    m.sp = moor.sp;
    me.send(m);
}

// Gives what a victory brings, and returns the result that the game shows.
Result win(Account& me, int cell, Foes foes) {
    Moor& moor = me.get<Moor>();
    Result m{};
    m.won = 1;
    if (foes == Foes::Boss) {
        m.kind = Result::Boss;
        m.score = groupOf(moor).BossInt;
        const ItemInfo* gift = unchartedTables().GetBossReward(groupId(moor), uint16_t(moor.floor));
        if (gift && !moor.bossRewarded) {
            moor.bossRewarded = true;
            m.item = gift->id;
            m.count = gift->count;
            put(me, gift->id, gift->count);
        }
    } else {
        m.score = scoreForMonsters(moor);
        m.sp = MonstersSp;
    }
    moor.score += m.score * (100 + habitOf(me, PetsUncharted)) / 100;
    moor.sp = uint16_t(moor.sp + m.sp);
    moor.beaten.push_back(cell);
    return m;
}

bool finish(Account& me, const BattleEnd&) {
    MoorBattle& battle = me.get<MoorBattle>();
    if (!std::exchange(battle.runs, false)) return false;
    // Monsters that the player has paid to pass during the battle aren't there any more.
    const bool areThere = foesAt(me.get<Moor>(), battle.cell) == battle.foes;
    if (areThere && me.get<Raid>().foes.empty()) {
        me.send(win(me, battle.cell, battle.foes));
        sync(me, Sync::Changed);
    } else {
        Result lost{};
        if (battle.foes == Foes::Boss) lost.kind = Result::Boss;
        me.send(lost);
    }
    return true;
}

void pass(Account& me) {  // message 3811: wins against the monsters of the last battle, for sparks
    Moor& moor = me.get<Moor>();
    joinSeason(moor);
    const int cell = me.get<MoorBattle>().cell;
    MSG_RESP_UNCHARTED_BATTLE_FORCE m{.result = UnchartedRefused};
    if (!hasEnded(moor) && moor.passes && foesAt(moor, cell) == Foes::Monsters &&
        pay(me, Sparks, groupOf(moor).KillGem)) {
        --moor.passes;
        const Result won = win(me, cell, Foes::Monsters);
        m.result = UnchartedDone;
        m.score = won.score;
        m.sp = won.sp;
    }
    me.send(m);
    if (m.result == UnchartedDone) sync(me, Sync::Changed);
}

// --- Score and stamina

void sendReward(Account& me, const MSG_REQUEST_UNCHARTED_SEASON_REWARD&) {  // message 3815
    const uint32_t score = std::exchange(me.get<Moor>().lastScore, 0u);
    if (!score) return;
    MSG_RESP_UNCHARTED_SEASON_REWARD m{};
    m.score = score;
    m.rank = 1 + RichScore / (score + 1);  // the place is only estimated
    for (const SeasonReward& reward : unchartedTables().GetSectionReward(score)) {
        if (m.count == std::size(m.rewards) || !reward.goods().type) break;
        m.rewards[m.count++] = {.type = reward.type, .amount = reward.amount};
        give(me, reward.goods());
    }
    me.send(m);
}

std::vector<Points> ranks(Account& me) {
    std::vector<Points> all{{me.userId, int32_t(me.get<Moor>().score)}};
    constexpr int32_t ahead = 170;  // how much better each simulated player is than the one before
    int32_t score = 0;
    for (const PlayerStart& simulated : World::simulatedPlayers()) {
        score += ahead;
        all.push_back({simulated.userId, score});
    }
    return all;
}

void regainStamina(Account& me) {
    Moor& moor = me.get<Moor>();
    if (moor.nextSp && regain(moor.sp, rules().AfLim, moor.nextSp, Refill)) sync(me, Sync::OnlySp);
}

void useSnacks(Account& me, int snacks) {
    const int stamina = tables().GetItemDBInfo(TrailSnack)->Data;  // of each snack
    me.get<Moor>().sp = uint16_t(std::min(me.get<Moor>().sp + snacks * stamina, rules().AfLim));
    sync(me, Sync::OnlySp);
}

}  // namespace

void InstallUncharted() {
    whenUsed(TrailSnack, useSnacks);
    beforeNextBattle([](Account& me) { me.get<MoorBattle>().runs = false; });
    onBattleEnd(finish);
    onlyWhile([](Account& me) { return hasReached(me, rules().MightLim); },
              {numberOf<MSG_REQUEST_UNCHARTED_MOVE>, numberOf<MSG_REQUEST_UNCHARTED_BATTLE>});
    on(sendInfo);
    on(move);
    on(sendMonsters);
    on(fight);
    on(UnchartedBattleForce, pass);
    on(sendReward);
    onRanking(RankUncharted, ranks);
    eachStep(regainStamina);
}

}  // namespace sample
