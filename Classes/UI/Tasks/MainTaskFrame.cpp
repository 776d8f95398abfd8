#include "Classes/UI/Tasks/MainTaskFrame.h"

#include "Classes/Logic/Tasks/Achievements.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Guide/GuideSteps.h"

void MainTaskFrame::_setText() {
    constexpr uint32_t textReward = 37216;
    FormBase::_setText();
    setText("CanvasMain.ButtomCanvas.RewardLabel", textReward);
    setText("CanvasMain.ButtomCanvas.GoBtn.Label", Texts::GoThere);
}

void MainTaskFrame::Show() {
    Close(false);
    Screens::show("GuideFrameMainTaskCompleted");
}

void MainTaskFrame::Refresh() {
    if (IsShow()) Show();
}

void InstallMainTasks() {
    Screens::add("MainTaskFrame", [] { return MainTaskFrame::Instance(); });
    Achievements::onChange([] { MainTaskFrame::Instance()->Refresh(); });
    City::addIcon({.name = "MainTaskCanvas",
                   .picture = "ui/res/main/letter.png",
                   .open = [] { Screens::show("MainTaskFrame"); },
                   .state = [] { return CityIcon{.shown = IsVelmoraVersion()}; }});
    if (IsVelmoraVersion()) guide::offerAtHome(Guide::MainTask);
}
