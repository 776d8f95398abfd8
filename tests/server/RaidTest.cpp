// Raids: which towns a player finds, what he wins there, and who raids him in return.
#include <cmath>
#include <set>

#include "Classes/Battle/DefenceWaves.h"
#include "Classes/Battle/video/VideoFileManager.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/Modes.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Net/NetCenter/DefenceMessages.h"
#include "Classes/Net/NetCenter/DungeonsMessages.h"
#include "Classes/Net/NetCenter/FriendsMessages.h"
#include "Classes/Net/NetCenter/GuildBossMessages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/NetCenter/RanksMessages.h"
#include "Classes/Net/NetCenter/SandTableMessages.h"
#include "server/Barracks.h"
#include "server/DungeonPlans.h"
#include "server/DungeonTowns.h"
#include "server/Friends.h"
#include "server/Mail.h"
#include "server/Pages.h"
#include "server/PropRoom.h"
#include "server/WorldBoss.h"
#include "tests/server/Valley.h"
#include "tests/support/Onslaught.h"

namespace sample {
namespace {

TEST_F(Valley, a_report_shows_only_the_loot_that_could_be_stored) {
    constexpr int32_t room = 1'000;
    purse[Coins] = roomFor(me, Coins) - room;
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
    me.get<Town>().protectedUntil = 1e18;
    const int32_t ribbons = purse[Ribbons];
    logIn(me);  // the game was killed, and starts again
    EXPECT_LT(purse[Ribbons], ribbons);
    EXPECT_EQ(me.get<Raid>().enemy, 0);
    EXPECT_FALSE(me.get<Raid>().begun);
    wait(12 * Hour);
    ask(MSG_REQUEST_BATTLEPLAYER{.user = town});
    EXPECT_EQ(theirs[Coins], full);
}

TEST_F(Valley, soldiers_that_were_given_away_cannot_land) {
    const auto lost = [this](bool areGiven) {
        constexpr int32_t firstHero = 200;
        me.get<Barracks>() = Barracks(me);
        ask(MSG_REQUEST_BATTLEPLAYER{.user = FirstSimulated + 6});
        const auto tell = [&](const auto& record) {
            if (std::is_same_v<decltype(record), const MSG_REQUEST_CLIENT_OPERATION&> && areGiven)
                me.get<Barracks>().soldiers.clear();
            answerRequest(me, Message(record));
        };
        attackWithAll(me, tell, [this](double s) { wait(s); });
        const std::map<int32_t, int> ours = me.get<Raid>().ours;
        return std::distance(ours.begin(), ours.lower_bound(firstHero));
    };
    EXPECT_GT(lost(false), 0);
    EXPECT_EQ(lost(true), 0);
}

// The server refuses heroes that the game doesn't offer for these battles.
TEST_F(Valley, only_one_hero_per_family_and_only_the_right_race_can_attack_a_boss) {
    addPlaces(me, 2);
    MSG_REQUEST_PROTECTOR_LINEUP named{};
    for (int i = 0; i < 2; ++i) named.heroes[i] = addHero(me, FennRushlight).id;
    for (const Hero& hero : me.get<Heroes>().crew)
        if (hero.id < std::size(named.heroes)) named.heroes[1 + hero.id] = hero.id;
    ask(named);
    const std::vector<uint8_t>& allowedHeroes = me.get<Raid>().allowedHeroes;
    std::set<int> races, families;
    for (int day = 0; day < 2 && races.empty(); ++day, wait(Day)) {
        ask(FaceCampBoss);
        for (uint8_t id : allowedHeroes) {
            const T_HeroInfo* kind = tables().GetHeroInfo(me.get<Heroes>().find(id)->kind);
            races.insert(kind->Race);
            EXPECT_TRUE(families.insert(kind->Mark).second) << int(id);
        }
    }
    EXPECT_EQ(races.size(), 1u);
    ask(AskForCampBoss);
    EXPECT_TRUE(tables().GetCampBossInfo(last<MSG_RESP_CAMP_BOSS_SEASON_INFO>(me).boss));

    constexpr double evening = 19 * Hour;
    wait(Day + evening - std::fmod(now() / 1'000, Day));
    ask(MSG_REQUEST_WORLDBOSS_LEGIONSTART{.kind = LegionLeader});
    ASSERT_TRUE(std::ranges::count(allowedHeroes, named.heroes[0]) &&
                std::ranges::count(allowedHeroes, named.heroes[1]));
    MSG_REQUEST_CLIENT_OPERATION landing{.frameCount = 1, .count = 2};
    for (int i = 0; i < 2; ++i)
        landing.operations[i] = {.value = uint16_t(named.heroes[i]),
                                 .x = 1'400,
                                 .y = 2'560,
                                 .kind = ClientOperation::HeroDeployed};
    wait(1);
    ask(landing);
    EXPECT_EQ(me.get<Raid>().sent.size(), 1u);
}

TEST_F(Valley, before_a_battle_only_dead_heroes_with_a_post_are_revived) {
    addPlaces(me, 1);
    const uint8_t guest = addHero(me, FennRushlight).id, fighter = porchHeroes(me).front();
    const std::function<void()> departures[] = {
        [this] { ask(MSG_REQUEST_BATTLEPLAYER{.user = FirstSimulated + 8, .flag = 1}); },
        [this] { ask(MSG_REQUEST_PLAYERFRIEND{.userId = FirstSimulated + 8, .revive = 1}); },
        [this] { ask(MSG_REQUEST_ECTYPEINFO{.dungeon = 1, .revives = 1}); },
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

TEST_F(Valley, only_a_town_that_the_server_has_picked_pays_ribbons) {
    constexpr int64_t anybody = -1, chosen = FirstSimulated + 3;
    const auto ribbonsOf = [&](int64_t userId) {
        const int32_t before = purse[Ribbons];
        me.get<Barracks>() = Barracks(me);
        me.get<Heroes>().recover.clear();
        ask(MSG_REQUEST_BATTLEPLAYER{.user = userId});
        fightThere();
        EXPECT_EQ(last<MSG_RESP_FINISHBATTLE>(me).honor, purse[Ribbons] - before);
        return purse[Ribbons] - before;
    };
    EXPECT_GT(ribbonsOf(anybody), 0);
    EXPECT_EQ(ribbonsOf(chosen), 0);
}

TEST_F(Valley, twelve_searches_find_twelve_towns_that_grow_with_the_raider) {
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

TEST_F(Valley, heroes_gain_experience_in_raids_but_not_in_practice) {
    const auto lessons = [this] {
        uint32_t all = 0;
        for (const Hero& hero : me.get<Heroes>().crew) all += hero.exp;
        return all;
    };
    const uint32_t before = lessons();
    MSG_REQUEST_PLAYERFRIEND practice{};
    practice.userId = FirstSimulated + 3;
    ask(practice);
    fightThere();
    EXPECT_GT(last<MSG_RESP_FINISHBATTLE>(me).result, 0);
    EXPECT_EQ(lessons(), before);
    raid(FirstSimulated + 3);
    EXPECT_GT(lessons(), before);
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

TEST_F(Valley, a_beginner_always_finds_towns_of_his_own_size) {
    Account& beginner = *world.find(Newcomer);
    beginner.online = true;
    beginner.get<Purse>()[Coins] = 100'000;
    MSG_REQUEST_VALUE over{};
    static_cast<MsgHead&>(over.head) = {sizeof over, FinishBattle};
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

TEST_F(Valley, every_second_absence_brings_a_raider_who_is_not_too_strong) {
    constexpr int absences = 12;
    const Mail& mail = me.get<Mail>();
    const auto before = int32_t(mail.reports.size());  // numbered from 1
    for (int i = 0; i < absences; ++i) {
        stayAway(6 * Hour);
        EXPECT_TRUE(me.get<Heroes>().recover.empty());  // heroes who died hours ago have recovered
        wait(60);
    }
    EXPECT_EQ(mail.reports.front().id - before, absences / 2);
    int percent = 0;
    for (const auto& report : mail.reports) {
        SCOPED_TRACE(report.userId);
        if (report.id <= before) continue;
        Account& raider = *world.find(report.userId);
        EXPECT_LE(raider.get<Profile>().battlePower(), me.get<Profile>().battlePower());
        EXPECT_FALSE(isIn(me.get<Friends>().friends, raider.userId));
        percent += percentOf(report.result);
    }
    EXPECT_LT(percent / (absences / 2), 90);  // usually about 65; a raider who is too strong reaches 100
}

TEST_F(Valley, the_first_raids_on_a_new_player_take_only_a_little) {
    Account& learner = *world.find(Learner);
    for (int absence = 0; absence < 3; ++absence) {
        logIn(learner);
        engine::Time::step(ms(6 * Hour));
    }
    logIn(learner);
    const auto& callers = learner.get<Mail>().reports;
    ASSERT_EQ(callers.size(), 2u);
    EXPECT_GT(callers.front().money + callers.front().crystal, 0);
    EXPECT_LT(percentOf(callers.front().result), 50);
    EXPECT_LE(world.find(callers.front().userId)->get<Profile>().battlePower(),
              learner.get<Profile>().battlePower());
}

TEST_F(Valley, beginners_are_not_raided) {
    Account& beginner = *world.find(Newcomer);
    for (int i = 0; i < 3; ++i) {
        logIn(beginner);
        engine::Time::step(ms(6 * Hour));
    }
    EXPECT_TRUE(beginner.get<Mail>().reports.empty());
}

TEST_F(Valley, a_robbed_player_raids_back_and_the_raid_can_be_watched) {
    const auto before = me.get<Mail>().reports.size();
    constexpr int64_t puddle = FirstSimulated + 8;
    raid(puddle);
    me.get<Barracks>() = Barracks(me);
    // A moment's absence brings no raid, even if a new minute begins meanwhile.
    constexpr double minute = 60'000;
    wait((minute - std::fmod(now(), minute) - 100) / 1'000);
    engine::Time::step(200);
    logIn(me);
    ASSERT_EQ(me.get<Mail>().reports.size(), before);
    const int32_t coins = purse[Coins];
    const auto soldiers = [this] {
        int sum = 0;
        for (const auto& [yard, kinds] : me.get<Barracks>().soldiers)
            for (auto [soldier, count] : kinds) sum += count;
        return sum;
    };
    const int defenders = soldiers();
    stayAway(120);

    const Mail& mail = me.get<Mail>();
    ASSERT_EQ(mail.reports.size(), before + 1);
    const auto& report = mail.reports.front();
    EXPECT_EQ(report.userId, puddle);
    EXPECT_NEAR(double(report.age), now() / 1'000 - 60, 60);
    EXPECT_EQ(text(report.name), "Sir Puddle");
    EXPECT_GT(percentOf(report.result), 0);
    EXPECT_LT(purse[Coins], coins);
    EXPECT_GE(report.money, coins - purse[Coins]);  // the mills were robbed, too
    EXPECT_LT(soldiers(), defenders);
    // Raids from before her first login are simulated when she opens her mail, a bit in each step. Her mail
    // is sent only then, with the same results as in the videos.
    EXPECT_EQ(pageAt(world, "/video?video=" + std::to_string(mail.reports.back().video)), "");
    sentTo(me);
    ask(OpenLetters);
    MSG_RESP_EMAILINFO letters{};
    int steps = 0;
    while (!letters.count && steps < 1'000) wait(0.01), ++steps, letters = last<MSG_RESP_EMAILINFO>(me);
    EXPECT_GT(steps, 20);
    ASSERT_EQ(size_t(letters.count), mail.reports.size());
    for (int i = 0; i < letters.count; ++i) {
        const auto& letter = letters.mails[i];
        EXPECT_EQ(letter.result, mail.reports[size_t(i)].result);
        // A raider who has destroyed nothing has no loot.
        EXPECT_TRUE(letter.result || !(letter.money || letter.crystal)) << text(letter.name);
    }
    for (const auto& letter : {report, mail.reports.back()}) {
        SCOPED_TRACE(text(letter.name));
        const std::string video =
            pageAt(world, "/video?video=" + std::to_string(letter.video) + ".gz&g_id=7");
        std::string raw;
        ASSERT_TRUE(VideoFileManager::unpackVideo(video, raw));
        const auto seen = video::read(raw);
        ASSERT_TRUE(seen);
        EXPECT_GT(seen->frames.size(), 100u);
    }
}

TEST_F(Valley, simulated_raiders_land_side_by_side_and_destroy_a_weak_town) {
    const Fight result = fight(*world.find(FirstSimulated + 8), *world.find(Newcomer), 1);
    EXPECT_EQ(result.percent, 100);
    EXPECT_TRUE(result.lampFell);
    std::string raw;
    ASSERT_TRUE(VideoFileManager::unpackVideo(result.video, raw));
    const auto seen = video::read(raw);
    ASSERT_TRUE(seen);
    std::set<std::pair<int, int>> places;
    size_t raiders = 0;
    for (const auto& [frame, shown] : seen->frames)
        for (const video::Init& one : shown.inits) {
            if (one.typeAndCamp != video::Init::unitOf(UnitType::Soldier, CampAttacker)) continue;
            ++raiders;
            places.emplace(one.x, one.y);
        }
    EXPECT_GT(raiders, 12u);
    EXPECT_EQ(places.size(), raiders);
}

TEST_F(Valley, a_player_loses_at_most_a_tenth_of_his_coins_a_day_to_raiders) {
    Account& other = *world.find(Pim);
    const auto coins = [&] {
        int32_t all = other.get<Purse>()[Coins];
        for (const Building& mill : other.get<Town>().buildings)
            if (isA(mill, HouseKind::PennyMill)) all += mill.stored;
        return all;
    };
    const int32_t had = coins();
    const auto rob = [&] {
        const int32_t before = coins();
        for (const Building& house : std::vector<Building>(other.get<Town>().buildings))
            sample::rob(me, house.id, INT32_MAX);
        return before - coins();
    };
    const auto setOut = [&] {
        me.outbox.clear();
        ask(MSG_REQUEST_BATTLEPLAYER{.user = Pim});
        return last<MSG_RESP_BATTLEPLAYER>(me);
    };
    const uint32_t film = setOut().reportId;
    EXPECT_EQ(rob(), 0);  // he only looks around
    ask(StartBattle);
    other.online = true;  // now he logs in, of which the raider's game isn't told
    const int32_t robbed = rob();
    EXPECT_GT(robbed, 0);
    handleOwnLoss(me, {.kind = UsedSpell, .id = uint32_t(me.get<Spells>().held.front())});
    ask(MSG_REQUEST_FINISHBATTLE{});
    EXPECT_EQ(other.get<Mail>().fights.at(film).units, text(last<MSG_RESP_FINISHBATTLE>(me).units));
    const auto& report = other.get<Mail>().reports.front();
    EXPECT_EQ(report.userId, me.userId);
    EXPECT_EQ(report.money, robbed);
    // He can watch the video that the raider's game uploads under this number.
    EXPECT_EQ(report.video, film);
    EXPECT_GT(last<Answer>(other, LetterArrived).value, 0);

    EXPECT_EQ(setOut().result, MSG_RESP_BATTLEPLAYER::IsProtected);
    other.online = false;
    for (int again = 0; again < 40; ++again) setOut(), ask(StartBattle), rob();
    EXPECT_GE(coins(), had - had / 10);
    engine::Time::step(ms(Day));
    setOut(), ask(StartBattle);
    EXPECT_GT(rob(), 0);
}

TEST_F(Valley, a_battle_pays_once_and_no_more_than_its_town_holds) {
    constexpr uint32_t stage = 204, tooWide = 5 * 65'536 + 1;
    ask(MSG_REQUEST_ECTYPEINFO{.dungeon = tooWide});
    EXPECT_EQ(me.get<Raid>().dungeon, 1);
    ask(MSG_REQUEST_ECTYPEINFO{.dungeon = stage});
    const auto wealth = [&] {
        int64_t all = 0;
        for (Money kind : {Coins, Dew, Ribbons, Keepsakes}) all += purse[kind];
        for (const Hero& hero : me.get<Heroes>().crew) all += hero.exp;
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

    // A boss can be hit only after heroes have landed.
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = 1});
    wait(1);
    const auto grumble = [&] {
        ask(AskForClubBoss);
        return last<MSG_RESP_CONSORTIABOSSINFOEX>(me);
    };
    const auto strike = [&] {
        const int32_t before = grumble().hp[0];
        ask(MSG_REQUEST_ATTACKCONSORTIABOSSHPEX{.damage = {1'000}, .boss = grumble().boss, .count = 1});
        return before - grumble().hp[0];
    };
    EXPECT_EQ(strike(), 0);
    ask(FightClubBoss);
    wait(10);
    EXPECT_EQ(strike(), 0);
    const MSG_REQUEST_WORLDBOSS_LEGIONATTACKHP blow{.damage = int64_t(1) << 40};
    ask(blow);
    EXPECT_EQ(shareOf(me).legion, 0);
    for (const bool fights : {false, true}) {
        layTownOut();
        ask(MSG_REQUEST_WORLDBOSS_LEGIONSTART{.kind = LegionDefence});
        fights ? lookOn(me) : wait(180);
        ask(blow);
        EXPECT_EQ(shareOf(me).legion > 0, fights);
        EXPECT_LT(shareOf(me).legion, 200'000);
        EXPECT_EQ(heard<MSG_RESP_WORLDBOSS_LEGIONATTACKRESULT>(), 1);
        ask(blow);
        EXPECT_EQ(heard<MSG_RESP_WORLDBOSS_LEGIONATTACKRESULT>(), 0);
    }
}

// The town that fights the world boss's legion can only have buildings that the player owns, each of them
// once and without overlaps.
TEST_F(Valley, only_a_town_that_could_really_be_built_can_fight_the_world_boss) {
    const auto begins = [this] {
        ask(MSG_REQUEST_WORLDBOSS_LEGIONSTART{.kind = LegionDefence});
        return !last<MSG_RESP_WORLDBOSS_LEGIONSTART>(me).result;
    };
    const auto porch = uint16_t(idOf(Houses::HeroPorch)), lamp = uint16_t(idOf(Houses::GreatLamp));
    EXPECT_FALSE(begins());
    for (const WBBuildingPosInfo& more :
         {WBBuildingPosInfo{porch, 2, 2}, {lamp, 2, 2}, {9'999, 2, 2}, {porch, 83, 83}}) {
        layTownOut({more});
        EXPECT_FALSE(begins()) << more.building;
    }
    MSG_REQUEST_WORLDBOSS_BUILDINGBINDHERO twice{.count = 1, .buildings = {{porch, 2, {1, 1}}}};
    layTownOut();
    ask(twice);
    EXPECT_FALSE(begins());
    twice.buildings[0].count = 1;
    layTownOut();
    ask(twice);
    EXPECT_TRUE(begins());
}

// The world boss has to last all day for all players.
TEST_F(Valley, no_player_can_beat_the_world_boss_alone) {
    constexpr double evening = 7 * Hour, most = 0.03;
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
    wait(evening);
    const MSG_REQUEST_WORLDBOSSLEADERATTACKHP blow{.damage = INT32_MAX, .kills = UINT16_MAX};
    EXPECT_LT(lie(LegionLeader, blow), most);
    EXPECT_EQ(shareOf(me).leader + shareOf(me).kills, 0);  // no hero has landed there
}

// Gives a player the largest possible town: all buildings at their highest levels, a strong hero at each Hero
// Porch, and full drill yards.
void growUp(Account& owner) {
    constexpr int from = 4, to = 80;
    std::map<uint16_t, uint16_t> allowed =
        tables().GetBuildInfo(Houses::GreatLamp)->Levels.back().BuildingNum;
    allowed[Houses::GreatLamp] = 1;
    Town& town = owner.get<Town>();
    Barracks& barracks = owner.get<Barracks>();
    auto& crew = owner.get<Heroes>().crew;
    town.buildings.clear();
    barracks.soldiers.clear();
    barracks.levels[Panhead] = 9;
    crew.resize(1);
    int x = from, y = from;
    for (int size = 5; size; --size)
        for (auto [kind, count] : allowed) {
            const T_BuildInfo* row = tables().GetBuildInfo(kind);
            for (int i = 0; row->Size == size && i < count; ++i) {
                if (x + 2 * size > to) x = from, y += 2 * size;
                ASSERT_LE(y + 2 * size, to);
                Building& house = town.add(uint8_t(kind), uint16_t(x), uint16_t(y));
                x += 2 * size;
                house.level = int8_t(row->Levels.size() - 1);
                if (kind == Houses::HeroPorch) {
                    crew.push_back(crew.front());
                    crew.back().exp = 1'000'000'000;
                    house.stored = crew.back().id = uint8_t(crew.size());
                }
                if (kind == Houses::DrillYard)
                    barracks.soldiers[house.id][Panhead] = uint16_t(levelOf(house)->Soldiers_Total_Number);
            }
        }
}

TEST_F(Valley, the_video_of_the_largest_possible_battle_can_be_saved) {
    constexpr size_t room = 3;  // a margin for pets, skills and spells, which this battle lacks
    Account& other = *world.find(Pim);
    growUp(me), growUp(other);
    const Fight result = fight(me, other, 6);
    EXPECT_LE(room * result.video.size(), video::LargestFile);
    std::string raw;
    ASSERT_TRUE(VideoFileManager::unpackVideo(result.video, raw));
    const auto seen = video::read(raw);
    ASSERT_TRUE(seen);
    size_t inits = 0, all = 0, raiders = 0;
    for (const auto& [frame, shown] : seen->frames) {
        inits += shown.inits.size(), all += shown.size();
        EXPECT_LE(room * shown.size(), video::MostAtOnce) << frame;
        for (const video::Init& one : shown.inits) raiders += one.camp() == CampAttacker;
    }
    EXPECT_LE(room * inits, video::MostInits);
    EXPECT_LE(room * all, video::MostEntries);
    EXPECT_GT(raiders, 400u);
    EXPECT_LE(2 * raiders, MostMonsters);
}

// The towns of dungeons hold the coins and dew that their flags on the map show.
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
