// Which picture a control shows, and how a name becomes one.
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
    ImgFile = 1,   // a file; when it is missing, the same name with ".pvr.ccz" behind
    ImgFrame = 3,  // a frame of a loaded sprite sheet
};

struct Picture {
    D_CtrlImgType kind = ImgNone;
    std::string name;

    bool empty() const { return kind == ImgNone || name.empty(); }
    // Puts the name of the file that is really there, nothing when there is none.
    void resolve();
    friend bool operator==(const Picture&, const Picture&) = default;
};

// Null for a picture that can't be had.
engine::NineSlice* makeNineSlice(const Picture& picture);
// Always a sprite, of size 0 for a picture that can't be had.
engine::Sprite* makeSprite(const Picture& picture);

// Where the picture lies in its texture, in pixels from the top left.
engine::Rect pictureRect(const Picture& picture, engine::Texture* texture);

// Takes the sprite off its parent and forgets its texture when nobody else shows it.
void dropSprite(engine::Ptr<engine::Sprite>& sprite);
