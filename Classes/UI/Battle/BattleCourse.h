// How a battle goes by on its screen: the players get ready, fight against the clock, and wait for the
// result.
//
//     BattleCourse m_course{{{.id = Prepare, .seconds = 1.5f, .then = bind(&Mine::startNext)},
//                            {.id = Fight, .seconds = 180, .tip = Texts::FightEndsIn, .fights = true,
//                             .then = …}},
//                           WholeSeconds};
//     m_course.attach(*layout());      // in _initUI
//     m_course.enter(Prepare);         // in _initData
//     m_course.update(seconds);        // in Update
//
// Its controls bear the names that all these screens use: CanvasTime with LabelTime, LabelTime_1 and
// LabelTip, and BtnSpeed with its Label. A screen may do without any of them.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/Widgets/D_Label.h"

class D_Frame;

// What is left, and the last three seconds as a number that grows and fades.
class BattleTimer {
public:
    void attach(D_Label* time, D_Label* last) { m_time = time, m_last = last; }
    void show(int seconds, bool counts = true);
    void hide();

private:
    engine::Weak<D_Label> m_time, m_last;
};

// Once, twice, four times as fast.
class BattleSpeed : public engine::Ref {
public:
    void attach(D_Control* button);
    // Who goes faster: the stage, unless told otherwise.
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
    int id;                   // as its mode numbers them
    float seconds = 0;        // 0: until somebody ends it
    uint32_t tip = 0;         // text over the clock
    bool timed = true;        // the clock is seen
    bool fights = false;      // may be speeded up
    bool lastSeconds = true;  // are counted large
    std::function<void()> begins{};
    std::function<void()> then{};  // the time is up
};

enum BattleRounding { NearestSecond, WholeSeconds };

class BattleCourse {
public:
    explicit BattleCourse(std::vector<BattlePhase> phases, BattleRounding shown = NearestSecond)
        : m_phases(std::move(phases)), m_shown(shown) {}
    ~BattleCourse();
    BattleCourse(const BattleCourse&) = delete;
    BattleCourse& operator=(const BattleCourse&) = delete;

    static constexpr int NotBegun = -1;

    void attach(const D_Frame& layout);
    // Clocks, trays and buttons of all fights give way to the report of how it has ended, until reset.
    static void hideForReport(const D_Canvas* report);
    // Nothing when it stands there already. In a phase without a row the clock stands still.
    void enter(int phase);
    void reset();  // before the first phase, at plain speed
    int phase() const { return m_phase; }
    float left() const { return m_secondsLeft; }
    void set(float seconds) { m_secondsLeft = seconds, show(); }
    // Where the server allots the battle's steps, the last second lasts until they are used up.
    void update(float seconds);

    engine::Ptr<BattleSpeed> speed = engine::Ptr<BattleSpeed>::adopt(new BattleSpeed);
    bool fast = false;  // the mode lets the player speed it up

private:
    const BattlePhase* row() const;
    void hideAround(const D_Canvas* report);
    void show();
    void showSign(bool visible);

    std::vector<BattlePhase> m_phases;
    BattleRounding m_shown;
    int m_phase = NotBegun;
    float m_secondsLeft = 0;
    BattleTimer m_timer;
    engine::Weak<D_Label> m_tip;
    engine::Weak<engine::Node> m_sign;
    engine::Weak<D_Control> m_end;
    engine::Weak<D_Canvas> m_screen;
    std::vector<engine::Weak<D_Control>> m_away;
    LayoutPosition m_besideSign;
};
