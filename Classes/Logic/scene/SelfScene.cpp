#include "Classes/Logic/scene/SelfScene.h"

#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/PlayerBase.h"
#include "Classes/Logic/scene/NodeTips.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/map/MapManager.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Logic/scene/node/WallNode.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/Widgets/D_Canvas.h"

using engine::Ptr;

namespace {
constexpr uint16_t BuiltSound = 160;
constexpr Tip TipsThatStay[] = {Tip::Progress, Tip::Gather, Tip::Mark};
}  // namespace

SelfScene::SelfScene() = default;
SelfScene::~SelfScene() = default;

int SelfScene::Init(int id) {
    if (!map())
        if (auto hill = MapManager::GetInstance()->GetMap<ModifyableMap>(id, GroundLoading::ByLoadMap))
            SetMap(hill);
    if (!map()) return 1;
    showMiddle(TownWidth);
    lookAtTown();
    return map()->GetMapCount();
}

// Moves the camera so that the town is shown a little below and left of the middle, since most controls are
// above and at the right.
void SelfScene::lookAtTown() {
    constexpr int lower = 80, aside = 100;
    if (map()) map()->CameraMoveTo(map()->GetMapWidth() / 2 + aside, map()->GetMapHeight() / 2 + lower, 0);
}

void SelfScene::SetMap(Ptr<NormalMap> ground) {
    BaseScene::SetMap(std::move(ground));
    map()->SetEnterEvent(engine::bind(this, [this](NormalMap*) { SetBuilding78Visible(true); }));
    map()->SetExitEvent(engine::bind(this, &SelfScene::OnMapExit));
    map()->SetTouchDownEvent(engine::bind(this, &SelfScene::OnMapTouchDown));
    map()->SetMoveNodeBeginEvent(engine::bind(this, &SelfScene::OnMoveBegin));
    map()->SetMoveNodeEndEvent(engine::bind(this, &SelfScene::OnMoveEnd));
    map()->SetNodeMovingEvent(engine::bind(this, &SelfScene::OnNodeMoving));
    map()->SetTestAddNodeEvent(engine::bind(this, &SelfScene::OnTestAddNodeChanged));
}

bool SelfScene::LoadMap(int32_t& step) {
    constexpr int piecesPerStep = 5;
    step = map() ? map()->LoadMap(piecesPerStep) : 1;
    return !map() || step == map()->GetMapCount();
}

int SelfScene::ChangeMap(int id, GroundLoading loading) {
    MapManager* maps = MapManager::GetInstance();
    const MapInfo* info = maps->GetMapInfo(id);
    if (map() && map()->GetMapId() != id) NodeMoveEnd();
    if (!map() || !info || !map()->ChangeMap(*info, maps->GetMapXml(id), loading)) return 0;
    map()->RemoveMapNode();
    map()->ShowMapNode();
    MeasureDefenseInfo();
    return map()->GetMapCount();
}

void SelfScene::ResetAll() {
    if (map()) CancelTestAddBuilding();
    owner().PickUpGameObject(nullptr);
    m_wallLine = nullptr;
    m_misplaced.clear();
    BaseScene::ResetAll();
    if (map()) lookAtTown();
}

// --- Adding, changing and removing buildings

bool SelfScene::AddBuilding(Building* building, bool withEffect) {
    removeOrdered(building->GetX(), building->GetY());
    if (!BaseScene::AddBuilding(building)) {
        m_misplaced.push_back(building->GetID());
        return false;
    }
    UpdateBuildingProgress(building);
    // A building that isn't built yet has level 0. For such a building, the row of its first level is used.
    const auto& levels = building->GetBuildInfo()->Levels;
    const T_BuildLvlInfo* level = building->GetLvl() ? building->GetBuildLvlInfo() : levels.data();
    if (withEffect && level && level->Upgrade_Time == 0) PlayUpdateAction(building->GetNode());
    return true;
}

void SelfScene::RemoveBuilding(Building* building) {
    if (isMoving(building)) NodeMoveEnd();
    INode* node = building->GetNode();
    if (!node) return;
    RemoveDefenseInfo(node, building);
    if (node == selected()) deselect();
    map()->RemoveNode(node);
}

void SelfScene::ReplaceBuilding(Building* building, INode* old) {
    const Ptr<INode> kept(old);
    const bool wasSelected = old && old == selected();
    std::vector<Ptr<engine::Node>> tips;
    for (Tip kind : TipsThatStay)
        if (auto tip = NodeTips::take(old, kind)) tips.push_back(tip);
    RemoveBuilding(building);
    // If another building is already on the cells that the building's record names, the new node is placed
    // where the old one was.
    if (!BaseScene::AddBuilding(building) && !(old && showAt(building, old->column, old->row))) return;
    INode* node = building->GetNode();
    if (old && !building->isA(HouseKind::HedgeWall) && old->GetStatus() > 0) node->Play(old->GetStatus());
    for (const auto& tip : tips) NodeTips::give(node, tip);
    if (wasSelected) select(node);
    PlayUpdateAction(node);
    if (building->GetBaseID() == Houses::EggLoft) UpdatePetHouse();
    if (building->isA(HouseKind::GreatLamp)) UpdateCityCenterTip();
    AudioManager::Instance()->PlayEffect(BuiltSound);
}

void SelfScene::ReplaceBatchBuilding(const std::vector<Building*>& buildings) {
    // If a line of walls was selected, its new pieces are selected as a line again.
    const Building* chosen = m_wallLine ? Building::of(m_wallToTap) : nullptr;
    NodeMoveEnd();
    for (Building* building : buildings)
        if (building->GetNode()) ReplaceBuilding(building, building->GetNode());
    if (!chosen || !chosen->GetNode()) return;
    MoveNode(chosen->GetNode());
    SelectAllWall();
}

void SelfScene::ReplaceNode(Building* building) {
    if (isMoving(building)) NodeMoveEnd();
    INode* node = building->GetNode();
    if (!node) return;
    if (node == selected()) deselect();
    RemoveDefenseInfo(node, building);
    const int column = node->column, row = node->row;
    if (map()->ReplaceNode(node, building->GetX(), building->GetY()) || map()->ReplaceNode(node, column, row))
        AddDefenseInfo(node, building);
}

bool SelfScene::isMoving(const Building* building) const {
    const INode* node = building->GetNode();
    return node && (node == map()->selected() || (m_wallLine && node->getParent() == m_wallLine));
}

void SelfScene::UpdateSoldierLevel(int soldier, int level) {
    if (!map()) return;
    constexpr size_t figurePart = 1;  // if a node has several parts, this one is the soldier's figure
    const int id = ActionPlayer::SoldierFigures + soldier;
    for (const auto& node : map()->nodes()) {
        const std::vector<INode*>* parts = node->GetNodeList();
        INode* figure = parts && parts->size() > figurePart ? (*parts)[figurePart] : node.get();
        if (figure->GetNodeId() == id && NodeManager::GetInstance()->UpdateNodeLevel(figure, id, level))
            figure->Replay(figure->GetStatus());
    }
}
