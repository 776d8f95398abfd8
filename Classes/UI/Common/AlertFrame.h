// The game's confirmation dialog. Its kind decides the text, the buttons and what they do: AlertKinds.cpp
// lists the texts, and the features set the actions through Alerts.
#pragma once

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
    // dialog is closed without OK.
    void Show(int kind, const std::vector<int64_t>& values = {}, FormBase* caller = nullptr,
              const std::string& text = {});
    void Close(bool animated = false) override;
    bool IsNoNeedToStore(int) const override { return true; }

    void SetTip(const std::string& text);  // replaces the question
    void SetBtnLabel(const std::string& text);
    void SetGrayBtn(bool gray);
    void SetNote(const std::string& text);  // adds a note to the question
    int kind() const { return m_kind; }

protected:
    void _initUI() override;
    void _closeClickEvt(D_Control* control) override;
    void _doClose() override;

private:
    using FormBase::Show;
    void layOut();
    // Whether the caller has given as many values as the kind needs.
    static bool enough(const AlertKind& kind, const AlertArgs& args);
    std::string message(const AlertKind& kind) const;
    void _clickEvt(AlertButton button);
    void _startTimer(float seconds);
    void _stopTimer();
    void _updateTimer(float passed);

    D_Label *m_message = nullptr, *m_okLabel = nullptr, *m_time = nullptr, *m_note = nullptr,
            *m_name = nullptr;
    D_Canvas* m_ok = nullptr;
    D_Image* m_okImage = nullptr;
    struct Offer {
        D_Canvas* canvas = nullptr;
        D_Label* label = nullptr;
    };
    Offer m_freeGems, m_offer, m_cashOffer;

    int m_kind = 0;
    AlertArgs m_args;
    // The arguments of the open dialog. If others arrive, it is laid out again, so that the player sees to
    // what he says OK.
    AlertArgs m_seen;
    float m_secondsLeft = 0;
};
