// The kinds of the alert dialog by number, and what their buttons do. The texts of all kinds are in
// AlertKinds.cpp; a feature adds the actions in its install function:
//     Alerts::ok(AlertTakePet, [](uint16_t pet, uint8_t hero) { … });
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "Classes/Platform/base/HubRow.h"

class FormBase;

// Comments are only beside kinds whose names don't say it: when they are shown, or what they ask.
enum E_AlertType {
    AlertConnectionLost = 1,
    AlertNoSparks = 2,
    AlertEndsProtection = 3,
    AlertStopWork = 4,      // of a builder
    AlertRaiseWallRow = 5,  // upgrades all pieces of a row
    AlertSparksArrived = 6,
    AlertNoConnection = 7,
    AlertNoAnswer = 8,
    AlertNoHeroPlace = 9,
    AlertGoToTraining = 10,
    AlertAccountLocked = 11,
    AlertIdle = 12,              // the player has touched nothing for half an hour
    AlertBattleRefused = 13,     // the server doesn't count the battle
    AlertTeachersPrecious = 14,  // heroes who will be used up as teachers are rare or trained
    AlertBooksPrecious = 15,     // some of the books that will be used up are rare
    AlertPlayAsGuest = 16,       // changes to the device's own account
    AlertLinking = 17,
    AlertLinked = 18,
    AlertLinkingFailed = 19,
    AlertChangingAccount = 20,
    AlertAccountChanged = 21,
    AlertAccountNotChanged = 22,
    AlertGooglePermission = 23,
    AlertLinkAccount = 24,
    AlertGameCenterAccount = 25,
    AlertHeldOut = 26,       // how many nights the town was defended
    AlertHeldOutToday = 27,  // how many nights the town was defended today
    AlertNoNightsLeft = 28,
    AlertContestClosed = 29,    // nothing opens it at present: see AlertContestRests
    AlertRivalsForSparks = 30,  // looks for other rivals on the Contest Green
    AlertOtherRivals = 31,      // looks for other rivals on the Contest Green, free of charge
    AlertRacesLeft = 32,        // the player still has attempts on the Contest Green
    AlertLoggedOut = 33,
    AlertClientRefused = 34,          // this version of the game is too old
    AlertConnectionLostOutside = 35,  // in the partner's edition
    AlertFriendlyOver = 36,           // a contest against a friend is over
    AlertOwnText = 37,                // the caller sets the text with `setTip`
    AlertChangeTower = 38,            // turns it into another kind
    AlertRemoveBuilding = 39,
    AlertWaitAndRetry = 40,  // with a countdown until the next login
    AlertRepeat = 41,        // whether to do something once more, for sparks
    AlertCallForMembers = 42,
    AlertNotInstalled = 43,  // another application is missing
    AlertLeaveLayout = 44,   // 44 to 47: in the layout editor
    AlertStoreAllHouses = 45,
    AlertPlaceAllFirst = 46,
    AlertLoadLayout = 47,
    AlertTooWeak = 48,
    AlertDonateToTask = 49,    // 49 to 55: on the Notice Board
    AlertTasksGone = 50,       // the tasks have been taken down
    AlertLampTooSmall = 51,    // the Great Lamp's level is too low for these tasks
    AlertNoNewTasks = 52,      // no more today
    AlertNoQuickFinish = 53,   // no more today without a Done Stamp
    AlertTasksPause = 54,      // new tasks come later
    AlertFirstTaskBoard = 55,  // the town has no board yet
    AlertGrumbleAwake = 56,    // the guild's boss
    AlertBuyHeroPlace = 57,
    AlertSellItem = 58,
    AlertItemUse = 59,
    AlertBagFull = 60,
    AlertDrawnTalentGood = 61,
    AlertKeepTalent = 62,
    AlertReplaceChest = 63,  // on the Sand Table: the player already has a chest
    AlertReplaceShop = 64,   // on the Sand Table: the player already has a shop
    AlertOffers = 65,        // sparks from offer walls; 68 and 80 offer them, too
    AlertOwnText66 = 66,     // 66, 91 and 109: as AlertOwnText; nothing opens them at present
    AlertNotNow = 67,
    AlertOffersInShop = 68,
    AlertEndFriendship = 69,
    AlertNoRoomLeft = 70,
    AlertTheirFriendsFull = 71,
    AlertFriendsAlready = 72,
    AlertTalentKept = 73,
    AlertMeltGood = 74,  // some of the runes that will be melted are precious
    AlertRaiseTalent = 75,
    AlertNoTeamPlan = 76,
    AlertNoTeamLineup = 77,
    AlertSellSpell = 78,
    AlertUpdateFailed = 79,
    AlertOffersForRefresh = 80,
    AlertLeaveTricks = 81,         // 81 to 83: of the world boss
    AlertBossTownIncomplete = 82,  // the layout against his legion lacks some buildings
    AlertClearBossTown = 83,
    AlertExchangeHero = 84,
    AlertTakePet = 85,           // from another hero
    AlertPetLearnsTooMuch = 86,  // a part of the books would be lost
    AlertPetsPrecious = 87,      // as AlertTeachersPrecious and AlertBooksPrecious, for pets
    AlertPetBooksPrecious = 88,
    AlertCancelGuildBuff = 89,
    AlertTakeRelic = 90,  // from another hero
    AlertOwnText91 = 91,
    AlertPowersChanged = 92,  // what the ranks in a guild may do
    AlertRenamePlayer = 93,
    AlertRenameGuild = 94,
    AlertGiftArrived = 95,
    AlertMegaphone = 96,
    AlertKeepSoulArmSkill = 97,
    AlertFinishSoulArm = 98,        // uses up the heroes and keepsakes that the player has chosen
    AlertSkinWithoutHero = 99,      // the player buys a hero's skin
    AlertTrySkinWithoutHero = 100,  // the player tries on a hero's skin
    AlertDrawnSkillGood = 101,
    AlertRefineFine = 102,       // a precious value of the heirloom isn't locked
    AlertContestRests = 103,     // the Contest Green is closed now
    AlertNoPreference = 104,     // the player hasn't chosen any favourite heroes
    AlertNoReelTokens = 105,     // for the slot machine
    AlertPayStillCounted = 106,  // the pay of guild members
    AlertNoCoopTeam = 107,
    AlertNoCoopTeamInRoom = 108,
    AlertOwnText109 = 109,
    AlertTakeFromGoblin = 110,
    AlertReplaceGuildPost = 111,
    AlertTeaForGoodTalent = 112,  // as AlertDrawnTalentGood, for Talent Tea that is used in the bag
    AlertNoNewPrizes = 113,       // of the Friendship Dial; no more today
    AlertResetLeague = 114,
    AlertRecoveryOverflows = 115,  // the stores can't hold all recovered resources
    AlertTooFewKeepsakes = 116,
    AlertGiveKeepsakes = 117,
    AlertLeadToPage = 118,           // a web page that shows where to find a missing thing
    AlertDrawnTalentGoodFull = 119,  // these two: as 61 and 101, though no more receipts fit
    AlertDrawnSkillGoodFull = 120,
    AlertUseDoubleStamp = 121,
    AlertNewGoods = 122,          // of a stall at the fair
    AlertSwapHeroes = 123,        // at the fair, for a prize
    AlertSkinWithoutHouse = 124,  // the player buys a building's skin
    AlertTakePrize = 125,         // at the fair
    AlertGuildHeroNeedsStar = 126,
    AlertGuildHeroNeedsLeader = 127,
    AlertRecycleRelics = 128,
    AlertLeaveTeamFight = 129,
    AlertTerritoryWar = 130,
};

