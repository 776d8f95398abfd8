// Keeps the scroll positions of a screen's lists while it is refreshed. The destructor restores them, however
// the lists were filled.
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
        int rows;              // how many rows the list had at first
        engine::Point offset;  // its scroll offset at that time
    };
    void note(const D_Canvas* canvas);  // stores the places of the canvas's lists
    std::vector<Place> m_places;
};
