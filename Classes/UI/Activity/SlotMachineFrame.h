// The slot machine: three reels, a lever, the list of prizes, and a box that the player gets after many
// pulls.
#pragma once

#include <array>
#include <string>

#include "Classes/Logic/Activity/SlotMachine.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Common/RewardFlights.h"

class D_ListBox;

class SlotMachineFrame : public FormBase, public Refreshable {
public:
    SlotMachineFrame() : FormBase("SlotMachine.xml") {}
    static SlotMachineFrame* Instance() { return single<SlotMachineFrame>(); }

    void Reflash();
    void Refresh() override { Reflash(); }
    void Update(double seconds);  // updates how much time is left; when the machine closes, the whole window
    void Close(bool animated = false) override;
    void RespSlotMachineBuyCoins();
    // `gained`: by how much the number of pulls that count for the box has risen.
    void RespSlotMachinePull(const MSG_RESP_SLOTMACHINE_PULL& answer, int gained);
    void RespSlotMachineReward(const MSG_RESP_SLOTMACHINE_REWARD& answer);
    void DoShowBuyCoinsFrame();

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    static constexpr int Reels = 3;
    using Info = SlotMachine::Info;
    void updateUI();
    void showTime();
    void showPrizes();
    void pull();
    void boxClick();
    void showPulls(int gained);
    void rollReels();
    void showReels();  // shows the symbols of the last pull
    // `prize`: the row of the prize that was won; -1: the pull has won none of the prizes, so its reward
    // flies from the last row.
    void stopReels(const MSG_RESP_SLOTMACHINE_PULL& answer, int prize);

    D_ListBox* m_prizes = nullptr;
    std::array<std::string, Reels> m_drawn;
    Effects m_lever, m_shine;
    RewardFlights m_flights;
};
