// Moving buildings in the town: single ones, and whole lines of walls.
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/GameState.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/SelfScene.h"
#include "Classes/Logic/scene/life/GameAIManager.h"
#include "Classes/Logic/scene/map/EllipseBase.h"
#include "Classes/Logic/scene/node/WallNode.h"
#include "Classes/Platform/device/AudioManager.h"
#include "engine/actions/Actions.h"
#include "engine/base/Random.h"

using namespace engine;

namespace {

constexpr uint16_t SetDownSound = 7, FitsSound = 172, DoesntFitSound = 175;
constexpr int Dust = 1084;

// Returns a building's width in cells, without its road; for flat nodes, which are only road, the road's
// width.
int widthOf(const INode* node) {
    const NodeBaseInfo base = node->footprint();
    return base.baseWidth ? base.baseWidth : base.fullWidth;
}

// Returns the size of the celebration for a building of this width.
Celebration celebrationFor(int width) {
    if (width > 4) return Celebration::Large;
    return width > 2 ? Celebration::Medium : Celebration::Small;
}

// Reports the new cells of wall pieces, in an order in which each cell is free by then.
void tellMoves(PlayerBase& owner, const std::vector<Ptr<INode>>& pieces) {
    std::vector<INode*> waiting(pieces.begin(), pieces.end());
    const auto isAt = [](const INode* piece, const Building* wall) {
        return wall->GetX() == piece->column && wall->GetY() == piece->row;
    };
    std::erase_if(waiting, [&](INode* piece) { return isAt(piece, Building::of(piece)); });
    for (bool moves = true; moves;) {
        moves = false;
        for (size_t i = 0; i < waiting.size();) {
            INode* piece = waiting[i];
            const bool taken = std::any_of(waiting.begin(), waiting.end(), [&](INode* other) {
                return other != piece && isAt(piece, Building::of(other));
            });
            if (taken) {
                ++i;
                continue;
            }
            owner.MoveEndGameObject(Building::of(piece), uint16_t(piece->column), uint16_t(piece->row));
            waiting.erase(waiting.begin() + ptrdiff_t(i));
            moves = true;
        }
    }
    // Pieces that would have to swap their cells, as after half a turn, keep those that the server has
    // stored.
    for (INode* piece : waiting) {
        piece->column = int8_t(Building::of(piece)->GetX());
        piece->row = int8_t(Building::of(piece)->GetY());
    }
}

}  // namespace

PlayerBase& SelfScene::owner() const { return *GetMainPlayer(); }

// --- Selecting

void SelfScene::BuildingTouched(INode* node) {
    deselect();
    Building* building = Building::of(node);
    if (building && owner().GainresBuilding(building, true)) return;
    if (building) select(node);
    if (building && building->isA(HouseKind::DrillYard)) GameAIManager::Instance()->barrackTouched(building);
    owner().PickUpGameObject(building);
}

void SelfScene::MoveNode(INode* node) {
    NodeMoveEnd();
    deselect();
    map()->MoveNodeBegin(node);
    SetSelectedStatus(node);
    SetEllipseBase(node, Building::of(node));
    m_fits = true;
}

void SelfScene::select(INode* node) {
    const Building* building = Building::of(node);
    if (building && owner().CheckBuildMove(building->GetID()))
        MoveNode(node);
    else
        SetSelectedStatus(node);
}

void SelfScene::NodeMoveEnd(bool withEffects) {
    // Sets `m_moveEffects` for `OnMoveEnd`, which `MoveNodeCancel` can call.
    const bool before = std::exchange(m_moveEffects, withEffects);
    CancelTestAddBuilding();
    map()->MoveNodeCancel();
    m_moveEffects = before;
}

void SelfScene::RefreshSelectedStatus(Building* building) {
    INode* node = building->GetNode();
    if (node && node == selected()) select(node);
}

void SelfScene::SetEllipseBase(INode* node, const Building* building) {
    EllipseBase* ellipse = building ? EllipseBase::GetEllipseBase(*building, owner()) : nullptr;
    map()->SetAdditionalBase(node, ellipse);
    if (!ellipse) return;
    constexpr float small = 0.9f, seconds = 0.06f;
    ellipse->setScale(small);
    ellipse->run(ScaleTo::create(seconds, 1));
}

// --- Events of the map

void SelfScene::OnMoveBegin(INode* node) {
    endHop();
    if (const Building* building = Building::of(node)) RemoveDefenseInfo(node, building);
}

void SelfScene::OnNodeMoving(INode*, bool fits) {
    AudioManager::Instance()->PlayEffect(fits ? FitsSound : DoesntFitSound);
    map()->RemoveAreaBase();
    forgetSelectedPosition();
    m_fits = fits;
}

void SelfScene::OnMoveEnd(INode* node, bool finished, bool& changed) {
    if (m_wallLine && node == m_wallLine) {
        if (changed || finished) endWallLine(changed && !finished);
        changed = false;
        return;
    }
    Building* building = Building::of(node);
    if (building && changed) {
        owner().MoveEndGameObject(building, uint16_t(node->column), uint16_t(node->row));
        AddDefenseInfo(node, building);
        if (m_moveEffects) {
            ShowOwnDefenseView();
            PlayMoveEndAction(node);
        }
    }
    m_fits = changed;
    if (!finished) return;
    if (node == selected()) deselect();
    SetEllipseBase(nullptr, nullptr);
}

