#include "Classes/Platform/RemoteControl.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "Classes/Data/GameStates.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/scene/BattleScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Guided.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/StageHub.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/UI/Guide/PlayerGuide.h"
#include "Classes/Widgets/D_Frame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/scene/Director.h"

namespace {

engine::Point fromTop(engine::Point at) { return {at.x, engine::Director::winSize().height - at.y}; }

// Returns a point near the middle of the window where a unit may land in the battle. Without a battle or such
// a point, returns the middle.
engine::Point landing() {
    const engine::Size window = engine::Director::winSize();
    const engine::Point middle{window.width / 2, window.height / 2};
    const auto* battle = SceneManager::GetInstance()->FindScene<BattleScene>(SceneKind::Battle);
    if (!Screens::isShown("BattleFrame") || !battle || !battle->map()) return middle;
    // Tries points around the middle, farther and farther away. Distances are parts of the window, whose
    // edges have buttons.
    constexpr float step = 0.02f, farthest = 0.3f;
    constexpr std::pair<int, int> directions[] = {{-1, 0},  {1, 0},  {0, -1}, {0, 1},
                                                  {-1, -1}, {1, -1}, {-1, 1}};
    constexpr bool clamp = false;  // a point beside the map doesn't count
    for (float distance = 0; distance <= farthest; distance += step)
        for (const auto& [x, y] : directions) {
            const engine::Point at{middle.x + float(x) * distance * window.width,
                                   middle.y + float(y) * distance * window.height};
            engine::Point ground = battle->map()->ScenePointToMapPoint(at);
            if (battle->GetCellValueByPosion(ground, clamp) == DefenseInfo::Free) return at;
        }
    return middle;
}

// Returns the visible control of this name: some windows have several, and show one. Null if none is visible.
const D_Control* findVisible(const D_Canvas& canvas, const std::string& name) {
    for (const D_Control* control : canvas.controls()) {
        if (!control->isVisible()) continue;
        if (control->GetName() == name) return control;
        const auto* inner = dynamic_cast<const D_Canvas*>(control);
        if (const D_Control* found = inner ? findVisible(*inner, name) : nullptr) return found;
    }
    return nullptr;
}

// --- The places that `RemoteControl::placeOf` knows by a name of their own, from the top left

std::optional<engine::Point> placeOfLeave() {
    for (const char* report : StageHub::get().reports)
        if (Screens::isShown(report))
            if (const D_Control* exit = findVisible(*Screens::get(report)->layout()->GetRoot(), "ExitBtn"))
                return fromTop(middleOf(exit));
    return std::nullopt;
}

std::optional<engine::Point> placeOfTalk() {
    if (!isGuided() || PlayerGuide::Instance()->hasFocus()) return std::nullopt;
    const engine::Size window = engine::Director::winSize();
    return engine::Point{window.width / 2, window.height / 2};
}

engine::Point placeOfHand() {
    const engine::Rect bright = PlayerGuide::Instance()->focus();
    if (bright.size.width > 0) return fromTop({bright.midX(), bright.midY()});
    return placeOfLeave().value_or(fromTop(landing()));
}

}  // namespace

D_Control* RemoteControl::find(D_Canvas* canvas, const std::string& path) {
    if (D_Control* control = canvas->GetControl(path)) return control;
    // Otherwise the path goes through a list: finds its first part that leads to one.
    for (size_t dot = path.find('.'); dot != std::string::npos; dot = path.find('.', dot + 1)) {
        auto* list = dynamic_cast<D_ListBox*>(canvas->GetControl(path.substr(0, dot)));
        if (!list) continue;
        const size_t end = std::min(path.find('.', dot + 1), path.size());
        const int item = std::atoi(path.substr(dot + 1, end - dot - 1).c_str());
        if (item < 0 || item >= list->Count()) return nullptr;
        return end == path.size() ? list->Data(item) : find(list->Data(item), path.substr(end + 1));
    }
    return nullptr;
}

std::optional<engine::Point> RemoteControl::placeOf(const std::string& name) {
    if (name == "Hand") return placeOfHand();
    if (name == "Talk") return placeOfTalk();
    if (name == "Leave") return placeOfLeave();
    const size_t dot = name.find('.');
    const std::string screenName = name.substr(0, dot);
    if (dot == std::string::npos || !Screens::isShown(screenName)) return std::nullopt;
    BaseFrame* screen = Screens::get(screenName);
    if (!screen || !screen->layout()) return std::nullopt;
    const D_Control* control = find(screen->layout()->GetRoot(), name.substr(dot + 1));
    if (!control || !control->isEntered()) return std::nullopt;
    return fromTop(middleOf(control));
}

void RemoteControl::open(const std::string& screen) {
    if (screen != "-") return Screens::show(screen);
    Screens::closeAll();
    // `closeAll` closes the town's own display, too, though it is no window.
    if (GameLogic::Instance()->GetState() == StateMainCity) Screens::show("GameFrame");
    g_bDoCheckNotify = true;  // as after a window that the player has closed
}

bool RemoteControl::isLoading() {
    // The game is in a state before `StateMainCity` until the town opens.
    return GameLogic::Instance()->GetState() < StateMainCity || Screens::isShown("LoadFrame");
}

void RemoteControl::keepQuiet() { g_bKeepQuiet = true; }
