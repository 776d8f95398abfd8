// The values of a hero in a message. Many kinds of messages contain parts of them, each in its own layout:
// they only fill a `HeroSpec`, which then creates the hero.
#pragma once

#include <array>
#include <optional>

#include "Classes/Data/HeroGrowth.h"
#include "Classes/Net/SoulArmsRecords.h"

class Hero;
struct MSG_RESP_HEROINFO_TEMPEX;

struct HeroSpec {
    uint16_t kind = 0;  // row in the table of heroes
    int32_t id = 0;     // unique among his owner's heroes

    // Levels count from 1; for messages that count from 0, add 1. Some messages contain experience in place
    // of a level: if `exp` or `skillExp` is set, that level follows from it.
    uint32_t level = 1;
    std::optional<uint32_t> exp;
    int32_t skillLevel = 1;
    std::optional<uint32_t> skillExp;

    uint16_t talent = 0;              // row in the table of talents; 0: none
    uint8_t posyLevel = 0;            // his versecraft
    std::array<uint16_t, 4> posys{};  // lines of verses, or a rune in the first place
    uint8_t hallow = 0;               // equipment id of his relic; 0: none
    uint8_t fateLevel = 0;
    uint8_t protectorLevel = 0;  // level of his race's guardian
    uint16_t peakLevel = 0;
    uint32_t peakExp = 0;
    std::array<uint32_t, HeroBonusCount> skin{};  // bonuses from his skins, by `HeroBonus`
    EctypeSoulArms soulArms{};
    uint16_t soulArmsSkill = 0;  // for messages that contain only the skill of his soul arms
    int32_t site = 0;            // the building where he has his post
    uint16_t x = 0, y = 0;       // his cell on the map

    // The hero's pet. Modes use different ids for pets, and either a level or experience for the skill.
    struct Pet {
        uint16_t kind = 0;  // 0: none
        int32_t id = 0;
        uint32_t level = 1;
        int32_t skillLevel = 1;
        std::optional<uint32_t> skillExp;

        Hero* make() const;
    } pet;

    // Copies the values that are listed here from `entry`, as far as it has them. The caller has to set the
    // others: messages store skill level and position too differently.
    template <class Entry>
    static HeroSpec of(const Entry& entry) {
        return of(entry, entry.id);
    }
    template <class Entry>
    static HeroSpec of(const Entry& entry, int32_t id) {
        HeroSpec spec{.kind = entry.kind, .id = id, .level = entry.level, .talent = entry.talent};
        if constexpr (requires { entry.posyLevel; }) spec.posyLevel = entry.posyLevel;
        if constexpr (requires { entry.posys; }) spec.posys = entry.posys;
        if constexpr (requires { entry.hallow; }) spec.hallow = entry.hallow;
        if constexpr (requires { entry.fateLevel; }) spec.fateLevel = entry.fateLevel;
        if constexpr (requires { entry.protectorLevel; }) spec.protectorLevel = entry.protectorLevel;
        if constexpr (requires { entry.peakLevel; }) spec.peakLevel = entry.peakLevel;
        if constexpr (requires { entry.skin; }) spec.skin = entry.skin;
        return spec;
    }

    // From a record of a town's heroes.
    static HeroSpec of(const MSG_RESP_HEROINFO_TEMPEX& record);

    // Creates the hero with his pet; the caller owns both. Null for an unknown hero; an unknown pet is left
    // out.
    Hero* make() const;
    // Creates the hero and his pet for a battle, after which both are deleted.
    Hero* makeForBattle() const;
};

// Copies one of the player's heroes and his pet for a battle, after which the copies are deleted. The
// originals don't change.
Hero* fighterOf(const Hero& own);
