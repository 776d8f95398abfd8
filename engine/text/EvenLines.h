// Makes the lines of a text about equally long, so that the last one isn't much shorter: always in centred
// texts, in others only if the last line would be too short.
#pragma once

namespace engine {

// Returns about the smallest width, between `widestWord` and `room`, at which the text doesn't need more
// lines. `fits` tells whether a width is enough.
template <class Fits>
float narrowestWidth(float widestWord, float room, Fits&& fits) {
    constexpr float closeEnough = 4;
    float least = widestWord, enough = room;
    while (enough - least > closeEnough) {
        const float middle = (least + enough) / 2;
        if (fits(middle))
            enough = middle;
        else
            least = middle;
    }
    return enough;
}

// The part of the width that the last line of a text that isn't centred has to fill; otherwise all lines are
// made equally long.
constexpr float minLastLineOfWords = 0.25f, minLastLineOfIdeographs = 0.67f;

}  // namespace engine
