// Guides about pets: drawing the first egg and hatching it in a nest, and choosing a hero for the first pet.
#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Pets/Player_Pet.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/Pets/PetFrame.h"
#include "Classes/Widgets/D_Control.h"
#include "engine/base/FormatText.h"

using namespace guide;

namespace {

enum : uint32_t {
    TextLoftStands = 45259,
    TextPullHere = 45260,
    TextEggWantsNest = 45261,
    TextPickEgg = 45262,
    TextNestIsWarm = 45264,
    TextEggKnocks = 45265,
    TextCardsLetItGrow = 45266,
    TextPetFollowsHero = 45267,
    TextWhomToFollow = 45268,
    TextPetFights = 45269,
    TextSomebodySmall = 45274
};

using namespace Houses;
constexpr const char *Door = "Pet_GashaponFrame", *Nests = "PetHatcheryFrame", *Pets = "PetFrame";

Player_Pet& eggs() { return *Player_Pet::Instance(); }

// --- The first egg

// The button of the best kind of egg that the player has.
std::string eggButton() {
    for (int type = PetEggLast; type >= PetEggFirst; --type)
        if (eggs().GetPetEggNum(type)) return engine::formatText("HeroMainCanvs.BottomCanvs.Type_%d", type);
    return {};
}
bool isPopShown() {
    const D_Control* pop = controlOf(Nests, "CanvasPop");
    return pop && pop->isVisible();
}

bool isEggReady() { return eggs().GetHatchSlotStatus(0) == HatchReady; }

enum { AtDoor = 1, HasEgg, AtNests, EggIsInNest, MayLeave, Leaves };  // names of steps

GuideTurn introduceLoft() { return Screens::isShown(Door) ? GuideTurn::to(AtDoor) : deselectBuilding()(); }

GuideTurn drawEgg() {
    eggs().GetPetGashaponInfo();  // requests the player's eggs if they aren't known yet
    if (eggs().GetPetEggNum()) return GuideTurn::to(HasEgg);
    RequestPetGashapon();
    return GuideTurn::stay();
}

GuideTurn goToNests() {
    Screens::close(Door, false);
    Screens::show(Nests);
    return GuideTurn::to(AtNests);
}

GuideTurn pointAtEgg() { return eggButton().empty() ? GuideTurn::to(EggIsInNest) : GuideTurn::show(); }

// Opens the pop-up with the button that puts the egg into a nest.
GuideTurn chooseEgg() {
    if (!eggButton().empty() && !isPopShown()) press(Nests, eggButton())();
    return isPopShown() ? GuideTurn::show() : GuideTurn::end();
}

void putIntoNest() {
    if (isPopShown()) press(Nests, "CanvasPop.HatchCanvas")();
}

GuideTurn pointAtReadyEgg() { return isEggReady() ? GuideTurn::show() : GuideTurn::to(MayLeave); }

GuideTurn openReadyEgg() {
    if (!isEggReady()) return GuideTurn::to(MayLeave);
    eggs().openHatchedEgg(0);
    return GuideTurn::end();
}

GuideTurn leaveNests() {
    Screens::close(Nests, false);
    return GuideTurn::end();
}

GuideBegin eggGuideBegins() {
    if (!isMainCity() || !StepManager::Instance()->IsGuideFinish(Guide::BuildingPet))
        return GuideBegin::Later;
    if (!eggs().hasEggInfo()) return GuideBegin::Later;
    if (!eggs().GetPetGashaponInfo().draws || eggs().GetPetEggNum()) return GuideBegin::Learned;
    return nowIf(buildingOf(EggLoft) && (isQuietCity() || Screens::isShown(Door)));
}

int followEggGuide(int) {
    if (!isMainCity()) return Leaves;
    if (Screens::isShown(Nests)) return AtNests;
    if (!Screens::isShown(Door)) return 0;
    return eggs().GetPetEggNum() ? HasEgg : AtDoor;
}

void addEggGuide() {
    add({.guide = Guide::PetEgg,
         .steps = {{.act = introduceLoft, .text = TextLoftStands},
                   {.target = building(EggLoft)},
                   {.act = choose(EggLoft), .target = control("GameFrame", "ButtomCanvas.PetNewEggBtn")},

                   {.name = AtDoor,
                    .act = [] { Screens::show(Door); },
                    .text = TextPullHere,
                    .target = control(Door, "CanvasHouse.GashaponCanvas"),
                    .hand = true},
                   {.act = drawEgg},
                   {.name = HasEgg,
                    .text = TextEggWantsNest,
                    .target = control(Door, "CanvasHouse.HatcheryCanvas"),
                    .hand = true},
                   {.act = goToNests},

                   {.name = AtNests,
                    .text = TextPickEgg,
                    .target = control(Nests, "HeroMainCanvs.BottomCanvs"),
                    .panel = GuidePanel::Left},
                   {.act = pointAtEgg, .target = [] { return controlOf(Nests, eggButton()); }},
                   {.act = chooseEgg, .target = control(Nests, "CanvasPop.HatchCanvas")},
                   {.name = EggIsInNest,
                    .act = putIntoNest,
                    .text = TextNestIsWarm,
                    .target = control(Nests, "HeroMainCanvs.Guide1Canvs"),
                    .panel = GuidePanel::Left},
                   {.act = pointAtReadyEgg,
                    .text = TextEggKnocks,
                    .target = control(Nests, "HeroMainCanvs.ItemCanvas1"),
                    .panel = GuidePanel::Left},
                   {.act = openReadyEgg},
                   {.name = MayLeave, .target = control(Nests, "CloseImg")},
                   {.name = Leaves, .act = leaveNests}},
         .begins = eggGuideBegins,
         .follow = followEggGuide});
}

// --- The first pet

constexpr const char* Heroes = "InfoCanvs.PossessionCanvs.HeroListBox";
GuideTarget firstPet() { return row(Pets, "MainCanvs.PetListBox", "ItemCanvs"); }
GuideTarget firstHero() { return row(Pets, Heroes, "HeroCanvs_1.Canvs"); }
// The tag of a pet's or hero's control is his id; 0: the control isn't shown.
int tagOf(const GuideTarget& target) {
    const engine::Node* node = target();
    return node ? node->getTag() : 0;
}

constexpr int AtPets = 1;  // the name of a step

GuideTurn openPets() {
    Screens::show(Pets);
    return GuideTurn::to(AtPets);
}

GuideTurn openFirstPet() {
    const auto& pets = GetMainPlayer()->GetPetList();
    if (pets.empty()) return GuideTurn::end();
    const int listed = tagOf(firstPet());  // 0: the list is closed
    PetFrame::Instance()->ShowPet(listed ? uint16_t(listed) : pets.begin()->first);
    return GuideTurn::show();
}

engine::Node* firstHeroOrList() {
    engine::Node* hero = firstHero()();
    return hero ? hero : control(Pets, Heroes)();
}

GuideTurn pointAtFirstHero() { return firstHero()() ? GuideTurn::show() : GuideTurn::end(); }

void chooseFirstHero() { PetFrame::Instance()->_doPossessionHero(uint32_t(tagOf(firstHero()))); }

GuideBegin petGuideBegins() {
    if (!isMainCity() || !StepManager::Instance()->IsGuideFinish(Guide::PetEgg)) return GuideBegin::Later;
    const auto& pets = GetMainPlayer()->GetPetList();
    for (auto [id, pet] : pets)
        if (GetMainPlayer()->GetPossessionHeroByPetId(id)) return GuideBegin::Learned;
    return nowIf(!pets.empty() && buildingOf(EggLoft) && eggs().hasEggInfo() && isQuietCity() &&
                 !Screens::isShown("PetGetFrame") && !Screens::isShown(Door));
}

void addPetGuide() {
    add({.guide = Guide::Pet,
         .steps =
             {{.text = TextSomebodySmall},
              {.act = choose(EggLoft), .target = control("GameFrame", "ButtomCanvas.FunctionBtn")},
              {.act = openPets},
              {.name = AtPets, .text = TextCardsLetItGrow, .target = firstPet(), .panel = GuidePanel::Left},
              {.text = TextPetFollowsHero,
               .target = control(Pets, "MainCanvs.Guide2Canvs"),
               .panel = GuidePanel::Left},
              {.target = row(Pets, "MainCanvs.PetListBox", "ItemCanvs.HeroBk")},
              {.act = openFirstPet,
               .text = TextWhomToFollow,
               .target = firstHeroOrList,
               .panel = GuidePanel::Left},
              {.act = pointAtFirstHero, .target = firstHero()},
              {.act = chooseFirstHero,
               .text = TextPetFights,
               .target = control(Pets, "InfoCanvs.LeftCanvs"),
               .panel = GuidePanel::Right},
              {.act = end()}},
         .begins = petGuideBegins,
         .follow = [](int) { return Screens::isShown(Pets) ? AtPets : 0; }});
}

}  // namespace

void InstallPetGuides() {
    addEggGuide();
    addPetGuide();
}
