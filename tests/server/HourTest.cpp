// An hour in the valley, played against the servers alone; and what is left of it when they are killed.
#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cmath>
#include <filesystem>
#include <random>
#include <set>

#include "Classes/Battle/SceneBattleBridge.h"
#include "Classes/Battle/video/VideoFileManager.h"
#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/Goods.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/Modes.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/SoldierTables.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Activity/ActivityNotices.h"
#include "Classes/Net/BaseRecords.h"
#include "Classes/Net/HallowRecords.h"
#include "Classes/Net/HeroTeamRecords.h"
#include "Classes/Net/NetCenter/ActivityMessages.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Net/NetCenter/ChatMessages.h"
#include "Classes/Net/NetCenter/CoopMessages.h"
#include "Classes/Net/NetCenter/DefenceMessages.h"
#include "Classes/Net/NetCenter/DungeonsMessages.h"
#include "Classes/Net/NetCenter/FlameMessages.h"
#include "Classes/Net/NetCenter/FriendsMessages.h"
#include "Classes/Net/NetCenter/GoblinMessages.h"
#include "Classes/Net/NetCenter/GuildBattleMessages.h"
#include "Classes/Net/NetCenter/GuildBossMessages.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/NetCenter/LeagueMessages.h"
#include "Classes/Net/NetCenter/PetsMessages.h"
#include "Classes/Net/NetCenter/RacingMessages.h"
#include "Classes/Net/NetCenter/RanksMessages.h"
#include "Classes/Net/NetCenter/RewardTaskMessages.h"
#include "Classes/Net/NetCenter/SandTableMessages.h"
#include "Classes/Net/NetCenter/SoulArmsMessages.h"
#include "Classes/Net/NetCenter/TerritoryMessages.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "Classes/Net/NetCenter/WorldBossMessages.h"
#include "Classes/Net/TasksRecords.h"
#include "engine/base/Time.h"
#include "engine/files/Files.h"
#include "server/Activity.h"
#include "server/Barracks.h"
#include "server/Deeds.h"
#include "server/DungeonTowns.h"
#include "server/Feature.h"
#include "server/Friends.h"
#include "server/Guild.h"
#include "server/GuildDomain.h"
#include "server/Heroes.h"
#include "server/League.h"
#include "server/Mail.h"
#include "server/Pets.h"
#include "server/Raid.h"
#include "server/SandTable.h"
#include "server/Store.h"
#include "server/TeamRooms.h"
#include "server/Town.h"
#include "tests/support/Assets.h"
#include "tests/support/Moment.h"

namespace sample {
namespace {

struct Valley : testing::Test {
    Valley() {
        engine::hostFolders(shippedAssets(), testing::TempDir());
        engine::Time::step(0);
        engine::Time::setCalendar(testMoment());
        // Others have waited for the evening, by the servers' own clock, too. And nobody starts a server on the
        // stroke of a second.
        constexpr double noon = 12 * 3'600'000;
        engine::Time::step(midnight() - now() + noon + 700);
        engine::Time::setCalendar(testMoment());
        installFeatures();
        longestWait = 1e9;
        me.online = true;
        sendHome(me, false, false);
    }
    ~Valley() override { longestWait = 5; }

    template <class Record>
    void ask(std::type_identity_t<Number<Record>> id, Record record) {
        static_cast<MsgHead&>(record.head) = {sizeof record, id};
        ASSERT_TRUE(answerRequest(me, Message(record)));
    }
    template <KnowsNumber Record>
    void ask(const Record& record) {
        ASSERT_TRUE(answerRequest(me, Message(record)));
    }
    void ask(uint16_t id, int32_t value = 0) { ask(id, MSG_REQUEST_VALUE{{}, 0, value}); }
    void build(int32_t building, bool sparksHelp = false) {
        ask(MSG_REQUEST_BUILD{.building = building, .credits = sparksHelp});
    }
    // With a guide on its porch. The player leads the club.
    bool holdsFirstNight(const Club& club) {
        constexpr uint16_t porch = 7;
        Hill& hill = hillOf(world, club);
        hill.nights.level = 1;
        hill.guides.front().site = porch;
        std::ranges::find(hill.houses, porch, &HillHouse::id)->value = hill.guides.front().id;
        ask(3551, DomainLongRequest{.value = 1});
        return hill.nights.record == 1;
    }
    // How often the game was sent this since it was last asked.
    int heard(uint16_t id) {
        int count = 0;
        for (const std::string& message : std::exchange(me.outbox, {}))
            count += Message({reinterpret_cast<const uint8_t*>(message.data()), message.size()}).id() == id;
        return count;
    }
    // What somebody was sent with this number since then.
    template <class Record>
    Record last(Account& who, Number<Record> id = {}) {
        Record found{};
        static_cast<MsgHead&>(found.head) = {};  // nothing said
        for (const std::string& bytes : std::exchange(who.outbox, {}))
            if (const Message m({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()}); m.id() == id)
                found = m.as<Record>();
        return found;
    }
    void wait(double seconds) {
        engine::Time::step(seconds * 1000);
        step(me);
    }
    int32_t idOf(uint8_t kind) {
        for (const Building& house : me.get<Town>().buildings)
            if (house.baseId == kind) return house.id;
        return 0;
    }
    int levelOfTown() {
        int sum = 0;
        for (const Building& house : me.get<Town>().buildings) sum += house.level + 1;
        return sum;
    }
    // A whole army against the next neighbour, reported as the game does.
    int32_t raid(int64_t userId) {
        const int32_t before = purse[Coins];
        ask(MSG_REQUEST_BATTLEPLAYER{.user = userId});
        Account& enemy = *world.find(userId);
        ask(2009);
        for (const Building& house : std::vector<Building>(enemy.get<Town>().buildings))
            if (isA(house, HouseKind::CoinCellar))
                ask(MSG_REQUEST_GETBATTLERESOURCE{.count = 1,
                                                  .entries = {{house.id, enemy.get<Purse>()[Coins] / 10}}});
        ask(1019);
        return purse[Coins] - before;
    }

