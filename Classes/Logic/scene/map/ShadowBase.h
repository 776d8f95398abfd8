// Draws the shadows of many nodes from one picture. A map has several of these layers; each draws the shadows
// that were added to it.
#pragma once

#include "Classes/Logic/Object/INode.h"
#include "engine/render/SpriteBatch.h"

class ShadowBase : public engine::SpriteBatch {
public:
    ShadowBase();
    // Adds the node's shadow, which depends on its id and level, in place of the one that it had. Units
    // without a shadow of their own get one in their size; `SideRings` says when this is a ring. The shadow
    // is hidden with its node, and stays until `RemoveShadow`.
    void AddShadow(INode* node);
    // Removes the node's shadow, also from another layer.
    void RemoveShadow(INode* node);
    // Moves the node's shadow, if it is in this layer, to where a node at this position is drawn.
    void ReplaceShadow(INode* node, engine::Point at);
};
