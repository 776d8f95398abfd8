// Draws the shadows of many nodes from one picture.
#pragma once

#include "Classes/Logic/Object/INode.h"
#include "engine/render/SpriteBatch.h"

class ShadowBase : public engine::SpriteBatch {
public:
    ShadowBase();
    // Adds the node's shadow, which depends on its id and level. Units without a shadow of their own get one
    // in their size. The shadow is hidden with its node, and stays until `RemoveShadow`.
    void AddShadow(INode* node);
    void RemoveShadow(INode* node);
    void ReplaceShadow(INode* node, engine::Point at);
};
