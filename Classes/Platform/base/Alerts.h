// The kinds of the alert dialog by number, and what their buttons do. The texts of all kinds are in
// AlertKinds.cpp; a feature adds the actions in its install function:
//     Alerts::ok(AlertTakePet, [](uint16_t pet, uint8_t hero) { … });
#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "Classes/Platform/base/HubRow.h"

class FormBase;

enum E_AlertType {
    AlertConnectionLost = 1,
    AlertNoSparks = 2,
    AlertEndsProtection = 3,
    AlertStopWork = 4,
    AlertRaiseWallRow = 5,
    AlertSparksArrived = 6,
    AlertNoConnection = 7,
    AlertNoAnswer = 8,
    AlertNoHeroPlace = 9,
    AlertGoToTraining = 10,
    AlertAccountLocked = 11,
    AlertIdle = 12,
    AlertBattleRefused = 13,
    AlertTeachersPrecious = 14,
    AlertBooksPrecious = 15,
    AlertPlayAsGuest = 16,
    AlertLinking = 17,
    AlertLinked = 18,
    AlertLinkingFailed = 19,
    AlertChangingAccount = 20,
    AlertAccountChanged = 21,
    AlertAccountNotChanged = 22,
    AlertAccountInUse = 23,
    AlertLinkAccount = 24,
    AlertGameCenterAccount = 25,
    AlertHeldOut = 26,
    AlertHeldOutToday = 27,
    AlertNoNightsLeft = 28,
    AlertContestClosed = 29,
    AlertRivalsForSparks = 30,
    AlertOtherRivals = 31,
    AlertRacesLeft = 32,
    AlertLoggedOut = 33,
    AlertClientRefused = 34,
    AlertConnectionLostOutside = 35,
    AlertFriendlyOver = 36,
    AlertOwnText = 37,
    AlertChangeTower = 38,
    AlertRemoveBuilding = 39,
    AlertWaitAndRetry = 40,
    AlertRepeat = 41,
    AlertCallForMembers = 42,
    AlertNotInstalled = 43,
    AlertLeaveLayout = 44,
    AlertStoreAllHouses = 45,
    AlertPlaceAllFirst = 46,
    AlertLoadLayout = 47,
    AlertTooWeak = 48,
    AlertDonateToTask = 49,
    AlertTasksGone = 50,
    AlertLampTooSmall = 51,
    AlertNoNewTasks = 52,
    AlertNoQuickFinish = 53,
    AlertTasksPause = 54,
    AlertFirstTaskBoard = 55,
    AlertGrumbleAwake = 56,
    AlertBuyHeroPlace = 57,
    AlertSellItem = 58,
    AlertItemUse = 59,
    AlertBagFull = 60,
    AlertDrawnTalentGood = 61,
    AlertKeepTalent = 62,
    AlertReplaceChest = 63,
    AlertReplaceShop = 64,
    AlertOffers = 65,
    AlertOwnText66 = 66,
    AlertNotNow = 67,
    AlertOffersInShop = 68,
    AlertEndFriendship = 69,
    AlertNoRoomLeft = 70,
    AlertTheirFriendsFull = 71,
    AlertFriendsAlready = 72,
    AlertTalentKept = 73,
    AlertMeltGood = 74,
    AlertRaiseTalent = 75,
    AlertNoTeamPlan = 76,
    AlertNoTeamLineup = 77,
    AlertSellSpell = 78,
    AlertUpdateFailed = 79,
    AlertOffersForRefresh = 80,
    AlertLeaveTricks = 81,
    AlertBossTownIncomplete = 82,
    AlertClearBossTown = 83,
    AlertExchangeHero = 84,
    AlertTakePet = 85,
    AlertPetLearnsTooMuch = 86,
    AlertPetsPrecious = 87,
    AlertPetBooksPrecious = 88,
    AlertCancelGuildBuff = 89,
    AlertTakeRelic = 90,
    AlertOwnText91 = 91,
    AlertPowersChanged = 92,
    AlertRenamePlayer = 93,
    AlertRenameGuild = 94,
    AlertGiftArrived = 95,
    AlertMegaphone = 96,
    AlertKeepSoulArmSkill = 97,
    AlertFinishSoulArm = 98,
    AlertSkinWithoutHero = 99,
    AlertTrySkinWithoutHero = 100,
    AlertDrawnSkillGood = 101,
    AlertRefineFine = 102,
    AlertContestRests = 103,
    AlertNoPreference = 104,
    AlertNoReelTokens = 105,
    AlertPayStillCounted = 106,
    AlertNoCoopTeam = 107,
    AlertNoCoopTeamInRoom = 108,
    AlertOwnText109 = 109,
    AlertTakeFromGoblin = 110,
    AlertReplaceGuildPost = 111,
    AlertTeaForGoodTalent = 112,
    AlertNoNewPrizes = 113,
    AlertResetLeague = 114,
    AlertRecoveryOverflows = 115,
    AlertTooFewKeepsakes = 116,
    AlertGiveKeepsakes = 117,
    AlertLeadToPage = 118,
    AlertDrawnTalentGoodFull = 119,
    AlertDrawnSkillGoodFull = 120,
    AlertUseDoubleStamp = 121,
    AlertNewGoods = 122,
    AlertSwapHeroes = 123,
    AlertSkinWithoutHouse = 124,
    AlertTakePrize = 125,
    AlertGuildHeroNeedsStar = 126,
    AlertGuildHeroNeedsLeader = 127,
    AlertRecycleRelics = 128,
    AlertLeaveTeamFight = 129,
    AlertTerritoryWar = 130,
};

// What the caller passes with the kind.
struct AlertArgs {
    std::vector<int64_t> values;
    std::string text;
    FormBase* caller = nullptr;
    int button = 0;  // tag of the button, where a kind offers several

    // 0 for a value that wasn't given.
    int64_t operator[](size_t i) const { return i < values.size() ? values[i] : 0; }
    size_t size() const { return values.size(); }
};

// An action that returns true shows the calling screen again.
using AlertAction = HubAction<AlertArgs, false>;
using AlertText = HubAnswer<AlertArgs, std::string>;

namespace Alerts {

// Called after the dialog has been laid out.
void shown(int kind, AlertAction action);
void ok(int kind, AlertAction action);
// Called only for the close image, not if the dialog is closed from elsewhere.
void closeButton(int kind, AlertAction action);
// Called whenever the dialog closes, OK included.
void closed(int kind, AlertAction action);
// Replaces the text of the table, for kinds whose text depends on the player.
void text(int kind, AlertText text);

// --- Open the dialog, which `AlertFrame` implements

// The calling screen is shown again when the dialog is closed without OK.
void ask(int kind, const std::vector<int64_t>& values = {}, FormBase* caller = nullptr,
         const std::string& text = {});
void askAlone(int kind);  // closes the other windows
void ask(int kind, std::same_as<bool> auto alone) { alone ? askAlone(kind) : ask(kind); }
void setTip(const std::string& text);  // replaces the text that is shown
int shownKind();                       // 0 without a dialog
void close();

struct Actions {
    AlertAction shown, ok, closeButton, closed;
    AlertText text;
};
const Actions& actions(int kind);

std::vector<MissingRow> missing();

}  // namespace Alerts
