// Where a control lies for others: for what flies to it, points at it or stands over it.
#pragma once

#include "engine/scene/Node.h"

// On the screen.
inline engine::Point middleOf(const engine::Node* node) {
    const engine::Size size = node->getContentSize();
    return node->toWorld({size.width / 2, size.height / 2});
}

// The position that brings a node to a place of the screen. One that the layout lacks stays where it is.
inline engine::Point positionAt(const engine::Node* node, engine::Point onScreen) {
    return node->getParent() ? node->getParent()->toLocal(onScreen) : node->getPosition();
}
