// The machine with three reels: whether it is open, what it holds, and how many of its coins the player has.
#pragma once

#include "Classes/Net/NetCenter/SlotMachineMessages.h"
#include "Classes/Platform/base/Signal.h"

class SlotMachine {
public:
    using Info = MSG_RESP_SLOTMACHINE_INFO;
    static constexpr int MostCoins = 999;

    static SlotMachine& Instance();
    // Null when it was made for somebody else.
    Info* GetSlotMachineInfo();
    int maximumToBuy();
    // True when the time has just run out.
    bool update(double seconds);

    void Server_RespSlotMachineInfo(const Info& message);
    void Server_RespSlotMachineBuyCoins(const MSG_RESP_SLOTMACHINE_BUYCOINS& message);
    void Server_RespSlotMachinePull(const MSG_RESP_SLOTMACHINE_PULL& message);
    void Server_RespSlotMachineReward(const MSG_RESP_SLOTMACHINE_REWARD& message);

    // The servers have answered.
    static inline Signal<> changed, coinsBought;
    static inline Signal<const MSG_RESP_SLOTMACHINE_PULL&, int> pulled;  // and how often
    static inline Signal<const MSG_RESP_SLOTMACHINE_REWARD&> boxOpened;

private:
    void shut();

    Info m_info{};
    double m_left = 0;
};
