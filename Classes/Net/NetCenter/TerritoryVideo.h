// The videos of battles in the war for territory, and the messages that bring them to a player who watches.
#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>
#include <cstring>

#include "Classes/Net/Message.h"
#include "Classes/Net/SoulArmsRecords.h"

// The video of a battle for a fort.
struct TerritoryBattleVideoEx {
    static constexpr size_t MostHeroes = 6;  // of each side
    struct HeroEntry {
        uint16_t pet, petLevel;
        uint8_t id;
        uint8_t unused5;
        uint16_t kind;
        uint8_t level, skillLevel;
        uint16_t talent;
        std::array<uint16_t, 4> posys;
        uint8_t posyLevel;
        uint8_t position;  // the hero's square on his side of the map, from 1 to 9
        uint8_t fateLevel, protectorLevel;
        uint16_t peakLevel;
        EctypeSoulArms soulArms;
        uint8_t unused46[6];
    };
    struct Wounded {  // a hero who was hurt in the battle before
        uint8_t hero;
        uint8_t unused1;
        uint16_t mp;
        int32_t hp;
    };
    enum WoundedSide : uint8_t { NoSide = 0, WoundedAttackers = 1, WoundedDefenders = 2 };

    uint16_t number;  // counts the battles for the fort in this war, from 1
    uint8_t unused2[2];
    uint32_t seed;
    char attackerName[32], defenderName[32];
    uint8_t woundedSide;                   // the `WoundedSide` whose heroes are in `wounded`
    uint8_t lineup;                        // the line-up of monsters that defends; 0: a player defends
    uint8_t attackersLeft, defendersLeft;  // line-ups of each guild at the fort, including the fighting one
    uint8_t attackerCount, defenderCount, woundedCount;
    uint8_t unused79[5];
    HeroEntry attackers[MostHeroes];
    // A list of `HeroEntry`, whose last entry lacks some of its unused bytes. Read it with the functions
    // below.
    uint8_t defenders[MostHeroes * sizeof(HeroEntry) - 4];
    Wounded wounded[MostHeroes];

    HeroEntry defender(size_t index) const {  // an empty entry if `index` is too large
        HeroEntry entry{};
        if (index < MostHeroes) std::memcpy(&entry, defenders + index * sizeof entry, sentBytes(index));
        return entry;
    }
    void setDefender(size_t index, const HeroEntry& entry) {
        if (index < MostHeroes) std::memcpy(defenders + index * sizeof entry, &entry, sentBytes(index));
    }

private:
    static constexpr size_t sentBytes(size_t index) {
        return std::min(sizeof(HeroEntry), sizeof defenders - index * sizeof(HeroEntry));
    }
};
static_assert(sizeof(TerritoryBattleVideoEx) == 752);

// The bonuses from skins, in the order of the heroes in the video.
struct TerritoryBattleVideoHeroAddAttr {
    static constexpr size_t MostHeroes = TerritoryBattleVideoEx::MostHeroes, Bonuses = 8;
    uint16_t number;  // as in the video
    uint8_t unused2[6];
    uint32_t attackers[MostHeroes][Bonuses], defenders[MostHeroes][Bonuses];
};

// The answer to a request for the next video of a fort.
struct MSG_RESP_TERRITORY_WATCHEX {
    Head<MSG_RESP_TERRITORY_WATCHEX, 3125> head;
    uint8_t unused4[12];
    uint32_t attacker, defender;  // ids of the guilds
    uint8_t result, fort;
    uint8_t count;  // 0: there is no further battle yet; 1: `video` is valid
    uint8_t last;   // 1: this ends the answer to the request
    TerritoryBattleVideoEx video;
};
// The bonuses for a video. It arrives before the video, which may be shown at once.
struct MSG_RESP_TERRITORY_WATCH_HEROADDATTR {
    Head<MSG_RESP_TERRITORY_WATCH_HEROADDATTR, 3126> head;
    uint8_t unused4[12];
    TerritoryBattleVideoHeroAddAttr skins;
};
static_assert(offsetof(MSG_RESP_TERRITORY_WATCHEX, video) == 28 &&
              offsetof(MSG_RESP_TERRITORY_WATCH_HEROADDATTR, skins) == 16);
