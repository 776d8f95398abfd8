// Whom of his friends the leader of a room calls in.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/TeamRooms/InviteList.h"

class ITeamChat;

class InviteFriendFrame : public FormBase, public Refreshable {
public:
    InviteFriendFrame();
    static InviteFriendFrame* Instance() { return single<InviteFriendFrame>(); }

    // Somebody has come into the room, or left it.
    void SetUserInvite(int64_t userId, bool invited) { m_friends.setInvited(userId, invited); }
    // The room is left: whoever was called can be called into the next one.
    void ReSetAll();
    // Whether the room has a seat left has changed.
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
