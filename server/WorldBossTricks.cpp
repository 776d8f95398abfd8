// Tricks against the world boss: three small games in each challenge.
#include "Classes/Data/StaticDB.h"
#include "engine/base/Random.h"
#include "server/BattlePower.h"
#include "server/Feature.h"
#include "server/WorldBoss.h"

namespace sample {

namespace {

// Points of the cards, or the lowest and highest percent of a chance.
using TrickValues = std::array<uint32_t, std::size(MSG_RESP_WORLDBOSS_GETTRICKEVENT().values)>;

// The player's series of games.
struct TrickRun {
    int32_t left = 0;    // how many games are still to come
    int32_t number = 0;  // number of the current game, from 1
    int32_t kind = 0;    // its kind; 0: no game runs
    TrickValues values{};
};

constexpr uint16_t RequestTricks = 3304, RequestNextTrick = 3306;

constexpr uint8_t refused = 2;  // `result` of these answers; any number but 0 has the same effect

uint32_t randomBelow(uint32_t limit) { return uint32_t(engine::randomInt()) % limit; }

void beginTricks(Account& me) {
    constexpr uint8_t games = 3;
    MSG_RESP_WORLDBOSS_CHALLENGETRICK m{};
    m.result = useChallenge(me, WBTrick);
    m.games = games;
    if (m.result == WB_Challenge::Granted) {
        me.get<TrickRun>() = {.left = games};
        shareOf(me).lastScore = 0;
    }
    me.send(m);
}

// Returns `TrickRun::values` for a game of this kind.
TrickValues valuesOf(WB_TrickKind kind) {
    switch (kind) {
        case LuckCard: return {10, 20, 40, 60, 100, 200};
        case PaidChance:
        case HeroMemory:
        case TrickQuestion: return {50, 150};  // only `PaidChance` uses them
    }
    return {};
}

void nextTrick(Account& me) {
    TrickRun& run = me.get<TrickRun>();
    MSG_RESP_WORLDBOSS_GETTRICKEVENT m{};
    if (run.left > 0) {
        --run.left;
        run.kind = int32_t(LuckCard + randomBelow(WBTricks));
        run.values = valuesOf(WB_TrickKind(run.kind));
        m.number = uint8_t(++run.number);
    } else {
        m.result = refused;
    }
    m.kind = uint32_t(run.kind);
    std::copy(run.values.begin(), run.values.end(), m.values);
    me.send(m);
}

// For the two kinds that have a right answer. `choice.answer` is the skill, or whether the player takes a
// statement for true.
bool isRight(WB_TrickKind kind, TrickChoice choice) {
    constexpr uint32_t untrue = 5900013;  // the only wrong statement, about soup
    if (kind == TrickQuestion) return choice.answer == (choice.asked != untrue);
    constexpr uint8_t level = 1;
    const T_HeroInfo* hero = tables().GetHeroInfo(uint16_t(choice.asked));
    const T_SkillInfo* skill = hero ? tables().GetSkillInfo(uint16_t(hero->Skill1), level) : nullptr;
    return skill && skill->Id == choice.answer;
}

// Plays the game, and sets `points` and `outcome`.
void play(WB_TrickKind kind, TrickChoice choice, const TrickValues& values,
          MSG_RESP_WORLDBOSS_DEALTRICKEVENT& m) {
    constexpr int32_t pointsForRight = 100;
    switch (kind) {
        case LuckCard: m.points = int32_t(values[randomBelow(uint32_t(values.size()))]); break;
        case PaidChance: {
            const uint32_t lowest = values[0], highest = values[1];
            m.outcome = uint8_t(lowest + randomBelow(highest - lowest + 1));
            m.points = m.outcome;  // a point for each percent
            break;
        }
        case HeroMemory:
        case TrickQuestion:
            m.outcome = isRight(kind, choice);
            m.points = m.outcome ? pointsForRight : 0;
            break;
    }
}

void endTrick(Account& me, const MSG_REQUEST_WORLDBOSS_DEALTRICKEVENT& request) {
    TrickRun& run = me.get<TrickRun>();
    BossShare& share = shareOf(me);
    MSG_RESP_WORLDBOSS_DEALTRICKEVENT m{};
    m.kind = request.kind;
    const int kind = std::exchange(run.kind, 0);  // each game is played once
    if (kind && kind == request.kind)
        play(WB_TrickKind(kind), request.choice, run.values, m);
    else
        m.result = refused;
    share.lastScore += uint32_t(m.points);
    share.score += uint32_t(m.points);
    m.score = share.score;
    addToTotal(bossOf(me.world), WBTrick, m.points);
    me.send(m);
    sendTotals(me);
}

}  // namespace

void InstallWorldBossTricks() {
    onlyWhile(hasOpened<FeatureWorldBoss>, {RequestTricks});
    on(RequestTricks, beginTricks);
    on(RequestNextTrick, nextTrick);
    on(endTrick);
}

}  // namespace sample
