// Where the "Go there" buttons and others like them lead, and what each requires: see the table in
// Shortcuts.cpp, whose rows are found by the kind of button and a number.
//     Shortcuts::go(From::Bag, item->ItemType, {.id = item->Data}, this);
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "Classes/Platform/base/HubRow.h"
#include "Classes/Platform/base/Screens.h"

enum class From : uint8_t {
    City,         // menus and icons of the town, by E_MoreBtnFuncType
    House,        // buttons of the chosen building, by their kind
    HouseMain,    // what a building is for, by its subtype
    Bag,          // items that are used elsewhere, by their type
    Help,         // the guide, by the entry's name
    Signpost,     // choices of signposts in the town, by HillChoice
    RewardTask,   // what a task of the Notice Board asks for, by its kind
    SevenDays,    // what a task of the first week asks for
    Growth,       // advice how to get stronger, by the text id of its name
    FreeLottery,  // errands for prizes on the events' page, by `CardErrand`
    Daily,        // tasks of the day that lead somewhere, by their id
};

enum E_MoreBtnFuncType {
    MoreHeroInfo = 1,
    MoreRecruit = 2,
    MoreHeroSkin = 3,
    MorePet = 4,
    MoreSoulArms = 5,  // heirlooms
    MoreHeroFate = 6,
    MoreDungeons = 8,
    MoreLeague = 9,
    MoreWorldBoss = 10,
    MoreUncharted = 12,  // the Unmapped Moor
    MoreChampionship = 13,
    MoreGuildActivity = 14,
    MoreMultiPve = 15,   // battles of two teammates
    MorePeakLevel = 16,  // levels of heroes beyond the highest normal one
};

enum E_BtnFuncType {
    BtnInfo = 1,
    BtnUpgrade = 2,
    BtnSpeed = 3,      // finishes the work for sparks
    BtnSpeedItem = 4,  // shortens the work with items
    BtnDelete = 5,
    BtnCancel = 6,     // stops the work
    BtnFunction = 7,   // what the building is for
    BtnEvolution = 8,  // turns a tower into another kind
    BtnSelectRow = 9,  // selects a whole row of the Hedge Wall; the next button turns it
    BtnRotateRow = 10,
    BtnCollect = 11,
    BtnHeroRevive = 12,
    BtnHeroIn = 13,  // heroes in a tower
    BtnGuild = 14,
    BtnGuildDomain = 15,
    BtnGuildActivity = 16,
    BtnHeroBook = 17,  // recruits heroes
    BtnLeague = 18,
    BtnItemShop = 19,
    BtnHeroPosy = 20,      // verses
    BtnMagicSupply = 21,   // replaces used spells
    BtnBest3 = 22,         // best of three
    BtnHallow = 23,        // relics
    BtnHeroTotemIn = 24,   // posts a hero at a Carved Post
    BtnGuildPetHelp = 25,  // warms eggs of other members
    BtnPetOpenEgg = 27,
    BtnPetNewEgg = 28,
    BtnChampionship = 29,
    BtnMoney = 30,  // all resources of the player
    BtnAchievements = 31,
    BtnSoulArmsDevour = 32,  // makes whetstones from books
    BtnSoulArmsHall = 33,    // heirlooms
    BtnHeroHotKey = 34,      // heroes on porches: their order in battle, and their pets
    BtnRunes = 35,
    BtnHeroCamp = 36,     // guardians
    BtnCampMap = 37,      // the map of fates
    BtnCampDungeon = 38,  // the Folk paths
    BtnBarracksAll = 39,  // trains lost soldiers of all Drill Yards again
};

namespace Shortcuts {

// Adds a destination that is more than a screen. `go` returns true if the player has got there.
//     Shortcuts::on("Player::GoToPuzzle", [](const ScreenTarget&) { return GetMainPlayer()->GoToPuzzle(); });
void on(const std::string& place, std::function<bool(const ScreenTarget&)> go);

// Whether the player has the building, guild, feature and battle power that the destination requires. It can
// still be closed for another reason, such as the time of day.
bool isOpen(From start, int number);
// Leads the player there, or shows what is missing. Can close `from`, the screen with the button.
bool go(From start, int number, const ScreenTarget& target = {}, BaseFrame* from = nullptr);

// Destinations in the table that don't exist yet.
std::vector<MissingRow> missing();

}  // namespace Shortcuts
