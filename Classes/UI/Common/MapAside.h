// Whoever has chosen a house wants to see it, and may want to drag it: the map moves it out from under its buttons, and
// comes back when they go.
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
    std::optional<engine::Rect> m_before, m_after;  // what was seen of it
};
