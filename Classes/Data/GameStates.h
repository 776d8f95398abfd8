// Everything that depends on the game state, one row per state. Code asks the row, never the number:
//     if (gameState(state).battle == BattleKind::Scene) …
// Needs nothing but the standard library, so that the battle kernel can read it too. Add your column, and
// fill it here.
#pragma once

#include <array>
#include <cstdint>
#include <string_view>

enum E_Game_State : int32_t {
    StateNone = 0,          // before the first switch
    StateAccountLogin = 1,  // only in the partner's edition
    StateLogin = 2,
    StateLoading = 3,
    StateMainCity = 4,
    StateVisit = 6,  // another player's base
    StateRaid = 7,
    StateRaidReplay = 8,
    StateDungeon = 9,
    StateGuildBoss = 10,
    StateArena = 11,
    StateRacingSetup = 12,
    StateArenaReplay = 13,
    StateUpdate = 15,  // files or packages
    StateDefence = 17,
    StateFriendRacing = 18,
    StateLayoutEdit = 19,
    StateHeroInvasion = 20,
    StateLeague = 21,
    StateFlame = 22,
    StateTeamDungeon = 23,
    StateSandTableMonster = 24,
    StateSandTable = 25,
    StateSandTablePlayer = 26,
    StateDungeonHard = 27,  // dungeon kinds 2 to 5
    StateSandTableBoss = 28,
    StateTeamDefend = 29,
    StateTeamDefendGuard = 30,
    StateTeamDefendTabs = 31,
    StateTeamDefendBattle = 32,
    StateBestOfThree = 33,
    StateGuildBattle = 34,
    StateTerritory = 35,
    StateTerritoryWatch = 36,
    StateWorldBossBattle = 37,
    StateWorldBossMap = 38,
    StateWorldBossLegion = 39,
    StateGuildDomain = 40,
    StateChampionship = 41,
    StateChampionshipLineup = 42,
    StateDungeonElite = 43,  // dungeon kinds from 6
    StateUnchartedMonster = 44,
    StateUnchartedBoss = 45,
    StateUnchartedMap = 46,
    StateCoopRoom = 47,
    StateCampDungeon = 48,
    StateFriendBattle = 50,
    StateCampBoss = 51,
    StateGuildDefend = 52,
};

// One scene of each kind exists at a time.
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
    Territory,  // and championship
    WorldBoss,
    Guild,
};

// Who owns a map and what stands on it. The numbers are the owners' kinds.
enum class OwnerKind : int32_t {
    None = 0,
    Main = 1,
    Chosen = 2,
    Dungeon = 3,
    Edit = 4,
    SandTable = 5,
    Watch = 6,
    WorldBoss = 7,
    Guild = 8,
    Uncharted = 9,
};

enum class BattleKind : uint8_t {
    None,
    Scene,   // on a base or map, stepped by the battle processor
    Arena,   // stepped by the arena processor
    Replay,  // stepped by the replay player
};

// Numbers of the sound table. A scene skin brings its own music, or Home.
enum class Music : uint16_t { Keep = 0, Home = 1, Battle = 148, Loading = 149, SceneSkin = 0xffff };

struct GameStateInfo {
    E_Game_State state;
    std::string_view name = {};

    SceneKind stage = SceneKind::None;  // whose map is put on the stage on entering
    SceneKind scene = SceneKind::Home;  // which scene counts as the current one meanwhile
    uint8_t map = 0;                    // for a scene that is made on entering
    Music music = Music::Keep;
    bool clearsStage = false;  // takes the old map off without putting one there
    bool endsInterlude = false;
    bool enteredEarly = false;  // the scene's set-up already sees the new state
    bool hidesDefence = false;  // the defence ranges fade out on entering

    BattleKind battle = BattleKind::None;
    OwnerKind enemy = OwnerKind::Chosen;  // the defending side's model
    OwnerKind ticks = OwnerKind::None;    // gets its update once a second
    bool clearsFestivalItems = false;     // a new battle: the festival's items for it start anew
    bool playerDefends = false;           // the enemy attacks: camps are shown the other way round
    bool ownCorpses = true;

    bool pushed = false;     // stands on the state that it was entered from, and leads back to it
    bool wantsGuide = true;  // the tutorial and the notices may speak up after entering
};

