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
    // Plays the status for the direction of the point.
    float MoveTo(float speedFactor, float x, float y) override;

private:
    void run(float dt);
    void show(const PreformEntry::Piece& piece);

    const AtlasEntry* m_atlas = nullptr;  // parts of the node's description
    const PreformEntry* m_list = nullptr;
    engine::SpriteBatch* m_batch = nullptr;  // a child
    size_t m_next = 0;
    float m_elapsed = 0;
};
