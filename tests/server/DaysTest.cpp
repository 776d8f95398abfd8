// What changes with time: goblins, eggs, whetstones, and attempts that are renewed each day. Also what
// achievements demand.
// FirstDaysTest.cpp has the first week of a new player.
#include "Classes/Data/GameStates.h"
#include "Classes/Data/GoblinTable.h"
#include "Classes/Data/Modes.h"
#include "Classes/Data/OnlineAwardTable.h"
#include "Classes/Data/Row.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Net/NetCenter/DefenceMessages.h"
#include "Classes/Net/NetCenter/GoblinMessages.h"
#include "Classes/Net/NetCenter/OnlineAwardMessages.h"
#include "Classes/Net/NetCenter/PetsMessages.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Net/NetCenter/RanksMessages.h"
#include "Classes/Net/NetCenter/SandTableMessages.h"
#include "Classes/Net/NetCenter/SignInMessages.h"
#include "Classes/Net/NetCenter/SoulArmsMessages.h"
#include "Classes/Net/NetCenter/TasksMessages.h"
#include "Classes/Net/NetCenter/WorldBossMessages.h"
#include "Classes/Net/TasksRecords.h"
#include "Classes/Platform/base/ScreenTabs.h"
#include "server/Achievements.h"
#include "server/EggLoft.h"
#include "server/Mail.h"
#include "tests/server/Valley.h"

