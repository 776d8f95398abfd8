// Sets the skin of the player's home map, with its music.
#include "Classes/Data/ShopConfig.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/map/MapManager.h"
#include "Classes/Platform/device/AudioManager.h"

void Player::SetSceneSkinId(int32_t skin) {
    if (skin == GetSceneSkinId()) return;
    PlayerBase::SetSceneSkinId(skin);
    GameLogic* game = GameLogic::Instance();
    if (game->GetState() == StateLoading) game->loadHomeMap(skin);
    // In other states the map changes when the player enters the main city.
    if (game->GetState() != StateMainCity) return;
    SelfScene* home = SceneManager::GetInstance()->GetSelfScene();
    const int map = MapManager::GetInstance()->mapOfSkin(skin);
    if (home->GetMapId() == map || !home->ChangeMap(map)) return;
    home->UpdateAllTip();
    constexpr bool repeatsMusic = true;
    if (const T_SceneSkinData* look = ShopConfig::Instance()->GetSceneSkinData(skin))
        AudioManager::Instance()->PlayBackground(look->SkinMusicPos, repeatsMusic);
}
