// The screens by name, so that the frame manager can open and close those of every feature without knowing
// them. Each feature adds its own from its front door:
//     Screens::add("VisitFrame", [] { return VisitFrame::Instance(); });
#pragma once

#include <functional>
#include <string>
#include <vector>

class BaseFrame;

// A main display: its menus fold when another screen opens, and it looks at its tips when a window closes.
class HeadUpDisplay {
public:
    virtual ~HeadUpDisplay() = default;
    virtual void ResetControl() = 0;
    virtual void RefreshTipBtn(bool animated) = 0;
};

// A panel that slides in from the side. The map behind it isn't touched while it is out.
class SidePanel {
public:
    virtual ~SidePanel() = default;
    virtual bool IsExpanded() = 0;
};

namespace Screens {

void add(const std::string& name, std::function<BaseFrame*()> instance);
std::vector<std::string> names();

// Null for a screen that nobody has added yet.
BaseFrame* get(const std::string& name);
bool isShown(const std::string& name);
void close(const std::string& name, bool animated);
// Chat or friends.
bool isPanelOpen();
// These log a screen that isn't there.
void show(const std::string& name);
void showAgain(const std::string& name);

}  // namespace Screens
