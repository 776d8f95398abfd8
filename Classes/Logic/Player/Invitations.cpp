#include "Classes/Logic/Player/Invitations.h"

#include <algorithm>

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "engine/base/FormatText.h"
#include "engine/base/Time.h"

PerAccount<Invitations> invitations{PlayerHub::Clear::Invitations};

namespace {

constexpr uint32_t LifeTime = 180;  // seconds
constexpr uint32_t TextInvites = 992909;

uint32_t now() { return uint32_t(engine::Time::calendar()); }

// The town shows that an invitation waits, but a lobby covers the town.
void tellInLobby(const std::string& inviter) {
    for (const char* lobby : {"TeamDefendFrame", "TeamDungeonFrame", "MultiBattleFrame"})
        if (Screens::isShown(lobby)) return say(engine::formatText(GetTextInfo(TextInvites), inviter));
}

// Adds an invitation to a room, or renews it. `event` is sent when the list grows.
void add(std::vector<RoomInvitation>& list, RoomInvitation invitation, uint32_t event) {
    invitation.expires = now() + LifeTime;
    for (RoomInvitation& known : list)
        if (known.id == invitation.id) {
            known.expires = invitation.expires;
            return;
        }
    list.push_back(invitation);
    NC::Notify(event);
    tellInLobby(text(invitation.name));
}

template <class Invitation>
void remove(std::vector<Invitation>& list, int32_t id, uint32_t event) {
    auto found = std::find_if(list.begin(), list.end(), [id](const Invitation& i) { return i.id == id; });
    if (found == list.end()) return;
    list.erase(found);
    NC::Notify(event);
}

void dropExpired(std::vector<RoomInvitation>& list, uint32_t event) {
    const size_t dropped = std::erase_if(list, [](const RoomInvitation& i) { return i.expires < now(); });
    for (size_t i = 0; i < dropped; ++i) NC::Notify(event);  // as `remove` does for each invitation
}

}  // namespace

void Invitations::Server_RespTeamDungeonInvitetation(const RoomInvitation& message) {
    add(m_teamDungeon, message, NC::TeamDungeonInvitations);
}
void Invitations::Server_RespTeamDefendInvitation(const RoomInvitation& message) {
    add(m_teamDefend, message, NC::TeamDefendInvitations);
}

void Invitations::Server_MultiPve_RespInvation(const CoopInvitation& message) {
    const auto known = std::ranges::find_if(
        m_coop, [&](const CoopInvitation& i) { return i.id == message.id || i.inviter == message.inviter; });
    if (known == m_coop.end()) {
        m_coop.push_back(message);
    } else {
        if (known->id == message.id) return;
        known->id = message.id;  // this player has invited before, but to another room
    }
    NC::Notify(NC::CoopInvitations);  // also sent for a new room, since an open list still shows the old room
    tellInLobby(text(message.name));
}

void Invitations::RemoveRoomInvitationById(int32_t id) {
    remove(m_teamDungeon, id, NC::TeamDungeonInvitations);
}
void Invitations::RemoveTeamDefendInvitationById(int32_t id) {
    remove(m_teamDefend, id, NC::TeamDefendInvitations);
}
void Invitations::RemoveMultiPveInvitationById(int32_t id) { remove(m_coop, id, NC::CoopInvitations); }

void Invitations::ClearTimeOutInvitationNotifys() {
    dropExpired(m_teamDungeon, NC::TeamDungeonInvitations);
    dropExpired(m_teamDefend, NC::TeamDefendInvitations);
}

void Invitations::clear(bool newUser) {
    if (newUser) *this = {};
}
