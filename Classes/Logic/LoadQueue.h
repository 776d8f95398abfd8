// The work of the loading screen, cut into steps: one a frame, so that the progress bar keeps moving.
#pragma once

#include <cstdint>
#include <deque>
#include <set>

#include "engine/base/Callback.h"

enum E_LoadSetup {
    LoadUI = 2,
    LoadHomeMap = 3,
    LoadTables = 4,
    LoadBuildings = 6,
    LoadSoldiers = 7,
    LoadEnd = 8,  // the city can be entered when this is the next one
};

// One step of the work. Advances the counter, and answers true after the last step.
using Loader = engine::Callback<bool(int32_t& counter)>;

class LoadQueue {
public:
    // Empties the queue and skips one frame, so that the loading screen is seen first.
    void reset();
    // total: where the loader's counter will end. The end stays the last entry, whenever it comes. Stages
    // above it are passed over.
    void add(int stage, Loader loader, int32_t total);
    bool has(int stage) const;
    // Since the last reset.
    bool finished(int stage) const { return m_finished.count(stage) > 0; }
    bool atEnd() const { return m_started && !m_entries.empty() && m_entries.front().stage == LoadEnd; }

    // One frame. True in the frame after the end was reached.
    bool step();
    // Per cent. Every entry adds a seventh, the end the rest.
    float progress() const { return m_progress; }

private:
    struct Entry {
        int stage;
        Loader loader;
        int32_t counter, total;
    };
    std::deque<Entry> m_entries;
    std::set<int> m_finished;
    float m_progress = 0;
    bool m_started = false;
};
