#include "Classes/UI/Battle/BattleLook.h"

#include <array>

#include "Classes/Data/GameStates.h"

namespace {

// Row n is how the battle screen looks in state n.
constexpr auto looks = [] {
    std::array<BattleLook, game_states::table.size()> all;
    all.fill(BattleLook());  // with all{}, g++ 12 forgets the defaults of rows that are changed below
    // Only heroes fight, and the screen shows neither damage nor stores.
    const auto heroesAlone = [](BattleLook& look) {
        look.ownStores = look.damage = look.robs = look.soldiers = false;
    };
    // The player only watches how the teams fight.
    const auto watched = [](BattleLook& look, EnemyShown enemy) {
        look.beginsAtOnce = true;
        look.ownStores = look.damage = false;
        look.enemy = enemy;
    };

    all[StateRaid].advises = true;
    for (int dungeon : {StateDungeon, StateDungeonHard, StateDungeonElite}) {
        all[size_t(dungeon)].defeatCosts = false;
        all[size_t(dungeon)].advises = true;
        all[size_t(dungeon)].home = "DungenMainFrame";
    }
    all[StateDefence].home = "DefensiveBattleFrame";
    BattleLook& replay = all[StateRaidReplay];
    replay.fast = true;
    replay.ownStores = false;
    replay.enemy = EnemyShown::Nothing;
    replay.home = "EmailFrame";

    BattleLook& league = all[StateLeague];
    league.ownStores = league.soldiers = league.defeatCosts = false;
    league.enemy = EnemyShown::Prize;
    league.spells = SpellsShown::None;
    league.freshHeroes = league.advises = true;

    BattleLook& guildBoss = all[StateGuildBoss];
    heroesAlone(guildBoss);
    guildBoss.enemy = EnemyShown::Nothing;
    guildBoss.spells = SpellsShown::Guild;
    guildBoss.home = "ConsortiaBossFrame";

    BattleLook& guilds = all[StateGuildBattle];
    guilds.ownStores = guilds.robs = guilds.defeatCosts = false;
    guilds.enemy = EnemyShown::Name;
    guilds.spells = SpellsShown::None;

    BattleLook& legion = all[StateWorldBossLegion];
    heroesAlone(legion);
    legion.enemy = EnemyShown::Nothing;
    legion.spells = SpellsShown::WorldBoss;
    legion.freshHeroes = legion.reported = true;

    BattleLook& moorBoss = all[StateUnchartedBoss];
    heroesAlone(moorBoss);
    moorBoss.fast = moorBoss.bosses = true;
    moorBoss.enemy = EnemyShown::Name;
    moorBoss.spells = SpellsShown::None;

    for (int camp : {StateCampDungeon, StateCampBoss}) {
        BattleLook& look = all[size_t(camp)];
        heroesAlone(look);
        look.enemy = EnemyShown::Nothing;
        look.spells = SpellsShown::None;
        look.bosses = camp == StateCampBoss;
    }

    watched(all[StateTeamDungeon], EnemyShown::Name);
    watched(all[StateTeamDefendBattle], EnemyShown::Name);
    watched(all[StateCoopRoom], EnemyShown::Nothing);
    all[StateTeamDungeon].bosses = true;

    BattleLook& friendly = all[StateFriendBattle];
    friendly.ownStores = false;
    friendly.enemy = EnemyShown::Name;
    friendly.advises = true;

    for (int state : {StateDefence, StateHeroInvasion, StateTeamDungeon, StateTeamDefendBattle,
                      StateSandTableBoss, StateWorldBossBattle})
        all[size_t(state)].fast = true;
    return all;
}();

}  // namespace

const BattleLook& battleLook(int state) {
    return looks[state > 0 && state < int(looks.size()) ? size_t(state) : size_t(StateRaid)];
}
