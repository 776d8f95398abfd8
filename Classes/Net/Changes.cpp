#include "Classes/Net/Changes.h"

#include <algorithm>
#include <map>
#include <string>
#include <utility>

#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/base/NetHooks.h"
#include "engine/base/Thumb.h"
#include "engine/base/Time.h"

int g_changes = 0;

namespace {

constexpr double Patience = 5;   // seconds until a request without an answer may be sent again
constexpr double LateAfter = 2;  // seconds until its answer is late

// Whether requests wait in the queue until a lost connection is resumed.
bool isLinkLost() { return g_GameSrvConnetState == LinkLost || g_GameSrvConnetState == LinkConnecting; }

// A request that waits for its answer, or was answered only just now.
struct Awaited {
    int number;             // `g_changes` just after it was sent
    uint16_t answers[2];    // numbers of the messages that can answer it
    double sent;            // in milliseconds of `Time::now`
    double lastTry = sent;  // when the player last tried to send an equal request
    bool isAnswered = false;

    bool isOver() const {
        const double now = engine::Time::now();
        if (isAnswered) return now - lastTry >= 1000 * engine::DoubleTap;
        return !isLinkLost() && !netHooks().isSilent() && now - sent >= 1000 * Patience;
    }
};
std::map<std::string, Awaited>& awaited() {  // by content; if the change is `alone`, by number
    static std::map<std::string, Awaited> all;
    return all;
}
bool isHandlingAnswer = false;

std::string contentOf(const MsgHead& request) {
    std::string content(reinterpret_cast<const char*>(&request), request.length);
    return content.erase(sizeof request, sizeof(MSG_REQUEST_PLAIN::sequence));  // differs each time
}

}  // namespace

bool awaitChange(const MsgHead& request, Change change) {
    const std::string content = change.alone ? std::to_string(request.id) : contentOf(request);
    std::erase_if(awaited(), [&](const auto& one) {
        // While a handler reads the answer to a request, it may send the same request again.
        const bool isRepeated = isHandlingAnswer && one.second.isAnswered && one.first == content;
        return one.second.isOver() || isRepeated;
    });
    const double now = engine::Time::now();
    const auto [equal, isNew] = awaited().try_emplace(
        content,
        Awaited{.number = g_changes + 1, .answers = {uint16_t(request.id + 1), change.answer}, .sent = now});
    equal->second.lastTry = now;
    g_changes += isNew;
    return isNew;
}

void handleAnswer(uint16_t message, const std::function<void()>& handler) {
    // Requests are answered in their order, so that the answer belongs to the oldest of several purchases. The
    // second possible answer can also be news for all of them.
    Awaited* oldest = nullptr;
    for (auto& [content, one] : awaited()) {
        one.isAnswered |= message == one.answers[1];
        const bool waits = message == one.answers[0] && !one.isAnswered && !one.isOver();
        if (waits && (!oldest || one.number < oldest->number)) oldest = &one;
    }
    if (oldest) oldest->isAnswered = true;
    const bool before = std::exchange(isHandlingAnswer, true);
    handler();
    isHandlingAnswer = before;
}

bool isUnanswered(int change) {
    return std::ranges::any_of(awaited(), [=](const auto& entry) {
        const Awaited& one = entry.second;
        return one.number == change && !one.isAnswered && !one.isOver();
    });
}

bool isAnswerLate(double asked) {
    const double late = engine::Time::now() - 1000 * LateAfter;
    return std::ranges::any_of(awaited(), [=](const auto& entry) {
        const Awaited& one = entry.second;
        return !one.isAnswered && one.sent > asked && one.sent <= late;
    });
}

void forgetRequests() { awaited().clear(); }

void awaitAnew() {
    for (auto& [content, one] : awaited()) one.sent = engine::Time::now();
}
