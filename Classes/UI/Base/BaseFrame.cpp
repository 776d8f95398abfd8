#include "Classes/UI/Base/BaseFrame.h"

#include <algorithm>
#include <utility>

#include "Classes/Data/ItemTables.h"
#include "Classes/Data/Newest.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/BehindWindows.h"
#include "Classes/UI/Base/CutOut.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/KeepScrollPositions.h"
#include "Classes/UI/Base/Layers.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Base/ShadeFrame.h"
#include "Classes/UI/Base/TapOn.h"
#include "Classes/Widgets/D_LayoutSwitch.h"
#include "Classes/Widgets/D_ResImage.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/Log.h"
#include "engine/render/SheetCache.h"

using namespace engine;

bool g_bDoShowFrame = false;

namespace {
// If a question stays open in front of the new screen, the shade has to be between them: shows it again.
void liftShade(const BaseFrame* newcomer) {
    ShadeFrame* shade = ShadeFrame::Instance();
    if (newcomer == shade || !shade->IsShow()) return;
    const auto zOrder = [](const BaseFrame* frame) { return frame->layout()->GetRoot()->getZ(); };
    const auto isInFront = [&](const BaseFrame* frame) {
        return frame != newcomer && frame->IsShow() && frame->darkensOthers() &&
               zOrder(frame) > zOrder(newcomer);
    };
    if (!std::ranges::any_of(FrameManager::Instance()->GetShownFrames(), isInFront)) return;
    shade->Close();
    shade->Show();
}
}  // namespace

BaseFrame::BaseFrame(std::string layoutFile)
    : m_strLayoutFile(std::move(layoutFile)), m_nLang(g_Lang), m_bFontTTF(g_IsFontTTF) {
    D_UI::Instance();  // created before the first screen
}

BaseFrame::~BaseFrame() {
    FrameManager::Instance()->Forget(this);
    if (!m_pFrame) return;
    if (!m_pFrame->GetSheet().empty()) SheetCache::remove(m_pFrame->GetSheet());
    delete m_pFrame;
}

D_Canvas* BaseFrame::root() const {
    // Until the layout is loaded, an empty control takes all calls.
    static Ptr<D_Canvas> nothing = makeControl<D_Canvas>(0.f, 0.f);
    return m_pFrame ? m_pFrame->GetRoot() : nothing.get();
}

// --- Opening and closing

void BaseFrame::_init() {
    if (m_bInited) return;
    m_bInited = true;
    _initUI();
    if (m_bCenter) Center();
    _setText();
}

void BaseFrame::_initUI() {
    if (m_pFrame) return;
    m_pFrame = FrameManager::Instance()->CreateFrame(m_strLayoutFile);
    if (!m_pFrame) m_pFrame = emptyFrame();
    m_pFrame->SetLayer(D_UI::Instance()->GetLayer());
    m_pFrame->SetEvtPriority(OrdinaryScreen);
    // The halves of a window's border and title, which some layouts have, stay loaded while it is closed.
    for (const char* image : {"FrameBkgCanvs.FrameBkg_L", "FrameBkgCanvs.FrameBkg_R",
                              "TitleBkgCanvs.TitleBkg_L", "TitleBkgCanvs.TitleBkg_R"})
        if (D_Control* control = m_pFrame->GetControl(image)) control->SetReleaseTexture(false);
}

// In place of a damaged layout file: all controls are empty ones, and a tap closes a window, which would
// otherwise be invisible and block the game.
D_Frame* BaseFrame::emptyFrame() const {
    engine::log("screen without layout: %s", m_strLayoutFile.c_str());
    const Size screen = D_UI::Instance()->GetScreenSize();
    auto* frame = new D_Frame(m_strLayoutFile, screen.width, screen.height);
    if (m_bShade) frame->Append(makeControl<D_Canvas>(screen.width, screen.height), "CloseImg");
    return frame;
}

void BaseFrame::_setText() {
    m_nLang = g_Lang;
    m_bFontTTF = g_IsFontTTF;
    m_edition = dataEdition;
    D_LayoutSwitch::SwitchLayout(m_strLayoutFile, m_pFrame);
}

void BaseFrame::Show() {
    FrameManager* manager = FrameManager::Instance();
    if (manager->IsClosingAll()) return;
    manager->AppendShowFrame(this);
    _init();
    if (m_nLang != g_Lang || m_bFontTTF != g_IsFontTTF || m_edition != dataEdition) {
        _reflashFont();
        _setText();
    }
    ScreenOffsetChanged(D_UI::Instance()->GetScreenOffsetL(), D_UI::Instance()->GetScreenOffsetR());
    attach();
    if (m_pFrame) InnerPop::hideAll(m_pFrame->GetRoot());
    m_bShow = true;
    _initData();
    m_nShowUserId = ownId();
}

void BaseFrame::openOrUpdate() {
    if (IsShow())
        _initData();
    else
        BaseFrame::Show();
}

void BaseFrame::ShowFrame() {
    if (FrameManager::Instance()->IsClosingAll() || !m_pFrame) return;
    if (!m_bShow) comeBack();
    if (auto* screen = dynamic_cast<Refreshable*>(this)) {
        const KeepScrollPositions keep(m_pFrame->GetRoot());
        screen->Refresh();
    }
}

