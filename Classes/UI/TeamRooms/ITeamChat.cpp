#include "Classes/UI/TeamRooms/ITeamChat.h"

#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/TeamRooms/InviteFriendFrame.h"

ITeamChat* ITeamChat::shown() {
    for (const char* room : {"TeamDefendFrame", "TeamDungeonFrame"})
        if (Screens::isShown(room)) return dynamic_cast<ITeamChat*>(Screens::get(room));
    return nullptr;
}

void ITeamChat::markInvited(int64_t userId, bool invited) {
    InviteFriendFrame::Instance()->SetUserInvite(userId, invited);
}

void ITeamChat::hear(RoomNews news) {
    switch (news) {
        case RoomNews::Asked: return m_lobby.awaitAnswer();
        case RoomNews::Refused:
        case RoomNews::Rewarded: return RefreshLobby();
        case RoomNews::NoTeam: return m_lobby.editTeam();
        case RoomNews::Queued: return ShowLobby();
        case RoomNews::Opens: return Show();
        case RoomNews::IsOpen: return ShowRoom();
        case RoomNews::Left: InviteFriendFrame::Instance()->ReSetAll(); return ShowLobby();
        case RoomNews::Counts: return RefreshCountdown(0);
        case RoomNews::Starts: return Close();
        case RoomNews::Entries: return Update(0);
    }
}

void ITeamChat::RefreshLobby() {
    if (IsShow() && isInLobby()) m_lobby.refresh();
}

void ITeamChat::SetBattleAuto(bool on, int persons) {
    if (IsShow()) m_lobby.setAutomatic(on, persons);
}
