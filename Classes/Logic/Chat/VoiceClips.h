// Voice clips of the chat. They are sent in pieces, and several clips can arrive at the same time. When a
// clip's last piece has arrived, the clip is saved as a file, which the device can play.
//
// Each clip has a number, its `index`, which `Contacts::nextIndex` gives out.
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

// A clip for the chat of the guild or a team, whose first piece has arrived.
struct VoiceClip {
    int32_t index = 0;
    VoiceChannel channel = VoiceChannel::Private;
    int64_t speaker = 0;
    std::string name;
    int seconds = 0;
};

class VoiceClips {
public:
    // Why a clip isn't sent. `None` is also returned for an empty clip, which is ignored.
    enum Refusal { None = 0, TooShort = -1, TooLong = -2 };

    // Sends a recorded clip in pieces, and adds it to the player's own chat.
    Refusal SendVoiceChat(const std::vector<uint8_t>& clip, int seconds, VoiceTarget target);
    // Path of a clip's file; "" until the clip's last piece has arrived, and for an unknown clip.
    std::string GetVoiceFile(int32_t index) const;
    int seconds(int32_t index) const;  // length of a clip; 0: unknown clip
    void forget(int32_t index);        // deletes a clip and its file, if there are any
    void clear(bool newUser);          // deletes all clips and their files; see PerAccount.h

    // Handles a piece of a clip, also of the player's own. `data` is the piece's field of this name.
    void Server_RespVoiceChat(const VoicePiece& piece, std::span<const char> data);
    // Registers a function that is called for each new clip in the chat of the guild or a team. Private clips
    // are added to `Contacts`.
    static void onClip(std::function<void(const VoiceClip&)> listener);

    // Players whom the player has muted. Their voice clips are ignored, and so are their lines in the world
    // chat and on the notice board. The list isn't saved.
    static std::set<int64_t>& muted();

private:
    // A clip of which further pieces are expected.
    struct Unfinished {
        int32_t index;
        uint8_t lastPiece;  // number of the last piece in `sound`
        std::string sound;
    };
    // Sender, channel and receiver: each combination has one unfinished clip at most.
    using Talk = std::tuple<int64_t, VoiceChannel, int64_t>;
    struct Clip {
        int seconds = 0;
        bool hasFile = false;  // all pieces have arrived
    };

    // `id`: the number of the message that contains a piece.
    template <class Record>
    void sendPieces(uint16_t id, const std::vector<uint8_t>& clip, int seconds, VoiceTarget target);
    // Adds a clip to the chat when its first piece arrives. Returns the clip's index.
    int32_t addToChat(const VoicePiece& first, const std::string& name);

    std::map<Talk, Unfinished> m_unfinished;
    std::map<int32_t, Clip> m_clips;  // by index
};

extern PerAccount<VoiceClips> voiceClips;
