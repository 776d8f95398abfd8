// Whoever fights stands in a ring of his side's colour, in place of his shadow; around heroes of the other side
// runs a red line, around one's own a pale one.
#pragma once

#include "Classes/Logic/scene/node/Outline.h"

class INode;

namespace SideRings {

void give(INode* node, bool own);
bool isOwn(const INode* node);
// A hero whom houses hide is seen over their pictures in his side's colour, in that layer.
void showOver(INode* hero, Outline::Pictures houses, LateLayer* layer);
void clear();  // the battle is over

}  // namespace SideRings
