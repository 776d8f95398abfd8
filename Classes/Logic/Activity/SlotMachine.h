// The slot machine with three reels: whether it is open, its prizes, and the player's coins for it.
#pragma once

#include "Classes/Net/NetCenter/SlotMachineMessages.h"
#include "Classes/Platform/base/Signal.h"

class SlotMachine {
public:
    using Info = MSG_RESP_SLOTMACHINE_INFO;
    static constexpr int MostCoins = 999;

    static SlotMachine& Instance();
    // Returns the machine's data and the player's coins; null until they have arrived for this account.
    Info* GetSlotMachineInfo();
    int maximumToBuy() const;  // how many more coins the player may buy
    // Counts the time down. Returns true if the machine closes in this step.
    bool update(double seconds);

    void Server_RespSlotMachineInfo(const Info& message);
    void Server_RespSlotMachineBuyCoins(const MSG_RESP_SLOTMACHINE_BUYCOINS& message);
    void Server_RespSlotMachinePull(const MSG_RESP_SLOTMACHINE_PULL& message);
    void Server_RespSlotMachineReward(const MSG_RESP_SLOTMACHINE_REWARD& message);

    // Sent after the server's answers.
    static inline Signal<> changed, coinsBought;
    // The server's answer to a pull, and how many more pulls now count for the box.
    static inline Signal<const MSG_RESP_SLOTMACHINE_PULL&, int> pulled;
    static inline Signal<const MSG_RESP_SLOTMACHINE_REWARD&> boxOpened;

private:
    void close();  // called when the server answers that the machine is closed

    Info m_info{};
    double m_left = 0;  // seconds until the machine closes; `m_info` has them rounded
};
