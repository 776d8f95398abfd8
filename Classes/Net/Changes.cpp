#include "Classes/Net/Changes.h"

#include <map>
#include <string>
#include <utility>

#include "engine/base/Thumb.h"
#include "engine/base/Time.h"

int g_changes = 0;

namespace {

constexpr double Patience = 5;  // seconds

struct Awaited {
    uint16_t answers[2];
    double since, asked;  // when it was first sent, and last requested: milliseconds of `Time::now`
    bool isAnswered = false;

    bool isOver() const {
        const double now = engine::Time::now();
        return isAnswered ? now - asked >= 1000 * engine::DoubleTap : now - since >= 1000 * Patience;
    }
};
std::map<std::string, Awaited>& awaited() {  // by content; if the change is `alone`, by number
    static std::map<std::string, Awaited> all;
    return all;
}
bool isHearing = false;

std::string contentOf(const MsgHead& request) {
    std::string content(reinterpret_cast<const char*>(&request), request.length);
    return content.erase(sizeof request, sizeof(MSG_REQUEST_PLAIN::sequence));  // differs each time
}

}  // namespace

bool awaitChange(const MsgHead& request, Change change) {
    const std::string content = change.alone ? std::to_string(request.id) : contentOf(request);
    std::erase_if(awaited(), [&](const auto& one) {
        return one.second.isOver() || (isHearing && one.second.isAnswered && one.first == content);
    });
    const double now = engine::Time::now();
    const auto [one, isFirst] =
        awaited().try_emplace(content, Awaited{{uint16_t(request.id + 1), change.answer}, now, now});
    one->second.asked = now;
    g_changes += isFirst;
    return isFirst;
}

void handleAnswer(uint16_t message, const std::function<void()>& handler) {
    for (auto& [content, one] : awaited())
        one.isAnswered |= message == one.answers[0] || message == one.answers[1];
    const bool before = std::exchange(isHearing, true);
    handler();
    isHearing = before;
}

void forgetRequests() { awaited().clear(); }
