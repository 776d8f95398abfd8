// The guides to the Heirloom Smithy, and to verses and runes.
#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Heroes/Heroes.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/SoulArms/Player_SoulArms.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/Runes/ComposeHeroPosyFrame.h"

using namespace guide;

namespace {

enum : uint32_t {
    TextWriteOnHeroes = 45321,
    TextVersecraftHelps = 45322,
    TextLinesOrRune = 45323,
    TextWorkshopMakesLines = 45324,
    TextLinesRiseHere = 45325,
    TextLinesMeltHere = 45326,
    TextRunesMadeHere = 45327,
    TextRunesRiseHere = 45328,
    TextWantsHeirloom = 117739,
    TextSmithInShop = 117740
};

using namespace Houses;
constexpr const char *Heroes = "HeroFrame", *Workshop = "ComposeHeroPosyFrame";

// Only shows where the shop has the smithy; the player needn't build it.
void addSmithyGuide() {
    add({.guide = Guide::SoulArms,
         .steps = {{.act = deselectBuilding(), .text = TextWantsHeirloom},
                   {.text = TextSmithInShop,
                    .target = control("GameFrame", "CanvasShop.ShopCanvs"),
                    .hand = true},
                   {.act = openShop(), .target = shelfWith(Smithy)},
                   {.act = openShelfWith(Smithy), .target = cardOf(Smithy)},
                   {.act = end()}},
         .begins = [] {
             if (!isMainCity()) return GuideBegin::Later;
             if (buildingOf(Smithy)) return GuideBegin::Learned;
             return nowIf(isQuietCity() && Player_SoulArms::Instance()->IsSoulArmsOpen());
         }});
}

// A text beside a tab of the workshop. If the player has closed the workshop, the guide ends.
GuideStep workshopStep(int text, const char* tab) {
    return after(on(Workshop, [] {}), beside(text, Workshop, tab));
}

void addVersesGuide() {
    constexpr int atWorkshop = 1;  // the name of the first step in the workshop
    constexpr const char *versecraft = "HeroInfoCanvs.HeroPosyCanvs.Canvs_2",
                         *linesOrRune = "HeroInfoCanvs.HeroPosyCanvs.CanvsTop",
                         *workshopButton = "HeroInfoCanvs.HeroPosyCanvs.MeltigCanvs";
    add({.guide = Guide::HeroPosy,
         .steps = {{.text = TextWriteOnHeroes},
                   beside(TextVersecraftHelps, Heroes, versecraft),
                   beside(TextLinesOrRune, Heroes, linesOrRune),
                   beside(TextWorkshopMakesLines, Heroes, workshopButton, WithHand),
                   {.act =
                        [] {
                            ComposeHeroPosyFrame::Instance()->Show(HeroFrame::Instance());
                            return GuideTurn::to(atWorkshop);
                        }},
                   named(atWorkshop, workshopStep(TextLinesRiseHere, "CanvasTab_1")),
                   workshopStep(TextLinesMeltHere, "CanvasTab_4"),
                   workshopStep(TextRunesMadeHere, "CanvasTab_3"),
                   workshopStep(TextRunesRiseHere, "CanvasTab_2"),
                   {.act = end()}},
         .begins =
             [] {
                 if (!isMainCity()) return GuideBegin::Later;
                 for (auto [id, hero] : ownHeroes())
                     if (hero->GetPosyLvl() || hero->HasPosys()) return GuideBegin::Learned;
                 return nowIf(Screens::isShown(Heroes) && ownBattlePower() >= VersesNeedPower);
             },
         // The player may open the workshop himself.
         .follow = [](int) { return Screens::isShown(Workshop) ? atWorkshop : 0; },
         .onlyOnce = true});
}

}  // namespace

void InstallGearGuides() {
    addSmithyGuide();
    addVersesGuide();
}
