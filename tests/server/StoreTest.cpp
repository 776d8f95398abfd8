// What is left of the valley when its servers are killed, older than its file, or out of room.
#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <random>

#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Net/NetCenter/ChatMessages.h"
#include "Classes/Net/NetCenter/FlameMessages.h"
#include "Classes/Net/NetCenter/GuildBattleMessages.h"
#include "Classes/Net/NetCenter/RanksMessages.h"
#include "Classes/Net/NetCenter/SandTableMessages.h"
#include "Classes/Net/NetCenter/TerritoryMessages.h"
#include "engine/files/Files.h"
#include "server/SandTable.h"
#include "server/Store.h"
#include "tests/server/Valley.h"

namespace sample {
namespace {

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
    signIn(tilda);
    for (int hour = 0; hour < 30; ++hour) {
        engine::Time::step(3'600'000);
        step(tilda);
        askAs(tilda, AskForClubRanks, MSG_REQUEST_CONSORTIA_BATTLE_GUILD{.guildId = 1});
        askAs(tilda, AskForClubFighters, MSG_REQUEST_CONSORTIA_BATTLE_GUILD{.guildId = 1});
        for (uint16_t list : {AskForClubBoss, AskForClubReports, AskForClubChests})
            askAs(tilda, list, MSG_REQUEST_PLAIN{});
        askAs(tilda, AskForThieves, MSG_REQUEST_FLAME_PAGE{});
        askAs(tilda, AskForTerritory, MSG_REQUEST_TERRITORY{});
    }
    tilda.outbox.clear();
    askAs(tilda, MSG_REQUEST_CONSORTIAMEMBER{.guildId = 1});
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
