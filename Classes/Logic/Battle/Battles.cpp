#include "Classes/Logic/Battle/Battles.h"

#include "Classes/Battle/FightCamera.h"
#include "Classes/Battle/GameInstanceManager.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/life/GameAIManager.h"
#include "Classes/Platform/base/Interlude.h"
#include "Classes/Platform/base/Screens.h"

namespace {

E_Game_State stateAfter(int state) {
    switch (state) {
        case StateSandTableMonster:
        case StateSandTablePlayer:
        case StateSandTableBoss: return StateSandTable;
        case StateUnchartedMonster:
        case StateUnchartedBoss: return StateUnchartedMap;
        default: return StateMainCity;
    }
}

// Whether the last opponent's map was cleared when the player left it, but is still shown.
bool isMapCleared() {
    const int state = GameLogic::Instance()->GetState();
    return state == StateRaid || state == StateLeague || state == StateTeamDefendTabs;
}

BattleRequest& request() { return GetMainPlayer()->battleRequest; }

// Deletes the data of a battle that doesn't take place.
void clearField() {
    SceneBattleInterface::Instance()->ClearOperationData();
    SceneBattleProcessor::Instance()->EndBattle();
    SceneManager::GetInstance()->DeleteScene(SceneKind::Battle);
}

// Ends the attack here and on the server.
void cancelAttack() {
    GameAIManager::Instance()->endBattle();
    GetMainPlayer()->FinishAttack();
}

// Adds the guardians of both sides; if the player defends, only his own.
void addGuardians(const Battles::Arrival& arrival, bool playerDefends) {
    const auto add = [](const std::vector<const Hero*>& heroes, E_Game_Camp_State camp, int64_t owner) {
        SceneBattleInterface::Instance()->PushProtector(GameInstanceManager::GetProtectorData(heroes), camp,
                                                        owner);
    };
    const int64_t player = GetMainPlayer()->GetUserId();
    if (playerDefends) return add(arrival.defenders, CampDefender, player);
    const std::vector<Hero*> army = GetMainPlayer()->GetBattleHeroes();
    add(arrival.attackers.empty() ? std::vector<const Hero*>{army.begin(), army.end()} : arrival.attackers,
        CampAttacker, player);
    add(arrival.defenders, CampDefender, SceneBattleInterface::NoOwner);
}

}  // namespace

Battles::Loss Battles::lossIn(int state) {
    if (state == StateGuildBattle) return Loss::Later;
    return state == StateFriendBattle ? Loss::Returned : Loss::Real;
}

bool Battles::setOut(const Departure& departure) {
    if (request().awaited()) return false;
    follow(departure);
    return true;
}

void Battles::follow(const Departure& departure) {
    Player* player = GetMainPlayer();
    if (departure.enemy) departure.enemy->ResetAll();
    SceneBattleInterface::Instance()->ClearOperationData();
    player->battleSet.placed.clear();
    player->entrance = departure.entrance;
    request().ask(departure.type, departure.backSeconds.has_value());
    if (departure.backSeconds) Interlude::show(*departure.backSeconds, nullptr, !isMapCleared());
    battleRequested();
}

bool Battles::answered(uint8_t type) {
    // The player may have gone to another screen meanwhile.
    const bool waits = request().waitsAt(Screens::front());
    if (!request().answered(type)) return false;
    if (waits) return true;
    request().end();
    cancelAttack();
    return false;
}

bool Battles::arrived() {
    if (goHomeIfTurnedBack()) return false;
    if (request().arrived()) return true;
    if (GameLogic::Instance()->GetState() == StateMainCity) clearField();
    return false;
}

// A replay has no request, so there is nothing to cancel.
void Battles::turnBack() {
    if (request().turnBack()) cancelAttack();
}

bool Battles::goHomeIfTurnedBack() {
    if (!request().hasTurnedBack()) return false;
    Interlude::hide();
    clearField();
    cancelAttack();
    home();
    return true;
}

bool Battles::begin(const Arrival& arrival) {
    if (!arrived()) return false;
    Interlude::hide();
    Player* player = GetMainPlayer();
    player->lostHeroes.clear();
    player->undecided = {};
    const GameStateInfo& state = gameState(arrival.state);
    if (arrival.guarded) addGuardians(arrival, state.playerDefends);

    if (state.pushed)
        GameStateMgr::Instance()->PushGameState(state.state);
    else
        GameLogic::Instance()->SetGameState(state.state);
    SceneBattleInterface::Instance()->SetDefenderBattlePower(arrival.defenderPower, arrival.plunderScale);
    GameAIManager::Instance()->setCurrHome(arrival.enemy);
    // A change of state calls this, too. But if the player goes on to the next opponent, the state stays the
    // same.
    FightCamera::beginSoon();
    return true;
}

void Battles::giveUp() {
    request().end();
    Interlude::hide();
    if (isMapCleared()) home();
}

void Battles::home(const char* screen) {
    Player* player = GetMainPlayer();
    request().end();
    player->ClearBattleObj();
    const GameStateInfo& state = gameState(GameLogic::Instance()->GetState());
    if (state.pushed)
        GameStateMgr::Instance()->PopGameState(state.state);
    else
        GameLogic::Instance()->SetGameState(stateAfter(state.state));
    if (screen && !StepManager::Instance()->IsRunning()) Screens::show(screen);
}
