#include "Classes/UI/Guide/PlayerGuide.h"

#include <algorithm>
#include <utility>

#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/scene/UIEffectPlayer.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"
#include "engine/scene/Director.h"

using namespace engine;

namespace {

constexpr int OverlayZ = 998, TouchZ = 999;      // above the screens, which are at 990
constexpr int OverlayPriority = -201;            // priority for touches; see `GuideTouchPriority`
constexpr bool Swallows = true;                  // a touch that is taken doesn't reach the controls below
constexpr float Dimming = 0.3f;                  // opacity of the black over the screen
constexpr float LoadingFadeSeconds = 0.3f;       // how long a loading screen fades out
constexpr int CirclePulse = 5, SquarePulse = 6;  // effects
constexpr int InStep = 7;  // status of the effect that goes on pulsing after its focus has moved
constexpr float SkipWidth = 106, SkipHeight = 50, SkipMargin = 40, SkipFont = 24;
constexpr uint32_t TextSkip = 20;

// Creates a shape that makes the dimming transparent where it is drawn.
Ptr<Sprite> makeFocus(const char* picture) {
    Sprite* focus = Sprite::create(picture);
    focus->setBlend(Blend::Zero, Blend::OneMinusSourceAlpha);
    if (focus->getTexture()) focus->getTexture()->setNearest(true);
    return focus;
}

}  // namespace

PlayerGuide* PlayerGuide::Instance() {
    static Ptr<PlayerGuide> guide = Ptr<PlayerGuide>::adopt(new PlayerGuide);
    return guide;
}

void PlayerGuide::Init(Node* scene) {
    if (!scene) return;
    PlayerGuide& guide = *Instance();
    guide.m_overlayLayer = Layer::create();
    scene->addChild(guide.m_overlayLayer, OverlayZ);
    guide.m_touchLayer = Layer::create();
    guide.m_touchLayer->addChild(GuideTouchNode::Instance());
    scene->addChild(guide.m_touchLayer, TouchZ);
    GameLogic::onSwitch([](const GameStateInfo&, const GameStateInfo& to) {
        if (to.state == StateLogin) Instance()->hideDimming();
    });
}

void PlayerGuide::init() {
    if (m_dimmer) return;
    const Size window = Director::winSize();
    m_dimmer = RenderTexture::create(int(window.width), int(window.height));
    m_dimmer->setPosition(window.width / 2, window.height / 2);
    m_dimmer->setBlend(Blend::SourceAlpha, Blend::OneMinusSourceAlpha);
    m_circle = makeFocus("ui/res/guide/focus_circle.png");
    m_square = makeFocus("ui/res/guide/focus_square.png");
    m_focus = m_square;
    makeSkipButton();
}

void PlayerGuide::makeSkipButton() {
    const float width = uiScaled(SkipWidth), height = uiScaled(SkipHeight), margin = uiScaled(SkipMargin);
    m_skip = makeControl<D_Canvas>(width, height);
    auto* image = makeControl<D_Image>(width, height);
    image->SetImage("ui/res/button/btn_168_66.png");
    image->SetTouchEnable(true);
    image->AppendEvent(EvtClick, bind(this, [this](D_Control* button) { _btnSkipClick(button); }));
    m_skip->Append(image, "ImgSkip");
    auto* label = makeControl<D_Label>(width, height);
    label->SetBmpFont("font_1.fnt");
    label->SetFontSize(g_FontFixed + SkipFont);
    label->SetColor({255, 255, 255});
    m_skip->Append(label, "LabelSkip");
    m_skipLabel = label;
    const Size window = Director::winSize();
    m_skip->setPosition(window.width - width - margin, window.height - height - margin);
    addChild(m_skip, 1);
}

