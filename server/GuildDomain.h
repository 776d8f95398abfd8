// A club's own hill: its houses, what it has learned, and the guides who live there.
#pragma once

#include "Classes/Data/StaticDB_Consortia.h"
#include "Classes/Net/GuildDomainRecords.h"
#include "server/Guild.h"

namespace sample {

struct HillHouse {
    uint16_t id = 0, x = 0, y = 0;
    uint8_t kind = 0;
    int8_t level = 0;    // counts from 0; before that it is being built
    double ends = 0;     // of the work on it
    uint16_t value = 0;  // of a porch: who sits there
    auto fields() { return std::tie(id, x, y, kind, level, ends, value); }

    uint16_t baseId() const { return uint16_t(MSG_RESP_DOMAIN_BUILDINFO_TEMP::Before + kind); }
};

struct ClubNights {
    uint16_t level = 1;  // the next one
    uint16_t fights = 0;
    int64_t day = 0;      // on which they were
    uint16_t record = 0;  // the best one that was held, and when
    uint32_t time = 0;
    uint32_t video = 0;
    std::string messages;  // as it is downloaded
    auto fields() { return std::tie(level, fights, day, record, time, video, messages); }
};

struct Hill {
    std::vector<HillHouse> houses;
    std::vector<uint8_t> buffs;  // whose levels were raised
    std::vector<MSG_RESP_GUILD_HERO_INFO_TEMP> guides;
    ClubNights nights;
    auto fields() { return std::tie(houses, buffs, guides, nights); }

    HillHouse* find(int32_t id);
    MSG_RESP_GUILD_HERO_INFO_TEMP* guide(int32_t id);
    bool isBuilding() const;
};

StaticDB_Consortia& hillTables();
Hill& hillOf(World& world, const Club& club);
Club* ledBy(Account& me);  // only who leads a club decides about its hill; null for the others
void tellHouse(World& world, const Club& club, const HillHouse& house, DomainOperation operation);
void sendGuildWealth(Account& me, const Club& club);
void sendGuildHeroes(Account& me);
void fillPorches(World& world, const Club& club);  // with guides who have no other seat
std::vector<int32_t> lentBuffs(Account& me);  // what the club helps him with now
void showNights(Account& me, const Club& club, MSG_RESP_CONSORTIAMYSELF& m);
void finishNight(Account& me);  // whoever has fought it is back, and all may know how it was
std::string videoOfNight(World& world, uint32_t video);  // "": there is none

}  // namespace sample