bool SelfScene::OnMapTouchDown(int, int) {
    owner().PickUpGameObject(nullptr);
    return true;
}

void SelfScene::OnMapExit(NormalMap*) {
    NodeMoveEnd();
    deselect();
}

void SelfScene::PlayUpdateAction(const INode* node) {
    const int state = gameState();
    if (state != StateMainCity && state != StateGuildDomain) return;
    INode* joy = celebrate(celebrationFor(widthOf(node)), frontCornerOf(node), LayerAbove);
    constexpr float visibleScale = 2;  // visible above the roofs around it
    joy->setScale(visibleScale * joy->getScale());
}

void SelfScene::PlayMoveEndAction(INode* node) {
    const int width = widthOf(node);
    const AreaInfo* area = map()->grid().GetAreaInfo(node->area);
    if (!area) return;
    const Point middle = groundMiddleOf(node, *area);
    constexpr int smallCloud = 0, largeCloud = 1;
    for (int i = 0; i < width; ++i) {
        INode* dust = map()->PlayOnce(Dust, width > 2 ? largeCloud : smallCloud, middle, LayerAsIs);
        dust->setRotation(float(randomInt() % 360));
        dust->drawOrder = node->drawOrder - 1;
        map()->ResetNodeLayer(dust, LayerAsIs);
    }
    PlaySelectedAction(node);
    AudioManager::Instance()->PlayEffect(SetDownSound);
}

// --- Lines of walls

// Returns the longer one of the two lines of walls through a piece, which itself is the last element.
std::vector<Ptr<INode>> SelfScene::wallLineThrough(INode* piece) const {
    // Collects the pieces on both sides of `piece`. Along a row, `columns` is 1 and `rows` 0; along a column,
    // it is the other way round.
    const auto piecesAlong = [&](int columns, int rows) {
        std::vector<Ptr<INode>> line;
        for (int step : {-WallNode::Pitch, WallNode::Pitch})
            for (int i = step;; i += step) {
                INode* next = map()->grid().GetNodeByCell(piece->area, piece->column + columns * i,
                                                          piece->row + rows * i);
                if (!isWallPiece(next)) break;
                line.emplace_back(next);
            }
        return line;
    };
    std::vector<Ptr<INode>> line = piecesAlong(0, 1), other = piecesAlong(1, 0);
    if (other.size() > line.size()) line = std::move(other);
    line.emplace_back(piece);
    return line;
}

void SelfScene::SelectAllWall() {
    const Ptr<INode> piece(selected());
    if (!isWallPiece(piece) || !m_fits) return;
    NodeMoveEnd();
    deselect();

    const std::vector<Ptr<INode>> pieces = wallLineThrough(piece);
    const auto line = Ptr<WallNode>::adopt(new WallNode);
    // The pieces' statuses, read before any piece is removed, since that changes the pieces beside it.
    std::vector<int> looks;
    for (INode* each : pieces) looks.push_back(each->GetStatus());
    for (size_t i = 0; i < pieces.size(); ++i) {
        Building* building = Building::of(pieces[i]);
        RemoveDefenseInfo(pieces[i], building);
        map()->RemoveNode(pieces[i]);
        pieces[i]->SetData(building);
        pieces[i]->setVisible(true);
        pieces[i]->Play(looks[i]);
        line->AddWall(pieces[i]);
    }
    line->Reorder();
    line->SetCenterNode(piece);
    map()->AddNodeToCell(piece->area, line->column, line->row, line, nullptr);
    m_wallLine = line;
    m_wallToTap = piece.get();
    map()->MoveNodeBegin(line);
    SetSelectedStatus(line);
    m_fits = true;
    owner().PickUpGameObject(GetWallArray().front(), true);
}

std::vector<Building*> SelfScene::GetWallArray() const {
    std::vector<Building*> walls;
    if (m_wallLine)
        for (INode* piece : m_wallLine->GetWallList())
            if (Building* wall = Building::of(piece)) walls.push_back(wall);
    return walls;
}

bool SelfScene::RotateSelected() {
    if (!m_wallLine || selected() != m_wallLine) return false;
    endHop();
    m_wallLine->Rotate();
    m_fits = map()->ResetMoveNode();
    if (m_fits) m_wallLine->placePieces();
    return m_fits;
}

// Turns the selected line back into single pieces, on the last cells on which it fitted.
void SelfScene::endWallLine(bool moved) {
    const Ptr<WallNode> line = std::exchange(m_wallLine, nullptr);
    if (moved) line->placePieces();
    deselect();
    map()->RemoveNode(line);
    const std::vector<Ptr<INode>> pieces = line->takeApart();
    tellMoves(owner(), pieces);
    for (INode* piece : pieces) {
        Building* wall = Building::of(piece);
        if (map()->AddNodeToCell(MainArea, piece->column, piece->row, piece, wall))
            AddDefenseInfo(piece, wall);
    }
    if (m_moveEffects) ShowOwnDefenseView();
    if (moved) BuildingTouched(m_wallToTap);
}
