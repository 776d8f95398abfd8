#include "Classes/UI/HomeLayout/StoreBox.h"

#include "Classes/Data/ShortTexts.h"
#include "Classes/Logic/HomeLayout/BuildingStore.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"

void StoreBox::attach(BaseFrame* frame, D_ListBox* list, std::function<void(int)> choose) {
    m_frame = frame;
    m_list = list;
    m_choose = std::move(choose);
}

void StoreBox::show(const BuildingStore& store) {
    const int groups = int(store.groups().size());
    if (m_list->Count() != groups) buildInPlace(m_list, groups);
    for (int i = 0; i < groups; ++i) {
        const BuildingNode& group = store.groups()[size_t(i)];
        fill(m_list->Data(i), group, store.chosen() == &group);
    }
}

void StoreBox::fill(D_Canvas* cell, const BuildingNode& group, bool isChosen) {
    constexpr float size = 0.3f;   // scale of the figure, compared with the map
    constexpr float raised = 15;   // how far the chosen group is above the others, in units of layouts
    constexpr int figureTag = 77;  // tag by which the figure is found in its place
    auto* canvas = cell->Find<D_Canvas>("ItemCanvas");
    canvas->RemoveAllEvent();
    const int tapped = isChosen ? 0 : group.key();  // a tap on the chosen group chooses none
    onTap(canvas, m_frame, [this, tapped] { m_choose(tapped); });
    canvas->setPosition(canvas->getPositionX(), isChosen ? uiScaled(raised) : 0);
    canvas->SetText("LabelNum", timesText(group.buildings.size()));
    canvas->SetText("LvNum", levelText(group.level));

    auto* place = canvas->Find<D_Image>("ImgSoldier");
    if (engine::Node* old = place->findChild(figureTag)) {
        if (place->getTag() == group.key()) return;  // the picture is still right
        old->remove();
    }
    place->setTag(group.key());
    const Building& first = *group.buildings.begin()->second;
    INode* figure = NodeManager::GetInstance()->GetNode(first.GetBaseID(), first.GetNodeLvl());
    if (!figure) return;
    figure->Play(0);
    const float fits =
        float(place->Width()) / std::max(figure->getContentSize().width * figure->getScaleX(), 1.f);
    figure->setScale(std::min(uiScaled(size), fits) * figure->getScaleX());
    figure->setPosition(float(place->Width()) / 2, float(place->Height()) / 2);
    figure->PlayWithoutMap();
    place->addChild(figure, 0, figureTag);
}
