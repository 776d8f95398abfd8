// Saves the layouts of the player's town with a web service, and restores them, for instance on another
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
    static inline Signal<> changed;  // `GetCurState()` may have changed
    static inline Signal<> done;     // a transfer has succeeded

    // Start a transfer. Return false if that isn't possible, for instance since there are no layouts to send,
    // the service's address is missing, or another transfer is running. Later, a message shows the player how
    // it has ended.
    bool RequestUpload();
    bool RequestDownload();
    // Requests the time of the last backup, once a login. The window shows it when the server has answered.
    void askLastBackup();
    void newLogin() { m_asked = false; }
    E_CloudData_State GetCurState() const { return m_state; }
    void ResetAll() { enter(CloudIdle); }  // gives up the running transfer

    // Set by the layout editor: `beforeUpload`, which the caller of `RequestUpload` calls first, saves its
    // changes; `restored` shows the restored layouts.
    std::function<void()> beforeUpload, restored;

private:
    void enter(E_CloudData_State state);
    void end(uint32_t text);  // ends the transfer, and shows this text
    void _uploadComplete(const CurlResponse& response);
    void _downloadComplete(const CurlResponse& response);
    // Name of the logged-in account's backup; also the tag of its transfers.
    static std::string _getFileName();
    // If a transfer belongs to an account that is no longer logged in, ends it and returns true.
    bool endIfOutdated(const CurlResponse& response);

    E_CloudData_State m_state = CloudIdle;
    std::string m_transfer;  // tag of the last transfer
    bool m_asked = false;    // the time of the last backup was requested
};
