#include "Classes/UI/TeamRooms/InviteFriendFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Friends/Friends.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/TeamRooms/ITeamChat.h"
#include "Classes/Widgets/D_ListBox.h"

namespace {

constexpr uint32_t TextNoFriends = 34934;
constexpr bool Centered = true, ClosesOthers = false;  // the room stays open behind this window

}  // namespace

InviteFriendFrame::InviteFriendFrame() : FormBase("InviteFriend.xml", Centered, ClosesOthers) {
    Friends::onChange([this] {
        if (!IsShow()) return;
        m_friends.update(InviteList::friends());
        show("Empty", playerFriends->list().empty());
    });
}

void InviteFriendFrame::_initUI() {
    FormBase::_initUI();
    m_friends.attach(get<D_ListBox>("CanvsFriend.ListBoxFriend"), [this](int64_t user) { invite(user); });
    m_friends.mayInvite = [] {
        const ITeamChat* room = ITeamChat::shown();
        return room && room->InviteEnable();
    };
}

void InviteFriendFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::Friends));
    setText("Empty.Label", TextNoFriends);
}

void InviteFriendFrame::_initData() {
    FormBase::_initData();
    m_friends.show(InviteList::friends());
    show("Empty", playerFriends->list().empty());
    m_friends.pollFriends();
}

void InviteFriendFrame::invite(int64_t userId) {
    ITeamChat* room = ITeamChat::shown();
    if (!room) return;
    room->Invite(userId);
    SetUserInvite(userId, true);
}

void InviteFriendFrame::Refresh() {
    if (IsShow()) m_friends.refresh();
}

void InviteFriendFrame::ReSetAll() {
    m_friends.forgetInvited();
    Close();
}

void InviteFriendFrame::_doClose() {
    m_friends.stopPolling();
    FormBase::_doClose();
}
