// Draws heroes and pets in the cells of a line-up.
#pragma once

#include "engine/base/Geometry.h"

class D_Canvas;
class D_Control;

// Shows a hero of this kind and his level. If `hero` is 0, the cell is empty.
void showGuard(D_Canvas* cell, int hero, int level);
// Adds only the figure of a hero or pet. `size`: 1 for the size on a map. `beside`: how far it is from the
// middle of `stand`, in pixels.
void showFigure(D_Control* stand, int hero, float size = 0.55f, engine::Point beside = {});
