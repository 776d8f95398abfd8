// What a map does each frame: it updates its nodes, and moves those that walk or jump.
#include <algorithm>

#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Logic/scene/node/NodeAnimator.h"
#include "Classes/Logic/scene/node/NodeManager.h"

using namespace engine;

void NormalMap::repositionSprite(float dt) {
    CheckContinueTouch(dt);
    m_frame(dt);
    const Rect view = GetViewRect();
    const float scale = NodeManager::GetInstance()->scaleBase();
    auto* animator = QZ_SAME_NAME::ActionManager::GetInstance();
    m_updating = true;
    for (Node* child : m_nodes->children())
        if (INode* node = nodeOf(child)) m_updated.emplace_back(node);
    for (INode* node : m_updated) {
        // The update of another node may have removed this one.
        if (node->getParent() != m_nodes) continue;
        if (!m_removed.empty() && std::find(m_removed.begin(), m_removed.end(), node) != m_removed.end())
            continue;
        // How far the picture reaches at most, in each direction.
        const Size reach = node->getContentSize() * scale;
        const Point at = node->getPosition();
        const Rect around{at.x - reach.width, at.y - reach.height, 2 * reach.width, 2 * reach.height};
        // If `reach.width` is 0, the picture's size is unknown.
        const bool isInView = reach.width == 0 || around.intersects(view);
        node->setVisible(!node->hidden && isInView);
        animator->UpdateNodeFrame(node, dt);
        if (node->GetMoveState()) walk(node, dt);
    }
    m_updated.clear();
    m_updating = false;
    for (INode* node : m_removed)
        if (node->getParent() == m_nodes) node->remove();
    m_removed.clear();
    for (INode* node : m_added) m_nodes->addChild(node, zOf(node));
    m_added.clear();
}

// Returns the next step along one axis, and subtracts it from the distance that is left. With an infinite
// velocity it is the whole distance.
static float takeStep(float velocity, float dt, float& left) {
    float step = dt * velocity;
    if (!(std::abs(step) < std::abs(left))) step = left;
    left -= step;
    return step;
}

void NormalMap::walk(INode* node, float dt) {
    NodeMoveState& move = *node->GetMoveState();
    if (move.wait > 0) {
        move.wait -= dt;
        if (move.wait <= 0) node->MoveEndCallback();
        return;
    }
    if (!node->IsMoving()) return;
    Point ground = node->getPosition();
    ground.y -= move.jumpOffset;
    ground.x += takeStep(move.velocityX, dt, move.remainingX);
    ground.y += takeStep(move.velocityY, dt, move.remainingY);
    const bool arrived = move.remainingX == 0 && move.remainingY == 0;
    Point order = ground;  // the point from which the node's drawing order follows
    // With a negative height, the node isn't moved until it arrives.
    if (move.jumpHeight < 0 && !arrived) return;
    if (move.jumpHeight > 0 && !arrived) {
        move.jumpElapsed += dt;
        const float part = move.jumpElapsed < move.jumpDuration ? move.jumpElapsed / move.jumpDuration : 1;
        // An arc that is highest in the middle of the jump.
        move.jumpOffset = std::min(move.jumpHeight, move.jumpHeight * 4 * part * (1 - part));
        // High in its jump, a node is drawn over what it jumps over.
        constexpr float high = 0.6f, margin = 10;
        if (move.jumpOffset > high * move.jumpHeight) order.y -= move.jumpHeight + margin;
    } else {
        move.jumpOffset = 0;
    }
    node->setPosition(ground.x, ground.y + move.jumpOffset);
    placeNode(node, order);
    if (arrived) node->MoveEndCallback();
}
