// The panels of the games on the page of events. Most are a card with a button that opens the game's own
// screen; three games are played in their panels.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "Classes/Net/NetCenter/ActivityMessages.h"

class ActivityExFrame;
class D_Canvas;

class ActivityPanel {
public:
    virtual ~ActivityPanel() = default;

    struct Caption {
        std::string title, about;
        int price = 0;  // of one turn, in event coins; 0: the panel shows no number of turns
    };
    // Returns the texts and the price for the game's card; nothing until the game's records have arrived.
    virtual std::optional<Caption> caption(int mark) const = 0;
    virtual void attach(ActivityExFrame&, D_Canvas* canvas) { m_canvas = canvas; }
    virtual void setText() {}  // sets the texts that are the same for all games of this kind
    // Called after `caption` has returned this caption. With `reset`, the game begins with its first page.
    virtual void show(int mark, const Caption& caption, bool reset) = 0;
    virtual void tick(int /*mark*/) {}  // updates the times on the panel
    virtual void back() {}              // returns from the game's second page to its first
    virtual void open(int /*mark*/) {}  // opens the game's own screen

    D_Canvas* canvas() const { return m_canvas; }
    static std::unique_ptr<ActivityPanel> create(ActivityKind kind);
    static const char* canvasName(ActivityKind kind);  // of the panel's canvas in the page's layout

protected:
    D_Canvas* m_canvas = nullptr;
};

void InstallActivityPanels();
