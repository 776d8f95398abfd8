// Asks whether the player wants to use an item for something, or to pay.
#pragma once

#include <vector>

class FormBase;

enum FHELP_TYPE {
    HelpDungeon = 0,    // attempts at dungeons
    HelpHeroPlace = 1,  // one more place for a hero
    HelpSandTable = 2,  // stamina for the sand table
    HelpUseItem = 3,    // arguments: see `ItemUse::AlertUseItem`
    HelpDraw = 4,       // a draw in the item shop
    HelpTenDraws = 5,
    HelpTreasure = 6,  // arguments: the event's mark, draws, price
};

class FunctionHelp {
public:
    static void WantToDo(FHELP_TYPE kind, FormBase* screen) { ResolveHelper(kind, {}, screen); }
    static void WantToDo(FHELP_TYPE kind, const std::vector<int64_t>& args, FormBase* screen) {
        ResolveHelper(kind, args, screen);
    }
    static void WantToDo(FHELP_TYPE kind, int value, FormBase* screen) {
        ResolveHelper(kind, {-1, value}, screen);
    }
    // Uses an item without a question, as the player has already agreed. `target` is a hero, say; -1: none.
    static void useAtOnce(int item, FormBase* screen, int target = -1) {
        constexpr int wasAsked = 1;
        ResolveHelper(HelpUseItem, {target, item, wasAsked}, screen);
    }

private:
    static void ResolveHelper(FHELP_TYPE kind, const std::vector<int64_t>& args, FormBase* screen);
};
