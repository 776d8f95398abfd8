// A page of the Calling Bell: the heroes who have come, up to three on a stage or ten on a board, and buttons
// to call more.
#pragma once

#include <array>
#include <functional>
#include <map>
#include <vector>

#include "Classes/Logic/Heroes/HeroNews.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Heroes/HeroRecruitOffers.h"

class D_Canvas;
class D_ListBox;
class FormBase;

class HeroRecruitResults {
public:
    // Finds the controls in the frame's layout. `again` is called when the player taps a button to call more.
    void attach(FormBase* frame, std::function<void(RecruitDraw)> again);
    // Shows whether the next heroes arrive as items in the bag.
    void showMethod(bool asItems);

    // Opens the page for heroes from this draw, who may arrive later.
    void open(RecruitDraw draw);
    void close();
    bool isOpen() const { return m_open; }
    RecruitDraw draw() const { return m_draw; }           // the draw for which the page was opened last
    void showHeroes(const std::vector<NewHero>& heroes);  // lets the heroes appear on the open page
    void showButtons();                                   // updates the buttons' prices and colours
    void disableButtons();                                // until the next `showButtons`
    void showRibbons();                                   // updates the player's ribbons
    void stopEffects();

private:
    static void showButton(D_Canvas& button, RecruitDraw draw);
    void emptyStage();
    void showOnStage(const std::vector<NewHero>& heroes);
    void showHero(size_t place, const NewHero& hero);
    void showOnBoard(const std::vector<NewHero>& heroes);
    D_Canvas* tile(int index) const;

    D_Canvas *m_stage = nullptr, *m_board = nullptr;
    D_ListBox* m_tiles = nullptr;         // the board's places for heroes, two in each column
    std::array<D_Canvas*, 3> m_places{};  // the stage's places for heroes
    std::map<RecruitDraw, D_Canvas*> m_buttons;
    bool m_open = false;
    RecruitDraw m_draw = DrawOne;
    Effects m_effects;
};
