// The game on a desktop: ./run starts this.
#include <signal.h>

#include <algorithm>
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
    // Of our own folder only: what somebody names for --data is his.
    if (!options.beginner.empty() && options.data.empty()) std::filesystem::remove_all(data);
    if (!engine::makeFolder(data)) return fail("can't make the folder " + data);
    engine::hostFolders(std::filesystem::absolute(options.assets), data);

    auto create = makeGame;
    for (const Viewer& viewer : viewers)
        if (options.show == viewer.name) create = viewer.create;
    const int64_t moment = std::time(nullptr) + int64_t(options.ahead * 3600);
    if (options.ahead > 0) engine::Time::setCalendar(moment);
    SampleServers servers;
    if (options.server && options.show.empty()) {
        const std::string leads = data + "/servers";
        std::vector<std::string> more;
        if (options.remembers()) more = {"--memory", data + "/valley.db"};
        if (options.anew) more.push_back("--anew");
        if (options.quick) more.push_back("--quick");
        if (options.ahead > 0) more.insert(more.end(), {"--at", std::to_string(moment)});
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
    if (std::string problem = desktop.open(); !problem.empty()) return fail("no picture: " + problem);
    return desktop.run(create, java);
}
