// Work on the player's buildings: the requests to the server, and the actions that the player pays for.
// BuildingAnswers.cpp handles the answers.
#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Goblin/Player_Npc.h"
#include "Classes/Logic/GuildDomain/DomainJobs.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/TeamDefend/TeamDefend.h"
#include "Classes/Logic/Town/Town.h"
#include "Classes/Logic/Town/TownNews.h"
#include "Classes/Logic/Town/Training.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t { TextHours = 1624, TextShield = 1644 };

SelfScene* home() { return SceneManager::GetInstance()->GetSelfScene(); }

void playOrderedSound() { AudioManager::Instance()->PlayEffect(OrderedSound); }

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
    m.building = -1;  // a new building
    m.x = x;
    m.y = y;
    m.credits = credits;
    sendAnyway(m);
    home()->showOrdered(baseId, x, y);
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

bool mayHaveMoreHouses(uint16_t kind, int ordered) {
    const Player* player = GetMainPlayer();
    return player->GetBuildingNumByID(kind) + ordered < player->GetBuildingMaxNumByID(kind);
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
    if (typeOf(*kind) == HouseType::Trap && mayHaveMoreHouses(kind->Id, justOrdered))
        home()->ContinuouslyBuild(house, column, row);
    return true;
}

static bool finishWork(const PaidArgs& args) {
    if (!args.size()) {  // no building is given: finishes the upgrade for team defence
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
        if (a.credits) playOrderedSound();  // otherwise the button has just played it
    });
    PaidActions::on(PayRemove, [](const PaidArgs& a) { GetMainPlayer()->DelBuilding(a[0], a.credits); });
    PaidActions::on(PayEvolve,
                    [](int32_t building, int kind) { GetMainPlayer()->ChangeBuilding(building, kind); });
    PaidActions::on(PayFinishWork, finishWork);
    PaidActions::on(PayProtection,
                    {.run = [](int shield) { GetMainPlayer()->RequestBuildingShoping(shield); },
                     .question = askToProtect});
    PaidActions::on(PayUpgradeWalls, upgradeWalls);
}
