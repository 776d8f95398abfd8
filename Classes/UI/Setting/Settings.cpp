// Installs the settings window and the language screen.
#include "Classes/Logic/Start/StartNews.h"
#include "Classes/Platform/base/JavaEvents.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Setting/LangFrame.h"
#include "Classes/UI/Setting/SettingFrame.h"

void InstallSettings() {
    Screens::add("SettingFrame", [] { return SettingFrame::Instance(); });
    Screens::add("LangFrame", [] { return LangFrame::Instance(); });

    StartNews::accountLinked.listen([] { SettingFrame::Instance()->UnDisplayBindCanvs(); });
    javaEvents().googleAccount = [](const std::string& account, const std::string& token) {
        SettingFrame::Instance()->DoAccountBind(account, token);
    };
    javaEvents().partnerRedDot = [](bool shown) { SettingFrame::Instance()->SetLumoxaRound(shown); };
}
