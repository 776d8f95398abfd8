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

constexpr int32_t NoPower = 0;  // the battle power of defenders who aren't players

// The allowed heroes that can fight. In the league, these are those who haven't died there; elsewhere those
// who aren't recovering, or all if `fallenRecover` is false.
static std::vector<uint8_t> healthyHeroes(Account& me, E_Game_State mode) {
    std::vector<uint8_t> well = me.get<Raid>().allowedHeroes;
    std::erase_if(well, [&](uint8_t hero) {
        return mode == StateLeague ? isDeadInLeague(me, hero)
                                   : me.get<Raid>().fallenRecover && me.get<Heroes>().recover.contains(hero);
    });
    return well;
}

ServerBattle::ServerBattle(Account& raider, Account& enemy, E_Game_State mode)
    : ServerBattle(raider, healthyHeroes(raider, mode)) {
    m_field.defend(enemy);
    begin(mode, int32_t(enemy.get<Profile>().battlePower()), uint16_t(lootShareIn(enemy)));
}

ServerBattle::ServerBattle(Account& raider, const DungeonTown& town, E_Game_State mode)
    : ServerBattle(raider, healthyHeroes(raider, mode)) {
    m_field.defend(town);
    begin(mode, NoPower, AllLoot);
}

void ServerBattle::begin(E_Game_State mode, int32_t defenderPower, uint16_t loot) {
    m_fastest = 1;
    m_field.begin(mode, {m_raider, m_raider.get<Raid>().allowedHeroes, m_heroes}, defenderPower, loot);
    if (mode == StateLeague || mode == StateCampDungeon) return;  // neither soldiers nor spells of his own
    const Barracks& barracks = m_raider.get<Barracks>();
    for (const auto& [yard, soldiers] : barracks.soldiers)
        for (auto [soldier, count] : soldiers) {
            Troop& troop = m_soldiers[soldier];
            troop.level = barracks.soldierLevel(soldier);
            troop.trained += count;
        }
    for (int32_t spell : m_raider.get<Spells>().held)
        if (const T_MagicLvlInfo* level = spellLevelOf(m_raider, spell))
            m_spells.emplace(level->SkillID, spell);
}

ServerBattle::ServerBattle(Account& raider, const Lair& lair, E_Game_State mode,
                           std::span<const uint8_t> spells)
    : ServerBattle(raider, raider.get<Raid>().allowedHeroes) {
    constexpr size_t mostHeroes = 6;
    if (mode != StateUnchartedBoss) m_fastest = 1;
    if (m_heroes.size() > mostHeroes) m_heroes.resize(mostHeroes);
    m_field.defend(lair);
    for (const Lair::Boss& boss : lair.bosses) m_bosses[uint16_t(boss.hero.id)] = boss.hp;
    constexpr uint16_t noLoot = 0;
    m_field.begin(mode, {raider, m_heroes, m_heroes}, NoPower, noLoot);
    constexpr uint8_t level = 1;
    for (uint8_t spell : spells) addSpell(spell, level);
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
    m_lastFrame = m_frames + Longest;
}

ServerBattle::ServerBattle(Account& raider, std::vector<uint8_t> heroes)
    : m_raider(raider),
      m_field(*this, raider.get<Raid>().seed),
      m_heroes(std::move(heroes)),
      m_clockStart(raider.get<Raid>().since) {
    for (auto [id, times] : raider.get<Raid>().buffs)
        if (const T_BuffInfo* buff = tables().GetBuffInfo(id))
            addSpell(uint8_t(buff->MagicID), uint8_t(buff->Level));
}

void ServerBattle::addSpell(uint8_t spell, uint8_t level) {
    if (const T_MagicLvlInfo* row = tables().GetMagicLvlInfo(spell, level))
        m_spells.emplace(row->SkillID, LentSpell);
}

