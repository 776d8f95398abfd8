// Placing new buildings in the town: the player tries out cells and confirms them.
#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/NodeTips.h"
#include "Classes/Logic/scene/SelfScene.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Logic/scene/node/WallNode.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Guided.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/LastTap.h"
#include "engine/actions/Actions.h"

using namespace engine;

namespace {

constexpr int LastOrdinary = 999;           // highest id of an ordinary building
constexpr int AlwaysOnFreeCells = 79;       // a building for which free cells are searched at once
constexpr uint32_t PowerOfNewcomers = 999;  // highest battle power of a player who needs help

constexpr uint32_t TextDrag = 991510;
constexpr float FormWidth = 492, FormHeight = 204, ButtonWidth = 174, ButtonHeight = 158, OkX = 306;
constexpr float HintWidth = 1180, HintHeight = 150;  // can be read with the whole town in view

constexpr Point NoCell{-1, -1};
bool isCell(Point cell) { return cell.x >= 0; }

enum class Cells { Any, Seen };  // `Seen`: only cells that no building, bubble or mark hides

// Searches free cells for a building in growing squares around the middle. Returns the first cell without the
// road; `NoCell` if there are none.
Point freeCellNear(const SelfScene& scene, int id, int middleX, int middleY, Cells cells = Cells::Any) {
    int level = 0;  // the first level; `GetNodeInfo` may change this value
    const NodeInfo* house = NodeManager::GetInstance()->GetNodeInfo(id, level);
    const MapGrid& grid = scene.map()->grid();
    const AreaInfo* area = grid.GetAreaInfo(MainArea);
    if (!house || !area) return NoCell;
    const NodeBaseInfo& ground = house->base;
    const auto isFree = [&](int column, int row) {
        if (!grid.isFree(MainArea, {column, row, ground.fullWidth, ground.fullHeight}, nullptr)) return false;
        const Point middle = grid.GetMapPositionByCell(MainArea, column + ground.fullWidth / 2,
                                                       row + ground.fullHeight / 2, CellPoint::TopCorner);
        if (cells == Cells::Any) return true;
        const Point screen = scene.map()->MapPointToScenePoint(middle);
        return !scene.map()->GetNodeByNodeSize(middle, nullptr, nullptr) &&
               std::ranges::none_of(scene.map()->nodes(), [screen](const Ptr<INode>& node) {
                   return NodeTips::cover(node.get(), screen);
               });
    };
    middleX -= middleX % 2, middleY -= middleY % 2;  // roads around buildings begin on even cells
    for (int away = 0; away < area->CellX; away += 2)
        for (int row = middleY + away; row >= middleY - away; row -= 2)
            for (int column = middleX + away; column >= middleX - away; column -= 2) {
                const bool onBorder = std::abs(column - middleX) == away || std::abs(row - middleY) == away;
                if (onBorder && isFree(column, row))
                    return {float(column + ground.roadColumns), float(row + ground.roadRows)};
            }
    return NoCell;
}

void lookAt(ModifyableMap& map, Point cell) {
    constexpr float seconds = 0.2f;
    const Point there =
        map.grid().GetMapPositionByCell(MainArea, int(cell.x), int(cell.y), CellPoint::Centre);
    map.CameraMoveTo(int(there.x), int(there.y), seconds);
}

}  // namespace

