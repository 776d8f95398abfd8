// Short guides to what comes later: the Notice Board, the first week, clubs, guardians, and more for heroes.
#include <algorithm>

#include "Classes/Logic/Camp/Player_Camp.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/GuildDomain/GuildDomain.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Logic/SevenDays/SevenDays.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Guide/ModeGuides.h"
#include "Classes/UI/Guild/ConsortiaActivityFrame.h"
#include "Classes/UI/Guild/MyConsortiaFrame.h"
#include "Classes/UI/HeroCamps/HeroCampFrame.h"
#include "Classes/UI/Heroes/HeroAwakeFrame.h"
#include "Classes/UI/Heroes/HeroClipFrame.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/Heroes/HeroPeakLevelFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_ListBox.h"

using namespace guide;

namespace {

constexpr uint16_t ClubHouse = 21, FolkMoot = 80;

Player& player() { return *GetMainPlayer(); }

// --- The Notice Board

constexpr const char* Board = "RewardTaskFrame";

void addBoardGuide() {
    // These are positions in the list of steps below, counted from 0: step 2 opens the window,
    // step 3 is the first to explain it, and 7 lies just past the last. Whoever adds or removes a
    // step must adapt them.
    constexpr int mapNode = 12, opens = 2, explains = 3, over = 7;
    // Looks the board up at each call instead of keeping the node, as the map's nodes needn't live
    // as long as the guide.
    const auto board = [] {
        return SceneManager::GetInstance()->GetSelfScene()->GetMapLayer()->GetMapNode(mapNode);
    };
    add({.guide = Guide::RewardTask,
         .steps = {{.text = 40902, .npc = GuideNpcSame},
                   {.act =
                        [=] {
                            // Without a board on the map there is nothing to point at, and with
                            // the window open already there is no need to. Both cases go straight
                            // to the step that opens the window.
                            return board() && !Screens::isShown(Board) ? GuideTurn::show()
                                                                       : GuideTurn::to(opens);
                        },
                    .target = [=] { return nodeInView(board()); }},
                   {.act =
                        [] {
                            // The player may have opened the window by tapping the board. The step
                            // itself stays where it is; `follow` moves on once the window is
                            // shown.
                            if (!Screens::isShown(Board)) Screens::show(Board);
                            return GuideTurn::stay();
                        }},
                   say(40903, Board, "CanvasMain_1.Tasks"),
                   say(40905, Board, "CanvasMain_1.InfoCanvs"),
                   say(40906, Board, "CanvasMain_1.AllCanvas"),
                   {.text = 40908, .npc = GuideNpcSame}},
         .begins = [] { return nowIf(isQuietCity()); },
         .follow =
             [](int step) {
                 // Fits the step to what is on the screen. With the window open, steps 0 to 2
                 // become 3 and later ones stay. With it closed, steps 3 to 6 become 7, which is
                 // past the end, while steps 0 to 2 are left alone.
                 if (Screens::isShown(Board)) return step <= opens ? explains : step;
                 return step > opens ? over : step;
             }});
}

// --- The first week

void addWeekGuide() {
    add({.guide = Guide::SevenDay,
         .steps = {{.text = 117568},
                   {.target = control("GameFrame", "SevenDayCanvas"), .circle = true},
                   {.act =
                        [] {
                            // Opens the window in the player's stead and ends, so nothing in the
                            // window itself is explained.
                            Screens::show("SevenDayFrame");
                            return GuideTurn::end();
                        }}},
         .begins = [] {
             // A player who has already taken something while the week is open has found the
             // window alone.
             if (playerSevenDays->isOpen() && playerSevenDays->hasTaken()) return GuideBegin::Learned;
             // The guide for the name has to be finished first, so the two don't compete for a new
             // player.
             return nowIf(isQuietCity() && playerSevenDays->isOpen() &&
                          StepManager::Instance()->IsGuideFinish(Guide::Name));
         }});
}

// --- Clubs

constexpr const char *Club = "MyConsortiaFrame", *Activities = "ConsortiaActivityFrame";

// The record is read only after the membership is confirmed. A job above 0 counts as knowing
// clubs, as does being experienced.
bool knowsClubs() { return isExperienced() || (Guild::isMember() && Guild::record().job > 0); }
bool isOnClubHill() { return GameLogic::Instance()->GetState() == StateGuildDomain; }
// Here a contribution above 0 is the proof, so a member can know clubs and still be shown the
// activities.
bool hasGiven() { return isExperienced() || (Guild::isMember() && Guild::record().contribution > 0); }

GuideAction turnTo(E_MyConsortiaFrameTab tab) {
    return on(Club, [tab] { MyConsortiaFrame::Instance()->ChangeTab(tab); });
}

// Only who leads may change the club's face; the others see it.
engine::Node* clubFace() {
    // `control` returns a function that looks for the control; the second pair of brackets calls
    // it at once. If the first search finds nothing, the whole canvas with the club's information
    // is the target.
    engine::Node* edit = control(Club, "CanvsMyself.InfoCanvs.EditCanvs")();
    return edit ? edit : control(Club, "CanvsMyself.InfoCanvs")();
}

engine::Node* secondActivity() {
    // The cast gives null if the window or the list isn't there, and then there is no target, just
    // as with fewer than two activities.
    auto* list = dynamic_cast<D_ListBox*>(controlOf(Activities, "ListBoxActivity"));
    if (!list || list->Count() < 2) return nullptr;
    // The list may have been scrolled. Back at the top, the second row is where the pointer can
    // reach it.
    list->AdjustViewAtIndex(0);
    return list->Data(1)->GetControl("CanvasItem");
}

void addClubGuides() {
    // Leads from the club's house through its button into the window. The two tabs are explained
    // there, and the second is turned to before its text appears.
    add({.guide = Guide::JoinConsortia,
         .steps = {{.act = chooseNothing(), .text = 37014, .npc = GuideNpcSame},
                   {.target = building(ClubHouse)},
                   {.act = choose(ClubHouse), .target = control("GameFrame", "ButtomCanvas.ConsortiaBtn")},
                   after(open(Club), say(37015, Club, "CanvasTab_1", true)),
                   after(turnTo(GuildTabCreate), say(37016, Club, "CanvasTab_2", true))},
         .begins = [] {
             // For a player without a club, `knowsClubs` comes down to being experienced, because
             // its other half needs a membership.
             if (Guild::isMember() || knowsClubs()) return GuideBegin::Learned;
             return nowIf(isQuietCity() && houseOf(ClubHouse));
         }});
    // Has no step that opens the window: `begins` waits until the player has it open and belongs
    // to a club. The first step turns to the player's own club, since another tab may be showing.
    add({.guide = Guide::MyConsortia,
         .steps = {after(turnTo(GuildTabMyself), say(37017, Club, "CanvasTab_1")),
                   {.text = 37018, .target = clubFace, .panel = GuidePanel::Left, .npc = GuideNpcSame},
                   say(37019, Club, "CanvsMyself.GotoDomainCanvs")},
         .begins = [] {
             if (knowsClubs()) return GuideBegin::Learned;
             return nowIf(isMainCity() && Screens::isShown(Club) && Guild::isMember());
         }});
    // Takes the same way through the house as the guide for joining, but through the button for
    // activities. The last step turns to the flame's page by itself, so its text fits even if the
    // player didn't tap the row.
    add({.guide = Guide::ConsortiaActivity,
         .steps = {{.act = chooseNothing(), .text = 45271},
                   {.target = building(ClubHouse)},
                   {.act = choose(ClubHouse), .target = control("GameFrame", "ButtomCanvas.ConActivityBtn")},
                   {.act = open(Activities), .text = 45272},
                   {.target = secondActivity},
                   {.act = on(Activities,
                              [] { ConsortiaActivityFrame::Instance()->ShowActivity(GuildActivityFlame); }),
                    .text = 45273,
                    .panel = GuidePanel::Left}},
         .begins = [] {
             if (!Guild::isMember() || hasGiven()) return GuideBegin::Learned;
             return nowIf(isQuietCity() && houseOf(ClubHouse));
         }});
    // A single text beside a window that the player has opened, either in the city or on the
    // club's hill. It names no target, so it only needs a side of the screen to stand on.
    add({.guide = Guide::ConsortiaBoss,
         .steps = {{.text = 37021, .panel = GuidePanel::Right, .npc = GuideNpcSame}},
         .begins = [] {
             if (hasGiven()) return GuideBegin::Learned;
             return nowIf((isMainCity() || isOnClubHill()) && Screens::isShown("ConsortiaBossFrame") &&
                          Guild::isMember());
         }});
    add({.guide = Guide::ConsortiaBuff,
         .steps = {{.text = 37020, .panel = GuidePanel::Right, .npc = GuideNpcSame}},
         .begins = [] {
             // Place and membership are tested before the buffs, so elsewhere the guide is put off
             // and not taken as learned. On the hill, an existing buff shows that the player knows
             // them.
             if (!isOnClubHill() || !Guild::isMember()) return GuideBegin::Later;
             return isExperienced() || !playerDomain->buffs().empty() ? GuideBegin::Learned : GuideBegin::Now;
         }});
}

// --- A guardian for each folk

void addGuardianGuide() {
    constexpr const char *moot = "HeroCampFrame", *first = "MainCanvs.ItemCanvs_1",
                         *wakes = "MainCanvs.ItemCanvs_1.BtnCanvs";
    // Builds the path of one gift: "2" gives "BaseCanvs.SkillCanvs.Canvs_2".
    const auto gift = [](const char* number) { return std::string("BaseCanvs.SkillCanvs.Canvs_") + number; };
    const auto tell = [=](int text, const char* number) {
        // Presses the gift that the step is about, so the window shows its details while the text
        // explains it.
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
                            // The button's tag says which guardian is asked for. If the window has
                            // been closed or the button is missing, no request goes out.
                            if (const D_Control* button = controlOf(moot, wakes))
                                RequestProtectorActivate(uint8_t(button->getTag()));
                        },
                    .target = control(moot, first)},
                   {.act =
                        [=] {
                            if (!Screens::isShown(moot)) return GuideTurn::end();
                            // The request of the step before is answered later, so this step waits
                            // until a guardian is active. If the player closes the window
                            // meanwhile, the check above ends the guide instead of waiting on.
                            if (!Player_Camp::IsCampProtectorActive()) return GuideTurn::stay();
                            // Turns to the first folk, whose card the steps before have used, so
                            // that the gifts explained next are those of its guardian.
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

// --- Heroes

constexpr const char *Heroes = "HeroFrame", *Awakening = "HeroAwakeFrame", *Peak = "HeroPeakLevelFrame",
                     *Keepsakes = "HeroClipFrame";

template <class Test>
Hero* findHero(Test test) {
    // The first match in the list's own order wins, so repeated searches agree as long as the
    // heroes don't change.
    for (const auto& [id, hero] : player().GetHeroList())
        if (test(*hero)) return hero;
    return nullptr;
}
// Each step searches anew instead of keeping the pointer. The result may turn null between two
// steps, for example once the hero has been awakened, so every caller tests it.
Hero* sleeper() {
    return findHero([](const Hero& hero) { return hero.IsCanAwake(); });
}

void addHeroGuides() {
    add({.guide = Guide::HeroAwake,
         .steps = {{.text = 45338,
                    .target = []() -> engine::Node* {
                        // A row of the list holds up to three heroes, so all three canvases are
                        // named, and the id tells which one to point at.
                        const Hero* hero = sleeper();
                        return hero ? row(Heroes, "HeroMainCanvs.HeroListBoxCanvs.HeroListBox",
                                          "HeroCanvs_1|HeroCanvs_2|HeroCanvs_3", hero->GetID())()
                                    : nullptr;
                    },
                    .hand = true,
                    .panel = GuidePanel::Left},
                   {.act =
                        [] {
                            const Hero* hero = sleeper();
                            // If the player has tapped the hero himself, his page is open already
                            // and is left as it is.
                            if (hero && !control(Heroes, "HeroInfoCanvs")())
                                HeroFrame::Instance()->ShowHeroInfo(hero);
                        },
                    .target = control(Heroes, "HeroInfoCanvs.LeftCanvs.UpgradeCanvs")},
                   after(
                       [] {
                           // Opens the window for awakening before the text refers to it. Without
                           // a hero to awaken, nothing is opened.
                           if (const Hero* hero = sleeper()) HeroAwakeFrame::Instance()->Show(hero);
                       },
                       say(45339, Awakening, "HeroAwakeCanvs.AtrCanvs")),
                   say(45340, Awakening, "HeroAwakeCanvs.HeroCanvs"),
                   say(45341, Awakening, "HeroAwakeCanvs.TermCanvs")},
         .begins = [] {
             // The city is checked first, so in other places the guide is put off without asking
             // about heroes. After that, a hero who is already awake settles it, and otherwise the
             // list of heroes must be open with one who can awaken.
             if (!isMainCity()) return GuideBegin::Later;
             if (player().IsHeroAwake()) return GuideBegin::Learned;
             return nowIf(control(Heroes, "HeroMainCanvs")() && sleeper());
         }});
    add({.guide = Guide::HeroClip,
         .steps = {{.text = 37060, .panel = GuidePanel::Left, .npc = GuideNpcSame},
                   {.target = row(Keepsakes, "HeroCanvs.HeroListBox", "InfoCanvs")},
                   {.act =
                        [] {
                            // The exchange is done only if the window is still open; the guide
                            // ends in either case.
                            if (Screens::isShown(Keepsakes)) HeroClipFrame::Instance()->GuideExchange();
                            return GuideTurn::end();
                        }}},
         .begins = [] { return nowIf(isMainCity() && Screens::isShown(Keepsakes)); }});

    constexpr const char *learns = "CanvsStar.RightInfoCanvs.UpgradeCanvs",
                         *reads = "CanvsStar.InfoCanvs.UpdateExpImg";
    // Positions in the list below, counted from 0: `Learns` is the step that presses the button,
    // `Reads` the one after it. They must move along when steps are added before them.
    enum { Learns = 5, Reads };
    add({.guide = Guide::HeroTopLevel,
         .steps = {{.act = [] { GameFrame::Instance()->HiddienMoreBtn(); }, .text = 45288},
                   {.target = control("GameFrame", "AttackCanvas.HeroBtnCanvas")},
                   {.act = press("GameFrame", "AttackCanvas.HeroBtnCanvas"),
                    .target = control("GameFrame", "ShowHeroMoreBtnCanvas.HeroPeakLevelCanvas")},
                   {.act = [] { HeroPeakLevelFrame::Instance()->ShowNoHero(); }, .text = 45289},
                   say(45294, Peak, learns, true),
                   {.act =
                        [=] {
                            // If the control for experience is there already, the hero has learned
                            // before and the press is skipped. Otherwise the step presses the
                            // button and stays, until `follow` sees the control appear and goes on
                            // to `Reads`.
                            if (control(Peak, reads)()) return GuideTurn::to(Reads);
                            press(Peak, learns)();
                            return GuideTurn::stay();
                        }},
                   say(45342, Peak, reads, true),
                   say(45343, Peak, "CanvasTab_2", true),
                   {.act =
                        [] {
                            // Turns to the second tab, which the step before has pointed at, and
                            // leaves the player there.
                            press(Peak, "CanvasTab_2")();
                            return GuideTurn::end();
                        }}},
         .begins =
             [] {
                 if (!isQuietCity()) return GuideBegin::Later;
                 // One hero with a peak level above 0 is enough to count as learned. Otherwise the
                 // guide waits until the player has a hero who can begin.
                 if (findHero([](const Hero& hero) { return hero.GetTopLevel() > 0; }))
                     return GuideBegin::Learned;
                 return nowIf(player().IsHeroCanPeakLevel());
             },
         .follow = [=](int step) { return step == Learns && control(Peak, reads)() ? int(Reads) : step; },
         .onlyOnce = true});
}

// --- Modes that begin at a signpost on the hill

void addSandTableGuide() {
    constexpr const char* table = "STMainFrame";
    // Both the steps and `follow` are built from this one description, so they can't disagree
    // about the way to the window.
    constexpr Entrance way{.signpost = 4, .area = 4, .choice = 2408, .screen = table};
    const auto tell = [=](int text, const char* about) {
        // The function is empty because the step changes nothing in the window; it only explains a
        // part of it.
        return GuideStep{.act = on(table, [] {}),
                         .text = text,
                         .target = control(table, about),
                         .panel = GuidePanel::Right};
    };
    add({.guide = Guide::SandTable,
         .steps = throughSignpost(
             45317, way,
             {tell(45318, "Guide1Canvs"), tell(45319, "TeamSetCanvas"), tell(45320, "TeamCanvas")}),
         .begins =
             [] {
                 const bool near = isMainCity() || Screens::isShown(table);
                 // An open pop-up or an unfinished guide for `Best3Start` puts this one off, and
                 // so does being neither in the city nor at the table. Only then does the
                 // experience decide: any at all means that the player has played here before.
                 if (!near || FrameManager::Instance()->IsShowPop() ||
                     !StepManager::Instance()->IsGuideFinish(Guide::Best3Start))
                     return GuideBegin::Later;
                 return GetPuzzlePlayer()->GetExp() ? GuideBegin::Learned : GuideBegin::Now;
             },
         .follow = followSignpost(way)});
}

}  // namespace

// Only registers the guides. Their functions run long after these calls have returned, which is
// why the lambdas capture local values by copy; a capture by reference would dangle.
void InstallFeatureGuides() {
    addSandTableGuide();
    addBoardGuide();
    addWeekGuide();
    addClubGuides();
    addGuardianGuide();
    addHeroGuides();
}
