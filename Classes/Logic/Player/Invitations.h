// Invitations to play together that wait for the player's answer.
#pragma once

#include <vector>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/Message.h"

struct RoomInvitation {  // 2616 to a team dungeon, 2717 to a team defence
    MsgHead head;
    uint8_t spare4[20];
    char name[32];  // of who invites
    int32_t id;
    uint16_t stage, spare62;
    int32_t battlePower;
    uint32_t expires;  // set on arrival: seconds since 1970
    uint8_t details72[8];
};
static_assert(sizeof(RoomInvitation) == 80 && offsetof(RoomInvitation, expires) == 68);

struct CoopInvitation {
    Head<CoopInvitation, 4123> head;
    uint32_t spare;
    int64_t userId;  // who is invited
    int32_t inviter[2];
    char name[32];
    int32_t id, spare60, battlePower, spare68;
};
static_assert(sizeof(CoopInvitation) == 72 && offsetof(CoopInvitation, id) == 56);

class Invitations {
public:
    const std::vector<RoomInvitation>& teamDungeon() const { return m_teamDungeon; }
    const std::vector<RoomInvitation>& teamDefend() const { return m_teamDefend; }
    const std::vector<CoopInvitation>& coop() const { return m_coop; }

    void Server_RespTeamDungeonInvitetation(const Message& message);
    void Server_RespTeamDefendInvitation(const Message& message);
    void Server_MultiPve_RespInvation(const CoopInvitation& message);
    void RemoveRoomInvitationById(int32_t id);
    void RemoveTeamDefendInvitationById(int32_t id);
    void RemoveMultiPveInvitationById(int32_t id);
    // Drops what has expired.
    void ClearTimeOutInvitationNotifys();
    // They outlive a lost connection.
    void clear(bool newUser);

private:
    std::vector<RoomInvitation> m_teamDungeon, m_teamDefend;
    std::vector<CoopInvitation> m_coop;
};

extern PerAccount<Invitations> invitations;
