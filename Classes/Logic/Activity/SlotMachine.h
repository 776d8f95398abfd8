// The slot machine with three reels: whether it is open, its prizes, and the player's coins for it.
#pragma once

#include "Classes/Net/NetCenter/SlotMachineMessages.h"
#include "Classes/Platform/base/Signal.h"

class SlotMachine {
public:
    using Info = MSG_RESP_SLOTMACHINE_INFO;
    static constexpr int MostCoins = 999;

    static SlotMachine& Instance();
    // Null if there are no data for this account.
    Info* GetSlotMachineInfo();
    int maximumToBuy();
    // Returns true if the machine's time has run out in this step.
    bool update(double seconds);

    void Server_RespSlotMachineInfo(const Info& message);
    void Server_RespSlotMachineBuyCoins(const MSG_RESP_SLOTMACHINE_BUYCOINS& message);
    void Server_RespSlotMachinePull(const MSG_RESP_SLOTMACHINE_PULL& message);
    void Server_RespSlotMachineReward(const MSG_RESP_SLOTMACHINE_REWARD& message);

    // Sent after the server's answers.
    static inline Signal<> changed, coinsBought;
    static inline Signal<const MSG_RESP_SLOTMACHINE_PULL&, int> pulled;  // the answer, pulls gained
    static inline Signal<const MSG_RESP_SLOTMACHINE_REWARD&> boxOpened;

private:
    void shut();

    Info m_info{};
    double m_left = 0;
};
