// What depends on the game state, in a table with one row for each state. Don't compare numbers of states,
// but read the row:
//     if (gameState(state).battle == BattleKind::Scene) …
// To add a property, add a field to `GameStateInfo`, and set it in the rows of `table`. To add a state, add a
// number before `StateCount`, and a row at the end of `table`. This header includes only the standard
// library, since the battle kernel uses it, too.
#pragma once

#include <array>
#include <cstdint>
#include <string_view>

enum E_Game_State : int32_t {
    StateNone = 0,          // before the first state is entered
    StateAccountLogin = 1,  // nothing enters it at present
    StateLogin = 2,
    StateLoading = 3,
    StateMainCity = 4,
    StateVisit = 6,  // another player's base
    StateRaid = 7,
    StateRaidReplay = 8,
    StateDungeon = 9,
    StateGuildBoss = 10,
    StateArena = 11,        // a race on the Contest Green
    StateRacingSetup = 12,  // the player places the heroes who defend his place in the races
    StateArenaReplay = 13,
    StateUpdate = 15,   // downloads files or a new version
    StateDefence = 17,  // Grumbles attack the player's town
    StateFriendRacing = 18,
    StateLayoutEdit = 19,
    StateHeroInvasion = 20,  // heroes attack the player's town
    StateLeague = 21,
    StateFlame = 22,  // heroes fight for the fire of a guild's flame
    StateTeamDungeon = 23,
    StateSandTableMonster = 24,
    StateSandTable = 25,
    StateSandTablePlayer = 26,  // against another player's heroes
    StateDungeonHard = 27,      // for `T_DungenInfo::Hard` and `Harder`
    StateSandTableBoss = 28,
    StateTeamDefend = 29,       // the player chooses a stage of team defence
    StateTeamDefendGuard = 30,  // the player plans his base for team defence
    StateTeamDefendTabs = 31,   // the room where the team meets
    StateTeamDefendBattle = 32,
    StateBestOfThree = 33,
    StateGuildBattle = 34,      // an attack on a town of another guild
    StateTerritory = 35,        // the player's line-up for the guilds' war over territories
    StateTerritoryWatch = 36,   // a battle of the guilds' war, which the player only watches
    StateWorldBossBattle = 37,  // the boss's legion attacks the town that the player has laid out
    StateWorldBossMap = 38,     // the player lays out the town that the legion will attack
    StateWorldBossLegion = 39,  // the player attacks the legion's leader
    StateGuildDomain = 40,
    StateChampionship = 41,  // a battle that the player only watches
    StateChampionshipLineup = 42,
    StateDungeonElite = 43,  // for `T_DungenInfo::Elite`
    StateUnchartedMonster = 44,
    StateUnchartedBoss = 45,
    StateUnchartedMap = 46,
    StateCoopRoom = 47,  // a battle of two players as a team
    StateCampDungeon = 48,
    StateFriendBattle = 50,
    StateCampBoss = 51,
    StateGuildDefend = 52,  // Grumbles attack the guild's domain
    StateCount
};

// Maps whose ids are used in code.
namespace Maps {
enum : int {
    None = 0,
    FogRoad = 5,
    FairRing = 6,
    HomeHill = 7,
    Orchard = 8,
    SandTable = 9,
    LanternHarbour = 11,
    HarvestField = 12,
    Allotments = 13,
    FrozenPass = 14,
    OpenAirStage = 15,
    TwoCamps = 16,
    ClubHill = 18,
    Moor = 26,
    GuardiansSteps = 32,
};
}

// Kinds of scenes. Only one scene of each kind exists at a time.
enum class SceneKind : uint8_t {
    None,
    Home,
    Battle,
    Arena,
    LayoutEdit,
    HeroBattle,
    SandTable,
    Uncharted,
    Guard,
    TeamRoom,
    Territory,  // also for the championship
    WorldBoss,
    Guild,
};

// The kinds of owners: an owner is the player, enemy or guild whose buildings and units are on a map.
enum class OwnerKind : int32_t {
    None = 0,
    Main = 1,     // the player
    Chosen = 2,   // mostly another player, whose town is visited or fought
    Dungeon = 3,  // monsters, or another player's heroes
    Edit = 4,     // the town in the layout editor
    SandTable = 5,
    Watch = 6,      // both sides of a battle that is only watched
    WorldBoss = 7,  // the player's town against the world boss
    Guild = 8,
    Uncharted = 9,
    Plan = 10,  // the player's plan for team defence
    Count
};

