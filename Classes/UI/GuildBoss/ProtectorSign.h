// Shows the guardian who accompanies a group of heroes: his picture and level, or a grey sign if there is
// none.
#pragma once

#include <vector>

class D_Canvas;
class Hero;

// `canvas`: a control with the image "ImgBkg" and the canvas "Info".
void showProtector(D_Canvas* canvas, const std::vector<const Hero*>& heroes);
