// Heroes who strengthen a tower: up to three can be in it. The tower's bonus grows with their levels and
// skills.
#include <algorithm>
#include <utility>

#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Heroes/HeroNews.h"
#include "Classes/Logic/Heroes/Heroes.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/Owners.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/Messages.h"

void PlayerBase::Server_RespBuildingBindHero(const MSG_RESP_BUILDINGBINDHERO& m) {
    for (const MSG_BUILDINGBINDHERO& record : Message::entries(m.towers, m.count)) {
        Building* tower = GetBuilding(record.building);
        if (!tower || !tower->isA(HouseType::Defence)) continue;
        MSG_BUILDINGBINDHERO& crew = m_boundHeroes[record.building];
        for (uint8_t id : Message::entries(crew.heroes, crew.count))
            if (Hero* hero = GetHeroById(id)) hero->tower = 0;
        crew = record;
        _reFlashBuildingBindHeros(tower);
        if (m_kind != OwnerKind::Main) continue;
        SceneManager::GetInstance()->GetSelfScene()->RefreshSelectedStatus(tower);
        HeroNews::towerHeroesChanged(tower);
    }
    StepManager::Instance()->checkStep(true);
}

void PlayerBase::_reFlashBuildingBindHeros(Building* tower) {
    // One bonus for each quality of heroes, by the sum of their experience.
    std::vector<BuildingBindHeroExpLevel>& bonuses = m_boundHeroLevels[tower->GetID()];
    bonuses.clear();
    const auto kind = uint8_t(std::max(towerKind(kindOf(*tower->GetBuildInfo())), 0));
    const MSG_BUILDINGBINDHERO& crew = m_boundHeroes[tower->GetID()];
    for (uint8_t id : Message::entries(crew.heroes, crew.count)) {
        Hero* hero = GetHeroById(id);
        if (!hero || !hero->GetHeroInfo()) continue;
        hero->tower = crew.building;
        const T_SkillInfo* skill = skillTables().GetSkillInfo(hero->GetSkillId());
        const int exp =
            StaticDB::Instance()->GetHeroBindBuildingExp(skill ? skill->Lvl : 1, int(hero->GetLvl()));
        const uint8_t quality = hero->GetHeroInfo()->Quality;
        auto bonus = std::ranges::find(bonuses, quality, &BuildingBindHeroExpLevel::quality);
        if (bonus == bonuses.end()) bonus = bonuses.emplace(bonuses.end());
        bonus->SetExp(kind, quality, bonus->exp + uint32_t(exp));
    }
    _reFlashBuildingBindHerosNode(tower);
}

void Player::ReflashHeroTower() {
    for (int32_t id : std::exchange(towersToRefresh, {}))
        if (Building* tower = GetBuilding(id)) _reFlashBuildingBindHeros(tower);
}

void InstallHeroTowers() {
    Messages::on<MSG_RESP_BUILDINGBINDHERO>(
        [](auto& m) { Owners::of(m.userId)->Server_RespBuildingBindHero(m); });
}
