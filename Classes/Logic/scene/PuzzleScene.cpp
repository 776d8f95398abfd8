#include "Classes/Logic/scene/PuzzleScene.h"

#include "Classes/Data/Row.h"
#include "Classes/Logic/Object/GameState.h"
#include "Classes/Logic/scene/SceneHub.h"
#include "Classes/Logic/scene/effect/EffectPlayer2.h"
#include "Classes/Logic/scene/map/BlockSpiral.h"
#include "Classes/Logic/scene/map/MapManager.h"
#include "Classes/Logic/scene/node/NodeInfo.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "engine/scene/Director.h"

using namespace engine;

namespace {

constexpr int WithStatus = -1;  // the piece that `GetPuzzle` draws over a block whose status isn't 0
constexpr int PathDot = 2014;
constexpr int EffectTag = -99;

EffectPlayer2& effects() { return *EffectPlayer2::GetInstance(); }
void playEffect(Node* node, int effect) {
    constexpr int firstSettings = 0;
    effects().Play(node, effect, firstSettings);
}

// Returns the tag of a piece, which has the number of its block; negative if it is disabled.
int tagOf(int block, bool disabled) { return disabled ? -(block + 1) : block + 1; }

}  // namespace

void PuzzleScene::SetMap(Ptr<NormalMap> ground) {
    IScene::SetMap(std::move(ground));
    NormalMap& map = *GetMapLayer();
    // Zooms in as far as the map allows, and from there a little out again.
    constexpr float beyondTheLimit = 100, ofNearest = 0.84f;
    map.SetZoomScale(beyondTheLimit, 0);
    map.SetZoomScale(ofNearest * map.GetZoomScale(), 0);
    map.CameraMoveTo(map.GetMapWidth() / 2, map.GetMapHeight() / 2, 0);

    const Row root(MapManager::GetInstance()->GetMapXml(GetMapId()));
    readBlocks(root.child("cell"));
    readPieces(root.child("puzzles"));  // called after `readBlocks`, since it needs the blocks' size

    const Row action = root.child("Action");
    m_appears = action.i32("enabled") == 1;
    m_step = action.f32("delay");
    m_lastPieceEffect = action.i32("act1");
    m_pieceEffect = action.i32("act2");
    m_fieldEffect = action.i32("buildingAct");
    m_statusEffect = action.i32("buildingAct1");
}

void PuzzleScene::readBlocks(const Row& blocks) {
    const AreaInfo& area = *GetMapLayer()->grid().GetAreaInfo(MainArea);
    const int side = std::max(blocks.i32("w"), 1);  // width of a block in cells
    m_blockSize = {float(side * area.CellWidth), float(side * area.CellHeight)};
    m_centre = blocks ? Point{blocks.f32("cx"), blocks.f32("cy")}
                      : Point{float(area.PositionX), float(area.PositionY)};
    const unsigned long rgb = std::strtoul(blocks.text("DisableColor"), nullptr, 0);
    m_disabled = {uint8_t(rgb >> 16), uint8_t(rgb >> 8), uint8_t(rgb)};
}

void PuzzleScene::readPieces(const Row& pieces) {
    m_texture = pieces.text("filename");
    m_pieceScale = pieces.has("Scale") ? pieces.f32("Scale") : 1;
    for (Row piece : pieces)
        m_regions[piece.i32("id")] = {{piece.f32("x"), piece.f32("y"), piece.f32("w"), piece.f32("h")},
                                      {piece.f32("ox"), piece.f32("oy") + m_blockSize.height / 2}};
    constexpr int capacity = 29;  // the batch can hold more pictures
    m_pieces = EffectSpriteBatchNode::create(m_texture, capacity);
    if (m_pieces) GetMapLayer()->AddAreaBase(m_pieces);
}

void PuzzleScene::ResetAll() {
    m_appearing.clear();
    ClearAllPath();
    m_standing.clear();
    m_clock = 0;
    if (m_pieces) m_pieces->removeChildren();
    IScene::ResetAll();
    if (m_pieces) GetMapLayer()->AddAreaBase(m_pieces);
}

// --- Blocks

Point PuzzleScene::GetCellPosition(int block) const {
    const Point offset = BlockSpiral::offsetOf(block);
    return m_centre + Point{offset.x * m_blockSize.width, offset.y * m_blockSize.height};
}

