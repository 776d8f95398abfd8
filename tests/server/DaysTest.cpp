// What changes with time: goblins, eggs, tasks, and attempts that are renewed each day.
#include "Classes/Data/GameStates.h"
#include "Classes/Data/GoblinTable.h"
#include "Classes/Data/Modes.h"
#include "Classes/Data/OnlineAwardTable.h"
#include "Classes/Data/Row.h"
#include "Classes/Data/SevenDayGoals.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Guide/Guides.h"
#include "Classes/Logic/RewardTask/RewardTasks.h"
#include "Classes/Net/NetCenter/DefenceMessages.h"
#include "Classes/Net/NetCenter/GoblinMessages.h"
#include "Classes/Net/NetCenter/GuideMessages.h"
#include "Classes/Net/NetCenter/OnlineAwardMessages.h"
#include "Classes/Net/NetCenter/PetsMessages.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Net/NetCenter/RanksMessages.h"
#include "Classes/Net/NetCenter/RewardTaskMessages.h"
#include "Classes/Net/NetCenter/SandTableMessages.h"
#include "Classes/Net/NetCenter/SignInMessages.h"
#include "Classes/Net/NetCenter/SoulArmsMessages.h"
#include "Classes/Net/NetCenter/TasksMessages.h"
#include "Classes/Net/NetCenter/WorldBossMessages.h"
#include "Classes/Net/TasksRecords.h"
#include "server/Achievements.h"
#include "server/EggLoft.h"
#include "server/Mail.h"
#include "tests/server/Valley.h"

