// Keeps the player's home layouts at the maker's service, and brings them back after a new start on another
// device.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "Classes/Platform/base/Signal.h"

struct CurlResponse;

enum E_CloudData_State { CloudIdle = 0, CloudUploading = 1, CloudDownloading = 2 };

class CloudDataManager {
public:
    static CloudDataManager* Instance();
    static inline Signal<> changed;  // what it does
    static inline Signal<> done;     // well

    // False when there is nothing to send, nowhere to send it, or something under way.
    bool RequestUpload();
    bool RequestDownload();
    // When that was, once a login: the window shows it as soon as the server has told.
    void askLastBackup();
    void newLogin() { m_asked = false; }
    E_CloudData_State GetCurState() const { return m_state; }
    void ResetAll() { enter(CloudIdle); }

    // The layout editor keeps what is on the screen before an upload, and shows what came back.
    std::function<void()> beforeUpload, restored;

private:
    void enter(E_CloudData_State state);
    void end(bool good, uint32_t text);
    void _uploadComplete(const CurlResponse& response);
    void _downloadComplete(const CurlResponse& response);
    static std::string _getFileName();
    // The player whom a transfer was for has gone; ends it.
    bool isAnothers(const CurlResponse& response);

    E_CloudData_State m_state = CloudIdle;
    std::string m_transfer;  // the last one's tag
    bool m_asked = false;    // for the last backup
};
