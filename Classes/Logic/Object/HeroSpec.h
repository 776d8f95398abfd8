// Who comes to a battle, as a message describes him. Some twenty records carry parts of the same values, each
// in a layout of its own: every one of them only fills a HeroSpec, and that makes the hero.
#pragma once

#include <array>
#include <optional>

#include "Classes/Net/SoulArmsRecords.h"

class Hero;
struct MSG_RESP_HEROINFO_TEMPEX;

struct HeroSpec {
    uint16_t kind = 0;
    int32_t id = 0;  // among his owner's heroes

    // As they are. Records that count from 0 add one first; some bring experience in place of a level.
    uint32_t level = 1;
    std::optional<uint32_t> exp;
    int32_t skillLevel = 1;
    std::optional<uint32_t> skillExp;

    uint16_t talent = 0;
    uint8_t posyLevel = 0;
    std::array<uint16_t, 4> posys{};
    uint8_t hallow = 0;
    uint8_t fateLevel = 0;
    uint8_t protectorLevel = 0;
    uint16_t peakLevel = 0;
    uint32_t peakExp = 0;
    std::array<uint32_t, 7> skin{};
    EctypeSoulArms soulArms{};
    uint16_t soulArmsSkill = 0;  // of records that say no more about them
    int32_t site = 0;            // the building where he lives
    uint16_t x = 0, y = 0;

    // Beside him. Which id he bears differs by mode, and so does what says how skilled he is.
    struct Pet {
        uint16_t kind = 0;  // 0: none
        int32_t id = 0;
        uint32_t level = 1;
        int32_t skillLevel = 1;
        std::optional<uint32_t> skillExp;

        Hero* make() const;
    } pet;

    // What a record says under these same names. Skill and place differ too much: they are added.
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

    // Somebody else's, as his town tells of him.
    static HeroSpec of(const MSG_RESP_HEROINFO_TEMPEX& record);

    // Null for a kind that the tables don't know; an unknown pet just stays away. Both are the caller's.
    Hero* make() const;
    // Both live as long as the battle.
    Hero* makeForBattle() const;
};

// The player's own hero as he fights, with his pet: copies that live as long as the battle. What happens to
// them doesn't happen to those at home.
Hero* fighterOf(const Hero& own);
