#include "Classes/Battle/SceneBattleBridge.h"

#include "Classes/Battle/BattleNodes.h"
#include "Classes/Battle/GameInstanceManager.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/StaticDB_Uncharted.h"
#include "Classes/Logic/Object/GameState.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/scene/map/SceneMap.h"

using battle::Point;

namespace {
int mapOf(E_Game_State battle) { return gameState(battle).map; }
int sandTableMap() {
    return mapOf(gameState() == StateSandTablePlayer ? StateSandTablePlayer : StateSandTableMonster);
}
SceneBattleInterface* battles() { return SceneBattleInterface::Instance(); }
Point placeOf(const Hero& hero) { return {float(hero.GetX()), float(hero.GetY())}; }
}  // namespace

SceneBattleBridge* SceneBattleBridge::Instance() {
    static SceneBattleBridge bridge;
    return &bridge;
}

CBaseSoldier* SceneBattleBridge::push(int map, Hero& hero, E_Game_Camp_State camp, int facing) {
    BattleNodes::arrive(map, hero, placeOf(hero), facing);
    return camp == CampAttacker ? battles()->PushAttackerHero(hero, placeOf(hero), facing)
                                : battles()->PushDefenderHeroWithPos(hero, placeOf(hero), facing);
}

CBaseSoldier* SceneBattleBridge::PushSandTableDefendHero(Hero& hero) {
    return push(sandTableMap(), hero, CampDefender, Facing::DownRight);
}
CBaseSoldier* SceneBattleBridge::PushSandTableAttackHero(Hero& hero) {
    return push(sandTableMap(), hero, CampAttacker, Facing::UpLeft);
}
CBaseSoldier* SceneBattleBridge::PushSandTableBossAttackHero(Hero& hero, bool ofFriend) {
    return push(mapOf(StateSandTableBoss), hero, CampAttacker, ofFriend ? Facing::DownRight : Facing::UpLeft);
}
CBaseSoldier* SceneBattleBridge::PushSandTableBoss(Hero& hero) {
    return push(mapOf(StateSandTableBoss), hero, CampDefender, Facing::DownRight);
}
CBaseSoldier* SceneBattleBridge::PushBest3DefendHero(Hero& hero) {
    return push(mapOf(StateBestOfThree), hero, CampDefender, Facing::DownRight);
}
CBaseSoldier* SceneBattleBridge::PushBest3AttackHero(Hero& hero) {
    return push(mapOf(StateBestOfThree), hero, CampAttacker, Facing::UpLeft);
}
CBaseSoldier* SceneBattleBridge::PushUnchartedAttackHero(Hero& hero) {
    return push(mapOf(StateUnchartedMonster), hero, CampAttacker, Facing::UpLeft);
}

CBaseSoldier* SceneBattleBridge::PushTerritoryHero(Hero& hero, E_Game_Camp_State camp) {
    return push(BattleNodes::CurrentMap, hero, camp, camp == CampAttacker ? Facing::Right : Facing::Left);
}

CBaseSoldier* SceneBattleBridge::PushUnchartedDefendHero(Hero& hero, int level) {
    CBaseSoldier* unit = push(mapOf(StateUnchartedMonster), hero, CampDefender, Facing::DownRight);
    const UnchartedSettings* settings = StaticDB_Uncharted::Instance()->GetMightLim();
    // `step`: how much each level after the first adds, in 1/10,000 of the value.
    auto grown = [level](int32_t step) { return (step * (level - 1) + 10'000) / 10'000.0; };
    if (unit && settings) battles()->Strengthen(*unit, grown(settings->AddHp), grown(settings->AddAtt));
    return unit;
}

// --- Fights for a guild's flame

std::optional<Point> SceneBattleBridge::flamePlace(E_Game_Camp_State camp, const SceneStage& stage) {
    constexpr int onlyPlace = 0;
    const auto cell = SceneMap::Instance()->GetHeroCell(mapOf(StateFlame), mapSideOf(camp), onlyPlace);
    if (!cell) return std::nullopt;
    return stage.GetMapPositionByCell(int(cell->x), int(cell->y), SceneStage::Centre);
}

CBaseSoldier* SceneBattleBridge::pushFlame(Hero& hero, E_Game_Camp_State camp, int64_t owner, int facing) {
    if (const auto at = flamePlace(camp, SceneBattleProcessor::Instance()->region.stage))
        hero.SetPos(uint16_t(at->x), uint16_t(at->y));
    battles()->ReSetTeamId(owner);
    CBaseSoldier* unit = push(mapOf(StateFlame), hero, camp, facing);
    if (unit) battles()->PushProtector(GameInstanceManager::GetProtectorData({&hero}), camp, owner);
    return unit;
}

HeroSpec SceneBattleBridge::flameThief(const MSG_RESP_FLAME_DEFEND& m) {
    HeroSpec spec = HeroSpec::of(m, m.enemyHero);
    spec.skillLevel = m.skillLevel;
    spec.soulArms = m.soulArms;
    spec.pet = {.kind = m.pet, .id = m.enemyHero, .level = m.petLevel, .skillExp = m.petSkillExp};
    return spec;
}

CBaseSoldier* SceneBattleBridge::PushFlameGrabHero(const MSG_RESP_FLAME_DEFEND& m) {
    Hero* hero = flameThief(m).makeForBattle();
    if (!hero) return nullptr;
    return pushFlame(*hero, CampDefender, SceneBattleInterface::NoOwner, Facing::UpLeft);
}

CBaseSoldier* SceneBattleBridge::PushFlameSelfHero(const MSG_RESP_FLAME_DEFEND& m) {
    const Hero* own = ownHero(uint32_t(m.ownHero));
    Hero* hero = own ? fighterOf(*own) : nullptr;
    return hero ? pushFlame(*hero, CampAttacker, ownId(), Facing::DownRight) : nullptr;
}
