// The answer to a request may be lost, late or doubled. The player can then still return to the town without
// a new login, no window opens unexpectedly, and he can try again. LostWays.cpp lists the exceptions.
//
// A first copy of the game plays each mode or taps all buttons of a screen, and lists its requests. For each
// request further copies do the same while its answer is lost, late or doubled. Without settings the test
// tries the race, and loses the answers to all requests in `chancesAtHome` and `chancesOutside`.
// LOST_ONLY=chances, or the number of a request, also delays and doubles those answers, which takes two
// minutes. The name of a mode or a screen tries only that one. LOST_ONLY=all tries everything, in half an
// hour, and at the end prints the requests that were never sent, and what they need. LOST_COPIES sets how
// many copies run at once. LOST_LOOK=1 only prints the requests of each tap. The copies type into empty
// fields, tap all buttons of a screen, then those that appear, and repeat it with a full bag.
#include <chrono>
#include <deque>
#include <set>
#include <span>

#include "Classes/Data/GearTables.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Platform/RemoteControl.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/FrameManager.h"
#include "server/Bag.h"
#include "server/Feature.h"
#include "server/Purse.h"
#include "tests/fuzz/CopiedGame.h"
#include "tests/fuzz/Dice.h"
#include "tests/fuzz/LostLedger.h"
#include "tests/fuzz/LostWays.h"
#include "tests/fuzz/TapWalk.h"
#include "tools/sheet/Modes.h"

using namespace lost;
using namespace taps;

namespace {

enum class Answer { Lost, Late, Twice };
const char* nameOf(Answer how) {
    switch (how) {
        case Answer::Lost: return "lost";
        case Answer::Late: return "late";
        case Answer::Twice: return "twice";
    }
    return "";
}

constexpr int Anywhere = -1;

// How a player gets from the town to the place where requests are sent.
struct Way {
    std::string name;
    std::vector<Mode::Step> steps;
    int state = Anywhere;              // the game state at the end
    int seconds = 0;                   // how long to play there
    bool asksAgain = false;            // each visit sends the request again
    bool opensOnce = false;            // true: a second visit may fail, even if no answer was lost
    bool evening = false;              // open only in the evening
    bool logsIn = false;               // contains a login, which would count as a fault otherwise
    std::function<void()> first = {};  // prepares the account, once
};

// These aren't tried, since every login needs them.
constexpr uint16_t NeededByLogin[] = {Requests::LogInToGame, Requests::KeepAlive, Requests::TellLanguage};

struct LostAnswers : CopiedGame {
    LostAnswers() {
        for (const uint16_t request : NeededByLogin) tried.insert({"", request});
    }

    // --- In a copy

    static constexpr int Patience = 1'200;  // frames: longer than any loading screen or lock

    static std::set<std::string> windows() {
        std::set<std::string> shown;
        for (const std::string& name : Screens::names())
            if (Screens::isShown(name) && !mayOpenUnasked.contains(name)) shown.insert(name);
        return shown;
    }
    static std::string listOf(const std::set<std::string>& names) {
        std::string list;
        for (const std::string& name : names) list += ' ' + name;
        return list;
    }

    static std::string whereabouts() {
        return "state " + std::to_string(GameLogic::Instance()->GetState()) + listOf(windows());
    }

    bool go(const Way& way, int patience) {
        for (size_t step = 0; step < way.steps.size(); ++step) {
            ::frames(10);
            if (::until(way.steps[step], patience)) continue;
            stuck = "step " + std::to_string(step) + ", " + whereabouts();
            return false;
        }
        const auto isThere = [&] { return modes::hasReached(way.state); };
        if (way.state != Anywhere && !::until(isThere, patience)) {
            stuck = whereabouts();
            return false;
        }
        for (int second = 0; second < way.seconds; ++second) {
            modes::deploy();
            ::frames(30);
        }
        return true;
    }

