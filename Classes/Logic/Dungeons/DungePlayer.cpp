#include "Classes/Logic/Dungeons/DungePlayer.h"

#include "Classes/Battle/BattleHub.h"
#include "Classes/Battle/BattleNodes.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Player/Owners.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/life/GameAIManager.h"
#include "Classes/Net/Messages.h"
#include "engine/base/Random.h"

namespace {

SceneBattleProcessor& kernel() { return *SceneBattleProcessor::Instance(); }

}  // namespace

DungePlayer* DungePlayer::Instance() {
    static auto* player = new DungePlayer;
    return player;
}

void DungePlayer::ResetAll() {
    // First ends the battle that may still run, since its units are deleted.
    GameAIManager::Instance()->endBattle();
    kernel().EndBattle();
    SceneManager::GetInstance()->DeleteScene(SceneKind::Battle);
    SceneManager::GetInstance()->DeleteScene(SceneKind::HeroBattle);
    forgetPets();
    PlayerBase::ResetAll();
    m_bossDamage = m_bossMaxHP = 0;
    forgetFighters();
    m_soulArms.clear();
    m_skins.clear();
    teamMap = stageMap = Maps::FogRoad;
}

void DungePlayer::forgetFighters() {
    for (Heroes* side : {&m_own, &m_others, &m_bosses, &m_attendants})
        for (Hero* hero : std::exchange(*side, {})) {
            GameObjectManager::Instance()->DestoryObject(hero->companion);
            GameObjectManager::Instance()->DestoryObject(hero);
        }
}

void DungePlayer::UpdatePlayerData(E_UpdatePlayerType type) {
    for (BattleScreen* screen : BattleHub::get().screens) screen->UpdatePlayerStorage(type);
}

// --- Buildings

void DungePlayer::prepare(int map, int ground) {
    SceneManager::GetInstance()->GetScene(SceneKind::Battle, map);
    SceneBattleInterface::Instance()->InitRegionInfo(ground);
}

Building* DungePlayer::newBuilding(const EctypeBuilding& entry) {
    auto* building =
        static_cast<Building*>(GameObjectManager::Instance()->CreateObject(ObjectBuilding, entry.staticId));
    if (!building) return nullptr;
    building->SetID(entry.id);
    building->SetPos(uint16_t(entry.x), uint16_t(entry.y));
    building->SetLvl(uint8_t(entry.level + 1));
    return building;
}

bool DungePlayer::keep(Building* building, bool isShown) {
    if (_addBuilding(building, isShown)) return true;
    GameObjectManager::Instance()->DestoryObject(building);
    return false;
}

void DungePlayer::addBuildings(std::span<const EctypeBuilding> buildings, Porches porches) {
    for (const EctypeBuilding& entry : buildings) {
        Building* building = newBuilding(entry);
        if (!building) continue;
        building->SetStored(float(entry.value));
        const bool isShown = porches == PorchesShown || !building->isA(HouseKind::HeroPorch);
        if (!keep(building, isShown)) continue;
        if (CBaseBuilding* unit = kernel().PushDungeonBuilding(entry, building)) unit->shown = isShown;
    }
}

// Counts all that the buildings store: in dungeons, the player can rob the whole of it.
void DungePlayer::countLoot() {
    SetPlunderSacle(1);
    countStores();
}

void DungePlayer::Server_RespDungenBuilding(const MSG_RESP_ECTYPEBUILDING& m) {
    prepare(stageMap, Maps::FogRoad);
    addBuildings(Message::entries(m.buildings, m.count));
    if (m.isLast == 1) countLoot();
}

void DungePlayer::Server_RespCampDungeonBuilding(const MSG_RESP_ECTYPEBUILDING& m) {
    prepare(Maps::GuardiansSteps, Maps::GuardiansSteps);
    addBuildings(Message::entries(m.buildings, m.count));
}

void DungePlayer::Server_RespTeamDungeonBuilding(const MSG_RESP_TEAMDUNGEONBUILDING& m) {
    prepare(teamMap, Maps::FogRoad);
    addBuildings(Message::entries(m.buildings, m.count), PorchesHidden);
    if (m.isLast == 1) countLoot();
}

Building* DungePlayer::showHouse(const EctypeBuilding& entry) {
    constexpr bool isShown = true;
    Building* building = newBuilding(entry);
    return building && keep(building, isShown) ? building : nullptr;
}

void DungePlayer::showGuard(Hero& hero, uint16_t site) {
    if (Building* building = GetBuilding(site)) _bindHeroBase(building, &hero);
}

void DungePlayer::clearTown() {
    _initHero();
    _initBuilding();
}

