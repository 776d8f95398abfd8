// Work on the player's buildings: requests to the server, and the changes after its answers.
#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Goblin/Player_Npc.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/GuildDomain/DomainJobs.h"
#include "Classes/Logic/HomeLayout/EditPlayer.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/TeamDefend/TeamDefend.h"
#include "Classes/Logic/Town/Town.h"
#include "Classes/Logic/Town/TownNews.h"
#include "Classes/Logic/Town/Training.h"
#include "Classes/Logic/scene/NodeTips.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t { TextHours = 1624, TextPaySparksFor = 1641, TextOfQuiet = 1644 };

void requestWith(uint16_t id, int32_t building, int32_t value) {
    auto m = request<MSG_REQUEST_BUILDING_WITH>(id);
    m.building = building;
    m.value = value;
    sendOnce(m);
}

constexpr uint16_t OrderedSound = 159;

SelfScene* home() { return SceneManager::GetInstance()->GetSelfScene(); }

// Raises a building by one level, and applies what the new level gives.
void finishLevel(Building& building) {
    Player* player = GetMainPlayer();
    player->ApplyBuildingAttri(building.GetID(), false);
    building.SetWorkTime(0);
    // An answer that arrives twice must not raise it above the highest level.
    const T_BuildInfo* kind = building.GetBuildInfo();
    if (kind && building.GetLvl() < kind->Levels.size()) building.SetLvl(uint8_t(building.GetLvl() + 1));
    player->ApplyBuildingAttri(building.GetID(), true);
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
    GetMainPlayer()->UpdatePlayerData(VipChanged);
}

bool mayHaveMore(const Building& wall) {
    const int most = GetMainPlayer()->GetBuildingMaxNumByID(wall.GetBaseID());
    return GetMainPlayer()->GetBuildingNumByID(wall.GetBaseID()) < most;
}

void RespCreateBuilding(const MSG_RESP_CREATEBUILDING& m) {
    Player* player = GetMainPlayer();
    const auto level = uint8_t(m.level + 1);
    if (Building* building = player->GetBuilding(m.building)) {
        const bool changed = building->GetLvl() != level && m.workTime == 0;
        if (changed) player->ApplyBuildingAttri(m.building, false);
        building->SetLvl(level);
        building->SetWorkTime(m.workTime);
        if (changed) {
            player->ApplyBuildingAttri(m.building, true);
            showNewLook(building);
        }
        player->UpdateBuildingInfo(building);
        if (building->isA(HouseKind::ClubHouse)) player->UpdateConsortiaBuilding();
    } else {
        auto* made =
            static_cast<Building*>(GameObjectManager::Instance()->CreateObject(ObjectBuilding, m.baseId));
        if (!made) return;
        made->SetID(m.building);
        made->SetPos(m.x, m.y);
        made->SetLvl(level);
        made->SetWorkTime(m.workTime);
        made->SetBuildSkinLvlInfo(player->buildingSkins.GetBuildSkinBindInfo(m.baseId));
        if (!player->_addBuilding(made, true)) GameObjectManager::Instance()->DestoryObject(made);
    }
    buildingsChanged();
    StepManager::Instance()->checkStep(true);
}

void RespBuildCompleted(const MSG_RESP_BUILDCOMPLETED& message) {
    Player* player = GetMainPlayer();
    Building* building = player->GetBuilding(message.building);
    if (!building) return;
    finishLevel(*building);
    if (building->isA(HouseKind::HedgeWall) && building->GetLvl() == 1) {
        if (mayHaveMore(*building))
            home()->ContinuouslyBuild(building->GetBaseID(), building->GetX(), building->GetY());
    } else {
        showNewLook(building);
        if (building->isA(HouseKind::ClubHouse)) player->UpdateConsortiaBuilding();
        StepManager::Instance()->BuildCompleted(building, false);
    }
    player->UpdateBuildingInfo(building);
    buildingsChanged();
    if (building->GetLvl() != 1) return;
    if (building->isA(HouseKind::CallingBell)) NC::Notify(NC::BellBuilt), NC::Notify(NC::FirstBell);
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
    player->ApplyBuildingAttri(m.building, false);
    building->SetBaseID(uint16_t(m.baseId));
    building->SetLvl(uint8_t(m.level + 1));
    building->SetWorkTime(0);
    building->SetBuildSkinLvlInfo(player->buildingSkins.GetBuildSkinBindInfo(building->GetBaseID()));
    player->ApplyBuildingAttri(m.building, true);
    showNewLook(building);
    City::refreshBar();
}

