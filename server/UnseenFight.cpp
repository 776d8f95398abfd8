#include "server/UnseenFight.h"

#include "Classes/Battle/GameBattles.h"
#include "Classes/Battle/GameInstanceManager.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Battle/kernel/AStarWalk.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/scene/map/SceneMap.h"
#include "server/Heroes.h"

namespace sample {

namespace {

enum : int64_t { Defenders = 1, Attackers, Helpers };  // owners of the heroes and guardians

struct Umpire : BattleOwner {
    void BattleLosingHero(E_Game_Camp_State camp, uint16_t id) override {
        if (camp == CampDefender) fallen.insert(id);
    }
    std::set<int32_t> fallen;  // ids of dead defenders
};

}  // namespace

UnseenFight::End UnseenFight::play() const {
    constexpr int framesASecond = battle::FramesASecond;
    AStarWalk walk;
    Umpire umpire;
    SceneBattleProcessor battle(gameTables(), walk, &umpire);
    SceneBattleInterface sides(battle);
    const CBaseAreaInfo* ground = SceneMap::Instance()->GetAreaInfo(map);
    if (!ground) return {};
    battle.SetRandomSeed(seed);
    battle.InitRegionInfo(*ground);
    std::vector<OwnedHero> made;  // owns the heroes until the end of the battle
    const auto enter = [&](const Side& side, E_Game_Camp_State camp, int64_t owner) {
        std::vector<const ::Hero*> heroes;
        sides.ReSetTeamId(owner);
        for (const HeroSpec& spec : side(battle.region.stage)) {
            const OwnedHero& hero = made.emplace_back(spec.make());
            if (!hero) continue;
            heroes.push_back(hero.get());
            const battle::Point at{float(spec.x), float(spec.y)};
            if (camp == CampAttacker) {
                sides.PushAttackerHero(*hero, at, owner == Attackers ? attackersLook : othersLook);
            } else if (CBaseSoldier* unit = sides.PushDefenderHeroWithPos(*hero, at, othersLook)) {
                if (hp) DungePlayer::presetHP(unit, hp, maxHP);
                sides.Strengthen(*unit, defendersHP, defendersAttack);
            }
        }
        sides.PushProtector(GameInstanceManager::GetProtectorData(heroes), camp, owner);
    };
    enter(defenders, CampDefender, Defenders);
    if (helpers) enter(helpers, CampAttacker, Helpers);
    enter(attackers, CampAttacker, Attackers);
    battle.StartBattle(mode);
    bool attackersStand = false, defendersStand = false;
    int lasted = 0;  // frames
    int32_t damage = 0;
    while (!battle.IsEnd() && battle.GetCurrFPS() < seconds * framesASecond) {
        battle.Run();
        if (battle.IsEnd()) break;  // its units are deleted by now, so the values of the previous frame count
        const auto& foes = battle.policy.sides[CampDefender].heroes;
        const int32_t hpLeft = foes.empty() ? 0 : foes.front()->hp;
        damage = std::max(damage, hp - hpLeft);
        attackersStand = battle.policy.GetObjectNum(CampAttacker);
        defendersStand = battle.policy.GetObjectNum(CampDefender);
        lasted = battle.GetCurrFPS();
    }
    if (!battle.IsEnd()) battle.EndBattle();
    // A side has won if only it still has heroes.
    return {.winner = int(attackersStand) - int(defendersStand),
            .seconds = float(lasted) / framesASecond,
            .fallen = umpire.fallen,
            .damage = damage};
}

}  // namespace sample
