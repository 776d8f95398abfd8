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

// Null for a kind that isn't known.
Building* makeHouse(int id, uint16_t kind, uint8_t level, TeamDefendPoint at) {
    auto* house = static_cast<Building*>(GameObjectManager::Instance()->CreateObject(ObjectBuilding, kind));
    if (!house) return nullptr;
    house->SetID(id);
    house->SetPos(at.x, at.y);
    house->SetLvl(level);
    house->SetWorkTime(0);
    house->SetStored(0);
    return house;
}

// What all of them have built, one member after the other.
class CommonBase {
public:
    CommonBase(ChoosePlayer& owner, std::function<void(Building&)> joinBattle)
        : m_owner(owner), m_joinBattle(std::move(joinBattle)) {}
    void add(const TeamDefend::Fighter& fighter);
    void sendCrews() const;
    const std::vector<Hero*>& ownHeroes() const { return m_own; }

private:
    Hero* post(const TeamDefendPlayerInfo& player, size_t porch, Building& house);
    void man(Building& tower, int kind, const TeamDefendBuilding::Crew& crew);

    ChoosePlayer& m_owner;
    std::function<void(Building&)> m_joinBattle;
    MSG_RESP_ECTYPEBUILDINGPLUS m_crews{};
    std::vector<Hero*> m_own;  // the player's
    int m_members = 0, m_lastHouse = 0;
};

void CommonBase::add(const TeamDefend::Fighter& fighter) {
    const TeamDefendBuilding& layout = fighter.player.layout;
    SceneBattleInterface::Instance()->ReSetTeamId(fighter.player.userId);
    std::vector<const Hero*> heroes;
    size_t porch = 0, tower = 0;
    const auto houses = Message::entries(layout.houses, layout.count);
    for (size_t i = 0; i < houses.size(); ++i) {
        const uint16_t kind = houses[i].kind;
        Building* house = makeHouse(++m_lastHouse, kind, levelIn(layout, kind), fighter.places[i]);
        if (!house) continue;
        if (house->isA(HouseKind::HeroPorch) && porch < std::size(layout.porches))
            if (const Hero* hero = post(fighter.player, porch++, *house)) heroes.push_back(hero);
        // Also a tower that finds no place has had its crew.
        const int way = towerKind(kindOf(*house->GetBuildInfo()));
        const TeamDefendBuilding::Crew* crew =
            way >= 0 && tower < std::size(layout.towers) ? &layout.towers[tower++] : nullptr;
        if (!m_owner._addBuilding(house, true)) {
            GameObjectManager::Instance()->DestoryObject(house);
            continue;
        }
        m_joinBattle(*house);
        if (crew && crew->count) man(*house, way, *crew);
    }
    SceneBattleInterface::Instance()->PushProtector(GameInstanceManager::GetProtectorData(heroes),
                                                    CampDefender, fighter.player.userId);
    ++m_members;
}

Hero* CommonBase::post(const TeamDefendPlayerInfo& player, size_t porch, Building& house) {
    Hero* hero = heroOf(player, porch, m_members);
    if (!hero) return nullptr;
    m_owner.AddHero(hero);
    house.SetStored(float(hero->GetID()));
    if (player.userId == GetMainPlayer()->GetUserId()) m_own.push_back(hero);
    return hero;
}

void CommonBase::man(Building& tower, int kind, const TeamDefendBuilding::Crew& crew) {
    if (m_crews.count == std::size(m_crews.towers)) return;
    auto& entry = m_crews.towers[m_crews.count++];
    entry.building = uint16_t(tower.GetID());
    auto& bonuses = m_owner.GetBuildingBindHeroLevelInfo(tower.GetID());
    for (uint8_t slot = 0; slot < std::size(crew.levels); ++slot) {
        entry.levels[slot] = crew.levels[slot];
        if (crew.levels[slot]) bonuses.emplace_back().SetLevel(uint8_t(kind), slot, crew.levels[slot]);
    }
    m_owner._reFlashBuildingBindHerosNode(&tower);
}

void CommonBase::sendCrews() const {
    for (const auto& tower : Message::entries(m_crews.towers, m_crews.count))
        SceneBattleProcessor::Instance()->region.AddBuildingBindHeroLevel(tower.building, tower.levels);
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
    SceneBattleInterface::Instance()->InitRegionInfo(map);
    forBattle = true;
    SetName(GetTextInfo(uint32_t(stage->NameID)));

    CommonBase base(*this, [this](Building& house) { joinBattle(house); });
    for (const TeamDefend::Fighter& fighter : fighters) base.add(fighter);
    base.sendCrews();
    if (!Battles::begin({.state = StateTeamDefendBattle, .enemy = this, .guarded = false})) return;
    TeamDefend::battleBegins(base.ownHeroes());
}
