// Heroes who can be used up: as teachers, or to make something else.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

class D_ListBox;
class Hero;

// Whether a hero may be used up: the player hasn't locked him, and he has no inscription, no pet and no post
// on a porch. A hero who fights must have no other post, either, and be in no line-up except the one for the
// Unmapped Moor.
bool canBeUsedUp(const Hero& hero);
// The player's heroes who can teach: those who never fight first, then the weakest. Without the pupil, who
// may be null.
std::vector<const Hero*> teachersOf(const Hero* pupil);

// The heroes who are chosen for a lesson, by slot.
struct ChosenTeachers {
    std::array<uint32_t, 5> slots{};  // ids of the heroes; 0: free

    bool has(uint32_t hero) const;
    // Adds a hero if a slot is free, or removes him if he is chosen.
    void toggle(uint32_t hero);
    void dropMissing();                 // removes heroes whom the player doesn't have any more
    std::vector<uint32_t> ids() const;  // ids of the chosen teachers, without the free slots
    // Returns heroes for the free slots whom the player won't miss: heroes of the first level, and no purple
    // fighters. They are taken from the list on the screen, whose rows have the hero's id in the tag of
    // "HeroCanvs".
    std::vector<uint32_t> suggest(D_ListBox* teachers) const;
};
