// Pictures and texts for the screens of the Folk paths.
#pragma once

#include <cstdint>
#include <string>

// The silhouette of a floor's guardian or of the boss, by his race.
const char* floorSilhouette(int race);

// The pep talk of a guardian, which helps the player's heroes against the boss: a spell.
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
