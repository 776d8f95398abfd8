// Adds waves of monsters. Battles ask for them on AI frames only: a wave between two of them never comes.
#include "Classes/Battle/DefenceWaves.h"

#include <algorithm>

#include "Classes/Battle/FightCamera.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/EventTables.h"
#include "Classes/Data/Newest.h"
#include "Classes/Data/SoldierTables.h"
#include "Classes/Logic/Player/Player.h"

using battle::Point;
using battle::truncated;

namespace {
constexpr float CameraSeconds = 0.5f;

void countDown(int frames) {
    for (BattleScreen* screen : BattleHub::get().screens) screen->SetMonsterTime(frames);
}

// Called on AI frames after the last wave of the legion. `sinceLastWave`: frames since that wave.
void awaitEnd(int sinceLastWave) {
    countDown(LegionStays - Battle::AIFrames - sinceLastWave);
    if (sinceLastWave == LegionStays) GetMainPlayer()->FinishAttack();
}
}  // namespace

// Finds or adds the wave of a frame. Waves are sorted by frame, since the battle only waits for the next one.
static DefenceWave& waveAt(std::vector<DefenceWave>& waves, uint16_t frame) {
    auto next = std::ranges::lower_bound(waves, frame, {}, &DefenceWave::frame);
    if (next == waves.end() || next->frame != frame) next = waves.insert(next, DefenceWave{.frame = frame});
    return *next;
}

namespace {
struct Legion {
    std::vector<DefenceWave> waves;

    Legion() {
        for (const LegionInfo& row : worldTables().worldBossLegions()) {
            DefenceWave& wave = waveAt(waves, row.Frame);
            wave.heroCount = row.MonsterNum;
            wave.number = row.WaveNum;
            for (const LegionMonster& monster : row.monsters)
                wave.heroes.push_back({.kind = monster.hero,
                                       .talent = monster.talent,
                                       .level = monster.level,
                                       .skillLevel = monster.skillLevel});
        }
    }
};
}  // namespace

const std::vector<DefenceWave>& legionWaves() {
    static Newest<Legion> legion;
    return legion.get()->waves;
}

static bool hasRoomFor(const std::vector<DefenceWave>& waves, size_t newMonsters) {
    size_t all = newMonsters;
    for (const DefenceWave& wave : waves) {
        for (const auto& kind : wave.soldiers) all += kind.count;
        for (const auto& kind : wave.heroes) all += kind.count;
    }
    return all <= MostMonsters;
}
bool addMonsters(std::vector<DefenceWave>& waves, uint16_t frame, const DefenceWave::Soldiers& soldiers) {
    if (!hasRoomFor(waves, soldiers.count)) return false;
    waveAt(waves, frame).soldiers.push_back(soldiers);
    return true;
}
bool addMonsters(std::vector<DefenceWave>& waves, uint16_t frame, const DefenceWave::Heroes& heroes) {
    if (!hasRoomFor(waves, heroes.count)) return false;
    waveAt(waves, frame).heroes.push_back(heroes);
    return true;
}

bool SceneBattleInterface::addDueWave(uint16_t frame) {
    const E_Game_State state = m_battle.mode();
    const auto& source = BattleHub::get().mode(state).waves;
    if (!source) return true;
    const std::vector<DefenceWave>& waves = source();
    const bool isLegion = state == StateWorldBossBattle;
    const auto wave =
        std::ranges::find_if(waves, [=](const DefenceWave& other) { return other.frame >= frame; });
    if (wave == waves.end()) {
        if (!isLegion || waves.empty()) return true;
        awaitEnd(frame - waves.back().frame);
        return false;  // the attack isn't over until `awaitEnd` ends it
    }
    if (wave->frame > frame) return false;
    if (isLegion) {
        toScreens([&](BattleScreen& screen) { screen.ShowLegionWave(wave->number); });
        if (const auto next = wave + 1; next != waves.end())
            countDown(next->frame - frame + Battle::AIFrames);
        spawnLegion(*wave);
        FightCamera::begin(CameraSeconds);
    } else {
        spawn(*wave);
        if (state == StateGuildDefend) FightCamera::showAttackers(CameraSeconds);
    }
    return false;
}

