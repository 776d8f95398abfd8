// Guides (tutorials) lead a player through something: a guide dims the screen around one thing, points at it,
// shows a text, and goes on at a touch. It consists of a table of steps, and of `begins()`, which says when
// it may begin:
//
//     GuideFrameMine::GuideFrameMine()
//         : IGuideFrame(Guide::Mine,
//                       {{.text = TextHillHums},      // shows a text
//                        {.target = building(Mill)},  // points at a building
//                        {.act = choose(Mill),        // what that touch would do
//                         .target = control("GameFrame", "ButtomCanvas.FunctionBtn")},
//                        {.act = open("MineFrame"),
//                         .text = TextDigHere, .target = control("MineFrame", "List")},  // a text beside it
//                        {.act = end()}}) {}
//
//     GuideBegin GuideFrameMine::begins() {
//         if (player->hasMined()) return GuideBegin::Learned;  // finished at once, without being shown
//         return isQuietCity() ? GuideBegin::Now : GuideBegin::Later;
//     }
//
// If a step points at a button, the touch doesn't reach the button: the next step's `act` does what it would
// do. GuideSteps.h has what steps need.
#pragma once

#include <functional>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "Classes/Logic/Guide/Guides.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "engine/scene/Touch.h"

// What happens after a step's action.
struct GuideTurn {
    enum Kind { Show, Stay, Leave, End, Jump } kind = Show;
    int name = 0;  // `GuideStep::name` of the step to jump to

    static GuideTurn show() { return {}; }        // shows the step's own text and hand
    static GuideTurn stay() { return {Stay}; }    // waits until the game has moved on; a touch tries again
    static GuideTurn leave() { return {Leave}; }  // as `stay`, but the guide is hidden meanwhile
    static GuideTurn end() { return {End}; }      // closes the guide
    static GuideTurn to(int name) { return {Jump, name}; }  // goes on with the step that has this name
};

// A function that returns a GuideTurn, or nothing, which means `show()`.
class GuideAction {
public:
    GuideAction() = default;
    template <class F>
    requires std::is_invocable_v<F&> GuideAction(F act) {
        if constexpr (std::is_void_v<std::invoke_result_t<F&>>)
            m_act = [act]() mutable {
                act();
                return GuideTurn::show();
            };
        else
            m_act = std::move(act);
    }
    explicit operator bool() const { return bool(m_act); }
    GuideTurn operator()() const { return m_act(); }

private:
    std::function<GuideTurn()> m_act;
};

// Called when its step begins, and again if the target is missing later. If it returns null, the guide waits
// for a moment, and then ends.
using GuideTarget = std::function<engine::Node*()>;

// The portrait beside a text. `GuideNpcSame`: that of the last step stays.
enum GUIDE_NPC_TYPE { GuideNpcAunt = 0, GuideNpcMayor = 1, GuideNpcSame = -1 };
// Where a text is shown. Beside a target, `Left` and `Right` mean the same: the target's side of the window.
enum class GuidePanel : uint8_t { Main, Left, Right };

struct GuideStep {
    // Only for steps to which code refers. Each guide counts its names from 1, in the order of its steps.
    int name = 0;
    std::function<bool()> when = {};  // the guide waits until it is true, and then goes on by itself
    GuideAction act = {};             // runs before the rest is shown
    int text = 0;                     // id of a text; 0: none
    GuideTarget target = {};
    // Position in the window at which a hand points; any touch goes on.
    std::function<engine::Point()> spot = {};
    // With a text: adds a hand on the target, which must be touched. Without a text, any target has one.
    bool hand = false;
    bool circle = false;    // whether the bright part is round, for steps without a text
    bool anywhere = false;  // a touch beside the target goes on, too
    GuidePanel panel = GuidePanel::Main;
    GUIDE_NPC_TYPE npc = GuideNpcAunt;
    float later = 0;  // seconds until the step is shown, in which the player sees what has just happened
};

enum class GuideBegin {
    Later,
    Now,
    Learned,  // the player knows it already: finished without being shown
};

class IGuideFrame : public BaseFrame, public engine::TouchDelegate, public GuidePlay {
public:
    Guide guide() const override { return m_guide; }
    bool IsShow() const override { return BaseFrame::IsShow(); }
    int step() const { return m_step; }  // the number of the step that is shown, from 1; 0 before the first
    const std::vector<GuideStep>& steps() const { return m_steps; }

