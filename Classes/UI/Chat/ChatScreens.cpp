// Installs the screens of the chat and of friends.
#include "Classes/Data/GameStates.h"
#include "Classes/Logic/Chat/Chat.h"
#include "Classes/Logic/Friends/Friends.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Guild/GuildNews.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/JavaEvents.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Chat/ChatFrame.h"
#include "Classes/UI/Chat/ChatHeroInfoFrame.h"
#include "Classes/UI/Chat/EmojiWorldFrame.h"
#include "Classes/UI/Friends/InvitationNotifysFrame.h"
#include "Classes/UI/Friends/PlayerSearchFrame.h"

namespace {

// Requests the guild's call for members, which all players see.
void callForMembers() {
    constexpr const char* noWords = "";  // the game has no input for words of the guild's own
    RequestInvite(Guild::record().guildId, noWords);
    ChatFrame::Instance()->ClearSocialLabelText();
}

}  // namespace

void InstallChatScreens() {
    ChatFrame* chat = ChatFrame::Instance();
    Screens::add("ChatFrame", [] { return ChatFrame::Instance(); });
    Screens::add("EmojiWorldFrame", [] { return EmojiWorldFrame::Instance(); });
    Screens::add("ChatHeroInfoFrame", [] { return ChatHeroInfoFrame::Instance(); });

    Chat::onGuildLine([=](const MSG_REQUEST_SOCIAL_CHAT& m) { chat->Server_RespChat(m); });
    VoiceClips::onClip([=](const VoiceClip& clip) { chat->Server_RespVoiceChat(clip); });
    GuildNews::left.listen([=] { chat->leaveGuild(); });
    GuildNews::onEach([=](const MSG_RESP_CONSORTIACHATBRO& m) { chat->Server_ConsortiaChatBro(m); });
    Messages::on(*chat, &ChatFrame::RespGetWorldChat);
    Messages::on(*chat, &ChatFrame::RespConsortiaChatInfo);
    Messages::on(1123, *chat, &ChatFrame::Server_RespRoomChat);
    Messages::on(*chat, &ChatFrame::RespBlockChatUser);
    Messages::on<MSG_RESP_CHAT_STATUS>([=](auto& m) { chat->setBanned(m.isBanned == 1); });
    PlayerHub::on(PlayerHub::Clear::ChatPanel, [=] { chat->Clear(); });
    FrameManager::Instance()->onState(StateLogin, [=] { chat->Clear(); });
    PlayerHub::on(PlayerHub::Tick::Chat, [=](float seconds) { chat->Update(seconds); });

    Alerts::ok(AlertLinkAccount, [=](const AlertArgs&) { chat->link(); });
    Alerts::ok(AlertCallForMembers, [](const AlertArgs&) { callForMembers(); });
    PaidActions::on(PayGuildInvitation,
                    {.run = [](const PaidArgs&) { callForMembers(); },
                     .opened = [=](const PaidArgs&) { chat->DoExpand(false); },
                     .closed = [=](const PaidArgs&) { chat->DoExpand(true, ChatBoard); }});
    Alerts::ok(AlertMegaphone, [=](bool isEmoji) {
        if (isEmoji)
            EmojiWorldFrame::Instance()->SendEmoji();
        else
            chat->SendWorldChat();
    });
    Alerts::closeButton(AlertMegaphone, [=](const AlertArgs&) { chat->DoExpand(true, ChatWorld); });

    javaEvents().voiceRecorded = VoiceBar::recorded;
    javaEvents().recordingVolume = VoiceBar::setVolume;
    javaEvents().voicePlayed = VoicePlayer::ended;
}

void InstallFriendScreens() {
    Screens::add("InvitationNotifysFrame", [] { return InvitationNotifysFrame::Instance(); });
    Screens::add("PlayerSearchFrame", [] { return PlayerSearchFrame::Instance(); });
    Messages::on(*PlayerSearchFrame::Instance(), &PlayerSearchFrame::RespSearchUser);
    City::addCounter(TipRooms, InvitationNotifysFrame::waiting);
    PlayerHub::onClear([] { InvitationNotifysFrame::Instance()->forgetTalk(); });
    Friends::blocked.listen([](int64_t userId) { InvitationNotifysFrame::Instance()->leave(userId); });
    for (NC::Event change : {NC::FriendApplications, NC::TeamDungeonInvitations, NC::TeamDefendInvitations,
                             NC::GuildInvitations, NC::Talk, NC::CoopInvitations, NC::Hearts})
        NC::AddListener(change, [] {
            City::recount(TipRooms);
            InvitationNotifysFrame::Instance()->Reflash();
        });
}
