// Runs the sample servers beside the game and ends them with it.
#pragma once

#include <sys/types.h>

#include <string>

class SampleServers {
public:
    // Makes them lead the game to themselves by files in this folder, which goes before the shipped ones.
    bool start(const std::string& program, const std::string& assets, const std::string& folder,
               bool newcomer = false);
    ~SampleServers();

private:
    pid_t m_process = 0;
};
