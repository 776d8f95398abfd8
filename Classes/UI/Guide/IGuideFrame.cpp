#include "Classes/UI/Guide/IGuideFrame.h"

#include <algorithm>
#include <cmath>

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guide/GuideTiming.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Object/GameState.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Guide/FreeSpace.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/Guide/PlayerGuide.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"
#include "engine/base/Log.h"
#include "engine/scene/Director.h"

using namespace engine;

namespace {

constexpr int Hand = 20103;  // id of the pointing hand's figure
constexpr float FadeSeconds = 0.4f;
constexpr float ReadingSeconds = 1.1f;  // how long a new text can't be tapped away
constexpr float TargetSeconds = 2;      // how long a step waits for its target
// How long the screen stays dimmed after `GuideTurn::leave()`. The next step is mostly shown sooner, and the
// screen would flash between the two.
constexpr float DimmedSeconds = 0.3f;

// The target takes touches as if it were larger by this part of its size. A spot is also lit up as if it were
// larger.
constexpr float TouchMargin = 0.2f, SpotMargin = 0.5f;
// The distances of a text's panel: from the side of the window, from its lower edge, and from the target, if
// the panel is above or below it.
constexpr float SideDistance = 150, MainHeight = 100, AboveTarget = 40, BelowTarget = 20;

constexpr const char *Bubble = "ContentCanvs.FrameBkg", *Words = "ContentCanvs.TxtLabel",
                     *Portrait = "NpcImg";  // the parts of each panel

// The position of a target in the window. A target with its anchor in the corner is a spot: a figure on a
// map, not a box.
struct Place {
    explicit Place(const Node& target) {
        const Point anchor = target.getAnchor();
        isSpot = anchor.x == 0 && anchor.y == 0;
        const Size own = target.getContentSize();
        const Point low = target.toWorld(Point{}), high = target.toWorld(Point{own.width, own.height});
        size = {std::abs(high.x - low.x), std::abs(high.y - low.y)};  // maps are zoomed
        middle = isSpot ? low : (low + high) * 0.5f;
    }
    Rect grown(float part) const {
        const float width = size.width * (1 + part), height = size.height * (1 + part);
        return {middle.x - width / 2, middle.y - height / 2, width, height};
    }
    Rect bright() const { return grown(isSpot ? SpotMargin : 0); }
    Rect touchable() const { return grown(isSpot ? SpotMargin : TouchMargin); }
    bool isSpot;
    Point middle;
    Size size;
};

// Whether the target is part of the scene, and neither it nor a parent is hidden.
bool isSeen(const Node& target) {
    const Node* top = &target;
    for (const Node* node = top; node; top = node, node = node->getParent())
        if (!node->isVisible()) return false;
    return top == Director::scene();
}

// Dims the screen, except this part of it.
void lightUp(Rect bright, bool isCircle) {
    PlayerGuide& guide = *PlayerGuide::Instance();
    guide.showDimming();
    guide.onSetSpriteAndPositionEx(bright.size.width, bright.size.height, bright.origin, isCircle);
}

const char* _getNpcImgRes(GUIDE_NPC_TYPE npc) {
    return npc == GuideNpcMayor ? "icon/fate/521.png" : "icon/fate/1081.png";
}

}  // namespace

IGuideFrame::IGuideFrame(Guide guide, std::vector<GuideStep> steps, std::string layout)
    : BaseFrame(std::move(layout)), m_guide(guide), m_steps(std::move(steps)) {}

IGuideFrame* Guides::get(Guide guide) { return dynamic_cast<IGuideFrame*>(Screens::get(screenName(guide))); }
GuidePlay* Guides::find(Guide guide) { return get(guide); }

// --- Begin and end

bool IGuideFrame::CheckBegin() {
    switch (begins()) {
        case GuideBegin::Now: Show(); return true;
        case GuideBegin::Learned: StepManager::Instance()->FinishGuide(m_guide); return false;
        case GuideBegin::Later: break;
    }
    return false;
}

