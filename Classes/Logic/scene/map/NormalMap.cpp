#include "Classes/Logic/scene/map/NormalMap.h"

#include "Classes/Data/Row.h"
#include "Classes/Logic/scene/map/AreaBase.h"
#include "Classes/Logic/scene/map/IScrollView.h"
#include "Classes/Logic/scene/map/MapGround.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"
#include "engine/base/Log.h"
#include "engine/scene/Director.h"

using namespace engine;

namespace {
constexpr int PlatesZ = -2, AreaBaseZ = -1;  // over the ground
}

NormalMap::NormalMap() {
    auto scroll = Ptr<IScrollView>::adopt(new IScrollView(Director::winSize()));
    m_scroll = scroll.get();
    addChild(m_scroll);
    m_background = Node::create();
    m_scroll->getContainer()->addChild(m_background);
    m_ground = std::make_unique<MapGround>(*m_background);
    m_nodes = Node::create();
    m_scroll->getContainer()->addChild(m_nodes);
    m_lowShadows = autoreleased(new ShadowBase);
    m_background->addChild(m_lowShadows);
    m_highShadows = autoreleased(new ShadowBase);
    m_nodes->addChild(m_highShadows);
    m_scroll->setDelegate(this);
    setTouchEnabled(true);
    schedule(bind(this, &NormalMap::repositionSprite));
}

NormalMap::~NormalMap() {
    NormalMap::ClearNode();
    m_ground->clear();
}

// --- The ground

static MapGrid readGrid(const Row& areas, int map) {
    MapGrid grid;
    for (Row row : areas) {
        AreaInfo area;
        row.read({{"Id", &area.Id},
                  {"MapBaseType", &area.MapBaseType},
                  {"MapBaseScale", &area.MapBaseScale},
                  {"CellX", &area.CellX},
                  {"CellY", &area.CellY},
                  {"CellWidth", &area.CellWidth},
                  {"CellHeight", &area.CellHeight},
                  {"PositionX", &area.PositionX},
                  {"PositionY", &area.PositionY}});
        if (!grid.addArea(area)) log("map %d: area %d has no cells", map, area.Id);
    }
    return grid;
}

// Sets how far fingers may zoom. The limits in the file are for a window whose width is `SceneWidth`. In a
// wider window, maps of tiles have smaller limits, and others larger ones. It has to stay so, as all devices
// do the same.
static void limitZoom(IScrollView& scroll, const Row& image, MapKind kind) {
    const float wider = Director::winSize().width / float(image.i32("SceneWidth")),
                factor = kind == MapKind::Tiles ? 1 / wider : wider;
    scroll.setZoomLimit(image.f32("MaxZoom") * factor);
    scroll.setMaxScale(image.f32("MaxScale") * factor);
}

// Sets the smallest zoom, at which the map still covers the window.
static void fitWindow(IScrollView& scroll, Size map) {
    const Size window = Director::winSize();
    scroll.setContentSize(map);
    if (map.width > 0 && map.height > 0)
        scroll.setMinScale(std::max(window.width / map.width, window.height / map.height));
    // Moves the present view into the new limits.
    scroll.setZoomScale(scroll.getZoomScale());
    scroll.setContentOffset(scroll.getContentOffset());
}

static Size sizeOf(const Row& image) { return {float(image.i32("MapWidth")), float(image.i32("MapHeigth"))}; }
static bool isMeasured(const Row& image) {
    const Size size = sizeOf(image);
    return size.width > 0 && size.height > 0 && image.i32("SceneWidth") > 0;
}

bool NormalMap::SetMap(const MapInfo& map, const DataFile* description, GroundLoading loading) {
    const Row root(description);
    const Row images = root.child("Images");
    MapGrid grid = readGrid(root.child("Areas"), map.id);
    if (!grid.GetAreaInfo(MainArea) || (map.kind != MapKind::Images && !isMeasured(images.child()))) {
        log("map %d: the description lacks area 0 or a size", map.id);
        return false;
    }
    m_map = map;
    m_grid = std::move(grid);
    clearGround();
    if (map.kind == MapKind::Images)
        m_size = m_ground->showImages(images);
    else
        planGround(images.child(), root.child("Others"));
    if (loading == GroundLoading::AtOnce) LoadMap(GetMapCount());
    coverWindow(images);
    m_nodes->reorder(m_highShadows, topOrder());
    fitWindow(*m_scroll, m_size);
    return true;
}

