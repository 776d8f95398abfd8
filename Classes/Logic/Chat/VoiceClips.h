// What players say with their voices. A clip travels in pieces and is put together here, whoever else speaks
// meanwhile; then it is a file, which the device can play.
#pragma once

#include <functional>
#include <map>
#include <set>
#include <span>
#include <string>
#include <vector>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/ChatMessages.h"

// To whom the player speaks: a friend or a guild; a room needs no number.
struct VoiceTarget {
    VoiceChannel channel = VoiceChannel::Private;
    int64_t id = 0;
};

// A clip that somebody has begun to send.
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

    // What the device has recorded, cut into pieces. The player hears himself at once.
    Refusal SendVoiceChat(const std::vector<uint8_t>& clip, int seconds, VoiceTarget target);
    // Empty while pieces are missing.
    std::string GetVoiceFile(int32_t index) const;
    int seconds(int32_t index) const;
    void forget(int32_t index);
    void clear(bool newUser);

    void Server_RespVoiceChat(const VoicePiece& piece, std::span<const char> data);
    // Of a channel; private ones are with the contacts.
    static void onClip(std::function<void(const VoiceClip&)> begun);

    // Whom the player doesn't want to hear, until the program ends.
    static std::set<int64_t>& muted();

private:
    struct Speaking {
        int32_t index;
        uint8_t last;
        std::string sound;
    };
    // One clip at a time from each speaker to each place.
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
