#include "Classes/Net/NetCenter/GuildBattleMessages.h"

#include "Classes/Platform/base/NetHooks.h"

namespace {

MSG_REQUEST_CONSORTIA_BATTLE_PLAIN plain(uint16_t id) {
    auto m = request<MSG_REQUEST_CONSORTIA_BATTLE_PLAIN>(id);
    m.userId = me();
    return m;
}

void sendForGuild(uint16_t id, uint32_t guildId, uint8_t page = 0) {
    auto m = request<MSG_REQUEST_CONSORTIA_BATTLE_GUILD>(id);
    m.userId = me();
    m.guildId = guildId;
    m.page = page;
    send(m);
}

}  // namespace

void RequestConsortiaBattleTime() { send(plain(3100)); }
void RequestConsortiaBattleInfo() { send(plain(3102)); }
void RequestConsortiaBattleRank(uint32_t guildId, uint8_t page) { sendForGuild(3104, guildId, page); }
void RequestConsortiaBattleMember(uint32_t guildId) { sendForGuild(3106, guildId); }
void RequestConsortiaBattleReward() { sendOnce(plain(3112)); }
void RequestConsortiaBattleInfoInactive() { send(plain(3115)); }
void RequestConsortiaBattleRankInactive(uint32_t guildId, uint8_t page) { sendForGuild(3117, guildId, page); }
void RequestConsortiaBattleReport() { send(request(3119)); }

void RequestConsortiaBattle(int64_t target, bool revives) {
    auto m = request<MSG_REQUEST_CONSORTIA_BATTLE>();
    m.userId = me();
    m.target = target;
    m.revives = revives;
    send(m);
}
