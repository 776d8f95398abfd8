#include "server/UnseenRace.h"

#include "Classes/Battle/GameBattles.h"
#include "Classes/Battle/SceneArenaInterface.h"
#include "Classes/Battle/kernel/AStarWalk.h"
#include "Classes/Battle/video/BattleRecorder.h"
#include "Classes/Battle/video/VideoFileManager.h"
#include "Classes/Logic/Object/GameObjectManager.h"

namespace sample {

namespace {

// Stores the winner when the race ends.
struct Judge : ArenaOwner {
    E_Game_Camp_State winner = CampDefender;
    void ArenaBattleEnd(E_Game_Camp_State side) override { winner = side; }
};

}  // namespace

UnseenRace race(const RaceSide& attackers, const RaceSide& defenders, uint32_t seed) {
    constexpr int lastFrame = 200 * battle::FramesASecond;  // in games a race takes 180 seconds at most
    constexpr int64_t somebody = 1;  // the owner of the attackers, which doesn't matter here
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
    constexpr bool reportsToJudge = true;
    if (!arena.IsEnd()) arena.EndBattle(reportsToJudge);
    for (::Hero* hero : made) {
        GameObjectManager::Instance()->DestoryObject(hero->companion);
        GameObjectManager::Instance()->DestoryObject(hero);
    }
    return {.attackerWon = judge.winner == CampAttacker, .video = VideoFileManager::packVideo(record)};
}

}  // namespace sample
