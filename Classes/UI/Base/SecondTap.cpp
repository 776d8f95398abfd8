#include "Classes/UI/Base/SecondTap.h"

#include "Classes/Widgets/D_Control.h"
#include "engine/base/DoubleTap.h"
#include "engine/base/Time.h"
#include "engine/scene/Touch.h"

using namespace engine;

namespace {

constexpr int BeforeAll = -998;  // but for the stage, which only notes that somebody is there

struct Guard : Ref, TouchDelegate {
    bool touchBegan(Touch* touch) override {
        return Time::now() < until && button.contains(touch->getLocation());
    }
    Rect button;
    double until = 0;
};

}  // namespace

void keepSecondTap(const D_Control* button) {
    static Guard* guard = [] {
        auto* made = new Guard;  // lives as long as the game
        TouchDispatcher::add(made, BeforeAll, true);
        return made;
    }();
    const Size size = button->getContentSize();
    const Point low = button->toWorld({}), high = button->toWorld({size.width, size.height});
    guard->button = {low.x, low.y, high.x - low.x, high.y - low.y};
    guard->until = Time::now() + 1000 * DoubleTap;
}
