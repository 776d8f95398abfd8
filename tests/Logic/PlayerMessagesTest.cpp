// How the server's messages change the player. ServerRecordsTest.cpp checks at which byte each value is.
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Activity/CashRewards.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Chat/Contacts.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Logic/Player/Invitations.h"
#include "Classes/Logic/Player/SceneSkins.h"
#include "Classes/Logic/Town/Spells.h"
#include "Classes/Net/BaseRecords.h"
#include "Classes/Net/NetCenter/CashRewardsMessages.h"
#include "Classes/Net/NetCenter/ChatMessages.h"
#include "Classes/Net/NetCenter/InvitationRecords.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Net/NetCenter/SceneSkinMessages.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Net/RoleInfo.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "engine/files/Files.h"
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
                           .level = 23,
                           .battlePower = 24'600,
                           .buildingQueueMax = 4,
                           .racingUsed = 5,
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
    struct Case {
        bool battle;
        uint8_t type;
        int state;
    };
    for (Case c : {Case{false, PeacefulVisit, StateVisit},
                   {true, BattlePlayer, StateRaid},
                   {true, BattleLeague, StateLeague},
                   {true, BattleGuild, StateGuildBattle},
                   {true, BattleFriend, StateFriendBattle}}) {
        SCOPED_TRACE(c.state);
        ASSERT_TRUE(Battles::setOut({c.type, ChoosePlayer::Instance(), {}}));
        ChoosePlayer::Instance()->forBattle = c.battle;
        receive(MSG_RESP_ROLEINFO{.userId = 6, .name = "Neighbour", .plunderScale = 3000});
        EXPECT_EQ(GameLogic::Instance()->GetState(), c.state);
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

    change(AmountOfPower, -1);  // arrives as the largest value, since the field is unsigned
    change(AmountOfPower, 400);
    EXPECT_LT(player->pendingBattlePower, 0);
}

TEST_F(PlayerMessagesTest, names_are_cut_where_their_field_or_message_ends) {
    Frame(numberOf<MSG_RESP_CREATEROLE>, 26).put(20, "Tilda!").arrive();
    EXPECT_EQ(player->GetName(), "Tilda!");
    Frame(numberOf<MSG_RESP_RENAME>, 60)
        .put(17, "a name without an end, longer than its place in the record")
        .arrive();
    EXPECT_EQ(player->GetName(), "a name without an end, longer th");
    Frame(numberOf<MSG_RESP_RENAME>, 60).put(16, uint8_t(3)).put(17, "Refused").arrive();
    EXPECT_NE(player->GetName(), "Refused");
}

TEST_F(PlayerMessagesTest, repeated_invitations_to_a_room_count_once) {
    static int posted;
    static bool listening = (NC::AddListener(NC::TeamDungeonInvitations, [] { ++posted; }),
                             NC::AddListener(NC::CoopInvitations, [] { ++posted; }), true);
    EXPECT_TRUE(listening);
    player->Init();
    posted = 0;
    for (int id : {7, 7, 8}) receive(RoomInvitation{.head = 2616, .id = id});
    EXPECT_EQ(invitations->teamDungeon().size(), 2u);
    EXPECT_EQ(posted, 2);
    invitations->RemoveRoomInvitationById(9);
    invitations->RemoveRoomInvitationById(7);
    EXPECT_EQ(posted, 3);
    invitations->ClearTimeOutInvitationNotifys();
    EXPECT_EQ(invitations->teamDungeon().size(), 1u);

    // An invitation to a friend's new room replaces the old one.
    receive(CoopInvitation{.userId = 5, .inviter = 7, .id = 30});
    receive(CoopInvitation{.userId = 5, .inviter = 7, .id = 31});
    ASSERT_EQ(invitations->coop().size(), 1u);
    EXPECT_EQ(invitations->coop()[0].id, 31);
    EXPECT_EQ(posted, 5);  // an open list has to show the new room

    // The same player can still answer them after another login, but no other player can.
    player->Init();
    EXPECT_EQ(invitations->coop().size() + invitations->teamDungeon().size(), 2u);
    player->SetUserId(6);
    player->Init();
    EXPECT_EQ(invitations->coop().size() + invitations->teamDungeon().size(), 0u);
}

