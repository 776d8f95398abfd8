#include "tests/support/EngineTest.h"

#include "engine/scene/Director.h"
#include "engine/scene/Host.h"

EngineTest::EngineTest()
    : before(engine::Director::scene()), scene(engine::Ptr<engine::Node>::adopt(new engine::Node)) {
    engine::Director::runScene(scene);
}

EngineTest::~EngineTest() {
    engine::Director::runScene(before);
    engine::hostFrame(0.f);  // leaves no touches and no objects in the pool to the next test
}

void EngineTest::frame(float dt, int count) {
    for (int i = 0; i < count; ++i) engine::hostFrame(dt);
}

void EngineTest::touch(engine::TouchDispatcher::Phase phase, float x, float y, int finger) {
    engine::hostTouch(phase, finger, x, engine::Director::winSize().height - y);
    frame(0);  // input is handled in the next frame
}

void EngineTest::tap(float x, float y) {
    touch(Down, x, y);
    touch(Up, x, y);
}
