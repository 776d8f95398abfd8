// The buildings of a base: finding them, how many are allowed, and what they store.
#include <algorithm>

#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/VipLevels.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Player/PlayerBase.h"

namespace {

// The city centre's level decides how many buildings of each kind are allowed; in the guild's domain it is
// the level of the hall.
const Building* centerOf(const PlayerBase& owner) {
    return owner.GetOwnerKind() == OwnerKind::Guild ? owner.GetBuildingByBaseId(ClubHouses::ClubHall)
                                                    : owner.GetCityCenter();
}
// The table's row whose levels contain these numbers. Null if the owner has no city centre or club hall.
const T_BuildInfo* rowWithNumbers(const PlayerBase& owner) {
    if (!centerOf(owner)) return nullptr;
    return owner.GetOwnerKind() == OwnerKind::Guild ? buildingTables().GetBuildInfo(ClubHouses::ClubHall)
                                                    : buildingTables().buildingOfCounts();
}

// How many buildings of a kind are allowed at a level of the city centre or hall.
int allowedAt(const T_BuildLvlInfo* level, uint16_t baseId) {
    if (!level) return 0;
    auto number = level->BuildingNum.find(baseId);
    return number == level->BuildingNum.end() ? 0 : number->second;
}

// Whether the building makes or stores money or crystal.
bool holdsResources(const T_BuildInfo& row) {
    switch (kindOf(row)) {
        case HouseKind::PennyMill:
        case HouseKind::DewPress:
        case HouseKind::CoinCellar:
        case HouseKind::DewCistern: return true;
        default: return false;
    }
}

constexpr uint8_t FirstQueues = 2;  // builders that every player has

}  // namespace

Building* PlayerBase::GetBuilding(int32_t id) const {
    auto building = m_buildings.find(id);
    return building == m_buildings.end() ? nullptr : building->second;
}

bool PlayerBase::_addBuilding(Building* building, bool addToScene) {
    // If this function returns false, callers delete the building, so that it must not be in the list.
    if (!building->GetBuildInfo()) return false;
    if (!m_buildings.emplace(building->GetID(), building).second) return false;
    if (addToScene) showBuilding(building);
    ApplyBuildingAttri(building->GetID(), true);
    return true;
}

void PlayerBase::_removeBuilding(int32_t id) {
    Building* building = GetBuilding(id);
    if (!building) return;
    ApplyBuildingAttri(id, false);
    if (m_picked == building) m_picked = nullptr;
    m_buildings.erase(id);
    GameObjectManager::Instance()->DestoryObject(building);
}

void PlayerBase::_initBuilding() {
    buildingSkins = {};
    m_picked = nullptr;
    for (auto [id, building] : std::exchange(m_buildings, {}))
        GameObjectManager::Instance()->DestoryObject(building);
}

void PlayerBase::ApplyBuildingAttri(int32_t id, bool apply) {
    Building* building = GetBuilding(id);
    const T_BuildLvlInfo* row = building ? building->GetBuildLvlInfo() : nullptr;
    if (!row) return;
    const int32_t room = apply ? row->Resources_Stored : -row->Resources_Stored;
    if (building->isA(HouseKind::CoinCellar)) ModifyMaxMoney(room);
    if (building->isA(HouseKind::DewCistern)) ModifyMaxCrystal(room);
}

bool PlayerBase::CheckBuildMove(int32_t id) const {
    const Building* building = GetBuilding(id);
    return building && building->GetBuildInfo() && !building->isA(HouseType::Wild);
}

Building* PlayerBase::pickedBuilding() const {
    return m_picked && m_picked->GetType() == ObjectBuilding ? static_cast<Building*>(m_picked) : nullptr;
}

void PlayerBase::PickUpGameObject(GameObject* object, bool wholeRow) {
    m_picked = object;
    m_pickedRow = wholeRow;
}

// --- Look-ups

Building* PlayerBase::GetBuilding(HouseKind kind) const {
    for (auto [id, building] : m_buildings)
        if (building->isA(kind)) return building;
    return nullptr;
}

Building* PlayerBase::GetConsortiaBuilding() const {
    Building* house = GetBuilding(HouseKind::ClubHouse);
    return house ? house : GetBuildingByBaseId(ClubHouses::Flagpole);
}

