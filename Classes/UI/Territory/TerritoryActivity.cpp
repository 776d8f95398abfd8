// The war for territory in the list of the guild's activities: there members see when it begins, enrol the
// guild, enter the map, and collect their rewards.
#include <algorithm>

#include "Classes/Data/GuildTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Territory/ConsortiaTerritoryMgr.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/EventHelpFrame.h"
#include "Classes/UI/Guild/ConsortiaActivityFrame.h"
#include "Classes/UI/Territory/TerritoryEnrollFrame.h"
#include "Classes/UI/Territory/TerritoryRankFrame.h"
#include "Classes/UI/Territory/TerritoryScreens.h"

using War = ConsortiaTerritoryMgr;

namespace {

enum : uint32_t {
    TextEnrol = 101001,
    TextTooEarly = 101002,
    TextFirstPhase = 101006,  // the texts of the other phases follow it
    TextEnrolledFor = 992767
};

War& war() { return *War::Instance(); }
ConsortiaActivityFrame* activities() { return ConsortiaActivityFrame::Instance(); }

void showRanks() {
    if (!war().rankedGuilds()) return say(Texts::NobodyFought);
    activities()->Close();
    TerritoryRankFrame::Instance()->Show(activities());
}

// Opens the window to enrol the guild, or tells the player why he can't.
void enrol() {
    switch (MSG_RESP_TERRITORY_TIME::Phase(war().time().phase)) {
        case War::Waits: return say(TextTooEarly);
        case War::Closed: return say(War::TextEnrolled);
        case War::Enrols:
        case War::Fights: break;
    }
    if (!Guild::isManager()) return say(War::TextNotAllowed);
    activities()->Close();
    TerritoryEnrollFrame::Instance()->Show(activities());
}

GuildActivity::State stateOfWar() {
    const MSG_RESP_TERRITORY_TIME& time = war().time();
    GuildActivity::State state{.isKnown = war().IsTerritoryInit() && war().secondsLeft() > 0,
                               .tip = TextFirstPhase + std::min<uint32_t>(time.phase, War::Fights),
                               .seconds = war().secondsLeft(),
                               .mayEnter = time.phase == War::Fights};
    if (!state.isKnown) return state;
    if (war().isEnrolled()) state.tip = TextEnrolledFor;
    if (time.reward) {  // until the reward is collected, the player can't enter
        const uint16_t item = territoryTables().territoryRankingItem();
        state.rewards = {{.type = RewardItem, .id = item, .amount = time.reward}};
        state.buttons = {{.text = Texts::Take, .tapped = [] { takeTerritoryReward(activities()); }}};
        state.mayEnter = false;
        return state;
    }
    // The button to enrol is grey unless guilds can enrol now. Once the guild is enrolled, it is hidden until
    // the next phase.
    const bool hidesEnrol = time.phase == War::Fights || (time.phase != War::Closed && war().isEnrolled());
    if (!hidesEnrol)
        state.buttons.push_back({.text = TextEnrol, .tapped = enrol, .grey = time.phase != War::Enrols});
    if (time.phase == War::Waits) state.buttons.push_back({.text = Texts::Ranking, .tapped = showRanks});
    return state;
}

void requestState() {
    if (war().IsNeedReqTerritory()) war().MyRequestTerritoryTime();
    war().CheckConsortiaRank();
}

}  // namespace

void addTerritoryActivity() {
    ConsortiaActivityFrame::add(
        GuildActivityTerritory,
        {.state = stateOfWar,
         .ask = requestState,
         .enter = [](FormBase*) { war().GotoTerritoryWorld(); },
         .help = [](BaseFrame* caller) { EventHelpFrame::Instance()->Show(caller, EventHelpTerritory); }});
}

void takeTerritoryReward(FormBase* caller) {
    const uint16_t item = territoryTables().territoryRankingItem();
    if (!CItemMgr::Instance()->CheckItemIsFull(item, war().time().reward, caller))
        war().MyRequestTerritoryReward();
}
