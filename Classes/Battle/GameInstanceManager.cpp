#include "Classes/Battle/GameInstanceManager.h"

#include <algorithm>
#include <map>

#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/Heroes.h"

using battle::Point;

GameInstanceManager* GameInstanceManager::Instance() {
    static GameInstanceManager manager(*SceneBattleInterface::Instance());
    return &manager;
}

// --- Defensive battle

void GameInstanceManager::PushGamePet(const MSG_RESP_INSTANCE_PET& m) {
    for (const auto& pet : Message::entries(m.entries, m.count))
        m_arrived.pets.push_back(
            {.skillLevel = pet.skillLevel, .kind = pet.kind, .level = pet.level, .owner = pet.owner});
}

void GameInstanceManager::PushGameHero(const MSG_RESP_INSTANCE_HERO& m) {
    if (!m.continues) Reset();
    for (const auto& hero : Message::entries(m.entries, m.count))
        m_arrived.heroes.push_back({.kind = hero.kind,
                                    .talent = hero.talent,
                                    .skillLevel = hero.skillLevel,
                                    .level = hero.level,
                                    .id = hero.id,
                                    .wave = m.wave});
    m_arrived.lastWave = std::max<int>(m_arrived.lastWave, m.wave);
}

void GameInstanceManager::PushGameSoldier(const MSG_RESP_INSTANCE_SOLDIER& m) {
    for (const auto& soldier : Message::entries(m.entries, m.count))
        m_arrived.soldiers.push_back(
            {.kind = soldier.kind, .level = soldier.level, .count = soldier.count, .wave = m.wave});
    m_arrived.lastWave = std::max<int>(m_arrived.lastWave, m.wave);
    if (!m.more) addAttackers();
}

HeroSpec GameInstanceManager::specOf(const HeroEntry& entry) const {
    HeroSpec spec = HeroSpec::of(entry);
    spec.skillLevel = entry.skillLevel;
    const auto pet = std::ranges::find(m_arrived.pets, entry.id, &PetEntry::owner);
    if (pet != m_arrived.pets.end())
        spec.pet = {
            .kind = pet->kind, .id = entry.id + PetIds, .level = pet->level, .skillLevel = pet->skillLevel};
    return spec;
}

void GameInstanceManager::addAttackers() {
    m_battles.clearAttackers();
    int attackers = 0;  // number of attackers, without pets
    for (int wave = 0; wave <= m_arrived.lastWave; ++wave) {
        const Point edge = m_battles.edge();
        for (const HeroEntry& entry : m_arrived.heroes)
            if (entry.wave == wave && m_battles.SpawnHero(specOf(entry), edge)) ++attackers;
        for (const SoldierEntry& entry : m_arrived.soldiers) {
            if (entry.wave != wave) continue;
            for (int i = 0; i < entry.count; ++i)
                if (m_battles.SpawnSoldier(entry.kind, entry.level, edge)) ++attackers;
        }
    }
    m_battles.AddMonsterAttackData(attackers);
    Reset();
}

// --- Hero invasion: those of one group come from the same side

void GameInstanceManager::PushInvaders(const MSG_RESP_HERO_INVADE_HERO& m) {
    const auto entries = Message::entries(m.entries, m.count);
    Reset();
    if (m.refused || entries.empty()) return;
    m_battles.clearAttackers();
    // Chooses the random edges of all groups before it places the first hero, since that uses random numbers,
    // too. It has to stay so, as all devices do the same.
    std::map<uint8_t, Point> edges;
    for (const auto& hero : entries)
        if (!edges.contains(hero.group)) edges[hero.group] = m_battles.edge();
    int heroes = 0;
    for (const auto& hero : entries) {
        HeroSpec spec = HeroSpec::of(hero);
        spec.skillLevel = hero.skillLevel;
        if (m_battles.SpawnHero(spec, edges[hero.group])) ++heroes;
    }
    m_battles.AddHeroAttackData(heroes);
}

// --- Guardians

constexpr int NoRace = -1;

// Returns the race with the most heroes; `NoRace` if there are no heroes, or if two races have the most.
static int mostFrequent(const std::map<int, int>& heroesOfRaces) {
    int found = NoRace, most = 0;
    for (const auto& [race, heroes] : heroesOfRaces) {
        if (heroes == most) found = NoRace;
        if (heroes > most) found = race, most = heroes;
    }
    return found;
}

int GameInstanceManager::GetProtectorRace(const std::vector<uint16_t>& heroes) {
    std::map<int, int> counts;
    for (uint16_t id : heroes)
        if (const T_HeroInfo* row = heroTables().GetHeroInfo(id)) ++counts[row->Race];
    return mostFrequent(counts);
}

ProtectorData GameInstanceManager::GetProtectorData(int race, int level) {
    const T_HeroCamp* camp = heroCampTables().GetHeroCampInfo(uint16_t(race));
    const T_HeroCampLvlInfo* row = heroCampTables().GetHeroCampLvlInfo(uint16_t(race), uint16_t(level));
    if (!camp || !row) return {};
    return {.race = race,
            .level = row->level,
            .skillLevel = uint16_t(row->CaSkill.level),
            .talentSkillId = uint16_t(row->CaSkill.skill),
            .manaDivisor = camp->CaMP};
}

ProtectorData GameInstanceManager::GetProtectorData(const std::vector<const Hero*>& heroes) {
    // For each race: its number of heroes, and the guardian's level that its first hero has.
    std::map<int, int> counts, levels;
    for (const Hero* hero : heroes) {
        if (!hero->GetProtectorLv() || !hero->GetHeroInfo()) continue;
        const int race = hero->GetHeroInfo()->Race;
        ++counts[race];
        levels.try_emplace(race, hero->GetProtectorLv());
    }
    const int race = mostFrequent(counts);
    return race == NoRace ? ProtectorData{} : GetProtectorData(race, levels[race]);
}
