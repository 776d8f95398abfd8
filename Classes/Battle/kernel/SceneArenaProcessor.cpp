#include "Classes/Battle/kernel/SceneArenaProcessor.h"

#include <algorithm>

#include "Classes/Battle/kernel/UnitList.h"
#include "Classes/Battle/kernel/UnitRows.h"

using battle::FltEps;
using battle::inOrder;
using battle::Point;
using battle::Rounding;
using battle::truncated;

namespace {
constexpr uint16_t LastFrame = 0xffff;
ArenaOwner nobody;
}  // namespace

SceneArenaProcessor::SceneArenaProcessor(const BattleTables& tables, AStarWalk& walk, ArenaOwner* owner)
    : Battle(tables, walk), m_owner(owner ? owner : &nobody) {
    m_mode = StateArena;
}

void SceneArenaProcessor::setOwner(ArenaOwner* owner) { m_owner = owner ? owner : &nobody; }

// --- Before the start

CBaseSoldier* SceneArenaProcessor::PushHero(const QZ_Hero_Data& data, E_Game_Camp_State camp,
                                            GameObject* shown) {
    NextRandomize();
    return camp == CampAttacker ? region.PushAttackerHero(data, shown) : region.PushDefenderHero(data, shown);
}

CBaseSoldier* SceneArenaProcessor::CreatePet(const QZ_Hero_Data& data, E_Game_Camp_State camp,
                                             GameObject* shown) {
    NextRandomize();
    return region.CreatePet(data, shown, camp);
}

CBaseSoldier* SceneArenaProcessor::PushProtector(const QZ_Hero_Data& data, E_Game_Camp_State camp,
                                                 GameObject* shown) {
    return region.PushProtector(data, shown, camp);
}

CBaseBuilding* SceneArenaProcessor::PushBuilding(const EctypeBuilding& entry, E_Game_Camp_State camp,
                                                 GameObject* shown) {
    CBaseBuilding* building = region.PushDefenderBuilding(entry, shown);
    if (building) building->camp = camp;
    return building;
}

void SceneArenaProcessor::StartBattle(const ArenaRoads& roads) {
    m_main = {};
    m_frame = 0;
    m_time = 0;
    tell(battle::Begins{m_mode});
    operation.protectors = SceneBattleSwitcher::Instance()->IsProtectorAvailable(m_mode);

    for (CBaseSoldier* pet : inOrder(region.pets)) HeroInit(*pet, DoesNotCount);
    const std::vector<CBaseSoldier*> heroes = region.heroes;  // a copy, as talents may summon more
    for (CBaseSoldier* hero : heroes) RunWalk(*hero, roads);
    for (CBaseSoldier* hero : heroes) {
        HeroInit(*hero, Counts);
        tell(battle::Walks{*hero});
    }
    for (CBaseSoldier* protector : region.protectors) ProtectorInit(*protector);
    for (CBaseBuilding* building : region.buildings) BuildingInit(*building);
    m_heroHP = {};
    operation.BattlePlus(m_balance);
    m_balance = {};

    for (CBaseSoldier* pet : inOrder(region.pets)) magic.HeroCastTalent(*pet, OnEntering);
    for (CBaseSoldier* hero : inOrder(region.heroes)) magic.HeroCastTalent(*hero, OnEntering);
    m_state = Running;
}

void SceneArenaProcessor::HeroInit(CBaseSoldier& hero, bool counts) {
    const T_HeroInfo* row = tables.GetHeroInfo(hero.staticId);
    if (!row) return;
    const double rankFactor = operation.GetNobilityPower(hero.camp);
    const int32_t hp = SceneBattleOperation::GetHeroValue(row->HP, row->HP_Grow, hero.level, hero.extraHp);
    const int32_t attack =
        SceneBattleOperation::GetHeroValue(row->Attack, row->Attack_Grow, hero.level, hero.extraAttack);
    hero.kind = int8_t(-int(hero.type));
    // In the arena, heroes have twice their usual HP.
    hero.hp = hero.maxHp = hero.fullHp = std::max(2 * truncated(hp * rankFactor + 0.5 + FltEps), 1);
    hero.attack = truncated(attack * rankFactor);
    setHeroValues(hero, *row);
    if (hero.is(UnitType::Hero)) policy.AddBattleHero(hero);
    tell(battle::Enters{hero});
    magic.HeroCastTalent(hero, OnSetUp);
    if (!counts) return;

    m_heroHP[hero.camp] += hero.maxHp;
    const int sign = hero.camp == CampAttacker ? 1 : -1;
    m_balance.heroLevels += sign * hero.level;
    m_balance.heroPower += sign * GetHeroBattlePower(hero);
}

void SceneArenaProcessor::ProtectorInit(CBaseSoldier& protector) {
    if (guardianInit(protector)) tell(battle::Enters{protector});
}

