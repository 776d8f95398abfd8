// How the server's messages change the player.
#include "Classes/Logic/Activity/CashRewards.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Chat/Contacts.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Logic/Player/Invitations.h"
#include "Classes/Logic/Player/SceneSkins.h"
#include "Classes/Logic/Town/Spells.h"
#include "Classes/Net/NetMessage.h"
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
    Frame(507, 632)
        .put(8, int64_t(5))
        .put(24, "0123456789012345678901234567890123456789")
        .put(60, 50)
        .put(64, 1000)
        .put(68, 20)
        .put(72, 900)
        .put(97, uint8_t(23))
        .put(100, 24'600)
        .put(105, uint8_t(4))
        .put(107, uint8_t(5))
        .put(144, 111)
        .put(219, uint8_t(1))
        .put(336, 222)
        .put(376, 77)
        .put(560, uint8_t(2))
        .arrive();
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

TEST_F(PlayerMessagesTest, a_banned_player_is_told_and_sent_back) {
    player->SetName("Tilda");
    Frame(507, 632).put(8, int64_t(5)).put(24, "Other").put(98, uint8_t(3)).arrive();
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
        Frame(507, 632).put(8, int64_t(6)).put(24, "Neighbour").put(92, uint16_t(3000)).arrive();
        EXPECT_EQ(GameLogic::Instance()->GetState(), c.state);
        EXPECT_EQ(ChoosePlayer::Instance()->GetName(), "Neighbour");
        EXPECT_FLOAT_EQ(ChoosePlayer::Instance()->GetPlunderSacle(), 0.3f);
    }
    EXPECT_EQ(player->GetName(), "Tilda");
}

TEST_F(PlayerMessagesTest, two_messages_store_the_servers_time_in_different_fields) {
    Frame(1004, 20).put(8, 2).put(16, 1).arrive();
    // `Stage` receives this message, and passes it on.
    Frame(1047, 20).put(8, 10).put(16, 20).arrive();
    EXPECT_EQ(player->GetServerTime(), 10u);
    EXPECT_EQ(player->GetServerTime2(), 20u);
    player->Update(1.9f);
    EXPECT_EQ(player->GetServerTime(), 11u);
    EXPECT_EQ(player->leagueAttempts, 5);
}

TEST_F(PlayerMessagesTest, each_value_can_be_updated_alone) {
    auto change = [](uint8_t kind, int32_t value) { Frame(1006, 12).put(4, kind).put(8, value).arrive(); };
    change(0, 100), change(1, 1), change(2, 200), change(3, 3), change(4, 400), change(5, 5), change(6, 6);
    change(8, 8), change(9, 9), change(11, 11), change(16, 16), change(17, 17), change(99, 99);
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

    change(4, -1);  // the largest value of the field
    change(4, 400);
    EXPECT_LT(player->pendingBattlePower, 0);
}

TEST_F(PlayerMessagesTest, names_end_with_their_field_or_message) {
    Frame(1001, 26).put(20, "Tilda!").arrive();
    EXPECT_EQ(player->GetName(), "Tilda!");
    Frame(1061, 60).put(17, "a name without an end, longer than its place in the record").arrive();
    EXPECT_EQ(player->GetName(), "a name without an end, longer th");
    Frame(1061, 60).put(16, uint8_t(3)).put(17, "Refused").arrive();
    EXPECT_NE(player->GetName(), "Refused");
}

