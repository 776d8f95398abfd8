// Chat: with all players, on the notice board, in guilds and teams, and private. Simulated players reply.
#include <algorithm>
#include <map>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Net/NetCenter/ChatMessages.h"
#include "Classes/Net/NetCenter/TerritoryMessages.h"
#include "engine/base/FormatText.h"
#include "engine/base/Time.h"
#include "server/Feature.h"
#include "server/Friends.h"
#include "server/GameTexts.h"
#include "server/GuildOffice.h"
#include "server/Heroes.h"
#include "server/TeamRooms.h"

namespace sample {

namespace {

using Chat = MSG_REQUEST_SOCIAL_CHAT;
using Line = MSG_RESP_GETWORLDCHAT_TEMP;
using News = MSG_RESP_CONSORTIACHATBRO;

constexpr size_t KeptLines = 30;

// The last lines of a public channel. Their numbers tell which of them a player has read.
struct Wall {
    struct Entry {
        int64_t number = 0;
        Line line{};
        SOCIAL_HEROINFO hero{};  // shown with the line, if any
    };
    std::vector<Entry> entries;
    int64_t last = 0;
    auto fields() { return std::tie(entries, last); }
};
struct Walls {
    explicit Walls(Account& shared);
    Wall world, board;
    double nextLine = 0;
    uint32_t spoken = 0;
    auto fields() { return std::tie(world, board, nextLine, spoken); }
    Wall& of(int32_t channel) { return channel == Chat::World ? world : board; }
};

// The last lines of each guild. When a member opens the chat, he is sent what he missed within a day.
struct ClubTalk {  // in World::sharedData()
    struct Entry {
        int64_t number = 0;
        double said = 0;
        Chat line{};
        SOCIAL_HEROINFO hero{};  // shown with the line, if any
    };
    std::map<int32_t, std::vector<Entry>> byClub;
    int64_t last = 0;
    auto fields() { return std::tie(byClub, last); }
};

// How far the player has read, and the replies of simulated players that are due.
struct Talks {
    int64_t readWorld = 0, readBoard = 0, heardInClub = 0;
    struct Reply {
        int64_t userId = 0;
        int32_t channel = Chat::Private;
        double when = 0;
    };
    std::vector<Reply> replies;
    uint32_t spoken = 0;
    auto fields() { return std::tie(readWorld, readBoard, heardInClub, replies, spoken); }
};

// Private messages that came while the player was offline. He gets them after signing in.
struct Unheard {
    struct Entry {
        Chat line{};
        SOCIAL_HEROINFO hero{};  // shown with the line, if any
    };
    std::vector<Entry> lines;
    bool isBack = false;  // signed in: until then the client drops chat
    auto fields() { return std::tie(lines); }
};

struct ShownHeroes {  // in World::sharedData(): share ids are unique among all players
    uint16_t last = 0;
};

Line lineOf(Account& who, const std::string& words, ChatContent kind = ChatContent::Words) {
    Line line{};
    line.sender = who.userId;
    line.time = uint32_t(engine::Time::calendar() % Day);
    line.kind = kind;
    ::setText(line.name, who.get<Profile>().name);
    ::setText(line.text, words);
    return line;
}

void hang(Wall& wall, const Line& line, const SOCIAL_HEROINFO& hero = {}) {
    wall.entries.push_back({++wall.last, line, hero});
    if (wall.entries.size() > KeptLines) wall.entries.erase(wall.entries.begin());
}

constexpr const char* gossip[] = {
    "Has anybody seen my other pan?",     "The fog is thick tonight. Lamps on!",
    "Who took the sofa from the bridge?", "Soup is ready. Bring a spoon.",
    "My snail has learnt to whistle.",    "Ten sparks for a left boot, size 7.",
    "The Mayor has fallen asleep again.", "Grumbles at the third hedge!",
    "Good evening from the windy side.",  "Does anyone know how to fold a tent?"};
constexpr const char* answers[] = {"Oh, hello! I was just stirring the soup.",
                                   "Is that so? Tell me more.",
                                   "I'll send the furniture back in spring.",
                                   "Come round, the kettle is on.",
                                   "My snail says the same.",
                                   "Can't talk, there's a Grumble in the hall."};

Account& neighbour(World& world, uint32_t n) {
    return *world.find(FirstNeighbour + n % World::neighbours().size());
}

Walls::Walls(Account& shared) {
    for (uint32_t i = 0; i < 6; ++i) hang(world, lineOf(neighbour(shared.world, i * 2 + 1), gossip[i]));
    for (int i : {1, 3, 5, 2}) {
        const std::string post = "#" + std::to_string(3'400'000 + i);
        hang(board, lineOf(neighbour(shared.world, uint32_t(i)), post));
    }
    Account& seeker = *shared.world.find(FirstVillager + 60);  // a player without a guild
    hang(board, lineOf(seeker, "#3400011#" + std::to_string(seeker.get<Profile>().battlePower())));
}

// --- Heroes that are shown with a line

// Returns a line's text as a number: the id of a shown hero, or the kind of a guild's news. The text may lack
// its final 0.
int numberIn(const char (&said)[64]) { return std::atoi(text(said).c_str()); }

SOCIAL_HEROINFO snapshotOf(const HeroSpec& hero) {
    SOCIAL_HEROINFO seen{};
    seen.hero = hero.kind;
    seen.level = uint8_t(std::min(hero.level, 255u));
    seen.skillLevel = uint8_t(hero.skillLevel);
    seen.talent = hero.talent;
    seen.inscriptionLevel = hero.posyLevel;
    std::ranges::copy(hero.posys, seen.inscriptions);
    seen.soulArmsSkill = hero.soulArms.skill;
    seen.soulArmsLevel = hero.soulArms.level;
    seen.refineCount = hero.soulArms.refineCount;
    std::ranges::copy(hero.soulArms.refines, seen.refines);
    seen.fateLevel = hero.fateLevel;
    seen.protectorLevel = hero.protectorLevel;
    seen.peakLevel = hero.peakLevel;
    std::ranges::copy(hero.skin, seen.skinBonuses);
    return seen;
}

SOCIAL_HEROINFO heroIn(Account& me, const Chat& m) {
    const Hero* hero =
        m.kind == ChatContent::Hero ? me.get<Heroes>().find(uint32_t(numberIn(m.text))) : nullptr;
    return hero ? snapshotOf(specOf(me, *hero)) : SOCIAL_HEROINFO{};
}

void show(Account& to, uint16_t shareId, uint8_t scope, int64_t owner, const SOCIAL_HEROINFO& hero) {
    if (!hero.hero) return;
    to.send(MSG_RESP_SOCIAL_CHAT_HEROINFO{{}, shareId, scope, 0, owner, hero, {}});
}

// --- Lines of the player

// Limits posts on the notice board, which are free and push out older ones.
struct Posts : RateLimit {};

void sayToAll(Account& me, const Chat& m) {
    constexpr double postInterval = 25'000;
    MSG_RESP_WORLDCHAT answer{{}, m.channel, {}, 0};
    answer.result =
        m.channel == Chat::World ? !take(me, Megaphone) : !me.get<Posts>().allows(postInterval, 3);
    if (!answer.result) {
        Line line = lineOf(me, text(m.text), m.kind);
        SOCIAL_HEROINFO hero = heroIn(me, m);
        if (hero.hero) {
            line.shareId = hero.shareId = ++me.world.sharedData().get<ShownHeroes>().last;
            MSG_RESP_GETWORLDCHAT_HEROINFO shown{{}, 1, {hero}};
            for (const auto& [id, account] : me.world.accounts()) account->send(shown);
        }
        hang(me.world.sharedData().get<Walls>().of(m.channel), line, hero);
    }
    me.send(answer);
}

// Makes a line for the client out of a guild's news, which are stored as lines without a sender: `text` is
// the kind, `name` the player, `target` the amount.
MSG_RESP_CONSORTIA_CHATINFO lineOf(const Chat& news, uint32_t language) {
    constexpr uint32_t title = 36139, won = 992764, place = 992765;
    static const std::map<int, uint32_t> texts = {{News::Joined, 36042},        {News::Left, 36043},
                                                  {News::Donated, 36131},       {News::NewLeader, 36045},
                                                  {News::BossOpened, 36183},    {News::BossOver, 992544},
                                                  {News::DefendValues, 991931}, {FortTaken, 992775},
                                                  {FortLost, 992778},           {WarOver, 992763}};
    const int kind = numberIn(news.text), amount = int(news.target);
    const uint32_t fort = kind == FortTaken || kind == FortLost ? uint32_t(std::clamp(amount, 0, 2)) : 0;
    std::string words;
    if (kind == WarPlace)
        words = engine::formatText(gameText(language, amount ? place : won), amount + 1);
    else if (const auto found = texts.find(kind); found != texts.end())
        words = engine::formatText(gameText(language, found->second + fort), translationOf(text(news.name)),
                                   amount);
    MSG_RESP_CONSORTIA_CHATINFO line{};
    ::setText(line.name, gameText(language, title));
    ::setText(line.text, words);
    return line;
}

// Sends the lines that the member hasn't received.
void hearClub(Account& member, const Club& club) {
    int64_t& heard = member.get<Talks>().heardInClub;
    const LanguageScope language(member.language);
    for (const ClubTalk::Entry& entry : member.world.sharedData().get<ClubTalk>().byClub[club.id]) {
        if (entry.number <= heard || now() >= entry.said + ms(Day)) continue;
        heard = entry.number;
        if (!entry.line.sender) {
            member.send(lineOf(entry.line, member.language));
            continue;
        }
        show(member, uint16_t(numberIn(entry.line.text)), 0, entry.line.sender, entry.hero);
        member.send(translatedRecord(entry.line));
    }
}

void keepLine(World& world, const Club& club, const ClubTalk::Entry& line) {
    auto& entries = world.sharedData().get<ClubTalk>().byClub[club.id];
    entries.push_back(line);
    if (entries.size() > KeptLines) entries.erase(entries.begin());
}

void tellClubTalk(World& world, const Club& club, const Chat& line, const SOCIAL_HEROINFO& hero = {}) {
    keepLine(world, club, {++world.sharedData().get<ClubTalk>().last, now(), line, hero});
    for (const ClubMember& member : club.members)
        if (Account* account = world.find(member.userId); account && account->online)
            hearClub(*account, club);
}

void sayInClub(Account& me, const Chat& m) {
    const Club* club = clubOf(me);
    if (!club) return;
    tellClubTalk(me.world, *club, m, heroIn(me, m));
    const auto& members = club->members;
    const int64_t first = members[me.get<Talks>().spoken++ % members.size()].userId;
    if (isSimulated(first)) me.get<Talks>().replies.push_back({first, Chat::OwnGuild, now() + seconds(3)});
}

TeamRoom* teamRoomOf(Account& me, bool defends) { return roomOf(me, defends ? TeamDefences : TeamDungeons); }

void tellTeam(World& world, const TeamRoom& room, const Chat& m, const SOCIAL_HEROINFO& hero = {}) {
    tellRoom(world, room, [&] {
        MSG_REQUEST_SOCIAL_CHAT_CS said{translatedRecord(m), hero};
        said.head = {sizeof said, 1123};
        return said;
    });
}

// Sends a line to everybody in the team's room, including the sender. A simulated player replies.
void sayInRoom(Account& me, const Chat& m) {
    const TeamRoom* room = teamRoomOf(me, m.channel == Chat::TeamDefend);
    if (!room) return;
    tellTeam(me.world, *room, m, heroIn(me, m));
    for (const TeamRoom::Seat& seat : room->seats) {
        if (!isSimulated(seat.userId)) continue;
        me.get<Talks>().replies.push_back({seat.userId, m.channel, now() + seconds(2)});
        break;
    }
}

void tellAlone(Account& to, const Unheard::Entry& said) {
    const LanguageScope language(to.language);
    show(to, uint16_t(numberIn(said.line.text)), 1, to.userId, said.hero);
    to.send(translatedRecord(said.line));
}

void sayTo(Account& me, const Chat& m) {
    Account* other = me.world.find(m.target);
    if (!other || isIn(other->get<Friends>().blocked, me.userId)) return;
    const Unheard::Entry said{m, heroIn(me, m)};
    if (other->online) return tellAlone(*other, said);
    if (isSimulated(other->userId)) {
        if (isOnline(*other))
            me.get<Talks>().replies.push_back({other->userId, Chat::Private, now() + seconds(2)});
        return;
    }
    auto& lines = other->get<Unheard>().lines;
    lines.push_back(said);
    if (lines.size() > KeptLines) lines.erase(lines.begin());
}

void hearAlone(Account& me) {
    Unheard& unheard = me.get<Unheard>();
    if (!unheard.isBack) return;
    for (const Unheard::Entry& said : std::exchange(unheard.lines, {}))
        if (!isIn(me.get<Friends>().blocked, said.line.sender)) tellAlone(me, said);
}

// Sends a guild's call for members to all players. The guild pays for it, so only its managers may send it.
void callForMembers(Account& me, Chat m) {
    Club* club = clubOf(me);
    const int32_t price = tables().guildCosts().InviteMoney;
    if (!club || !isManager(club->find(me.userId)) || club->wealth < price) return;
    club->wealth -= price;
    m.sender = club->banner;
    m.target = club->neededPower;
    m.guild = club->id;
    setText(m.name, club->name);
    for (const auto& [id, account] : me.world.accounts()) account->send(m);
}

void say(Account& me, const Chat& request) {  // message 1121
    Chat m = request;
    m.sender = me.userId;
    ::setText(m.name, me.get<Profile>().name);
    std::ranges::replace_if(m.text, isControlCharacter, ' ');
    switch (m.channel) {
        case Chat::World:
        case Chat::Board: return sayToAll(me, m);
        case Chat::OwnGuild: return sayInClub(me, m);
        case Chat::Private: return sayTo(me, m);
        case Chat::GuildSeeksMembers: return callForMembers(me, m);
        case Chat::TeamDungeon:
        case Chat::TeamDefend: return sayInRoom(me, m);
        case Chat::PanelOpened:
            // Lines that arrived while the panel was closed weren't shown: send them again.
            me.get<Talks>().readWorld = me.get<Talks>().readBoard = 0;
            if (const Club* club = clubOf(me)) hearClub(me, *club);
            return;
        default: return;
    }
}

void read(Account& me, const MSG_REQUEST_VALUE& request) {  // message 1013
    const Wall& wall = me.world.sharedData().get<Walls>().of(request.value);
    int64_t& read = request.value == Chat::World ? me.get<Talks>().readWorld : me.get<Talks>().readBoard;
    MSG_RESP_GETWORLDCHAT m{{}, request.value, 0, {}, {}};
    std::vector<Line> fresh;
    // The heroes that the new lines show.
    MSG_RESP_GETWORLDCHAT_HEROINFO shown{{}, 0, {}};
    for (const Wall::Entry& entry : wall.entries) {
        if (entry.number <= read) continue;
        fresh.push_back(translatedRecord(entry.line));
        if (entry.hero.hero && size_t(shown.count) < std::size(shown.heroes))
            shown.heroes[shown.count++] = entry.hero;
    }
    read = wall.last;
    if (shown.count) me.send(shown);
    if (fresh.size() > std::size(m.items)) fresh.erase(fresh.begin(), fresh.end() - std::size(m.items));
    std::copy(fresh.rbegin(), fresh.rend(), m.items);
    m.count = int32_t(fresh.size());
    if (m.count) me.send(m);
}

// Rate limits, so that no player floods other clients. A long voice clip may pass at once; lines are typed by
// hand.
struct Voice : RateLimit {};
bool maySpeak(Account& me) {
    constexpr double pieceInterval = 50;
    return me.get<Voice>().allows(pieceInterval, 200);
}
struct Pen : RateLimit {};
bool mayWrite(Account& me) {
    constexpr double lineInterval = 1'000;
    return me.get<Pen>().allows(lineInterval, 30);
}

// Sends a voice message to one player or to the guild. Simulated players reply to private ones in writing.
void speak(Account& me, const MSG_REQUEST_VOICECHAT& request) {  // message 1048
    MSG_REQUEST_VOICECHAT m = request;
    m.sender = me.userId;
    const auto sendTo = [&](int64_t userId) {
        Account* other = me.world.find(userId);
        if (other && other != &me && !isIn(other->get<Friends>().blocked, me.userId)) other->send(m);
        return other && m.number == m.count && m.channel == VoiceChannel::Private && isSimulated(userId);
    };
    if (m.channel == VoiceChannel::Private && sendTo(m.target))
        me.get<Talks>().replies.push_back({m.target, Chat::Private, now() + seconds(2)});
    const Club* club = m.channel == VoiceChannel::OwnGuild ? clubOf(me) : nullptr;
    if (club)
        for (const ClubMember& member : club->members) sendTo(member.userId);
}

// Sends a voice message to everybody in the team's room but the speaker.
void speakInRoom(Account& me, const MSG_REQUEST_VOICECHATEX& m) {  // message 1052
    const TeamRoom* room = teamRoomOf(me, m.channel == VoiceChannel::TeamDefend);
    if (!room) return;
    MSG_REQUEST_VOICECHATEX heard = m;
    heard.head.id = 1053;
    heard.sender = me.userId;
    tellRoom(me.world, *room, heard, me.userId);
}

// --- Lines of simulated players

void chatter(Account& me) {
    Talks& talks = me.get<Talks>();
    std::erase_if(talks.replies, [&](const Talks::Reply& reply) {
        if (reply.when > now()) return false;
        Account* other = me.world.find(reply.userId);
        if (!other) return true;
        const bool inRoom = reply.channel == Chat::TeamDungeon || reply.channel == Chat::TeamDefend;
        TeamRoom* room = inRoom ? teamRoomOf(me, reply.channel == Chat::TeamDefend) : nullptr;
        if (inRoom && (!room || room->fights || !room->find(reply.userId))) return true;
        Chat m{};
        m.head = {sizeof m, 1121};
        m.sender = reply.userId;
        m.target = me.userId;
        m.guild = -1;
        m.channel = uint8_t(reply.channel);
        ::setText(m.name, other->get<Profile>().name);
        ::setText(m.text, answers[talks.spoken++ % std::size(answers)]);
        if (reply.channel == Chat::OwnGuild) {
            if (const Club* club = clubOf(*other); club && club == clubOf(me))
                tellClubTalk(me.world, *club, m);
            return true;
        }
        if (!room) {
            me.send(translatedRecord(m));
            return true;
        }
        tellTeam(me.world, *room, m);
        return true;
    });
    Walls& walls = me.world.sharedData().get<Walls>();
    if (walls.nextLine > now()) return;
    const bool first = walls.nextLine == 0;
    walls.nextLine = now() + 20'000;
    if (first) return;
    const uint32_t n = ++walls.spoken;
    hang(walls.world, lineOf(neighbour(me.world, n * 5), gossip[n % std::size(gossip)]));
}

}  // namespace

void keepNews(World& world, const Club& club, const News& news) {
    Chat line{.target = news.amount, .guild = club.id, .channel = Chat::OwnGuild};
    ::setText(line.name, text(news.kind == news.NewLeader ? news.secondName : news.name));
    ::setText(line.text, std::to_string(int(news.kind)));
    const int64_t number = ++world.sharedData().get<ClubTalk>().last;
    const auto members = [&](auto hear) {
        for (const ClubMember& member : club.members)
            if (Account* account = world.find(member.userId); account && account->online) hear(*account);
    };
    // Clients that are online show most news by themselves.
    const bool shownByClient =
        news.kind != News::BossOver && news.kind != News::DefendValues && news.kind < News::KindCount;
    members([&](Account& member) {
        hearClub(member, club);
        if (shownByClient) member.get<Talks>().heardInClub = number;
    });
    keepLine(world, club, {number, now(), line, {}});
    if (!shownByClient) members([&](Account& member) { hearClub(member, club); });
}

void InstallChat() {
    deleteWithGuild(&ClubTalk::byClub);
    on(1013, read);
    on(1048, speak);
    on(1052, speakInRoom);
    on(1121, say);
    onlyWhile(maySpeak, {1048, 1052});
    onlyWhile(mayWrite, {1121});
    eachStep(chatter);
    eachStep(hearAlone);
    whileAway([](Account& me) { me.get<Unheard>().isBack = false; });
    atLogin([](Account& me) {
        me.get<Talks>() = {.spoken = me.get<Talks>().spoken};
        me.get<Unheard>().isBack = true;
    });
}

}  // namespace sample
