// Whoever fights stands in a ring of his side's colour, in place of his shadow; around heroes of the other side
// runs a red line, around one's own a pale one.
#pragma once

class INode;

namespace SideRings {

void give(INode* node, bool own);
bool isOwn(const INode* node);
void clear();  // the battle is over

}  // namespace SideRings
