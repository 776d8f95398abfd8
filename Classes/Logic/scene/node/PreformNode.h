// Effects that artists have put together: pieces of one picture that appear at set times, some with an effect
// script.
#pragma once

#include "Classes/Logic/scene/node/NodeInfo.h"
#include "Classes/Logic/scene/node/OwnPaceNode.h"

namespace engine {
class SpriteBatch;
}

class PreformNode : public OwnPaceNode {
public:
    PreformNode() { flightMode = FlightFromWeapon; }
    using OwnPaceNode::Play;
    void Play(int status) override;
    void stop() override;
    // Doesn't move the node, but plays the status for the direction to this point.
    float MoveTo(float speedFactor, float x, float y) override;

private:
    void run(float dt);  // shows the pieces whose time has come
    void show(const PreformEntry::Piece& piece);

    const AtlasEntry* m_atlas = nullptr;  // part of the node's description
    // Also part of the node's description: the pieces that the status shows.
    const PreformEntry* m_list = nullptr;
    engine::SpriteBatch* m_batch = nullptr;  // a child; null if the picture's file is missing
    size_t m_next = 0;                       // index of the next piece in `m_list`
    float m_elapsed = 0;                     // seconds since the status began
};
