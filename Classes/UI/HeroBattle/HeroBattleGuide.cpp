// The guide to the heroes who invade the town. It leads to them by the alarm post on the hill.
#include "Classes/Logic/HeroBattle/HeroBattle.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/HeroBattle/HeroBattleFrame.h"
#include "Classes/Widgets/D_ListBox.h"

using namespace guide;

namespace {

enum : uint32_t { TextStrangersWait = 45293, TextPickOne = 45296, TextHigherLevels = 45297 };

void addHeroBattleGuide() {
    constexpr const char *invaders = "HeroBattleFrame", *list = "CanvsMain.CanvasPageHero.ListBoxBattleHero",
                         *levels = "CanvsMain.CanvasPage_1.ListBoxEntrance";
    constexpr Entrance way{
        .signpost = AlarmPost, .area = AlarmGround, .choice = ChoiceHeroBattle, .screen = invaders};
    const auto endIfClosed = on(invaders, [] {});
    const auto chooseFirst = [=] {
        auto* offered = dynamic_cast<D_ListBox*>(controlOf(invaders, list));
        if (offered && offered->Count())
            HeroBattleFrame::Instance()->_clickBattleHeroListEvt(
                uint16_t(offered->Data(0)->Find("CanvasItem")->getTag()));
        // If the first invader is already beaten, his levels aren't shown, and the guide ends.
        return control(invaders, levels)() ? GuideTurn::show() : GuideTurn::end();
    };
    add({.guide = Guide::HeroBattle,
         .steps = throughSignpost(TextStrangersWait, way,
                                  {after(endIfClosed, say(TextPickOne, invaders, list)),
                                   {.target = row(invaders, list, "CanvasItem")},
                                   after(chooseFirst, say(TextHigherLevels, invaders, levels))}),
         .begins =
             [] {
                 const bool hasServerData =
                     GetMainPlayer()->heroBattleAttempts || playerHeroBattle->nextAttempt >= 1;
                 if (!isQuietCity() || !hasServerData) return GuideBegin::Later;
                 return isExperienced() || playerHeroBattle->cleared ? GuideBegin::Learned : GuideBegin::Now;
             },
         .follow = followSignpost(way)});
}

}  // namespace

void InstallHeroBattleGuide() { addHeroBattleGuide(); }
