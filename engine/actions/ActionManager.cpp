#include "engine/actions/ActionManager.h"

#include <memory>
#include <vector>

#include "engine/actions/Actions.h"
#include "engine/scene/Node.h"

namespace engine {

namespace {

struct Running {
    Node* node;  // alive: a dying node stops its actions
    Ptr<Action> action;
    bool begun = false, gone = false;
};

std::vector<std::unique_ptr<Running>> all;

void step(Running& running, float dt) {
    if (running.gone || !running.node->isEntered()) return;
    Ptr<Node> node = running.node;
    Ptr<Action> action = running.action;
    // The first step shows how the action begins.
    action->step(std::exchange(running.begun, true) ? dt : 0);
    if (running.gone || !action->isDone()) return;
    running.gone = true;
    action->stop();
}

}  // namespace

Action* ActionManager::run(Node* node, Action* action) {
    all.push_back(std::make_unique<Running>(Running{node, action}));
    action->start(node);
    return action;
}

void ActionManager::stop(const Node* node, int32_t tag) {
    for (size_t i = 0; i < all.size(); ++i)
        if (all[i]->node == node && !all[i]->gone && all[i]->action->getTag() == tag) {
            all[i]->gone = true;
            all[i]->action->stop();
            return;
        }
}

void ActionManager::stopAll(const Node* node) {
    for (size_t i = 0; i < all.size(); ++i)
        if (all[i]->node == node && !all[i]->gone) {
            all[i]->gone = true;
            all[i]->action->stop();
        }
}

Action* ActionManager::find(const Node* node, int32_t tag) {
    for (auto& running : all)
        if (running->node == node && !running->gone && running->action->getTag() == tag)
            return running->action;
    return nullptr;
}

void ActionManager::tick(float dt) {
    size_t i = 0;
    for (size_t before = all.size(); i < before; ++i) step(*all[i], dt);
    // Started by those: their first step belongs to this frame too. Whatever these start waits for the next
    // one.
    for (size_t now = all.size(); i < now; ++i) step(*all[i], 0);
    std::erase_if(all, [](const auto& running) { return running->gone; });
}

}  // namespace engine
