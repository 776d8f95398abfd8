// Opens every screen with the sample account, for tools/screens. Saves their pictures, and prints the faults
// that a program can find.
#include <cstdio>
#include <filesystem>
#include <map>
#include <string_view>

#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Platform/Game.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Time.h"
#include "engine/files/Files.h"
#include "host/Desktop.h"
#include "host/JavaSide.h"
#include "host/SampleServers.h"
#include "tests/support/Moment.h"
#include "tools/sheet/Play.h"
#include "tools/sheet/ScreenCheck.h"
#include "tools/sheet/TestLanguage.h"
#include "tools/sheet/Tour.h"
#include "tools/sheet/Walk.h"

namespace fs = std::filesystem;
using namespace engine;

namespace {

constexpr const char* Usage =
    "[--size=1280x720] [--cutout=PIXELS] [--like=FOLDER] [--only=NAME] [--part=K/N] "
    "[--language=N [--stand-in | --before=M]] [--thumbs | --guides[=later] | --modes[=evening | =first]] "
    "FOLDER";

int fail(const std::string& problem) {
    std::fprintf(stderr, "tools/screens: %s\n", problem.c_str());
    return 2;
}

bool inTown() { return GameLogic::Instance()->GetState() == StateMainCity; }

// The options of tools/screens, which explains them.
struct Wishes {
    std::string folder, only, like;
    int width = 1280, height = 720, cutout = 0;
    int language = 0, before = 0;
    int part = 0, parts = 1;
    bool standIn = false;
    enum Look { Screens, Thumbs, Guides, LaterGuides, Modes, EveningModes, FirstViews } look = Screens;

    bool followsGuides() const { return look == Guides || look == LaterGuides; }
    // Reads the options. Returns what is wrong with them, or nothing.
    std::string read(int argc, char** argv);
};

std::string Wishes::read(int argc, char** argv) {
    static const std::map<std::string, Look> looks = {
        {"--guides", Guides}, {"--guides=later", LaterGuides},   {"--thumbs", Thumbs},
        {"--modes", Modes},   {"--modes=evening", EveningModes}, {"--modes=first", FirstViews}};
    for (int i = 1; i < argc; ++i) {
        const std::string argument = argv[i];
        const auto value = [&](const char* option) -> const char* {
            return argument.starts_with(option) ? argument.c_str() + std::string_view(option).size()
                                                : nullptr;
        };
        if (const char* pixels = value("--cutout="))
            cutout = std::atoi(pixels);
        else if (const char* size = value("--size="))
            std::sscanf(size, "%dx%d", &width, &height);
        else if (const char* number = value("--language="))
            language = std::atoi(number);
        else if (const char* former = value("--before="))
            before = std::atoi(former);
        else if (const char* share = value("--part="))
            std::sscanf(share, "%d/%d", &part, &parts);
        else if (const char* others = value("--like="))
            like = fs::absolute(others);
        else if (const char* names = value("--only="))
            only = names;
        else if (argument == "--stand-in")
            standIn = true;
        else if (const auto wanted = looks.find(argument); wanted != looks.end())
            look = wanted->second;
        else if (argument.starts_with("-"))
            return "unknown option " + argument;
        else
            folder = argument;
    }
    return folder.empty() || width < 64 || height < 64 ? Usage : "";
}

std::vector<std::string> serverOptions(const Wishes& wishes, int64_t moment) {
    std::vector<std::string> options{"--headless", "--at", std::to_string(moment)};
    if (wishes.followsGuides()) options.push_back(wishes.look == Wishes::Guides ? "--tour" : "--later");
    if (wishes.look != Wishes::Screens && wishes.look != Wishes::Thumbs) options.push_back("--quick");
    return options;
}

// Does what the options say. Returns the number of faults.
int look(Tour& tour, const Wishes& wishes) {
    constexpr int onTheTour = 25, later = 9;  // how many guides appear
    switch (wishes.look) {
        case Wishes::Screens: return tour.visit();
        case Wishes::Thumbs: return tour.measure(), 0;
        case Wishes::Guides: return tour.follow(onTheTour);
        case Wishes::LaterGuides: return tour.follow(later);
        case Wishes::Modes: return walkThroughModes(wishes.folder, wishes.only, false);
        case Wishes::EveningModes: return walkThroughModes(wishes.folder, wishes.only, true);
        case Wishes::FirstViews: return lookAtFirstViews(wishes.folder, wishes.only);
    }
    return 0;
}

}  // namespace

int main(int argc, char** argv) {
    // So that a crash doesn't lose the faults of earlier screens.
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    Wishes wishes;
    if (std::string problem = wishes.read(argc, argv); !problem.empty()) return fail(problem);
    writesNotes = false;  // only faults are of interest

    constexpr int64_t tillEvening = 7 * 3'600;
    const int64_t moment = testMoment() + (wishes.look == Wishes::EveningModes ? tillEvening : 0);
    Time::setCalendar(moment);
    const fs::path bin = fs::read_symlink("/proc/self/exe").parent_path();
    const std::string assets = bin.parent_path() / "assets", data = fs::absolute(wishes.folder) / "data";
    if (fs::exists(data + "/servers")) fs::remove_all(data);  // or else files of an earlier run would be used
    resetRandom();
    if (!makeFolder(data)) return fail("can't make the folder " + data);
    hostFolders(assets, data);
    SampleServers servers;
    if (!servers.start(bin / "fogwick-server", assets, data + "/servers", serverOptions(wishes, moment)))
        return fail("the sample servers don't start");
    addSearchPath(data + "/servers", true);

    JavaSide java(data + "/device");
    setJavaHost(&java);
    Options options;
    options.headless = true;
    options.width = wishes.width, options.height = wishes.height;
    Desktop desktop(options);
    if (std::string problem = desktop.open(); !problem.empty()) return fail("no picture: " + problem);
    setHost(&desktop);
    g_Lang = uint8_t(wishes.before ? wishes.before : wishes.language);
    hearPeople();
    if (wishes.look == Wishes::Screens || wishes.look == Wishes::Thumbs)
        RemoteControl::keepQuiet();  // no notices, since they would open behind other windows
    if (wishes.standIn && !writeTestLanguage(wishes.language, data + "/servers"))
        return fail("--stand-in wants a --language");
    hostInit(options.width, options.height, makeGame);
    java.reportStart();
    if (!until(inTown)) return fail("the game doesn't reach the town");
    frames(60);
    if (!wishes.followsGuides()) StepManager::Instance()->Pause();  // ends the guide to the fair if it runs
    D_UI::Instance()->SetScreenOffset(std::max(wishes.cutout, 0), std::max(-wishes.cutout, 0));

    Tour tour(wishes.folder, wishes.only, wishes.like);
    tour.visitPart(wishes.part, std::max(wishes.parts, 1));
    if (wishes.before) {
        tour.rehearse();
        rememberTexts();
        GameLogic::Instance()->LangChange(wishes.language);
        if (!until(inTown)) return fail("the game doesn't come back to the town");
        frames(60);
    }
    const int faults = look(tour, wishes);
    std::printf("%d faults; pictures in %s\n", faults, wishes.folder.c_str());
    std::fflush(stdout);
    _exit(faults ? 1 : 0);
}
