// The answer to a request may be lost, late or doubled. The player can then still return to the town without
// a new login, no window opens unexpectedly, and he can try again. LostWays.h lists the exceptions.
//
// A first copy of the game plays each mode or taps all buttons of a screen, and lists its requests. For each
// request further copies do the same while its answer is lost, late or doubled. The copies type into empty
// fields, tap all buttons of a screen, then those that appear, and repeat it with a full bag.
//
// Without settings the test tries the race, and loses the answers to the requests in Chances*.cpp. Settings:
// - LOST_ONLY=chances, or the number of one of these requests, also delays and doubles their answers, which
//   takes two minutes. The name of a mode or a screen tries only that one. LOST_ONLY=all tries everything, in
//   half an hour, and at the end prints the requests that were never sent, and what they need.
// - LOST_COPIES sets how many copies run at once.
// - LOST_LOOK=1 only prints the requests of each tap.
#include <algorithm>
#include <cstdlib>
#include <memory>
#include <span>

#include "Classes/Data/GearTables.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Platform/RemoteControl.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/FrameManager.h"
#include "server/Bag.h"
#include "server/Feature.h"
#include "server/Purse.h"
#include "tests/fuzz/LostWays.h"
#include "tests/fuzz/Settings.h"
#include "tests/fuzz/SpoiltGame.h"
#include "tests/fuzz/TapWalk.h"
#include "tools/sheet/Play.h"

using namespace lost;
using namespace taps;

namespace {

// These aren't tried, since every login needs them.
constexpr uint16_t NeededByLogin[] = {Requests::LogInToGame, Requests::KeepAlive, Requests::TellLanguage};

struct LostAnswers : SpoiltGame {
    LostAnswers() {
        for (const uint16_t request : NeededByLogin) tried.insert({"", request});
        // Some of these requests can't be sent at night and on Sundays.
        if (!only && !std::getenv("TEST_TIME")) wanted.insert("chances");
    }

    // --- Settings

    const char* const only = std::getenv("LOST_ONLY");  // null: not set
    std::set<std::string> wanted{only ? only : "race"};
    bool isWanted(const std::string& name) const { return wanted.contains("all") || wanted.contains(name); }
    static bool onlyLooks() { return setting("LOST_LOOK", 0) != 0; }

    // --- What screens need

    // Gives the player plenty of the currencies that screens ask for.
    void enrich() {
        constexpr int much = 50'000;
        for (sample::Money kind :
             {sample::Ribbons, sample::Sparks, sample::Keepsakes, sample::GuildWealth, sample::Thanks,
              sample::BlueInk, sample::Receipts, sample::RedInk, sample::GuildPoints})
            sample::earn(server.account(), kind, much);
        frame(10);
    }

    // Fills the bag with some of every item, since many buttons need items. From now on, work in the town may
    // take up to an hour, so that it can be sped up.
    void fillBag() {
        constexpr int several = 60;
        sample::longestWait = sample::Hour;
        const auto give = [this](int item) {
            if (const int held = sample::countOf(server.account(), uint16_t(item)); held < several)
                sample::put(server.account(), uint16_t(item), several - held);
        };
        for (const auto& [id, item] : itemTables().items()) give(int(id));
        for (const T_EquipmentInfo& rune : gearTables().runes())
            for (const T_EquipmentLvlInfo& level : rune.Levels) give(level.Id);
        frame(10);
    }
    static constexpr std::string_view FullBag = ":full bag > ";  // paths that need a full bag begin with this

