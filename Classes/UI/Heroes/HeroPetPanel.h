// The panel for a hero's pet: its skill, or in its place the list from which the player chooses another.
#pragma once

#include <cstdint>
#include <functional>

#include "Classes/UI/Base/PagedText.h"
#include "Classes/UI/Heroes/PetList.h"

class D_Canvas;

class HeroPetPanel {
public:
    // `selector` is the icon that opens the panel, and shows the pet.
    void attach(FormBase* frame, D_Canvas* panel, D_Canvas* selector);
    // `turned` is called when the list of pets may have opened or closed. It has to be set before `show`.
    void onTurn(std::function<void()> turned) { m_turned = std::move(turned); }
    void show(const Hero& hero);  // opens the list if he has no pet
    // Opens or closes the list. Without any pets, it stays closed.
    void _setPetListVisible(bool visible);
    uint32_t title() const;  // text id of the panel's title

private:
    const Hero* hero() const;
    void change();  // called when the player taps the button that opens or closes the list

    D_Canvas *m_panel = nullptr, *m_selector = nullptr;
    PetList m_pets;
    D_ListBox* m_petBox = nullptr;  // shows `m_pets`
    PagedText m_text;               // explains the pet's skill
    std::function<void()> m_turned;
    uint32_t m_hero = 0;
};
