// Calls that come back every frame or every so many seconds.
#pragma once

#include <memory>
#include <vector>

#include "engine/base/Callback.h"

namespace engine {

// Global schedules run whether their target is shown or not. A node's own ones (Node::schedule) pause with
// it. A schedule doesn't keep its target alive. A new one first runs in the next frame.
class Scheduler {
public:
    // Interval 0: every frame. Scheduling the same callback again only changes the interval.
    static void schedule(const Callback<void(float)>& callback, float interval = 0);
    static void unschedule(const Callback<void(float)>& callback);
    static void scheduleUpdate(Ref* target);  // Ref::update, every frame
    static void unscheduleUpdate(Ref* target);
    static void pause(Ref* target);
    static void resume(Ref* target);

    // One frame, in order of registration.
    static void tick(float dt);

    // One entry; Node keeps those that are its own.
    struct Entry {
        Callback<void(float)> callback;
        float interval = 0;
        double due = 0;        // seconds towards the next call; what a late call leaves over stays in it
        double sinceCall = 0;  // what the callback is told
        bool paused = false;
        bool removed = false;
        bool born = true;  // until its first frame has begun
    };
    using Handle = std::shared_ptr<Entry>;
    static Handle add(const Callback<void(float)>& callback, float interval);
};

}  // namespace engine
