// The game controller: takes the client from its start through login and loading to the main city, and
// switches game states, which decide which map, music and screens are shown.
//
// GameStateSwitch.cpp implements the states; Account.cpp, Login.cpp, Configuration.cpp and Loading.cpp in
// Classes/Logic/Start implement the sections with these names, and GameLogic.cpp the rest.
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

// How far the login has got: to the login server, or to the game server.
enum E_ConSrvStep {
    ConnectNone = 0,
    ConnectLogin = 1,
    ConnectGame = 2,
};

class GameLogic : public engine::Ref {
public:
    static GameLogic* Instance();

    // --- Start. `DoInit` runs one stage per call, or with `all` each stage up to the first that has to wait.
    void DoInit(bool all);
    bool IsInited() const { return m_inited; }
    // Called by Java when its files are ready.
    static void FilesReady();
    // Called by Java when its services are ready.
    static void HUBK_Inited();
    void Update(float) {}  // nothing changes by itself
    // Sends the operations of a battle and the requests that wait. Also called when the game goes to the
    // background, since devices may end it there without notice.
    void SendPending();
    // Saves unsaved data, and ends the game.
    void Exit();
    // Sets the language, and logs in again. Does nothing if the game doesn't have the language, or uses it.
    void LangChange(int language);
    static inline Signal<> languageChanged;

    // --- States
    int GetState() const { return m_state; }
    int GetPreviousState() const { return m_previousState; }
    // If `state` is the current one, it only sets the screens right again, and returns false.
    bool SetGameState(int state);
    // A function that is called after each change of the game's state.
    using Switched = std::function<void(const GameStateInfo& from, const GameStateInfo& to)>;
    static void onSwitch(Switched listener);
    // Sets a function that returns the map of a state, if it doesn't depend on the state alone.
    static void setMap(int state, std::function<int()> map);
    static inline Signal<> sandTableShown;  // the sand table's map has replaced the one before
    // The owner of the defending side in this state.
    PlayerBase* GetBattlePlayer() const;
    // Stores an object of a battle. It is deleted when the main city is entered or the game is loaded again.
    void PushNodeObjectCache(GameObject* object);
    void _nodeObjectCacheClear();  // deletes these objects

    // --- Account
    // Logs in. If no account is known yet, it requests one first: a guest's, or in simplified Chinese that of
    // an outside provider.
    void LoginByAccount();
    // Request an account, and log in with it: that of a guest, of Game Center (IOS), of VK, or of another
    // outside provider (Third).
    void RequestVekIDByGuest();
    void RequestVekIDByIOS();
    void RequestVekIDByVK();
    void RequestVekIDByThird();
    // Logs in with an account that is already known. `bound`: for `AuthManager::isBound`.
    void DirectLogin(const std::string& userId, const std::string& accessKey, bool bound);
    void _finishRequestVEKID();  // an account was received: logs in with it
    // Called when Java has noticed another account of the partner. Ignores a `kind` other than 1 and 2.
    void ShowDiffAccountFrame(uint8_t kind) {
        if (kind == 1 || kind == 2) m_otherAccount = kind;
    }
    // Returns the kind of that account, and forgets it.
    uint8_t TakeDiffAccount() { return std::exchange(m_otherAccount, 0); }

    // --- Login
    // Connects to a login server. Does nothing if a login is already running. With `skipVersionCheck`, an old
    // version may log in, also when the login has to be repeated, until the server configuration is read
    // again.
    void ConnectLoginSrv(bool skipVersionCheck = false);
    // Replaces the login servers of the configuration by this one, and begins a login.
    void ConnectLoginSrv(const LoginServer& server);
    // Connects to the game server that the login server has named.
    void ConnectGameSrv();
    int GetConSrvStep() const { return m_connectStep; }  // an E_ConSrvStep
    // `ConnectNone` ends the login; with `ForgetServers` as `reset` it also forgets the login servers.
    static constexpr bool ForgetServers = true;
    void SetConSrvStep(int step, bool reset = false);
    // Returns to the login screen and clears the player's data. Does nothing during an update.
    void ReloadGame();
    void RespClientLogin(const MSG_RESP_CLIENTLOGIN& message);

    // --- Loading
    // Adds a stage to the loading screen's work: see `LoadQueue::add`. If the loading is over, the stage is
    // done at once.
    void RegisterLoad(int stage, Loader loader, int32_t total);
    // Queues the loading of the home map in a scene skin; an unknown skin gets the default map.
    void loadHomeMap(int skin);
    // Called in every frame while the loading screen is shown. Returns true when the main city has been
    // entered.
    bool LoadGame();
    const LoadQueue& loadQueue() const { return m_loadQueue; }

    // --- Configuration
    // Reads the configuration that is shipped with the game, for the game's language.
    void LoadConfigFile();
    // The addresses from which the server configuration is requested, in this order.
    static void AddConfigUrl(const char* address);  // null: none
    static void ConfigUrlClear();
    const ServerConfig& serverConfig() const { return m_serverConfig; }
    // Returns the news in the server configuration once, then an empty text.
    std::string TakeBulletin() { return std::exchange(m_serverConfig.bulletin, {}); }

private:
    GameLogic() = default;

    // --- Start
    bool initStage();  // runs the next stage; false if it has to wait

    bool m_inited = false;
    int m_initStage = 0;                  // an `InitStage`
    bool m_expansionDownloading = false;  // Java downloads missing files of the game

    // --- States
    void setUpStage(const GameStateInfo& state);  // shows the state's map, and plays its music
    void enterMainCity(int from);

    int m_state = StateNone;
    int m_previousState = StateNone;
    std::vector<GameObject*> m_battleObjects;  // objects that `PushNodeObjectCache` has stored

    // --- Login
    void _doConnectLoginSrv(bool skipVersionCheck);  // chooses a login server
    void _connectLoginSrv(const LoginServer& server, bool skipVersionCheck);
    void tryGameServer(int attempt);  // `attempt` counts from 1
    // Whether the installed version is older than `version`. False if `version` is empty.
    static bool isOutdated(const std::string& version);

    uint8_t m_otherAccount = 0;  // see `TakeDiffAccount`; 0: none
    int m_connectStep = ConnectNone;
    int m_login = 0;                 // number of the login, so that answers to earlier ones are ignored
    bool m_updatePostponed = false;  // an old version may log in
    static constexpr size_t NoServer = ~size_t(0);
    size_t m_server = NoServer;  // which of the login servers was used last

    // --- Configuration
    bool _LoadConfigFile(const std::string& file);
    // The server configuration is requested from one address after the other, and then read from a copy.
    void _requestSrvInfo();
    void _urlComplete(bool ok, const std::string& body);
    void _loadServerConfigCache();
    enum ConfigResult { ConfigApplied, ConfigUnusable };
    ConfigResult _loadServerConfig(const std::string& document);

    size_t m_configAttempts = 0;
    ServerConfig m_serverConfig;

    // --- Loading
    void _initLoad();  // clears the data of the last login, and queues the first stages
    void resetHome();  // clears the home map
    // The loaders of the stages `LoadTables` and `LoadUI`.
    bool _load_StaticDB(int32_t& counter);
    bool _load_UI(int32_t& counter);

    LoadQueue m_loadQueue;
    int m_waitedForBase = 0;  // frames that `LoadGame` has waited for the player's buildings
};

// Returns to the login screen, and logs in again with a newly requested configuration.
void LoginAgain();
