// A field of the sand table on a screen: its piece of ground, with what stands there.
#pragma once

class D_Control;
class SandTableField;
struct T_STL_PLOT;

// In the middle of its place, which holds nothing else.
void showFieldPicture(D_Control* place, const T_STL_PLOT& plot, int level, float scale);
