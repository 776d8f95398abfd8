// Shows several nodes at random points around its position: one at once, and the others after a delay.
#pragma once

#include <vector>

#include "Classes/Logic/Object/INode.h"

class MixActionNode : public INode {
public:
    void Play(int status) override { Play(status, 0, true); }
    void Play(int status, float) override { Play(status, 0, true); }
    void Play(int status, float duration, bool loop) override;
    void stop() override;
    void PlayEndCallback() override { reportPlayStop(); }

private:
    struct Item {
        int node;     // id of the node
        float delay;  // seconds between `Play` and the node's appearance
        int x, y;
    };
    void spawn(float dt);
    void show(const Item& item);
    bool childEnded(INode* child);

    std::vector<Item> m_waiting;
    int m_pending = 0;  // how many nodes wait or still play
    float m_elapsed = 0;
    // The parameters of `Play`, with which the nodes are played, too.
    float m_duration = 0;
    bool m_loop = true;
};
