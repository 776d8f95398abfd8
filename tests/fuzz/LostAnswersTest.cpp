// A server may say nothing, say it when nobody waits any more, or say it twice. Whatever the game asks for in a mode or
// on a screen, the player then comes home without a new login, no window opens that he hasn't asked for, and he can try
// again.
//
// A copy of the game goes each way once and tells what it has asked for; further copies go there while the answer is
// lost, late or doubled. The race is tried with every run, and LOST_ONLY=all, or the name of a mode or a screen, tries
// others; all of them take seven minutes. LOST_COPIES says how many play at once. He taps what each screen shows, and
// what comes after one tap. What needs a companion, a prize that waits or something typed isn't met.
#include <sys/mman.h>

#include <chrono>
#include <set>

#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Platform/Trial.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/Widgets/D_ListBox.h"
#include "tests/fuzz/CopiedGame.h"
#include "tests/fuzz/Dice.h"
#include "tools/sheet/Modes.h"
#include "tools/sheet/Samples.h"

namespace {

// What somebody has won, unpacked or sold is told to him, however late; and the last ones belong to other windows.
const std::set<std::string> comeByThemselves = {"GetRewardFrame",     "EmailGetGoodAllAlertFrame",
                                                "ItemInfoAlertFrame", "PetGetFrame",
                                                "MsgInfoFrame",       "ShadeFrame"};
// They aren't met without what they are for.
const std::set<std::string> opensForSomething = {"CleanHeroSetting"};
// Whoever has founded a room sits in it, and has to see that.
const std::set<uint16_t> opensLate = {2612, 2713};
// A gift of the day, and a friend who is asked for a race, count as done once the player has tapped. Should the
// servers never hear of it, they are there again at the next login. And who blocks a friend has done so, even if only
// half of it was heard.
const std::set<uint16_t> countAtOnce = {1037, 1221, 1718, 1823};
// What a battle has brought: each mode waits for it in a way of its own.
const std::set<uint16_t> eachModeWaits = {1019};

enum class Answer { Lost, Late, Twice };
constexpr const char* nameOf[] = {"lost", "late", "twice"};

constexpr int Anywhere = -1;

// From the town to where something is asked for.
struct Way {
    std::string name;
    std::vector<Mode::Step> steps;
    int state = Anywhere;    // where it ends
    int seconds = 0;         // of play there
    bool asksAgain = false;  // whenever he goes there
    bool opensOnce = false;  // also when every answer comes
    bool evening = false;    // open in the evening only
};

// What a copy has to tell.
struct Note {
    char text[600] = {};
    void say(const std::string& more) {
        const size_t length = std::strlen(text);
        std::snprintf(text + length, sizeof text - length, "%s; ", more.c_str());
    }
};
struct Asked {
    char path[200] = {};  // of the button, on a screen
    uint16_t request = 0;
};
struct Report {
    bool opensOnce = false;
    size_t count = 0;
    Asked asked[800];
    void add(const std::string& path, uint16_t request) {
        if (count == std::size(asked) || path.size() >= sizeof asked->path) return;
        std::strcpy(asked[count].path, path.c_str());
        asked[count++].request = request;
    }
};

template <class T>
struct Shared {
    Shared()
        : value(new (mmap(nullptr, sizeof(T), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0)) T) {
    }
    ~Shared() { munmap(value, sizeof(T)); }
    Shared(const Shared&) = delete;
    T* operator->() const { return value; }
    T* value;
};

struct LostAnswers : CopiedGame {
    // --- In a copy

    static constexpr int Patience = 1'200;  // frames: longer than any curtain or lock

