// A page of the workshop for lines and runes (`ComposeHeroPosyFrame`). The right side lists the player's
// lines or runes; the left side shows what is needed, what is made from it, and the button that makes it.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Classes/UI/Base/Effects.h"

class ComposeHeroPosyFrame;
class D_Canvas;
struct T_EquipmentLvlInfo;

class WorkshopPage {
public:
    virtual ~WorkshopPage() = default;

    virtual void attach(ComposeHeroPosyFrame& window);
    void reset();  // called when the window opens
    void show();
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
    virtual Rows owned() = 0;  // lines or runes for the list
    // How many of a line or rune are needed to make something. If the player has fewer, it is grey.
    virtual int needed(const T_EquipmentLvlInfo&) const { return 1; }
    virtual void choose(uint16_t id) = 0;
    virtual void forgetChoice() = 0;
    virtual void showMaking() = 0;  // fills the left side

    // --- What they share
    static Rows linesInBag();
    void fillList();
    void sortReadyFirst(Rows& rows) const;  // first those of which the player has enough, then by id
    D_Canvas* cell(int number) const;       // a cell of the left side, counted from 1
    void showLinks(int shown) const;        // the first `shown` lines between the cells
    void showCost(int64_t price, int64_t held) const;
    void enableButton(bool on);
    void coolDown();  // disables the button for two seconds after a request

    const Places m_places;
    ComposeHeroPosyFrame* m_window = nullptr;
    D_Canvas *m_making = nullptr, *m_choice = nullptr;
    Effects m_made;  // on what was just made
    bool m_choiceIsOld = false;

private:
    D_Canvas* levelButton(int level) const;  // lists only lines or runes of this level; 0: of all levels

    int m_level = 0;  // the chosen level
    bool m_isCooling = false;
};

// Returns the next level of a line or rune; null for the highest.
const T_EquipmentLvlInfo* nextLevel(const T_EquipmentLvlInfo* row);
