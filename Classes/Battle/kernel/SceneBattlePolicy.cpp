#include "Classes/Battle/kernel/SceneBattlePolicy.h"

#include <algorithm>

#include "Classes/Battle/kernel/Region.h"
#include "Classes/Battle/kernel/UnitList.h"
#include "Classes/Battle/kernel/UnitRows.h"

using battle::Point;
using battle::truncated;

SceneBattlePolicy::SceneBattlePolicy(Region& region, AStarWalk& random)
    : m_region(region), m_random(random) {}

void SceneBattlePolicy::BattleBegin() {
    for (Side& side : sides) side = {.power = side.power};
    alerts.clear();
    m_bonuses.clear();
    m_released.clear();
    m_recycling.clear();
    m_deleted.clear();
}

void SceneBattlePolicy::BattleCompleted() {
    BattleBegin();
    for (Side& side : sides) side.power = 0;
    recycleFrames = UsualRecycleFrames;
}

void SceneBattlePolicy::AddBattleSoldier(CBaseSoldier& soldier) {
    Side& own = side(soldier.camp);
    own.soldiers.push_back(&soldier);
    if (soldier.siteId) own.byBarracks[soldier.siteId].push_back(&soldier);
}

void SceneBattlePolicy::AddBattleHero(CBaseSoldier& hero) {
    Side& own = side(hero.camp);
    own.heroes.push_back(&hero);
    if (hero.camp == CampDefender && hero.origin == CBaseObject::PresetHP) ++own.countedHeroes;
}

// --- Searching

// The state of one request: all its searches share the best value, so that the later ones have to be better.
struct SceneBattlePolicy::Search {
    Search(const SceneStage& stage, const T_PolicyParameter& request)
        : stage(stage), request(request), from(stage.GetNodeCellPostion(*request.attacker)) {}

    int rangeOf(const CBaseObject& unit) const { return getObjectRange(from, stage.GetNodeCell(from, unit)); }
    // Soldiers and heroes are measured from the nearest side of a large attacker.
    int rangeFromSide(const CBaseObject& unit) const {
        const Point to = stage.GetNodeCellPostion(unit);
        return request.attacker->is(UnitType::Building) ? stage.rangeTo(*request.attacker, to)
                                                        : getObjectRange(from, to);
    }
    bool reaches(const CBaseObject& unit) const {
        return unit.GetLockon() && (request.targets & unit.moveKind);
    }
    bool wants(const CBaseObject& hero) const {
        return reaches(hero) && (!request.heroMark || request.heroMark == hero.mark) &&
               (!request.races || (request.races & hero.GetRace()));
    }
    bool hitsBuildings() const { return request.targets & battle::OnGround; }

    // Returns the first unit in range, or the nearest one if none is in range. Units only count if they are
    // nearer than all that earlier searches of this request have found.
    template <class Unit, class Filter>
    CBaseObject* nearest(const std::vector<Unit*>& list, Filter&& filter) {
        constexpr bool walks = std::is_same_v<Unit, CBaseSoldier>;
        CBaseObject* found = nullptr;
        for (Unit* unit : list) {
            if (!filter(*unit)) continue;
            const int range = walks ? rangeFromSide(*unit) : rangeOf(*unit);
            if (walks && range < request.minRange) continue;  // `minRange` doesn't apply to buildings
            if (range < best) best = range, found = unit;
            if (range <= request.maxRange) break;
        }
        return found;
    }

    CBaseObject* nearestSoldier(const std::vector<CBaseSoldier*>& list) {
        return nearest(list, [this](const CBaseObject& u) { return reaches(u); });
    }
    // Returns the nearest hero of a side. The unit that searches is returned only if no other is found.
    CBaseObject* nearestHero(const Side& side) {
        CBaseObject* self = nullptr;
        CBaseObject* found = nearest(side.heroes, [&](CBaseObject& u) {
            if (!wants(u)) return false;
            if (&u != request.attacker) return true;
            self = &u;
            return false;
        });
        return found ? found : self;
    }
    CBaseObject* nearestBuilding(const Side& side) {
        if (!hitsBuildings()) return nullptr;
        return nearest(side.buildings, [](const CBaseObject& u) { return u.GetLockon(); });
    }

