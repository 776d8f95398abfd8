#include "Classes/Logic/scene/ConsortiaScene.h"

#include "Classes/Logic/Player/Owners.h"
#include "Classes/Logic/Player/PlayerBase.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/AudioManager.h"

PlayerBase& ConsortiaScene::owner() const { return *Owners::get(OwnerKind::Guild); }

void ConsortiaScene::SetMap(engine::Ptr<NormalMap> ground) {
    SelfScene::SetMap(std::move(ground));
    showMiddle(1.5f);
}

void ConsortiaScene::MapTouched(int area, int, int, INode* node) {
    constexpr int defencePost = 1;
    constexpr uint16_t postSound = 1043;
    if (area != defencePost) return BuildingTouched(node);
    SetSelectedStatus(nullptr, false);
    owner().PickUpGameObject(nullptr, false);
    AudioManager::Instance()->PlayEffect(postSound);
    Screens::show("CD_GuildDefendFrame");
}
