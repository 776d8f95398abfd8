// Invitations to play together that wait for the player's answer.
#pragma once

#include <vector>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/InvitationRecords.h"

class Invitations {
public:
    const std::vector<RoomInvitation>& teamDungeon() const { return m_teamDungeon; }
    const std::vector<RoomInvitation>& teamDefend() const { return m_teamDefend; }
    const std::vector<CoopInvitation>& coop() const { return m_coop; }

    void Server_RespTeamDungeonInvitetation(const RoomInvitation& message);
    void Server_RespTeamDefendInvitation(const RoomInvitation& message);
    void Server_MultiPve_RespInvation(const CoopInvitation& message);
    // Remove the invitation to a room; `id` is that of the room. `MultiPve` is co-op.
    void RemoveRoomInvitationById(int32_t id);
    void RemoveTeamDefendInvitationById(int32_t id);
    void RemoveMultiPveInvitationById(int32_t id);
    // Removes expired invitations to team dungeons and team defence. Those in `coop` don't expire.
    void ClearTimeOutInvitationNotifys();
    // Keeps the invitations if the same player logs in again.
    void clear(bool newUser);

private:
    std::vector<RoomInvitation> m_teamDungeon, m_teamDefend;
    std::vector<CoopInvitation> m_coop;
};

extern PerAccount<Invitations> invitations;