TEST_F(PlayerMessagesTest, an_invitation_counts_once) {
    static int posted;
    static bool listening = (NC::AddListener(NC::TeamDungeonInvitations, [] { ++posted; }),
                             NC::AddListener(NC::CoopInvitations, [] { ++posted; }), true);
    EXPECT_TRUE(listening);
    player->Init();
    posted = 0;
    for (int id : {7, 7, 8}) Frame(2616, 80).put(56, id).arrive();
    EXPECT_EQ(invitations->teamDungeon().size(), 2u);
    EXPECT_EQ(posted, 2);
    invitations->RemoveRoomInvitationById(9);
    invitations->RemoveRoomInvitationById(7);
    EXPECT_EQ(posted, 3);
    invitations->ClearTimeOutInvitationNotifys();
    EXPECT_EQ(invitations->teamDungeon().size(), 1u);

    // An invitation to a friend's new room replaces the old one.
    Frame(4123, 72).put(8, int64_t(5)).put(16, 1).put(20, 2).put(56, 30).arrive();
    Frame(4123, 72).put(8, int64_t(5)).put(16, 1).put(20, 2).put(56, 31).arrive();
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

TEST_F(PlayerMessagesTest, a_list_of_map_colours_is_limited_to_its_record) {
    Frame all(3701, 632);
    for (int i = 0; i < 50; ++i)
        all.put(24 + size_t(i) * 12, 100 + i)
            .put(28 + size_t(i) * 12, 3)
            .put(32 + size_t(i) * 12, uint8_t(1));
    all.put(4, 101).put(624, uint16_t(60000)).arrive();
    EXPECT_EQ(player->GetSceneSkinId(), 101);
    EXPECT_EQ(sceneSkins->GetMsgSkinInfo().count, 50);
    Frame(3704, 20).put(4, 200).put(8, 60).arrive();
    EXPECT_FALSE(sceneSkins->GetSceneSkinInfo(200));
    EXPECT_EQ(player->GetSceneSkinId(), 200);
    Frame(3704, 20).put(4, 102).put(8, 60).arrive();
    EXPECT_EQ(sceneSkins->GetSceneSkinInfo(102)->secondsLeft, 60);
    Frame(3704, 20).put(4, 103).put(16, uint8_t(1)).arrive();
    EXPECT_EQ(player->GetSceneSkinId(), 102);

    sceneSkins->update(1.6f);
    EXPECT_EQ(sceneSkins->GetSceneSkinInfo(101)->secondsLeft, 1);
}

TEST_F(PlayerMessagesTest, levels_of_soldiers_and_spells_follow_the_servers_messages) {
    Frame(1410, 40)
        .put(8, int64_t(5))
        .put(24, 60)
        .put(28, int16_t(2))
        .put(30, uint16_t(2))
        .put(32, uint16_t(1))
        .put(34, uint8_t(3))
        .put(36, uint16_t(2))
        .arrive();
    EXPECT_EQ(player->GetSoldierLevel(1), 4);
    EXPECT_EQ(player->GetSoldierLevel(9), 1);
    player->Update(70);
    EXPECT_EQ(player->soldierUpgrade.seconds, 0);
    Frame(1413, 8).put(4, 2).arrive();
    EXPECT_EQ(player->GetSoldierLevel(2), 2);
    EXPECT_EQ(player->soldierUpgrade.soldier, -1);

    Frame(1604, 80)
        .put(16, 10)
        .put(20, 3)
        .put(24, 3)
        .put(28, 1)
        .put(32, 2)
        .put(36, 1)
        .put(68, 1000)  // more than the record holds
        .put(72, uint16_t(4))
        .put(74, uint16_t(1))
        .arrive();
    Spells& spells = *playerSpells;
    EXPECT_EQ(spells.GetMagicLevel(1), 5);
    EXPECT_EQ(spells.GetMagicLevel(3), 1);
    player->Update(1.9f);
    EXPECT_EQ(spells.refiningTime(), 9);
    Frame(1602, 8).put(4, 3).arrive();
    EXPECT_EQ(spells.GetMagicLevel(3), 2);
    Frame(1609, 8).put(4, 1).arrive();
    Frame(1606, 8).put(4, 7).arrive();
    EXPECT_EQ(spells.held(), (std::vector<int32_t>{2, 1, 7}));
}

TEST_F(PlayerMessagesTest, rewards_for_tasks_outside_the_game_are_open_done_or_taken) {
    Frame(1906, 8).put(4, 1 << 3 | 1 << 5 | 1 << 19).arrive();
    EXPECT_EQ(cashRewards->GetRewardStatus(3), CashRewards::Taken);
    EXPECT_EQ(cashRewards->GetRewardStatus(5), CashRewards::Done);
    EXPECT_EQ(cashRewards->GetRewardStatus(6), CashRewards::Open);
    player->Init();
    EXPECT_EQ(cashRewards->GetRewardStatus(5), CashRewards::Open);
}

TEST_F(PlayerMessagesTest, the_partners_of_private_chats_are_saved) {
    auto say = [](int64_t from, int64_t to, const char* name, const char* words) {
        Frame(1121, 128).put(8, from).put(16, to).put(28, uint8_t(1)).put(30, name).put(62, words).arrive();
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
