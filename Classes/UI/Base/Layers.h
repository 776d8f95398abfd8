// What lies over what on the screen, beside the order in which windows were opened.
#pragma once

constexpr int AboveOtherWindows = 101;  // a question, or what was just won