int PuzzleScene::GetCellIdByMapPosition(int x, int y, int area) const {
    if (!GetMapLayer()->grid().GetAreaInfo(area)) return -1;
    const Point offset = Point{float(x), float(y)} - m_centre;
    return BlockSpiral::blockAt(Point{offset.x / m_blockSize.width, offset.y / m_blockSize.height});
}

void PuzzleScene::MapTouched(int area, int x, int y, INode*) {
    const auto& listeners = SceneHub::get().fields;
    auto listener = listeners.find(E_Game_State(gameState()));
    if (listener != listeners.end()) listener->second(GetCellIdByMapPosition(x, y, area));
}

// --- Pieces of the ground

// Returns the pieces of a block in drawing order.
std::vector<int> PuzzleScene::piecesOf(int32_t packed) const {
    // Each piece has three digits. Once `packed` is 100 or less, it contains no more pieces.
    constexpr int32_t noPiece = 100, perPiece = 1000;
    std::vector<int> pieces;
    for (; packed > noPiece; packed /= perPiece)
        if (m_regions.contains(packed % perPiece)) pieces.insert(pieces.begin(), packed % perPiece);
    return pieces;
}

Sprite* PuzzleScene::pieceSprite(int piece) const {
    const Region& region = m_regions.at(piece);
    Sprite* sprite = EffectSprite::create(m_texture, region.cut);
    if (!sprite) return nullptr;
    sprite->setScale(m_pieceScale);
    sprite->setPosition(region.offset);
    return sprite;
}

void PuzzleScene::AddPuzzle(const Puzzle& puzzle) {
    if (!m_pieces) return;
    const Point at = GetCellPosition(puzzle.block);
    const NormalMap& map = *GetMapLayer();
    // Pieces that are lower on the screen are drawn over those above them. All pieces of a row have the same
    // `z`, since `at.y` is added, not `at.x`.
    const int z = int((float(map.GetMapHeight()) - at.y) * float(map.GetMapWidth()) + at.y);
    const std::vector<int> pieces = piecesOf(puzzle.pieces);
    for (int piece : pieces) {
        Sprite* sprite = pieceSprite(piece);
        if (!sprite) continue;
        sprite->setPosition(sprite->getPosition() + at - m_centre);
        if (puzzle.disabled) sprite->setColor(m_disabled);
        m_pieces->addChild(sprite, z, tagOf(puzzle.block, puzzle.disabled));
        appear(sprite, piece == pieces.back() ? m_lastPieceEffect : m_pieceEffect);
    }
    m_clock += m_step;
}

void PuzzleScene::AddPuzzle_Batch(const std::vector<Puzzle>& puzzles, const Done& done) {
    for (const Puzzle& puzzle : puzzles) AddPuzzle(puzzle);
    afterLast(done);
}

void PuzzleScene::RemovePuzzle(int block) {
    if (!m_pieces) return;
    for (bool disabled : {false, true})
        while (Node* piece = m_pieces->findChild(tagOf(block, disabled))) {
            stopAppearing(piece);
            piece->remove();
        }
}

void PuzzleScene::SetPuzzleStatus(int block, bool disabled) {
    if (!m_pieces) return;
    while (auto* piece = static_cast<Sprite*>(m_pieces->findChild(tagOf(block, !disabled)))) {
        piece->setColor(disabled ? m_disabled : Color3(255, 255, 255));
        piece->setTag(tagOf(block, disabled));
    }
}

Node* PuzzleScene::GetPuzzle(int32_t packed, int id, int status, int level) const {
    Node* all = Node::create();
    for (int piece : piecesOf(packed))
        if (Sprite* sprite = pieceSprite(piece)) all->addChild(sprite);
    if (status != 0 && m_regions.contains(WithStatus))
        if (Sprite* sprite = pieceSprite(WithStatus)) all->addChild(sprite);
    if (INode* node = NodeManager::GetInstance()->GetNode(id, level)) {
        node->PlayWithoutMap();
        node->Play(status);
        all->addChild(node);
    }
    return all;
}

// --- Nodes on the blocks

