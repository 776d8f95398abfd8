// What the short guides to the game's modes have in common: whom they are for, and the way past a signpost on
// the hill.
#pragma once

#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Guide/GuideSteps.h"

namespace guide {

bool isExperienced();  // by battle power: he finds his way alone
GuideBegin nowIf(bool due);

// The screen may have closed meanwhile: the guide ends then.
template <class Act>
GuideAction on(const char* screen, Act act) {
    return [=] {
        if (!Screens::isShown(screen)) return GuideTurn::end();
        return act(), GuideTurn::show();
    };
}

struct Entrance {
    int signpost;  // map node
    int area;
    int choice;  // what has to be tapped there
    const char* screen;
};
// Words, the signpost, the right one of its choices, and through that door. What the screen says follows.
std::vector<GuideStep> throughSignpost(int text, const Entrance& way, std::vector<GuideStep> inside);
std::function<int(int)> followSignpost(const Entrance& way);

}  // namespace guide

void InstallDefenceGuides();
void InstallBestOfThreeGuides();
