// Fights with bosses: the guardians' boss, the guild's, and the world boss with his legion.
#include <cmath>
#include <set>

#include "Classes/Data/UnitKinds.h"
#include "Classes/Net/NetCenter/DungeonsMessages.h"
#include "Classes/Net/NetCenter/GuildBossMessages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "server/WorldBoss.h"
#include "tests/server/Valley.h"

namespace sample {
namespace {

// --- Who may fight

struct BossTeam : Valley {
    // The team has two heroes of one family, and then all others for whom there is room.
    BossTeam() {
        addPlaces(me, 2);
        for (int i = 0; i < 2; ++i) team.heroes[i] = addHero(me, FennRushlight).id;
        for (const Hero& hero : me.get<Heroes>().crew)
            if (hero.id < std::size(team.heroes)) team.heroes[1 + hero.id] = hero.id;
        ask(team);
    }
    MSG_REQUEST_PROTECTOR_LINEUP team{};
    const std::vector<uint8_t>& allowedHeroes = me.get<Raid>().allowedHeroes;
};

TEST_F(BossTeam, only_one_hero_per_family_and_only_the_right_race_can_attack_the_camps_boss) {
    std::set<int> races, families;
    for (int day = 0; day < 2 && races.empty(); ++day, wait(Day)) {
        ask(FaceCampBoss);
        for (uint8_t id : allowedHeroes) {
            const T_HeroInfo* row = tables().GetHeroInfo(me.get<Heroes>().find(id)->kind);
            races.insert(row->Race);
            EXPECT_TRUE(families.insert(row->Mark).second) << int(id);
        }
    }
    EXPECT_EQ(races.size(), 1u);
    ask(AskForCampBoss);
    EXPECT_TRUE(tables().GetCampBossInfo(last<MSG_RESP_CAMP_BOSS_SEASON_INFO>(me).boss));
}

TEST_F(BossTeam, of_two_heroes_of_a_family_only_one_can_land_beside_the_world_boss) {
    constexpr double evening = 19 * Hour;
    wait(Day + evening - std::fmod(now() / 1'000, Day));
    ask(MSG_REQUEST_WORLDBOSS_LEGIONSTART{.kind = LegionLeader});
    MSG_REQUEST_CLIENT_OPERATION landing{.frameCount = 1, .count = 2};
    for (int i = 0; i < 2; ++i) {
        ASSERT_TRUE(std::ranges::count(allowedHeroes, team.heroes[i]));
        landing.operations[i] = {
            .value = uint16_t(team.heroes[i]), .x = 1'400, .y = 2'560, .kind = ClientOperation::HeroDeployed};
    }
    wait(1);
    ask(landing);
    EXPECT_EQ(me.get<Raid>().sent.size(), 1u);
}

// --- Damage that wasn't done

TEST_F(Valley, the_guilds_boss_can_be_hurt_only_by_heroes_who_have_landed) {
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = SoupClub});
    wait(1);
    const auto boss = [&] {
        ask(AskForClubBoss);
        return last<MSG_RESP_CONSORTIABOSSINFOEX>(me);
    };
    const auto strike = [&] {
        const int32_t before = boss().hp[0];
        ask(MSG_REQUEST_ATTACKCONSORTIABOSSHPEX{.damage = {1'000}, .boss = boss().boss, .count = 1});
        return before - boss().hp[0];
    };
    EXPECT_EQ(strike(), 0);
    ask(FightClubBoss);
    wait(10);
    EXPECT_EQ(strike(), 0);
}

TEST_F(Valley, the_world_bosss_legion_can_be_hurt_only_once_and_by_a_real_fight) {
    const MSG_REQUEST_WORLDBOSS_LEGIONATTACKHP blow{.damage = int64_t(1) << 40};
    ask(blow);
    EXPECT_EQ(shareOf(me).legion, 0);
    for (const bool fights : {false, true}) {
        layTownOut();
        ask(MSG_REQUEST_WORLDBOSS_LEGIONSTART{.kind = LegionDefence});
        if (fights)
            lookOn(me);
        else
            wait(180);
        ask(blow);
        EXPECT_EQ(shareOf(me).legion > 0, fights);
        EXPECT_LT(shareOf(me).legion, 200'000);
        EXPECT_EQ(heard<MSG_RESP_WORLDBOSS_LEGIONATTACKRESULT>(), 1);
        ask(blow);
        EXPECT_EQ(heard<MSG_RESP_WORLDBOSS_LEGIONATTACKRESULT>(), 0);
    }
}

// The world boss has to last all day for all players.
TEST_F(Valley, no_player_can_beat_the_world_boss_alone) {
    constexpr double untilEvening = 7 * Hour;  // the time from noon to the evening
    constexpr double most = 0.03;              // the largest part of the boss's HP that a player can destroy
    // Fights, reports too much damage, and returns which part of the boss's HP the server has counted as
    // damage.
    const auto lie = [this](uint8_t kind, const auto& blow) {
        const int activity = kind == LegionLeader ? WBLeader : WBLegion;
        const double before = bossOf(world).done[size_t(activity)];
        layTownOut();
        ask(MSG_REQUEST_WORLDBOSS_LEGIONSTART{.kind = kind});
        lookOn(me);
        ask(blow);
        EXPECT_EQ(heard<MSG_RESP_WORLDBOSS_LEGIONATTACKRESULT>(), 1);
        return (bossOf(world).done[size_t(activity)] - before) / double(ActivityTotals[activity]);
    };
    EXPECT_LT(lie(LegionDefence, MSG_REQUEST_WORLDBOSS_LEGIONATTACKHP{.damage = int64_t(1) << 40}), most);
    wait(untilEvening);
    const MSG_REQUEST_WORLDBOSSLEADERATTACKHP blow{.damage = INT32_MAX, .kills = UINT16_MAX};
    EXPECT_LT(lie(LegionLeader, blow), most);
    EXPECT_EQ(shareOf(me).leader + shareOf(me).kills, 0);  // no hero has landed there
}

// The town that fights the world boss's legion can only have buildings that the player owns, each of them
// once and without overlaps.
TEST_F(Valley, only_a_town_that_could_really_be_built_can_fight_the_world_boss) {
    const auto begins = [this] {
        ask(MSG_REQUEST_WORLDBOSS_LEGIONSTART{.kind = LegionDefence});
        return !last<MSG_RESP_WORLDBOSS_LEGIONSTART>(me).result;
    };
    const auto porch = uint16_t(idOf(Houses::HeroPorch)), lamp = uint16_t(idOf(Houses::GreatLamp));
    constexpr uint16_t unknown = 9'999;
    constexpr uint8_t edge = 83;  // here the building would reach beyond the map
    EXPECT_FALSE(begins());       // the player hasn't sent a town yet
    for (const WBBuildingPosInfo& second : {WBBuildingPosInfo{.building = porch, .x = 2, .y = 2},
                                            {.building = lamp, .x = 2, .y = 2},
                                            {.building = unknown, .x = 2, .y = 2},
                                            {.building = porch, .x = edge, .y = edge}}) {
        layTownOut({second});
        EXPECT_FALSE(begins()) << second.building;
    }
    // The same hero can't be on a porch twice.
    MSG_REQUEST_WORLDBOSS_BUILDINGBINDHERO seats{.count = 1, .buildings = {{porch, 2, {1, 1}}}};
    layTownOut();
    ask(seats);
    EXPECT_FALSE(begins());
    seats.buildings[0].count = 1;
    layTownOut();
    ask(seats);
    EXPECT_TRUE(begins());
}

}  // namespace
}  // namespace sample
