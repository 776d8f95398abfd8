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

// The player's current battle against the world boss.
struct BossFight {
    bool runs = false;
    int32_t activity = 0;  // WBLegion or WBLeader
};

// --- Battles

// Sends the leader and the player's heroes to the game, and adds the leader to the server's simulation. He
// revives each time he dies.
void bringLeader(Account& me) {
    constexpr uint16_t getsUpAgain = 391;  // the leader's talent
    constexpr uint8_t level = 20;
    constexpr uint8_t skill = 1;     // level of the leader's skill, from 0; in `HeroSpec` from 1
    constexpr uint8_t platform = 4;  // level of the invisible platform on which he is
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

void beginFight(Account& me, const MSG_REQUEST_WORLDBOSS_LEGIONSTART& request) {
    const bool isLeader = request.kind == LegionLeader;
    const int activity = isLeader ? WBLeader : WBLegion;
    const std::optional<OwnTown> town = isLeader ? std::nullopt : laidTown(me);
    const bool isPrepared = isLeader || town;
    MSG_RESP_WORLDBOSS_LEGIONSTART m{};
    m.kind = request.kind;
    m.result = isPrepared ? useChallenge(me, activity) : WB_Challenge::Failed;
    if (m.result == WB_Challenge::Granted) {
        constexpr RaidKind kind{.practice = true};
        if (isLeader)
            startBattle(me, kind);
        else
            defendTown(me, *town, StateWorldBossBattle, kind);
        // Set only now, since the start of a battle clears it.
        me.get<BossFight>() = {.runs = true, .activity = activity};
        did(me, Deed::BossFight);
        if (isLeader) bringLeader(me);
    }
    me.send(m);
}

// Stores the result of a battle, adds it to the total of all players, and sends both. Against the leader, the
// best battle is the one in which he died most often, and then the one with the most damage.
void countDamage(Account& me, int activity, int64_t damage, uint16_t kills) {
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
    const int64_t most = ActivityTotals[activity] / BestOnesPart;
    addToTotal(bossOf(me.world), activity, double(std::min(damage, most)));
    MSG_RESP_WORLDBOSS_LEGIONATTACKRESULT m{};
    m.kills = kills;
    m.damage = damage;
    m.kind = activity == WBLeader ? LegionLeader : LegionDefence;
    me.send(m);
    sendTotals(me);
}

bool isIn(Account& me, int activity) {
    const BossFight& fight = me.get<BossFight>();
    return fight.runs && fight.activity == activity;
}

// The game also reports the damage, but the server's simulation counts.
void endDefence(Account& me) {
    if (!isIn(me, WBLegion)) return;
    constexpr uint16_t kills = 0;  // counted only in battles against the leader
    if (const ServerBattle* fight = takeBossFight(me))
        countDamage(me, WBLegion, fight->damageToLegion(), kills);
}

void endAttack(Account& me) {
    if (!isIn(me, WBLeader)) return;
    constexpr uint16_t leader = 0;  // number of the only boss in this battle
    if (const ServerBattle* fight = takeBossFight(me))
        countDamage(me, WBLeader, fight->damageTo(leader), uint16_t(fight->falls()));
}

// --- Donations

// Takes a gift from the player's purse. Returns false if there isn't enough in it, or if he may not give that
// much.
bool takeGift(Account& me, const MSG_REQUEST_WORLDBOSS_DONATERES& gift) {
    // The currencies, in the order of `WB_Resource`.
    constexpr Money purses[WBResources] = {Coins, Dew, Keepsakes, Ribbons};
    const T_WB_Donate* rules = tables().GetWorldBossDonateRes(gift.resource);
    const size_t index = gift.resource - 1u;
    if (!rules || index >= WBResources) return false;
    const auto [smallest, most] = rules->section;
    uint32_t& donated = shareOf(me).donated[index];
    if (donated + gift.amount > uint32_t(most) || !pay(me, purses[index], gift.amount)) return false;
    donated += gift.amount;
    return true;
}

// Adds the points for a gift to the player's points and to the total of all players. Round amounts give a
// bonus.
void countGift(Account& me, const MSG_REQUEST_WORLDBOSS_DONATERES& gift, MSG_RESP_WORLDBOSS_DONATERES& m) {
    const T_WB_Donate& rules = *tables().GetWorldBossDonateRes(gift.resource);
    auto points = uint32_t(float(gift.amount) * rules.rate);
    constexpr uint32_t roundSteps = 5;
    const uint32_t steps = gift.amount / uint32_t(rules.section[0]);
    if (steps % roundSteps == 0) {
        constexpr uint8_t withBonus = 110;
        m.rate = withBonus;
        m.bonus = uint16_t(points * (withBonus - m.UsualRate) / m.UsualRate);
        points += m.bonus;
    }
    shareOf(me).donation += points;
    addToTotal(bossOf(me.world), WBDonation, points);
}

void donate(Account& me, const MSG_REQUEST_WORLDBOSS_DONATERES& request) {
    MSG_RESP_WORLDBOSS_DONATERES m{};
    m.rate = m.UsualRate;
    if (isOver(bossOf(me.world), WBDonation))
        m.result = WB_Challenge::Over;
    else if (!takeGift(me, request))
        m.result = WB_Challenge::Failed;
    else
        countGift(me, request, m);
    const BossShare& share = shareOf(me);
    m.donation = share.donation;
    std::copy(share.donated.begin(), share.donated.end(), m.donated);
    me.send(m);
    if (m.result != WB_Challenge::Failed) sendTotals(me);
}

}  // namespace

void InstallWorldBossFights() {
    const auto forgetFight = [](Account& me) { me.get<BossFight>() = {}; };
    whileAway(forgetFight);
    beforeNextBattle(forgetFight);
    onBattleEnd([](Account& me, const BattleEnd&) { return std::exchange(me.get<BossFight>().runs, false); });
    onlyWhile(hasOpened<FeatureWorldBoss>,
              {numberOf<MSG_REQUEST_WORLDBOSS_DONATERES>, numberOf<MSG_REQUEST_WORLDBOSS_LEGIONSTART>});
    on(donate);
    on(beginFight);
    on(+[](Account& me, const MSG_REQUEST_WORLDBOSS_LEGIONATTACKHP&) { endDefence(me); });
    on(+[](Account& me, const MSG_REQUEST_WORLDBOSSLEADERATTACKHP&) { endAttack(me); });
}

}  // namespace sample
