// The menu of a fort: round buttons that fly out of it. The upper ones send one of the player's line-ups, the
// lower ones call a rally and open the fight that can be watched.
#pragma once

#include <array>
#include <functional>

#include "Classes/Net/NetCenter/TerritoryRecords.h"
#include "engine/base/Geometry.h"

class BaseFrame;
class D_Canvas;
class D_Control;

class FortMenu {
public:
    // The first buttons are those of the line-ups, by their index.
    enum Button { Rally = TerritoryRules::Lineups, Watch, Buttons };
    struct Offer {
        bool shown = false, grey = false;
    };
    using Offers = std::array<Offer, Buttons>;

    // `menu` contains the buttons. `chosen` gets the tapped one. `opened` is called when the menu opens and
    // closes.
    void attach(BaseFrame* frame, D_Canvas* menu, std::function<void(int button)> chosen,
                std::function<void(bool open)> opened);
    // Opens the menu with its middle at `centre`. Does nothing if no button is offered.
    void open(engine::Point centre, const Offers& offers);
    void close(bool animated = true);
    bool isOpen() const { return m_open; }

private:
    using Points = std::array<engine::Point, Buttons>;
    void finish();  // hides the menu at once
    // Returns where each button flies. One line-up is in the middle, two are at the sides.
    Points targets(const Offers& offers) const;

    D_Canvas* m_menu = nullptr;
    D_Control* m_background = nullptr;  // appears behind the buttons
    std::array<D_Canvas*, Buttons> m_buttons{};
    Points m_places{};       // places of the buttons in the layout
    engine::Point m_centre;  // the middle of the menu, from where the buttons fly
    std::function<void(bool)> m_opened;
    bool m_open = false;
};