    // From now on, notes which requests the servers answer. Unanswered ones can't be late or doubled.
    void listen() {
        constexpr uint16_t firstId = 1000, endOfIds = 7000;
        const auto belongsToLogin = [](uint16_t id) { return id >= 1001 && id <= Requests::TellLanguage; };
        for (uint16_t id = firstId; id < endOfIds; ++id) {
            if (belongsToLogin(id)) continue;
            server.answer(id, [this](const SampleServer::Request& asked) {
                const size_t before = server.account().outbox.size();
                sample::answerRequest(server.account(), messageOf(asked));
                ledger->asked[asked.id] = true;
                if (server.account().outbox.size() <= before) return;
                answered.insert(asked.id);
                ledger->answered[asked.id] = true;
            });
        }
    }
    static Message messageOf(const SampleServer::Request& asked) {
        return Message({reinterpret_cast<const uint8_t*>(asked.bytes.data()), asked.bytes.size()});
    }

    // From now on, the first answer to this request is lost, late or doubled.
    void spoil(uint16_t request, Answer how) {
        server.answer(request, [this, how, done = false](const SampleServer::Request& asked) mutable {
            sample::Account& me = server.account();
            const bool isFirst = !std::exchange(done, true);
            if (isFirst && how == Answer::Lost) return;
            const size_t before = me.outbox.size();
            sample::answerRequest(me, messageOf(asked));
            if (!isFirst) return;
            const std::vector<std::string> answers(me.outbox.begin() + ptrdiff_t(before), me.outbox.end());
            if (how == Answer::Twice) {
                me.outbox.insert(me.outbox.end(), answers.begin(), answers.end());
            } else {
                me.outbox.resize(before);
                late = answers;
            }
        });
    }

    // Returns the last requests before a login, to find out whether the connection was silent or a tap has
    // left the town.
    std::string lastBeforeLogin() const {
        constexpr int most = 5;
        std::string ids;
        auto asked = std::ranges::find(server.requests.rbegin(), server.requests.rend(),
                                       uint16_t(Requests::LogInToGame), &SampleServer::Request::id);
        for (int i = 0; i < most && asked != server.requests.rend() && ++asked != server.requests.rend(); ++i)
            ids = ' ' + std::to_string(asked->id) + ids;
        return ids;
    }

    // Sends the answers that were held back. Returns the windows that open then.
    std::set<std::string> openedByLateAnswers() {
        Screens::foldPanels();
        const std::set<std::string> shown = windows();
        for (const std::string& message : std::exchange(late, {})) server.send(message);
        ::frames(90);
        std::set<std::string> opened;
        std::ranges::set_difference(windows(), shown, std::inserter(opened, opened.end()));
        return opened;
    }

    // Sends a request again that the servers never handled. Notes if the player can't do that.
    void sendAgain(const Way& way, uint16_t request, Note& note) {
        const int before = server.count(request);
        const auto wasSent = [&] { return server.count(request) > before; };
        if (!way.opensOnce && !go(way, Patience)) note.say("is closed from now on: " + stuck);
        if (!way.asksAgain) return;
        for (int again = 0; again < 2 && !wasSent(); ++again) go(way, Patience);
        if (!wasSent()) note.say("never asks again in " + whereabouts());
    }

    // Plays while the first answer to the request is lost, late or doubled. Notes what a player could complain
    // about.
    void playSpoilt(const Way& way, uint16_t request, Answer how, Note& note) {
        if (way.first) way.first();
        const int logins = server.count(Requests::LogInToGame), before = server.count(request);
        spoil(request, how);
        go(way, Patience);
        if (!modes::goHome()) note.say("no way home from " + whereabouts());
        if (server.count(request) == before) {
            if (way.first) note.say("nobody has asked");
            return;  // the request needs something that the first copy has done before
        }
        const std::set<std::string> opened = openedByLateAnswers();
        const bool mayOpen = mayOpenLate.contains(request);
        if (!mayOpen && !opened.empty()) note.say("opens by itself:" + listOf(opened));
        if (!mayOpen && game->GetState() != StateMainCity)
            note.say("leads to state " + std::to_string(game->GetState()));
        if (!modes::goHome()) note.say("no second way home");
        if (mayOpen) return;

        if (how == Answer::Lost)
            sendAgain(way, request, note);
        else if (way.state != Anywhere && !go(wayTo("raid"), Patience))
            note.say("nobody can be raided any more");
        if (server.count(Requests::LogInToGame) != logins && !way.logsIn)
            note.say("needs a new login after" + lastBeforeLogin());
    }

