// Voice clips of the chat. They are sent in pieces, and several clips can arrive at the same time. When a
// clip's last piece has arrived, the clip is saved as a file, which the device can play.
#pragma once

#include <functional>
#include <map>
#include <set>
#include <span>
#include <string>
#include <vector>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/ChatMessages.h"

// The receiver of a clip: `id` is a player or a guild, and is not needed for a team's room.
struct VoiceTarget {
    VoiceChannel channel = VoiceChannel::Private;
    int64_t id = 0;
};

// A clip whose first piece has arrived.
struct VoiceClip {
    int32_t index = 0;
    VoiceChannel channel = VoiceChannel::Private;
    int64_t speaker = 0;
    std::string name;
    int seconds = 0;
};

class VoiceClips {
public:
    enum Refusal { None = 0, TooShort = -1, TooLong = -2 };

    // Sends a recorded clip in pieces, and adds it to the player's own chat.
    Refusal SendVoiceChat(const std::vector<uint8_t>& clip, int seconds, VoiceTarget target);
    // Path of a clip's file. Empty until the clip's last piece has arrived.
    std::string GetVoiceFile(int32_t index) const;
    int seconds(int32_t index) const;
    void forget(int32_t index);
    void clear(bool newUser);

    void Server_RespVoiceChat(const VoicePiece& piece, std::span<const char> data);
    // Sets the function that is called for each new clip in the chat of the guild or a team. Private clips
    // are added to `Contacts`.
    static void onClip(std::function<void(const VoiceClip&)> begun);

    // Players whom the player has muted. Their voice clips are ignored, and so are their lines in the world
    // chat and on the notice board. The list isn't saved.
    static std::set<int64_t>& muted();

private:
    struct Speaking {
        int32_t index;
        uint8_t last;
        std::string sound;
    };
    // Sender, channel and receiver: each combination has one unfinished clip at most.
    using Speaker = std::tuple<int64_t, VoiceChannel, int64_t>;

    template <class Record>
    void sendPieces(uint16_t id, const std::vector<uint8_t>& clip, int seconds, VoiceTarget target);
    int32_t begin(const VoicePiece& piece, const std::string& name);

    std::map<Speaker, Speaking> m_speaking;
    struct Known {
        int seconds = 0;
        bool isWhole = false;
    };
    std::map<int32_t, Known> m_clips;
};

extern PerAccount<VoiceClips> voiceClips;
