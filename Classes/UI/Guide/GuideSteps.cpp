#include "Classes/UI/Guide/GuideSteps.h"

#include <algorithm>
#include <sstream>
#include <utility>

#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/ShopConfig.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Base/TapOn.h"
#include "Classes/UI/Shop/ShopFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_ListBox.h"

using namespace engine;

namespace guide {

namespace {

SelfScene* home() { return SceneManager::GetInstance()->GetSelfScene(); }

// Moves the camera to a figure, and keeps it there.
void centreOn(const INode* node) {
    lockHomeMap(false);
    home()->GetMapLayer()->CameraMoveTo(int(node->getPositionX()), int(node->getPositionY()), 0);
    lockHomeMap(true);
}

bool isAway = false;  // true: the camera was moved to a figure that isn't a building, and hasn't returned

// Returns the first control in a list's row that is visible and has a wanted tag. `paths`: separated by '|'.
D_Control* inRow(const D_Canvas* row, const std::string& paths, const std::function<bool(int)>& isWanted) {
    std::istringstream rest(paths);
    for (std::string path; std::getline(rest, path, '|');) {
        D_Control* control = row->GetControl(path);
        if (control && control->isVisible() && isWanted(control->getTag())) return control;
    }
    return nullptr;
}

// The player's touch has sounded already: see `IGuideFrame::onTouchClick`.
void withoutClick(const std::function<void()>& act) {
    const auto play = std::exchange(g_playClick, [](int) {});
    act();
    g_playClick = play;
}

}  // namespace

bool isMainCity() { return StepManager::isMainCity(); }
bool isQuietCity() {
    // The report of a battle hides the town's buttons, to which guides point.
    return isMainCity() && Screens::isShown("GameFrame") && !FrameManager::Instance()->IsShowPop() &&
           !home()->GetTestAddNode();
}
Building* buildingOf(uint16_t kind) { return GetMainPlayer()->GetBuildingByBaseIdMaxLvl(kind); }
int lampLevel() {
    const Building* lamp = buildingOf(Houses::GreatLamp);
    return lamp ? lamp->GetLvl() : 0;
}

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
    return row(std::move(screen), std::move(list), std::move(path),
               [tag](int found) { return tag == AnyTag || found == tag; });
}

GuideTarget row(std::string screen, std::string list, std::string path, std::function<bool(int)> isWanted) {
    return [=]() -> Node* {
        auto* box = dynamic_cast<D_ListBox*>(controlOf(screen, list));
        if (!box) return nullptr;
        for (int i = 0; i < box->Count(); ++i)
            if (D_Control* found = inRow(box->Data(i), path, isWanted)) {
                scrollTo(box, i);
                return found;
            }
        return nullptr;
    };
}

Node* nodeInView(INode* node) {
    if (!node) return nullptr;
    // If the camera leaves the selected building, it is deselected, since its menu would stay and cover the
    // screen.
    const GameObject* picked = GetMainPlayer()->GetPickedObject();
    if (picked && picked->GetNode() != node) selectBuilding(nullptr);
    centreOn(node);
    isAway = true;
    return node;
}

Node* nodeOf(const Building* building) {
    Node* node = nodeInView(building ? building->GetNode() : nullptr);
    if (node) isAway = false;  // `nodeInView` has set `isAway`, but the camera may stay at a building
    return node;
}

void returnCamera() {
    const Building* lamp = buildingOf(Houses::GreatLamp);
    // In a quiet town, no window covers what the camera shows, so the camera isn't moved.
    if (!isAway || isQuietCity() || !lamp || !lamp->GetNode()) return;
    isAway = false;
    centreOn(lamp->GetNode());
    lockHomeMap(false);
}

GuideTarget building(uint16_t kind) {
    return [=] { return nodeOf(buildingOf(kind)); };
}

GuideTarget shopButton() { return control("GameFrame", "CanvasShop.ShopCanvs"); }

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
    return press([=]() -> Node* { return controlOf(screen, path); });
}

GuideAction press(GuideTarget target) {
    return [=] {
        auto* control = dynamic_cast<D_Control*>(target());
        if (!control) return GuideTurn::end();
        withoutClick([control] { tapOn(control); });
        return GuideTurn::show();
    };
}

void selectSilently(Building* building) {
    withoutClick([building] { selectBuilding(building); });
}

void selectBuilding(Building* building) {
    // A building that the player has selected also has a ring and arrows around it.
    if (GetMainPlayer()->GetPickedObject() && home()->map()) {
        home()->NodeMoveEnd(false);
        home()->deselect();
    }
    GetMainPlayer()->PickUpGameObject(building);
    City::refreshBar();
}

GuideAction choose(uint16_t kind) {
    return [=] { selectBuilding(buildingOf(kind)); };
}

GuideAction deselectBuilding() {
    return [] { selectBuilding(nullptr); };
}

void openAttackMenu() {
    GameFrame::Instance()->HiddienMoreBtn();
    GameFrame::Instance()->ShowAttack();
}

GuideAction openShop() {
    return [] { ShopFrame::Instance()->Show(ShopOverview); };
}