    World world;
    Account& me = *world.find(Tilda);
    Purse& purse = me.get<Purse>();
};

TEST_F(Valley, an_hour_has_an_arc) {
    constexpr uint8_t lamp = 1, mill = 4, tower = 8;
    const int levels = levelOfTown();
    purse[Coins] = 30'000;

    // The lamp is beyond her means, a tower isn't; four builders are all that there are.
    heard(0);
    build(idOf(lamp));
    EXPECT_EQ(heard(1301), 0);
    EXPECT_EQ(purse[Coins], 30'000);
    build(idOf(tower));
    EXPECT_EQ(heard(1301), 1);
    EXPECT_EQ(purse[Coins], 30'000 - 24'300);
    build(idOf(tower));  // it is being worked on
    EXPECT_EQ(heard(1301), 0);

    // It takes its time, unless sparks help.
    wait(600);
    EXPECT_EQ(heard(1304), 0);
    const int32_t sparks = purse[Sparks];
    ask(1311, idOf(tower));
    EXPECT_EQ(heard(1304), 1);
    EXPECT_LT(purse[Sparks], sparks);
    EXPECT_EQ(levelOfTown(), levels + 1);

    // A raid pays, and the same town has less afterwards.
    const int32_t theirs = world.find(FirstNeighbour + 8)->get<Purse>()[Coins];
    const int32_t won = raid(FirstNeighbour + 8);
    EXPECT_GT(won, 10'000);
    EXPECT_EQ(world.find(FirstNeighbour + 8)->get<Purse>()[Coins], theirs - won);

    // And again, until the hour is over: waiting, gathering, raiding, building.
    for (int minute = 10; minute < 60; ++minute) {
        wait(60);
        ask(1319, idOf(mill));
        if (minute % 10 == 0) raid(FirstNeighbour + 8);
        for (const Building& house : std::vector<Building>(me.get<Town>().buildings))
            if (isA(house, HouseKind::PennyMill) || isA(house, HouseKind::SlingerTower)) build(house.id);
        ASSERT_GE(purse[Coins], 0);
        ASSERT_LE(me.get<Town>().jobs.size(), 4u);
    }
    wait(12 * 3'600);
    EXPECT_GE(levelOfTown(), levels + 5);
}

TEST_F(Valley, what_isnt_allowed_changes_nothing) {
    const auto town = me.get<Town>().buildings.size();
    const int32_t coins = purse[Coins];
    const MSG_REQUEST_BUILD wrong[] = {
        {{}, 0, 1, -1, 5, 5, 1},     // a second Great Lamp
        {{}, 0, 8, -1, 39, 39, 1},   // a tower in the middle of it
        {{}, 0, 41, -1, 5, 5, 1},    // a pedlar's tent without a pedlar
        {{}, 0, 9999, -1, 5, 5, 1},  // nobody knows what
    };
    for (const MSG_REQUEST_BUILD& request : wrong) ask(request);
    ask(1319, idOf(8));
    ask(1305, idOf(8));
    EXPECT_EQ(me.get<Town>().buildings.size(), town);
    EXPECT_EQ(purse[Coins], coins);
    EXPECT_TRUE(me.get<Town>().jobs.empty());
}

TEST_F(Valley, a_report_counts_what_had_room) {
    constexpr int32_t room = 1'000;
    purse[Coins] = roomFor(me, Coins) - room;
    heard(0);
    EXPECT_EQ(raid(FirstNeighbour + 8), room);
    EXPECT_EQ(last<MSG_RESP_FINISHBATTLE>(me).money, room);
}

TEST_F(Valley, a_raid_that_was_broken_off_is_over_and_the_robbed_save_again) {
    constexpr int64_t puddle = FirstNeighbour + 8;
    Purse& theirs = world.find(puddle)->get<Purse>();
    const int32_t full = theirs[Coins];
    raid(puddle);
    ask(MSG_REQUEST_BATTLEPLAYER{.user = puddle});
    ask(2009);
    EXPECT_LT(theirs[Coins], full);
    me.get<Town>().protectedUntil = 1e18;
    sendHome(me, false, false);  // the game was killed
    EXPECT_EQ(me.get<Raid>().enemy, 0);
    EXPECT_FALSE(me.get<Raid>().begun);
    wait(12 * 3'600);
    ask(MSG_REQUEST_BATTLEPLAYER{.user = puddle});
    EXPECT_EQ(theirs[Coins], full);
}

TEST_F(Valley, only_a_town_that_the_server_has_picked_pays_ribbons) {
    constexpr int64_t anybody = -1, puddle = FirstNeighbour + 8;
    const auto ribbonsOf = [&](int64_t userId) {
        const int32_t before = purse[Ribbons];
        ask(MSG_REQUEST_BATTLEPLAYER{.user = userId});
        ask(2009);
        ask(MSG_REQUEST_DEFENDERBATTLELOSING{.kind = LostBuilding, .percent = 100});
        ask(1019);
        EXPECT_EQ(last<MSG_RESP_FINISHBATTLE>(me).honor, purse[Ribbons] - before);
        return purse[Ribbons] - before;
    };
    EXPECT_GT(ribbonsOf(anybody), 0);
    EXPECT_EQ(ribbonsOf(puddle), 0);
}

TEST_F(Valley, a_dozen_raids_lead_to_as_many_towns_that_grow_with_the_raider) {
    Account& beginner = *world.find(Newcomer);
    const auto lamp = std::ranges::find(beginner.get<Town>().buildings, Houses::GreatLamp, &Building::baseId);
    std::map<int64_t, size_t> sizes;
    std::set<int32_t> loot;
    for (int8_t level : {0, 3, 6}) {
        lamp->level = level;
        std::set<int64_t> towns;
        for (int i = 0; i < 12; ++i) {
            beginner.get<Purse>()[Coins] = 1'000;
            answerRequest(beginner, Message(MSG_REQUEST_BATTLEPLAYER{.user = -1}));
            Account& town = *world.find(beginner.get<Raid>().enemy);
            towns.insert(town.userId);
            loot.insert(town.get<Purse>()[Coins]);
            const auto& houses = town.get<Town>().buildings;
            EXPECT_GT(houses.size(), std::exchange(sizes[town.userId], houses.size())) << int(level);
            std::set<std::pair<int, int>> taken;
            for (const Building& house : houses) {
                const int tiles = tables().GetBuildInfo(house.baseId)->Size;
                for (int tile = 0; tile < tiles * tiles; ++tile)
                    EXPECT_TRUE(taken.emplace(house.x / 2 + tile % tiles, house.y / 2 + tile / tiles).second)
                        << town.get<Profile>().name << " " << int(house.baseId);
            }
        }
        EXPECT_EQ(towns.size(), 12u);
    }
    EXPECT_GT(loot.size(), 30u);
}

TEST_F(Valley, whoever_sets_out_has_left_the_last_battle) {
    const MSG_REQUEST_INSTANCE night{.battle = 1};
    const auto loot = [&] {  // of the box that only a night that was held leaves
        const int32_t before = purse[Dew];
        ask(1835);
        return purse[Dew] - before;
    };
    ask(1852, night);
    ask(1019);  // before anybody has come
    EXPECT_EQ(heard(1834), 1);
    EXPECT_EQ(loot(), 0);

    ask(1852, night);
    ask(1830, night);
    heard(0);
    raid(FirstNeighbour + 8);
    EXPECT_EQ(heard(1020), 1);
}

TEST_F(Valley, pedlars_pay_what_they_show_and_others_follow) {
    const auto visitors = [&] { return ask(1349), last<MSG_RESP_GOBLIN_EVENT_INFO>(me); };
    const MSG_RESP_GOBLIN_EVENT_INFO first = visitors();
    ASSERT_EQ(first.count, 3);

    constexpr double hour = 3'600;
    const T_GoblinEvent& coins = *tables().GetGoblinEventInfo(first.goblins[0].kind);
    ask(MSG_REQUEST_GOBLIN_EVENT_TRIGGER{{}, 0, first.goblins[0].kind, 1, first.goblins[0].id, 0, 5, 5});
    const int32_t tent = idOf(uint8_t(coins.BuildingId));
    wait(hour + 1);
    purse[Coins] = 0;
    ask(1346, MSG_REQUEST_VALUE{{}, 0, tent});
    const int bonus =
        tables().GetNobilityInfoByBattlePower(int32_t(me.get<Profile>().battlePower()))->GoblinAdd;
    EXPECT_GT(bonus, 0);
    EXPECT_EQ(purse[Coins], coins.BaseYield + coins.BaseYield * bonus / 100);

    // The others are still who they were: the game knows them by what they have offered.
    wait(hour);
    const MSG_RESP_GOBLIN_EVENT_INFO next = visitors();
    ASSERT_EQ(next.count, 3);
    for (int i = 0; i < 2; ++i) EXPECT_EQ(next.goblins[i].kind, first.goblins[i + 1].kind);
    wait(12 * hour);
    EXPECT_NE(visitors().goblins[1].kind, first.goblins[1].kind);

    // The game would send a beginner away from them.
    Account& newcomer = *world.find(Newcomer);
    newcomer.online = true;
    sendHome(newcomer, false, false);
    EXPECT_EQ(last<MSG_RESP_GOBLIN_EVENT_INFO>(newcomer).count, 0);
}

TEST_F(Valley, whoever_is_nearly_done_leaves_his_house_for_the_next_one) {
    constexpr uint8_t mill = 4, tower = 8;
    me.get<Town>().builders = 1;
    purse[Coins] = 1'000'000;
    build(idOf(tower));
    ASSERT_EQ(me.get<Town>().jobs.size(), 1u);
    heard(0);
    build(idOf(mill));
    EXPECT_EQ(heard(1301), 0);
    // His last minutes cost nothing, so the game asks for nothing.
    wait((me.get<Town>().jobs[0].ends - now()) / 1000 - 200);
    const int32_t sparks = purse[Sparks];
    build(idOf(mill));
    EXPECT_EQ(heard(1301), 1);
    EXPECT_EQ(purse[Sparks], sparks);
    EXPECT_EQ(me.get<Town>().jobs.size(), 1u);
}

TEST_F(Valley, sparks_stand_in_for_missing_coins) {
    constexpr uint8_t tower = 8;
    constexpr int32_t cook = 1;
    Building& evolves = *me.get<Town>().find(idOf(tower));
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
    ask(1411, cook);
    EXPECT_TRUE(paid(1412));
    ask(1321, MSG_REQUEST_BUILDING_WITH{{}, 0, evolves.id, level->Evolution.front().First});
    EXPECT_TRUE(paid(1322));
    ask(1508, int32_t(rises->id));
    EXPECT_TRUE(paid(1509));
}

TEST_F(Valley, whoever_calls_a_dozen_heroes_at_once_meets_them_all) {
    constexpr uint16_t keepsake = 6211;
    constexpr int dozen = 12;  // more than one record has room for
    put(me, keepsake, dozen);
    const size_t before = me.get<Heroes>().crew.size();
    ask(MSG_REQUEST_USEITEM{.count = 1, .items = {{keepsake, dozen}}});
    EXPECT_EQ(me.get<Heroes>().crew.size(), before + dozen);
    EXPECT_EQ(heard(2522), 2);
}

TEST_F(Valley, a_gift_bag_is_sold_once) {
    constexpr uint16_t parcel = 280, dew = 102;  // it promises some, and the parcel has none
    const int32_t sparks = purse[Sparks];
    const int before = countOf(me, parcel), dewBefore = countOf(me, dew);
    for (int i = 0; i < 2; ++i) ask(MSG_REQUEST_FILLSTORAGECREDIT{.kind = 2, .amount = 1});
    EXPECT_EQ(countOf(me, parcel), before + 1);
    EXPECT_EQ(countOf(me, dew), dewBefore + 5);
    EXPECT_EQ(purse[Sparks], sparks - 100);
}

TEST_F(Valley, eggs_hatch_and_the_smith_gives_while_nobody_looks) {
    for (int egg : {1, 1, 2}) ask(3414, egg);
    heard(0);
    engine::Time::step(3 * 86'400'000.0);
    step(me);
    const auto outbox = me.outbox;
    EXPECT_EQ(last<MSG_RESP_PET_EGG_HATCH_INFO>(me).hatching, 3);
    me.outbox = outbox;
    const uint32_t stones = last<MSG_UPDATE_SOULARMS_INFO>(me).points;
    EXPECT_EQ(stones, 2'000u + 4 * 50);  // and on the day of the first visit
    did(me, Deed::Night);
    EXPECT_EQ(last<MSG_UPDATE_SOULARMS_INFO>(me).points, stones + 100);
}

TEST_F(Valley, things_are_worth_what_they_say) {
    constexpr uint16_t portrait = 206, strongTea = 91;
    const int32_t coins = purse[Coins], price = tables().GetItemDBInfo(portrait)->SellValue;
    ASSERT_NE(price, 50);
    ask(MSG_REQUEST_SELLITEM{.item = {portrait, 2}});
    EXPECT_EQ(purse[Coins], coins + 2 * price);
    constexpr int32_t spell = 1;
    ask(1608, spell);
    EXPECT_EQ(purse[Coins], coins + 2 * price + tables().GetMagicLvlInfo(spell, 1)->Gold);

    put(me, strongTea, 5);
    for (int cup = 0; cup < 5; ++cup) {
        ask(MSG_REQUEST_USEITEM{{}, 0, 1, 0, 1, {{strongTea, 1}}, 0});
        EXPECT_GE(last<MSG_RESP_REFRESHHEROTALENT2>(me).talent % 10, 3);
    }

    // A draw always brings another talent than the one he has.
    Hero& drinker = me.get<Heroes>().crew.front();
    for (uint16_t talent = 1; talent <= 8; ++talent)
        for (int cup = 0; cup < 8; ++cup) {
            drinker.talent = uint16_t(talent * 10 + 1);
            purse[Sparks] = 1'000;
            ask(MSG_REQUEST_REFRESHHEROTALENT{.kind = TalentPaid, .hero = drinker.id});
            EXPECT_NE(last<MSG_RESP_REFRESHHEROTALENT2>(me).talent / 10, talent);
        }
}

TEST_F(Valley, the_first_week_counts_what_is_done) {
    Account& newcomer = *world.find(Newcomer);
    newcomer.online = true;
    sendHome(newcomer, false, false);
    const auto progress = [&](Deed deed) {
        did(newcomer, deed);
        step(newcomer);
        return last<MSG_RESP_UPDATETARGETTASK>(newcomer).task.progress;
    };
    EXPECT_EQ(progress(Deed::BoardTask), 1u);
    EXPECT_EQ(progress(Deed::BoardTask), 2u);
    EXPECT_EQ(progress(Deed::Lesson), 1u);

    // Whoever has answered the bell still counts when he has given a lesson and gone.
    auto& crew = newcomer.get<Heroes>().crew;
    const auto most = uint32_t(crew.size()) + 1;
    crew.push_back({.kind = 731, .id = 9});
    step(newcomer);
    crew.pop_back();
    engine::Time::step(24 * 3'600'000);
    step(newcomer);
    const auto week = last<MSG_RESP_TARGETTASKINFO>(newcomer);
    EXPECT_EQ(week.day, 2u);
    constexpr uint8_t heroes = 2;
    const auto* task = std::ranges::find(week.tasks, heroes, &AchievementTask::id);
    ASSERT_NE(task, std::end(week.tasks));
    EXPECT_EQ(task->progress, most);
}

TEST_F(Valley, a_night_gives_back_what_the_day_has_taken) {
    constexpr double night = 10 * 3'600;
    for (int i = 0; i < 3; ++i) ask(1852, MSG_REQUEST_INSTANCE{.battle = 1});
    EXPECT_EQ(last<MSG_RESP_INSTANCE_INFO>(me).attempts, 0);
    wait(night);
    EXPECT_EQ(last<MSG_RESP_INSTANCE_INFO>(me).attempts, 3);

    const auto stamina = [this] { return int(last<MSG_RESP_SP_INFO>(me).stamina); };
    ask(2115);
    const int rested = stamina();
    ask(MSG_REQUEST_MOVEPLOTPOINT{.cell = 1, .steps = 20});
    EXPECT_EQ(stamina(), rested - 20);
    wait(night);
    EXPECT_GE(stamina(), rested);

    for (int i = 0; i < 20; ++i) ask(2114);  // more than anybody may buy in a day
    const int bought = last<MSG_RESP_SP_INFO>(me).purchases;
    EXPECT_GT(bought, 1);
    EXPECT_LT(bought, 20);
    wait(24 * 3'600);
    ask(2114);
    EXPECT_EQ(last<MSG_RESP_SP_INFO>(me).purchases, 1);
}

TEST_F(Valley, guards_come_back_though_nobody_has_emptied_the_chest_on_their_field) {
    const auto guards = [this] {
        ask(MSG_REQUEST_SANDTABLEINFO{});
        return last<MSG_RESP_SANDTABLEECTYPE>(me).teams[0];
    };
    const int16_t cell = guards().cell;
    const auto walk = [&](int to) { ask(MSG_REQUEST_MOVEPLOTPOINT{.cell = uint16_t(to), .steps = 1}); };
    walk(cell);
    ask(2120);
    ask(2123);  // with sparks
    ASSERT_TRUE(guards().state == MSG_RESP_SANDTABLEVENT_TEMP::Over);
    ask(MSG_REQUEST_ADVANCEDEVENTTRIGGER{.cell = cell});
    EXPECT_EQ(last<MSG_RESP_UPDATECHESTINFO>(me).chest.cell, cell);
    walk(cell + 1);
    wait(3 * 3'600);
    EXPECT_FALSE(guards().state == MSG_RESP_SANDTABLEVENT_TEMP::Over);
}

TEST_F(Valley, whoever_has_helped_against_the_world_boss_gets_his_share_also_later) {
    ask(MSG_REQUEST_WORLDBOSS_DONATERES{.amount = 20'000, .resource = 1});
    EXPECT_GT(last<MSG_RESP_WORLDBOSS_DONATERES>(me).donation, 0u);
    wait(24 * 3'600);
    const auto& parcels = me.get<Mail>().parcels;
    const size_t before = parcels.size();
    ask(3300);
    const size_t after = parcels.size();
    EXPECT_GT(after, before);
    ask(3300);
    EXPECT_EQ(parcels.size(), after);
}

TEST_F(Valley, a_card_is_had_whole_for_two_raids_and_others_follow) {
    constexpr uint8_t cards = 71;
    const auto play = [this](uint16_t id, uint8_t choice) {
        ask(id, MSG_REQUEST_AC_GAME{.mark = cards, .choice = choice});
        return heard(id + 1);
    };
    for (int turned = 0; turned < 3; ++turned) {
        EXPECT_EQ(play(6115, 2), 1);
        EXPECT_EQ(play(6117, 1), 0);
        did(me, Deed::Raid, 2);
        EXPECT_EQ(play(6117, 1), 1);
    }
    EXPECT_EQ(play(6115, 2), 0);
    wait(5 * 3'600);
    ask(MSG_REQUEST_AC_TAG{.type = ActivityEntry, .mark = cards});
    EXPECT_EQ(play(6115, 2), 1);
}

TEST_F(Valley, races_pay_each_day_and_once_more_when_a_season_ends) {
    wait(0);
    int days = 0, seasons = 0;
    for (int day = 0; day < 16; ++day) {
        wait(24 * 3'600);
        const auto paid = last<MSG_RESP_NEW_RACING_REWARD_INFO>(me);
        days += paid.rank > 0;
        seasons += paid.seasonRank > 0;
    }
    EXPECT_EQ(days, 16);
    EXPECT_EQ(seasons, 1);
}

TEST_F(Valley, a_club_goes_on_while_a_member_is_away) {
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = 1});
    wait(1);
    const auto boss = [&] {
        ask(2302);
        return last<MSG_RESP_CONSORTIABOSSINFOEX>(me).onlyHP;
    };
    const auto chests = [&] {
        ask(3516, DomainLongRequest{});
        return int(last<MSG_RESP_DOMAIN_GUILDCHEST>(me).count);
    };
    const int32_t before = boss();
    ASSERT_GT(before, 0);
    ASSERT_EQ(chests(), 0);
    me.online = false;
    engine::Time::step(25 * 60'000);
    me.online = true;
    sendHome(me, false, false);
    wait(0);
    EXPECT_LT(boss(), before * 3 / 4);
    EXPECT_EQ(chests(), 2);

    // Twenty a day are enough.
    for (int hour = 0; hour < 4; ++hour) wait(3'600);
    ask(3516, DomainLongRequest{});
    EXPECT_EQ(last<MSG_RESP_DOMAIN_GUILDCHEST>(me).points, tables().welfareUnlimited());
}

TEST_F(Valley, a_nights_daily_reward_is_offered_once_a_day) {
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = 1});
    Club& club = *world.commons().get<Clubs>().find(1);
    club.leader()->job = 0;
    club.find(Tilda)->job = 1;
    hillOf(world, club).nights.level = 3;
    const auto offered = [&] {
        ask(3551, DomainLongRequest{.value = 3});
        return int(last<MSG_RESP_CONSORTIACHATBRO>(me).defendReward);
    };
    EXPECT_EQ(offered(), 2);
    ask(MSG_REQUEST_GUILD_DEFEND_GET_REWARD{.level = 2, .kind = DefendDaily});
    EXPECT_EQ(offered(), 0);
    wait(24 * 3'600);
    EXPECT_EQ(offered(), 2);
}

TEST_F(Valley, the_ranking_of_nights_shows_how_long_the_best_one_took) {
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = 1});
    Club& club = *world.commons().get<Clubs>().find(1);
    club.leader()->job = 0;
    club.find(Tilda)->job = 1;
    EXPECT_TRUE(holdsFirstNight(club));
    ask(MSG_REQUEST_RANKINFO{.type = RankGuildDefence});
    const auto page = last<MSG_RESP_RANKINFO>(me);
    const auto own =
        std::ranges::find(page.entries, int64_t(Tilda), [](const auto& e) { return int64_t(e.user); });
    ASSERT_NE(own, std::end(page.entries));
    // The last of them come after 50 seconds, and at dawn it is over.
    EXPECT_GT(own->first, 50'000);
    EXPECT_LE(own->first, 180'000);
    EXPECT_NE(own->first, 61'000);
}

TEST_F(Valley, the_fair_has_its_news_in_every_language) {
    const auto titleIn = [&](uint32_t language) {
        speak(language);
        const auto notices = readActivityNotices(pageAt(world, "/fair-news"));
        return notices && notices->contains(1) ? notices->at(1).title : "";
    };
    constexpr uint32_t english = 2;
    std::set<std::string> titles;
    for (uint32_t language : {1u, 3u, 4u, 15u, english}) titles.insert(titleIn(language));
    EXPECT_EQ(titles.size(), 5);
    EXPECT_FALSE(titles.contains(""));
}

TEST_F(Valley, a_club_has_the_place_at_which_the_lists_show_it) {
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = 1});
    const auto placeIn = [&](int32_t kind) {
        ask(MSG_REQUEST_RANKCONSORTIA{.kind = kind});
        const auto page = last<MSG_RESP_RANKCONSORTIA>(me);
        const auto own =
            std::ranges::find(page.guilds, 1, [](const auto& club) { return int(club.guildId); });
        return int(own - std::begin(page.guilds)) + 1;
    };
    const int richest = placeIn(MSG_REQUEST_RANKCONSORTIA::ByWealth);
    const int strongest = placeIn(MSG_REQUEST_RANKCONSORTIA::ByPower);
    ASSERT_NE(richest, strongest);
    ask(2206);
    const auto own = last<MSG_RESP_CONSORTIAMYSELF>(me);
    EXPECT_EQ(own.rankingPlace, richest);
    EXPECT_EQ(own.rank, strongest);
}

TEST_F(Valley, who_looks_for_a_club_sees_those_that_would_take_him) {
    const auto clubsOf = [&](int32_t kind) {
        ask(MSG_REQUEST_RANKCONSORTIA{.kind = kind});
        return last<MSG_RESP_RANKCONSORTIA>(me);
    };
    const auto list = clubsOf(MSG_REQUEST_RANKCONSORTIA::List);
    ASSERT_GT(list.count, 0);
    EXPECT_LT(list.count, clubsOf(MSG_REQUEST_RANKCONSORTIA::ByPower).count);
    for (const auto& club : std::span(list.guilds, list.count)) {
        EXPECT_LT(club.members, club.maxMembers) << club.name;
        EXPECT_LE(uint32_t(club.neededPower), me.get<Profile>().battlePower()) << club.name;
    }
}

TEST_F(Valley, a_clubs_window_counts_the_battle_while_it_is_fought) {
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = 1});
    for (int quarter = 0; quarter < 8; ++quarter) {
        wait(15 * 60);
        ask(3102);
        const uint32_t points = last<MSG_RESP_CONSORTIA_BATTLE_INFO>(me).guildScore;
        ask(2206);
        EXPECT_EQ(last<MSG_RESP_CONSORTIAMYSELF>(me).battleScore, int32_t(points));
    }
}

TEST_F(Valley, the_end_of_a_club_battle_is_heard_at_once) {
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = 1});
    wait(1);
    ask(3100);
    const auto before = last<MSG_RESP_CONSORTIA_BATTLE_TIME>(me);
    wait(before.seconds + 1);
    EXPECT_NE(last<MSG_RESP_CONSORTIA_BATTLE_TIME>(me).runs, before.runs);
}

// One hero who has come far takes what lies near; the castle in the middle wants more of them.
TEST_F(Valley, the_farther_a_fort_the_stronger_its_guards) {
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = 1});
    wait(1);
    const auto hero =
        std::ranges::find_if(me.get<Heroes>().crew, [](const auto& h) { return levelOf(h) == 100; });
    ASSERT_NE(hero, me.get<Heroes>().crew.end());
    ask(MSG_REQUEST_TERRITORY_ENTER{});
    MSG_REQUEST_TERRITORY_SET_LINEUP lineup{.count = 1};
    lineup.heroes[0].hero = hero->id;
    lineup.heroes[0].cell = 5;
    ask(3208, lineup);
    enum : uint8_t { ours = 5, fort = 11, castle = 15, lost = 0, won = 1 };
    const auto march = [&](uint8_t target) {
        ask(3210, MSG_REQUEST_TERRITORY{.second = target});
        wait(11);
        wait(51);
        return last<TerritoryAnswer>(me, 3234).first;
    };
    march(ours);
    EXPECT_EQ(march(fort), won);
    EXPECT_EQ(march(castle), lost);

    // He is down, whoever leaves the map and comes back, until the next round begins.
    const auto fallen = [&] {
        ask(MSG_REQUEST_TERRITORY_ENTER{});
        const auto m = last<MSG_RESP_TERRITORY_LINEUP>(me);
        return m.deadCount ? m.dead[0] : 0;
    };
    EXPECT_EQ(fallen(), hero->id);
    ask(3208, lineup);
    EXPECT_NE(last<MSG_RESP_TERRITORY_SET_LINEUP>(me).result, 0);
    wait(20 * 60);
    EXPECT_EQ(fallen(), 0);
}

TEST_F(Valley, the_end_of_a_war_is_shown_on_its_map_alone) {
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = 1});
    wait(1);
    const auto isRefused = [&] {
        ask(MSG_REQUEST_TERRITORY_ENTER{});
        return last<MSG_RESP_TERRITORY_ENTER>(me).result;
    };
    for (const bool comesHome : {false, true}) {
        for (int minute = 0; minute < 20 && isRefused(); ++minute) wait(60);
        if (comesHome) sendHome(me, false, false);
        wait(61 * 60);
        EXPECT_EQ(heard(3225), !comesHome);
    }
}

TEST_F(Valley, whoever_stands_in_a_fort_defends_it) {
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = 1});
    wait(1);
    constexpr uint8_t ours = 9, fell = 9;  // beside another club's camp
    ask(MSG_REQUEST_TERRITORY_ENTER{});
    const auto station = [&](int level) {
        MSG_REQUEST_TERRITORY_SET_LINEUP lineup{.count = 1};
        lineup.heroes[0].hero = std::ranges::find_if(me.get<Heroes>().crew, [=](const auto& h) {
                                    return levelOf(h) == level;
                                })->id;
        lineup.heroes[0].cell = 5;
        ask(3208, lineup);
        ask(3210, MSG_REQUEST_TERRITORY{.second = ours});
        wait(11);
    };
    // Until somebody has come for it.
    const auto defence = [&] {
        TerritoryAnswer report{};
        int minute = 0;
        do {
            wait(60);
            report = last<TerritoryAnswer>(me, 3234);
        } while (!report.head.length && ++minute < 50);
        EXPECT_TRUE(report.head.length);
        return report;
    };
    station(200);
    EXPECT_EQ(defence().first, 1);
    station(1);
    EXPECT_EQ(defence().second, fell);
}

TEST_F(Valley, what_a_club_lends_helps_in_the_next_raid) {
    constexpr int64_t puddle = FirstNeighbour + 8;
    constexpr uint16_t sacks = 5;
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = 1});
    purse[GuildWealth] = 10'000;
    purse[Coins] = 0;
    ask(3512, DomainChoice{.target = sacks});
    const int32_t& theirs = world.find(puddle)->get<Purse>()[Coins];
    const int32_t before = theirs, won = raid(puddle);
    EXPECT_GT(won, 0);
    EXPECT_NEAR(won, (before - theirs) * 1.15, 5);
    const auto help = last<MSG_RESP_DOMAIN_BATTLE_BUFFER>(me);
    EXPECT_EQ(help.count, 1);
    EXPECT_EQ(help.buffs[0], sacks);
}

