#include "Classes/Logic/LoadQueue.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace {
constexpr float Full = 100;   // percent
constexpr float Entries = 7;  // each one fills a seventh of the progress bar
}  // namespace

void LoadQueue::reset() { *this = {}; }

void LoadQueue::add(int stage, Loader loader, int32_t total) {
    if (stage > LoadEnd) return;
    const bool hasEnd = !m_entries.empty() && m_entries.back().stage == LoadEnd;
    if (hasEnd && stage == LoadEnd) return;
    const auto position = hasEnd ? std::prev(m_entries.end()) : m_entries.end();
    m_entries.insert(position, {.stage = stage, .loader = std::move(loader), .counter = 0, .total = total});
}

bool LoadQueue::has(int stage) const {
    return std::any_of(m_entries.begin(), m_entries.end(),
                       [=](const Entry& entry) { return entry.stage == stage; });
}

bool LoadQueue::step() {
    const bool isFirstFrame = !std::exchange(m_started, true);
    if (isFirstFrame || m_entries.empty()) return false;
    if (atEnd()) {
        const bool wasFull = m_progress >= Full;
        m_progress = Full;
        return wasFull;
    }

    // A copy, since the loader may add entries, or reset the queue by reloading the game.
    Entry entry = m_entries.front();
    const int32_t before = entry.counter;
    const bool done = !entry.loader || entry.loader(entry.counter);
    if (!m_started) return false;  // the loader has reset the queue
    if (entry.total > 0) m_progress += float(entry.counter - before) / float(entry.total) * Full / Entries;
    m_entries.front().counter = entry.counter;
    if (done) {
        m_finished.insert(entry.stage);
        m_entries.pop_front();
    }
    return false;
}