void IGuideFrame::Show() {
    // An offered guide begins over the open window. For any other guide, the window is closed.
    FrameManager& frames = *FrameManager::Instance();
    if (!StepManager::Instance()->isOffered() && frames.IsShowPop())
        if (BaseFrame* window = frames.GetCurPopFrame(); window && window != this) window->Close();
    BaseFrame::Show();
}

void IGuideFrame::_initUI() {
    BaseFrame::_initUI();
    if (m_pFrame && PlayerGuide::Instance()->touchLayer())
        m_pFrame->SetLayer(PlayerGuide::Instance()->touchLayer());
    find(m_background, "CanvasBkg");
    find(m_main, "CanvasStep_Main");
    find(m_left, "CanvasStep_Sub_L");
    find(m_right, "CanvasStep_Sub_R");
}

void IGuideFrame::_initData() {
    constexpr bool swallows = true;
    TouchDispatcher::add(this, GuideTouchPriority, swallows);
    GuideTouchNode::Instance()->setContentSize(Director::winSize());
    Scheduler::scheduleUpdate(this);
    m_step = 0;
    _closeAll();
    guide::lockHomeMap(true);
    StepManager::Instance()->began(this);
    m_waitingTaps = 0;
    start();
}

// Closes the guide's screen. Called however the guide ends.
void IGuideFrame::leave() {
    _closeAll();
    TouchDispatcher::remove(this);
    GuideTouchNode::Instance()->setContentSize({});
    Scheduler::unscheduleUpdate(this);
    BaseFrame::Close();
    PlayerGuide::Instance()->showLayers(true);
    guide::lockHomeMap(false);
    tidyUp();
    if (m_guide == Guide::None) return;
    guide::returnCamera();
    StepManager::Instance()->rest();
}

void IGuideFrame::Close(bool) {
    if (!IsShow()) return;
    // If the game closes all screens, the player hasn't seen the end of the guide.
    if (FrameManager::Instance()->IsClosingAll()) {
        StepManager::Instance()->ended(this);
        return Pause();
    }
    leave();
    if (m_guide == Guide::None) return StepManager::Instance()->ended(this);
    if (isLearned())
        StepManager::Instance()->FinishGuide(m_guide);
    else
        StepManager::Instance()->gaveUp(this);
}

void IGuideFrame::Pause() {
    leave();
    m_step = 0;
}

// --- Steps

void IGuideFrame::_doStep() {
    if (m_step < 0 || m_step >= int(m_steps.size())) return Close();
    const int number = m_step;
    const GuideStep& step = m_steps[number];
    if (step.when && !step.when()) return wait();
    if (step.act) {
        const GuideTurn turn = step.act();
        // The action may have ended the guide, or moved it to another step.
        if (!IsShow() || m_step != number) return;
        switch (turn.kind) {
            case GuideTurn::Show: break;
            case GuideTurn::Leave: hideStep(); [[fallthrough]];
            case GuideTurn::Stay: return wait();
            case GuideTurn::End: return Close();
            case GuideTurn::Jump: m_step = indexOf(turn.name); return _doStep();
        }
    }
    ++m_step;
    m_waitingTaps = 0;
    if (!step.later) return show(step);
    _closeAll();
    m_pauseSeconds = step.later;
    lockTouch(m_pauseSeconds);
}

// Keeps the step, so that the next touch tries it again. After `patience` touches the guide gives up, unless
// the server is silent: then the player couldn't go on without the guide either.
void IGuideFrame::wait() {
    constexpr int patience = 5;
    lockTouch(ReadingSeconds);
    if (m_waitingTaps == 0) Stage::Instance()->requestKeepAlive();
    if (++m_waitingTaps <= patience || Stage::Instance()->isServerSilent()) return;
    Pause();
    StepManager::Instance()->gaveUp(this);
}

void IGuideFrame::CheckStep() {
    if (!IsShow() || m_step >= int(m_steps.size())) return;
    if (const GuideStep& next = m_steps[m_step]; next.when && next.when()) _doStep();
}

