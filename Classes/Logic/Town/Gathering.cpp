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

constexpr int MostAtOnce = 8;     // buildings that are emptied in one step
constexpr float TapGuard = 2.5f;  // seconds for which further taps are ignored

bool makesDew(const Building& building) { return building.isA(HouseKind::DewPress); }

// What the player has of the resource that a building produces, and how much his stores can hold.
int32_t heldOf(const Building& building) {
    const Player& player = *GetMainPlayer();
    return makesDew(building) ? player.GetCrystal() : player.GetMoney();
}
int32_t mostOf(const Building& building) {
    const Player& player = *GetMainPlayer();
    return makesDew(building) ? player.GetMaxCrystal() : player.GetMaxMoney();
}

void refresh(Building* building) {
    SelfScene* home = SceneManager::GetInstance()->GetSelfScene();
    home->SetBuildingGainres(building);
    home->UpdateCapacity(building);
}

void deselectOthers(const Building* building) {
    Player* player = GetMainPlayer();
    if (!player->GetPickedObject() || player->GetPickedObject() == building) return;
    SceneManager::GetInstance()->GetSelfScene()->deselect();
    player->PickUpGameObject(nullptr);
}

// Empties a building that is on the map, and shows what the player gets: the part that fits into his stores.
void showEmptied(Building& building, int gained) {
    const int capacity = std::max(building.GetBuildLvlInfo()->Resources_Stored, 1);
    ActionPlayer::GetInstance()->PlayCollectAction(building.GetNode(), int(int64_t(gained) * 100 / capacity));
    building.SetStored(0);
    refresh(&building);
    const engine::Color3 yellow{255, 255, 0}, cyan{0, 255, 255};
    NodeTips::floatText(building.GetNode(), engine::formatText("+%d", gained),
                        makesDew(building) ? cyan : yellow);
}

}  // namespace

Gathering::Harvest* Gathering::harvestOf(const Building& building) {
    if (building.isA(HouseKind::PennyMill)) return &m_coins;
    if (building.isA(HouseKind::DewPress)) return &m_dew;
    return nullptr;
}

bool Gathering::gather(Building* building, Way way) {
    if (Screens::isWindowOpen() || Screens::isPanelOpen()) return false;
    deselectOthers(building);
    if (!building || building->GetLvl() == 0 || building->GetStored() < 1) return false;
    if (way == ByTap && !building->IsCollectable()) return false;

    int64_t gained = 0;
    Harvest* harvest = harvestOf(*building);
    if (harvest) {
        const int64_t room = int64_t(mostOf(*building)) - heldOf(*building);
        if (room <= 0) {
            if (way == ByButton) sayResFull(makesDew(*building) ? Resource::Dew : Resource::Coins);
            return false;
        }
        const auto stored = int32_t(building->GetStored());
        gained = std::clamp<int64_t>(room - harvest->pending, 0, stored);
        harvest->pending += stored;
    }
    send(request(1319, building->GetID()));
    if (!building->GetNode() || !building->GetBuildLvlInfo()) return false;

    showEmptied(*building, int(gained));
    constexpr uint16_t coinSound = 166, dewSound = 167;
    if (harvest) AudioManager::Instance()->PlayEffect(makesDew(*building) ? dewSound : coinSound);
    if (!m_next) {  // now collects from the other buildings, too
        m_next = 0;
        gatherNext();
    }
    return true;
}

void Gathering::bubbleTapped(Building* building) {
    Harvest* harvest = harvestOf(*building);
    if (!harvest || harvest->ignoresTaps) return;
    harvest->ignoresTaps = true;
    harvest->sinceTap = 0;
    if (!harvest->before) harvest->before = heldOf(*building);
    gather(building, ByTap);
}

// Collects from some of the other buildings whose kind was tapped. After the last building, clears `before`
// and `pending`.
void Gathering::gatherNext() {
    const BuildingList& buildings = GetMainPlayer()->GetBuildingList();
    int gathered = 0;
    for (auto at = std::next(buildings.begin(), long(std::min(*m_next, buildings.size())));
         at != buildings.end() && gathered < MostAtOnce; ++at) {
        ++*m_next;
        Building* building = at->second;
        const Harvest* harvest = harvestOf(*building);
        if (!harvest || !harvest->before) continue;
        const bool fits = *harvest->before + harvest->pending <= mostOf(*building);
        if (fits && gather(building, ByTap)) ++gathered;
    }
    if (*m_next < buildings.size()) return;
    m_next.reset();
    for (Harvest* harvest : {&m_coins, &m_dew}) {
        harvest->before.reset();
        harvest->pending = 0;
    }
}

void Gathering::update(float seconds) {
    if (m_next) gatherNext();
    for (Harvest* harvest : {&m_coins, &m_dew}) {
        if (!harvest->ignoresTaps) continue;
        if (harvest->sinceTap > TapGuard)
            harvest->ignoresTaps = false;
        else
            harvest->sinceTap += seconds;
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
    return playerGathering->gather(building, tapped ? Gathering::ByTap : Gathering::ByButton);
}