    // --- On a screen

    // Fills the bag with some of every item, since many buttons need items. From now on, work in the town may
    // take up to an hour, so that it can be sped up.
    static constexpr std::string_view FullBag = ":full bag > ";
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

    // Taps, and waits until the game lets the player send a request again.
    static Mode::Step tapAndWait(const std::string& screen, const std::string& taps) {
        return [=] {
            constexpr int locked = 500;  // frames
            tapButton(screen, taps);
            ::frames(locked);
            return true;
        };
    }
    Way wayTo(const std::string& screen, const std::string& path, uint16_t request) {
        const bool isFull = path.starts_with(FullBag);
        // After a confirmed question the same can't be done twice, such as leaving a guild.
        const bool endsSomething = path.find("ExitFrame/") != std::string::npos;
        const std::string taps = isFull ? path.substr(FullBag.size()) : path;
        return {.name = screen + '.' + path,
                .steps = {[=, this] {
                              if (isFull) fillBag();
                              return openScreen(screen);
                          },
                          tapAndWait(screen, taps)},
                .asksAgain = !doneWithoutAnswer.contains(request) && !taskMayBeGone.contains(request) &&
                             !endsSomething,
                .opensOnce = taskMayBeGone.contains(request)};
    }

    Way wayTo(const Chance& chance) {
        return {.name = chance.screen + '.' + chance.taps,
                .steps = {[=] {
                              if (!chance.open) return openScreen(chance.screen);
                              FrameManager::Instance()->CloseAllFrame();
                              chance.open();
                              ::frames(12);
                              return true;
                          },
                          tapAndWait(chance.screen, chance.taps)},
                .asksAgain = chance.asksAgain && !taskMayBeGone.contains(chance.request),
                .opensOnce = taskMayBeGone.contains(chance.request),
                .first = [=, this] {
                    sample::longestWait = sample::Hour;
                    if (chance.first) chance.first(server.account());
                    if (chance.needsLogin) {
                        go(throughLogin(), modes::Patience);
                        modes::goHome();
                    }
                    frame(10);
                }};
    }

    std::string sentSince(size_t before) const {
        std::string ids;
        for (size_t i = before; i < server.requests.size(); ++i)
            ids += ' ' + std::to_string(server.requests[i].id);
        return ids;
    }
    static bool onlyLooks() { return setting("LOST_LOOK", 0); }

    void note(Report& report, const std::string& path, uint16_t request) const {
        report.add(path, request, answered.contains(request));
    }

    void tapAll(const std::string& screen, bool hasFullBag, Report& report) {
        listen();
        const std::string before(hasFullBag ? FullBag : "");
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
            const size_t known = server.requests.size();
            tapButton(screen, path);
            if (server.count(Requests::LogInToGame) != logins) {  // the tap has logged the player out
                if (!go(throughLogin(), modes::Patience)) return;
                logins = server.count(Requests::LogInToGame);
                continue;
            }
            if (onlyLooks())
                std::printf("%s.%s:%s |%s\n", screen.c_str(), (before + path).c_str(),
                            sentSince(known).c_str(), listOf(windows()).c_str());
            for (size_t i = known; i < server.requests.size(); ++i)
                note(report, before + path, server.requests[i].id);
            const std::string further = path + std::string(Then);
            for (const std::string& button : buttonsOf(screen))
                if (met.insert(button).second) paths.push_back(further + button);
            for (const std::string& window : windows()) {
                if (window == screen || alwaysOpen.contains(window)) continue;
                for (const std::string& button : buttonsOf(window))
                    if (ledger->isNew(before + window + '/' + button))
                        paths.push_back(further + window + '/' + button);
            }
        }
    }

    // --- In the parent process

    static std::vector<Way> ways() {
        std::vector<Way> ways;
        for (const Mode& mode : modes::all())
            ways.push_back({.name = mode.name,
                            .steps = mode.way,
                            .state = mode.state,
                            .seconds = mode.seconds,
                            .evening = mode.evening});
        return ways;
    }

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

