#include "Classes/Logic/Flame/Flame.h"

#include <algorithm>

#include "Classes/Battle/SceneBattleBridge.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/GuildTables.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Platform/base/Countdown.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"

PerAccount<Flame> playerFlame{PlayerHub::Clear::Flame};

namespace {

enum : uint32_t {
    TextNoDefence = 44005,
    TextNoGrab = 44006,
    TextThiefIsGone = 44009,
    TextIsFought = 44013,
    TextNoFlame = 44015,
    TextHeroIsAway = 44017,
    TextIsFull = 44018,
    TextFailed = 44019
};

// Returns the text that the player sees about an answer; 0: he sees none.
uint32_t textOf(MSG_RESP_FLAME_GRAB::Result result) {
    using Answer = MSG_RESP_FLAME_GRAB;
    switch (result) {
        case Answer::Goes: return 0;
        case Answer::NoHero:
        case Answer::Failed: return TextFailed;
        case Answer::NoFlame: return TextNoFlame;
        case Answer::FlameIsFull: return TextIsFull;
        case Answer::NoTry: return TextNoGrab;
        case Answer::HeroIsAway: return TextHeroIsAway;
    }
    return 0;
}
uint32_t textOf(MSG_RESP_FLAME_DEFEND::Result result) {
    using Answer = MSG_RESP_FLAME_DEFEND;
    switch (result) {
        case Answer::Fights: return 0;
        case Answer::NoHero:
        case Answer::Failed:
        case Answer::NotPossible: return TextFailed;
        case Answer::ThiefIsGone: return TextThiefIsGone;
        case Answer::ThiefIsFought: return TextIsFought;
        case Answer::NoTry: return TextNoDefence;
    }
    return 0;
}

Flame::Tries triesFrom(uint8_t used, uint32_t restoredIn) {
    return {.left = std::max(Flame::MostTries - used, 0), .wait = float(restoredIn)};
}

// Returns true at the first call, and again each time after `every` calls that return false.
bool isDue(int& ticks, int every) {
    if (ticks-- > 0) return false;
    ticks = every;
    return true;
}

}  // namespace

bool Flame::isKnown() const { return m_info.userId && m_info.userId == GetMainPlayer()->GetUserId(); }

Flame::Reward Flame::reward() const {
    const bool waits = m_info.rewardWaits == 1;
    const uint8_t row = waits ? m_info.rewardRow : guildTables().GetFlameRewardIndex(uint16_t(percent()));
    const int value = waits ? m_info.rewardValue : m_info.value;
    const FlameReward* times = guildTables().GetFlameReward(row);
    if (!times) return {};
    return {.honor = int(value * times->honorTimes),
            .keepsakes = int(value * times->chipTimes),
            .credits = int(value * times->creditTimes)};
}

bool Flame::isFree(const Hero& hero) const {
    return hero.GetLvl() >= LeastLevel && std::ranges::count(m_free, uint32_t(hero.GetID()));
}

// --- Timers

void Flame::tick(float seconds, bool isWatched, int recordPage) {
    constexpr int recordsEvery = 1'800, infoEvery = 5;  // ticks
    if (!Guild::isMember()) return;
    if (countDown(m_defences.wait, seconds)) RequestFlameDefendHero();
    if (countDown(m_grabs.wait, seconds)) grabsChanged();
    // The period also runs for players who may not take part yet.
    const bool wasRunning = m_left > 0;
    m_left = std::max(m_left - seconds, 0.f);
    if (m_opensIn > 0) {
        if (countDown(m_opensIn, seconds)) RequestFlameInfo();
        return;
    }
    if (wasRunning && isWatched && isDue(m_untilRecords, recordsEvery))
        RequestFlameRecord(uint8_t(recordPage));
    if (m_left <= 0 && isWatched && isDue(m_untilInfo, infoEvery)) RequestFlameInfo();
}

void Flame::enter() {
    if (!isKnown()) m_opensIn = float(Guild::record().flameTime);
}

// --- Requests

void Flame::DoRequestFlameGrab(uint32_t hero, uint32_t guildId) {
    if (GetMainPlayer()->GetBattleRequest()) return;
    // If the flame of the player's guild is full, a message says so, but the hero may still be sent.
    if (m_info.value >= m_info.most) say(TextIsFull);
    if (!m_grabs.left) return say(TextNoGrab);
    RequestFlameGrab(hero, guildId);
}

void Flame::DoFlameDefend(uint32_t hero, const FlameThief& thief) {
    if (GetMainPlayer()->GetBattleRequest()) return;
    if (!m_defences.left) return say(TextNoDefence);
    if (Battles::setOut({.type = BattleFlame, .enemy = nullptr, .backSeconds = {}}))
        RequestFlameDefend(hero, thief);
}

// --- Answers

void Flame::Server_RespFlameInfo(const MSG_RESP_FLAME_INFO& m) {
    m_info = m;
    m_opensIn = float(m_info.opensIn);
    m_left = float(std::max(m_info.left, 0));
}

void Flame::Server_RespFlameRank(const MSG_RESP_FLAME_RANK& m) {
    m_info.value = m.value;
    m_info.most = m.most;
}

void Flame::Server_RespFlameGrabHero(const MSG_RESP_FLAME_GRAB_HERO& m) {
    m_grabs = triesFrom(m.triesUsed, m.restoredIn);
    setFree(Message::entries(m.free, m.freeCount));
}

void Flame::Server_RespFlameGrab(const MSG_RESP_FLAME_GRAB& m) {
    m_grabs = triesFrom(m.triesUsed, m.restoredIn);
    say(textOf(MSG_RESP_FLAME_GRAB::Result(m.result)));
    if (m.result != m.Goes) return;
    std::erase(m_free, m.hero);
    grabsChanged();
}

void Flame::Server_RespFlameDefendList(const MSG_RESP_FLAME_DEFEND_LIST& m) {
    if (!m.result) m_info.value = m.value;
}

void Flame::Server_RespFlameDefendHero(const MSG_RESP_FLAME_DEFEND_HERO& m) {
    m_defences = triesFrom(m.triesUsed, m.restoredIn);
    setFree(Message::entries(m.free, m.freeCount));
}

bool Flame::Server_RespFlameDefend(const MSG_RESP_FLAME_DEFEND& m) {
    const bool fights = m.result == m.Fights;
    if (fights) m_defences = triesFrom(m.defences, m.restoredIn);
    if (!Battles::answered(BattleFlame)) {
        // The player no longer waits for this fight: the thief is released, so that others can stop him. If the
        // player is fighting already, the answer has arrived twice, and nothing is sent.
        if (fights && GameLogic::Instance()->GetState() != StateFlame) RequestFlameDefendResult(false);
        return false;
    }
    if (fights) return Battles::arrived();
    say(textOf(MSG_RESP_FLAME_DEFEND::Result(m.result)));
    Battles::giveUp();
    return false;
}

bool Flame::Server_RespFlameReward(const MSG_RESP_FLAME_REWARD& m) {
    if (m.result) {
        say(Texts::NotNow);
        return false;
    }
    m_info.rewardWaits = 0;
    return true;
}
