// Finds the battle that a result belongs to. The servers answer in order, and only send the kind of battle.
// So if the player has left a battle without its result, the next result can belong to that battle, or to a
// later one if the first result was lost.
#include <algorithm>
#include <utility>

#include "Classes/Battle/BattleHub.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/PerAccount.h"

using Battles::Fought;

namespace {

// Returns the same value for modes whose results arrive in the same message. The legion's two modes have
// different values, since their results aren't matched.
uint8_t sharedKind(uint8_t type) {
    switch (BattleType(type)) {
        case BattleSandTableMonster:
        case BattleSandTablePlayer:
        case BattleSandTableBoss: return BattleSandTableMonster;
        case BattleUnchartedMonster:
        case BattleUnchartedBoss: return BattleUnchartedMonster;
        case BattleTeamDungeon:
        case BattleTeamDefend:
        case BattleBestOfThree:
        case BattleGuild:
        case BattleLegionDefence:
        case BattleLegionLeader:
        case BattleCampBoss:
        case BattleNight:
        case BattleInvasion: return type;
        case BattleSearch:
        case BattlePlayer:
        case BattleDungeon:
        case BattleGuildBoss:
        case BattleLeague:
        case BattleCampDungeon:
        case BattleFriend:
        case BattleFlame:
        case PeacefulVisit: break;
    }
    return BattlePlayer;
}

bool isOfKind(const Fought& battle, uint8_t type) { return sharedKind(battle.type) == sharedKind(type); }

using ResultHandler = std::function<void(const Fought&)>;

struct Results {
    std::vector<Fought> awaited;  // in the order of the requests
    float sinceLeft = 0;          // seconds since the player has left a battle without its result
    // A result that belongs to the battle `left` or to a later one. If another result arrives soon, the first
    // one belongs to `left`.
    struct Uncertain {
        ResultHandler handler;
        Fought left;
        float age = 0;  // seconds since the result has arrived
    } uncertain;
};
PerAccount<Results> results;

Fought current() {
    return {.type = g_BattleType, .place = GameLogic::Instance()->GetBattlePlayer()->GetUserId()};
}

// Gives up the results of the battles that the player has left.
void forgetLeft() {
    for (const Fought& battle : results->awaited)
        if (battle.isLeft) Battles::resultLost(battle);
    std::erase_if(results->awaited, [](const Fought& battle) { return battle.isLeft; });
}

// Returns the battle of a result that was not requested. If no battle has begun yet, the result belongs to an
// earlier battle.
Fought unasked() {
    return BattleHub::get().battleStatus() == BattlePrepares ? Fought{.isLeft = true} : current();
}

}  // namespace

void Battles::resultAsked() {
    Fought battle = current();
    battle.undecided = std::exchange(GetMainPlayer()->undecided, {});
    battle.isAsked = true;
    // Battles with several rounds are added only once.
    const std::vector<Fought>& before = results->awaited;
    if (before.empty() || before.back().isLeft || before.back().type != battle.type)
        results->awaited.push_back(std::move(battle));
}

bool Battles::expectsResult(uint8_t type) {
    return std::ranges::any_of(results->awaited, [=](const Fought& b) { return isOfKind(b, type); });
}

void Battles::matchResult(uint8_t type, ResultHandler handler) {
    if (const auto before = std::exchange(results->uncertain, {}); before.handler)
        before.handler(before.left);
    std::vector<Fought>& awaited = results->awaited;
    const auto first = std::ranges::find_if(awaited, [=](const Fought& b) { return isOfKind(b, type); });
    if (first == awaited.end()) return handler(unasked());
    const Fought battle = std::move(*first);
    awaited.erase(first);
    // If the player fights another battle of this kind, the result can belong to that battle.
    const auto isCurrent = [=](const Fought& other) { return isOfKind(other, type) && !other.isLeft; };
    if (battle.isLeft && std::ranges::any_of(awaited, isCurrent))
        results->uncertain = {std::move(handler), battle};
    else
        handler(battle);
}

void Battles::leaveResults() {
    for (Fought& battle : results->awaited) {
        if (battle.isLeft) continue;
        battle.isLeft = true;
        results->sinceLeft = 0;
    }
}

void Battles::updateResults(float seconds) {
    constexpr float countsAsLost = 60, patience = 2;  // seconds
    results->sinceLeft += seconds;
    if (results->sinceLeft > countsAsLost) forgetLeft();

    if (!results->uncertain.handler) return;
    results->uncertain.age += seconds;
    if (results->uncertain.age < patience) return;
    // No second result has arrived, so the first one belongs to the current battle, if there is one.
    const Results::Uncertain result = std::exchange(results->uncertain, {});
    std::vector<Fought>& awaited = results->awaited;
    if (awaited.empty() || awaited.back().isLeft) return result.handler(result.left);
    resultLost(result.left);
    const Fought battle = std::move(awaited.back());
    awaited.pop_back();
    forgetLeft();
    result.handler(battle);
}
