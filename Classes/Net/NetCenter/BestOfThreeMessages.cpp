#include "Classes/Net/NetCenter/BestOfThreeMessages.h"

#include "Classes/Platform/base/NetHooks.h"

namespace {

MSG_REQUEST_BEST3_USER asked(uint16_t id, int64_t by) {
    auto m = request<MSG_REQUEST_BEST3_USER>(id);
    m.userId = by;
    return m;
}

}  // namespace

void RequestBest3Info() { send(asked(2803, me())); }
void RequestBest3GetLineup() { send(asked(2805, me())); }
void RequestBest3Refresh() { send(asked(2811, 0)); }
void RequestBest3Reward() { sendOnce(asked(2823, me())); }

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

void RequestBest3Battle(int64_t opponent, const Best3Lineups& lineups) {
    auto m = request<MSG_REQUEST_BEST3_BATTLE>();
    m.userId = me();
    m.opponent = opponent;
    m.lineups = lineups;
    send(m);
}
