#include "Classes/UI/Login/LoginFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Languages.h"
#include "Classes/Platform/base/LocalFile.h"
#include "Classes/UI/Coop/MultiBattleFrame.h"
#include "Classes/UI/Login/StartParts.h"
#include "Classes/Widgets/D_EditBox.h"
#include "Classes/Widgets/D_Label.h"

void LoginFrame::_initUI() {
    BaseFrame::_initUI();
    find(m_support, "ChatCanvas");
    find(m_account, "CanvasLogin.AccountEdit");
    find(m_status, "LoadCanvs.TipLabel");
    find(m_version, "LoadCanvs.VersionLabel");
    D_Control* play = nullptr;
    find(play, "CanvasLogin.PlayBtn");
    onClick(play, &LoginFrame::_playClick, Silent);
    onClick("ChatCanvas", openSupport, Silent);
    m_languages.attach(this, "LanguagesCanvas", "LanguageShade");
    onClick("LangCanvs", [this] {
        listLanguages(this, m_languages.canvas(), [this] { m_languages.hide(); });
        m_languages.show();
    });

    // The field for an account and its button aren't shown to players.
    m_account->setVisible(false);
    play->setVisible(false);
    for (const char* name : {ChatLogin, MessengerLogin})
        if (D_Control* canvas = optional(name)) {
            canvas->setVisible(false);
            onClick(canvas, &LoginFrame::_partnerClick, Silent);
        }

    m_status->SetTTFColor({0, 0, 0});
}

void LoginFrame::_setText() {
    BaseFrame::_setText();
    labelSupport(m_support);
    m_support->setVisible(!IsArial());
    m_version->SetText(versionLine());
    setPicture("LogoImg", logo());
}

void LoginFrame::takeLanguage() {
    if (!IsShow()) return;
    _reflashFont();
    _setText();
}

void LoginFrame::_initData() {
    show("LangCanvs", textTables().languages().size() > 1);
    MultiBattleFrame::Instance()->forget();  // it has the day's chests of the last account
    // In this edition, the device's language may have been taken over since the text was set.
    if (g_bAmazonLanguage) m_version->SetText(versionLine());
    SetTips("");
    if (IsVelmoraVersion()) return ShowVelmoraBtn(true);
    GameLogic* game = GameLogic::Instance();
    if (isSimplifiedChinese())
        game->RequestVekIDByThird();
    else
        game->RequestVekIDByGuest();
}

void LoginFrame::SetTips(const std::string& text) {
    m_tips = text;
    if (m_status) m_status->SetText(text);
}

void LoginFrame::_playClick(D_Control*) {
    Player* player = GetMainPlayer();
    player->userType = 0;  // the player isn't a guest
    player->userName = m_account->GetText();
    player->SetUserId(std::strtoll(m_account->GetText().c_str(), nullptr, 10));
    GameLogic::Instance()->ConnectLoginSrv();
    SaveLocalFile();
}

void VekLoginFrame::_setText() {
    BaseFrame::_setText();
    setPicture("LogoImg", logo());
}