// If no step has the name, returns the number of steps, at which `_doStep` ends the guide.
int IGuideFrame::indexOf(int name) const {
    const auto step = std::ranges::find(m_steps, name, &GuideStep::name);
    if (step == m_steps.end())
        engine::log("%s: no step has the name %d", Guides::screenName(m_guide).c_str(), name);
    return int(step - m_steps.begin());
}

int IGuideFrame::reached() const {
    int name = 0;
    for (int i = 0; i <= m_step && i < int(m_steps.size()); ++i) name = std::max(name, m_steps[i].name);
    return name;
}

bool IGuideFrame::isNext(int name) const {
    return m_step < int(m_steps.size()) && m_steps[m_step].name == name;
}

void IGuideFrame::goTo(int name) {
    if (!IsShow() || reached() >= name) return;
    m_step = indexOf(name);
    _doStep();
}

void IGuideFrame::show(const GuideStep& step) {
    Node* target = step.target ? step.target() : nullptr;
    m_shownInState = gameState();
    PlayerGuide::Instance()->setDimming(step.later == 0);
    if (step.target && !target) {
        _closeAll();
        m_awaitSeconds = TargetSeconds;
        return lockTouch(m_awaitSeconds);
    }
    if (step.text)
        _setContentWithTextID(step.panel, step.text, target, step.hand, step.npc);
    else if (target)
        _setHand(target, step.circle);
    else
        _closeAll();
    if (step.spot) addHand(step.spot());
}

// --- Waiting

void IGuideFrame::update(float dt) {
    const bool isQuestionOpen = PlayerGuide::isQuestionOpen();
    PlayerGuide::Instance()->showLayers(!isQuestionOpen);
    if (isQuestionOpen) return;
    m_touchLock = std::max(m_touchLock - dt, 0.f);
    if (m_dimSeconds > 0 && (m_dimSeconds -= dt) <= 0) PlayerGuide::Instance()->hideDimming();
    if (m_hasTarget) checkTarget(dt);
    if (m_awaitSeconds > 0) awaitTarget(dt);
    if (m_pauseSeconds <= 0) return;
    m_pauseSeconds -= dt;
    if (m_pauseSeconds <= 0) show(*shownStep());
}

// Returns the step that has run last, or null before the first one.
const GuideStep* IGuideFrame::shownStep() const {
    return m_step > 0 && m_step <= int(m_steps.size()) ? &m_steps[size_t(m_step - 1)] : nullptr;
}

// Waits for a target that isn't there yet, since the server or the device may be slow. If it doesn't appear,
// the guide ends.
void IGuideFrame::awaitTarget(float dt) {
    m_awaitSeconds -= dt;
    const GuideStep& step = *shownStep();
    if (step.target()) return show(step);
    if (m_awaitSeconds > 0) return;
    engine::log("%s: nothing to point at in step %d", Guides::screenName(m_guide).c_str(), m_step - 1);
    Close();
}

// Finds the target again if it has vanished, since lists are rebuilt, windows close and buildings are
// removed. If there is no target any more, the player couldn't go on. The guide then pauses, unless the
// game's state forbids it.
void IGuideFrame::checkTarget(float dt) {
    constexpr float patience = 0.5f;
    m_lostSeconds = m_target && isSeen(*m_target) ? 0 : m_lostSeconds + dt;
    if (m_lostSeconds < patience) return;
    m_lostSeconds = 0;
    const GuideStep* step = shownStep();
    const Node* again = step && step->target ? step->target() : nullptr;
    if (again && isSeen(*again)) return show(*step);
    // A change of the game's state makes the target vanish. Otherwise the guide may have a fault.
    if (gameState() == m_shownInState)
        engine::log("%s: what step %d points at is gone", Guides::screenName(m_guide).c_str(), m_step - 1);
    StepManager::Instance()->Pause();
}

// --- Touches

// Touches during the loading screen don't count: the player is still on his way.
bool IGuideFrame::touchBegan(Touch* touch) {
    if (PlayerGuide::isQuestionOpen() || Screens::isShown("InterludeFrame")) return false;
    onTouchClick(touch);
    return true;
}

