#include "Classes/Net/NetCenter/TeamDungeonMessages.h"

#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/base/NetHooks.h"

namespace {

void sendPlain(uint16_t id) { send(request<MSG_REQUEST_ROOM_PLAIN>(id)); }

// Adds the heroes of a line-up to a request.
template <class Request>
void addHeroes(Request& m, const RoomTeam& team) {
    for (size_t cell = 0; cell < team.size(); ++cell) {
        if (team[cell] <= 0) continue;
        RoomLineupHero& hero = m.heroes[m.count++];
        hero.id = uint32_t(team[cell]);
        hero.cell = uint8_t(cell);
    }
}

void sendJoin(uint16_t id, uint16_t stage, const RoomTeam& team) {
    auto m = request<MSG_REQUEST_ROOM_JOIN>(id);
    m.userId = me();
    m.stage = stage;
    addHeroes(m, team);
    send(m);
}

}  // namespace

void RequestJoinRoom(uint16_t stage, const RoomTeam& team) { sendJoin(2600, stage, team); }
void RequestCreateRoom(uint16_t stage, const RoomTeam& team) { sendJoin(2612, stage, team); }
void RequestCancelJoinRoom() { sendPlain(2602); }
void RequestTeamDungeonExitRoom() { sendPlain(2610); }
void RequestTeamDungeonRoomReady() { sendPlain(2621); }
void RequestTeamDungeonInfo() { sendPlain(2636); }
void RequestRoomChangeLineup() { send(request<MSG_REQUEST_ROOM_CHANGE_LINEUP>()); }
void RequestTeamDungeonInvitePlayer() { send(request<MSG_REQUEST_ROOM_INVITE_GUILD>(2614)); }

void RequesetRoomPlayerLineup(int64_t userId) {
    auto m = request<MSG_REQUEST_ROOM_USER>(2604);
    m.userId = userId;
    send(m);
}

void RequestTeamDungeonChangePos(uint8_t cell) {
    auto m = request<MSG_REQUEST_ROOM_POSITION>();
    m.userId = me();
    m.cell = cell;
    send(m);
}

void RequestTeamDungeonInviteFriend(int64_t userId) {
    auto m = request<MSG_REQUEST_ROOM_INVITE>(2634);
    m.userId = userId;
    send(m);
}

void RequestTeamDungeonAgreeInvite(int32_t room, const RoomTeam& team) {
    auto m = request<MSG_REQUEST_ROOM_AGREE>();
    m.room = room;
    addHeroes(m, team);
    sendAnyway(m);
}

void RequestRoomKickPlayer(int64_t userId) {
    auto m = request<MSG_REQUEST_ROOM_KICK>(2619);
    m.userId = userId;
    send(m);
}

void RequestRoomDungeonReward(bool ordinary, bool second) {
    auto m = request<MSG_REQUEST_ROOM_REWARD>(2642);
    m.ordinary = ordinary;
    m.second = second;
    sendOnce(m);
}
