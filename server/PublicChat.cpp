// The chat with all players, and the notice board.
#include <algorithm>

#include "Classes/Data/ItemKinds.h"
#include "engine/base/Time.h"
#include "server/Chat.h"
#include "server/Feature.h"

namespace sample {

namespace {

using Line = MSG_RESP_GETWORLDCHAT_TEMP;

// The last lines of a public channel. Their numbers tell which of them a player has read.
struct Wall {
    struct Entry {
        int64_t number = 0;
        Line line{};
        SOCIAL_HEROINFO hero{};  // shown with the line, if any
    };
    std::vector<Entry> entries;
    int64_t last = 0;  // number of the newest line
    auto fields() { return std::tie(entries, last); }
};
struct Walls {  // in World::sharedData()
    explicit Walls(Account& shared);
    Wall world, board;
    double nextLine = 0;  // when a simulated player says something to the world; 0: not set yet
    uint32_t spoken = 0;  // rises with each of these lines, to vary the player and his words
    auto fields() { return std::tie(world, board, nextLine, spoken); }
    Wall& of(int32_t channel) { return channel == Chat::World ? world : board; }
};

struct ShownHeroes {  // in World::sharedData(), since the heroes of all players are numbered together
    uint16_t last = 0;
};

// The texts are stored in English, and translated for each reader.
Line lineOf(Account& who, const std::string& words, ChatContent kind = ChatContent::Words) {
    Line line{};
    line.sender = who.userId;
    line.time = uint32_t(engine::Time::calendar() % Day);
    line.kind = kind;
    ::setText(line.name, who.get<Profile>().name);
    ::setText(line.text, words);
    return line;
}

void write(Wall& wall, const Line& line, const SOCIAL_HEROINFO& hero = {}) {
    ++wall.last;
    wall.entries.push_back({.number = wall.last, .line = line, .hero = hero});
    if (wall.entries.size() > KeptLines) wall.entries.erase(wall.entries.begin());
}

constexpr const char* gossip[] = {
    "Has anybody seen my other pan?",     "The fog is thick tonight. Lamps on!",
    "Who took the sofa from the bridge?", "Soup is ready. Bring a spoon.",
    "My snail has learnt to whistle.",    "Ten sparks for a left boot, size 7.",
    "The Mayor has fallen asleep again.", "Grumbles at the third hedge!",
    "Good evening from the windy side.",  "Does anyone know how to fold a tent?"};

// `n` may be any number: after the last player, the first one follows again.
Account& simulatedPlayer(World& world, uint32_t n) {
    return *world.find(FirstSimulated + n % World::simulatedPlayers().size());
}

// Both channels begin with some lines. BoardComposer.h describes the posts on the board.
Walls::Walls(Account& shared) {
    constexpr uint32_t firstLines = 6;
    for (uint32_t i = 0; i < firstLines; ++i)
        write(world, lineOf(simulatedPlayer(shared.world, i * 2 + 1), gossip[i]));
    // Ids of texts: small talk begins at `talk` + 1.
    constexpr uint32_t talk = 3'400'000, seeksGuild = 3'400'011;
    for (uint32_t i : {1, 3, 5, 2})
        write(board, lineOf(simulatedPlayer(shared.world, i), "#" + std::to_string(talk + i)));
    constexpr int64_t withoutGuild = FirstVillager + 60;
    Account& seeker = *shared.world.find(withoutGuild);
    const uint32_t power = seeker.get<Profile>().battlePower();
    write(board, lineOf(seeker, "#" + std::to_string(seeksGuild) + "#" + std::to_string(power)));
}

// Sends the lines of a channel that the player hasn't read yet, at most as many as the message can hold.
void sendNewLines(Account& me, const MSG_REQUEST_VALUE& request) {  // message 1013
    const int32_t channel = request.value;
    const Wall& wall = me.world.sharedData().get<Walls>().of(channel);
    int64_t& lastRead = channel == Chat::World ? me.get<Talks>().readWorld : me.get<Talks>().readBoard;
    std::vector<Line> lines;
    MSG_RESP_GETWORLDCHAT_HEROINFO heroes{};  // the heroes that these lines show
    for (const Wall::Entry& entry : wall.entries) {
        if (entry.number <= lastRead) continue;
        lines.push_back(translatedRecord(entry.line));
        if (entry.hero.kind && size_t(heroes.count) < std::size(heroes.heroes)) {
            heroes.heroes[heroes.count] = entry.hero;
            ++heroes.count;
        }
    }
    lastRead = wall.last;
    if (heroes.count) me.send(heroes);
    if (lines.empty()) return;
    MSG_RESP_GETWORLDCHAT m{.channel = channel};
    m.count = int32_t(std::min(lines.size(), std::size(m.items)));
    std::copy_n(lines.rbegin(), m.count, m.items);  // the newest first
    me.send(m);
}

void addGossip(Account& me) {
    constexpr double interval = 20'000;
    Walls& walls = me.world.sharedData().get<Walls>();
    if (walls.nextLine > now()) return;
    const bool isFirstCall = walls.nextLine == 0;
    walls.nextLine = now() + interval;
    if (isFirstCall) return;  // the channel already has its first lines
    const uint32_t n = ++walls.spoken;
    constexpr uint32_t step = 5;  // so that neighbours in the list don't speak one after the other
    write(walls.world, lineOf(simulatedPlayer(me.world, n * step), gossip[n % std::size(gossip)]));
}

// Limits posts on the notice board, which are free and push out older ones.
struct Posts : RateLimit {};

}  // namespace

void sayToAll(Account& me, const Chat& m) {
    constexpr double postInterval = 25'000;
    constexpr int postsAtOnce = 3;
    using Answer = MSG_RESP_WORLDCHAT;
    const bool mayPost =
        m.channel == Chat::World ? take(me, Megaphone) : me.get<Posts>().allows(postInterval, postsAtOnce);
    if (!mayPost) return me.send(Answer{.channel = m.channel, .result = Answer::Refused});
    Line line = lineOf(me, text(m.text), m.kind);
    SOCIAL_HEROINFO hero = heroIn(me, m);
    if (hero.kind) {
        hero.shareId = ++me.world.sharedData().get<ShownHeroes>().last;
        line.shareId = hero.shareId;
        const MSG_RESP_GETWORLDCHAT_HEROINFO shown{.count = 1, .heroes = {hero}};
        for (const auto& [id, account] : me.world.accounts()) account->send(shown);
    }
    write(me.world.sharedData().get<Walls>().of(m.channel), line, hero);
    me.send(Answer{.channel = m.channel, .result = Answer::Posted});
}

void InstallPublicChat() {
    on(1013, sendNewLines);
    eachStep(addGossip);
}

}  // namespace sample