    static Way wayTo(const std::string& mode) {
        const std::vector<Way> all = ways();
        return *std::ranges::find(all, mode, &Way::name);
    }

    // What a copy does, and how its parent handles the end.
    struct Copy {
        std::function<void()> act;
        std::function<void(int status)> ended;
        std::string writes = {};
    };

    void begin(Copy copy) {
        copy.writes = folder.string() + "-copy" + std::to_string(++copies);
        prepareCopy();
        constexpr unsigned longest = 900;  // seconds
        const pid_t child = startCopy(longest, [&] {
            beginCopy(copy.writes);
            copy.act();
            std::fflush(stdout);
            _exit(0);
        });
        running[child] = std::move(copy);
    }
    void endOne() {
        int status = 0;
        const auto ended = running.extract(wait(&status));
        if (!ended) return;
        std::filesystem::remove_all(ended.mapped().writes);
        ended.mapped().ended(status);
    }
    // Runs all waiting copies, and those that they lead to.
    void playOn() {
        // Only one copy at a time if all tests run, since these keep all cores busy.
        const auto most = size_t(setting("LOST_COPIES", std::getenv("LOST_ONLY") ? 2 : 1));
        while (!waiting.empty() || !running.empty()) {
            if (waiting.empty() || running.size() >= most) {
                endOne();
                continue;
            }
            begin(std::move(waiting.front()));
            waiting.pop_front();
        }
    }

    void tryOut(const Way& way, uint16_t request, std::initializer_list<Answer> answers) {
        if (onlyLooks()) return;
        for (const Answer how : answers) {
            const auto note = std::make_shared<Shared<Note>>();
            waiting.push_front({[=, this] { playSpoilt(way, request, how, *note->value); },
                                [=](int status) {
                                    const std::string told = (*note)->text;
                                    if (status || !told.empty())
                                        ADD_FAILURE()
                                            << way.name << ": " << request << ' ' << nameOf(how) << ": "
                                            << told
                                            << (status ? "ends with status " + std::to_string(status) : "");
                                }});
        }
    }

    // Gives the player plenty of the currencies that screens ask for.
    void enrich() {
        constexpr int much = 50'000;
        for (sample::Money kind :
             {sample::Ribbons, sample::Sparks, sample::Keepsakes, sample::GuildWealth, sample::Thanks,
              sample::BlueInk, sample::Receipts, sample::RedInk, sample::GuildPoints})
            sample::earn(server.account(), kind, much);
        frame(10);
    }

    // Lets a first copy list its requests, then tries those that are new.
    void explore(const std::string& name, const std::function<void(Report&)>& scout,
                 const std::function<Way(const std::string& path, uint16_t request)>& way) {
        const auto report = std::make_shared<Shared<Report>>();
        waiting.push_back({[=] { scout(*report->value); },
                           [=, this](int status) {
                               EXPECT_EQ(status, 0) << name;
                               for (const Asked& asked : std::span((*report)->asked, (*report)->count)) {
                                   Way there = way(asked.path, asked.request);
                                   there.opensOnce |= (*report)->opensOnce;
                                   tryOnce(name, there, asked);
                               }
                           }});
    }
    void tryOnce(const std::string& name, const Way& there, const Asked& asked) {
        const std::pair known{triedInEachMode.contains(asked.request) ? name : "", asked.request};
        if (!asked.isAnswered)
            unheard.emplace(known, there);
        else if (tried.insert(known).second)
            tryOut(there, asked.request, {Answer::Lost, Answer::Late, Answer::Twice});
    }
    // Requests that the servers never answered: only their loss can be tried, since there is no answer to
    // delay or double.
    void tryUnheard() {
        for (const auto& [known, there] : std::exchange(unheard, {}))
            if (tried.insert(known).second) tryOut(there, known.second, {Answer::Lost});
        playOn();
    }
    void explore(const Way& way) {
        explore(
            way.name,
            [=, this](Report& report) {
                server.requests.clear();
                listen();
                if (!go(way, modes::Patience)) {
                    std::printf("%s is closed today: %s\n", way.name.c_str(), stuck.c_str());
                    return;
                }
                modes::goHome();
                for (const auto& request : server.requests) note(report, "", request.id);
                report.opensOnce = !go(way, Patience);
            },
            [=](const std::string&, uint16_t) { return way; });
    }
    void explore(const std::string& screen) {
        for (const bool hasFullBag : {false, true})
            explore(
                screen, [=, this](Report& report) { tapAll(screen, hasFullBag, report); },
                [=, this](const std::string& path, uint16_t request) {
                    return wayTo(screen, path, request);
                });
    }

