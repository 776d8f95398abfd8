// Tricks against the world boss: three small games in each challenge.
#include "Classes/Data/StaticDB.h"
#include "engine/base/Random.h"
#include "server/Feature.h"
#include "server/WorldBoss.h"

namespace sample {

namespace {

struct TrickRun {
    int32_t left = 0,                  // how many games are left
        number = 0,                    // number of the current game in this run
        kind = 0;                      // its kind; 0: no game runs
    std::array<uint32_t, 6> values{};  // points of the cards, or the lowest and highest percent of a chance
};

constexpr uint8_t refused = 2;  // `result` of these answers; any number but 0 has the same effect

uint32_t oneOf(uint32_t count) { return uint32_t(engine::randomInt()) % count; }

void beginTricks(Account& me) {  // message 3304
    constexpr uint8_t games = 3;
    MSG_RESP_WORLDBOSS_CHALLENGETRICK m{};
    m.result = challenge(me, WBTrick);
    m.games = games;
    if (!m.result) {
        me.get<TrickRun>() = {.left = games};
        shareOf(me).lastScore = 0;
    }
    me.send(m);
}

std::array<uint32_t, 6> valuesOf(WB_TrickKind kind) {
    switch (kind) {
        case LuckCard: return {10, 20, 40, 60, 100, 200};
        case PaidChance:
        case HeroMemory:
        case TrickQuestion: return {50, 150};  // only `PaidChance` uses them
    }
    return {};
}

void nextTrick(Account& me) {  // message 3306
    TrickRun& run = me.get<TrickRun>();
    MSG_RESP_WORLDBOSS_GETTRICKEVENT m{};
    if (run.left > 0) {
        --run.left;
        run.kind = int32_t(LuckCard + oneOf(WBTricks));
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
bool isRight(const MSG_REQUEST_WORLDBOSS_DEALTRICKEVENT& request) {
    const TrickChoice choice = request.choice;
    constexpr uint32_t untrue = 5900013;  // the only wrong statement, about soup
    if (request.kind == TrickQuestion) return choice.answer == (choice.asked != untrue);
    const T_HeroInfo* hero = tables().GetHeroInfo(uint16_t(choice.asked));
    const T_SkillInfo* skill = hero ? tables().GetSkillInfo(uint16_t(hero->Skill1), 1) : nullptr;
    return skill && skill->Id == choice.answer;
}

void endTrick(Account& me, const MSG_REQUEST_WORLDBOSS_DEALTRICKEVENT& request) {  // message 3308
    constexpr int32_t whole = 100;  // points for a right answer, and for a chance of 100 percent
    TrickRun& run = me.get<TrickRun>();
    BossShare& share = shareOf(me);
    MSG_RESP_WORLDBOSS_DEALTRICKEVENT m{};
    m.kind = request.kind;
    if (const int kind = std::exchange(run.kind, 0); !kind || kind != request.kind) {
        m.result = refused;
    } else {
        switch (WB_TrickKind(kind)) {
            case LuckCard: m.points = int32_t(run.values[oneOf(uint32_t(run.values.size()))]); break;
            case PaidChance: {
                const uint32_t lowest = run.values[0], highest = run.values[1];
                m.outcome = uint8_t(lowest + oneOf(highest - lowest + 1));
                m.points = whole * m.outcome / 100;
                break;
            }
            case HeroMemory:
            case TrickQuestion:
                m.outcome = isRight(request);
                m.points = m.outcome ? whole : 0;
                break;
        }
    }
    share.lastScore += uint32_t(m.points);
    share.score += uint32_t(m.points);
    m.score = share.score;
    addDamage(bossOf(me.world), WBTrick, m.points);
    me.send(m);
    tellBoss(me);  // the total of all players may have grown
}

}  // namespace

void InstallWorldBossTricks() {
    on(3304, beginTricks);
    on(3306, nextTrick);
    on(endTrick);
}

}  // namespace sample