TEST_F(Valley, a_club_whose_leader_stays_away_chooses_another) {
    Clubs& clubs = world.commons().get<Clubs>();
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = 1});
    Club& club = *clubs.find(1);
    club.leader()->job = 0;
    club.find(Tilda)->job = 1;
    const auto isBackAfter = [&](int days) {
        wait(0);
        me.online = false;
        engine::Time::step(days * 86'400'000.);
        me.online = true;
        sendHome(me, false, false);
        return club.leader()->userId == Tilda;
    };
    EXPECT_TRUE(isBackAfter(11));
    EXPECT_FALSE(club.voteEnds);
    EXPECT_TRUE(isBackAfter(12));
    EXPECT_TRUE(club.voteEnds);  // he can still see who will have his chair
    EXPECT_FALSE(isBackAfter(1));
}

TEST_F(Valley, whoever_hears_of_a_new_day_finds_it_begun) {
    const double end = midnight();
    wait((end - now()) / 1000 - 2);
    heard(0);
    int steps = 0;
    while (!heard(1047) && ++steps < 100) wait(0.1);
    ASSERT_LT(steps, 100);
    EXPECT_GT(midnight(), end);
}

TEST_F(Valley, twice_a_teams_prize_is_the_same_prize_twice) {
    constexpr uint16_t dungeon = 1001;
    purse[Sparks] = 10'000;
    for (int run = 0; run < 8; ++run) {  // each prize is drawn
        openRoom(me, TeamDungeons, dungeon, true);
        countDown(me, TeamDungeons);
        wait(4);
        finishTogether(me, TeamDungeons, true);
        const auto won = last<MSG_RESP_ROOM_RESULT>(me, 2630);
        ASSERT_EQ(won.count, 1);
        if (won.isFirst) ask(2642, MSG_REQUEST_ROOM_REWARD{});
        const auto item = uint16_t(won.rewards[0].item);
        const int before = countOf(me, item), sparks = purse[Sparks];
        ask(2642, MSG_REQUEST_ROOM_REWARD{.ordinary = 1, .second = 1});
        EXPECT_EQ(countOf(me, item), before + 2 * won.rewards[0].count);
        EXPECT_LT(purse[Sparks], sparks);
    }
}

