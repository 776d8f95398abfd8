// Lines about as long as each other, so that no word is left alone in the last one: always where they are centred,
// elsewhere when it would happen.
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

// How much of a line's width the last one needs, so that the others needn't share with it.
constexpr float minLastLineOfWords = 0.25f, minLastLineOfIdeographs = 0.67f;

}  // namespace engine
