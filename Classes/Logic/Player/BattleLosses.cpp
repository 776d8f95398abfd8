// What a battle costs its owners, and how the player's attack ends.
#include <algorithm>

#include "Classes/Battle/BattleHub.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/act/MagicPlayer.h"
#include "Classes/Platform/base/NotBuilt.h"

// --- Losses. A server that computes the battle itself isn't told.

void PlayerBase::BattleLosing(int kind, int32_t value, int32_t id, int extra) {
    if (SceneBattleInterface::Instance()->GetSceneBattleMode()) return;
    if (GetOwnerKind() != OwnerKind::Main)
        RequesDefenderBattleLosing(uint32_t(kind), uint32_t(value), id, int8_t(extra));
    else if (!StepManager::Instance()->IsRunning())
        RequesBattleLosing(uint32_t(kind), uint32_t(value), id);
}

void PlayerBase::BattleLosingSoldier(uint16_t soldier, int barracks) {
    BattleLosing(LostSoldier, soldier, barracks, -1);
}

void PlayerBase::BattleLosingHero(uint16_t id) {
    const int state = GameLogic::Instance()->GetState();
    const Hero* hero = nullptr;
    switch (state) {
        case StateGuildDefend: return;  // nobody is lost there for good
        case StateFlame:
        case StateTeamDungeon:
        case StateSandTablePlayer:
        case StateSandTableBoss:
        case StateTeamDefendBattle:
        case StateBestOfThree:
        case StateWorldBossBattle:
        case StateCoopRoom: break;  // they are known by other numbers than at home
        default: hero = GetHeroById(id); break;
    }
    if (hero && gameState(state).rules.league) GetHeroById(id)->fallenInLeague = true;
    BattleLosing(LostHero, id, hero ? hero->site : -1, -1);
}

void PlayerBase::BattleLosingBuilding(uint16_t id, int32_t hp, uint8_t percent) {
    if (GetBuilding(id)) BattleLosing(LostBuilding, hp, id, percent);
}

// Comes off the barracks that it was trained in, or else off the one that has the most of its kind.
void Player::BattleLosingSoldier(uint16_t soldier, int barracks) {
    if (!m_trained.contains(barracks)) {
        int32_t most = -1;
        for (const auto& [id, kinds] : m_trained)
            if (auto kind = kinds.find(soldier); kind != kinds.end() && kind->second > most)
                most = kind->second, barracks = id;
        if (most < 0) return;
    }
    auto& kinds = m_trained[barracks];
    auto kind = kinds.find(soldier);
    const bool costsNothing = GameLogic::Instance()->GetState() == StateFriendBattle;
    if (kind != kinds.end() && kind->second > 0 && !costsNothing) --kind->second;
    PlayerBase::BattleLosingSoldier(soldier, barracks);
}

void Player::BattleLosing(int kind, int32_t value, int32_t id, int extra) {
    if (BattleHub::get().battleStatus() != BattleRuns) return;
    PlayerBase::BattleLosing(kind, value, id, extra);
    if (kind == LostSoldier) {
        auto left = battleSet.soldiers.find(uint16_t(value));
        if (left != battleSet.soldiers.end() && left->second.count > 0) --left->second.count;
    } else if (kind == LostHero) {
        std::erase(battleSet.heroes, uint32_t(value));
        if (GetHeroById(uint32_t(value))) NOT_BUILT("Player::_doDeadHero");
    }
    CheckFinishAttack();
}

// --- The end

uint8_t Player::GetBattleSoldierLevel(uint16_t soldier) const {
    auto found = battleSet.soldiers.find(soldier);
    return found == battleSet.soldiers.end() ? uint8_t(1) : found->second.level;
}

bool Player::_checkBattleEnd(bool spellsCount) const {
    const auto& soldiers = battleSet.soldiers;
    return battleSet.heroes.empty() && (!spellsCount || battleSet.spells.empty()) &&
           std::all_of(soldiers.begin(), soldiers.end(), [](const auto& s) { return s.second.count <= 0; });
}

void Player::CheckFinishAttack() {
    const int state = GameLogic::Instance()->GetState();
    if (gameState(state).playerDefends) {  // the screens that watch know when it is over
        for (BattleScreen* screen : BattleHub::get().screens) screen->CheckFinishAttack();
        return;
    }
    const bool spellsCount = state != StateGuildBattle;
    if (!_checkBattleEnd(spellsCount) || (spellsCount && MagicPlayer::GetInstance()->IsPlaying())) return;
    if (!SceneBattleProcessor::Instance()->policy.GetObjectNum(CampAttacker))
        SceneBattleInterface::Instance()->InitFinishFlag(true);
}

bool Player::FinishAttack(uint8_t why) {
    SceneBattleInterface* battles = SceneBattleInterface::Instance();
    SceneBattleProcessor* battle = SceneBattleProcessor::Instance();
    battles->SendRequestOperation(true);

    const auto state = E_Game_State(GameLogic::Instance()->GetState());
    const auto& reports = BattleHub::get().reports;
    if (gameState(state).rules.defendersReturn) return false;  // the screen that watches sends the result
    if (auto report = reports.find(state); report != reports.end())
        report->second();
    else if (state == StateWorldBossBattle)
        battles->GetWBLegionAttackHP();
    else if (!battles->GetSceneBattleMode())
        RequesGetbattleResource(battle->GetRobMoney(), battle->GetRobCrystal());
    battle->ClearRobResource();
    RequestFinishBattle(why, uint32_t(battles->GetBattleTimeMS()));
    SetBattleRequest(RequestNone);
    return true;
}