// Returns the close button of the window in front, or null.
static D_Control* crossInFront() {
    BaseFrame* front = FrameManager::Instance()->GetFrontFrame();
    D_Control* cross = front ? front->layout()->GetControl("CloseImg") : nullptr;
    return cross && cross->IsVisibleEx() ? cross : nullptr;
}

// Handles the back key: if the guide points at a close button, this counts as a tap on it. Also for screens
// that the back key alone doesn't close, as the Contest Green.
void IGuideFrame::tapCloseButton() {
    const auto isTargetIn = [this](const BaseFrame* frame) {
        return frame->IsShow() && frame->layout()->GetControl("CloseImg") == m_target.get();
    };
    if (m_target && m_touchLock <= 0 &&
        std::ranges::any_of(FrameManager::Instance()->GetShownFrames(), isTargetIn))
        _doStep();
}

// Closes the window in front, and with it the guide, which has most likely explained that window. Returns
// false if both stay open.
bool IGuideFrame::closeFront() {
    StepManager& steps = *StepManager::Instance();
    if (!crossInFront() || GuideTiming::keepsWindowsOpen(guide()) || !steps.Pause()) return false;
    steps.gaveUp(this);
    FrameManager::Instance()->GetFrontFrame()->onBackKey();
    return true;
}

void IGuideFrame::onTouchClick(Touch* touch) {
    const Point at = touch->getLocation();
    const GuideStep* step = shownStep();
    const bool mustHit = m_target && !(step && step->anywhere);
    const bool hits = mustHit && Place(*m_target).touchable().contains(at);
    // A touch on a window's close button closes the window, unless the guide points there.
    const D_Control* cross = hits ? nullptr : crossInFront();
    if (cross && Place(*cross).grown(0).contains(at) && closeFront()) return;
    if ((mustHit && !hits) || m_touchLock > 0) return;
    // The next step does what the button is for, mostly without the button and its sound.
    if (hits && dynamic_cast<D_Control*>(m_target.get())) g_playClick(Tap);
    _doStep();
}

// --- What is shown

D_Canvas* IGuideFrame::canvasOf(GuidePanel panel) const {
    switch (panel) {
        case GuidePanel::Main: return m_main;
        case GuidePanel::Left: return m_left;
        case GuidePanel::Right: return m_right;
    }
    return m_main;
}

void IGuideFrame::_closeAll() {
    PlayerGuide::Instance()->hideDimming();
    clearStep();
}

void IGuideFrame::hideStep() {
    clearStep();
    PlayerGuide::Instance()->stopPulse();
    m_dimSeconds = DimmedSeconds;
}

void IGuideFrame::clearStep() {
    m_touchLock = 0;
    m_target = nullptr;
    m_hasTarget = false;
    m_lostSeconds = m_pauseSeconds = m_awaitSeconds = m_dimSeconds = 0;
    m_shown = nullptr;
    if (!m_pFrame) return;
    m_background->removeChildren();
    for (D_Canvas* each : {m_main, m_left, m_right}) {
        each->stopActions();
        each->setVisible(false);
        for (const char* part : {Bubble, Words, Portrait})
            if (D_Control* control = each->GetControl(part)) control->stopActions();
        if (auto* text = dynamic_cast<D_Label*>(each->GetControl(Words))) text->StopFadeIn();
    }
}

void IGuideFrame::addHand(Point place) {
    INode* hand = NodeManager::GetInstance()->GetNode(Hand);
    if (!hand) return;
    // The finger tip is above and left of the picture's middle.
    constexpr Point tip{-22, 20};
    const float size = uiScaled(1.1f);
    hand->setAnchor({0, 0});
    hand->setScale(size);
    hand->setPosition(m_background->toLocal(place) - tip * size);
    m_background->addChild(hand);
    hand->PlayWithoutMap();
    hand->Play(0);
}

