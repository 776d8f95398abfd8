// The news that is shown in the player's town as marks and bubbles. Each feature adds its own in its install
// function:
//     HomeNews::on(News::CampRewards, {.waits = [] { … }, .open = [](Building*) { … }});
// The scene calls `waits` when it updates the marks, and `open` when a bubble is tapped.
#pragma once

#include <functional>
#include <string>
#include <vector>

class Building;

enum class News {
    // News above the Calling Bell. If several wait, only the first one in this order is shown.
    Recruit,        // a hero can be drawn for free
    TalentRefresh,  // a talent can be drawn for free
    LimitedRecruit,
    RecruitLottery,
    Promotion,  // a hero can be promoted
    // Above other buildings, and above a goblin.
    LostSoldiers,  // the barracks can replace lost soldiers
    Race,          // the player can race
    SoulArms,      // a soul arm can be collected
    PetEggs,
    PetHatched,
    CampRewards,
    GuildNotices,  // a vote in the guild, or applicants
    GuildRewards,
    Achievements,
    Goblin,  // a goblin with offers, who walks beside the town
    // News at the signs in the corners of the map: the player can play this mode now.
    DefensiveBattle,
    HeroBattle,
    TeamDungeon,
    TeamDefend,
    Count
};

struct NewsRow {
    std::function<bool()> waits = {};
    // Called for a tap on the bubble; empty for marks. For news about the Calling Bell or soldiers, it gets
    // their building, otherwise null.
    std::function<void(Building*)> open = {};
    std::function<std::string()> picture = {};  // picture of the bubble, if it isn't always the same
};

namespace HomeNews {

void on(News news, NewsRow row);
// `waits` returns false, and `open` does nothing, if no feature has added this news.
bool waits(News news);
void open(News news, Building* building);
std::string picture(News news);  // file of the bubble's picture: a parcel if no feature has set another one
// Returns the news that no feature has added.
std::vector<std::string> missing();

// `refreshSigns` updates the pictures of the dial and the tent, by functions that their features have added.
void onRefreshSigns(std::function<void()> refresh);
void refreshSigns();

}  // namespace HomeNews
