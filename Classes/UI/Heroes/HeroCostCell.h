// Shows one of the costs of an upgrade, for guardians, fates, skins and peaks: a resource in "ResCanvs" or an
// item in "ItemCanvs", with what the player has and what is needed, in red if he has too little.
#pragma once

#include "Classes/Data/Goods.h"

class BaseFrame;
class D_Canvas;

// Null hides the cell. A tap on an item explains it.
void showHeroCost(D_Canvas* cell, const Goods* cost, BaseFrame* frame);
// Writes what the player has into "HaveNumLabel", in red if it is too little, and "/" with what is needed
// into "NeedNumLabel".
void showHaveAndNeed(D_Canvas* cell, int64_t have, int64_t need);
