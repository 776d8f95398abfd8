#include "Classes/Net/NetCenter/RacingMessages.h"

#include "Classes/Platform/base/NetHooks.h"

void RequestRacingInfo(E_RacingInfoMode mode) {
    auto m = request<MSG_REQUEST_RACINGINFO>();
    m.userId = me();
    m.mode = mode;
    send(m);
}

void RequestUpdateRacingHero(MSG_REQUEST_NEW_RACING_SAVE_DEFEND_LINEUP& lineup) {
    lineup.sequence = nextSequence();
    send(lineup);
}

void RequestRacingBattle(int64_t enemy) {
    auto m = request<MSG_REQUEST_NEW_RACING_BATTLE>();
    m.enemy = enemy;
    sendOnce(m, {.alone = true});
}

void RequestRacingStart() { send(request(1762)); }

void RequestRacingBattleEnd(E_RacingResult result) {
    auto m = request<MSG_REQUEST_NEW_RACING_BATTLE_END>();
    m.result = result;
    send(m);
}

void RequestFriendRacingEnd(int64_t enemy, E_FriendRacingResult result) {
    auto m = request<MSG_REQUEST_FRIENDRACINGEND>();
    m.userId = me();
    m.enemy = enemy;
    m.result = result;
    send(m);
}
