#include "Classes/UI/Base/SecondTap.h"

#include <cmath>
#include <utility>

#include "Classes/Widgets/D_Control.h"
#include "engine/base/DoubleTap.h"
#include "engine/base/Time.h"
#include "engine/scene/Director.h"
#include "engine/scene/Thumb.h"
#include "engine/scene/Touch.h"

using namespace engine;

namespace {

constexpr int BeforeAll = -998;  // but for the stage, which only notes that somebody is there

Rect inWindow(const D_Control& control) {
    const Size size = control.getContentSize();
    const Point low = control.toWorld({}), high = control.toWorld({size.width, size.height});
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

struct Guard : Ref, TouchDelegate {
    bool touchBegan(Touch* touch) override {
        const Point at = touch->getLocation(), way = at - std::exchange(last, at);
        return Time::now() < until && place.contains(at) && way.length() < reach;
    }
    void keep(const D_Control& from, float farthest) {
        place = inWindow(from);
        reach = farthest;
        until = Time::now() + 1000 * DoubleTap;
    }
    Rect place;
    Point last;
    float reach = 0;  // from the first tap
    double until = 0;
};

Guard& guard() {
    static Guard* guard = [] {
        auto* made = new Guard;  // lives as long as the game
        TouchDispatcher::add(made, BeforeAll, true);
        return made;
    }();
    return *guard;
}

}  // namespace

void keepSecondTap(const D_Control* button) { guard().keep(*button, INFINITY); }

void expectSecondTap() { guard(); }

void keepSecondTapFrom(const D_Control* risen) {
    guard().keep(*risen, thumb::inWindow(thumb::Width, Director::winSize()));
}
