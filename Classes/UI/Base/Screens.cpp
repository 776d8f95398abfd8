// Implements the functions by which lower modules open and close screens, and `preloadScreens`.
#include "Classes/Platform/base/Screens.h"

#include <algorithm>
#include <map>
#include <set>

#include "Classes/Platform/base/Preload.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/FrameManager.h"
#include "engine/base/Log.h"

namespace {

// The functions that return the screens, by name.
auto& screens() {
    static std::map<std::string, std::function<BaseFrame*()>> instances;
    return instances;
}

// Returns the screen. If no feature has added it, shows the player a message, and returns null.
BaseFrame* needed(const std::string& name) {
    BaseFrame* screen = Screens::get(name);
    if (!screen) Screens::reportMissing(name);
    return screen;
}

// The screens that are a `SidePanel`. If one is missing here, a test of screens names it.
constexpr const char* sidePanels[] = {"ChatFrame", "SocialFrame", "VkInvitesFrame"};

// The panel if it has slid in, else null.
SidePanel* openPanel(const char* name) {
    auto* panel = dynamic_cast<SidePanel*>(Screens::get(name));
    return panel && panel->IsExpanded() ? panel : nullptr;
}

}  // namespace

void Screens::reportMissing(const std::string& what) {
    constexpr uint32_t notYet = 990700;
    static std::set<std::string> logged;
    if (logged.insert(what).second) engine::log("not built yet: %s", what.c_str());
    say(notYet);
}

void Screens::add(const std::string& name, std::function<BaseFrame*()> instance) {
    screens()[name] = std::move(instance);
}

std::vector<std::string> Screens::names() {
    std::vector<std::string> result;
    for (const auto& [name, instance] : screens()) result.push_back(name);
    return result;
}

BaseFrame* Screens::get(const std::string& name) {
    auto screen = screens().find(name);
    return screen == screens().end() ? nullptr : screen->second();
}

bool Screens::isShown(const std::string& name) {
    BaseFrame* screen = get(name);
    return screen && screen->IsShow();
}

std::function<void()> Screens::closeForMode(int newState) {
    std::vector<engine::Ptr<BaseFrame>> frames;
    for (BaseFrame* frame : FrameManager::Instance()->GetShownFrames())
        if (frame->IsShow() && !frame->IsNoNeedToStore(newState)) frames.emplace_back(frame);
    for (BaseFrame* frame : frames) frame->Close(false);
    std::ranges::stable_sort(frames, {}, [](const BaseFrame* f) { return f->GetFrameRecoverOrder(); });
    return [frames = std::move(frames)] {
        for (BaseFrame* frame : frames) frame->ShowFrame();
    };
}

void Screens::enterState(int state) { FrameManager::Instance()->SetGameState(state); }
void Screens::init() { FrameManager::Instance()->Init(); }

bool Screens::isPanelOpen() {
    return std::ranges::any_of(sidePanels, [](const char* name) { return openPanel(name) != nullptr; });
}

// Slides the open panels out, so that only their tabs are visible.
void Screens::foldPanels() {
    for (const char* name : sidePanels)
        if (SidePanel* panel = openPanel(name)) panel->Fold();
}

// Closes the panels, so that their tabs disappear, too.
void Screens::closePanels() {
    for (const char* name : sidePanels) close(name, false);
}

bool Screens::isWindowOpen() { return FrameManager::Instance()->IsShowPop(); }
void Screens::closeAll() { FrameManager::Instance()->CloseAllFrame(); }

void Screens::close(const std::string& name, bool animated) {
    if (isShown(name)) get(name)->Close(animated);
}

void Screens::show(const std::string& name) {
    if (BaseFrame* screen = needed(name)) screen->Show();
}

void Screens::show(const std::string& name, const ScreenTarget& target) {
    if (BaseFrame* screen = needed(name)) screen->ShowFor(target);
}

void Screens::showAgain(const std::string& name) {
    if (BaseFrame* screen = needed(name)) screen->ShowFrame();
}

const BaseFrame* Screens::front() { return FrameManager::Instance()->GetFrontFrame(); }
bool preloadScreens(int& stage) { return FrameManager::Instance()->LoadGameUI(stage); }
