// To the Folk Moot, where each folk has a guardian.
#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Camp/Player_Camp.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/HeroCamps/HeroCampFrame.h"

using namespace guide;

namespace {

using namespace Houses;

void addGuardianGuide() {
    constexpr const char *moot = "HeroCampFrame", *first = "MainCanvs.ItemCanvs_1",
                         *wakes = "MainCanvs.ItemCanvs_1.BtnCanvs";
    const auto gift = [](const char* number) { return std::string("BaseCanvs.SkillCanvs.Canvs_") + number; };
    const auto tell = [=](int text, const char* number) {
        return GuideStep{.act = press(moot, gift(number)),
                         .text = text,
                         .target = control(moot, gift(number)),
                         .panel = GuidePanel::Left,
                         .npc = GuideNpcSame};
    };
    add({.guide = Guide::CampActive,
         .steps = {{.text = 117577, .npc = GuideNpcSame},
                   {.target = building(FolkMoot)},
                   {.act = choose(FolkMoot), .target = control("GameFrame", "ButtomCanvas.HeroCampBtn")},
                   after(open(moot), say(117578, moot, wakes, true)),
                   {.act =
                        [=] {
                            if (const D_Control* button = controlOf(moot, wakes))
                                RequestProtectorActivate(uint8_t(button->getTag()));
                        },
                    .target = control(moot, first)},
                   {.act =
                        [=] {
                            if (!Screens::isShown(moot)) return GuideTurn::end();
                            if (!Player_Camp::IsCampProtectorActive()) return GuideTurn::stay();
                            HeroCampFrame::Instance()->_setCurHeroCampId(1);
                            return GuideTurn::show();
                        },
                    .text = 125510,
                    .target = control(moot, gift("1")),
                    .panel = GuidePanel::Left,
                    .npc = GuideNpcSame},
                   tell(125511, "2"),
                   tell(125512, "3"),
                   {.text = 117579, .panel = GuidePanel::Right, .npc = GuideNpcSame}},
         .begins = [] { return nowIf(isQuietCity() && Player_Camp::camp()); }});
}

}  // namespace

void InstallHeroCampGuide() { addGuardianGuide(); }
