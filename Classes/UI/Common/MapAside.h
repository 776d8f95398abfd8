// Scrolls the map if the buttons for a selected building cover it, since the player may want to see or drag
// it. Scrolls back when the buttons disappear.
#pragma once

#include <optional>

#include "engine/base/Geometry.h"
#include "engine/base/Ref.h"

class D_Control;
class INode;
class NormalMap;

class MapAside {
public:
    void uncover(NormalMap* map, const INode& house, const D_Control& buttons);
    void comeBack();  // unless the player has moved the map himself

private:
    bool isAside() const;
    static void glide(NormalMap& map, const engine::Rect& view);

    engine::Weak<NormalMap> m_map;
    std::optional<engine::Rect> m_before, m_after;  // the visible part of the map
};
