// Losses of both sides in a battle, the end of the player's attack, and its result.
#include <algorithm>
#include <cstring>

#include "Classes/Battle/BattleHub.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Heroes/FBHeroLvlStatistics.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/Player_Power.h"
#include "Classes/Logic/scene/act/MagicPlayer.h"
#include "Classes/Logic/scene/life/GameAIManager.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Screens.h"
#include "engine/base/FormatText.h"
#include "engine/base/Log.h"

namespace {

constexpr int NotKnown = -1;
constexpr int NoPercent = -1;

const GameStateInfo& currentState() { return gameState(GameLogic::Instance()->GetState()); }

}  // namespace

// --- Losses of any player

void PlayerBase::BattleLosing(int kind, int32_t what, int32_t where, int percent) {
    // If the server replays the battle from the player's operations, it needs no reports of losses.
    if (SceneBattleInterface::Instance()->GetSceneBattleMode()) return;
    if (m_kind != OwnerKind::Main)
        RequesDefenderBattleLosing(uint32_t(kind), uint32_t(what), where, int8_t(percent));
    else if (!StepManager::Instance()->IsRunning())
        RequesBattleLosing(uint32_t(kind), uint32_t(what), where);
}

void PlayerBase::BattleLosingSoldier(uint16_t soldier, int barracks) {
    const auto countAt = [&](int32_t id) {
        const auto kinds = m_trained.find(id);
        if (kinds == m_trained.end()) return 0;
        const auto count = kinds->second.find(soldier);
        return count == kinds->second.end() ? 0 : count->second;
    };
    if (!m_trained.contains(barracks)) {
        // If the dead soldier's barracks are unknown, he is removed from those with the most soldiers of his
        // kind.
        barracks = NotKnown;
        for (const auto& [id, kinds] : m_trained)
            if (kinds.contains(soldier) && (barracks == NotKnown || countAt(id) > countAt(barracks)))
                barracks = id;
        if (barracks == NotKnown) return;
    }
    const bool kept =
        m_kind == OwnerKind::Main && Battles::lossIn(currentState().state) == Battles::Loss::Returned;
    if (!kept && countAt(barracks) > 0) --m_trained[barracks][soldier];
    BattleLosing(LostSoldier, soldier, barracks, NoPercent);
}

void PlayerBase::BattleLosingHero(uint16_t id) {
    const GameStateInfo& state = currentState();
    Hero* hero = state.heroesAtHome ? GetHeroById(id) : nullptr;
    if (hero && state.state == StateLeague) hero->fallenInLeague = true;
    if (m_kind == OwnerKind::Main)
        for (BattleScreen* screen : BattleHub::get().screens) screen->HeroDead(id);
    if (state.state == StateGuildDefend) return;  // the server plays this battle itself
    uint16_t homeId = id;
    if (const auto& homeIdOf = BattleHub::get().mode(state.state).homeIdOf) {
        homeId = uint16_t(homeIdOf(id));
        if (!homeId) return;  // another player's hero
    }
    BattleLosing(LostHero, homeId, hero && hero->site ? hero->site : NotKnown, NoPercent);
}

void PlayerBase::BattleLosingBuilding(uint16_t building, int32_t hp, uint8_t percent) {
    if (currentState().state == StateGuildDefend) return;  // the building belongs to the guild's domain
    const int counted = percent == BattleOwner::NoPercent ? NoPercent : percent;
    if (GetBuilding(building)) BattleLosing(LostBuilding, hp, building, counted);
}

// --- Losses of the player while he attacks

void Player::BattleLosing(int kind, int32_t what, int32_t where, int percent) {
    if (BattleHub::get().battleStatus() != BattleRuns) return;
    PlayerBase::BattleLosing(kind, what, where, percent);
    const GameStateInfo& state = currentState();
    const Battles::Loss loss = Battles::lossIn(state.state);
    if (kind == LostSoldier) {
        const auto soldier = uint16_t(what);
        if (auto left = battleSet.soldiers.find(soldier); left != battleSet.soldiers.end())
            --left->second.count;
        if (loss == Battles::Loss::Later) ++undecided.soldiers[where][soldier];
        if (loss == Battles::Loss::Real) {
            ++lostSoldiers[where][soldier];
            _removeSoldierNode(where, soldier, 1);
        }
    } else if (kind == LostHero) {
        std::erase(battleSet.heroes, uint32_t(what));
        if (StepManager::Instance()->IsRunning()) return CheckFinishAttack();
        if (loss == Battles::Loss::Real) lostHeroes.push_back(uint32_t(what));
        if (loss == Battles::Loss::Later) _recordBattleLostHero(uint32_t(what));
        if (loss == Battles::Loss::Real && state.heroesNeedRest) _doDeadHero(uint32_t(what));
    }
    CheckFinishAttack();
}

