// Keeps the scroll positions of all lists of a screen while it is refreshed: the destructor restores them,
// however each list was filled.
#pragma once

#include <vector>

#include "engine/base/Geometry.h"
#include "engine/base/Ref.h"

class D_Canvas;
class D_ListBox;

class KeepScrollPositions {
public:
    explicit KeepScrollPositions(const D_Canvas* screen);
    ~KeepScrollPositions();
    KeepScrollPositions(const KeepScrollPositions&) = delete;
    KeepScrollPositions& operator=(const KeepScrollPositions&) = delete;

private:
    struct Place {
        engine::Weak<D_ListBox> list;
        int rows;
        engine::Point offset;
    };
    void note(const D_Canvas* canvas);
    std::vector<Place> m_places;
};
