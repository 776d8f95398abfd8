// Asks whether the player wants to use an item for something, or to pay.
#pragma once

#include <cstdint>
#include <vector>

class FormBase;

enum FHELP_TYPE {
    HelpDungeon = 0,    // attempts at dungeons, unless the player can use a sweep ticket
    HelpHeroPlace = 1,  // one more place for a hero
    HelpSandTable = 2,  // stamina for the sand table
    HelpUseItem = 3,    // arguments: see `ItemUse::AlertUseItem`
    HelpDraw = 4,       // a draw in the item shop
    HelpTenDraws = 5,
    HelpTreasure = 6,  // arguments: the event's mark, draws, price
};

// The target of items that aren't used on a certain hero, heirloom or task.
constexpr int OnNothing = -1;

class FunctionHelp {
public:
    static void WantToDo(FHELP_TYPE kind, FormBase* screen) { ResolveHelper(kind, {}, screen); }
    static void WantToDo(FHELP_TYPE kind, const std::vector<int64_t>& args, FormBase* screen) {
        ResolveHelper(kind, args, screen);
    }
    // For `HelpUseItem`, with an item that needs no target.
    static void WantToDo(FHELP_TYPE kind, int item, FormBase* screen) {
        ResolveHelper(kind, {OnNothing, item}, screen);
    }
    // Uses an item without a question, as the player has already agreed. `target` is a hero, for example.
    static void useAtOnce(int item, FormBase* screen, int target = OnNothing) {
        constexpr int wasAsked = 1;
        ResolveHelper(HelpUseItem, {target, item, wasAsked}, screen);
    }

private:
    static void ResolveHelper(FHELP_TYPE kind, const std::vector<int64_t>& args, FormBase* screen);
};
