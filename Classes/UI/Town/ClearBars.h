// Half a bubble under a bar at the screen's edge looks like a part of the bar: bubbles over houses fade before they
// come to lie there.
#pragma once

class D_Canvas;

// Each frame, for the town's screen.
void keepBarsClear(D_Canvas& screen, float seconds);