    void explore(const Chance& chance) {
        const Way way = wayTo(chance);
        explore(
            way.name,
            [=, this](Report& report) {
                listen();
                way.first();
                const size_t known = server.requests.size();
                go(way, modes::Patience);
                if (onlyLooks())
                    std::printf("%s:%s |%s\n", way.name.c_str(), sentSince(known).c_str(),
                                listOf(windows()).c_str());
                if (server.count(chance.request)) note(report, "", chance.request);
            },
            [=](const std::string&, uint16_t) { return way; });
    }

    // Tries only a lost answer, without a first copy, which saves much time.
    void lose(const Chance& chance) {
        tried.insert({"", chance.request});
        tryOut(wayTo(chance), chance.request, {Answer::Lost});
    }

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

    const Shared<Ledger> ledger;
    std::vector<std::string> late;  // the answers that `spoil` holds back
    std::string stuck;              // where `go` has failed
    std::set<uint16_t> answered;    // requests that the servers have answered
    // Requests that need no further try. Those of `triedInEachMode` are listed with the name of the mode or
    // screen where they were tried, all others with "".
    std::set<std::pair<std::string, uint16_t>> tried;
    std::map<std::pair<std::string, uint16_t>, Way> unheard;  // see `tryUnheard`; keys as in `tried`
    std::deque<Copy> waiting;
    std::map<pid_t, Copy> running;
    int copies = 0;
};

TEST_F(LostAnswers, leave_nobody_stuck) {
    takeAllTime();
    RemoteControl::keepQuiet();
    modes::goHome();
    modes::prepare();
    enrich();
    const char* named = std::getenv("LOST_ONLY");
    std::set<std::string> only{named ? named : "race"};
    // Some of these requests can't be sent at night and on Sundays.
    if (!named && !std::getenv("TEST_TIME")) only.insert("chances");
    const auto isWanted = [&](const std::string& name) {
        return only.contains("all") || only.contains(name);
    };
    // The replay needs an earlier race, and the championship a saved line-up.
    if (only.contains("all"))
        for (const char* mode : {"race", "championship line-up"}) {
            go(wayTo(mode), modes::Patience);
            modes::goHome();
        }
    const auto exploreModes = [&](bool evening) {
        for (const Way& way : ways())
            if (way.evening == evening && isWanted(way.name)) explore(way);
    };
    exploreModes(false);
    if (isWanted("login")) explore(throughLogin());
    for (const std::string& screen : Screens::names())
        if (isWanted(screen) && !needSubject.contains(screen)) explore(screen);
    playOn();
    std::vector<Chance> chances = chancesAtHome();
    std::ranges::copy(chancesOutside(), std::back_inserter(chances));
    std::erase_if(chances, [&](const Chance& chance) {
        return tried.contains({"", chance.request}) ||
               !(isWanted("chances") || isWanted(chance.screen) || isWanted(std::to_string(chance.request)));
    });
    for (const Chance& chance : chances) named ? explore(chance) : lose(chance);
    playOn();
    for (const Chance& chance : chances)
        EXPECT_TRUE(!named || ledger->asked[chance.request]) << "nobody asks for " << chance.request;
    tryUnheard();
    constexpr double noonTillEvening = 7;  // hours
    engine::Time::step(noonTillEvening * sample::ms(sample::Hour));
    enterMainCity();
    modes::goHome();
    modes::prepare();
    exploreModes(true);
    playOn();
    // Counts the battle report once, though each mode has tried it.
    std::set<uint16_t> lost;
    for (const auto& [mode, request] : tried) lost.insert(request);
    std::printf("%zu requests\n", lost.size() - std::size(NeededByLogin));
    if (isWanted("all")) tellWhatIsMissing();
}

}  // namespace
