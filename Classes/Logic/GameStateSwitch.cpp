// Switches from one game state to the next. Most of what a state changes is set in its row of `GameStates.h`.
#include "Classes/Data/ShopConfig.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Player/Owners.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/map/MapManager.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Interlude.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/Platform/device/Stage.h"
#include "engine/base/Log.h"
#include "engine/render/Texture.h"

namespace {

std::vector<GameLogic::Switched>& listeners() {
    static std::vector<GameLogic::Switched> list;
    return list;
}

// The functions of `GameLogic::setMap`, by state.
std::map<int, std::function<int()>>& maps() {
    static std::map<int, std::function<int()>> list;
    return list;
}

void putOnStage(IScene* scene) { Stage::Instance()->SetMap(scene ? scene->GetMapLayer() : nullptr); }

void play(Music music) {
    if (music == Music::Keep) return;
    auto id = uint16_t(music);
    if (music == Music::SceneSkin) {
        auto skin = ShopConfig::Instance()->GetSceneSkinData(GetMainPlayer()->GetSceneSkinId());
        id = skin ? skin->SkinMusicPos : uint16_t(Music::Home);
    }
    const bool loop = music != Music::Loading;
    AudioManager::Instance()->PlayBackground(id, loop);
}

void lookForGuide() {
    constexpr bool mayLookAtQueue = true;
    StepManager::Instance()->checkStep(mayLookAtQueue);
    if (StepManager::Instance()->IsRunning())
        SceneManager::GetInstance()->GetSelfScene()->Reshow();
    else
        g_bDoCheckNotify = true;  // notices are checked when the new state's windows are open again
}

}  // namespace

void GameLogic::onSwitch(Switched listener) { listeners().push_back(std::move(listener)); }
void GameLogic::setMap(int state, std::function<int()> map) { maps()[state] = std::move(map); }

bool GameLogic::SetGameState(int state) {
    if (state == StateNone) return false;
    if (state == m_state) {
        Screens::enterState(state);
        return false;
    }
    const GameStateInfo& from = gameState(m_state);
    const GameStateInfo& to = gameState(state);
    engine::note("state: %.*s", int(to.name.size()), to.name.data());
    if (to.enteredEarly) m_previousState = std::exchange(m_state, state);

    switch (state) {
        case StateLogin:
            NetMessage::Instance()->CloseConnect();
            AudioManager::Instance()->StopBackground();
            StepManager::Instance()->ResetAll();
            break;
        case StateLoading:
            _initLoad();
            Stage::Instance()->LoadGame();
            break;
        case StateMainCity:
            Stage::Instance()->SetSpeedUp(1);                // the last battle may have been accelerated
            if (isOutdated(m_serverConfig.versionPrompt)) {  // the player has to update the game first
                Exit();
                return true;
            }
            break;
        default: break;
    }
    setUpStage(to);
    const bool hasOtherGround = to.clearsStage || (to.stage != SceneKind::None && to.stage != from.stage);
    // On the way to the city, `enterMainCity` deletes the old scene.
    if (hasOtherGround && state != StateMainCity) SceneManager::GetInstance()->LeaveScene(from.stage);
    // States that aren't `enteredEarly` are set only now: until here, the old state is still the current one.
    if (m_state != state) m_previousState = std::exchange(m_state, state);

    Screens::enterState(state);
    SceneManager::GetInstance()->InitCurScene();
    if (state == StateMainCity) enterMainCity(from.state);
    for (const Switched& listener : listeners()) listener(from, to);

    if (to.wantsGuide) lookForGuide();
    Stage::Instance()->ResetAITime();
    return true;
}

void GameLogic::setUpStage(const GameStateInfo& state) {
    if (state.endsLoading) Interlude::hide();
    // `enterMainCity` shows the city's map, after it has reset the modes.
    if (state.state == StateMainCity) return;
    play(state.music);
    if (state.clearsStage) putOnStage(nullptr);
    if (state.stage == SceneKind::None) return;
    const auto chosen = maps().find(state.state);
    const int map = chosen == maps().end() ? MapManager::GetInstance()->mapInState(state.map, state.state)
                                           : chosen->second();
    IScene* scene = SceneManager::GetInstance()->GetScene(state.stage, map);
    // The old map falls away in tiles, with the sand table below it.
    if (state.state == StateSandTable && scene)
        Stage::Instance()->ReplaceMap(scene->GetMapLayer(), engine::bind(this, [] { sandTableShown(); }));
    else
        putOnStage(scene);
    if (scene && state.hidesDefence && state.stage == SceneKind::Battle)
        static_cast<BaseScene*>(scene)->HideDefenseView();
}

void GameLogic::enterMainCity(int from) {
    Owners::resetModes();
    Player* player = GetMainPlayer();
    player->ClearBattleObj();

    SceneManager* scenes = SceneManager::GetInstance();
    SelfScene* home = scenes->GetSelfScene();
    const int map = MapManager::GetInstance()->mapOfSkin(player->GetSceneSkinId());
    if (home->GetMapId() != map) home->ChangeMap(map);
    play(Music::SceneSkin);
    putOnStage(home);
    // A guide may have moved the camera away from the town.
    if (gameState(from).stage != SceneKind::Home) home->lookAtTown();
    scenes->DeleteModes();
    _nodeObjectCacheClear();
    player->UpdateBarrackSpace();
    home->UpdateAllTip();
    if (from != StateLoading) engine::TextureCache::removeUnused();
}
