#include "Classes/Battle/kernel/Region.h"

#include <algorithm>

#include "Classes/Battle/kernel/UnitList.h"
#include "Classes/Battle/kernel/UnitRows.h"

using battle::GridSize;
using battle::inOrder;
using battle::Point;
using battle::truncated;

namespace {
constexpr uint32_t heroKey(uint16_t hero, E_Game_Camp_State camp) { return hero * 10u + camp; }
bool isHeroSite(const CBaseBuilding& b) { return b.row && kindOf(*b.row) == HouseKind::HeroPorch; }

// Returns the value for a key; null or 0 if there is none.
template <class Map, class Key>
auto find(const Map& map, Key key) {
    auto at = map.find(key);
    return at == map.end() ? typename Map::mapped_type{} : at->second;
}

}  // namespace

Region::Region(const BattleTables& tables, AStarWalk& walk)
    : stage(walk), m_tables(tables), m_walk(walk), m_lastId(BeforeFirstId) {
    stage.SetAreaInfo({});
}

void Region::ClearRegionInfo() {
    buildings.clear();
    for (auto* list : {&soldiers, &heroes, &pets, &protectors}) list->clear();
    attackerHeroPower = attackerHeroLevel = 0;
    stage.walls.clear();
    m_grid.fill(0);
    m_lastId = BeforeFirstId;
    m_byPrimaryId.clear();
    m_buildings.clear();
    m_heroes.clear();
    m_protectors.clear();
    m_heroData.clear();
    m_bound.clear();
    m_records.clear();
}

// --- Finding units

CBaseObject* Region::GetBaseObject(uint16_t primaryId) const { return find(m_byPrimaryId, primaryId); }
CBaseBuilding* Region::GetBaseBuilding(uint16_t id) const { return find(m_buildings, id); }
CBaseSoldier* Region::GetBaseProtector(int64_t owner) const { return find(m_protectors, owner); }

CBaseSoldier* Region::GetBaseHero(uint16_t heroId, E_Game_Camp_State camp) const {
    // A defender with the id 0 has the key 0, and isn't found. It has to stay so, as all devices do the same.
    const uint32_t key = heroKey(heroId, camp);
    return key ? walker(GetBaseObject(find(m_heroes, key))) : nullptr;
}

CBaseBuilding* Region::siteOf(const CBaseSoldier& hero) const {
    return hero.siteId ? GetBaseBuilding(hero.siteId) : nullptr;
}

// --- Creating units

template <class Unit>
Unit* Region::add(std::unique_ptr<Unit> unit) {
    unit->primaryId = ++m_lastId;
    m_byPrimaryId[unit->primaryId] = unit.get();
    m_records.push_back(std::move(unit));
    return static_cast<Unit*>(m_records.back().get());
}

CBaseSoldier* Region::CreateBaseSoldier(UnitType type) {
    return full() ? nullptr : add(std::make_unique<CBaseSoldier>(type));
}

CBaseSoldier* Region::CreateBaseHero(const QZ_Hero_Data& data, E_Game_Camp_State camp) {
    CBaseSoldier* hero = CreateBaseSoldier(UnitType::Hero);
    if (!hero) return nullptr;
    hero->camp = camp;
    if (data.heroId != QZ_Hero_Data::SummonedId) m_heroes[heroKey(data.heroId, camp)] = hero->primaryId;
    return hero;
}

CBaseBuilding* Region::PushDefenderBuilding(const EctypeBuilding& entry, GameObject* shown) {
    if (full() || m_buildings.contains(entry.id)) return nullptr;
    CBaseBuilding* building = add(std::make_unique<CBaseBuilding>());
    m_buildings[entry.id] = building;

    building->objectId = entry.id;
    building->staticId = entry.staticId;
    building->level = uint8_t(entry.level + 1);
    building->value = entry.value;
    building->x = entry.x, building->y = entry.y;
    building->gameObject = shown;

    building->row = m_tables.GetBuildInfo(building->staticId);
    building->lvlRow = m_tables.GetBuildLvlInfo(building->staticId, building->level);
    if (building->lvlRow) battle::readChances(*building, *building->lvlRow);
    constexpr bool add = true;
    SetObstacleInfo(*building, add);
    buildings.push_back(building);
    return building;
}

