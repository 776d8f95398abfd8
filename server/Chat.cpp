// Chat: receives all lines of players, and handles private lines, lines to teams, and voice messages.
// Simulated players reply.
#include <algorithm>

#include "Classes/Data/StaticDB.h"
#include "server/Chat.h"
#include "server/Feature.h"
#include "server/Friends.h"
#include "server/GuildOffice.h"
#include "server/Heroes.h"
#include "server/TeamRooms.h"

namespace sample {

namespace {

// Private messages that arrived while the player was offline. He gets them after signing in.
struct Unheard {
    struct Entry {
        Chat line{};
        SOCIAL_HEROINFO hero{};  // shown with the line, if any
    };
    std::vector<Entry> lines;
    bool isBack = false;  // signed in: until then the client drops chat
    auto fields() { return std::tie(lines); }
};

constexpr const char* answers[] = {"Oh, hello! I was just stirring the soup.",
                                   "Is that so? Tell me more.",
                                   "I'll send the furniture back in spring.",
                                   "Come round, the kettle is on.",
                                   "My snail says the same.",
                                   "Can't talk, there's a Grumble in the hall."};

using ShownHero = MSG_RESP_SOCIAL_CHAT_HEROINFO;

// --- Lines of the player

TeamRoom* teamRoomOf(Account& me, int32_t channel) {
    return roomOf(me, channel == Chat::TeamDefend ? TeamDefences : TeamDungeons);
}

// Lets a simulated player reply in this channel after a moment.
void replyLater(Account& me, int64_t userId, int32_t channel) {
    constexpr double pause = 2;  // seconds
    me.get<Talks>().replies.push_back({.userId = userId, .channel = channel, .when = now() + seconds(pause)});
}

void tellTeam(World& world, const TeamRoom& room, const Chat& m, const SOCIAL_HEROINFO& hero = {}) {
    tellRoom(world, room, [&] {
        MSG_REQUEST_SOCIAL_CHAT_CS said{translatedRecord(m), hero};
        said.head = {sizeof said, 1123};
        return said;
    });
}

// Sends a line to everybody in the team's room, including the sender. If simulated players are there, one of
// them replies.
void sayInRoom(Account& me, const Chat& m) {
    const TeamRoom* room = teamRoomOf(me, m.channel);
    if (!room) return;
    tellTeam(me.world, *room, m, heroIn(me, m));
    const auto replier = std::ranges::find_if(room->seats, isSimulated, &TeamRoom::Seat::userId);
    if (replier != room->seats.end()) replyLater(me, replier->userId, m.channel);
}

void sendPrivateLine(Account& to, const Unheard::Entry& said) {
    const LanguageScope language(to.language);
    const auto shareId = uint16_t(numberIn(said.line.text));
    showHero(to, shareId, ShownHero::ToFriend, to.userId, said.hero);
    to.send(translatedRecord(said.line));
}

void sayTo(Account& me, const Chat& m) {
    Account* other = me.world.find(m.target);
    if (!other || isIn(other->get<Friends>().blocked, me.userId)) return;
    const Unheard::Entry said{m, heroIn(me, m)};
    if (other->online) return sendPrivateLine(*other, said);
    if (isSimulated(other->userId)) {
        if (isOnline(*other)) replyLater(me, other->userId, Chat::Private);
        return;
    }
    auto& lines = other->get<Unheard>().lines;
    lines.push_back(said);
    if (lines.size() > KeptLines) lines.erase(lines.begin());
}

void sendUnheard(Account& me) {
    Unheard& unheard = me.get<Unheard>();
    if (!unheard.isBack) return;
    for (const Unheard::Entry& said : std::exchange(unheard.lines, {}))
        if (!isIn(me.get<Friends>().blocked, said.line.sender)) sendPrivateLine(me, said);
}

// Sends a guild's call for members to all players. The guild pays for it, so only its managers may send it.
void callForMembers(Account& me, Chat m) {
    Club* club = clubOf(me);
    const int32_t price = tables().guildCosts().InviteMoney;
    if (!club || !isManager(club->find(me.userId)) || club->wealth < price) return;
    club->wealth -= price;
    // For this channel, the fields have other contents than for lines; see the record.
    m.sender = club->banner;
    m.target = club->neededPower;
    m.guild = club->id;
    setText(m.name, club->name);
    for (const auto& [id, account] : me.world.accounts()) account->send(m);
}

void say(Account& me, const Chat& request) {  // message 1121
    Chat m = request;
    m.sender = me.userId;
    ::setText(m.name, me.get<Profile>().name);  // in English: it is translated for each reader
    std::ranges::replace_if(m.text, isControlCharacter, ' ');
    switch (Chat::Channel(m.channel)) {
        case Chat::World:
        case Chat::Board: return sayToAll(me, m);
        case Chat::OwnGuild: return sayInClub(me, m);
        case Chat::Private: return sayTo(me, m);
        case Chat::GuildSeeksMembers: return callForMembers(me, m);
        case Chat::TeamDungeon:
        case Chat::TeamDefend: return sayInRoom(me, m);
        case Chat::PanelOpened:
            // Lines that arrived while the panel was closed weren't shown: the client gets those of the world
            // and the board again when it requests them. Of his guild's lines the player is sent those that
            // he has missed.
            me.get<Talks>().readWorld = me.get<Talks>().readBoard = 0;
            if (const Club* club = clubOf(me)) sendGuildLines(me, *club);
            return;
    }
}

// Rate limits, so that no player floods other clients. A long voice clip may pass at once; lines are typed by
// hand.
struct Voice : RateLimit {};
bool maySpeak(Account& me) {
    constexpr double pieceInterval = 50;
    constexpr int longestClip = 200;  // pieces
    return me.get<Voice>().allows(pieceInterval, longestClip);
}
struct Pen : RateLimit {};
bool mayWrite(Account& me) {
    constexpr double lineInterval = 1'000;
    constexpr int linesAtOnce = 30;
    return me.get<Pen>().allows(lineInterval, linesAtOnce);
}

// Sends a piece of a voice clip to one player or to the guild.
void speak(Account& me, const MSG_REQUEST_VOICECHAT& request) {  // message 1048
    MSG_REQUEST_VOICECHAT m = request;
    m.sender = me.userId;
    const auto sendTo = [&](int64_t userId) {
        Account* other = me.world.find(userId);
        if (other && other != &me && !isIn(other->get<Friends>().blocked, me.userId)) other->send(m);
    };
    if (m.channel == VoiceChannel::Private) {
        sendTo(m.target);
        // Simulated players reply to the whole clip, in writing.
        const bool isLastPiece = m.number == m.count;
        if (isLastPiece && isSimulated(m.target) && me.world.find(m.target))
            replyLater(me, m.target, Chat::Private);
    }
    const Club* club = m.channel == VoiceChannel::OwnGuild ? clubOf(me) : nullptr;
    if (club)
        for (const ClubMember& member : club->members) sendTo(member.userId);
}

// Sends a piece of a voice clip to everybody in the team's room but the speaker.
void speakInRoom(Account& me, const MSG_REQUEST_VOICECHATEX& m) {  // message 1052
    const bool defends = m.channel == VoiceChannel::TeamDefend;
    const TeamRoom* room = roomOf(me, defends ? TeamDefences : TeamDungeons);
    if (!room) return;
    MSG_REQUEST_VOICECHATEX heard = m;
    heard.head.id = 1053;
    heard.sender = me.userId;
    tellRoom(me.world, *room, heard, me.userId);
}

// --- Lines of simulated players

// Sends the reply of a simulated player. A team only gets it if he is still in the team and the battle hasn't
// begun, a guild only if he and the player are both members.
void sendReply(Account& me, const Talks::Reply& reply) {
    Account* speaker = me.world.find(reply.userId);
    if (!speaker) return;
    const bool inRoom = reply.channel == Chat::TeamDungeon || reply.channel == Chat::TeamDefend;
    TeamRoom* room = inRoom ? teamRoomOf(me, reply.channel) : nullptr;
    if (inRoom && (!room || room->fights || !room->find(reply.userId))) return;
    auto m = blank<Chat>(1121);
    m.sender = reply.userId;
    m.target = me.userId;
    m.guild = -1;
    m.channel = uint8_t(reply.channel);
    // Name and text are in English, and are translated for each reader.
    ::setText(m.name, speaker->get<Profile>().name);
    ::setText(m.text, answers[me.get<Talks>().spoken++ % std::size(answers)]);
    if (room) {
        tellTeam(me.world, *room, m);
    } else if (reply.channel == Chat::OwnGuild) {
        const Club* club = clubOf(*speaker);
        if (club && club == clubOf(me)) tellClubTalk(me.world, *club, m);
    } else {
        me.send(translatedRecord(m));
    }
}

void sendReplies(Account& me) {
    std::erase_if(me.get<Talks>().replies, [&](const Talks::Reply& reply) {
        if (reply.when > now()) return false;
        sendReply(me, reply);
        return true;
    });
}

}  // namespace

// --- Heroes that are shown with a line

// The text may lack its final 0.
int numberIn(const char (&said)[64]) { return std::atoi(text(said).c_str()); }

static SOCIAL_HEROINFO snapshotOf(const HeroSpec& hero) {
    SOCIAL_HEROINFO seen{};
    seen.kind = hero.kind;
    seen.level = uint8_t(std::min(hero.level, 255u));
    seen.skillLevel = uint8_t(hero.skillLevel);
    seen.talent = hero.talent;
    seen.posyLevel = hero.posyLevel;
    seen.posys = hero.posys;
    seen.soulArmsSkill = hero.soulArms.skill;
    seen.soulArmsLevel = hero.soulArms.level;
    seen.refineCount = hero.soulArms.refineCount;
    std::ranges::copy(hero.soulArms.refines, seen.refines);
    seen.fateLevel = hero.fateLevel;
    seen.protectorLevel = hero.protectorLevel;
    seen.peakLevel = hero.peakLevel;
    seen.skin = hero.skin;
    return seen;
}

SOCIAL_HEROINFO heroIn(Account& me, const Chat& m) {
    const Hero* hero =
        m.kind == ChatContent::Hero ? me.get<Heroes>().find(uint32_t(numberIn(m.text))) : nullptr;
    return hero ? snapshotOf(specOf(me, *hero)) : SOCIAL_HEROINFO{};
}

void showHero(Account& to, uint16_t shareId, ShownHero::Scope scope, int64_t userId,
              const SOCIAL_HEROINFO& hero) {
    if (hero.kind) to.send(ShownHero{.shareId = shareId, .scope = scope, .userId = userId, .hero = hero});
}

void InstallChat() {
    on(1048, speak);
    on(1052, speakInRoom);
    on(1121, say);
    onlyWhile(maySpeak, {1048, 1052});
    onlyWhile(mayWrite, {1121});
    eachStep(sendReplies);
    eachStep(sendUnheard);
    whileAway([](Account& me) { me.get<Unheard>().isBack = false; });
    atLogin([](Account& me) {
        // The client starts with empty lists, so it gets the last lines again.
        me.get<Talks>() = {.spoken = me.get<Talks>().spoken};
        me.get<Unheard>().isBack = true;
    });
}

}  // namespace sample
