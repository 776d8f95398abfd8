#include "Classes/Logic/scene/ArenaScene.h"

#include "Classes/Data/Row.h"
#include "Classes/Logic/Object/GameState.h"
#include "Classes/Logic/scene/SceneHub.h"
#include "Classes/Logic/scene/map/MapManager.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "engine/base/Log.h"
#include "engine/base/Thumb.h"
#include "engine/scene/Director.h"

using namespace engine;

namespace {
// Returns the zoom that shows this width of the map. Long phones show more at the sides instead of less above
// and below.
float zoomToSee(float width) {
    constexpr float usualShape = 16 / 9.f;
    const Size window = Director::winSize();
    return std::min(window.width, usualShape * window.height) / width;
}
}  // namespace

void ArenaScene::SetMap(Ptr<NormalMap> ground) {
    IScene::SetMap(std::move(ground));
    layOut();

    // Begins with the part of the map that its description names as `view`, zoomed in until nothing above or
    // below that part is visible.
    const Size window = Director::winSize();
    const Row view = Row(MapManager::GetInstance()->GetMapXml(GetMapId())).child("view");
    const float width = view.f32("w"), height = view.f32("h");
    if (width <= 0 || height <= 0) return showMiddle(1);
    m_zoom = std::max(zoomToSee(width), window.height / height);
    GetMapLayer()->SetZoomScale(m_zoom, 0);
    m_middle = {view.f32("x") + width / 2, view.f32("y") - window.height / m_zoom / 2};
    GetMapLayer()->CameraMoveTo(int(m_middle.x), int(m_middle.y), 0);
}

void ArenaScene::layOut() {
    for (auto side : {MapSide::Left, MapSide::Right}) {
        build(side);
        markSquares(side);
    }
}

void ArenaScene::build(MapSide side) {
    const auto* places = SceneMap::Instance()->GetBuildInfo(GetMapId(), side);
    if (!places) return;
    int nextId = 0;  // ids continue after those of the other side, so that each building has its own
    for (const auto& [other, houses] : m_buildings) nextId += int(houses.size());
    for (const CBaseArenaBuildInfo& place : *places) {
        Building* building = Building::makeForBattle(place.NodeId, nextId, place.level, place.x, place.y);
        INode* node = building ? NodeManager::GetInstance()->GetNode(place.NodeId, place.level) : nullptr;
        if (!node) continue;
        ++nextId;
        node->Play(0);
        GetMapLayer()->AddNodeToCell(MainArea, place.x, place.y, node, building);
        if (!place.showsBase) GetMapLayer()->RemoveNodeBase(node);
        m_buildings[side].emplace_back(node);
    }
}

void ArenaScene::markSquares(MapSide side) {
    for (const auto& [id, cell] : SceneMap::Instance()->GetArenaCells(GetMapId(), side)) {
        // If the width is odd, the marker is one cell lower on the screen than `middleOf` the square.
        const bool odd = cell.w % 2;
        const int middle = cell.w / 2 + odd;
        INode* marker = NodeManager::GetInstance()->GetNode(cell.NodeId);
        marker->Play(0);
        marker->setPosition(GetMapLayer()->grid().GetMapPositionByCell(
            MainArea, cell.x + middle, cell.y + middle, odd ? CellPoint::Centre : CellPoint::TopCorner));
        GetMapLayer()->AddNode(marker, nullptr, LayerAsIs);  // drawn under all units
        m_squares.push_back(
            {.id = id, .side = side, .x = cell.x, .y = cell.y, .width = cell.w, .marker = marker});
    }
}

void ArenaScene::ResetAll() {
    m_squares.clear();
    m_buildings.clear();
    IScene::ResetAll();
    GetMapLayer()->ShowMapNode();
    layOut();
}

// --- Squares

