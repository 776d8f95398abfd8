#include "Classes/Logic/Uncharted/UnchartedBattles.h"

#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/Object/HeroOrder.h"
#include "Classes/Logic/Uncharted/Player_Uncharted.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"

namespace {

int chosen = 0;  // the group of heroes, from 0, that fights the boss

Player_Uncharted& lands() { return *Player_Uncharted::Instance(); }

// Gives `DungePlayer` the values that it needs for the battle.
void describeFloor() {
    auto& battle = DungePlayer::Instance()->uncharted;
    battle.monsters = lands().GetMonsterLineUp();
    battle.boss = lands().info().map.boss;
    battle.group = lands().info().map.group;
    battle.floor = lands().floor();
    battle.team = {};
    CHeroTeamMgr* teams = CHeroTeamMgr::Instance();
    if (const HeroLineup* team = teams->GetUnchartedHeroTeam(teams->GetEnableTeamId(TeamUncharted)))
        std::copy_n(team->begin(), std::min(team->size(), battle.team.size()), battle.team.begin());
}

// Lets the player send the heroes of the chosen group against the boss.
void callGroup() {
    Player* player = GetMainPlayer();
    player->ClearBattleObj();
    std::vector<const Hero*> heroes;
    for (int32_t id : UnchartedBattles::GetBattleHeros())
        if (const Hero* hero = player->GetHeroById(uint32_t(id))) heroes.push_back(hero);
    std::sort(heroes.begin(), heroes.end(), SortHero);
    for (const Hero* hero : heroes) player->battleSet.heroes.push_back(uint32_t(hero->GetID()));
}

void Server_RespUnchartedBattle(const MSG_RESP_UNCHARTED_BATTLE& m) {
    const bool againstBoss = m.kind == m.Boss;
    if (!Battles::answered(againstBoss ? BattleUnchartedBoss : BattleUnchartedMonster)) return;
    if (m.result == UnchartedOver) lands().HandleErrorStatus();
    if (m.result || GameLogic::Instance()->GetState() != StateUnchartedMap) return Battles::giveUp();
    lands().UpdatePower(m.sp);
    describeFloor();
    if (againstBoss) callGroup();
    DungePlayer::Instance()->Server_RespUnchartedBattle(m);
}

// The player has paid for a victory after his defeat.
void Server_RespUnchartedBattleForce(const MSG_RESP_UNCHARTED_BATTLE_FORCE& m) {
    if (m.result == UnchartedDone)
        return UnchartedBattles::bought(
            MSG_RESP_UNCHARTED_BATTLE_RESULT{.sp = m.sp, .score = m.score, .won = 1});
    if (m.result == UnchartedOver) lands().HandleErrorStatus();
    if (GameLogic::Instance()->GetState() == StateUnchartedMonster) lands().ReturnUnchartedFromBattle();
}

void Server_RespUnchartedBattleResult(const MSG_RESP_UNCHARTED_BATTLE_RESULT& m) {
    // This type stands for all battles in the uncharted lands, also those against the boss.
    Battles::matchResult(BattleUnchartedMonster, [=](const Battles::Fought& battle) {
        if (!battle.isLeft) UnchartedBattles::ended(m);
    });
}

}  // namespace

void UnchartedBattles::AttackUnchartedMonster(int cell) {
    if (Battles::setOut(
            {.type = BattleUnchartedMonster, .enemy = DungePlayer::Instance(), .backSeconds = {}}))
        RequestUnchartedBattle(cell, MSG_RESP_UNCHARTED_BATTLE::Monsters);
}

void UnchartedBattles::AttackUnchartedBoss(int cell) {
    if (!Battles::setOut({.type = BattleUnchartedBoss,
                          .enemy = DungePlayer::Instance(),
                          .backSeconds = Battles::NoWayBack}))
        return;
    HeroIds heroes = GetBattleHeros();
    std::sort(heroes.begin(), heroes.end());
    RequestProtectorLineup(StateUnchartedBoss, heroes);
    RequestUnchartedBattle(cell, MSG_RESP_UNCHARTED_BATTLE::Boss);
}

// --- The groups

std::vector<HeroIds> UnchartedBattles::heroGroups() {
    std::vector<HeroIds> groups = UserLocalData::Instance()->heroGroups(LocalUnchartedBoss);
    groups.resize(Groups);
    const auto most = size_t(std::max(StaticDB_Uncharted::Instance()->GetMightLim()->NumHero, 0));
    for (HeroIds& heroes : groups) {
        std::erase_if(heroes, [](int32_t id) {
            const Hero* hero = GetMainPlayer()->GetHeroById(uint32_t(id));
            return !hero || !hero->fights();
        });
        if (heroes.size() > most) heroes.resize(most);
    }
    return groups;
}

void UnchartedBattles::saveGroups(const std::vector<HeroIds>& groups) {
    auto& saved = UserLocalData::Instance()->heroGroups(LocalUnchartedBoss);
    if (saved == groups) return;
    saved = groups;
    UserLocalData::Instance()->SetChanged(LocalUnchartedBoss);
    UserLocalData::Instance()->FlushData(LocalUnchartedBoss);
}

int UnchartedBattles::chosenGroup() { return chosen; }
void UnchartedBattles::chooseGroup(int group) { chosen = std::clamp(group, 0, Groups - 1); }

void InstallUnchartedBattles() {
    Messages::on<MSG_RESP_UNCHARTED_BATTLE>(Server_RespUnchartedBattle);
    Messages::on<MSG_RESP_UNCHARTED_BATTLE_FORCE>(Server_RespUnchartedBattleForce);
    Messages::on<MSG_RESP_UNCHARTED_BATTLE_RESULT>(Server_RespUnchartedBattleResult);
}