// Adds a hand to the target, which has to be touched from now on.
void IGuideFrame::setTarget(Node* target) {
    addHand(Place(*target).middle);
    m_target = target;
    m_hasTarget = true;
}

void IGuideFrame::_setHand(Node* target, bool circle) {
    _closeAll();
    if (!target) return;
    const Place place(*target);
    Rect bright = place.bright();
    const bool isCircle = circle || place.isSpot;
    if (isCircle) {  // a circle around the hand, whatever the target's shape
        const float width = std::min(bright.size.width, bright.size.height);
        bright = {place.middle.x - width / 2, place.middle.y - width / 2, width, width};
    }
    lightUp(bright, isCircle);
    setTarget(target);
}

void IGuideFrame::_setMainContent(int text, GUIDE_NPC_TYPE npc) {
    _setContentWithTextID(GuidePanel::Main, text, nullptr, false, npc);
}

void IGuideFrame::_setContent(GuidePanel panel, const std::string& text, Node* target, bool hand) {
    _closeAll();
    if (target)
        placePanelBeside(panel, *target);
    else
        placePanel(panel);
    if (target && hand)
        setTarget(target);
    else
        lockTouch(ReadingSeconds);
    _setStepCanvasVisible(text);
}

void IGuideFrame::_setContentWithTextID(GuidePanel panel, int text, Node* target, bool hand,
                                        GUIDE_NPC_TYPE npc) {
    _setContent(panel, GetTextInfo(uint32_t(text)), target, hand);
    if (npc == GuideNpcSame) return;
    if (auto* portrait = dynamic_cast<D_Image*>(m_shown->GetControl(Portrait)))
        portrait->SetImage(_getNpcImgRes(npc));
}

// Places the panel for a text without a target: the main panel low in the window, the others in its middle.
void IGuideFrame::placePanel(GuidePanel panel) {
    const Size window = Director::winSize();
    m_shown = canvasOf(panel);
    const Size size = m_shown->getContentSize();
    const float y = panel == GuidePanel::Main ? uiScaled(MainHeight) : (window.height - size.height) / 2;
    m_shown->setPosition(FreeSpace({}).take(size, {(window.width - size.width) / 2, y}));
}

// Places the panel above or below the target, or elsewhere if it would cover a text there.
void IGuideFrame::placePanelBeside(GuidePanel panel, const Node& target) {
    const Size window = Director::winSize();
    const Place place(target);
    const Rect bright = place.bright();
    lightUp(bright, false);
    constexpr float inTheMiddle = 1;  // a target so close to the window's middle counts as left, and as low
    const bool isRight = place.middle.x > window.width / 2 + inTheMiddle;
    const bool isHigh = place.middle.y > window.height / 2 + inTheMiddle;
    if (panel != GuidePanel::Main) panel = isRight ? GuidePanel::Right : GuidePanel::Left;
    m_shown = canvasOf(panel);
    const Size size = m_shown->getContentSize();
    const float side = uiScaled(SideDistance);
    float x = (window.width - size.width) / 2;
    if (panel != GuidePanel::Main) x = isRight ? window.width - size.width - side : side;
    const float half = place.size.height / 2;
    const float y = isHigh ? std::max(place.middle.y - half - size.height - uiScaled(BelowTarget), 0.f)
                           : std::min(place.middle.y + half + uiScaled(AboveTarget),
                                      window.height - size.height - uiScaled(BelowTarget));
    m_shown->setPosition(FreeSpace(bright).take(size, {x, y}));
}

void IGuideFrame::_setStepCanvasVisible(const std::string& text) {
    m_shown->setVisible(true);
    if (auto* label = dynamic_cast<D_Label*>(m_shown->GetControl(Words))) {
        label->SetText(text);
        label->setOpacity(0);
        label->FadeIn(FadeSeconds);
    }
    for (const char* part : {Bubble, Portrait}) {
        auto* picture = dynamic_cast<D_Image*>(m_shown->GetControl(part));
        if (!picture) continue;
        picture->setOpacity(0);
        picture->run(FadeIn::create(FadeSeconds));
    }
}
