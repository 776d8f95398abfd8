// Lets bubbles over buildings and over the pedlar fade while they are under a bar at the screen's edge. A
// half-covered bubble would look like a part of the bar.
#pragma once

class D_Canvas;

// Called on every frame with the town's screen.
void keepBarsClear(D_Canvas& screen, float seconds);