// --- Monsters

void SceneBattleInterface::clearAttackers() {
    m_battle.ClearBattleObject(CampAttacker);
    ReSetTeamId(NoOwner);
}

void SceneBattleInterface::allCame(uint8_t wave, int attackers) {
    m_operations.addWave(wave, m_battle.GetCurrFPS());
    if (m_monsters) m_monsters->allCame(attackers);
}

// A random position near `centre`, so that monsters come in a group.
Point SceneBattleInterface::placeNear(Point centre) {
    const Point cell = m_battle.region.GetRandPos2(centre);
    return m_battle.region.stage.GetRandomPositionByCell(truncated(cell.x), truncated(cell.y));
}

// Both functions draw a position even if they then add nothing, so that the next random numbers are the same.

CBaseSoldier* SceneBattleInterface::SpawnSoldier(uint16_t id, uint8_t level, Point centre) {
    const Point at = placeNear(centre);
    if (!m_monsters || !soldierTables().GetSoldierInfo(id)) return nullptr;
    return AddMonsterAttackSoldier(id, level, at, m_monsters->soldier(id, level, at));
}

CBaseSoldier* SceneBattleInterface::SpawnHero(const HeroSpec& spec, Point centre) {
    const Point at = placeNear(centre);
    const Hero* hero = m_monsters ? m_monsters->hero(spec, at) : nullptr;
    return hero ? AddMonsterAttackHero(*hero, at) : nullptr;
}

static HeroSpec specOf(const DefenceWave::Heroes& monster, int id) {
    HeroSpec spec = HeroSpec::of(monster, id);
    spec.skillLevel = monster.skillLevel;
    return spec;
}

void SceneBattleInterface::spawn(const DefenceWave& wave) {
    const Point centre = edge();
    for (const DefenceWave::Soldiers& kind : wave.soldiers)
        for (int i = 0; i < kind.count; ++i) SpawnSoldier(kind.id, kind.level, centre);
    ReSetTeamId(NoOwner);
    for (const DefenceWave::Heroes& kind : wave.heroes)
        for (int i = 0; i < kind.count; ++i) SpawnHero(specOf(kind, kind.firstId + i), centre);
}

// The wave has the same number of heroes of each kind. If some are left over, their kinds are chosen at
// random.
void SceneBattleInterface::spawnLegion(const DefenceWave& wave) {
    const int kinds = int(wave.heroes.size());
    if (!kinds) return;
    ReSetTeamId(NoOwner);
    const Point centre = edge();
    const auto add = [&](const DefenceWave::Heroes& kind) {
        const int number = ++m_legionHeroes;
        if (CBaseSoldier* unit = SpawnHero(specOf(kind, number), centre))
            m_legion[uint16_t(number)] = unit->maxHp;
    };
    for (const DefenceWave::Heroes& kind : wave.heroes)
        for (int i = 0; i < wave.heroCount / kinds; ++i) add(kind);
    for (int i = 0; i < wave.heroCount % kinds; ++i)
        add(wave.heroes[m_battle.GetRandCheck() % size_t(kinds)]);
    m_operations.addWave(LegionWave, m_battle.GetCurrFPS());
}

// Heroes who can't be found any more have lost all their HP.
int64_t SceneBattleInterface::legionDamage() const {
    int64_t damage = 0;
    for (const auto& [id, hp] : m_legion) {
        const CBaseSoldier* hero = m_battle.region.GetBaseHero(id, CampAttacker);
        damage += hero ? hp - hero->hp : hp;
    }
    return damage;
}

void SceneBattleInterface::GetWBLegionAttackHP() {
    if (const auto& report = BattleHub::get().legionDamage) report(legionDamage());
}
