// All whom a player has land before the town to which he has set out, as his game tells it, and fight there for as long
// as a fight lasts.
#pragma once

#include "Classes/Net/NetCenter/BattleMessages.h"
#include "server/Barracks.h"
#include "server/Raid.h"

namespace sample {

// `ask` takes a request of his, `wait` lets seconds go by.
void storm(Account& me, auto ask, auto wait) {
    constexpr int seconds = 180, aSecond = 30, atOnce = 2;
    constexpr uint16_t meadowX = 2880, meadowY = 3496;  // at the edge of the hill
    MSG_REQUEST_CLIENT_OPERATION batch{};
    const auto tell = [&](int frames) {
        batch.frameCount = uint8_t(frames);
        ask(batch);
        batch = {};
    };
    const auto land = [&](ClientOperation::Kind kind, uint16_t who) {
        batch.operations[batch.count++] = {who, meadowX, meadowY, kind, 0};
        if (batch.count == std::size(batch.operations)) tell(0);
    };
    ask(request(2009));
    for (uint8_t hero : onPorches(me)) land(ClientOperation::HeroDeployed, hero);
    const auto yards = me.get<Barracks>().soldiers;
    for (const auto& [yard, soldiers] : yards)
        for (auto [soldier, count] : soldiers)
            for (int i = 0; i < count; ++i) land(ClientOperation::SoldierDeployed, soldier);
    for (int second = 0; second < seconds; second += atOnce) {
        wait(atOnce);
        tell(atOnce * aSecond);
    }
}

}  // namespace sample
