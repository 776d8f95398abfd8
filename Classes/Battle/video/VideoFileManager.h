// The files of battle videos: written during a battle, packed, uploaded, and downloaded to watch them.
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

// The screen that has asked for a video. `ReplayBack` notifies it.
enum E_VideoSource : uint8_t { VideoOfRacing = 0, VideoOfMail = 1, VideoOfGuildDefence = 2 };
enum ReplayResult { ReplayEnded = 0, NoReplay = 1 };  // `NoReplay`: the video is missing or can't be shown

class VideoFileManager {
public:
    // The first call deletes videos that were never sent, 20 at most.
    static VideoFileManager* Instance();

    // --- Recording
    // Adds records to the recording for this report, and begins its file if necessary. False if it can't be
    // written.
    bool Append(int64_t report, video::Head::Kind kind, std::string_view records);
    // Guild defences are saved as the server's messages.
    bool RequestSaveGuildDefendMsg(uint32_t video, std::string_view messages);
    // Packs the last recording and uploads it. False if that can't begin.
    bool RequestZipFile();
    bool RequestUpload(const std::string& file);  // `file`: its path below the writable folder
    // Called once a second: every sixth time it repeats a failed upload.
    void RequestReupload();

    // --- Watching. One at a time; a later request takes the place of an earlier one.
    // Plays the video of a report as soon as it is downloaded.
    bool RequestDownload(uint32_t report, E_VideoSource source);
    void RequestBreakoff() { m_wanted = 0; }  // doesn't play the requested video any more
    // Plays a downloaded video. False if it can't be shown.
    bool RequestReadVideo(const std::string& name);
    void replayEnded();  // called when a replay has been shown to its end
    // Called when the video has ended, or if it is missing or can't be shown. The end of a guild defence isn't
    // reported here.
    std::map<E_VideoSource, std::function<void(ReplayResult result)>> ReplayBack;
    // Plays a message of a recorded guild defence. False if it can't be shown.
    std::function<bool(const Message&)> guildDefence;

    static std::string packVideo(std::string_view raw);
    static bool unpackVideo(std::string_view packed, std::string& raw);  // false for a damaged file

private:
    VideoFileManager();
    bool download(const std::string& name);
    void _uploadComplete(const CurlResponse& response);
    void _downloadComplete(const CurlResponse& response);
    bool readGuildDefence(const std::string& bytes);
    void answer(ReplayResult result);  // calls the function in `ReplayBack` for the current video
    // Returns the folder for downloads. The first call deletes all videos in it but five.
    std::string GetDownPath();

    std::string m_recording;                // path below the writable folder
    std::deque<std::string> m_unsent;       // oldest first
    std::map<std::string, int> m_failures;  // by file
    int m_ticks = 0;                        // calls of `RequestReupload`

    std::set<std::string> m_loading;  // names of videos that are being downloaded
    uint32_t m_wanted = 0;            // id of the video that was requested last; 0: none
    E_VideoSource m_source = VideoOfRacing;
    bool m_downCleaned = false;
};