void Region::RemoveBuilding(CBaseBuilding& building) {
    constexpr bool add = false;
    SetObstacleInfo(building, add);
}

// A footprint beyond the right edge goes on in the next row, as on the servers.
void Region::SetObstacleInfo(CBaseBuilding& building, bool add) {
    const T_BuildInfo* row = building.row;
    if (!row || typeOf(*row) == HouseType::Trap) return;  // traps are walked over
    const bool isWall = kindOf(*row) == HouseKind::HedgeWall;
    const int mark = isWall ? battle::OnWall : battle::OnBuilding;
    for (int i = 0; i < row->Lattice1; ++i)
        for (int j = 0; j < row->Lattice1; ++j) {
            const int cell = battle::cellIndex(truncated(building.x) + j, truncated(building.y) + i);
            if (cell < 0 || cell >= battle::GridCells) continue;
            m_grid[size_t(cell)] = uint8_t(m_grid[size_t(cell)] + (add ? mark : -mark));
            if (isWall && add) stage.walls[cell] = &building;
            if (isWall && !add) stage.walls.erase(cell);
        }
}

CBaseSoldier* Region::PushSoldier(uint16_t barracks, uint16_t staticId, uint8_t level, GameObject* shown) {
    CBaseSoldier* soldier = CreateBaseSoldier(UnitType::Soldier);
    if (!soldier) return nullptr;
    if (const CBaseBuilding* home = GetBaseBuilding(barracks))
        soldier->setPosition(stage.GetRandomPositionByNode(*home));
    soldier->direction = uint8_t(m_walk.randGet(8));
    soldier->staticId = staticId;
    soldier->level = level;
    soldier->objectId = soldier->primaryId;
    soldier->siteId = barracks;
    soldier->gameObject = shown;

    if (const T_SoldierInfo* row = m_tables.GetSoldierInfo(staticId)) {
        soldier->speed = battle::speedOf(row->Move_Speed);
        soldier->moveKind = row->Move_Type;
    }
    if (const T_SoldierLvlInfo* row = m_tables.GetSoldierLvlInfo(uint8_t(staticId), level))
        battle::readChances(*soldier, *row);
    soldiers.push_back(soldier);
    return soldier;
}

void Region::enter(std::vector<CBaseSoldier*>& list, CBaseSoldier& hero, const QZ_Hero_Data& data) {
    ObjectInfo(hero);
    list.push_back(&hero);
    Posy(hero, data);
    m_heroData[hero.primaryId] = data;
}

CBaseSoldier* Region::PushAttackerHero(const QZ_Hero_Data& data, GameObject* shown) {
    CBaseSoldier* hero = CreateBaseHero(data, CampAttacker);
    if (!hero) return nullptr;
    const CBaseBuilding* site = data.siteId ? GetBaseBuilding(data.siteId) : nullptr;
    // The hero's record stays, and uses up an id, as on all devices.
    if (site && !isHeroSite(*site)) return nullptr;
    hero->siteId = data.siteId;
    describe(*hero, data, shown);
    hero->direction = uint8_t(m_walk.randGet(8));
    enter(heroes, *hero, data);
    return hero;
}

CBaseSoldier* Region::PushDefenderHero(const QZ_Hero_Data& data, GameObject* shown) {
    const CBaseBuilding* site = data.siteId ? GetBaseBuilding(data.siteId) : nullptr;
    if (site && isHeroSite(*site)) return CreateHero(data, shown, CampDefender);
    QZ_Hero_Data withoutSite = data;
    withoutSite.siteId = 0;
    return CreateHero(withoutSite, shown, CampDefender);
}