bool SelfScene::TestAddBuilding(int id, int column, int row) {
    const Ptr<INode> node(map() ? NodeManager::GetInstance()->GetNode(id) : nullptr);
    if (!node) return false;
    CancelTestAddBuilding();
    node->Play(0);
    const bool needsHelp =
        column == -1 && id <= LastOrdinary && GetMainPlayer()->GetBattlePower() <= PowerOfNewcomers;
    if (isGuided() || id == AlwaysOnFreeCells || needsHelp) {
        const Point found = FindCellPos(id);
        column = int(found.x);
        row = int(found.y);
        if (isCell(found)) lookAt(*map(), found);
    }
    const bool anywhere = column == -1;  // true also if `FindCellPos` has found no free cells
    bool fits = map()->TestAddNodeToCell(MainArea, column, row, node);
    if (!fits && anywhere) {
        // It doesn't fit in the middle of the view: places it on free cells nearby.
        Point free = freeCellNear(*this, id, node->column, node->row, Cells::Seen);
        if (!isCell(free)) free = freeCellNear(*this, id, node->column, node->row);
        if (isCell(free)) {
            fits = map()->TestAddNodeToCell(MainArea, int(free.x), int(free.y), node);
            lookAt(*map(), free);
        }
    }
    showForm(node, fits);
    owner().PickUpGameObject(nullptr);
    if (id <= LastOrdinary) {
        // Shows the range of the new building. `SetEllipseBase` needs a `Building` for this, which is deleted
        // again at once.
        auto* building =
            static_cast<Building*>(GameObjectManager::Instance()->CreateObject(ObjectBuilding, uint16_t(id)));
        SetEllipseBase(node, building);
        GameObjectManager::Instance()->DestoryObject(building);
    }
    return fits;
}

void SelfScene::showForm(INode* node, bool fits) {
    // Each building gets new buttons, so that the second half of a double tap doesn't order another one.
    m_form = makeControl<D_Canvas>(FormWidth, FormHeight);
    const auto add = [this](const char* name, const char* picture, float x, void (SelfScene::*tapped)()) {
        auto* button = makeControl<D_Image>(ButtonWidth, ButtonHeight);
        button->SetImage(picture);
        button->setPosition(x, 0);
        button->SetTouchEnable(true);
        button->SetClickSound(0);
        button->AppendEvent(EvtClick, bind(this, [this, tapped](D_Control*) { (this->*tapped)(); }));
        m_form->Append(button, name);
    };
    auto* hint = makeControl<D_Label>(HintWidth, HintHeight);
    hint->SetBackground(ImgFile, "ui/base/pill.png");
    hint->SetBmpFont("font_1.fnt");
    hint->SetFontSize(float(g_FontFixed) + 88);
    hint->SetColor({255, 255, 255});
    hint->SetTextId(TextDrag);
    hint->setPosition((FormWidth - HintWidth) / 2, FormHeight);
    m_form->Append(hint, "hint");
    add("btn_cancel", "ui/res/building_cancle.png", 0, &SelfScene::CancelTestAddBuilding);
    add("btn_ok", "ui/res/building_ok.png", OkX, &SelfScene::DoBuildingCreate);
    D_Control* tick = m_form->Find("btn_ok");
    tick->SetFinal(true);  // this button pays for the building
    LastTap::expectNext(tick);
    node->AddTip(m_form);
    OnTestAddNodeChanged(node, fits);
}

void SelfScene::OnTestAddNodeChanged(INode*, bool fits) {
    auto* ok = m_form->Find<D_Image>("btn_ok");
    ok->SetGray(!fits);
    ok->SetTouchEnable(fits);
    m_form->Show("hint", !fits);
}

void SelfScene::endTrial() {
    g_bDoCheckNotify = true;  // guides wait while the player places a building
    SetEllipseBase(nullptr, nullptr);
    if (m_form) m_form->remove();
}

void SelfScene::CancelTestAddBuilding() {
    if (!map()->EndTestAddNode()) return;
    endTrial();
    placingEnded();
}

