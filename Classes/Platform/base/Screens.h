// The screens by name, so that the frame manager can open and close those of all features without knowing
// them. Each feature adds its own in its install function:
//     Screens::add("VisitFrame", [] { return VisitFrame::Instance(); });
#pragma once

#include <functional>
#include <string>
#include <vector>

class BaseFrame;

// The main display of a mode, such as the town's, with buttons for the chosen object.
class HeadUpDisplay {
public:
    virtual ~HeadUpDisplay() = default;
    // Folds the menus, and hides the chosen object's buttons. Called when another screen opens.
    virtual void ResetControl() = 0;
    // Shows the buttons that the chosen object has now. Called when a window closes.
    virtual void RefreshTipBtn(bool animated) = 0;
};

// A panel that slides in from the side.
class SidePanel {
public:
    virtual ~SidePanel() = default;
    virtual bool IsExpanded() = 0;
    virtual void Fold() = 0;
};

// What a screen should show when it opens. It uses the values that it supports; for the others it opens as
// always.
struct ScreenTarget {
    int tab = 0;           // page or shelf, counted as the screen's own Show does
    int32_t building = 0;  // object id of one of the player's buildings
    uint32_t hero = 0;     // object id of one of his heroes
    int id = 0;            // what it should show, such as the id of a row in a table, or a cell of a map
    int64_t user = 0;      // id of another player, or of a guild
};

namespace Screens {

void add(const std::string& name, std::function<BaseFrame*()> instance);
std::vector<std::string> names();

// Null for an unknown screen.
BaseFrame* get(const std::string& name);
bool isShown(const std::string& name);
const BaseFrame* front();  // the window in front, or null
void close(const std::string& name, bool animated = false);
// The side panels: the chat, and friends from other networks.
bool isPanelOpen();
void foldPanels();   // only their tabs stay visible
void closePanels();  // their tabs disappear, too
// True also while the loading screen is shown.
bool isWindowOpen();
void closeAll();  // also closes the town's own display
// Closes the screens that a new mode doesn't need; the function that it returns opens them again.
std::function<void()> closeForMode(int newState);
void enterState(int state);  // opens and closes what belongs to a game state
void init();                 // called once the files are loaded
// Called for a button that leads to something that doesn't exist: shows the player a message, and logs the
// name once.
void reportMissing(const std::string& what);
// If nobody has added the screen, these call `reportMissing`.
void show(const std::string& name);
// Opens a screen for something; see BaseFrame::ShowFor.
void show(const std::string& name, const ScreenTarget& target);
void showAgain(const std::string& name);  // as it was before; see BaseFrame::ShowFrame

}  // namespace Screens
