// What is left to build: every hub knows its whole table, and names the rows that no feature has filled.
#include <iostream>
#include <map>

#include "Classes/Logic/Guild/GuildNews.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/scene/HomeNews.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/Features.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Ways.h"

namespace {

// By which words of its name a row is known to belong to a feature; the first that is found counts.
constexpr std::pair<const char*, const char*> features[] = {
    {"chievement", "Tasks"},
    {"ActiveTask", "Tasks"},
    {"MultiPve", "Coop"},
    {"MultiBattle", "Coop"},
    {"TeamDungeon", "TeamDungeon"},
    {"Room", "TeamDungeon"},
    {"TeamDefend", "TeamDefend"},
    {"Championship", "Championship"},
    {"Best3", "BestOfThree"},
    {"BestOfThree", "BestOfThree"},
    {"League", "League"},
    {"Territory", "Territory"},
    {"ConsortiaBattle", "GuildBattle"},
    {"ConsortiaBoss", "GuildBoss"},
    {"Flame", "Flame"},
    {"Domain", "GuildDomain"},
    {"Guild", "GuildDomain"},
    {"Consortia", "Guild"},
    {"Corps", "Guild"},
    {"WorldBoss", "WorldBoss"},
    {"Trick", "WorldBoss"},
    {"Uncharted", "Uncharted"},
    {"UNC", "Uncharted"},
    {"SandTable", "SandTable"},
    {"Pvp", "SandTable"},
    {"Chest", "SandTable"},
    {"SoulArms", "SoulArms"},
    {"Pet", "Pets"},
    {"Egg", "Pets"},
    {"Runes", "Runes"},
    {"Posy", "Runes"},
    {"Hallow", "Hallows"},
    {"Instance", "Defence"},
    {"DefensiveBattle", "Defence"},
    {"Invade", "HeroBattle"},
    {"HeroBattle", "HeroBattle"},
    {"Camp", "Camp"},
    {"Ectype", "Dungeons"},
    {"Dungen", "Dungeons"},
    {"Racin", "Racing"},
    {"Rank", "Ranks"},
    {"Nobility", "Nobility"},
    {"Chat", "Chat"},
    {"Friend", "Friends"},
    {"FrdLove", "Friends"},
    {"Email", "Mail"},
    {"WishingWell", "WishingWell"},
    {"Festival", "Festivals"},
    {"GiftTask", "Gifts"},
    {"TriggerGift", "Gifts"},
    {"LimitedPack", "Gifts"},
    {"HolidayGift", "Activity"},
    {"SlotMachine", "Activity"},
    {"RespAc", "Activity"},
    {"Sign", "SignIn"},
    {"Recovery", "Recovery"},
    {"TargetTask", "SevenDays"},
    {"SevenDay", "SevenDays"},
    {"Task", "Tasks"},
    {"Guide", "Guide"},
    {"Hero", "Heroes"},
    {"Soldier", "Town"},
    {"Build", "Town"},
    {"Magic", "Town"},
    {"PropRoom", "Town"},
    {"Item", "Bag"},
    {"Shop", "Shop"},
};

const char* featureOf(const std::string& row) {
    for (const auto& [word, feature] : features)
        if (row.find(word) != std::string::npos) return feature;
    return "The rest";
}

using Rows = std::vector<std::string>;
constexpr std::pair<const char*, Rows (*)()> hubs[] = {
    {"message", Messages::missing},
    {"player's life:", PlayerHub::missing},
    {"home hill:", HomeNews::missing},
};

}  // namespace

int main() {
    InstallFeatures();
    std::map<std::string, Rows> byFeature;
    for (const auto& [hub, missing] : hubs)
        for (const std::string& row : missing())
            byFeature[featureOf(row)].push_back(std::string(hub) + " " + row);
    // These know whose they are.
    for (auto missing : {Alerts::missing, PaidActions::missing, Ways::missing, GuildNews::missing})
        for (const MissingRow& row : missing()) byFeature[row.feature].push_back(row.row);
    for (const auto& [feature, rows] : byFeature) {
        std::cout << feature << ", " << rows.size() << "\n";
        for (const std::string& row : rows) std::cout << "  " << row << "\n";
    }
}
