// Draws heroes and pets in the cells of a line-up.
#pragma once

#include "engine/base/Geometry.h"

class D_Canvas;
class D_Control;

// Hero 0 shows an empty cell.
void showGuard(D_Canvas* cell, int hero, int level);
// Adds only the figure of a hero or pet. `beside`: how far it is from the middle of `stand`.
void showFigure(D_Control* stand, int hero, float size = 0.55f, engine::Point beside = {});
