// The guide to the Notice Board in the player's town.
#include "Classes/Logic/scene/HillSigns.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/Widgets/D_Control.h"

using namespace guide;

namespace {

enum : uint32_t {
    TextNoticeBoard = 40902,
    TextOneTaskAtATime = 40903,
    TextTaskPays = 40905,
    TextFinishAllTasks = 40906,
    TextLookInDaily = 40908
};

constexpr const char *Window = "RewardTaskFrame", *CollectButton = "CanvasMain_1.InfoCanvs.GetCanvas";

bool isOpen() { return Screens::isShown(Window); }

INode* boardOnMap() {
    return SceneManager::GetInstance()->GetSelfScene()->GetMapLayer()->GetMapNode(NoticeBoard);
}

// Whether the chosen task is done, and its reward can be collected.
bool hasReward() {
    const D_Control* button = controlOf(Window, CollectButton);
    return button && button->IsVisibleEx() && button->IsTouchEnable();
}

void addBoardGuide() {
    enum { Opens = 1, Explains, Over };
    const auto showBoard = [] {
        return boardOnMap() && !isOpen() ? GuideTurn::show() : GuideTurn::to(Opens);
    };
    const auto openWindow = [] {
        if (!isOpen()) Screens::show(Window);
        return GuideTurn::stay();  // waits until `follow` finds the window open
    };
    const auto showReward = [] { return hasReward() ? GuideTurn::show() : GuideTurn::end(); };
    const auto collectReward = [] {
        press(Window, CollectButton)();
        return GuideTurn::end();
    };
    add({.guide = Guide::RewardTask,
         .steps = {{.text = TextNoticeBoard, .npc = GuideNpcSame},
                   {.act = showBoard, .target = [] { return nodeInView(boardOnMap()); }},
                   {.name = Opens, .act = openWindow},
                   named(Explains, say(TextOneTaskAtATime, Window, "CanvasMain_1.Tasks.CanvasItem_1")),
                   say(TextTaskPays, Window, "CanvasMain_1.InfoCanvs"),
                   say(TextFinishAllTasks, Window, "CanvasMain_1.AllCanvas"),
                   {.text = TextLookInDaily, .npc = GuideNpcSame},
                   {.act = showReward, .target = control(Window, CollectButton)},
                   {.act = collectReward},
                   {.name = Over, .act = end()}},
         .begins = [] { return nowIf(isQuietCity()); },
         .follow = [](int reached) -> int {
             if (isOpen()) return Explains;
             return reached >= Explains ? Over : 0;  // the player has closed the window
         }});
}

}  // namespace

void InstallRewardTaskGuide() { addBoardGuide(); }
