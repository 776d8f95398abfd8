// The constructors set up the battles of the different modes. `runBatch` then plays them, with the frames and
// operations that the game has sent.
#include "server/ServerBattle.h"

#include "Classes/Battle/DefenceWaves.h"
#include "Classes/Data/StaticDB.h"
#include "engine/base/Log.h"
#include "server/Barracks.h"
#include "server/Defenders.h"
#include "server/Feature.h"
#include "server/League.h"
#include "server/PropRoom.h"
#include "server/Raid.h"
#include "server/Town.h"

namespace sample {

// The heroes that can fight. In the league, these are those who haven't died there; elsewhere those who aren't
// recovering, or all if `fallenRecover` is false.
static std::vector<uint8_t> healthyHeroes(Account& me, const std::vector<uint8_t>& heroes,
                                          E_Game_State mode) {
    std::vector<uint8_t> well = heroes;
    std::erase_if(well, [&](uint8_t hero) {
        return mode == StateLeague ? isDeadInLeague(me, hero)
                                   : me.get<Raid>().fallenRecover && me.get<Heroes>().recover.contains(hero);
    });
    return well;
}

ServerBattle::ServerBattle(Account& raider, Account& enemy, E_Game_State mode)
    : ServerBattle(raider, healthyHeroes(raider, raider.get<Raid>().allowedHeroes, mode)) {
    m_field.defend(enemy);
    begin(mode, int32_t(enemy.get<Profile>().battlePower()), uint16_t(lootShareIn(enemy)));
}

ServerBattle::ServerBattle(Account& raider, const DungeonTown& town, E_Game_State mode)
    : ServerBattle(raider, healthyHeroes(raider, raider.get<Raid>().allowedHeroes, mode)) {
    m_field.defend(town);
    begin(mode, 0, AllLoot);
}

void ServerBattle::begin(E_Game_State mode, int32_t defenderPower, uint16_t loot) {
    m_fastest = 1;
    m_field.begin(mode, {m_raider, m_raider.get<Raid>().allowedHeroes, m_heroes}, defenderPower, loot);
    if (mode == StateLeague || mode == StateCampDungeon) return;  // neither soldiers nor spells of his own
    for (const auto& [yard, soldiers] : m_raider.get<Barracks>().soldiers)
        for (auto [soldier, count] : soldiers)
            m_soldiers.try_emplace(soldier, 0, m_raider.get<Barracks>().soldierLevel(soldier))
                .first->second.trained += count;
    for (int32_t spell : m_raider.get<Spells>().held)
        if (const T_MagicLvlInfo* level = spellLevelOf(m_raider, spell))
            m_spells.emplace(level->SkillID, spell);
}

ServerBattle::ServerBattle(Account& raider, const Lair& lair, E_Game_State mode,
                           std::span<const uint8_t> spells)
    : ServerBattle(raider, raider.get<Raid>().allowedHeroes) {
    constexpr size_t most = 6;
    if (mode != StateUnchartedBoss) m_fastest = 1;
    if (m_heroes.size() > most) m_heroes.resize(most);
    m_field.defend(lair);
    for (const Lair::Boss& boss : lair.bosses) m_bosses[uint16_t(boss.hero.id)] = boss.hp;
    m_field.begin(mode, {raider, m_heroes, m_heroes}, 0, 0);
    for (uint8_t spell : spells) addSpell(spell, 1);
}

ServerBattle::ServerBattle(Account& raider, const DungeonTown& town, std::span<const TeamHero> team)
    : ServerBattle(raider, std::vector<uint8_t>()) {
    m_field.defend(town);
    m_field.begin(StateTeamDungeon, team);
}

ServerBattle::ServerBattle(Account& raider, std::span<const TeamDefender> team, int map,
                           std::vector<DefenceWave> waves)
    : ServerBattle(raider, std::vector<uint8_t>()) {
    m_waves = std::move(waves);
    m_spells.clear();  // players who only watch have no spells
    m_field.defend(team, map);
    m_field.begin(StateTeamDefendBattle);
}

ServerBattle::ServerBattle(Account& owner, const OwnTown& town, E_Game_State mode)
    : ServerBattle(owner, std::vector<uint8_t>()) {
    if (mode == StateWorldBossBattle) m_waves = legionWaves();
    m_spells.clear();
    m_field.defend(owner, town);
    m_field.begin(mode, owner);
}

void ServerBattle::await(Attackers attackers) {
    m_attackers = std::move(attackers);
    m_last = m_frames + Longest;
}

ServerBattle::ServerBattle(Account& raider, std::vector<uint8_t> heroes)
    : m_raider(raider),
      m_field(*this, raider.get<Raid>().seed),
      m_heroes(std::move(heroes)),
      m_begun(raider.get<Raid>().since) {
    for (auto [id, times] : raider.get<Raid>().buffs)
        if (const T_BuffInfo* buff = tables().GetBuffInfo(id))
            addSpell(uint8_t(buff->MagicID), uint8_t(buff->Level));
}

void ServerBattle::addSpell(uint8_t spell, uint8_t level) {
    if (const T_MagicLvlInfo* row = tables().GetMagicLvlInfo(spell, level)) m_spells.emplace(row->SkillID, 0);
}

int64_t ServerBattle::damageTo(uint16_t boss) const {
    const auto hp = m_bosses.find(boss);
    if (hp == m_bosses.end()) return 0;
    const CBaseSoldier* unit = m_field.battle.policy.GetBattleHero(CampDefender, boss);
    return int64_t(hp->second) * (1 + falls()) - (unit ? unit->hp : 0);
}

// The most frames that the battle can have by now: no game shows them faster, or more than `m_last`. Frames
// beyond it are made up, and would take time from all players. One second is added, since clocks differ.
int ServerBattle::mostFrames() const {
    if (headlessGames) return m_last;
    const double seconds = (now() - m_begun) / 1'000;
    return int(std::min(ASecond * (1 + m_fastest * seconds), double(m_last)));
}

void ServerBattle::runBatch(const MSG_REQUEST_CLIENT_OPERATION& batch) {
    // After a pause a game may send the frames of one whole battle at once at most, since all players wait
    // while they are simulated.
    m_begun = std::max(m_begun, now() - ms(double(m_frames + Longest) / (ASecond * m_fastest)));
    if (m_frames + batch.frameCount > mostFrames()) return;
    RecordedOperations recorded;
    recorded.add(batch);
    for (int frame = 0;; ++frame) {
        for (const ClientOperation& done : recorded.before(frame)) act(done);
        if (frame == batch.frameCount) break;
        m_field.battle.Run();
    }
    m_frames += batch.frameCount;
    if (m_field.battle.policy.GetObjectNum(CampAttacker)) m_lastUnitTime = now();
    // If a battle ends in the middle of a frame, the game doesn't add that frame's random number to its
    // checksum any more: `before` is the sum without it.
    const uint16_t sum = std::exchange(m_checkSum, 0), before = uint16_t(sum - m_lastCheck);
    if (sum == batch.checkSum || before == batch.checkSum || !std::exchange(m_checksumsMatch, false)) return;
    engine::log("player %lld: his battle has gone another way here before frame %d",
                static_cast<long long>(m_raider.userId), m_frames);
}

void ServerBattle::act(const ClientOperation& done) {
    if (m_field.battle.IsEnd()) return;
    const battle::Point at{float(done.x), float(done.y)};
    switch (ClientOperation::Kind(done.kind & ClientOperation::KindBits)) {
        case ClientOperation::SoldierDeployed:
            if (Troop& troop = m_soldiers[done.value];
                troop.landed < soldiersLeft(done.value) && mayLand(at)) {
                ++troop.landed;
                m_field.land(done.value, troop.level, at);
            }
            return;
        case ClientOperation::HeroDeployed:
            if (std::ranges::count(m_heroes, done.value) && mayLand(at) && mayJoin(uint8_t(done.value))) {
                std::erase(m_heroes, done.value);
                m_raider.get<Raid>().sent.push_back(uint8_t(done.value));
                m_field.land(uint8_t(done.value), at);
            }
            return;
        case ClientOperation::SoldierWave:
        case ClientOperation::HeroWave:
            if (const Attackers come = std::exchange(m_attackers, nullptr)) {
                m_field.come(come);
                m_lastArrival = m_field.battle.GetBattleTimeMS();
            }
            return;
        case ClientOperation::SpellCast: return cast(done.value, at);
        case ClientOperation::SpellMoved: return m_field.battle.magic.SetMagicPostion(done.value, at);
        case ClientOperation::LegionWave: return;  // `addDueWave` adds these attackers
    }
}

bool ServerBattle::isUnderAttack() const { return now() < m_lastUnitTime + ms(30); }

bool ServerBattle::mayLand(battle::Point at) const {
    return sample::mayLand(at, m_field.battle.region.stage, m_raider.get<Raid>().houses);
}

// How many soldiers of a kind the player has for this battle: those at its start, without those that he has
// given away since. Most battles remove dead soldiers from the barracks at once, so these are added again.
int ServerBattle::soldiersLeft(uint16_t soldier) {
    const Raid& raid = m_raider.get<Raid>();
    int there = m_raider.get<Barracks>().count(soldier);
    if (const auto fallen = raid.ours.find(soldier);
        fallen != raid.ours.end() && !raid.practice && !raid.ofClubs)
        there += fallen->second;
    return std::min(m_soldiers[soldier].trained, there);
}

// Whether a hero may land. In the league and against the world boss's leader, the number of heroes on the map
// is limited, and each family may have one there.
bool ServerBattle::mayJoin(uint8_t id) const {
    const Raid& raid = m_raider.get<Raid>();
    Heroes& heroes = m_raider.get<Heroes>();
    if (!heroes.find(id)) return false;  // the player doesn't have him any more
    if (!raid.league && m_field.battle.mode() != StateWorldBossLegion) return true;
    constexpr size_t anybody = 6;
    const auto* rank = tables().GetNobilityInfoByBattlePower(int32_t(m_raider.get<Profile>().battlePower()));
    const auto family = [&](uint8_t hero) { return familyOf(heroes.find(hero)->kind); };
    std::vector<uint8_t> standing = raid.sent;
    std::erase_if(standing, [&](uint8_t hero) {
        return !heroes.find(hero) || (raid.league ? isDeadInLeague(m_raider, hero)
                                                  : !m_field.battle.policy.GetBattleHero(CampAttacker, hero));
    });
    return standing.size() < std::max<size_t>(rank ? size_t(rank->LeagueHeroNum) : 0, anybody) &&
           !std::ranges::count(standing, family(id), family);
}

void ServerBattle::cast(uint16_t skill, battle::Point at) {
    const auto known = m_spells.find(skill);
    // The player may have sold the spell since the battle began.
    const auto isHeld = [&](int32_t spell) {
        return std::ranges::count(m_raider.get<Spells>().held, spell) > 0;
    };
    if (known == m_spells.end() || (known->second && !isHeld(known->second))) return;
    if (known->second) handleOwnLoss(m_raider, {.kind = UsedSpell, .id = uint32_t(known->second)});
    m_spells.erase(known);
    m_field.battle.PlayerOperationInit();
    m_field.battle.magic.CastMagicFromPlayer(nullptr, skill, at);
}

// --- Events of the simulation

void ServerBattle::SendFPS() {
    m_lastCheck = m_field.battle.GetRandCheck();
    m_checkSum = uint16_t(m_checkSum + m_lastCheck);
    const SceneBattleProcessor::Loot loot = m_field.battle.TakeRobbed();
    for (const auto& robbed : {loot.money, loot.crystal})
        for (auto [house, amount] : robbed) rob(m_raider, house, amount);
}

void ServerBattle::BattleLosingSoldier(E_Game_Camp_State camp, uint16_t id, uint16_t yard) {
    if (camp == CampAttacker) return handleOwnLoss(m_raider, {.value = yard, .kind = LostSoldier, .id = id});
    handleEnemyLoss(m_raider, {.value = yard, .kind = LostSoldier, .id = id});
}

void ServerBattle::BattleLosingHero(E_Game_Camp_State camp, uint16_t id) {
    if (camp == CampAttacker) return handleOwnLoss(m_raider, {.kind = LostHero, .id = id});
    handleEnemyLoss(m_raider, {.kind = LostHero, .id = id});
}

void ServerBattle::BattleLosingBuilding(E_Game_Camp_State, uint16_t id, int32_t hp, uint8_t percent) {
    handleEnemyLoss(m_raider,
                    {.value = id, .kind = LostBuilding, .id = uint32_t(hp), .percent = int8_t(percent)});
}

void ServerBattle::MonsterSoldierDead(uint16_t id) { loseAttacker(m_raider, false, id); }
void ServerBattle::MonsterHeroDead(uint16_t id) {
    constexpr int dawn = 182'000;  // ms; attackers who live longer have escaped
    if (sinceArrival() <= dawn) loseAttacker(m_raider, true, id);
}

}  // namespace sample