// Removes everything from the ground except the shadows.
void NormalMap::clearGround() {
    RemoveAreaBase();
    const Ptr<Node> shadows(m_lowShadows);
    shadows->remove(false);
    m_ground->clear();
    m_background->addChild(shadows);
    m_plates.clear();
    m_heldTouch = {};
}

// Lists the pictures of the ground, which `LoadMap` makes.
void NormalMap::planGround(const Row& image, const Row& others) {
    const bool hasTiles = m_map.kind == MapKind::Tiles;
    m_size = sizeOf(image);
    limitZoom(*m_scroll, image, m_map.kind);
    m_heldTouch = {.live = image.f32("ContinueTouchLive"),
                   .interval = image.f32("ContinueTouchInterval"),
                   .untilTwiceAsFast = hasTiles ? 0 : image.f32("DoubleTouchInterval")};
    if (hasTiles)
        m_ground->planTiles(image, others, *m_grid.GetAreaInfo(MainArea));
    else
        m_ground->planBlocks(image, m_size.height);
}

// Adds pictures in front of and behind the map, which don't scroll.
void NormalMap::coverWindow(const Row& images) {
    constexpr int inFront = 1, behind = -1;
    constexpr bool keepsShape = true;
    for (Node* old : m_covers) old->remove();
    m_covers.clear();
    if (int mask = images.i32("MengBanId"); mask > 0)
        cover(formatText("map/MengBan%d.png.pvr.ccz", mask), inFront, !keepsShape);
    if (images.has("background")) cover(images.text("background"), behind, keepsShape);
}

// Adds a picture that fills the window.
void NormalMap::cover(const std::string& file, int z, bool keepsShape) {
    Sprite* picture = Sprite::create(file);
    const Size size = picture->getContentSize(), window = Director::winSize();
    if (size.width <= 0 || size.height <= 0) return;
    const float x = window.width / size.width, y = window.height / size.height;
    picture->setAnchor({0, 0});
    if (keepsShape)
        picture->setScale(std::max(x, y));
    else
        picture->setScale(x, y);
    addChild(picture, z);
    m_covers.emplace_back(picture);
}

int NormalMap::GetMapCount() const { return m_ground->count(); }
int NormalMap::LoadMap(int count) { return m_ground->load(count, GetViewRect()); }
void NormalMap::MapOptimize() { m_ground->hideBeyond(GetViewRect()); }

void NormalMap::SetGroundLight(Color3 light, float seconds) {
    std::vector<Sprite*> pictures = m_ground->blocks();
    for (const auto& [area, plates] : m_plates)
        for (Node* plate : plates->children()) pictures.push_back(static_cast<Sprite*>(plate));
    for (Sprite* picture : pictures) {
        picture->stopActions();
        if (seconds > 0)
            picture->run(TintTo::create(seconds, light));
        else
            picture->setColor(light);
    }
}

Node* NormalMap::GetContentNode() const { return m_scroll->getContainer(); }

AreaBase* NormalMap::ShowArea(int area) {
    const AreaInfo* info = m_grid.GetAreaInfo(area);
    if (!info) return nullptr;
    AreaBase*& plates = m_plates[area];
    if (!plates) {
        plates = autoreleased(new AreaBase(m_grid, *info));
        m_background->addChild(plates, PlatesZ);
    }
    return plates;
}

void NormalMap::AddAreaBase(Node* node) {
    if (node == m_areaBase) return;
    RemoveAreaBase();
    const AreaInfo* area = m_grid.GetAreaInfo(MainArea);
    if (!area) return;
    m_areaBase = Ptr<Node>(node);
    node->setPosition(area->PositionX, area->PositionY);
    m_background->addChild(node, AreaBaseZ);
}