    // Returns the soldier or hero in range whose value is the lowest; of equal ones, the first.
    template <class Value>
    CBaseObject* lowestOf(const Side& side, Value&& value) {
        CBaseObject* found = nullptr;
        auto compare = [&](CBaseSoldier* unit) {
            if (rangeFromSide(*unit) > request.maxRange) return;
            if (const int its = value(*unit); its < best) best = its, found = unit;
        };
        for (CBaseSoldier* soldier : side.soldiers)
            if (reaches(*soldier)) compare(soldier);
        for (CBaseSoldier* hero : side.heroes)
            if (wants(*hero)) compare(hero);
        return found;
    }

    // Returns any unit in range.
    CBaseObject* random(const Side& side, AStarWalk& generator) {
        std::vector<CBaseObject*> found;
        auto add = [&](CBaseObject* unit) {
            const int range = rangeOf(*unit);
            if (range >= request.minRange && range <= request.maxRange) found.push_back(unit);
        };
        if (allows(request.classes, ClassSoldiers))
            for (CBaseSoldier* unit : side.soldiers)
                if (reaches(*unit)) add(unit);
        if (allows(request.classes, ClassHeroes))
            for (CBaseSoldier* unit : side.heroes)
                if (wants(*unit)) add(unit);
        if (allows(request.classes, ClassBuildings) && hitsBuildings())
            for (CBaseBuilding* unit : side.buildings)
                if (unit->hp > 0) add(unit);
        return found.empty() ? nullptr : found[size_t(generator.randGet(int(found.size())))];
    }

    const SceneStage& stage;
    const T_PolicyParameter& request;
    const Point from;
    int best = 99'999;  // units with more HP are never chosen as the weakest, on any device
};

CBaseObject* SceneBattlePolicy::getBaseSoldier(const T_PolicyParameter& request,
                                               const std::vector<CBaseSoldier*>& list) {
    return Search(m_region.stage, request).nearestSoldier(list);
}

CBaseObject* SceneBattlePolicy::GetAttackNode(E_Game_Camp_State camp, const T_PolicyParameter& request,
                                              std::optional<Point> wallCell) {
    const Side& there = side(camp);
    Search search(m_region.stage, request);
    CBaseObject* found = nullptr;
    switch (TargetPolicy(request.policy)) {
        case NearestOfAll:
            if (allows(request.classes, ClassSoldiers)) found = search.nearestSoldier(there.soldiers);
            if (allows(request.classes, ClassHeroes))
                if (CBaseObject* hero = search.nearestHero(there)) found = hero;
            if (allows(request.classes, ClassBuildings))
                if (CBaseObject* building = search.nearestBuilding(there)) found = building;
            break;
        case NearestSoldier: found = search.nearestSoldier(there.soldiers); break;
        case NearestHero: found = search.nearestHero(there); break;
        case NearestResource:
            if (search.hitsBuildings())
                found = search.nearest(there.buildings, [](const CBaseObject& u) {
                    return u.GetLockon() && battle::holdsResources(u);
                });
            break;
        case NearestDefence:
            if (search.hitsBuildings())
                found = search.nearest(there.buildings, [](const CBaseObject& u) {
                    return u.hp != 0 && (u.isTower() || u.isWall());
                });
            break;
        case AnyWall:
        case WallOnTheWay:
            if (!search.hitsBuildings()) break;
            if (wallCell)
                found = m_region.stage.GetNodeByCell(truncated(wallCell->x), truncated(wallCell->y));
            else
                found = search.nearest(there.walls, [](const CBaseObject& u) { return u.hp != 0; });
            break;
        case NearestBuilding: found = search.nearestBuilding(there); break;
        case NearestFlyer:
            found = search.nearest(there.soldiers, [](const CBaseObject& u) {
                return u.GetLockon() && (u.moveKind & battle::InAir);
            });
            break;
        case LowestHealth:
            found = search.lowestOf(there, [](const CBaseObject& u) {
                return u.maxHp > 0 ? truncated(double(u.hp) / u.maxHp * 10000) : INT32_MAX;
            });
            break;
        case AnyoneInRange: found = search.random(there, m_random); break;
        case LowestHP: found = search.lowestOf(there, [](const CBaseObject& u) { return u.hp; }); break;
        case CastersTarget: break;  // needs no search
    }
    return found && found->hp >= 1 ? found : nullptr;
}

// --- Counting

