#include "Classes/Net/NetCenter/UnchartedMessages.h"

#include "Classes/Platform/base/NetHooks.h"

namespace {

// Returns a request with the player's id.
template <class Record>
Record requestOfPlayer() {
    auto m = request<Record>();
    m.user = me();
    return m;
}

}  // namespace

void RequestUnchartedInfo() { send(requestOfPlayer<MSG_REQUEST_UNCHARTED_INFO>()); }
void RequestUnchartedSeasonReward() { sendOnce(requestOfPlayer<MSG_REQUEST_UNCHARTED_SEASON_REWARD>()); }

void RequestUnchartedMove(int cell, int steps) {
    auto m = requestOfPlayer<MSG_REQUEST_UNCHARTED_MOVE>();
    m.kind = UnchartedWalks;
    m.cell = uint8_t(cell);
    m.steps = uint16_t(steps);
    send(m);
}

void RequestUnchartedRefresh(UnchartedMove kind) {
    auto m = requestOfPlayer<MSG_REQUEST_UNCHARTED_MOVE>();
    m.kind = kind;
    send(m);
}

void RequestUnchartedMonsterLineup(int cell) {
    auto m = requestOfPlayer<MSG_REQUEST_UNCHARTED_MONSTER_LINEUP>();
    m.cell = uint8_t(cell);
    send(m);
}

void RequestUnchartedBattle(int cell, uint8_t kind) {
    auto m = request<MSG_REQUEST_UNCHARTED_BATTLE>();
    m.cell = uint8_t(cell);
    m.kind = kind;
    send(m);
}
