// Installs the layout editor. In towns for other modes, refreshes the windows that post heroes.
#include "Classes/Logic/HomeLayout/EditPlayer.h"
#include "Classes/Logic/HomeLayout/LaidTown.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/StageHub.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Heroes/HeroSiteFrame.h"
#include "Classes/UI/Heroes/HeroTotemFrame.h"
#include "Classes/UI/Heroes/HeroTowerFrame.h"
#include "Classes/UI/HomeLayout/EditFrame.h"

// Ties the signals of `EditPlayer` to the editor's screen, so that the logic needn't know the
// window. The listeners keep the plain pointer to the single frame.
void InstallHomeLayoutScreens() {
    EditFrame* editor = EditFrame::Instance();
    Screens::add("EditFrame", [=] { return editor; });
    // A hidden window is skipped, since `_initData` fills it anew when it opens.
    EditPlayer::planChanged.listen([=] {
        if (editor->IsShow()) editor->Refresh();
    });
    // The signal's flag decides whether the buttons are animated.
    EditPlayer::choiceChanged.listen([=](bool another) {
        if (editor->IsShow()) editor->RefreshTipBtn(another);
    });
    EditPlayer::closed.listen([=] { editor->Close(); });
    // Returns true if the key was used. With a popup or another window in front it returns false
    // and leaves the editor open.
    StageHub::get().backKeys.push_back([=] {
        // The description of a resource closes first.
        FrameManager* windows = FrameManager::Instance();
        if (!editor->IsShow() || windows->IsShowPop() || windows->GetFrontFrame()) return false;
        GetEditPlayer()->ExitEditMode();
        return true;
    });

    // Both windows are refreshed, but only the second is told which building has changed.
    LaidTown::stationed.listen([](const Building* place) {
        HeroSiteFrame::Instance()->Refresh();
        HeroTotemFrame::Instance()->Refresh(place);
    });
    LaidTown::crewChanged.listen([](const Building* tower) { HeroTowerFrame::Instance()->Refresh(tower); });
}
