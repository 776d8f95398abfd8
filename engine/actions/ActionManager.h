// Steps the actions of all nodes, once a frame.
#pragma once

#include <functional>

#include "engine/actions/Action.h"

namespace engine {

class ActionManager {
public:
    // The first step of an action is of time 0 and comes before the next drawing. Actions that another one
    // starts take it at the end of the same pass; those started there, in the next frame.
    static void tick(float dt);

    static void add(Node* node, Action* action);
    static void remove(Node* node, const std::function<bool(const Action&)>& which);
    static void forget(Node* node);

private:
    static void pass(float dt, unsigned round);
    static void step(Node* node, size_t index, float dt);
};

}  // namespace engine
