// Which guardian comes along with a group of heroes: its picture and level, or the grey sign of none.
#pragma once

#include <vector>

class D_Canvas;
class Hero;

void showProtector(D_Canvas* canvas, const std::vector<const Hero*>& heroes);
