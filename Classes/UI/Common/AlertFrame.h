// The game's confirmation dialog. Its kind decides the text, the buttons and what they do: AlertKinds.cpp
// lists the texts, and the features set the actions through Alerts.
#pragma once

#include <initializer_list>

#include "Classes/Platform/base/Alerts.h"
#include "Classes/UI/Base/FormBase.h"

struct AlertKind;
class D_Canvas;
class D_Image;

class AlertFrame : public FormBase {
public:
    AlertFrame();
    static AlertFrame* Instance();

    // `kind`: an `E_AlertType`. Its text and its actions get the `values`. `caller` is shown again when the
    // dialog is closed without OK. `text` is for the actions; a kind with `AlertKind::Name` shows it.
    void Show(int kind, const std::vector<int64_t>& values = {}, FormBase* caller = nullptr,
              const std::string& text = {});
    void Close(bool animated = false) override;
    bool IsNoNeedToStore(int) const override { return true; }

    void SetTip(const std::string& text);       // replaces the question
    void SetBtnLabel(const std::string& text);  // of the OK button
    void SetGrayBtn(bool gray);                 // a grey OK button can't be tapped
    void SetNote(const std::string& text);      // adds a note to the question
    int kind() const { return m_kind; }
    // Whether the dialog is open, and has one of these kinds.
    bool isOpenFor(std::initializer_list<int> kinds) const;

protected:
    void _initUI() override;
    void _closeClickEvt(D_Control* control) override;
    void _doClose() override;

private:
    using FormBase::Show;
    void layOut();
    // Whether the caller has given as many values as the kind needs.
    static bool hasEnough(const AlertKind& row, const AlertArgs& args);
    std::string message(const AlertKind& row) const;  // returns the question
    void _clickEvt(AlertButton button);               // closes the dialog, and does what the button is for
    void _startTimer(float seconds);
    void _stopTimer();
    void _updateTimer(float passed);

    D_Label* m_message = nullptr;
    D_Label* m_note = nullptr;
    D_Label* m_name = nullptr;  // see `AlertKind::Name`
    D_Label* m_time = nullptr;  // the countdown
    D_Canvas* m_ok = nullptr;
    D_Label* m_okLabel = nullptr;
    D_Image* m_okImage = nullptr;
    // The buttons of a dialog about free sparks: `m_freeGems`, and one of the others.
    struct Offer {
        D_Canvas* canvas = nullptr;
        D_Label* label = nullptr;
    };
    Offer m_freeGems, m_offer, m_cashOffer;

    int m_kind = 0;
    AlertArgs m_args;
    float m_secondsLeft = 0;  // of the countdown
};