// The button on which the player has tapped. A dialog about free sparks has two offers.
enum class AlertButton { Ok, FreeGems, OtherOffer };

// What the caller passes with the kind, and which button the player has tapped.
struct AlertArgs {
    std::vector<int64_t> values;
    std::string text;
    FormBase* caller = nullptr;
    AlertButton button = AlertButton::Ok;

    // 0 for a value that wasn't given.
    int64_t operator[](size_t i) const { return i < values.size() ? values[i] : 0; }
    size_t size() const { return values.size(); }
};

// If the action of `ok` returns true, the calling screen is shown again.
using AlertAction = HubAction<AlertArgs, false>;
using AlertText = HubAnswer<AlertArgs, std::string>;

namespace Alerts {

// --- Called by install functions: add what happens for a kind of alert

// Called after the dialog has been laid out.
void shown(int kind, AlertAction action);
void ok(int kind, AlertAction action);
// Called only for the close image, not if the dialog is closed from elsewhere.
void closeButton(int kind, AlertAction action);
// Called whenever the dialog closes, OK included.
void closed(int kind, AlertAction action);
// Replaces the text of the table.
void text(int kind, AlertText text);

// --- Open the dialog, which `AlertFrame` implements

// The text's placeholders and the actions get `values`. The actions also get `text`, and a kind with
// `AlertKind::Name` shows it. The calling screen is shown again when the dialog is closed without OK.
void ask(int kind, const std::vector<int64_t>& values = {}, FormBase* caller = nullptr,
         const std::string& text = {});
void setTip(const std::string& text);  // replaces the text that is shown
int shownKind();                       // 0 without a dialog
void close();

struct Actions {
    AlertAction shown, ok, closeButton, closed;
    AlertText text;
};
// Returns what features have added for a kind.
const Actions& actions(int kind);

// Returns the actions that kinds need and no feature has added; tools/unfilled lists them.
std::vector<MissingRow> missing();

}  // namespace Alerts