    bool CheckBegin() override;
    void CheckStep() override;
    bool IsFinish() override { return !IsShow(); }
    void Pause() override;
    void tapCloseButton() override;

    void Show() override;
    // Ends the guide; ignores `animated`. `isLearned()` says whether the guide is finished.
    void Close(bool animated = false) override;
    bool IsNoNeedToStore(int /*state*/) const override { return true; }

    bool touchBegan(engine::Touch* touch) override;
    void update(float dt) override;

protected:
    IGuideFrame(Guide guide, std::vector<GuideStep> steps, std::string layout = "GuideFrame.xml");

    virtual GuideBegin begins() { return GuideBegin::Later; }
    // Whether the guide is finished once it closes. If not, it may begin again after another login.
    virtual bool isLearned() { return true; }
    // Removes what the guide leaves in the game besides its panels and hand. Called however it ends.
    virtual void tidyUp() {}

    void _initUI() override;
    void _initData() override;
    virtual void start() { _doStep(); }  // called once the guide is open
    virtual void _doStep();              // runs and shows the next step; after the last one, ends the guide
    // Skips the steps before the one with this name. Does nothing if the guide has already reached it.
    void goTo(int name);
    // The name of the next step; if it has none, that of the last named one before it, or 0.
    int reached() const;
    bool isNext(int name) const;  // whether the next step has this name

    void _closeAll();  // hides text, hand and dimming
    // Points a hand at the target. `circle`: the bright part is round.
    void _setHand(engine::Node* target, bool circle = false);
    // Show a text, beside the target if there is one. `hand`: a hand points at the target.
    void _setMainContent(int text, GUIDE_NPC_TYPE npc = GuideNpcAunt);
    void _setContent(GuidePanel panel, const std::string& text, engine::Node* target = nullptr,
                     bool hand = false);
    void _setContentWithTextID(GuidePanel panel, int text, engine::Node* target = nullptr, bool hand = false,
                               GUIDE_NPC_TYPE npc = GuideNpcAunt);
    void onTouchClick(engine::Touch* touch);
    void lockTouch(float seconds) { m_touchLock = seconds; }  // ignores touches for this time

    int m_step = 0;  // index of the next step; also the number, from 1, of the step that is shown

private:
    int indexOf(int name) const;
    void leave();       // closes the guide's screen; called however the guide ends
    bool closeFront();  // closes the window in front, and with it the guide; false if both stay open
    void hideStep();    // hides text and hand at once, the dimming a moment later
    void clearStep();   // removes text and hand
    void wait();        // keeps the step, so that the next touch tries it again
    void show(const GuideStep& step);
    D_Canvas* canvasOf(GuidePanel panel) const;
    void _setStepCanvasVisible(const std::string& text);
    void placePanel(GuidePanel panel);
    void placePanelBeside(GuidePanel panel, const engine::Node& target);
    void setTarget(engine::Node* target);
    void addHand(engine::Point place);
    void checkTarget(float dt);  // finds the target again if it has vanished
    void awaitTarget(float dt);  // waits for a target that doesn't exist yet
    const GuideStep* shownStep() const;

    Guide m_guide;
    std::vector<GuideStep> m_steps;
    D_Canvas* m_background = nullptr;                                   // contains the pointing hand
    D_Canvas *m_main = nullptr, *m_left = nullptr, *m_right = nullptr;  // the panels for texts
    D_Canvas* m_shown = nullptr;                                        // the panel that is shown
    // What has to be touched. If it is null, any touch counts.
    engine::Weak<engine::Node> m_target;
    bool m_hasTarget = false;  // stays true if the target is deleted: see `checkTarget`
    float m_lostSeconds = 0;   // seconds since the target was last seen
    int m_shownInState = 0;    // the game state in which the current step was shown
    float m_touchLock = 0;     // seconds until touches count again
    float m_pauseSeconds = 0;  // seconds until the step is shown (`later`)
    float m_dimSeconds = 0;    // seconds until a hidden step's dimming is hidden, too
    float m_awaitSeconds = 0;  // seconds left to wait for a target that is missing
    int m_waitingTaps = 0;     // how often the current step was tried while it waits
};
