// The room in which the player's team gathers. In the chat, its page replaces the notice board.
#pragma once

#include <optional>

#include "Classes/Logic/TeamDefend/TeamDefend.h"
#include "Classes/Logic/TeamDungeon/TeamDungeon.h"
#include "Classes/Net/NetCenter/ChatMessages.h"

enum Room : uint8_t {
    NoRoom = 0,
    DungeonRoom = MSG_REQUEST_SOCIAL_CHAT::TeamDungeon,
    DefendRoom = MSG_REQUEST_SOCIAL_CHAT::TeamDefend
};
inline Room chatRoom() {
    return playerTeamDefend->room() ? DefendRoom : playerTeamDungeon->room() ? DungeonRoom : NoRoom;
}
inline int32_t roomNumber() {
    return chatRoom() == DefendRoom ? playerTeamDefend->room() : playerTeamDungeon->room();
}
inline std::optional<VoiceChannel> roomChannel() {
    if (!chatRoom()) return {};
    return chatRoom() == DefendRoom ? VoiceChannel::TeamDefend : VoiceChannel::TeamDungeon;
}
