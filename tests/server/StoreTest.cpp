// What the server's file still holds if the server is killed, if it is older than the server, or if the disk
// is full.
#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <random>

#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Net/NetCenter/FlameMessages.h"
#include "Classes/Net/NetCenter/GuildBattleMessages.h"
#include "Classes/Net/NetCenter/RewardTaskMessages.h"
#include "Classes/Net/NetCenter/TerritoryMessages.h"
#include "Classes/Net/TasksRecords.h"
#include "engine/files/Files.h"
#include "server/Clock.h"
#include "server/Mail.h"
#include "server/SandTable.h"
#include "server/Store.h"
#include "tests/server/Valley.h"

namespace sample {
namespace {

// The same structs before and after an update of the server, which appends fields.
namespace before {
struct Plain {
    double when = 0;
    uint8_t kind = 0;
};
struct Named {
    std::string name;
    auto fields() { return std::tie(name); }
};
struct All {
    Plain plain;
    std::vector<Plain> plains;
    std::vector<Named> named;
    int32_t last = 0;
    auto fields() { return std::tie(plain, plains, named, last); }
};
}  // namespace before
namespace after {
struct Plain {
    double when = 0;
    uint8_t kind = 0, more = 7;  // in the padding of the old struct
    int32_t evenMore = 8;
};
struct Named {
    std::string name;
    int32_t more = 9;
    auto fields() { return std::tie(name, more); }
};
struct All {
    Plain plain;
    std::vector<Plain> plains;
    std::vector<Named> named;
    int32_t last = 0;
    std::string more = "ten";
    auto fields() { return std::tie(plain, plains, named, last, more); }
};
}  // namespace after

TEST(Memory, new_fields_have_their_defaults_and_old_ones_keep_their_values) {
    before::All kept{.plain = {.when = 1, .kind = 2},
                     .plains = {{.when = 3, .kind = 4}, {.when = 5, .kind = 6}},
                     .named = {{"Pan"}, {"Lid"}},
                     .last = 11};
    Memory written;
    written.keep(kept);
    after::All grown{.plains = {{.more = 99}}};
    Memory read(written.bytes);
    read.keep(grown);
    EXPECT_TRUE(read.isWhole());
    EXPECT_FALSE(read.isLonger());
    EXPECT_TRUE(grown.plain.when == 1 && grown.plain.kind == 2 && grown.plain.more == 7);
    ASSERT_TRUE(grown.plains.size() == 2 && grown.named.size() == 2);
    EXPECT_TRUE(grown.plains[1].when == 5 && grown.plains[0].more == 7 && grown.plains[1].evenMore == 8);
    EXPECT_TRUE(grown.named[1].name == "Lid" && grown.named[1].more == 9);
    EXPECT_TRUE(grown.last == 11 && grown.more == "ten");

    // In the other direction, an older server reads the fields that it has, and reports that there are more.
    Memory newer;
    newer.keep(grown);
    before::All again;
    Memory older(newer.bytes);
    older.keep(again);
    EXPECT_TRUE(older.isWhole() && older.isLonger());
    EXPECT_TRUE(again.plains[1].kind == 6 && again.named[1].name == "Lid" && again.last == 11);
}

// The servers' data is saved in a file, which is deleted before and after the test.
struct StoredValley : Valley {
    StoredValley() { Store::forget(file); }
    ~StoredValley() override { Store::forget(file); }

