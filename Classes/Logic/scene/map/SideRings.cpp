#include "Classes/Logic/scene/map/SideRings.h"

#include "Classes/Logic/scene/act/NodeTable.h"
#include "Classes/Logic/scene/map/ShadowBase.h"
#include "Classes/Logic/scene/node/NodeInfo.h"

using namespace engine;

namespace SideRings {

static constexpr int OutlineTag = 720;

static NodeTable<Side>& sides() {
    static NodeTable<Side> all;
    return all;
}

// Draws an outline around a hero in the colour of his side, since in a crowd the ring at his feet is hidden.
// `None` only removes the outline.
static void outline(INode* node, Side side) {
    constexpr Color3 danger{229, 72, 61}, friendly{214, 240, 255}, blue{64, 140, 224};
    Sprite* picture = node->GetTextureBase();
    if (!picture || !node->GetNodeInfo() || !node->GetNodeInfo()->isHero()) return;
    if (Node* line = picture->findChild(OutlineTag)) line->remove();
    if (side == Side::None) return;
    constexpr int behindPicture = -1;
    auto* line = side == Side::Enemy ? new Outline(danger, danger) : new Outline(friendly, blue);
    picture->addChild(autoreleased(line), behindPicture, OutlineTag);
}

void give(INode* node, bool own) {
    const Side side = own ? Side::Own : Side::Enemy;
    Side& known = sides()[node];
    if (known == side) return;
    known = side;
    outline(node, side);
    // The node's shadow becomes a ring.
    if (!node->GetShadow()) return;
    if (auto* layer = dynamic_cast<ShadowBase*>(node->GetShadow()->getParent())) layer->AddShadow(node);
}

Side sideOf(const INode* node) {
    const Side* side = sides().find(node);
    return side ? *side : Side::None;
}

void showOver(INode* hero, Outline::Pictures houses, LateLayer* layer) {
    const Sprite* picture = hero->GetTextureBase();
    if (Node* line = picture ? picture->findChild(OutlineTag) : nullptr)
        static_cast<Outline*>(line)->showOver(std::move(houses), layer);
}

void clear() {
    for (const auto& node : sides().nodes()) outline(node, Side::None);
    sides().clear();
}

}  // namespace SideRings
