// Trained soldiers: the number of each kind in each barracks, their figures on the home map, and the levels
// of the kinds, which the Drill School upgrades one at a time.
#include "Classes/Data/Soldiers.h"
#include "Classes/Data/Buildings.h"
#include "Classes/Data/SoldierTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Object/Soldier.h"
#include "Classes/Logic/Player/Owners.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Town/SoldierNews.h"
#include "Classes/Logic/Town/Town.h"
#include "Classes/Logic/Town/Training.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Net/BaseRecords.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "Classes/Platform/base/PaidActions.h"
#include "engine/base/Random.h"

namespace {

void schoolChanged() {
    SoldierNews::levelsChanged();
    StepManager::Instance()->checkStep();
    if (Building* school = GetMainPlayer()->GetTrainingBuilding())
        SceneManager::GetInstance()->GetSelfScene()->UpdateTraining(school);
}

// The highest number of figures around a barracks: as many as it can hold at its last level.
int mostFigures(const Building& barracks) {
    const T_BuildInfo* kind = barracks.GetBuildInfo();
    return kind && !kind->Levels.empty() ? int(kind->Levels.back().Soldiers_Total_Number) : 0;
}

void removeFigure(IScene* scene, Soldier* figure) {
    if (scene && scene->GetMapLayer()) scene->GetMapLayer()->RemoveNodeByData(figure);
    GameObjectManager::Instance()->DestoryObject(figure);
}

}  // namespace

// --- Figures on the map

void PlayerBase::_addSoldierNode(const Building* barracks, uint16_t soldier, int count) {
    IScene* scene = baseScene();
    NormalMap* map = scene ? scene->GetMapLayer() : nullptr;
    if (!map || !barracks || !barracks->GetNode()) return;
    auto* player = ActionPlayer::GetInstance();
    std::vector<Soldier*>& figures = m_soldiers[barracks->GetID()];
    for (count = std::min(count, mostFigures(*barracks) - int(figures.size())); count > 0; --count) {
        auto* made =
            static_cast<Soldier*>(GameObjectManager::Instance()->CreateObject(ObjectSoldier, soldier));
        if (!made) return;
        made->SetID(barracks->GetID());
        INode* figure = player->GetSoldierNode(made, GetSoldierLevel(soldier));
        player->RegisterRole(figure);
        player->PlayAction(figure, ActionStand, engine::randomInt() % Facing::Count);
        figure->setPosition(map->GetRandomPositionByNode(barracks->GetNode()));
        const T_SoldierInfo& kind = *made->GetSoldierInfo();
        // `Move_Type` is also the `NodeLayer`: soldiers who fly are drawn over all others.
        map->AddNode(figure, made, kind.Move_Type, float(kind.Move_Speed));
        figures.push_back(made);
    }
}

void PlayerBase::_removeSoldierNode(int32_t barracks, uint16_t soldier, int count) {
    std::erase_if(m_soldiers[barracks], [&](Soldier* figure) {
        if (count <= 0 || figure->GetBaseID() != soldier) return false;
        --count;
        removeFigure(baseScene(), figure);
        return true;
    });
}

void PlayerBase::_initSoldier() {
    m_soldierLevels.clear();
    m_trained.clear();
    for (const auto& [barracks, figures] : std::exchange(m_soldiers, {}))
        for (Soldier* figure : figures) removeFigure(baseScene(), figure);
}

// --- Levels

void Player::Server_RespSoldierLevel(const MSG_RESP_SOLDIERLEVEL& m) {
    soldierUpgrade = {.soldier = m.upgrading, .seconds = float(m.seconds)};
    for (const auto& entry : Message::entries(m.levels, m.count))
        m_soldierLevels[entry.soldier] = uint8_t(entry.level + 1);
    SoldierNews::levelsChanged();
}

void Player::Server_RespUpgradeSoldier(const MSG_RESP_UPGRADESOLDIER& m) {
    soldierUpgrade = {.soldier = m.soldier, .seconds = float(m.seconds)};
    schoolChanged();
}

void Player::Server_RespUpgradeSoldierComplete(const MSG_RESP_UPGRADESOLDIER& message) {
    const auto soldier = uint16_t(message.soldier);
    const T_SoldierInfo* kind = soldierTables().GetSoldierInfo(soldier);
    if (!kind) return;
    // A message that arrives twice must not exceed the highest level.
    m_soldierLevels[soldier] = uint8_t(std::min<size_t>(GetSoldierLevel(soldier) + 1u, kind->levels.size()));
    soldierUpgrade = {};
    SceneManager::GetInstance()->GetSelfScene()->UpdateSoldierLevel(soldier, GetSoldierLevel(soldier));
    schoolChanged();
}