void DungePlayer::Server_RespDungenBuildingPlus(const MSG_RESP_ECTYPEBUILDINGPLUS& m) {
    showBonuses(m);
    for (const auto& tower : Message::entries(m.towers, m.count))
        kernel().region.AddBuildingBindHeroLevel(tower.building, tower.levels);
}

void DungePlayer::showBonuses(const MSG_RESP_ECTYPEBUILDINGPLUS& m) {
    for (const auto& entry : Message::entries(m.towers, m.count)) {
        Building* tower = GetBuilding(entry.building);
        if (!tower || !tower->isA(HouseType::Defence)) break;  // any other building ends the list
        const int kind = towerKind(kindOf(*tower->GetBuildInfo()));
        if (kind < 0) continue;  // a tower without a crew
        std::vector<BuildingBindHeroExpLevel>& bonuses = GetBuildingBindHeroLevelInfo(entry.building);
        bonuses.clear();
        for (uint8_t quality = 0; quality < std::size(entry.levels); ++quality)
            if (const uint8_t level = entry.levels[quality])
                bonuses.emplace_back().SetLevel(uint8_t(kind), quality, level);
        _reFlashBuildingBindHerosNode(tower);
    }
}

// --- Soldiers and heroes

void DungePlayer::Server_RespDungenSoldier(const MSG_RESP_ECTYPESOLDIER& m) {
    for (const auto& entry : Message::entries(m.soldiers, m.count)) {
        m_soldierLevels[entry.soldier] = entry.level;
        m_trained[entry.barracks][entry.soldier] = entry.count;
        addSoldiers(entry.barracks, entry.soldier, entry.count);
    }
}

void DungePlayer::addHero(const HeroSpec& spec) {
    if (Hero* hero = spec.make()) AddHero(hero);
}

void DungePlayer::Server_RespDungenHero(const MSG_RESP_ECTYPEHERO& m) {
    _initHero();
    for (const auto& entry : Message::entries(m.heroes, m.count))
        addHero({.kind = entry.kind,
                 .id = entry.id,
                 .level = entry.level,
                 .skillLevel = entry.skillLevel + 1,
                 .site = entry.building});
}

// Keeps the heroes of earlier messages. The messages of other dungeons replace them.
void DungePlayer::Server_RespCampDungeonHero(const MSG_RESP_CAMPDUNGEONHERO& m) {
    for (const auto& entry : Message::entries(m.heroes, m.count))
        addHero({.kind = entry.kind,
                 .id = entry.id,
                 .level = entry.level,
                 .skillLevel = entry.skillLevel + 1,
                 .talent = entry.talent,
                 .posys = entry.posys,
                 .fateLevel = entry.fateLevel,
                 .soulArmsSkill = entry.soulArms,
                 .site = entry.building});
}

void DungePlayer::Server_RespTeamDungeonHero(const MSG_RESP_TEAMDUNGEONHERO& m) {
    _initHero();
    for (const auto& entry : Message::entries(m.heroes, m.count))
        addHero({.kind = entry.kind,
                 .id = entry.id,
                 .level = entry.level,
                 .skillLevel = entry.skillLevel + 1,
                 .talent = entry.talent,
                 .site = entry.building});
}

void DungePlayer::addPets(std::span<const EctypePet> pets) {
    for (const EctypePet& entry : pets)
        addPet({.kind = entry.kind,
                .id = entry.hero + PetIds,
                .level = entry.level,
                .skillLevel = entry.skillLevel},
               entry.hero);
}

void DungePlayer::addPet(const HeroSpec::Pet& pet, uint32_t owner) {
    Hero* made = pet.make();
    if (!made) return;
    Hero*& place = m_pets[pet.id];
    GameObjectManager::Instance()->DestoryObject(place);
    place = made;
    if (Hero* hero = GetHeroById(owner)) hero->companion = made;
}

Hero* DungePlayer::petOf(uint32_t hero) const {
    const auto pet = m_pets.find(int32_t(hero) + PetIds);
    return pet == m_pets.end() ? nullptr : pet->second;
}

void DungePlayer::forgetPets() {
    for (auto [id, hero] : GetHeroList()) hero->companion = nullptr;
    for (auto [id, pet] : std::exchange(m_pets, {})) GameObjectManager::Instance()->DestoryObject(pet);
}

void DungePlayer::Server_RespDungenPet(const MSG_RESP_ECTYPEPET& m) {
    forgetPets();
    addPets(Message::entries(m.pets, m.count));
}

// Keeps the pets of earlier messages. The messages of other dungeons replace them.
void DungePlayer::Server_RespCampDungeonPet(const MSG_RESP_CAMPDUNGEONPET& m) {
    addPets(Message::entries(m.pets, m.count));
}

