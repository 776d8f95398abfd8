#include "Classes/Net/NetCenter/BestOfThreeMessages.h"

#include "Classes/Platform/base/NetHooks.h"

namespace {

MSG_REQUEST_BEST3_USER ownRequest(uint16_t id) {
    auto m = request<MSG_REQUEST_BEST3_USER>(id);
    m.userId = me();
    return m;
}

}  // namespace

void RequestBest3Info() { send(ownRequest(2803)); }
void RequestBest3GetLineup() { send(ownRequest(2805)); }
void RequestBest3Refresh() { send(request<MSG_REQUEST_BEST3_USER>(2811)); }
void RequestBest3Reward() { sendOnce(ownRequest(2823)); }

void RequestBest3SetLineup(const Best3Lineups& lineups) {
    auto m = request<MSG_REQUEST_BEST3_SET_LINEUP>();
    m.lineups = lineups;
    send(m);
}

void RequestBest3OpponentLineup(int64_t opponent) {
    auto m = request<MSG_REQUEST_BEST3_OPPONENT_LINEUP>();
    m.userId = me();
    m.opponent = opponent;
    send(m);
}

void RequestBest3Ranking(uint32_t page) {
    auto m = request<MSG_REQUEST_BEST3_RANKING>();
    m.page = page;
    send(m);
}

void RequestBest3Battle(int64_t opponent, const Best3Lineups& byRound) {
    auto m = request<MSG_REQUEST_BEST3_BATTLE>();
    m.userId = me();
    m.opponent = opponent;
    m.lineups = byRound;
    send(m);
}
