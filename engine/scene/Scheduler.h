// Who is called as time passes. Targets are held weakly and may come and go during their own call.
#pragma once

#include "engine/base/Callback.h"

namespace engine {

class Node;

class Scheduler {
public:
    // With an interval at most one call a frame, with the time since the last one; what is left over carries
    // on. The same callback again only changes the interval. A new one is first called in the next frame.
    static void schedule(Callback<void(float)> callback, float interval = 0);
    static void unschedule(const Callback<void(float)>& callback);
    static void scheduleUpdate(Ref* target);
    static void unscheduleUpdate(Ref* target);
    static void pause(Ref* target);
    static void resume(Ref* target);

    // The node's side: these wait while it is not in the running scene.
    static void scheduleOwn(Node* node, Callback<void(float)> callback, float interval);
    static void unscheduleOwn(const Node* node, const Callback<void(float)>& callback);
    static void unscheduleOwn(const Node* node);

    // Once a frame.
    static void tick(float dt);
};

}  // namespace engine