bool Player::_checkBattleEnd(bool withSpells) const {
    const auto& soldiers = battleSet.soldiers;
    return battleSet.heroes.empty() && (!withSpells || battleSet.spells.empty()) &&
           std::all_of(soldiers.begin(), soldiers.end(), [](const auto& s) { return s.second.count <= 0; });
}

void Player::CheckFinishAttack() {
    const GameStateInfo& state = currentState();
    if (state.playerDefends) {  // in a defence, the screens check whether it is over
        for (BattleScreen* screen : BattleHub::get().screens) screen->CheckFinishAttack();
        return;
    }
    const bool spellsCount = state.state != StateGuildBattle;
    if (!_checkBattleEnd(spellsCount)) return;
    if (spellsCount && MagicPlayer::GetInstance()->IsPlaying()) return;
    constexpr bool starts = true;
    if (!SceneBattleProcessor::Instance()->policy.GetObjectNum(CampAttacker))
        SceneBattleInterface::Instance()->InitFinishFlag(starts);
}

static bool finishAttack(E_FinishAttack why) {
    SceneBattleInterface* battles = SceneBattleInterface::Instance();
    const E_Game_State state = currentState().state;
    constexpr bool force = true;
    battles->SendRequestOperation(force);
    if (const auto& report = BattleHub::get().mode(state).report) report();
    if (state == StateWorldBossBattle) battles->GetWBLegionAttackHP();
    for (BattleScreen* screen : BattleHub::get().screens) screen->FinishingAttack();
    const bool sent = RequestFinishBattle(why, uint32_t(battles->GetBattleTimeMS()));
    if (sent) Battles::resultAsked();
    return sent;
}
bool Player::FinishAttack() { return finishAttack(AttackIsOver); }
bool Player::GiveUpAttack() { return finishAttack(AttackGivenUp); }

// --- The result

uint16_t Player::GetWinFlag(uint8_t result) { return uint16_t(starsOf(result) << 8 | percentOf(result)); }

// Sets the heroes' new experience, and returns how much each has gained.
std::map<uint16_t, int32_t> Player::gainHeroExp(const MSG_RESP_FINISHBATTLE& m) {
    std::map<uint16_t, int32_t> gains;
    const size_t count = m.experience >= 1 ? std::min<size_t>(m.heroCount, std::size(m.heroes)) : 0;
    for (size_t i = 0; i < count; ++i) {
        Hero* hero = GetHeroById(m.heroes[i]);
        if (!hero) continue;
        if (m.heroExp[i]) {
            gains[uint16_t(hero->GetID())] = int32_t(m.heroExp[i] - uint32_t(hero->GetExp()));
            hero->SetExp(int32_t(m.heroExp[i]));
        }
        if (m.heroPeakExp[i]) hero->peakExp = m.heroPeakExp[i];
    }
    return gains;
}

static void showResult(const MSG_RESP_FINISHBATTLE& m) {
    GameAIManager::Instance()->endBattle();
    if (m.refused) {
        engine::note("battle: the server doesn't count it");
        Screens::close("BattleFrame", false);
        return Alerts::ask(AlertBattleRefused);
    }
    for (BattleScreen* screen : BattleHub::get().screens)
        if (screen->GetStatus() != BattleClosed) screen->BattleResult(m);
}

void Player::Server_RespFinishBattle(const MSG_RESP_FINISHBATTLE& m) {
    const auto last = GetReply<MSG_RESP_FINISHBATTLE>();
    if (!Battles::expectsResult(BattlePlayer) && !std::memcmp(&m, &last, sizeof m)) return;  // sent again
    KeepReply(m);
    defensiveHeroExp.clear();
    Battles::heroesLearned(gainHeroExp(m));
    _reFlashCanPromotion();
    heroLevelStatistics->Collect();
    Battles::matchResult(BattlePlayer, [m, this](const Battles::Fought& battle) {
        if (!battle.isLeft) showResult(m);
        if (m.refused) return;
        const auto stars = uint8_t(starsOf(m.result));
        if (battle.type == BattleLeague) {
            leaguePoints += m.leaguePoints;
            if (stars) ++leagueWins;
        }
        Battles::ended(battle, stars);
    });
}

// --- Whether the player may fight in the modes of defence

static bool mayDefend(GameFeatureType mode, int32_t attempts) {
    return Player_Power::Instance()->IsFeatureOpen(mode) && attempts > 0;
}

bool Player::CheckCanEnterDefenviseBattle() {
    return mayDefend(FeatureDefensiveBattle, GetMainPlayer()->defensiveAttempts);
}
bool Player::CheckCanEnterHeroBattle() {
    return mayDefend(FeatureHeroBattle, GetMainPlayer()->heroBattleAttempts);
}

std::string Player::GetDefensiveBattleName(uint16_t battle) {
    constexpr uint32_t levelAndNumber = 34174;
    const T_DefensiveBattleInfo* row = defenceTables().GetDefensiveBattleInfoByBattleID(battle);
    return row ? engine::formatText(GetTextInfo(levelAndNumber), row->LevelName, battle - row->BeginID + 1)
               : "";
}
