// Stars that glint on controls to draw attention: in the upper left corner, and only one at a time on the
// whole screen.
#pragma once

namespace engine {
class Node;
}
class INode;

namespace Glints {

constexpr int Star = 24003;  // the star's node
// Places a star, which already has a parent, on the control `on`. With `repeats`, it shines again and again, in
// turn with the others. Without, the caller plays it once.
void add(INode* star, const engine::Node* on, bool repeats);
// Whether a repeating star shines now.
bool isShining(const INode* star);

}  // namespace Glints
