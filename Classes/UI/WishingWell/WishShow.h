// The animations of the wishing well, which play one after the other: a wish falls into the well, and its
// rewards fly out, and then into the box.
#pragma once

#include <deque>
#include <functional>

#include "Classes/Data/Goods.h"
#include "Classes/Logic/WishingWell/WishingWell.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "engine/base/Ref.h"

class D_Canvas;
class D_Control;

class WishShow : public engine::Ref {
public:
    // `canvas` is only visible while an animation plays. `box` jumps when rewards fall into it. `changed` is
    // called when an animation begins, and when the last one has ended.
    void attach(D_Canvas* canvas, D_Control* box, std::function<void()> changed);
    // Add an animation, which plays once the earlier ones have ended.
    void add(const Goods& wish) { add(Play{.wish = wish, .reward = {}}); }
    void add(const WISHING_WELL_REWARDS& reward) { add(Play{.wish = {}, .reward = reward}); }
    void stop();  // also drops the animations that wait; `changed` isn't called
    bool isPlaying() const { return m_playing; }

private:
    static constexpr int Cards = 3;

    struct Play {
        Goods wish;                   // the wish that falls into the well
        WISHING_WELL_REWARDS reward;  // the rewards that fly out; only if `cards` isn't 0
    };
    void add(const Play& play);
    void playNext();
    void fallIn(const Goods& wish);
    void flyOut(const WISHING_WELL_REWARDS& reward);
    engine::Point placeOf(int card, int count) const;
    void landed(int card, const WISHING_WELL_REWARDS& reward);
    void toBox();

    D_Canvas* m_canvas = nullptr;
    D_Canvas *m_wish = nullptr, *m_cards[Cards] = {};  // what falls into the well, and what flies out
    D_Control* m_box = nullptr;
    LayoutPosition m_places[Cards];  // the places of three cards
    std::function<void()> m_changed;
    std::deque<Play> m_plays;  // the animations that wait
    bool m_playing = false;
    Effects m_shine;
};
