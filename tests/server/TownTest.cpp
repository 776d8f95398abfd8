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

constexpr int32_t Rich = 1'000'000;  // more than anything in these tests costs
constexpr int32_t NewBuilding = -1;  // in `MSG_REQUEST_BUILD` this stands for a new building

// A building on the path around another one would be missing on the map, and raiders could land in it.
TEST_F(Valley, no_buildings_of_a_town_overlap) {
    const auto reachesInto = [](const Building& a, const Building& b) {
        const T_BuildInfo &one = *tables().GetBuildInfo(a.baseId), &other = *tables().GetBuildInfo(b.baseId);
        // `start`, `otherStart`: their first columns or rows.
        const auto meets = [&](int start, int otherStart) {
            return start < otherStart + other.Lattice1 + other.Lattice2 &&
                   otherStart - other.Lattice2 < start + one.Lattice1;
        };
        return meets(a.x, b.x) && meets(a.y, b.y);
    };
    std::vector<PlayerStart> all;
    for (auto some : {people(), villagers(), rivals()}) all.insert(all.end(), some.begin(), some.end());
    for (const PlayerStart& person : all) {
        Account& owner = *world.find(person.userId);
        updateRival(owner, me);
        const std::vector<Building>& houses = owner.get<Town>().buildings;
        // Nobody sees the traps of simulated players.
        const auto isUnseen = [&](const Building& house) {
            return isSimulated(person.userId) && isA(house, HouseType::Trap);
        };
        for (const Building& a : houses)
            for (const Building& b : houses) {
                if (a.id == b.id || isUnseen(a) || isUnseen(b)) continue;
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
    const int forCoins = Player::ProduceExchange(tables().guildCosts().CreateMoney, Resource::Coins);
    const int32_t sparks = std::max(dear->Cash, forCoins);
    purse[Coins] = 0;
    purse[Sparks] = sparks;
    MSG_REQUEST_CREATECONSORTIA club{};
    setText(club.name, "The Ladle");
    club.banner = uint8_t(dear->ID);
    ask(club);
    EXPECT_EQ(purse[Sparks], sparks);

    constexpr uint32_t unknownHero = 250;
    ask(MSG_REQUEST_REFRESHHEROTALENT{.kind = TalentPaid, .hero = unknownHero});
    EXPECT_EQ(purse[Sparks], sparks);
}

// The player doesn't pay for the skin again, even if he has switched back to the plain map.
TEST_F(Valley, a_skin_of_the_map_that_was_bought_for_good_is_paid_only_once) {
    constexpr int32_t teal = 102, price = 12;
    put(me, TealPaintPot, 2 * price);
    const int32_t pots = countOf(me, TealPaintPot);
    for (int purchase = 0; purchase < 2; ++purchase) {
        ask(MSG_REQUEST_EXCHANGESCENESKIN{.skin = teal, .forGood = 1});
        ask(SwitchPaint, int32_t(Maps::HomeHill));
    }
    EXPECT_EQ(countOf(me, TealPaintPot), pots - price);
}

TEST_F(Valley, a_sweep_costs_and_pays_what_the_dungeons_table_says) {
    for (uint16_t id : {8, 1101}) {
        const T_DungenInfo& dungeon = *dungeonTables().GetDungenInfo(id);
        purse[Coins] = Rich;
        ask(MSG_REQUEST_ECTYPECLEAN{.dungeon = id});
        EXPECT_EQ(purse[Coins], Rich - Dungeons::sweepPrice(dungeon) + int32_t(dungeon.Gold)) << id;
    }
}

TEST_F(Valley, a_player_can_gather_raid_and_build_for_an_hour) {
    constexpr int32_t coins = 30'000, priceOfTower = 24'300;
    const int levels = levelsIn(me.get<Town>());
    purse[Coins] = coins;

    // She has enough coins for a tower, but not for the Great Lamp. All her four builders are free.
    me.outbox.clear();
    build(idOf(GreatLamp));
    EXPECT_EQ(heard<MSG_RESP_CREATEBUILDING>(), 0);
    EXPECT_EQ(purse[Coins], coins);
    build(idOf(SlingerTower));
    EXPECT_EQ(heard<MSG_RESP_CREATEBUILDING>(), 1);
    EXPECT_EQ(purse[Coins], coins - priceOfTower);
    build(idOf(SlingerTower));  // this tower is already being upgraded
    EXPECT_EQ(heard<MSG_RESP_CREATEBUILDING>(), 0);

    // The upgrade takes longer than ten minutes, but sparks finish it at once.
    wait(10 * Minute);
    EXPECT_EQ(heard<MSG_RESP_BUILDCOMPLETED>(), 0);
    const int32_t sparks = purse[Sparks];
    ask(HurryBuilding, idOf(SlingerTower));
    EXPECT_EQ(heard<MSG_RESP_BUILDCOMPLETED>(), 1);
    EXPECT_LT(purse[Sparks], sparks);
    EXPECT_EQ(levelsIn(me.get<Town>()), levels + 1);

    // A raid pays, and the same town has less afterwards.
    constexpr int64_t enemy = FirstSimulated + 3;
    const int32_t theirs = world.find(enemy)->get<Purse>()[Coins];
    EXPECT_GT(raid(enemy), 10'000);
    EXPECT_LT(world.find(enemy)->get<Purse>()[Coins], theirs);

    // Repeats this until the hour is over: waiting, gathering, raiding, building.
    for (int minute = 10; minute < 60; ++minute) {
        wait(Minute);
        ask(Gather, idOf(PennyMill));
        if (minute % 10 == 0) raid(enemy);
        for (const Building& house : std::vector<Building>(me.get<Town>().buildings))
            if (isA(house, HouseKind::PennyMill) || isA(house, HouseKind::SlingerTower)) build(house.id);
        ASSERT_GE(purse[Coins], 0);
        ASSERT_LE(me.get<Town>().jobs.size(), 4u);
    }
    wait(12 * Hour);
    EXPECT_GE(levelsIn(me.get<Town>()), levels + 5);
}

TEST_F(Valley, forbidden_buildings_and_jobs_change_nothing) {
    const size_t buildings = me.get<Town>().buildings.size();
    const int32_t coins = purse[Coins];
    constexpr int32_t tent = 41, unknown = 9'999;
    constexpr uint16_t meadow = 5, insideLamp = 39;  // numbers of a column and a row
    const std::pair<int32_t, uint16_t> wrong[] = {
        {GreatLamp, meadow}, {SlingerTower, insideLamp}, {tent, meadow}, {unknown, meadow}};
    for (const auto& [baseId, cell] : wrong)
        ask(MSG_REQUEST_BUILD{.baseId = baseId, .building = NewBuilding, .x = cell, .y = cell, .credits = 1});
    ask(Gather, idOf(SlingerTower));
    ask(CancelBuilding, idOf(SlingerTower));
    EXPECT_EQ(me.get<Town>().buildings.size(), buildings);
    EXPECT_EQ(purse[Coins], coins);
    EXPECT_TRUE(me.get<Town>().jobs.empty());
}

TEST_F(Valley, a_builder_who_is_nearly_done_can_start_the_next_building) {
    me.get<Town>().builders = 1;
    purse[Coins] = Rich;
    build(idOf(SlingerTower));
    ASSERT_EQ(me.get<Town>().jobs.size(), 1u);
    me.outbox.clear();
    build(idOf(PennyMill));
    EXPECT_EQ(heard<MSG_RESP_CREATEBUILDING>(), 0);
    // Finishing a builder's last minutes costs nothing, so that the game doesn't ask.
    constexpr double lastMinutes = 200;  // seconds
    wait((me.get<Town>().jobs[0].ends - now()) / 1000 - lastMinutes);
    const int32_t sparks = purse[Sparks];
    build(idOf(PennyMill));
    EXPECT_EQ(heard<MSG_RESP_CREATEBUILDING>(), 1);
    EXPECT_EQ(purse[Sparks], sparks);
    EXPECT_EQ(me.get<Town>().jobs.size(), 1u);
}

TEST_F(Valley, sparks_replace_missing_coins) {
    // Raises a tower to the first level that can evolve.
    Building& tower = *me.get<Town>().find(idOf(SlingerTower));
    while (levelOf(tower) && levelOf(tower)->Evolution.empty()) ++tower.level;
    ASSERT_TRUE(levelOf(tower));
    const int32_t evolved = levelOf(tower)->Evolution.front().First;
    const auto& crew = me.get<Heroes>().crew;
    const auto hero =
        std::ranges::find_if(crew, [](const Hero& h) { return tables().GetHeroInfo(h.kind)->NextID != 0; });
    ASSERT_NE(hero, crew.end()) << "nobody can be promoted";
    purse[Ribbons] = Rich;

    const auto takeCoins = [&] { purse[Coins] = 0, purse[Sparks] = Rich, me.outbox.clear(); };
    const auto sparksHavePaid = [&](uint16_t answer) {
        return heard(answer) == 1 && purse[Coins] == 0 && purse[Sparks] < Rich;
    };
    takeCoins();
    ask(UpgradeSoldier, int32_t(Panhead));
    EXPECT_TRUE(sparksHavePaid(SoldierUpgraded));
    takeCoins();
    ask(EvolveHouse, MSG_REQUEST_BUILDING_WITH{.building = tower.id, .value = evolved});
    EXPECT_TRUE(sparksHavePaid(HouseEvolved));
    takeCoins();
    ask(PromoteHero, int32_t(hero->id));
    EXPECT_TRUE(sparksHavePaid(HeroPromoted));
}

TEST_F(Valley, building_goes_on_while_the_player_is_away) {
    purse[Coins] = 100'000;
    build(idOf(SlingerTower));
    const int32_t whole = me.get<Town>().find(idOf(SlingerTower))->workTime;
    ASSERT_GT(whole, 1'000);
    me.outbox.clear();
    constexpr int away = 10 * Minute;
    stayAway(away);
    int32_t left = 0;
    for (const Message& m : sentTo(me))
        if (m.id() == numberOf<MSG_RESP_BUILDINGINFO>)
            for (const auto houses = m.as<MSG_RESP_BUILDINGINFO>(); const Building& house : houses.buildings)
                if (house.id == idOf(SlingerTower)) left = house.workTime;
    EXPECT_NEAR(left, whole - away, 2);
}

TEST_F(Valley, pets_make_buildings_cheaper_and_dungeons_more_rewarding) {
    constexpr uint16_t paysKeepsakes = 4;  // id of a dungeon that gives keepsakes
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

    purse[Coins] = Rich;
    const Building& house = *me.get<Town>().find(idOf(SlingerTower));
    const int nextLevel = house.level + 2;  // `Building::level` counts from 0
    const T_BuildLvlInfo& next = *buildingTables().GetBuildLvlInfo(SlingerTower, uint8_t(nextLevel));
    build(house.id);
    const int cheaper = habitOf(me, PetsBuildPrice), sooner = habitOf(me, PetsBuildTime);
    EXPECT_TRUE(cheaper > 0 && sooner > 0);
    EXPECT_NEAR(Rich - purse[Coins], next.Upgrade_Gold * (100 - cheaper) / 100, 1);
    EXPECT_NEAR(house.workTime, next.Upgrade_Time * (100 - sooner) / 100, 2);
}

TEST_F(Valley, recruits_wait_while_their_drill_yard_is_full) {
    const int32_t yard = idOf(DrillYard);
    const auto usedSpace = [&] {
        int sum = 0;
        for (auto [soldier, count] : me.get<Barracks>().soldiers[yard])
            sum += count * soldierTables().GetSoldierInfo(soldier)->Space;
        return sum;
    };
    const int space = levelOf(*me.get<Town>().find(yard))->Soldiers_Total_Number;
    for (int i = 0; i < 2; ++i) {
        ask(MSG_REQUEST_CREATESOLDIER{.barracks = yard, .soldier = Panhead, .count = 10});
        wait(Day);
    }
    EXPECT_EQ(usedSpace(), space);
    ask(HurryTraining, yard);  // sparks don't help without free space
    wait(1);
    EXPECT_EQ(usedSpace(), space);
    me.outbox.clear();
    logIn(me);
    EXPECT_EQ(heard<MSG_RESP_BUILDSOLDIERINFO>(), 1);  // the game is still sent the recruits who wait
    const int trained = done(me, Deed::TrainSoldier);
    ask(SendSoldierAway, MSG_REQUEST_SOLDIER{.barracks = yard, .soldier = Panhead});
    wait(Hour);
    EXPECT_EQ(usedSpace(), space);
    EXPECT_EQ(done(me, Deed::TrainSoldier), trained + 1);
}

TEST_F(Valley, a_drill_yard_trains_one_kind_after_the_other) {
    const int32_t yard = idOf(DrillYard);
    me.get<Barracks>().soldiers.clear();  // makes room
    purse[Dew] = Rich;
    for (uint16_t soldier : {Panhead, Pebbler, Panhead})
        ask(MSG_REQUEST_CREATESOLDIER{.barracks = yard, .soldier = soldier, .count = 1});
    const auto& recruits = me.get<Barracks>().recruits;
    ASSERT_EQ(recruits.size(), 3);
    while (recruits.size() > 1) wait(1);
    EXPECT_EQ(recruits[0].soldier, Pebbler);
}

TEST_F(Valley, a_new_level_of_a_drill_yard_also_shortens_the_training_of_those_who_wait) {
    const int32_t yard = idOf(DrillYard);
    me.get<Barracks>().soldiers.clear();  // makes room
    purse[Coins] = purse[Dew] = purse[Sparks] = Rich;
    const auto train = [&](uint8_t count) {
        ask(MSG_REQUEST_CREATESOLDIER{.barracks = yard, .soldier = Panhead, .count = count});
        ask(AskForRecruits, yard);
        return last<MSG_RESP_BUILDSOLDIERINFO>(me).soldiers[0].seconds;
    };
    constexpr uint8_t waiting = 4;
    const int before = train(waiting);
    build(yard);
    ask(HurryBuilding, yard);
    wait(0);
    const int after = last<MSG_RESP_BUILDSOLDIERINFO>(me).soldiers[0].seconds;
    EXPECT_LT(after, before);
    EXPECT_EQ(train(1), after / waiting * (waiting + 1));
}

TEST_F(Valley, recruits_who_are_not_finished_for_sparks_take_as_long_as_before) {
    const int32_t yard = idOf(DrillYard);
    const int space = levelOf(*me.get<Town>().find(yard))->Soldiers_Total_Number;
    const int each = soldierTables().GetSoldierInfo(Panhead)->Space;
    // There is room for two more soldiers.
    me.get<Barracks>().soldiers[yard] = {{Panhead, uint16_t(space / each - 2)}};
    purse[Dew] = purse[Sparks] = Rich;
    for (uint16_t soldier : {Panhead, Pebbler, Panhead})
        ask(MSG_REQUEST_CREATESOLDIER{.barracks = yard, .soldier = soldier, .count = 1});
    const auto recruits = [&] {
        ask(AskForRecruits, yard);
        return last<MSG_RESP_BUILDSOLDIERINFO>(me);
    };
    const auto before = recruits();
    ASSERT_EQ(before.count, 2);  // kinds
    MSG_REQUEST_CREATESOLDIER_BATCH finish{.count = 1, .mode = BatchFinishes};
    finish.barracks[0].barracks = uint16_t(yard);
    ask(finish);
    EXPECT_LT(purse[Sparks], Rich);
    const auto after = recruits();
    ASSERT_EQ(after.count, 1);
    EXPECT_EQ(after.soldiers[0].soldier, Pebbler);
    EXPECT_NEAR(after.soldiers[0].seconds, before.soldiers[1].seconds, 1);
}

TEST_F(Valley, a_new_trap_has_the_level_of_the_great_lamp) {
    ask(Demolish, MSG_REQUEST_BUILDING_WITH{.building = idOf(Mousetrap)});
    const size_t before = me.get<Town>().buildings.size();
    ask(MSG_REQUEST_BUILD{.baseId = Mousetrap, .building = NewBuilding, .x = 9, .y = 9, .credits = 1});
    wait(Day);
    ASSERT_EQ(me.get<Town>().buildings.size(), before + 1);
    const Building& made = me.get<Town>().buildings.back();
    EXPECT_EQ(made.level, me.get<Town>().find(idOf(GreatLamp))->level);
}

}  // namespace
}  // namespace sample