bool SceneBattlePolicy::GetObjectNum(E_Game_Camp_State camp) const {
    const Side& own = sides[camp];
    return std::any_of(own.soldiers.begin(), own.soldiers.end(), [](auto* u) { return u->hp > 0; }) ||
           std::any_of(own.heroes.begin(), own.heroes.end(), [](auto* u) { return !u->GetIsDead(); });
}

int SceneBattlePolicy::GetBuildingNum(E_Game_Camp_State camp) const {
    return int(sides[camp].buildings.size()) + (camp == CampDefender ? sides[camp].countedHeroes : 0);
}

static CBaseSoldier* heroWith(const std::vector<CBaseSoldier*>& heroes, uint16_t id) {
    auto found =
        std::find_if(heroes.begin(), heroes.end(), [id](auto* hero) { return hero->objectId == id; });
    return found == heroes.end() ? nullptr : *found;
}

CBaseSoldier* SceneBattlePolicy::GetBattleHero(E_Game_Camp_State camp, uint16_t heroId) const {
    CBaseSoldier* hero = heroWith(sides[camp].heroes, heroId);
    return hero && hero->hp > 0 ? hero : nullptr;
}

CBaseSoldier* SceneBattlePolicy::GetBattleBossHero(uint16_t heroId) const {
    return heroWith(sides[CampDefender].heroes, heroId);
}

// --- Alerts

void SceneBattlePolicy::AddAlertBarrack(const CBaseBuilding& building, uint8_t radius) {
    if (alerts.contains(building.objectId)) return;
    Alert& alert = alerts[building.objectId];
    alert.x = truncated(building.x), alert.y = truncated(building.y);
    alert.half = building.GetNodeWidth() / 2;
    alert.halfWithRing = building.GetBaseWidth() / 2;
    alert.reach = radius + alert.half;
    alert.row = building.row;
}

const std::vector<CBaseSoldier*>& SceneBattlePolicy::BarrackAlert(uint16_t building,
                                                                  E_Game_Camp_State attackers) {
    static const std::vector<CBaseSoldier*> nobody;
    auto alert = alerts.find(building);
    if (alert == alerts.end()) return nobody;
    Alert& here = alert->second;
    const Point centre{float(here.x + here.half), float(here.y + here.half)};
    for (const auto* list : {&side(attackers).soldiers, &side(attackers).heroes})
        for (CBaseSoldier* unit : *list)
            if (unit->GetLockon() &&
                getObjectRange(centre, m_region.stage.GetNodeCellPostion(*unit)) <= here.reach)
                here.foes.push_back(unit);
    return here.foes;
}

void SceneBattlePolicy::ClearAlertFoeman() {
    for (auto& [id, alert] : alerts) alert.foes.clear();
}

// --- Dead units

void SceneBattlePolicy::release(CBaseObject& unit) {
    if (unit.moveKind == CBaseObject::Released) return;
    unit.moveKind = CBaseObject::Released;
    m_released.push_back(&unit);
}

// Attackers whose loss wasn't counted before stay in the lists, since spells may still revive them.
void SceneBattlePolicy::deleteINode(CBaseObject& unit) {
    if (std::find(m_deleted.begin(), m_deleted.end(), &unit) != m_deleted.end()) return;
    m_deleted.push_back(&unit);
    unit.target = unit.hatred = nullptr;
    if (unit.camp == CampAttacker && !unit.is(UnitType::Building) && !unit.lossCounted) return;
    release(unit);
}

bool SceneBattlePolicy::DealDeletedObject(int frame) {
    bool wall = false;
    for (CBaseObject* unit : m_released) {
        wall |= delBattleSort(*unit);
        m_recycling.push_back({unit, frame});
    }
    m_released.clear();

    auto young = std::find_if(m_recycling.begin(), m_recycling.end(),
                              [&](const Fallen& f) { return frame - f.frame <= recycleFrames; });
    for (auto old = m_recycling.begin(); old != young; ++old) m_region.forget(*old->unit);
    m_recycling.erase(m_recycling.begin(), young);
    return wall;
}

