// Pictures of a screen that will open soon are read while there is time for it.
#pragma once

class BaseFrame;
class D_Canvas;

// Makes the screen if nobody has yet, and expects what its layout shows at first.
void readAhead(BaseFrame* screen);
// What a hidden part of it will show.
void readAhead(const D_Canvas& part);
