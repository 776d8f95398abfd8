// A guild's domain, the Club Hill: its buildings, buffs, heroes, and the nights on which it is attacked.
#pragma once

#include <string>
#include <tuple>
#include <vector>

#include "Classes/Data/StaticDB_Consortia.h"
#include "Classes/Net/NetCenter/GuildDomainRecords.h"
#include "server/Guild.h"

namespace sample {

struct HillHouse {  // a building
    uint16_t id = 0, x = 0, y = 0;
    uint8_t kind = 0;   // the kind in messages; `baseId` is the kind in the tables
    int8_t level = 0;   // counts from 0; -1 during the first construction
    double ends = 0;    // end of the work on the building, by now(); 0: there is no work
    uint16_t hero = 0;  // id of the guild hero who is posted on the building; 0: none
    auto fields() { return std::tie(id, x, y, kind, level, ends, hero); }

    uint16_t baseId() const { return domainBaseId(kind); }
    uint8_t nextLevel() const { return uint8_t(level + 2); }  // as in the tables, which count from 1
};

struct ClubNights {
    uint16_t level = 1;    // the number of the next night
    uint16_t fights = 0;   // how many nights the guild has fought on `day`
    int64_t day = 0;       // as today() returns it
    uint16_t record = 0;   // the highest night that was won; 0: none
    uint32_t time = 0;     // when that night was won: seconds since 1970
    uint32_t video = 0;    // id of the record's video; 0: none
    std::string messages;  // the video as clients download it
    auto fields() { return std::tie(level, fights, day, record, time, video, messages); }
};

struct Hill {  // the domain of one guild
    std::vector<HillHouse> houses;
    std::vector<uint8_t> buffs;  // ids of buffs above the first level
    std::vector<MSG_RESP_GUILD_HERO_INFO_TEMP> guildHeroes;
    ClubNights nights;
    auto fields() { return std::tie(houses, buffs, guildHeroes, nights); }

    HillHouse* find(int32_t id);                           // null: there is no such building
    MSG_RESP_GUILD_HERO_INFO_TEMP* guildHero(int32_t id);  // null: there is no such hero
    bool isBuilding() const;                               // whether work on any building is under way
};

// --- GuildDomain.cpp
StaticDB_Consortia& hillTables();
Hill& hillOf(World& world, const Club& club);  // a guild's domain, which is laid out when it is first needed
Club* guildLedBy(Account& me);                 // the guild that `me` leads, and so decides about; null: none
// Sends all members a building that was changed.
void tellHouse(World& world, const Club& club, const HillHouse& house, DomainOperation operation);
void sendGuildWealth(Account& me, const Club& club);  // to all members, after `me` has spent some
std::vector<int32_t> boughtBuffs(Account& me);  // ids of the buffs that `me` has bought, while they last

// --- GuildHeroes.cpp
void sendGuildHeroes(Account& me);
void fillPorches(World& world, const Club& club);  // posts idle heroes on empty porches

// --- GuildNights.cpp
// Fills in the fields about nights.
void showNights(Account& me, const Club& club, MSG_RESP_CONSORTIAMYSELF& m);
void finishNight(Account& me);  // ends the night that `me` has fought, and tells all members
std::string videoOfNight(World& world, uint32_t video);  // `video`: its id; empty if there is none

}  // namespace sample
