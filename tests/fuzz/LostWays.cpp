#include "tests/fuzz/LostWays.h"

#include <algorithm>

#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/TeamDefend/GuardTown.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/TeamDefend/TeamDefendFrame.h"
#include "tests/support/Requests.h"
#include "tools/sheet/Modes.h"
#include "tools/sheet/Play.h"

namespace lost {

using namespace Requests;

const std::set<std::string> mayOpenUnasked = {"GetRewardFrame",
                                              "EmailGetGoodAllAlertFrame",
                                              "ItemInfoAlertFrame",
                                              "PetGetFrame",
                                              "SoulArmsPromotionEffectFrame",
                                              "FlameRewardFrame",
                                              "RewardAlertFrame",
                                              "MsgInfoFrame",
                                              "ShadeFrame"};
const std::set<std::string> alwaysOpen = {"ChatFrame", "GameFrame"};
const std::set<std::string> needSubject = {"CleanHeroSetting", "FormationAlertFrame"};

const std::set<uint16_t> mayOpenLate = {AcceptDungeonInvitation, AcceptDefenceInvitation};
const std::set<uint16_t> doneWithoutAnswer = {ChangeFriendship, AskForContacts, SetHeroLineup, InviteToRace,
                                              AnswerClub};
const std::set<uint16_t> taskMayBeGone = {PayForNewBoard, DonateSoldiers};
const std::set<uint16_t> triedInEachMode = {FinishBattle};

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
    {"a card to turn, which CoopDevicesTest loses", {TurnCoopCard}},
};

static Pages makeMoments() {
    Pages moments = pages();
    // Battles are tried with their modes.
    std::erase_if(moments, [](const auto& page) {
        const std::string& name = page.second.name;
        return name == "battle" || name == "lost" || (name == "report" && page.first != "MultiBattleFrame");
    });
    const auto savePlan = [] {
        GuardTown::Instance()->SaveMap();
        TeamDefendFrame::Instance()->ChangeTab(DefendLobby);
    };
    moments.insert({"TeamDefendFrame", {"saved plan", savePlan}});

    const auto chooseHedge = [] {
        GetMainPlayer()->MoveNodeByBuilding(guide::buildingOf(Houses::HedgeWall));
    };
    moments.insert({"GameFrame", {"hedge", chooseHedge}});
    std::set<uint16_t> kinds;  // one building of each is enough
    for (const auto& [id, house] : GetMainPlayer()->GetBuildingList())
        if (const uint16_t kind = house->GetBaseID(); kinds.insert(kind).second)
            moments.insert({"GameFrame", {"house " + std::to_string(kind), guide::choose(kind)}});
    return moments;
}
const Pages& moments() {
    static const Pages all = makeMoments();
    return all;
}

const std::vector<std::pair<std::string, std::string>> longWays = {
    {"GameFrame",
     ":house 4 > ButtomCanvas.UpgradeBtn > BuildUpgradeFrame/CanvasMain.CanvasUpgrade.UpgradeBtn > :house 4"},
    {"TeamDefendFrame", ":plan > :saved plan"},
    {"TeamDefendFrame", ":plan > :room"},
    {"TeamDungeonFrame", ":room > :line-up"},
};

bool soon(const std::function<bool()>& condition) { return until(condition, modes::Patience, modes::Pause); }

void enterMode(std::string_view name) {
    const auto mode = std::ranges::find(modes::all(), name, &Mode::name);
    for (const Mode::Step& step : mode->way) {
        frames(10);
        if (!soon(step)) return;
    }
    soon([=] { return modes::hasReached(mode->state); });
}

void openMode(std::string_view name) {
    Screens::show("GameFrame");
    enterMode(name);
}

}  // namespace lost
