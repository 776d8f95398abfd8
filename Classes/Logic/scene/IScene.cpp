#include "Classes/Logic/scene/IScene.h"

#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "engine/scene/Director.h"

using namespace engine;

IScene::~IScene() {
    if (m_map) m_map->ClearNode();
}

void IScene::OnFrame(float dt) { m_step(dt); }

void IScene::SetMap(Ptr<NormalMap> map) {
    m_map = std::move(map);
    m_map->SetTouchEvent(bind(this, &IScene::MapTouched));
    m_map->SetEnterFrameEvent(bind(this, &IScene::OnFrame));
}

void IScene::ResetAll() {
    ActionPlayer::GetInstance()->ClearActionList();
    if (m_map) m_map->ClearNode();
}

void IScene::SetNodePosiont(INode* node, float x, float y, int facing) {
    ActionPlayer::GetInstance()->SetNodePosiont(node, x, y, facing);
}

void IScene::showMiddle(float windows) {
    m_firstZoom = m_map->zoomToWindows(windows);
    m_map->lookAt(Point{float(m_map->GetMapWidth()), float(m_map->GetMapHeight())} * 0.5f, m_firstZoom, 0);
}

float IScene::relativeZoom() const {
    return m_map && m_firstZoom > 0 ? m_map->GetZoomScale() / m_firstZoom : 1;
}

void IScene::showWhole() {
    const Size window = Director::winSize();
    m_map->SetZoomScale(
        std::min(window.width / float(m_map->GetMapWidth()), window.height / float(m_map->GetMapHeight())),
        0);
    // The upper part is covered by the clock and its button, so that the middle of the map is shown a little
    // lower.
    constexpr float lower = 0.07f;
    const float covered = lower * window.height / m_map->GetZoomScale();
    m_map->CameraMoveTo(m_map->GetMapWidth() / 2, m_map->GetMapHeight() / 2 + int(covered), 0);
}

void IScene::setShown(INode* node, bool shown) {
    node->hidden = !shown;
    node->setVisible(shown);
}

INode* IScene::celebrate(Celebration size, Point at, int layer) {
    constexpr int celebration = 20157;
    return m_map->PlayOnce(celebration, int(size), at, layer);
}
