#include "Classes/Logic/Player/BattleRequest.h"

#include <algorithm>
#include <utility>

namespace {

// Modes that tell their results in words of their own. All others share one.
uint8_t toldAs(uint8_t type) {
    switch (type) {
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
        default: return BattlePlayer;
    }
}

}  // namespace

void BattleRequest::ask(uint8_t type, bool behindCurtain) {
    end();
    m_type = type;
    m_phase = Asked;
    (behindCurtain ? m_late : m_soon).take();
}

bool BattleRequest::answered(uint8_t type) {
    if (m_type != type || (m_phase != Asked && m_phase != TurnedBack)) return false;
    m_soon.release();
    m_late.release();
    if (m_phase == Asked) m_phase = Answered;
    return true;
}

bool BattleRequest::arrived() {
    if (m_phase != Asked && m_phase != Answered) return false;
    end();
    return true;
}

bool BattleRequest::turnBack() {
    if (m_phase == AtHome) return false;
    m_soon.release();
    m_late.release();
    m_phase = TurnedBack;
    return true;
}

void BattleRequest::end() {
    m_soon.release();
    m_late.release();
    m_phase = AtHome;
}

void BattleRequest::wait(const BaseFrame* window, float seconds) {
    constexpr float lost = 60;
    if (awaited()) m_window = window;
    if (!m_owed.empty() && (m_owedFor += seconds) > lost) m_owed.clear();
}

bool BattleRequest::waitsAt(const BaseFrame* window) const {
    return awaited() || hasTurnedBack() || m_window == window;
}

void BattleRequest::resultAsked() { m_awaited = toldAs(m_type); }

bool BattleRequest::expectsResult(uint8_t type) const {
    return m_awaited == toldAs(type) || std::ranges::count(m_owed, toldAs(type));
}

BattleRequest::Result BattleRequest::resultCame(uint8_t type) {
    const bool awaited = m_awaited == toldAs(type);
    const auto owed = std::ranges::find(m_owed, toldAs(type));
    if (owed != m_owed.end()) {
        m_owed.erase(owed);
        return awaited ? OfEither : OfEarlier;
    }
    if (awaited) m_awaited = 0;
    return awaited ? OfThis : Unasked;
}

void BattleRequest::leave() {
    end();
    if (!m_awaited) return;
    m_owed.push_back(std::exchange(m_awaited, uint8_t(0)));
    m_owedFor = 0;
}

void BattleRequest::forget() {
    end();
    m_awaited = 0;
    m_owed.clear();
}
