// What players do against the world boss: battles against his legion and its leader, and donations.
#include <algorithm>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Net/NetCenter/DungeonsMessages.h"
#include "Classes/Net/NetCenter/DungeonsRecords.h"
#include "server/BattlePower.h"
#include "server/Deeds.h"
#include "server/Feature.h"
#include "server/Raid.h"
#include "server/ServerBattle.h"
#include "server/WorldBoss.h"

namespace sample {

namespace {

struct BossFight {
    bool runs = false;
    int32_t activity = 0;  // WBLegion or WBLeader
};

// Sends the leader and the player's heroes to the game, and adds the leader to the server's simulation. He
// revives each time he dies.
void bringLeader(Account& me) {
    constexpr uint16_t getsUpAgain = 391;  // the leader's talent
    constexpr uint8_t level = 20, skill = 1;
    constexpr int platform = 4;
    const T_WB_Leader& row = leaderOn(bossOf(me.world).day);
    const auto kind = uint16_t(row.monster);
    sendChosenHeroes(me, {.oneOfAFamily = false});
    MSG_RESP_ECTYPEHERO heroes{};
    // A boss has no building, so games read his talent from `building`.
    heroes.heroes[heroes.count++] = {
        .building = getsUpAgain, .kind = kind, .level = level, .skillLevel = skill};
    me.send(heroes, heroes.heroes, heroes.count);
    const HeroSpec leader{.kind = kind, .level = level, .skillLevel = skill + 1, .talent = getsUpAgain};
    const Lair::Boss boss{.hero = leader,
                          .x = uint16_t(row.PosX),
                          .y = uint16_t(row.PosY),
                          .platform = platform,
                          .hp = row.HP,
                          .maxHP = row.HP};
    attackLair(me, {.map = Maps::FogRoad, .bosses = {boss}}, StateWorldBossLegion,
               tables().worldBossSpells());
}

void beginFight(Account& me, const MSG_REQUEST_WORLDBOSS_LEGIONSTART& request) {  // message 3314
    MSG_RESP_WORLDBOSS_LEGIONSTART m{};
    m.kind = request.kind;
    const int activity = request.kind == LegionLeader ? WBLeader : WBLegion;
    const std::optional<OwnTown> town = activity == WBLegion ? laidTown(me) : OwnTown();
    m.result = town ? challenge(me, activity) : uint8_t(WB_Challenge::Failed);
    if (m.result == WB_Challenge::Granted) {
        constexpr RaidKind kind{.practice = true};
        if (activity == WBLeader)
            startBattle(me, kind);
        else
            defendTown(me, *town, StateWorldBossBattle, kind);
        me.get<BossFight>() = {.runs = true, .activity = activity};
        did(me, Deed::BossFight);
        if (activity == WBLeader) bringLeader(me);
    }
    me.send(m);
}

void addDamage(Account& me, int activity, int64_t damage, uint16_t kills) {
    BossShare& share = shareOf(me);
    if (activity == WBLegion) {
        share.lastLegion = damage;
        share.legion = std::max(share.legion, damage);
    } else if (std::pair(kills, damage) > std::pair(share.kills, share.leader)) {
        share.kills = kills;
        share.leader = damage;
    }
    // One battle adds no more to the total than the best simulated player does in a day, so that strong
    // players leave something to the others.
    addDamage(bossOf(me.world), activity, double(std::min(damage, ActivityTotals[activity] / BestOnesPart)));
    MSG_RESP_WORLDBOSS_LEGIONATTACKRESULT m{};
    m.kills = kills;
    m.damage = damage;
    m.kind = activity == WBLeader ? LegionLeader : LegionDefence;
    me.send(m);
    tellBoss(me);
}

bool isIn(Account& me, int activity) {
    const BossFight& fight = me.get<BossFight>();
    return fight.runs && fight.activity == activity;
}

void endDefence(Account& me) {
    if (const ServerBattle* fight = isIn(me, WBLegion) ? takeBossFight(me) : nullptr)
        addDamage(me, WBLegion, fight->damageToLegion(), 0);
}

void endAttack(Account& me) {
    if (const ServerBattle* fight = isIn(me, WBLeader) ? takeBossFight(me) : nullptr)
        addDamage(me, WBLeader, fight->damageTo(0), uint16_t(fight->falls()));
}

void donate(Account& me, const MSG_REQUEST_WORLDBOSS_DONATERES& request) {  // message 3310
    constexpr Money purses[] = {Coins, Dew, Keepsakes, Ribbons};
    constexpr uint8_t usual = 100, withBonus = 110;  // percent of a gift's worth
    WorldBoss& boss = bossOf(me.world);
    BossShare& share = shareOf(me);
    const T_WB_Donate* row = tables().GetWorldBossDonateRes(request.resource);
    const size_t kind = request.resource - 1u;  // resources count from 1
    const auto takeGift = [&] {
        return row && kind < std::size(purses) &&
               share.donated[kind] + request.amount <= uint32_t(row->section[1]) &&
               pay(me, purses[kind], request.amount);
    };
    MSG_RESP_WORLDBOSS_DONATERES m{};
    m.rate = usual;
    if (isOver(boss, WBDonation)) {
        m.result = WB_Challenge::Over;
    } else if (!takeGift()) {
        m.result = WB_Challenge::Failed;
    } else {
        auto worth = uint32_t(float(request.amount) * row->rate);
        const uint32_t steps = request.amount / uint32_t(row->section[0]);
        if (steps % 5 == 0) {  // a bonus for round amounts
            m.rate = withBonus;
            m.bonus = uint16_t(worth * (withBonus - usual) / usual);
            worth += m.bonus;
        }
        share.donated[kind] += request.amount;
        share.donation += worth;
        addDamage(boss, WBDonation, worth);
    }
    m.donation = share.donation;
    std::copy(share.donated.begin(), share.donated.end(), m.donated);
    me.send(m);
    if (m.result == WB_Challenge::Granted || m.result == WB_Challenge::Over) tellBoss(me);
}

}  // namespace

void InstallWorldBossFights() {
    whileAway([](Account& me) { me.get<BossFight>() = {}; });
    beforeNextBattle([](Account& me) { me.get<BossFight>() = {}; });
    onBattleEnd([](Account& me, const BattleEnd&) { return std::exchange(me.get<BossFight>().runs, false); });
    constexpr uint16_t playTricks = 3304;
    onlyWhile(hasOpened<FeatureWorldBoss>, {playTricks, numberOf<MSG_REQUEST_WORLDBOSS_DONATERES>,
                                            numberOf<MSG_REQUEST_WORLDBOSS_LEGIONSTART>});
    on(donate);
    on(beginFight);
    on(+[](Account& me, const MSG_REQUEST_WORLDBOSS_LEGIONATTACKHP&) { endDefence(me); });
    on(+[](Account& me, const MSG_REQUEST_WORLDBOSSLEADERATTACKHP&) { endAttack(me); });
}

}  // namespace sample
