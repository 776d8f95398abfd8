#include "Classes/UI/Guild/InviteFrame.h"

#include "Classes/Data/GuildTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Widgets/D_EditBox.h"

namespace {
enum : uint32_t { TextTitle = 36047 };
constexpr int MostBytes = 64;  // limit for the invitation's text
}  // namespace

void InviteFrame::_initUI() {
    GuildPopFrame::_initUI();
    get<D_EditBox>("ContentEdit")->setInputMaxLength(MostBytes);
    onClick("SubMitCanvas", [this] {
        if (Guild::isManager())
            RequestInvite(Guild::record().guildId, get<D_EditBox>("ContentEdit")->GetText());
        closeToCaller();
    });
}

void InviteFrame::_setText() {
    GuildPopFrame::_setText();
    SetTitle(GetTextInfo(TextTitle));
}

void InviteFrame::_initData() {
    GuildPopFrame::_initData();
    get<D_EditBox>("ContentEdit")->SetText("");
    setText("SubMitCanvas.NumLabel", std::to_string(guildTables().guildCosts().InviteMoney));
}
