#include "Classes/Battle/SceneArenaInterface.h"

#include "Classes/Battle/BattleNodes.h"
#include "Classes/Battle/GameInstanceManager.h"
#include "Classes/Battle/SceneArenaRoad.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/scene/ArenaScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/map/SceneMap.h"

namespace {
constexpr int ArenaMap = gameState(StateArena).map;
constexpr int64_t Opponent = -1;  // the owner of the defending heroes
constexpr bool Force = true;      // sends the last operations, although their batch isn't full
}  // namespace

SceneArenaInterface* SceneArenaInterface::Instance() {
    static SceneArenaInterface arena(*SceneArenaProcessor::Instance());
    return &arena;
}

// --- Before the battle

void SceneArenaInterface::SetBattleMode(const MSG_RESP_BATTLE_OPERATION& message) {
    m_operations.setMode(message.mode);
    m_battle.SetRandomSeed(message.seed);
}

void SceneArenaInterface::SetNobilityPower(int32_t ownPower, int32_t enemyPower) {
    const auto rank = [](int32_t power) {
        const T_NobilityInfo* row = itemTables().GetNobilityInfoByBattlePower(power);
        return row ? int32_t(row->Might_Rank) : 0;
    };
    m_battle.SetNobilityPower(rank(ownPower), rank(enemyPower));
}

void SceneArenaInterface::AddAttackerHero(INode* node, Hero* hero, uint8_t slot) {
    if (!node || !hero) return;
    m_queues[CampAttacker].push_back({.hero = hero,
                                      .slot = slot,
                                      .at = BattleNodes::positionOf(*node),
                                      .direction = uint8_t(std::max<int>(node->facing, 0))});
}

bool SceneArenaInterface::StartBattle(int64_t attacker) {
    // Empties the queues at once, since a lost connection deletes their heroes.
    const auto queues = std::exchange(m_queues, {});
    const bool isRunning = m_battle.GetBuilding(CampDefender);
    if (isRunning) return false;
    m_operations.clear();
    if (const CBaseAreaInfo* ground = SceneMap::Instance()->GetAreaInfo(ArenaMap))
        m_battle.InitRegionInfo(*ground);
    if (const int32_t opponent = screen ? screen->opponentPower() : 0)
        SetNobilityPower(int32_t(ownBattlePower()), opponent);
    push(queues[CampDefender], CampDefender, Opponent);
    push(queues[CampAttacker], CampAttacker, attacker);
    for (auto camp : {CampAttacker, CampDefender}) pushBuilding(camp);
    m_battle.StartBattle(SceneArenaRoad::Instance()->roads());
    return true;
}

namespace {

void standOnSquare(SceneArenaProcessor& battle, CBaseSoldier& unit) {
    const auto* cell = SceneMap::Instance()->GetArenaCell(ArenaMap, mapSideOf(unit.camp), unit.slot);
    if (!cell) return;
    const int x = cell->x + battle.walk.randGet(cell->w);
    const int y = cell->y + battle.walk.randGet(cell->w);
    unit.setPosition(battle.region.stage.GetRandomPositionByCell(x, y));
}

void addPet(SceneArenaProcessor& battle, const Hero& hero, const CBaseSoldier& unit, E_Game_Camp_State camp,
            int64_t owner) {
    if (!hero.companion) return;
    CBaseSoldier* pet =
        battle.CreatePet(petData(*hero.companion, owner, unit.primaryId), camp, hero.companion);
    if (!pet) return;
    pet->setPosition(unit.position());
    pet->direction = unit.direction;
    pet->slot = unit.slot;
    BattleNodes::place(*pet);
}

}  // namespace

// Adds a side's heroes with their pets, and then their guardian.
void SceneArenaInterface::push(const std::vector<Queued>& heroes, E_Game_Camp_State camp, int64_t owner) {
    std::vector<const Hero*> all;
    for (const auto& [hero, slot, at, direction] : heroes) {
        all.push_back(hero);
        CBaseSoldier* unit = m_battle.PushHero(heroData(*hero, owner), camp, hero);
        if (!unit) continue;
        unit->slot = slot;
        unit->direction = direction;
        if (at) {
            unit->setPosition(*at);
            m_operations.add(slot, uint16_t(hero->GetID()), *at);
        } else {
            standOnSquare(m_battle, *unit);
            BattleNodes::place(*unit);
        }
        addPet(m_battle, *hero, *unit, camp, owner);
    }
    const ProtectorData guardian = GameInstanceManager::GetProtectorData(all);
    if (!guardian) return;
    if (CBaseSoldier* unit = m_battle.PushProtector(guardian.record(owner), camp))
        unit->manaDivisor = guardian.manaDivisor;
}

void SceneArenaInterface::pushBuilding(E_Game_Camp_State camp) {
    const auto* place = SceneMap::Instance()->GetArenaBuildInfo(ArenaMap, mapSideOf(camp));
    if (!place) return;
    auto* scene = SceneManager::GetInstance()->FindScene<ArenaScene>(SceneKind::Arena);
    m_battle.PushBuilding({.id = uint16_t(camp),
                           .x = place->x,
                           .y = place->y,
                           .level = uint8_t(std::max(place->level - 1, 0)),
                           .staticId = place->NodeId},
                          camp, scene ? scene->GetMainBuilding(mapSideOf(camp)) : nullptr);
}

// --- While it runs, and its end

void SceneArenaInterface::AddFPS() {
    m_operations.nextFrame();
    if (m_operations.wantsCheck()) m_operations.check(m_battle.GetRandCheck());
    m_operations.send();
}

void SceneArenaInterface::InitArenaProgressMax(E_Game_Camp_State camp, int32_t hp) {
    if (screen) screen->InitArenaProgressMax(camp, hp);
}
void SceneArenaInterface::SetArenaProgress(E_Game_Camp_State camp, int32_t hp) {
    if (screen) screen->SetArenaProgress(camp, hp);
}

void SceneArenaInterface::ArenaBattleEnd(E_Game_Camp_State winner) {
    m_operations.send(Force);
    if (screen) screen->ArenaBattleEnd(SceneArenaRoad::Instance()->GetHonor(winner), winner == CampAttacker);
}

void SceneArenaInterface::EndBattle(bool report) {
    m_operations.send(Force);
    m_battle.EndBattle(report);
}

GameObject* SceneArenaInterface::ShowSummoned(const QZ_Hero_Data& data, const CBaseObject& by) {
    Hero* hero = summoned(data).makeForBattle();
    if (hero) BattleNodes::add(*hero, by.position(), by.direction);
    return hero;
}
