// Who stands on a cell of the other side's line-up, as its screen shows it.
#pragma once

#include "engine/base/Geometry.h"

class D_Canvas;
class D_Control;

// Hero 0: nobody.
void showGuard(D_Canvas* cell, int hero, int level);
// Only his figure, so much beside the middle of where he stands.
void showFigure(D_Control* stand, int hero, float size = 0.55f, engine::Point beside = {});
