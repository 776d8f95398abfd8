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
#include "Classes/Platform/RemoteControl.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "engine/base/Time.h"
#include "engine/files/Files.h"
#include "host/Desktop.h"
#include "host/Gallery.h"
#include "host/JavaSide.h"
#include "host/SampleServers.h"

namespace fs = std::filesystem;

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

// Fonts and screens are built separately from the program. Returns which of them is missing, or an empty
// text.
std::string missingIn(const fs::path& assets) {
    for (const char* part : {"font/font_1.fnt", "ui"})
        if (!fs::exists(assets / part)) return "no " + (assets / part).string() + "; ./run builds it";
    return {};
}

// Locks a folder for one game as long as the returned file is open; -1 if another game uses it. Waits up to a
// second, since the servers of a game that has just been closed may still be writing.
int lock(const std::string& folder) {
    const int file = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    for (int tenths = 0; flock(file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK; ++tenths) {
        if (tenths == 10) {
            close(file);
            return -1;
        }
        usleep(100'000);
    }
    return file;
}

std::string dataFolder(const Options& options, const fs::path& build) {
    const std::string own = options.beginner.empty() ? "data" : "data-" + options.beginner;
    return fs::absolute(options.data.empty() ? build / own : fs::path(options.data));
}

// Prepares a folder for the game. Returns an empty text, or why it can't be used now.
std::string enter(const std::string& folder, const Options& options, SampleServers& servers) {
    servers.holds = lock(folder);
    if (servers.holds < 0) return "this town is being played already, in " + folder;
    // Beginners start with an empty folder. One that was given with --data is never emptied.
    if (!options.beginner.empty() && options.data.empty())
        for (const auto& file : fs::directory_iterator(folder)) fs::remove_all(file);
    return {};
}

bool start(SampleServers& servers, const Options& options, const fs::path& program, const std::string& data) {
    std::vector<std::string> more;
    if (options.remembers()) more = {"--memory", data + "/valley.db"};
    if (options.anew) more.push_back("--anew");
    if (options.quick) more.push_back("--quick");
    if (options.headless) more.push_back("--headless");
    if (options.ahead > 0) more.insert(more.end(), {"--ahead", std::to_string(options.ahead)});
    if (!options.beginner.empty()) more.push_back("--" + options.beginner);
    if (!options.released.empty()) more.insert(more.end(), {"--released", options.released});
    return servers.start(program, options.assets, data + "/servers", more);
}

// Starts the sample servers, or finds those of another game. Returns an empty text, or what went wrong.
std::string findServers(SampleServers& servers, const Options& options, const fs::path& program,
                        const std::string& data) {
    if (options.server && options.show.empty()) {
        if (!start(servers, options, program, data)) return "the sample servers don't start";
        engine::addSearchPath(data + "/servers", true);
    }
    if (!options.beside.empty()) {
        const std::string leads = fs::absolute(options.beside) / "servers";
        if (!servers.join(leads)) return "no servers lead to the game in " + options.beside;
        engine::addSearchPath(leads, true);
    }
    return {};
}

// Sets what the device reports about itself and its player.
void setUp(JavaSide& java, const Options& options) {
    // A second player has an account of his own.
    if (!options.beside.empty()) java.mail = "friend@this.computer", java.mailToken = "FriendsComputer";
    if (options.store) java.answers["IsAmazon"] = [](const auto&) -> engine::JavaValue { return true; };
    if (options.headless) return;
    java.ask = askPlayer;
    java.browse = Desktop::browse;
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

    // A build has its own folder for all its files, so that two builds can run side by side.
    const fs::path bin = fs::read_symlink("/proc/self/exe").parent_path(), build = bin.parent_path();
    if (options.assets.empty()) options.assets = build / "assets";
    if (std::string problem = missingIn(options.assets); !problem.empty()) return fail(problem);
    const std::string data = dataFolder(options, build);
    if (!engine::makeFolder(data)) return fail("can't make the folder " + data);
    SampleServers servers;
    const bool plays = options.show.empty();
    if (plays)
        if (std::string problem = enter(data, options, servers); !problem.empty()) return fail(problem);
    engine::hostFolders(fs::absolute(options.released.empty() ? options.assets : options.released), data);

    if (std::string problem = findServers(servers, options, bin / "fogwick-server", data); !problem.empty())
        return fail(problem);
    // The game has the same time as its town on the servers.
    const int64_t ahead = std::max(servers.ahead(), int64_t(options.ahead * 3600));
    if (ahead > 0) engine::Time::setCalendar(std::time(nullptr) + ahead);

    JavaSide java(data + "/device");
    java.store = servers.address();
    setUp(java, options);
    engine::setJavaHost(&java);
    if (options.language) g_Lang = uint8_t(options.language);
    TouchScript::placeOf = RemoteControl::placeOf;
    TouchScript::open = RemoteControl::open;
    TouchScript::isLoading = RemoteControl::isLoading;
    if (options.quiet) RemoteControl::keepQuiet();
    PlatformImpl::getInstance()->SetScreenOffset(std::max(options.cutout, 0), std::max(-options.cutout, 0));
    Desktop desktop(options);
    if (plays) desktop.placeOfAnswer = placeOfAnswer;
    if (std::string problem = desktop.open(); !problem.empty()) return fail("no picture: " + problem);
    const auto* viewer = std::ranges::find(viewers, options.show, &Viewer::name);
    return desktop.run(viewer == std::end(viewers) ? makeGame : viewer->create, java);
}
