#include "server/UnseenFight.h"

#include "Classes/Battle/GameBattles.h"
#include "Classes/Battle/GameInstanceManager.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Battle/kernel/AStarWalk.h"
#include "Classes/Logic/scene/map/SceneMap.h"
#include "server/Heroes.h"

namespace sample {

UnseenFight::End UnseenFight::play() const {
    constexpr int right = 6, left = 2, frames = 30;
    AStarWalk walk;
    SceneBattleProcessor battle(gameTables(), walk);
    SceneBattleInterface sides(battle);
    const CBaseAreaInfo* ground = SceneMap::Instance()->GetAreaInfo(map);
    if (!ground) return {};
    battle.SetRandomSeed(seed);
    battle.InitRegionInfo(*ground);
    std::vector<Fighting> made;
    const auto enter = [&](const Side& side, E_Game_Camp_State camp, int64_t owner) {
        std::vector<const ::Hero*> heroes;
        sides.ReSetTeamId(owner);
        for (const HeroSpec& spec : side(battle.region.stage)) {
            const Fighting& hero = made.emplace_back(spec.make());
            if (!hero) continue;
            heroes.push_back(hero.get());
            const battle::Point at{float(spec.x), float(spec.y)};
            if (camp == CampAttacker)
                sides.PushAttackerHero(*hero, at, right);
            else
                sides.PushDefenderHeroWithPos(*hero, at, left);
        }
        sides.PushProtector(GameInstanceManager::GetProtectorData(heroes), camp, owner);
    };
    enter(defenders, CampDefender, 1);
    enter(attackers, CampAttacker, 2);
    battle.StartBattle(mode);
    int standing = 0, others = 0, lasted = 0;
    while (!battle.IsEnd() && battle.GetCurrFPS() < seconds * frames) {
        battle.Run();
        if (battle.IsEnd()) break;
        standing = battle.policy.GetObjectNum(CampAttacker);
        others = battle.policy.GetObjectNum(CampDefender);
        lasted = battle.GetCurrFPS();
    }
    if (!battle.IsEnd()) battle.EndBattle();
    return {standing && others ? 0 : (standing > 0) - (others > 0), !others, float(lasted) / frames};
}

}  // namespace sample