int64_t ServerBattle::damageTo(uint16_t boss) const {
    const auto hp = m_bosses.find(boss);
    if (hp == m_bosses.end()) return 0;
    const CBaseSoldier* unit = m_field.battle.policy.GetBattleHero(CampDefender, boss);
    return int64_t(hp->second) * (1 + falls()) - (unit ? unit->hp : 0);
}

// The highest number of frames that the game can have shown by now, up to `m_lastFrame`. If it reports more,
// they are made up, and simulating them would take time from all players. One second is added, since clocks
// differ.
int ServerBattle::mostFrames() const {
    if (headlessGames) return m_lastFrame;
    const double seconds = (now() - m_clockStart) / 1'000;
    return int(std::min(ASecond * (1 + m_fastest * seconds), double(m_lastFrame)));
}

void ServerBattle::runBatch(const MSG_REQUEST_CLIENT_OPERATION& batch) {
    // After a pause a game may send the frames of one whole battle at once at most, since all players wait
    // while they are simulated.
    const double secondsForAll = double(m_frames + Longest) / (ASecond * m_fastest);
    m_clockStart = std::max(m_clockStart, now() - ms(secondsForAll));
    if (m_frames + batch.frameCount > mostFrames()) return;
    RecordedOperations recorded;
    recorded.add(batch);
    for (int frame = 0; frame <= batch.frameCount; ++frame) {
        for (const ClientOperation& done : recorded.before(frame)) act(done);
        // The last operations were done after the batch's last frame.
        if (frame < batch.frameCount) m_field.battle.Run();
    }
    m_frames += batch.frameCount;
    if (m_field.battle.policy.GetObjectNum(CampAttacker)) m_lastUnitTime = now();
    // If a battle ends in the middle of a frame, the game doesn't add that frame's random number to its
    // checksum any more.
    const uint16_t sum = std::exchange(m_checkSum, 0), withoutLastFrame = uint16_t(sum - m_lastCheck);
    if (batch.checkSum == sum || batch.checkSum == withoutLastFrame) return;
    if (m_checksumsMatch)
        engine::log("player %lld: his battle has gone another way here before frame %d",
                    static_cast<long long>(m_raider.userId), m_frames);
    m_checksumsMatch = false;
}

void ServerBattle::act(const ClientOperation& done) {
    if (m_field.battle.IsEnd()) return;
    const battle::Point at{float(done.x), float(done.y)};
    switch (ClientOperation::Kind(done.kind & ClientOperation::KindBits)) {
        case ClientOperation::SoldierDeployed: return landSoldier(done.value, at);
        case ClientOperation::HeroDeployed: return landHero(done.value, at);
        case ClientOperation::SoldierWave:
        case ClientOperation::HeroWave:
            if (const Attackers come = std::exchange(m_attackers, nullptr)) {
                m_field.addAttackers(come);
                m_lastArrival = m_field.battle.GetBattleTimeMS();
            }
            return;
        case ClientOperation::SpellCast: return cast(done.value, at);
        case ClientOperation::SpellMoved: return m_field.battle.magic.SetMagicPostion(done.value, at);
        case ClientOperation::LegionWave: return;  // `addDueWave` adds these attackers
    }
}

void ServerBattle::landSoldier(uint16_t soldier, battle::Point at) {
    Troop& troop = m_soldiers[soldier];
    if (troop.landed >= soldiersLeft(soldier) || !mayLand(at)) return;
    ++troop.landed;
    m_field.land(soldier, troop.level, at);
}

void ServerBattle::landHero(uint16_t hero, battle::Point at) {
    const auto id = uint8_t(hero);
    if (!std::ranges::count(m_heroes, hero) || !mayLand(at) || !mayJoin(id)) return;
    std::erase(m_heroes, id);
    m_raider.get<Raid>().sent.push_back(id);
    m_field.land(id, at);
}

bool ServerBattle::isUnderAttack() const { return now() < m_lastUnitTime + ms(30); }

bool ServerBattle::mayLand(battle::Point at) const {
    return sample::mayLand(at, m_field.battle.region.stage, m_raider.get<Raid>().houses);
}

