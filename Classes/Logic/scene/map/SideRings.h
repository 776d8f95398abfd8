// Shows the sides of a battle: fighters have a ring in the colour of their side instead of the usual shadow.
// Heroes also have an outline, red for enemies and pale for the player's side.
#pragma once

#include "Classes/Logic/scene/node/Outline.h"

class INode;

namespace SideRings {

void give(INode* node, bool own);
bool isOwn(const INode* node);
// Draws the outline of a hero over the buildings that hide him, in that layer.
void showOver(INode* hero, Outline::Pictures houses, LateLayer* layer);
void clear();  // forgets all sides

}  // namespace SideRings
