#include "Classes/Battle/video/VideoFileManager.h"

#include <cstring>
#include <utility>

#include "Classes/Battle/video/GameBattlePlayer.h"
#include "Classes/Net/Message.h"
#include "Classes/Net/NetCenter/GuildDomainRecords.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Packing.h"
#include "Classes/Platform/device/CurlClient.h"
#include "engine/base/Time.h"
#include "engine/files/Files.h"

namespace {

constexpr const char *Up = "UP/", *Down = "DOWN/";
constexpr int UploadSeconds = 90;

// Deletes up to `most` files of a folder, but leaves the last `keep`.
void cleanFolder(const std::string& folder, size_t keep, size_t most) {
    const auto files = engine::filesIn(folder);
    for (size_t i = 0; i < files.size() && i < most && files.size() - i > keep; ++i)
        engine::removeFile(folder + files[i]);
}

std::string_view bytesOf(const video::Head& head) {
    return {reinterpret_cast<const char*>(&head), sizeof head};
}
video::Head headOf(video::Head::Kind kind, video::Head::Form form) {
    return {.kind = kind, .form = form, .time = uint32_t(engine::Time::calendar())};
}

}  // namespace

VideoFileManager* VideoFileManager::Instance() {
    static VideoFileManager manager;
    return &manager;
}

VideoFileManager::VideoFileManager() {
    constexpr size_t MostAtOnce = 20;
    cleanFolder(engine::writablePath() + Up, 0, MostAtOnce);
}

// --- Packing

// The head contains the kind `OfArena`, which nothing reads.
std::string VideoFileManager::packVideo(std::string_view raw) {
    return std::string(bytesOf(headOf(video::Head::OfArena, video::Head::Packed))) + Packing::pack(raw);
}

bool VideoFileManager::unpackVideo(std::string_view packed, std::string& raw) {
    video::Head head;
    if (packed.size() < sizeof head) return false;
    std::memcpy(&head, packed.data(), sizeof head);
    auto unpacked = head.known() ? Packing::unpack(packed.substr(sizeof head)) : std::nullopt;
    if (unpacked) raw = std::move(*unpacked);
    return unpacked.has_value();
}

// --- Recording

bool VideoFileManager::Append(int64_t report, video::Head::Kind kind, std::string_view records) {
    m_recording = Up + std::to_string(report);
    const std::string path = engine::writablePath() + m_recording;
    engine::makeFolder(engine::writablePath() + Up);
    const bool begins = engine::fileSize(path) < 0;
    return (!begins || engine::appendFile(path, bytesOf(headOf(kind, video::Head::Raw)))) &&
           engine::appendFile(path, records);
}

bool VideoFileManager::RequestSaveGuildDefendMsg(uint32_t video, std::string_view messages) {
    m_recording = Up + std::to_string(video);
    engine::makeFolder(engine::writablePath() + Up);
    return engine::writeFile(engine::writablePath() + m_recording, std::string(messages));
}

bool VideoFileManager::RequestZipFile() {
    const std::string path = engine::writablePath() + m_recording;
    const auto raw = m_recording.empty() ? std::nullopt : engine::readFile(path);
    if (!raw || !engine::writeFile(path + ".gz", packVideo(*raw))) return false;
    engine::removeFile(path);
    return RequestUpload(std::exchange(m_recording, {}) + ".gz");
}

bool VideoFileManager::RequestUpload(const std::string& file) {
    const std::string& address = clientConfig().videoPush;
    if (address.empty()) return false;
    CurlRequest request;
    request.type = CurlRequest::Post;
    request.url = address + "?g_id=" + std::to_string(g_GameID);
    request.fieldName = "video";
    request.filePath = engine::writablePath() + file;
    request.tag = file;
    request.totalSeconds = UploadSeconds;
    CurlClient::getInstance()->send(std::move(request),
                                    [this](const CurlResponse& r) { _uploadComplete(r); });
    return true;
}

void VideoFileManager::_uploadComplete(const CurlResponse& response) {
    constexpr int MostTries = 20;     // for the upload of one file
    constexpr size_t MostFiles = 20;  // that have failed; with more of them, all are given up
    const std::string& file = response.request.tag;
    if (response.succeeded) {
        engine::removeFile(response.request.filePath);
        m_failures.erase(file);
    } else if (m_failures[file] > MostTries) {
        m_failures.erase(file);
        if (m_failures.size() <= MostFiles) return;
        m_failures.clear();  // nothing gets through at all
        m_unsent.clear();
    } else {
        ++m_failures[file];
        m_unsent.push_back(file);
    }
}