INode* PuzzleScene::AddBuilding(const Field& field, bool animate) {
    INode* node = NodeManager::GetInstance()->GetNode(field.node, field.level);
    if (node) AddBuilding(field, animate, node);
    return node;
}

void PuzzleScene::AddBuilding(const Field& field, bool animate, INode* node) {
    const NodeBaseInfo base = node->footprint();
    const bool overrides = field.appearsAs != -1;
    node->Play(overrides ? field.appearsAs : field.status);
    // A little further back than a hero on the same block, who is drawn over it.
    constexpr float behind = 1;
    node->setPosition(GetCellPosition(field.block) +
                      Point{float(base.offsetX), float(base.offsetY) + behind});
    GetMapLayer()->AddNode(node, field.record, field.layer);
    m_standing.push_back({field.block, node, field.level});
    if (!animate && !overrides) return;
    node->CustomAddNode(EffectQZNode::create(node), 0, EffectTag);
    if (m_appears) node->hidden = true;
    appear(node, effectOf(field.status));
    m_clock += m_step;
}

void PuzzleScene::AddBuilding_Batch(const std::vector<Field>& fields, const Done& done) {
    for (const Field& field : fields) AddBuilding(field, Animated);
    afterLast(done);
}

std::vector<PuzzleScene::Standing> PuzzleScene::standing(int block) const {
    std::vector<Standing> all;
    std::copy_if(m_standing.begin(), m_standing.end(), std::back_inserter(all),
                 [block](const Standing& field) { return field.block == block && field.node; });
    return all;
}

void PuzzleScene::changeStatus(INode* node, int status) {
    const bool isRole = node->nodeType() == NodeType::Role;
    if (!isRole && node->GetStatus() == status) return;
    effects().Stop(node);
    node->Play(status);
    if (Appearing* waiting = appearing(node))
        waiting->effect = effectOf(status);
    else if (isRole && !node->hidden)
        playEffect(node, effectOf(status));
}

void PuzzleScene::SetBuildingStatus(int block, int status) {
    for (const Standing& field : standing(block)) changeStatus(field.node, status);
}

void PuzzleScene::SetBuildingStatus(const NodeData* record, int status) {
    if (INode* node = NormalMap::GetNodeByData(record)) changeStatus(node, status);
}

void PuzzleScene::changeLevel(const Standing& old, int level) {
    INode* node = old.node;
    const Field field{.block = old.block,
                      .node = node->GetNodeId(),
                      .status = std::max(node->GetStatus(), 0),
                      .layer = node->layerKind,
                      .record = node->GetData(),
                      .level = level};
    remove(node);
    AddBuilding(field, AtOnce);
}

void PuzzleScene::SetBuildingLevel(int block, int level) {
    for (const Standing& field : standing(block)) changeLevel(field, level);
}

void PuzzleScene::SetBuildingLevel(const NodeData* record, int level) {
    const INode* node = NormalMap::GetNodeByData(record);
    const auto all = m_standing;  // a copy, since `changeLevel` changes the list
    for (const Standing& field : all)
        if (node && field.node.get() == node) changeLevel(field, level);
}

void PuzzleScene::remove(INode* node) {
    stopAppearing(node);
    std::erase_if(m_standing,
                  [node](const Standing& field) { return !field.node || field.node.get() == node; });
    GetMapLayer()->RemoveNode(node);
}

void PuzzleScene::RemoveBuilding(int block) {
    for (const Standing& field : standing(block)) remove(field.node);
}

void PuzzleScene::RemoveBuilding(const NodeData* record) {
    if (INode* node = NormalMap::GetNodeByData(record)) remove(node);
}

void PuzzleScene::PlayUpdateAction(int block) {
    if (gameState() == StateSandTable) celebrate(Celebration::Medium, GetCellPosition(block));
}

// --- Appearing one after the other

void PuzzleScene::appear(Node* node, int effect) {
    if (!m_appears) return;
    node->setVisible(false);
    m_appearing.push_back({node, m_clock, effect, {}});
}

PuzzleScene::Appearing* PuzzleScene::appearing(const Node* node) {
    auto found = std::find_if(m_appearing.begin(), m_appearing.end(),
                              [node](const Appearing& waiting) { return waiting.node.get() == node; });
    return found == m_appearing.end() ? nullptr : &*found;
}

