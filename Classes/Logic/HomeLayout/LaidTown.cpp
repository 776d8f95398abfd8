#include "Classes/Logic/HomeLayout/LaidTown.h"

#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/scene/SelfScene.h"

MSG_RESP_BUILDINGBINDHERO emptyTowerList(int64_t user) {
    MSG_RESP_BUILDINGBINDHERO m{};
    m.userId = user;
    return m;
}

void LaidTown::copyHeroes() {
    for (auto [id, hero] : ownHeroes())
        if (hero->fights())
            if (Hero* copy = hero->Clone()) AddHero(copy);
}

HeroIds LaidTown::heroesOf(const Building& building) {
    if (building.bindsHero()) {
        const auto id = int32_t(building.GetStored());
        return id > 0 && GetHeroById(uint32_t(id)) ? HeroIds{id} : HeroIds{};
    }
    const MSG_BUILDINGBINDHERO& tower = GeBuildingBindHero(building.GetID());
    const auto heroes = Message::entries(tower.heroes, tower.count);
    return {heroes.begin(), heroes.end()};
}

void LaidTown::post(Building& building, const HeroIds& heroes) {
    if (building.bindsHero()) {
        _bindHeroBase(&building, heroes.empty() ? nullptr : GetHeroById(uint32_t(heroes[0])));
        if (auto* hill = dynamic_cast<SelfScene*>(baseScene())) hill->UpdateHeroSiteSpace(&building);
        return;
    }
    if (!building.takesCrew()) return;
    MSG_RESP_BUILDINGBINDHERO m = emptyTowerList(GetUserId());
    MSG_BUILDINGBINDHERO& tower = m.towers[m.count++];
    tower.building = uint16_t(building.GetID());
    for (int32_t hero : heroes)
        if (tower.count < std::size(tower.heroes) && hero > 0 && GetHeroById(uint32_t(hero)))
            tower.heroes[tower.count++] = uint8_t(hero);
    Server_RespBuildingBindHero(m);
}

void LaidTown::station(const Building& place, const Hero* hero) {
    Building* building = GetBuilding(place.GetID());
    if (!building) return;
    post(*building, hero ? HeroIds{hero->GetID()} : HeroIds{});
    stationed(building);
    changed();
}

void LaidTown::setCrew(const Building& tower, const std::vector<uint8_t>& heroes) {
    Building* building = GetBuilding(tower.GetID());
    if (!building) return;
    post(*building, {heroes.begin(), heroes.end()});
    crewChanged(building);
    changed();
}

std::vector<const Hero*> LaidTown::GetBattleHeros() const {
    std::vector<const Hero*> heroes;
    for (auto [id, hero] : GetHeroList())
        if (hero->site) heroes.push_back(hero);
    return heroes;
}