// Plays `farewell`, then deletes the building. It is found by id, since the town may have been loaded again
// meanwhile.
void destroyAfter(INode* node, engine::FiniteAction* farewell, int32_t building) {
    node->run(
        engine::Sequence::create(farewell, engine::Call::create(engine::bind(node, [building](engine::Node*) {
                                     GetMainPlayer()->DestroyBuilding(building);
                                     buildingsChanged();
                                 }))));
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
    StepManager::Instance()->BuildCompleted(building, false);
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

void RespBuildingShoping(const MSG_RESP_BUILDINGSHOPING& m) {
    if (!m.error) GetMainPlayer()->SetProtectEndTime(uint32_t(std::max(m.seconds, 0)));
}

}  // namespace

// --- Requests

void Player::CreateBuilding(int baseId) { home()->TestAddBuilding(baseId); }

void Player::RequestCreateBuilding(int baseId, uint16_t x, uint16_t y, bool credits) {
    auto m = request<MSG_REQUEST_BUILD>();
    m.baseId = baseId;
    m.building = -1;
    m.x = x;
    m.y = y;
    m.credits = credits;
    sendOnce(m);
}

void Player::RequestUpgradeBuilding(int32_t id, bool credits) {
    auto m = request<MSG_REQUEST_BUILD>();
    m.building = id;
    m.credits = credits;
    sendOnce(m);
}

void Player::CancleBuilding(int32_t id) { sendOnce(request(1305, id)); }
void Player::SpeedBuilding(int32_t id) { sendOnce(request(1311, id), {1304}); }
void Player::ChangeBuilding(int32_t id, int baseId) { requestWith(1321, id, baseId); }
void Player::DelBuilding(int32_t id, bool credits) { requestWith(1325, id, credits); }
void Player::RequestBuildingShoping(int article) { requestWith(1331, 0, article); }

void Player::RequestUpgradeWall(const std::vector<int32_t>& walls) {
    for (size_t at = 0; at < walls.size();) {
        auto m = request<MSG_REQUEST_UPGRADEWALL>();
        while (at < walls.size() && m.count < int32_t(std::size(m.walls)))
            m.walls[m.count++] = uint16_t(walls[at++]);
        sendOnce(m);
    }
}

// --- Which work is possible

bool Player::CheckUpgradeBuilding(const Building& building) const {
    return building.IsIdle() && building.GetBuildInfo() &&
           building.GetLvl() < building.GetBuildInfo()->Levels.size();
}

bool Player::CheckChangeBuilding(const Building& building) const {
    return building.IsIdle() && building.GetBuildLvlInfo() && !building.GetBuildLvlInfo()->Evolution.empty();
}

// --- Changes on the map and the screens

void Player::DestroyBuilding(int32_t id) {
    Building* building = GetBuilding(id);
    if (!building) return;
    home()->RemoveBuilding(building);
    if (GetPickedObject() == building) PickUpGameObject(nullptr);
    _removeBuilding(id);
}

void Player::UpdateBuildingInfo(Building* building) {
    home()->UpdateHouseTips(building);
    playerTraining->_reflashSingleBuildTime(building->GetID());
    home()->UpdateBuildingProgress(building);
    TownNews::houseChanged(building->GetID());
    if (GetPickedObject() == building) City::refreshBar();
}

