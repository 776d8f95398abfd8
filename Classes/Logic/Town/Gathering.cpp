#include "Classes/Logic/Town/Gathering.h"

#include <algorithm>

#include "Classes/Data/Buildings.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/FullStores.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/scene/NodeTips.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/AudioManager.h"
#include "engine/base/FormatText.h"

PerAccount<Gathering> playerGathering{PlayerHub::Clear::Gathering};

namespace {

constexpr int MostAtOnce = 8;
constexpr float TapGuard = 2.5f;  // seconds

// What the player has of the resource that a building produces, and how much his stores can hold.
int32_t heldOf(const Building& building) {
    const Player& player = *GetMainPlayer();
    return building.isA(HouseKind::DewPress) ? player.GetCrystal() : player.GetMoney();
}
int32_t mostOf(const Building& building) {
    const Player& player = *GetMainPlayer();
    return building.isA(HouseKind::DewPress) ? player.GetMaxCrystal() : player.GetMaxMoney();
}

void refresh(Building* building) {
    SelfScene* home = SceneManager::GetInstance()->GetSelfScene();
    home->SetBuildingGainres(building);
    home->UpdateCapacity(building);
}

}  // namespace

Gathering::Resource* Gathering::resourceOf(const Building& building) {
    if (building.isA(HouseKind::PennyMill)) return &m_coins;
    if (building.isA(HouseKind::DewPress)) return &m_dew;
    return nullptr;
}

bool Gathering::gather(Building* building, bool tapped) {
    if (Screens::isWindowOpen() || Screens::isPanelOpen()) return false;
    Player* player = GetMainPlayer();
    SelfScene* home = SceneManager::GetInstance()->GetSelfScene();
    if (player->GetPickedObject() && player->GetPickedObject() != building) {
        home->deselect();
        player->PickUpGameObject(nullptr);
    }
    if (!building || building->GetLvl() == 0 || building->GetStored() < 1) return false;
    if (tapped && !building->IsCollectable()) return false;

    const auto stored = int32_t(building->GetStored());
    int64_t shown = 0;
    Resource* resource = resourceOf(*building);
    const bool crystal = building->isA(HouseKind::DewPress);
    if (resource) {
        const int64_t room = int64_t(mostOf(*building)) - heldOf(*building);
        if (room <= 0) {
            // The player has pressed "Collect".
            if (!tapped) sayResFull(crystal ? ::Resource::Dew : ::Resource::Coins);
            return false;
        }
        shown = std::clamp<int64_t>(room - resource->pending, 0, stored);
        resource->pending += stored;
    }
    send(request(1319, building->GetID()));
    INode* node = building->GetNode();
    if (!node || !building->GetBuildLvlInfo()) return false;

    const int capacity = std::max(building->GetBuildLvlInfo()->Resources_Stored, 1);
    ActionPlayer::GetInstance()->PlayCollectAction(node, int(shown * 100 / capacity));
    building->SetStored(0);
    refresh(building);
    const engine::Color3 yellow{255, 255, 0}, cyan{0, 255, 255};
    NodeTips::floatText(node, engine::formatText("+%d", int(shown)), crystal ? cyan : yellow);
    constexpr uint16_t coins = 166, dew = 167;
    if (resource) AudioManager::Instance()->PlayEffect(crystal ? dew : coins);
    if (!m_next) {
        m_next = 0;
        walk();
    }
    return true;
}

void Gathering::tapped(Building* building) {
    Resource* resource = resourceOf(*building);
    if (!resource || resource->tapped) return;
    resource->tapped = true;
    resource->sinceTap = 0;
    if (!resource->before) resource->before = heldOf(*building);
    gather(building, true);
}

void Gathering::walk() {
    const BuildingList& buildings = GetMainPlayer()->GetBuildingList();
    int gathered = 0;
    for (auto at = std::next(buildings.begin(), long(std::min(*m_next, buildings.size())));
         at != buildings.end() && gathered < MostAtOnce; ++at) {
        ++*m_next;
        Building* building = at->second;
        const Resource* resource = resourceOf(*building);
        if (!resource || !resource->before) continue;
        const bool fits = *resource->before + resource->pending <= mostOf(*building);
        if (fits && gather(building, true)) ++gathered;
    }
    if (*m_next < buildings.size()) return;
    m_next.reset();
    for (Resource* resource : {&m_coins, &m_dew}) {
        resource->before.reset();
        resource->pending = 0;
    }
}

void Gathering::update(float seconds) {
    if (m_next) walk();
    for (Resource* resource : {&m_coins, &m_dew}) {
        if (!resource->tapped) continue;
        if (resource->sinceTap > TapGuard)
            resource->tapped = false;
        else
            resource->sinceTap += seconds;
    }
}

void Gathering::Server_RespGainresBuilding(const MSG_RESP_GAINRESBUILDING& m) {
    Building* building = GetMainPlayer()->GetBuilding(m.building);
    if (!building) return;
    building->SetStored(float(m.left));
    City::refreshBar();
    refresh(building);
}

bool Player::GainresBuilding(Building* building, bool tapped) {
    return playerGathering->gather(building, tapped);
}
