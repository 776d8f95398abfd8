// Where heirlooms come from, and what can be written on heroes.
#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/SoulArms/Player_SoulArms.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/Runes/ComposeHeroPosyFrame.h"

using namespace guide;

namespace {

using namespace Houses;
constexpr const char *Heroes = "HeroFrame", *Workshop = "ComposeHeroPosyFrame";

// The house has to be found, not built.
void addSmithyGuide() {
    add({.guide = Guide::SoulArms,
         .steps = {{.act = chooseNothing(), .text = 117739},
                   {.text = 117740, .target = control("GameFrame", "CanvasShop.ShopCanvs"), .hand = true},
                   {.act = openShop(), .target = shelfWith(Smithy)},
                   {.act = openShelfWith(Smithy), .target = cardOf(Smithy)},
                   {.act = [] { return GuideTurn::end(); }}},
         .begins = [] {
             if (!isMainCity()) return GuideBegin::Later;
             if (houseOf(Smithy)) return GuideBegin::Learned;
             return isQuietCity() && Player_SoulArms::Instance()->IsSoulArmsOpen() ? GuideBegin::Now
                                                                                   : GuideBegin::Later;
         }});
}

GuideStep ofWorkshop(int text, const char* tab) {
    GuideStep step = beside(text, Workshop, tab);
    step.act = [] { return Screens::isShown(Workshop) ? GuideTurn::show() : GuideTurn::end(); };
    return step;
}

void addLettersGuide() {
    constexpr uint32_t neededPower = 10'000;
    enum { AtWorkshop = 5 };
    add({.guide = Guide::HeroPosy,
         .steps = {{.text = 45321},
                   beside(45322, Heroes, "HeroInfoCanvs.HeroPosyCanvs.Canvs_2"),
                   beside(45323, Heroes, "HeroInfoCanvs.HeroPosyCanvs.CanvsTop"),
                   beside(45324, Heroes, "HeroInfoCanvs.HeroPosyCanvs.MeltigCanvs", true),
                   {.act =
                        [] {
                            ComposeHeroPosyFrame::Instance()->Show(HeroFrame::Instance());
                            return GuideTurn::to(AtWorkshop);
                        }},
                   ofWorkshop(45325, "CanvasTab_1"),
                   ofWorkshop(45326, "CanvasTab_4"),
                   ofWorkshop(45327, "CanvasTab_3"),
                   ofWorkshop(45328, "CanvasTab_2"),
                   {.act = [] { return GuideTurn::end(); }}},
         .begins =
             [] {
                 if (!isMainCity()) return GuideBegin::Later;
                 for (auto [id, hero] : ownHeroes())
                     if (hero->GetPosyLvl() || hero->HasPosys()) return GuideBegin::Learned;
                 return Screens::isShown(Heroes) && ownBattlePower() >= neededPower ? GuideBegin::Now
                                                                                    : GuideBegin::Later;
             },
         .follow =
             [](int step) { return Screens::isShown(Workshop) ? std::max(step, int(AtWorkshop)) : step; },
         .onlyOnce = true});
}

}  // namespace

void InstallGearGuides() {
    addSmithyGuide();
    addLettersGuide();
}
