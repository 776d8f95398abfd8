// The shadows of many nodes, drawn at once from one picture.
#pragma once

#include "Classes/Logic/Object/INode.h"
#include "engine/render/SpriteBatch.h"

class ShadowBase : public engine::SpriteBatch {
public:
    ShadowBase();
    // The node's own shadow, by its id and level; people without one get that of their size. It hides and
    // goes with its node.
    void AddShadow(INode* node);
    void RemoveShadow(INode* node);
    void ReplaceShadow(INode* node, engine::Point at);
};