namespace sample {
namespace {

TEST_F(Valley, goblins_pay_what_they_show_and_are_replaced_by_others) {
    const auto visitors = [&] { return ask(AskForPedlars), last<MSG_RESP_GOBLIN_EVENT_INFO>(me); };
    const MSG_RESP_GOBLIN_EVENT_INFO first = visitors();
    ASSERT_EQ(first.count, 3);

    const T_GoblinEvent& coins = *goblinTable().GetGoblinEventInfo(first.goblins[0].kind);
    ask(MSG_REQUEST_GOBLIN_EVENT_TRIGGER{
        .event = first.goblins[0].kind, .one = 1, .goblin = first.goblins[0].id, .x = 5, .y = 5});
    const int32_t tent = idOf(uint8_t(coins.BuildingId));
    wait(Hour + 1);
    purse[Coins] = 0;
    ask(ReceivePedlar, MSG_REQUEST_VALUE{.value = tent});
    const int bonus =
        tables().GetNobilityInfoByBattlePower(int32_t(me.get<Profile>().battlePower()))->GoblinAdd;
    EXPECT_GT(bonus, 0);
    EXPECT_EQ(purse[Coins], coins.BaseYield + coins.BaseYield * bonus / 100);

    // The other two goblins stay the same.
    wait(Hour);
    const MSG_RESP_GOBLIN_EVENT_INFO next = visitors();
    ASSERT_EQ(next.count, 3);
    for (int i = 0; i < 2; ++i) EXPECT_EQ(next.goblins[i].kind, first.goblins[i + 1].kind);
    wait(12 * Hour);
    EXPECT_NE(visitors().goblins[1].kind, first.goblins[1].kind);

    // Beginners get no goblins, as the game doesn't let them trade yet.
    Account& newcomer = *world.find(Newcomer);
    signIn(newcomer);
    EXPECT_EQ(last<MSG_RESP_GOBLIN_EVENT_INFO>(newcomer).count, 0);
}

TEST_F(Valley, no_achievement_demands_more_than_the_game_has) {
    Account& newcomer = *world.find(Newcomer);
    const auto isWild = [](const Building& each) { return isA(each, HouseType::Wild); };
    const auto levels = [](uint8_t house) { return int(tables().GetBuildInfo(house)->Levels.size()); };
    tables().GetDungenInfo(1);  // loads the table
    int stages = 0;
    for (int difficulty = 0; difficulty < 5; ++difficulty) stages += tables().GetDungensSum(difficulty);
    using namespace AchievementIds;
    const std::pair<Id, int> most[] = {
        {LampLevel, levels(Houses::GreatLamp)},
        {CellarLevel, levels(Houses::CoinCellar)},
        {TidyHill, int(std::ranges::count_if(newcomer.get<Town>().buildings, isWild))},
        {RoadStars, 3 * stages},
        {HeroLevel, 200}};
    for (const auto& [goal, there] : most) {
        const TaskLevelInfo& last = *tables().GetTaskLevelInfo(goal, 3);
        EXPECT_LE(std::max(last.Num, last.BuildLevel), there) << int(goal);
    }

    signIn(newcomer);
    std::erase_if(newcomer.get<Town>().buildings, isWild);
    step(newcomer);
    int cleared = 0;
    for (const Message& m : sentTo(newcomer))
        if (const auto news = m.as<MSG_RESP_UPDATEACHIEVEMENT>();
            m.id() == AchievementChanged && news.task.id == TidyHill)
            cleared = int(news.task.progress);
    EXPECT_EQ(cleared, tables().GetTaskLevelInfo(TidyHill, 3)->Num);
}

TEST_F(Valley, eggs_hatch_and_whetstones_arrive_while_the_player_is_away) {
    for (int egg : {1, 1, 2}) ask(LayEgg, egg);
    me.outbox.clear();
    engine::Time::step(ms(3 * Day));
    step(me);
    const auto outbox = me.outbox;
    EXPECT_EQ(last<MSG_RESP_PET_EGG_HATCH_INFO>(me).hatching, 3);
    me.outbox = outbox;
    const uint32_t stones = last<MSG_UPDATE_SOULARMS_INFO>(me).points;
    EXPECT_EQ(stones, 2'000u + 4 * 50);  // for three days, and for the day of the first login

    // Victories bring whetstones, too, up to a limit for each day.
    const auto afterVictories = [&](int battles) {
        did(me, Deed::Night, battles);
        const auto news = last<MSG_UPDATE_SOULARMS_INFO>(me);
        return std::pair(news.points, news.devoured);
    };
    EXPECT_EQ(afterVictories(1), std::pair(stones + 100, 100u));
    EXPECT_EQ(afterVictories(60), std::pair(stones + 5'000, 5'000u));
    engine::Time::step(ms(Day));
    step(me);
    EXPECT_EQ(last<MSG_UPDATE_SOULARMS_INFO>(me).devoured, 0u);
    EXPECT_EQ(afterVictories(1), std::pair(stones + 5'000 + 50 + 100, 100u));
}

TEST_F(Valley, tasks_of_the_first_week_count_what_the_player_does) {
    Account& newcomer = *world.find(Newcomer);
    signIn(newcomer);
    const auto progress = [&](Deed deed) {
        did(newcomer, deed);
        step(newcomer);
        return last<MSG_RESP_UPDATETARGETTASK>(newcomer).task.progress;
    };
    EXPECT_EQ(progress(Deed::BoardTask), 1u);
    EXPECT_EQ(progress(Deed::BoardTask), 2u);
    EXPECT_EQ(progress(Deed::Lesson), 1u);

    // The task is to bring both stores to level 2. Each store counts when it has reached the level.
    const auto stores = [&](uint16_t grows) {
        for (Building& house : newcomer.get<Town>().buildings)
            if (house.baseId == grows) house.level = 2;
        step(newcomer);
        return last<MSG_RESP_UPDATETARGETTASK>(newcomer).task.progress;
    };
    EXPECT_EQ(stores(Houses::CoinCellar), 1u);
    EXPECT_EQ(stores(Houses::DewCistern), 2u);

    // A summoned hero still counts after he was used up to teach another one.
    auto& crew = newcomer.get<Heroes>().crew;
    constexpr uint32_t most = 2;  // Marta and the hero below; heroes who can only teach aren't counted
    crew.push_back({.kind = TamParcel, .id = 9});
    step(newcomer);
    crew.pop_back();
    engine::Time::step(ms(Day));
    step(newcomer);
    const auto week = last<MSG_RESP_TARGETTASKINFO>(newcomer);
    EXPECT_EQ(week.day, 2u);
    constexpr uint8_t heroes = GoalCalledHeroes;
    const auto* task = std::ranges::find(week.tasks, heroes, &AchievementTask::id);
    ASSERT_NE(task, std::end(week.tasks));
    EXPECT_EQ(task->progress, most);
}

TEST_F(Valley, uncollected_prizes_of_the_first_week_are_sent_by_mail) {
    constexpr int ofTwoLevels = 1 + 2, tasks = 5;
    Account& newcomer = *world.find(Newcomer);
    signIn(newcomer);
    for (int task = 0; task < tasks; ++task) did(newcomer, Deed::BoardTask);
    const auto inParcels = [&](double days) {
        engine::Time::step(ms(days * Day));
        step(newcomer);
        int sum = 0;
        for (const auto& parcel : newcomer.get<Mail>().parcels)
            if (parcel.goods() == BagOfDew) sum += parcel.values[4];
        return sum;
    };
    EXPECT_EQ(inParcels(6), 0);
    EXPECT_EQ(inParcels(1), ofTwoLevels);
    EXPECT_EQ(inParcels(1), ofTwoLevels);
}

TEST_F(Valley, each_newcomer_unlocks_a_mode_on_the_fourth_and_fifth_day) {
    constexpr int64_t hedge = guideBit(Guide::DefensiveBattle), team = hedge | guideBit(Guide::TeamDungeon),
                      duel = team | guideBit(Guide::HeroBattle);
    constexpr struct {
        uint32_t strength, opens;
        int64_t guided;
        uint16_t ticket;
    } players[] = {{0, 2'500, hedge, TeamTicket},
                   {2'600, 3'000, team, HeroBattleTicket},
                   {2'600, 3'000, hedge, TeamTicket},  // the guide for team dungeons isn't finished
                   {3'300, 4'000, duel, GrumbleTicket},
                   {4'400, 6'000, INT64_MAX, SweepTicket},  // the league (5,000) needs a Contest Green
                   {8'000, 0, INT64_MAX, SweepTicket}};
    for (const auto& player : players) {
        SCOPED_TRACE(player.strength);
        World valley;
        Account& newcomer = *valley.find(Newcomer);
        const auto after = [&](double hours) {
            engine::Time::step(ms(hours * Hour));
            signIn(newcomer);
            engine::Time::step(2'000);
            step(newcomer);
            return newcomer.get<Profile>().battlePower();
        };
        auto& crew = newcomer.get<Heroes>().crew;
        after(0);
        const uint32_t third = after(48);
        uint32_t before = after(24);
        EXPECT_TRUE(third < 1'000 && before == 1'500);  // the battle power that unlocks the first defence
        while ((before = after(0.01)) < player.strength)
            crew.push_back({.exp = 5'000, .kind = TamParcel, .id = uint8_t(crew.size() + 1)});
        askAs(newcomer, MSG_REQUEST_UPDATEGUIDE{.finished = player.guided});
        const uint32_t now = after(24);
        EXPECT_EQ(now, player.opens ? player.opens : before);
        EXPECT_EQ(after(24), now);
        // The newest parcel has the lowest id, and is shown first.
        const auto& parcels = newcomer.get<Mail>().parcels;
        const auto top = std::ranges::min_element(parcels, {}, &MSG_RESP_GOODSEMAILINFO_TEMP::id);
        ASSERT_NE(top, parcels.end());
        EXPECT_EQ(top->goods(), player.ticket) << before;
    }
}

TEST_F(Valley, after_a_day_away_the_next_daily_prize_is_offered_at_once) {
    const auto today = last<MSG_RESP_SIGN_INFO>(me).today;
    ask(SignToday, MSG_REQUEST_SIGN{.day = today});
    stayAway(Day);
    const std::vector<Message> heard = sentTo(me);
    const auto cycle = std::ranges::find(heard, numberOf<MSG_RESP_SIGN_INFO>, &Message::id);
    ASSERT_NE(cycle, heard.end());
    EXPECT_EQ(cycle->as<MSG_RESP_SIGN_INFO>().today, today + 1);
}

TEST_F(Valley, a_player_who_becomes_strong_enough_for_defences_gets_one_message) {
    constexpr int enough = 1'500;
    Account& newcomer = *world.find(Newcomer);
    signIn(newcomer);
    const auto letters = [&] {
        step(newcomer);
        return newcomer.get<Mail>().parcels.size();
    };
    const size_t before = letters();
    newcomer.get<Profile>().more += enough;
    EXPECT_EQ(letters(), before + 1);
    EXPECT_EQ(letters(), before + 1);
}

TEST_F(Valley, attempts_and_stamina_are_restored_overnight) {
    constexpr double night = 10 * Hour;
    for (int i = 0; i < 3; ++i) ask(BeginNight, MSG_REQUEST_INSTANCE{.battle = 1});
    EXPECT_EQ(last<MSG_RESP_INSTANCE_INFO>(me).attempts, 0);
    wait(night);
    EXPECT_EQ(last<MSG_RESP_INSTANCE_INFO>(me).attempts, 3);

    const auto stamina = [this] { return int(last<MSG_RESP_SP_INFO>(me).stamina); };
    ask(GoBackToStart);
    const int rested = stamina();
    ask(MSG_REQUEST_MOVEPLOTPOINT{.cell = 1, .steps = 20});
    EXPECT_EQ(stamina(), rested - 20);
    wait(night);
    EXPECT_GE(stamina(), rested);

    for (int i = 0; i < 20; ++i) ask(BuyStamina);  // more than anybody may buy in a day
    const int bought = last<MSG_RESP_SP_INFO>(me).purchases;
    EXPECT_GT(bought, 1);
    EXPECT_LT(bought, 20);
    wait(Day);
    ask(BuyStamina);
    EXPECT_EQ(last<MSG_RESP_SP_INFO>(me).purchases, 1);
}

TEST_F(Valley, guards_return_even_if_the_chest_on_their_field_is_left) {
    const auto guards = [this] {
        ask(MSG_REQUEST_SANDTABLEINFO{});
        return last<MSG_RESP_SANDTABLEECTYPE>(me).teams[0];
    };
    const int16_t cell = guards().cell;
    constexpr uint32_t farEnough = 8;
    const auto walk = [&](int to) {
        ask(MSG_REQUEST_MOVEPLOTPOINT{.cell = uint16_t(to), .steps = farEnough});
    };
    walk(cell);
    ask(FightGuards);
    ask(SnatchGuards);  // beats the guards for sparks
    ASSERT_TRUE(guards().state == MSG_RESP_SANDTABLEVENT_TEMP::Over);
    ask(MSG_REQUEST_ADVANCEDEVENTTRIGGER{.cell = cell});
    EXPECT_EQ(last<MSG_RESP_UPDATECHESTINFO>(me).chest.cell, cell);
    walk(cell + 1);
    wait(3 * Hour);
    EXPECT_FALSE(guards().state == MSG_RESP_SANDTABLEVENT_TEMP::Over);
}

TEST_F(Valley, donations_against_the_world_boss_are_still_rewarded_a_day_later) {
    ask(MSG_REQUEST_WORLDBOSS_DONATERES{.amount = 20'000, .resource = 1});
    EXPECT_GT(last<MSG_RESP_WORLDBOSS_DONATERES>(me).donation, 0u);
    wait(Day);
    const auto& parcels = me.get<Mail>().parcels;
    const size_t before = parcels.size();
    ask(MSG_REQUEST_WORLDBOSS_INFO{});
    const size_t after = parcels.size();
    EXPECT_GT(after, before);
    ask(MSG_REQUEST_WORLDBOSS_INFO{});
    EXPECT_EQ(parcels.size(), after);
}

// The game would explain a refusal with a lack of room for heroes.
TEST_F(Valley, a_player_who_has_all_rewards_for_staying_online_is_not_refused) {
    using Answer = MSG_RESP_GAINONLINEAWARD;
    const int32_t before = purse[Coins];
    uint8_t rewards = 0;
    wait(Hour + 1);
    while (GetOnlineAwardInfo(rewards)) {
        ask(TakeOnlineReward);
        ASSERT_EQ(last<Answer>(me).step, ++rewards);
    }
    const int32_t after = purse[Coins];
    EXPECT_GT(after, before);
    ask(TakeOnlineReward);
    const auto answer = last<Answer>(me);
    EXPECT_NE(answer.result, Answer::Refused);
    EXPECT_FALSE(GetOnlineAwardInfo(answer.isTaken == 1 ? answer.step : answer.step - 1));
    EXPECT_EQ(purse[Coins], after);
}

TEST_F(Valley, the_game_is_notified_of_a_new_day_after_its_attempts_are_restored) {
    const double end = midnight();
    me.get<EggLoft>().draws = 0;
    wait((end - now()) / 1000 - 2);
    me.outbox.clear();
    int steps = 0;
    while (!heard<MSG_RESP_INITDAILYDATA>() && ++steps < 100) wait(0.1);
    ASSERT_LT(steps, 100);
    EXPECT_GT(midnight(), end);
    EXPECT_EQ(me.get<EggLoft>().draws, eggRules().drawsADay());
}

// Each attribute is a kind of reward. If the servers don't pay one, the player isn't told.
TEST_F(Valley, a_player_who_stays_gets_all_rewards_of_the_table) {
    const std::map<std::string_view, Money> kinds{{"Gold", Coins}, {"Crystal", Dew}, {"Cash", Sparks}};
    const auto table = Tinyxml_loader::LoadTiXmlCodument("qz_data/OnlineAward.xml");
    ASSERT_TRUE(table && Row(table).child());
    for (Row award : Row(table)) {
        wait(award.i32("Time") + 1);
        for (const auto& [name, money] : kinds) purse[money] = 0;
        ask(TakeOnlineReward);
        EXPECT_EQ(last<MSG_RESP_GAINONLINEAWARD>(me).result, MSG_RESP_GAINONLINEAWARD::Taken);
        for (const auto& [name, value] : award.attributes()) {
            const std::string_view kind = name;
            if (kind == "Time" || kind == "TextID") continue;
            ASSERT_TRUE(kinds.contains(kind)) << "the servers don't pay " << kind;
            EXPECT_EQ(purse[kinds.at(kind)], award.i32(name)) << kind;
        }
    }
}

// The game explains the notice board only if it appears while the player is online.
TEST_F(Valley, a_newcomer_finds_the_notice_board_on_his_second_morning) {
    Account& beginner = *world.find(Newcomer);
    beginner.online = true;
    const auto comesHome = [&] {
        beginner.outbox.clear();
        logIn(beginner);
        step(beginner);
        std::vector<int16_t> boards;
        for (const Message& m : sentTo(beginner))
            if (m.id() == numberOf<MSG_RESP_EXTBATTLETASKINFO>)
                boards.push_back(m.as<MSG_RESP_EXTBATTLETASKINFO>().state);
        return boards;
    };
    constexpr int16_t none = RewardTasks::NoBoard, running = RewardTasks::Running;
    EXPECT_EQ(comesHome(), std::vector{none});
    engine::Time::step(ms(20 * Hour));
    EXPECT_EQ(comesHome(), (std::vector{none, running}));
    EXPECT_EQ(comesHome(), std::vector{running});
}

}  // namespace
}  // namespace sample
