#include "Classes/Net/NetCenter/CampMessages.h"

namespace {

struct MSG_REQUEST_CAMPBOSS {  // 1863: requests the season; 1865: takes the reward for the last season
    Head<MSG_REQUEST_CAMPBOSS, 1863, 1865> head;
    uint32_t sequence;
    int64_t spare;
};
static_assert(sizeof(MSG_REQUEST_CAMPBOSS) == 16);

}  // namespace

void RequestCampDungeonInfo(uint16_t floor) { send(request(1816, int32_t(floor))); }
// `alone`: while a request waits for its answer, requests with another card aren't sent either, since the
// gifts can be taken once a day.
void RequestCampDungeonDayReward(int32_t card) { sendOnce(request(1823, card), {.alone = true}); }
void RequestUpdateCampDungeon() { send(request(1826)); }
void RequestCampBossSeasonInfo() { send(request<MSG_REQUEST_CAMPBOSS>(1863)); }
void RequestCampBossRankReward() { sendOnce(request<MSG_REQUEST_CAMPBOSS>(1865)); }
void RequestCampBossBattle() { send(request(1870)); }

void RequestCampBossBuyInfo(uint32_t buff, CampBossPurchase kind) {
    auto m = request<MSG_REQUEST_CAMPBOSSBUYINFO>();
    m.id = buff;
    m.kind = kind;
    sendOnce(m);
}

void RequestAttackCampBossHp(int64_t damage, int32_t boss) {
    auto m = request<MSG_REQUEST_ATTACKCAMPBOSSHP>();
    m.damage = damage;
    m.boss = boss;
    send(m);
}