bool SceneBattlePolicy::delBattleSort(CBaseObject& unit) {
    Side& own = side(unit.camp);
    m_region.leaveField(unit);
    if (unit.isHero()) {
        battle::takeOut(own.heroes, &unit);
        if (unit.camp == CampDefender && unit.origin == CBaseObject::PresetHP && own.countedHeroes > 0)
            --own.countedHeroes;
    } else if (unit.is(UnitType::Soldier)) {
        battle::takeOut(own.soldiers, &unit);
        auto barracks = own.byBarracks.find(walker(&unit)->siteId);
        if (barracks != own.byBarracks.end()) battle::takeOut(barracks->second, &unit);
    } else {
        battle::takeOut(own.buildings, &unit);
        battle::takeOut(own.walls, &unit);
    }
    return unit.isWall();
}

void SceneBattlePolicy::ClearTargetObject(E_Game_Camp_State camp, const CBaseObject* unit) {
    auto forget = [unit](const auto& list) {
        for (CBaseObject* other : list) {
            if (!unit || other->target == unit) other->target = nullptr;
            if (!unit || other->hatred == unit) other->hatred = nullptr;
        }
    };
    forget(side(camp).soldiers);
    forget(side(camp).heroes);
    forget(side(camp).buildings);
}

void SceneBattlePolicy::ClearBattleVar(E_Game_Camp_State camp) {
    ClearTargetObject(enemyOf(camp), nullptr);
    for (const auto* list : {&side(camp).soldiers, &side(camp).heroes})
        for (CBaseSoldier* unit : *list) {
            unit->target = unit->hatred = nullptr;
            release(*unit);
        }
    side(camp) = {.traps = std::move(side(camp).traps), .power = side(camp).power};
}

// --- Heroes bound to a tower

const T_BuildingBindHeroLevelInfo* SceneBattlePolicy::BuildingBindHero(const CBaseBuilding& tower) {
    const auto& bound = m_region.GetBuildingBindHeroLevelInfo(tower.objectId);
    if (bound.empty()) return nullptr;
    T_BuildingBindHeroLevelInfo& sum = m_bonuses[tower.primaryId].sum = {};
    for (const BoundHeroes& heroes : bound) {
        const T_BuildingBindHeroLevelInfo* row = heroes.row;
        if (!row) continue;
        sum.AOE_Number += row->AOE_Number;
        sum.Defense_Hp += row->Defense_Hp;
        sum.Defense_Range += row->Defense_Range;
        sum.Harm_Heroes += row->Harm_Heroes;
        sum.Defense_Attack2 += row->Defense_Attack2;
        sum.AOE_Range += row->AOE_Range;
        sum.Fired_2Shots += row->Fired_2Shots;
        sum.Shells_Number = uint8_t(sum.Shells_Number + row->Shells_Number);
        sum.Defense_Attack += row->Defense_Attack;
        sum.Defense_Attack_Speed += row->Defense_Attack_Speed;
        if (row->Attack_Favorite) sum.Attack_Favorite = row->Attack_Favorite;
        if (row->SkillId) sum.SkillId = row->SkillId;
    }
    return &sum;
}

const T_BuildingBindHeroLevelInfo* SceneBattlePolicy::GetBuildingBindHero(const CBaseObject& tower) const {
    auto bonus = m_bonuses.find(tower.primaryId);
    return bonus == m_bonuses.end() ? nullptr : &bonus->second.sum;
}

void SceneBattlePolicy::BuildingCastBuffer(const CBaseBuilding& tower, bool ends) {
    auto found = m_bonuses.find(tower.primaryId);
    if (found == m_bonuses.end() || !found->second.sum.Defense_Attack2) return;
    const int percent = found->second.sum.Defense_Attack2;
    CBaseObject*& marked = found->second.marked;
    CBaseObject* next = ends ? nullptr : tower.target;
    if (marked == next) return;
    if (marked) marked->buffs.damageTaken = battle::changedBack(marked->buffs.damageTaken, -percent);
    marked = next && next->hp > 0 ? next : nullptr;
    if (marked) marked->buffs.damageTaken = battle::changed(marked->buffs.damageTaken, percent);
}

bool SceneBattlePolicy::GetTrapDetonate(const CBaseBuilding& trap, Point cell) const {
    if (!trap.lvlRow || !trap.row) return false;
    const int reach = trap.lvlRow->Defense_Range2, width = trap.row->Lattice1;
    // The trap's position is its first cell, so the other cells add to its reach in one direction.
    auto isNear = [&](double distance) { return std::abs(distance) <= reach + (distance > 0 ? width : 0); };
    return isNear(cell.x - trap.x) && isNear(cell.y - trap.y);
}
