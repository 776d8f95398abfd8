// Moves controls out of the camera cut-out of the screen: those that layouts bind to an edge by Ipx.
#pragma once

class D_Control;
class D_Frame;

// Moves a control, and what is in it if it is as wide as the screen.
void avoidCutOut(D_Control* control, int left, int right);
// Moves all controls of a screen, for the cut-out that the phone has reported.
void makeRoomForCutOut(D_Frame* layout);
