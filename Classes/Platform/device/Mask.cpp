#include "Classes/Platform/device/Mask.h"

#include <algorithm>

#include "Classes/Widgets/Picture.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Director.h"

using namespace engine;

namespace {

constexpr int AboveAllScreens = 999;
constexpr int BeforeAllTouches = -9999;
constexpr int FrameCount = 6;
constexpr float FrameSeconds = 0.12f;

// Returns the name of the file that exists; empty if there is none.
std::string resolved(const std::string& file) {
    Picture picture{ImgFile, file};
    picture.resolve();
    return picture.name;
}

}  // namespace

Mask::Mask() {
    const Size window = Director::winSize();
    setContentSize(window);
    Sprite* shade = makeSprite({ImgFile, "ui/res/shade.png"});
    if (Size size = shade->getContentSize(); size.width > 0)
        shade->setScale(window.width / size.width, window.height / size.height);
    shade->setAnchor({0, 0});
    addChild(shade);

    std::vector<std::string> frames;
    for (int i = 1; i <= FrameCount; ++i)
        frames.push_back(resolved(formatText("ui/res/interlude/%03d.png", i)));
    Sprite* spinner = Sprite::create(frames[0]);
    spinner->setPosition(window.width / 2, window.height / 2);
    // At a window height of 720, the spinner is as large as its picture. In windows narrower than 4:3, the
    // width limits its size.
    spinner->setScale(std::min(window.width / 960, window.height / 720));
    spinner->run(RepeatForever::create(Frames::create(frames, FrameSeconds)));
    addChild(spinner);
}

Ptr<Mask> Mask::show(Layer* layer) {
    auto mask = Ptr<Mask>::adopt(new Mask);
    mask->m_layer = layer;
    mask->m_layerWasTouchable = layer->isTouchEnabled();
    layer->setTouchEnabled(false);
    layer->addChild(mask, AboveAllScreens);
    return mask;
}

void Mask::onEnter() {
    Node::onEnter();
    constexpr bool swallows = true;
    TouchDispatcher::add(this, BeforeAllTouches, swallows);
}

void Mask::onExit() {
    TouchDispatcher::remove(this);
    if (m_layer && m_layerWasTouchable) m_layer->setTouchEnabled(true);
    Node::onExit();
}
