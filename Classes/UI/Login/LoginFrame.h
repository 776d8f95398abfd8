// The first screen: asks for the player's account and says what the login is doing. It stays behind the
// loading screen, which takes it along when it closes.
#pragma once

#include <optional>

#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/InnerPop.h"

class D_EditBox;
class D_Label;

class LoginFrame : public BaseFrame {
public:
    LoginFrame() : BaseFrame("login.xml") {}
    static LoginFrame* Instance() { return single<LoginFrame>(); }

    void SetTips(const std::string& text);
    const std::string& tips() const { return m_tips; }

    // Not closed by what closes other screens.
    void Close(bool = false) override {}
    void CloseEx() { BaseFrame::Close(); }

    // The globe stands on it: what it says changes under the player's eyes.
    void takeLanguage();

    // --- The partner's edition (PartnerLogin.cpp): two buttons, one for each of his apps
    void ShowVelmoraBtn(bool shown);
    // What one of them answered: five texts of the account, and its kind, 1 to 6; 255 only shows the buttons
    // again.
    void Login_Velmora(const std::vector<std::string>& account, int kind);
    // With the account that was given last.
    void VelmoraLogin();
    // Every frame.
    void CheckVelmora();

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void _playClick(D_Control*);
    void _supportClick(D_Control*);
    void _partnerClick(D_Control* control);

    std::string m_tips;
    InnerPop m_languages;
    D_Canvas* m_support = nullptr;
    D_EditBox* m_account = nullptr;
    D_Label *m_status = nullptr, *m_version = nullptr;
    bool m_partnerReady = false;
    std::optional<std::pair<bool, bool>>
        m_soundBefore;  // music and effects, while the partner's buttons are up
};

// Shown while the outside account services start, in editions that have some.
class VekLoginFrame : public BaseFrame {
public:
    VekLoginFrame() : BaseFrame("veklogin.xml") {}
    static VekLoginFrame* Instance() { return single<VekLoginFrame>(); }

protected:
    void _setText() override;
};
