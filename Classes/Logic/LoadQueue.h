// The work of the loading screen in small steps, one per frame, so that the progress bar keeps moving.
#pragma once

#include <cstdint>
#include <deque>
#include <set>

#include "engine/base/Callback.h"

// The stages of the loading. They run in the order in which they are added.
enum E_LoadSetup {
    LoadUI = 2,
    LoadHomeMap = 3,
    LoadTables = 4,
    LoadBuildings = 6,
    LoadSoldiers = 7,
    LoadEnd = 8,  // the last entry
};

// Does one step of the work and advances the counter. Returns true after the last step.
using Loader = engine::Callback<bool(int32_t& counter)>;

class LoadQueue {
public:
    // Empties the queue and skips one frame, so that the loading screen is seen first.
    void reset();
    // `total` is the last value of the loader's counter. `LoadEnd` stays the last entry, whenever it is
    // added. Stages above it are ignored.
    void add(int stage, Loader loader, int32_t total);
    bool has(int stage) const;
    // Whether a stage has been finished since the last reset.
    bool finished(int stage) const { return m_finished.count(stage) > 0; }
    // Whether `LoadEnd` is the only stage left.
    bool atEnd() const { return m_started && !m_entries.empty() && m_entries.front().stage == LoadEnd; }

    // Call once per frame. Returns true in the frame after the progress has reached 100 percent.
    bool step();
    // In percent. Each entry adds up to a seventh, and the end adds the rest.
    float progress() const { return m_progress; }

private:
    struct Entry {
        int stage;
        Loader loader;
        int32_t counter, total;
    };
    std::deque<Entry> m_entries;
    std::set<int> m_finished;  // stages
    float m_progress = 0;
    bool m_started = false;  // false until the first `step`
};
