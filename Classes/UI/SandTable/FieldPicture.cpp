#include "Classes/UI/SandTable/FieldPicture.h"

#include "Classes/Data/StaticDB_ST.h"
#include "Classes/Logic/SandTable/SandTableField.h"
#include "Classes/Logic/scene/PuzzleScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Widgets/D_Control.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/Random.h"

namespace {

// Returns the picture of what is on the field. The map shows guards by their leader; here it is a random one.
int nodeOn(const T_STL_PLOT& plot) {
    constexpr int ownField = 20312, guards[] = {10229, 10239, 10329, 10339, 10419, 10439};
    if (plot.ImgId2) return plot.ImgId2;
    if (plot.Type == SandTableField::Resource) return ownField;
    return plot.Type == SandTableField::Monster ? guards[size_t(engine::randomInt()) % std::size(guards)] : 0;
}

}  // namespace

void showFieldPicture(D_Control* place, const T_STL_PLOT& plot, int level, float scale) {
    place->removeChildren();
    const auto* scene = SceneManager::GetInstance()->GetScene<PuzzleScene>(SceneKind::SandTable);
    engine::Node* picture = scene ? scene->GetPuzzle(plot.ImgId, nodeOn(plot), 0, level) : nullptr;
    if (!picture) return;
    picture->setScale(picture->getScale() * scale * D_UI::Instance()->GetScale());
    picture->setPosition(place->getContentSize().width / 2, place->getContentSize().height / 2);
    place->engine::Node::addChild(picture);
}
