#include "Classes/UI/Base/FrameManager.h"

#include <algorithm>
#include <utility>

#include "Classes/Data/Row.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/Guided.h"
#include "Classes/Platform/base/Preload.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/CutOut.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/ShadeFrame.h"
#include "Classes/Widgets/D_LayoutSwitch.h"
#include "Classes/Widgets/D_UI.h"

using namespace engine;

namespace {

// Screens that always count as pop-ups, even without a shade.
constexpr const char* popups[] = {"NobilityUpLevelFrame", "SlotMachineFrame",  "ActivityExFrame",
                                  "AnnounceFrame",        "HeroFateHomeFrame", "HeroFateMapFrame",
                                  "WorldBossFrame",       "GetRewardFrame",    "PetGetFrame",
                                  "Pet_GashaponFrame",    "HolidayGiftFrame",  "TerritoryResultFrame"};

// Screens that aren't pop-ups, but which the back key closes as their own buttons do.
constexpr const char* closable[] = {"CampDungeonFrame", "FormationAlertFrame"};

// Created while the game loads. Their layouts are loaded when they are first needed.
constexpr const char* globalScreens[] = {"RankFrame",
                                         "BattleFrame",
                                         "VisitFrame",
                                         "DefendsiveBattleWatchFrame",
                                         "HeroBattleWatchFrame",
                                         "EditFrame",
                                         "AchievementFrame",
                                         "TrainingFrame",
                                         "BuildUpgradeFrame",
                                         "BarracksFrame",
                                         "BarracksAllFrame",
                                         "RacingFrame",
                                         "PropRoomFrame",
                                         "EmailFrame",
                                         "BuildEvolutionFrame",
                                         "BattleReportFrame",
                                         "ArenaFrame",
                                         "ShadeFrame",
                                         "HeroClipFrame",
                                         "MyConsortiaFrame",
                                         "NobilityUpLevelFrame",
                                         "TerritoryFormationFrame"};

// Short messages, which fade by themselves: they are in front of other screens, and stay when these close.
BaseFrame* toasts() { return Screens::get("MsgInfoFrame"); }

// The displays of maps, besides the town's `GameFrame`. Their menus fold when another screen opens, and their
// buttons are updated when a window closes.
constexpr const char* otherDisplays[] = {"STMainFrame", "CD_MainFrame", "UNC_MainFrame"};

// Whether this is the question window during a guide. The menus then stay as they are, since the guide may
// point at them after the answer.
bool waitsForAnswer(const BaseFrame* question) { return isGuided() && question == Screens::get("ExitFrame"); }

}  // namespace

HeadUpDisplay* headUpDisplay(const char* name) { return dynamic_cast<HeadUpDisplay*>(Screens::get(name)); }

FrameManager* FrameManager::Instance() {
    // Never destroyed, since screens use it in their destructors when the program ends.
    static auto* manager = new FrameManager;
    return manager;
}

// --- Layouts

const std::string& FrameManager::folder() const { return D_UI::Instance()->GetLayoutFolder(); }

void FrameManager::Init() {
    Size window = D_UI::Instance()->GetScreenSize();
    _loadFitInfo(int(window.width + 0.5f), int(window.height + 0.5f));
    D_UI::Instance()->screenOffsetChanged = [this](int left, int right) { ScreenOffsetChanged(left, right); };
}

bool FrameManager::_loadFitInfo(int width, int height) {
    auto document = Tinyxml_loader::LoadTiXmlCodument("ui/ui_fit.xml");
    const Row root(document);
    if (!root.has("DefaultFolder")) return false;
    std::string folder = root.text("DefaultFolder");
    for (Row fit : root) {
        // Only the exact aspect ratio counts.
        if (!fit.has("Folder") || height * fit.i32("W") != width * fit.i32("H")) continue;
        folder = fit.text("Folder");
        break;
    }
    D_UI::Instance()->SetLayoutFolder(folder);
    return true;
}

D_Frame* FrameManager::CreateFrame(const std::string& layout) { return D_LayoutSwitch::CreateFrame(layout); }

// --- Shown screens

void FrameManager::AppendShowFrame(BaseFrame* frame) {
    ShadeFrame* shade = ShadeFrame::Instance();
    if (m_bClosingAll || frame == shade) return;
    const bool before = std::exchange(g_bDoShowFrame, true);
    if (std::erase(m_shown, frame) && frame->IsShow()) frame->Close(false);
    const bool isPop = frame->IsPopFrame();
    if (frame->IsMutex() && !isPop) {
        for (BaseFrame* other : std::vector(m_shown)) {
            if (!other->IsMutex()) continue;
            // Closing a screen may have closed others with it.
            if (!std::erase(m_shown, other)) continue;
            if (other->IsShow()) other->Close(false);
        }
    }
    g_bDoShowFrame = before;
    std::erase(m_shown, frame);  // a screen that was closed just now may have opened it
    m_shown.push_back(frame);

    // An exclusive screen's layout is added right after this, so that the shade is directly below it.
    if (frame->IsShade() && !isPop && (frame->IsMutex() || !isWindowOpen(frame))) {
        shade->Close();
        if (frame->IsMutex()) shade->Show();
    }
    // Short messages close no menu. The window about a higher battle power counts as one.
    const bool isMessage = frame == toasts() || frame == Screens::get("BattlePowerAddFrame");
    if (!isPop && !isMessage) m_pCurFrame = frame;
    if (isMessage || waitsForAnswer(frame)) return;
    // The other displays check themselves whether they are open, but `GameFrame` doesn't.
    if (Screens::isShown("GameFrame")) headUpDisplay("GameFrame")->ResetControl();
    for (const char* name : otherDisplays) {
        HeadUpDisplay* display = headUpDisplay(name);
        if (display && Screens::get(name) != frame) display->ResetControl();
    }
}

