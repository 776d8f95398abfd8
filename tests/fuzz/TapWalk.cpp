#include "tests/fuzz/TapWalk.h"

#include "Classes/Platform/RemoteControl.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/Widgets/D_EditBox.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/scene/Touch.h"
#include "tests/fuzz/LostWays.h"
#include "tools/sheet/ModeSteps.h"
#include "tools/sheet/Play.h"

namespace taps {

namespace {

// --- Finding buttons. Both functions add the paths of buttons, which begin with `path`.

void collectRows(const D_ListBox& list, const std::string& path, std::vector<std::string>& buttons);
void collect(D_Canvas* canvas, const std::string& path, std::vector<std::string>& buttons) {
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
void collectRows(const D_ListBox& list, const std::string& path, std::vector<std::string>& buttons) {
    constexpr int enough = 3;
    std::map<std::string, int> found;  // in how many rows each button was found, by its path in the row
    for (int row = 0; row < list.Count(); ++row) {
        std::vector<std::string> inRow;
        collect(list.Data(row), "", inRow);
        for (const std::string& button : inRow)
            if (found[button]++ < enough) buttons.push_back(path + std::to_string(row) + '.' + button);
    }
}

// --- Tapping

// Types another player's name into each empty field, or his id if the field takes only numbers. The id also
// works as an amount.
void fillFields(D_Canvas* canvas) {
    constexpr const char *playerId = "2002", *playerName = "Mother Crumb";
    for (engine::Node* child : std::vector(canvas->children())) {
        auto* field = dynamic_cast<D_EditBox*>(child);
        if (auto* inside = dynamic_cast<D_Canvas*>(child)) fillFields(inside);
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

// Scrolls to the row of a control, which could not be tapped otherwise.
void scrollToRow(const D_Canvas* canvas, const std::string& path) {
    for (size_t dot = path.find('.'); dot != std::string::npos; dot = path.find('.', dot + 1))
        if (auto* list = dynamic_cast<D_ListBox*>(canvas->GetControl(path.substr(0, dot))))
            return scrollTo(list, std::atoi(path.c_str() + dot + 1));
}

// Taps a button of a screen, unless the screen is closed.
void press(const std::string& screen, const std::string& path) {
    if (!Screens::isShown(screen)) return;
    const D_Frame* layout = Screens::get(screen)->layout();
    fillFields(layout->GetRoot());
    D_Canvas* root = layout->GetRoot();
    if (RemoteControl::find(root, path)) scrollToRow(root, path);
    tapIfPossible(root, path);
    ::frames(12);
}

}  // namespace

void showScreen(const std::string& name) {
    if (const auto sample = samples().find(name); sample != samples().end())
        sample->second();
    else
        Screens::show(name);
}

void openPage(const Pages& pages, const std::string& screen, const std::string& name) {
    const auto [first, last] = pages.equal_range(screen);
    for (auto page = first; page != last; ++page)
        if (page->second.name == name) page->second.open();
}

bool openScreen(const std::string& name) {
    FrameManager::Instance()->CloseAllFrame();
    ::frames(8);
    showScreen(name);
    ::frames(12);
    return Screens::isShown(name) && Screens::get(name)->layout();
}

std::vector<std::string> buttonsOf(const std::string& screen) {
    std::vector<std::string> buttons;
    if (Screens::isShown(screen)) collect(Screens::get(screen)->layout()->GetRoot(), "", buttons);
    return buttons;
}

void tapIfPossible(D_Canvas* canvas, const std::string& path) {
    D_Control* control = RemoteControl::find(canvas, path);
    if (steps::canBeTouched(control)) guide::press([=] { return control; })();
}

void tapButton(const std::string& screen, const std::string& path) {
    if (const size_t first = path.find(Then); first != std::string::npos) {
        tapButton(screen, path.substr(0, first));
        return tapButton(screen, path.substr(first + Then.size()));
    }
    if (path.starts_with(':')) {
        openPage(lost::moments(), screen, path.substr(1));
        return ::frames(12);
    }
    if (const size_t slash = path.find('/'); slash != std::string::npos)
        press(path.substr(0, slash), path.substr(slash + 1));
    else
        press(screen, path);
    for (const char* question : {"AlertFrame", "PayAlertFrame"}) press(question, "CanvasMain.SubMitCanvas");
}

}  // namespace taps
