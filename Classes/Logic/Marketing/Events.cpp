// Reports the player's progress to two analytics services, which are called FB and AF here.
#include <algorithm>
#include <string>
#include <vector>

#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Marketing/Marketing.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/JavaEvents.h"
#include "Classes/Platform/device/JavaBridge.h"
#include "engine/base/FormatText.h"

namespace {

// The editions of the game that report to FB.
struct Edition {
    uint32_t product;              // `g_GameID` of the edition
    std::vector<uint32_t> events;  // the events that it reports; empty: all
};
const Edition fbEditions[] = {
    {4071183305, {}},
    {4071193304, {}},
    {4071383305, {NC::Purchased, NC::SparksSpent}},
    {4071483305, {NC::Purchased, NC::SparksSpent}},
    {4071583305, {NC::Purchased, NC::SparksSpent}},
    {4071783305, {NC::Purchased, NC::SparksSpent}},
};
constexpr uint32_t EditionWithoutPurchases = 4070913314;  // this edition reports only milestones to AF

// The names of the milestones at AF, in the order of `NC::Event`. A device reports each of them once for each
// player.
constexpr const char* milestones[] = {
    "Build_TownhallLv4_Completion",
    "Build_Altar_Completion",
    "Build_PetPlaza_Completion",
    "Complete_Dungeon3",
    "Build_Arena_Completion",
    "Claim_Newbiereward1",
    "Own_trooptype2",
    "Repair_Questboard",
    "Remove_Obstacle5",
    "Own_Petboostlv1",
    "Own_Dungeonflame24",
    "Upgrade_HeroLv40",
    "Complete_Quests3",
    "Complete_HBMA",
    "Own_Dungeonshard50times",
    "Build_TownhallLv12_Completion",
    "Own_10Bkey_thefirsttimeLR",
    "Own_Dungeonflame60",
    "Upgrade_HeroLv50",
    "Accumulate_7Dayslogin_Completion",
};
static_assert(std::size(milestones) == NC::WeekSignedIn - NC::FirstMilestone + 1);
static_assert(std::size(milestones) < 32);  // a bit for each

// FB has the same events, but counts them from 1.
int fbKind(uint32_t event) { return int(event - NC::PowerRaised + 1); }

constexpr float NoValue = 0;
void tellFB(uint32_t event, float value, const std::string& text) {
    for (const Edition& edition : fbEditions) {
        if (edition.product != g_GameID) continue;
        if (edition.events.empty() || std::ranges::count(edition.events, event))
            android_TrackingFBEvent(fbKind(event), value, text);
    }
}

std::string userText() { return "userid:" + std::to_string(ownId()); }

// `count`: how many sparks the player has bought.
void purchased(float price, int count) {
    tellFB(NC::Purchased, price, engine::formatText("fb_num_items:%d&fb_currency:USD", count));
    if (g_GameID == EditionWithoutPurchases) return;
    const std::string purchase =
        engine::formatText("%s&af_revenue:%0.2f&af_quantify:%d&af_currency:USD", userText(), price, count);
    android_TrackingAFEvent("af_purchase", purchase);
}

void reached(size_t milestone) {
    UserLocalData* data = UserLocalData::Instance();
    const int32_t reported = data->GetNumber(LocalMarketingEvents), bit = 1 << milestone;
    if (reported & bit) return;
    data->SetAFEventRecord(reported | bit);
    data->FlushData(LocalMarketingEvents);
    android_TrackingAFEvent(milestones[milestone], userText());
}

}  // namespace

void InstallMarketing() {
    Alerts::ok(AlertLeadToPage, [](const AlertArgs&) {
        GotoHeroPropWebShow();
        return true;  // the screen that has asked is shown again
    });
    javaEvents().offerStatus = OnPlacementContentStatus;

    // BusEvents.h lists the values of each event.
    using NC::AddListener, NC::GetCurrentArg;
    for (uint32_t event : {NC::PowerRaised, NC::GuideFinished, NC::AchievementReached, NC::BoardTaskDone,
                           NC::AccountMade, NC::HeroesGrown})
        AddListener(event, [event] { tellFB(event, NoValue, GetCurrentArg<std::string>(1)); });
    for (uint32_t event : {NC::BellBuilt, NC::GuildJoined, NC::SignedUp})
        AddListener(event, [event] { tellFB(event, NoValue, ""); });
    AddListener(NC::Purchased, [] { purchased(GetCurrentArg<float>(1), GetCurrentArg<int>(2)); });
    AddListener(NC::SparksSpent,
                [] { tellFB(NC::SparksSpent, GetCurrentArg<float>(1), GetCurrentArg<std::string>(2)); });
    for (size_t milestone = 0; milestone < std::size(milestones); ++milestone)
        AddListener(NC::FirstMilestone + uint32_t(milestone), [milestone] { reached(milestone); });
}
