// The one confirmation through which every screen spends: what is affordable is done at once, what needs
// sparks is asked first. What can be paid for, and what is asked, stands in PaidActions.
#pragma once

#include <map>

#include "Classes/Platform/base/PaidActions.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/PlaceBehind.h"

class D_Image;

class PayAlertFrame : public FormBase {
public:
    static PayAlertFrame* Instance() { return single<PayAlertFrame>(); }
    bool IsNoNeedToStore(int) const override { return true; }

    // Ignored while the window is open. The calling frame, which may be null, is shown again when the player
    // declines, and after paying where the action says so; mutex closes the other shown modal frames.
    void DoPay(E_PayInfoType kind, int amount, int action, const std::vector<int64_t>& arguments,
               BaseFrame* caller = nullptr, bool mutex = true);
    // In place of the question that is shown.
    void SetTip(const std::string& text);
    // For sparks that are spent without being asked about here.
    static void StatisticPayCredit(int content, int credits);

    int GetPayAction() const { return m_action; }

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control* control) override;
    void _doClose() override;

private:
    friend class BaseFrame;
    PayAlertFrame() : FormBase("PayAlert.xml") {}

    struct Question {
        uint32_t title, text;
        int value;
    };
    Question generalQuestion() const;
    PaidQuestion ownQuestion() const;
    void sayIfStoreTooSmall();
    void showPrice(const std::string& price, const std::string& picture, bool affordable);
    void enableOk(bool enabled);

    void _okClick(D_Control*);
    void _checkClick(D_Control*);
    void pay();
    void showCaller();
    void report(int action, int credits);
    void _startTimer(float seconds);
    void _stopTimer();
    void _updateTimer(float passed);

    bool needsBuilder(const std::vector<int64_t>& arguments) const;
    // Paid with something that sparks can't stand in for.
    bool sparksCannotPay() const { return m_kind >= PayHeroChips && m_kind != 6; }
    int held() const;
    PaidArgs args() const;
    bool is(PaidKind::Flags flag) const;

    D_Label *m_text = nullptr, *m_price = nullptr, *m_time = nullptr;
    D_Image *m_icon = nullptr, *m_face = nullptr, *m_tick = nullptr;
    D_Control *m_ok = nullptr, *m_check = nullptr;
    LayoutPosition m_besidePicture;  // of the price

    E_PayInfoType m_kind = PayNothing;
    int m_amount = 0, m_action = 0;
    int m_missing = 0, m_credits = 0;  // of money or crystal; and what covers everything
    std::map<int, int> m_spent;        // credits by action that weren't reported yet
    bool m_queueFull = false;
    float m_secondsLeft = 0;
    std::vector<int64_t> m_arguments;
};