void SceneArenaProcessor::BuildingInit(CBaseBuilding& building) {
    const T_BuildInfo* row = building.row;
    if (!row || !building.lvlRow || !takesPart(typeOf(*row))) return;
    building.favourite = NearestOfAll;
    building.targets = battle::OnGround;
    battle::readRows(building);

    SceneBattlePolicy::Side& side = policy.side(building.camp);
    if (building.isWall())
        side.walls.push_back(&building);
    else if (kindOf(*row) == HouseKind::Mousetrap)
        side.traps.push_back(&building);
    else
        side.buildings.push_back(&building);
    if (raisesAlarm(kindOf(*row))) policy.AddAlertBarrack(building, building.range());

    // The building has twice the HP of its heroes, at least 1000.
    constexpr int32_t Least = 1000;
    building.hp = building.maxHp = building.fullHp = std::max(2 * m_heroHP[building.camp], Least);
    m_main[building.camp] = &building;
    m_owner->InitArenaProgressMax(building.camp, building.maxHp);
    tell(battle::Enters{building});
}

// Leaves out the road's first points, which lie behind the hero.
void SceneArenaProcessor::RunWalk(CBaseSoldier& hero, const ArenaRoads& roads) {
    constexpr size_t BehindStart = 3;
    const auto& road = roads[hero.slot < roads.size() ? hero.slot : 0];
    for (size_t i = BehindStart; i < road.size(); ++i) {
        const battle::GridPoint at = road[hero.camp == CampAttacker ? i : road.size() - 1 - i];
        hero.AddMovePoint({float(at.x), float(at.y)});
    }
}

// --- While it runs

void SceneArenaProcessor::Run() {
    if (IsEnd() || m_frame == LastFrame) return;
    NextRandomize();
    ++m_frame;
    m_time = battle::frameEnd(m_frame);
    tell(battle::Frame{m_frame, m_time});
    // The end stays visible for a second.
    if (m_state == Finishing) {
        constexpr bool report = true;
        m_owner->AddFPS();
        if (++m_finishing >= battle::FramesASecond) EndBattle(report);
        return;
    }

    policy.ClearDeletedNode();
    region.Walk();
    if (m_frame % AIFrames == 0) {
        Processor();
        showProgress();
    }
    m_owner->AddFPS();
    if (policy.side(CampDefender).buildings.empty() || policy.side(CampAttacker).buildings.empty()) {
        m_state = Finishing;
        m_finishing = 0;
        StopWalk();
    }
}

void SceneArenaProcessor::Processor() {
    const E_Game_Camp_State first = walk.randGet(2) ? CampDefender : CampAttacker;
    RunBattle(first);
    RunBattle(enemyOf(first));
    PetRun();
    magic.Update();
    policy.DealDeletedObject(m_frame);
}

void SceneArenaProcessor::showProgress() {
    for (auto camp : {CampAttacker, CampDefender})
        if (m_main[camp]) m_owner->SetArenaProgress(camp, m_main[camp]->hp);
}

void SceneArenaProcessor::RunBattle(E_Game_Camp_State camp) {
    for (CBaseSoldier* hero : inOrder(policy.side(camp).heroes)) {
        if (!hero->getAction()) continue;
        if (hero->target && !hero->target->GetLockon()) {
            hero->target = nullptr;
            continue;
        }
        if (!hero->canStrikeAt(m_time)) continue;
        if (magic.HeroCastSkill(*hero, OnReady)) stand(*hero);
        seekTarget(*hero);
        if (!hero->target) {
            if (!hero->IsMoving() && hero->pathLength) {
                hero->ResumeMove();
                tell(battle::GoesOn{*hero});
            }
            continue;
        }

        CBaseObject& target = *hero->target;
        SceneStage& stage = region.stage;
        const Point cell = target.GetNodeWidth() < 2
                               ? stage.GetNodeCellPostion(target)
                               : stage.GetNodePos(stage.GetNodeCellPostion(*hero), target);
        if (!hero->canStrikeAt(m_time)) continue;  // his own skill may have slowed him down
        hero->lastAttack = m_time;
        magic.HeroCastSkill(*hero, OnStrike);
        // If the skill has killed the target, the later heroes of his side do nothing in this step. It has to
        // stay so, as all devices do the same.
        if (target.hp < 1) return;
        strike(*hero, target, {.cell = cell, .onRoad = true});
    }
}

