#include "Classes/Logic/scene/act/PathRender.h"

#include "engine/base/Random.h"
#include "engine/scene/Director.h"

using namespace engine;

PathRender::PathRender() {
    constexpr uint8_t faint = 20;  // opacity of one picture; the trail consists of many on top of each other
    const Size window = Director::winSize();
    m_canvas = RenderTexture::create(int(window.width), int(window.height));
    m_canvas->setPosition(window.width / 2, window.height / 2);
    addChild(m_canvas, -1);
    m_brush = Sprite::create("map/fire.png");
    m_brush->setOpacity(faint);
    setTouchEnabled(true);
}

void PathRender::registerWithTouchDispatcher() {
    constexpr int beforeTheMap = -1;
    // False: the map also gets the touch, and finds the spell under the finger.
    constexpr bool swallows = false;
    TouchDispatcher::add(this, beforeTheMap, swallows);
}

bool PathRender::touchBegan(Touch* touch) {
    if (m_painting) m_last = touch->getLocation();
    return true;
}

void PathRender::touchMoved(Touch* touch) {
    constexpr float shortest = 20;  // shortest distance between two points of the trail
    if (!m_painting) return;
    const Point at = touch->getLocation();
    if (m_last == Nowhere) m_last = at;  // the finger was already down when painting began
    if ((at - m_last).length() <= shortest) return;
    paint(std::exchange(m_last, at), at);
    m_moved(at);
}

// Draws a row of pictures with random sizes, rotations and colours.
void PathRender::paint(Point from, Point to) {
    const Point way = to - from;
    const auto length = int(way.length());
    for (int i = 0; i < length; ++i) {
        m_brush->setPosition(from + way * (float(i) / float(length)));
        m_brush->setRotation(float(randomInt() % 360));
        m_brush->setScale(0.25f + float(randomInt() % 50) / 50);
        m_brush->setColor({uint8_t(128 + randomInt() % 127), 255, 255});
        m_canvas->draw(m_brush);
    }
}

void PathRender::touchEnded(Touch*) {
    m_painting = false;
    m_last = Nowhere;
    m_canvas->clear(0, 0, 0, 0);
    m_ended();
}
