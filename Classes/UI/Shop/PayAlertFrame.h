// The window through which most screens spend money. If the player has enough coins or dew for an action, it
// usually runs at once; before he spends sparks, he is asked. `PaidActions` defines the actions and their
// questions.
#pragma once

#include <map>

#include "Classes/Platform/base/PaidActions.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/PlaceBehind.h"

class D_Image;

class PayAlertFrame : public FormBase {
public:
    static PayAlertFrame* Instance();
    bool IsNoNeedToStore(int) const override { return true; }

    // `kind` and `amount` are the price. `action` is an `E_PayAlertType`; PaidActions.h lists its arguments.
    // Does nothing while the window is open. `caller`, which may be null, is shown again when the player
    // declines, and after paying if the action has the flag `Returns`. `mutex` closes the other modal
    // windows.
    void DoPay(E_PayInfoType kind, int amount, int action, const std::vector<int64_t>& arguments,
               BaseFrame* caller = nullptr, bool mutex = true);
    // Replaces the question that is shown.
    void SetTip(const std::string& text);
    // Reports spent sparks for the statistics. `content` is a paid action, or another number.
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
    PayAlertFrame();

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
    bool canPayInKind() const;
    void addUpSparks();
    bool asksFirst() const;
    // The price is in something that sparks can't replace.
    bool sparksCannotPay() const { return m_kind >= PayHeroChips; }
    int held() const;  // the player's sparks, or what he has of a price that sparks can't pay
    PaidArgs args() const;
    bool is(PaidKind::Flags flag) const;

    D_Label *m_text = nullptr, *m_price = nullptr, *m_time = nullptr;
    D_Image *m_icon = nullptr, *m_face = nullptr, *m_tick = nullptr;
    D_Control *m_ok = nullptr, *m_check = nullptr;
    LayoutPosition m_besidePicture;  // the price's position beside a picture

    E_PayInfoType m_kind = PayNothing;
    int m_amount = 0, m_action = 0;
    int m_missing = 0,           // the coins or dew that the player lacks
        m_credits = 0;           // the sparks that the action costs in all
    std::map<int, int> m_spent;  // by action: sparks that weren't reported yet
    bool m_queueFull = false;
    float m_secondsLeft = 0;
    std::vector<int64_t> m_arguments;
};
