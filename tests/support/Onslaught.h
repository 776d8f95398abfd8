// Fights battles by the requests that a player's game would send.
#pragma once

#include "Classes/Battle/kernel/AStarWalk.h"
#include "Classes/Battle/kernel/BattleMath.h"
#include "Classes/Battle/kernel/SceneStage.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Logic/scene/map/SceneMap.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "server/Barracks.h"
#include "server/Raid.h"
#include "tests/support/Requests.h"

namespace sample {

// The operation by which a game reports that a unit lands on this cell of a map: a hero by his id, or a
// soldier of this kind.
inline ClientOperation landingOf(ClientOperation::Kind kind, uint16_t unit, int map, int x, int y) {
    SceneStage stage(*AStarWalk::Instance());
    stage.SetAreaInfo(*SceneMap::Instance()->GetAreaInfo(map));
    const battle::Point at = stage.GetMapPositionByCell(x, y, SceneStage::Centre);
    return {.value = unit, .x = uint16_t(at.x), .y = uint16_t(at.y), .kind = kind};
}

// The message in which a game reports that a hero lands on this cell of a town.
inline MSG_REQUEST_CLIENT_OPERATION landing(uint8_t hero, int x, int y) {
    return {.frameCount = 1,
            .count = 1,
            .operations = {landingOf(ClientOperation::HeroDeployed, hero, Maps::HomeHill, x, y)}};
}

// Attacks the enemy that the player has chosen, with all his soldiers, and with his heroes on porches. The
// end isn't reported. `ask` sends a request of the player's game, `wait` lets seconds pass.
void attackWithAll(Account& me, auto ask, auto wait) {
    MSG_REQUEST_CLIENT_OPERATION batch{};
    // Sends the operations that are collected in `batch`, and the number of frames that have passed.
    const auto sendBatch = [&](int frames) {
        batch.frameCount = uint8_t(frames);
        ask(batch);
        batch = {};
    };
    // All units land before the first frame, in rows at the edge of the map.
    const int map = me.get<Raid>().dungeon >= 0 ? Maps::FogRoad : Maps::HomeHill;
    int landed = 0;
    const auto land = [&](ClientOperation::Kind kind, uint16_t unit) {
        constexpr int firstX = 4, firstY = 16, unitsInRow = 48;
        const int x = firstX + landed / unitsInRow, y = firstY + landed % unitsInRow;
        ++landed;
        batch.operations[batch.count++] = landingOf(kind, unit, map, x, y);
        if (batch.count == std::size(batch.operations)) sendBatch(0);
    };
    ask(request(Requests::StartBattle));
    for (uint8_t hero : porchHeroes(me)) land(ClientOperation::HeroDeployed, hero);
    const auto yards = me.get<Barracks>().soldiers;  // a copy, since `ask` may change the original
    for (const auto& [yard, soldiers] : yards)
        for (auto [soldier, count] : soldiers)
            for (int i = 0; i < count; ++i) land(ClientOperation::SoldierDeployed, soldier);

    constexpr int atOnce = 2;  // seconds
    for (int second = 0; second < RaidSeconds; second += atOnce) {
        wait(atOnce);
        sendBatch(atOnce * battle::FramesASecond);
    }
}

}  // namespace sample
