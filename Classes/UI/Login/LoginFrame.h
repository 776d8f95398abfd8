// The first screen: asks for the player's account and says what the login is doing. It stays behind the
// loading screen, which takes it along when it closes.
#pragma once

#include "Classes/UI/Base/BaseFrame.h"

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

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void _playClick(D_Control*);
    void _supportClick(D_Control*);

    std::string m_tips;
    D_Canvas* m_support = nullptr;
    D_EditBox* m_account = nullptr;
    D_Label *m_status = nullptr, *m_version = nullptr;
};

// Shown while the outside account services start, in editions that have some.
class VekLoginFrame : public BaseFrame {
public:
    VekLoginFrame() : BaseFrame("veklogin.xml") {}
    static VekLoginFrame* Instance() { return single<VekLoginFrame>(); }
};
