#include "Classes/Logic/HeroBattle/HeroBattle.h"

#include <algorithm>

#include "Classes/Data/ModeTables.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"

PerAccount<HeroBattle> playerHeroBattle{PlayerHub::Clear::HeroBattle};

void HeroBattle::clear(bool) {
    *this = {};
    GetMainPlayer()->heroBattleAttempts = 0;
}

void HeroBattle::tick(float seconds) {
    for (float* time : {&nextAttempt, &nextRefresh}) *time = std::max(*time - seconds, 0.f);
}

int HeroBattle::levels() { return int(defenceTables().heroBattles().size()); }

std::vector<uint16_t> HeroBattle::roster(bool hard) {
    // The invaders of these two levels are listed for all levels of their page.
    constexpr uint16_t normalLevel = 1, hardLevel = 20;
    std::vector<uint16_t> heroes;
    if (const T_HeroBattleInfo* row = defenceTables().heroBattles().find(hard ? hardLevel : normalLevel))
        for (const T_HeroBattleSubInfo& invasion : row->invasions) heroes.push_back(uint16_t(invasion.Id));
    return heroes;
}

void HeroBattle::PushHeroInvade(const HeroInvadeData& offer) {
    if (m_offers.size() == Offers) m_offers.clear();
    m_offers.push_back(offer);
}

void HeroBattle::RespHeroBattleInfo(const MSG_RESP_HERO_INVADE_INFO& info, bool refreshing) {
    GetMainPlayer()->heroBattleAttempts = info.attempts;
    if (!refreshing) nextAttempt = float(info.seconds);
    cleared = info.cleared;
    freeRefreshes = info.refreshes;
    nextRefresh = float(info.refreshSeconds);
    m_offers.assign(std::begin(info.offers), std::end(info.offers));
}

int HeroBattle::placeOf(uint16_t id, bool hard) const {
    const HeroInvadeData* three = offer(hard);
    if (!three) return -1;
    const uint16_t* found = std::find(std::begin(three->heroes), std::end(three->heroes), id);
    return found == std::end(three->heroes) ? -1 : int(found - three->heroes);
}

bool HeroBattle::waits(uint16_t id, bool hard) const {
    const int place = placeOf(id, hard);
    return place >= 0 && !offer(hard)->beaten[place];
}

bool HeroBattle::isBeaten(uint16_t id, bool hard) const {
    const int place = placeOf(id, hard);
    return place >= 0 && offer(hard)->beaten[place];
}
