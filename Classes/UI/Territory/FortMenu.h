// What can be done at a fort: round buttons that fly out of it, the line-ups above, the rally and the fight
// that can be watched below.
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

    // `opened` hears when it comes and when it is gone.
    void attach(BaseFrame* frame, D_Canvas* menu, std::function<void(int)> chosen,
                std::function<void(bool)> opened);
    // Nothing when nothing is offered.
    void open(engine::Point fort, const std::array<Offer, Buttons>& offers);
    void close(bool animated = true);
    bool isOpen() const { return m_open; }

private:
    void finish();
    // Where each button flies to: alone in the middle, two beside it, three around it.
    std::array<engine::Point, Buttons> targets(const std::array<Offer, Buttons>& offers) const;

    D_Canvas* m_menu = nullptr;
    D_Control* m_ground = nullptr;  // under the buttons, once they are out
    std::array<D_Canvas*, Buttons> m_buttons{};
    std::array<engine::Point, Buttons> m_places{};
    engine::Point m_centre;
    std::function<void(bool)> m_opened;
    bool m_open = false;
};
