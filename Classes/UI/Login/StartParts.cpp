#include "Classes/UI/Login/StartParts.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Update/VersionManager.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"
#include "engine/files/Files.h"

namespace {
enum : uint32_t { TextVersion = 10, TextSupport = 34083 };
}

void openSupport() {
    if (g_Lang == 1 || g_Lang == 2 || g_Lang == 17)
        PlatformImpl::getInstance()->BrowserToJump(clientConfig().liveChat);
    else
        PlatformImpl::getInstance()->OpenGrowserSkip(clientConfig().submitBug);
}

void labelSupport(D_Canvas* canvas) {
    canvas->Find<D_Label>("Label")->SetTextId(TextSupport);
    if (g_Lang == 0 || g_Lang > 2) canvas->Find<D_Image>("Image")->SetImage("ui/res/chat_de.png");
}

std::string logo() {
    const std::string own = engine::formatText("ui/res/logo_%d.png", int(g_Lang));
    return engine::exists(own) ? own : "ui/res/logo.png";
}

std::string versionLine() {
    return engine::formatText(GetTextInfo(TextVersion), VersionManager::GetVersion());
}
