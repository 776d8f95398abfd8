#include "Classes/Logic/HomeLayout/BuildingStore.h"

#include <algorithm>

#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/GameObjectManager.h"

namespace {

// For searches: whether a group contains the building.
auto groupWith(const Building& building) {
    return [id = building.GetID()](const BuildingNode& group) { return group.buildings.contains(id); };
}

}  // namespace

int BuildingNode::keyOf(const Building& building) {
    return building.GetBaseID() * 1000 + std::max<int>(building.GetLvl(), 1) % 1000;
}

int BuildingNode::sortId() const {
    const T_BuildInfo* row = buildingTables().GetBuildInfo(kind);
    int group = 0;
    switch (row ? typeOf(*row) : HouseType::Tent) {
        case HouseType::Town: group = 1; break;
        case HouseType::Defence: group = kindOf(*row) == HouseKind::HedgeWall ? 3 : 2; break;
        case HouseType::Trap: group = 4; break;
        case HouseType::Ornament: group = 5; break;
        case HouseType::Wild: group = 6; break;
        case HouseType::Tent: break;
    }
    return group * 1000 + kind % 1000;
}

int BuildingStore::count() const {
    size_t count = 0;
    for (const BuildingNode& group : m_groups) count += group.buildings.size();
    return int(count);
}

bool BuildingStore::contains(const Building& building) const {
    return std::ranges::any_of(m_groups, groupWith(building));
}

void BuildingStore::put(Building* building) {
    auto group = std::ranges::find(m_groups, BuildingNode::keyOf(*building), &BuildingNode::key);
    if (group == m_groups.end())
        group = m_groups.insert(group, {.kind = building->GetBaseID(), .level = building->GetLvl()});
    group->buildings[building->GetID()] = building;
}

void BuildingStore::take(const Building& building) {
    const auto group = std::ranges::find_if(m_groups, groupWith(building));
    if (group == m_groups.end()) return;
    const bool wasChosen = group->key() == m_chosen;
    group->buildings.erase(building.GetID());
    if (!group->buildings.empty()) return;
    auto next = m_groups.erase(group);
    if (next == m_groups.end()) next = m_groups.begin();
    if (wasChosen) m_chosen = m_groups.empty() ? 0 : next->key();
}

void BuildingStore::sort() {
    std::stable_sort(m_groups.begin(), m_groups.end(), [](const BuildingNode& a, const BuildingNode& b) {
        return std::pair(a.sortId(), a.level) < std::pair(b.sortId(), b.level);
    });
}

void BuildingStore::clear() {
    m_groups.clear();
    m_chosen = 0;
}

const BuildingNode* BuildingStore::chosen() const {
    for (const BuildingNode& group : m_groups)
        if (group.key() == m_chosen) return &group;
    return nullptr;
}

std::vector<Building*> BuildingStore::walls(int kind, int level) const {
    std::vector<Building*> wanted, others;
    for (const BuildingNode& group : m_groups) {
        if (!group.buildings.begin()->second->isA(HouseKind::HedgeWall)) continue;
        const bool isWanted = group.kind == kind && group.level == level;
        for (auto [id, piece] : group.buildings) (isWanted ? wanted : others).push_back(piece);
    }
    wanted.insert(wanted.end(), others.begin(), others.end());
    return wanted;
}

Building* copyOf(const Building& original) {
    auto* copy = static_cast<Building*>(
        GameObjectManager::Instance()->CreateObject(ObjectBuilding, original.GetBaseID()));
    if (!copy) return nullptr;
    copy->SetID(original.GetID());
    copy->SetPos(original.GetX(), original.GetY());
    copy->SetLvl(std::max<uint8_t>(original.GetLvl(), 1));
    copy->SetWorkTime(0);
    copy->SetStored(0);
    return copy;
}
