// Raids of a player: which towns he finds, who may fight, and what he wins there. RaidBackTest.cpp tests the
// raids on players.
#include <set>

#include "Classes/Data/ModeTables.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Net/NetCenter/DefenceMessages.h"
#include "Classes/Net/NetCenter/DungeonsMessages.h"
#include "Classes/Net/NetCenter/FriendsMessages.h"
#include "server/Barracks.h"
#include "server/DungeonPlans.h"
#include "server/DungeonTowns.h"
#include "tests/server/Valley.h"
#include "tests/support/Onslaught.h"

namespace sample {
namespace {

constexpr int64_t Anybody = -1;  // the server searches for a town

// --- The search

TEST_F(Valley, twelve_searches_find_twelve_towns_that_grow_with_the_raider) {
    constexpr int searches = 12;
    Account& beginner = *world.find(Newcomer);
    const auto lamp = std::ranges::find(beginner.get<Town>().buildings, Houses::GreatLamp, &Building::baseId);
    std::map<int64_t, size_t> sizes;
    std::set<int32_t> loot;
    for (int8_t level : {0, 3, 6}) {
        lamp->level = level;
        std::set<int64_t> towns;
        for (int i = 0; i < searches; ++i) {
            beginner.get<Purse>()[Coins] = 1'000;
            askAs(beginner, MSG_REQUEST_BATTLEPLAYER{.user = Anybody});
            Account& town = *world.find(beginner.get<Raid>().enemy);
            towns.insert(town.userId);
            loot.insert(town.get<Purse>()[Coins]);
            const auto& houses = town.get<Town>().buildings;
            EXPECT_GT(houses.size(), std::exchange(sizes[town.userId], houses.size())) << int(level);
            // No two buildings overlap.
            std::set<std::pair<int, int>> taken;  // tiles of 2 x 2 cells
            for (const Building& house : houses) {
                const int tiles = tables().GetBuildInfo(house.baseId)->Size;
                for (int tile = 0; tile < tiles * tiles; ++tile)
                    EXPECT_TRUE(taken.emplace(house.x / 2 + tile % tiles, house.y / 2 + tile / tiles).second)
                        << town.get<Profile>().name << " " << int(house.baseId);
            }
        }
        EXPECT_EQ(towns.size(), size_t(searches));
    }
    EXPECT_GT(loot.size(), 30u);
}

TEST_F(Valley, a_beginner_always_finds_towns_of_his_own_size) {
    Account& beginner = *world.find(Newcomer);
    beginner.online = true;
    beginner.get<Purse>()[Coins] = 100'000;
    std::set<int64_t> found;
    for (int search = 0; search < 20; ++search) {
        askAs(beginner, MSG_REQUEST_BATTLEPLAYER{.user = Anybody});
        const int64_t enemy = beginner.get<Raid>().enemy;
        found.insert(enemy);
        EXPECT_LE(world.find(enemy)->get<Profile>().level, 6);
        const bool goesHome = search % 4 == 3;  // if the beginner goes home, the next search begins anew
        if (goesHome) askAs(beginner, MSG_REQUEST_FINISHBATTLE{});
    }
    EXPECT_GT(found.size(), 1u);
}

TEST_F(Valley, only_a_town_that_the_server_has_picked_pays_ribbons) {
    constexpr int64_t chosen = FirstSimulated + 3;
    const auto ribbonsOf = [&](int64_t userId) {
        const int32_t before = purse[Ribbons];
        restoreArmy();
        ask(MSG_REQUEST_BATTLEPLAYER{.user = userId});
        fightThere();
        EXPECT_EQ(last<MSG_RESP_FINISHBATTLE>(me).honor, purse[Ribbons] - before);
        return purse[Ribbons] - before;
    };
    EXPECT_GT(ribbonsOf(Anybody), 0);
    EXPECT_EQ(ribbonsOf(chosen), 0);
}

// --- Heroes and soldiers

TEST_F(Valley, before_a_battle_only_dead_heroes_with_a_post_are_revived) {
    addPlaces(me, 1);
    const uint8_t guest = addHero(me, FennRushlight).id, fighter = porchHeroes(me).front();
    constexpr int64_t enemy = FirstSimulated + 8;
    constexpr uint8_t revives = 1;
    const std::function<void()> departures[] = {
        [this] { ask(MSG_REQUEST_BATTLEPLAYER{.user = enemy, .flag = revives}); },
        [this] { ask(MSG_REQUEST_PLAYERFRIEND{.userId = enemy, .revive = revives}); },
        [this] { ask(MSG_REQUEST_ECTYPEINFO{.dungeon = 1, .revives = revives}); },
    };
    Heroes& heroes = me.get<Heroes>();
    for (const auto& setOut : departures) {
        SCOPED_TRACE(&setOut - departures);
        for (const uint8_t id : {guest, fighter}) startRecovery(me, *heroes.find(id));
        const int32_t before = purse[Sparks];
        setOut();
        EXPECT_FALSE(heroes.recover.contains(fighter));
        EXPECT_TRUE(heroes.recover.contains(guest));
        EXPECT_EQ(before - purse[Sparks], tables().GetHeroRevivCash());
    }
}

TEST_F(Valley, soldiers_that_were_given_away_cannot_land) {
    const auto lost = [this](bool areGiven) {
        me.get<Barracks>() = Barracks(me);
        ask(MSG_REQUEST_BATTLEPLAYER{.user = FirstSimulated + 6});
        const auto tell = [&](const auto& record) {
            const Message message(record);
            if (areGiven && message.id() == numberOf<MSG_REQUEST_CLIENT_OPERATION>)
                me.get<Barracks>().soldiers.clear();
            answerRequest(me, message);
        };
        attackWithAll(me, tell, [this](double seconds) { wait(seconds); });
        constexpr int32_t firstHero = 200;  // kinds of soldiers have lower numbers
        return std::ranges::count_if(me.get<Raid>().ours, [](auto entry) { return entry.first < firstHero; });
    };
    EXPECT_GT(lost(false), 0);
    EXPECT_EQ(lost(true), 0);
}

TEST_F(Valley, heroes_gain_experience_in_raids_but_not_in_practice) {
    constexpr int64_t enemy = FirstSimulated + 3;
    const uint32_t before = experience();
    ask(MSG_REQUEST_PLAYERFRIEND{.userId = enemy});
    fightThere();
    EXPECT_GT(last<MSG_RESP_FINISHBATTLE>(me).result, 0);
    EXPECT_EQ(experience(), before);
    raid(enemy);
    EXPECT_GT(experience(), before);
}

// --- Loot, and the end

TEST_F(Valley, a_report_shows_only_the_loot_that_could_be_stored) {
    constexpr int32_t room = 1'000;
    purse[Coins] = capacityFor(me, Coins) - room;
    me.outbox.clear();
    EXPECT_EQ(raid(FirstSimulated + 3), room);
    EXPECT_EQ(last<MSG_RESP_FINISHBATTLE>(me).money, room);
}

TEST_F(Valley, a_raid_ends_at_the_next_login_and_a_robbed_town_refills) {
    constexpr int64_t town = FirstSimulated + 3;
    Purse& theirs = world.find(town)->get<Purse>();
    const int32_t full = theirs[Coins];
    raid(town);
    ask(MSG_REQUEST_BATTLEPLAYER{.user = town});
    ask(StartBattle);
    EXPECT_LT(theirs[Coins], full);
    me.get<Town>().protectedUntil = 1e18;  // so that nobody raids Tilda meanwhile
    const int32_t ribbons = purse[Ribbons];
    logIn(me);  // the game was killed, and starts again
    EXPECT_LT(purse[Ribbons], ribbons);
    EXPECT_EQ(me.get<Raid>().enemy, 0);
    EXPECT_FALSE(me.get<Raid>().begun);
    wait(12 * Hour);
    ask(MSG_REQUEST_BATTLEPLAYER{.user = town});
    EXPECT_EQ(theirs[Coins], full);
}

TEST_F(Valley, starting_a_battle_ends_the_previous_one) {
    const MSG_REQUEST_INSTANCE night{.battle = 1};
    const auto loot = [&] {  // from the box that only a won defence leaves
        const int32_t before = purse[Dew];
        ask(OpenBox);
        return purse[Dew] - before;
    };
    ask(BeginNight, night);
    ask(MSG_REQUEST_FINISHBATTLE{});  // before any attacker has come
    EXPECT_EQ(heard<MSG_RESP_INSTANCE_STATUS>(), 1);
    EXPECT_EQ(loot(), 0);

    ask(BeginNight, night);
    ask(SendAttackers, night);
    me.outbox.clear();
    raid(FirstSimulated + 8);
    EXPECT_EQ(heard<MSG_RESP_FINISHBATTLE>(), 1);
}

TEST_F(Valley, a_battle_pays_once_and_no_more_than_its_town_holds) {
    constexpr uint32_t stage = 204, tooWide = 5 * 65'536 + 1;  // the lower 16 bits of `tooWide` are 1
    ask(MSG_REQUEST_ECTYPEINFO{.dungeon = tooWide});
    EXPECT_EQ(me.get<Raid>().dungeon, 1);
    ask(MSG_REQUEST_ECTYPEINFO{.dungeon = stage});
    const auto wealth = [&] {
        int64_t all = experience();
        for (Money kind : {Coins, Dew, Ribbons, Keepsakes}) all += purse[kind];
        return all;
    };
    purse[Coins] = purse[Dew] = 0;
    int64_t there = 0;
    for (const Building& house : me.get<Raid>().houses) there += house.stored;
    const auto fight = [&] {
        const int64_t before = wealth();
        fightThere();
        return wealth() - before;
    };
    EXPECT_GT(fight(), there);
    EXPECT_LE(purse[Coins] + purse[Dew], there);
    EXPECT_EQ(fight(), 0);
}

TEST_F(Valley, towns_of_dungeons_hold_the_loot_that_the_map_shows) {
    dungeonTables().GetDungenNum();  // loads the table
    for (const auto& [id, valley] : dungeonTables().dungeonGroups())
        for (const T_DungenInfo* flag : valley->stages) {
            const Stage stage(flag->ID);
            const DungeonTown town(stage);
            int64_t stored = 0;
            for (const DungeonTown::House& house : town.houses) stored += house.stored;
            EXPECT_NEAR(double(stored), double(flag->Gold + flag->Crystal), 10) << flag->GetName();
            // The town's plan has all cells of each building.
            double drawn = 0;
            for (char letter : planOf(stage.valley, stage.number).map)
                if (const PlannedHouse* house = plannedAs(letter))
                    drawn += 1. / (house->tiles * house->tiles);
            EXPECT_NEAR(drawn, double(town.houses.size()), 0.01) << flag->GetName();
        }
}

}  // namespace
}  // namespace sample
