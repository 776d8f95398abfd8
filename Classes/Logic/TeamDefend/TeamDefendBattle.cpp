// The battle of a whole room: everybody's buildings where the servers have put them, with the heroes whom each
// has posted.
#include "Classes/Battle/GameInstanceManager.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Object/HeroSpec.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Logic/TeamDefend/TeamDefend.h"
#include "Classes/Logic/scene/BattleScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/NetCenter/DungeonsRecords.h"

namespace {

constexpr int HomeHill = 7, FogRoad = 5, SecondGroup = 2;
constexpr int PetIds = 4 * TeamDefend::HeroesEach;

Hero* heroOf(const TeamDefendPlayerInfo& player, size_t porch, int member) {
    const TeamDefendBuilding::PorchHero& entry = player.layout.porches[porch];
    const TeamDefendPet& pet = player.helpers.pets[porch];
    const EctypeSoulArms& arms = player.helpers.arms[porch].arms;
    if (!entry.id) return nullptr;
    const int32_t id = member * TeamDefend::HeroesEach + entry.id;
    HeroSpec spec = HeroSpec::of(entry);
    spec.id = id;
    spec.skillLevel = entry.skillLevel;
    if (arms.hero == entry.id) spec.soulArms = arms;
    if (pet.kind && pet.hero == entry.id)
        spec.pet = {.kind = pet.kind, .id = id + PetIds, .level = pet.level, .skillExp = pet.skillExp};
    return spec.make();
}

// A room that isn't full stands in a corner of the ground.
void lookAtHouses(BaseScene* scene, const BuildingList& houses) {
    engine::Point sum;
    int count = 0;
    for (const auto& [id, house] : houses)
        if (const INode* node = house->GetNode()) sum = sum + node->getPosition(), ++count;
    if (scene && count) scene->GetMapLayer()->CameraMoveTo(int(sum.x) / count, int(sum.y) / count, 0);
}

}  // namespace

void ChoosePlayer::CreateTeamDefendBattle() {
    const T_TeamDefendInfo* stage = playerTeamDefend->stage();
    const std::vector<TeamDefend::Fighter> fighters = playerTeamDefend->fighters();
    if (!stage || fighters.empty()) return Battles::giveUp();
    ResetAll();
    const int map = playerTeamDefend->group() == SecondGroup ? FogRoad : HomeHill;
    auto* scene = SceneManager::GetInstance()->GetScene<BattleScene>(SceneKind::Battle, map);
    if (scene && scene->GetMapId() != map) scene->ChangeMap(map);
    SceneBattleInterface* battles = SceneBattleInterface::Instance();
    battles->InitRegionInfo(map);
    forBattle = true;
    SetName(GetTextInfo(uint32_t(stage->NameID)));

    MSG_RESP_ECTYPEBUILDINGPLUS crews{};
    std::vector<Hero*> own;
    int member = 0, lastId = 0;
    for (const TeamDefend::Fighter& fighter : fighters) {
        const TeamDefendBuilding& layout = fighter.player.layout;
        battles->ReSetTeamId(fighter.player.userId);
        std::vector<const Hero*> heroes;
        size_t porch = 0, tower = 0;
        const auto houses = Message::entries(layout.houses, layout.count);
        for (size_t i = 0; i < houses.size(); ++i) {
            ++lastId;
            auto* building = static_cast<Building*>(
                GameObjectManager::Instance()->CreateObject(ObjectBuilding, houses[i].kind));
            if (!building) continue;
            building->SetID(lastId);
            building->SetPos(fighter.places[i].x, fighter.places[i].y);
            building->SetLvl(levelIn(layout, houses[i].kind));
            building->SetWorkTime(0);
            building->SetStored(0);
            const bool isPorch = building->isA(HouseKind::HeroPorch);
            if (isPorch && porch < std::size(layout.porches))
                if (Hero* hero = heroOf(fighter.player, porch++, member)) {
                    AddHero(hero);
                    building->SetStored(float(hero->GetID()));
                    heroes.push_back(hero);
                    if (fighter.player.userId == GetMainPlayer()->GetUserId()) own.push_back(hero);
                }
            // Also a tower that finds no place has had its crew.
            const int kind = towerKind(kindOf(*building->GetBuildInfo()));
            const TeamDefendBuilding::Crew* crew =
                kind >= 0 && tower < std::size(layout.towers) ? &layout.towers[tower++] : nullptr;
            if (!_addBuilding(building, true)) {
                GameObjectManager::Instance()->DestoryObject(building);
                continue;
            }
            joinBattle(*building);
            if (!crew || !crew->count || crews.count == std::size(crews.towers)) continue;
            auto& bonuses = GetBuildingBindHeroLevelInfo(lastId);
            auto& entry = crews.towers[crews.count++];
            entry.building = uint16_t(lastId);
            for (uint8_t slot = 0; slot < std::size(crew->levels); ++slot) {
                entry.levels[slot] = crew->levels[slot];
                if (crew->levels[slot])
                    bonuses.emplace_back().SetLevel(uint8_t(kind), slot, crew->levels[slot]);
            }
            _reFlashBuildingBindHerosNode(building);
        }
        battles->PushProtector(GameInstanceManager::GetProtectorData(heroes), CampDefender,
                               fighter.player.userId);
        ++member;
    }
    if (crews.count)
        SceneBattleProcessor::Instance()->region.AddBuildingBindHeroLevel(
            {reinterpret_cast<const uint8_t*>(&crews), sizeof crews});
    if (!Battles::begin({.state = StateTeamDefendBattle, .enemy = this, .guarded = false})) return;
    TeamDefend::battleBegins(own);
    lookAtHouses(scene, GetBuildingList());
}
