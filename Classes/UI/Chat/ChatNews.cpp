// The messages that arrive for the chat: texts, voice clips, and news of the guild.
#include "Classes/Data/GameStates.h"
#include "Classes/Data/Lists.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/ItemShops.h"
#include "Classes/Logic/Chat/SharedHeroes.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Net/NetCenter/TerritoryMessages.h"
#include "Classes/UI/Chat/ChatFrame.h"
#include "Classes/UI/Chat/ChatRoom.h"
#include "engine/base/FormatText.h"
#include "engine/base/Utf8.h"

using namespace engine;
using Chat1121 = MSG_REQUEST_SOCIAL_CHAT;

namespace {

enum : uint32_t {
    TextBossHourChanged = 34630,
    TextFlameLit = 34633,
    TextGame = 34825,
    TextHasJoined = 36042,
    TextHasLeft = 36043,
    TextLeadsTheClub = 36045,
    TextSeeksMembers = 36046,
    TextHasGivenKeepsakes = 36131,
    TextGuildNews = 36139,
    TextBossAwake = 36183,
    TextTerritory = 101010,
    TextGiftWaits = 101031
};
constexpr bool Loud = true, Quiet = false;  // whether a new message makes a sound
constexpr size_t ShortText = 64;            // longer texts in the guild's chat are cut

// The text for news of the guild; empty for kinds that have none here.
std::string wordsOf(const MSG_RESP_CONSORTIACHATBRO& m) {
    const std::string name = text(m.name);
    using News = MSG_RESP_CONSORTIACHATBRO;
    switch (News::Kind(m.kind)) {
        case News::Joined: return formatText(GetTextInfo(TextHasJoined), name);
        case News::Left: return formatText(GetTextInfo(TextHasLeft), name);
        case News::Donated: return formatText(GetTextInfo(TextHasGivenKeepsakes), name, m.amount);
        case News::NewLeader:  // `m.name` is the former leader
            return formatText(GetTextInfo(TextLeadsTheClub), text(m.secondName));
        case News::BossOpened: return GetTextInfo(TextBossAwake);
        case News::BossTimeSet:
            return formatText(GetTextInfo(TextBossHourChanged),
                              formatText("%02d:%d0", m.value / 2, m.value % 2 ? 3 : 0));
        case News::FlameLit: return GetTextInfo(TextFlameLit);
        case News::GiftWaits: return GetTextInfo(TextGiftWaits);
        case News::Edited:
        case News::BuffRaised:
        case News::BossOver:
        case News::JobChanged:
        case News::WealthChanged:
        case News::DomainBuilding:
        case News::RenameItems:
        case News::Renamed:
        case News::HeroJoined:
        case News::DefendValues:
        case News::KindCount: break;
    }
    return "";
}

ChatLine guildNotice(uint32_t from, std::string notice, int banner) {
    ChatLine line;
    line.bubble.name = GetTextInfo(from);
    line.notice = std::move(notice);
    line.isFromGuild = true;
    line.banner = banner;
    return line;
}

}  // namespace

ChatLine ChatFrame::lineOf(int64_t sender, const std::string& name, ChatContent kind,
                           const std::string& text) const {
    ChatLine line;
    line.sender = sender;
    line.bubble = {.name = name, .own = sender == GetMainPlayer()->GetUserId(), .kind = kind, .text = text};
    return line;
}

void ChatFrame::RespGetWorldChat(const MSG_RESP_GETWORLDCHAT& m) {
    const bool board = m.channel == Chat1121::Board;
    if (!m_expanded || !IsShow() || m_paused || m.count < 1 || m.count > int(std::size(m.items))) return;
    ChatLines& lines = m_lines[board ? ChatBoard : ChatWorld];
    const bool mayRepeat = std::exchange(m_mayRepeat[board], false);
    for (int i = m.count - 1; i >= 0; --i) {
        const MSG_RESP_GETWORLDCHAT_TEMP& item = m.items[i];
        const std::string name(wholeText(text(item.name))), words(wholeText(text(item.text)));
        if (VoiceClips::muted().contains(item.sender) || name.empty() || words.empty()) continue;
        ChatLine line = lineOf(item.sender, name, item.kind, words);
        if (item.isSystem && !board) {
            line.bubble.name = GetTextInfo(TextGame);
            line.notice = words;
        } else {
            line.bubble.time = item.time;
        }
        if (board) {
            line.seeksGuild = Board::categoryOf(words) == BoardSeeksGuild;
            line.bubble.text = Board::textOf(words);
        }
        if (item.kind == ChatContent::Hero)
            if (const SOCIAL_HEROINFO* hero = sharedHeroes->GetWorldChatHeroInfo(item.shareId))
                line.bubble.hero = *hero;
        if (!mayRepeat || !lines.has(line)) lines.add(std::move(line));
    }
}