enum class BattleKind : uint8_t {
    None,
    Scene,   // on a town or another map, calculated by SceneBattleProcessor
    Arena,   // calculated by the arena processor
    Replay,  // a video, shown by the replay player
};

// When a battle on a map ends. "Units" are living soldiers and heroes. Heroes who count as buildings are
// among the buildings.
enum class BattleEnd : uint8_t {
    ByMode,            // the mode ends the battle itself
    NoBuildings,       // the defender has no buildings left
    OneSideGone,       // attacker or defender has no units left
    NoDefenders,       // the defender has no units left
    NothingStands,     // the defender has neither buildings nor units left
    NoBuildingsWaves,  // as NoBuildings, or when all waves have come and no attacker is left
    NothingStandsWaves,
};

// What requests the result when a battle has ended: the attacking player, the screen that shows the battle
// (`Watch`), or the flame's screen.
enum class BattleFinish : uint8_t { Attack, Watch, Flame };

// Which of his heroes the player can send into a battle.
enum class BattleHeroes : uint8_t {
    Listed,           // only the heroes that the server has sent for this battle
    ListedOrDungeon,  // as `Listed`, but all heroes if the enemy's user id is 0, as in practice battles
    All,
};

// Rules of the battle kernel for battles on a map.
struct BattleRules {
    BattleEnd end = BattleEnd::ByMode;
    BattleFinish finish = BattleFinish::Attack;
    // Whether the power of this side's heroes affects how much damage varies.
    bool attackerPower = true, defenderPower = true;
    bool countsLosses = true;
    // If a defender dies a second time, the mode doesn't check whether the battle is over.
    bool defendersReturn = false;
    bool showsDamage = false;        // shows the destroyed percentage and the stars during the battle
    uint8_t heroHealth = 1;          // factor for the HP of all heroes
    uint8_t attackerHeroHealth = 1;  // a further factor for the attacker's heroes
    uint8_t buildingHealth = 0;      // how often a building's HP bonus (`Hp_Amplification`) is added
    uint8_t maxSameBuffs = 0;        // how many buffs of one family a unit can have at a time; 0: any number
    bool league = false;             // attacking heroes get a bonus from the player's rank
    bool bossReturns = false;        // whether the boss's deaths are counted
};

// Music by its number in the sound table. `SceneSkin` is the music of the town's skin, or `Home` if it has
// none.
enum class Music : uint16_t { Keep = 0, Home = 1, Battle = 148, Loading = 149, SceneSkin = 0xffff };

struct GameStateInfo {
    E_Game_State state;
    std::string_view name = {};  // for developers

    SceneKind stage = SceneKind::None;  // the scene whose map is shown when the state is entered
    SceneKind scene = SceneKind::Home;  // the scene that SceneManager::GetCurScene returns in this state
    uint8_t map = Maps::None;           // for scenes that are created when the state is entered
    Music music = Music::Keep;
    bool clearsStage = false;   // removes the map that was shown, without showing another
    bool endsLoading = false;   // closes the loading screen when the state is entered
    bool enteredEarly = false;  // the state is already set while its scene is prepared
    bool hidesDefence = false;  // hides the ranges of defence buildings when the state is entered

    BattleKind battle = BattleKind::None;
    OwnerKind enemy = OwnerKind::Chosen;  // the owner of the defending side
    OwnerKind ticks = OwnerKind::None;    // the owner whose `update` is called once a second
    bool clearsFestivalItems = false;     // forgets which festival item was found in the last battle
    bool playerDefends = false;           // enemies attack the player's side; false in replays of raids
    bool ownCorpses = true;  // fallen units of the player leave remains on the map, as buildings do
    bool recorded = false;   // the battle can be recorded as a video
    BattleHeroes heroes = BattleHeroes::Listed;
    bool heroesAtHome = true;     // heroes have the ids that they have in their owner's town
    bool heroesNeedRest = false;  // the player's dead heroes need time to recover
    BattleRules rules = {};

    bool pushed = false;     // entered on top of the previous state, to which the player returns afterwards
    bool wantsGuide = true;  // guides and notices can be shown after entering
};