void PuzzleScene::stopAppearing(const Node* node) {
    Appearing* waiting = appearing(node);
    if (!waiting) return;
    // If this node was the last of a batch, the batch's callback moves to the node before it.
    const Done done = waiting->done;
    const auto next = m_appearing.erase(m_appearing.begin() + (waiting - m_appearing.data()));
    if (!done) return;
    if (next == m_appearing.begin())
        done();
    else
        std::prev(next)->done = done;
}

void PuzzleScene::afterLast(const Done& done) {
    if (m_appearing.empty())
        done();
    else
        m_appearing.back().done = done;
}

void PuzzleScene::OnFrame(float dt) {
    IScene::OnFrame(dt);
    if (!m_appears) return;
    m_clock = std::max(m_clock - dt, 0.f);
    std::vector<Appearing> due;
    for (Appearing& waiting : m_appearing) waiting.wait -= dt;
    std::erase_if(m_appearing, [&due](const Appearing& waiting) {
        if (waiting.wait > 0) return false;
        due.push_back(waiting);
        return true;
    });
    for (const Appearing& now : due) {
        if (const Ptr<Node> node = now.node.get()) {
            if (auto* figure = dynamic_cast<INode*>(node.get())) figure->hidden = false;
            node->setVisible(true);
            playEffect(node, now.effect);
        }
        now.done();
    }
}

// --- Paths

int PuzzleScene::cellKey(Point cell) const {
    return int(cell.x) + int(cell.y) * GetMapLayer()->grid().GetAreaInfo(MainArea)->CellX;
}

void PuzzleScene::SetDrawPathStartCellId(int block) {
    m_path.push_back({PathEnds, {}});
    m_pathStart = block;
}

// Draws a dot on each cell of a straight line, except its first one.
void PuzzleScene::DrawPath(int block) {
    const MapGrid& grid = GetMapLayer()->grid();
    const Point from = GetCellPosition(m_pathStart), to = GetCellPosition(block);
    const Point first = grid.GetCellPosition(int(from.x), int(from.y)),
                last = grid.GetCellPosition(int(to.x), int(to.y));
    const bool isStraight = first.x == last.x || first.y == last.y;
    if (!isStraight) return;
    const int cells = int(std::abs(last.x - first.x) + std::abs(last.y - first.y));
    for (int i = 1; i <= cells; ++i) {
        const float part = float(i) / float(cells);
        const int cell = cellKey(first + (last - first) * part);
        std::erase_if(m_path, [&](const PathMark& old) {
            if (old.cell == cell) GetMapLayer()->RemoveNode(old.node);
            return old.cell == cell;
        });
        INode* dot = NodeManager::GetInstance()->GetNode(PathDot);
        dot->Play(0);
        dot->setPosition(from + (to - from) * part);
        GetMapLayer()->AddNode(dot);
        m_path.push_back({cell, dot});
    }
    m_path.push_back({PathEnds, {}});
    m_pathStart = block;
}

void PuzzleScene::ClearPath(int column, int row) {
    const int cell = cellKey({float(column), float(row)});
    auto at = std::find_if(m_path.rbegin(), m_path.rend(),
                           [cell](const PathMark& mark) { return mark.cell == cell; });
    if (at == m_path.rend()) return;
    // Removes this mark, and all marks of its line that are before it.
    auto end = at.base(), begin = std::prev(end);
    while (begin != m_path.begin() && begin->cell != PathEnds) --begin;
    for (auto mark = begin; mark != end; ++mark) GetMapLayer()->RemoveNode(mark->node);
    m_path.erase(begin, end);
}

void PuzzleScene::ClearAllPath() {
    for (const PathMark& mark : std::exchange(m_path, {})) GetMapLayer()->RemoveNode(mark.node);
}

// --- The uncharted lands

void MazeScene::SetMap(Ptr<NormalMap> ground) {
    PuzzleScene::SetMap(std::move(ground));
    const NormalMap& map = *GetMapLayer();
    const Size window = Director::winSize();
    GetMapLayer()->SetZoomScale(
        std::max(window.width / float(map.GetMapWidth()), window.height / float(map.GetMapHeight())), 0);
    GetMapLayer()->CameraMoveTo(map.GetMapWidth() / 2, map.GetMapHeight() / 2, 0);
}
