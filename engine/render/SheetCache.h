// Sprite sheets: many small pictures in one, with a list of their names.
#pragma once

#include <string>

#include "engine/render/Sprite.h"

namespace engine {

// Sprites keep showing the frames of a sheet that was removed. If several sheets have a frame of the same
// name, `frame` returns that of the first sheet by file name.
struct SheetCache {
    // `file` is the list, which names the picture. Does nothing if the sheet was added already.
    static void add(const std::string& file);
    static SpriteFrame* frame(const std::string& name);  // null when unknown
    static void remove(const std::string& file);
};

}  // namespace engine
