#include "Classes/Net/NetCenter/TerritoryMessages.h"

#include "Classes/Platform/base/NetHooks.h"

namespace {

template <class Record>
Record own(Number<Record> id = {}) {
    auto m = request<Record>(id);
    m.userId = me();
    return m;
}

struct Values {
    uint8_t first = 0, second = 0;
    uint16_t third = 0;
};
MSG_REQUEST_TERRITORY ofGuild(uint16_t id, Values values, uint32_t guildId) {
    auto m = own<MSG_REQUEST_TERRITORY>(id);
    m.guildId = guildId;
    m.first = values.first;
    m.second = values.second;
    m.third = values.third;
    return m;
}
void ofOwnGuild(uint16_t id, Values values = {}) { send(ofGuild(id, values, uint32_t(myGuild()))); }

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

void RequestTerritoryTime() { send(ofGuild(3200, {}, 0)); }
void RequestTerritoryExit() { send(ofGuild(3207, {}, 0)); }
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
    ofOwnGuild(3210, {lineup, fort, transit});
}
void RequestTerritoryUpdateLineup(uint8_t lineup) { ofOwnGuild(3212, {lineup}); }
void RequestTerritoryRally(uint8_t fort) { ofOwnGuild(3214, {fort}); }
void RequestTerritoryWatch(uint8_t fort, uint16_t after) { ofOwnGuild(3124, {fort, 0, after}); }
void RequestTerritoryFortInfo() { ofOwnGuild(3232); }
void RequestTerritoryConsortiaRank(uint8_t kind, uint16_t page) { send(ofGuild(3218, {kind, 0, page}, 0)); }
void RequestTerritoryBattleFieldRank(uint8_t kind, uint16_t page, uint32_t guildId) {
    send(ofGuild(3220, {kind, 0, page}, guildId));
}
// This request has the number of prizes where others have the guild's id.
void RequestTerritoryReward(uint16_t count) { sendOnce(ofGuild(3222, {}, count)); }
