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
    // Scrolls the map if `buttons` covers the building.
    void uncover(NormalMap* map, const INode& house, const D_Control& buttons);
    // Scrolls back, unless the player has moved the map himself.
    void comeBack();

private:
    bool isAside() const;
    static void glide(NormalMap& map, const engine::Rect& view);

    engine::Weak<NormalMap> m_map;
    // The visible part of the map, before and after it was scrolled. `m_before` is empty if the map wasn't
    // scrolled.
    std::optional<engine::Rect> m_before, m_after;
};