GuideAction openShelfWith(uint16_t building) {
    return [=] { ShopFrame::Instance()->ShowBuilding(building); };
}

GuideAction place(uint16_t kind, Otherwise otherwise) {
    return [=] {
        ShopFrame::Instance()->Close(false);
        GetMainPlayer()->CreateBuilding(kind);
        if (home()->GetTestAddNode()) return GuideTurn::show();
        return otherwise == Otherwise::Wait ? GuideTurn::stay() : GuideTurn::end();
    };
}

GuideAction confirmPlacing() {
    return [] {
        home()->DoBuildingCreate();
        return GuideTurn::leave();  // there is nothing to point at until the server has answered
    };
}

GuideAction hurry(uint16_t kind) {
    return [kind] {
        if (const Building* building = buildingOf(kind)) GetMainPlayer()->SpeedBuilding(building->GetID());
        return GuideTurn::stay();
    };
}

GuideStep beside(int text, const char* screen, const char* part, bool hand) {
    return {.text = text, .target = control(screen, part), .hand = hand, .panel = GuidePanel::Left};
}

GuideStep say(int text, const char* screen, const char* part, bool hand) {
    GuideStep step = beside(text, screen, part, hand);
    step.npc = GuideNpcSame;
    return step;
}

GuideStep after(GuideAction act, GuideStep step) {
    step.act = std::move(act);
    return step;
}

GuideStep named(int name, GuideStep step) {
    step.name = name;
    return step;
}

GuideAction open(const char* screen) {
    return [screen] { Screens::show(screen); };
}

GuideAction end() {
    return [] { return GuideTurn::end(); };
}

namespace {

class PlainGuideFrame : public IGuideFrame {
public:
    explicit PlainGuideFrame(const PlainGuide& plan) : IGuideFrame(plan.guide, plan.steps), m_plan(plan) {}
    void CheckStep() override {
        if (m_plan.follow && IsShow()) goTo(m_plan.follow(reached()));
        IGuideFrame::CheckStep();
    }
    void Pause() override {
        IGuideFrame::Pause();
        if (m_plan.onlyOnce) StepManager::Instance()->FinishGuide(guide());
    }

protected:
    GuideBegin begins() override { return m_plan.begins(); }

private:
    PlainGuide m_plan;
};

}  // namespace

void add(PlainGuide plan) {
    Screens::add(Guides::screenName(plan.guide),
                 [frame = Ptr<PlainGuideFrame>::adopt(new PlainGuideFrame(plan))] { return frame.get(); });
}

void offerAtHome(Guide guide, bool beforeOthers) {
    GameLogic::onSwitch([=](const GameStateInfo&, const GameStateInfo& to) {
        if (to.state == StateMainCity) StepManager::Instance()->PushGuideDelayCheck(guide, beforeOthers);
    });
}

bool isExperienced() {
    constexpr uint32_t enoughPower = 10'000;
    return GetMainPlayer()->GetBattlePower() >= enoughPower;
}

GuideBegin nowIf(bool due) { return due ? GuideBegin::Now : GuideBegin::Later; }

// --- Signposts

namespace {
enum SignpostSteps { PointsAtChoice = 1, Opens, Inside };
}

std::vector<GuideStep> throughSignpost(int text, const Entrance& way, std::vector<GuideStep> inside) {
    const auto post = [=] { return home()->GetMapLayer()->GetMapNode(way.signpost); };
    const auto choice = [=] { return home()->signpostChoice(way.choice); };  // null: the choice isn't shown
    // Taps the choice if `at` is its position, or the signpost if `at` is {0, 0}.
    const auto tap = [=](Point at) { home()->MapTouched(way.area, int(at.x), int(at.y), nullptr); };
    std::vector<GuideStep> steps = {
        {.act =
             [=] {
                 selectBuilding(nullptr);  // its menu would be covered by the text
                 return Screens::isShown(way.screen) ? GuideTurn::to(Inside) : GuideTurn::show();
             },
         .text = text},
        {.act = [=] { return post() ? GuideTurn::show() : GuideTurn::to(Opens); },
         .target = [=] { return nodeInView(post()); },
         .anywhere = true},
        {.name = PointsAtChoice,
         .act =
             [=] {
                 if (!choice()) tap({0, 0});
                 return choice() ? GuideTurn::show() : GuideTurn::to(Opens);
             },
         .target = [=] { return nodeInView(choice()); }},
        {.name = Opens, .act = [=] {
             const bool hasName = !GetMainPlayer()->GetName().empty();
             if (const INode* shown = choice())
                 tap(shown->getPosition());
             else if (hasName)
                 Shortcuts::go(From::Signpost, way.choice);
             // If the player is asked for his name first, he goes on without the guide.
             return hasName || Screens::isShown(way.screen) ? GuideTurn::leave() : GuideTurn::end();
         }}};
    inside.front().name = Inside;
    steps.insert(steps.end(), inside.begin(), inside.end());
    return steps;
}

std::function<int(int)> followSignpost(const Entrance& way) {
    return [=](int) -> int {
        if (Screens::isShown(way.screen)) return Inside;
        return home()->signpostChoice(way.choice) ? PointsAtChoice : 0;
    };
}

}  // namespace guide
