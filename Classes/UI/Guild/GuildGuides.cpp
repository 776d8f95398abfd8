// Guides about guilds: how to find one, what its members do together, and the guild's hill.
#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/GuildDomain/GuildDomain.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/Guild/ConsortiaActivityFrame.h"
#include "Classes/UI/Guild/MyConsortiaFrame.h"
#include "Classes/Widgets/D_ListBox.h"

using namespace guide;
using namespace Houses;

namespace {

enum : uint32_t {
    TextQuietClubHouse = 37014,
    TextClubsLookForPeople = 37015,
    TextOrFoundOne = 37016,
    TextWelcomeToClub = 37017,
    TextClubsFace = 37018,
    TextWayToHill = 37019,
    TextClubLearns = 37020,
    TextGrumpyBoss = 37021,
    TextMoreThanAPlate = 45271,
    TextAllActivities = 45272,
    TextWhenItBegins = 45273
};

constexpr const char *Club = "MyConsortiaFrame", *Activities = "ConsortiaActivityFrame";

// True for experienced players and for members who hold an office. A plain member, whose job is
// `JobNone`, still gets the guide to his guild's page.
bool knowsClubs() { return isExperienced() || (Guild::isMember() && Guild::record().job != JobNone); }
bool isOnClubHill() { return GameLogic::Instance()->GetState() == StateGuildDomain; }
// False until the server has sent the guild's record, which says whether the player is a member.
bool isRecordKnown() { return Guild::record().guildId != GuildNotKnownYet; }
// Any contribution above 0 counts, but only while the player is in a guild.
bool hasGiven() { return isExperienced() || (Guild::isMember() && Guild::record().contribution > 0); }

// The tab is captured by value, because the action outlives this call.
GuideAction turnTo(E_MyConsortiaFrameTab tab) {
    return on(Club, [tab] { MyConsortiaFrame::Instance()->ChangeTab(tab); });
}

// The button for giving the guild something; if it isn't shown, the whole card.
engine::Node* giftButton() {
    // `control` gives a function that looks the node up; the second pair of brackets calls it at
    // once. The steps take `giftButton` itself as their target, so the choice between button and
    // card is made when the target is needed.
    engine::Node* edit = control(Club, "CanvsMyself.InfoCanvs.EditCanvs")();
    return edit ? edit : control(Club, "CanvsMyself.InfoCanvs")();
}

// The row of the flame in the list of activities.
engine::Node* flameRow() {
    // This relies on the rows following the order of the activity constants without gaps. If the
    // flame's constant is two above the boss's, the flame is at index 2, in the third row.
    constexpr int index = GuildActivityFlame - GuildActivityBoss;  // the boss has the first row
    auto* list = dynamic_cast<D_ListBox*>(controlOf(Activities, "ListBoxActivity"));
    // The screen may not be there, or its list may not be filled yet. Then there is no target, and
    // `Data` isn't asked for a row that doesn't exist.
    if (!list || list->Count() <= index) return nullptr;
    list->AdjustViewAtIndex(0);
    return list->Data(index)->GetControl("CanvasItem");
}

}  // namespace

// Registers the guides with their steps and, in `begins`, the test for starting each one. A test
// answers `Later`, `Learned` or, directly or through `nowIf`, that the guide can start. The tests
// run in order, so an earlier line takes precedence over those below it.
void InstallGuildGuides() {
    add({.guide = Guide::JoinConsortia,
         .steps = {{.act = deselectBuilding(), .text = TextQuietClubHouse, .npc = GuideNpcSame},
                   {.target = building(ClubHouse)},
                   {.act = choose(ClubHouse), .target = control("GameFrame", "ButtomCanvas.ConsortiaBtn")},
                   after(open(Club), say(TextClubsLookForPeople, Club, "CanvasTab_1", WithHand)),
                   after(turnTo(GuildTabCreate), say(TextOrFoundOne, Club, "CanvasTab_2", WithHand))},
         .begins = [] {
             // This comes first because `isMember` means little before the record is known, and
             // `Learned` could then be the wrong answer.
             if (!isRecordKnown()) return GuideBegin::Later;
             if (Guild::isMember() || knowsClubs()) return GuideBegin::Learned;
             // The steps point at the club house and choose it, so the city must have one.
             return nowIf(isQuietCity() && buildingOf(ClubHouse));
         }});
    add({.guide = Guide::MyConsortia,
         .steps =
             {after(turnTo(GuildTabMyself), say(TextWelcomeToClub, Club, "CanvasTab_1")),
              {.text = TextClubsFace, .target = giftButton, .panel = GuidePanel::Left, .npc = GuideNpcSame},
              say(TextWayToHill, Club, "CanvsMyself.GotoDomainCanvs")},
         .begins = [] {
             // This guide needs no test for an unknown record: it starts only for a member who has
             // the guild's page open.
             if (knowsClubs()) return GuideBegin::Learned;
             return nowIf(isMainCity() && Screens::isShown(Club) && Guild::isMember());
         }});
    add({.guide = Guide::ConsortiaActivity,
         .steps = {{.act = deselectBuilding(), .text = TextMoreThanAPlate},
                   {.target = building(ClubHouse)},
                   {.act = choose(ClubHouse), .target = control("GameFrame", "ButtomCanvas.ConActivityBtn")},
                   {.act = open(Activities), .text = TextAllActivities},
                   {.target = flameRow},
                   {.act = on(Activities,
                              [] { ConsortiaActivityFrame::Instance()->ShowActivity(GuildActivityFlame); }),
                    .text = TextWhenItBegins,
                    .panel = GuidePanel::Left}},
         .begins = [] {
             if (!isRecordKnown()) return GuideBegin::Later;
             // Here it is the players without a guild who are passed over, the reverse of the
             // guide to joining. A member who has already given something is passed over too.
             if (!Guild::isMember() || hasGiven()) return GuideBegin::Learned;
             return nowIf(isQuietCity() && buildingOf(ClubHouse));
         }});
    add({.guide = Guide::ConsortiaBoss,
         .steps = {{.text = TextGrumpyBoss, .panel = GuidePanel::Right, .npc = GuideNpcSame}},
         .begins = [] {
             // The same test as for the activities: a first contribution also ends the need for
             // this guide. It comes before the test of the screen, so it holds wherever the player
             // is.
             if (hasGiven()) return GuideBegin::Learned;
             return nowIf((isMainCity() || isOnClubHill()) && Screens::isShown("ConsortiaBossFrame") &&
                          Guild::isMember());
         }});
    add({.guide = Guide::ConsortiaBuff,
         .steps = {{.text = TextClubLearns, .panel = GuidePanel::Right, .npc = GuideNpcSame}},
         .begins = [] {
             // The effects in `playerDomain` are looked at only when the player is a member and on
             // the hill.
             if (!isOnClubHill() || !Guild::isMember()) return GuideBegin::Later;
             // On the hill, a member with one active effect has learned this already; with none,
             // the guide starts now unless he is experienced.
             return isExperienced() || !playerDomain->buffs().empty() ? GuideBegin::Learned : GuideBegin::Now;
         }});
}