TEST_F(PlayerMessagesTest, a_list_of_map_colours_has_at_most_50_entries) {
    MSG_RESP_SCENESKININFO all{.current = 101, .count = 60'000};
    for (int i = 0; i < 50; ++i) all.skins[i] = {.id = 100 + i, .secondsLeft = 3, .owned = 1};
    receive(all);
    EXPECT_EQ(player->GetSceneSkinId(), 101);
    EXPECT_EQ(sceneSkins->GetMsgSkinInfo().count, 50);
    receive(MSG_RESP_EXCHANGESCENESKIN{.skin = {.id = 200, .secondsLeft = 60}});
    EXPECT_FALSE(sceneSkins->GetSceneSkinInfo(200));
    EXPECT_EQ(player->GetSceneSkinId(), 200);
    receive(MSG_RESP_EXCHANGESCENESKIN{.skin = {.id = 102, .secondsLeft = 60}});
    EXPECT_EQ(sceneSkins->GetSceneSkinInfo(102)->secondsLeft, 60);
    receive(MSG_RESP_EXCHANGESCENESKIN{.skin = {.id = 103}, .error = 1});
    EXPECT_EQ(player->GetSceneSkinId(), 102);

    sceneSkins->update(1.6f);
    EXPECT_EQ(sceneSkins->GetSceneSkinInfo(101)->secondsLeft, 1);
}

TEST_F(PlayerMessagesTest, levels_of_soldiers_and_spells_follow_the_servers_messages) {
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

    enum { HotPepper = 1, WarmSoup = 2, Firecracker = 3, SomeSpell = 7 };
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
    receive(MSG_RESP_MAGIC{.head = cooked, .spell = SomeSpell});
    EXPECT_EQ(spells.held(), (std::vector<int32_t>{WarmSoup, HotPepper, SomeSpell}));
}

TEST_F(PlayerMessagesTest, rewards_for_tasks_outside_the_game_are_open_done_or_taken) {
    receive(MSG_RESP_GAINCASHAWARD{.mask = 1 << 3 | 1 << 5 | 1 << 19});
    EXPECT_EQ(cashRewards->GetRewardStatus(3), CashRewards::Taken);
    EXPECT_EQ(cashRewards->GetRewardStatus(5), CashRewards::Done);
    EXPECT_EQ(cashRewards->GetRewardStatus(6), CashRewards::Open);
    player->Init();
    EXPECT_EQ(cashRewards->GetRewardStatus(5), CashRewards::Open);
}

TEST_F(PlayerMessagesTest, the_partners_of_private_chats_are_saved) {
    auto say = [](int64_t from, int64_t to, const char* name, const char* words) {
        MSG_REQUEST_SOCIAL_CHAT line{.head = {sizeof line, 1121},
                                     .sender = from,
                                     .target = to,
                                     .channel = MSG_REQUEST_SOCIAL_CHAT::Private};
        setText(line.name, name);
        setText(line.text, words);
        receive(line);
    };
    Contacts& contacts = *playerContacts;
    contacts.InitChatList(5);
    player->SetServerTime(1000, 1000);
    say(77, 5, "Neighbour", "Is that your sofa?");
    player->SetServerTime(2000, 2000);
    say(5, 88, "Mayor", "I can explain.");
    ASSERT_EQ(contacts.list().size(), 2u);
    EXPECT_EQ(contacts.list()[0].userId, 88);
    EXPECT_TRUE(contacts.list()[0].entries[0].own);
    EXPECT_EQ(contacts.list()[1].entries[0].text, "Is that your sofa?");

    // Each account has a list of its own, which is found again at the next login.
    player->SetUserId(6);
    contacts.InitChatList(6);
    EXPECT_TRUE(contacts.list().empty());
    contacts.InitChatList(5);
    ASSERT_EQ(contacts.list().size(), 2u);
    EXPECT_EQ(contacts.list()[0].name, "Mayor");
    EXPECT_TRUE(contacts.list()[0].entries.empty());
    // Messages that he hasn't read yet are saved until he has.
    const UserChatData& neighbour = contacts.list()[1];
    EXPECT_EQ(neighbour.lastTime, 1000u);
    ASSERT_EQ(neighbour.entries.size(), 1u);
    EXPECT_EQ(neighbour.entries[0].text, "Is that your sofa?");
    EXPECT_EQ(contacts.unread(), 1);
    contacts.read(77);
    contacts.InitChatList(5);
    EXPECT_TRUE(contacts.list()[1].entries.empty());

    engine::writeFile(
        engine::writablePath() + "5_chat.tp",
        R"({"List":[{"UserID":"7","Name":"x"},3,{"UserID":9,"Name":"y","BattlePower":"4","LastTime":5}]})");
    contacts = {};
    contacts.InitChatList(5);
    ASSERT_EQ(contacts.list().size(), 1u);
    EXPECT_EQ(contacts.list()[0].userId, 9);
}

}  // namespace
