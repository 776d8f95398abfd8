// The game on a desktop: ./run starts this.
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <ctime>
#include <filesystem>

#include "Classes/Platform/Ask.h"
#include "Classes/Platform/Game.h"
#include "Classes/Platform/GroundViewer.h"
#include "Classes/Platform/NodeViewer.h"
#include "Classes/Platform/Trial.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "engine/base/Time.h"
#include "engine/files/Files.h"
#include "host/Desktop.h"
#include "host/Gallery.h"
#include "host/JavaSide.h"
#include "host/SampleServers.h"

namespace {

struct Viewer {
    const char* name;  // its option, without the dashes
    std::unique_ptr<engine::Application> (*create)();
};
constexpr Viewer viewers[] = {
    {"gallery", makeGallery}, {"nodes", makeNodeViewer}, {"grounds", makeGroundViewer}};

int fail(const std::string& problem) {
    std::fprintf(stderr, "fogwick: %s\n", problem.c_str());
    return 2;
}

// Whoever has it open plays in this folder, and nobody else does; -1: somebody is playing there already. The servers of a
// game that has just been closed may still be writing.
int lock(const std::string& folder) {
    const int file = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    for (int tenths = 0; flock(file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK; ++tenths) {
        if (tenths == 10) return close(file), -1;
        usleep(100'000);
    }
    return file;
}

}  // namespace

int main(int argc, char** argv) {
    const std::vector<std::string> arguments(argv + 1, argv + argc);
    if (std::find(arguments.begin(), arguments.end(), "--help") != arguments.end()) {
        std::fputs(Options::help(), stdout);
        return 0;
    }
    std::vector<std::string> names;
    for (const Viewer& viewer : viewers) names.push_back(viewer.name);
    Options options;
    if (std::string problem = options.read(arguments, names); !problem.empty()) return fail(problem);

    // Everything of a build lies in its own folder, so that two of them can run side by side.
    const std::filesystem::path bin = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    if (options.assets.empty()) options.assets = bin.parent_path() / "assets";
    const std::string data = std::filesystem::absolute(
        options.data.empty()
            ? (bin.parent_path() / (options.beginner.empty() ? "data" : "data-" + options.beginner)).string()
            : options.data);
    if (!engine::makeFolder(data)) return fail("can't make the folder " + data);
    SampleServers servers;
    if (options.show.empty()) {
        servers.holds = lock(data);
        if (servers.holds < 0) return fail("this town is being played already, in " + data);
        // Of our own folder only: what somebody names for --data is his.
        if (!options.beginner.empty() && options.data.empty())
            for (const auto& file : std::filesystem::directory_iterator(data))
                std::filesystem::remove_all(file);
    }
    engine::hostFolders(std::filesystem::absolute(options.assets), data);

    auto create = makeGame;
    for (const Viewer& viewer : viewers)
        if (options.show == viewer.name) create = viewer.create;
    if (options.server && options.show.empty()) {
        const std::string leads = data + "/servers";
        std::vector<std::string> more;
        if (options.remembers()) more = {"--memory", data + "/valley.db"};
        if (options.anew) more.push_back("--anew");
        if (options.quick) more.push_back("--quick");
        if (options.ahead > 0) more.insert(more.end(), {"--ahead", std::to_string(options.ahead)});
        if (!options.beginner.empty()) more.push_back("--" + options.beginner);
        if (!servers.start(bin / "fogwick-server", options.assets, leads, more))
            return fail("the sample servers don't start");
        engine::addSearchPath(leads, true);
    }

    if (!options.beside.empty()) {
        const std::string leads = std::filesystem::absolute(options.beside) / "servers";
        if (!servers.join(leads)) return fail("no servers lead to the game in " + options.beside);
        engine::addSearchPath(leads, true);
    }
    // It is as late for the game as for its town.
    const int64_t ahead = std::max(servers.ahead(), int64_t(options.ahead * 3600));
    if (ahead > 0) engine::Time::setCalendar(std::time(nullptr) + ahead);

    JavaSide java(data + "/device");
    java.store = servers.address();
    // Two who play together are two people.
    if (!options.beside.empty()) java.mail = "friend@this.computer", java.mailToken = "FriendsComputer";
    if (options.store) java.answers["IsAmazon"] = [](const auto&) -> engine::JavaValue { return true; };
    if (options.language) g_Lang = uint8_t(options.language);
    if (!options.headless) {
        java.ask = askPlayer;
        java.browse = Desktop::browse;
    }
    engine::setJavaHost(&java);
    TouchScript::placeOf = Trial::placeOf;
    TouchScript::open = Trial::open;
    TouchScript::isLoading = Trial::isLoading;
    if (options.quiet) Trial::keepQuiet();
    PlatformImpl::getInstance()->SetScreenOffset(std::max(options.cutout, 0), std::max(-options.cutout, 0));
    Desktop desktop(options);
    if (options.show.empty()) desktop.placeOfAnswer = placeOfAnswer;
    if (std::string problem = desktop.open(); !problem.empty()) return fail("no picture: " + problem);
    return desktop.run(create, java);
}
