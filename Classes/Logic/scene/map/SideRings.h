// Whoever fights stands in a ring of his side's colour, in place of his shadow; around heroes of the other side
// runs a red line.
#pragma once

class INode;

namespace SideRings {

void give(INode* node, bool own);
void clear();  // the battle is over

}  // namespace SideRings
