// Messages about rankings of players, with ten entries on a page. The rankings of `RankType` use the same
// request and answer; each screen listens for its own ranking:
//
//     Rankings::on(RankUncharted, [this](const MSG_RESP_RANKINFO& page) { … });
//     RequestPlayerRank(-1, RankUncharted);  // requests the page with the player
#pragma once

#include <cstddef>
#include <functional>

#include "Classes/Net/Message.h"

enum RankType : int32_t {
    RankPower = 0,
    RankNobility = 2,
    RankLeague = 3,
    RankRacing = 4,
    RankRacingInClass = 5,
    RankUncharted = 6,
    RankCampDungeon = 7,
    RankCampBoss = 8,
    RankGuildDefence = 9,
};

struct MSG_RESP_RANKINFO {
    Head<MSG_RESP_RANKINFO, 1011> head;
    RankType type;
    uint8_t spare8[8];
    int32_t page, total, count;
    uint8_t spare28[4];
    struct Entry {
        char name[32], guild[32];
        int64_t user;
        // What these values are depends on the ranking:
        //     RankPower          `first`: battle power; `second`: stars on the Fog Road
        //     RankLeague         `first`: battle power; `second`: league points
        //     RankCampDungeon    `second`: the floor; `extra`: milliseconds for it
        //     RankCampBoss       `second`: how often the boss fell; `extra`: damage
        //     RankGuildDefence   `first`: milliseconds; `second`: the night
        //     others             `first`: points
        int32_t extra, first, second;
        // `isSafe` 1: can't be attacked; `guildMark`: the guild's banner.
        uint8_t isSafe, guildMark, spare86[2];
    } entries[10];
    int32_t ownRank, ownNobility;  // from 1; `ownRank` 0: the player isn't ranked

    static constexpr int EntriesAPage = 10;
    int pages() const { return (std::max(total, 0) + EntriesAPage - 1) / EntriesAPage; }
    int rank(int entry) const { return page * EntriesAPage + entry + 1; }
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
void on(RankType type, Listener listener);

}  // namespace Rankings