void VideoFileManager::RequestReupload() {
    constexpr int CallsForOne = 6;
    if (++m_ticks < CallsForOne) return;
    m_ticks = 0;
    if (m_unsent.empty()) return;
    const std::string file = m_unsent.front();
    m_unsent.pop_front();
    if (engine::fileSize(engine::writablePath() + file) >= 0) RequestUpload(file);
}

// --- Watching

std::string VideoFileManager::GetDownPath() {
    constexpr size_t Kept = 5;
    const std::string path = engine::writablePath() + Down;
    engine::makeFolder(path);  // the device may have cleared its cache
    if (!std::exchange(m_downCleaned, true)) cleanFolder(path, Kept, SIZE_MAX);
    return path;
}

bool VideoFileManager::RequestDownload(uint32_t report, E_VideoSource source) {
    m_wanted = report;
    m_source = source;
    if (download(std::to_string(report))) return true;
    answer(NoReplay);
    return false;
}

bool VideoFileManager::download(const std::string& name) {
    const std::string& address = clientConfig().videoPull;
    if (address.empty()) return false;
    if (engine::fileSize(GetDownPath() + name) >= 0) return RequestReadVideo(name);
    if (!m_loading.insert(name).second) return true;  // on its way already
    CurlRequest request;
    request.type = CurlRequest::Get;
    request.url = address + "?video=" + name + ".gz&g_id=" + std::to_string(g_GameID);
    request.tag = name;
    CurlClient::getInstance()->send(std::move(request),
                                    [this](const CurlResponse& r) { _downloadComplete(r); });
    return true;
}

void VideoFileManager::_downloadComplete(const CurlResponse& response) {
    const std::string& name = response.request.tag;
    m_loading.erase(name);
    std::string raw;
    if (response.succeeded && unpackVideo(response.body, raw) &&
        engine::writeFile(GetDownPath() + name, raw) && RequestReadVideo(name))
        return;
    if (name == std::to_string(m_wanted)) answer(NoReplay);
}

void VideoFileManager::answer(ReplayResult result) {
    if (const auto& back = ReplayBack[m_source]) back(result);
}

bool VideoFileManager::RequestReadVideo(const std::string& name) {
    if (GameBattlePlayer::Instance()->GetVideoPlaying() || name != std::to_string(m_wanted)) return false;
    const auto bytes = engine::readFile(GetDownPath() + name);
    if (!bytes) return false;
    if (m_source == VideoOfGuildDefence) {
        if (readGuildDefence(*bytes)) return true;
    } else if (auto replay = video::read(*bytes)) {
        return GameBattlePlayer::Instance()->Play(std::move(*replay));
    }
    // A broken file would keep a better one from being downloaded.
    engine::removeFile(GetDownPath() + name);
    return false;
}

void VideoFileManager::replayEnded() { answer(ReplayEnded); }

// Returns the number and the length of a message, as an entry of `lengths`.
template <class Record>
static std::pair<const uint16_t, uint16_t> lengthOf() {
    const Record record{};
    return {record.head.id, record.head.length};
}

bool VideoFileManager::readGuildDefence(const std::string& bytes) {
    // The recording has to end with this message.
    const uint16_t startsFight = MSG_RESP_GUILD_DEFEND{}.head.id;
    static const std::map<uint16_t, uint16_t> lengths = {lengthOf<MSG_RESP_GUILD_DEFEND>(),
                                                         lengthOf<MSG_RESP_GUILD_DEFEND_BUILD>(),
                                                         lengthOf<MSG_RESP_GUILD_DEFEND_HERO>(),
                                                         lengthOf<MSG_RESP_GUILD_DEFEND_MONSTER_SOLDIER>(),
                                                         lengthOf<MSG_RESP_GUILD_DEFEND_MONSTER_HERO>(),
                                                         lengthOf<MSG_RESP_GUILD_DEFEND_RESULT>()};
    for (size_t at = 0; at < bytes.size();) {
        MsgHead head;
        if (bytes.size() - at < sizeof head) return false;
        std::memcpy(&head, &bytes[at], sizeof head);
        auto length = lengths.find(head.id);
        if (length == lengths.end() || length->second != head.length || bytes.size() - at < head.length)
            return false;
        const Message message({reinterpret_cast<const uint8_t*>(&bytes[at]), head.length});
        at += head.length;
        const bool isLast = at == bytes.size();
        if ((head.id == startsFight) != isLast || (guildDefence && !guildDefence(message))) return false;
    }
    return !bytes.empty();
}
