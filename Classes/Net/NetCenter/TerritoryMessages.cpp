#include "Classes/Net/NetCenter/TerritoryMessages.h"

#include <algorithm>
#include <type_traits>

#include "Classes/Platform/base/NetHooks.h"

namespace {

// Returns a request with the player's id.
template <class Record>
Record ofPlayer(Number<Record> id = {}) {
    auto m = request<Record>(id);
    m.userId = me();
    return m;
}

// Returns a request with the ids of the player and his guild.
template <class Record>
Record ofMember(Number<Record> id = {}) {
    auto m = ofPlayer<Record>(id);
    m.guildId = uint32_t(myGuild());
    return m;
}

// Sends a record in which the caller has set only the fields after `guildId`.
template <class Record>
void sendCompleted(Record record, std::type_identity_t<Number<Record>> id = {}) {
    const auto m = ofMember<Record>(id);
    record.head = m.head;
    record.sequence = m.sequence;
    record.userId = m.userId;
    record.guildId = m.guildId;
    send(record);
}

MSG_REQUEST_TERRITORY_RANK rankRequest(Number<MSG_REQUEST_TERRITORY_RANK> id, int page) {
    auto m = ofPlayer<MSG_REQUEST_TERRITORY_RANK>(id);
    m.kind = page < 0 ? m.Opening : m.Page;
    m.page = uint16_t(std::max(page, 0));
    return m;
}

}  // namespace

// --- The timetable and rankings

void RequestTerritoryTime() { send(ofPlayer<MSG_REQUEST_TERRITORY>(3200)); }

void RequestTerritoryEnroll(int slot) {
    auto m = ofPlayer<MSG_REQUEST_TERRITORY_ENROLL>();
    m.slot = uint8_t(slot);
    sendOnce(m);
}

void RequestTerritoryReward(uint16_t count) {
    auto m = ofPlayer<MSG_REQUEST_TERRITORY_REWARD>();
    m.count = count;
    sendOnce(m);
}

void RequestTerritoryConsortiaRank(int page) { send(rankRequest(3218, page)); }

void RequestTerritoryBattleFieldRank(int page, uint32_t guildId) {
    auto m = rankRequest(3220, page);
    m.guildId = guildId;
    send(m);
}

// --- The map

void RequestTerritoryEnter() { send(ofPlayer<MSG_REQUEST_TERRITORY_ENTER>()); }
void RequestTerritoryExit() { send(ofPlayer<MSG_REQUEST_TERRITORY>(3207)); }
void RequestTerritoryFortInfo() { send(ofMember<MSG_REQUEST_TERRITORY>(3232)); }

void RequestTerritoryRally(uint8_t fort) {
    auto m = ofMember<MSG_REQUEST_TERRITORY_FORT>(3214);
    m.fort = fort;
    send(m);
}

// --- Line-ups

void RequestTerritorySetLineup(MSG_REQUEST_TERRITORY_SET_LINEUP record) { sendCompleted(record, 3208); }
void RequestTerritorySyncLineup(MSG_REQUEST_TERRITORY_SET_LINEUP record) { sendCompleted(record, 3237); }

void RequestTerritoryMove(uint8_t lineup, uint8_t fort, bool transit) {
    auto m = ofMember<MSG_REQUEST_TERRITORY_MOVE>();
    m.lineup = lineup;
    m.fort = fort;
    m.transit = transit;
    send(m);
}

void RequestTerritoryUpdateLineup(uint8_t lineup) {
    auto m = ofMember<MSG_REQUEST_TERRITORY_UPDATE_LINEUP>();
    m.lineup = lineup;
    send(m);
}

// --- Battles to watch

void RequestTerritoryWatch(uint8_t fort, uint16_t lastVideo) {
    auto m = ofMember<MSG_REQUEST_TERRITORY_FORT>(3124);
    m.fort = fort;
    m.lastVideo = lastVideo;
    send(m);
}

void RequestTerritoryWatchLog(MSG_REQUEST_TERRITORY_WATCH_LOG record) { sendCompleted(record); }
