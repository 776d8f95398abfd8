#include "tests/fuzz/LostWays.h"

#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/TeamDefend/GuardTown.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/TeamDefend/TeamDefendFrame.h"
#include "tests/support/Requests.h"

namespace lost {

using namespace Requests;

// Windows that may open unexpectedly. Most show what the player has received, which he has to learn even if
// the answer is late. `MsgInfoFrame` shows toasts, and `ShadeFrame` darkens what is behind a window.
const std::set<std::string> mayOpenUnasked = {"GetRewardFrame",
                                              "EmailGetGoodAllAlertFrame",
                                              "ItemInfoAlertFrame",
                                              "PetGetFrame",
                                              "SoulArmsPromotionEffectFrame",
                                              "FlameRewardFrame",
                                              "RewardAlertFrame",
                                              "MsgInfoFrame",
                                              "ShadeFrame"};
// Windows that are always open in the town. They are tried only when it is their own turn.
const std::set<std::string> alwaysOpen = {"ChatFrame", "GameFrame"};
// Windows that need the hero or question for which they open.
const std::set<std::string> needSubject = {"CleanHeroSetting", "FormationAlertFrame"};
// Accepted invitations: a late answer opens the team's room, as the player is now a member.
const std::set<uint16_t> mayOpenLate = {AcceptDungeonInvitation, AcceptDefenceInvitation};
// Requests that the game counts as done before an answer arrives: line-ups, answers to a guild's invitation,
// invitations to a race, new and former friends. If one is lost, the next login shows the old state.
// `AskForContacts` loads the names of players, for which no screen waits.
const std::set<uint16_t> doneWithoutAnswer = {ChangeFriendship, AskForContacts, SetHeroLineup, InviteToRace,
                                              AnswerClub};
// Requests of the notice board: the sample servers may replace its tasks after a few seconds, so that a
// tapped task doesn't exist any more.
const std::set<uint16_t> taskMayBeGone = {PayForNewBoard, DonateSoldiers};
// The result of a battle: it is tried in each mode, since each handles the answer differently.
const std::set<uint16_t> triedInEachMode = {FinishBattle};

// States of screens that no button opens, but whose buttons are to be tried. In the town these are the
// buildings, whose buttons are on the bar.
const std::multimap<std::string, Page>& moments() {
    static const std::multimap<std::string, Page> all = [] {
        std::multimap<std::string, Page> moments = pages();
        // Battles and their results are tried with their modes. The co-op report opens without a battle.
        std::erase_if(moments, [](const auto& page) {
            return page.second.name == "battle" || page.second.name == "lost" ||
                   (page.second.name == "report" && page.first != "MultiBattleFrame");
        });
        const auto savePlan = [] {
            GuardTown::Instance()->SaveMap();
            TeamDefendFrame::Instance()->ChangeTab(DefendLobby);
        };
        const auto chooseHedge = [] {
            GetMainPlayer()->MoveNodeByBuilding(guide::buildingOf(Houses::HedgeWall));
        };
        moments.insert({"TeamDefendFrame", {"saved plan", savePlan}});
        moments.insert({"GameFrame", {"hedge", chooseHedge}});
        std::set<int> kinds;
        for (const auto& [id, house] : GetMainPlayer()->GetBuildingList())
            if (const int kind = house->GetBaseID(); kinds.insert(kind).second)
                moments.insert(
                    {"GameFrame", {"house " + std::to_string(kind), guide::choose(uint16_t(kind))}});
        return moments;
    }();
    return all;
}

// Taps in which a state from `moments()` follows another step. `tapAll` doesn't find them, since it opens
// these states only as the first step.
const std::vector<std::pair<std::string, std::string>> longWays = {
    {"GameFrame",
     ":house 4 > ButtomCanvas.UpgradeBtn > BuildUpgradeFrame/CanvasMain.CanvasUpgrade.UpgradeBtn > :house 4"},
    {"TeamDefendFrame", ":plan > :saved plan"},
    {"TeamDefendFrame", ":plan > :room"},
    {"TeamDungeonFrame", ":room > :line-up"},
};

// Requests that the test's taps can't cause, by what they need. With LOST_ONLY=all, the test prints which of
// them were never sent.
const std::vector<std::pair<std::string, std::vector<uint16_t>>> outOfReach = {
    {"the partner's edition or a payment", {TakeVipReward, TakeOnlineReward, AskForWelcomeGift}},
    {"a microphone", {SendVoice, SpeakInRoom}},
    {"a screen that asks for it",
     {AskForRecruits, AskForLimitedPacks, GoBackToStart, AskForRivalLineups, AskForFates, AskForHeirlooms}},
    {"somebody who waits: they only tell the servers, or another player",
     {SaveGuides, FinishFriendRace, ReportLosses, ReportLoot, LeaveDefenceRoom, AskForWatchedFight,
      AskForFortLineup, RepeatFortLineup, CheckClubHouse, ChangeCoopTeam, RemindTeammate}},
    {"a moment that comes by itself: AskedAgainTest loses them",
     {AskForFriends, AskForPedlars, AskForSignIn, AskForFestivals, AskForCampSteps, AskForRelics,
      AskForFinalScore, AskForFinalRanks, AskForNests}},
    {"a card to turn, which CoopTest loses", {TurnCoopCard}},
};

}  // namespace lost
