#include "Classes/UI/Base/FormBase.h"

#include <algorithm>
#include <utility>

#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/Layers.h"
#include "Classes/UI/Base/ShadeFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"

using namespace engine;

namespace {
constexpr float openScale = 1.06f, closeScale = 0.95f, scaleSeconds = 0.1f;

// Changes the size of a node to `scale`, and back.
FiniteAction* pulse(float scale) {
    auto* there = ScaleBy::create(scaleSeconds, scale);
    return Sequence::create({there, there->reverse()});
}

// Whether `other` is a window that stays open behind this one. Behind an exclusive one, only windows that
// aren't exclusive stay.
bool staysBehind(BaseFrame& window, BaseFrame* other) {
    if (other == &window || !other->IsShow()) return false;
    if (window.IsMutex()) return other->IsShade() && !other->IsMutex() && !other->IsPopFrame();
    return other->IsShade() || dynamic_cast<FormBase*>(other);
}

// Adds a control behind all others of a window. This control darkens the whole screen, and takes the touches
// there.
D_Image* addShade(D_Frame& layout) {
    constexpr int asButtons = -2;     // the touch priority of the window's buttons
    constexpr float oversize = 1.2f;  // so that no edge appears while the window bounces
    const Size size = D_UI::Instance()->GetScreenSize() * oversize;
    auto* shade = makeControl<D_Image>(size.width, size.height);
    shade->SetSizeMode(SizeStretch);
    shade->SetImage("ui/base/shade.png");
    shade->SetTouchEnable(true);
    shade->SetZoomEnable(false);
    shade->SetClipToAncestors(false);
    shade->setPosition((float(layout.Width()) - size.width) / 2, (float(layout.Height()) - size.height) / 2);
    shade->setZ(-1);
    layout.Append(shade, "Cover");
    shade->SetEvtPriority(asButtons);  // after `Append`, which sets another one
    return shade;
}

// If other windows stay open, this window gets a shade of its own, and takes touches before all of them. The
// difference of priorities is large, since rows of lists get touches before other controls of the same
// window.
void coverOthers(BaseFrame& window) {
    if (window.IsPopFrame() || !window.layout()) return;
    D_Frame* layout = window.layout();
    const auto stays = [&](BaseFrame* other) { return staysBehind(window, other); };
    const bool covers =
        window.IsShade() && std::ranges::any_of(FrameManager::Instance()->GetShownFrames(), stays);
    constexpr int beforeWindows = -11;
    // Questions can be answered even while the loading screen or its clouds are shown behind them.
    const int usual = layout->GetRoot()->getZ() >= AboveOtherWindows ? AboveScreens : OrdinaryScreen;
    layout->SetEvtPriority(covers ? beforeWindows : usual);
    auto* shade = static_cast<D_Image*>(layout->GetControl("Cover"));
    if (!shade && covers) shade = addShade(*layout);
    if (!shade) return;
    shade->setVisible(covers);
    shade->setOpacity(window.IsMutex() ? 0 : 255);  // the screen behind an exclusive window is already dark
}
}  // namespace

void playBounce(Node* node) {
    node->stopActions();
    node->setScale(1);
    node->run(pulse(openScale));
}

FormBase::FormBase(std::string layoutFile, bool center, bool mutex) : BaseFrame(std::move(layoutFile)) {
    m_bCenter = center;
    m_bMutex = mutex;
    m_bShade = true;
}

FormBase::~FormBase() = default;

void FormBase::_initUI() {
    BaseFrame::_initUI();
    m_pTitleLabel = optional<D_Label>("TitleLabel");
    m_pCloseImg = optional("CloseImg");
    if (!m_pCloseImg) return;
    m_pCloseImg->SetReleaseTexture(false);
    onClick(m_pCloseImg, &FormBase::_closeClickEvt);
}

void FormBase::SetTitle(const std::string& title) {
    if (m_pTitleLabel) m_pTitleLabel->SetText(title);
}

void FormBase::Show() {
    if (IsShow()) return;
    if (m_pFrame && m_pFrame->IsVisible()) {
        // The window was still being closed by its animation.
        m_pFrame->GetRoot()->stopActions();
        ShadeFrame::Instance()->Close();
        BaseFrame::Close(false);
    }
    coverOthers(*this);
    if (isQuestion()) ShadeFrame::Instance()->keepInSight();
    BaseFrame::Show();
    bounce();
}

bool FormBase::isQuestion() {
    constexpr float highest = 0.5f;  // part of the screen's height
    return IsMutex() && !IsPopFrame() &&
           float(m_pFrame->Height()) < highest * D_UI::Instance()->GetScreenSize().height;
}

void FormBase::openOrUpdate() {
    if (IsShow())
        _initData();
    else
        FormBase::Show();
}

void FormBase::bounce() {
    // What the screen did while it opened may have closed it again.
    if (!m_pFrame || !m_bShow) return;
    playBounce(m_pFrame->GetRoot());
    StepManager::Instance()->checkStep(true);
}

void FormBase::ShowFrame() {
    if (m_bShow || !m_pFrame) return BaseFrame::ShowFrame();
    m_pFrame->GetRoot()->stopActions();
    m_pFrame->GetRoot()->setScale(1);
    const bool wasClosing = m_pFrame->IsVisible();  // its closing animation was still running
    BaseFrame::ShowFrame();
    if (!wasClosing) bounce();
}

void FormBase::Close(bool animated) {
    if (!IsShow()) return;
    animated = animated && m_bCloseAnim && !StepManager::Instance()->IsRunning();
    m_bShow = false;  // before other code checks whether a window is in front
    // The town doesn't become bright between two notices.
    const bool staysDark = animated && m_bMutex && m_pFrame->IsVisible() && playerNotices->mayFollow();
    FrameManager::Instance()->CloseFrame(this, animated, staysDark);
    if (!m_pFrame->IsVisible()) return;
    D_Canvas* root = m_pFrame->GetRoot();
    root->stopActions();
    if (animated) {
        root->setScale(1);
        // Windows that are closed together open no others. Since this window closes only after its animation,
        // `together` stores whether it was closed with others.
        const bool together = FrameManager::Instance()->IsClosingAll();
        const auto end = [this, together, staysDark] {
            if (together) return FrameManager::Instance()->closeTogether([this] { _doClose(); });
            ShadeFrame* shade = ShadeFrame::Instance();
            const bool wasDark = staysDark && shade->IsShow();
            _doClose();
            Stage::Instance()->showNext();
            // The next notice may be in this same window.
            constexpr const BaseFrame* besides = nullptr;
            if (!wasDark || FrameManager::Instance()->isWindowOpen(besides)) return;
            constexpr bool softly = true;
            if (!FrameManager::Instance()->IsShowPop()) shade->Show();
            shade->Vanish(softly);
        };
        root->run(Sequence::create({pulse(closeScale), Call::create(bind(this, end))}));
    } else {
        _doClose();
    }
}

void FormBase::closeToCaller(bool animated) {
    Close(animated);
    if (BaseFrame* caller = std::exchange(m_caller, nullptr)) caller->ShowFrame();
}

void FormBase::_closeClickEvt(D_Control*) { Close(true); }

void FormBase::_doClose() {
    if (!FrameManager::Instance()->IsShowPop()) ShadeFrame::Instance()->Close();
    BaseFrame::Close(false);
    if (!g_bDoShowFrame) g_bDoCheckNotify = true;  // notices and guides may have waited for this
}
