#include "Classes/Battle/GameInstanceManager.h"

#include <algorithm>
#include <map>

#include "Classes/Battle/FightCamera.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/Heroes.h"
#include "Classes/Logic/Object/GameState.h"

using battle::Point;

namespace {

bool isIn(E_Game_State state) { return gameState() == state; }

// Everybody is on the map. Pets don't count: they go with their heroes.
void arrived(int attackers) {
    constexpr float seconds = 0.6f;
    FightCamera::begin(seconds);
    for (BattleScreen* screen : BattleHub::get().screens) screen->BattleBegin(attackers);
}

void clearAttackers() {
    SceneBattleProcessor::Instance()->ClearBattleObject(CampAttacker);
    SceneBattleInterface::Instance()->ReSetTeamId(-1);
}

}  // namespace

GameInstanceManager* GameInstanceManager::Instance() {
    static GameInstanceManager manager;
    return &manager;
}

// --- Defensive battle

void GameInstanceManager::PushGamePet(const MSG_RESP_INSTANCE_PET& m) {
    if (!isIn(StateDefence)) return Reset();
    for (const auto& pet : Message::entries(m.entries, m.count))
        m_pets.push_back({pet.skillLevel, pet.staticId, pet.level, pet.owner});
}

void GameInstanceManager::PushGameHero(const MSG_RESP_INSTANCE_HERO& m) {
    if (!isIn(StateDefence)) return Reset();
    if (!m.continues) Reset();
    for (const auto& hero : Message::entries(m.entries, m.count))
        m_heroes.push_back({hero.staticId, hero.talentId, hero.skillLevel, hero.level, hero.heroId, m.wave});
    m_lastWave = std::max<int>(m_lastWave, m.wave);
}

void GameInstanceManager::PushGameSoldier(const MSG_RESP_INSTANCE_SOLDIER& m) {
    if (!isIn(StateDefence)) return Reset();
    for (const auto& soldier : Message::entries(m.entries, m.count))
        m_soldiers.push_back({soldier.staticId, soldier.level, soldier.count, m.wave});
    m_lastWave = std::max<int>(m_lastWave, m.wave);
    if (!m.more) attack();
}

Hero* GameInstanceManager::heroOf(const HeroEntry& entry) const {
    constexpr int PetIds = 1000;
    HeroSpec spec{.kind = entry.staticId,
                  .id = entry.heroId,
                  .level = entry.level,
                  .skillLevel = entry.skillLevel,
                  .talent = entry.talentId};
    auto pet = std::find_if(m_pets.begin(), m_pets.end(),
                            [&](const PetEntry& p) { return p.owner == entry.heroId; });
    if (pet != m_pets.end())
        spec.pet = {.kind = pet->staticId,
                    .id = entry.heroId + PetIds,
                    .level = pet->level,
                    .skillLevel = pet->skillLevel};
    return spec.makeForBattle();
}

void GameInstanceManager::attack() {
    SceneBattleInterface* battles = SceneBattleInterface::Instance();
    clearAttackers();
    int heroes = 0;
    for (int wave = 0; wave <= m_lastWave; ++wave) {
        const Point edge = SceneBattleProcessor::Instance()->region.GetRandPos();
        for (const HeroEntry& entry : m_heroes)
            if (entry.wave == wave && battles->SpawnHero(heroOf(entry), edge)) ++heroes;
        for (const SoldierEntry& entry : m_soldiers)
            for (int i = 0; entry.wave == wave && i < entry.count; ++i)
                battles->SpawnSoldier(entry.staticId, entry.level, edge);
    }
    battles->AddMonsterAttackData();
    const auto& attackers = SceneBattleProcessor::Instance()->policy.sides[CampAttacker];
    arrived(heroes + int(attackers.soldiers.size()));
    Reset();
}

// --- Hero invasion: those of one group come from the same side

void GameInstanceManager::PushInvaders(const MSG_RESP_HERO_INVADE_HERO& m) {
    const auto entries = Message::entries(m.entries, m.count);
    Reset();
    if (m.refused || !isIn(StateHeroInvasion) || entries.empty()) return;
    SceneBattleInterface* battles = SceneBattleInterface::Instance();
    clearAttackers();
    std::map<uint8_t, Point> edges;
    for (const auto& hero : entries)
        if (!edges.contains(hero.group))
            edges[hero.group] = SceneBattleProcessor::Instance()->region.GetRandPos();
    int heroes = 0;
    for (const auto& hero : entries)
        if (const HeroSpec spec{.kind = hero.staticId,
                                .id = hero.heroId,
                                .level = hero.level,
                                .skillLevel = hero.skillLevel,
                                .talent = hero.talentId};
            battles->SpawnHero(spec.makeForBattle(), edges[hero.group]))
            ++heroes;
    battles->AddHeroAttackData();
    arrived(heroes);
}

// --- Guardians

int GameInstanceManager::GetProtectorRace(const std::vector<uint16_t>& heroes) {
    std::map<int, int> counts;
    for (uint16_t id : heroes)
        if (const T_HeroInfo* row = heroTables().GetHeroInfo(id)) ++counts[row->Race];
    int race = -1, most = 0;
    for (const auto& [one, count] : counts) {
        if (count == most) race = -1;
        if (count > most) race = one, most = count;
    }
    return race;
}

ProtectorData GameInstanceManager::GetProtectorData(int folk, int level) {
    const T_HeroCamp* camp = heroCampTables().GetHeroCampInfo(uint16_t(folk));
    const T_HeroCampLvlInfo* row = heroCampTables().GetHeroCampLvlInfo(uint16_t(folk), uint16_t(level));
    if (!camp || !row) return {};
    return {folk, row->level, uint16_t(row->CaSkill[0]), uint16_t(row->CaSkill[1]), camp->CaMP};
}

ProtectorData GameInstanceManager::GetProtectorData(const std::vector<const Hero*>& heroes) {
    struct Folk {
        int count = 0, level = 0;
    };
    std::map<int, Folk> folks;
    for (const Hero* hero : heroes) {
        if (!hero->GetProtectorLv() || !hero->GetHeroInfo()) continue;
        Folk& folk = folks[hero->GetHeroInfo()->Race];
        if (!folk.count++) folk.level = hero->GetProtectorLv();
    }
    ProtectorData guardian;
    int most = 0;
    for (const auto& [race, folk] : folks) {
        if (folk.count == most) guardian = {};
        if (folk.count <= most) continue;
        most = folk.count;
        guardian = GetProtectorData(race, folk.level);
    }
    return guardian;
}
