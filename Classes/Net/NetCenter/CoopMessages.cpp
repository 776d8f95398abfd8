#include "Classes/Net/NetCenter/CoopMessages.h"

#include "Classes/Platform/base/NetHooks.h"

namespace {

// Returns a request with the player's id.
template <class Record>
Record own(Number<Record> id = {}) {
    auto m = request<Record>(id);
    m.user = me();
    return m;
}

}  // namespace

void MultiPve_RequestJoinBattleRoom(int32_t room, const CoopTeam& team) {
    auto m = request<MSG_REQUEST_MPVE_JOIN>();
    m.room = room;
    m.team = team;
    send(m);
}

void MultiPve_RequestCreateRoom(const CoopTeam& team) {
    auto m = own<MSG_REQUEST_MPVE_CREATE_ROOM>();
    m.team = team;
    send(m);
}

void MultiPve_RequestChangeLine(const CoopTeam& team) {
    auto m = request<MSG_REQUEST_MPVE_CHANGE_LINE>();
    m.team = team;
    send(m);
}

void MultiPve_RequsetRoomRestart(int32_t room, const CoopTeam& team, int64_t partner) {
    auto m = own<MSG_REQUEST_MPVE_ROOM_RESTART>();
    m.room = room;
    m.team = team;
    m.partner = partner;
    send(m);
}

void MultiPve_RequestRoomBattleExit() { send(own<MSG_REQUEST_MPVE_USER>(4104)); }
void MultiPve_RequestBattleStart() { send(own<MSG_REQUEST_MPVE_USER>(4125)); }
void MultiPve_RequestPleaseReady() { send(own<MSG_REQUEST_MPVE_USER>(4145)); }
bool MultiPve_RequestReward() { return sendOnce(request(4119)); }
void MultiPve_RequestRewardInfo() { send(request(4138)); }

void MultiPve_RequestBattleInfo(int64_t, int32_t) {
    const MsgHead head{sizeof head, 4130};  // without a sequence number
    sendMessage(head, sizeof head);
}

void MultiPve_RequestRoomRestartExit() { send(own<MSG_REQUEST_MPVE_READY>(4149)); }

void MultiPve_RequestRoomBattleReady(bool ready) {
    auto m = own<MSG_REQUEST_MPVE_READY>(4106);
    m.ready = ready;
    send(m);
}

void MultiPve_RequestKick(int64_t user) {
    auto m = own<MSG_REQUEST_MPVE_KICK>();
    m.other = user;
    send(m);
}

void MultiPve_RequestInviteFriend(int32_t room, int64_t invitee, int64_t power, bool fromGuild) {
    auto m = own<MSG_REQUEST_MPVE_INVITE>();
    m.invitee = invitee;
    setText(m.name, myName());
    m.room = room;
    m.power = int32_t(power);
    m.fromGuild = fromGuild;
    send(m);
}

void MultiPve_RequestBattlePlaceObject(const BattleOperationPlace& place) {
    auto m = own<MSG_REQUEST_MPVE_PLACE_OBJECT>();
    m.count = 1;
    m.places[0] = place;
    // Leaves out the unused entries of `places`.
    m.head.length = uint16_t(offsetof(MSG_REQUEST_MPVE_PLACE_OBJECT, places) + sizeof place);
    send(m);
}

void MultiPve_RequestQuickChat(CoopChat kind, int32_t value) {
    auto m = own<MSG_REQUEST_MPVE_QUICK_CHAT>();
    m.kind = kind;
    m.value = value;
    send(m);
}