void NormalMap::RemoveAreaBase() {
    if (m_areaBase) m_areaBase->remove();
    m_areaBase = nullptr;
}

// --- Camera

void NormalMap::SetZoomScale(float scale, float seconds) {
    m_scroll->moveZoomScale(std::min(scale, m_scroll->getZoomLimit()), seconds);
}

float NormalMap::zoomToWindows(float windows) const {
    // On long phones the zoom is computed as for a shorter screen, so that the whole height of a town is
    // visible.
    constexpr float usualShape = 5 / 3.f;
    const Size window = Director::winSize();
    const float width = std::min(window.width, usualShape * window.height);
    return std::min(width * windows / float(GetMapWidth()), m_scroll->getZoomLimit());
}

float NormalMap::GetZoomScale() const { return m_scroll->getZoomScale(); }

void NormalMap::CameraMoveTo(int x, int y, float seconds) { m_scroll->lookAt({float(x), float(y)}, seconds); }

void NormalMap::lookAt(Point middle, float zoom, float seconds) { m_scroll->lookAt(middle, zoom, seconds); }

// Returns the middle of a view along one axis: the position nearest to `wanted` at which the view shows
// little fog. `map`, `fog`, `view` and `hidden` are lengths: of the map, of its fog on one side, of the view,
// and of the hidden part at the view's lower end.
static float nearestMiddle(float wanted, float map, float fog, float view, float hidden) {
    constexpr float mostFog = 0.1f;  // how much of the view may show fog on one side
    // The shortest distance between the middle of the visible part and the edge of the map.
    const float least = fog + (view - hidden) * (0.5f - mostFog);
    const float first = std::max(least - hidden / 2, view / 2),
                last = std::min(map - least - hidden / 2, map - view / 2);
    return first < last ? std::clamp(wanted, first, last) : (first + last) / 2;
}

Point NormalMap::onLand(Point middle, Size view, float hidden) const {
    constexpr Size fog{0.06f, 0.1f};  // width of the fog on each side, as a part of the map's size
    return {nearestMiddle(middle.x, m_size.width, m_size.width * fog.width, view.width, 0),
            nearestMiddle(middle.y, m_size.height, m_size.height * fog.height, view.height, hidden)};
}

Rect NormalMap::GetViewRect() const {
    return {ScenePointToMapPoint({0, 0}), Director::winSize() * (1 / GetZoomScale())};
}

Point NormalMap::ScenePointToMapPoint(Point window) const { return m_scroll->GetTouchePoint(window); }
Point NormalMap::MapPointToScenePoint(Point map) const { return m_scroll->GetScenePoint(map); }
Point NormalMap::GetScenePoint(int column, int row) const {
    return MapPointToScenePoint(m_grid.GetMapPositionByCell(MainArea, column, row, CellPoint::Centre));
}

void NormalMap::SetOffsetStatus(bool locked) {
    if (m_locked && !locked) m_scroll->SotpScroll();
    m_locked = locked;
    m_lockedOffset = m_scroll->getContentOffset();
    m_lockedZoom = GetZoomScale();
    m_scroll->MultiTouchEnable(!locked);
}

void NormalMap::scrollViewDidScroll(ScrollView*) {
    if (m_locked && m_scroll->getContentOffset() != m_lockedOffset)
        m_scroll->setContentOffset(m_lockedOffset);
    else
        MapOptimize();
}

void NormalMap::scrollViewDidZoom(ScrollView*) {
    if (m_locked && GetZoomScale() != m_lockedZoom)
        m_scroll->setZoomScale(m_lockedZoom);
    else
        MapOptimize();
}

// --- Events

void NormalMap::onEnter() {
    Layer::onEnter();
    m_entered(this);
}

void NormalMap::onExit() {
    m_exited(this);
    Layer::onExit();
}

void NormalMap::didAccelerate(float x, float y) { m_accelerate(x, y); }
