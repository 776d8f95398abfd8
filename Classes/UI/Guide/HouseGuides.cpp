// What houses are for, told when their screen opens: the Drill School and the towers; and the Carved Post, once it
// stands.
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/UI/Barracks/TrainingFrame.h"
#include "Classes/UI/Guide/ModeGuides.h"

using namespace guide;

namespace {

Player& player() { return *GetMainPlayer(); }

template <class Test>
bool anyHero(Test test) {
    const auto& heroes = player().GetHeroList();
    return std::any_of(heroes.begin(), heroes.end(), [&](const auto& entry) { return test(*entry.second); });
}

// --- The first soldiers learn something

void addSchoolGuide() {
    constexpr const char *school = "TrainingFrame", *first = "CanvasMain.CanvasSoldier.Soldier_1";
    constexpr uint16_t cook = 1;
    enum { Asks = 2, Waits = 4, Over = 6 };
    const auto knows = [] { return player().GetSoldierLevel(cook) > 1; };
    const auto learns = [] { return player().soldierUpgrade.soldier == cook; };
    // For nothing but its price: whoever is shown how isn't asked.
    const auto pay = [](int action, std::vector<int64_t> values) {
        return [=] {
            PaidActions::action(action).run({.values = values});
            return GuideTurn::stay();
        };
    };
    // He may have begun before, or even be done with it.
    const auto unlessBegun = [=](GuideAction act) {
        return [=] { return knows() ? GuideTurn::to(Over) : learns() ? GuideTurn::to(Waits) : act(); };
    };
    add({.guide = Guide::Training,
         .steps = {{.text = 37022,
                    .target = control(school, first),
                    .hand = true,
                    .panel = GuidePanel::Right,
                    .npc = GuideNpcSame},
                   {.act = on(school, [] { TrainingFrame::Instance()->ShowSoldierInfo(cook); }),
                    .text = 37023,
                    .target = control(school, "CanvasInfo.CanvasLeft.AtrCanvs.AtrCanvs_1"),
                    .panel = GuidePanel::Right,
                    .npc = GuideNpcSame},
                   {.act = unlessBegun([] {}), .target = control(school, "CanvasLearn.UpgradeBtn")},
                   {.act = unlessBegun(pay(PayUpgradeSoldier, {cook}))},
                   {.target = control(school, "CanvasLearn.CanvasTopUpgrade.CanvasSpeed")},
                   {.act = pay(PayFinishSoldierUpgrade, {})},
                   {.act = end()}},
         .begins =
             [=] {
                 if (!isMainCity() || !Screens::isShown(school)) return GuideBegin::Later;
                 return knows() ? GuideBegin::Learned : GuideBegin::Now;
             },
         .follow =
             [=](int step) {
                 if (knows()) return int(Over);
                 return learns() && step >= Asks ? std::max<int>(step, Waits) : step;
             }});
}

// --- Heroes in a tower

void addTowerGuide() {
    constexpr const char* tower = "HeroTowerFrame";
    add({.guide = Guide::HeroTower,
         .steps = {say(31473, tower, "HeroCanvas"), say(31474, tower, "ListBoxCanvs")},
         .begins = [=] {
             if (anyHero([](const Hero& hero) { return hero.tower; })) return GuideBegin::Learned;
             return nowIf(isMainCity() && Screens::isShown(tower));
         }});
}

// --- A hero's likeness

void addPostGuide() {
    constexpr uint16_t post = 76;
    constexpr const char* carving = "HeroTotemFrame";
    add({.guide = Guide::HeroTotem,
         .steps = {{.text = 45330},
                   {.target = building(post)},
                   {.act = choose(post), .target = control("GameFrame", "ButtomCanvas.HeroTotemInBtn")},
                   after(
                       [=] {
                           if (const Building* house = houseOf(post))
                               Screens::show(carving, {.building = house->GetID()});
                       },
                       say(45331, carving, "ListBoxCanvs")),
                   say(45332, carving, "HeroCanvas.InfoBkg.IconImg"),
                   say(45333, carving, "HeroCanvas.GuideCanvas")},
         .begins = [=] {
             if (!isMainCity()) return GuideBegin::Later;
             if (anyHero([](const Hero& hero) { return hero.totem; })) return GuideBegin::Learned;
             return nowIf(isQuietCity() && houseOf(post));
         }});
}

}  // namespace

void InstallHouseGuides() {
    addSchoolGuide();
    addTowerGuide();
    addPostGuide();
}
