// Starts the sample servers with the game, and ends them with it.
#pragma once

#include <sys/types.h>

#include <string>
#include <vector>

class SampleServers {
public:
    // Starts the servers. They write files with their addresses into `folder`, which the game has to search
    // before the shipped ones. `options` are passed on to them: see server/main.cpp.
    bool start(const std::string& program, const std::string& assets, const std::string& folder,
               const std::vector<std::string>& options = {});
    // A file that the servers keep open, too: the lock on a folder then lasts until they have ended. If it is
    // -1, there is none.
    int holds = -1;
    // Uses the servers of another game, which have written their addresses into this folder.
    bool join(const std::string& folder);
    const std::string& address() const { return m_address; }  // of their HTTP pages
    // Seconds by which the servers' time is ahead of this device's.
    int64_t ahead() const { return m_ahead; }
    ~SampleServers();

private:
    void readClock(const std::string& folder);

    pid_t m_process = 0;
    std::string m_address;
    int64_t m_ahead = 0;
};
