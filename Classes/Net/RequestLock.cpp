#include "Classes/Net/RequestLock.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace {

std::vector<RequestLock*>& locks() {
    static auto* all = new std::vector<RequestLock*>;  // outlives the screens that never end
    return *all;
}

}  // namespace

RequestLock::RequestLock(std::function<void()> changed) : m_changed(std::move(changed)) {
    locks().push_back(this);
}

RequestLock::~RequestLock() { std::erase(locks(), this); }

bool RequestLock::take() {
    if (m_taken) return false;
    m_taken = true;
    if (m_changed) m_changed();
    return true;
}

void RequestLock::release() {
    if (!std::exchange(m_taken, false)) return;
    if (m_changed) m_changed();
}

void RequestLock::releaseAll() {
    // What a lock tells may end another one.
    const auto all = locks();
    for (RequestLock* lock : all)
        if (std::ranges::find(locks(), lock) != locks().end()) lock->release();
}
