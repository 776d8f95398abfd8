#include "Classes/Logic/Start/Connection.h"

#include <cstring>
#include <string>

#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Start/InfoFeeds.h"
#include "Classes/Logic/Update/VersionManager.h"
#include "Classes/Net/LoginRecords.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetClient.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Interlude.h"
#include "Classes/Platform/base/NetHooks.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/Platform/device/Stage.h"
#include "engine/base/Log.h"

namespace {

constexpr int SilentRetries = 3;    // new logins that begin without an alert
constexpr int MostRefusals = 4;     // of the game server, before the player has to wait
constexpr uint8_t WaitSeconds = 5;  // until the player may try again

// Called when the connection is lost. Before the player is logged in, the next login begins by itself, a few
// times. Otherwise an alert offers to log in again.
void DoConnectClose() {
    StepManager::Instance()->ResetAll();
    GameLogic* game = GameLogic::Instance();
    game->SetConSrvStep(ConnectNone);
    const int shown = Alerts::shownKind();
    if (shown == AlertConnectionLost) return;
    const bool mustWait = shown == AlertWaitAndRetry;  // the player logs in again when he taps OK there
    const bool hasTries = g_ReConnectNum < SilentRetries;
    if (!GetMainPlayer()->IsLogined() && hasTries && !mustWait) {
        ++g_ReConnectNum;
        game->ReloadGame();
        game->ConnectLoginSrv();
        return;
    }
    if (!mustWait) {
        Alerts::ask(AlertConnectionLost);
        Interlude::hide();
    }
    g_ReConnectNum = 0;
}

void RespLoginServerValidate(const MSG_RESP_LOGINSERVERVALIDATE& m) {
    GameServer& server = NetMessage::Instance()->gameServer;
    server.address = text(m.address);
    server.port = uint16_t(m.port);
    server.host = text(m.host);
    server.hostPort = m.hostPort;
    std::memcpy(server.ticket, m.ticket, sizeof server.ticket);
    GetMainPlayer()->loginText = text(m.text);
    // If an update was offered, `VersionManager` connects after its installation.
    if (!VersionManager::Instance()->isUpdating()) GameLogic::Instance()->ConnectGameSrv();
}

void accept(const MSG_RESP_GAMESERVERLOGIN& m) {
    PlatformImpl::getInstance()->ClearNotification();
    if (IsVelmoraVersion()) GetMainPlayer()->SetUserId(m.userId);
    const GameServer& server = NetMessage::Instance()->gameServer;
    engine::note("login: player %lld plays at %s:%d", static_cast<long long>(GetMainPlayer()->GetUserId()),
                 server.address.c_str(), server.port);
    GameLogic::Instance()->SetGameState(StateLoading);
    // The key is a text: bytes after its first 0 count as 0, here and on the server.
    std::string key = text(m.connectionKey);
    key.resize(sizeof m.connectionKey);
    NetMessage::Instance()->StartSession(key, GetMainPlayer()->partner.openId);
    auto language = request<MSG_REQUEST_LANGUAGE>();
    language.userId = GetMainPlayer()->GetUserId();
    language.language = g_Lang;
    send(language);
    InfoFeeds::Instance()->CheckShopInfoInfo();
}

void RespGameServerLoginResp(const MSG_RESP_GAMESERVERLOGIN& m) {
    static int refusals = 0;
    if (m.result == m.Accepted) return accept(m);
    engine::note("login: the game server refuses with %d", m.result);
    if (m.result == m.ClientRefused) return Alerts::ask(AlertClientRefused);
    if (m.result != m.Busy && refusals < MostRefusals) {
        ++refusals;
        return Alerts::ask(AlertNoAnswer, {m.result});
    }
    refusals = 0;
    Stage::Instance()->SetConnected(false);
    GameLogic::Instance()->SetConSrvStep(ConnectNone, GameLogic::ForgetServers);
    Alerts::ask(AlertWaitAndRetry);
    Stage::Instance()->StartReconnectCountdown(WaitSeconds);
}

}  // namespace

void RespConnectClose() {
    if (g_WeakNetSwitch && g_GameSrvConnetState == LinkUp) {
        engine::note("connection: lost, the game tries to resume it");
        g_GameSrvConnetState = LinkLost;
        g_ReConnectNum = 0;
    } else if (g_GameSrvConnetState != LinkLost) {
        engine::note("connection: lost");
        DoConnectClose();
    }
}

void InstallConnection() {
    Messages::on(CNetClient::ConnectionClosed, [] { RespConnectClose(); });
    Messages::on<MSG_RESP_LOGINSERVERVALIDATE>(RespLoginServerValidate);
    Messages::on<MSG_RESP_GAMESERVERLOGIN>(RespGameServerLoginResp);
    Messages::on<MSG_RESP_CLIENTLOGIN>(
        [](auto& message) { GameLogic::Instance()->RespClientLogin(message); });
    Messages::on<MSG_RESP_WEAKNETLOGIN>([](auto& m) {
        NetMessage::Instance()->Server_RespWeakNetLogin(m.result == m.Accepted, m.lastReceived);
    });

    NetHooks& hooks = netHooks();
    hooks.userId = [] { return GetMainPlayer()->GetUserId(); };
    hooks.name = [] { return GetMainPlayer()->GetName(); };
    hooks.guildId = [] { return GetMainPlayer()->GetConsortiaMySelf().guildId; };
    hooks.inMainCity = [] { return GameLogic::Instance()->GetState() == StateMainCity; };
    hooks.answered = [] {
        if (!GetMainPlayer()->IsLogined()) Stage::Instance()->SetConnected(true);
    };
    hooks.alive = [] { Stage::Instance()->SetRequestActive(); };
    hooks.isSilent = [] { return Stage::Instance()->isServerSilent(); };
    hooks.closed = DoConnectClose;
}
