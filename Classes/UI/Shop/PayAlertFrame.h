// The window through which most screens spend money. If the player has enough coins or dew for an action, it
// usually runs at once; before he spends sparks, he is asked. `PaidActions` defines the actions and their
// questions.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <map>
#include <string>
#include <vector>

#include "Classes/Platform/base/PaidActions.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/PlaceBehind.h"

class D_Image;

class PayAlertFrame : public FormBase {
public:
    static PayAlertFrame* Instance();
    bool IsNoNeedToStore(int) const override { return true; }

    // `currency` and `amount` are the price. `action` is an `E_PayAlertType`; PaidActions.h lists its
    // `arguments`. Does nothing while the window is open. `caller`, which may be null, is shown again when
    // the player declines, and after paying if the action has the flag `Returns`. `mutex`: see `IsMutex`.
    void DoPay(E_PayInfoType currency, int amount, int action, const std::vector<int64_t>& arguments,
               BaseFrame* caller = nullptr, bool mutex = true);
    // Replaces the question that is shown.
    void SetTip(const std::string& text);
    // Reports spent sparks for the statistics. `content` is a paid action, or another number.
    static void StatisticPayCredit(int content, int credits);

    // Whether the window is open, and asks for one of these actions (`E_PayAlertType`).
    bool isOpenFor(std::initializer_list<int> actions) const;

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
        int amount;  // replaces the placeholder in `text`
    };
    Question generalQuestion() const;  // for actions that have no text of their own
    PaidQuestion ownQuestion() const;  // the action's own texts; a missing text is empty
    void showStorageNote();  // if the price is more than the player can store, shows how much he can store
    // Shows the price on the button: in the middle if the price has no picture.
    void showPrice(const std::string& price, const std::string& picture = {}, bool affordable = true);
    void enableOk(bool enabled);

    void _okClick(D_Control*);
    void _checkClick(D_Control*);
    void pay();  // closes the window and runs the action
    void showCaller();
    void reportSpent(int action, int credits);
    void _startTimer(float seconds);
    void _stopTimer();
    void _updateTimer(float passed);

    bool lacksBuilder() const;  // whether the action needs a builder, and all are busy
    // Whether the player has enough for a price that sparks can't pay. If not, may tell him what is missing.
    bool canPayInKind() const;
    void addUpSparks();      // sets `m_missing`, `m_lacksBuilder` and `m_credits`
    bool asksFirst() const;  // false: the action runs without a question
    // Whether the price is in something that sparks can't replace. These come last in `E_PayInfoType`.
    bool sparksCannotPay() const { return m_currency >= PayHeroChips; }
    int held() const;  // the player's sparks, or what he has of a price that sparks can't pay
    PaidArgs args() const;
    bool is(PaidKind::Flags flag) const;

    D_Label *m_question = nullptr, *m_time = nullptr;
    D_Control* m_ok = nullptr;  // the button with the price
    D_Image *m_okImage = nullptr, *m_icon = nullptr;
    D_Label* m_price = nullptr;
    LayoutPosition m_besidePicture;  // the price's position beside a picture
    D_Control* m_check = nullptr;    // the box "Don't ask again", and its tick
    D_Image* m_tick = nullptr;

    E_PayInfoType m_currency = PayNothing;
    int m_amount = 0, m_action = 0;
    std::vector<int64_t> m_arguments;
    int m_missing = 0;            // the coins or dew that the player lacks
    bool m_lacksBuilder = false;  // all builders are busy, and the action needs one
    int m_credits = 0;            // the sparks that the action costs in all
    int m_request = 0;            // `g_changes` after the last payment's request; 0: none was sent
    std::map<int, int> m_spent;   // by action: sparks that weren't reported yet
    float m_secondsLeft = 0;      // until the OK button is enabled, or the question expires
};