TEST_F(Valley, contests_go_on_while_nobody_plays) {
    wait(0);
    me.get<TeamTries>().of[TeamDungeons].left = 0;
    addTries(me, TeamDungeons, 0);
    for (int run = 0; run < 4; ++run) {
        ask(MSG_REQUEST_RACINGINFO{});
        ask(MSG_REQUEST_NEW_RACING_BATTLE{.enemy = last<MSG_RESP_NEW_RACING_INFO>(me).enemies[0].userId});
        ask(1762);
    }
    ASSERT_EQ(last<MSG_RESP_NEW_RACING_ADD_NUM>(me).left, 1u);
    me.online = false;
    engine::Time::step(3 * 86'400'000.0);
    me.online = true;
    const int32_t before = purse[Ribbons];
    sendHome(me, false, false);
    wait(0);
    const auto said = me.outbox;
    EXPECT_EQ(last<MSG_RESP_NEW_RACING_ADD_NUM>(me).left, 5u);
    me.outbox = said;
    EXPECT_EQ(last<MSG_RESP_ROOM_ENTRIES>(me, 2633).left, tables().teamDungeonLimits().number);
    me.outbox = said;
    const int32_t place = last<MSG_RESP_NEW_RACING_REWARD_INFO>(me).rank;
    const RacingReward* daily = tables().GetRacingAward(place);
    const RacingEachPrize* lost = tables().GetRacingEachPrize(place);  // he went in the middle of a race
    ASSERT_TRUE(daily && lost);
    const auto ribbons = std::ranges::find(daily->items, 0, &RacingRewardItem::id);
    ASSERT_NE(ribbons, daily->items.end());
    EXPECT_EQ(purse[Ribbons] - before, 3 * ribbons->count + lost->values[2]);
}

