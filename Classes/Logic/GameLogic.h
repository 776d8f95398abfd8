// The game controller: takes the client from its start through login and loading to the main city, and
// switches game states, which decide what is on the stage, what is heard and which screens are open.
#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "Classes/Data/GameStates.h"
#include "Classes/Logic/LoadQueue.h"
#include "Classes/Logic/ServerConfig.h"
#include "Classes/Platform/base/Signal.h"
#include "engine/base/Ref.h"

class GameObject;
class PlayerBase;
struct MSG_RESP_CLIENTLOGIN;

// How far the connection has got.
enum E_ConSrvStep {
    ConnectNone = 0,
    ConnectLogin = 1,
    ConnectGame = 2,
};

class GameLogic : public engine::Ref {
public:
    static GameLogic* Instance();

    // --- Start. One stage a call, or with `all` as many as needn't wait.
    void DoInit(bool all);
    bool IsInited() const { return m_inited; }
    // The Java side is ready: its files, then its services.
    static void FilesReady();
    static void HUBK_Inited();
    void Update(float) {}
    // Devices end what rests in the background without a word: by then the servers know what was done in a battle.
    void SendPending();
    void Exit();
    void LangChange(int language);
    static inline Signal<> languageChanged;

    // --- States
    int GetState() const { return m_state; }
    int GetPreviousState() const { return m_previousState; }
    // False when it is the current one, whose screens are put right again.
    bool SetGameState(int state);
    // What a feature does on a switch, after the new map is on the stage.
    using Switched = std::function<void(const GameStateInfo& from, const GameStateInfo& to)>;
    static void onSwitch(Switched listener);
    // For states whose map depends on more than the state.
    static void setMap(int state, std::function<int()> map);
    static inline Signal<> sandTableShown;  // the city above it has crumbled away
    // The defending side's model in this state.
    PlayerBase* GetBattlePlayer() const;
    // Battle records that live until the main city is entered again.
    void PushNodeObjectCache(GameObject* object);
    void _nodeObjectCacheClear();

    // --- Account
    // Asks for an account in the way of this language, when none is known yet; then, or at once, connects.
    void LoginByAccount();
    void RequestVekIDByGuest();
    void RequestVekIDByIOS();
    void RequestVekIDByVK();
    void RequestVekIDByThird();
    // With an account that is known already.
    void DirectLogin(const std::string& userId, const std::string& accessKey, bool bound);
    void _finishRequestVEKID();
    // Java noticed another account of the partner's; kinds are 1 and 2.
    void ShowDiffAccountFrame(uint8_t kind) {
        if (kind == 1 || kind == 2) m_otherAccount = kind;
    }
    // Told once.
    uint8_t TakeDiffAccount() { return std::exchange(m_otherAccount, 0); }

    // --- Connection. Nothing when it has begun already.
    void ConnectLoginSrv(bool skipVersionCheck = false);
    // To this one, whatever the configuration says.
    void ConnectLoginSrv(const LoginServer& server);
    void ConnectGameSrv();
    int GetConSrvStep() const { return m_connectStep; }
    // With reset the next login asks for the server configuration again.
    void SetConSrvStep(int step, bool reset = false);
    // Back to the login with an empty model.
    void ReloadGame();
    void RespClientLogin(const MSG_RESP_CLIENTLOGIN& message);

    // --- Loading
    void RegisterLoad(int stage, Loader loader, int32_t total);
    // Queues the home hill with another map; its own one for a map that isn't there.
    void loadHomeMap(int map);
    // Every frame while the loading screen is shown. True when it is over.
    bool LoadGame();
    const LoadQueue& loadQueue() const { return m_loadQueue; }

    // --- Configuration
    void LoadConfigFile();
    // Where the servers' configuration is asked for, one after the other.
    static void AddConfigUrl(const char* address);  // null: none
    static void ConfigUrlClear();
    const ServerConfig& serverConfig() const { return m_serverConfig; }
    // News of the configuration, told once; empty when there are none.
    std::string TakeBulletin() { return std::exchange(m_serverConfig.bulletin, {}); }

private:
    GameLogic() = default;

    bool initStage();
    bool _LoadConfigFile(const std::string& file);
    static bool isOutdated(const std::string& version);
    void setUpStage(const GameStateInfo& state);
    void enterMainCity(int from);
    void _initLoad();
    void resetHome();
    bool _load_StaticDB(int32_t& counter);
    bool _load_UI(int32_t& counter);

    void _requestSrvInfo();
    void _urlComplete(bool ok, const std::string& body);
    void _loadServerConfigCache();
    enum ConfigResult { ConfigApplied = 0, ConfigUnusable = 2 };
    ConfigResult _loadServerConfig(const std::string& document);
    void _doConnectLoginSrv(bool skipVersionCheck);
    void _connectLoginSrv(const LoginServer& server, bool skipVersionCheck);
    void tryGameServer(int attempt);

    bool m_inited = false;
    int m_initStage = 0;
    bool m_expansionDownloading = false;

    int m_state = StateNone;
    int m_previousState = StateNone;
    std::vector<GameObject*> m_battleObjects;

    uint8_t m_otherAccount = 0;

    int m_connectStep = ConnectNone;
    size_t m_configAttempts = 0;
    int m_login = 0;  // counts them, so that late answers can be told
    ServerConfig m_serverConfig;
    static constexpr size_t NoServer = ~size_t(0);
    size_t m_server = NoServer;

    LoadQueue m_loadQueue;
    int m_waitedForBase = 0;  // frames
};

// Back to the login screen and in again, with a configuration asked for anew.
void LoginAgain();
