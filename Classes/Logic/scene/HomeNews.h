// What waits for the player on his home hill. Each feature says so itself, from its own front door:
//     HomeNews::on(News::CampRewards, {.waits = [] { … }, .open = [](Building*) { … }});
// The scene asks when it draws marks and bubbles, and calls `open` when one is tapped.
#pragma once

#include <functional>
#include <string>
#include <vector>

class Building;

enum class News {
    // Over the altar; only the first is shown.
    Recruit,
    TalentRefresh,
    LimitedRecruit,
    RecruitLottery,
    Promotion,  // of a hero
    // Over other houses.
    LostSoldiers,  // that the barracks could train again
    Race,
    SoulArms,
    PetEggs,
    PetHatched,
    CampRewards,
    ClubCalls,  // for the player: a vote, or visitors
    ClubRewards,
    Achievements,
    Pedlar,  // who walks about with his offers
    // At the signposts.
    DefensiveBattle,
    HeroBattle,
    TeamDungeon,
    TeamDefend,
    Count
};

struct NewsRow {
    std::function<bool()> waits = {};
    std::function<void(Building*)> open = {};   // where a tap leads; nowhere for mere marks
    std::function<std::string()> picture = {};  // in the bubble, where it isn't always the same
};

namespace HomeNews {

void on(News news, NewsRow row);
// False, and nothing happens, for a feature that isn't there.
bool waits(News news);
void open(News news, Building* building);
std::string picture(News news);
// What no feature brings yet.
std::vector<std::string> missing();

// The looks of the notice board, the dial and the tent, which their features set themselves.
void onRefreshSigns(std::function<void()> refresh);
void refreshSigns();

}  // namespace HomeNews
