// The server's answers about the player's buildings, and what they change in the town.
#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/HomeLayout/EditPlayer.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Town/Town.h"
#include "Classes/Logic/Town/TownNews.h"
#include "Classes/Logic/scene/NodeTips.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "engine/actions/Actions.h"

namespace {

constexpr bool NotQuiet = false;  // for `StepManager::BuildCompleted`: a guide may begin at once

SelfScene* home() { return SceneManager::GetInstance()->GetSelfScene(); }

// Calls `change`, which changes a building's level or kind. Also updates what the building gives the player,
// such as room for coins.
template <class F>
void changeHouse(const Building& building, F&& change) {
    GetMainPlayer()->ApplyBuildingAttri(building.GetID(), false);
    change();
    GetMainPlayer()->ApplyBuildingAttri(building.GetID(), true);
}

// Raises a building by one level, and ends the work on it.
void finishLevel(Building& building) {
    changeHouse(building, [&] {
        building.SetWorkTime(0);
        // An answer that arrives twice must not raise it above the highest level.
        const T_BuildInfo* kind = building.GetBuildInfo();
        if (kind && building.GetLvl() < kind->Levels.size()) building.SetLvl(uint8_t(building.GetLvl() + 1));
    });
}

void showNewLook(Building* building) {
    INode* node = building->GetNode();
    if (!node) return;
    home()->ReplaceBuilding(building, node);
    home()->UpdateCapacity(building);
    GetMainPlayer()->_reFlashBuildingBindHerosNode(building);
}

void buildingsChanged() {
    TownNews::housesCounted();
    GetMainPlayer()->UpdatePlayerData(VipChanged);  // despite its name, `VipChanged` is also for buildings
}

// Returns false for an unknown kind.
bool addNewHouse(const MSG_RESP_CREATEBUILDING& m) {
    Player* player = GetMainPlayer();
    auto* objects = GameObjectManager::Instance();
    auto* made = static_cast<Building*>(objects->CreateObject(ObjectBuilding, m.baseId));
    if (!made) return false;
    made->SetID(m.building);
    made->SetPos(m.x, m.y);
    made->SetLvl(uint8_t(m.level + 1));
    made->SetWorkTime(m.workTime);
    made->SetBuildSkinLvlInfo(player->buildingSkins.GetBuildSkinBindInfo(m.baseId));
    if (player->_addBuilding(made, true)) return true;
    objects->DestoryObject(made);
    return false;
}

// Called when the work on a building has begun, or was finished at once.
void updateHouse(Building& building, const MSG_RESP_CREATEBUILDING& m) {
    const auto level = uint8_t(m.level + 1);
    const auto update = [&] {
        building.SetLvl(level);
        building.SetWorkTime(m.workTime);
    };
    const bool isFinished = building.GetLvl() != level && m.workTime == 0;
    if (isFinished) {
        changeHouse(building, update);
        showNewLook(&building);
    } else {
        update();
    }
    GetMainPlayer()->UpdateBuildingInfo(&building);
    if (building.isA(HouseKind::ClubHouse)) GetMainPlayer()->UpdateConsortiaBuilding();
}

void RespCreateBuilding(const MSG_RESP_CREATEBUILDING& m) {
    if (Building* building = GetMainPlayer()->GetBuilding(m.building))
        updateHouse(*building, m);
    else if (!addNewHouse(m))
        return;
    buildingsChanged();
    StepManager::Instance()->checkStep();
}

void RespBuildCompleted(const MSG_RESP_BUILDCOMPLETED& message) {
    Player* player = GetMainPlayer();
    Building* building = player->GetBuilding(message.building);
    if (!building) return;
    finishLevel(*building);
    const bool isNew = building->GetLvl() == 1;
    if (isNew && building->isA(HouseKind::HedgeWall)) {
        // A new wall piece keeps its picture. The player can place the next piece at once.
        if (mayHaveMoreHouses(building->GetBaseID())) home()->continueWall(*building);
    } else {
        showNewLook(building);
        if (building->isA(HouseKind::ClubHouse)) player->UpdateConsortiaBuilding();
        StepManager::Instance()->BuildCompleted(building, NotQuiet);
    }
    player->UpdateBuildingInfo(building);
    buildingsChanged();
    if (!isNew) return;
    if (building->isA(HouseKind::CallingBell)) {
        NC::Notify(NC::BellBuilt);
        NC::Notify(NC::FirstBell);
    }
    if (building->isA(HouseKind::EggLoft)) NC::Notify(NC::FirstEggLoft);
    if (building->isA(HouseKind::ContestGreen)) NC::Notify(NC::FirstContestGreen);
}

void RespCancelBuild(const MSG_RESP_CANCELBUILD& m) {
    Player* player = GetMainPlayer();
    Building* building = player->GetBuilding(m.building);
    if (!building || m.error) return;
    if (building->GetLvl() == 0) {
        player->DestroyBuilding(m.building);
    } else {
        building->SetWorkTime(0);
        player->UpdateBuildingInfo(building);
    }
    buildingsChanged();
    City::refreshBar();
}

void RespBuildMove(const MSG_RESP_BUILDMOVE& m) {
    Building* building = GetMainPlayer()->GetBuilding(m.building);
    if (!building || (building->GetX() == m.x && building->GetY() == m.y)) return;
    // The server has refused the position that the player has chosen.
    building->SetPos(m.x, m.y);
    home()->ReplaceNode(building);
}

void RespChangeBuilding(const MSG_RESP_CHANGEBUILDING& m) {
    Player* player = GetMainPlayer();
    Building* building = player->GetBuilding(m.building);
    if (!building || !buildingTables().GetBuildInfo(uint16_t(m.baseId))) return;
    changeHouse(*building, [&] {
        building->SetBaseID(uint16_t(m.baseId));
        building->SetLvl(uint8_t(m.level + 1));
        building->SetWorkTime(0);
        building->SetBuildSkinLvlInfo(player->buildingSkins.GetBuildSkinBindInfo(building->GetBaseID()));
    });
    showNewLook(building);
    City::refreshBar();
}

// Plays `farewell`, then deletes the building. It is found by id, since the town may have been loaded again
// meanwhile.
void destroyAfter(INode* node, engine::FiniteAction* farewell, int32_t building) {
    const auto destroy = [building](engine::Node*) {
        GetMainPlayer()->DestroyBuilding(building);
        buildingsChanged();
    };
    node->run(engine::Sequence::create(farewell, engine::Call::create(engine::bind(node, destroy))));
}

// Whether the building is a goblin's tent that the player can see: then it shrinks before it is deleted.
bool foldsTent(const Building& building) {
    return building.isA(HouseType::Tent) && building.GetNode() &&
           GameLogic::Instance()->GetState() == StateMainCity;
}

void RespDelBuilding(const MSG_RESP_DELBUILDING& m) {
    GetEditPlayer()->Server_RespDelBuilding(m.building, m.seconds);
    Player* player = GetMainPlayer();
    if (Building* building = player->GetBuilding(m.building)) {
        if (m.seconds > 0) {
            building->SetWorkTime(m.seconds);
            player->UpdateBuildingInfo(building);
        } else if (foldsTent(*building)) {
            constexpr float seconds = 0.4f;
            player->PickUpGameObject(nullptr);
            destroyAfter(building->GetNode(), engine::ScaleTo::create(seconds, 0), m.building);
        } else {
            player->DestroyBuilding(m.building);
        }
    }
    player->UpdatePlayerData(VipChanged);
}

void RespDelBuildingCompleted(const MSG_RESP_DELBUILDINGCOMPLETED& m) {
    Player* player = GetMainPlayer();
    Building* building = player->GetBuilding(m.building);
    if (!building) return;
    GetEditPlayer()->Server_RespDelBuildingCompleted(m.building, m.amount);
    building->SetWorkTime(0);
    INode* node = building->GetNode();
    const bool edits = GameLogic::Instance()->GetState() == StateLayoutEdit;
    if (m.amount > 0 && node && !edits) {
        // First shows the amount that the player has found under the obstacle.
        constexpr float seconds = 1;
        NodeTips::showFound(node, m.amount);
        destroyAfter(node, engine::Delay::create(seconds), m.building);
    } else {
        player->DestroyBuilding(m.building);
    }
    buildingsChanged();
}

void RespRepairBuildComplete(const MSG_RESP_REPAIRBUILDCOMPLETE& m) {
    Player* player = GetMainPlayer();
    Building* building = player->GetBuilding(m.building);
    if (!building) return;
    building->SetWorkTime(m.seconds);
    if (!building->GetNode()) return;
    player->UpdatePlayerData(VipChanged);
    player->UpdateBuildingInfo(building);
    StepManager::Instance()->BuildCompleted(building, NotQuiet);
}

void RespUpgradeWall(const MSG_RESP_UPGRADEWALL& m) {
    Player* player = GetMainPlayer();
    std::vector<Building*> walls;
    for (uint16_t id : Message::entries(m.walls, m.count)) {
        Building* wall = player->GetBuilding(id);
        if (!wall) continue;
        finishLevel(*wall);
        player->UpdateBuildingInfo(wall);
        walls.push_back(wall);
    }
    if (!walls.empty()) home()->ReplaceBatchBuilding(walls);
}

// If the player has bought a shield, sets how long it protects his town.
void RespBuildingShoping(const MSG_RESP_BUILDINGSHOPING& m) {
    if (!m.error) GetMainPlayer()->SetProtectEndTime(uint32_t(std::max(m.seconds, 0)));
}

}  // namespace

void InstallBuildingAnswers() {
    Messages::on<MSG_RESP_CREATEBUILDING>(RespCreateBuilding);
    Messages::on<MSG_RESP_BUILDCOMPLETED>(RespBuildCompleted);
    Messages::on<MSG_RESP_CANCELBUILD>(RespCancelBuild);
    Messages::on<MSG_RESP_BUILDMOVE>(RespBuildMove);
    Messages::on<MSG_RESP_CHANGEBUILDING>(RespChangeBuilding);
    Messages::on<MSG_RESP_DELBUILDING>(RespDelBuilding);
    Messages::on<MSG_RESP_DELBUILDINGCOMPLETED>(RespDelBuildingCompleted);
    Messages::on<MSG_RESP_REPAIRBUILDCOMPLETE>(RespRepairBuildComplete);
    Messages::on<MSG_RESP_BUILDINGSHOPING>(RespBuildingShoping);
    Messages::on<MSG_RESP_UPGRADEWALL>(RespUpgradeWall);
}
