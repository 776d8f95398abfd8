// The window in which the leader of a room invites his friends.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/TeamRooms/InviteList.h"

class InviteFriendFrame : public FormBase, public Refreshable {
public:
    InviteFriendFrame();
    static InviteFriendFrame* Instance() { return single<InviteFriendFrame>(); }

    // Called when a player was invited, or has entered or left the room.
    void SetUserInvite(int64_t userId, bool invited) { m_friends.setInvited(userId, invited); }
    // Closes the window, and forgets who was invited, so that friends can be invited into the next room.
    void ReSetAll();
    // Called when friends can be invited now, or no longer.
    void Refresh() override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    void invite(int64_t userId);

    InviteList m_friends;
};
