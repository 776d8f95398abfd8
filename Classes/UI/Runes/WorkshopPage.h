// A page of the workshop for lines and runes (`ComposeHeroPosyFrame`). The right side lists the player's
// lines or runes; the left side shows what is needed, what is made from it, and the button that makes it.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "Classes/UI/Base/Effects.h"

class ComposeHeroPosyFrame;
class D_Canvas;
struct T_EquipmentLvlInfo;

class WorkshopPage {
public:
    virtual ~WorkshopPage() = default;

    virtual void attach(ComposeHeroPosyFrame& window);  // called once, before all other functions
    void reset();  // called when the window opens: lists all levels again, and forgets the choice
    void show();   // called when the page opens, or its data has changed
    // Chosen lines or runes may be used up, so the page forgets the choice when it is shown next.
    void itemsChanged() { m_choiceIsOld = true; }
    void stopEffect() { m_made.stop(); }

protected:
    using Rows = std::vector<const T_EquipmentLvlInfo*>;

    // Where the page is in the layout.
    struct Places {
        std::string making;  // the canvas at the left
        std::string button;  // the button that makes the result, in the canvas `making`
        std::string choice;  // the canvas at the right, with a button for each level
        std::string list;    // the list of lines or runes, in the canvas `choice`
        int levels;          // the highest level that has a button
    };
    explicit WorkshopPage(Places places) : m_places(std::move(places)) {}

    // --- What each page defines
    virtual Rows owned() = 0;  // returns the lines or runes for the list
    // How many of a line or rune are needed to make something. If the player has fewer, it is grey.
    virtual int needed(const T_EquipmentLvlInfo&) const { return 1; }
    virtual void choose(uint16_t id) = 0;  // called when the player taps a line or rune of the list
    virtual void forgetChoice() = 0;
    virtual void showMaking() = 0;  // fills the left side

    // --- What the pages share
    static Rows linesInBag();
    void fillList();
    void sortReadyFirst(Rows& rows) const;  // first those of which the player has enough, then by id
    D_Canvas* cell(int number) const;       // a cell of the left side, counted from 1
    void showLinks(int shown) const;        // the first `shown` lines between the cells
    // Shows the price on the button, in red if the player has less. `held`: what he has.
    void showCost(int64_t price, int64_t held) const;
    void enableButton(bool on);
    // Shows why nothing can be made. Returns 0, for functions that return how many can be made.
    static int refuse(uint32_t text);
    // Calls `make` with the number to make. If the player can make several, asks him how many. `price`: red
    // ink for each one.
    void makeUpTo(int most, int price, const std::function<void(int count)>& make);
    void coolDown();  // disables the button for two seconds after a request

    const Places m_places;
    ComposeHeroPosyFrame* m_window = nullptr;
    D_Canvas *m_making = nullptr, *m_choice = nullptr;
    Effects m_made;              // on what was just made
    bool m_choiceIsOld = false;  // see `itemsChanged`

private:
    static constexpr int AllLevels = 0;
    D_Canvas* levelButton(int level) const;  // the button that lists only lines or runes of this level

    int m_level = AllLevels;  // the level that is listed
    bool m_isCooling = false;
};
