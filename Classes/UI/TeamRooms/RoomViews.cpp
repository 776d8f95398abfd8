#include "Classes/UI/TeamRooms/RoomViews.h"

#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/TeamRooms/TeamRooms.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Chat/ChatFrame.h"
#include "Classes/UI/TeamRooms/InviteFriendFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

void RoomViews::showCountdown(D_Canvas* canvas, bool counts, int seconds) {
    constexpr float grows = 2, growing = 0.6f, fading = 1;
    canvas->setVisible(counts);
    if (!counts) return;
    auto* label = canvas->Find<D_Label>("LabelTime");
    label->SetText(secondsText(seconds));
    label->stopActions();
    label->StopFadeOut();
    label->setVisible(true);
    label->setScale(1);
    label->run(engine::ScaleBy::create(growing, grows));
    label->FadeOut(fading);
}

void RoomViews::showButtons(D_Canvas* buttons, bool leads, const std::string& host, bool full,
                            const ReadyCountdown& countdown, int guildWait) {
    constexpr uint32_t TextWaitsFor = 992913;
    buttons->Show("WaitCanvas", !host.empty() && countdown.left < 0);
    buttons->SetText("WaitCanvas.Label", engine::formatText(GetTextInfo(TextWaitsFor), host));
    for (const char* button : {"ConsortiaInviteCanvs", "FriendInviteCanvs", "BeginBattleCanvs"})
        buttons->Show(button, leads);
    buttons->Enable("BeginBattleCanvs", !countdown.runs());
    const bool invites = leads && !full && countdown.left < 0;
    buttons->Enable("FriendInviteCanvs", invites);
    buttons->Enable("ConsortiaInviteCanvs", invites && Guild::isMember() && guildWait <= 0);
    const std::string guild = GetTextInfo(Texts::Club);
    buttons->SetText("ConsortiaInviteCanvs.Label",
                     guildWait > 0 && !countdown.runs() ? nameAndCount(guild, guildWait) : guild);
    InviteFriendFrame::Instance()->Refresh();
}

void RoomViews::openChat() {
    ChatFrame::Instance()->Close();
    ChatFrame::Instance()->Show();
}

void RoomViews::closeChat() {
    ChatFrame::Instance()->Close();
    if (const GameFrame* city = GameFrame::Instance(); city && city->IsShow()) ChatFrame::Instance()->Show();
}
