#include "Classes/Logic/Owner/Opponent.h"

#include "Classes/Battle/BattleNodes.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/Soldier.h"
#include "Classes/Logic/scene/BattleScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/map/MapManager.h"
#include "Classes/Net/Message.h"

namespace {

SceneBattleProcessor& kernel() { return *SceneBattleProcessor::Instance(); }
SceneBattleInterface& battles() { return *SceneBattleInterface::Instance(); }

}  // namespace

int Opponent::prepareGround(int32_t skin) {
    const int map = MapManager::GetInstance()->mapOfSkin(skin);
    auto* scene = SceneManager::GetInstance()->GetScene<BattleScene>(SceneKind::Battle, map);
    if (scene && scene->GetMapId() != map) scene->ChangeMap(map);
    battles().InitRegionInfo(map);
    return map;
}

void Opponent::countStores() {
    int64_t money = 0, crystal = 0;
    for (auto [id, building] : GetBuildingList()) {
        const int32_t share = GetBuildingStorage(id);
        if (building->isA(HouseKind::PennyMill) || building->isA(HouseKind::CoinCellar)) money += share;
        if (building->isA(HouseKind::DewPress) || building->isA(HouseKind::DewCistern)) crystal += share;
    }
    ModifyStorageMoney(money - GetStorageMoney());
    ModifyStorageCrystal(crystal - GetStorageCrystal());
}

void Opponent::addSoldiers(int32_t barracks, uint16_t kind, int count, bool fight) {
    const auto& figures = GetSoldiersList(barracks);
    const size_t firstNew = figures.size();
    constexpr bool own = false;
    if (fight) ActionPlayer::preloadSoldier(kind, own);
    _addSoldierNode(GetBuilding(barracks), kind, count);
    if (!fight) return;
    for (size_t i = firstNew; i < figures.size(); ++i) {
        const CBaseSoldier* unit =
            kernel().PushSoldier(uint16_t(barracks), kind, GetSoldierLevel(kind), figures[i]);
        if (unit) BattleNodes::place(*unit);
    }
}

// --- Buildings and heroes of a town

void Opponent::joinBattle(Building& building) {
    battles().PushHouse({.value = int32_t(building.GetStored()),
                         .id = uint16_t(building.GetID()),
                         .x = int16_t(building.GetX()),
                         .y = int16_t(building.GetY()),
                         .level = uint8_t(building.GetLvl() - 1),
                         .staticId = uint8_t(building.GetBaseID())},
                        buildingSkins, heroOn(building), &building);
}

void Opponent::joinTowers(const MSG_RESP_BUILDINGBINDHERO& m) {
    for (const auto& entry : Message::entries(m.towers, m.count)) {
        // Only towers are handled here: heroes on porches and in carved posts have already joined with their
        // buildings.
        const Building* tower = GetBuilding(entry.building);
        if (!tower || !tower->isA(HouseType::Defence)) continue;
        std::vector<const Hero*> heroes;
        for (uint8_t id : Message::entries(entry.heroes, entry.count))
            if (const Hero* hero = GetHeroById(id)) heroes.push_back(hero);
        battles().PushTower(entry.building, heroes);
    }
}
