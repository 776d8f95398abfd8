// A cut-out in the screen, where the camera sits: what layouts bind to an edge by Ipx gives way to it.
#pragma once

class D_Control;
class D_Frame;

// The control, and what a container as wide as the screen holds.
void avoidCutOut(D_Control* control, int left, int right);
// Every one of a screen's controls, for the cut-out that the phone has told of.
void makeRoomForCutOut(D_Frame* layout);
