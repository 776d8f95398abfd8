#include "Classes/Battle/CoopField.h"

#include <algorithm>

#include "Classes/Battle/GameInstanceManager.h"
#include "Classes/Data/MagicTables.h"
#include "Classes/Logic/scene/map/SceneMap.h"

using battle::Point;

namespace {
constexpr int DeadUnitsStay = 1800;  // frames until dead units can't be found by id
constexpr uint8_t SpellLevel = 1;

// `entry`: a tower, or a Hero Porch.
EctypeBuilding buildingOf(const auto& entry) {
    return {.id = entry.id, .x = entry.x, .y = entry.y, .level = entry.level, .staticId = entry.kind};
}
}  // namespace

void CoopTeams::add(const MSG_RESP_MPVE_SOULARMS& m) {
    for (const auto& entry : Message::entries(m.entries, m.count)) soulArms[entry.hero] = entry.arms;
}
void CoopTeams::add(const MSG_RESP_MPVE_PET& m) {
    for (const auto& entry : Message::entries(m.entries, m.count))
        pets[entry.hero] = {.kind = entry.kind,
                            .id = entry.hero + PetIds,
                            .level = entry.level,
                            .skillExp = uint32_t(entry.skillExp)};
}
void CoopTeams::add(const MSG_RESP_MPVE_HEROADDATTR& m) {
    for (const auto& entry : Message::entries(m.entries, m.count)) skins[entry.hero] = entry;
}

const RoomPlayerHero* CoopTeams::find(uint16_t hero) const {
    const auto found = std::ranges::find(heroes, hero, &RoomPlayerHero::id);
    return found == heroes.end() ? nullptr : &*found;
}

HeroSpec CoopTeams::specOf(const RoomPlayerHero& hero) const {
    HeroSpec spec = HeroSpec::of(hero);
    spec.skillExp = uint32_t(hero.skillExp);
    if (const auto arms = soulArms.find(hero.id); arms != soulArms.end()) spec.soulArms = arms->second;
    if (const auto skin = skins.find(hero.id); skin != skins.end()) spec.skin = skin->second.skin;
    if (const auto pet = pets.find(hero.id); pet != pets.end()) spec.pet = pet->second;
    return spec;
}

// --- A round

void CoopField::begin(const MSG_RESP_MPVE_INFO& info, bool isFirstRound) {
    const CBaseAreaInfo* ground = SceneMap::Instance()->GetAreaInfo(Maps::FogRoad);
    m_round = info.round + 1;
    m_checksums[m_round].clear();
    m_battle.policy.recycleFrames = DeadUnitsStay;
    // In the first round the seed is set before the map, in later rounds after it. It has to stay so, as all
    // devices do the same.
    if (isFirstRound) m_battle.SetRandomSeed(info.seed);
    m_battle.InitRegionInfo(ground ? *ground : CBaseAreaInfo{});
    if (!isFirstRound) m_battle.SetRandomSeed(info.seed);
}

// Computes as the servers do: in single precision, then in double.
void CoopField::setPercentages(uint16_t id, uint16_t health, uint16_t attack) {
    using Change = QZ_Scene_Addtional;
    const auto factor = [](uint16_t percent) { return double(float(percent) * 0.01f); };
    const std::pair<Change::Attribute, uint16_t> changes[] = {
        {Change::HP, health}, {Change::MaxHP, health}, {Change::Attack, attack}};
    for (auto [attribute, percent] : changes)
        m_battle.SetSceneAddtional({.id = id, .attribute = attribute, .factor = factor(percent)});
}

void CoopField::add(const MSG_RESP_MPVE_INFO& info, const CoopWave& wave) {
    addTowers(info, wave.towers);
    for (const PveTeamHeroBase& base : wave.bases) addBuilding(info, buildingOf(base));
    for (const PveTeamHero& hero : wave.heroes) addDefender(info, hero);
}

void CoopField::addBuilding(const MSG_RESP_MPVE_INFO& info, const EctypeBuilding& entry) {
    setPercentages(entry.id, info.buildingHP, info.buildingAttack);
    m_battle.PushDungeonBuilding(entry, m_units.build(entry));
}

