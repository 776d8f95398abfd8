// The uncharted lands on the server: the player's floor, the monsters on it, and his score in the season.
#include <algorithm>

#include "Classes/Data/ItemKinds.h"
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
constexpr int Week = 7 * Day, Maps = 3, Bosses = 3;
constexpr uint8_t FreeResets = 2, Monsters = 6, NoCell = 255;
constexpr uint32_t RichScore = 3000;  // a good score, with which the game compares the player's

struct Moor {
    int32_t floor = 1;
    uint16_t sp = 60;  // stamina, which steps and battles take
    double nextSp = 0;
    int cell = 0;                       // where the player is
    std::vector<int32_t> beaten;        // cells where he has won
    uint8_t resets = FreeResets;        // how often he may still begin a floor anew for free
    uint8_t passes = 3;                 // how many lost battles he may still win on this floor by paying
    uint32_t score = 0, lastScore = 0;  // `lastScore`: of his last season, until its reward is collected
    int64_t season = 0;
    bool bossRewarded = false;
    auto fields() {
        return std::tie(floor, sp, nextSp, cell, beaten, resets, passes, score, lastScore, season,
                        bossRewarded);
    }
};

// What fights on a cell.
enum class Foes { None, Monsters, Boss };

struct MoorBattle {
    bool runs = false;
    Foes foes = Foes::None;
    int cell = 0;
    auto fields() { return std::tie(); }  // not saved
};

using Sync = MSG_RESP_UNCHARTED_SYNC_MAPINFO;
using Result = MSG_RESP_UNCHARTED_BATTLE_RESULT;

StaticDB_Uncharted& unchartedTables() {
    static StaticDB_Uncharted& all = readAll<StaticDB_Uncharted>();
    return all;
}
const UnchartedSettings& rules() { return *unchartedTables().GetMightLim(); }

// The maps take turns from floor to floor, and so do the bosses. The `T_UNC_GROUP` changes every two floors;
// from the ninth floor on it is the last one.
uint16_t mapOf(const Moor& moor) { return uint16_t(1 + (moor.floor - 1) % Maps); }
uint8_t groupOf(const Moor& moor) { return uint8_t(std::clamp((moor.floor + 1) / 2, 1, 5)); }

// The cells with monsters: some of the plain ones outside the first ring. The boss is on the last of them.
std::vector<int> monsterCells(const Moor& moor) {
    constexpr int near = 9, far = 49;
    std::vector<int> plain;
    for (const auto& [cell, plot] : *unchartedTables().GetMap(mapOf(moor)))
        if (plot.Type == PlainPlot && plot.ImgId && cell >= near && cell < far) plain.push_back(cell);
    std::vector<int> chosen;
    const size_t step = std::max<size_t>(plain.size() / (Monsters + 1), 1);
    for (size_t i = step - 1; i < plain.size() && chosen.size() <= Monsters; i += step)
        chosen.push_back(plain[i]);
    return chosen;
}
bool isBeaten(const Moor& moor, int cell) {
    return std::find(moor.beaten.begin(), moor.beaten.end(), cell) != moor.beaten.end();
}
// Returns who is still on this cell.
Foes foesAt(const Moor& moor, int cell) {
    const std::vector<int> cells = monsterCells(moor);
    if (!std::ranges::count(cells, cell) || isBeaten(moor, cell)) return Foes::None;
    return cell == cells.back() ? Foes::Boss : Foes::Monsters;
}

