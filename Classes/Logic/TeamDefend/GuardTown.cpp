#include "Classes/Logic/TeamDefend/GuardTown.h"

#include <algorithm>
#include <map>
#include <tuple>
#include <utility>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/TeamDefend/TeamDefend.h"
#include "Classes/Logic/scene/GuardScene.h"
#include "Classes/Logic/scene/SceneManager.h"

GuardTown* GuardTown::Instance() {
    static auto* town = new GuardTown;
    return town;
}

GuardScene* GuardTown::scene() const {
    return SceneManager::GetInstance()->FindScene<GuardScene>(SceneKind::Guard);
}

void GuardTown::begin() {
    ResetAll();
    SetUserId(GetMainPlayer()->GetUserId());
    copyHeroes();
    for (auto [id, hero] : GetHeroList()) {
        const Hero* pet = GetMainPlayer()->GetPetDateByHeroId(id);
        hero->companion = pet ? pet->Clone() : nullptr;
        if (hero->companion) m_petsOfCopies.push_back(hero->companion);
    }
}

void GuardTown::ResetAll() {
    if (scene()) clearMap();
    for (auto [id, hero] : GetHeroList()) hero->companion = nullptr;
    for (Hero* pet : std::exchange(m_petsOfCopies, {})) GameObjectManager::Instance()->DestoryObject(pet);
    PlayerBase::ResetAll();
}

// --- On the map

int GuardTown::left(uint16_t kind) const {
    constexpr int asManyAsHeLikes = 1'000;
    const T_TeamDefendBuilding* row = teamTables().teamDefendBuildings().find(kind);
    if (!row) return 0;
    const int most = row->LimitNumber ? row->LimitNumber : asManyAsHeLikes;
    const auto isOfKind = [=](const auto& entry) { return entry.second->GetBaseID() == kind; };
    return std::max(most - int(std::ranges::count_if(GetBuildingList(), isOfKind)), 0);
}

bool GuardTown::lay(uint16_t kind, int column, int row) {
    constexpr bool select = false;
    return add(kind, column, row, select);
}

bool GuardTown::layAnywhere(uint16_t kind) {
    constexpr int anywhere = -1;
    constexpr bool select = true;
    return add(kind, anywhere, anywhere, select);
}

bool GuardTown::add(uint16_t kind, int column, int row, bool select) {
    const Building* model = playerTeamDefend->kind(kind);
    if (!scene() || !model || left(kind) < 1) return false;
    auto* building =
        static_cast<Building*>(GameObjectManager::Instance()->CreateObject(ObjectBuilding, kind));
    if (!building) return false;
    const BuildingList& laid = GetBuildingList();
    building->SetID(laid.empty() ? 1 : laid.rbegin()->first + 1);
    building->SetLvl(model->GetLvl());
    building->SetWorkTime(0);
    building->SetStored(0);
    if (!scene()->AddBuilding(building, select, column, row) || !_addBuilding(building, false)) {
        if (building->GetNode()) scene()->RemoveBuilding(building);
        GameObjectManager::Instance()->DestoryObject(building);
        return false;
    }
    return true;
}

void GuardTown::remove(Building& building) {
    post(building, {});  // so that the building's heroes are free again
    if (GuardScene* map = scene()) {
        map->NodeMoveEnd();
        map->RemoveBuilding(&building);
    }
    _removeBuilding(building.GetID());
}

void GuardTown::clearMap() {
    if (!scene()) return;
    scene()->NodeMoveEnd();
    while (!GetBuildingList().empty()) remove(*GetBuildingList().begin()->second);
}

void GuardTown::turn() {
    if (scene()) scene()->RotateMap();
    moveHeroes();
}

void GuardTown::moveHeroes() {
    for (auto [id, building] : GetBuildingList())
        if (building->bindsHero()) follow(*building);
}

void GuardTown::lookAt(Building& building) {
    constexpr float seconds = 0.2f;
    INode* node = building.GetNode();
    if (node && scene())
        scene()->map()->CameraMoveTo(int(node->getPositionX()), int(node->getPositionY()), seconds);
}

// --- Plans

BuildingLayout GuardTown::layoutOnMap() {
    BuildingLayout layout;
    if (!scene()) return layout;
    std::map<int32_t, BuildingPosInfo> byId;  // sorted, since the order of pointers changes
    for (const auto& [building, cell] : scene()->GetAllBuilding())
        byId[building->GetID()] = {.heroes = heroesOf(*building),
                                   .building = building->GetBaseID(),
                                   .x = int32_t(cell.x),
                                   .y = int32_t(cell.y)};
    for (auto& [id, place] : byId) {
        place.key = int32_t(layout.size()) + 1;
        layout[place.key] = place;
    }
    return layout;
}

void GuardTown::load(int slot) {
    clearMap();
    m_slot = (slot + TeamDefend::Plans) % TeamDefend::Plans;
    const BuildingLayout* saved = UserLocalData::Instance()->GetLayout(LocalTeamDefend, m_slot);
    if (!saved) return;
    for (const auto& [key, place] : *saved)
        if (lay(uint16_t(place.building), place.x, place.y) && !place.heroes.empty())
            post(*GetBuildingList().rbegin()->second, place.heroes);  // the newest has the highest id
}

bool GuardTown::differs() {
    const BuildingLayout* saved = UserLocalData::Instance()->GetLayout(LocalTeamDefend, m_slot);
    // Lists a plan's buildings without keys and empty posts, which don't count when plans are compared.
    const auto places = [](const BuildingLayout& layout) {
        std::vector<BuildingPosInfo> all;
        for (const auto& [key, place] : layout) {
            all.push_back(place);
            all.back().key = 0;
            std::erase_if(all.back().heroes, [](int32_t hero) { return hero <= 0; });
        }
        std::ranges::sort(all, {}, [](const BuildingPosInfo& p) { return std::tuple(p.x, p.y, p.building); });
        return all;
    };
    const BuildingLayout laid = layoutOnMap();
    return !laid.empty() && (!saved || places(laid) != places(*saved));
}

bool GuardTown::isCleared() const {
    const BuildingLayout* saved = UserLocalData::Instance()->GetLayout(LocalTeamDefend, m_slot);
    return GetBuildingList().empty() && saved && !saved->empty();
}

bool GuardTown::SaveMap() {
    const BuildingLayout layout = layoutOnMap();
    UserLocalData* data = UserLocalData::Instance();
    if (layout.empty()) return false;
    while (int(data->GetLayoutNum(LocalTeamDefend)) < m_slot)  // earlier slots have to exist, too
        data->UpdateLayout(LocalTeamDefend, int(data->GetLayoutNum(LocalTeamDefend)), {});
    if (!data->UpdateLayout(LocalTeamDefend, m_slot, layout)) return false;
    data->FlushData(LocalTeamDefend);
    return true;
}

bool GuardTown::isDefault() const { return UserLocalData::Instance()->GetIndex(LocalTeamDefend) == m_slot; }

bool GuardTown::makeDefault() {
    if (isDefault() || !SaveMap()) return false;
    UserLocalData::Instance()->SetIndex(LocalTeamDefend, m_slot);
    UserLocalData::Instance()->FlushData(LocalTeamDefend);
    return true;
}
