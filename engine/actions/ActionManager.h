// Steps the actions of all nodes in the running scene, once a frame.
#pragma once

#include <functional>

#include "engine/actions/Action.h"

namespace engine {

class ActionManager {
public:
    // Steps the actions by `dt` seconds; the first step of an action has time 0. If an action starts others,
    // their first step follows in a second pass of the same frame; actions that start in the second pass have
    // their first step in the next frame.
    static void tick(float dt);

    // Starts an action on a node. If the action still runs, it is stopped first.
    static void add(Node* node, Action* action);
    // Stops those actions of the node for which `which` returns true.
    static void remove(Node* node, const std::function<bool(const Action&)>& which);
    static void forget(Node* node);  // called when the node is deleted

private:
    static void pass(float dt, unsigned round);
    static void step(Node* node, size_t index, float dt);
};

}  // namespace engine