    // Each test has a file of its own, since several tests can run at the same time.
    const std::string file =
        testing::TempDir() + testing::UnitTest::GetInstance()->current_test_info()->name() + ".db";
};

// The file was written in December 2026, when Tilda had played for ten minutes. Its rows don't have the
// lengths of their structs yet.
TEST_F(StoredValley, a_file_of_an_older_server_keeps_all_progress) {
    std::filesystem::copy_file("tests/server/older-valley.db", file);
    testing::internal::CaptureStderr();
    World valley;
    Store store(file, valley);
    Account& tilda = *valley.find(Tilda);
    tilda.online = true;

    constexpr int32_t doneChore = 176;
    askAs(tilda, PayForChore, doneChore);
    EXPECT_TRUE(last<MSG_RESP_UPDATEACHIEVEMENT>(tilda, ChoreChanged).task.taken);
    askAs(tilda, AskForBoard, MSG_REQUEST_PLAIN{});
    const auto board = last<MSG_RESP_EXTBATTLETASKINFO>(tilda);
    EXPECT_EQ(std::ranges::count(Message::entries(board.tasks, board.count), 1, &ExtBattleTask::done), 2);

    // The data of all other accounts can be read as well.
    for (const auto& [user, account] : valley.accounts())
        if (user > 0) signIn(*account);
    const std::string log = testing::internal::GetCapturedStderr();
    EXPECT_EQ(log.find("as it was kept"), std::string::npos) << log;
    store.save(valley);
}

TEST_F(StoredValley, coins_and_buildings_match_after_the_server_was_killed) {
    // Tilda's coins, and those that she has spent on her hedges.
    const auto worth = [](World& world) {
        int64_t sum = world.find(Tilda)->get<Purse>()[Coins];
        for (const Building& house : world.find(Tilda)->get<Town>().buildings)
            for (int level = 1; house.baseId == Houses::HedgeWall && level <= house.level + 1; ++level)
                sum += buildingTables().GetBuildLvlInfo(Houses::HedgeWall, uint8_t(level))->Upgrade_Gold;
        return sum;
    };
    const int64_t before = worth(world);
    bool built = false;
    // On a busy machine the first processes are killed before they have built anything.
    constexpr int rounds = 20, mostRounds = 200;
    for (int round = 0; round < rounds || (!built && round < mostRounds); ++round) {
        const pid_t player = fork();
        if (player == 0) {
            World valley;
            Store store(file, valley);
            Account& tilda = *valley.find(Tilda);
            for (;;)
                for (const Building& house : std::vector<Building>(tilda.get<Town>().buildings)) {
                    if (house.baseId != Houses::HedgeWall) continue;
                    tilda.get<Purse>()[Dew] -= 1;
                    const MSG_REQUEST_BUILD request{.building = house.id};
                    answerRequest(tilda, Message(request));
                    store.save(valley);
                }
        }
        usleep(useconds_t(3'000 + 1'700 * round));  // in each round the process is killed at another moment
        kill(player, SIGKILL);
        waitpid(player, nullptr, 0);
        World after;
        const Store store(file, after);
        ASSERT_EQ(worth(after), before) << round;
        built |= after.find(Tilda)->get<Purse>()[Coins] < purse[Coins];
    }
    EXPECT_TRUE(built);
}

// Data is saved under the name of its struct. This one was in an anonymous namespace before, and so had
// another name.
TEST_F(Valley, saved_data_of_a_renamed_struct_is_still_read) {
    world.find(Tilda)->get<SandTable>().stamina = 7;
    auto memory = world.find(Tilda)->memory();
    const auto kept = memory.extract("N6sample9SandTableE");
    ASSERT_FALSE(kept.empty());
    memory["N6sample12_GLOBAL__N_19SandTableE"] = kept.mapped();
    World valley;
    valley.find(Tilda)->remember(memory);
    EXPECT_EQ(valley.find(Tilda)->get<SandTable>().stamina, 7);
}

// If the clock went back, everything that waits for a certain time would wait longer.
TEST_F(StoredValley, a_restart_never_sets_the_servers_clock_back) {
    constexpr int64_t year = 365 * 24;  // hours
    const int64_t today = engine::Time::calendar();
    // Restarts the server, and returns what its clock shows. All values are hours since the start of the
    // test, except `ahead`, by which the server is set ahead of the device.
    const auto starts = [&](int64_t device, int64_t ahead) {
        World valley;
        Store store(file, valley);
        wakeClock(valley, today + device * Hour, ahead * Hour);
        signIn(*valley.find(Tilda));
        store.save(valley);
        return std::lround(double(engine::Time::calendar() - today) / Hour);
    };
    EXPECT_EQ(starts(0, 72), 72);
    EXPECT_EQ(starts(8, 0), 80);  // eight hours later
    EXPECT_EQ(starts(9, 24), 81);
    EXPECT_EQ(starts(9 + year, 0), 81 + year);
    EXPECT_EQ(starts(10, 0), 81 + year);  // the device's clock was wrong by a year, and is right again
    EXPECT_EQ(starts(34, 0), 105 + year);
}

TEST_F(Valley, data_that_cannot_be_read_is_named_in_the_log) {
    World valley;
    valley.find(Tilda)->remember({{typeid(Mail).name(), "soup"}});
    testing::internal::CaptureStderr();
    EXPECT_FALSE(valley.find(Tilda)->get<Mail>().parcels.empty());  // it has its initial values
    EXPECT_NE(testing::internal::GetCapturedStderr().find("sample::Mail"), std::string::npos);
}

// An older server reads the file of a newer one. The guilds have members that the older server doesn't
// define.
TEST_F(StoredValley, an_older_server_keeps_the_players_of_a_newer_one) {
    constexpr int64_t newer = 90;  // added to the ids of all members
    constexpr int64_t known = FirstSimulated + 1 + newer;
    world.find(known)->get<Profile>().name = "Somebody Else";
    for (Club& club : world.sharedData().get<Clubs>().all)
        for (ClubMember& member : club.members) member.userId += newer;
    ask(MSG_REQUEST_JOINCONSORTIA{.guildId = SoupClub});
    Store(file, world).save(world);

    World valley;
    const Store store(file, valley);
    Account& tilda = *valley.find(Tilda);
    signIn(tilda);
    for (int hour = 0; hour < 30; ++hour) {  // longer than a day, so that a new one begins
        engine::Time::step(ms(Hour));
        step(tilda);
        askAs(tilda, AskForClubRanks, MSG_REQUEST_CONSORTIA_BATTLE_GUILD{.guildId = SoupClub});
        askAs(tilda, AskForClubFighters, MSG_REQUEST_CONSORTIA_BATTLE_GUILD{.guildId = SoupClub});
        for (uint16_t list : {AskForClubBoss, AskForClubReports, AskForClubChests})
            askAs(tilda, list, MSG_REQUEST_PLAIN{});
        askAs(tilda, AskForThieves, MSG_REQUEST_FLAME_PAGE{});
        askAs(tilda, AskForTerritory, MSG_REQUEST_TERRITORY{});
    }
    tilda.outbox.clear();
    askAs(tilda, MSG_REQUEST_CONSORTIAMEMBER{.guildId = SoupClub});
    const auto members = last<MSG_RESP_CONSORTIAMEMBER>(tilda);
    EXPECT_TRUE(std::ranges::any_of(Message::entries(members.members, members.count), [](const auto& member) {
        return member.userId == known && text(member.name) == "Somebody Else";
    }));
}

// Replaces a part of these bytes by random ones. With `cut`, they end where that part would begin.
std::string damaged(std::string bytes, std::mt19937& random, bool cut) {
    constexpr size_t longest = 4'000;
    const size_t begin = random() % bytes.size();
    const size_t length = std::min<size_t>(1 + random() % longest, bytes.size() - begin);
    for (size_t i = begin; i < begin + length; ++i) bytes[i] = char(random());
    if (cut) bytes.resize(begin);
    return bytes;
}

// Wherever the file is damaged, players get into their towns: with the saved data, or with new towns.
TEST_F(StoredValley, a_damaged_file_locks_no_player_out) {
    {
        Store store(file, world);
        for (const auto& [user, account] : world.accounts()) logIn(*account);
        store.save(world);
    }
    const std::string good = engine::readFile(file).value_or("");
    ASSERT_GT(good.size(), 20'000u);
    std::mt19937 random(7);
    for (int round = 0; round < 60; ++round) {
        const bool cut = round % 6 == 0;
        Store::forget(file);
        engine::writeFile(file, damaged(good, random, cut));
        for (int start = 0; start < 2; ++start) {
            World valley;
            Store store(file, valley);
            Account& tilda = *valley.find(Tilda);
            tilda.get<Purse>()[Coins] += 1;
            EXPECT_FALSE(tilda.get<Town>().buildings.empty()) << round;
            EXPECT_NO_THROW(store.save(valley)) << round;
        }
    }
    // Each damaged file was kept under a name of its own.
    EXPECT_TRUE(std::filesystem::exists(file + ".damaged-2"));
    for (const auto& each : std::filesystem::directory_iterator(testing::TempDir()))
        if (each.path().string().starts_with(file + ".damaged")) std::filesystem::remove(each);
}

// If the disk is full, the server refuses to start, and doesn't replace the file by a new one.
TEST_F(StoredValley, a_full_disk_costs_nobody_his_town) {
    constexpr int32_t coins = 4'711;
    purse[Coins] = coins;
    Store(file, world).save(world);

    // A limit for the size of files acts like a full disk.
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
    EXPECT_EQ(after.find(Tilda)->get<Purse>()[Coins], coins);
    EXPECT_FALSE(std::filesystem::exists(file + ".damaged"));
}

}  // namespace
}  // namespace sample
