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

// Kinds of events of the analytics service that only some editions use.
enum FBKind { Purchase = 4, CreditsSpent = 5 };

struct Edition {
    uint32_t product;
    std::vector<int> kinds;  // kinds that the edition reports; empty: all
};
const Edition fbEditions[] = {
    {4071183305, {}},
    {4071193304, {}},
    {4071383305, {Purchase, CreditsSpent}},
    {4071483305, {Purchase, CreditsSpent}},
    {4071583305, {Purchase, CreditsSpent}},
    {4071783305, {Purchase, CreditsSpent}},
};
constexpr uint32_t NoPurchasesToAF = 4070913314;

// Milestones, each of which is reported once for each player, in the order of NC::Event.
constexpr const char* progress[] = {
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
static_assert(std::size(progress) == 20);

void tellFB(int kind, float value, const std::string& text) {
    for (const Edition& edition : fbEditions) {
        if (edition.product != g_GameID) continue;
        if (edition.kinds.empty() || std::count(edition.kinds.begin(), edition.kinds.end(), kind))
            android_TrackingFBEvent(kind, value, text);
    }
}

std::string user() { return "userid:" + std::to_string(ownId()); }

void purchased(float price, int count) {
    tellFB(Purchase, price, engine::formatText("fb_num_items:%d&fb_currency:USD", count));
    if (g_GameID == NoPurchasesToAF) return;
    const std::string purchase =
        engine::formatText("%s&af_revenue:%0.2f&af_quantify:%d&af_currency:USD", user(), price, count);
    android_TrackingAFEvent("af_purchase", purchase);
}

void reached(size_t step) {
    UserLocalData* data = UserLocalData::Instance();
    const int32_t told = data->GetNumber(LocalMarketingEvents), bit = 1 << step;
    if (told & bit) return;
    data->SetAFEventRecord(told | bit);
    data->FlushData(LocalMarketingEvents);
    android_TrackingAFEvent(progress[step], user());
}

}  // namespace

void InstallMarketing() {
    Alerts::ok(AlertLeadToPage, [](const AlertArgs&) { return GotoHeroPropWebShow(), true; });
    using NC::AddListener, NC::GetCurrentArg;
    struct Row {
        uint32_t id;
        int kind;
    };
    for (Row row : {Row{NC::PowerRaised, 1},
                    {NC::GuideFinished, 3},
                    {NC::AchievementReached, 6},
                    {NC::BoardTaskDone, 10},
                    {NC::AccountMade, 13},
                    {NC::HeroesGrown, 14}})
        AddListener(row.id, [row] { tellFB(row.kind, 0, GetCurrentArg<std::string>(1)); });
    for (Row row : {Row{NC::BellBuilt, 7}, {NC::GuildJoined, 8}, {NC::SignedUp, 9}})
        AddListener(row.id, [row] { tellFB(row.kind, 0, ""); });
    AddListener(NC::Purchased, [] { purchased(GetCurrentArg<float>(1), GetCurrentArg<int>(2)); });
    AddListener(NC::SparksSpent,
                [] { tellFB(CreditsSpent, GetCurrentArg<float>(1), GetCurrentArg<std::string>(2)); });
    for (size_t step = 0; step < std::size(progress); ++step)
        AddListener(NC::FirstMilestone + uint32_t(step), [step] { reached(step); });

    javaEvents().offerStatus = OnPlacementContentStatus;
}
