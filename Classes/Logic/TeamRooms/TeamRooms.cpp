#include "Classes/Logic/TeamRooms/TeamRooms.h"

#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/NetCenter/TeamRoomsMessages.h"

PerAccount<TeamRooms> playerTeamRooms{PlayerHub::Clear::TeamRooms};

void RequestRoomBattleAuto(bool on, TeamMode mode) {
    auto m = request<MSG_REQUEST_ROOM_BATTLE_AUTO>();
    m.on = on;
    m.mode = uint8_t(mode);
    send(m);
}
