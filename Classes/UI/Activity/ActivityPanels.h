// The games of the events' page: most are a card with a way in, three are played right there.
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
        int price = 0;  // in coins
    };
    // Nothing until its records are there.
    virtual std::optional<Caption> caption(int mark) const = 0;
    virtual void attach(ActivityExFrame&, D_Canvas* canvas) { m_canvas = canvas; }
    virtual void setText() {}
    // Chosen anew, it begins with its first page.
    virtual void show(int mark, const Caption& caption, bool reset) = 0;
    virtual void tick(int) {}
    virtual void back() {}                    // from its second page
    virtual bool open(int) { return false; }  // the game's own screen

    D_Canvas* canvas() const { return m_canvas; }
    static std::unique_ptr<ActivityPanel> create(ActivityKind kind);
    static const char* canvasName(ActivityKind kind);

protected:
    D_Canvas* m_canvas = nullptr;
};

void InstallActivityPanels();
