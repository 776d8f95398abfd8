// Lines about as long as each other, so that no word is left alone in the last one.
#pragma once

namespace engine {

// How narrow a text may get, between its widest word and the room it has, until it doesn't fit its lines any more.
template <class Fits>
float narrowestWidth(float widestWord, float room, Fits&& fits) {
    constexpr float closeEnough = 4;
    while (room - widestWord > closeEnough) {
        const float middle = (widestWord + room) / 2;
        (fits(middle) ? room : widestWord) = middle;
    }
    return room;
}

}  // namespace engine
