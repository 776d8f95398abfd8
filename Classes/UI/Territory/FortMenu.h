// The menu of a fort: round buttons that fly out of it. The upper ones send one of the player's line-ups, the
// lower ones call a rally and open the fight that can be watched.
#pragma once

#include <array>
#include <functional>

#include "engine/base/Geometry.h"

class BaseFrame;
class D_Canvas;
class D_Control;

class FortMenu {
public:
    enum Button { FirstLineup = 0, Rally = 3, Watch = 4, Buttons = 5 };
    struct Offer {
        bool shown = false, grey = false;
    };

    // `chosen` gets the tapped `Button`. `opened` is called when the menu opens (true) and closes (false).
    void attach(BaseFrame* frame, D_Canvas* menu, std::function<void(int)> chosen,
                std::function<void(bool)> opened);
    // Does nothing if no button is offered.
    void open(engine::Point fort, const std::array<Offer, Buttons>& offers);
    void close(bool animated = true);
    bool isOpen() const { return m_open; }

private:
    void finish();
    // Returns where each button flies. One line-up is in the middle, two are at the sides.
    std::array<engine::Point, Buttons> targets(const std::array<Offer, Buttons>& offers) const;

    D_Canvas* m_menu = nullptr;
    D_Control* m_ground = nullptr;  // the background, which appears behind the buttons
    std::array<D_Canvas*, Buttons> m_buttons{};
    std::array<engine::Point, Buttons> m_places{};
    engine::Point m_centre;
    std::function<void(bool)> m_opened;
    bool m_open = false;
};
