#include "Classes/Net/NetCenter/TerritoryMessages.h"

#include "Classes/Platform/base/NetHooks.h"

namespace {

template <class Record>
Record own(Number<Record> id = {}) {
    auto m = request<Record>(id);
    m.userId = me();
    return m;
}

template <class Record>
Record ofOwnGuild(Number<Record> id = {}) {
    auto m = own<Record>(id);
    m.guildId = uint32_t(myGuild());
    return m;
}

// Sends `record` after setting its head, sequence number, player and guild. The caller has set the other
// fields.
template <class Record>
void complete(std::type_identity_t<Number<Record>> id, Record record) {
    const auto m = own<Record>(id);
    record.head = m.head;
    record.sequence = m.sequence;
    record.userId = m.userId;
    record.guildId = uint32_t(myGuild());
    send(record);
}

}  // namespace

void RequestTerritoryTime() { send(own<MSG_REQUEST_TERRITORY>(3200)); }
void RequestTerritoryExit() { send(own<MSG_REQUEST_TERRITORY>(3207)); }
void RequestTerritoryFortInfo() { send(ofOwnGuild<MSG_REQUEST_TERRITORY>(3232)); }
void RequestTerritoryEnter() { send(own<MSG_REQUEST_TERRITORY_ENTER>()); }

void RequestTerritoryEnroll(int slot) {
    auto m = own<MSG_REQUEST_TERRITORY_ENROLL>();
    m.slot = uint8_t(slot);
    sendOnce(m);
}

void RequestTerritorySetLineup(MSG_REQUEST_TERRITORY_SET_LINEUP record) { complete(3208, record); }
void RequestTerritorySyncLineup(MSG_REQUEST_TERRITORY_SET_LINEUP record) { complete(3237, record); }
void RequestTerritoryWatchLog(MSG_REQUEST_TERRITORY_WATCH_LOG record) { complete({}, record); }

void RequestTerritoryMove(uint8_t lineup, uint8_t fort, bool transit) {
    auto m = ofOwnGuild<MSG_REQUEST_TERRITORY_MOVE>();
    m.lineup = lineup;
    m.fort = fort;
    m.transit = transit;
    send(m);
}

void RequestTerritoryUpdateLineup(uint8_t lineup) {
    auto m = ofOwnGuild<MSG_REQUEST_TERRITORY_UPDATE_LINEUP>();
    m.lineup = lineup;
    send(m);
}

void RequestTerritoryRally(uint8_t fort) {
    auto m = ofOwnGuild<MSG_REQUEST_TERRITORY_FORT>(3214);
    m.fort = fort;
    send(m);
}

void RequestTerritoryWatch(uint8_t fort, uint16_t after) {
    auto m = ofOwnGuild<MSG_REQUEST_TERRITORY_FORT>(3124);
    m.fort = fort;
    m.lastVideo = after;
    send(m);
}

void RequestTerritoryConsortiaRank(uint8_t kind, uint16_t page) {
    auto m = own<MSG_REQUEST_TERRITORY_RANK>(3218);
    m.kind = kind;
    m.page = page;
    send(m);
}

void RequestTerritoryBattleFieldRank(uint8_t kind, uint16_t page, uint32_t guildId) {
    auto m = own<MSG_REQUEST_TERRITORY_RANK>(3220);
    m.guildId = guildId;
    m.kind = kind;
    m.page = page;
    send(m);
}

void RequestTerritoryReward(uint16_t count) {
    auto m = own<MSG_REQUEST_TERRITORY_REWARD>();
    m.count = count;
    sendOnce(m);
}
