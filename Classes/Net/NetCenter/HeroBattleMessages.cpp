#include "Classes/Net/NetCenter/HeroBattleMessages.h"

#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/base/NetHooks.h"

bool RequestStartHeroBattle(uint16_t level, uint16_t hero) {
    auto m = request<MSG_REQUEST_HERO_INVADE_START>();
    m.level = level;
    m.hero = hero;
    return sendAnyway(m);
}

void RequestHeroBattleHero() { send(request(1846)); }

void RequestHeroBattleRank(uint16_t hero, uint16_t level) {
    auto m = request<MSG_REQUEST_HERO_INVADE_RANK>();
    m.userId = me();
    m.level = level;
    m.hero = hero;
    send(m);
}

void RequestHeroInvadeRefresh(bool paid, bool hard) {
    auto m = request<MSG_REQUEST_HERO_INVADE_REFRESH>();
    m.paid = paid;
    m.hard = hard;
    sendAnyway(m);
}
