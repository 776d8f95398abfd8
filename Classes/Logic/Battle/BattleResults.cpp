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
    using Type = decltype(BattlePlayer);
    switch (Type(type)) {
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

using ResultHandler = std::function<void(const Fought&)>;

struct Results {
    std::vector<Fought> awaited;  // in the order of the requests
    float sinceLeft = 0;
    // A result that belongs to the battle `left` or to a later one. If another result arrives soon, the first
    // one belongs to `left`.
    struct Uncertain {
        ResultHandler handler;
        Fought left;
        float age = 0;
    } uncertain;
};
PerAccount<Results> results;

Fought current() {
    return {.type = g_BattleType, .place = GameLogic::Instance()->GetBattlePlayer()->GetUserId()};
}

void forgetLeft() {
    for (const Fought& battle : results->awaited)
        if (battle.isLeft) Battles::resultLost(battle);
    std::erase_if(results->awaited, &Fought::isLeft);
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
    return std::ranges::count(results->awaited, sharedKind(type),
                              [](const Fought& b) { return sharedKind(b.type); });
}

void Battles::matchResult(uint8_t type, ResultHandler handler) {
    if (const auto before = std::exchange(results->uncertain, {}); before.handler)
        before.handler(before.left);
    std::vector<Fought>& awaited = results->awaited;
    const auto isOne = [=](const Fought& battle) { return sharedKind(battle.type) == sharedKind(type); };
    const auto first = std::ranges::find_if(awaited, isOne);
    if (first == awaited.end()) return handler(unasked());
    const Fought battle = std::move(*first);
    awaited.erase(first);
    const auto isHere = [=](const Fought& other) { return isOne(other) && !other.isLeft; };
    if (battle.isLeft && std::ranges::any_of(awaited, isHere))
        results->uncertain = {std::move(handler), battle};
    else
        handler(battle);
}

void Battles::leaveResults() {
    for (Fought& battle : results->awaited)
        if (!std::exchange(battle.isLeft, true)) results->sinceLeft = 0;
}

void Battles::updateResults(float seconds) {
    constexpr float lost = 60, patience = 2;
    std::vector<Fought>& awaited = results->awaited;
    if ((results->sinceLeft += seconds) > lost) forgetLeft();
    if (!results->uncertain.handler || (results->uncertain.age += seconds) < patience) return;
    const auto [handler, left, age] = std::exchange(results->uncertain, {});
    if (awaited.empty() || awaited.back().isLeft) return handler(left);
    resultLost(left);
    const Fought last = std::move(awaited.back());
    awaited.pop_back();
    forgetLeft();
    handler(last);
}
