// Steps the actions of all nodes, once a frame.
#pragma once

#include <cstdint>

namespace engine {

class Action;
class Node;

class ActionManager {
public:
    static Action* run(Node* node, Action* action);
    static void stop(const Node* node, int32_t tag);
    static void stopAll(const Node* node);
    static Action* find(const Node* node, int32_t tag);
    static void tick(float dt);
};

}  // namespace engine
