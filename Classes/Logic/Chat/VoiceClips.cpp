#include "Classes/Logic/Chat/VoiceClips.h"

#include "Classes/Logic/Chat/Contacts.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Racing/RacingFriends.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Signal.h"
#include "engine/base/Utf8.h"
#include "engine/files/Files.h"

PerAccount<VoiceClips> voiceClips{PlayerHub::Clear::VoiceClips};

namespace {

constexpr int Shortest = 2, Longest = 10;  // seconds
constexpr size_t NameLength = 32;          // bytes of the sender's name, which precede the sound
constexpr size_t MostUnfinished = 32;      // so that clips whose end is lost can't fill the memory

Signal<const VoiceClip&> clipBegun;

std::string folderName() {
    switch (IsVelmoraVersion() ? partnerApp() : PartnerApp::None) {
        case PartnerApp::None: break;
        case PartnerApp::Messenger: return "Voice_KX/";
        case PartnerApp::Chat: return "Voice_ZQ/";
    }
    return "Voice/";
}
std::string folder() { return engine::writablePath() + folderName(); }
std::string fileOf(int32_t index) { return folder() + std::to_string(index) + ".3gp"; }

// Returns the sender's name from the first piece of a clip. The field's last byte always counts as the
// closing zero.
std::string nameIn(std::string_view firstPiece) {
    const std::string_view field = firstPiece.substr(0, NameLength - 1);
    return std::string(engine::wholeText(field.substr(0, field.find('\0'))));
}

}  // namespace

void VoiceClips::onClip(std::function<void(const VoiceClip&)> listener) {
    clipBegun.listen(std::move(listener));
}

std::set<int64_t>& VoiceClips::muted() {
    static std::set<int64_t> users;
    return users;
}

std::string VoiceClips::GetVoiceFile(int32_t index) const {
    const auto clip = m_clips.find(index);
    return clip != m_clips.end() && clip->second.hasFile ? fileOf(index) : "";
}

int VoiceClips::seconds(int32_t index) const {
    const auto clip = m_clips.find(index);
    return clip == m_clips.end() ? 0 : clip->second.seconds;
}

void VoiceClips::forget(int32_t index) {
    const auto clip = m_clips.find(index);
    if (clip == m_clips.end()) return;
    if (clip->second.hasFile) engine::removeFile(fileOf(index));
    m_clips.erase(clip);
    std::erase_if(m_unfinished, [=](const auto& unfinished) { return unfinished.second.index == index; });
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
    std::string bytes(name, sizeof name);
    bytes.append(clip.begin(), clip.end());
    constexpr size_t perPiece = sizeof(Record::data);
    const size_t count = (bytes.size() + perPiece - 1) / perPiece;
    if (count > UINT8_MAX) return;  // a piece's number is one byte
    for (size_t i = 0; i < count; ++i) {
        auto m = request<Record>(id);
        m.sender = ownId();
        m.target = target.id;
        m.used = uint16_t(bytes.copy(m.data, perPiece, i * perPiece));
        m.count = uint8_t(count);
        m.number = uint8_t(i + 1);
        m.channel = target.channel;
        m.seconds = uint8_t(seconds);
        Server_RespVoiceChat(m, m.data);  // adds the clip to the player's own chat
        send(m);
    }
}

// --- Receiving

void VoiceClips::Server_RespVoiceChat(const VoicePiece& piece, std::span<const char> data) {
    if (muted().contains(piece.sender)) return;
    const std::string_view bytes(data.data(), std::min<size_t>(piece.used, data.size()));
    const Talk talk{piece.sender, piece.channel, piece.target};
    if (piece.number == 1) {
        if (bytes.size() < NameLength) return;
        if (m_unfinished.size() >= MostUnfinished && !m_unfinished.contains(talk))
            m_unfinished.erase(m_unfinished.begin());
        const int32_t index = addToChat(piece, nameIn(bytes));
        m_unfinished[talk] = {
            .index = index, .lastPiece = piece.number, .sound = std::string(bytes.substr(NameLength))};
    }
    const auto found = m_unfinished.find(talk);
    if (found == m_unfinished.end()) return;
    Unfinished& clip = found->second;
    // Pieces in the wrong order are left out, and the clip is shorter.
    if (piece.number == clip.lastPiece + 1) {
        clip.sound += bytes;
        clip.lastPiece = piece.number;
    }
    if (piece.number != piece.count) return;
    engine::makeFolder(folder());
    m_clips[clip.index].hasFile = engine::writeFile(fileOf(clip.index), clip.sound);
    m_unfinished.erase(found);
}

int32_t VoiceClips::addToChat(const VoicePiece& first, const std::string& name) {
    const bool own = first.sender == ownId();
    if (first.channel == VoiceChannel::Private) {
        const int32_t index = own ? playerContacts->addVoice(first.target, "", own, first.seconds)
                                  : playerContacts->addVoice(first.sender, name, own, first.seconds);
        m_clips[index] = {.seconds = first.seconds};
        return index;
    }
    const int32_t index = playerContacts->nextIndex();
    m_clips[index] = {.seconds = first.seconds};
    clipBegun({.index = index,
               .channel = first.channel,
               .speaker = first.sender,
               .name = name,
               .seconds = first.seconds});
    return index;
}
