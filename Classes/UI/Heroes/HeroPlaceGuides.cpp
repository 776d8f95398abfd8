// Guides about posts for heroes besides porches: towers, and the Carved Post.
#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/FindHero.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Guide/GuideSteps.h"

using namespace guide;

namespace {

enum : uint32_t {
    TextHeroesInTower = 31473,
    TextWhoMayMoveIn = 31474,
    TextNeedsModel = 45330,
    TextChooseLikeness = 45331,
    TextPostLearnsSkill = 45332,
    TextPostLimitsSkill = 45333
};

void addTowerGuide() {
    constexpr const char* tower = "HeroTowerFrame";
    add({.guide = Guide::HeroTower,
         .steps = {say(TextHeroesInTower, tower, "HeroCanvas"), say(TextWhoMayMoveIn, tower, "ListBoxCanvs")},
         .begins = [=] {
             if (findHero([](const Hero& hero) { return hero.tower; })) return GuideBegin::Learned;
             return nowIf(isMainCity() && Screens::isShown(tower));
         }});
}

void addPostGuide() {
    constexpr const char* carving = "HeroTotemFrame";
    add({.guide = Guide::HeroTotem,
         .steps = {{.text = TextNeedsModel},
                   {.target = building(Houses::CarvedPost)},
                   {.act = choose(Houses::CarvedPost),
                    .target = control("GameFrame", "ButtomCanvas.HeroTotemInBtn")},
                   after(
                       [=] {
                           if (const Building* house = buildingOf(Houses::CarvedPost))
                               Screens::show(carving, {.building = house->GetID()});
                       },
                       say(TextChooseLikeness, carving, "ListBoxCanvs")),
                   say(TextPostLearnsSkill, carving, "HeroCanvas.InfoBkg.IconImg"),
                   say(TextPostLimitsSkill, carving, "HeroCanvas.GuideCanvas")},
         .begins = [=] {
             if (!isMainCity()) return GuideBegin::Later;
             if (findHero([](const Hero& hero) { return hero.totem; })) return GuideBegin::Learned;
             return nowIf(isQuietCity() && buildingOf(Houses::CarvedPost));
         }});
}

}  // namespace

void InstallHeroPlaceGuides() {
    addTowerGuide();
    addPostGuide();
}
