#include "Classes/Logic/LoadQueue.h"

#include <algorithm>

namespace {
constexpr float Entries = 7;
}

void LoadQueue::reset() { *this = {}; }

void LoadQueue::add(int stage, Loader loader, int32_t total) {
    if (stage > LoadEnd) return;
    const bool ends = !m_entries.empty() && m_entries.back().stage == LoadEnd;
    if (ends && stage == LoadEnd) return;
    m_entries.insert(m_entries.end() - ends, {stage, std::move(loader), 0, total});
}

bool LoadQueue::has(int stage) const {
    return std::any_of(m_entries.begin(), m_entries.end(),
                       [=](const Entry& entry) { return entry.stage == stage; });
}

bool LoadQueue::step() {
    if (!std::exchange(m_started, true) || m_entries.empty()) return false;
    if (atEnd()) return std::exchange(m_progress, 100.f) >= 100;

    // A copy, since the loader may add entries, or reset the queue by reloading the game.
    Entry entry = m_entries.front();
    const int32_t before = entry.counter;
    const bool done = !entry.loader || entry.loader(entry.counter);
    if (!m_started) return false;
    if (entry.total > 0) m_progress += float(entry.counter - before) / float(entry.total) * 100 / Entries;
    m_entries.front().counter = entry.counter;
    if (done) {
        m_finished.insert(entry.stage);
        m_entries.pop_front();
    }
    return false;
}
