#include "server/UnseenRace.h"

#include "Classes/Battle/GameBattles.h"
#include "Classes/Battle/GameInstanceManager.h"
#include "Classes/Battle/HeroRecords.h"
#include "Classes/Battle/SceneArenaRoad.h"
#include "Classes/Battle/kernel/AStarWalk.h"
#include "Classes/Battle/video/BattleRecorder.h"
#include "Classes/Battle/video/VideoFileManager.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Object/HeroSpec.h"
#include "Classes/Logic/scene/map/SceneMap.h"

namespace sample {

namespace {

constexpr int Ground = 6, LastFrame = 180 * 30;

struct Judge : ArenaOwner {
    E_Game_Camp_State winner = CampDefender;
    void ArenaBattleEnd(E_Game_Camp_State side) override { winner = side; }
};

// Heroes, the guardian who comes with them, and the house behind them. The heroes are the caller's to release.
void enter(SceneArenaProcessor& arena, AStarWalk& walk, const std::vector<Racer>& racers,
           E_Game_Camp_State camp, std::vector<::Hero*>& made) {
    SceneMap* map = SceneMap::Instance();
    constexpr uint8_t right = 6, left = 2;
    const int side = 1 - camp;
    std::vector<const ::Hero*> heroes;
    for (const auto& [own, slot] : racers) {
        const CBaseArenaCellInfo* cell = map->GetArenaCell(Ground, side, slot);
        ::Hero* hero = HeroSpec{.kind = own->kind,
                                .id = own->id,
                                .exp = own->exp,
                                .skillExp = own->skillExp,
                                .talent = own->talent,
                                .peakLevel = own->peakLevel}
                           .make();
        if (!hero) continue;
        made.push_back(hero);
        CBaseSoldier* unit = cell ? arena.PushHero(heroData(*hero, side), camp, hero) : nullptr;
        if (!unit) continue;
        heroes.push_back(hero);
        unit->slot = slot;
        unit->direction = camp == CampAttacker ? right : left;
        unit->setPosition(arena.region.stage.GetRandomPositionByCell(cell->x + walk.randGet(cell->w),
                                                                     cell->y + walk.randGet(cell->w)));
    }
    if (const ProtectorData guardian = GameInstanceManager::GetProtectorData(heroes))
        if (CBaseSoldier* unit = arena.PushProtector(guardian.record(side), camp))
            unit->manaDivisor = guardian.manaDivisor;
    if (const CBaseArenaBuildInfo* house = map->GetArenaBuildInfo(Ground, side))
        arena.PushBuilding({.id = uint16_t(camp),
                            .x = house->x,
                            .y = house->y,
                            .level = uint8_t(std::max(house->level - 1, 0)),
                            .staticId = house->NodeId},
                           camp);
}

}  // namespace

UnseenRace race(const std::vector<Racer>& attackers, const std::vector<Racer>& defenders, uint32_t seed) {
    Judge judge;
    AStarWalk walk;
    SceneArenaProcessor arena(gameTables(), walk, &judge);
    const video::Head head{.kind = video::Head::OfArena, .form = video::Head::Raw};
    std::string record(reinterpret_cast<const char*>(&head), sizeof head);
    BattleRecorder recorder(arena, &record);
    arena.views.add(&recorder);
    arena.SetRandomSeed(seed);
    if (const CBaseAreaInfo* ground = SceneMap::Instance()->GetAreaInfo(Ground))
        arena.InitRegionInfo(*ground);

    std::vector<::Hero*> made;
    enter(arena, walk, defenders, CampDefender, made);
    enter(arena, walk, attackers, CampAttacker, made);
    arena.StartBattle(SceneArenaRoad::Instance()->roads());
    while (!arena.IsEnd() && arena.GetCurrFPS() < LastFrame) arena.Run();
    if (!arena.IsEnd()) arena.EndBattle(true);
    for (::Hero* hero : made) GameObjectManager::Instance()->DestoryObject(hero);
    return {judge.winner == CampAttacker, VideoFileManager::packVideo(record)};
}

}  // namespace sample