bool FrameManager::isWindowOpen(const BaseFrame* besides) const {
    return std::ranges::any_of(m_shown, [besides](const BaseFrame* frame) {
        return frame != besides && frame->IsShow() && frame->darkensOthers();
    });
}

bool FrameManager::isWindowClosing() const {
    return std::ranges::any_of(m_shown, [](const BaseFrame* frame) {
        return !frame->IsShow() && frame->darkensOthers() && frame->layout() && frame->layout()->IsVisible();
    });
}

void FrameManager::CloseFrame(FormBase* frame, bool animated, bool staysDark) {
    closePopFrames(frame);
    if (!staysDark && (frame->IsMutex() || (!animated && !isWindowOpen(frame))))
        ShadeFrame::Instance()->Vanish(animated);
    if (!waitsForAnswer(frame)) {
        City::refreshBar();  // the town's display
        for (const char* name : otherDisplays)
            if (HeadUpDisplay* display = headUpDisplay(name)) display->RefreshTipBtn(false);
    }
    if (frame == m_pCurFrame) m_pCurFrame = nullptr;
}

void FrameManager::closePopFrames(const BaseFrame* screen) {
    for (BaseFrame* frame : std::vector(m_shown))
        if (frame->IsShow() && frame->GetMainFrame() == screen) frame->Close(false);
}

void FrameManager::closeTogether(const std::function<void()>& close) {
    const bool before = std::exchange(m_bClosingAll, true);
    close();
    m_bClosingAll = before;
}

void FrameManager::CloseAllFrame() {
    closeTogether([this] {
        for (BaseFrame* frame : std::vector(m_shown))
            if (frame != toasts()) frame->Close(true);
        m_shown.clear();
        ShadeFrame::Instance()->Close();
        m_pCurFrame = nullptr;
    });
}

void FrameManager::Forget(BaseFrame* frame) {
    std::erase(m_shown, frame);
    if (m_pCurFrame == frame) m_pCurFrame = nullptr;
}

BaseFrame* FrameManager::GetCurPopFrame() {
    if (m_pCurFrame && m_pCurFrame->IsShow() && m_pCurFrame->IsShade()) return m_pCurFrame;
    for (BaseFrame* frame : m_shown)
        if (frame->IsShow() && frame->IsShade()) return frame;
    for (const char* name : popups)
        if (Screens::isShown(name)) return Screens::get(name);
    return nullptr;
}

BaseFrame* FrameManager::GetFrontFrame() const {
    BaseFrame* front = nullptr;
    const auto zOrder = [](const BaseFrame* frame) { return frame->layout()->GetRoot()->getZ(); };
    const auto isOneOf = [](const BaseFrame* frame, const auto& names) {
        return std::ranges::any_of(names, [=](const char* name) { return Screens::get(name) == frame; });
    };
    for (BaseFrame* frame : m_shown) {
        const bool canClose =
            frame->IsShade() || frame->IsPopFrame() || isOneOf(frame, popups) || isOneOf(frame, closable);
        // Of several screens with the same Z order, the one that opened last is in front.
        if (frame->IsShow() && canClose && (!front || zOrder(frame) >= zOrder(front))) front = frame;
    }
    return front;
}

bool FrameManager::IsShowPop() {
    return GetCurPopFrame() || Screens::isShown("NoticeVersionFrame") || Screens::isShown("InterludeFrame") ||
           std::ranges::any_of(m_popTests, [](const auto& test) { return test(); });
}

void FrameManager::LoadFrameData() {
    // By index, since `LoadFrame` may open or close screens, and a copy of the list in every frame would be
    // wasteful.
    for (size_t i = 0; i < m_shown.size(); ++i)
        if (m_shown[i]->IsShow()) m_shown[i]->LoadFrame();
}

void FrameManager::ScreenOffsetChanged(int left, int right) {
    for (BaseFrame* frame : std::vector(m_shown)) {
        makeRoomForCutOut(frame->layout());
        frame->ScreenOffsetChanged(left, right);
    }
}

void FrameManager::LangChange() {
    auto reopen = [](BaseFrame* frame) {
        frame->Close(true);
        frame->Show();
    };
    for (BaseFrame* frame : std::vector(m_shown))
        if (frame != toasts() && frame->IsShow()) reopen(frame);
    if (BaseFrame* messages = toasts(); messages && messages->IsShow()) reopen(messages);
}

// --- Creating screens in stages

bool FrameManager::LoadGameUI(int& stage) {
    constexpr int interlude = 3, others = 4;  // the stages before them create no screen
    if (stage >= ScreenStages) return true;
    if (stage == interlude) Screens::get("InterludeFrame");
    if (stage == others)
        for (const char* name : globalScreens) Screens::get(name);
    stage = stage == others ? ScreenStages : stage + 1;
    return false;
}