CBaseSoldier* Region::CreateHero(const QZ_Hero_Data& data, GameObject* shown, E_Game_Camp_State camp) {
    CBaseSoldier* hero = CreateBaseHero(data, camp);
    if (!hero) return nullptr;
    hero->siteId = data.siteId;
    describe(*hero, data, shown);
    const CBaseBuilding* site = siteOf(*hero);
    if (site && isHeroSite(*site)) {
        hero->setPosition(stage.GetRandomPositionByNode(*site));
        hero->direction = uint8_t(m_walk.randGet(8));
    }
    enter(heroes, *hero, data);
    return hero;
}

CBaseSoldier* Region::CreatePet(const QZ_Hero_Data& data, GameObject* shown, E_Game_Camp_State camp) {
    CBaseSoldier* pet = CreateBaseHero(data, camp);
    if (!pet) return nullptr;
    pet->type = UnitType::Pet;
    describe(*pet, data, shown);
    AddTalentSkill(pet->skillId, *pet);
    enter(pets, *pet, data);

    if (CBaseSoldier* owner = walker(GetBaseObject(data.siteId))) {
        pet->bound = owner;
        owner->bound = pet;
        pet->siteId = owner->primaryId;
        pet->direction = owner->direction;
        const Point cell = stage.GetNodeCellPostion(*owner);
        pet->setPosition(stage.GetRandomPositionByCell(truncated(cell.x), truncated(cell.y)));
    }
    return pet;
}

CBaseSoldier* Region::PushProtector(const QZ_Hero_Data& data, GameObject* shown, E_Game_Camp_State camp) {
    CBaseSoldier* protector = CreateBaseSoldier(UnitType::Protector);
    if (!protector) return nullptr;
    protector->camp = camp;
    m_protectors[data.ownerId] = protector;
    describe(*protector, data, shown);
    protector->objectId = protector->primaryId;
    ObjectInfo(*protector);
    protectors.push_back(protector);
    return protector;
}

CBaseSoldier* Region::PushHeroBindBuild(const QZ_Hero_Data& data, GameObject* shown) {
    CBaseSoldier* hero = CreateBaseHero(data, CampDefender);
    if (!hero) return nullptr;
    hero->siteId = data.siteId;
    describe(*hero, data, shown);
    return hero;
}

// --- Removing units

void Region::leaveField(CBaseObject& unit) {
    switch (unit.type) {
        case UnitType::Building: battle::takeOut(buildings, &unit); break;
        case UnitType::Soldier: battle::takeOut(soldiers, &unit); break;
        case UnitType::Hero: battle::takeOut(heroes, &unit); break;
        case UnitType::Pet:  // stays in its list, since it returns with its hero
        case UnitType::Protector:
        case UnitType::Spell:
        case UnitType::None: break;
    }
}

void Region::forget(const CBaseObject& unit) {
    m_byPrimaryId.erase(unit.primaryId);
    if (unit.is(UnitType::Building)) m_buildings.erase(unit.objectId);
}

// --- The ground

int Region::GetObstacleInfo(Point at) const {
    const Point cell = stage.GetCellPosition(at);  // both coordinates of `Nowhere` are negative
    return cell.x < 0 || cell.x >= GridSize || cell.y >= GridSize
               ? -1
               : m_grid[size_t(battle::cellIndex(truncated(cell.x), truncated(cell.y)))];
}

void Region::Walk() {
    for (const auto* list : {&soldiers, &heroes, &pets})
        for (CBaseSoldier* unit : inOrder(*list)) unit->Run();
}

Point Region::GetRandPos() {
    const bool isRow = m_walk.randGet(2) == 0;
    int line = m_walk.randGet(4);  // the first or second row or column; for 2 and 3 the last one
    if (line > 1) line = GridSize - 1;
    const int place = m_walk.randGet(GridSize);
    return isRow ? Point{float(place), float(line)} : Point{float(line), float(place)};
}

Point Region::GetRandPos2(Point cell) {
    const bool isInEdgeColumn = cell.x <= 1 || cell.x >= GridSize - 2;
    float& moved = isInEdgeColumn ? cell.y : cell.x;
    moved = std::clamp(moved + float(m_walk.randGet(5) - 2), 0.f, float(GridSize - 1));
    return cell;
}
