#include "Classes/Logic/Update/VersionManager.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Update/UpdateFrame.h"
#include "Classes/UI/Update/VersionFrame.h"

void InstallUpdate() {
    Messages::on<MSG_RESP_VERSION_VALID>(
        [](auto& message) { VersionManager::Instance()->RespVersionValid(message); });
    VersionManager::changed.listen([] { VersionFrame::Instance()->Fresh(); });
    Alerts::ok(AlertUpdateFailed, [](const AlertArgs&) { UpdateFrame::Instance()->ReLoad(); });
    Screens::add("UpdateFrame", [] { return UpdateFrame::Instance(); });
    Screens::add("VersionFrame", [] { return VersionFrame::Instance(); });
}
