#include "Classes/Logic/GameLogic.h"

#include <utility>

#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Object/GameState.h"
#include "Classes/Logic/Player/Owners.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerNews.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/LocalFile.h"
#include "Classes/Platform/base/Packages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "engine/files/Files.h"
#include "engine/scene/Director.h"
#include "engine/text/BitmapFont.h"

namespace {
bool filesReady = false;
bool servicesReady = false;

// What the device does if files of the game are missing.
enum MissingFiles { LeaveMissing = 0, Download = 1 };

// The stages of the start, in their order.
enum InitStage { LookForFiles, OpenPackages, FirstFont, SecondFont, StartGame, WaitForServices };
}  // namespace

GameLogic* GameLogic::Instance() {
    static auto* logic = new GameLogic;
    return logic;
}

// --- Start

void GameLogic::FilesReady() { filesReady = true; }
void GameLogic::HUBK_Inited() { servicesReady = true; }

void GameLogic::DoInit(bool all) {
    if (m_inited || !filesReady) return;
    PlatformImpl* platform = PlatformImpl::getInstance();
    bool downloading = platform->IsDownApkExpansion();
    if (m_expansionDownloading && !downloading) {
        platform->ApkExpansionFileExist(LeaveMissing);
        downloading = platform->IsDownApkExpansion();
    }
    m_expansionDownloading = downloading;
    if (downloading) return;
    while (initStage() && all && !m_inited) {
    }
}

static void loadTables() {
    const uint8_t asked = g_Lang;
    StaticDB::Instance()->Init();
    // If the game lacks the language that was set, `Init` has chosen another one, which has its own
    // configuration.
    if (asked && asked != g_Lang) GameLogic::Instance()->LoadConfigFile();
}

bool GameLogic::initStage() {
    PlatformImpl* platform = PlatformImpl::getInstance();
    switch (InitStage(m_initStage)) {
        case LookForFiles: platform->ApkExpansionFileExist(LeaveMissing); break;
        case OpenPackages:
            // If the shipped files are missing, Java downloads them, and the start begins again.
            if (!engine::exists("build.json")) {
                m_initStage = LookForFiles;
                platform->ApkExpansionFileExist(Download);
                return false;
            }
            InitPackages();
            break;
        // Loaded here, so that the first labels don't wait for the fonts.
        case FirstFont: engine::BitmapFont::load("font_1.fnt"); break;
        case SecondFont: engine::BitmapFont::load("font_2.fnt"); break;
        case StartGame:
            g_bAmazonLanguage = platform->IsAmazon();
            LoadConfigFile();
            loadTables();
            AudioManager::Instance()->Init();
            Screens::init();
            NetMessage::Instance()->Init();
            GetMainPlayer()->Init();
            break;
        case WaitForServices:
            if (!servicesReady) return false;
            m_inited = true;
            SetGameState(StateLogin);
            break;
    }
    ++m_initStage;
    return true;
}

void GameLogic::SendPending() {
    constexpr bool force = true;  // sends even a few operations, which would otherwise wait for more
    SceneBattleInterface::Instance()->SendRequestOperation(force);
    NetMessage::Instance()->SendAll();
}

void GameLogic::Exit() {
    AudioManager::Instance()->StopBackground();
    AudioManager::Instance()->StopAllEffectAudio();
    PlayerNews::leaving();
    SaveLocalFile();
    SendPending();
    NetMessage::Instance()->CloseConnect();
    engine::Director::end();
    PlatformImpl::getInstance()->ExitGame();
}

void LoginAgain() {
    GameLogic* game = GameLogic::Instance();
    game->ReloadGame();
    game->SetConSrvStep(ConnectNone, GameLogic::ForgetServers);
    game->ConnectLoginSrv();
}

void GameLogic::LangChange(int id) {
    const T_LangInfo* language = textTables().GetLangInfo(uint8_t(id));
    if (id == g_Lang || !language) return;
    if (!language->Font.empty()) g_strFontFolder = language->Font;
    g_FontFixed = language->FontFixed;
    g_Lang = language->Id;
    if (g_bAmazonLanguage) PlatformImpl::getInstance()->setLanguage(id);
    SaveLocalFile();
    LoadConfigFile();
    textTables().LoadTextInfo();
    LoginAgain();
    languageChanged();
}

// --- Battles

PlayerBase* GameLogic::GetBattlePlayer() const { return Owners::get(gameState(m_state).enemy); }

void GameLogic::PushNodeObjectCache(GameObject* object) {
    if (object) m_battleObjects.push_back(object);
}

void GameLogic::_nodeObjectCacheClear() {
    for (GameObject* object : std::exchange(m_battleObjects, {}))
        GameObjectManager::Instance()->DestoryObject(object);
}

// --- The functions of `Object/GameState.h`, for code that can't use `GameLogic`

int gameState() { return GameLogic::Instance()->GetState(); }
bool enterState(int state) { return GameLogic::Instance()->SetGameState(state); }
void onStateSwitch(GameLogic::Switched listener) { GameLogic::onSwitch(std::move(listener)); }
PlayerBase* battlePlayer() { return GameLogic::Instance()->GetBattlePlayer(); }
void keepUntilHome(GameObject* object) { GameLogic::Instance()->PushNodeObjectCache(object); }
