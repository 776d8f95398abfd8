#include "Classes/Net/NetCenter/DefenceMessages.h"

#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/base/NetHooks.h"

void ResquestInstanceInfo(uint16_t battle, bool continued) {
    auto m = request<MSG_REQUEST_INSTANCE>(1830);
    m.battle = battle;
    m.continued = continued;
    send(m);
}

bool RequestInstanceStart(uint16_t battle) {
    auto m = request<MSG_REQUEST_INSTANCE>(1852);
    m.battle = battle;
    return sendAnyway(m);
}

void RequestInstanceReward(uint8_t box) {
    struct MSG_REQUEST_INSTANCE_REWARD {
        Head<MSG_REQUEST_INSTANCE_REWARD, 1835> head;
        uint32_t sequence;
        uint8_t box, spare[3];
    };
    auto m = request<MSG_REQUEST_INSTANCE_REWARD>();
    m.box = box;
    sendOnce(m);
}

void RequestInstanceRank(uint8_t type, uint16_t battle) {
    auto m = request<MSG_REQUEST_INSTANCE_RANK>();
    m.userId = me();
    m.sequenceAgain = m.sequence;
    m.battle = battle;
    m.type = type;
    send(m);
}

void RequestInstanceClean(uint16_t battle, const std::vector<int32_t>& heroes) {
    auto m = request<MSG_REQUEST_INSTANCE_CLEAN>();
    m.battle = battle;
    for (int32_t hero : heroes)
        if (m.count < std::size(m.heroes)) m.heroes[m.count++] = uint8_t(hero);
    sendAnyway(m, {.answer = 1855});
}
