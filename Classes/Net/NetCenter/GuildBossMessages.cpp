#include "Classes/Net/NetCenter/GuildBossMessages.h"

#include "Classes/Data/GameStates.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Platform/base/NetHooks.h"

void RequestConsortiaBossInfo() { send(request<MSG_REQUEST_GUILDBOSS>(2302)); }

void RequestOpenConsortiaBoss(int32_t boss) {
    auto m = request<MSG_REQUEST_OPENCONSORTIABOSS>();
    m.boss = boss;
    sendOnce(m, {.answer = numberOf<MSG_CENTERSERVER_OPENCONSORTIABOSS>});
}

void RequestConsortiaBossSetTime(uint8_t boss, bool set, uint8_t slot) {
    auto m = request<MSG_REQUEST_CONSORTIABOSSSETTIME>();
    m.userId = me();
    m.boss = boss;
    m.slot = slot;
    m.set = set;
    sendOnce(m);
}

// The server needs the heroes before the request for the battle.
void RequestEnterConsortiaBoss(bool paid, const std::vector<int32_t>& heroes) {
    RequestProtectorLineup(StateGuildBoss, heroes);
    send(request<MSG_REQUEST_GUILDBOSS>(paid ? 2296 : 2286));
}
