// Guides for upgrading the Great Lamp, for a Hero Porch with the first hero, and for the player's name.
#include <algorithm>

#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Heroes/HeroNews.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Guide/GuideSteps.h"

using namespace guide;

namespace {

enum : uint32_t {
    TextSmallLamp = 45244,
    TextNudgeBuilders = 45245,
    TextNeedsPorch = 45246,
    TextWhoSitsThere = 45247,
    TextOneOfUs = 45250,
    TextNameForDoor = 45251
};

using namespace Houses;
constexpr const char* PorchScreen = "HeroSiteFrame";
const GuideTarget firstHero = row(PorchScreen, "ListBoxCanvs.HeroListBox", "HeroCanvs");

bool isWorkedOn(uint16_t kind) { return buildingOf(kind) && !buildingOf(kind)->IsIdle(); }

bool isHeroOnPorch() {
    const auto& heroes = player().GetHeroList();
    return std::any_of(heroes.begin(), heroes.end(), [](const auto& entry) { return entry.second->site; });
}

// The names of steps, in their order.
enum PorchSteps { HurriesLamp = 1, WantsPorch, HurriesPorch, PorchStands, LeavesPorch };

// Runs a step for the lamp; once the lamp has its second level, the guide goes on with the porch instead.
template <class Act>
GuideAction whileLampIsSmall(Act act) {
    return [act] { return lampLevel() > 1 ? GuideTurn::to(WantsPorch) : act(); };
}

GuideTurn selectLamp() {
    selectBuilding(buildingOf(GreatLamp));
    // Ends the moving of a building, which the player may have begun.
    constexpr bool withEffects = true;
    SceneManager::GetInstance()->GetSelfScene()->NodeMoveEnd(withEffects);
    return isWorkedOn(GreatLamp) ? GuideTurn::to(HurriesLamp) : GuideTurn::show();
}

GuideTurn upgradeLamp() {
    if (isWorkedOn(GreatLamp)) return GuideTurn::to(HurriesLamp);
    constexpr bool withCredits = true;  // sparks pay for missing coins and dew
    if (const Building* lamp = buildingOf(GreatLamp))
        player().RequestUpgradeBuilding(lamp->GetID(), withCredits);
    return GuideTurn::stay();
}

// Selects the lamp once the work on it has begun.
GuideTurn lookAtLamp() {
    selectSilently(buildingOf(GreatLamp));
    return isWorkedOn(GreatLamp) ? GuideTurn::show() : GuideTurn::stay();
}

// Returns the step for the state of the porch: missing, being built, or finished. `CheckStep` jumps ahead to
// this step, and skips those before it.
PorchSteps porchStep() {
    const Building* porch = buildingOf(HeroPorch);
    if (!porch) return WantsPorch;
    return porch->GetLvl() > 0 ? PorchStands : HurriesPorch;
}

GuideTurn lookForPorch() {
    selectBuilding(nullptr);
    const PorchSteps step = porchStep();
    return step == WantsPorch ? GuideTurn::show() : GuideTurn::to(step);
}

// Selects the porch while it is being built. Until the server has accepted the order, there is no porch.
GuideTurn lookAtWork() {
    const PorchSteps step = porchStep();
    if (step == WantsPorch) return GuideTurn::stay();
    if (step != HurriesPorch) return GuideTurn::to(step);
    selectSilently(buildingOf(HeroPorch));
    return GuideTurn::show();
}

void openPorchScreen() {
    const Building* porch = buildingOf(HeroPorch);
    Screens::show(PorchScreen, {.building = porch ? porch->GetID() : 0});
    selectBuilding(nullptr);
}

// Posts the first hero of the list on the porch.
GuideTurn placeFirstHero() {
    const Building* porch = buildingOf(HeroPorch);
    const engine::Node* first = firstHero();
    if (!porch || !first) return GuideTurn::end();
    player().SetHeroBase(*porch, player().GetHeroById(uint32_t(first->getTag())));
    return GuideTurn::show();
}

GuideTurn askForName() {
    player().CheckName();
    return GuideTurn::end();
}

class GuideFrameHeroSite : public IGuideFrame {
public:
    GuideFrameHeroSite();
    static GuideFrameHeroSite* Instance() { return single<GuideFrameHeroSite>(); }
    void CheckStep() override;

protected:
    GuideBegin begins() override;
    bool isLearned() override;
};

class GuideFrameName : public IGuideFrame {
public:
    GuideFrameName();
    static GuideFrameName* Instance() { return single<GuideFrameName>(); }

protected:
    GuideBegin begins() override;
};

}  // namespace

