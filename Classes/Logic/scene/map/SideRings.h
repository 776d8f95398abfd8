// Whoever fights stands in a ring of his side's colour, in place of his shadow; around heroes of the other side
// runs a red line, around one's own a pale one.
#pragma once

class INode;
class LateLayer;

namespace SideRings {

void give(INode* node, bool own);
bool isOwn(const INode* node);
// The line around a hero whom a house hides is seen over it, in that layer; null: he isn't hidden.
void showLineOver(INode* hero, LateLayer* layer);
void clear();  // the battle is over

}  // namespace SideRings
