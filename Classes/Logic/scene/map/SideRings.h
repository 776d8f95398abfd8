// Shows the sides of a battle: fighters have a ring in the colour of their side instead of the usual shadow.
// Heroes also have an outline, red for enemies and pale for the player's side. `ShadowBase` draws the rings.
#pragma once

#include "Classes/Logic/scene/node/Outline.h"

class INode;

namespace SideRings {

enum class Side { None, Own, Enemy };

// Shows to which side a fighter belongs; `own`: whether it is the player's side.
void give(INode* node, bool own);
// Returns the side that `give` has set; `None` for all other nodes.
Side sideOf(const INode* node);
// Draws the outline of a hero over the buildings that hide him, in that layer.
void showOver(INode* hero, Outline::Pictures houses, LateLayer* layer);
// Forgets all sides and removes the outlines. Rings stay until `ShadowBase` draws the shadow anew.
void clear();

}  // namespace SideRings
