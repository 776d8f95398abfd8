// Buildings, builders and drill yards on the server.
#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/SoldierTables.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Dungeons/Dungeons.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/ChatMessages.h"
#include "Classes/Net/NetCenter/CoopMessages.h"
#include "Classes/Net/NetCenter/DungeonsMessages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/NetCenter/RanksMessages.h"
#include "Classes/Net/NetCenter/SandTableMessages.h"
#include "Classes/Net/NetCenter/SceneSkinMessages.h"
#include "Classes/Net/SoldierRecords.h"
#include "server/Barracks.h"
#include "server/DungeonTowns.h"
#include "server/People.h"
#include "server/Pets.h"
#include "server/Rivals.h"
#include "tests/server/Valley.h"

namespace sample {
namespace {

using namespace Houses;

int levelsIn(const Town& town) {
    int sum = 0;
    for (const Building& house : town.buildings) sum += house.level + 1;
    return sum;
}

// A building on the path around another one would be missing on the map, and raiders could land in it.
TEST_F(Valley, no_buildings_of_a_town_overlap) {
    const auto reachesInto = [](const Building& a, const Building& b) {
        const T_BuildInfo &one = *tables().GetBuildInfo(a.baseId), &other = *tables().GetBuildInfo(b.baseId);
        const auto meets = [&](int at, int there) {
            return at < there + other.Lattice1 + other.Lattice2 && there - other.Lattice2 < at + one.Lattice1;
        };
        return meets(a.x, b.x) && meets(a.y, b.y);
    };
    std::vector<PlayerStart> all;
    for (auto some : {people(), villagers(), rivals()}) all.insert(all.end(), some.begin(), some.end());
    for (const PlayerStart& person : all) {
        Account& owner = *world.find(person.userId);
        updateRival(owner, me);
        const std::vector<Building>& houses = owner.get<Town>().buildings;
        for (const Building& a : houses)
            for (const Building& b : houses) {
                if (a.id == b.id || isA(a, HouseType::Trap) || isA(b, HouseType::Trap)) continue;
                EXPECT_FALSE(reachesInto(a, b)) << person.name << ": " << int(a.baseId) << " at " << a.x
                                                << "," << a.y << " by " << int(b.baseId);
            }
    }
}

TEST_F(Valley, a_purchase_that_fails_costs_nothing) {
    // Sparks could replace the missing coins, but then too few would be left for the banner.
    const auto& banners = tables().guildBanners();
    const auto dear = std::ranges::find_if(banners, [](const auto& banner) { return banner.Cash > 0; });
    ASSERT_NE(dear, banners.end());
    purse[Coins] = 0;
    purse[Sparks] = std::max(dear->Cash, Player::ProduceExchange(tables().guildCosts().CreateMoney, 1));
    const int32_t sparks = purse[Sparks];
    MSG_REQUEST_CREATECONSORTIA club{};
    setText(club.name, "The Ladle");
    club.banner = uint8_t(dear->ID);
    ask(club);
    EXPECT_EQ(purse[Sparks], sparks);

    constexpr uint32_t nobody = 250;
    ask(MSG_REQUEST_REFRESHHEROTALENT{.kind = TalentPaid, .hero = nobody});
    EXPECT_EQ(purse[Sparks], sparks);

    // A colour of the map that was bought for good is paid only once, even if the player switches back to the
    // plain map.
    constexpr int32_t teal = 102, home = 7, price = 12;
    put(me, TealPaintPot, 2 * price);
    const int32_t pots = countOf(me, TealPaintPot);
    for (int tap = 0; tap < 2; ++tap) {
        ask(MSG_REQUEST_EXCHANGESCENESKIN{.skin = teal, .forPaint = 1});
        ask(SwitchPaint, home);
    }
    EXPECT_EQ(countOf(me, TealPaintPot), pots - price);
}

TEST_F(Valley, a_sweep_costs_and_pays_what_the_dungeons_table_says) {
    for (uint16_t place : {8, 1101}) {
        const T_DungenInfo& dungeon = *dungeonTables().GetDungenInfo(place);
        purse[Coins] = 1'000'000;
        ask(MSG_REQUEST_ECTYPECLEAN{.dungeon = place});
        EXPECT_EQ(purse[Coins], 1'000'000 - Dungeons::sweepPrice(dungeon) + int32_t(dungeon.Gold)) << place;
    }
}

TEST_F(Valley, a_player_can_gather_raid_and_build_for_an_hour) {
    const int levels = levelsIn(me.get<Town>());
    purse[Coins] = 30'000;

    // She has enough coins for a tower, but not for the Great Lamp. All her four builders are free.
    me.outbox.clear();
    build(idOf(GreatLamp));
    EXPECT_EQ(heard<MSG_RESP_CREATEBUILDING>(), 0);
    EXPECT_EQ(purse[Coins], 30'000);
    build(idOf(SlingerTower));
    EXPECT_EQ(heard<MSG_RESP_CREATEBUILDING>(), 1);
    EXPECT_EQ(purse[Coins], 30'000 - 24'300);
    build(idOf(SlingerTower));  // this tower is already being upgraded
    EXPECT_EQ(heard<MSG_RESP_CREATEBUILDING>(), 0);

    // The upgrade takes longer than ten minutes, but sparks finish it at once.
    wait(600);
    EXPECT_EQ(heard<MSG_RESP_BUILDCOMPLETED>(), 0);
    const int32_t sparks = purse[Sparks];
    ask(HurryBuilding, idOf(SlingerTower));
    EXPECT_EQ(heard<MSG_RESP_BUILDCOMPLETED>(), 1);
    EXPECT_LT(purse[Sparks], sparks);
    EXPECT_EQ(levelsIn(me.get<Town>()), levels + 1);

    // A raid pays, and the same town has less afterwards.
    constexpr int64_t town = FirstSimulated + 3;
    const int32_t theirs = world.find(town)->get<Purse>()[Coins];
    EXPECT_GT(raid(town), 10'000);
    EXPECT_LT(world.find(town)->get<Purse>()[Coins], theirs);

    // Repeats this until the hour is over: waiting, gathering, raiding, building.
    for (int minute = 10; minute < 60; ++minute) {
        wait(60);
        ask(Gather, idOf(PennyMill));
        if (minute % 10 == 0) raid(town);
        for (const Building& house : std::vector<Building>(me.get<Town>().buildings))
            if (isA(house, HouseKind::PennyMill) || isA(house, HouseKind::SlingerTower)) build(house.id);
        ASSERT_GE(purse[Coins], 0);
        ASSERT_LE(me.get<Town>().jobs.size(), 4u);
    }
    wait(12 * Hour);
    EXPECT_GE(levelsIn(me.get<Town>()), levels + 5);
}

TEST_F(Valley, forbidden_buildings_and_jobs_change_nothing) {
    const auto town = me.get<Town>().buildings.size();
    const int32_t coins = purse[Coins];
    constexpr int32_t tent = 41, unknown = 9999;
    const struct {
        int32_t kind;
        uint16_t at;
    } wrong[] = {{GreatLamp, 5}, {SlingerTower, 39 /* in the middle of the lamp */}, {tent, 5}, {unknown, 5}};
    for (const auto& [kind, at] : wrong)
        ask(MSG_REQUEST_BUILD{.baseId = kind, .building = -1, .x = at, .y = at, .credits = 1});
    ask(Gather, idOf(SlingerTower));
    ask(CancelBuilding, idOf(SlingerTower));
    EXPECT_EQ(me.get<Town>().buildings.size(), town);
    EXPECT_EQ(purse[Coins], coins);
    EXPECT_TRUE(me.get<Town>().jobs.empty());
}

TEST_F(Valley, a_builder_who_is_nearly_done_can_start_the_next_building) {
    me.get<Town>().builders = 1;
    purse[Coins] = 1'000'000;
    build(idOf(SlingerTower));
    ASSERT_EQ(me.get<Town>().jobs.size(), 1u);
    me.outbox.clear();
    build(idOf(PennyMill));
    EXPECT_EQ(heard<MSG_RESP_CREATEBUILDING>(), 0);
    // Finishing a builder's last minutes costs nothing, so that the game doesn't ask.
    wait((me.get<Town>().jobs[0].ends - now()) / 1000 - 200);
    const int32_t sparks = purse[Sparks];
    build(idOf(PennyMill));
    EXPECT_EQ(heard<MSG_RESP_CREATEBUILDING>(), 1);
    EXPECT_EQ(purse[Sparks], sparks);
    EXPECT_EQ(me.get<Town>().jobs.size(), 1u);
}

TEST_F(Valley, sparks_replace_missing_coins) {
    Building& evolves = *me.get<Town>().find(idOf(SlingerTower));
    const T_BuildLvlInfo* level = levelOf(evolves);
    while (level && level->Evolution.empty()) ++evolves.level, level = levelOf(evolves);
    ASSERT_TRUE(level);
    const auto& crew = me.get<Heroes>().crew;
    const auto rises = std::ranges::find_if(
        crew, [](const Hero& hero) { return tables().GetHeroInfo(hero.kind)->NextID != 0; });
    ASSERT_NE(rises, crew.end());
    purse[Ribbons] = 1'000'000;

    const auto paid = [&](uint16_t answer) {
        const bool done = heard(answer) == 1 && purse[Coins] == 0 && purse[Sparks] < 100'000;
        purse[Sparks] = 100'000, purse[Coins] = 0;
        return done;
    };
    paid(0);
    ask(UpgradeSoldier, int32_t(Panhead));
    EXPECT_TRUE(paid(SoldierUpgraded));
    ask(EvolveHouse,
        MSG_REQUEST_BUILDING_WITH{.building = evolves.id, .value = level->Evolution.front().First});
    EXPECT_TRUE(paid(HouseEvolved));
    ask(PromoteHero, int32_t(rises->id));
    EXPECT_TRUE(paid(HeroPromoted));
}

TEST_F(Valley, building_goes_on_while_the_player_is_away) {
    purse[Coins] = 100'000;
    build(idOf(SlingerTower));
    const int32_t whole = me.get<Town>().find(idOf(SlingerTower))->workTime;
    ASSERT_GT(whole, 1'000);
    me.outbox.clear();
    stayAway(600);
    int32_t left = 0;
    for (const Message& m : sentTo(me))
        if (m.id() == numberOf<MSG_RESP_BUILDINGINFO>)
            for (const auto houses = m.as<MSG_RESP_BUILDINGINFO>(); const Building& house : houses.buildings)
                if (house.id == idOf(SlingerTower)) left = house.workTime;
    EXPECT_NEAR(left, whole - 600, 2);
}

TEST_F(Valley, pets_make_buildings_cheaper_and_dungeons_more_rewarding) {
    constexpr uint16_t paysKeepsakes = 4;
    const uint8_t learner = me.get<Heroes>().crew.front().id;
    const auto sweeps = [&] {
        const int32_t keepsakes = purse[Keepsakes];
        const uint32_t exp = me.get<Heroes>().find(learner)->exp;
        const int stages = done(me, Deed::Stage);
        ask(MSG_REQUEST_ECTYPECLEAN{.dungeon = paysKeepsakes, .count = 1, .heroes = {learner}});
        EXPECT_EQ(done(me, Deed::Stage), stages + 1);
        return std::pair(purse[Keepsakes] - keepsakes, me.get<Heroes>().find(learner)->exp - exp);
    };
    const auto [keepsakes, exp] = sweeps();
    ASSERT_GT(exp, 0u);
    for (uint16_t pet : {40001, 40011, 40021}) addPet(me, pet);
    const auto [moreKeepsakes, moreExp] = sweeps();
    EXPECT_EQ(moreKeepsakes, keepsakes + habitOf(me, PetsFragments));
    EXPECT_GT(moreKeepsakes, keepsakes);
    EXPECT_EQ(moreExp, exp * uint32_t(100 + habitOf(me, PetsDungeonExp)) / 100);
    EXPECT_GT(moreExp, exp);

    purse[Coins] = 100'000;
    const Building& house = *me.get<Town>().find(idOf(SlingerTower));
    const T_BuildLvlInfo& next = *buildingTables().GetBuildLvlInfo(SlingerTower, uint8_t(house.level + 2));
    build(house.id);
    const int cheaper = habitOf(me, PetsBuildPrice), sooner = habitOf(me, PetsBuildTime);
    EXPECT_TRUE(cheaper > 0 && sooner > 0);
    EXPECT_NEAR(100'000 - purse[Coins], next.Upgrade_Gold * (100 - cheaper) / 100, 1);
    EXPECT_NEAR(house.workTime, next.Upgrade_Time * (100 - sooner) / 100, 2);
}

TEST_F(Valley, recruits_wait_while_their_drill_yard_is_full) {
    const int32_t yard = idOf(DrillYard);
    auto& there = me.get<Barracks>().soldiers[yard];
    const auto count = [&] {
        int sum = 0;
        for (auto [soldier, number] : there) sum += number * soldierTables().GetSoldierInfo(soldier)->Space;
        return sum;
    };
    const int most = levelOf(*me.get<Town>().find(yard))->Soldiers_Total_Number;
    for (int i = 0; i < 2; ++i) {
        ask(MSG_REQUEST_CREATESOLDIER{.barracks = yard, .soldier = Panhead, .count = 10});
        wait(Day);
    }
    EXPECT_EQ(count(), most);
    ask(HurryTraining, yard);  // sparks don't help without free space
    wait(1);
    EXPECT_EQ(count(), most);
    me.outbox.clear();
    logIn(me);
    EXPECT_EQ(heard<MSG_RESP_BUILDSOLDIERINFO>(), 1);  // the game is still sent the recruits who wait
    const int trained = done(me, Deed::TrainSoldier);
    ask(SendSoldierAway, MSG_REQUEST_SOLDIER{.barracks = yard, .soldier = Panhead});
    wait(Hour);
    EXPECT_EQ(count(), most);
    EXPECT_EQ(done(me, Deed::TrainSoldier), trained + 1);
}

TEST_F(Valley, a_new_trap_has_the_level_of_the_great_lamp) {
    ask(Demolish, MSG_REQUEST_BUILDING_WITH{.building = idOf(Mousetrap)});
    const size_t before = me.get<Town>().buildings.size();
    ask(MSG_REQUEST_BUILD{.baseId = Mousetrap, .building = -1, .x = 9, .y = 9, .credits = 1});
    wait(Day);
    ASSERT_EQ(me.get<Town>().buildings.size(), before + 1);
    const Building& made = me.get<Town>().buildings.back();
    EXPECT_EQ(made.level, me.get<Town>().find(idOf(GreatLamp))->level);
}

}  // namespace
}  // namespace sample
