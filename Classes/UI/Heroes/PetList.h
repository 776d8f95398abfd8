// The list of the player's pets, two in each row, in which he chooses one for a hero. The hero's own pet is
// marked, other heroes' are grey.
#pragma once

#include <cstdint>

class D_Canvas;
class D_ListBox;
class FormBase;
class Hero;

class PetList {
public:
    void attach(FormBase* frame, D_ListBox* list);
    // Lists the pets for the hero with this id. If the id is 0, the list is empty.
    void show(uint32_t hero);

private:
    // Lets the pet follow the hero, or no longer. If it follows another hero, the player is asked first.
    void choose(uint16_t pet) const;

    FormBase* m_frame = nullptr;  // the window with the list
    D_ListBox* m_list = nullptr;
    uint32_t m_hero = 0;
};

// Shows the pet that follows a hero, with its level, and returns it. Without a pet, or if `hero` is null, the
// card is empty, and null is returned.
const Hero* showPetOf(const Hero* hero, D_Canvas* card);
