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

enum : uint32_t { TextHours = 1624, TextShield = 1644 };

constexpr bool NotQuiet = false;  // for `StepManager::BuildCompleted`: a guide may begin at once

SelfScene* home() { return SceneManager::GetInstance()->GetSelfScene(); }

void playOrderedSound() { AudioManager::Instance()->PlayEffect(OrderedSound); }

// Calls `change`, which changes a building's level or kind. What the building gives the player, such as room
// for coins, changes with it.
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
    GetMainPlayer()->UpdatePlayerData(VipChanged);
}

// Whether the player can have one more building of a kind. `ordered`: how many he has just ordered, which
// aren't counted yet.
bool mayHaveMore(uint16_t kind, int ordered = 0) {
    const Player* player = GetMainPlayer();
    return player->GetBuildingNumByID(kind) + ordered < player->GetBuildingMaxNumByID(kind);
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

// The work on a building has begun, or was finished at once.
void updateHouse(Building& building, const MSG_RESP_CREATEBUILDING& m) {
    const auto level = uint8_t(m.level + 1);
    const auto update = [&] {
        building.SetLvl(level);
        building.SetWorkTime(m.workTime);
    };
    if (building.GetLvl() != level && m.workTime == 0) {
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
        // Its picture stays the same. The player can place the next piece at once.
        if (mayHaveMore(building->GetBaseID()))
            home()->ContinuouslyBuild(building->GetBaseID(), building->GetX(), building->GetY());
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

void RespBuildingShoping(const MSG_RESP_BUILDINGSHOPING& m) {
    if (!m.error) GetMainPlayer()->SetProtectEndTime(uint32_t(std::max(m.seconds, 0)));
}

}  // namespace

// --- Requests

static void requestWith(uint16_t id, int32_t building, int32_t value) {
    auto m = request<MSG_REQUEST_BUILDING_WITH>(id);
    m.building = building;
    m.value = value;
    sendOnce(m);
}

void Player::RequestCreateBuilding(int baseId, uint16_t x, uint16_t y, bool credits) {
    auto m = request<MSG_REQUEST_BUILD>();
    m.baseId = baseId;
    m.building = -1;  // a new one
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
void Player::RequestBuildingShoping(int article) {
    constexpr int32_t noBuilding = 0;
    requestWith(1331, noBuilding, article);
}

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

void Player::CreateBuilding(int baseId) { home()->TestAddBuilding(baseId); }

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

// --- Paid actions

// Requests a building. If the player can have more traps of the same kind, he can place the next one at
// once.
static bool build(const PaidArgs& args) {
    const int house = args[0];
    const auto column = uint16_t(args[2]), row = uint16_t(args[3]);
    if (DomainJobs::isDomainBuilding(house)) {
        DomainJobs::build(house, column, row, args.ticked);
        playOrderedSound();
        return true;
    }
    const T_BuildInfo* kind = buildingTables().GetBuildInfo(uint16_t(house));
    if (!kind) return false;
    if (typeOf(*kind) == HouseType::Tent) {
        Player_Npc* goblins = Player_Npc::Instance();
        if (!goblins->HasChosen()) {
            say(Texts::NotNow);
            return false;
        }
        goblins->RequestGoblinEventTrigger(column, row, args.credits);
    } else {
        GetMainPlayer()->RequestCreateBuilding(house, column, row, args.credits);
    }
    playOrderedSound();
    constexpr int justOrdered = 1;
    if (typeOf(*kind) == HouseType::Trap && mayHaveMore(kind->Id, justOrdered))
        home()->ContinuouslyBuild(house, column, row);
    return true;
}

static bool finishWork(const PaidArgs& args) {
    if (!args.size()) {  // the upgrade for team defence
        if (!playerTeamDefend->GetUpgradeBuilding()) return false;
        RequestTeamDefendBuildingLevelUpSpeedUp();
        return true;
    }
    const auto building = int32_t(args[0]);
    if (DomainJobs::isInDomain())
        DomainJobs::finishWork(building);
    else
        GetMainPlayer()->SpeedBuilding(building);
    return true;
}

static PaidQuestion askToProtect(const PaidArgs& args) {
    if (args.size() < 2) return {};
    const int hours = args[1];
    const std::string& shield = GetTextInfo(TextShield);
    return {formatText(GetTextInfo(Texts::BuyWithSparks), formatText(GetTextInfo(TextHours), hours), shield),
            formatText(GetTextInfo(Texts::OnlyName), shield)};
}

static void upgradeWalls(const PaidArgs& args) {
    const std::vector<int32_t> walls(args.values.begin(), args.values.end());
    if (DomainJobs::isInDomain())
        DomainJobs::upgradeWalls(walls);
    else
        GetMainPlayer()->RequestUpgradeWall(walls);
}

void InstallBuildingJobs() {
    PaidActions::on(PayBuild, {.run = build, .ticked = DomainJobs::buildsWithoutAsking});
    PaidActions::on(PayUpgrade, [](const PaidArgs& a) {
        GetMainPlayer()->RequestUpgradeBuilding(a[0], a.credits);
        playOrderedSound();
    });
    PaidActions::on(PayRemove, [](const PaidArgs& a) { GetMainPlayer()->DelBuilding(a[0], a.credits); });
    PaidActions::on(PayEvolve,
                    [](int32_t building, int kind) { GetMainPlayer()->ChangeBuilding(building, kind); });
    PaidActions::on(PayFinishWork, finishWork);
    PaidActions::on(PayProtection,
                    {.run = [](int shield) { GetMainPlayer()->RequestBuildingShoping(shield); },
                     .question = askToProtect});
    PaidActions::on(PayUpgradeWalls, upgradeWalls);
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
