// The row of buttons for the building that the player has chosen in his town. CityBarLayout.cpp places it.
#pragma once

#include <functional>
#include <map>
#include <set>
#include <vector>

#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Common/MapAside.h"
#include "engine/base/Ref.h"

class Building;
class D_Canvas;
class D_Control;
class GameFrame;

class CityBar {
public:
    explicit CityBar(GameFrame& frame) : m_frame(frame) {}
    void init();  // called when the layout has been loaded
    void setText();

    void show(Building* building, bool animated);
    void hide(bool animated);
    bool isShown() const;
    // The buttons in reading direction, an `E_BtnFuncType` each.
    const std::vector<int>& shown() const { return m_shown; }
    // Lets a button glow when the bar is shown next, or ends its glow at once. The buttons that finish work
    // always glow.
    void SetBtnFuncEffect(int kind, bool on);
    void click(int kind);  // does what an `E_BtnFuncType` is for

private:
    // An upgrade of the chosen building or of the selected row of walls: its price, and what the player has
    // left after it; below 0, he has too little.
    struct Upgrade {
        int kind = PayMoney, amount = 0, remainder = 0;  // `kind`: `PayMoney` or `PayCrystal`
        std::vector<int64_t> buildings;  // ids of the buildings; empty: no upgrade is possible
    };
    // Sets the title, and returns the buttons for the building. The functions below add buttons to `kinds`,
    // and fill them.
    std::vector<int> choose(Building& building);
    void addWorkButtons(Building& building, std::vector<int>& kinds);
    void addFunctionButtons(const Building& building, std::vector<int>& kinds);
    void addUsableFunctions(const Building& building, std::vector<int>& kinds);
    void addTentButtons(const Building& tent, std::vector<int>& kinds);
    void addDeleteButton(const Building& building, std::vector<int>& kinds);
    void fillFunction(const char* icon, uint32_t caption);
    void fillPrice(int kind, int credits);  // `kind`: the button's kind
    Upgrade upgradeOf(const Building& building) const;
    Upgrade rowUpgrade() const;
    bool wholeRow() const;  // whether a row of walls is selected
    // The space between the buttons in the screen's corners, from left to right.
    struct Gap {
        float from, to;
    };
    Gap freeSpace() const;
    void makeRoom();
    void layOut(bool animated);
    void clear();
    void alignCaptions();
    void glow();
    std::vector<D_Control*> controls(const std::vector<int>& kinds) const;
    void askUpgradeRow();
    void collect(Building& building);
    void askDelete(const Building& building);

    GameFrame& m_frame;
    D_Canvas* m_canvas = nullptr;
    std::map<int, D_Control*> m_buttons;  // by kind
    std::set<int> m_glowing;              // kinds of buttons that glow
    Effects m_glow;
    float m_captionSize = 0;  // the font size of captions in the layout
    std::vector<int> m_shown;
    MapAside m_aside;
};
