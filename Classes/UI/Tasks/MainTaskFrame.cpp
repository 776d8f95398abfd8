#include "Classes/UI/Tasks/MainTaskFrame.h"

#include "Classes/Logic/Tasks/Achievements.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Widgets/D_Label.h"

void MainTaskFrame::_setText() {
    constexpr uint32_t textReward = 37216;
    FormBase::_setText();
    get<D_Label>("CanvasMain.ButtomCanvas.RewardLabel")->SetTextId(textReward);
}

void MainTaskFrame::taskChanged() {
    if (!IsShow()) return;
    Close(false);
    Screens::show("GuideFrameMainTaskCompleted");
}

void InstallMainTasks() {
    Screens::add("MainTaskFrame", [] { return MainTaskFrame::Instance(); });
    Achievements::onChange([] { MainTaskFrame::Instance()->taskChanged(); });
}
