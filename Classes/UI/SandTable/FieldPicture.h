// Shows a field of the Sand Table in a window: the ground, and what is on it.
#pragma once

class D_Control;
class SandTableField;
struct T_STL_PLOT;

// Draws the picture in the middle of `place`, and removes everything else from there.
void showFieldPicture(D_Control* place, const T_STL_PLOT& plot, int level, float scale);
