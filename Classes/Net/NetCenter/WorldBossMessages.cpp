#include "Classes/Net/NetCenter/WorldBossMessages.h"

#include "Classes/Data/GameStates.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/base/NetHooks.h"

namespace {

using ActivityRequest = MSG_REQUEST_WORLDBOSS_ACTIVITY;

void sendAbout(int activity, Number<ActivityRequest> id, int page = 0) {
    auto m = request<ActivityRequest>(id);
    m.user = me();
    m.activity = uint32_t(activity);
    m.page = page;
    send(m);
}

}  // namespace

void RequestWorldBossInfo() {
    auto m = request<MSG_REQUEST_WORLDBOSS_INFO>();
    m.flag = 1;
    send(m);
}

void RequestDealTrickEvent(WB_TrickKind kind, TrickChoice choice) {
    auto m = request<MSG_REQUEST_WORLDBOSS_DEALTRICKEVENT>();
    m.choice = choice;
    m.kind = kind;
    sendAnyway(m);
}

void RequestWorldBossBuildingPosInfo(const std::vector<WBBuildingPosInfo>& buildings) {
    constexpr size_t perPart = MSG_REQUEST_WORLDBOSS_BUILDINGPOSINFO::MostBuildings;
    for (size_t begin = 0; begin < buildings.size(); begin += perPart) {
        auto m = request<MSG_REQUEST_WORLDBOSS_BUILDINGPOSINFO>();
        m.user = me();
        m.part = uint8_t(begin / perPart + 1);
        m.parts = uint8_t((buildings.size() + perPart - 1) / perPart);
        m.count = uint16_t(std::min(perPart, buildings.size() - begin));
        std::copy_n(buildings.begin() + ptrdiff_t(begin), m.count, m.buildings);
        send(m);
    }
}

void RequestWorldBossBuildingBindHero(const std::vector<WBBuildingBindHero>& buildings) {
    auto m = request<MSG_REQUEST_WORLDBOSS_BUILDINGBINDHERO>();
    m.count = uint8_t(std::min(buildings.size(), std::size(m.buildings)));
    std::copy_n(buildings.begin(), m.count, m.buildings);
    send(m);
}

void RequestWorldBossLegionStart(WB_LegionKind kind, const std::vector<int32_t>& heroes) {
    RequestProtectorLineup(StateWorldBossLegion, heroes);
    auto m = request<MSG_REQUEST_WORLDBOSS_LEGIONSTART>();
    m.kind = kind;
    send(m);
}

void RequestWorldBossLegionAttackHP(int64_t damage) {
    auto m = request<MSG_REQUEST_WORLDBOSS_LEGIONATTACKHP>();
    m.user = me();
    m.damage = damage;
    m.kind = LegionDefence;  // the damage to the leader has a request of its own
    send(m);
}

void RequestDonateres(WB_Resource resource, uint32_t amount) {
    auto m = request<MSG_REQUEST_WORLDBOSS_DONATERES>();
    m.resource = resource;
    m.amount = amount;
    sendOnce(m);
}

void RequestWorldBossRank(int activity, int page) { sendAbout(activity, ActivityRequest::Ranking, page); }

void RequestWorldGainReward(int activity) { sendAbout(activity, ActivityRequest::TakeReward); }