namespace game_states {

using enum SceneKind;

// The properties that most battles share. Rows change what is different.
constexpr GameStateInfo fight(E_Game_State state, std::string_view name, OwnerKind enemy) {
    GameStateInfo row{state, name};
    row.stage = row.scene = SceneKind::Battle;
    row.music = Music::Battle;
    row.endsLoading = row.clearsFestivalItems = true;
    row.battle = BattleKind::Scene;
    row.enemy = row.ticks = enemy;
    row.rules.end = BattleEnd::NoBuildings;
    return row;
}

constexpr GameStateInfo heroFight(E_Game_State state, std::string_view name, OwnerKind enemy, uint8_t map) {
    GameStateInfo row = fight(state, name, enemy);
    row.stage = row.scene = SceneKind::HeroBattle;
    row.map = map;
    row.clearsFestivalItems = row.heroesAtHome = false;
    row.rules = {.end = BattleEnd::OneSideGone, .attackerPower = false, .defenderPower = false};
    return row;
}

constexpr GameStateInfo arena(E_Game_State state, std::string_view name, BattleKind battle) {
    GameStateInfo row{state, name};
    row.stage = row.scene = SceneKind::Arena;
    row.map = Maps::FairRing;
    row.music = Music::Battle;
    row.endsLoading = row.clearsFestivalItems = true;
    row.battle = battle;
    row.ownCorpses = battle == BattleKind::None;
    row.rules.countsLosses = false;
    return row;
}

// Returns the row after these changes, which are applied in their order.
constexpr GameStateInfo with(GameStateInfo row, auto... changes) {
    (changes(row), ...);
    return row;
}

constexpr auto onTop = [](GameStateInfo& r) { r.pushed = true; };
constexpr auto early = [](GameStateInfo& r) { r.enteredEarly = true; };
constexpr auto recorded = [](GameStateInfo& r) { r.recorded = true; };
constexpr auto allHeroes = [](GameStateInfo& r) { r.heroes = BattleHeroes::All; };
constexpr auto freeInDungeons = [](GameStateInfo& r) { r.heroes = BattleHeroes::ListedOrDungeon; };
constexpr auto showsDamage = [](GameStateInfo& r) { r.rules.showsDamage = true; };
constexpr auto tiresHeroes = [](GameStateInfo& r) { r.heroesNeedRest = true; };
constexpr auto atHome = [](GameStateInfo& r) { r.heroesAtHome = true; };
constexpr auto awayFromHome = [](GameStateInfo& r) { r.heroesAtHome = false; };
constexpr auto sameBuffs = [](uint8_t most) {
    return [most](GameStateInfo& r) { r.rules.maxSameBuffs = most; };
};
// Enemies attack the player's town, or one that was made for the mode.
constexpr auto defence = [](GameStateInfo& r) {
    r.enteredEarly = r.hidesDefence = r.playerDefends = true;
    r.endsLoading = r.clearsFestivalItems = false;
    r.rules.attackerPower = false;
};
constexpr auto watchedDefence = [](GameStateInfo& r) {
    defence(r);
    r.heroesNeedRest = true;
    r.rules.finish = BattleFinish::Watch;
    r.rules.defendersReturn = true;
};
// Monsters attack in waves.
constexpr auto waves = [](GameStateInfo& r) {
    r.pushed = r.playerDefends = true;
    r.rules = {.end = BattleEnd::NoBuildingsWaves,
               .attackerPower = false,
               .defenderPower = false,
               .maxSameBuffs = 12};
};

// For battles that the player only watches, between two line-ups.
constexpr BattleRules watchedRules = {
    .end = BattleEnd::OneSideGone, .attackerPower = false, .defenderPower = false, .countsLosses = false};

constexpr GameStateInfo unused(int state) { return {E_Game_State(state), "unused"}; }

// Row n is state n.
inline constexpr std::array<GameStateInfo, StateCount> table = {{
    {StateNone, "none"},
    {.state = StateAccountLogin, .name = "account login", .wantsGuide = false},
    {.state = StateLogin, .name = "login", .wantsGuide = false},
    {.state = StateLoading, .name = "loading", .music = Music::Loading, .wantsGuide = false},
    {.state = StateMainCity, .name = "main city", .stage = Home, .music = Music::SceneSkin},
    unused(5),
    {.state = StateVisit,
     .name = "visit",
     .stage = SceneKind::Battle,
     .scene = SceneKind::Battle,
     .music = Music::Battle,
     .enteredEarly = true,
     .hidesDefence = true,
     .pushed = true},
    with(fight(StateRaid, "raid", OwnerKind::Chosen), early, showsDamage, tiresHeroes, recorded),
    with(fight(StateRaidReplay, "raid replay", OwnerKind::Chosen), early,
         [](auto& r) {
             r.battle = BattleKind::Replay;
             r.rules = {};
         }),
    with(fight(StateDungeon, "dungeon", OwnerKind::Dungeon), showsDamage, freeInDungeons, tiresHeroes),
    with(fight(StateGuildBoss, "guild boss", OwnerKind::Dungeon), onTop),
    with(arena(StateArena, "arena", BattleKind::Arena), recorded),
    with(arena(StateRacingSetup, "racing set-up", BattleKind::None), [](auto& r) { r.scene = Home; }),
    arena(StateArenaReplay, "arena replay", BattleKind::Replay),
    unused(14),
    {.state = StateUpdate, .name = "update", .clearsStage = true, .wantsGuide = false},
    unused(16),
    with(fight(StateDefence, "defensive battle", OwnerKind::Chosen), watchedDefence),
    with(arena(StateFriendRacing, "friend racing", BattleKind::Arena),
         [](auto& r) { r.clearsFestivalItems = false; }),
    {.state = StateLayoutEdit,
     .name = "layout editor",
     .stage = LayoutEdit,
     .scene = LayoutEdit,
     .music = Music::SceneSkin,
     .ticks = OwnerKind::Edit},
    with(fight(StateHeroInvasion, "hero invasion", OwnerKind::Chosen), watchedDefence,
         [](auto& r) { r.rules.attackerHeroHealth = 4; }),
    with(fight(StateLeague, "league", OwnerKind::Chosen), early, showsDamage,
         [](auto& r) {
             r.rules.league = true;
             r.rules.attackerPower = false;
         }),
    with(heroFight(StateFlame, "flame", OwnerKind::Chosen, Maps::Orchard), onTop, allHeroes,
         [](auto& r) {
             r.ticks = OwnerKind::None;
             r.rules.finish = BattleFinish::Flame;
         }),
    with(fight(StateTeamDungeon, "team dungeon", OwnerKind::Dungeon), onTop, showsDamage, awayFromHome,
         allHeroes, sameBuffs(12),
         [](auto& r) {
             r.rules.end = BattleEnd::NothingStands;
             r.rules.attackerPower = false;
         }),
    with(heroFight(StateSandTableMonster, "sand table monster", OwnerKind::Dungeon, Maps::Orchard), atHome,
         sameBuffs(3), [](auto& r) { r.rules.heroHealth = 3; }),
    {.state = StateSandTable,
     .name = "sand table",
     .stage = SandTable,
     .scene = SandTable,
     .map = Maps::SandTable,
     .music = Music::Home,
     .ticks = OwnerKind::SandTable},
    with(heroFight(StateSandTablePlayer, "sand table player", OwnerKind::Dungeon, Maps::LanternHarbour),
         showsDamage, sameBuffs(3), [](auto& r) { r.rules.heroHealth = 3; }),
    with(fight(StateDungeonHard, "hard dungeon", OwnerKind::Dungeon), showsDamage, freeInDungeons,
         tiresHeroes, [](auto& r) { r.rules.buildingHealth = 1; }),
    with(heroFight(StateSandTableBoss, "sand table boss", OwnerKind::Dungeon, Maps::FrozenPass),
         sameBuffs(12)),
    {.state = StateTeamDefend,
     .name = "team defend",
     .music = Music::SceneSkin,
     .clearsStage = true,
     .pushed = true},
    {.state = StateTeamDefendGuard, .name = "team defend guard", .stage = Guard},
    {.state = StateTeamDefendTabs,
     .name = "team defend tabs",
     .stage = TeamRoom,
     .map = Maps::Allotments,
     .pushed = true},
    with(fight(StateTeamDefendBattle, "team defend battle", OwnerKind::Chosen), waves, awayFromHome,
         [](auto& r) { r.rules.finish = BattleFinish::Watch; }),
    with(heroFight(StateBestOfThree, "best of three", OwnerKind::Dungeon, Maps::OpenAirStage), sameBuffs(3)),
    with(fight(StateGuildBattle, "guild battle", OwnerKind::Chosen), onTop, early, showsDamage),
    {.state = StateTerritory,
     .name = "territory",
     .stage = Territory,
     .scene = Territory,
     .map = Maps::TwoCamps,
     .music = Music::Battle,
     .endsLoading = true,
     .pushed = true},
    {.state = StateTerritoryWatch,
     .name = "territory watch",
     .stage = Territory,
     .scene = Territory,
     .map = Maps::TwoCamps,
     .music = Music::Battle,
     .battle = BattleKind::Scene,
     .enemy = OwnerKind::Watch,
     .ticks = OwnerKind::Watch,
     .rules = watchedRules,
     .pushed = true},
    with(fight(StateWorldBossBattle, "world boss battle", OwnerKind::WorldBoss), defence, awayFromHome,
         [](auto& r) {
             r.ticks = OwnerKind::None;
             r.rules.end = BattleEnd::NothingStandsWaves;
             r.rules.defenderPower = false;
             r.rules.attackerHeroHealth = 4;
         }),
    {.state = StateWorldBossMap,
     .name = "world boss map",
     .stage = WorldBoss,
     .scene = WorldBoss,
     .music = Music::Battle,
     .endsLoading = true},
    with(fight(StateWorldBossLegion, "world boss legion", OwnerKind::Dungeon),
         [](auto& r) {
             r.enemy = OwnerKind::Chosen;
             r.rules.attackerPower = false;
             r.rules.bossReturns = true;
         }),
    {.state = StateGuildDomain,
     .name = "guild domain",
     .stage = Guild,
     .scene = Guild,
     .map = Maps::ClubHill,
     .music = Music::Home,
     .ticks = OwnerKind::Guild},
    {.state = StateChampionship,
     .name = "championship",
     .stage = Territory,
     .scene = Territory,
     .map = Maps::TwoCamps,
     .music = Music::Battle,
     .battle = BattleKind::Scene,
     .enemy = OwnerKind::Watch,
     .ticks = OwnerKind::Watch,
     .ownCorpses = false,
     .rules = watchedRules},
    {.state = StateChampionshipLineup,
     .name = "championship line-up",
     .stage = Territory,
     .scene = Territory,
     .map = Maps::TwoCamps,
     .music = Music::Battle},
    with(fight(StateDungeonElite, "elite dungeon", OwnerKind::Dungeon), showsDamage, freeInDungeons,
         tiresHeroes, [](auto& r) { r.rules.buildingHealth = 2; }),
    with(heroFight(StateUnchartedMonster, "uncharted monster", OwnerKind::Dungeon, Maps::Orchard), atHome,
         sameBuffs(3), [](auto& r) { r.endsLoading = false; }),
    with(fight(StateUnchartedBoss, "uncharted boss", OwnerKind::Dungeon),
         [](auto& r) {
             r.rules = {.end = BattleEnd::NoDefenders, .attackerPower = false, .defenderPower = false};
         }),
    {.state = StateUnchartedMap,
     .name = "uncharted lands",
     .stage = Uncharted,
     .scene = Uncharted,
     .map = Maps::Moor,
     .music = Music::SceneSkin,
     .ticks = OwnerKind::Uncharted},
    with(fight(StateCoopRoom, "co-op room", OwnerKind::Dungeon), onTop, awayFromHome, allHeroes,
         [](auto& r) { r.rules = {.attackerPower = false, .defenderPower = false}; }),
    with(fight(StateCampDungeon, "camp dungeon", OwnerKind::Dungeon), freeInDungeons,
         [](auto& r) {
             r.rules = {.end = BattleEnd::NothingStands,
                        .attackerPower = false,
                        .defenderPower = false,
                        .showsDamage = true};
         }),
    unused(49),
    with(fight(StateFriendBattle, "friend battle", OwnerKind::Chosen), showsDamage, recorded),
    fight(StateCampBoss, "camp boss", OwnerKind::Dungeon),
    with(fight(StateGuildDefend, "guild defend", OwnerKind::Chosen), waves),
}};

static_assert(
    [] {
        for (int i = 0; i < StateCount; ++i)
            if (table[size_t(i)].state != i) return false;
        return true;
    }(),
    "a row is missing or at the wrong place");

}  // namespace game_states

// Returns the row of a state, or that of `StateNone` for an unknown number.
constexpr const GameStateInfo& gameState(int state) {
    if (state < 0 || state >= StateCount) state = StateNone;
    return game_states::table[size_t(state)];
}