void Player::MoveNodeByBuilding(Building* building) {
    INode* node = building ? building->GetNode() : nullptr;
    if (!node) return;
    if (CheckBuildMove(building->GetID()))
        home()->MoveNode(node);
    else
        home()->SetSelectedStatus(node);
    PickUpGameObject(building);
    City::refreshBar(true);
    constexpr float seconds = 0.2f;
    home()->map()->CameraMoveTo(int(node->getPositionX()), int(node->getPositionY()), seconds);
}

// Requests a building. If the player can have more traps of the same kind, he can place the next one at
// once.
static bool build(const PaidArgs& args) {
    Player* player = GetMainPlayer();
    const int id = args[0], column = args[2], row = args[3];
    if (DomainJobs::isDomainBuilding(id)) {
        DomainJobs::build(id, uint16_t(column), uint16_t(row), args.ticked);
        AudioManager::Instance()->PlayEffect(OrderedSound);
        return true;
    }
    const T_BuildInfo* kind = buildingTables().GetBuildInfo(uint16_t(id));
    if (!kind) return false;
    if (typeOf(*kind) == HouseType::Tent && !Player_Npc::Instance()->HasChosen()) {
        say(Texts::NotNow);
        return false;
    }
    if (typeOf(*kind) == HouseType::Tent)
        Player_Npc::Instance()->RequestGoblinEventTrigger(uint16_t(column), uint16_t(row), args.credits);
    else
        player->RequestCreateBuilding(id, uint16_t(column), uint16_t(row), args.credits);
    AudioManager::Instance()->PlayEffect(OrderedSound);
    const int most = player->GetBuildingMaxNumByID(kind->Id);
    if (typeOf(*kind) == HouseType::Trap && player->GetBuildingNumByID(kind->Id) + 1 < most)
        home()->ContinuouslyBuild(id, column, row);
    return true;
}

void InstallBuildingJobs() {
    PaidActions::on(PayBuild, {.run = build, .ticked = DomainJobs::buildsWithoutAsking});
    PaidActions::on(PayUpgrade, [](const PaidArgs& a) {
        GetMainPlayer()->RequestUpgradeBuilding(a[0], a.credits);
        AudioManager::Instance()->PlayEffect(OrderedSound);
    });
    PaidActions::on(PayRemove, [](const PaidArgs& a) { GetMainPlayer()->DelBuilding(a[0], a.credits); });
    PaidActions::on(PayEvolve,
                    [](int32_t building, int kind) { GetMainPlayer()->ChangeBuilding(building, kind); });
    PaidActions::on(PayFinishWork, [](const PaidArgs& a) {
        if (a.size()) {
            DomainJobs::isInDomain() ? DomainJobs::finishWork(int32_t(a[0]))
                                     : GetMainPlayer()->SpeedBuilding(a[0]);
            return true;
        }
        // Without a building's id, sparks finish the upgrade for team defence.
        if (!playerTeamDefend->GetUpgradeBuilding()) return false;
        RequestTeamDefendBuildingLevelUpSpeedUp();
        return true;
    });
    PaidActions::on(PayProtection,
                    {.run = [](int shield) { GetMainPlayer()->RequestBuildingShoping(shield); },
                     .question = [](const PaidArgs& a) -> PaidQuestion {
                         if (a.size() < 2) return {};
                         const std::string& cover = GetTextInfo(TextOfQuiet);
                         return {formatText(GetTextInfo(TextPaySparksFor),
                                            formatText(GetTextInfo(TextHours), int(a[1])), cover),
                                 formatText(GetTextInfo(Texts::OnlyName), cover)};
                     }});
    PaidActions::on(PayUpgradeWalls, [](const PaidArgs& a) {
        const std::vector<int32_t> walls(a.values.begin(), a.values.end());
        DomainJobs::isInDomain() ? DomainJobs::upgradeWalls(walls)
                                 : GetMainPlayer()->RequestUpgradeWall(walls);
    });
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
