// Installs the backup of home layouts. Its window shows the state of a transfer. If this device has no
// layouts, it also opens with the layout editor, and offers to restore the backup.
#include "Classes/Logic/CloudData/CloudDataManager.h"
#include "Classes/Logic/HomeLayout/EditPlayer.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/CloudData/CloudDataFrame.h"

void InstallCloudData() {
    CloudDataFrame* window = CloudDataFrame::Instance();
    CloudDataManager* cloud = CloudDataManager::Instance();
    Screens::add("CloudDataFrame", [=] { return window; });
    Messages::on<MSG_RESP_BUILDINGBACKTIME>([=](auto& message) {
        GetMainPlayer()->KeepReply(message);
        window->lastBackupKnown();
    });
    PlayerHub::onClear([=] { cloud->newLogin(); });
    CloudDataManager::changed.listen([=] { window->Reflash(); });
    CloudDataManager::done.listen([=] { window->Close(); });
    EditPlayer::opening.listen([=] { window->CheckShow(); });
    EditPlayer::opened.listen([=] { window->offer(); });
}
