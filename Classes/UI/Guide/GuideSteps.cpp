#include "Classes/UI/Guide/GuideSteps.h"

#include <sstream>

#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/Screens.h"
#include "Classes/UI/Shop/ShopFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_ListBox.h"

using namespace engine;

namespace guide {

namespace {

SelfScene* home() { return SceneManager::GetInstance()->GetSelfScene(); }

void centreOn(const INode* node) {
    lockHomeMap(false);
    home()->GetMapLayer()->CameraMoveTo(int(node->getPositionX()), int(node->getPositionY()), 0);
    lockHomeMap(true);
}

D_Control* inRow(const D_Canvas* row, const std::string& paths, int tag) {
    std::istringstream rest(paths);
    for (std::string path; std::getline(rest, path, '|');) {
        D_Control* control = row->GetControl(path);
        if (control && control->isVisible() && (tag == AnyTag || control->getTag() == tag)) return control;
    }
    return nullptr;
}

}  // namespace

bool isMainCity() { return GameLogic::Instance()->GetState() == StateMainCity; }
bool isQuietCity() { return isMainCity() && !FrameManager::Instance()->IsShowPop(); }
Building* houseOf(uint16_t kind) { return GetMainPlayer()->GetBuildingByBaseIdMaxLvl(kind); }

void lockHomeMap(bool locked) {
    if (NormalMap* map = home()->GetMapLayer()) map->SetOffsetStatus(locked);
}

D_Control* controlOf(const std::string& screen, const std::string& path) {
    const BaseFrame* frame = Screens::get(screen);
    return frame && frame->IsShow() ? frame->layout()->GetControl(path) : nullptr;
}

GuideTarget control(std::string screen, std::string path) {
    return [=]() -> Node* {
        D_Control* control = controlOf(screen, path);
        return control && control->IsVisibleEx() ? control : nullptr;
    };
}

GuideTarget row(std::string screen, std::string list, std::string path, int tag) {
    return [=]() -> Node* {
        auto* box = dynamic_cast<D_ListBox*>(controlOf(screen, list));
        if (!box) return nullptr;
        for (int i = 0; i < box->Count(); ++i)
            if (D_Control* found = inRow(box->Data(i), path, tag)) {
                box->AdjustViewAtIndex(i);
                return found;
            }
        return nullptr;
    };
}

Node* nodeInView(INode* node) {
    if (node) centreOn(node);
    return node;
}

Node* nodeOf(const Building* building) { return nodeInView(building ? building->GetNode() : nullptr); }

GuideTarget building(uint16_t kind) {
    return [=] { return nodeOf(houseOf(kind)); };
}

GuideTarget shelfWith(uint16_t building) {
    return [=]() -> Node* {
        for (const auto& [tab, shelf] : ShopConfig::Instance()->shelves())
            if (std::count(shelf.buildings.begin(), shelf.buildings.end(), building))
                return row("ShopFrame", "MainCanvas.MainListBox", "MainCanvas_1|MainCanvas_2", tab)();
        return nullptr;
    };
}

GuideTarget cardOf(uint16_t building) {
    return row("ShopFrame", "SubCanvas.SubListBox", "Card_1.Front|Card_2.Front", building);
}

std::function<Point()> cell(int column, int row) {
    return [=] { return SceneManager::GetInstance()->GetCurMap()->GetScenePoint(column, row); };
}

GuideTarget placingButton() {
    return []() -> Node* {
        const INode* node = home()->GetTestAddNode();
        if (!node) return nullptr;
        centreOn(node);
        return home()->placingForm()->GetControl("btn_ok");
    };
}

GuideAction press(std::string screen, std::string path) {
    return [=] {
        Ptr<D_Control> control = controlOf(screen, path);
        if (!control) return GuideTurn::end();
        const Size size = control->getContentSize();
        const auto finger =
            Ptr<Touch>::adopt(new Touch(0, control->toWorld({size.width / 2, size.height / 2})));
        if (control->touchBegan(finger)) control->touchEnded(finger);
        return GuideTurn::show();
    };
}

void chooseHouse(Building* building) {
    GetMainPlayer()->PickUpGameObject(building, false);
    GameFrame::Instance()->RefreshTipBtn(false);
}

GuideAction choose(uint16_t kind) {
    return [=] { chooseHouse(houseOf(kind)); };
}

GuideAction chooseNothing() {
    return [] { chooseHouse(nullptr); };
}

GuideAction openShop() {
    return [] { ShopFrame::Instance()->Show(ShopOverview); };
}

GuideAction openShelfWith(uint16_t building) {
    return [=] { ShopFrame::Instance()->ShowBuilding(building); };
}

GuideAction place(uint16_t kind, bool patient) {
    return [=] {
        ShopFrame::Instance()->Close(false);
        GetMainPlayer()->CreateBuilding(kind);
        if (home()->GetTestAddNode()) return GuideTurn::show();
        return patient ? GuideTurn::stay() : GuideTurn::end();
    };
}

GuideAction confirmPlacing() {
    return [] {
        home()->DoBuildingCreate();
        return GuideTurn::stay();
    };
}

GuideAction end() {
    return [] { return GuideTurn::end(); };
}

}  // namespace guide
