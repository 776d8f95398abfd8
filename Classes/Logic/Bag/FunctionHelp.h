// What a player is offered when something is missing: an item that helps, or to pay.
#pragma once

#include <vector>

class FormBase;

enum FHELP_TYPE {
    HelpDungeon = 0,    // one more attempt
    HelpHeroPlace = 1,  // one more place
    HelpSandTable = 2,  // stamina
    HelpUseItem = 3,    // target, item
    HelpDraw = 4,       // from the item shop
    HelpTenDraws = 5,
    HelpTreasure = 6,  // kind, draws, price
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

private:
    static void ResolveHelper(FHELP_TYPE kind, const std::vector<int64_t>& args, FormBase* screen);
};
