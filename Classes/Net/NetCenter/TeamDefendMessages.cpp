#include "Classes/Net/NetCenter/TeamDefendMessages.h"

#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/base/NetHooks.h"

namespace {

void sendPlain(uint16_t id) { send(request<MSG_REQUEST_ROOM_PLAIN>(id)); }

MSG_REQUEST_TEAMDEFEND_VALUE requestWith(uint16_t id, uint8_t value) {
    auto m = request<MSG_REQUEST_TEAMDEFEND_VALUE>(id);
    m.value = value;
    return m;
}

void sendRoom(uint16_t id, uint16_t stage, const TeamDefendBuilding& layout) {
    auto m = request<MSG_REQUEST_TEAMDEFEND_ROOM>(id);
    m.stage = stage;
    m.layout = layout;
    send(m);
}

}  // namespace

void RequestTeamDefendJoinRoom(uint16_t stage, const TeamDefendBuilding& layout) {
    sendRoom(2700, stage, layout);
}
void RequestTeamDefendCreateRoom(uint16_t stage, const TeamDefendBuilding& layout) {
    sendRoom(2713, stage, layout);
}
void RequestTeamDefendCancelJoinRoom() { sendPlain(2702); }
void RequestTeamDefendExitRoom() { sendPlain(2711); }
void RequestTeamDefendRoomReady() { sendPlain(2722); }
void RequestTeamDefendChangePosition(uint8_t area) { send(requestWith(2707, area)); }
void RequestTeamDefendChangeRatate(uint8_t rotation) { send(requestWith(2709, rotation)); }
void RequestTeamDefendBuildingLevelUp(uint8_t kind) { sendOnce(requestWith(2734, kind)); }
void RequestTeamDefendBuildingLevelUpSpeedUp() { sendOnce(request(2736)); }

void RequestTeamDefendChangeBuilding(const TeamDefendBuilding& layout) {
    auto m = request<MSG_REQUEST_TEAMDEFEND_CHANGE>();
    m.userId = me();
    m.layout = layout;
    send(m);
}

void RequestTeamDefendInvitePlayer(uint32_t power) {
    auto m = request<MSG_REQUEST_ROOM_INVITE_GUILD>(2715);
    m.power = power;
    send(m);
}

void RequestTeamDefendInviteFriend(int64_t userId, uint32_t power) {
    auto m = request<MSG_REQUEST_ROOM_INVITE>(2739);
    m.userId = userId;
    m.power = power;
    send(m);
}

void RequestTeamDefendAgreeInvitePlayer(int32_t room, const TeamDefendBuilding& layout) {
    auto m = request<MSG_REQUEST_TEAMDEFEND_AGREE>();
    m.room = room;
    m.layout = layout;
    sendAnyway(m);
}

void RequestTeamDefendKickPlayer(int64_t userId) {
    auto m = request<MSG_REQUEST_ROOM_KICK>(2720);
    m.userId = userId;
    send(m);
}

void RequestTeamDefendReward(bool ordinary, bool second) {
    auto m = request<MSG_REQUEST_ROOM_REWARD>(2745);
    m.ordinary = ordinary;
    m.second = second;
    sendOnce(m);
}
