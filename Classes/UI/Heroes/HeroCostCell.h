// One thing that growing takes, as the screens of camps, fates and clothes show it: a resource in "ResCanvs"
// or an item in "ItemCanvs", with what the player has and what is needed. Red: too little.
#pragma once

#include "Classes/Data/Goods.h"

class BaseFrame;
class D_Canvas;

// Null hides the cell. A tap on an item explains it.
void showHeroCost(D_Canvas* cell, const Goods* cost, BaseFrame* frame);
// "have" and "/need", as every counter of costs.
void showHaveAndNeed(D_Canvas* cell, int64_t have, int64_t need);
