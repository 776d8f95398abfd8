// What the screens under the Folk Moot call and show alike.
#pragma once

#include <cstdint>
#include <string>

// The one who sits on a floor, by his folk.
const char* floorSilhouette(int folk);

// The word that a guardian has with the player's people before they go to the boss: a spell.
class CampBuff {
public:
    explicit CampBuff(uint32_t spell) : m_spell(spell) {}
    explicit operator bool() const { return m_spell; }

    std::string picture() const;
    std::string level() const;  // "Lv. 2"
    std::string about() const;

private:
    uint32_t m_spell;
};
