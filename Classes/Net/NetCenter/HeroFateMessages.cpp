#include "Classes/Net/NetCenter/HeroFateMessages.h"

#include "Classes/Net/HeroFateRecords.h"

void RequestHeroFateActivate(uint16_t hero) {
    auto m = request<MSG_REQUEST_HEROFATE_UPGRADE>();
    m.hero = hero;
    send(m);
}

void RequestHeroFateUpgrade(uint16_t hero, HeroFateHelp help, bool credits) {
    auto m = request<MSG_REQUEST_HEROFATE_UPGRADE>();
    m.hero = hero;
    m.upgrade = 1;
    m.substitutes = help.substitutes;
    m.cards = help.cards;
    m.credits = credits;
    send(m);
}

void RequestHeroFateMapReward(uint8_t map) { send(request(3626, int32_t(map))); }
