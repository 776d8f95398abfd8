// The login: a login server checks the account and returns the address of the game server, where the client
// logs in next. Connection.cpp receives the answers of both.
#include "Classes/Auth/AuthManager.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Marketing/Marketing.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Start/InfoFeeds.h"
#include "Classes/Logic/Start/StartNews.h"
#include "Classes/Logic/Update/VersionManager.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/node/NodeAnimator.h"
#include "Classes/Net/LoginRecords.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Helpers.h"
#include "Classes/Platform/base/Languages.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/Platform/device/Stage.h"
#include "engine/base/Log.h"

namespace {
enum : uint32_t {  // ids of texts
    ConnectingLogin = 530,
    LoginFailed = 531,
    LoginConnected = 532,
    ConnectingGame = 540,
    GameFailed = 541,
    GameConnected = 542,
};
constexpr int GameServerAttempts = 4;

int32_t installedVersion() { return Version_StrToInt(PlatformImpl::getInstance()->GameVersion()); }

void tip(uint32_t text) { StartNews::said(GetTextInfo(text)); }

// Ends the login, since a server can't be reached, and tells the player.
void giveUp(uint32_t reason, const std::string& address, int port) {
    engine::note("login: %s:%d can't be reached", address.c_str(), port);
    Stage::Instance()->SetConnected(false);
    GameLogic::Instance()->SetConSrvStep(ConnectNone);
    tip(reason);
    Alerts::ask(AlertConnectionLost);
}

// Login messages are sent before the session begins, and have no sequence number.
template <class Record>
Record loginRequest() {
    Record m{};
    m.userId = GetMainPlayer()->GetUserId();
    m.version = installedVersion();
    return m;
}

MSG_REQUEST_GAMELOGIN gameLogin() {
    auto m = loginRequest<MSG_REQUEST_GAMELOGIN>();
    std::memcpy(m.ticket, NetMessage::Instance()->gameServer.ticket, sizeof m.ticket);
    m.gameId = g_GameID;
    m.clientSign = clientConfig().clientSign;
    m.clientSign2 = clientConfig().clientSign2;
    if (IsVelmoraVersion()) {
        const PartnerAccount& partner = GetMainPlayer()->partner;
        setText(m.openId, partner.openId);
        setText(m.accessToken, partner.accessToken);
        setText(m.payToken, partner.payToken);
        setText(m.pf, partner.pf);
        setText(m.pfKey, partner.pfKey);
    }
    return m;
}

}  // namespace

bool GameLogic::isOutdated(const std::string& version) {
    return !version.empty() && installedVersion() < Version_StrToInt(version);
}

// --- Login server

void GameLogic::ConnectLoginSrv(bool skipVersionCheck) {
    if (m_connectStep != ConnectNone) return;
    m_connectStep = ConnectLogin;
    m_updatePostponed |= skipVersionCheck;
    if (!m_serverConfig.loginServers.empty() && GetMainPlayer()->GetUserId() > 0)
        return _doConnectLoginSrv(m_updatePostponed);
    m_configAttempts = 0;
    _requestSrvInfo();
}

void GameLogic::ConnectLoginSrv(const LoginServer& server) {
    SetConSrvStep(ConnectNone, ForgetServers);
    m_connectStep = ConnectLogin;
    m_serverConfig.loginServers = {server};
    constexpr bool skipVersionCheck = false;
    _doConnectLoginSrv(skipVersionCheck);
}

void GameLogic::SetConSrvStep(int step, bool reset) {
    m_connectStep = step;
    ++m_login;  // a configuration that was requested before is ignored when it arrives
    if (step != ConnectNone || !reset) return;
    m_serverConfig.loginServers.clear();
    m_server = NoServer;
}

void GameLogic::_doConnectLoginSrv(bool skipVersionCheck) {
    const auto& servers = m_serverConfig.loginServers;
    if (servers.empty()) return SetConSrvStep(ConnectNone);
    // The first server is chosen at random, to spread the players. As long as the list stays, each further
    // login takes the next one.
    m_server = m_server == NoServer ? size_t(randomBetweenInt(int(servers.size()), 0))
                                    : (m_server + 1) % servers.size();
    _connectLoginSrv(servers[m_server], skipVersionCheck);
}

void GameLogic::_connectLoginSrv(const LoginServer& server, bool skipVersionCheck) {
    // A version that is too old logs in only after the player has answered the announcement of the update.
    if (!skipVersionCheck && (isOutdated(m_serverConfig.version) || isOutdated(m_serverConfig.versionPrompt)))
        return SetConSrvStep(ConnectNone);
    tip(ConnectingLogin);
    Stage::Instance()->SetListenNet(true);
    NetMessage::Instance()->LoginConnect(server.address, server.port, [server](bool connected) {
        if (!connected) return giveUp(LoginFailed, server.address, server.port);
        Stage::Instance()->SetConnected(true);
        tip(LoginConnected);
        VersionManager::Instance()->forgetOffer();
        auto m = loginRequest<MSG_REQUEST_LOGIN>();
        setText(m.accessKey, AuthManager::Instance()->GetAccessKey());
        send(m);
    });
}

void GameLogic::RespClientLogin(const MSG_RESP_CLIENTLOGIN& message) {
    if (message.result != message.UnknownAccount) return;
    engine::note("login: unknown account %lld", static_cast<long long>(GetMainPlayer()->GetUserId()));
    GetMainPlayer()->SetUserId(0);
    AuthManager::Instance()->Forget();
    // Closes the connection before the server does, which would begin another login.
    NetMessage::Instance()->CloseConnect();
    SetConSrvStep(ConnectNone);
    // Requests a new account. In simplified Chinese the player may also have one of an outside provider.
    RequestVekIDByGuest();
    if (isSimplifiedChinese()) RequestVekIDByThird();
}

// --- Game server

void GameLogic::ConnectGameSrv() {
    // An update can be installed before the login server has named the game server.
    if (m_connectStep != ConnectLogin || NetMessage::Instance()->gameServer.address.empty()) return;
    g_ReConnectNum = 0;
    m_connectStep = ConnectGame;
    tip(ConnectingGame);
    tryGameServer(1);
}

void GameLogic::tryGameServer(int attempt) {
    const GameServer& server = NetMessage::Instance()->gameServer;
    NetMessage::Instance()->GameSrvConnect(server.address, server.port, [this, attempt](bool connected) {
        if (!connected && attempt < GameServerAttempts) return tryGameServer(attempt + 1);
        if (!connected) {
            const GameServer& server = NetMessage::Instance()->gameServer;
            return giveUp(GameFailed, server.address, server.port);
        }
        InfoFeeds::Instance()->_requestConfigInfo();
        // In the partner's edition the server's answer contains the user id.
        if (GetMainPlayer()->GetUserId() <= 0 && !IsVelmoraVersion()) return;
        tip(GameConnected);
        send(gameLogin());
        Stage::Instance()->SetConnected(true);
    });
}

void GameLogic::ReloadGame() {
    if (m_state == StateUpdate) return;
    GetMainPlayer()->SetLogined(false);
    _initLoad();
    Stage::Instance()->SetConnected(false);
    // `SetGameState` closes the connection, too, but not if the login screen is already open.
    NetMessage::Instance()->CloseConnect();
    NetMessage::Instance()->gameServer = {};  // the next login names it again
    AuthManager::Instance()->StopProgress();
    SceneManager::GetInstance()->DeleteModes();
    SetGameState(StateLogin);
    ResetTapJoyStatus();
    // Sets the usual speed: a battle that has ended with the connection may have been accelerated.
    QZ_SAME_NAME::ActionManager::GetInstance()->ReloadConfig();
}
