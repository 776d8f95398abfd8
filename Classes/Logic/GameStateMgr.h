// The game states from which the current mode was entered, with the screens that were open in them, so that
// the player can return there.
#pragma once

#include <functional>
#include <vector>

class GameStateMgr {
public:
    static GameStateMgr* Instance();

    // Clears the stack.
    void Init();

    // Enters `state` on top of the current one, with exceptions in the team defence: see `Deal`. Returns
    // false if it is already the current one.
    bool PushGameState(int state);
    // Leaves `state` for the one below it, if that is the main city, the guild's domain or the tabs of the
    // team defence. In all other cases, also if `state` isn't the current one, it enters the main city.
    void PopGameState(int state);
    // The same as `GameLogic::SetGameState`.
    bool SetGameState(int state);

    size_t depth() const { return m_stack.size(); }
    // True while the screens of the previous state open again.
    bool restoresScreens() const { return m_comesBack; }

    // Listeners of `onPush` are called when a mode covers a state, those of `onPop` when the player returns
    // to it. They get the state that is left, then the new one. Before the tabs of the team defence open,
    // `onPop` passes the state that is left twice. If `PopGameState` enters the main city in place of the
    // state below, listeners of `onPop` aren't called.
    using Listener = std::function<void(int left, int entered)>;
    static void onPush(Listener listener);
    static void onPop(Listener listener);

private:
    // A state that was left, and the screens that were open in it.
    struct StatePack {
        int state;
        std::function<void()> showScreens;

        // Enters the state, and opens its screens again. False if the main city has to be entered instead.
        bool Recover() const;
    };
    // How a new state is entered: on top of the current one, in its place, or not at all.
    enum class Deal { Push, Switch, Nothing };
    Deal _checkDirectDeal(int from, int to) const;

    std::vector<StatePack> m_stack;
    bool m_comesBack = false;  // see `restoresScreens`
};