// --- The Great Lamp, and a porch

GuideFrameHeroSite::GuideFrameHeroSite()
    : IGuideFrame(
          Guide::HeroSite,
          {{.act = deselectBuilding(), .text = TextSmallLamp},
           {.act = whileLampIsSmall([] { return GuideTurn::show(); }), .target = building(GreatLamp)},
           {.act = whileLampIsSmall(selectLamp), .target = control("GameFrame", "ButtomCanvas.UpgradeBtn")},
           {.act = whileLampIsSmall(upgradeLamp)},
           {.name = HurriesLamp,
            .act = whileLampIsSmall(lookAtLamp),
            .text = TextNudgeBuilders,
            .target = control("GameFrame", "ButtomCanvas.SpeedBtn"),
            .hand = true,
            .panel = GuidePanel::Left},
           {.act = whileLampIsSmall(hurry(GreatLamp))},

           {.name = WantsPorch,
            .act = lookForPorch,
            .text = TextNeedsPorch,
            .target = shopButton(),
            .hand = true},
           {.act = openShop(), .target = shelfWith(HeroPorch)},
           {.act = openShelfWith(HeroPorch), .target = cardOf(HeroPorch)},
           {.act = place(HeroPorch, Otherwise::Wait), .target = placingButton()},
           {.act = confirmPlacing()},
           {.name = HurriesPorch, .act = lookAtWork, .target = control("GameFrame", "ButtomCanvas.SpeedBtn")},
           {.act = hurry(HeroPorch)},

           {.name = PorchStands,
            .act = deselectBuilding(),
            .text = TextWhoSitsThere,
            .target = building(HeroPorch),
            .hand = true,
            .panel = GuidePanel::Left},
           {.act = choose(HeroPorch), .target = control("GameFrame", "ButtomCanvas.FunctionBtn")},
           {.act = openPorchScreen, .target = firstHero},
           {.act = placeFirstHero, .target = control(PorchScreen, "CloseImg")},
           {.name = LeavesPorch, .act = [this] {
                constexpr bool animated = true;
                Screens::close(PorchScreen, animated);
                // The server may not have answered yet.
                return isLearned() ? GuideTurn::end() : GuideTurn::leave();
            }}}) {}

GuideBegin GuideFrameHeroSite::begins() {
    if (!StepManager::Instance()->IsGuideFinish(Guide::HeroAltar) || !isQuietCity()) return GuideBegin::Later;
    return isLearned() ? GuideBegin::Learned : GuideBegin::Now;
}

// A player whose lamp has the third level has got on without this guide.
bool GuideFrameHeroSite::isLearned() { return lampLevel() > 2 || isHeroOnPorch(); }

void GuideFrameHeroSite::CheckStep() {
    if (isNext(LeavesPorch) && !Screens::isShown(PorchScreen) && isLearned()) return Close();
    if (lampLevel() == 1 && isWorkedOn(GreatLamp)) return goTo(HurriesLamp);
    if (lampLevel() > 1) goTo(porchStep());
}

// --- A name

GuideFrameName::GuideFrameName()
    : IGuideFrame(Guide::Name, {{.text = TextOneOfUs}, {.text = TextNameForDoor}, {.act = askForName}}) {}

GuideBegin GuideFrameName::begins() {
    if (!isMainCity()) return GuideBegin::Later;
    if (!player().GetName().empty()) return GuideBegin::Learned;
    return nowIf(isQuietCity() && StepManager::Instance()->IsGuideFinish(Guide::Battle));
}

void InstallPorchGuides() {
    HeroNews::stationed.listen([](Building*) { StepManager::Instance()->checkStep(); });
    Screens::add("GuideFrameHeroSite", [] { return GuideFrameHeroSite::Instance(); });
    Screens::add("GuideFrameName", [] { return GuideFrameName::Instance(); });
}