void ArenaScene::MapTouched(int, int x, int y, INode*) {
    const auto state = E_Game_State(gameState());
    const CellTypeInfo* square = GetCellTypeInfo(x, y);
    if (!square && state != StateChampionshipLineup) return;
    Point at{float(x), float(y)};
    // A tap just beside a square counts as a tap on the square's middle.
    if (square && !square->holds(GetMapLayer()->grid().GetCellPosition(x, y))) at = middleOf(*square);
    const auto& listeners = SceneHub::get().squares;
    if (auto listener = listeners.find(state); listener != listeners.end()) listener->second(at, square);
}

const CellTypeInfo* ArenaScene::GetCellTypeInfo(int x, int y) const {
    const Point cell = GetMapLayer()->grid().GetCellPosition(x, y),
                finger = GetMapLayer()->MapPointToScenePoint({float(x), float(y)});
    const CellTypeInfo* nearest = nullptr;
    float shortest = thumb::inWindow(thumb::Width / 2, Director::winSize());
    for (const CellTypeInfo& square : m_squares) {
        if (square.holds(cell)) return &square;
        const float distance = (GetMapLayer()->MapPointToScenePoint(middleOf(square)) - finger).length();
        if (distance < shortest) {
            shortest = distance;
            nearest = &square;
        }
    }
    return nearest;
}

const CellTypeInfo* ArenaScene::GetCellTypeInfoByCamp(MapSide side, int id) const {
    auto found = std::find_if(m_squares.begin(), m_squares.end(), [side, id](const CellTypeInfo& square) {
        return square.side == side && square.id == id;
    });
    return found == m_squares.end() ? nullptr : &*found;
}

Point ArenaScene::GetCellPosition(MapSide side, int id) const {
    const CellTypeInfo* square = GetCellTypeInfoByCamp(side, id);
    if (!square) {
        log("map %d: side %d has no square %d", GetMapId(), int(side), id);
        return GetMapLayer()->MapPointToScenePoint(m_middle);
    }
    return GetMapLayer()->MapPointToScenePoint(middleOf(*square));
}

Point ArenaScene::middleOf(const CellTypeInfo& square) const {
    const int half = square.width / 2;
    return GetMapLayer()->grid().GetMapPositionByCell(
        MainArea, square.x + half, square.y + half,
        square.width % 2 ? CellPoint::Centre : CellPoint::TopCorner);
}

void ArenaScene::SetHeroBaseVisible(MapSide side, bool visible) {
    for (const CellTypeInfo& square : m_squares)
        if (square.side == side && square.marker) setShown(square.marker, visible);
}

// --- The rest of the map

Building* ArenaScene::GetMainBuilding(MapSide side) const {
    auto buildings = m_buildings.find(side);
    return buildings == m_buildings.end() ? nullptr : Building::of(buildings->second.front());
}

void ArenaScene::PlayMapNode() {
    constexpr int crowd[] = {2, 3, 4};  // ids of the spectators on the map
    constexpr int cheers = 1;           // the status in which the spectators cheer
    // If the map has no first spectator, its nodes with the other ids aren't spectators either.
    if (!GetMapLayer()->GetMapNode(crowd[0])) return;
    for (int spectator : crowd)
        if (INode* node = GetMapLayer()->GetMapNode(spectator)) node->Play(cheers);
}

void ArenaScene::CameraMoveToRight(float seconds) {
    if (m_zoom > 0) GetMapLayer()->SetZoomScale(m_zoom, seconds);
    GetMapLayer()->CameraMoveTo(GetMapLayer()->GetMapWidth() - int(m_middle.x), int(m_middle.y), seconds);
}

void ArenaScene::showBothSides() {
    constexpr float margin = 260;  // space for the outermost heroes and their bars
    float leftmost = float(GetMapLayer()->GetMapWidth()), rightmost = 0;
    for (const CellTypeInfo& square : m_squares) {
        leftmost = std::min(leftmost, square.marker->getPositionX());
        rightmost = std::max(rightmost, square.marker->getPositionX());
    }
    if (leftmost < rightmost) GetMapLayer()->SetZoomScale(zoomToSee(rightmost - leftmost + 2 * margin), 0);
    GetMapLayer()->CameraMoveTo(GetMapLayer()->GetMapWidth() / 2, GetMapLayer()->GetMapHeight() / 2, 0);
}
