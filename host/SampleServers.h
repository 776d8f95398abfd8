// Runs the sample servers beside the game and ends them with it.
#pragma once

#include <sys/types.h>

#include <string>
#include <vector>

class SampleServers {
public:
    // Makes them lead the game to themselves by files in this folder, which goes before the shipped ones.
    // Further options are theirs: see server/main.cpp.
    bool start(const std::string& program, const std::string& assets, const std::string& folder,
               const std::vector<std::string>& options = {});
    // An open file that only they keep open, too: what locks a folder stays locked until they have ended.
    int holds = -1;
    // Those of another game, by the folder that leads to them.
    bool join(const std::string& folder);
    const std::string& address() const { return m_address; }  // of their HTTP pages
    // How many seconds later it is there than this device says.
    int64_t ahead() const { return m_ahead; }
    ~SampleServers();

private:
    void readClock(const std::string& folder);

    pid_t m_process = 0;
    std::string m_address;
    int64_t m_ahead = 0;
};
