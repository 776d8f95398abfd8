// Effects that are put together by hand: pieces of one picture that come at their times, each perhaps with a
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
    // Shows the status of that direction.
    float MoveTo(float speedFactor, float x, float y) override;

private:
    void run(float dt);
    void show(const PreformEntry::Piece& piece);

    const AtlasEntry* m_atlas = nullptr;  // the description's
    const PreformEntry* m_list = nullptr;
    engine::SpriteBatch* m_batch = nullptr;  // a child
    size_t m_next = 0;
    float m_elapsed = 0;
};