std::vector<Building*> PlayerBase::GetSoldierBuildings() const {
    std::vector<Building*> yards;
    for (auto [id, building] : m_buildings)
        if (building->isA(HouseKind::DrillYard)) yards.push_back(building);
    return yards;
}

Building* PlayerBase::GetBuildingByBaseId(uint16_t baseId) const {
    for (auto [id, building] : m_buildings)
        if (building->GetBaseID() == baseId) return building;
    return nullptr;
}

Building* PlayerBase::GetBuildingByBaseIdMaxLvl(uint16_t baseId) const {
    Building* best = nullptr;
    for (auto [id, building] : m_buildings)
        if (building->GetBaseID() == baseId && (!best || building->GetLvl() > best->GetLvl()))
            best = building;
    return best;
}

const BuildingDepend* PlayerBase::CheckBuildingDepend(const T_BuildLvlInfo& level) const {
    for (const BuildingDepend& need : level.UpgradeCondition) {
        const Building* best = GetBuildingByBaseIdMaxLvl(uint16_t(need.First));
        if (!best || best->GetLvl() < need.Second) return &need;
    }
    return nullptr;
}

int PlayerBase::GetBuildingNumByIdLvl(uint16_t baseId, uint8_t level) const {
    if (!buildingTables().GetBuildInfo(baseId)) return 0;
    return int(std::count_if(m_buildings.begin(), m_buildings.end(), [=](const auto& entry) {
        return entry.second->GetBuildInfo()->countsAs() == baseId && entry.second->GetLvl() >= level;
    }));
}

int PlayerBase::GetBuildingMaxNumByID(uint16_t baseId) const {
    const T_BuildInfo* row = rowWithNumbers(*this);
    if (!row || !buildingTables().GetBuildInfo(baseId)) return 0;
    return allowedAt(levelRow(row->Levels, centerOf(*this)->GetLvl()), baseId);
}

int PlayerBase::GetBuildingLimitNumByID(uint16_t baseId) const {
    const T_BuildInfo* row = rowWithNumbers(*this);
    return row && !row->Levels.empty() ? allowedAt(&row->Levels.back(), baseId) : 0;
}

int PlayerBase::GetBuildingNextLevelByID(uint16_t baseId, int count) const {
    const T_BuildInfo* row = rowWithNumbers(*this);
    if (!row) return 0;
    for (const T_BuildLvlInfo& level : row->Levels)
        if (allowedAt(&level, baseId) > count) return level.Lvl;
    return 0;
}

int32_t PlayerBase::GetBuildingStorage(int32_t id) const {
    const Building* building = GetBuilding(id);
    const T_BuildInfo* row = building ? building->GetBuildInfo() : nullptr;
    if (!row || !holdsResources(*row)) return 0;
    return int32_t(float(int32_t(building->GetStored())) * m_plunderScale);
}

// --- Builders

uint8_t PlayerBase::GetBuildingVipQueueNum() const {
    const T_VipLevelInfo* level = VipLevels::get().GetVipLevelInfo(GetVipLevel());
    return level ? uint8_t(level->Give_worker) : 0;
}
uint8_t PlayerBase::GetBuildingCreditQueueNum() const {
    return uint8_t(m_buildingQueueMax - GetBuildingVipQueueNum() - FirstQueues);
}

// --- Heroes in buildings

void BuildingBindHeroExpLevel::SetExp(uint8_t newTower, uint8_t newQuality, uint32_t newExp) {
    tower = newTower;
    quality = newQuality;
    exp = newExp;
    row = heroBonusTables().GetBuildingBindHeroLevelInfo(tower, quality, int32_t(exp));
}

void BuildingBindHeroExpLevel::SetLevel(uint8_t newTower, uint8_t newQuality, uint8_t level) {
    tower = newTower;
    quality = newQuality;
    row = heroBonusTables().GetBuildingBindHeroLevelInfoByLevel(tower, quality, level);
}

std::array<uint8_t, 3> PlayerBase::GetBuildingBindHerosValue(const Building& building) const {
    std::array<uint8_t, 3> levels{};
    auto bound = m_boundHeroLevels.find(building.GetID());
    if (bound == m_boundHeroLevels.end()) return levels;
    for (const BuildingBindHeroExpLevel& entry : bound->second)
        if (entry.row && entry.quality < levels.size()) levels[entry.quality] = entry.row->level;
    return levels;
}
