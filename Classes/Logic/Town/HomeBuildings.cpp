// The player's own buildings: receives them at a login, and adds them to the map while the game loads.
#include <algorithm>

#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Object/ChoiceSound.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Player/Owners.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Town/Gathering.h"
#include "Classes/Logic/Town/Spells.h"
#include "Classes/Logic/Town/Town.h"
#include "Classes/Logic/Town/Training.h"
#include "Classes/Logic/scene/SceneHub.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/life/GameAIManager.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Net/BaseRecords.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Net/NetCenter/TasksMessages.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "Classes/Net/RoleInfo.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/Screens.h"
#include "engine/render/Texture.h"

Building* PlayerBase::addBuilding(const BuildingEntry& entry, bool addToScene) {
    auto* objects = GameObjectManager::Instance();
    auto building = static_cast<Building*>(objects->CreateObject(ObjectBuilding, entry.baseId));
    if (!building) return nullptr;
    const int highest = int(building->GetBuildInfo()->Levels.size());
    building->SetID(entry.id);
    building->SetPos(entry.x, entry.y);
    building->SetLvl(uint8_t(std::clamp(entry.level + 1, 0, highest)));
    building->SetWorkTime(entry.workTime);
    building->SetStored(float(entry.stored));
    building->SetBuildSkinLvlInfo(buildingSkins.GetBuildSkinBindInfo(entry.baseId));
    if (_addBuilding(building, addToScene)) return building;
    objects->DestoryObject(building);
    return nullptr;
}

void Player::Server_RespBuildingInfo(const MSG_RESP_BUILDINGINFO& m) {
    for (const BuildingEntry& entry : Message::entries(m.buildings, m.count)) addBuilding(entry, false);
    if (!m.last) return;
    GameLogic::Instance()->RegisterLoad(LoadBuildings, engine::bind(this, &Player::LoadBuilding),
                                        int32_t(GetBuildingCount()));
    UpdatePlayerData(VipChanged);
}

bool Player::LoadBuilding(int32_t& position) {
    constexpr int32_t buildingsPerStep = 10;
    SelfScene* home = SceneManager::GetInstance()->GetSelfScene();
    const int32_t end = std::min(position + buildingsPerStep, int32_t(GetBuildingCount()));
    for (auto next = std::next(GetBuildingList().begin(), std::min(position, end)); position < end;
         ++position, ++next) {
        home->AddBuilding(next->second);
        home->UpdateCapacity(next->second);
    }
    if (position < int32_t(GetBuildingCount())) return false;
    UpdateConsortiaBuilding();
    return true;
}

void Player::UpdateBarrackSpace() {
    SelfScene* home = SceneManager::GetInstance()->GetSelfScene();
    for (auto [id, building] : GetBuildingList()) home->UpdateHouseTips(building);
    home->UpdateNpcGoblin();
    home->UpdateCityCenterTip();
    home->UpdateAllTip();
}

void Player::PickUpGameObject(GameObject* object, bool wholeRow) {
    PlayerBase::PickUpGameObject(object, wholeRow);
    if (!wholeRow) playChoiceSound(object);  // the button that selects a row has sounded already
    if (!Screens::isShown("GameFrame")) return;
    City::foldMenus();
    City::refreshBar(true);
}

void Player::MoveEndGameObject(GameObject* object, uint16_t x, uint16_t y) {
    if (object->GetType() == ObjectBuilding) _buildingMoveEnd(static_cast<Building*>(object), x, y);
}

void Player::_buildingMoveEnd(Building* building, uint16_t x, uint16_t y) {
    if (building->GetX() == x && building->GetY() == y) return;
    building->SetPos(x, y);
    GameAIManager::Instance()->movedBuilding = building->GetID();
    auto m = request<MSG_REQUEST_MOVEBUILD>();
    m.building = building->GetID();
    m.x = x;
    m.y = y;
    send(m);
    RequesCompleteActiveTask(TaskToMoveBuilding);
}

void InstallHome() {
    SceneHub::Houses& houses = SceneHub::get().houses;
    houses.trains = [](const Building& barracks) {
        return playerTraining->GetBuildSoldierList(barracks.GetID()) != nullptr;
    };
    houses.wantsSpells = [](const Building& kitchen) {
        const T_BuildLvlInfo* level = kitchen.GetBuildLvlInfo();
        return level && int(playerSpells->held().size()) < level->MaxBuyMagicKind;
    };
    houses.gather = [](Building* building) { playerGathering->bubbleTapped(building); };
    Building::refilled.listen(
        [](Building* store) { SceneManager::GetInstance()->GetSelfScene()->UpdateCapacity(store); });
    // Reads the pictures of another player's town before it is built, while clouds still cover the screen.
    Messages::whenReady<MSG_RESP_BUILDINGINFO>([](auto& m) {
        if (Owners::of(m.userId) == GetMainPlayer()) return true;
        for (const BuildingEntry& entry : Message::entries(m.buildings, m.count))
            NodeManager::GetInstance()->preload(entry.baseId, entry.level + 1);
        return !engine::TextureCache::isReading();
    });
    // The battle or visit also waits until all pictures are read.
    Messages::whenReady<MSG_RESP_ROLEINFO>([](auto& m) {
        return Owners::of(m.userId) == GetMainPlayer() || !engine::TextureCache::isReading();
    });
    Messages::on<MSG_RESP_BUILDINGINFO>([](auto& message) {
        PlayerBase* owner = Owners::of(message.userId);
        // If the player attacks this town, the heroes there have no owner.
        if (owner != GetMainPlayer())
            SceneBattleInterface::Instance()->ReSetTeamId(SceneBattleInterface::NoOwner);
        owner->Server_RespBuildingInfo(message);
    });
    Messages::on<MSG_RESP_BUILD_SKIN_INFO>([](auto& message) {
        PlayerBase* owner = Owners::of(message.userId);
        owner->buildingSkins.Server_RespBuildSkinInfo(message);
    });
    PlayerHub::on(PlayerHub::Tick::Buildings, [](float seconds) {
        SelfScene* home = SceneManager::GetInstance()->GetSelfScene();
        for (auto [id, building] : GetMainPlayer()->GetBuildingList()) {
            building->Update(seconds);
            home->UpdateBuildingProgress(building);
            home->SetBuildingGainres(building);
        }
    });
    PlayerHub::on(PlayerHub::Tick::AutoGather, [](float seconds) { playerGathering->update(seconds); });
    Messages::on<MSG_RESP_GAINRESBUILDING>(
        [](auto& message) { playerGathering->Server_RespGainresBuilding(message); });
    InstallSoldiers();
    InstallTraining();
    InstallBuildingJobs();
    InstallBuildingAnswers();
    InstallBuilders();
}
