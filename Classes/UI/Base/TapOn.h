// Does what a tap of the player would do; the lists around the control get the touch, too.
#pragma once

class D_Control;

void tapOn(D_Control* control);
