// The first screen: asks for the player's account where the edition needs that, and shows what the login is
// doing. It stays behind the loading screen, which closes it.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/InnerPop.h"

class D_EditBox;
class D_Label;

class LoginFrame : public BaseFrame {
public:
    LoginFrame() : BaseFrame("login.xml") {}
    static LoginFrame* Instance() { return single<LoginFrame>(); }

    // The text that tells the player what the login is doing.
    void SetTips(const std::string& text);
    const std::string& tips() const { return m_tips; }

    // Does nothing, so that it stays open when other screens close; use `CloseEx`.
    void Close(bool = false) override {}
    void CloseEx() { BaseFrame::Close(); }

    // Updates its texts, since the player can change the language on this screen.
    void takeLanguage();

    // --- The partner's edition (PartnerLogin.cpp): two buttons, one for each of the partner's apps
    // The game is silent while they are shown.
    void ShowVelmoraBtn(bool shown);
    // An app has answered: the values of a `PartnerAccount` (Player.h), whose kind is 1 to 6. Kind 255 only
    // shows the buttons again.
    void Login_Velmora(const std::vector<std::string>& account, int kind);
    // Logs in with the account that was given last.
    void VelmoraLogin();
    // Called by the stage: logs in with the account that an app has returned. If Java has noticed another
    // account of the partner, asks the player about it.
    void CheckVelmora();

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void _playClick(D_Control*);             // logs in with the account from a hidden input field
    void _partnerClick(D_Control* control);  // opens one of the partner's apps

    // The buttons of the partner's apps.
    static constexpr const char *ChatLogin = "TumletCanvas", *MessengerLogin = "KXCanvas";

    std::string m_tips;
    InnerPop m_languages;
    D_Canvas* m_support = nullptr;
    D_EditBox* m_account = nullptr;
    D_Label *m_status = nullptr, *m_version = nullptr;
    bool m_partnerReady = false;  // an app has returned an account, which hasn't logged in yet
    struct Sound {
        bool music, effects;
    };
    // Whether music and effects were on before the partner's buttons were shown.
    std::optional<Sound> m_soundBefore;
};

// The screen of `StateAccountLogin`, which the stage leaves in the next frame.
class VekLoginFrame : public BaseFrame {
public:
    VekLoginFrame() : BaseFrame("veklogin.xml") {}
    static VekLoginFrame* Instance() { return single<VekLoginFrame>(); }

protected:
    void _setText() override;
};