// The heroes of a team arrive later: `attacker` gives them their pets.
void DungePlayer::Server_RespTeamDungeonPlayerPet(const MSG_RESP_TEAMDUNGEONPET& m) {
    forgetPets();
    for (const auto& entry : Message::entries(m.pets, m.count))
        addPet(
            {.kind = entry.kind, .id = entry.hero + PetIds, .level = entry.level, .skillExp = entry.skillExp},
            NoHeroYet);
}

void DungePlayer::Server_RespEctypeSoulArms(const MSG_RESP_ECTYPESOULARMS& m) {
    for (const EctypeSoulArms& arms : Message::entries(m.arms, m.count)) m_soulArms[arms.hero] = arms;
}

void DungePlayer::Server_RespTeamDungeonSoulArms(const MSG_RESP_TEAMDUNGEONSOULARMS& m) {
    m_soulArms.clear();
    for (const auto& entry : Message::entries(m.arms, m.count)) m_soulArms[entry.hero] = entry.arms;
}

void DungePlayer::Server_RespTeamDungeonHeroAddAttr(const MSG_RESP_TEAMDUNGEONHEROADDATTR& m) {
    m_skins.clear();
    for (const auto& entry : Message::entries(m.heroes, m.count)) m_skins[entry.hero] = entry;
}

int DungePlayer::randomFacing() {
    constexpr int directions = 8;
    return engine::randomInt() % directions;
}

void DungePlayer::showAt(Hero& hero, int column, int row) {
    const IScene* scene = SceneManager::GetInstance()->FindScene(SceneKind::Battle);
    NormalMap* map = scene ? scene->GetMapLayer() : nullptr;
    if (!map) return;
    const battle::Point at = kernel().region.stage.GetMapPositionByCell(column, row, SceneStage::Centre);
    BattleNodes::add(*map, hero, at, randomFacing());
}

void DungePlayer::postHeroes(const std::function<void(const Hero&, uint16_t building)>& push) {
    SceneBattleInterface::Instance()->ReSetTeamId(NoOwner);
    for (auto [id, hero] : GetHeroList()) {
        Building* building = GetBuilding(hero->site);
        if (!building) continue;
        _bindHeroBase(building, hero);
        // Without a visible porch, the hero isn't shown yet.
        if (building->isA(HouseKind::HeroPorch) && !building->GetNode()) {
            const int middle = building->GetBuildInfo()->Lattice1 / 2;
            showAt(*hero, building->GetX() + middle, building->GetY() + middle);
        }
        if (building->isA(HouseKind::CarvedPost))
            SceneBattleInterface::Instance()->PushHeroBindTotemBuild(*hero, uint16_t(building->GetID()));
        else
            push(*hero, uint16_t(building->GetID()));
    }
}

void InstallDungePlayer() {
    DungePlayer* player = DungePlayer::Instance();
    Owners::on(OwnerKind::Dungeon, player);
    Messages::on(1801, *player, &DungePlayer::Server_RespDungenInfo);
    Messages::on(1804, *player, &DungePlayer::Server_RespDungenBuilding);
    Messages::on(1805, *player, &DungePlayer::Server_RespDungenSoldier);
    Messages::on(*player, &DungePlayer::Server_RespDungenHero);
    Messages::on(*player, &DungePlayer::Server_RespDungenBuildingPlus);
    Messages::on(*player, &DungePlayer::Server_RespDungenPet);
    Messages::on(*player, &DungePlayer::Server_RespEctypeSoulArms);
    Messages::on(1817, *player, &DungePlayer::Server_RespCampDungeonInfo);
    Messages::on(1818, *player, &DungePlayer::Server_RespCampDungeonBuilding);
    Messages::on(*player, &DungePlayer::Server_RespCampDungeonHero);
    Messages::on(*player, &DungePlayer::Server_RespCampDungeonPet);
    Messages::on(*player, &DungePlayer::Server_RespTeamDungeonInfo);
    Messages::on(*player, &DungePlayer::Server_RespTeamDungeonBuilding);
    Messages::on(2627, *player, &DungePlayer::Server_RespDungenSoldier);
    Messages::on(*player, &DungePlayer::Server_RespTeamDungeonHero);
    Messages::on(*player, &DungePlayer::Server_RespTeamDungeonPlayerPet);
    Messages::on(*player, &DungePlayer::Server_RespTeamDungeonSoulArms);
    Messages::on(*player, &DungePlayer::Server_RespTeamDungeonHeroAddAttr);
    // Messages of the sand table that no other class handles.
    Messages::on(*player, &DungePlayer::Server_RespSandTablePvp);
    Messages::on(*player, &DungePlayer::Server_RespSandTableBossEX);
    Messages::on(*player, &DungePlayer::Server_RespSandTablePvpEX);
}
