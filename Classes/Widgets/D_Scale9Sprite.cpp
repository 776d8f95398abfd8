#include "Classes/Widgets/D_Scale9Sprite.h"

using namespace engine;

D_Scale9Sprite* D_Scale9Sprite::create(const Picture& picture) {
    auto sprite = Ptr<D_Scale9Sprite>::adopt(new D_Scale9Sprite);
    bool ready = !picture.empty() && (picture.kind == ImgFrame ? sprite->initWithFrame(picture.name)
                                                               : sprite->init(picture.name));
    if (!ready) return nullptr;
    sprite->retain();
    return autoreleased(sprite.get());
}

void D_Scale9Sprite::onEnter() {
    NineSlice::onEnter();
    TouchDispatcher::add(this, -1, true);
}

void D_Scale9Sprite::onExit() {
    TouchDispatcher::remove(this);
    NineSlice::onExit();
}

bool D_Scale9Sprite::touchBegan(Touch* touch) {
    return isVisible() && Rect({}, getContentSize()).contains(toLocal(touch->getLocation()));
}
