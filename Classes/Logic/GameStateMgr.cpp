#include "Classes/Logic/GameStateMgr.h"

#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Object/RestoresScreens.h"
#include "Classes/Platform/base/Screens.h"

namespace {

struct Listeners {
    std::vector<GameStateMgr::Listener> push, pop;
};
Listeners& listeners() {
    static Listeners all;
    return all;
}

// The three views of the team defence replace each other without being put on the stack.
bool isTeamDefendView(int state) { return state >= StateTeamDefend && state <= StateTeamDefendTabs; }

}  // namespace

GameStateMgr* GameStateMgr::Instance() {
    static auto* manager = new GameStateMgr;
    return manager;
}

bool restoresScreens() { return GameStateMgr::Instance()->restoresScreens(); }

void GameStateMgr::Init() { m_stack.clear(); }

void GameStateMgr::onPush(Listener listener) { listeners().push.push_back(std::move(listener)); }
void GameStateMgr::onPop(Listener listener) { listeners().pop.push_back(std::move(listener)); }

bool GameStateMgr::SetGameState(int state) { return GameLogic::Instance()->SetGameState(state); }

GameStateMgr::Deal GameStateMgr::_checkDirectDeal(int from, int to) const {
    if (isTeamDefendView(from) && isTeamDefendView(to)) return Deal::Switch;
    if (from == StateTeamDefendBattle && to == StateTeamDefend) return Deal::Switch;
    if (from != StateTeamDefendTabs || to != StateTeamDefendBattle) return Deal::Push;
    // From the tabs, the battle is only entered if the stack has nothing but the state below the tabs.
    if (m_stack.size() != 1) return Deal::Nothing;
    switch (m_stack[0].state) {
        case StateMainCity: return Deal::Push;
        case StateGuildDomain: return Deal::Switch;
        default: return Deal::Nothing;
    }
}

bool GameStateMgr::PushGameState(int state) {
    const int current = GameLogic::Instance()->GetState();
    if (current == state) return false;
    // Modes that are entered from the main city or the guild's domain return there. Older entries aren't
    // needed any more.
    if (current == StateMainCity || current == StateGuildDomain) m_stack.clear();
    switch (_checkDirectDeal(current, state)) {
        case Deal::Switch: return SetGameState(state);
        case Deal::Nothing: return true;
        case Deal::Push: break;
    }
    for (const Listener& listener : listeners().push) listener(current, state);
    m_stack.push_back({current, Screens::closeForMode(state)});
    return SetGameState(state);
}

void GameStateMgr::PopGameState(int state) {
    if (!m_stack.empty() && GameLogic::Instance()->GetState() == state) {
        // Removed first, since the switch may push or empty the stack.
        const StatePack pack = std::move(m_stack.back());
        m_stack.pop_back();
        m_comesBack = true;
        const bool recovered = pack.Recover();
        m_comesBack = false;
        if (recovered) {
            const int now = GameLogic::Instance()->GetState();
            for (const Listener& listener : listeners().pop) listener(state, now);
            return;
        }
    }
    SetGameState(StateMainCity);
}

bool GameStateMgr::StatePack::Recover() const {
    Screens::closeAll();
    bool recovered = state == StateTeamDefendTabs;  // a listener of `onPop` opens the tabs
    if (state == StateMainCity || state == StateGuildDomain)
        recovered = GameLogic::Instance()->SetGameState(state);
    showScreens();
    return recovered;
}
