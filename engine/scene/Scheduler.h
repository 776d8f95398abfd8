// Calls functions every frame, or at intervals of seconds.
#pragma once

#include <memory>
#include <vector>

#include "engine/base/Callback.h"

namespace engine {

// Global schedules run whether their target is shown or not; a node's own ones (Node::schedule) pause while
// it isn't in the scene. A schedule doesn't keep its target alive. A new schedule first runs in the next
// `tick`.
class Scheduler {
public:
    // `interval` is in seconds; 0: every frame. The callback gets the seconds since its last call. Scheduling
    // the same callback again only changes the interval.
    static void schedule(const Callback<void(float)>& callback, float interval = 0);
    static void unschedule(const Callback<void(float)>& callback);
    static void scheduleUpdate(Ref* target);  // Ref::update, every frame
    static void unscheduleUpdate(Ref* target);
    // Pauses all present global schedules of this target.
    static void pause(Ref* target);
    static void resume(Ref* target);

    // Runs the calls of one frame, in the order of registration.
    static void tick(float dt);

    // A scheduled call. Each node stores its own ones.
    struct Entry {
        Callback<void(float)> callback;
        float interval = 0;
        // Seconds since the last call was due: even if that call was late, the next one isn't.
        double sinceDue = 0;
        double sinceCall = 0;  // seconds since the last call, which the callback gets
        bool paused = false;
        bool removed = false;
        bool isNew = true;  // until the next `tick` begins
    };
    using Handle = std::shared_ptr<Entry>;
    // For Node::schedule: adds a call that the node pauses and removes itself.
    static Handle add(const Callback<void(float)>& callback, float interval);
};

}  // namespace engine
