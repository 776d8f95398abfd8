#include "Classes/UI/SandTable/FieldPicture.h"

#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/SandTable/SandTableField.h"
#include "Classes/Logic/scene/PuzzleScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/Random.h"

namespace {

// Returns the id of the figure on the field; 0: none. For guards, the map shows their leader, but this
// picture a random guard.
int nodeOn(const T_STL_PLOT& plot) {
    constexpr int guards[] = {10229, 10239, 10329, 10339, 10419, 10439};
    if (plot.ImgId2) return plot.ImgId2;
    if (plot.Type == SandTableField::Resource) return SandTableField::ResourceNode;
    if (plot.Type == SandTableField::Monster) return guards[size_t(engine::randomInt()) % std::size(guards)];
    return 0;
}

}  // namespace

void showFieldPicture(D_Control* place, const T_STL_PLOT& plot, int level, float scale) {
    place->removeChildren();
    const auto* scene = SceneManager::GetInstance()->GetScene<PuzzleScene>(SceneKind::SandTable);
    constexpr int plain = 0;  // the status of fields that the hero can reach
    engine::Node* picture = scene ? scene->GetPuzzle(plot.ImgId, nodeOn(plot), plain, level) : nullptr;
    if (!picture) return;
    picture->setScale(picture->getScale() * scale * D_UI::Instance()->GetScale());
    picture->setPosition(place->getContentSize().width / 2, place->getContentSize().height / 2);
    place->engine::Node::addChild(picture);
}

void showUpgradePrice(D_Label* label, const T_STL_BuildLvlInfo& next) {
    label->SetText(amountText(next.cost));
    label->SetColor(enoughColor(GetMainPlayer()->GetRedEssence() >= uint32_t(next.cost)));
}
