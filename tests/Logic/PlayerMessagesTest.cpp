// How the server's messages change the player. ServerRecordsTest.cpp checks at which byte each value is.
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Activity/CashRewards.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Logic/Player/SceneSkins.h"
#include "Classes/Logic/Town/Spells.h"
#include "Classes/Net/BaseRecords.h"
#include "Classes/Net/NetCenter/CashRewardsMessages.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Net/NetCenter/SceneSkinMessages.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Net/RoleInfo.h"
#include "tests/support/Frame.h"
#include "tests/support/GameTest.h"

namespace {

struct PlayerMessagesTest : GameTest {
    PlayerMessagesTest() {
        player->Init();
        player->SetUserId(5);
    }
};

TEST_F(PlayerMessagesTest, the_servers_player_data_sets_all_values) {
    MSG_RESP_ROLEINFO data{.userId = 5,
                           .credit = 50,
                           .money = 1000,
                           .honor = 20,
                           .crystal = 900,
                           .level = 23,  // counts from 0
                           .battlePower = 24'600,
                           .buildingQueueMax = 4,
                           .racingUsed = 5,  // the player has used all races of the day
                           .clock = 111,
                           .mayResume = 1,
                           .clock2 = 222,
                           .score = 77,
                           .agreement = 2};
    std::string_view("01234567890123456789012345678901").copy(data.name, sizeof data.name);  // without an end
    receive(data);
    EXPECT_EQ(player->GetName(), "0123456789012345678901234567890");  // 31 bytes
    EXPECT_EQ(player->GetCredit(), 50);
    EXPECT_EQ(player->GetMoney(), 1000);
    EXPECT_EQ(player->GetHonorPoint(), 20u);
    EXPECT_EQ(player->GetCrystal(), 900);
    EXPECT_EQ(player->GetLevel(), 24);
    EXPECT_EQ(player->GetBattlePower(), 24'600u);
    EXPECT_EQ(player->GetBuildingQueueMax(), 4);
    EXPECT_EQ(player->racingNum, 0);
    EXPECT_EQ(player->GetServerTime(), 111u);
    EXPECT_EQ(player->GetServerTime2(), 222u);
    EXPECT_EQ(player->GetConsumptiveScore(), 77u);
    EXPECT_EQ(player->noticeVersion, 2);
    EXPECT_TRUE(g_WeakNetSwitch);
    EXPECT_TRUE(player->IsLogined());
}

TEST_F(PlayerMessagesTest, a_banned_player_sees_an_alert_and_returns_to_the_login) {
    player->SetName("Tilda");
    receive(MSG_RESP_ROLEINFO{.userId = 5, .name = "Other", .ban = 3});
    EXPECT_EQ(alert(), AlertAccountLocked);
    EXPECT_EQ(GameLogic::Instance()->GetState(), StateLogin);
    EXPECT_EQ(player->GetName(), "Tilda");
    EXPECT_FALSE(player->IsLogined());
}

TEST_F(PlayerMessagesTest, the_data_of_another_player_opens_his_town) {
    player->SetName("Tilda");
    const std::pair<uint8_t, int> departures[] = {{PeacefulVisit, StateVisit},
                                                  {BattlePlayer, StateRaid},
                                                  {BattleLeague, StateLeague},
                                                  {BattleGuild, StateGuildBattle},
                                                  {BattleFriend, StateFriendBattle}};
    for (auto [type, state] : departures) {
        SCOPED_TRACE(state);
        ASSERT_TRUE(Battles::setOut({.type = type, .enemy = ChoosePlayer::Instance(), .backSeconds = {}}));
        ChoosePlayer::Instance()->forBattle = type != PeacefulVisit;
        receive(MSG_RESP_ROLEINFO{.userId = 6, .name = "Neighbour", .plunderScale = 3000});
        EXPECT_EQ(GameLogic::Instance()->GetState(), state);
        EXPECT_EQ(ChoosePlayer::Instance()->GetName(), "Neighbour");
        EXPECT_FLOAT_EQ(ChoosePlayer::Instance()->GetPlunderSacle(), 0.3f);
    }
    EXPECT_EQ(player->GetName(), "Tilda");
}

TEST_F(PlayerMessagesTest, the_daily_message_sets_the_servers_time_and_resets_league_attempts) {
    receive(MSG_RESP_ACTIVE{.clock2 = 2, .clock = 1});
    receive(MSG_RESP_INITDAILYDATA{.clock = 10, .clock2 = 20});
    EXPECT_EQ(player->GetServerTime(), 10u);
    EXPECT_EQ(player->GetServerTime2(), 20u);
    player->Update(1.9f);
    EXPECT_EQ(player->GetServerTime(), 11u);
    EXPECT_EQ(player->leagueAttempts, 5);
}

TEST_F(PlayerMessagesTest, each_value_can_be_updated_alone) {
    const auto change = [](int kind, int32_t value) {
        receive(MSG_RESP_UPDATEMONEY{.kind = uint8_t(kind), .value = value});
    };
    constexpr int unknown = 99;
    const std::pair<int, int32_t> news[] = {
        {AmountOfCoins, 100}, {AmountOfRibbons, 1},   {AmountOfDew, 200},   {AmountOfSparks, 3},
        {AmountOfPower, 400}, {AmountOfKeepsakes, 5}, {AmountOfPledges, 6}, {AmountOfThanks, 8},
        {AmountOfBlueInk, 9}, {AmountOfReceipts, 11}, {AmountOfRedInk, 16}, {AmountOfGuildPoints, 17},
        {unknown, 99}};
    for (auto [kind, amount] : news) change(kind, amount);
    EXPECT_EQ(player->GetMoney(), 100);
    EXPECT_EQ(player->GetHonorPoint(), 1u);
    EXPECT_EQ(player->GetCrystal(), 200);
    EXPECT_EQ(player->GetCredit(), 3);
    EXPECT_EQ(player->GetBattlePower(), 400u);
    EXPECT_EQ(player->GetHeroClip(), 5);
    EXPECT_EQ(player->GetConsortiaWealth(), 6);
    EXPECT_EQ(player->GetMeritWealth(), 8);
    EXPECT_EQ(player->GetBlueEssence(), 9u);
    EXPECT_EQ(player->GetConsumptiveScore(), 11u);
    EXPECT_EQ(player->GetRedEssence(), 16u);
    EXPECT_EQ(player->GetGuildIntegral(), 17);

    // The power is unsigned, so that -1 becomes the largest value. The loss that follows is too large for an
    // `int`, but must not become a gain.
    change(AmountOfPower, -1);
    change(AmountOfPower, 400);
    EXPECT_LT(player->pendingBattlePower, 0);
}

TEST_F(PlayerMessagesTest, names_are_cut_where_their_field_or_message_ends) {
    using Created = MSG_RESP_CREATEROLE;
    using Renamed = MSG_RESP_RENAME;
    const std::string name = "Tilda!",
                      longName = "a name without an end, longer than its place in the record";
    Frame(numberOf<Created>, offsetof(Created, name) + name.size())
        .put(offsetof(Created, name), name.c_str())
        .arrive();
    EXPECT_EQ(player->GetName(), name);
    Frame(numberOf<Renamed>, sizeof(Renamed) + longName.size())
        .put(offsetof(Renamed, name), longName.c_str())
        .arrive();
    EXPECT_EQ(player->GetName(), longName.substr(0, sizeof Renamed::name));
}

TEST_F(PlayerMessagesTest, a_refused_name_changes_nothing) {
    constexpr uint8_t unknown = 3;  // `NameResult` has no such value
    player->SetName("Tilda");
    receive(MSG_RESP_RENAME{.result = unknown, .name = "Refused"});
    EXPECT_EQ(player->GetName(), "Tilda");
}

// The player owns the map colours from 100 to 149, each for three seconds.
struct MapColoursTest : PlayerMessagesTest {
    MapColoursTest() {
        constexpr int first = 100;
        MSG_RESP_SCENESKININFO all{.current = Current, .count = 60'000};  // more skins than the record holds
        for (int i = 0; i < Most; ++i) all.skins[i] = {.id = first + i, .secondsLeft = 3, .owned = 1};
        receive(all);
    }
    static constexpr int Most = 50, Current = 101;
};

TEST_F(MapColoursTest, a_list_of_map_colours_has_at_most_50_entries) {
    EXPECT_EQ(player->GetSceneSkinId(), Current);
    EXPECT_EQ(sceneSkins->GetMsgSkinInfo().count, Most);
}

TEST_F(MapColoursTest, a_new_map_colour_is_shown_unless_it_was_refused) {
    constexpr int next = 102, refused = 103, unlisted = 200;
    receive(MSG_RESP_EXCHANGESCENESKIN{.skin = {.id = unlisted, .secondsLeft = 60}});
    EXPECT_FALSE(sceneSkins->GetSceneSkinInfo(unlisted));
    EXPECT_EQ(player->GetSceneSkinId(), unlisted);
    receive(MSG_RESP_EXCHANGESCENESKIN{.skin = {.id = next, .secondsLeft = 60}});
    EXPECT_EQ(sceneSkins->GetSceneSkinInfo(next)->secondsLeft, 60);
    receive(MSG_RESP_EXCHANGESCENESKIN{.skin = {.id = refused}, .error = 1});
    EXPECT_EQ(player->GetSceneSkinId(), next);
}

TEST_F(MapColoursTest, the_time_of_a_map_colour_passes) {
    sceneSkins->update(1.6f);
    EXPECT_EQ(sceneSkins->GetSceneSkinInfo(Current)->secondsLeft, 1);
}

TEST_F(PlayerMessagesTest, levels_of_soldiers_follow_the_servers_messages) {
    receive(MSG_RESP_SOLDIERLEVEL{.userId = 5,
                                  .seconds = 60,
                                  .upgrading = Pebbler,
                                  .count = 2,
                                  .levels = {{.soldier = Panhead, .level = 3}, {.soldier = Pebbler}}});
    EXPECT_EQ(player->GetSoldierLevel(Panhead), 4);
    constexpr int unknown = 9;
    EXPECT_EQ(player->GetSoldierLevel(unknown), 1);
    player->Update(70);
    EXPECT_EQ(player->soldierUpgrade.seconds, 0);
    constexpr int finished = 1413;
    receive(MSG_RESP_UPGRADESOLDIER{.head = finished, .soldier = Pebbler});
    EXPECT_EQ(player->GetSoldierLevel(Pebbler), 2);
    EXPECT_EQ(player->soldierUpgrade.soldier, -1);
}

TEST_F(PlayerMessagesTest, levels_and_stock_of_spells_follow_the_servers_messages) {
    receive(MSG_RESP_MAGICINFO{.seconds = 10,
                               .refining = Firecracker,
                               .heldCount = 3,
                               .held = {HotPepper, WarmSoup, HotPepper},
                               .levelCount = 1000,  // more than the record holds
                               .levels = {{.level = 4, .spell = HotPepper}}});
    Spells& spells = *playerSpells;
    EXPECT_EQ(spells.GetMagicLevel(HotPepper), 5);
    EXPECT_EQ(spells.GetMagicLevel(Firecracker), 1);
    player->Update(1.9f);
    EXPECT_EQ(spells.refiningTime(), 9);
    constexpr int refined = 1602, cooked = 1606, sold = 1609;
    receive(MsgHead{sizeof(MsgHead), refined});
    EXPECT_EQ(spells.GetMagicLevel(Firecracker), 2);
    receive(MSG_RESP_MAGIC{.head = sold, .spell = HotPepper});
    receive(MSG_RESP_MAGIC{.head = cooked, .spell = Tailwind});
    EXPECT_EQ(spells.held(), (std::vector<int32_t>{WarmSoup, HotPepper, Tailwind}));
}

TEST_F(PlayerMessagesTest, rewards_for_tasks_outside_the_game_are_open_done_or_taken) {
    constexpr int taken = 3, done = 5, open = 6;
    constexpr int rewards = CashRewards::MaskTasks;  // from this bit on: the tasks whose reward was taken
    receive(MSG_RESP_GAINCASHAWARD{.mask = 1 << taken | 1 << done | 1 << (rewards + taken)});
    EXPECT_EQ(cashRewards->GetRewardStatus(taken), CashRewards::Taken);
    EXPECT_EQ(cashRewards->GetRewardStatus(done), CashRewards::Done);
    EXPECT_EQ(cashRewards->GetRewardStatus(open), CashRewards::Open);
    player->Init();
    EXPECT_EQ(cashRewards->GetRewardStatus(done), CashRewards::Open);
}

}  // namespace
