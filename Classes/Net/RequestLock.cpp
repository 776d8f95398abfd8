#include "Classes/Net/RequestLock.h"

#include <algorithm>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "Classes/Net/Changes.h"
#include "Classes/Net/Message.h"

namespace {

constexpr float DoubleTap = 0.4f, Patience = 5, Lost = 15;  // seconds

std::vector<RequestLock*>& locks() {
    static auto* all = new std::vector<RequestLock*>;  // outlives the screens that never end
    return *all;
}

// What happens to one lock may end another.
template <class Work>
void forAll(Work work) {
    const auto all = locks();
    for (RequestLock* lock : all)
        if (std::ranges::find(locks(), lock) != locks().end()) work(*lock);
}

struct Awaited {
    uint16_t answer = 0, orElse = 0;
    RequestLock lock{nullptr, RequestLock::Pays};
};
// By the request's number, or by all that it says.
std::map<std::string, Awaited>& awaited() {
    static auto* all = new std::map<std::string, Awaited>;
    return *all;
}
bool take(const std::string& request, uint16_t answer, uint16_t orElse = 0) {
    Awaited& one = awaited()[request];
    one.answer = answer;
    one.orElse = orElse;
    return one.lock.take();
}

}  // namespace

RequestLock::RequestLock(std::function<void()> changed, Kind kind)
    : m_changed(std::move(changed)), m_kind(kind) {
    locks().push_back(this);
}

RequestLock::~RequestLock() { std::erase(locks(), this); }

bool RequestLock::take() {
    if (m_taken) return false;
    m_taken = true;
    m_answered = false;
    m_age = 0;
    if (m_changed) m_changed();
    return true;
}

void RequestLock::release() {
    m_answered = true;
    if (m_kind != Pays || m_age >= DoubleTap) open();
}

bool RequestLock::answered() {
    const bool awaited = m_taken && !m_answered;
    release();
    return awaited;
}

void RequestLock::open() {
    if (std::exchange(m_taken, false) && m_changed) m_changed();
}

bool RequestLock::once(uint16_t request, uint16_t answer) {
    return ::take(std::to_string(request), answer ? answer : uint16_t(request + 1));
}

bool isNewChange(const MsgHead& request) {
    const std::optional<Change> change = changeBy(request.id);
    if (!change) return true;
    std::string said(reinterpret_cast<const char*>(&request), request.length);
    said.erase(sizeof request, sizeof(MSG_REQUEST_PLAIN::sequence));  // which no two have in common
    return take(said, change->answer, change->orElse);
}

void RequestLock::answered(uint16_t message) {
    for (auto& [request, one] : awaited())
        if (one.answer == message || one.orElse == message) one.lock.release();
}

void RequestLock::pass(float seconds) {
    for (auto& [request, one] : awaited())
        if (one.lock.m_age >= Patience) one.lock.open();
    forAll([seconds](RequestLock& lock) {
        if (!lock.m_taken) return;
        lock.m_age += seconds;
        const bool lost = lock.m_kind != Seeks && lock.m_age >= Lost;
        if (lost || (lock.m_answered && lock.m_age >= DoubleTap)) lock.open();
    });
    std::erase_if(awaited(), [](const auto& one) { return !one.second.lock.isTaken(); });
}

void RequestLock::releaseAll() {
    forAll([](RequestLock& lock) { lock.open(); });
}
