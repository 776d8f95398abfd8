#include "Classes/Net/NetCenter/FriendsMessages.h"

namespace {

void sendOperation(uint16_t id, int32_t operation, int64_t userId) {
    auto m = request<MSG_REQUEST_USER>(id);
    m.operation = operation;
    m.userId = userId;
    send(m);
}

// Fills `m.users`. What doesn't fit is left out.
template <class Request>
void setUsers(Request& m, const std::vector<int64_t>& users) {
    m.count = int32_t(std::min(users.size(), std::size(m.users)));
    std::copy_n(users.begin(), m.count, m.users);
}

// A request without contents that has to be `Length` bytes long.
template <size_t Length>
struct MSG_REQUEST_LONG {
    MsgHead head;
    uint32_t sequence;
    uint8_t spare[Length - 8];
};

}  // namespace

void RequestFriendStatus(int32_t mode, const std::vector<int64_t>& users) {
    auto m = request<MSG_REQUEST_FRIENDSTATUS>();
    m.mode = mode;
    if (mode == StatusOfListed) setUsers(m, users);
    send(m);
}

void RequestRecentContact(const std::vector<int64_t>& users) {
    auto m = request<MSG_REQUEST_RECENTCONTACT>();
    setUsers(m, users);
    send(m);
}

void RequestAddfriend(FriendOperation operation, int64_t userId) { sendOperation(1221, operation, userId); }
void RequestDealAddFriendEXAuth(ApplicantOperation operation, int64_t userId) {
    sendOperation(1223, operation, userId);
}
void RequestAddBlackList(BlockOperation operation, int64_t userId) { sendOperation(1229, operation, userId); }
void RequestGetApplyFriendList() { send(request<MSG_REQUEST_LONG<184>>(1225)); }
void RequestGetBlackList() { send(request<MSG_REQUEST_LONG<264>>(1231)); }

void RequestSearchUser(SearchBy mode, const std::string& name, int64_t userId) {
    auto m = request<MSG_REQUEST_SEARCHUSER>();
    m.userId = userId;
    m.mode = mode;
    setText(m.name, name);
    send(m);
}

void RequestPlayerFriend(int64_t userId, bool revive) {
    auto m = request<MSG_REQUEST_PLAYERFRIEND>();
    m.userId = userId;
    m.revive = revive;
    send(m);
}
