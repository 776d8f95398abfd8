#include "Classes/Logic/scene/ConsortiaScene.h"

#include "Classes/Logic/Player/Owners.h"
#include "Classes/Logic/Player/PlayerBase.h"
#include "Classes/Logic/scene/NodeTips.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/AudioManager.h"

namespace {
constexpr int DefencePost = 1;  // id of the defence post's own area, if the map has one
}

PlayerBase& ConsortiaScene::owner() const { return *Owners::get(OwnerKind::Guild); }

void ConsortiaScene::SetMap(engine::Ptr<NormalMap> ground) {
    SelfScene::SetMap(std::move(ground));
    showMiddle(TownWidth);  // sets the size of marks and bubbles, as in the town
    // The first view shows more of the map than `showMiddle` does.
    const engine::Point middle{map()->GetMapWidth() / 2.f, map()->GetMapHeight() / 2.f};
    constexpr float windows = 1.5f;  // how many windows wide the map is
    map()->lookAt(middle, map()->zoomToWindows(windows), 0);
}

INode* ConsortiaScene::post() const {
    constexpr int onlySign = 0;  // the post's id on the map
    return map() ? map()->GetMapNode(onlySign) : nullptr;
}

void ConsortiaScene::MapTouched(int area, int, int, INode* node) {
    if (area != DefencePost && (!node || node != post())) return BuildingTouched(node);
    deselect();
    owner().PickUpGameObject(nullptr);
    AudioManager::Instance()->PlayEffect(SignpostSound);
    Screens::show("CD_GuildDefendFrame");
}

// Reserves the cells of the sign, so that no building can be placed there. If a building is there already,
// both stay.
void ConsortiaScene::keepClear(INode& sign) {
    constexpr int column = 12, row = 36;
    const bool hasCells = sign.area >= 0;
    if (hasCells || map()->grid().GetAreaInfo(DefencePost)) return;
    sign.area = MainArea;
    map()->ReplaceNode(&sign, column, row);
}

void ConsortiaScene::markPost(uint32_t word) {
    INode* sign = post();
    if (!sign) return;
    keepClear(*sign);
    engine::Node* mark = NodeTips::showMark(sign, Tip::Mark, word, engine::bind(sign, [this](D_Control*) {
                                                MapTouched(DefencePost, 0, 0, nullptr);
                                            }));
    constexpr float aboveItsRoof = 15;
    mark->setPosition(mark->getPositionX(), aboveItsRoof);
}
