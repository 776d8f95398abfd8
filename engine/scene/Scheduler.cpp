#include "engine/scene/Scheduler.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <vector>

#include "engine/scene/Node.h"

namespace engine {

namespace {

struct Entry {
    const Node* node;  // null for the global ones
    Callback<void(float)> callback;
    float interval;
    double towardsNext = 0, sinceLast = 0;
    bool paused = false, gone = false, fresh = true;
};

std::vector<std::unique_ptr<Entry>> entries;

void add(const Node* node, Callback<void(float)> callback, float interval) {
    for (auto& entry : entries)
        if (!entry->gone && entry->node == node && entry->callback == callback) {
            entry->interval = interval;
            return;
        }
    entries.push_back(std::make_unique<Entry>(Entry{node, std::move(callback), interval}));
}

template <class Test>
void drop(Test test) {
    for (auto& entry : entries)
        if (test(*entry)) entry->gone = true;
}

}  // namespace

void Scheduler::schedule(Callback<void(float)> callback, float interval) {
    add(nullptr, std::move(callback), interval);
}
void Scheduler::unschedule(const Callback<void(float)>& callback) {
    drop([&](const Entry& e) { return !e.node && e.callback == callback; });
}
void Scheduler::scheduleUpdate(Ref* target) { schedule(bind(target, &Ref::update)); }
void Scheduler::unscheduleUpdate(Ref* target) { unschedule(bind(target, &Ref::update)); }

void Scheduler::pause(Ref* target) {
    for (auto& entry : entries)
        if (!entry->node && entry->callback.target() == target) entry->paused = true;
}
void Scheduler::resume(Ref* target) {
    for (auto& entry : entries)
        if (!entry->node && entry->callback.target() == target) entry->paused = false;
}

void Scheduler::scheduleOwn(Node* node, Callback<void(float)> callback, float interval) {
    add(node, std::move(callback), interval);
}
void Scheduler::unscheduleOwn(const Node* node, const Callback<void(float)>& callback) {
    drop([&](const Entry& e) { return e.node == node && e.callback == callback; });
}
void Scheduler::unscheduleOwn(const Node* node) {
    drop([&](const Entry& e) { return e.node == node; });
}

void Scheduler::tick(float dt) {
    for (auto& entry : entries) entry->fresh = false;
    for (size_t i = 0; i < entries.size(); ++i) {
        Entry& entry = *entries[i];  // stays where it is, whatever the calls add
        if (entry.gone || entry.fresh || entry.paused || (entry.node && !entry.node->isEntered())) continue;
        if (!entry.callback) {
            entry.gone = true;
            continue;
        }
        entry.sinceLast += dt;
        entry.towardsNext += dt;
        // A hair early is on time: sums of frames never meet the interval exactly.
        constexpr double hair = 1e-6;
        if (entry.towardsNext < entry.interval - hair) continue;
        const double calls = entry.interval > 0 ? std::floor((entry.towardsNext + hair) / entry.interval) : 0;
        entry.towardsNext = entry.interval > 0 ? entry.towardsNext - calls * entry.interval : 0;
        const float passed = float(std::exchange(entry.sinceLast, 0));
        auto callback = entry.callback;
        callback(passed);
    }
    std::erase_if(entries, [](const auto& entry) { return entry->gone; });
}

}  // namespace engine
