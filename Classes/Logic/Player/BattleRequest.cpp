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

void BattleRequest::wait(const BaseFrame* window) {
    if (awaited()) m_window = window;
}

bool BattleRequest::waitsAt(const BaseFrame* window) const {
    return awaited() || hasTurnedBack() || m_window == window;
}

void BattleRequest::resultAsked() { m_result = Awaited; }
bool BattleRequest::resultCame() { return std::exchange(m_result, NotAsked) != LeftBehind; }

void BattleRequest::leave() {
    end();
    if (m_result == Awaited) m_result = LeftBehind;
}

void BattleRequest::forget() {
    end();
    m_result = NotAsked;
}