// How many soldiers of a kind the player has for this battle: those at its start, without those that he has
// given away since. Most battles remove dead soldiers from the barracks at once, so these are added again.
int ServerBattle::soldiersLeft(uint16_t soldier) {
    const Raid& raid = m_raider.get<Raid>();
    int owned = m_raider.get<Barracks>().count(soldier);
    const bool removesFallen = !raid.practice && !raid.ofClubs;
    if (const auto fallen = raid.ours.find(soldier); removesFallen && fallen != raid.ours.end())
        owned += fallen->second;
    return std::min(m_soldiers[soldier].trained, owned);
}

// Whether a hero may land. In the league and against the world boss's leader, the number of heroes on the map
// is limited, and each family may have one there.
bool ServerBattle::mayJoin(uint8_t id) const {
    const Raid& raid = m_raider.get<Raid>();
    Heroes& heroes = m_raider.get<Heroes>();
    if (!heroes.find(id)) return false;  // the player doesn't have him any more
    if (!raid.league && m_field.battle.mode() != StateWorldBossLegion) return true;
    constexpr size_t withoutRank = 6;  // even players without a rank may send this many heroes
    const auto* rank = tables().GetNobilityInfoByBattlePower(int32_t(m_raider.get<Profile>().battlePower()));
    const size_t most = std::max<size_t>(rank ? size_t(rank->LeagueHeroNum) : 0, withoutRank);
    std::vector<uint8_t> standing = raid.sent;
    std::erase_if(standing, [&](uint8_t hero) {
        if (!heroes.find(hero)) return true;
        return raid.league ? isDeadInLeague(m_raider, hero)
                           : !m_field.battle.policy.GetBattleHero(CampAttacker, hero);
    });
    const auto family = [&](uint8_t hero) { return familyOf(heroes.find(hero)->kind); };
    return standing.size() < most && !std::ranges::count(standing, family(id), family);
}

void ServerBattle::cast(uint16_t skill, battle::Point at) {
    const auto known = m_spells.find(skill);
    if (known == m_spells.end()) return;
    if (const int32_t spell = known->second; spell != LentSpell) {
        // The player may have sold the spell since the battle began.
        if (!std::ranges::count(m_raider.get<Spells>().held, spell)) return;
        handleOwnLoss(m_raider, {.kind = UsedSpell, .id = uint32_t(spell)});
    }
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

// Handles the loss of a soldier or hero. `yard`: the barracks of a soldier.
static void loseUnit(Account& me, E_Game_Camp_State camp, E_BattleLoss kind, uint16_t id, uint16_t yard = 0) {
    if (camp == CampAttacker) return handleOwnLoss(me, {.value = yard, .kind = kind, .id = id});
    handleEnemyLoss(me, {.value = yard, .kind = kind, .id = id});
}

void ServerBattle::BattleLosingSoldier(E_Game_Camp_State camp, uint16_t id, uint16_t yard) {
    loseUnit(m_raider, camp, LostSoldier, id, yard);
}

void ServerBattle::BattleLosingHero(E_Game_Camp_State camp, uint16_t id) {
    loseUnit(m_raider, camp, LostHero, id);
}

void ServerBattle::BattleLosingBuilding(E_Game_Camp_State, uint16_t id, int32_t hp, uint8_t percent) {
    handleEnemyLoss(m_raider,
                    {.value = id, .kind = LostBuilding, .id = uint32_t(hp), .percent = int8_t(percent)});
}

void ServerBattle::MonsterSoldierDead(uint16_t id) {
    constexpr bool isHero = false;
    loseAttacker(m_raider, isHero, id);
}
void ServerBattle::MonsterHeroDead(uint16_t id) {
    constexpr bool isHero = true;
    constexpr int dawn = 182'000;  // ms; attackers who live longer have escaped
    if (sinceArrival() <= dawn) loseAttacker(m_raider, isHero, id);
}

}  // namespace sample
