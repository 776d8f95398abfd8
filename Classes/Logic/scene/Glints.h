// Glints on what wants to be seen: in the corner of it on which light falls, away from words, and one at a time on the
// whole screen.
#pragma once

namespace engine {
class Node;
}
class INode;

namespace Glints {

constexpr int Star = 24003;  // the node that glints
void add(INode* star, const engine::Node* on);

}  // namespace Glints
