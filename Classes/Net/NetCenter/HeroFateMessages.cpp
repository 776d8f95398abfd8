#include "Classes/Net/NetCenter/HeroFateMessages.h"

#include "Classes/Net/HeroFateRecords.h"

bool RequestHeroFateActivate(uint16_t hero) {
    auto m = request<MSG_REQUEST_HEROFATE_UPGRADE>();
    m.hero = hero;
    return sendOnce(m);
}

bool RequestHeroFateUpgrade(uint16_t hero, HeroFateHelp help, bool withSparks) {
    auto m = request<MSG_REQUEST_HEROFATE_UPGRADE>();
    m.hero = hero;
    m.upgrade = 1;
    m.substitutes = help.substitutes;
    m.cards = help.cards;
    m.credits = withSparks;
    return sendOnce(m);
}

bool RequestHeroFateMapReward(uint8_t map) { return sendOnce(request(3626, int32_t(map))); }
