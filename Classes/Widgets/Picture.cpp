/*
 * Turns a `Picture` into what the engine can draw, depending on whether its name is that of a
 * sheet's frame or of a file.
 */
#include "Classes/Widgets/Picture.h"

#include "engine/files/KnownPaths.h"
#include "engine/render/NineSlice.h"
#include "engine/render/SheetCache.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"

using namespace engine;

void Picture::resolve() {
    if (kind == ImgFrame || name.empty() || !knownPath(name).empty()) return;
    name += ".pvr.ccz";
    if (knownPath(name).empty()) name.clear();
}

NineSlice* makeNineSlice(const Picture& picture) {
    if (picture.empty()) return nullptr;
    return picture.kind == ImgFrame ? NineSlice::createWithFrame(picture.name)
                                    : NineSlice::create(picture.name);
}

Sprite* makeSprite(const Picture& picture) {
    auto* sprite = autoreleased(new Sprite);
    if (picture.empty())
        sprite->init();
    else if (picture.kind == ImgFrame)
        sprite->initWithFrame(picture.name);
    else
        sprite->init(picture.name);
    return sprite;
}

Rect pictureRect(const Picture& picture, Texture* texture) {
    // A frame that isn't loaded falls through to the whole texture, so `texture` may be null only
    // if the frame is found.
    if (picture.kind == ImgFrame)
        if (SpriteFrame* frame = SheetCache::frame(picture.name)) return frame->getRect();
    return {0, 0, float(texture->getWidth()), float(texture->getHeight())};
}

void dropSprite(Ptr<Sprite>& sprite) {
    if (!sprite) return;
    // Holds the texture beyond the release of the sprite, so that its count can still be read
    // below.
    Ptr<Texture> texture = sprite->getTexture();
    sprite->remove();
    sprite = nullptr;
    // One count is the cache's own, the other is that of `texture` here.
    if (texture && texture->retainCount() == 2) TextureCache::remove(texture);
}