namespace game_states {

using enum SceneKind;

// Most battles share these; a row then says what is different.
constexpr GameStateInfo fight(E_Game_State state, std::string_view name, OwnerKind enemy) {
    GameStateInfo row{state, name};
    row.stage = row.scene = SceneKind::Battle;
    row.music = Music::Battle;
    row.endsInterlude = row.clearsFestivalItems = true;
    row.battle = BattleKind::Scene;
    row.enemy = row.ticks = enemy;
    return row;
}

constexpr GameStateInfo heroFight(E_Game_State state, std::string_view name, OwnerKind enemy, uint8_t map) {
    GameStateInfo row = fight(state, name, enemy);
    row.stage = row.scene = SceneKind::HeroBattle;
    row.map = map;
    row.clearsFestivalItems = false;
    return row;
}

constexpr GameStateInfo arena(E_Game_State state, std::string_view name, BattleKind battle) {
    GameStateInfo row{state, name};
    row.stage = row.scene = SceneKind::Arena;
    row.map = 6;
    row.music = Music::Battle;
    row.endsInterlude = row.clearsFestivalItems = true;
    row.battle = battle;
    row.ownCorpses = battle == BattleKind::None;
    return row;
}

constexpr GameStateInfo with(GameStateInfo row, auto change) {
    change(row);
    return row;
}

constexpr auto onTop = [](GameStateInfo& r) { r.pushed = true; };
constexpr auto early = [](GameStateInfo& r) { r.enteredEarly = true; };
// The player's own base, or one built for the mode, is attacked.
constexpr auto defence = [](GameStateInfo& r) {
    r.enteredEarly = r.hidesDefence = r.playerDefends = true;
    r.endsInterlude = r.clearsFestivalItems = false;
};

constexpr GameStateInfo unused(int state) { return {E_Game_State(state), "unused"}; }

// Row n is state n.
inline constexpr std::array<GameStateInfo, 53> table = {{
    {StateNone, "none"},
    {.state = StateAccountLogin, .name = "account login", .wantsGuide = false},
    {.state = StateLogin, .name = "login", .wantsGuide = false},
    {.state = StateLoading, .name = "loading", .music = Music::Loading, .wantsGuide = false},
    {.state = StateMainCity, .name = "main city", .stage = Home, .music = Music::SceneSkin},
    {.state = E_Game_State(5), .name = "unused", .wantsGuide = false},
    {.state = StateVisit,
     .name = "visit",
     .stage = SceneKind::Battle,
     .scene = SceneKind::Battle,
     .music = Music::Battle,
     .enteredEarly = true,
     .hidesDefence = true,
     .pushed = true},
    with(fight(StateRaid, "raid", OwnerKind::Chosen), early),
    with(fight(StateRaidReplay, "raid replay", OwnerKind::Chosen),
         [](auto& r) { r.enteredEarly = true, r.battle = BattleKind::Replay; }),
    fight(StateDungeon, "dungeon", OwnerKind::Dungeon),
    with(fight(StateGuildBoss, "guild boss", OwnerKind::Dungeon), onTop),
    arena(StateArena, "arena", BattleKind::Arena),
    with(arena(StateRacingSetup, "racing set-up", BattleKind::None), [](auto& r) { r.scene = Home; }),
    arena(StateArenaReplay, "arena replay", BattleKind::Replay),
    {.state = E_Game_State(14), .name = "unused", .wantsGuide = false},
    {.state = StateUpdate, .name = "update", .clearsStage = true, .wantsGuide = false},
    unused(16),
    with(fight(StateDefence, "defensive battle", OwnerKind::Chosen), defence),
    with(arena(StateFriendRacing, "friend racing", BattleKind::Arena),
         [](auto& r) { r.clearsFestivalItems = false; }),
    {.state = StateLayoutEdit,
     .name = "layout editor",
     .stage = LayoutEdit,
     .scene = LayoutEdit,
     .music = Music::SceneSkin,
     .ticks = OwnerKind::Edit},
    with(fight(StateHeroInvasion, "hero invasion", OwnerKind::Chosen), defence),
    with(fight(StateLeague, "league", OwnerKind::Chosen), early),
    with(heroFight(StateFlame, "flame", OwnerKind::Chosen, 8),
         [](auto& r) { r.pushed = true, r.ticks = OwnerKind::None; }),
    with(fight(StateTeamDungeon, "team dungeon", OwnerKind::Dungeon), onTop),
    heroFight(StateSandTableMonster, "sand table monster", OwnerKind::Dungeon, 8),
    {.state = StateSandTable,
     .name = "sand table",
     .stage = SandTable,
     .scene = SandTable,
     .map = 9,
     .music = Music::Home,
     .ticks = OwnerKind::SandTable},
    heroFight(StateSandTablePlayer, "sand table player", OwnerKind::Dungeon, 11),
    fight(StateDungeonHard, "hard dungeon", OwnerKind::Dungeon),
    heroFight(StateSandTableBoss, "sand table boss", OwnerKind::Dungeon, 14),
    {.state = StateTeamDefend, .name = "team defend", .clearsStage = true, .pushed = true},
    {.state = StateTeamDefendGuard, .name = "team defend guard", .stage = Guard},
    {.state = StateTeamDefendTabs, .name = "team defend tabs", .stage = TeamRoom, .map = 13, .pushed = true},
    with(fight(StateTeamDefendBattle, "team defend battle", OwnerKind::Chosen),
         [](auto& r) { r.pushed = r.playerDefends = true; }),
    heroFight(StateBestOfThree, "best of three", OwnerKind::Dungeon, 15),
    with(fight(StateGuildBattle, "guild battle", OwnerKind::Chosen),
         [](auto& r) { r.pushed = r.enteredEarly = true; }),
    {.state = StateTerritory,
     .name = "territory",
     .stage = Territory,
     .scene = Territory,
     .map = 16,
     .music = Music::Battle,
     .endsInterlude = true,
     .pushed = true},
    {.state = StateTerritoryWatch,
     .name = "territory watch",
     .stage = Territory,
     .scene = Territory,
     .map = 16,
     .music = Music::Battle,
     .battle = BattleKind::Scene,
     .enemy = OwnerKind::Watch,
     .ticks = OwnerKind::Watch,
     .pushed = true},
    with(fight(StateWorldBossBattle, "world boss battle", OwnerKind::WorldBoss),
         [](auto& r) { defence(r), r.ticks = OwnerKind::None; }),
    {.state = StateWorldBossMap,
     .name = "world boss map",
     .stage = WorldBoss,
     .scene = WorldBoss,
     .music = Music::Battle,
     .endsInterlude = true},
    with(fight(StateWorldBossLegion, "world boss legion", OwnerKind::Dungeon),
         [](auto& r) { r.enemy = OwnerKind::Chosen; }),
    {.state = StateGuildDomain,
     .name = "guild domain",
     .stage = Guild,
     .scene = Guild,
     .map = 18,
     .music = Music::Home,
     .ticks = OwnerKind::Guild},
    {.state = StateChampionship,
     .name = "championship",
     .stage = Territory,
     .scene = Territory,
     .map = 16,
     .music = Music::Battle,
     .battle = BattleKind::Scene,
     .enemy = OwnerKind::Watch,
     .ticks = OwnerKind::Watch,
     .ownCorpses = false},
    {.state = StateChampionshipLineup,
     .name = "championship line-up",
     .stage = Territory,
     .scene = Territory,
     .map = 16,
     .music = Music::Battle},
    fight(StateDungeonElite, "elite dungeon", OwnerKind::Dungeon),
    with(heroFight(StateUnchartedMonster, "uncharted monster", OwnerKind::Dungeon, 8),
         [](auto& r) { r.endsInterlude = false; }),
    fight(StateUnchartedBoss, "uncharted boss", OwnerKind::Dungeon),
    {.state = StateUnchartedMap,
     .name = "uncharted lands",
     .stage = Uncharted,
     .scene = Uncharted,
     .map = 26,
     .music = Music::SceneSkin,
     .ticks = OwnerKind::Uncharted},
    with(fight(StateCoopRoom, "co-op room", OwnerKind::Dungeon), onTop),
    fight(StateCampDungeon, "camp dungeon", OwnerKind::Dungeon),
    unused(49),
    fight(StateFriendBattle, "friend battle", OwnerKind::Chosen),
    fight(StateCampBoss, "camp boss", OwnerKind::Dungeon),
    with(fight(StateGuildDefend, "guild defend", OwnerKind::Chosen),
         [](auto& r) { r.pushed = r.playerDefends = true; }),
}};

static_assert([] {
    for (int i = 0; i < int(table.size()); ++i)
        if (table[size_t(i)].state != i) return false;
    return true;
}());

}  // namespace game_states

// The row of a state; that of "none" for a number outside the table.
constexpr const GameStateInfo& gameState(int state) {
    return game_states::table[state > 0 && state < int(game_states::table.size()) ? size_t(state) : 0];
}
