// Draws the shadows of many nodes from one picture. A map has several of these layers; each draws the shadows
// that were added to it.
#pragma once

#include "Classes/Logic/Object/INode.h"
#include "engine/render/SpriteBatch.h"

class ShadowBase : public engine::SpriteBatch {
public:
    ShadowBase();
    // Adds the node's shadow, which depends on the node's id and level, and replaces the last one. Units
    // without a shadow of their own get a shadow in their size, or a ring: see `SideRings`. The shadow is
    // hidden with its node, and stays until `RemoveShadow`.
    void AddShadow(INode* node);
    // Removes the node's shadow, also if it is in another layer.
    void RemoveShadow(INode* node);
    // If the node's shadow is in this layer, moves it to where a node at this position is drawn.
    void ReplaceShadow(INode* node, engine::Point at);
};
