#include "Classes/UI/Town/BuildingViews.h"

#include <algorithm>
#include <cmath>

#include "Classes/Data/ShortTexts.h"
#include "Classes/Logic/Player/HeroPosts.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Frame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"

using namespace engine;

void BuildingWindow::attach(D_Frame* window) {
    m_window = window;
    m_height = window->Height();
    m_upper.attach(window->GetRoot(), {"ButtomCanvas"});
}

void BuildingWindow::showBelow(bool shown) {
    constexpr float lowerPart = 154;  // the height of "ButtomCanvas" and a gap
    const float missing = shown ? 0 : lowerPart;
    m_window->GetRoot()->Show("ButtomCanvas", shown);
    m_upper.lower(missing);
    m_window->SetSize(m_window->Width(), m_height - int(uiScaled(missing)));
    m_window->Center();
}

void showBuildingPicture(D_Control* canvas, int baseId, int level, float scale) {
    canvas->removeChildren();
    Node* picture = ActionPlayer::GetInstance()->GetNodeWithShadow(baseId, level);
    if (!picture) return;
    const Size size = canvas->getContentSize();
    scale *= D_UI::Instance()->GetScale();
    // The last child is the building, which is drawn over its shadow.
    const Size full = picture->children().back()->getContentSize() * NodeManager::GetInstance()->scaleBase();
    if (full.width > 0 && full.height > 0)
        scale = std::min({scale, size.width / full.width, size.height / full.height});
    picture->setScale(scale);
    picture->setPosition(size.width / 2, size.height / 2);
    canvas->Node::addChild(picture);
}

void addValueRow(D_ListBox* list, uint32_t caption, const std::string& value, const std::string& more) {
    D_Canvas* row = list->Append();
    row->Find<D_Label>("ItemTypeLabel")->SetTextId(caption);
    row->Find<D_Label>("ItemValueLabel")->SetText(value);
    row->Find<D_Label>("ItemValueLabelAdd")->SetText(more);
}

std::string timeLeft(float seconds) { return timeLeftText(int64_t(std::ceil(seconds))); }

void popOver(D_Control* hint, const D_Control* what) {
    const Size size = what->getContentSize();
    const Point at = what->toWorld({size.width / 4, size.height / 2});
    hint->setPosition(positionAt(hint, at) - Point{float(hint->Width()) / 2, 0});
    hint->setVisible(true);
    playBounce(hint);
}

Building* goToNextBuilding(int32_t from, const std::function<bool(const Building&)>& fits) {
    // The buildings of the player's home, or of the town that he lays out for a mode.
    const auto& buildings = HeroPosts::now().owner().GetBuildingList();
    const auto start = buildings.find(from);
    if (start == buildings.end()) return nullptr;
    auto at = start;
    do {
        if (++at == buildings.end()) at = buildings.begin();
    } while (at != start && !fits(*at->second));
    if (at == start) return nullptr;
    HeroPosts::now().lookAt(*at->second);
    if (GameFrame* city = GameFrame::Instance(); city && city->IsShow()) city->ResetControl();
    return at->second;
}
