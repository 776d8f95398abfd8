// The files of battle videos: written while a battle runs, packed, uploaded, and fetched again by whoever
// wants to see it.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>

#include "Classes/Battle/video/VideoRecords.h"

class Message;
struct CurlResponse;

// Who has asked for a video. His screen hears when there is nothing to see.
enum E_VideoSource : uint8_t { VideoOfRacing = 0, VideoOfMail = 1, VideoOfGuildDefence = 2 };

class VideoFileManager {
public:
    // The first call empties the folder of videos that never were sent.
    static VideoFileManager* Instance();

    // --- Recording. A video is named after the report of its battle.
    bool Append(int64_t report, video::Head::Kind kind, std::string_view records);
    // Guild defences are kept as the messages from which they were built.
    bool RequestSaveGuildDefendMsg(uint32_t video, std::string_view messages);
    // Packs the last one and sends it.
    bool RequestZipFile();
    bool RequestUpload(const std::string& file);  // in the writable folder
    // Once a second: every sixth time one that didn't get through is sent again.
    void RequestReupload();

    // --- Watching. One at a time; a later request takes the place of an earlier one.
    bool RequestDownload(uint32_t report, E_VideoSource source);
    void RequestBreakoff() { m_wanted = 0; }
    // Plays what has been fetched. False when it can't be shown.
    bool RequestReadVideo(const std::string& name);
    void replayEnded();
    // 0: it has ended; 1: there is none.
    std::map<E_VideoSource, std::function<void(int result)>> ReplayBack;
    // Hears its messages again. False: it can't be shown.
    std::function<bool(const Message&)> guildDefence;

    static std::string packVideo(std::string_view raw);
    static bool unpackVideo(std::string_view packed, std::string& raw);

private:
    VideoFileManager();
    bool download(const std::string& name);
    void _uploadComplete(const CurlResponse& response);
    void _downloadComplete(const CurlResponse& response);
    bool readGuildDefence(const std::string& bytes);
    void answer(int result);
    // Of a name under "DOWN/"; the first use leaves five of the old ones.
    std::string GetDownPath();

    std::string m_recording;                // path below the writable folder
    std::deque<std::string> m_unsent;       // oldest first
    std::map<std::string, int> m_failures;  // by file
    int m_ticks = 0;

    std::set<std::string> m_loading;
    uint32_t m_wanted = 0;
    E_VideoSource m_source = VideoOfRacing;
    bool m_downCleaned = false;
};
