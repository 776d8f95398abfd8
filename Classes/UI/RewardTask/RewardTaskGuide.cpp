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

constexpr const char *Board = "RewardTaskFrame", *Collect = "CanvasMain_1.InfoCanvs.GetCanvas";

void addBoardGuide() {
    enum { Opens = 1, Explains, Over };
    const auto board = [] {
        return SceneManager::GetInstance()->GetSelfScene()->GetMapLayer()->GetMapNode(NoticeBoard);
    };
    add({.guide = Guide::RewardTask,
         .steps = {{.text = TextNoticeBoard, .npc = GuideNpcSame},
                   {.act =
                        [=] {
                            return board() && !Screens::isShown(Board) ? GuideTurn::show()
                                                                       : GuideTurn::to(Opens);
                        },
                    .target = [=] { return nodeInView(board()); }},
                   {.name = Opens,
                    .act =
                        [] {
                            if (!Screens::isShown(Board)) Screens::show(Board);
                            return GuideTurn::stay();
                        }},
                   named(Explains, say(TextOneTaskAtATime, Board, "CanvasMain_1.Tasks.CanvasItem_1")),
                   say(TextTaskPays, Board, "CanvasMain_1.InfoCanvs"),
                   say(TextFinishAllTasks, Board, "CanvasMain_1.AllCanvas"),
                   {.text = TextLookInDaily, .npc = GuideNpcSame},
                   // If the chosen task is done already, points at the button for its reward.
                   {.act =
                        [=] {
                            const D_Control* collect = controlOf(Board, Collect);
                            const bool waits = collect && collect->IsVisibleEx() && collect->IsTouchEnable();
                            return waits ? GuideTurn::show() : GuideTurn::end();
                        },
                    .target = control(Board, Collect)},
                   {.act =
                        [=] {
                            press(Board, Collect)();
                            return GuideTurn::end();
                        }},
                   {.name = Over, .act = end()}},
         .begins = [] { return nowIf(isQuietCity()); },
         .follow = [](int reached) -> int {
             if (Screens::isShown(Board)) return Explains;
             return reached >= Explains ? Over : 0;
         }});
}

}  // namespace

void InstallRewardTaskGuide() { addBoardGuide(); }
