#include "Classes/UI/Login/StartParts.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Update/VersionManager.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/base/Languages.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"
#include "engine/files/Files.h"

namespace {
enum : uint32_t { TextVersion = 10 };
}

void openSupport() {
    if (g_Lang == Language::Chinese || g_Lang == Language::English || g_Lang == Language::Persian)
        PlatformImpl::getInstance()->BrowserToJump(clientConfig().liveChat);
    else
        PlatformImpl::getInstance()->OpenGrowserSkip(clientConfig().submitBug);
}

void labelSupport(D_Canvas* canvas) {
    canvas->Find<D_Label>("Label")->SetTextId(Texts::Support);
    // The layout's own picture is for Chinese and English.
    if (g_Lang != Language::Chinese && g_Lang != Language::English)
        canvas->Find<D_Image>("Image")->SetImage("ui/res/chat_de.png");
}

std::string logo() {
    const std::string own = engine::formatText("ui/res/logo_%d.png", int(g_Lang));
    return engine::exists(own) ? own : "ui/res/logo.png";
}

std::string versionLine() {
    return engine::formatText(GetTextInfo(TextVersion), VersionManager::GetVersion());
}

void listLanguages(BaseFrame* screen, D_Canvas* canvas, std::function<void()> putAway) {
    auto* list = canvas->Find<D_ListBox>("LangListBox");
    list->RemoveAll();
    for (const auto& [id, language] : textTables().languages()) {
        if (id == g_Lang) continue;
        D_Canvas* item = list->Append();
        if (!item) continue;
        item->SetText("ItemCanvs.LangLabel", language->Name);
        const auto choose = [id = id, putAway] {
            putAway();
            GameLogic::Instance()->LangChange(id);
        };
        onTap(item->Find("ItemCanvs"), screen, choose, Silent);
    }
}
