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
    static inline Signal<> changed;

    enum State {
        None = 0,
        Checking = 1,
        Offered = 2,
        Accepted = 3,
        Refused = 4,
        Downloading = 5,
        Failed = 6,
        Copying = 7,
        Done = 8,
    };
    State GetState() const { return m_state; }
    size_t copied() const { return m_next; }
    size_t listed() const { return m_files.size(); }

    static std::string GetVersion();
    void RespVersionValid(const MSG_RESP_VERSION_VALID& message);
    // Does nothing unless an update is offered.
    void RequestDownload();
    // Copies one file, and returns false while more may follow. During an update, the stage calls it every
    // half second.
    bool UpdateFile();

private:
    void enter(State state);
    void downloaded(const engine::HttpResponse& response);

    State m_state = None;
    std::string m_address, m_zip;
    std::vector<std::string> m_files;
    size_t m_next = 0;
};
