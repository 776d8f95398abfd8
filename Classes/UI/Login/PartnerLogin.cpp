// The login of the partner's edition: players have an account of his messenger or of his chat app. The kind
// of account decides which login server they use.
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Start/Start.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/BuildSettings.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Helpers.h"
#include "Classes/Platform/base/JavaEvents.h"
#include "Classes/Platform/base/JsonValues.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/UI/Common/ExitFrame.h"
#include "Classes/UI/Login/LoginFrame.h"
#include "engine/base/Log.h"

namespace {

constexpr int OnlyShowButtons = 255, Kinds = 6;  // see `LoginFrame::Login_Velmora`
constexpr size_t ValuesOfAccount = 5;

// The build settings have "partnerLoginServers": {"1": "host:port", …}
std::optional<LoginServer> serverOf(int kind) {
    std::vector<std::string> parts;
    SplitStdString(jsonText(buildSettings()["partnerLoginServers"], std::to_string(kind).c_str()), ":",
                   parts);
    if (parts.size() != 2) return std::nullopt;
    return LoginServer{parts[0], uint16_t(std::atoi(parts[1].c_str()))};
}

}  // namespace

void LoginFrame::ShowVelmoraBtn(bool shown) {
    if (!IsVelmoraVersion() || !m_pFrame) return;
    for (const char* name : {ChatLogin, MessengerLogin})
        if (D_Control* canvas = optional(name)) canvas->setVisible(shown);
    // While the partner's buttons are shown, the game is silent.
    AudioManager* audio = AudioManager::Instance();
    const auto play = [audio](Sound sound) {
        constexpr bool save = false;
        audio->SetPlayBackgroundAudio(sound.music, save);
        audio->SetPlayEffectAudion(sound.effects, save);
    };
    if (shown && !m_soundBefore) {
        m_soundBefore = Sound{.music = audio->playsMusic(), .effects = audio->playsEffects()};
        play({.music = false, .effects = false});
    } else if (!shown && m_soundBefore) {
        play(*m_soundBefore);
        m_soundBefore.reset();
    }
}

void LoginFrame::_partnerClick(D_Control* control) {
    PlatformImpl* platform = PlatformImpl::getInstance();
    if (control->GetName() == ChatLogin)
        platform->TumletLogin();
    else
        platform->KXLogin();
}

void LoginFrame::Login_Velmora(const std::vector<std::string>& account, int kind) {
    if (kind == OnlyShowButtons) return ShowVelmoraBtn(true);
    if (kind < 1 || kind > Kinds || account.size() != ValuesOfAccount) return;
    GetMainPlayer()->partner = {.kind = kind,
                                .openId = account[0],
                                .accessToken = account[1],
                                .pf = account[2],
                                .pfKey = account[3],
                                .payToken = account[4]};
    m_partnerReady = true;
}

void LoginFrame::CheckVelmora() {
    if (std::exchange(m_partnerReady, false)) VelmoraLogin();
    if (!GameLogic::Instance()->TakeDiffAccount()) return;
    ExitFrame::Instance()->Show(AskLogInAgain);
    ShowVelmoraBtn(false);
}

void LoginFrame::VelmoraLogin() {
    const int kind = GetMainPlayer()->partner.kind;
    const auto server = serverOf(kind);
    if (!server) return engine::log("login: no server for the partner's accounts of kind %d", kind);
    ShowVelmoraBtn(false);
    GameLogic::Instance()->ConnectLoginSrv(*server);
}

void PartnerLogout() {
    PlatformImpl::getInstance()->Logout();
    GameLogic::Instance()->ReloadGame();
    GameLogic::Instance()->SetConSrvStep(ConnectNone, GameLogic::ForgetServers);
    LoginFrame::Instance()->ShowVelmoraBtn(true);
}

void InstallPartnerLogin() {
    for (int kind : {AlertLoggedOut, AlertConnectionLostOutside})
        Alerts::ok(kind, [](const AlertArgs&) { PartnerLogout(); });
    Alerts::shown(AlertLoggedOut, [](const AlertArgs&) { LoginFrame::Instance()->ShowVelmoraBtn(true); });
    javaEvents().partnerLogin = [](const std::vector<std::string>& account, int kind) {
        LoginFrame::Instance()->Login_Velmora(account, kind);
    };
    javaEvents().partnerLoginButton = [](bool shown) { LoginFrame::Instance()->ShowVelmoraBtn(shown); };
    javaEvents().partnerCash = RequestVelmoraCash;
    ExitFrame::onCancel(AskLogInAgain, [](const ExitFrame::Values&) {
        if (!PlatformImpl::getInstance()->ThirdLogin()) LoginFrame::Instance()->ShowVelmoraBtn(true);
    });
}
