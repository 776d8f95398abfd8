// The window of what guild members do together: bosses, battles and so on. Each feature adds its activity,
// with functions that return its state, in its install function:
//
//     ConsortiaActivityFrame::add(GuildActivityBoss,
//                                 {.state = [] { … }, .ask = RequestConsortiaBossInfo, …});
#pragma once

#include <functional>
#include <vector>

#include "Classes/Data/RewardKinds.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Base/Refreshable.h"

// In the order of the list. `GuildActivityLocked` is its last row, for activities to come.
enum E_ConsortiaActivityType {
    GuildActivityNone = 0,
    GuildActivityBoss = 1,
    GuildActivityFlame = 2,
    GuildActivityBattle = 3,
    GuildActivityTerritory = 4,
    GuildActivityLocked = 5,
};

struct GuildActivity {
    struct Button {
        uint32_t text;  // id
        std::function<void()> tapped;
        bool grey = false;
    };
    struct State {
        bool isKnown = true;               // whether the server has sent the state
        uint32_t tip = 0;                  // id of a text that tells the state in words
        int64_t seconds = 0;               // until the state changes; 0: no clock is shown
        std::vector<Goods> rewards = {};   // rewards that the player can collect
        std::vector<Button> buttons = {};  // at most three buttons
        bool mayEnter = true;
        bool isAsleep = false;  // whether the window shows a sleeping figure
    };
    std::function<State()> state;
    std::function<void()> ask;  // requests the state from the server
    // `window`: the window of the activities.
    std::function<void(FormBase* window)> enter;  // opens the activity's own screen
    std::function<void(BaseFrame* window)> help;  // shows the rules; none: there is no button for them
};

class ConsortiaActivityFrame : public FormBase, public Refreshable {
public:
    ConsortiaActivityFrame() : FormBase("ConsortiaActivity.xml") {}
    static ConsortiaActivityFrame* Instance() { return single<ConsortiaActivityFrame>(); }
    static void add(E_ConsortiaActivityType type, GuildActivity activity);

    // The first activity with a reward that the player can collect, or `GuildActivityNone`.
    static E_ConsortiaActivityType withReward();

    void ShowActivity(E_ConsortiaActivityType type);
    void ShowFor(const ScreenTarget& target) override;
    void Refresh() override;
    bool isShowing(E_ConsortiaActivityType type) const { return IsShow() && type == m_chosen; }
    // Shows the activity's new state if the window is open on it.
    void Reflash(E_ConsortiaActivityType type);
    void Update();  // once a second

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    void requestStates();
    void choose(E_ConsortiaActivityType type);
    void showState();
    void showButtons();
    void enter();

    std::vector<D_Canvas*> m_items;  // rows of the list
    // `m_wanted`: the activity that is chosen when the window opens.
    E_ConsortiaActivityType m_chosen = GuildActivityNone, m_wanted = GuildActivityNone;
    std::vector<GuildActivity::Button> m_buttons;
    LayoutPosition m_firstButton, m_secondButton;  // their positions if all buttons are shown
};
