// Messages about rankings, with ten entries on a page. The rankings of `RankType` use the same request and
// answer; a screen listens for those that it shows:
//
//     Rankings::on(RankUncharted, [this](const MSG_RESP_RANKINFO& page) { … });
//     RequestPlayerRank(-1, RankUncharted);  // requests the page with the player
#pragma once

#include <algorithm>
#include <cstddef>
#include <functional>

#include "Classes/Net/Message.h"

enum RankType : int32_t {
    RankPower = 0,
    RankNobility = 2,  // not used
    RankLeague = 3,
    RankRacing = 4,
    RankRacingInClass = 5,  // only players with the same title
    RankUncharted = 6,
    RankCampDungeon = 7,
    RankCampBoss = 8,
    RankGuildDefence = 9,
};

struct MSG_RESP_RANKINFO {
    static constexpr int EntriesAPage = 10;

    Head<MSG_RESP_RANKINFO, 1011> head;
    RankType type;
    uint8_t spare8[8];
    int32_t page, total, count;  // `page` counts from 0; `total`: entries of the whole ranking
    uint8_t spare28[4];
    struct Entry {
        char name[32], guild[32];
        int64_t user;
        // What these values are depends on the ranking: see the functions below.
        int32_t extra, first, second;
        // `isSafe` 1: can't be attacked; `guildMark`: the guild's banner.
        uint8_t isSafe, guildMark, spare86[2];

        // The three values in each ranking. In those that aren't listed, `first` is the points. In
        // RankCampBoss, `extra` is the damage to the boss.
        int32_t battlePower() const { return first; }    // RankPower, RankLeague
        int32_t roadStars() const { return second; }     // RankPower: stars on the Fog Road
        int32_t leaguePoints() const { return second; }  // RankLeague
        int32_t floor() const { return second; }         // RankCampDungeon
        int32_t floorTime() const { return extra; }      // RankCampDungeon: milliseconds for that floor
        int32_t bossDefeats() const { return second; }   // RankCampBoss: how often the boss was beaten
        int32_t nightTime() const { return first; }      // RankGuildDefence: milliseconds for that night
        int32_t night() const { return second; }         // RankGuildDefence
    } entries[EntriesAPage];
    int32_t ownRank;      // the player's place, from 1; 0: he isn't ranked
    int32_t ownNobility;  // his title, from 1

    int pages() const { return (std::max(total, 0) + EntriesAPage - 1) / EntriesAPage; }
    int rank(int entry) const { return page * EntriesAPage + entry + 1; }  // the place of `entries[entry]`
};
static_assert(sizeof(MSG_RESP_RANKINFO) == 920 && offsetof(MSG_RESP_RANKINFO, ownRank) == 912);

struct MSG_REQUEST_RANKINFO {
    Head<MSG_REQUEST_RANKINFO, 1010> head;
    uint32_t sequence;
    int64_t user;
    RankType type;
    int32_t page;
    uint8_t spare24[8];
};
static_assert(sizeof(MSG_REQUEST_RANKINFO) == 32);

// `page` counts from 0; -1: the page with the player.
void RequestPlayerRank(int page, RankType type);

namespace Rankings {

using Listener = std::function<void(const MSG_RESP_RANKINFO& page)>;
// Passes the pages of this ranking to `listener`, which replaces an earlier one.
void on(RankType type, Listener listener);

}  // namespace Rankings
