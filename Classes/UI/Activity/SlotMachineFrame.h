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

    void Reflash();  // shows the current data, and stops all animations
    void Refresh() override { Reflash(); }
    // Updates how much time is left, or the whole window when the machine closes.
    void Update(double seconds);
    void Close(bool animated = false) override;
    void RespSlotMachineBuyCoins();
    // `gained`: by how much the number of pulls that count for the box has risen.
    void RespSlotMachinePull(const MSG_RESP_SLOTMACHINE_PULL& answer, int gained);
    void RespSlotMachineReward(const MSG_RESP_SLOTMACHINE_REWARD& answer);
    void DoShowBuyCoinsFrame();  // opens the window that sells coins

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    static constexpr int Reels = 3;
    using Info = SlotMachine::Info;
    void updateUI();
    void showBox(const Info& info);
    void showTime();
    void showPrizes();
    void listOthers();  // lists the rewards of pulls that win none of the prizes
    void pull();
    void boxClick();             // opens the box, or lists what can be in it
    void showPulls(int gained);  // shows for a moment by how much the number of pulls has risen
    void rollReels();
    void showReels();  // stops the reels, and shows the symbols of the last pull
    // `prize`: the index of the prize that was won; -1: the pull has won none of the prizes.
    void stopReels(const MSG_RESP_SLOTMACHINE_PULL& answer, int prize);
    // The row from which the reward flies: that of the prize, or for -1 the last row. Null if there is no
    // such row.
    D_Canvas* rowOf(int prize) const;

    D_ListBox* m_prizes = nullptr;
    std::array<std::string, Reels> m_drawn;  // pictures of the symbols of the last pull
    Effects m_glow;                          // on the lever, and on the box while it can be opened
    Effects m_shine;                         // after a pull
    RewardFlights m_flights;
};
