#include "server/UnseenRace.h"

#include "Classes/Battle/GameBattles.h"
#include "Classes/Battle/SceneArenaInterface.h"
#include "Classes/Battle/kernel/AStarWalk.h"
#include "Classes/Battle/video/BattleRecorder.h"
#include "Classes/Battle/video/VideoFileManager.h"
#include "Classes/Logic/Object/GameObjectManager.h"

namespace sample {

namespace {

struct Judge : ArenaOwner {
    E_Game_Camp_State winner = CampDefender;
    void ArenaBattleEnd(E_Game_Camp_State side) override { winner = side; }
};

}  // namespace

UnseenRace race(const RaceSide& attackers, const RaceSide& defenders, uint32_t seed) {
    constexpr int lastFrame = 200 * 30;  // later than in any game
    constexpr int64_t somebody = 1;
    Judge judge;
    AStarWalk walk;
    SceneArenaProcessor arena(gameTables(), walk, &judge);
    SceneArenaInterface sides(arena);
    const video::Head head{.kind = video::Head::OfArena, .form = video::Head::Raw};
    std::string record(reinterpret_cast<const char*>(&head), sizeof head);
    BattleRecorder recorder(arena, &record);
    arena.views.add(&recorder);
    arena.SetRandomSeed(seed);

    std::vector<::Hero*> made;
    for (const auto& [side, camp] : {std::pair(&attackers, CampAttacker), {&defenders, CampDefender}})
        for (const Racer& racer : side->racers)
            if (::Hero* hero = racer.hero.make()) {
                made.push_back(hero);
                sides.add(camp, *hero, racer.cell, racer.at);
            }
    sides.SetNobilityPower(attackers.power, defenders.power);
    sides.StartBattle(somebody);
    while (!arena.IsEnd() && arena.GetCurrFPS() < lastFrame) arena.Run();
    if (!arena.IsEnd()) arena.EndBattle(true);
    for (::Hero* hero : made) {
        GameObjectManager::Instance()->DestoryObject(hero->companion);
        GameObjectManager::Instance()->DestoryObject(hero);
    }
    return {judge.winner == CampAttacker, VideoFileManager::packVideo(record)};
}

}  // namespace sample
