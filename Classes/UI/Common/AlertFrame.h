// The one confirmation dialog of the game. Its kind decides the text, the buttons and what they do; features describe
// their kinds in Alerts.
#pragma once

#include <concepts>

#include "Classes/UI/Base/FormBase.h"

using E_AlertType = int;  // 1 to 127

class AlertFrame : public FormBase {
public:
    static AlertFrame* Instance();

    // The calling frame is shown again when the dialog is closed without OK.
    void Show(E_AlertType kind, const std::vector<int>& values = {}, FormBase* caller = nullptr,
              const std::string& text = {});
    void Show(E_AlertType kind, std::same_as<bool> auto exclusive) { show(kind, exclusive); }

    void SetTip(const std::string& text);
    void SetBtnLabel(const std::string& text);
    void SetGrayBtn(bool gray);
    E_AlertType kind() const { return m_kind; }

private:
    AlertFrame() : FormBase("alert.xml") {}
    void show(E_AlertType kind, bool exclusive);

    E_AlertType m_kind = 0;
};
