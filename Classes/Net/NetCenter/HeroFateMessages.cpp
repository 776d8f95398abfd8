#include "Classes/Net/NetCenter/HeroFateMessages.h"

#include "Classes/Net/HeroFateRecords.h"

bool RequestHeroFateActivate(uint16_t hero) {
    auto m = request<MSG_REQUEST_HEROFATE_UPGRADE>();
    m.hero = hero;
    return send(m);
}

bool RequestHeroFateUpgrade(uint16_t hero, HeroFateHelp help, bool credits) {
    auto m = request<MSG_REQUEST_HEROFATE_UPGRADE>();
    m.hero = hero;
    m.upgrade = 1;
    m.substitutes = help.substitutes;
    m.cards = help.cards;
    m.credits = credits;
    return send(m);
}

bool RequestHeroFateMapReward(uint8_t map) { return send(request(3626, int32_t(map))); }
