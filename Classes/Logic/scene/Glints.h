// Stars that glint on controls to draw attention: in the upper left corner, and only one at a time on the
// whole screen.
#pragma once

namespace engine {
class Node;
}
class INode;

namespace Glints {

constexpr int Star = 24003;  // the star's node
// Places a star, which already has a parent, on the control `on`. From now on, this star and all others shine
// in turn.
void add(INode* star, const engine::Node* on);

}  // namespace Glints
