#include "Classes/UI/Town/ClearBars.h"

#include <algorithm>
#include <vector>

#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/NodeTips.h"
#include "Classes/Logic/scene/life/GameAIManager.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"

using namespace engine;

namespace {

constexpr const char* Bars[] = {"ForceCanvs",
                                "FarmerCanvs",
                                "ProtectCanvas",
                                "PlayerBaseInfo.CashCanvs",
                                "PlayerBaseInfo.AttrCanvs.MoneyCanvs",
                                "PlayerBaseInfo.AttrCanvs.CrystalCanvs"};
constexpr Tip Bubbles[] = {Tip::Gather, Tip::Visitor, Tip::Achievements,
                           Tip::Mark,   Tip::Upgrade, Tip::SoulArms};

Rect placeOf(const Node& node) { return node.toWorldTransform().apply(Rect({}, node.getContentSize())); }

// Brings a bubble a step nearer to being visible or hidden.
void fade(D_Canvas& bubble, bool hides, float seconds) {
    constexpr float duration = 0.15f;
    const int now = bubble.Find<D_Image>("ImgBkg")->getOpacity();
    const int step = int(UINT8_MAX * seconds / duration) + 1;
    const int next = std::clamp(hides ? 0 : UINT8_MAX, now - step, now + step);
    if (next == now) return;
    for (Node* part : bubble.children()) {
        if (auto* image = dynamic_cast<D_Image*>(part)) image->setOpacity(uint8_t(next));
        if (auto* label = dynamic_cast<D_Label*>(part)) label->setOpacity(uint8_t(next));
    }
}

}  // namespace

void keepBarsClear(D_Canvas& screen, float seconds) {
    std::vector<Rect> bars;
    for (const char* name : Bars)
        if (const D_Control* bar = screen.Find(name); bar && bar->isVisibleInTree())
            bars.push_back(placeOf(*bar));
    const auto fadeBubbles = [&](const INode* node) {
        for (const Tip tip : Bubbles) {
            auto* bubble = static_cast<D_Canvas*>(NodeTips::find(node, tip));
            if (!bubble || !bubble->isVisible()) continue;
            auto* picture = bubble->Find<D_Canvas>("CanvasItem");
            const Rect place = placeOf(*picture);
            const bool isUnderBar =
                std::ranges::any_of(bars, [&](const Rect& bar) { return bar.intersects(place); });
            fade(*picture, isUnderBar, seconds);
        }
    };
    for (auto [id, building] : GetMainPlayer()->GetBuildingList()) fadeBubbles(building->GetNode());
    fadeBubbles(GameAIManager::Instance()->goblin());
}
