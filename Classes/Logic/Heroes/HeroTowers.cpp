// Heroes who strengthen a tower: up to three can be in it. The tower's bonus grows with their levels and
// skills.
#include "Classes/Data/HouseKinds.h"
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
        MSG_BUILDINGBINDHERO& kept = m_boundHeroes[record.building];
        for (uint8_t id : Message::entries(kept.heroes, kept.count))
            if (Hero* hero = GetHeroById(id)) hero->tower = 0;
        kept = record;
        _reFlashBuildingBindHeros(tower);
        if (m_kind != OwnerKind::Main) continue;
        SceneManager::GetInstance()->GetSelfScene()->RefreshSelectedStatus(tower);
        HeroNews::towerHeroesChanged(tower);
    }
    StepManager::Instance()->checkStep(true);
}

void PlayerBase::_reFlashBuildingBindHeros(Building* tower) {
    std::vector<BuildingBindHeroExpLevel>& levels = m_boundHeroLevels[tower->GetID()];
    levels.clear();
    const auto kind = uint8_t(std::max(towerKind(kindOf(*tower->GetBuildInfo())), 0));
    const MSG_BUILDINGBINDHERO& record = m_boundHeroes[tower->GetID()];
    for (uint8_t id : Message::entries(record.heroes, record.count)) {
        Hero* hero = GetHeroById(id);
        if (!hero || !hero->GetHeroInfo()) continue;
        hero->tower = record.building;
        const T_SkillInfo* skill = skillTables().GetSkillInfo(hero->GetSkillId());
        const int exp =
            StaticDB::Instance()->GetHeroBindBuildingExp(skill ? skill->Lvl : 1, int(hero->GetLvl()));
        const uint8_t quality = hero->GetHeroInfo()->Quality;
        auto same = std::find_if(levels.begin(), levels.end(),
                                 [=](const BuildingBindHeroExpLevel& l) { return l.quality == quality; });
        if (same == levels.end()) same = levels.emplace(levels.end());
        same->SetExp(kind, quality, same->exp + uint32_t(exp));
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
