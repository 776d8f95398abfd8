#include "Classes/Logic/Object/Building.h"

#include <cmath>
#include <utility>

#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/HomeTables.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Object/GameState.h"

namespace {
constexpr float StepSeconds = 5, StepsPerHour = 3600 / StepSeconds;  // how often a building produces
constexpr int CollectablePercent = 20;  // from this percentage on, a bubble offers to collect what is stored
}  // namespace

Building* Building::of(const INode* node) {
    auto* object = static_cast<GameObject*>(node ? node->GetData() : nullptr);
    return object && object->GetType() == ObjectBuilding ? static_cast<Building*>(object) : nullptr;
}

Building* Building::makeForBattle(uint16_t kind, int32_t id, int level, int x, int y) {
    auto* building =
        static_cast<Building*>(GameObjectManager::Instance()->CreateObject(ObjectBuilding, kind));
    if (!building) return nullptr;
    keepUntilHome(building);
    building->SetID(id);
    building->SetLvl(uint8_t(level));
    building->SetPos(uint16_t(x), uint16_t(y));
    return building;
}

void Building::SetBaseID(uint16_t id) {
    GameObject::SetBaseID(id);
    m_row = buildingTables().GetBuildInfo(id);
}

void Building::SetLvl(uint8_t level) {
    m_level = level;
    m_levelRow = buildingTables().GetBuildLvlInfo(GetBaseID(), level);
}

void Building::SetBuildSkinLvlInfo(const T_BuildSkinLvlInfo* skin) {
    const T_BuildSkinTypeInfo* type = skin && skin->skin ? skin->skin->type : nullptr;
    SetSkinMarkID(type ? type->TypeMark : PlainLook);
}

void Building::SetWorkTime(int32_t seconds) {
    m_workTimeSent = seconds;
    m_workTime = float(seconds);
    m_fresh = true;
    m_idle = seconds == 0;
}

int32_t Building::GetSpareTotalTime() const {
    if (m_workTimeSent < 0) return m_workTimeSent == INT32_MIN ? INT32_MAX : -m_workTimeSent;
    // Work on an obstacle removes it, and takes the time of its own level. Other buildings need that of their
    // next level.
    const int level = isA(HouseType::Wild) ? m_level : m_level + 1;
    const T_BuildLvlInfo* row = buildingTables().GetBuildLvlInfo(GetBaseID(), uint8_t(level));
    return row ? int32_t(row->Upgrade_Time) : 0;
}

void Building::Update(float seconds) {
    countDown(seconds);
    if (m_workTime >= 0 && m_levelRow && m_levelRow->Resource_Productivity > 0) produce(seconds);
}

// Moves the work time towards 0: a positive time falls, a negative one rises.
void Building::countDown(float seconds) {
    if (m_workTime == 0) return;
    if (std::exchange(m_fresh, false)) return;
    if (std::abs(seconds) >= std::abs(m_workTime))
        m_workTime = 0;
    else
        m_workTime += m_workTime < 0 ? seconds : -seconds;
}

int Building::fillPercent() const {
    const int32_t capacity = m_levelRow->Resources_Stored;
    return capacity > 0 ? int(m_stored * 100 / float(capacity)) : 0;
}

// Makes one step at most. After a long frame, the next calls make the missing steps.
void Building::produce(float seconds) {
    m_clock += seconds;
    if (m_clock < StepSeconds) return;
    m_clock -= StepSeconds;
    const float capacity = float(m_levelRow->Resources_Stored);
    m_stored += float(m_levelRow->Resource_Productivity) / StepsPerHour * growth();
    if (m_stored > capacity) {
        m_stored = capacity;
        m_clock = 0;
    }
    if (fillPercent() >= CollectablePercent) m_collectable = true;
    refilled(this);
}
