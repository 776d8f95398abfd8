// Fights battles by the requests that a player's game would send.
#pragma once

#include "Classes/Battle/kernel/AStarWalk.h"
#include "Classes/Battle/kernel/SceneStage.h"
#include "Classes/Logic/scene/map/MapManager.h"
#include "Classes/Logic/scene/map/SceneMap.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "server/Barracks.h"
#include "server/Raid.h"
#include "tests/support/Requests.h"

namespace sample {

// The operation by which a game reports that a hero lands on this cell of the town.
inline MSG_REQUEST_CLIENT_OPERATION landing(uint8_t hero, int x, int y) {
    SceneStage hill(*AStarWalk::Instance());
    hill.SetAreaInfo(*SceneMap::Instance()->GetAreaInfo(MapManager::GetInstance()->mapOfSkin(-1)));
    const battle::Point at = hill.GetMapPositionByCell(x, y, true);
    MSG_REQUEST_CLIENT_OPERATION batch{.frameCount = 1, .count = 1};
    batch.operations[0] = {
        .value = hero, .x = uint16_t(at.x), .y = uint16_t(at.y), .kind = ClientOperation::HeroDeployed};
    return batch;
}

// Fights with all soldiers of a player, and with his heroes on porches. `ask` sends a request of his, `wait`
// lets seconds pass.
void attackWithAll(Account& me, auto ask, auto wait) {
    constexpr int battleSeconds = 180, framesASecond = 30, secondsABatch = 2;
    constexpr int anyCoat = -1;
    AStarWalk walk;
    SceneStage ground(walk);
    ground.SetAreaInfo(*SceneMap::Instance()->GetAreaInfo(
        me.get<Raid>().dungeon >= 0 ? Maps::FogRoad : MapManager::GetInstance()->mapOfSkin(anyCoat)));
    MSG_REQUEST_CLIENT_OPERATION batch{};
    // Sends the operations that are collected in `batch`, and the frames that have passed.
    const auto tell = [&](int frames) {
        batch.frameCount = uint8_t(frames);
        ask(batch);
        batch = {};
    };
    auto land = [&, place = 0](ClientOperation::Kind kind, uint16_t who) mutable {
        constexpr int abreast = 48, first = 16, depth = 4;
        const battle::Point at =
            ground.GetMapPositionByCell(depth + place / abreast, first + place % abreast, true);
        ++place;
        batch.operations[batch.count++] = {
            .value = who, .x = uint16_t(at.x), .y = uint16_t(at.y), .kind = kind};
        if (batch.count == std::size(batch.operations)) tell(0);
    };
    ask(request(Requests::StartBattle));
    for (uint8_t hero : porchHeroes(me)) land(ClientOperation::HeroDeployed, hero);
    const auto yards = me.get<Barracks>().soldiers;
    for (const auto& [yard, soldiers] : yards)
        for (auto [soldier, count] : soldiers)
            for (int i = 0; i < count; ++i) land(ClientOperation::SoldierDeployed, soldier);
    for (int second = 0; second < battleSeconds; second += secondsABatch) {
        wait(secondsABatch);
        tell(secondsABatch * framesASecond);
    }
}

}  // namespace sample
