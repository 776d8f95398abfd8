#include "Classes/Logic/Activity/SlotMachine.h"

#include <algorithm>

#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"

SlotMachine& SlotMachine::Instance() {
    static SlotMachine machine;
    return machine;
}

SlotMachine::Info* SlotMachine::GetSlotMachineInfo() {
    return m_info.user && m_info.user == ownId() ? &m_info : nullptr;
}

int SlotMachine::maximumToBuy() const { return std::max(0, MostCoins - int(m_info.coins)); }

bool SlotMachine::update(double seconds) {
    if (!GetSlotMachineInfo() || !m_info.isOpen) return false;
    m_left = std::max(0.0, m_left - seconds);
    m_info.seconds = uint32_t(m_left + 0.5);
    if (m_left > 0) return false;
    m_info.isOpen = 0;
    return true;
}

void SlotMachine::close() {
    m_info.isOpen = 0;
    say(Texts::ClosedNow);
}

void SlotMachine::Server_RespSlotMachineInfo(const Info& message) {
    m_info = message;
    m_left = m_info.seconds;
    changed();
}

void SlotMachine::Server_RespSlotMachineBuyCoins(const MSG_RESP_SLOTMACHINE_BUYCOINS& m) {
    if (m.result == m.Closed) close();
    if (m.result == m.Bought) m_info.coins = m.coins;
    coinsBought();
}

void SlotMachine::Server_RespSlotMachinePull(const MSG_RESP_SLOTMACHINE_PULL& m) {
    const int before = int(m_info.pulls);
    if (m.result == m.Closed) close();
    if (m.result == m.Pulled) {
        m_info.pulls = m.pulls;
        m_info.readyBox = m.readyBox;
        m_info.coins = m.coins;
        m_info.freePulls = m.freePulls;
    }
    pulled(m, int(m_info.pulls) - before);
}

void SlotMachine::Server_RespSlotMachineReward(const MSG_RESP_SLOTMACHINE_REWARD& m) {
    if (m.result == m.Closed) close();
    if (m.result == m.Opened) m_info.readyBox = m.readyBox;
    boxOpened(m);
}
