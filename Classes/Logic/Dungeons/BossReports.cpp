// Sends the damage to a boss, or the HP that he has left, before the battle's result is requested.
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Net/NetCenter/CampMessages.h"
#include "Classes/Net/NetCenter/DungeonsMessages.h"
#include "Classes/Net/NetCenter/GuildBossMessages.h"
#include "Classes/Net/NetCenter/SandTableMessages.h"
#include "Classes/Platform/base/CmdMgr.h"

namespace {

DungePlayer& enemy() { return *DungePlayer::Instance(); }

// The HP that a boss has left; 0 if he is dead.
int32_t healthOf(int64_t boss) {
    const CBaseSoldier* unit = BattleBoss{.id = int32_t(boss)}.unit();
    return unit ? std::max(unit->hp, 0) : 0;
}

// In modes with a single boss, the enemy's user id is that of the boss.
int32_t healthOfBoss() { return healthOf(enemy().GetUserId()); }

// Whether the fight has begun. The player can also leave before it begins.
bool hasBegun(E_Game_State state) { return SceneBattleProcessor::Instance()->state().state == state; }

void reportGuildBoss() {
    auto m = request<MSG_REQUEST_ATTACKCONSORTIABOSSHPEX>();
    int64_t sum = 0;
    for (const auto& [boss, hero] : enemy().GetHeroList()) {
        if (m.count == std::size(m.damage)) break;
        const int32_t damage = enemy().GetBossHP(uint16_t(boss)) - healthOf(boss);
        m.damage[m.count++] = damage;
        sum += damage;
    }
    m.boss = uint32_t(enemy().GetUserId());
    enemy().SetBossAttackHP(int32_t(std::min<int64_t>(sum, INT32_MAX)));
    send(m);
}

void reportCampBoss() {
    const int32_t damage = hasBegun(StateCampBoss) ? enemy().GetBossMaxHP() - healthOfBoss() : 0;
    enemy().SetBossAttackHP(damage);
    RequestAttackCampBossHp(damage, uint16_t(enemy().GetUserId()));
}

void reportLegionLeader() {
    auto m = request<MSG_REQUEST_WORLDBOSSLEADERATTACKHP>();
    const int32_t left = hasBegun(StateWorldBossLegion) ? healthOfBoss() : 0;
    m.user = ownId();
    m.damage = left > 0 ? enemy().GetBossMaxHP() - left : 0;
    m.kills = uint16_t(SceneBattleProcessor::Instance()->GetRevivalBossNum());
    send(m);
}

// For the boss of the sand table, the server expects the HP that he has left, not the damage.
void reportSandTableBoss() {
    int32_t left = enemy().GetBossHP(enemy().SandTableBoss);
    if (hasBegun(StateSandTableBoss)) {
        left = healthOfBoss();
        NC::Notify(NC::TableBossFought, left, enemy().GetBossMaxHP());
    }
    send(request(SandTableRequests::ReportBoss, left));
}

}  // namespace

void InstallBossReports() {
    auto& modes = BattleHub::get().modes;
    modes[StateGuildBoss].report = reportGuildBoss;
    modes[StateCampBoss].report = reportCampBoss;
    modes[StateWorldBossLegion].report = reportLegionLeader;
    modes[StateSandTableBoss].report = reportSandTableBoss;
}
