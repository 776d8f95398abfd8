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
    // Those of another game, by the folder that leads to them.
    bool join(const std::string& folder);
    const std::string& address() const { return m_address; }  // of their HTTP pages
    ~SampleServers();

private:
    pid_t m_process = 0;
    std::string m_address;
};
