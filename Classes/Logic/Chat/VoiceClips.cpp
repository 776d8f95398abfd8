#include "Classes/Logic/Chat/VoiceClips.h"

#include "Classes/Logic/Chat/Contacts.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Racing/RacingFriends.h"
#include "Classes/Platform/base/Globals.h"
#include "engine/base/Utf8.h"
#include "engine/files/Files.h"

PerAccount<VoiceClips> voiceClips{PlayerHub::Clear::VoiceClips};

namespace {

constexpr int Shortest = 2, Longest = 10;  // seconds
constexpr size_t NameLength = 32;          // bytes of the sender's name, which precede the sound
constexpr size_t MostSpeaking = 32;

std::function<void(const VoiceClip&)>& listener() {
    static std::function<void(const VoiceClip&)> begun;
    return begun;
}

// The partner's apps have folders of their own.
std::string folder() {
    const PartnerApp app = IsVelmoraVersion() ? partnerApp() : PartnerApp::None;
    return engine::writablePath() + (app == PartnerApp::Messenger ? "Voice_KX/"
                                     : app == PartnerApp::Chat    ? "Voice_ZQ/"
                                                                  : "Voice/");
}
std::string fileOf(int32_t index) { return folder() + std::to_string(index) + ".3gp"; }

}  // namespace

void VoiceClips::onClip(std::function<void(const VoiceClip&)> begun) { listener() = std::move(begun); }

std::set<int64_t>& VoiceClips::muted() {
    static std::set<int64_t> users;
    return users;
}

std::string VoiceClips::GetVoiceFile(int32_t index) const {
    const auto clip = m_clips.find(index);
    return clip != m_clips.end() && clip->second.isWhole ? fileOf(index) : "";
}

int VoiceClips::seconds(int32_t index) const {
    const auto clip = m_clips.find(index);
    return clip == m_clips.end() ? 0 : clip->second.seconds;
}

void VoiceClips::forget(int32_t index) {
    const auto clip = m_clips.find(index);
    if (clip == m_clips.end()) return;
    if (clip->second.isWhole) engine::removeFile(fileOf(index));
    m_clips.erase(clip);
    std::erase_if(m_speaking, [=](const auto& speaking) { return speaking.second.index == index; });
}

void VoiceClips::clear(bool) {
    while (!m_clips.empty()) forget(m_clips.begin()->first);
}

// --- Sending

VoiceClips::Refusal VoiceClips::SendVoiceChat(const std::vector<uint8_t>& clip, int seconds,
                                              VoiceTarget target) {
    if (clip.empty()) return None;
    if (seconds < Shortest) return TooShort;
    if (seconds > Longest) return TooLong;
    if (target.channel == VoiceChannel::Private || target.channel == VoiceChannel::OwnGuild)
        sendPieces<MSG_REQUEST_VOICECHAT>(1048, clip, seconds, target);
    else
        sendPieces<MSG_REQUEST_VOICECHATEX>(1052, clip, seconds, target);
    return None;
}

template <class Record>
void VoiceClips::sendPieces(uint16_t id, const std::vector<uint8_t>& clip, int seconds, VoiceTarget target) {
    char name[NameLength];
    setText(name, ownName());
    std::string stream(name, sizeof name);
    stream.append(clip.begin(), clip.end());
    constexpr size_t room = sizeof(Record::data);
    const size_t count = (stream.size() + room - 1) / room;
    if (count > UINT8_MAX) return;  // a piece's number is one byte
    for (size_t i = 0; i < count; ++i) {
        auto m = request<Record>(id);
        m.sender = ownId();
        m.target = target.id;
        m.used = uint16_t(stream.copy(m.data, room, i * room));
        m.count = uint8_t(count);
        m.number = uint8_t(i + 1);
        m.channel = target.channel;
        m.seconds = uint8_t(seconds);
        Server_RespVoiceChat(m, m.data);
        send(m);
    }
}

// --- Receiving

void VoiceClips::Server_RespVoiceChat(const VoicePiece& piece, std::span<const char> data) {
    if (muted().contains(piece.sender)) return;
    const std::string_view sound(data.data(), std::min<size_t>(piece.used, data.size()));
    const Speaker speaker{piece.sender, piece.channel, piece.target};
    if (piece.number == 1) {
        if (sound.size() < NameLength) return;
        if (m_speaking.size() >= MostSpeaking && !m_speaking.contains(speaker))
            m_speaking.erase(m_speaking.begin());
        const std::string_view name = sound.substr(0, NameLength);
        const int32_t index = begin(
            piece, std::string(engine::wholeText(name.substr(0, std::min(name.find('\0'), NameLength - 1)))));
        m_speaking[speaker] = {
            .index = index, .last = piece.number, .sound = std::string(sound.substr(NameLength))};
    }
    const auto found = m_speaking.find(speaker);
    if (found == m_speaking.end()) return;
    Speaking& speaking = found->second;
    // Pieces in the wrong order are left out, and the clip is shorter.
    if (piece.number == speaking.last + 1) {
        speaking.sound += sound;
        speaking.last = piece.number;
    }
    if (piece.number != piece.count) return;
    engine::makeFolder(folder());
    m_clips[speaking.index].isWhole = engine::writeFile(fileOf(speaking.index), speaking.sound);
    m_speaking.erase(found);
}

int32_t VoiceClips::begin(const VoicePiece& piece, const std::string& name) {
    const bool own = piece.sender == ownId(), isPrivate = piece.channel == VoiceChannel::Private;
    const int32_t index = isPrivate ? playerContacts->addVoice(own ? piece.target : piece.sender,
                                                               own ? "" : name, own, piece.seconds)
                                    : playerContacts->nextIndex();
    m_clips[index] = {.seconds = piece.seconds, .isWhole = false};
    if (!isPrivate && listener())
        listener()({.index = index,
                    .channel = piece.channel,
                    .speaker = piece.sender,
                    .name = name,
                    .seconds = piece.seconds});
    return index;
}
