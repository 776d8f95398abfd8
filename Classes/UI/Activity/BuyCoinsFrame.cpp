#include "Classes/UI/Activity/BuyCoinsFrame.h"

#include "Classes/Logic/Activity/SlotMachine.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Layers.h"
#include "Classes/UI/Common/Price.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Canvas.h"

namespace {
constexpr int Handful = 10;  // the last button adds this many coins
enum : uint32_t { TextQuestion = 41378, TextHandful = 121002 };
}  // namespace

int BuyCoinsFrame::price() const {
    const auto* machine = SlotMachine::Instance().GetSlotMachineInfo();
    return machine ? machine->coinPrice * m_count.count() : 0;
}

void BuyCoinsFrame::_initUI() {
    BaseFrame::_initUI();
    layout()->SetEvtPriority(AboveScreens);
    onClick("PopFrame.CloseImg", [this] { Close(); });
    onClick("PopFrame.BuyBtn", [this] {
        // The player may have got coins meanwhile. Then the machine may lack space for the chosen number.
        if (m_count.count() > SlotMachine::Instance().maximumToBuy()) return;
        const int count = m_count.count(), amount = price();
        Close();
        PayAlertFrame::Instance()->DoPay(PayCredits, amount, PaySlotCoins, {count}, GetMainFrame());
    });
    m_count.leapBy(Handful);
    m_count.init(this, get<D_Canvas>("PopFrame.CanvasCount"), [this] {
        showPrice(get<D_Canvas>("PopFrame.BuyBtn.Price"), {.type = RewardCredits, .amount = price()});
    });
}

void BuyCoinsFrame::_setText() {
    BaseFrame::_setText();
    setText("PopFrame.TitleLabel", Texts::HowMany);
    setText("PopFrame.Label", TextQuestion);
    setText("PopFrame.CanvasCount.tomaxBtn.Label", TextHandful);
}

void BuyCoinsFrame::_initData() {
    BaseFrame::_initData();
    m_count.start(SlotMachine::Instance().maximumToBuy());
    enable("PopFrame.BuyBtn", SlotMachine::Instance().maximumToBuy() > 0);
}
