// The player's pets, two in a row, for a hero who looks for one. His own is marked, other heroes' are grey.
#pragma once

#include <cstdint>

class D_ListBox;
class FormBase;
class Hero;

class PetList {
public:
    void attach(FormBase* frame, D_ListBox* list);
    // 0: nobody, and no pets.
    void show(uint32_t hero);

private:
    // Calls it, sends it away, or asks first when somebody else has it.
    void choose(uint16_t pet) const;

    FormBase* m_frame = nullptr;
    D_ListBox* m_list = nullptr;
    uint32_t m_hero = 0;
};
