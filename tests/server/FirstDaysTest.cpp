// The first days of a new player: his tasks, letters, and the modes that open.
#include "Classes/Data/SevenDayGoals.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Guide/Guides.h"
#include "Classes/Logic/RewardTask/RewardTasks.h"
#include "Classes/Net/NetCenter/GuideMessages.h"
#include "Classes/Net/NetCenter/RewardTaskMessages.h"
#include "Classes/Net/TasksRecords.h"
#include "server/Mail.h"
#include "tests/server/Valley.h"

namespace sample {
namespace {

constexpr int PowerForDefences = 1'500;  // the battle power that unlocks the nights on the hedge

struct FirstDaysTest : Valley {
    // Lets time pass while the player is online.
    void pass(double seconds) {
        engine::Time::step(ms(seconds));
        step(newcomer);
    }
    // Calls `action`, and returns the progress of the task that has changed last.
    uint32_t progressAfter(const std::function<void()>& action) {
        step(newcomer);  // sends earlier changes, which don't count
        action();
        step(newcomer);
        return last<MSG_RESP_UPDATETARGETTASK>(newcomer).task.progress;
    }
    Account& newcomer = *world.find(Newcomer);
};

TEST_F(FirstDaysTest, tasks_of_the_first_week_count_what_the_player_does) {
    signIn(newcomer);
    const auto progress = [this](Deed deed) { return progressAfter([=, this] { did(newcomer, deed); }); };
    EXPECT_EQ(progress(Deed::BoardTask), 1u);
    EXPECT_EQ(progress(Deed::BoardTask), 2u);
    EXPECT_EQ(progress(Deed::Lesson), 1u);
}

TEST_F(FirstDaysTest, each_store_counts_when_it_has_reached_the_level) {
    constexpr uint8_t level = 2;  // the task needs this level of both stores
    signIn(newcomer);
    const auto afterGrowth = [this](uint16_t store) {
        return progressAfter([=, this] {
            for (Building& house : newcomer.get<Town>().buildings)
                if (house.baseId == store) house.level = level;
        });
    };
    EXPECT_EQ(afterGrowth(Houses::CoinCellar), 1u);
    EXPECT_EQ(afterGrowth(Houses::DewCistern), 2u);
}

TEST_F(FirstDaysTest, a_summoned_hero_still_counts_after_he_was_used_up_to_teach_another_one) {
    constexpr uint32_t most = 2;  // Marta and the hero below; heroes who can only teach aren't counted
    signIn(newcomer);
    auto& crew = newcomer.get<Heroes>().crew;
    crew.push_back({.kind = TamParcel, .id = 9});
    step(newcomer);
    crew.pop_back();
    pass(Day);
    const auto week = last<MSG_RESP_TARGETTASKINFO>(newcomer);
    EXPECT_EQ(week.day, 2u);
    const auto* task = std::ranges::find(week.tasks, uint8_t(GoalCalledHeroes), &AchievementTask::id);
    ASSERT_NE(task, std::end(week.tasks));
    EXPECT_EQ(task->progress, most);
}

TEST_F(FirstDaysTest, uncollected_prizes_of_the_first_week_are_sent_by_mail) {
    constexpr int ofTwoLevels = 1 + 2, tasks = 5;
    signIn(newcomer);
    for (int task = 0; task < tasks; ++task) did(newcomer, Deed::BoardTask);
    // Returns the prizes that have arrived after some more days.
    const auto prizesAfter = [&](int days) {
        pass(days * Day);
        int sum = 0;
        for (const auto& parcel : newcomer.get<Mail>().parcels)
            if (parcel.goodsId() == BagOfDew) sum += parcel.count();
        return sum;
    };
    EXPECT_EQ(prizesAfter(6), 0);
    EXPECT_EQ(prizesAfter(1), ofTwoLevels);
    EXPECT_EQ(prizesAfter(1), ofTwoLevels);
}

TEST_F(FirstDaysTest, each_newcomer_unlocks_a_mode_on_the_fourth_and_fifth_day) {
    constexpr int64_t hedge = guideBit(Guide::DefensiveBattle), team = hedge | guideBit(Guide::TeamDungeon),
                      duel = team | guideBit(Guide::HeroBattle);
    constexpr struct {
        uint32_t strength;  // at least this battle power on the fourth day
        uint32_t opens;     // the battle power of the mode that opens on the fifth day; 0: none
        int64_t guided;     // guides that the player has finished
        uint16_t ticket;    // the ticket in the letter about that mode
    } players[] = {{0, 2'500, hedge, TeamTicket},
                   {2'600, 3'000, team, HeroBattleTicket},
                   {2'600, 3'000, hedge, TeamTicket},  // the guide for team dungeons isn't finished
                   {3'300, 4'000, duel, GrumbleTicket},
                   {4'400, 6'000, INT64_MAX, SweepTicket},  // the league (5,000) needs a Contest Green
                   {8'000, 0, INT64_MAX, SweepTicket}};
    for (const auto& player : players) {
        SCOPED_TRACE(player.strength);
        World valley;
        Account& beginner = *valley.find(Newcomer);
        // Returns the beginner's battle power at a login after some more hours.
        const auto powerAfter = [&](double hours) {
            engine::Time::step(ms(hours * Hour));
            signIn(beginner);
            engine::Time::step(2'000);
            step(beginner);
            return beginner.get<Profile>().battlePower();
        };
        auto& crew = beginner.get<Heroes>().crew;
        powerAfter(0);
        const uint32_t third = powerAfter(48);
        uint32_t before = powerAfter(24);
        EXPECT_TRUE(third < 1'000 && before == PowerForDefences);
        while ((before = powerAfter(0.01)) < player.strength)
            crew.push_back({.exp = 5'000, .kind = TamParcel, .id = uint8_t(crew.size() + 1)});
        askAs(beginner, MSG_REQUEST_UPDATEGUIDE{.finished = player.guided});
        const uint32_t fifth = powerAfter(24);
        EXPECT_EQ(fifth, player.opens ? player.opens : before);
        EXPECT_EQ(powerAfter(24), fifth);
        // The newest parcel has the lowest id, and is shown first.
        const auto& parcels = beginner.get<Mail>().parcels;
        const auto top = std::ranges::min_element(parcels, {}, &MSG_RESP_GOODSEMAILINFO_TEMP::id);
        ASSERT_NE(top, parcels.end());
        EXPECT_EQ(top->goodsId(), player.ticket) << before;
    }
}

TEST_F(FirstDaysTest, a_player_who_becomes_strong_enough_for_defences_gets_one_message) {
    signIn(newcomer);
    const auto letters = [this] {
        step(newcomer);
        return newcomer.get<Mail>().parcels.size();
    };
    const size_t before = letters();
    newcomer.get<Profile>().extraPower += PowerForDefences;
    EXPECT_EQ(letters(), before + 1);
    EXPECT_EQ(letters(), before + 1);
}

// The game explains the notice board only if it appears while the player is online.
TEST_F(FirstDaysTest, a_newcomer_finds_the_notice_board_on_his_second_morning) {
    newcomer.online = true;
    // Returns the states of the boards that a login sends.
    const auto boardsAtLogin = [this] {
        newcomer.outbox.clear();
        logIn(newcomer);
        step(newcomer);
        std::vector<int16_t> boards;
        for (const Message& m : sentTo(newcomer))
            if (m.id() == numberOf<MSG_RESP_EXTBATTLETASKINFO>)
                boards.push_back(m.as<MSG_RESP_EXTBATTLETASKINFO>().state);
        return boards;
    };
    constexpr int16_t none = RewardTasks::NoBoard, running = RewardTasks::Running;
    EXPECT_EQ(boardsAtLogin(), std::vector{none});
    engine::Time::step(ms(20 * Hour));
    EXPECT_EQ(boardsAtLogin(), (std::vector{none, running}));
    EXPECT_EQ(boardsAtLogin(), std::vector{running});
}

}  // namespace
}  // namespace sample
