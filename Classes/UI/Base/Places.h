// Positions of controls on the screen, for what flies to them, points at them or is placed over them.
#pragma once

#include "engine/scene/Node.h"

// The middle of a node, in screen coordinates.
inline engine::Point middleOf(const engine::Node* node) {
    const engine::Size size = node->getContentSize();
    return node->toWorld({size.width / 2, size.height / 2});
}

// The position that moves a node to a point of the screen. A control that the layout lacks stays where it is.
inline engine::Point positionAt(const engine::Node* node, engine::Point onScreen) {
    return node->getParent() ? node->getParent()->toLocal(onScreen) : node->getPosition();
}
