// Guides about strong heroes: peak levels, and heroes made of keepsakes.
#include "Classes/Logic/Player/FindHero.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/Heroes/HeroClipFrame.h"
#include "Classes/UI/Heroes/HeroPeakLevelFrame.h"
#include "Classes/UI/Town/GameFrame.h"

using namespace guide;

namespace {

enum : uint32_t {
    TextKeepsakesOfHeroes = 37060,
    TextReadyForPeak = 45288,
    TextPeaksUpHere = 45289,
    TextOneStepHigher = 45294,
    TextBooksHelp = 45342,
    TextClimbersBringHome = 45343
};

constexpr const char *Peak = "HeroPeakLevelFrame", *Keepsakes = "HeroClipFrame";

void addKeepsakeGuide() {
    add({.guide = Guide::HeroClip,
         .steps = {{.text = TextKeepsakesOfHeroes, .panel = GuidePanel::Left, .npc = GuideNpcSame},
                   {.target = row(Keepsakes, "HeroCanvs.HeroListBox", "InfoCanvs")},
                   {.act =
                        [] {
                            if (Screens::isShown(Keepsakes)) HeroClipFrame::Instance()->GuideExchange();
                            return GuideTurn::end();
                        }}},
         .begins = [] { return nowIf(isMainCity() && Screens::isShown(Keepsakes)); }});
}

void addPeakGuide() {
    constexpr const char *heroesButton = "AttackCanvas.HeroBtnCanvas",
                         *climbButton = "CanvsStar.RightInfoCanvs.UpgradeCanvs",
                         *booksButton = "CanvsStar.InfoCanvs.UpdateExpImg", *totalsTab = "CanvasTab_2";
    // The button for books is only shown if the next peak level takes experience.
    const auto needsBooks = [=] { return control(Peak, booksButton)() != nullptr; };
    enum { Climbs = 1, Reads };
    add({.guide = Guide::HeroTopLevel,
         .steps = {{.act = [] { GameFrame::Instance()->HiddienMoreBtn(); }, .text = TextReadyForPeak},
                   {.target = control("GameFrame", heroesButton)},
                   {.act = press("GameFrame", heroesButton),
                    .target = control("GameFrame", "ShowHeroMoreBtnCanvas.HeroPeakLevelCanvas")},
                   {.act = [] { HeroPeakLevelFrame::Instance()->ShowNoHero(); }, .text = TextPeaksUpHere},
                   say(TextOneStepHigher, Peak, climbButton, WithHand),
                   {.name = Climbs,
                    .act =
                        [=] {
                            if (needsBooks()) return GuideTurn::to(Reads);
                            press(Peak, climbButton)();
                            return GuideTurn::stay();
                        }},
                   named(Reads, say(TextBooksHelp, Peak, booksButton, WithHand)),
                   say(TextClimbersBringHome, Peak, totalsTab, WithHand),
                   {.act =
                        [=] {
                            press(Peak, totalsTab)();
                            return GuideTurn::end();
                        }}},
         .begins =
             [] {
                 if (!isQuietCity()) return GuideBegin::Later;
                 if (findHero([](const Hero& hero) { return hero.GetTopLevel() > 0; }))
                     return GuideBegin::Learned;
                 return nowIf(player().IsHeroCanPeakLevel());
             },
         .follow = [=](int reached) { return reached == Climbs && needsBooks() ? Reads : 0; },
         .onlyOnce = true});
}

}  // namespace

void InstallGrownHeroGuides() {
    addKeepsakeGuide();
    addPeakGuide();
}