void PlayerGuide::SetVisible(bool shown, bool skip) {
    m_pulse.stop();
    if (shown == m_shown || !m_overlayLayer) return;
    init();
    m_shown = shown;
    m_skip->setVisible(skip);
    if (shown) {
        addChild(m_dimmer);
        // Fades in over a loading screen that fades out, since that would get dark in one frame.
        const bool isLoading = Screens::isShown("InterludeFrame");
        m_dimmer->stopActions();
        m_dimmer->setOpacity(isLoading ? 0 : 255);
        if (isLoading) m_dimmer->run(FadeIn::create(LoadingFadeSeconds));
        m_overlayLayer->addChild(this);
        if (m_skipLabel) m_skipLabel->SetTextId(TextSkip);
    } else {
        onSetSpriteAndPosition(0, 0, {}, false);
        m_dimmer->remove();
        remove();
    }
}

bool PlayerGuide::isQuestionOpen() { return Screens::isShown("AlertFrame") || Screens::isShown("ExitFrame"); }

void PlayerGuide::showLayers(bool shown) {
    for (Layer* layer : {m_overlayLayer.get(), m_touchLayer.get()})
        if (layer) layer->setVisible(shown);
}

void PlayerGuide::focusOn(float width, float height, Point at, bool circle, Point anchor, float part) {
    init();
    const bool moves = m_pulse.isPlaying();  // whether the bright part moves here from an earlier place
    m_pulse.stop();
    m_focusSize = {width, height};
    m_focus = circle ? m_circle : m_square;
    if (!hasFocus()) return m_dimmer->clear(0, 0, 0, 0);

    const Size picture = m_focus->getContentSize();
    float x = part * width / std::max(picture.width, 1.f), y = part * height / std::max(picture.height, 1.f);
    if (circle) x = y = std::min(x, y);  // a circle stays round
    m_focus->setAnchor(anchor);
    m_focus->setScale(x, y);
    m_focus->setPosition(at);
    m_pulse.add(circle ? CirclePulse : SquarePulse, m_focus,
                EffectOptions{.holder = this, .status = moves ? InStep : 0});
    m_dimmer->clear(0, 0, 0, m_dims ? Dimming : 0);
    m_dimmer->draw(m_focus);
}

void PlayerGuide::onSetSpriteAndPositionEx(float width, float height, Point corner, bool circle) {
    constexpr Point bottomLeft{0, 0};
    focusOn(width, height, corner, circle, bottomLeft, 1);
}

void PlayerGuide::onSetSpriteAndPosition(float width, float height, Point middle, bool circle) {
    constexpr Point centre{0.5f, 0.5f};
    constexpr float aLittleSmaller = 0.9f;
    focusOn(width, height, middle, circle, centre, aLittleSmaller);
}

// Hides the dimming; the guide itself goes on.
void PlayerGuide::_btnSkipClick(D_Control*) {
    if (Screens::isShown("GuideFrameCartoon")) return;
    guide::lockHomeMap(false);
    hideDimming();
}

// Only called while no guide's screen takes the touch.
bool PlayerGuide::touchBegan(Touch* touch) {
    if (isQuestionOpen()) return false;
    const Point at = touch->getLocation();
    if (m_skip->isVisible() && m_skip->boundingBox().contains(at)) {
        _btnSkipClick(nullptr);
        return true;
    }
    return hasFocus() && !m_focus->boundingBox().contains(at);
}

void PlayerGuide::onEnter() {
    TouchDispatcher::add(this, OverlayPriority, Swallows);
    Sprite::onEnter();
}

void PlayerGuide::onExit() {
    TouchDispatcher::remove(this);
    Sprite::onExit();
}

GuideTouchNode* GuideTouchNode::Instance() {
    static Ptr<GuideTouchNode> node = Ptr<GuideTouchNode>::adopt(new GuideTouchNode);
    return node;
}

void GuideTouchNode::SetTouchEvt(BaseFrame* frame, Handler handler) {
    m_frame = frame;
    m_handler = std::move(handler);
}

bool GuideTouchNode::touchBegan(Touch* touch) {
    if (!m_frame || !m_frame->IsShow()) return false;
    m_handler(touch);
    return true;
}

void GuideTouchNode::onEnter() {
    TouchDispatcher::add(this, GuideTouchPriority, Swallows);
    Node::onEnter();
}

void GuideTouchNode::onExit() {
    TouchDispatcher::remove(this);
    Node::onExit();
}
