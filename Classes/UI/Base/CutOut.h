// Moves controls out of the camera cut-out of the screen: those that layouts bind to an edge by the
// attribute Ipx.
#pragma once

class D_Control;
class D_Frame;

// Moves a control away from the edge to which it is bound. If the control's width depends on its parent's,
// the controls inside it are moved, too. `left` and `right`: the widths of the cut-out at both edges, in
// pixels.
void avoidCutOut(D_Control* control, int left, int right);
// Does the same for the controls of a screen, with the cut-out that the phone has reported.
void makeRoomForCutOut(D_Frame* layout);
