// Lets bubbles over buildings and over the pedlar fade while they are under a bar at the screen's edge. A
// half-covered bubble would look like a part of the bar.
#pragma once

class D_Canvas;

// Called in each frame in which the town's screen is shown.
void keepBarsClear(D_Canvas& screen, float seconds);
