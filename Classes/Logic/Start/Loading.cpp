// Loads the game after an accepted login, and then enters the main city.
#include "Classes/Data/ShopConfig.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Player/Owners.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Start/StartNews.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/life/GameAIManager.h"
#include "Classes/Logic/scene/map/MapManager.h"
#include "Classes/Net/Message.h"
#include "Classes/Platform/base/Preload.h"
#include "Classes/Platform/base/Screens.h"
#include "engine/base/Log.h"

namespace {

constexpr uint16_t GameIsLoaded = 1016;  // request
// How many frames `LoadGame` waits for the player's buildings before it shows the map without them.
constexpr int PatienceForBase = 300;

}  // namespace

void GameLogic::_initLoad() {
    if (SceneManager::GetInstance()->GetSelfScene()->GetMapId()) resetHome();
    SceneManager::GetInstance()->DeleteScene(SceneKind::Battle);
    GetMainPlayer()->Init();
    Screens::closeAll();
    Owners::resetModes();
    StepManager::Instance()->ResetAll();
    GameStateMgr::Instance()->Init();
    _nodeObjectCacheClear();

    m_loadQueue.reset();
    m_waitedForBase = 0;
    StartNews::loaded(0);
    m_loadQueue.add(LoadTables, engine::bind(this, &GameLogic::_load_StaticDB),
                    StaticDB::Instance()->tableCount());
    m_loadQueue.add(LoadUI, engine::bind(this, &GameLogic::_load_UI), ScreenStages);
}

// Removes the last player's town from the home map.
void GameLogic::resetHome() {
    GameAIManager::Instance()->terminateAI();
    SelfScene* home = SceneManager::GetInstance()->GetSelfScene();
    home->ResetAll();
    if (home->GetMapLayer()) home->GetMapLayer()->ShowMapNode();
}

bool GameLogic::_load_StaticDB(int32_t& counter) {
    if (!StaticDB::Instance()->InitData(counter)) return false;
    ShopConfig::Instance()->shelves();  // lets `ShopConfig` read its file
    return true;
}

// Also reads the descriptions of all figures, so that the first battle doesn't wait for their files.
bool GameLogic::_load_UI(int32_t& counter) {
    int checked = 0;
    const bool described = ActionPlayer::GetInstance()->CheckAll(checked);
    return preloadScreens(counter) && described;
}

void GameLogic::RegisterLoad(int stage, Loader loader, int32_t total) {
    // Buildings need the home map, so that it is loaded first.
    if (stage == LoadBuildings && !m_loadQueue.has(LoadHomeMap))
        loadHomeMap(GetMainPlayer()->GetSceneSkinId());
    if (m_state == StateLoading || m_state == StateLogin)
        return m_loadQueue.add(stage, std::move(loader), total);

    // Data that arrives after the game was loaded is loaded at once. A loader that never ends is given up.
    constexpr int mostSteps = 10'000;
    int32_t counter = 0;
    for (int step = 0; step < mostSteps && !loader(counter); ++step) {
    }
}

void GameLogic::loadHomeMap(int skin) {
    SelfScene* home = SceneManager::GetInstance()->GetSelfScene();
    const int map = MapManager::GetInstance()->mapOfSkin(skin);
    const bool hadOtherMap = home->GetMapId() > 0 && home->GetMapId() != map;
    const int steps = hadOtherMap ? home->ChangeMap(map, GroundLoading::ByLoadMap) : home->Init(map);
    resetHome();  // only now, since it also adds the decorations of the new map
    m_loadQueue.add(LoadHomeMap, engine::bind(home, &SelfScene::LoadMap), steps);
}

bool GameLogic::LoadGame() {
    // `LoadEnd` can be reached before the player's buildings arrive, and the map is only loaded with them. So
    // this waits for them for some time.
    if (m_loadQueue.atEnd() && !m_loadQueue.finished(LoadHomeMap)) {
        if (++m_waitedForBase < PatienceForBase) return false;
        engine::log("loading: no buildings have come, the home map is shown without them");
        loadHomeMap(Player::NoSceneSkin);
    }
    const bool finished = m_loadQueue.step();
    StartNews::loaded(int(m_loadQueue.progress()));
    if (!finished) return false;
    send(request(GameIsLoaded));
    SetGameState(StateMainCity);
    return true;
}
