// Base classes of actions, which change a node over time.
#pragma once

#include "engine/base/Ref.h"

namespace engine {

class Node;

// Started by `Node::run`, or by an action that contains it. Runs on one node at a time, and stands still
// while the node isn't in the running scene. May run again when it has ended.
class Action : public Ref {
public:
    virtual void start(Node* target) { m_target = target; }
    virtual void step(float dt) = 0;  // called once a frame, with the seconds since the last call
    virtual bool isDone() const = 0;
    // Ends the action. The node keeps its present state.
    virtual void stop() { m_target = nullptr; }
    // Return null if the action can't be reversed or copied.
    virtual Action* reverse() const { return nullptr; }
    virtual Action* copy() const { return nullptr; }

    Node* getTarget() const { return m_target; }
    void setTag(int tag) { m_tag = tag; }
    int getTag() const { return m_tag; }

protected:
    Node* m_target = nullptr;

private:
    friend class ActionManager;
    int m_tag = -1;
    bool m_stepped = false;  // whether its first step is over
    unsigned m_born = 0;     // number of the manager's last pass over all nodes when the action was added
};

// Lasts a known time. In a sequence, an action of 0 seconds starts, runs and ends at once, so several
// sequences can share it.
class FiniteAction : public Action {
public:
    virtual float getDuration() const { return m_duration; }

    // Puts the node into the state for `t`, which grows from 0 to 1, and isn't a time as in `Ref::update`.
    // Unless the action is stopped early, the last call has exactly 1.
    void update(float t) override = 0;
    FiniteAction* reverse() const override { return nullptr; }
    FiniteAction* copy() const override { return nullptr; }

    void start(Node* target) override {
        Action::start(target);
        m_elapsed = 0;
        m_done = false;
    }
    void step(float dt) override;
    bool isDone() const override { return m_done; }
    float getElapsed() const { return m_elapsed; }  // at the end, it may exceed the duration

protected:
    explicit FiniteAction(float seconds = 0) : m_duration(seconds) {}

private:
    float m_duration;
    float m_elapsed = 0;
    bool m_done = false;
};

}  // namespace engine
