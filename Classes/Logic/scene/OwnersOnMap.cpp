// Functions of `PlayerBase` that show a town on the map of its owner.
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/Owners.h"
#include "Classes/Logic/scene/GuildBanner.h"
#include "Classes/Logic/scene/SceneManager.h"

IScene* PlayerBase::baseScene() const {
    switch (m_kind) {
        case OwnerKind::Main: return SceneManager::GetInstance()->GetSelfScene();
        case OwnerKind::WorldBoss:  // first the layout is edited, then the battle begins
            if (IScene* laid = SceneManager::GetInstance()->FindScene(SceneKind::WorldBoss)) return laid;
            [[fallthrough]];
        case OwnerKind::Chosen:
        case OwnerKind::Dungeon: return SceneManager::GetInstance()->FindScene(SceneKind::Battle);
        case OwnerKind::Edit: return SceneManager::GetInstance()->FindScene(SceneKind::LayoutEdit);
        case OwnerKind::Guild: return SceneManager::GetInstance()->FindScene(SceneKind::Guild);
        case OwnerKind::Plan: return SceneManager::GetInstance()->FindScene(SceneKind::Guard);
        // Their maps have no town.
        case OwnerKind::SandTable:
        case OwnerKind::Uncharted:
        case OwnerKind::Watch:
        case OwnerKind::None:
        case OwnerKind::Count: break;
    }
    return nullptr;
}

void PlayerBase::showBuilding(Building* building) {
    IScene* scene = baseScene();
    if (!scene) return;
    scene->AddBuilding(building);
    if (building->bindsHero())
        _bindHeroBase(building, heroOn(*building));
    else if (building->isA(HouseType::Town) && building->GetBuildLvlInfo() && m_kind != OwnerKind::Guild)
        scene->UpdateCapacity(building);
    _reFlashBuildingBindHerosNode(building);
}

void PlayerBase::_reFlashBuildingBindHerosNode(Building* building) {
    if (!building->takesCrew()) return;
    if (IScene* scene = baseScene()) scene->SetAdvancedStatus(building, GetBuildingBindHerosValue(*building));
}

void PlayerBase::UpdateConsortiaBuilding() {
    Building* house = GetConsortiaBuilding();
    if (!house || !house->GetNode()) return;
    const bool mine = m_kind == OwnerKind::Main;
    if (!m_guildBanner) m_guildBanner = std::make_shared<GuildBanner>();
    const bool boss = m_guildBanner->update(*house->GetNode(), m_guild, mine);
    if (mine) SceneManager::GetInstance()->GetSelfScene()->UpdateChallengeConsoritaBoss(house, boss);
}
