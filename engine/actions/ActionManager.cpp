#include "engine/actions/ActionManager.h"

#include "engine/scene/Node.h"

namespace engine {

namespace {

struct State {
    // Nodes with actions, in the order in which they were added. Until the end of the next tick, the list
    // also contains nodes whose actions have ended, and null for deleted nodes.
    std::vector<Node*> nodes;
    unsigned round = 0;        // number of the last pass; a frame counts two, even if it needs only one
    bool walking = false;      // whether a pass through the nodes is running
    bool startedMore = false;  // whether an action was added since the tick began
};

State& state() {
    static auto* s = new State;  // nodes may outlive statics
    return *s;
}

}  // namespace

void ActionManager::add(Node* node, Action* action) {
    Ptr<Action> hold(action);  // keeps the action, which the next line may release
    if (Node* old = action->getTarget()) remove(old, [action](const Action& a) { return &a == action; });
    State& s = state();
    if (node->m_actionPlace < 0) {
        node->m_actionPlace = int(s.nodes.size());
        s.nodes.push_back(node);
    }
    action->m_born = s.round;
    action->m_stepped = false;
    s.startedMore = true;
    node->m_actions.push_back(hold);
    action->start(node);
}

void ActionManager::remove(Node* node, const std::function<bool(const Action&)>& which) {
    auto& actions = node->m_actions;
    for (size_t i = 0; i < actions.size(); ++i) {
        if (!actions[i] || !which(*actions[i])) continue;
        Ptr<Action> gone = std::exchange(actions[i], nullptr);
        gone->stop();
    }
    // `pass` goes through the list by index. `tick` erases the empty places after it.
    if (!state().walking) std::erase(actions, nullptr);
}

void ActionManager::forget(Node* node) {
    for (const auto& action : node->m_actions)
        if (action) action->m_target = nullptr;
    if (node->m_actionPlace >= 0) state().nodes[size_t(node->m_actionPlace)] = nullptr;
}

void ActionManager::step(Node* node, size_t index, float dt) {
    Ptr<Action> action = node->m_actions[index];
    action->step(action->m_stepped ? dt : 0);
    action->m_stepped = true;
    const bool hasRemovedItself = index >= node->m_actions.size() || node->m_actions[index] != action;
    if (hasRemovedItself || !action->isDone()) return;
    node->m_actions[index] = nullptr;
    action->stop();
}

// A frame's first pass has an odd number, and steps the actions that were added before it. The second pass
// takes the first step of the actions that were added during the first pass.
void ActionManager::pass(float dt, unsigned round) {
    State& s = state();
    const bool isFirstOfFrame = round % 2 == 1;
    for (size_t n = 0; n < s.nodes.size(); ++n) {
        Ptr<Node> node = s.nodes[n];
        if (!node) continue;
        for (size_t i = 0; i < node->m_actions.size() && node->m_entered; ++i) {
            Action* action = node->m_actions[i];
            if (!action) continue;
            const bool due = isFirstOfFrame ? action->m_stepped || action->m_born < round
                                            : !action->m_stepped && action->m_born == round - 1;
            if (due) step(node, i, dt);
        }
    }
}

void ActionManager::tick(float dt) {
    State& s = state();
    s.walking = true;
    s.startedMore = false;
    pass(dt, ++s.round);
    ++s.round;
    if (s.startedMore) pass(dt, s.round);
    s.walking = false;
    // Drops actions that have ended, and nodes that have no others.
    size_t kept = 0;
    for (Node* node : s.nodes) {
        if (!node) continue;
        std::erase(node->m_actions, nullptr);
        node->m_actionPlace = node->m_actions.empty() ? -1 : int(kept);
        if (!node->m_actions.empty()) s.nodes[kept++] = node;
    }
    s.nodes.resize(kept);
}

}  // namespace engine
