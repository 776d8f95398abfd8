// The picture that a control shows, and how it is loaded and freed.
#pragma once

#include <string>

#include "engine/base/Geometry.h"
#include "engine/base/Ref.h"

namespace engine {
class NineSlice;
class Sprite;
class Texture;
}  // namespace engine

enum D_CtrlImgType {
    ImgNone = 0,
    ImgFile = 1,   // a file; if it is missing, the one with ".pvr.ccz" added to its name
    ImgFrame = 3,  // a frame of a loaded sprite sheet
};

struct Picture {
    D_CtrlImgType kind = ImgNone;
    std::string name;

    bool empty() const { return kind == ImgNone || name.empty(); }
    // If there is no file of this name, adds ".pvr.ccz" to the name. If that file is missing, too, clears the
    // name. Names of frames stay as they are.
    void resolve();
    friend bool operator==(const Picture&, const Picture&) = default;
};

// Returns a picture whose corners aren't stretched; null if it is missing.
engine::NineSlice* makeNineSlice(const Picture& picture);
// Always returns a sprite; its size is 0 if the picture is missing.
engine::Sprite* makeSprite(const Picture& picture);

// Returns the picture's area in its texture, in pixels from the top left: the whole texture for a file.
engine::Rect pictureRect(const Picture& picture, engine::Texture* texture);

// Removes the sprite from its parent, and frees its texture if nothing else uses it. `sprite` is then null.
void dropSprite(engine::Ptr<engine::Sprite>& sprite);
