// The one confirmation through which every screen spends: what is affordable is done at once, what needs
// sparks is asked first.
#pragma once

#include <map>

#include "Classes/Platform/base/PaidActions.h"
#include "Classes/UI/Base/FormBase.h"

// What is paid with.
enum E_PayInfoType {
    PayMoney = 1,
    PayCrystal = 2,
    PayCredits = 3,
    PayNothing = 4,
    PayHeroChips = 5,
    PayGuildWealth = 7,
    PayGuildPoints = 8,
    PayItem = 9,
};

class PayAlertFrame : public FormBase {
public:
    static PayAlertFrame* Instance() { return single<PayAlertFrame>(); }
    bool IsNoNeedToStore(int) const override { return true; }

    // Ignored while the window is open. The calling frame, which may be null, is shown again when the player
    // declines; mutex closes the other shown modal frames.
    void DoPay(E_PayInfoType kind, int amount, int action, const std::vector<int64_t>& arguments,
               BaseFrame* caller = nullptr, bool mutex = true);

protected:
    void _initUI() override;
    void _initData() override;
    void _closeClickEvt(D_Control* control) override;

private:
    friend class BaseFrame;
    PayAlertFrame() : FormBase("PayAlert.xml") {}
    void _okClick(D_Control*);
    bool needsBuilder(const std::vector<int64_t>& arguments) const;
    // Paid with something that sparks can't stand in for.
    bool inKind() const { return m_kind >= PayHeroChips && m_kind != 6; }
    int held() const;
    void report();

    E_PayInfoType m_kind = PayNothing;
    int m_amount = 0, m_action = 0;
    int m_missing = 0, m_credits = 0;  // of money or crystal; and what covers everything
    std::map<int, int> m_spent;        // credits by action that weren't reported yet
    bool m_queueFull = false;
    std::vector<int64_t> m_arguments;
    engine::Weak<BaseFrame> m_caller;
};