    // Logs in again, which sends all requests of a login.
    Way throughLogin() {
        return {.name = "login",
                .steps = {[this] {
                              game->SetGameState(StateLogin);
                              return true;
                          },
                          [this] {
                              usleep(2'000);  // the answers of the HTTP servers take real time
                              modes::answer();
                              return game->GetState() == StateMainCity && !RemoteControl::isLoading();
                          }},
                .state = StateMainCity,
                .seconds = 3,
                .logsIn = true};
    }

    // --- Ways to the requests of screens

    // Taps, and waits until the game lets the player send a request again.
    static Mode::Step tapAndWait(const std::string& screen, const std::string& taps) {
        return [=] {
            constexpr int locked = 500;  // frames
            tapButton(screen, taps);
            ::frames(locked);
            return true;
        };
    }
    Way wayToButton(const std::string& screen, const std::string& path, uint16_t request) {
        const bool needsBag = path.starts_with(FullBag);
        // After a confirmed question the same can't be done twice, such as leaving a guild.
        const bool endsSomething = path.find("ExitFrame/") != std::string::npos;
        const std::string taps = needsBag ? path.substr(FullBag.size()) : path;
        return {.name = screen + '.' + path,
                .steps = {[=, this] {
                              if (needsBag) fillBag();
                              return openScreen(screen);
                          },
                          tapAndWait(screen, taps)},
                .asksAgain = !doneWithoutAnswer.contains(request) && !taskMayBeGone.contains(request) &&
                             !endsSomething,
                .opensOnce = taskMayBeGone.contains(request)};
    }
    Way wayToChance(const Chance& chance) {
        const auto open = [=] {
            if (!chance.open) return openScreen(chance.screen);
            FrameManager::Instance()->CloseAllFrame();
            chance.open();
            ::frames(12);
            return true;
        };
        const auto prepare = [=, this] {
            sample::longestWait = sample::Hour;
            if (chance.prepare) chance.prepare(server.account());
            if (chance.needsLogin) {
                go(throughLogin(), modes::Patience);
                modes::goHome();
            }
            frame(10);
        };
        return {.name = chance.screen + '.' + chance.taps,
                .steps = {open, tapAndWait(chance.screen, chance.taps)},
                .asksAgain = chance.asksAgain && !taskMayBeGone.contains(chance.request),
                .opensOnce = taskMayBeGone.contains(chance.request),
                .prepare = prepare};
    }

    // --- The first copy: lists the requests of a mode or screen

    void add(Report& report, const std::string& path, uint16_t request) const {
        report.add(path, request, answered.contains(request));
    }
    // For LOST_LOOK: prints the requests after the first `before`, and the windows that are open.
    void look(const std::string& name, size_t before) const {
        if (!onlyLooks()) return;
        std::string ids;
        for (const SampleServer::Request& asked : std::span(server.requests).subspan(before))
            ids += ' ' + std::to_string(asked.id);
        std::printf("%s:%s |%s\n", name.c_str(), ids.c_str(), listOf(windows()).c_str());
    }

    void scoutMode(const Way& way, Report& report) {
        server.requests.clear();
        noteAnswers();
        if (!go(way, modes::Patience)) {
            std::printf("%s is closed today: %s\n", way.name.c_str(), stuck.c_str());
            return;
        }
        modes::goHome();
        for (const SampleServer::Request& asked : server.requests) add(report, "", asked.id);
        report.opensOnce = !go(way, Patience);
    }

    // Taps all buttons of a screen, and then the buttons that appear by that.
    void scoutScreen(const std::string& screen, bool hasFullBag, Report& report) {
        noteAnswers();
        const std::string bag(hasFullBag ? FullBag : "");
        if (hasFullBag) fillBag();
        if (!openScreen(screen)) return;
        std::vector<std::string> paths = buttonsOf(screen);
        std::set<std::string> met(paths.begin(), paths.end());
        const auto [first, last] = moments().equal_range(screen);
        for (auto moment = first; moment != last; ++moment) paths.push_back(':' + moment->second.name);
        for (const auto& [where, path] : longWays)
            if (where == screen) paths.push_back(path);

        int logins = server.count(Requests::LogInToGame);
        for (size_t next = 0; next < paths.size(); ++next) {
            const std::string path = paths[next];
            if (game->GetState() != StateMainCity) modes::goHome();
            if (!openScreen(screen) && !(modes::goHome() && openScreen(screen))) return;
            server.step();
            const size_t before = server.requests.size();
            tapButton(screen, path);
            if (server.count(Requests::LogInToGame) != logins) {  // the tap has logged the player out
                if (!go(throughLogin(), modes::Patience)) return;
                logins = server.count(Requests::LogInToGame);
                continue;
            }
            look(screen + '.' + bag + path, before);
            for (const SampleServer::Request& asked : std::span(server.requests).subspan(before))
                add(report, bag + path, asked.id);

            const std::string further = path + std::string(Then);
            for (const std::string& button : buttonsOf(screen))
                if (met.insert(button).second) paths.push_back(further + button);
            for (const std::string& window : windows()) {
                if (window == screen || alwaysOpen.contains(window)) continue;
                for (const std::string& button : buttonsOf(window))
                    if (ledger->claim(bag + window + '/' + button))
                        paths.push_back(further + window + '/' + button);
            }
        }
    }

    void scoutChance(const Chance& chance, const Way& way, Report& report) {
        noteAnswers();
        way.prepare();
        const size_t before = server.requests.size();
        go(way, modes::Patience);
        look(way.name, before);
        if (server.count(chance.request)) add(report, "", chance.request);
    }

    // --- Further copies, which the parent process starts

    // Tries what happens if the answer to a request is lost, late or doubled.
    void tryOut(const Way& way, uint16_t request, std::initializer_list<Answer> answers) {
        if (onlyLooks()) return;
        for (const Answer how : answers) {
            const auto note = std::make_shared<Shared<Note>>();
            const auto tell = [=](int status) {
                const std::string faults = (*note)->text;
                if (!status && faults.empty()) return;
                ADD_FAILURE() << way.name << ": " << request << ' ' << nameOf(how) << ": " << faults
                              << (status ? "ends with status " + std::to_string(status) : "");
            };
            waiting.push_front({[=, this] { playSpoilt(way, request, how, **note); }, tell});
        }
    }

    // Lets a first copy list its requests, and then tries the requests that are new. `wayBack` returns the
    // way to a request of the report.
    void explore(const std::string& name, const std::function<void(Report&)>& scout,
                 const std::function<Way(const Asked&)>& wayBack) {
        const auto report = std::make_shared<Shared<Report>>();
        const auto tryAll = [=, this](int status) {
            EXPECT_EQ(status, 0) << name;
            for (const Asked& asked : std::span((*report)->asked, (*report)->count)) {
                Way way = wayBack(asked);
                way.opensOnce |= (*report)->opensOnce;
                tryOnce(name, way, asked);
            }
        };
        waiting.push_back({[=] { scout(**report); }, tryAll});
    }
    void tryOnce(const std::string& name, const Way& way, const Asked& asked) {
        const Trial trial{triedInEachMode.contains(asked.request) ? name : "", asked.request};
        if (!asked.isAnswered)
            unanswered.emplace(trial, way);
        else if (tried.insert(trial).second)
            tryOut(way, asked.request, {Answer::Lost, Answer::Late, Answer::Twice});
    }
    // If the servers never answer a request, only its loss can be tried: there is no answer to delay or
    // double.
    void tryUnanswered() {
        for (const auto& [trial, way] : std::exchange(unanswered, {}))
            if (tried.insert(trial).second) tryOut(way, trial.second, {Answer::Lost});
        playAll();
    }
    void playAll() {
        // Only one copy at a time if all tests run, since these keep all cores busy.
        playWaiting(size_t(setting("LOST_COPIES", only ? 2 : 1)));
    }

    void exploreMode(const Way& way) {
        explore(
            way.name, [=, this](Report& report) { scoutMode(way, report); },
            [=](const Asked&) { return way; });
    }
    void exploreModes(bool evening) {
        for (const Way& way : waysToModes())
            if (way.evening == evening && isWanted(way.name)) exploreMode(way);
    }
    void exploreScreen(const std::string& screen) {
        for (const bool hasFullBag : {false, true})
            explore(
                screen, [=, this](Report& report) { scoutScreen(screen, hasFullBag, report); },
                [=, this](const Asked& asked) { return wayToButton(screen, asked.path, asked.request); });
    }
    void exploreChance(const Chance& chance) {
        const Way way = wayToChance(chance);
        explore(
            way.name, [=, this](Report& report) { scoutChance(chance, way, report); },
            [=](const Asked&) { return way; });
    }
    // Tries only a lost answer. Leaves out the copy of the game that lists requests first, which saves much
    // time.
    void lose(const Chance& chance) {
        tried.insert({"", chance.request});
        tryOut(wayToChance(chance), chance.request, {Answer::Lost});
    }

    void tryChances() {
        std::vector<Chance> chances = chancesAtHome();
        std::ranges::copy(chancesOnMaps(), std::back_inserter(chances));
        std::ranges::copy(chancesWithOthers(), std::back_inserter(chances));
        std::erase_if(chances, [&](const Chance& chance) {
            const bool isMeant =
                isWanted("chances") || isWanted(chance.screen) || isWanted(std::to_string(chance.request));
            return !isMeant || tried.contains({"", chance.request});
        });
        for (const Chance& chance : chances)
            if (only)
                exploreChance(chance);
            else
                lose(chance);
        playAll();
        if (!only) return;
        for (const Chance& chance : chances)
            EXPECT_TRUE(ledger->asked[chance.request]) << "nobody asks for " << chance.request;
    }

    // --- The report

    // Prints the requests that the servers know and no copy has sent, with the reasons, and those that were
    // sent but never answered.
    void tellWhatIsMissing() const {
        std::vector<uint16_t> never, refused;
        for (const uint16_t id : sample::requests())
            if (!ledger->asked[id] && !tried.contains({"", id}))
                never.push_back(id);
            else if (!ledger->answered[id])
                refused.push_back(id);
        const auto tell = [](const std::string& what, const auto& ids) {
            std::printf("%s:", what.c_str());
            for (const uint16_t id : ids) std::printf(" %d", id);
            std::printf("\n");
        };
        tell("asked for, but never answered, so only lost", refused);
        std::printf("%zu requests are never met\n", never.size());
        for (const auto& [needed, requests] : outOfReach) {
            std::vector<uint16_t> missing;
            std::ranges::copy_if(requests, std::back_inserter(missing),
                                 [&](uint16_t id) { return std::erase(never, id) > 0; });
            tell(std::string("  for want of ") + needed, missing);
        }
        tell("  and nobody has said why", never);
    }
    // Counts the battle report once, though each mode has tried it.
    size_t countTried() const {
        std::set<uint16_t> requests;
        for (const auto& [mode, request] : tried) requests.insert(request);
        return requests.size() - std::size(NeededByLogin);
    }

    // A request that needs no further try. If it is one of `triedInEachMode`, the text names the mode or
    // screen where it was tried; otherwise it is empty.
    using Trial = std::pair<std::string, uint16_t>;
    std::set<Trial> tried;
    std::map<Trial, Way> unanswered;  // requests for `tryUnanswered`
};

TEST_F(LostAnswers, leave_nobody_stuck) {
    takeAllTime();
    RemoteControl::keepQuiet();
    modes::goHome();
    modes::prepare();
    enrich();
    // The replay needs an earlier race, and the championship a saved line-up.
    if (wanted.contains("all"))
        for (const char* mode : {"race", "championship line-up"}) {
            go(wayToMode(mode), modes::Patience);
            modes::goHome();
        }

    constexpr bool evening = true;
    exploreModes(!evening);
    if (isWanted("login")) exploreMode(throughLogin());
    for (const std::string& screen : Screens::names())
        if (isWanted(screen) && !needSubject.contains(screen)) exploreScreen(screen);
    playAll();
    tryChances();
    tryUnanswered();

    skipHours(NoonTillEvening);
    exploreModes(evening);
    playAll();
    std::printf("%zu requests\n", countTried());
    if (isWanted("all")) tellWhatIsMissing();
}

}  // namespace