void BaseFrame::comeBack() {
    FrameManager* manager = FrameManager::Instance();
    ScreenOffsetChanged(D_UI::Instance()->GetScreenOffsetL(), D_UI::Instance()->GetScreenOffsetR());
    m_bShow = true;  // before `AppendShowFrame`, which calls `Close` only for shown screens
    // While its closing animation runs, the screen is still attached, unless all screens were closed
    // together.
    if (m_pFrame->IsVisible() && std::ranges::count(manager->GetShownFrames(), this)) return;
    manager->AppendShowFrame(this);
    m_bShow = true;  // again, since `AppendShowFrame` closes a screen that it finds in its list
    attach();
}

void BaseFrame::attach() {
    if (!m_pFrame) return;
    makeRoomForCutOut(m_pFrame);
    m_pFrame->SetVisible(true);
    m_pFrame->GetRoot()->reloadTexture();
    if (!IsPopFrame()) liftShade(this);
    updateBehindWindows();
}

void BaseFrame::onBackKey() {
    bool isLocked = false;  // as while the player waits for a battle
    for (const char* name : {"BackImg", "BackImg_1", "SkillBackImg", "BackBtn", "CloseImg"}) {
        D_Control* button = optional(name);
        if (!button || !button->IsVisibleEx()) continue;
        if (button->IsTouchEnable()) return tapOn(button);
        isLocked = true;
    }
    if (!isLocked) Close(true);
}

void BaseFrame::Close(bool) {
    // Notices and guides may have waited for this window to close.
    if (m_bShow && !g_bDoShowFrame && FrameManager::Instance()->GetCurPopFrame() == this)
        g_bDoCheckNotify = true;
    // The shade closes with its window. For a FormBase, it has faded out by now.
    const bool wasOpen = std::exchange(m_bShow, false);
    if (wasOpen && darkensOthers() && !FrameManager::Instance()->isWindowOpen(this))
        ShadeFrame::Instance()->Close();
    if (!m_pFrame) return;
    FrameManager::Instance()->closePopFrames(this);
    m_pFrame->SetVisible(false);
    updateBehindWindows();
}

// --- Pop frames

bool BaseFrame::IsPopFrame() {
    _init();
    return m_pFrame && m_pFrame->IsPop();
}

void BaseFrame::SetPopFrame(BaseFrame* frame) {
    if (!frame || !frame->IsPopFrame()) return;
    m_pPopFrame = frame;
    frame->SetMainFrame(this);
}

void BaseFrame::SetMainFrame(BaseFrame* frame) {
    if (!IsPopFrame()) return;
    m_pMainFrame = frame;
    // A pop frame is drawn over its screen, even if that is above other windows.
    if (frame && frame->layout()) m_pFrame->ZOrder(frame->layout()->GetRoot()->getZ());
}

// --- Helpers

void onTap(D_Control* control, Ref* owner, std::function<void()> tapped, int sound) {
    control->SetTouchEnable(true);
    control->SetClickSound(sound);
    control->AppendEvent(EvtClick, bind(owner, [tapped = std::move(tapped)](D_Control*) { tapped(); }));
}

void BaseFrame::Center() {
    if (m_pFrame) m_pFrame->Center();
}

void BaseFrame::SetEnabled(bool enabled) {
    if (m_pFrame) m_pFrame->SetEnabled(enabled);
}

void BaseFrame::_beginShow() { g_bUiInit = true; }

void BaseFrame::_endShow() {
    g_bUiInit = false;
    if (m_pFrame) m_pFrame->GetRoot()->reloadTexture();
}

void BaseFrame::onClick(const std::string& path, std::function<void()> tapped, int sound) {
    onTap(root()->Find(path), this, std::move(tapped), sound);
}

void BaseFrame::setText(const std::string& path, const std::string& text) { root()->SetText(path, text); }
void BaseFrame::setText(const std::string& path, uint32_t textId) { root()->SetText(path, textId); }
void BaseFrame::setPicture(const std::string& path, const std::string& file) {
    root()->SetPicture(path, file);
}
void BaseFrame::show(const std::string& path, bool shown) { root()->Show(path, shown); }
void BaseFrame::enable(const std::string& path, bool on) { root()->Enable(path, on); }

void BaseFrame::_reflashFont() {
    if (m_pFrame) m_pFrame->GetRoot()->ReflashFont();
}

void BaseFrame::_IconClick(D_Control* icon) {
    int resource = icon->getTag();
    // If the tables have no resource with the tag's number, uses the id in the icon's layout.
    const auto* named = dynamic_cast<const D_ResImage*>(icon);
    if (named && !itemTables().GetPlayerResInfo(uint8_t(resource))) resource = named->GetResID();
    SetPopFrame(Screens::get("ResTipInfoPopFrame"));
    Screens::show("ResTipInfoPopFrame", {.id = resource});
}

void BaseFrame::_screenOffsetChangedControl(D_Control* control, int left, int right) {
    if (control) avoidCutOut(control, left, right);
}