void ChatFrame::Server_RespChat(const Chat1121& m) {
    if (!layout()) return;
    const std::string name(wholeText(text(m.name))), words(wholeText(text(m.text)));
    if (m.channel == m.OwnGuild) {
        sayInGuild(lineOf(m.sender, name, m.kind, words));
    } else if (m.channel == m.GuildSeeksMembers) {
        ChatLine line = guildNotice(
            TextGuildNews, formatText(GetTextInfo(TextSeeksMembers), name) + " " + words, int(m.sender));
        line.joins = m.guild;
        line.neededPower = int32_t(m.target);
        m_lines[ChatBoard].add(std::move(line));
    }
}

void ChatFrame::Server_RespRoomChat(const MSG_REQUEST_SOCIAL_CHAT_CS& m) {
    if (!layout() || chatRoom() != m.channel) return;
    enterRoom();
    ChatLine line =
        lineOf(m.sender, std::string(wholeText(text(m.name))), m.kind, std::string(wholeText(text(m.text))));
    if (m.kind == ChatContent::Hero) line.bubble.hero = m.hero;
    m_lines[ChatRoom].add(std::move(line));
    count(ChatRoom, Quiet);
}

void ChatFrame::RespConsortiaChatInfo(const MSG_RESP_CONSORTIA_CHATINFO& m) {
    if (!layout()) return;
    std::string words = text(m.text);
    for (size_t at; (at = words.find('\n')) != std::string::npos;) words.replace(at, 1, "  ");
    ChatLine line = lineOf(m.sender, std::string(wholeText(text(m.name))), m.kind, words);
    if (words.size() > ShortText) {
        line.whole = words;
        line.bubble.text = std::string(cutText(words, ShortText - 3)) + "...";
    }
    sayInGuild(std::move(line));
}

// Adds a message to the guild's page. If it shows a hero, his record has arrived before it.
void ChatFrame::sayInGuild(ChatLine line) {
    if (Guild::record().guildId == NoGuild) return;  // the player has just left it
    ChatBubble& bubble = line.bubble;
    if (bubble.kind == ChatContent::Hero)
        if (const SOCIAL_HEROINFO* hero =
                sharedHeroes->GetSocialChatHeroInfo(line.sender, uint16_t(parseNumber(bubble.text.c_str()))))
            bubble.hero = *hero;
    m_lines[ChatGuild].add(std::move(line));
    count(ChatGuild, Quiet);
}

void ChatFrame::RespBlockChatUser(const MSG_RESP_BLOCKCHATUSER& m) {
    if (!layout() || m.channel != Chat1121::World) return;
    for (int64_t user : Message::entries(m.users, m.count)) m_lines[ChatWorld].removeOf(user);
}

void ChatFrame::Server_RespVoiceChat(const VoiceClip& clip) {
    if (!layout()) return;
    const int tab = clip.channel == VoiceChannel::OwnGuild ? ChatGuild : ChatRoom;
    // Clips from a guild or room that the player has left are dropped.
    if (tab == ChatGuild ? Guild::record().guildId == NoGuild : clip.channel != roomChannel())
        return voiceClips->forget(clip.index);
    if (tab == ChatRoom) enterRoom();
    ChatLine line = lineOf(clip.speaker, clip.name, ChatContent::Words, "");
    line.clip = clip.index;
    line.bubble.voice = clip.seconds;
    const bool own = line.bubble.own;
    m_lines[size_t(tab)].add(std::move(line));
    if (!own) count(tab, Loud);
}

void ChatFrame::Server_ConsortiaChatBro(const MSG_RESP_CONSORTIACHATBRO& m) {
    if (!layout() || m.guildId != Guild::record().guildId) return;
    if (std::string words = wordsOf(m); !words.empty())
        m_lines[ChatGuild].add(guildNotice(TextGuildNews, std::move(words), m.banner));
}

void ChatFrame::ConsortiaTerritoryBro(const std::string& text) {
    if (!layout() || !Guild::isMember()) return;
    ChatLine line = guildNotice(TextTerritory, text, Guild::record().banner);
    line.bubble.time = GetMainPlayer()->GetServerTime2();
    m_lines[ChatGuild].add(std::move(line));
    count(ChatGuild, Loud);
}
