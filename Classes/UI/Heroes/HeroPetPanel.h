// The panel for a hero's pet: its skill, and the list from which the player chooses another.
#pragma once

#include <cstdint>
#include <functional>

#include "Classes/UI/Base/PagedText.h"
#include "Classes/UI/Heroes/PetList.h"

class D_Canvas;

class HeroPetPanel {
public:
    // `selector` is the icon that opens the panel.
    void attach(FormBase* frame, D_Canvas* panel, D_Canvas* selector);
    // `turned` is called when the list of pets may have opened or closed.
    void onTurn(std::function<void()> turned) { m_turned = std::move(turned); }
    void show(const Hero& hero);
    void _setPetListVisible(bool list);
    uint32_t title() const;  // text id of the panel's title

private:
    const Hero* hero() const;
    void change();

    D_Canvas *m_panel = nullptr, *m_selector = nullptr;
    D_ListBox* m_pets = nullptr;
    PetList m_choice;
    PagedText m_text;
    std::function<void()> m_turned;
    uint32_t m_hero = 0;
};
