#include "Classes/UI/Base/FormBase.h"

#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Platform/base/Globals.h"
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

FiniteAction* pulse(float scale) {
    auto* there = ScaleBy::create(scaleSeconds, scale);
    return Sequence::create({there, there->reverse()});
}

// Whether `other` is a window that stays open behind this one. Behind an exclusive one, only windows that
// aren't exclusive stay.
bool staysBehind(BaseFrame& window, BaseFrame* other) {
    if (other == &window || !other->IsShow()) return false;
    return window.IsMutex() ? other->IsShade() && !other->IsMutex() && !other->IsPopFrame()
                            : dynamic_cast<FormBase*>(other) || other->IsShade();
}

// If other windows stay open, this window gets a shade of its own, and takes touches before all of them. The
// difference of priorities is large, since rows of lists get touches before other controls of the same
// window.
void coverOthers(BaseFrame& window) {
    if (window.IsPopFrame() || !window.layout()) return;
    D_Frame* layout = window.layout();
    const auto& shown = FrameManager::Instance()->GetShownFrames();
    const bool covers = window.IsShade() && std::ranges::any_of(shown, [&](BaseFrame* other) {
                            return staysBehind(window, other);
                        });
    constexpr int beforeWindows = -11, asItsButtons = -2;
    layout->SetEvtPriority(covers ? beforeWindows : OrdinaryScreen);
    auto* shade = static_cast<D_Image*>(layout->GetControl("Cover"));
    if (!shade && covers) {
        constexpr float beyondItsEdges = 1.2f;  // larger, since the window bounces
        const Size screen = D_UI::Instance()->GetScreenSize();
        const float width = screen.width * beyondItsEdges, height = screen.height * beyondItsEdges;
        auto* image = makeControl<D_Image>(width, height);
        image->SetSizeMode(SizeStretch);
        image->SetImage("ui/base/shade.png");
        image->SetTouchEnable(true);
        image->SetZoomEnable(false);
        image->SetClipToAncestors(false);
        image->setPosition((float(layout->Width()) - width) / 2, (float(layout->Height()) - height) / 2);
        image->setZ(-1);
        layout->Append(image, "Cover");
        image->SetEvtPriority(asItsButtons);
        shade = image;
    }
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
    BaseFrame::Show();
    bounce();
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
    bool closing = m_pFrame->IsVisible();
    BaseFrame::ShowFrame();
    if (!closing) bounce();
}

void FormBase::Close(bool animated) {
    if (!IsShow()) return;
    animated = animated && m_bCloseAnim && !StepManager::Instance()->IsRunning();
    m_bShow = false;  // before other code checks whether a window is in front
    FrameManager::Instance()->CloseFrame(this, animated);
    if (!m_pFrame->IsVisible()) return;
    D_Canvas* root = m_pFrame->GetRoot();
    root->stopActions();
    if (animated) {
        root->setScale(1);
        // Windows that are closed together open no others. Since this window closes only after its animation,
        // `together` stores whether it was closed with others.
        const bool together = FrameManager::Instance()->IsClosingAll();
        const auto end = [this, together] {
            if (together)
                FrameManager::Instance()->closeTogether([this] { _doClose(); });
            else
                _doClose();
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
    if (!g_bDoShowFrame) g_bDoCheckNotify = true;
}
