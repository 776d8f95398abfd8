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

struct ShownHeroes {  // in World::sharedData(), since the heroes of all players are numbered together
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

void write(Wall& wall, const Line& line, const SOCIAL_HEROINFO& hero = {}) {
    wall.entries.push_back({++wall.last, line, hero});
    if (wall.entries.size() > KeptLines) wall.entries.erase(wall.entries.begin());
}

constexpr const char* gossip[] = {
    "Has anybody seen my other pan?",     "The fog is thick tonight. Lamps on!",
    "Who took the sofa from the bridge?", "Soup is ready. Bring a spoon.",
    "My snail has learnt to whistle.",    "Ten sparks for a left boot, size 7.",
    "The Mayor has fallen asleep again.", "Grumbles at the third hedge!",
    "Good evening from the windy side.",  "Does anyone know how to fold a tent?"};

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
    Account& seeker = *shared.world.find(FirstVillager + 60);  // a player without a guild
    const uint32_t power = seeker.get<Profile>().battlePower();
    write(board, lineOf(seeker, "#" + std::to_string(seeksGuild) + "#" + std::to_string(power)));
}

void read(Account& me, const MSG_REQUEST_VALUE& request) {  // message 1013
    const Wall& wall = me.world.sharedData().get<Walls>().of(request.value);
    int64_t& read = request.value == Chat::World ? me.get<Talks>().readWorld : me.get<Talks>().readBoard;
    MSG_RESP_GETWORLDCHAT m{.channel = request.value};
    std::vector<Line> fresh;
    // The heroes that the new lines show.
    MSG_RESP_GETWORLDCHAT_HEROINFO shown{};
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

void addGossip(Account& me) {
    Walls& walls = me.world.sharedData().get<Walls>();
    if (walls.nextLine > now()) return;
    const bool first = walls.nextLine == 0;
    walls.nextLine = now() + 20'000;
    if (first) return;
    const uint32_t n = ++walls.spoken;
    write(walls.world, lineOf(simulatedPlayer(me.world, n * 5), gossip[n % std::size(gossip)]));
}

// Limits posts on the notice board, which are free and push out older ones.
struct Posts : RateLimit {};

}  // namespace

void sayToAll(Account& me, const Chat& m) {
    constexpr double postInterval = 25'000;
    constexpr int postsAtOnce = 3;
    MSG_RESP_WORLDCHAT answer{.channel = m.channel};
    const bool may =
        m.channel == Chat::World ? take(me, Megaphone) : me.get<Posts>().allows(postInterval, postsAtOnce);
    answer.result = may ? answer.Posted : answer.Refused;
    if (may) {
        Line line = lineOf(me, text(m.text), m.kind);
        SOCIAL_HEROINFO hero = heroIn(me, m);
        if (hero.hero) {
            line.shareId = hero.shareId = ++me.world.sharedData().get<ShownHeroes>().last;
            MSG_RESP_GETWORLDCHAT_HEROINFO shown{.count = 1, .heroes = {hero}};
            for (const auto& [id, account] : me.world.accounts()) account->send(shown);
        }
        write(me.world.sharedData().get<Walls>().of(m.channel), line, hero);
    }
    me.send(answer);
}

void InstallPublicChat() {
    on(1013, read);
    eachStep(addGossip);
}

}  // namespace sample