TEST_F(Valley, somebody_races_for_the_place_of_whoever_is_away) {
    wait(0);
    me.online = false;
    engine::Time::step(8 * 3'600'000);
    me.online = true;
    sendHome(me, false, false);
    ask(MSG_REQUEST_RACINGINFO{});
    const auto info = last<MSG_RESP_NEW_RACING_INFO>(me);
    ASSERT_EQ(info.reportCount, 1);
    const NewRacingReportInfo& report = info.reports[0];
    EXPECT_FALSE(report.attacked);
    EXPECT_FALSE(report.attackerWon);  // Tilda's heroes are great ones
    EXPECT_EQ(report.change, 0);
    EXPECT_NEAR(report.seconds, 4 * 3'600, 60);
    std::string film;
    const std::string packed = pageAt(world, "/video?video=" + std::to_string(report.video));
    ASSERT_TRUE(VideoFileManager::unpackVideo(packed, film));
    const auto seen = video::read(film);
    ASSERT_TRUE(seen);
    EXPECT_EQ(seen->head.kind, video::Head::OfArena);
    EXPECT_GT(seen->frames.size(), 50u);
}

TEST_F(Valley, whatever_can_be_used_is_used) {
    enum {
        ByRequest = 1,
        PetGroup = 1,
        NamePlate = 44,
        Polish = 2029
    };  // the plate has a request of its own
    const auto use = [&](uint16_t item, int32_t target = -1) {
        const int before = countOf(me, item);
        put(me, item);
        ask(MSG_REQUEST_USEITEM{.target = target, .count = 1, .items = {{item, 1}}});
        return countOf(me, item) == before;
    };
    for (const auto& [id, item] : tables().items()) {
        if (item->shop_unsing_limit != ByRequest || item->GroupType == PetGroup) continue;
        if (id == NamePlate || id == Polish) continue;
        EXPECT_TRUE(use(id)) << id;
    }

    constexpr uint16_t keepsake = 6731;
    const size_t heroes = me.get<Heroes>().crew.size();
    use(keepsake);
    ASSERT_EQ(me.get<Heroes>().crew.size(), heroes + 1);
    EXPECT_EQ(me.get<Heroes>().crew.back().kind, 731);

    // One task of a board is done because a stamp says so, and no second one.
    constexpr uint16_t aRaid = 10301, another = 10302;
    EXPECT_TRUE(use(DoneStamp, aRaid));
    EXPECT_FALSE(use(DoneStamp, another));
    // Slips are for the pause.
    EXPECT_FALSE(use(NewTaskSlip));
    wait(8 * 3600 + 60);
    for (int i = 0; i < 2; ++i) EXPECT_EQ(use(NewTaskSlip), i == 0);
    EXPECT_TRUE(use(DoneStamp, aRaid));
}

TEST_F(Valley, a_ticket_is_one_more_race) {
    constexpr uint16_t ticket = 49;
    ask(MSG_REQUEST_RACINGINFO{});
    ask(MSG_REQUEST_NEW_RACING_BATTLE{.enemy = last<MSG_RESP_NEW_RACING_INFO>(me).enemies[0].userId});
    ask(1762);
    EXPECT_EQ(last<MSG_RESP_NEW_RACING_ADD_NUM>(me).left, 4u);
    put(me, ticket);
    ask(MSG_REQUEST_USEITEM{.count = 1, .items = {{ticket, 1}}});
    EXPECT_EQ(last<MSG_RESP_NEW_RACING_ADD_NUM>(me).left, 5u);
}

TEST_F(Valley, who_leaves_the_cards_lying_takes_the_free_one_home) {
    ask(MSG_REQUEST_MPVE_JOIN{});  // with a neighbour, who fights alone
    ask(4125, MSG_REQUEST_MPVE_USER{});
    CoopReward prize{};
    for (int second = 0; second < 600 && !prize.kind; ++second) {
        wait(1);
        prize = last<MSG_RESP_MPVE_REWARD_LIST>(me).rewards[0];
    }
    ASSERT_TRUE(prize.kind);
    const auto owned = [&] {
        return prize.kind == RewardItem ? countOf(me, prize.id) : purse[Coins] + purse[Dew] + purse[Ribbons];
    };
    const int before = owned();
    for (int i = 0; i < 2; ++i) ask(4104, MSG_REQUEST_MPVE_USER{});
    EXPECT_EQ(owned(), before + prize.amount);
}

TEST_F(Valley, each_stage_of_the_league_is_another_town_and_none_is_weaker_than_the_last) {
    constexpr uint32_t stages = 10;
    std::set<int64_t> met;
    int strongest = 0;
    for (uint32_t stage = 1; stage <= stages; ++stage) {
        ask(MSG_REQUEST_LEAGUEPLAYER{.stage = stage});
        const int64_t opponent = last<MSG_RESP_LEAGUEPLAYER>(me).opponent;
        ASSERT_GT(opponent, 0) << stage;
        EXPECT_TRUE(met.insert(opponent).second) << stage;
        const int level = world.find(opponent)->begins.level;
        EXPECT_GE(level, strongest) << stage;
        strongest = level;
        MSG_RESP_FINISHBATTLE won{};
        finishLeague(me, won, true);
    }
}

TEST_F(Valley, the_league_comforts_whoever_has_tried) {
    MSG_RESP_FINISHBATTLE givenUp{}, lost{.result = 45};
    for (MSG_RESP_FINISHBATTLE* m : {&givenUp, &lost}) finishLeague(me, *m, false);
    EXPECT_EQ(givenUp.honor + givenUp.leaguePoints, 0);
    EXPECT_GT(lost.honor, 0);
}

TEST_F(Valley, the_league_counts_searches_and_wakes_the_fallen_overnight) {
    constexpr uint8_t hero = 1;
    for (int search = 0; search < 2; ++search) ask(MSG_REQUEST_LEAGUEPLAYER{.stage = 1});
    sendHome(me, false, false);
    EXPECT_EQ(last<MSG_RESP_ROLEINFO>(me).leagueAttempts, 4);
    fallInLeague(me, hero);
    EXPECT_TRUE(isDownInLeague(me, hero));
    heard(0);
    wait(24 * 3'600);
    EXPECT_EQ(heard(1560), 1);
    EXPECT_FALSE(isDownInLeague(me, hero));
}

TEST_F(Valley, whoever_is_known_well_enough_sends_a_keepsake) {
    constexpr int32_t burl = 311;
    constexpr uint16_t keepsake = 6311;
    const int before = countOf(me, keepsake);
    for (int i = 0; i < 2; ++i) ask(1554, burl);  // there is enough for one
    EXPECT_EQ(countOf(me, keepsake), before + 1);
}

TEST_F(Valley, a_beginner_races_against_his_equals) {
    Account& beginner = *world.find(Newcomer);
    beginner.online = true;
    MSG_REQUEST_RACINGINFO request{};
    ASSERT_TRUE(answerRequest(beginner, Message(request)));
    const auto m = last<MSG_RESP_NEW_RACING_INFO>(beginner);
    ASSERT_EQ(m.enemyCount, std::size(m.enemies));
    for (const NewRacingEnemyInfo& rival : m.enemies) EXPECT_LE(rival.heroes[0].level, 6) << rival.rank;
}

TEST_F(Valley, a_beginner_finds_towns_of_his_size_however_often_he_looks) {
    Account& beginner = *world.find(Newcomer);
    beginner.online = true;
    beginner.get<Purse>()[Coins] = 100'000;
    MSG_REQUEST_VALUE over{};
    static_cast<MsgHead&>(over.head) = {sizeof over, 1019};
    std::set<int64_t> found;
    for (int search = 0; search < 20; ++search) {
        ASSERT_TRUE(answerRequest(beginner, Message(MSG_REQUEST_BATTLEPLAYER{.user = -1})));
        const int64_t enemy = beginner.get<Raid>().enemy;
        found.insert(enemy);
        EXPECT_LE(world.find(enemy)->get<Profile>().level, 6);
        if (search % 4 == 3) answerRequest(beginner, Message(over));
    }
    EXPECT_GT(found.size(), 1u);
}

TEST_F(Valley, a_full_bingo_card_opens_all_parcels_and_fits_into_the_letter_box) {
    constexpr uint8_t bingo = 5;
    giveFairButtons(me, 100);
    const auto play = [&](uint16_t id, uint8_t choice) {
        ask(id, MSG_REQUEST_AC_GAME{.mark = bingo, .choice = choice});
    };
    // The first row opens the parcels at its ends, and no other.
    for (uint8_t square = 1; square <= 4; ++square) play(6073, square);
    const auto row = last<MSG_RESP_AC_BINGO_SIGN>(me);
    ASSERT_EQ(row.prizeCount, 2);
    EXPECT_EQ(row.prizes[0].number, 7);
    EXPECT_EQ(row.prizes[1].number, 20);

    for (uint8_t square = 5; square <= 16; ++square) play(6073, square);
    for (uint8_t prize = 1; prize <= 20; ++prize) {
        play(6075, prize);
        const auto won = last<MSG_RESP_AC_BINGO_GAIN>(me);
        EXPECT_TRUE(!won.result && won.reward.amount > 0) << int(prize);
    }
    EXPECT_TRUE(hasRoomForParcels(me));
}

// Only a board that goes up while he is there is explained to him.
TEST_F(Valley, a_newcomer_finds_the_notice_board_on_his_second_morning) {
    Account& beginner = *world.find(Newcomer);
    beginner.online = true;
    const auto comesHome = [&] {
        beginner.outbox.clear();
        sendHome(beginner, false, false);
        step(beginner);
        std::vector<int16_t> boards;
        for (const std::string& bytes : beginner.outbox)
            if (const Message m({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
                m.id() == 1914)
                boards.push_back(m.as<MSG_RESP_EXTBATTLETASKINFO>().state);
        return boards;
    };
    EXPECT_EQ(comesHome(), std::vector<int16_t>{0});
    engine::Time::step(20 * 3'600'000);
    EXPECT_EQ(comesHome(), (std::vector<int16_t>{0, 1}));
    EXPECT_EQ(comesHome(), std::vector<int16_t>{1});
}

TEST_F(Valley, parcels_wait_for_a_week) {
    constexpr uint16_t item = 16;
    sendParcels(me, "For the road", {{RewardItem, item, 1}});
    const int held = countOf(me, item);
    const int32_t parcel = me.get<Mail>().parcels.back().id;
    wait(8 * 24 * 3'600);
    ask(1107, parcel);
    EXPECT_NE(last<MSG_RESP_EMAILGOODS>(me).result, 0u);
    EXPECT_EQ(countOf(me, item), held);
}

TEST_F(Valley, nobody_holds_more_of_a_thing_than_its_stack) {
    constexpr uint16_t item = 16;
    put(me, item, 60'000);
    EXPECT_EQ(countOf(me, item), tables().GetItemDBInfo(item)->StackNum);
}

TEST_F(Valley, who_was_robbed_comes_back_and_can_be_watched) {
    const auto before = me.get<Mail>().reports.size();
    constexpr int64_t puddle = FirstNeighbour + 8;
    raid(puddle);
    // Not for a moment's absence, though the clock strikes meanwhile.
    constexpr double minute = 60'000;
    wait((minute - std::fmod(now(), minute) - 100) / 1'000);
    engine::Time::step(200);
    sendHome(me, false, false);
    ASSERT_EQ(me.get<Mail>().reports.size(), before);
    const int32_t coins = purse[Coins];
    const auto soldiers = [this] {
        int sum = 0;
        for (const auto& [yard, kinds] : me.get<Barracks>().soldiers)
            for (auto [soldier, count] : kinds) sum += count;
        return sum;
    };
    const int defenders = soldiers();
    me.online = false;
    engine::Time::step(120'000);
    me.online = true;
    sendHome(me, false, false);

    const Mail& mail = me.get<Mail>();
    ASSERT_EQ(mail.reports.size(), before + 1);
    const auto& report = mail.reports.front();
    EXPECT_EQ(report.userId, puddle);
    EXPECT_EQ(text(report.name), "Sir Puddle");
    EXPECT_GT(report.result & 0x7f, 0);
    EXPECT_LT(purse[Coins], coins);
    EXPECT_GE(report.money, coins - purse[Coins]);  // the mills were robbed, too
    EXPECT_LT(soldiers(), defenders);
    // And whoever came before the player did.
    for (const auto& letter : {report, mail.reports.back()}) {
        const std::string video =
            pageAt(world, "/video?video=" + std::to_string(letter.video) + ".gz&g_id=7");
        std::string raw;
        ASSERT_TRUE(VideoFileManager::unpackVideo(video, raw)) << text(letter.name);
        const auto seen = video::read(raw);
        ASSERT_TRUE(seen);
        EXPECT_GT(seen->frames.size(), 100u);
    }
}

// --- Two players

TEST_F(Valley, a_raid_on_another_player_reaches_him_at_once) {
    Account& other = *world.find(Pim);
    other.online = true;
    const int32_t had = other.get<Purse>()[Coins];
    raid(Pim);
    const auto& report = other.get<Mail>().reports.front();
    EXPECT_EQ(report.userId, me.userId);
    EXPECT_GT(report.money, 0);
    EXPECT_EQ(report.money, had - other.get<Purse>()[Coins]);
    // What the raider's game sends under this number, he can watch.
    EXPECT_EQ(report.video, last<MSG_RESP_BATTLEPLAYER>(me).reportId);
    EXPECT_GT(last<Answer>(other, 1112).value, 0);
}

TEST_F(Valley, friends_part_on_both_sides) {
    Account& other = *world.find(Pim);
    other.online = true;
    MSG_REQUEST_USER farewell{};
    farewell.operation = EndFriendship;
    farewell.userId = Pim;
    ask(1221, farewell);
    const auto heard = last<MSG_RESP_ADDFRIENDEX>(other);
    EXPECT_EQ(heard.operation, EndFriendship);
    EXPECT_EQ(heard.userId, me.userId);
}

TEST_F(Valley, each_hero_in_the_chat_is_known_to_whoever_reads_later) {
    Account& other = *world.find(Pim);
    other.online = true;
    MSG_REQUEST_SOCIAL_CHAT line{};
    line.head = {sizeof line, 1121};
    line.channel = line.World;
    line.kind = ChatContent::Hero;
    for (Account* who : {&me, &other}) {
        setText(line.text, std::to_string(who->get<Heroes>().crew[who == &me].id));
        answerRequest(*who, Message(line));
    }
    ask(1013, int32_t(line.World));
    const auto seen = last<MSG_RESP_GETWORLDCHAT_HEROINFO>(me);
    ASSERT_EQ(seen.count, 2);
    EXPECT_NE(seen.heroes[0].shareId, seen.heroes[1].shareId);
    EXPECT_NE(seen.heroes[0].hero, seen.heroes[1].hero);
}

struct TwoPlayers : Valley {
    TwoPlayers() { other.online = true; }

    Club& club(int32_t id) { return *world.commons().get<Clubs>().find(id); }
    void join(Account& who, int32_t id) {
        if (Club* before = clubOf(who))
            std::erase_if(before->members, [&](auto& m) { return m.userId == who.userId; });
        club(id).members.push_back({who.userId, 0, JobNone, 0});
    }
    template <class Record>
    void askAs(Account& who, uint16_t id, Record record) {
        static_cast<MsgHead&>(record.head) = {sizeof record, id};
        ASSERT_TRUE(answerRequest(who, Message(record)));
    }

    Account& other = *world.find(Pim);
};

// Only one of them steps: the servers reckon for both.
TEST_F(TwoPlayers, a_war_for_territory_is_the_same_for_all) {
    enum : uint8_t { mine = 5, between = 6, theirs = 10, beside = 14 };
    Account& atHome = *world.find(Climber);
    join(me, 1), join(other, 4), join(atHome, 4);
    wait(1);
    MSG_RESP_TERRITORY_ENTER maps[2];
    for (Account* player : {&me, &other}) {
        askAs(*player, 3204, MSG_REQUEST_TERRITORY_ENTER{});
        maps[player == &other] = last<MSG_RESP_TERRITORY_ENTER>(*player);
        MSG_REQUEST_TERRITORY_SET_LINEUP lineup{.count = 1};
        lineup.heroes[0].cell = 5;
        lineup.heroes[0].hero =
            std::ranges::max_element(player->get<Heroes>().crew, {}, [](auto& h) { return levelOf(h); })->id;
        askAs(*player, 3208, lineup);
    }
    EXPECT_EQ(0, std::memcmp(maps[0].guilds, maps[1].guilds, sizeof maps[0].guilds));
    EXPECT_EQ(0, std::memcmp(maps[0].forts, maps[1].forts, sizeof maps[0].forts));

    const auto march = [&](Account& who, uint8_t fort) {
        askAs(who, 3210, MSG_REQUEST_TERRITORY{.second = fort});
        wait(11);
    };
    march(me, mine), march(other, theirs);
    march(me, between), march(other, beside);
    wait(51);
    me.outbox.clear(), other.outbox.clear();
    march(other, between);
    wait(51);
    // One of them has lost, and both know the same of the fort.
    std::string seen[2];
    int won = 0, lost = 0;
    for (Account* player : {&me, &other})
        for (const std::string& bytes : std::exchange(player->outbox, {})) {
            const Message m({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
            if (m.id() == 3224) seen[player == &other] += bytes;
            if (m.id() == 3234) ++(m.as<TerritoryAnswer>().first ? won : lost);
        }
    EXPECT_FALSE(seen[0].empty());
    EXPECT_EQ(seen[0], seen[1]);
    EXPECT_EQ(won, 1);
    EXPECT_EQ(lost, 1);

    wait(61 * 60);
    for (Account* player : {&me, &other}) EXPECT_GT(last<MSG_RESP_TERRITORY_RESULT>(*player).count, 0);
    atHome.online = true;
    for (Account* player : {&me, &other, &atHome}) {
        askAs(*player, 3200, MSG_REQUEST_TERRITORY{});
        EXPECT_EQ(last<MSG_RESP_TERRITORY_TIME>(*player).reward > 0, player != &atHome);
    }
}

TEST_F(TwoPlayers, a_flame_is_guarded_by_one_at_a_time_and_pays_both) {
    join(me, 1), join(other, 1);
    wait(1), wait(1);  // two are after it
    ask(2408, MSG_REQUEST_FLAME_PAGE{});
    const auto thieves = last<MSG_RESP_FLAME_DEFEND_LIST>(me);
    ASSERT_GT(thieves.total, 0);
    const auto stops = [&](Account& who) {
        MSG_REQUEST_FLAME_DEFEND m{};
        m.hero = who.get<Heroes>().crew.front().id;
        m.number = thieves.thieves[0].number;
        askAs(who, 2412, m);
        return int(last<MSG_RESP_FLAME_DEFEND>(who).result);
    };
    constexpr int fights = 0, isTaken = 4;
    EXPECT_EQ(stops(me), fights);
    EXPECT_EQ(stops(other), isTaken);
    ask(MSG_REQUEST_FLAME_DEFEND_RESULT{});  // lost
    EXPECT_EQ(stops(other), fights);

    constexpr double period = 20 * 3'600;
    wait(period);
    for (Account* player : {&me, &other}) {
        const auto news = last<MSG_RESP_CONSORTIACHATBRO>(*player);
        EXPECT_EQ(news.kind, news.FlameLit);
        askAs(*player, 2400, MSG_REQUEST_FLAME_PLAIN{});
        EXPECT_TRUE(last<MSG_RESP_FLAME_INFO>(*player).rewardWaits);
    }
}

TEST_F(TwoPlayers, after_a_night_that_was_held_a_gift_waits_for_all) {
    join(me, 1), join(other, 1);
    std::swap(club(1).leader()->job, club(1).find(Tilda)->job);
    ASSERT_TRUE(holdsFirstNight(club(1)));
    const auto news = [&] { return int(last<MSG_RESP_CONSORTIACHATBRO>(other).kind); };
    EXPECT_EQ(news(), MSG_RESP_CONSORTIACHATBRO::DefendValues);  // they still look on
    wait(180);
    EXPECT_EQ(news(), MSG_RESP_CONSORTIACHATBRO::GiftWaits);
}

TEST_F(TwoPlayers, who_stays_votes_for_himself) {
    join(me, 1), join(other, 1);
    std::swap(club(1).leader()->job, club(1).find(Tilda)->job);
    wait(0);
    me.online = false;
    engine::Time::step(12 * 86'400'000.);
    step(other);
    EXPECT_TRUE(last<MSG_RESP_CONSORTIAMYSELF>(other).voting);
    const auto ballot = [&] {
        return askAs(other, 2275, GuildRequest{}), last<MSG_RESP_CONSORTIAVOTEINFO>(other);
    };
    EXPECT_FALSE(ballot().voted);
    GuildUserRequest vote{};
    vote.userId = Pim;
    askAs(other, 2277, vote);
    EXPECT_TRUE(ballot().voted);
    // The leader is back, and may say that he stays.
    vote.userId = Tilda;
    askAs(me, 2277, vote);
    EXPECT_EQ(last<MSG_RESP_CONSORTIAVOTE>(other).candidate, Tilda);
    wait(25 * 3'600);
    EXPECT_FALSE(last<MSG_RESP_CONSORTIAMYSELF>(other).voting);
}

// Who knocks, whom somebody votes for, and that the club is enrolled.
TEST_F(TwoPlayers, a_club_hears_at_once_what_one_of_it_does) {
    constexpr int32_t ours = 4;  // there is room, and newcomers are looked at first
    join(me, ours);
    std::swap(club(ours).leader()->job, club(ours).find(Tilda)->job);
    MSG_REQUEST_JOINCONSORTIA knocks{};
    knocks.guildId = ours;
    askAs(other, 2228, knocks);
    EXPECT_EQ(last<MSG_RESP_CONSORTIAAUTHUSER>(me).applicants[0].userId, Pim);
    GuildUserRequest invites{};
    invites.invited = FirstVillager + 60;  // who comes at once
    askAs(me, 2254, invites);
    EXPECT_EQ(last<MSG_RESP_CONSORTIAAUTHUSER>(me).total, 2);

    join(other, ours);
    GuildUserRequest vote{};
    vote.userId = Pim;
    askAs(other, 2277, vote);
    EXPECT_EQ(last<MSG_RESP_CONSORTIAVOTE>(me).candidate, Pim);

    wait(1), wait(61 * 60), wait(6 * 60);  // a war, and a rest after it
    other.outbox.clear();
    askAs(me, 3202, MSG_REQUEST_TERRITORY_ENROLL{.slot = 1});
    EXPECT_EQ(last<TerritoryAnswer>(other, 3203).head.id, 3203);
    // Nobody is offered to enrol it again, whenever he comes.
    constexpr int closed = 2;
    askAs(other, 3200, MSG_REQUEST_TERRITORY{});
    EXPECT_EQ(last<MSG_RESP_TERRITORY_TIME>(other).phase, closed);
}

TEST_F(TwoPlayers, both_see_what_each_has_won) {
    constexpr uint16_t dungeon = 1001;
    joinRoom(world, openRoom(me, TeamDungeons, dungeon, true), Pim);
    countDown(me, TeamDungeons);
    wait(4);
    std::map<int64_t, uint32_t> prizes[2];
    for (Account* player : {&me, &other}) {
        finishTogether(*player, TeamDungeons, true);
        const auto result = last<MSG_RESP_ROOM_RESULT>(*player, 2630);
        for (const RoomPlayerReward& won : Message::entries(result.rewards, result.count))
            prizes[player == &other][won.userId] = won.item;
    }
    EXPECT_EQ(prizes[0].size(), 2u);
    EXPECT_EQ(prizes[0], prizes[1]);

    // One of them goes home half-way.
    joinRoom(world, openRoom(me, TeamDungeons, dungeon, true), Pim);
    countDown(me, TeamDungeons);
    wait(4);
    finishTogether(other, TeamDungeons, false);
    finishTogether(me, TeamDungeons, true);
    EXPECT_EQ(last<MSG_RESP_ROOM_RESULT>(me, 2630).count, 1);
}

TEST_F(TwoPlayers, a_call_for_warmth_names_who_has_called) {
    Account& third = *world.find(Climber);
    third.online = true;
    join(me, 1), join(other, 1), join(third, 1);
    for (Account* player : {&third, &other}) {
        askAs(*player, 3414, MSG_REQUEST_VALUE{{}, 0, 1});
        askAs(*player, 3418, MSG_REQUEST_VALUE{});
        EXPECT_EQ(last<MSG_RESP_PET_EGG_PUBLISH_SPEEDHELP>(me).asking, player->userId);
    }
    // The first neighbour has warmed it already.
    const auto seen = last<MSG_RESP_PET_EGG_SPEEDHELPINFO>(third);
    const auto* egg = std::ranges::find(seen.eggs, Pim, &ConsortiaPetEggHelpInfo::userId);
    ASSERT_NE(egg, std::end(seen.eggs));
    EXPECT_EQ(egg->helps, 1);
}

TEST_F(TwoPlayers, what_was_won_for_a_club_stays_there) {
    join(me, 1);
    wait(0);
    const auto pointsOf = [&](int32_t id) {
        join(other, id);
        askAs(other, 3102, MSG_REQUEST_VALUE{});
        return uint32_t(last<MSG_RESP_CONSORTIA_BATTLE_INFO>(other).guildScore);
    };
    const auto fight = [&](bool begins) {
        ask(MSG_REQUEST_CONSORTIA_BATTLE{.target = FirstNeighbour + 7});
        if (begins) ask(2009), ask(MSG_REQUEST_DEFENDERBATTLELOSING{.kind = LostBuilding, .percent = 100});
        ask(1019);
    };
    const uint32_t ours = pointsOf(1), theirs = pointsOf(3);
    fight(false);  // he has only looked
    EXPECT_EQ(pointsOf(3), theirs);
    fight(true);
    const uint32_t won = pointsOf(1);
    EXPECT_GT(won, ours);
    const uint32_t before = pointsOf(5);
    join(me, 5);
    EXPECT_EQ(pointsOf(1), won);
    EXPECT_EQ(pointsOf(5), before);
}

TEST_F(Valley, players_who_want_the_same_dungeon_meet_until_one_is_gone) {
    constexpr uint16_t dungeon = 1001;
    Account& other = *world.find(Pim);
    other.online = true;
    queueForRoom(other, TeamDungeons, dungeon);
    queueForRoom(me, TeamDungeons, dungeon);
    wait(5);
    ASSERT_TRUE(roomOf(me, TeamDungeons));
    EXPECT_TRUE(roomOf(me, TeamDungeons)->find(Pim));
    other.online = false;
    wait(0);
    EXPECT_FALSE(roomOf(me, TeamDungeons)->find(Pim));
}

TEST_F(Valley, works_go_on_while_the_player_is_away) {
    constexpr uint8_t tower = 8;
    purse[Coins] = 100'000;
    build(idOf(tower));
    const int32_t whole = me.get<Town>().find(idOf(tower))->workTime;
    ASSERT_GT(whole, 1'000);
    me.online = false;
    engine::Time::step(600'000);
    me.online = true;
    heard(0);
    sendHome(me, false, false);
    int32_t left = 0;
    for (const std::string& bytes : me.outbox)
        if (const Message m({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()}); m.id() == 1303)
            for (const auto houses = m.as<MSG_RESP_BUILDINGINFO>(); const Building& house : houses.buildings)
                if (house.id == idOf(tower)) left = house.workTime;
    EXPECT_NEAR(left, whole - 600, 2);
}

TEST_F(Valley, pets_lend_a_hand_with_houses_and_find_more_on_the_fog_road) {
    constexpr uint8_t tower = 8;
    constexpr int32_t paysKeepsakes = 4;
    const uint8_t learner = me.get<Heroes>().crew.front().id;
    const auto sweeps = [&] {
        const int32_t keepsakes = purse[Keepsakes];
        const uint32_t exp = me.get<Heroes>().find(learner)->exp;
        ask(MSG_REQUEST_ECTYPECLEAN{{}, 0, paysKeepsakes, 1, {learner}});
        return std::pair(purse[Keepsakes] - keepsakes, me.get<Heroes>().find(learner)->exp - exp);
    };
    const auto [keepsakes, exp] = sweeps();
    ASSERT_GT(exp, 0u);
    for (uint16_t pet : {40001, 40011, 40021}) welcome(me, pet);
    const auto [moreKeepsakes, moreExp] = sweeps();
    EXPECT_EQ(moreKeepsakes, keepsakes + habitOf(me, MagpieFriends));
    EXPECT_GT(moreKeepsakes, keepsakes);
    EXPECT_EQ(moreExp, exp * uint32_t(100 + habitOf(me, BedtimeStories)) / 100);
    EXPECT_GT(moreExp, exp);

    purse[Coins] = 100'000;
    const Building& house = *me.get<Town>().find(idOf(tower));
    const T_BuildLvlInfo& next = *buildingTables().GetBuildLvlInfo(tower, uint8_t(house.level + 2));
    build(house.id);
    const int cheaper = habitOf(me, ManyPaws), sooner = habitOf(me, SmallHands);
    EXPECT_TRUE(cheaper > 0 && sooner > 0);
    EXPECT_NEAR(100'000 - purse[Coins], next.Upgrade_Gold * (100 - cheaper) / 100, 1);
    EXPECT_NEAR(house.workTime, next.Upgrade_Time * (100 - sooner) / 100, 2);
}

// What a flag on the Fog Road promises lies in the town, too.
TEST_F(Valley, towns_on_the_fog_road_have_what_their_flags_promise) {
    dungeonTables().GetDungenNum();  // reads the table
    for (const auto& [id, valley] : dungeonTables().dungeonGroups())
        for (const T_DungenInfo* flag : valley->stages) {
            int64_t stored = 0;
            for (const DungeonTown::House& house : DungeonTown{Stage(flag->ID)}.houses)
                stored += house.stored;
            EXPECT_NEAR(double(stored), double(flag->Gold + flag->Crystal), 10) << flag->GetName();
        }
}

TEST_F(Valley, a_full_yard_waits_until_somebody_has_gone) {
    constexpr uint8_t drillYard = 3;
    constexpr uint16_t cook = 1;
    const int32_t yard = idOf(drillYard);
    auto& there = me.get<Barracks>().soldiers[yard];
    const auto count = [&] {
        int sum = 0;
        for (auto [soldier, number] : there) sum += number * soldierTables().GetSoldierInfo(soldier)->Space;
        return sum;
    };
    const int most = levelOf(*me.get<Town>().find(yard))->Soldiers_Total_Number;
    for (int i = 0; i < 2; ++i) {
        ask(MSG_REQUEST_CREATESOLDIER{.barracks = yard, .soldier = cook, .count = 10});
        wait(24 * 3'600);
    }
    EXPECT_EQ(count(), most);
    ask(1414, yard);  // no spark helps there
    wait(1);
    EXPECT_EQ(count(), most);
    heard(0);
    sendHome(me, false, false);
    EXPECT_EQ(heard(1409), 1);  // his game still knows who waits
    ask(1416, MSG_REQUEST_SOLDIER{.barracks = yard, .soldier = cook});
    wait(3'600);
    EXPECT_EQ(count(), most);
}

TEST_F(Valley, raiders_are_of_his_size_and_leave_him_in_peace_every_second_time) {
    constexpr int absences = 12;
    const Mail& mail = me.get<Mail>();
    const auto before = int32_t(mail.reports.size());  // numbered from 1
    for (int i = 0; i < absences; ++i) {
        me.online = false;
        engine::Time::step(6 * 3'600'000);
        me.online = true;
        sendHome(me, false, false);
        EXPECT_TRUE(me.get<Heroes>().recover.empty());  // who fell hours ago is well again
        wait(60);
    }
    EXPECT_EQ(mail.reports.front().id - before, absences / 2);
    int percent = 0;
    for (const auto& report : mail.reports) {
        if (report.id <= before) continue;
        Account& raider = *world.find(report.userId);
        EXPECT_LE(raider.get<Profile>().battlePower(), me.get<Profile>().battlePower());
        EXPECT_FALSE(isIn(me.get<Friends>().friends, raider.userId));
        percent += report.result & 0x7f;
    }
    EXPECT_LT(percent / (absences / 2), 80);
    // Whoever begins is nobody's prey.
    Account& beginner = *world.find(Newcomer);
    for (int i = 0; i < 3; ++i) {
        sendHome(beginner, false, false);
        engine::Time::step(6 * 3'600'000);
    }
    EXPECT_TRUE(beginner.get<Mail>().reports.empty());
}

TEST_F(Valley, all_that_strengthens_a_hero_counts) {
    const auto power = [this] {
        wait(2);
        return me.get<Profile>().battlePower();
    };
    wait(0);
    uint32_t before = power();
    Hero& hero = me.get<Heroes>().crew.front();
    const auto grows = [&](const char* by) {
        const uint32_t now = power();
        EXPECT_GT(now, before) << by;
        before = now;
    };
    hero.skillExp += 100'000;
    grows("a skill");
    hero.peakLevel += 3;
    grows("peaks");
    ++me.get<Barracks>().levels[1];
    grows("soldiers");
    // A teacher is used up in a lesson, and takes no power with him.
    constexpr uint16_t teacher = 503;
    Hero guest = hero;
    guest.id = 200, guest.kind = teacher;
    me.get<Heroes>().crew.push_back(guest);
    EXPECT_EQ(power(), before);
}

TEST_F(Valley, a_crowd_of_heroes_comes_home_and_newcomers_begin_afresh) {
    constexpr uint8_t relic = 2;
    Heroes& heroes = me.get<Heroes>();
    purse[Keepsakes] = 1'000'000;
    ask(MSG_REQUEST_BATCHEXCHANGEHEROCHIP{.kind = 241, .count = 1});
    const uint8_t id = heroes.crew.back().id;
    ask(MSG_REQUEST_HALLOW_EQUIP{{}, 0, relic, 1, {id}});
    takeToBed(me, *heroes.find(id));
    EXPECT_EQ(specOf(me, *heroes.find(id)).hallow, relic);
    ask(MSG_REQUEST_UPGRADEHERO{.hero = heroes.crew.front().id, .count = 1, .materials = {id}});
    ASSERT_FALSE(heroes.find(id));

    ask(MSG_REQUEST_BATCHEXCHANGEHEROCHIP{.kind = 241, .count = 80});
    ASSERT_TRUE(heroes.find(id));
    EXPECT_EQ(specOf(me, *heroes.find(id)).hallow, 0);
    EXPECT_FALSE(heroes.recover.contains(id));

    me.outbox.clear();
    sendHome(me, false, false);
    std::set<uint8_t> home, described;
    for (const std::string& bytes : me.outbox) {
        const Message m({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
        if (m.id() == 1559)
            for (auto list = m.as<MSG_RESP_HEROINFOEX>();
                 const auto& hero : Message::entries(list.heroes, list.count))
                home.insert(uint8_t(hero.id));
        if (m.id() == 1560)
            for (auto list = m.as<MSG_RESP_EXTENDHEROINFOEX>();
                 const auto& hero : Message::entries(list.heroes, list.count))
                described.insert(hero.hero);
    }
    EXPECT_EQ(home.size(), heroes.crew.size());
    EXPECT_EQ(described.size(), heroes.crew.size());
}

TEST_F(Valley, a_new_trap_is_as_good_as_the_lamp_allows) {
    constexpr uint8_t trap = 51;
    ask(1325, MSG_REQUEST_BUILDING_WITH{.building = idOf(trap)});
    const size_t before = me.get<Town>().buildings.size();
    ask(MSG_REQUEST_BUILD{{}, 0, trap, -1, 9, 9, 1});
    wait(24 * 3'600);
    ASSERT_EQ(me.get<Town>().buildings.size(), before + 1);
    const Building& made = me.get<Town>().buildings.back();
    EXPECT_EQ(made.level, me.get<Town>().find(idOf(1))->level);
}

TEST_F(Valley, killed_at_any_moment_town_and_purse_agree) {
    const std::string file = testing::TempDir() + "valley.db";
    constexpr uint8_t hedge = 20;
    const auto spent = [](World& world) {
        int64_t sum = world.find(Tilda)->get<Purse>()[Coins];
        for (const Building& house : world.find(Tilda)->get<Town>().buildings)
            for (int level = 1; house.baseId == hedge && level <= house.level + 1; ++level)
                sum += buildingTables().GetBuildLvlInfo(hedge, uint8_t(level))->Upgrade_Gold;
        return sum;
    };
    const int64_t all = spent(world);
    Store::forget(file);
    bool built = false;
    // On a busy machine the first of them don't get far.
    for (int round = 0; round < 20 || (!built && round < 200); ++round) {
        const pid_t player = fork();
        if (player == 0) {
            World valley;
            Store store(file, valley);
            Account& tilda = *valley.find(Tilda);
            for (;;)
                for (const Building& house : std::vector<Building>(tilda.get<Town>().buildings)) {
                    if (house.baseId != hedge) continue;
                    tilda.get<Purse>()[Dew] -= 1;
                    const MSG_REQUEST_BUILD request{.building = house.id};
                    answerRequest(tilda, Message(request));
                    store.save(valley);
                }
        }
        usleep(useconds_t(3'000 + 1'700 * round));
        kill(player, SIGKILL);
        waitpid(player, nullptr, 0);
        World after;
        const Store store(file, after);
        ASSERT_EQ(spent(after), all) << round;
        built |= after.find(Tilda)->get<Purse>()[Coins] < purse[Coins];
    }
    EXPECT_TRUE(built);
    Store::forget(file);
}

// It was kept under another name while its file had it for itself.
TEST_F(Valley, a_struct_that_features_share_now_is_still_remembered) {
    world.find(Tilda)->get<SandTable>().stamina = 7;
    auto memory = world.find(Tilda)->memory();
    const auto kept = memory.extract("N6sample9SandTableE");
    ASSERT_FALSE(kept.empty());
    memory["N6sample12_GLOBAL__N_19SandTableE"] = kept.mapped();
    World valley;
    valley.find(Tilda)->remember(memory);
    EXPECT_EQ(valley.find(Tilda)->get<SandTable>().stamina, 7);
}

// An older server on the valley of a newer one: its clubs are full of people whom nobody has written here.
TEST_F(Valley, who_came_with_a_newer_server_is_no_stranger) {
    const std::string file = testing::TempDir() + "newer.db";
    Store::forget(file);
    constexpr int64_t newer = 90;
    constexpr int64_t known = FirstNeighbour + 1 + newer;
    world.find(known)->get<Profile>().name = "Somebody Else";
    for (Club& club : world.commons().get<Clubs>().all)
        for (ClubMember& member : club.members) member.userId += newer;
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = 1});
    Store(file, world).save(world);

    World valley;
    const Store store(file, valley);
    Account& tilda = *valley.find(Tilda);
    tilda.online = true;
    sendHome(tilda, false, false);
    const auto asks = [&]<class Record>(uint16_t id, Record record) {
        static_cast<MsgHead&>(record.head) = {sizeof record, id};
        EXPECT_TRUE(answerRequest(tilda, Message(record)));
    };
    for (int hour = 0; hour < 30; ++hour) {
        engine::Time::step(3'600'000);
        step(tilda);
        for (uint16_t list : {3104, 3106}) asks(list, MSG_REQUEST_CONSORTIA_BATTLE_GUILD{.guildId = 1});
        for (uint16_t list : {2302, 3119, 3516}) asks(list, DomainLongRequest{});
        asks(2408, MSG_REQUEST_FLAME_PAGE{});
        asks(3200, MSG_REQUEST_TERRITORY{});
    }
    tilda.outbox.clear();
    asks(2208, MSG_REQUEST_CONSORTIAMEMBER{.guildId = 1});
    const auto members = last<MSG_RESP_CONSORTIAMEMBER>(tilda);
    EXPECT_TRUE(std::ranges::any_of(Message::entries(members.members, members.count), [](const auto& member) {
        return member.userId == known && text(member.name) == "Somebody Else";
    }));
    Store::forget(file);
}

// Wherever the file is hurt, the players get into their towns: with what was kept, or anew.
TEST_F(Valley, a_damaged_book_locks_nobody_out) {
    const std::string file = testing::TempDir() + "damaged.db";
    Store::forget(file);
    {
        Store store(file, world);
        for (const auto& [user, account] : world.accounts()) sendHome(*account, false, false);
        store.save(world);
    }
    const std::string good = engine::readFile(file).value_or("");
    ASSERT_GT(good.size(), 20'000u);
    std::mt19937 random(7);
    for (int round = 0; round < 60; ++round) {
        std::string bad = good;
        const size_t at = random() % bad.size();
        const size_t length = std::min<size_t>(1 + random() % 4'000, bad.size() - at);
        for (size_t i = at; i < at + length; ++i) bad[i] = char(random());
        if (round % 6 == 0) bad.resize(at);
        Store::forget(file);
        engine::writeFile(file, bad);
        for (int start = 0; start < 2; ++start) {
            World valley;
            Store store(file, valley);
            Account& tilda = *valley.find(Tilda);
            tilda.get<Purse>()[Coins] += 1;
            EXPECT_FALSE(tilda.get<Town>().buildings.empty()) << round;
            EXPECT_NO_THROW(store.save(valley)) << round;
        }
    }
    Store::forget(file);
    // None has taken another one's place.
    EXPECT_TRUE(std::filesystem::exists(file + ".damaged-2"));
    for (const auto& each : std::filesystem::directory_iterator(testing::TempDir()))
        if (each.path().string().starts_with(file + ".damaged")) std::filesystem::remove(each);
}

// A disk that has no room left is no reason to begin anew.
TEST_F(Valley, a_full_disk_costs_nobody_his_town) {
    const std::string file = testing::TempDir() + "full.db";
    Store::forget(file);
    purse[Coins] = 4711;
    Store(file, world).save(world);

    const auto signalled = signal(SIGXFSZ, SIG_IGN);
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    for (rlim_t room : {0, 8'192, 24'576}) {
        const rlimit full{room, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
        World valley;
        EXPECT_THROW(Store(file, valley), std::runtime_error) << room;
        setrlimit(RLIMIT_FSIZE, &before);
    }
    signal(SIGXFSZ, signalled);

    World after;
    const Store store(file, after);
    EXPECT_EQ(after.find(Tilda)->get<Purse>()[Coins], 4711);
    EXPECT_FALSE(std::filesystem::exists(file + ".damaged"));
    Store::forget(file);
}

}  // namespace
}  // namespace sample
