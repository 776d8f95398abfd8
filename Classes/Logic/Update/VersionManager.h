// The client's version, and the update that a game server offers: a zip with files and a list of them.
#pragma once

#include <string>
#include <vector>

#include "Classes/Platform/base/Signal.h"

struct MSG_RESP_VERSION_VALID;
namespace engine {
struct HttpResponse;
}

class VersionManager {
public:
    static VersionManager* Instance();
    static inline Signal<> changed;  // the state or `copied` has changed

    enum State {
        None = 0,
        Checking = 1,  // not used
        Offered = 2,   // the player can download an update
        Accepted = 3,  // the player may log in with this version
        Refused = 4,
        Downloading = 5,
        Failed = 6,
        Copying = 7,
        Done = 8,
    };
    State GetState() const { return m_state; }
    // How many files of the update were copied or skipped so far, and how many it has.
    size_t copied() const { return m_next; }
    size_t listed() const { return m_files.size(); }

    static std::string GetVersion();  // version of the installed game
    // Called when the game starts: uses the tables of the last update again. If another version of the game
    // has been installed since, deletes them.
    void useInstalled();
    // Called when a login begins: an offer is valid only during the login in which it arrived.
    void forgetOffer();
    // Handles what a server says about this version.
    void RespVersionValid(const MSG_RESP_VERSION_VALID& message);
    // Whether the login waits for the player to download an update, or for its installation.
    bool isUpdating() const { return m_state == Offered || m_state == Downloading || m_state == Copying; }
    // Does nothing unless an update is offered.
    void RequestDownload();
    // Copies one file, and returns false while more may follow. During an update, the stage calls it every
    // half second.
    bool UpdateFile();

private:
    void enter(State state);  // sets the state, and logs in if the version may log in now
    void downloaded(const engine::HttpResponse& response);

    State m_state = None;
    std::string m_address, m_zip;      // `m_address`: of the update; `m_zip`: name of its zip file
    std::vector<std::string> m_files;  // the names in the update's list
    size_t m_next = 0;                 // the file that is copied next
    bool m_isWhole = false;            // whether all files of the list were copied so far
};
