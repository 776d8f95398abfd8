#include "Classes/Net/NetCenter/ChampionshipMessages.h"

#include "Classes/Platform/base/NetHooks.h"

namespace {

MSG_REQUEST_HERO_CHAMPIONSHIP_USER ownRequest(uint16_t id) {
    auto m = request<MSG_REQUEST_HERO_CHAMPIONSHIP_USER>(id);
    m.user = me();
    return m;
}

}  // namespace

void RequestHeroChampionshipInfo() { send(ownRequest(3650)); }
void RequestHeroChampionshipReward() { sendOnce(ownRequest(3656)); }

void RequestHeroChampionshipBattle(const HeroChampionshipUserInfo& user) {
    auto m = request<MSG_REQUEST_HERO_CHAMPIONSHIP_BATTLE>();
    m.user = user;
    send(m);
}

void RequestHeroChampionshipCancelMatch() {
    auto m = request<MSG_REQUEST_HERO_CHAMPIONSHIP_BATTLE>();
    m.cancels = 1;
    send(m);
}

void RequestHeroChampionshipBuyNum(uint8_t kind) {
    auto m = request<MSG_REQUEST_HERO_CHAMPIONSHIP_BUY_NUM>();
    m.kind = kind;
    sendOnce(m);
}

void RequestHeroChampionshipUserRankInfo(int ranking, int page) {
    auto m = request<MSG_REQUEST_CHAMPIONSHIP_RANKINFO>();
    m.user = me();
    m.ranking = ranking;
    m.page = page;
    send(m);
}
