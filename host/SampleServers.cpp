#include "host/SampleServers.h"

#include <fcntl.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>

#include "engine/base/Log.h"
#include "engine/files/Files.h"

bool SampleServers::start(const std::string& program, const std::string& assets, const std::string& folder,
                          const std::vector<std::string>& options) {
    std::vector<const char*> arguments{program.c_str(), "--assets", assets.c_str(), "--lead", folder.c_str()};
    for (const std::string& option : options) arguments.push_back(option.c_str());
    arguments.push_back(nullptr);
    int output[2];
    if (pipe2(output, O_CLOEXEC) != 0) return false;
    const pid_t parent = getpid();
    m_process = fork();
    if (m_process == 0) {
        // Ends the servers even if the game crashes.
        prctl(PR_SET_PDEATHSIG, SIGTERM);
        if (getppid() != parent) _exit(1);
        dup2(output[1], STDOUT_FILENO);
        if (holds >= 0) fcntl(holds, F_SETFD, 0);
        execv(program.c_str(), const_cast<char**>(arguments.data()));
        _exit(1);
    }
    close(output[1]);
    // The servers are ready once server/main.cpp has printed their addresses, that of the HTTP pages first.
    std::string line;
    for (char c = 0; m_process > 0 && read(output[0], &c, 1) == 1 && c != '\n';) line += c;
    close(output[0]);
    if (!line.empty()) engine::log("%s", line.c_str());
    if (const size_t at = line.find("http"); at != std::string::npos)
        m_address = line.substr(at, line.find(',', at) - at);
    readClock(folder);
    return !line.empty();
}

bool SampleServers::join(const std::string& folder) {
    const std::string services = engine::readFile(folder + "/build.json").value_or("");
    const size_t at = services.find("http");
    if (at != std::string::npos) m_address = services.substr(at, services.find('"', at) - at);
    readClock(folder);
    return at != std::string::npos;
}

void SampleServers::readClock(const std::string& folder) {
    m_ahead = std::atoll(engine::readFile(folder + "/ahead").value_or("").c_str());
}

SampleServers::~SampleServers() {
    if (m_process <= 0) return;
    kill(m_process, SIGTERM);
    waitpid(m_process, nullptr, 0);
}
