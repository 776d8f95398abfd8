#include "tests/fuzz/SpoiltGame.h"

#include <algorithm>
#include <iterator>
#include <ranges>
#include <utility>

#include "Classes/Platform/base/Screens.h"
#include "server/Feature.h"
#include "tests/fuzz/LostWays.h"
#include "tests/support/Frame.h"
#include "tools/sheet/Play.h"

namespace lost {

const char* nameOf(Answer how) {
    switch (how) {
        case Answer::Lost: return "lost";
        case Answer::Late: return "late";
        case Answer::Twice: return "twice";
    }
    return "";
}

// --- Ways

std::vector<Way> waysToModes() {
    std::vector<Way> ways;
    for (const Mode& mode : modes::all())
        ways.push_back({.name = mode.name,
                        .steps = mode.way,
                        .state = mode.state,
                        .seconds = mode.seconds,
                        .evening = mode.evening});
    return ways;
}

Way wayToMode(const std::string& name) {
    const std::vector<Way> all = waysToModes();
    return *std::ranges::find(all, name, &Way::name);
}

bool SpoiltGame::go(const Way& way, int patience) {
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
        ::frames(FramesASecond);
    }
    return true;
}

// --- What the player sees

std::set<std::string> SpoiltGame::windows() {
    std::set<std::string> shown;
    for (const std::string& name : Screens::names())
        if (Screens::isShown(name) && !mayOpenUnasked.contains(name)) shown.insert(name);
    return shown;
}

std::string SpoiltGame::listOf(const std::set<std::string>& names) {
    std::string list;
    for (const std::string& name : names) list += ' ' + name;
    return list;
}

std::string SpoiltGame::whereabouts() {
    return "state " + std::to_string(GameLogic::Instance()->GetState()) + listOf(windows());
}

// --- Answers

void SpoiltGame::noteAnswers() {
    constexpr uint16_t firstId = 1000, endOfIds = 7000;
    const auto belongsToLogin = [](uint16_t id) { return id > firstId && id <= Requests::TellLanguage; };
    for (uint16_t id = firstId; id < endOfIds; ++id) {
        if (belongsToLogin(id)) continue;
        server.answer(id, [this](const SampleServer::Request& asked) {
            const size_t before = server.account().outbox.size();
            sample::answerRequest(server.account(), messageOf(asked.bytes));
            ledger->asked[asked.id] = true;
            if (server.account().outbox.size() <= before) return;
            answered.insert(asked.id);
            ledger->answered[asked.id] = true;
        });
    }
}

// From now on, the first answer to this request is lost, late or doubled.
void SpoiltGame::spoil(uint16_t request, Answer how) {
    server.answer(request, [this, how, isFirst = true](const SampleServer::Request& asked) mutable {
        sample::Account& me = server.account();
        const bool isSpoilt = std::exchange(isFirst, false);
        if (isSpoilt && how == Answer::Lost) return;
        const size_t before = me.outbox.size();
        sample::answerRequest(me, messageOf(asked.bytes));
        if (!isSpoilt) return;
        const std::vector<std::string> answers(me.outbox.begin() + ptrdiff_t(before), me.outbox.end());
        if (how == Answer::Twice) {
            me.outbox.insert(me.outbox.end(), answers.begin(), answers.end());
        } else {
            me.outbox.resize(before);
            m_late = answers;
        }
    });
}

// Sends the answers that were held back. Returns the windows that open then.
std::set<std::string> SpoiltGame::openedByLateAnswers() {
    Screens::foldPanels();
    const std::set<std::string> shown = windows();
    for (const std::string& message : std::exchange(m_late, {})) server.send(message);
    ::frames(3 * FramesASecond);
    std::set<std::string> opened;
    std::ranges::set_difference(windows(), shown, std::inserter(opened, opened.end()));
    return opened;
}

// --- What a player could complain about

// The servers have never handled this request: tries to send it again. Notes if the player can't do that.
void SpoiltGame::sendAgain(const Way& way, uint16_t request, Note& note) {
    const int before = server.count(request);
    const auto wasSent = [&] { return server.count(request) > before; };
    if (!way.opensOnce && !go(way, Patience)) note.say("is closed from now on: " + stuck);
    if (!way.asksAgain) return;
    for (int visit = 0; visit < 2 && !wasSent(); ++visit) go(way, Patience);
    if (!wasSent()) note.say("never asks again in " + whereabouts());
}

// Returns the last requests before the latest login, to find out whether the connection was silent or a tap
// has left the town.
std::string SpoiltGame::lastBeforeLogin() const {
    constexpr int most = 5;
    const auto newestFirst = std::views::reverse(server.requests);
    const auto login =
        std::ranges::find(newestFirst, uint16_t(Requests::LogInToGame), &SampleServer::Request::id);
    std::string ids;
    for (const SampleServer::Request& asked :
         std::ranges::subrange(login, newestFirst.end()) | std::views::drop(1) | std::views::take(most))
        ids = ' ' + std::to_string(asked.id) + ids;
    return ids;
}

void SpoiltGame::playSpoilt(const Way& way, uint16_t request, Answer how, Note& note) {
    if (way.prepare) way.prepare();
    const int logins = server.count(Requests::LogInToGame), before = server.count(request);
    spoil(request, how);
    go(way, Patience);
    if (!modes::goHome()) note.say("no way home from " + whereabouts());
    if (server.count(request) == before) {
        if (way.prepare) note.say("nobody has asked");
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
    else if (way.state != Anywhere && !go(wayToMode("raid"), Patience))
        note.say("nobody can be raided any more");
    if (server.count(Requests::LogInToGame) != logins && !way.logsIn)
        note.say("needs a new login after" + lastBeforeLogin());
}

}  // namespace lost
