#include "engine/scene/Scheduler.h"

#include <cmath>

namespace engine {

namespace {

// Frame lengths don't add up to whole seconds exactly; without this a clock of 1 s loses a call now and then.
constexpr double tolerance = 1e-4;

struct Schedules {
    std::vector<Scheduler::Handle> all;     // in order of registration
    std::vector<Scheduler::Handle> global;  // the schedules that no node owns
};

Schedules& schedules() {
    static auto* s = new Schedules;  // targets may unschedule at exit
    return *s;
}

Scheduler::Handle findGlobal(const Callback<void(float)>& callback) {
    for (const auto& entry : schedules().global)
        if (!entry->removed && entry->callback == callback) return entry;
    return nullptr;
}

// Moves an entry's clock on, and calls it if a call is due.
void step(Scheduler::Entry& entry, float dt) {
    entry.sinceCall += dt;
    if (entry.interval > 0) {
        entry.sinceDue += dt;
        if (entry.sinceDue < entry.interval - tolerance) return;
        entry.sinceDue -= entry.interval;
        // At most one call a frame, however short the interval.
        if (entry.sinceDue >= entry.interval) entry.sinceDue = std::fmod(entry.sinceDue, entry.interval);
    }
    float seconds = float(std::exchange(entry.sinceCall, 0));
    entry.callback(seconds);
}

}  // namespace

Scheduler::Handle Scheduler::add(const Callback<void(float)>& callback, float interval) {
    auto entry = std::make_shared<Entry>();
    entry->callback = callback;
    entry->interval = interval;
    schedules().all.push_back(entry);
    return entry;
}

void Scheduler::schedule(const Callback<void(float)>& callback, float interval) {
    if (auto entry = findGlobal(callback)) {
        entry->interval = interval;
        return;
    }
    schedules().global.push_back(add(callback, interval));
}

void Scheduler::unschedule(const Callback<void(float)>& callback) {
    if (auto entry = findGlobal(callback)) entry->removed = true;
}

void Scheduler::scheduleUpdate(Ref* target) { schedule(bind(target, &Ref::update)); }
void Scheduler::unscheduleUpdate(Ref* target) { unschedule(bind(target, &Ref::update)); }

void Scheduler::pause(Ref* target) {
    for (const auto& entry : schedules().global)
        if (entry->callback.target() == target) entry->paused = true;
}

void Scheduler::resume(Ref* target) {
    for (const auto& entry : schedules().global)
        if (entry->callback.target() == target) entry->paused = false;
}

void Scheduler::tick(float dt) {
    auto& all = schedules().all;
    for (const auto& entry : all) entry->isNew = false;
    for (size_t i = 0; i < all.size(); ++i) {
        Handle entry = all[i];  // a copy, since calls may add entries to the list
        if (!entry->removed && !entry->paused && !entry->isNew) step(*entry, dt);
    }
    auto gone = [](const Handle& entry) { return entry->removed || !entry->callback; };
    std::erase_if(schedules().global, gone);
    std::erase_if(all, gone);
}

}  // namespace engine
