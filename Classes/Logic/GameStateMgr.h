// Modes that stand on top of what was there: leaving them brings back the state below, with the screens that
// were open.
#pragma once

#include <functional>
#include <vector>

class GameStateMgr {
public:
    static GameStateMgr* Instance();

    // On every fresh login.
    void Init();

    // False when it is the current state already.
    bool PushGameState(int state);
    // Leaves the state. Without anything below, or when another state is the current one, the way leads to
    // the main city.
    void PopGameState(int state);
    // Without the stack.
    bool SetGameState(int state);

    size_t depth() const { return m_stack.size(); }
    // The state below is back, its screens aren't all there yet.
    bool restoresScreens() const { return m_comesBack; }

    // Features that go to the background when a mode is put on top, and come back with the pop. Both hear the
    // state that is left first.
    using Listener = std::function<void(int left, int entered)>;
    static void onPush(Listener listener);
    static void onPop(Listener listener);

private:
    // A state that was left, and the screens that were open in it.
    struct StatePack {
        int state;
        std::function<void()> showScreens;

        bool Recover() const;
    };
    enum class Deal { Push, Switch, Nothing };
    Deal _checkDirectDeal(int from, int to) const;

    std::vector<StatePack> m_stack;
    bool m_comesBack = false;
};
