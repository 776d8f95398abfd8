#include "Classes/Widgets/D_Scale9Sprite.h"

using namespace engine;

D_Scale9Sprite* D_Scale9Sprite::create(const Picture& picture) {
    if (picture.empty()) return nullptr;
    auto* sprite = autoreleased(new D_Scale9Sprite);
    const bool isReady =
        picture.kind == ImgFrame ? sprite->initWithFrame(picture.name) : sprite->init(picture.name);
    return isReady ? sprite : nullptr;
}

void D_Scale9Sprite::onEnter() {
    constexpr int beforeMap = -1;
    constexpr bool swallows = true;
    NineSlice::onEnter();
    TouchDispatcher::add(this, beforeMap, swallows);
}

void D_Scale9Sprite::onExit() {
    TouchDispatcher::remove(this);
    NineSlice::onExit();
}

bool D_Scale9Sprite::touchBegan(Touch* touch) {
    return isVisible() && Rect({}, getContentSize()).contains(toLocal(touch->getLocation()));
}
