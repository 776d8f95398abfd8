// Invitations to team dungeons and co-op rooms: how they are listed, and when they are forgotten.
#include "Classes/Logic/Player/Invitations.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "tests/support/EmptyTown.h"

namespace {

struct InvitationsTest : EmptyTown {
    InvitationsTest() {
        // Listeners are never removed. So they are added only once for all tests.
        [[maybe_unused]] static const bool areAdded = [] {
            for (uint32_t list : {NC::TeamDungeonInvitations, NC::CoopInvitations})
                NC::AddListener(list, [] { ++changes; });
            return true;
        }();
        player->Init();  // the first time with this account: forgets the invitations of others
        changes = 0;
    }
    // Sends an invitation to a team dungeon, or to a co-op room of player 7.
    static void inviteToDungeon(int32_t room) {
        constexpr int toTeamDungeon = 2616;
        receive(RoomInvitation{.head = toTeamDungeon, .id = room});
    }
    static void inviteToCoop(int32_t room) { receive(CoopInvitation{.userId = 5, .inviter = 7, .id = room}); }

    static inline int changes = 0;  // how often the lists were posted
};

TEST_F(InvitationsTest, repeated_invitations_to_a_room_count_once) {
    for (int room : {7, 7, 8}) inviteToDungeon(room);
    EXPECT_EQ(invitations->teamDungeon().size(), 2u);
    EXPECT_EQ(changes, 2);
    constexpr int unknown = 9;
    for (int room : {unknown, 7}) invitations->RemoveRoomInvitationById(room);
    EXPECT_EQ(changes, 3);
    invitations->ClearTimeOutInvitationNotifys();  // none has expired
    EXPECT_EQ(invitations->teamDungeon().size(), 1u);
}

TEST_F(InvitationsTest, an_invitation_to_a_friends_new_room_replaces_the_old_one) {
    for (int room : {30, 31}) inviteToCoop(room);
    ASSERT_EQ(invitations->coop().size(), 1u);
    EXPECT_EQ(invitations->coop()[0].id, 31);
    EXPECT_EQ(changes, 2);  // an open list has to show the new room
}

TEST_F(InvitationsTest, only_the_same_player_keeps_them_at_the_next_login) {
    const auto count = [] { return invitations->coop().size() + invitations->teamDungeon().size(); };
    inviteToDungeon(8);
    inviteToCoop(30);
    player->Init();
    EXPECT_EQ(count(), 2u);
    player->SetUserId(6);
    player->Init();
    EXPECT_EQ(count(), 0u);
}

}  // namespace
