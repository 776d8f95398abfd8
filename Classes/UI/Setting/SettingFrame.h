// The settings window: music and effects, language, light graphics, the account, and links to the maker's
// pages. Its tabs (SettingTabs.cpp) link or change the account; the partner's edition also has feedback and
// help.
#pragma once

#include <functional>
#include <string>

#include "Classes/UI/Base/FormBase.h"

class D_EditBox;
class D_Image;

enum E_SettingFrameTab {
    SettingMain = 0,
    SettingBind = 1,    // links the account
    SettingChange = 2,  // changes to another account
    SettingFeedback = 3,
    SettingHelp = 4
};

class SettingFrame : public FormBase {
public:
    SettingFrame() : FormBase("setting.xml") {}
    static SettingFrame* Instance() { return single<SettingFrame>(); }

    void ShowFor(const ScreenTarget& target) override;
    void SetFrameTab(E_SettingFrameTab tab);
    // Called with the Google account that the player has chosen on the device: links it, or changes to it,
    // depending on the open tab.
    void DoAccountBind(const std::string& account, const std::string& token);
    // Updates the button that links the account.
    void UnDisplayBindCanvs();
    // Sets the red dot for news on the partner's platform.
    void SetLumoxaRound(bool shown);
    bool GetLumoxaRound() const { return m_lumoxaRound; }

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    // Binds a handler for taps, which first closes the list of languages and the e-mail menu.
    void act(const std::string& path, std::function<void()> action);
    void _clickEvt(const std::function<void()>& action);  // closes the lists, and then calls `action`
    bool closeLists();                                    // returns whether the e-mail menu was open
    void initButtons();
    void initPages();

    struct Switch {
        D_Label* label = nullptr;
        D_Image* image = nullptr;
    };
    static void drawSwitch(const Switch& control, bool on);
    void drawPush();
    void drawLowGraphics();
    void placeOptionalButtons();

    void toggleMusic();
    void toggleSound();
    void toggleLowGraphics();
    void togglePush();  // push notifications; in the partner's edition, this button opens the help instead

    // --- Tabs
    void initTabs();
    void labelTabs();
    void showAccounts();  // shows the accounts to which the player can link his town, or change
    void sendFeedback();
    void _accountClick(D_Control* button);

    E_SettingFrameTab m_tab = SettingMain;
    bool m_lumoxaRound = false;

    D_Canvas *m_main = nullptr, *m_languages = nullptr, *m_emailMenu = nullptr;
    Switch m_music, m_sound, m_push, m_bind;
    bool m_getsPushes = false;
    D_Control* m_bindButton = nullptr;
    D_Label *m_lowGraphics = nullptr, *m_userId = nullptr, *m_language = nullptr;
    D_EditBox* m_feedback = nullptr;
};
