// The first page of the hero window: the list of the player's heroes, three in each column, with filters
// above it and free places at its end.
#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <vector>

#include "Classes/Logic/Guide/Guides.h"

class D_Canvas;
class D_Control;
class D_ListBox;
class Effects;
class FormBase;
class Hero;

class HeroListPage {
public:
    // Guides that begin when the list opens.
    static constexpr Guide guides[] = {Guide::HeroDevour, Guide::HeroPromotion, Guide::HeroAwake};

    // `effects`: the window's effects, which the list stops whenever it is built.
    void attach(FormBase* frame, Effects* effects);
    // Called when the player taps a hero.
    void onHero(std::function<void(uint32_t hero)> chosen) { m_chosen = std::move(chosen); }

    // Removes the filter. For another account, the list also scrolls to its start.
    void reset(bool newUser);
    void show();  // also offers the `guides`
    void hide();
    // The list opens next time at the position where the player has left it.
    void keepPlace();
    void foldFilters();
    // Id of the first hero in the list; 0: none.
    uint32_t first() const;
    // Shows places that the player has got for more heroes.
    void MainCanvas_AddHeroGrid();

private:
    bool isFiltered() const { return m_entry; }
    std::vector<const Hero*> listed() const;
    bool _initMainHeroListBox();  // builds the list; returns false if the filter leaves no heroes
    void showCell(D_Canvas* cell, const Hero& hero);
    void glint(D_Control* star);
    void MainCanvas_InitHeroGrid(D_Canvas* cell, int tag);  // shows a place without a hero
    D_Canvas* listCell(int index) const;
    void showCounter(int heroes);
    void setFiltersVisible(bool visible);
    void unfold(size_t filter);
    void choose(size_t filter, int entry);
    void tapped(int tag);  // `tag`: the hero's id; 0: a free place; -1: a place for sale

    FormBase* m_frame = nullptr;
    Effects* m_effects = nullptr;
    std::function<void(uint32_t)> m_chosen;
    D_Canvas* m_page = nullptr;
    D_ListBox* m_heroes = nullptr;
    D_Control* m_catcher = nullptr;        // closes an open filter when the player taps beside it
    std::array<D_Canvas*, 4> m_filters{};  // filters by place, grade, pet or verse, and race
    size_t m_filter = 0;                   // the filter that was used last
    int m_entry = 0;                       // its chosen entry; 0: all heroes are listed
    bool m_keepsPlace = false;
    int m_columnsInView = 1;  // how many columns fit into the view
    int m_glinting = 0;       // how many stars glint now, or are about to
};