// Chooses a target for a hero who has none. If the target is in range, the hero stops. Otherwise he has no
// target again.
void SceneArenaProcessor::seekTarget(CBaseSoldier& hero) {
    if (!hero.target)
        hero.target = policy.GetAttackNode(enemyOf(hero.camp), {.attacker = &hero,
                                                                .targets = hero.targets,
                                                                .policy = NearestOfAll,
                                                                .minRange = hero.minRange,
                                                                .maxRange = hero.range()});
    if (!hero.target) return;
    const Point from = region.stage.GetNodeCellPostion(hero);
    if (getObjectRange(from, region.stage.GetNodeCell(from, *hero.target)) > hero.range())
        hero.target = nullptr;
    else if (hero.IsMoving())
        stand(hero);
}

// Stops a hero, who keeps his path.
void SceneArenaProcessor::stand(CBaseSoldier& hero) {
    hero.Stop();
    tell(battle::Stops{.unit = hero, .forgetsWay = false});
}

void SceneArenaProcessor::PetRun() {
    for (CBaseSoldier* pet : inOrder(region.pets)) {
        CBaseSoldier* owner = walker(region.GetBaseObject(pet->siteId));
        if (!owner) continue;
        syncLife(*pet, *owner);
        if (!pet->getAction()) continue;
        if (pet->restsAt(m_time)) return;  // as on bases: see SceneBattleProcessor::PetRun
        if (!owner->GetIsDead()) followOwner(*pet, *owner);
    }
}

void SceneArenaProcessor::followOwner(CBaseSoldier& pet, const CBaseSoldier& owner) {
    constexpr int Near = 2, Beside = 1;   // cells
    constexpr uint32_t SeeksAgain = 600;  // milliseconds
    if (pet.IsMoving() && pet.GetMoveSpeed() > owner.GetMoveSpeed()) {
        pet.lastPath = m_time;
        return;
    }
    const SceneStage& stage = region.stage;
    const Point from = stage.GetNodeCellPostion(pet), ownerCell = stage.GetNodeCellPostion(owner);
    if (getObjectRange(from, ownerCell) <= Near || m_time < pet.lastPath + SeeksAgain) return;
    pet.lastPath = m_time;

    const Point to = owner.IsMoving() ? stage.GetCellPosition(owner.GetNextPoint()) : ownerCell;
    const auto stop = battle::stopBefore(from, to, Beside, Rounding::ToTarget);
    if (!stop) return;
    pet.ClearPath();
    pet.AddMovePoint(region.stage.GetRandomPositionByCell(truncated(stop->x), truncated(stop->y)));
    tell(battle::Walks{pet});
}

void SceneArenaProcessor::StopWalk() {
    for (auto camp : {CampAttacker, CampDefender})
        for (CBaseSoldier* hero : policy.side(camp).heroes)
            if (hero->IsMoving()) halt(*hero);
}

// A summoned hero appears beside his summoner, and takes over his path.
CBaseSoldier* SceneArenaProcessor::CreateHero(const QZ_Hero_Data& data, GameObject* shown,
                                              CBaseObject* beside, E_Game_Camp_State camp) {
    CBaseSoldier* source = walker(beside);
    if (source && source->is(UnitType::Pet) && source->bound) source = source->bound;
    if (source && !shown) shown = m_owner->ShowSummoned(data, *source);
    CBaseSoldier* hero = region.CreateHero(data, shown, source ? source->camp : camp);
    if (!hero) return nullptr;
    hero->origin = CBaseObject::Summoned;
    if (source) {
        const bool isPlaced = hero->x != 0 || hero->y != 0;
        if (!isPlaced) {
            constexpr int Behind = 100, Beside = 30;  // map units
            hero->x = source->x + (source->camp == CampAttacker ? -Behind : Behind);
            hero->y = source->y + Beside;
            hero->direction = source->direction;
        }
        hero->slot = source->slot;
    }
    HeroInit(*hero, DoesNotCount);
    magic.HeroCastTalent(*hero, OnEntering);
    if (source && source->pathLength) {
        hero->path = source->path;
        hero->pathCursor = source->pathCursor, hero->pathLength = source->pathLength;
        hero->ResumeMove();
        tell(battle::Walks{*hero});
    }
    return hero;
}

// --- The end

E_Game_Camp_State SceneArenaProcessor::GetWinner() const {
    return m_frame && policy.sides[CampDefender].buildings.empty() ? CampAttacker : CampDefender;
}

void SceneArenaProcessor::EndBattle(bool report) {
    if (report) m_owner->ArenaBattleEnd(GetWinner());
    tell(battle::Ends{m_mode});
    magic.EndBattle();
    policy.BattleCompleted();
    operation.BattleCompleted();
    region.ClearRegionInfo();
    m_time = 0;
    m_state = NotRunning;
    m_main = {};
    m_heroHP = {};
    m_balance = {};
}

bool SceneArenaProcessor::ResumeBattle() {
    constexpr int AtOnce = 150, Last = 5400;  // frames
    const int end = std::min(m_frame + AtOnce, Last);
    for (int i = m_frame; i <= end && !IsEnd(); ++i) Run();
    return IsEnd();
}
