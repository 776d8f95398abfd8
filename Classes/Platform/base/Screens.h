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
    virtual void Fold() = 0;
};

// For what a screen opens. It reads what it knows, and begins as always with the rest.
struct ScreenTarget {
    int tab = 0;           // page or shelf, counted as the screen's own Show does
    int32_t building = 0;  // of the player's, by object id
    uint32_t hero = 0;     // likewise
    int kind = 0;          // of building, hero, item, spell or skin: an id of the tables
    int64_t user = 0;      // another player, or a guild
};

namespace Screens {

void add(const std::string& name, std::function<BaseFrame*()> instance);
std::vector<std::string> names();

// Null for a screen that nobody has added yet.
BaseFrame* get(const std::string& name);
bool isShown(const std::string& name);
const BaseFrame* front();  // the window that the player is busy with, or null
void close(const std::string& name, bool animated);
// Chat, or friends from outside.
bool isPanelOpen();
void foldPanels();
void closePanels();
// Guides, notices and pop-ups that come by themselves wait for it.
bool isWindowOpen();
void closeAll();  // the town's, too
// Those that a mode on top has no use for; call the result to have them back.
std::function<void()> closeForMode(int newState);
void enterState(int state);  // opens and closes what belongs to a game state
void init();                 // once the files are there
// A door to what isn't there stays shut and tells the player: once in the log, each time on the screen.
void reportMissing(const std::string& what);
// These do so for a screen that nobody has added.
void show(const std::string& name);
// The same, for something. BaseFrame::ShowFor says how.
void show(const std::string& name, const ScreenTarget& target);
void showAgain(const std::string& name);

}  // namespace Screens
