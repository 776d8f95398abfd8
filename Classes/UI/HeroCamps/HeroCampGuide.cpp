// The guide to the Folk Moot, where each race has a guardian.
#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Camp/Player_Camp.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/HeroCamps/HeroCampFrame.h"

using namespace guide;
using namespace Houses;

namespace {

enum : uint32_t {
    TextGuardiansSleep = 117577,
    TextWakeThisOne = 117578,
    TextGuardianHelps = 117579,
    TextHeroesGain = 125510,
    TextKeepsFolksDown = 125511,
    TextHelpsInBattle = 125512
};

void addGuardianGuide() {
    constexpr const char *moot = "HeroCampFrame", *firstGuardian = "MainCanvs.ItemCanvs_1",
                         *wakeButton = "MainCanvs.ItemCanvs_1.BtnCanvs";
    const auto buttonOf = [](CampPanel panel) {
        return "BaseCanvs.SkillCanvs.Canvs_" + std::to_string(panel);
    };
    const auto explain = [=](int text, CampPanel panel) {
        return GuideStep{.text = text,
                         .target = control(moot, buttonOf(panel)),
                         .panel = GuidePanel::Left,
                         .npc = GuideNpcSame};
    };
    const auto openAndExplain = [=](int text, CampPanel panel) {
        return after(press(moot, buttonOf(panel)), explain(text, panel));
    };
    const auto wakeGuardians = [=] {
        if (const D_Control* button = controlOf(moot, wakeButton))
            RequestProtectorActivate(uint8_t(button->getTag()));
    };
    const auto openFirstCamp = [=] {
        if (!Screens::isShown(moot)) return GuideTurn::end();
        if (!Player_Camp::IsCampProtectorActive())
            return GuideTurn::stay();  // the server hasn't answered yet
        constexpr uint16_t firstCamp = 1;
        HeroCampFrame::Instance()->_setCurHeroCampId(firstCamp);
        return GuideTurn::show();
    };
    add({.guide = Guide::CampActive,
         .steps = {{.text = TextGuardiansSleep, .npc = GuideNpcSame},
                   {.target = building(FolkMoot)},
                   {.act = choose(FolkMoot), .target = control("GameFrame", "ButtomCanvas.HeroCampBtn")},
                   after(open(moot), say(TextWakeThisOne, moot, wakeButton, WithHand)),
                   {.act = wakeGuardians, .target = control(moot, firstGuardian)},
                   after(openFirstCamp, explain(TextHeroesGain, CampStrength)),
                   openAndExplain(TextKeepsFolksDown, CampSuppression),
                   openAndExplain(TextHelpsInBattle, CampSkill),
                   {.text = TextGuardianHelps, .panel = GuidePanel::Right, .npc = GuideNpcSame}},
         .begins = [] { return nowIf(isQuietCity() && Player_Camp::camp()); }});
}

}  // namespace

void InstallHeroCampGuide() { addGuardianGuide(); }
