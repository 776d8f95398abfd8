#include "Classes/Logic/Chat/Chat.h"

#include "Classes/Data/GuildTables.h"
#include "Classes/Logic/Chat/Contacts.h"
#include "Classes/Logic/Chat/SharedHeroes.h"
#include "Classes/Logic/Chat/VoiceClips.h"
#include "Classes/Logic/Friends/Friends.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Player/PlayerNews.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Signal.h"

namespace {

enum : uint32_t { TextSaidAMomentAgo = 34823, TextSilenced = 34824, TextNeedsMegaphone = 34827 };

Signal<const MSG_REQUEST_SOCIAL_CHAT&> guildLine;

void RespChat(const MSG_REQUEST_SOCIAL_CHAT& m) {
    if (m.channel == m.Private) return playerContacts->Server_RespChat(m);
    guildLine(m);
    const bool ownGuildCalls = m.channel == m.GuildSeeksMembers && m.guild == Guild::record().guildId;
    if (!ownGuildCalls) return;
    // The guild has paid for its call for members.
    Guild::edit([](MSG_RESP_CONSORTIAMYSELF& guild) {
        guild.wealth = std::max(0, guild.wealth - guildTables().guildCosts().InviteMoney);
    });
    Guild::settingsChanged();
}

void RespWorldChat(const MSG_RESP_WORLDCHAT& m) {
    if (m.channel != MSG_REQUEST_SOCIAL_CHAT::World) return;  // answers to posts on the board aren't shown
    using Answer = MSG_RESP_WORLDCHAT;
    switch (Answer::Result(m.result)) {
        case Answer::Posted: return;
        case Answer::Refused: return say(TextNeedsMegaphone);
        case Answer::JustSaid: return say(TextSaidAMomentAgo);
        case Answer::Silenced: return say(TextSilenced);
    }
}

void RespVoiceChat(const auto& m) { voiceClips->Server_RespVoiceChat(m, m.data); }

}  // namespace

void Chat::onGuildLine(std::function<void(const MSG_REQUEST_SOCIAL_CHAT&)> listener) {
    guildLine.listen(std::move(listener));
}

void InstallChat() {
    PlayerNews::leaving.listen([] { playerContacts->SaveChatList(); });
    Friends::loading.listen([] {
        if (const auto contacts = playerContacts->talkedTo(); !contacts.empty())
            RequestRecentContact(contacts);
    });
    Friends::blocked.listen([](int64_t userId) { playerContacts->forget(userId); });
    Messages::on<MSG_REQUEST_SOCIAL_CHAT>(1121, RespChat);
    Messages::on<MSG_RESP_WORLDCHAT>(RespWorldChat);
    Messages::on<MSG_REQUEST_VOICECHAT>(1048, [](auto& m) { RespVoiceChat(m); });
    Messages::on<MSG_REQUEST_VOICECHATEX>(1053, [](auto& m) { RespVoiceChat(m); });
    Messages::on(*sharedHeroes, &SharedHeroes::Server_RespSocialChatHeroInfo);
    Messages::on(*sharedHeroes, &SharedHeroes::Server_RespWorldChatHeroInfo);
    // Message 1228 lists recent contacts. Blocked players arrive in the same record, with another number.
    Messages::on(1228, *playerContacts, &Contacts::Server_RespRecentContact);
    PlayerHub::on(PlayerHub::Snapshot::Chat,
                  [](const MSG_RESP_ROLEINFO&) { playerContacts->InitChatList(ownId()); });
}
