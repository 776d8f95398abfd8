#include "Classes/UI/Interlude/InterludeCloudFrame.h"

#include <utility>

#include "Classes/Platform/base/Interlude.h"
#include "Classes/UI/Base/Layers.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"

using namespace engine;

namespace {

constexpr int AboveOtherScreens = 5;
constexpr const char* CloudPicture = "ui/res/interlude/cloud2.png";
constexpr float FadeSeconds = 0.4f;
constexpr uint8_t Thin = 60, Opaque = 255;  // opacity

// Where a group of clouds starts outside the picture: `width` and `height` are shares of the screen, `x` and
// `y` are added in layout units. The layout's `canvas` has the place to which the group moves.
struct Place {
    const char* canvas;
    float width, height, x, y;
    float seconds = 0.4f;
    uint8_t begins = 0;  // opacity of its clouds at the start
};
// No group takes longer than this one: when it has arrived or left, all groups have.
constexpr size_t LastGroup = 0;
constexpr Place places[] = {
    {"LeftBottomSmall", 0, 0, -400, -400},
    {"RightTopSmall", 1, 0, 0, 600},
    {"Bottom", 0, 0, -1200, -300},
    {"Left", 0, 0, -330, -400},
    {"Top", 0, 1, 300, -158},
    {"Right", 1, 0, 0, 300},
    {"RightTopBig", 1, 1, -200, -200, 0.35f, Thin},
    {"LeftBottomBig", 0, 0, -560, -560, 0.35f, Thin},
};

void fade(const std::vector<Ptr<Sprite>>& clouds, uint8_t from, uint8_t to) {
    for (Sprite* cloud : clouds) {
        cloud->setOpacity(from);
        cloud->run(FadeTo::create(FadeSeconds, to));
    }
}

}  // namespace

void InterludeCloudFrame::_initUI() {
    BaseFrame::_initUI();
    static_assert(std::size(places) == Groups);
    if (!m_pFrame) return;
    m_pFrame->ZOrder(AboveOtherScreens);
    m_pFrame->SetEvtPriority(AboveScreens);
    // Takes all touches, so that the map gets none.
    D_Canvas* all = nullptr;
    find(all, "FrameCanvas");
    all->SetTouchEnable(true);
    all->SetZoomEnable(false);

    const auto width = float(m_pFrame->Width()), height = float(m_pFrame->Height());
    for (size_t i = 0; i < Groups; ++i) {
        const Place& place = places[i];
        Group& group = m_groups[i];
        D_Canvas* canvas = nullptr;
        find(canvas, place.canvas);
        group.inside = canvas->getPosition();
        group.outside = {width * place.width + uiScaled(place.x), height * place.height + uiScaled(place.y)};
        group.node = autoreleased(new Node);
        m_pFrame->GetRoot()->addChild(group.node);
        // The layout only gives the clouds' positions and sizes.
        for (Node* child : canvas->children()) {
            Sprite* cloud = Sprite::create(CloudPicture);
            const Size picture = cloud->getContentSize(), size = child->getContentSize();
            cloud->setAnchor({0, 0});
            cloud->setPosition(child->getPosition().x, child->getPosition().y);
            if (picture.width > 0) cloud->setScale(size.width / picture.width, size.height / picture.height);
            group.node->addChild(cloud);
            group.clouds.emplace_back(cloud);
        }
        canvas->setVisible(false);
    }
}

void InterludeCloudFrame::_initData() {
    m_closing = m_opening = m_openRequested = false;
    _playStart();
}

void Clouds::close(std::function<void()> covered) {
    InterludeCloudFrame* clouds = InterludeCloudFrame::Instance();
    clouds->PlayStart(engine::bind(clouds, std::move(covered)));
}
bool Clouds::areClosing() { return InterludeCloudFrame::Instance()->IsPlayingStart(); }
void Clouds::open() { InterludeCloudFrame::Instance()->PlayEnd(); }

void InterludeCloudFrame::PlayStart(const Callback<void()>& covered) {
    if (IsShow()) return;
    m_covered = covered;
    Show();
}

void InterludeCloudFrame::stopClouds() {
    for (Group& group : m_groups) {
        if (group.node) group.node->stopActions();
        for (Sprite* cloud : group.clouds) cloud->stopActions();
    }
}

void InterludeCloudFrame::_playStart() {
    if (std::exchange(m_closing, true)) return;
    stopClouds();
    for (size_t i = 0; i < Groups && m_groups[i].node; ++i) {
        Group& group = m_groups[i];
        group.node->setPosition(group.outside.x, group.outside.y);
        FiniteAction* arrive = SineOut::create(MoveTo::create(places[i].seconds, group.inside));
        if (i == LastGroup)
            arrive =
                Sequence::create(arrive, Call::create(bind(this, &InterludeCloudFrame::_playStartCallback)));
        group.node->run(arrive);
        fade(group.clouds, places[i].begins, Opaque);
    }
}

void InterludeCloudFrame::_playStartCallback() {
    m_closing = false;
    const Callback<void()> covered = std::exchange(m_covered, nullptr);
    covered();
    if (std::exchange(m_openRequested, false)) PlayEnd();
}

void InterludeCloudFrame::PlayEnd() {
    if (!IsShow()) return;
    if (m_closing) {
        m_openRequested = true;
        return;
    }
    if (std::exchange(m_opening, true)) return;
    stopClouds();
    for (size_t i = 0; i < Groups && m_groups[i].node; ++i) {
        Group& group = m_groups[i];
        group.node->setPosition(group.inside.x, group.inside.y);
        FiniteAction* leave = SineIn::create(MoveTo::create(places[i].seconds, group.outside));
        if (i == LastGroup)
            leave = Sequence::create(leave, Call::create(bind(this, &InterludeCloudFrame::_playEndCallback)));
        group.node->run(leave);
        fade(group.clouds, Opaque, Thin);
    }
}

void InterludeCloudFrame::_playEndCallback() {
    m_opening = false;
    Close();
}

void InterludeCloudFrame::Close(bool animated) {
    if (!IsShow()) return;
    stopClouds();
    m_closing = m_opening = m_openRequested = false;
    m_covered = nullptr;
    BaseFrame::Close(animated);
}