void SelfScene::DoBuildingCreate() {
    const Ptr<INode> node = map()->EndTestAddNode();
    if (!node) return;
    endTrial();
    const int id = node->GetNodeId(), column = node->column, row = node->row;
    Player* player = GetMainPlayer();
    constexpr bool withCredits = true;  // credits pay for missing resources
    if (isGuided()) return player->RequestCreateBuilding(id, uint16_t(column), uint16_t(row), withCredits);
    const T_BuildInfo* kind = buildingTables().GetBuildInfo(uint16_t(id));
    constexpr uint8_t firstLevel = 1;
    const T_BuildLvlInfo* level = buildingTables().GetBuildLvlInfo(uint16_t(id), firstLevel);
    if (!kind || !level) return;
    const PayInfo pay = player->GetPayInfoBuilding(uint16_t(id), firstLevel);
    if (pay.kind == PayItem && pay.item)
        PaidActions::askItems(PayWithItemBuild, {pay.item, pay.amount, id, column, row});
    else if (pay.amount > 0 || typeOf(*kind) == HouseType::Tent)
        PaidActions::ask(E_PayInfoType(pay.kind), pay.amount, PayBuild,
                         {id, int(level->Upgrade_Time), column, row});
}

void SelfScene::showOrdered(int id, int column, int row) {
    const Ptr<INode> node(map() ? NodeManager::GetInstance()->GetNode(id) : nullptr);
    if (!node) return;
    removeOrdered(column, row);
    map()->AddNodeToCell(MainArea, column, row, node, nullptr);  // so that the next house is placed elsewhere
    node->Play(0);
    m_ordered.emplace_back(node.get());
    // The server answers requests in their order. If it answers this one, and the building still isn't there, it
    // has refused the order.
    Stage::Instance()->requestKeepAlive();
    constexpr float patience = 5;  // seconds
    const auto removeIfRefused = [=, this] {
        if (!Stage::Instance()->isServerSilent()) removeOrdered(column, row);
    };
    node->run(RepeatForever::create(
        Sequence::create(Delay::create(patience), Call::create(bind(this, removeIfRefused)))));
}

void SelfScene::removeOrdered(int column, int row) {
    std::erase_if(m_ordered, [&](INode* node) {
        if (node && (node->column != column || node->row != row)) return false;
        map()->RemoveNode(node);
        return true;
    });
}

Point SelfScene::FindCellPos(int id) const {
    const AreaInfo* area = map()->grid().GetAreaInfo(MainArea);
    return area ? freeCellNear(*this, id, area->CellX / 2, area->CellY / 2) : NoCell;
}

void SelfScene::continueWall(const Building& last) {
    const bool isBusy =
        GetTestAddNode() || owner().GetPickedObject() || Screens::isWindowOpen() || !map()->isEntered();
    if (!isBusy) ContinuouslyBuild(last.GetBaseID(), last.GetX(), last.GetY());
}

void SelfScene::ContinuouslyBuild(int id, int column, int row) {
    const T_BuildInfo* kind = buildingTables().GetBuildInfo(uint16_t(id));
    if (!kind) return;
    const bool isWall = kindOf(*kind) == HouseKind::HedgeWall;
    const bool isPlainTrap = typeOf(*kind) == HouseType::Trap && kindOf(*kind) != HouseKind::CarvedPost;
    if (!isWall && !isPlainTrap) return;

    struct Way {
        int columns, rows;
    };
    constexpr int pitch = WallNode::Pitch;
    constexpr Way left{-pitch, 0}, right{pitch, 0}, up{0, -pitch}, down{0, pitch};
    const auto isFree = [=, this](Way way) {
        const int toColumn = column + way.columns, toRow = row + way.rows;
        return GetCellValue(toColumn, toRow) < DefenseInfo::Road &&
               !map()->grid().IsOccupied(MainArea, toColumn, toRow);
    };
    // Whether a piece in this direction would continue a line of walls.
    const auto continuesWall = [=, this](Way way) {
        return isFree(way) && GetDefenseInfo().isWall(column - way.columns, row - way.rows);
    };
    const std::vector<Way> ways = isWall ? std::vector{left, right, up, down} : std::vector{left, right};
    auto way = isWall ? std::ranges::find_if(ways, continuesWall) : ways.end();
    if (way == ways.end()) way = std::ranges::find_if(ways, isFree);
    if (way == ways.end())
        TestAddBuilding(id);
    else
        TestAddBuilding(id, column + way->columns, row + way->rows);
}
