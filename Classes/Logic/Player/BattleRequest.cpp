#include "Classes/Logic/Player/BattleRequest.h"

#include "Classes/Platform/base/Screens.h"

void BattleRequest::ask(uint8_t type, bool showsInterlude) {
    end();
    g_BattleType = type;
    m_phase = Asked;
    (showsInterlude ? m_untimedLock : m_timedLock).take();
}

bool BattleRequest::answered(uint8_t type) {
    const bool isExpected = m_phase == Asked || m_phase == TurnedBack;
    if (!isExpected || type != g_BattleType) return false;
    releaseLocks();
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
    releaseLocks();
    m_phase = TurnedBack;
    return true;
}

void BattleRequest::end() {
    releaseLocks();
    m_phase = AtHome;
}

void BattleRequest::releaseLocks() {
    m_timedLock.release();
    m_untimedLock.release();
}

void BattleRequest::keepWindow() { m_window = Screens::front(); }

bool BattleRequest::waitsAt(const BaseFrame* window) const {
    return awaited() || hasTurnedBack() || m_window == window;
}
