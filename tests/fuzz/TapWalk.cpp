#include "tests/fuzz/TapWalk.h"

#include "Classes/Platform/RemoteControl.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/Widgets/D_EditBox.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/scene/Touch.h"
#include "tests/fuzz/LostWays.h"
#include "tools/sheet/Play.h"

namespace taps {

bool openScreen(const std::string& name) {
    FrameManager::Instance()->CloseAllFrame();
    ::frames(8);
    const auto sample = samples().find(name);
    sample == samples().end() ? Screens::get(name)->Show() : sample->second();
    ::frames(12);
    return Screens::isShown(name) && Screens::get(name)->layout();
}

static void collectRows(const D_ListBox& list, const std::string& path, std::vector<std::string>& buttons);
static void collect(D_Canvas* canvas, const std::string& path, std::vector<std::string>& buttons) {
    for (engine::Node* child : std::vector(canvas->children())) {
        auto* control = dynamic_cast<D_Control*>(child);
        if (!control || control->GetName().empty() || !control->IsVisibleEx()) continue;
        const std::string name = path + control->GetName();
        if (control->IsTouchEnable()) buttons.push_back(name);
        if (auto* list = dynamic_cast<D_ListBox*>(control))
            collectRows(*list, name + '.', buttons);
        else if (auto* inside = dynamic_cast<D_Canvas*>(control))
            collect(inside, name + '.', buttons);
    }
}
static void collectRows(const D_ListBox& list, const std::string& path, std::vector<std::string>& buttons) {
    constexpr int enough = 3;
    std::map<std::string, int> known;
    for (int row = 0; row < list.Count(); ++row) {
        std::vector<std::string> inRow;
        collect(list.Data(row), "", inRow);
        for (const std::string& button : inRow)
            if (known[button]++ < enough) buttons.push_back(path + std::to_string(row) + '.' + button);
    }
}

std::vector<std::string> buttonsOf(const std::string& screen) {
    std::vector<std::string> buttons;
    if (Screens::isShown(screen)) collect(Screens::get(screen)->layout()->GetRoot(), "", buttons);
    return buttons;
}

// Types another player's name into each empty field, or his id if the field takes only numbers. The id also
// works as an amount.
static void type(D_Canvas* canvas) {
    constexpr const char *playerId = "2002", *playerName = "Mother Crumb";
    for (engine::Node* child : std::vector(canvas->children())) {
        auto* field = dynamic_cast<D_EditBox*>(child);
        if (auto* inside = dynamic_cast<D_Canvas*>(child)) type(inside);
        if (!field || !field->IsVisibleEx() || !field->GetText().empty()) continue;
        const engine::Point at = middleOf(field);
        for (int phase : {engine::TouchDispatcher::Down, engine::TouchDispatcher::Up}) {
            engine::hostTouch(phase, 0, at.x, engine::Director::winSize().height - at.y);
            ::frames(1);
        }
        engine::hostText(field->IsNumberOnly() ? playerId : playerName);
        ::frames(1);
    }
}

static void bring(const std::string& screen, const std::string& what) {
    const auto [first, last] = lost::moments().equal_range(screen);
    for (auto moment = first; moment != last; ++moment)
        if (moment->second.name == what) moment->second.open();
    ::frames(12);
}

// Scrolls to the row of a control, which could not be tapped otherwise.
static void scrollToRow(const D_Canvas* canvas, const std::string& path) {
    for (size_t dot = path.find('.'); dot != std::string::npos; dot = path.find('.', dot + 1))
        if (auto* list = dynamic_cast<D_ListBox*>(canvas->GetControl(path.substr(0, dot))))
            return scrollTo(list, std::atoi(path.c_str() + dot + 1));
}

// Fills in the fields of a screen, and taps one of its buttons. Does nothing if the screen is closed.
static void press(const std::string& screen, const std::string& button) {
    if (!Screens::isShown(screen)) return;
    type(Screens::get(screen)->layout()->GetRoot());
    guide::press([&]() -> engine::Node* {
        D_Canvas* root = Screens::get(screen)->layout()->GetRoot();
        D_Control* control = RemoteControl::find(root, button);
        if (control) scrollToRow(root, button);
        return control && control->IsVisibleEx() && control->IsTouchEnable() ? control : nullptr;
    })();
    ::frames(12);
}

void tapButton(const std::string& screen, const std::string& path) {
    if (const size_t first = path.find(Then); first != std::string::npos) {
        tapButton(screen, path.substr(0, first));
        return tapButton(screen, path.substr(first + Then.size()));
    }
    if (path.starts_with(':')) return bring(screen, path.substr(1));
    const size_t slash = path.find('/');
    slash == std::string::npos ? press(screen, path) : press(path.substr(0, slash), path.substr(slash + 1));
    for (const char* question : {"AlertFrame", "PayAlertFrame"}) press(question, "CanvasMain.SubMitCanvas");
}

}  // namespace taps