    static std::set<std::string> windows() {
        std::set<std::string> shown;
        for (const std::string& name : Screens::names())
            if (Screens::isShown(name) && !comeByThemselves.contains(name)) shown.insert(name);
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
        const auto isThere = [&] { return modes::answer(), GameLogic::Instance()->GetState() == way.state; };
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

    // From now on he notes which requests have an answer. Nobody waits for the others.
    void listen() {
        constexpr uint16_t first = 1006, last = 7000;
        for (uint16_t id = first; id < last; ++id)
            server.answer(id, [this](const SampleServer::Request& asked) {
                const size_t before = server.account().outbox.size();
                sample::answerRequest(server.account(), messageOf(asked));
                if (server.account().outbox.size() > before) answered.insert(asked.id);
            });
    }
    static Message messageOf(const SampleServer::Request& asked) {
        return Message({reinterpret_cast<const uint8_t*>(asked.bytes.data()), asked.bytes.size()});
    }

    // From now on the first answer to this request goes wrong.
    void spoil(uint16_t request, Answer how) {
        server.answer(request, [this, how, done = false](const SampleServer::Request& asked) mutable {
            sample::Account& me = server.account();
            if (!done && how == Answer::Lost) return void(done = true);
            const size_t before = me.outbox.size();
            sample::answerRequest(me, messageOf(asked));
            if (std::exchange(done, true)) return;
            const std::vector<std::string> said(me.outbox.begin() + ptrdiff_t(before), me.outbox.end());
            if (how == Answer::Twice)
                return void(me.outbox.insert(me.outbox.end(), said.begin(), said.end()));
            me.outbox.resize(before);
            late = said;
        });
    }

    // What he has asked for last: whether the link fell silent, or something he did led out of the town.
    std::string lastBeforeLogin() const {
        constexpr int Told = 5;
        std::string ids;
        auto asked = std::ranges::find(server.requests.rbegin(), server.requests.rend(), uint16_t(503),
                                       &SampleServer::Request::id);
        for (int i = 0; i < Told && asked != server.requests.rend() && ++asked != server.requests.rend(); ++i)
            ids = ' ' + std::to_string(asked->id) + ids;
        return ids;
    }

    void suffer(const Way& way, uint16_t request, Answer how, Note& note) {
        const int logins = server.count(503), before = server.count(request);
        spoil(request, how);
        go(way, Patience);
        if (!modes::goHome()) note.say("no way home from " + whereabouts());
        if (server.count(request) == before) return;  // it takes what else the scout has done there
        Screens::foldPanels();
        const std::set<std::string> shown = windows();
        for (const std::string& message : std::exchange(late, {})) server.send(message);
        ::frames(90);
        std::set<std::string> opened;
        std::ranges::set_difference(windows(), shown, std::inserter(opened, opened.end()));
        if (opensLate.contains(request)) {
            if (!modes::goHome()) note.say("no second way home");
            return;
        }
        if (!opened.empty()) note.say("opens by itself:" + listOf(opened));
        if (game->GetState() != StateMainCity) note.say("leads to state " + std::to_string(game->GetState()));
        if (!modes::goHome()) note.say("no second way home");

        // Where nothing has happened on the other side, he can do the same again.
        const int asked = server.count(request);
        if (how == Answer::Lost) {
            if (!way.opensOnce && !go(way, Patience)) note.say("is closed from now on: " + stuck);
            for (int again = 0; again < 2 && way.asksAgain && server.count(request) == asked; ++again)
                go(way, Patience);
            if (way.asksAgain && server.count(request) == asked)
                note.say("never asks again in " + whereabouts());
        } else if (way.state != Anywhere && !go(wayTo("raid"), Patience)) {
            note.say("nobody can be raided any more");
        }
        if (server.count(503) != logins) note.say("needs a new login after" + lastBeforeLogin());
    }

    // --- On a screen

    static bool openScreen(const std::string& name) {
        FrameManager::Instance()->CloseAllFrame();
        ::frames(8);
        const auto sample = samples().find(name);
        sample == samples().end() ? Screens::get(name)->Show() : sample->second();
        ::frames(12);
        return Screens::isShown(name) && Screens::get(name)->layout();
    }

    static void collect(D_Canvas* canvas, const std::string& path, std::vector<std::string>& buttons) {
        for (engine::Node* child : std::vector(canvas->children())) {
            auto* control = dynamic_cast<D_Control*>(child);
            if (!control || control->GetName().empty() || !control->IsVisibleEx()) continue;
            const std::string name = path + control->GetName();
            if (control->IsTouchEnable()) buttons.push_back(name);
            if (auto* list = dynamic_cast<D_ListBox*>(control)) {
                if (list->Count()) collect(list->Data(0), name + ".0.", buttons);
            } else if (auto* inside = dynamic_cast<D_Canvas*>(control)) {
                collect(inside, name + '.', buttons);
            }
        }
    }

    static std::vector<std::string> buttonsOf(const std::string& screen) {
        std::vector<std::string> buttons;
        if (Screens::isShown(screen)) collect(Screens::get(screen)->layout()->GetRoot(), "", buttons);
        return buttons;
    }

    // And says yes to whatever is asked then. Some buttons are there after another one: "CanvasTab_2 > BuyBtn".
    static constexpr std::string_view Then = " > ";
    static void tapButton(const std::string& screen, const std::string& path) {
        if (const size_t first = path.find(Then); first != std::string::npos) {
            tapButton(screen, path.substr(0, first));
            return tapButton(screen, path.substr(first + Then.size()));
        }
        const auto press = [](const std::string& on, const std::string& what) {
            if (!Screens::isShown(on)) return;
            guide::press([&]() -> engine::Node* {
                D_Control* control = Trial::find(Screens::get(on)->layout()->GetRoot(), what);
                return control && control->IsVisibleEx() && control->IsTouchEnable() ? control : nullptr;
            })();
            ::frames(12);
        };
        press(screen, path);
        for (const char* question : {"AlertFrame", "PayAlertFrame"})
            press(question, "CanvasMain.SubMitCanvas");
    }

    Way wayTo(const std::string& screen, const std::string& path, uint16_t request) {
        constexpr int locked = 500;  // frames, until every lock has given up
        return {.name = screen + '.' + path,
                .steps = {[=] { return openScreen(screen); },
                          [=] { return tapButton(screen, path), ::frames(locked), true; }},
                .asksAgain = !countAtOnce.contains(request)};
    }

    void note(Report& report, const std::string& path, uint16_t request) const {
        if (answered.contains(request)) report.add(path, request);
    }

    void tapAll(const std::string& screen, Report& report) {
        listen();
        if (!openScreen(screen)) return;
        std::vector<std::string> paths = buttonsOf(screen);
        std::set<std::string> met(paths.begin(), paths.end());
        const int logins = server.count(503);
        for (size_t next = 0; next < paths.size(); ++next) {
            const std::string path = paths[next];
            if (game->GetState() != StateMainCity) modes::goHome();
            if (!openScreen(screen)) return;
            server.step();
            const size_t before = server.requests.size();
            tapButton(screen, path);
            if (server.count(503) != logins) return;  // he has left the game
            for (size_t i = before; i < server.requests.size(); ++i)
                note(report, path, server.requests[i].id);
            if (path.find(Then) != std::string::npos) continue;
            for (const std::string& button : buttonsOf(screen))
                if (met.insert(button).second) paths.push_back(path + std::string(Then) + button);
        }
    }

    // --- In its parent

    static std::vector<Way> ways() {
        std::vector<Way> ways;
        for (const Mode& mode : modes::all())
            ways.push_back({mode.name, mode.way, mode.state, mode.seconds, false, false, mode.evening});
        return ways;
    }

    static Way wayTo(const std::string& mode) {
        const std::vector<Way> all = ways();
        return *std::ranges::find(all, mode, &Way::name);
    }

    // One copy that waits for an answer which goes wrong.
    struct Sufferer {
        Way way;
        uint16_t request;
        Answer how;
        std::shared_ptr<Shared<Note>> note;
        std::string writes;
    };

    template <class Act>
    pid_t start(const std::string& writes, Act act) {
        prepareCopy();
        constexpr unsigned longest = 200;  // seconds
        return startCopy(longest, [&] {
            beginCopy(writes);
            act();
            _exit(0);
        });
    }

    void endOne() {
        int status = 0;
        const auto ended = running.extract(wait(&status));
        if (!ended) return;
        const auto& [way, request, how, note, writes] = ended.mapped();
        std::filesystem::remove_all(writes);
        const std::string told = (*note)->text;
        if (status || !told.empty())
            ADD_FAILURE() << way.name << ": " << request << ' ' << nameOf[int(how)] << ": " << told
                          << (status ? "ends with status " + std::to_string(status) : "");
    }

    void tryOut(const Way& way, uint16_t request) {
        static const auto most = size_t(setting("LOST_COPIES", 2));
        for (const Answer how : {Answer::Lost, Answer::Late, Answer::Twice}) {
            if (running.size() >= most) endOne();
            const Sufferer one{way, request, how, std::make_shared<Shared<Note>>(),
                               folder.string() + "-copy" + std::to_string(++copies)};
            running[start(one.writes, [&] { suffer(way, request, how, *one.note->value); })] = one;
        }
    }

    // What is asked for there, and hasn't been tried yet.
    void explore(const std::string& name, const std::function<void(Report&)>& scout,
                 const std::function<Way(const std::string& path, uint16_t request)>& way) {
        const Shared<Report> report;
        const std::string writes = folder.string() + "-scout";
        int status = 0;
        waitpid(start(writes, [&] { scout(*report.value); }), &status, 0);
        std::filesystem::remove_all(writes);
        EXPECT_EQ(status, 0) << name;
        for (size_t i = 0; i < report->count; ++i)
            if (const auto& [path, request] = report->asked[i];
                tried.emplace(eachModeWaits.contains(request) ? name : "", request).second) {
                Way there = way(path, request);
                there.opensOnce = report->opensOnce;
                tryOut(there, request);
            }
    }
    void explore(const Way& way) {
        explore(
            way.name,
            [&](Report& report) {
                server.requests.clear();
                listen();
                if (!go(way, modes::Patience))
                    return std::printf("%s is closed today: %s\n", way.name.c_str(), stuck.c_str()), void();
                modes::goHome();
                for (const auto& request : server.requests) note(report, "", request.id);
                report.opensOnce = !go(way, Patience);
            },
            [&](const std::string&, uint16_t) { return way; });
    }
    void explore(const std::string& screen) {
        explore(
            screen, [&](Report& report) { tapAll(screen, report); },
            [&](const std::string& path, uint16_t request) { return wayTo(screen, path, request); });
    }

    std::vector<std::string> late;
    std::string stuck;                          // where he was when he didn't get on
    std::set<uint16_t> answered;                // requests
    // By the mode, if each has a way of its own. Without the first ones he isn't there at all.
    std::set<std::pair<std::string, uint16_t>> tried{{"", 503}, {"", 1003}, {"", 1005}};
    std::map<pid_t, Sufferer> running;
    int copies = 0;
};

TEST_F(LostAnswers, leave_nobody_stuck) {
    takeAllTime();
    Trial::keepQuiet();
    modes::goHome();
    modes::prepare();
    const char* named = std::getenv("LOST_ONLY");
    const std::set<std::string> only = named ? std::set<std::string>{named} : std::set<std::string>{"race"};
    const auto isWanted = [&](const std::string& name) {
        return only.contains("all") || only.contains(name);
    };
    // A replay and a championship need something to have happened before.
    for (const char* first : {"race", "championship line-up"})
        if (only.contains("all")) go(wayTo(first), modes::Patience), modes::goHome();
    const auto exploreModes = [&](bool evening) {
        for (const Way& way : ways())
            if (way.evening == evening && isWanted(way.name)) explore(way);
    };
    exploreModes(false);
    for (const std::string& screen : Screens::names())
        if (isWanted(screen) && !opensForSomething.contains(screen)) explore(screen);
    while (!running.empty()) endOne();
    constexpr double sevenHours = 25'200'000;
    engine::Time::step(sevenHours);
    enterMainCity();
    modes::goHome();
    modes::prepare();
    exploreModes(true);
    while (!running.empty()) endOne();
    std::printf("%zu requests\n", tried.size());
}

}  // namespace
