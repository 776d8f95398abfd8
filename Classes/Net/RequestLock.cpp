#include "Classes/Net/RequestLock.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "Classes/Net/NetMessage.h"
#include "engine/base/Thumb.h"

namespace {

constexpr float Patience = 15;  // seconds until an answer counts as lost

std::vector<RequestLock*>& locks() {
    static auto* all = new std::vector<RequestLock*>;  // never deleted: static screens use it until exit
    return *all;
}

// Calls `work` for each lock, except for locks that an earlier call has deleted.
template <class Work>
void forAll(Work work) {
    const auto all = locks();
    for (RequestLock* lock : all)
        if (std::ranges::find(locks(), lock) != locks().end()) work(*lock);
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
    m_queued = g_GameSrvConnetState != LinkUp;
    m_age = 0;
    if (m_changed) m_changed();
    return true;
}

void RequestLock::release() {
    m_answered = true;
    if (m_kind != Pays || m_age >= engine::DoubleTap) open();
}

bool RequestLock::answered() {
    const bool awaited = !m_answered;
    release();
    return awaited;
}

void RequestLock::open() {
    if (std::exchange(m_taken, false) && m_changed) m_changed();
}

void RequestLock::advance(float seconds) {
    forAll([seconds](RequestLock& lock) {
        if (!lock.m_taken) return;
        lock.m_age += seconds;
        const bool lost = lock.m_kind != Seeks && lock.m_age >= Patience;
        if (lost || (lock.m_answered && lock.m_age >= engine::DoubleTap)) lock.release();
    });
}

void RequestLock::releaseAll() {
    forAll([](RequestLock& lock) {
        lock.m_answered = true;
        lock.open();
    });
}

void RequestLock::releaseSent() {
    forAll([](RequestLock& lock) {
        if (!std::exchange(lock.m_queued, false)) lock.open();
    });
}