UnchartedMap mapRecord(const Moor& moor) {
    constexpr const char* names[] = {"The Bog Campers", "The Fog Choir", "Lost Ramblers"};
    UnchartedMap map{};
    map.map = mapOf(moor);
    map.group = groupOf(moor);
    map.heroCell = uint8_t(moor.cell);
    map.boss = uint8_t(1 + (moor.floor - 1) % Bosses);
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

int64_t presentSeason() { return engine::Time::calendar() / Week; }
uint32_t seasonLeft() { return uint32_t(Week - engine::Time::calendar() % Week); }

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

// `kind`: a `Sync` or an `UnchartedMove`, which have the same numbers for all moves.
static_assert(int(Sync::Moved) == int(UnchartedWalks) && int(Sync::NextFloor) == int(UnchartedDown) &&
              int(Sync::FreeReset) == int(UnchartedFree) && int(Sync::PaidReset) == int(UnchartedPaid));
void sync(Account& me, uint8_t kind) {
    const Moor& moor = me.get<Moor>();
    Sync m{};
    describe(moor, m);
    m.kind = decltype(m.kind)(kind);
    me.send(m);
}

bool spend(Moor& moor, int sp) {
    if (moor.sp < sp) return false;
    moor.sp = uint16_t(moor.sp - sp);
    if (moor.nextSp < now()) moor.nextSp = now() + seconds(Refill);
    return true;
}

// --- Moves

bool changeFloor(Account& me, uint8_t kind) {
    Moor& moor = me.get<Moor>();
    if (kind == UnchartedDown) {
        const T_UNC_PLOT& plot = unchartedTables().GetMap(mapOf(moor))->at(uint16_t(moor.cell));
        if (plot.Type != ExitPlot || moor.floor >= rules().MaxNum) return false;
        ++moor.floor;
        moor.bossRewarded = false;
    } else if (kind == UnchartedFree) {
        if (!moor.resets) return false;
        --moor.resets;
    } else if (!pay(me, Sparks, rules().PayRefreshPrice)) {
        return false;
    }
    moor.cell = 0;
    moor.beaten.clear();
    me.get<MoorBattle>() = {};  // `pass` can't win an earlier battle any more
    moor.passes = uint8_t(rules().SpikeMax);
    return true;
}

void move(Account& me, const MSG_REQUEST_UNCHARTED_MOVE& request) {  // message 3802
    Moor& moor = me.get<Moor>();
    joinSeason(moor);
    const bool walks = request.kind == UnchartedWalks, ended = hasEnded(moor);
    const auto walk = [&] {
        return unchartedTables().GetMap(mapOf(moor))->contains(request.cell) &&
               request.steps >= PuzzleMapRegion::leastSteps(moor.cell, request.cell) &&
               spend(moor, request.steps * rules().MovAf);
    };
    const bool may = !ended && (walks ? walk() : changeFloor(me, request.kind));
    if (may && walks) moor.cell = request.cell;
    MSG_RESP_UNCHARTED_REFRESH m{};
    m.result = may ? UnchartedDone : ended ? UnchartedOver : UnchartedRefused;
    m.kind = request.kind;
    m.sp = moor.sp;
    m.cell = uint8_t(moor.cell);
    me.send(m);
    if (may) sync(me, request.kind);
}

// --- Battles

// The rewards for a victory over monsters. Those for a victory over a boss are in the tables.
constexpr uint8_t MonstersSp = 1;
uint16_t scoreForMonsters(const Moor& moor) { return uint16_t(10 * moor.floor); }

UnchartedMonsters monstersAt(const Moor& moor, int cell) {
    constexpr uint16_t kinds[] = {OldBodkin, SomebodyElse, TamParcel, MartaRye, GrannyThistle};
    constexpr int bytes = 704, most = 5;
    UnchartedMonsters m{};
    m.head.length = bytes;
    m.isThere = 1;
    m.score = scoreForMonsters(moor);
    m.sp = MonstersSp;
    const int count = std::min(2 + unchartedTables().GetPlotArea(cell), most);
    for (int i = 0; i < count; ++i) {
        auto& monster = m.monsters[m.count++];
        monster.id = int16_t(i + 1);
        monster.kind = kinds[size_t(cell + i) % std::size(kinds)];
        monster.level = uint8_t(std::min(6 + 4 * moor.floor, 60));
        monster.position = uint8_t(2 * i + 1);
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

Lair lairOn(const Moor& moor) {
    constexpr uint8_t platform = 4;
    const UnchartedMap map = mapRecord(moor);
    const T_UNC_GROUP& group = *unchartedTables().GetGroupInfo(map.group);
    Lair lair{.map = ::Maps::FogRoad, .bosses = {}, .isGuarded = true};
    for (const T_UNC_BOSS_HERO& spot : unchartedTables().GetBossInfo(map.boss)->heroes)
        lair.bosses.push_back({.hero = {.kind = spot.hero,
                                        .id = int32_t(lair.bosses.size() + 1),
                                        .level = group.heroLevel,
                                        .skillLevel = group.skillLevel,
                                        .talent = spot.talent},
                               .x = uint16_t(spot.x),
                               .y = uint16_t(spot.y),
                               .platform = platform,
                               .hp = 0,
                               .maxHP = 0,
                               .attack = grown(moor, rules().AddAttBoss),
                               .health = grown(moor, rules().AddHpBoss)});
    return lair;
}

// Puts a hero at a position of the battle's map. If there is no such position, he is left out.
void stand(std::vector<HeroSpec>& side, HeroSpec hero, const SceneStage& stage, int position) {
    const T_Positon* cell = unchartedTables().GetBattlePosition(uint8_t(position));
    if (!cell) return;
    const battle::Point at = stage.GetMapPositionByCell(int(cell->PosX), int(cell->PosY), true);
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
    constexpr int longest = 181;  // seconds
    const Moor& moor = me.get<Moor>();
    return UnseenFight{.mode = StateUnchartedMonster,
                       .seed = me.get<Raid>().seed,
                       .seconds = longest,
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
    for (const Lair::Boss& boss : lair.bosses) me.get<Raid>().foes[boss.hero.id] = true;
    sendChosenHeroes(me);
    attackLair(me, lair, StateUnchartedBoss, {});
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
    const bool boss = request.kind == Answer::Boss;
    const bool isThere =
        moor.cell == request.cell && foesAt(moor, request.cell) == (boss ? Foes::Boss : Foes::Monsters);
    Answer m{.result = UnchartedRefused, .kind = boss ? Answer::Boss : Answer::Monsters};
    if (hasEnded(moor)) {
        m.result = UnchartedOver;
    } else if (isThere && spend(moor, boss ? rules().AccBossAf : rules().AccAf)) {
        m.result = UnchartedDone;
        if (boss)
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
        m.score = unchartedTables().GetGroupInfo(groupOf(moor))->BossInt;
    } else {
        m.score = scoreForMonsters(moor);
        m.sp = MonstersSp;
    }
    moor.score += m.score * (100 + habitOf(me, PetsUncharted)) / 100;
    moor.sp = uint16_t(moor.sp + m.sp);
    moor.beaten.push_back(cell);
    if (foes != Foes::Boss) return m;
    const ItemInfo* gift = unchartedTables().GetBossReward(groupOf(moor), uint16_t(moor.floor));
    if (gift && !std::exchange(moor.bossRewarded, true)) {
        m.item = gift->id;
        m.count = gift->count;
        put(me, gift->id, gift->count);
    }
    return m;
}

bool finish(Account& me, const BattleEnd&) {
    MoorBattle& battle = me.get<MoorBattle>();
    if (!std::exchange(battle.runs, false)) return false;
    // Monsters that the player has paid to pass during the battle aren't there any more.
    const bool isThere = foesAt(me.get<Moor>(), battle.cell) == battle.foes;
    if (isThere && me.get<Raid>().foes.empty()) {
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
        pay(me, Sparks, unchartedTables().GetGroupInfo(groupOf(moor))->KillGem)) {
        --moor.passes;
        const Result won = win(me, cell, Foes::Monsters);
        m.result = UnchartedDone;
        m.score = won.score;
        m.sp = won.sp;
    }
    me.send(m);
    if (m.result == UnchartedDone) sync(me, Sync::Changed);
}

// --- Seasons

void sendReward(Account& me, const MSG_REQUEST_UNCHARTED_SEASON_REWARD&) {  // message 3815
    const uint32_t score = std::exchange(me.get<Moor>().lastScore, 0u);
    if (!score) return;
    MSG_RESP_UNCHARTED_SEASON_REWARD m{};
    m.score = score;
    m.rank = 1 + RichScore / (score + 1);
    for (const SeasonReward& reward : unchartedTables().GetSectionReward(score)) {
        if (m.count == std::size(m.rewards) || !reward.goods().type) break;
        m.rewards[m.count++] = {reward.type, 0, reward.amount};
        give(me, reward.goods());
    }
    me.send(m);
}

std::vector<Points> ranks(Account& me) {
    std::vector<Points> all{{me.userId, int32_t(me.get<Moor>().score)}};
    constexpr int32_t ahead = 170;  // how much better each simulated player is than the one before
    int32_t score = 0;
    for (const PlayerStart& simulated : World::simulatedPlayers())
        all.push_back({simulated.userId, score += ahead});
    return all;
}

void work(Account& me) {
    Moor& moor = me.get<Moor>();
    if (moor.nextSp && regain(moor.sp, rules().AfLim, moor.nextSp, Refill)) sync(me, Sync::OnlySp);
}

void useSnacks(Account& me, int snacks) {
    constexpr int stamina = 20;  // for each snack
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
    eachStep(work);
}

}  // namespace sample
