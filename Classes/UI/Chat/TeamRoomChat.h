// The chat in the room where the player's team meets before a battle.
#pragma once

#include <optional>

#include "Classes/Logic/TeamDefend/TeamDefend.h"
#include "Classes/Logic/TeamDungeon/TeamDungeon.h"
#include "Classes/Net/NetCenter/ChatMessages.h"

struct TeamRoomChat {
    MSG_REQUEST_SOCIAL_CHAT::Channel channel;
    VoiceChannel voiceChannel;
    int32_t room;  // its number
    bool operator==(const TeamRoomChat&) const = default;
};

// Nothing if the player isn't in a room.
inline std::optional<TeamRoomChat> teamRoomChat() {
    if (const int32_t room = playerTeamDefend->room())
        return TeamRoomChat{MSG_REQUEST_SOCIAL_CHAT::TeamDefend, VoiceChannel::TeamDefend, room};
    if (const int32_t room = playerTeamDungeon->room())
        return TeamRoomChat{MSG_REQUEST_SOCIAL_CHAT::TeamDungeon, VoiceChannel::TeamDungeon, room};
    return {};
}
