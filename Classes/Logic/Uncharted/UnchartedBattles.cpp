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

int group = 0;

Player_Uncharted& lands() { return *Player_Uncharted::Instance(); }

void fillOtherSide() {
    auto& other = DungePlayer::Instance()->uncharted;
    CHeroTeamMgr* teams = CHeroTeamMgr::Instance();
    other.monsters = lands().GetMonsterLineUp();
    other.team = {};
    if (const HeroLineup* team = teams->GetUnchartedHeroTeam(teams->GetEnableTeamId(TeamUncharted)))
        std::copy_n(team->begin(), std::min(team->size(), other.team.size()), other.team.begin());
    other.boss = lands().info().map.boss;
    other.group = lands().info().map.group;
    other.floor = lands().floor();
}

void Server_RespUnchartedBattle(const MSG_RESP_UNCHARTED_BATTLE& m) {
    if (!Battles::answered(m.kind == m.Boss ? BattleUnchartedBoss : BattleUnchartedMonster)) return;
    if (m.result == UnchartedOver) lands().HandleErrorStatus();
    if (m.result || GameLogic::Instance()->GetState() != StateUnchartedMap) return Battles::giveUp();
    lands().UpdatePower(m.sp);
    fillOtherSide();
    if (m.kind == m.Boss) {
        Player* player = GetMainPlayer();
        player->ClearBattleObj();
        std::vector<const Hero*> heroes;
        for (int32_t id : UnchartedBattles::GetBattleHeros())
            if (const Hero* hero = player->GetHeroById(uint32_t(id))) heroes.push_back(hero);
        std::sort(heroes.begin(), heroes.end(), SortHero);
        for (const Hero* hero : heroes) player->battleSet.heroes.push_back(uint32_t(hero->GetID()));
    }
    DungePlayer::Instance()->Server_RespUnchartedBattle(m);
}

void Server_RespUnchartedBattleForce(const MSG_RESP_UNCHARTED_BATTLE_FORCE& m) {
    if (m.result == UnchartedOver) lands().HandleErrorStatus();
    if (m.result) {
        if (GameLogic::Instance()->GetState() == StateUnchartedMonster) lands().ReturnUnchartedFromBattle();
        return;
    }
    MSG_RESP_UNCHARTED_BATTLE_RESULT result{};
    result.score = m.score;
    result.sp = m.sp;
    result.won = 1;
    UnchartedBattles::bought(result);
}

void Server_RespUnchartedBattleResult(const MSG_RESP_UNCHARTED_BATTLE_RESULT& m) {
    Battles::matchResult(BattleUnchartedMonster, [=](const Battles::Fought& battle) {
        if (!battle.isLeft) UnchartedBattles::ended(m);
    });
}

}  // namespace

void UnchartedBattles::AttackUnchartedMonster(int cell) {
    if (Battles::setOut({BattleUnchartedMonster, DungePlayer::Instance(), {}}))
        RequestUnchartedBattle(cell, MSG_RESP_UNCHARTED_BATTLE::Monsters);
}

void UnchartedBattles::AttackUnchartedBoss(int cell) {
    if (!Battles::setOut({BattleUnchartedBoss, DungePlayer::Instance(), Battles::NoWayBack})) return;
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
    auto& kept = UserLocalData::Instance()->heroGroups(LocalUnchartedBoss);
    if (kept == groups) return;
    kept = groups;
    UserLocalData::Instance()->SetChanged(LocalUnchartedBoss);
    UserLocalData::Instance()->FlushData(LocalUnchartedBoss);
}

int UnchartedBattles::chosenGroup() { return group; }
void UnchartedBattles::chooseGroup(int chosen) { group = std::clamp(chosen, 0, Groups - 1); }

void InstallUnchartedBattles() {
    Messages::on<MSG_RESP_UNCHARTED_BATTLE>(Server_RespUnchartedBattle);
    Messages::on<MSG_RESP_UNCHARTED_BATTLE_FORCE>(Server_RespUnchartedBattleForce);
    Messages::on<MSG_RESP_UNCHARTED_BATTLE_RESULT>(Server_RespUnchartedBattleResult);
}
