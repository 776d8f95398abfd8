// The messages that arrive for the chat: texts, voice clips, and news of the guild.
#include "Classes/Data/Row.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Chat/SharedHeroes.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/UI/Chat/ChatFrame.h"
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
constexpr size_t LongestInBubble = 64;      // longer texts in the guild's chat are cut

// Whether the player is in no guild. Before the guild's record has arrived, this is false.
bool hasNoGuild() { return Guild::record().guildId == NoGuild; }

// Returns a text field of a message, without its last character if that has been cut in two.
template <size_t N>
std::string readText(const char (&field)[N]) {
    return std::string(wholeText(text(field)));
}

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
        case News::BossTimeSet:  // `m.value` is in half hours
            return formatText(GetTextInfo(TextBossHourChanged),
                              formatText("%02d:%02d", m.value / 2, m.value % 2 * 30));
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

ChatLine lineOf(int64_t sender, const std::string& name, ChatContent kind, const std::string& text) {
    const bool own = sender == GetMainPlayer()->GetUserId();
    return {.sender = sender, .bubble = {.name = name, .own = own, .kind = kind, .text = text}};
}

// Returns a line of the world chat, or if `isBoard` a post on the notice board.
ChatLine publicLine(const MSG_RESP_GETWORLDCHAT_TEMP& item, bool isBoard) {
    const std::string words = readText(item.text);
    ChatLine line = lineOf(item.sender, readText(item.name), item.kind, words);
    if (item.isSystem && !isBoard) {
        line.bubble.name = GetTextInfo(TextGame);
        line.notice = words;
    } else {
        line.bubble.time = item.time;
    }
    if (isBoard) {
        line.seeksGuild = Board::categoryOf(words) == BoardSeeksGuild;
        line.bubble.text = Board::textOf(words);
    }
    if (item.kind == ChatContent::Hero)
        if (const SOCIAL_HEROINFO* hero = sharedHeroes->GetWorldChatHeroInfo(item.shareId))
            line.bubble.hero = *hero;
    return line;
}

ChatLine guildNotice(uint32_t title, std::string notice, int banner) {
    ChatLine line;
    line.bubble.name = GetTextInfo(title);
    line.notice = std::move(notice);
    line.isFromGuild = true;
    line.banner = banner;
    return line;
}

}  // namespace

// --- The world and the notice board

void ChatFrame::RespGetWorldChat(const MSG_RESP_GETWORLDCHAT& m) {
    const bool hasItems = m.count >= 1 && m.count <= int(std::size(m.items));
    if (!m_expanded || !IsShow() || m_paused || !hasItems) return;
    const bool isBoard = m.channel == Chat1121::Board;
    const E_ChatFrameTab tab = isBoard ? ChatBoard : ChatWorld;
    ChatLines& lines = m_lines[tab];
    const bool mayRepeat = std::exchange(m_mayRepeat[tab], false);
    for (int i = m.count - 1; i >= 0; --i) {  // the newest is the first item, and the last line
        const MSG_RESP_GETWORLDCHAT_TEMP& item = m.items[i];
        const bool isEmpty = readText(item.name).empty() || readText(item.text).empty();
        if (isEmpty || VoiceClips::muted().contains(item.sender)) continue;
        ChatLine line = publicLine(item, isBoard);
        if (!mayRepeat || !lines.has(line)) lines.add(std::move(line));
    }
}

void ChatFrame::RespBlockChatUser(const MSG_RESP_BLOCKCHATUSER& m) {
    if (!layout() || m.channel != Chat1121::World) return;
    for (int64_t user : Message::entries(m.users, m.count)) m_lines[ChatWorld].removeOf(user);
}

// --- The guild and the team's room

void ChatFrame::Server_RespChat(const Chat1121& m) {
    if (!layout()) return;
    const std::string name = readText(m.name), words = readText(m.text);
    if (m.channel == m.OwnGuild) {
        addToGuild(lineOf(m.sender, name, m.kind, words));
    } else if (m.channel == m.GuildSeeksMembers) {
        const std::string call = formatText(GetTextInfo(TextSeeksMembers), name) + " " + words;
        const auto banner = int(m.sender);  // see MSG_REQUEST_SOCIAL_CHAT
        ChatLine line = guildNotice(TextGuildNews, call, banner);
        line.joins = m.guild;
        line.neededPower = int32_t(m.target);
        m_lines[ChatBoard].add(std::move(line));
    }
}

void ChatFrame::Server_RespRoomChat(const MSG_REQUEST_SOCIAL_CHAT_CS& m) {
    const std::optional<TeamRoomChat> team = teamRoomChat();
    if (!layout() || !team || team->channel != m.channel) return;
    enterRoom();
    ChatLine line = lineOf(m.sender, readText(m.name), m.kind, readText(m.text));
    if (m.kind == ChatContent::Hero) line.bubble.hero = m.hero;
    m_lines[ChatRoom].add(std::move(line));
    countUnread(ChatRoom, Quiet);
}

void ChatFrame::RespConsortiaChatInfo(const MSG_RESP_CONSORTIA_CHATINFO& m) {
    if (!layout()) return;
    std::string words;
    for (char letter : text(m.text)) words += letter == '\n' ? "  " : std::string(1, letter);
    ChatLine line = lineOf(m.sender, readText(m.name), m.kind, words);
    if (words.size() > LongestInBubble) {
        constexpr std::string_view dots = "...";
        line.fullText = words;
        line.bubble.text = std::string(cutText(words, LongestInBubble - dots.size())) + std::string(dots);
    }
    addToGuild(std::move(line));
}

// Adds a message to the guild's page. If it shows a hero, his record has arrived before it.
void ChatFrame::addToGuild(ChatLine line) {
    if (hasNoGuild()) return;
    ChatBubble& bubble = line.bubble;
    if (bubble.kind == ChatContent::Hero)
        if (const SOCIAL_HEROINFO* hero =
                sharedHeroes->GetSocialChatHeroInfo(line.sender, uint16_t(parseNumber(bubble.text.c_str()))))
            bubble.hero = *hero;
    m_lines[ChatGuild].add(std::move(line));
    countUnread(ChatGuild, Quiet);
}

void ChatFrame::Server_RespVoiceChat(const VoiceClip& clip) {
    if (!layout()) return;
    const E_ChatFrameTab tab = clip.channel == VoiceChannel::OwnGuild ? ChatGuild : ChatRoom;
    const std::optional<TeamRoomChat> team = teamRoomChat();
    const bool isInRoom = team && team->voiceChannel == clip.channel;
    // Clips from a guild or room that the player has left are dropped.
    const bool hasLeft = tab == ChatGuild ? hasNoGuild() : !isInRoom;
    if (hasLeft) return voiceClips->forget(clip.index);
    if (tab == ChatRoom) enterRoom();
    ChatLine line = lineOf(clip.speaker, clip.name, ChatContent::Words, "");
    line.clip = clip.index;
    line.bubble.voice = clip.seconds;
    const bool own = line.bubble.own;
    m_lines[tab].add(std::move(line));
    if (!own) countUnread(tab, Loud);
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
    countUnread(ChatGuild, Loud);
}
