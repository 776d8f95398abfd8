#include "Classes/Logic/Player/BattleRequest.h"

#include <utility>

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
    if (m_owed && (m_owedFor += seconds) > lost) m_owed = 0;
}

bool BattleRequest::waitsAt(const BaseFrame* window) const {
    return awaited() || hasTurnedBack() || m_window == window;
}

BattleRequest::Result BattleRequest::resultCame() {
    if (!m_owed) return std::exchange(m_awaitsResult, false) ? OfThis : Unasked;
    --m_owed;
    return m_awaitsResult ? OfEither : OfEarlier;
}

void BattleRequest::leave() {
    end();
    if (!std::exchange(m_awaitsResult, false)) return;
    ++m_owed;
    m_owedFor = 0;
}

void BattleRequest::forget() {
    end();
    m_awaitsResult = false;
    m_owed = 0;
}