void CoopField::addTowers(const MSG_RESP_MPVE_INFO& info, const std::vector<PveTeamTower>& towers) {
    MSG_RESP_ECTYPEBUILDINGPLUS bonuses{};
    for (const PveTeamTower& tower : towers) {
        addBuilding(info, buildingOf(tower));
        const bool hasBonus = std::ranges::any_of(tower.bonus, [](uint8_t level) { return level > 0; });
        if (!hasBonus || bonuses.count == std::size(bonuses.towers)) continue;
        auto& bonus = bonuses.towers[bonuses.count++];
        bonus.building = tower.id;
        std::copy_n(tower.bonus, std::size(tower.bonus), bonus.levels);
    }
    m_units.strengthen(bonuses);
    for (const auto& tower : Message::entries(bonuses.towers, bonuses.count))
        m_battle.region.AddBuildingBindHeroLevel(tower.building, tower.levels);
}

void CoopField::addDefender(const MSG_RESP_MPVE_INFO& info, const PveTeamHero& entry) {
    HeroSpec spec = HeroSpec::of(entry);
    spec.skillLevel = entry.skillLevel;
    spec.soulArms = entry.soulArms;
    spec.site = entry.building;
    spec.pet = {.kind = entry.pet,
                .id = entry.id + PetIds,
                .level = entry.petLevel,
                .skillExp = uint32_t(entry.petSkillExp)};
    Hero* hero = m_units.make(spec);
    if (!hero || !m_battle.region.GetBaseBuilding(entry.building)) return;
    setPercentages(entry.id, info.heroHP, info.heroAttack);
    m_units.defends(*hero, entry.building);
    m_sides.ReSetTeamId(SceneBattleInterface::NoOwner);
    m_sides.PushDefenderHero(*hero, entry.building);
}

void CoopField::guard(const CoopTeams& teams) {
    std::vector<int64_t> owners;
    for (const RoomPlayerHero& hero : teams.heroes)
        if (const int64_t owner = hero.owner;
            owner && std::find(owners.begin(), owners.end(), owner) == owners.end())
            owners.push_back(owner);
    for (int64_t owner : owners) {
        std::vector<const Hero*> heroes;
        for (const RoomPlayerHero& hero : teams.heroes)
            if (hero.owner == owner)
                if (const Hero* made = m_units.make(teams.specOf(hero))) heroes.push_back(made);
        m_sides.PushProtector(GameInstanceManager::GetProtectorData(heroes), CampAttacker, owner);
    }
}

// --- Operations

CBaseSoldier* CoopField::apply(const BattleOperationPlace& place, const CoopTeams& teams) {
    const Point at{float(place.x), float(place.y)};
    if (place.kind == BattleOperationPlace::Spell) {
        const T_MagicLvlInfo* spell = magicTables().GetMagicLvlInfo(uint8_t(place.object), SpellLevel);
        if (!spell) return nullptr;
        m_units.casts(place.object, SpellLevel, at);
        // The spell works in this frame, even if the screen still shows it falling.
        m_battle.PlayerOperationInit();
        m_battle.magic.CastMagicFromPlayer(nullptr, uint16_t(spell->SkillID), at);
        return nullptr;
    }
    const RoomPlayerHero* entry = teams.find(place.object);
    Hero* hero = entry ? m_units.make(teams.specOf(*entry)) : nullptr;
    if (!hero) return nullptr;
    m_units.lands(*hero, at);
    m_sides.ReSetTeamId(place.user);
    CBaseSoldier* unit = m_sides.AddMonsterAttackHero(*hero, at);
    // Heroes from the last round enter before the first frame, and keep the HP that they had left.
    if (unit && m_battle.GetCurrFPS() == 0 && place.hp > 0) {
        unit->hp = place.hp;
        m_battle.tell(battle::HealthChanges{*unit});
    }
    return unit;
}

// --- Checksums

void CoopField::recordChecksum() {
    const auto frame = size_t(m_battle.GetCurrFPS());
    Checksums& checksums = m_checksums[m_round];
    if (checksums.size() == frame) checksums.push_back(digest());
}

uint64_t CoopField::digest() const {
    constexpr uint64_t basis = 14695981039346656037u, prime = 1099511628211u;  // FNV-1a
    uint64_t sum = basis;
    const auto add = [&sum](const CBaseObject& unit) {
        for (int64_t value : {int64_t(unit.primaryId), int64_t(unit.objectId), int64_t(unit.camp),
                              int64_t(unit.hp), int64_t(unit.x), int64_t(unit.y)})
            sum = (sum ^ uint64_t(value)) * prime;
    };
    for (const CBaseBuilding* unit : m_battle.region.buildings) add(*unit);
    for (const auto* units : {&m_battle.region.heroes, &m_battle.region.pets, &m_battle.region.soldiers})
        for (const CBaseSoldier* unit : *units) add(*unit);
    return sum;
}