namespace sample {
namespace {

TEST_F(Valley, goblins_pay_what_they_show_and_are_replaced_by_others) {
    const auto visitors = [&] {
        ask(AskForPedlars);
        return last<MSG_RESP_GOBLIN_EVENT_INFO>(me);
    };
    const MSG_RESP_GOBLIN_EVENT_INFO before = visitors();
    ASSERT_EQ(before.count, 3);

    // The first goblin trades coins: he gets a tent from the player, and pays after an hour.
    const GoblinEventInfo& trader = before.goblins[0];
    const T_GoblinEvent& coins = *goblinTable().GetGoblinEventInfo(trader.kind);
    ask(MSG_REQUEST_GOBLIN_EVENT_TRIGGER{
        .event = trader.kind, .one = 1, .goblin = trader.id, .x = 5, .y = 5});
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
    const MSG_RESP_GOBLIN_EVENT_INFO after = visitors();
    ASSERT_EQ(after.count, 3);
    for (int i = 0; i < 2; ++i) EXPECT_EQ(after.goblins[i].kind, before.goblins[i + 1].kind);
    wait(12 * Hour);
    EXPECT_NE(visitors().goblins[1].kind, before.goblins[1].kind);

    // Beginners get no goblins, as the game doesn't let them trade yet.
    Account& newcomer = *world.find(Newcomer);
    signIn(newcomer);
    EXPECT_EQ(last<MSG_RESP_GOBLIN_EVENT_INFO>(newcomer).count, 0);
}

constexpr uint8_t lastLevel = 3;  // the last level of an achievement

bool isWild(const Building& building) { return isA(building, HouseType::Wild); }

TEST_F(Valley, no_achievement_demands_more_than_the_game_has) {
    constexpr int starsOfStage = 3, highestHeroLevel = 200;
    const auto levels = [](uint8_t house) { return int(tables().GetBuildInfo(house)->Levels.size()); };
    int stages = 0;
    for (int difficulty : {DungeonsNormal, DungeonsElite, DungeonsHard})
        stages += tables().GetDungensSum(difficulty);
    using namespace AchievementIds;
    const std::pair<Id, int> most[] = {
        {LampLevel, levels(Houses::GreatLamp)},
        {CellarLevel, levels(Houses::CoinCellar)},
        {TidyHill, int(std::ranges::count_if(world.find(Newcomer)->get<Town>().buildings, isWild))},
        {RoadStars, starsOfStage * stages},
        {HeroLevel, highestHeroLevel}};
    for (const auto& [goal, available] : most) {
        const TaskLevelInfo& last = *tables().GetTaskLevelInfo(goal, lastLevel);
        EXPECT_LE(std::max(last.Num, last.BuildLevel), available) << int(goal);
    }
}

TEST_F(Valley, cleared_plants_and_rocks_count_for_an_achievement) {
    Account& newcomer = *world.find(Newcomer);
    signIn(newcomer);
    std::erase_if(newcomer.get<Town>().buildings, isWild);
    step(newcomer);
    int cleared = 0;
    for (const Message& m : sentTo(newcomer))
        if (const auto news = m.as<MSG_RESP_UPDATEACHIEVEMENT>();
            m.id() == AchievementChanged && news.task.id == AchievementIds::TidyHill)
            cleared = int(news.task.progress);
    EXPECT_EQ(cleared, tables().GetTaskLevelInfo(AchievementIds::TidyHill, lastLevel)->Num);
}

TEST_F(Valley, eggs_hatch_within_three_days) {
    for (int egg : {1, 1, 2}) ask(LayEgg, egg);
    me.outbox.clear();
    wait(3 * Day);
    EXPECT_EQ(last<MSG_RESP_PET_EGG_HATCH_INFO>(me).hatching, 3) << "all three are ready";
}

TEST_F(Valley, whetstones_arrive_each_day_and_for_victories) {
    // Whetstones: at first, for a day, for a victory, and at most for a day's victories.
    constexpr uint32_t atFirst = 2'000, aDay = 50, aVictory = 100, mostForVictories = 5'000;
    wait(3 * Day);
    const uint32_t stones = last<MSG_UPDATE_SOULARMS_INFO>(me).points;
    EXPECT_EQ(stones, atFirst + 4 * aDay) << "for three days, and for the day of the first login";

    // All whetstones, and those that today's victories have brought.
    const auto afterVictories = [&](int battles) {
        did(me, Deed::Night, battles);
        const auto news = last<MSG_UPDATE_SOULARMS_INFO>(me);
        return std::pair(news.points, news.devoured);
    };
    EXPECT_EQ(afterVictories(1), std::pair(stones + aVictory, aVictory));
    EXPECT_EQ(afterVictories(60), std::pair(stones + mostForVictories, mostForVictories));
    wait(Day);
    EXPECT_EQ(last<MSG_UPDATE_SOULARMS_INFO>(me).devoured, 0u);
    EXPECT_EQ(afterVictories(1), std::pair(stones + mostForVictories + aDay + aVictory, aVictory));
}

TEST_F(Valley, after_a_day_away_the_next_daily_prize_is_offered_at_once) {
    const uint8_t today = last<MSG_RESP_SIGN_INFO>(me).today;
    ask(SignToday, MSG_REQUEST_SIGN{.day = today});
    stayAway(Day);
    const std::vector<Message> heard = sentTo(me);
    const auto cycle = std::ranges::find(heard, numberOf<MSG_RESP_SIGN_INFO>, &Message::id);
    ASSERT_NE(cycle, heard.end());
    EXPECT_EQ(cycle->as<MSG_RESP_SIGN_INFO>().today, today + 1);
}

TEST_F(Valley, attempts_and_stamina_are_restored_overnight) {
    constexpr double night = 10 * Hour;
    constexpr int attempts = 3, steps = 20;
    for (int i = 0; i < attempts; ++i) ask(BeginNight, MSG_REQUEST_INSTANCE{.battle = 1});
    EXPECT_EQ(last<MSG_RESP_INSTANCE_INFO>(me).attempts, 0);
    wait(night);
    EXPECT_EQ(last<MSG_RESP_INSTANCE_INFO>(me).attempts, attempts);

    const auto stamina = [this] { return int(last<MSG_RESP_SP_INFO>(me).stamina); };
    ask(GoBackToStart);
    const int rested = stamina();
    ask(MSG_REQUEST_MOVEPLOTPOINT{.cell = 1, .steps = steps});
    EXPECT_EQ(stamina(), rested - steps);
    wait(night);
    EXPECT_GE(stamina(), rested);
}

TEST_F(Valley, stamina_can_be_bought_a_few_times_each_day) {
    constexpr int tooOften = 20;
    for (int i = 0; i < tooOften; ++i) ask(BuyStamina);
    const int bought = last<MSG_RESP_SP_INFO>(me).purchases;
    EXPECT_GT(bought, 1);
    EXPECT_LT(bought, tooOften);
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
    ask(MSG_REQUEST_WORLDBOSS_DONATERES{.amount = 20'000, .resource = WBCoins});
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

// The server mustn't refuse this request: the game would tell the player that he has no room for heroes.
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
    // The row whose reward the game would now show as taken: there must be none.
    EXPECT_FALSE(GetOnlineAwardInfo(answer.isTaken == 1 ? answer.step : answer.step - 1));
    EXPECT_EQ(purse[Coins], after);
}

TEST_F(Valley, the_game_is_notified_of_a_new_day_after_its_attempts_are_restored) {
    const double end = midnight();
    // Spending sparks gives the player a draw.
    const auto spendSparks = [this] { return pay(me, Sparks, eggRules().Gem.front()); };
    ASSERT_TRUE(spendSparks());
    me.get<EggLoft>().draws = 0;
    wait(secondsUntil(end) - 2);  // until 1 to 2 s before midnight
    me.outbox.clear();
    constexpr int most = 100;
    int steps = 0;
    while (!heard<MSG_RESP_INITDAILYDATA>() && ++steps < most) wait(0.1);
    ASSERT_LT(steps, most);
    EXPECT_GT(midnight(), end);
    EXPECT_EQ(me.get<EggLoft>().draws, eggRules().drawsADay());
    ASSERT_TRUE(spendSparks());
    EXPECT_EQ(me.get<EggLoft>().draws, eggRules().drawsADay() + 1) << "yesterday's sparks don't count";
}

// Each attribute in the table is a kind of reward. If the servers didn't pay it, the player wouldn't be told.
TEST_F(Valley, a_player_who_stays_online_can_take_every_online_reward) {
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

}  // namespace
}  // namespace sample
