#include "Classes/Logic/scene/ConsortiaScene.h"

#include "Classes/Logic/Player/Owners.h"
#include "Classes/Logic/Player/PlayerBase.h"
#include "Classes/Logic/scene/NodeTips.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/AudioManager.h"

namespace {
constexpr int DefencePost = 1;  // its area
}

PlayerBase& ConsortiaScene::owner() const { return *Owners::get(OwnerKind::Guild); }

void ConsortiaScene::SetMap(engine::Ptr<NormalMap> ground) {
    SelfScene::SetMap(std::move(ground));
    showMiddle(1.5f);
}

void ConsortiaScene::MapTouched(int area, int, int, INode* node) {
    constexpr uint16_t postSound = 1043;
    if (area != DefencePost) return BuildingTouched(node);
    SetSelectedStatus(nullptr, false);
    owner().PickUpGameObject(nullptr, false);
    AudioManager::Instance()->PlayEffect(postSound);
    Screens::show("CD_GuildDefendFrame");
}

void ConsortiaScene::markPost(uint32_t word) {
    constexpr int onlySign = 0;
    INode* post = map() ? map()->GetMapNode(onlySign) : nullptr;
    if (!post) return;
    engine::Node* mark = NodeTips::showMark(post, Tip::Mark, word, engine::bind(post, [this](D_Control*) {
                                                MapTouched(DefencePost, 0, 0, nullptr);
                                            }));
    constexpr float aboveItsRoof = 15;
    mark->setPosition(mark->getPositionX(), aboveItsRoof);
}