void Player::Server_RespSoldierInfo(const MSG_RESP_SOLDIERINFO& m) {
    const auto soldiers = Message::entries(m.soldiers, m.count);
    if (m.kind == m.NewlyTrained) {
        for (SoldierCount entry : soldiers) playerTraining->finish(m.barracks, entry.soldier, entry.count);
        SoldierNews::queueChanged();
        StepManager::Instance()->checkStep();
    } else {
        for (SoldierCount entry : soldiers) m_trained[m.barracks][entry.soldier] = entry.count;
        if (m.last) {  // the numbers are complete: the figures are added while the game loads
            int32_t total = 0;
            for (const auto& [barracks, kinds] : m_trained)
                for (auto [soldier, count] : kinds) total += count;
            GameLogic::Instance()->RegisterLoad(LoadSoldiers, engine::bind(this, &Player::_load_Soldier),
                                                total);
        }
    }
    SelfScene* home = SceneManager::GetInstance()->GetSelfScene();
    if (Building* barracks = GetBuilding(m.barracks)) home->UpdateBarrackSpace(barracks);
}

bool Player::AddTrainedSoldiers(int32_t barracks, uint16_t soldier, int change) {
    int32_t& trained = m_trained[barracks][soldier];
    if (change < 0 && trained <= 0) return false;
    change = std::max(change, -trained);
    trained += change;
    if (change > 0)
        _addSoldierNode(GetBuilding(barracks), soldier, change);
    else
        _removeSoldierNode(barracks, soldier, -change);
    SoldierNews::squadChanged(barracks);
    return true;
}

// Adds the figures of one kind in one barracks per step. `position` counts soldiers.
bool Player::_load_Soldier(int32_t& position) {
    int32_t group = 0;
    for (const auto& [barracks, kinds] : m_trained) {
        for (auto [soldier, count] : kinds) {
            group += count;
            if (position >= group) continue;
            _addSoldierNode(GetBuilding(barracks), soldier, count);
            position = group;
            return false;
        }
    }
    return true;
}

void Player::_initSoldier() {
    PlayerBase::_initSoldier();
    soldierUpgrade = {};
}

static int trainedOf(int32_t barracks, uint16_t soldier) {
    const auto& trained = GetMainPlayer()->GetTrainedSoldiers();
    const auto here = trained.find(barracks);
    if (here == trained.end()) return 0;
    const auto kind = here->second.find(soldier);
    return kind == here->second.end() ? 0 : kind->second;
}

// Corrects the numbers of soldiers after a battle, as the server counts them.
static void RespBattleSoldierInfo(const MSG_RESP_SOLDIERINFO& m) {
    Player& player = *GetMainPlayer();
    if (m.userId != player.GetUserId()) return;
    for (SoldierCount entry : Message::entries(m.soldiers, m.count)) {
        const int change = entry.count - trainedOf(m.barracks, entry.soldier);
        if (change) player.AddTrainedSoldiers(m.barracks, entry.soldier, change);
    }
    if (Building* barracks = player.GetBuilding(m.barracks))
        SceneManager::GetInstance()->GetSelfScene()->UpdateBarrackSpace(barracks);
}

void InstallSoldiers() {
    Messages::on<MSG_RESP_SOLDIERINFO>(1401,
                                       [](auto& m) { Owners::of(m.userId)->Server_RespSoldierInfo(m); });
    Messages::on<MSG_RESP_SOLDIERLEVEL>([](auto& m) { Owners::of(m.userId)->Server_RespSoldierLevel(m); });
    Messages::on<MSG_RESP_SOLDIERINFO>(1419, RespBattleSoldierInfo);
    Messages::on<MSG_RESP_UPGRADESOLDIER>(
        1412, [](auto& message) { GetMainPlayer()->Server_RespUpgradeSoldier(message); });
    Messages::on<MSG_RESP_UPGRADESOLDIER>(
        1413, [](auto& message) { GetMainPlayer()->Server_RespUpgradeSoldierComplete(message); });
    PaidActions::on(PayUpgradeSoldier, [](int32_t soldier) { sendOnce(request(1411, soldier)); });
    PaidActions::on(PayFinishSoldierUpgrade, [](const PaidArgs&) { sendOnce(request(1415), {1413}); });
    PlayerHub::on(PlayerHub::Tick::Soldiers, [](float seconds) {
        float& left = GetMainPlayer()->soldierUpgrade.seconds;
        left = std::max(left - seconds, 0.f);
        playerTraining->update(seconds);
    });
}
