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
constexpr Tip Bubbles[] = {Tip::Gather, Tip::Visitor, Tip::Achievements, Tip::Mark, Tip::Upgrade, Tip::SoulArms};

Rect placeOf(const Node& node) { return node.toWorldTransform().apply(Rect({}, node.getContentSize())); }

void fade(D_Canvas& bubble, bool away, float seconds) {
    constexpr float whole = 0.15f;
    const int now = bubble.Find<D_Image>("ImgBkg")->getOpacity(), most = int(255 * seconds / whole) + 1;
    const int next = std::clamp(away ? 0 : 255, now - most, now + most);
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
        if (const D_Control* bar = screen.Find(name); bar && bar->isVisibleInTree()) bars.push_back(placeOf(*bar));
    const auto look = [&](const INode* node) {
        for (const Tip tip : Bubbles) {
            auto* bubble = static_cast<D_Canvas*>(NodeTips::find(node, tip));
            if (!bubble || !bubble->isVisible()) continue;
            const Rect place = placeOf(*bubble->GetControl("CanvasItem"));
            fade(*bubble->Find<D_Canvas>("CanvasItem"),
                 std::ranges::any_of(bars, [&](const Rect& bar) { return bar.intersects(place); }), seconds);
        }
    };
    for (auto [id, building] : GetMainPlayer()->GetBuildingList()) look(building->GetNode());
    look(GameAIManager::Instance()->goblin());
}
