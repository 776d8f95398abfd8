// Shows a field of the Sand Table in a window: the ground, what is on it, and what its upgrade costs.
#pragma once

class D_Control;
class D_Label;
struct T_STL_BuildLvlInfo;
struct T_STL_PLOT;

// Draws the picture in the middle of `place`, and removes everything else from there. `level`: the level of
// the field's building. `scale`: 1 for the size on the map.
void showFieldPicture(D_Control* place, const T_STL_PLOT& plot, int level, float scale);
// Shows the red ink that the upgrade to this level costs. If the player has less, the number is red.
void showUpgradePrice(D_Label* label, const T_STL_BuildLvlInfo& next);
