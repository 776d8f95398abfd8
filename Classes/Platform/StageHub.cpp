#include "Classes/Platform/StageHub.h"

#include <algorithm>

namespace {

// The last one installed for a state counts.
template <class T>
T* find(std::vector<std::pair<std::vector<int>, T>>& rows, int state) {
    for (auto row = rows.rbegin(); row != rows.rend(); ++row)
        if (std::find(row->first.begin(), row->first.end(), state) != row->first.end()) return &row->second;
    return nullptr;
}

}  // namespace

namespace StageHub {

Rows& rows() {
    static Rows all;
    return all;
}

Seconds* Rows::owner(int state) { return find(owners, state); }
BattleSteps* Rows::battle(int state) { return find(battles, state); }

void owner(std::initializer_list<int> states, Seconds update) {
    rows().owners.push_back({states, std::move(update)});
}
void battle(std::initializer_list<int> states, BattleSteps steps) {
    rows().battles.push_back({states, std::move(steps)});
}
void coop(CoopPace* pace) { rows().coop = pace; }
void everySecond(Seconds update) { rows().everySecond.push_back(std::move(update)); }
void ai(Seconds update) { rows().ai.push_back(std::move(update)); }
void speedUp(std::function<void(int)> changed) { rows().speedUp.push_back(std::move(changed)); }
void interlude(Seconds update) { rows().interlude.push_back(std::move(update)); }
void blockBackKey(std::function<bool()> blocks) { rows().backKeyBlocks.push_back(std::move(blocks)); }
void backKey(std::function<bool()> handles) { rows().backKeys.push_back(std::move(handles)); }

}  // namespace StageHub
