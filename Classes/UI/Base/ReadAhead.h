// Loads the pictures of a screen that will open soon, while there is time for it.
#pragma once

class BaseFrame;
class D_Canvas;

// Loads the screen's layout if it isn't loaded yet, and preloads the pictures that it shows at first.
void readAhead(BaseFrame* screen);
// Preloads the pictures of a hidden part of a screen.
void readAhead(const D_Canvas& part);
