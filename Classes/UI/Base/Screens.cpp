#include "Classes/UI/Base/Screens.h"

#include <map>
#include <set>

#include "Classes/UI/Base/BaseFrame.h"
#include "engine/base/Log.h"

namespace {

std::map<std::string, std::function<BaseFrame*()>>& screens() {
    static std::map<std::string, std::function<BaseFrame*()>> map;
    return map;
}

BaseFrame* needed(const std::string& name) {
    BaseFrame* screen = Screens::get(name);
    static std::set<std::string> told;
    if (!screen && told.insert(name).second) engine::log("screen not built yet: %s", name.c_str());
    return screen;
}

}  // namespace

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

bool Screens::isPanelOpen() {
    for (const char* name : {"ChatFrame", "SocialFrame"})
        if (auto* panel = dynamic_cast<SidePanel*>(get(name)); panel && panel->IsExpanded()) return true;
    return false;
}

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
