#include "Classes/UI/Guide/ModeGuides.h"

#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Platform/base/Screens.h"

namespace {

SelfScene& hill() { return *SceneManager::GetInstance()->GetSelfScene(); }

}  // namespace

namespace guide {

bool isExperienced() {
    constexpr uint32_t enoughPower = 10'000;
    return GetMainPlayer()->GetBattlePower() >= enoughPower;
}

GuideBegin nowIf(bool due) { return due ? GuideBegin::Now : GuideBegin::Later; }

std::vector<GuideStep> throughSignpost(int text, const Entrance& way, std::vector<GuideStep> inside) {
    constexpr int isThere = 4, opens = 3;
    const auto post = [=] { return hill().GetMapLayer()->GetMapNode(way.signpost); };
    const auto tap = [=](engine::Point at) { hill().MapTouched(way.area, int(at.x), int(at.y), nullptr); };
    std::vector<GuideStep> steps = {
        {.act = [=] { return Screens::isShown(way.screen) ? GuideTurn::to(isThere) : GuideTurn::show(); },
         .text = text},
        {.act = [=] { return post() ? GuideTurn::show() : GuideTurn::to(isThere); },
         .target = [=] { return nodeInView(post()); }},
        {.act =
             [=] {
                 if (!hill().signpostChoice(way.choice)) tap({});
                 return hill().signpostChoice(way.choice) ? GuideTurn::show() : GuideTurn::to(opens);
             },
         .target = [=] { return nodeInView(hill().signpostChoice(way.choice)); }},
        {.act = [=] {
            if (GetMainPlayer()->GetName().empty()) return GuideTurn::end();
            if (const INode* choice = hill().signpostChoice(way.choice)) tap(choice->getPosition());
            return GuideTurn::leave();
        }}};
    steps.insert(steps.end(), inside.begin(), inside.end());
    return steps;
}

std::function<int(int)> followSignpost(const Entrance& way) {
    return [=](int step) {
        if (Screens::isShown(way.screen) && step <= 3) return 4;
        return hill().signpostChoice(way.choice) && step <= 1 ? 2 : step;
    };
}

}  // namespace guide
