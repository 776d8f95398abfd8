// The phases of a battle on its screen: the players get ready, fight against the clock, and wait for the
// result.
//
//     BattleCourse m_course{{{.id = Prepare, .seconds = 1.5f, .then = [this] { startNext(); }},
//                            {.id = Fight, .seconds = 180, .tip = Texts::FightEndsIn,
//                             .showsSpeedButton = true, .then = …}},
//                           WholeSeconds};
//     m_course.attach(*layout());      // in _initUI
//     m_course.enter(Prepare);         // in _initData
//     m_course.update(seconds);        // in Update
//
// The layouts of all these screens use the same names: CanvasTime, the clock's panel, with LabelTime,
// LabelTime_1 (the last seconds) and LabelTip; and BtnSpeed with its Label. Any of them may be missing.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/Widgets/D_Label.h"

class D_Frame;

// Shows the time that is left, and the last three seconds as a number that grows and fades.
class BattleTimer {
public:
    void attach(D_Label* time, D_Label* lastSeconds) { m_time = time, m_lastSeconds = lastSeconds; }
    void show(int seconds, bool largeAtTheEnd);  // `largeAtTheEnd`: the last three seconds are shown large
    void hide();

private:
    engine::Weak<D_Label> m_time, m_lastSeconds;
};

// The button for the speed of a battle: once, twice or four times as fast.
class BattleSpeed : public engine::Ref {
public:
    void attach(D_Control* button);
    // Sets the speed of what the screen shows. If `apply` is empty, `Stage::SetSpeedUp` sets the battle's
    // speed instead.
    std::function<void(int factor)> apply;
    void set(int factor);
    void show(bool visible);
    int factor() const { return m_factor; }

private:
    void click(D_Control*);

    engine::Weak<D_Control> m_button;
    int m_factor = 1;
};

struct BattlePhase {
    int id;                          // the mode's own number for this phase
    float seconds = 0;               // 0: until another phase is entered
    uint32_t tip = 0;                // text over the clock
    bool showsClock = true;          // false: the seconds pass unseen
    bool showsSpeedButton = false;   // if `BattleCourse::fast` is set, too
    bool largeLastSeconds = true;    // shows the last three seconds large
    std::function<void()> begins{};  // called when the phase begins
    std::function<void()> then{};    // called when the time is up
};

enum BattleRounding { NearestSecond, WholeSeconds };

class BattleCourse {
public:
    explicit BattleCourse(std::vector<BattlePhase> phases, BattleRounding rounding = NearestSecond)
        : m_phases(std::move(phases)), m_rounding(rounding) {}
    ~BattleCourse();
    BattleCourse(const BattleCourse&) = delete;
    BattleCourse& operator=(const BattleCourse&) = delete;

    static constexpr int NotBegun = -1;

    void attach(const D_Frame& layout);
    // Hides battle screens until `reset`. If a screen contains the report, hides the screen's other parts
    // instead.
    static void hideForReport(const D_Canvas* report);
    // Begins a phase, unless it is already running. In a phase that isn't listed, the clock stops.
    void enter(int phase);
    // Returns to the time before the first phase, at normal speed. Shows what `hideForReport` has hidden.
    void reset();
    int phase() const { return m_phase; }                // `BattlePhase::id`, or `NotBegun`
    float secondsLeft() const { return m_secondsLeft; }  // until the phase ends
    void setSecondsLeft(float seconds) { m_secondsLeft = seconds, showTime(); }
    // Counts down. If the number of the battle's steps is limited, the phase lasts until all have run.
    void update(float seconds);

    engine::Ptr<BattleSpeed> speed = engine::Ptr<BattleSpeed>::adopt(new BattleSpeed);
    bool fast = false;  // the mode lets the player speed it up

private:
    const BattlePhase* present() const;  // null if the phase isn't listed
    void hideAround(const D_Canvas* report);
    void showTime();
    void showClockPanel(bool visible);

    std::vector<BattlePhase> m_phases;
    BattleRounding m_rounding;
    int m_phase = NotBegun;
    float m_secondsLeft = 0;
    BattleTimer m_timer;
    engine::Weak<D_Label> m_tip;
    engine::Weak<engine::Node> m_clockPanel;
    engine::Weak<D_Control> m_endButton;  // null if it isn't beside the clock's panel
    LayoutPosition m_besideClock;         // its place while that panel is visible
    engine::Weak<D_Canvas> m_screen;
    std::vector<engine::Weak<D_Control>> m_hidden;  // by `hideForReport`
};
