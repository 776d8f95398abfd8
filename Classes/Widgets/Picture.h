// The picture that a control shows, and how it is loaded.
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
    // Replaces the name by that of the file that exists, or clears it if there is none.
    void resolve();
    friend bool operator==(const Picture&, const Picture&) = default;
};

// Null if the picture is missing.
engine::NineSlice* makeNineSlice(const Picture& picture);
// Always returns a sprite; its size is 0 if the picture is missing.
engine::Sprite* makeSprite(const Picture& picture);

// The picture's area in its texture, in pixels from the top left.
engine::Rect pictureRect(const Picture& picture, engine::Texture* texture);

// Removes the sprite from its parent, and frees its texture if nothing else uses it.
void dropSprite(engine::Ptr<engine::Sprite>& sprite);
