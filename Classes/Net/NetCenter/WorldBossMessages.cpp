#include "Classes/Net/NetCenter/WorldBossMessages.h"

#include "Classes/Data/GameStates.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Platform/base/NetHooks.h"

namespace {

void sendAbout(int activity, Number<MSG_REQUEST_WORLDBOSS_ACTIVITY> id, int page = 0) {
    auto m = request<MSG_REQUEST_WORLDBOSS_ACTIVITY>(id);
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
    sendOnce(m);
}

void RequestWorldBossBuildingPosInfo(const std::vector<WBBuildingPosInfo>& buildings) {
    constexpr size_t most = MSG_REQUEST_WORLDBOSS_BUILDINGPOSINFO::Most;
    for (size_t begin = 0; begin < buildings.size(); begin += most) {
        auto m = request<MSG_REQUEST_WORLDBOSS_BUILDINGPOSINFO>();
        m.user = me();
        m.part = uint8_t(begin / most + 1);
        m.parts = uint8_t((buildings.size() + most - 1) / most);
        m.count = uint16_t(std::min(most, buildings.size() - begin));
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
    m.kind = LegionDefence;
    send(m);
}

void RequestDonateres(int resource, uint32_t amount) {
    auto m = request<MSG_REQUEST_WORLDBOSS_DONATERES>();
    m.resource = uint8_t(resource);
    m.amount = amount;
    sendOnce(m);
}

void RequestWorldBossRank(int activity, int page) { sendAbout(activity, 3318, page); }
void RequestWorldGainReward(int activity) { sendAbout(activity, 3320); }
