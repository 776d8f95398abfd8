// The guilds' flames. Players send heroes to steal fire from the flames of other guilds, and fight the
// thieves who come to their own. If fewer than two thieves are on their way to the flame of a player's guild,
// simulated ones are sent.
#include "server/Flame.h"

#include <algorithm>

#include "Classes/Battle/SceneBattleBridge.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Flame/Flame.h"
#include "Classes/Net/NetCenter/FlameMessages.h"
#include "engine/base/Time.h"
#include "server/Feature.h"
#include "server/Friends.h"
#include "server/Guild.h"
#include "server/Heroes.h"
#include "server/Raid.h"

namespace sample {

namespace {

constexpr double Period = ms(20 * Hour);              // then members are rewarded, and all flames start again
constexpr double TriesReturnAfter = ms(30 * Minute);  // counted from the first try
constexpr uint16_t HighestFlame = 100;
constexpr uint16_t FireStolen = 2;   // by one hero at a time
constexpr size_t FewestThieves = 2;  // with fewer on their way to a flame, a simulated one is sent
constexpr int32_t NoClub = -1;       // for `FlameTries::club`

// A hero who steals fire.
struct Runner {
    int64_t userId;  // his owner
    int32_t number;  // identifies him among all runners
    uint8_t hero;    // his id among his owner's heroes
    uint16_t kind, level;
    int32_t club;  // guild whose fire he steals
    double left;   // when he set out
    double home;   // when he is back
};
struct ClubFlame {
    uint16_t value = 45;
    std::vector<Runner> runners;  // thieves who are on their way
    auto fields() { return std::tie(value, runners); }
};
struct ClubFlames {                    // in World::sharedData()
    double ends = 0;                   // end of the current period
    int32_t numbers = 0;               // the last `Runner::number`
    std::map<int32_t, ClubFlame> all;  // by guild
    struct Helped {
        uint16_t points;  // fires stolen, and thieves stopped
        uint32_t last;    // when he last did one of these, in seconds since 1970
    };
    std::map<int64_t, Helped> records;  // by player
    auto fields() { return std::tie(ends, numbers, all, records); }
};
// A player's tries, his reward, the thief whom he fights, and his guild.
struct FlameTries {
    uint8_t grabs = 0;        // how often the player has sent a hero to steal fire
    uint8_t defences = 0;     // how often he has fought thieves
    double grabsBack = 0;     // when `grabs` returns to 0
    double defencesBack = 0;  // when `defences` returns to 0
    bool rewardWaits = false;
    uint16_t rewardValue = 0;  // value of the flame when its period ended, or a part of it: see `endPeriod`
    int32_t stops = 0;         // number of the thief whom he fights; 0: none
    double until = 0;   // other members can't fight this thief until then, unless the fight ends earlier
    double beaten = 0;  // earliest time of his victory; 0: he can't win
    int32_t club = 0;   // his guild; `NoClub`: he has left it; 0: he was in none yet
    double since = 0;   // when he last joined or left a guild; joining his first one doesn't count
};

// The guild whose flame the client shows, or has shown last, with the player's heroes on their way there.
struct WatchedFlame {
    uint32_t club = 0;
    auto fields() { return std::tie(); }  // isn't saved
};

// Older saved data has values up to 1000.
void limitToHighest(uint16_t& value) { value = std::min(value, HighestFlame); }

ClubFlames& flames(World& world) { return world.sharedData().get<ClubFlames>(); }
// Returns a guild's flame; for a guild that doesn't exist, one that isn't stored.
ClubFlame& flameOf(World& world, int32_t club) {
    static ClubFlame nobodys;
    if (!clubs(world).find(club)) return nobodys = {};
    ClubFlame& flame = flames(world).all[club];
    limitToHighest(flame.value);
    return flame;
}

// Returns how long a hero of this kind needs to steal fire and bring it home, in milliseconds.
double travelTimeOf(uint16_t kind) {
    const T_HeroInfo* row = tables().GetHeroInfo(kind);
    return ms(secondsToFlame(row ? row->Move_Speed : 0));
}

// Returns the ids of all guilds, those with the highest flames first.
std::vector<int32_t> clubsByFlame(World& world) {
    std::vector<int32_t> all;
    for (const Club& club : clubs(world).all) all.push_back(club.id);
    std::ranges::stable_sort(all, std::greater{}, [&](int32_t id) { return flameOf(world, id).value; });
    return all;
}
int16_t rankOf(World& world, int32_t club) {
    const auto clubs = clubsByFlame(world);
    return int16_t(std::ranges::find(clubs, club) - clubs.begin());
}

// Records that a member has stolen fire or stopped a thief.
void countHelp(World& world, int64_t userId, double when) {
    ClubFlames::Helped& record = flames(world).records[userId];
    record = {.points = uint16_t(record.points + 1), .last = uint32_t(when / 1'000)};
}

uint8_t rewardRowOf(const FlameTries& mine) {
    return tables().GetFlameRewardIndex(uint16_t(mine.rewardValue * 100 / HighestFlame));
}

// Returns the seconds until all tries are back, as the client is sent them.
uint32_t restoredIn(uint8_t used, double back) { return used ? uint32_t(secondsUntil(back)) : 0; }

// --- What members are sent

void sendInfo(Account& me, const MSG_REQUEST_FLAME_PLAIN&) {  // message 2400
    const Club* club = clubOf(me);
    if (!club) return;
    const FlameTries& mine = me.get<FlameTries>();
    MSG_RESP_FLAME_INFO m{};
    m.userId = me.userId;
    // Players without a hero of the required level are told to wait until midnight.
    if (bestHero(me) < Flame::LeastLevel) m.opensIn = uint32_t(secondsUntil(midnight()));
    m.left = secondsUntil(flames(me.world).ends);
    m.rank = rankOf(me.world, club->id);
    m.value = flameOf(me.world, club->id).value;
    m.most = HighestFlame;
    m.rewardWaits = mine.rewardWaits;
    m.rewardValue = mine.rewardValue;
    m.rewardRow = rewardRowOf(mine);
    me.send(m);
}

void sendRanks(Account& me, const MSG_REQUEST_FLAME_RANK& request) {  // message 2402
    const Club* club = clubOf(me);
    if (!club) return;
    auto clubs = clubsByFlame(me.world);
    if (request.kind)
        std::erase_if(clubs, [&](int32_t id) { return flameOf(me.world, id).value < HighestFlame / 2; });
    MSG_RESP_FLAME_RANK m{};
    m.page = request.page;
    m.total = uint16_t(clubs.size());
    m.value = flameOf(me.world, club->id).value;
    m.most = HighestFlame;
    size_t rank = request.page * RowsPerPage;
    for (FlameRank* row = m.ranks; int32_t id : pageOf(clubs, request.page)) {
        const ClubFlame& flame = flameOf(me.world, id);
        *row++ = {.guildId = uint32_t(id),
                  .rank = uint16_t(rank++),
                  .value = flame.value,
                  .most = HighestFlame,
                  .number = uint16_t(flame.runners.size())};
    }
    me.send(m);
}

// Whether a hero can be sent: he fights, has the required level, and isn't on his way already.
bool isFree(Account& me, const Hero& hero) {
    const T_HeroInfo* kind = tables().GetHeroInfo(hero.kind);
    const auto isUnderWay = [&](const Runner& runner) {
        return runner.userId == me.userId && runner.hero == hero.id;
    };
    return kind && !kind->UnFight && levelOf(hero) >= Flame::LeastLevel &&
           std::ranges::none_of(flames(me.world).all, [&](const auto& flame) {
               return std::ranges::any_of(flame.second.runners, isUnderWay);
           });
}
template <class Record>
void listFree(Account& me, Record& m) {
    for (const Hero& hero : me.get<Heroes>().crew)
        if (m.freeCount < std::size(m.free) && isFree(me, hero)) m.free[m.freeCount++] = hero.id;
}

void sendRunners(Account& me, const MSG_REQUEST_FLAME_GRAB_HERO& request) {  // message 2404
    const FlameTries& mine = me.get<FlameTries>();
    me.get<WatchedFlame>().club = request.guildId;
    MSG_RESP_FLAME_GRAB_HERO m{};
    m.used = mine.grabs;
    m.restoredIn = restoredIn(mine.grabs, mine.grabsBack);
    listFree(me, m);
    for (const Runner& runner : flameOf(me.world, int32_t(request.guildId)).runners)
        if (runner.userId == me.userId && m.travellerCount < std::size(m.travellers))
            m.travellers[m.travellerCount++] = {.hero = runner.hero,
                                                .total = int32_t((runner.home - runner.left) / 1'000),
                                                .travelled = int32_t((now() - runner.left) / 1'000)};
    me.send(m);
}

// Called after a hero was stopped or has returned. If his owner has looked at that flame last, updates the
// owner's list of heroes on their way there.
void tellOwner(World& world, const Runner& runner) {
    Account* owner = world.find(runner.userId);
    const auto club = uint32_t(runner.club);
    if (owner && owner->online && owner->get<WatchedFlame>().club == club)
        sendRunners(*owner, {.guildId = club});
}

void sendThieves(Account& me, const MSG_REQUEST_FLAME_PAGE& request) {  // message 2408
    const Club* club = clubOf(me);
    if (!club) return;
    const ClubFlame& flame = flameOf(me.world, club->id);
    MSG_RESP_FLAME_DEFEND_LIST m{};
    m.value = flame.value;
    m.page = request.page;
    m.total = uint16_t(flame.runners.size());
    for (FlameThief* row = m.thieves; const Runner& runner : pageOf(flame.runners, request.page)) {
        const Club* theirs = clubs(me.world).of(runner.userId);
        FlameThief& thief = *row++;
        thief = {.id = runner.userId,
                 .number = runner.number,
                 .hero = runner.kind,
                 .level = runner.level,
                 .banner = theirs ? theirs->banner : uint8_t(0),
                 .left = secondsUntil(runner.home)};
        setText(thief.guild, theirs ? theirs->name : "");
        setText(thief.player, me.world.find(runner.userId)->get<Profile>().name);
    }
    me.send(m);
}

void sendGuards(Account& me, const MSG_REQUEST_FLAME_GRAB_HERO&) {  // message 2410
    const FlameTries& mine = me.get<FlameTries>();
    MSG_RESP_FLAME_DEFEND_HERO m{};
    m.used = mine.defences;
    m.restoredIn = restoredIn(mine.defences, mine.defencesBack);
    listFree(me, m);
    me.send(m);
}

// Sends the flame and its thieves to the guild's members.
void tellFlame(World& world, const Club& club) {
    for (const ClubMember& member : club.members)
        if (Account* account = world.find(member.userId); account && account->online) {
            sendInfo(*account, {});
            sendThieves(*account, {});
        }
}

// --- Stealing fire

// Whether the player can send this hero to the guild's flame, or why not.
MSG_RESP_FLAME_GRAB::Result maySteal(Account& me, const Hero* hero, const Club* club) {
    using Answer = MSG_RESP_FLAME_GRAB;
    const Club* home = clubOf(me);
    if (!hero) return Answer::NoHero;
    if (!club || !home || club == home) return Answer::NoFlame;
    if (me.get<FlameTries>().grabs >= Flame::Tries) return Answer::NoTry;
    return isFree(me, *hero) ? Answer::Goes : Answer::HeroIsAway;
}

void steal(Account& me, const MSG_REQUEST_FLAME_GRAB& request) {  // message 2406
    FlameTries& mine = me.get<FlameTries>();
    const Hero* hero = me.get<Heroes>().find(request.hero);
    const Club* club = clubs(me.world).find(int32_t(request.guildId));
    MSG_RESP_FLAME_GRAB m{};
    m.hero = request.hero;
    m.result = maySteal(me, hero, club);
    if (m.result == m.Goes) {
        if (!mine.grabs++) mine.grabsBack = now() + TriesReturnAfter;
        flameOf(me.world, club->id)
            .runners.push_back({.userId = me.userId,
                                .number = ++flames(me.world).numbers,
                                .hero = uint8_t(hero->id),
                                .kind = hero->kind,
                                .level = uint16_t(levelOf(*hero)),
                                .club = club->id,
                                .left = now(),
                                .home = now() + travelTimeOf(hero->kind)});
        tellFlame(me.world, *club);
    }
    m.used = mine.grabs;
    m.restoredIn = restoredIn(mine.grabs, mine.grabsBack);
    me.send(m);
}

// --- Stopping thieves

// Returns the state of the player who is fighting this thief; null: none is.
const FlameTries* defenderAgainst(World& world, int32_t thief) {
    for (Account* player : world.players())
        if (const FlameTries& tries = player->get<FlameTries>();
            tries.stops == thief && !isGone(*player) && now() < tries.until)
            return &tries;
    return nullptr;
}

// Plays the fight in advance. Players can't act during it, so the winner and the duration are known from the
// beginning.
void simulateFight(Account& me, const MSG_RESP_FLAME_DEFEND& fight) {
    constexpr double getsThere = ms(Minute);  // for the client to begin the fight
    constexpr double fastest = 4;             // how many times faster a client may play it
    FlameTries& mine = me.get<FlameTries>();
    const UnseenFight::End end = flameFight(me, fight, me.get<Raid>().seed).play();
    mine.until = now() + getsThere + 1'000 * end.seconds;
    mine.beaten = end.winner > 0 ? now() + 1'000 * end.seconds / fastest : 0;
}

// Adds what a player's hero has learned and wears, and his pet. His level stays that of the time when he set
// out.
void describe(MSG_RESP_FLAME_DEFEND& m, const HeroSpec& thief) {
    m.skillLevel = uint16_t(thief.skillLevel);
    m.talent = thief.talent;
    m.posyLevel = thief.posyLevel;
    m.posys = thief.posys;
    m.hallow = thief.hallow;
    m.petSkillExp = thief.pet.skillExp.value_or(0);
    m.pet = thief.pet.kind;
    m.petLevel = uint16_t(thief.pet.level);
    m.soulArms = thief.soulArms;
    m.fateLevel = thief.fateLevel;
    m.protectorLevel = thief.protectorLevel;
    m.peakLevel = thief.peakLevel;
    m.skin = thief.skin;
}

// Whether the player can fight this thief with this hero, or why not.
MSG_RESP_FLAME_DEFEND::Result mayFight(Account& me, const Hero* hero, const Runner* thief) {
    using Answer = MSG_RESP_FLAME_DEFEND;
    if (!hero || !isFree(me, *hero)) return Answer::NoHero;
    if (!thief) return Answer::ThiefIsGone;
    if (defenderAgainst(me.world, thief->number)) return Answer::ThiefIsFought;
    return me.get<FlameTries>().defences >= Flame::Tries ? Answer::NoTry : Answer::Fights;
}

void fightThief(Account& me, const MSG_REQUEST_FLAME_DEFEND& request) {  // message 2412
    const Club* club = clubOf(me);
    if (!club) return;
    FlameTries& mine = me.get<FlameTries>();
    const auto& runners = flameOf(me.world, club->id).runners;
    const auto found = std::ranges::find(runners, request.number, &Runner::number);
    const Runner* thief = found == runners.end() ? nullptr : &*found;
    MSG_RESP_FLAME_DEFEND m{};
    m.result = mayFight(me, me.get<Heroes>().find(request.hero), thief);
    if (m.result == m.Fights) {
        if (!mine.defences++) mine.defencesBack = now() + TriesReturnAfter;
        startWatchedBattle(me);
        me.get<Raid>().since = 0;  // so that the client can't report losses or loot
        mine.stops = thief->number;
        m.ownHero = int32_t(request.hero);
        m.enemyHero = 1;
        m.kind = thief->kind;
        m.level = thief->level;
        m.skillLevel = 1;
        Account* owner = isSimulated(thief->userId) ? nullptr : me.world.find(thief->userId);
        const Hero* runner = owner ? owner->get<Heroes>().find(thief->hero) : nullptr;
        if (runner) describe(m, specOf(*owner, *runner));
        simulateFight(me, m);
    }
    m.defences = mine.defences;
    m.restoredIn = restoredIn(mine.defences, mine.defencesBack);
    me.send(m);
}

void handleResult(Account& me, const MSG_REQUEST_FLAME_DEFEND_RESULT& request) {  // message 2414
    const Club* club = clubOf(me);
    FlameTries& mine = me.get<FlameTries>();
    const int32_t number = std::exchange(mine.stops, 0);
    const bool won = request.won && mine.beaten > 0 && now() >= mine.beaten;
    if (!club || !number || !won) return;
    ClubFlame& flame = flameOf(me.world, club->id);
    const auto thief = std::ranges::find(flame.runners, number, &Runner::number);
    if (thief == flame.runners.end()) return;
    const Runner stopped = *thief;
    flame.runners.erase(thief);
    tellOwner(me.world, stopped);
    flame.value = std::min<uint16_t>(uint16_t(flame.value + 1), HighestFlame);
    countHelp(me.world, me.userId, now());
    earnPledges(me, ThiefStopped);
    tellFlame(me.world, *club);
}

void payReward(Account& me, const MSG_REQUEST_FLAME_PLAIN&) {  // message 2415
    FlameTries& mine = me.get<FlameTries>();
    const FlameReward* times = tables().GetFlameReward(rewardRowOf(mine));
    MSG_RESP_FLAME_REWARD m{};
    m.result = !std::exchange(mine.rewardWaits, false) || !times;
    if (!m.result) {
        m.honor = uint16_t(mine.rewardValue * times->honorTimes);
        m.keepsakes = uint16_t(mine.rewardValue * times->chipTimes);
        earn(me, Ribbons, m.honor);
        earn(me, Keepsakes, m.keepsakes);
    }
    me.send(m);
}

void sendRecords(Account& me, const MSG_REQUEST_FLAME_PAGE& request) {  // message 2419
    Club* club = clubOf(me);
    if (!club) return;
    std::vector<std::pair<int64_t, ClubFlames::Helped>> all;
    for (const auto& record : flames(me.world).records)
        if (club->find(record.first)) all.push_back(record);
    std::ranges::stable_sort(all, std::greater{}, [](const auto& record) { return record.second.points; });
    MSG_RESP_FLAME_RECORD m{};
    m.page = uint8_t(request.page);
    m.total = uint8_t(all.size());
    for (FlameRecord* row = m.records; const auto& [userId, helped] : pageOf(all, m.page)) {
        const Profile& profile = me.world.find(userId)->get<Profile>();
        *row = {.battlePower = int32_t(profile.battlePower()), .points = helped.points, .time = helped.last};
        setText(row++->player, profile.name);
    }
    me.send(m);
}

// --- Simulated thieves, and the end of a period

// Moves the fire that a hero has stolen from one flame to that of his own guild.
void bringFireHome(World& world, ClubFlame& from, const Runner& runner) {
    const uint16_t carried = std::min(from.value, FireStolen);
    from.value = uint16_t(from.value - carried);
    if (const Club* home = clubs(world).of(runner.userId)) {
        uint16_t& value = flameOf(world, home->id).value;
        value = std::min<uint16_t>(uint16_t(value + carried), HighestFlame);
    }
    // `runner.home` is the time of his return. now() is later if the servers were stopped meanwhile.
    countHelp(world, runner.userId, runner.home);
}

// Returns the level of a simulated thief. If `number` is odd, he is nearly as strong as the player's best
// hero, else as one of the player's best five.
uint16_t thiefLevel(Account& me, int32_t number) {
    constexpr int weaker = 2;
    constexpr size_t best = 5;
    std::vector<int> levels{1};  // for players without heroes
    for (const Hero& own : me.get<Heroes>().crew) levels.push_back(levelOf(own));
    std::ranges::sort(levels, std::greater{});
    const int match = levels[number % 2 ? 0 : size_t(number / 2) % std::min(levels.size(), best)];
    return uint16_t(std::max(match - weaker, 1));
}

// Sends a simulated thief from another guild. The thief's number decides who he is; with some numbers, none
// is sent.
void sendThief(Account& me, const Club& club) {
    const std::vector<Club>& all = clubs(me.world).all;
    const int32_t number = ++flames(me.world).numbers;
    const Club& theirs = all[size_t(number) % all.size()];
    const int64_t userId = theirs.members[size_t(number) * 3 % theirs.members.size()].userId;
    const auto& crew = me.world.find(userId)->get<Heroes>().crew;
    if (theirs.id == club.id || crew.empty() || !isSimulated(userId)) return;
    const Hero& hero = crew[size_t(number) % crew.size()];
    const double left = now() - ms(number % 3 * 2 * Minute);  // some have been on their way for a while
    flameOf(me.world, club.id)
        .runners.push_back({.userId = userId,
                            .number = number,
                            .hero = uint8_t(hero.id),
                            .kind = hero.kind,
                            .level = thiefLevel(me, number),
                            .club = club.id,
                            .left = left,
                            .home = left + travelTimeOf(hero.kind)});
    tellFlame(me.world, club);
}

// Notices when the player has joined or left a guild.
void updateGuild(Account& me, const Club* club) {
    FlameTries& mine = me.get<FlameTries>();
    const int32_t withoutClub = mine.club ? NoClub : 0;
    const int32_t id = club ? club->id : withoutClub;
    if (const int32_t before = std::exchange(mine.club, id); before && before != id) mine.since = now();
}

// Ends a period: the members are rewarded for the value of their flame. If the last reward wasn't taken, the
// higher one remains. A member who has changed his guild during the period is rewarded only for the time
// since then.
void endPeriod(World& world) {
    for (Account* player : world.players())
        if (const Club* club = clubOf(*player)) {
            FlameTries& mine = player->get<FlameTries>();
            const uint16_t last = std::exchange(mine.rewardWaits, true) ? mine.rewardValue : uint16_t(0);
            const double part = std::clamp((now() - mine.since) / Period, 0.0, 1.0);
            mine.rewardValue = std::max(uint16_t(part * flameOf(world, club->id).value), last);
        }
    for (auto& [club, flame] : flames(world).all) flame = {};
    flames(world).records.clear();
    MSG_RESP_CONSORTIACHATBRO news{};
    news.kind = news.FlameLit;
    for (const Club& club : clubs(world).all) tellClub(world, club, news);
}

// Whether a hero has arrived. He hasn't while a guard fights him who is going to win.
bool isHome(World& world, const Runner& runner) {
    if (now() < runner.home) return false;
    const FlameTries* guard = defenderAgainst(world, runner.number);
    return !guard || guard->beaten <= 0;
}

// Moves the fire of the heroes who are home by now, and removes them from the flames' lists.
void welcomeRunners(World& world) {
    for (const Club& club : clubs(world).all) {
        ClubFlame& flame = flameOf(world, club.id);
        const auto home =
            std::ranges::stable_partition(flame.runners, [&](const Runner& r) { return !isHome(world, r); });
        const std::vector<Runner> arrived(home.begin(), home.end());
        flame.runners.erase(home.begin(), home.end());
        for (const Runner& runner : arrived) {
            bringFireHome(world, flame, runner);
            tellOwner(world, runner);
            if (const Club* theirs = clubs(world).of(runner.userId)) tellFlame(world, *theirs);
        }
        if (!arrived.empty()) tellFlame(world, club);
    }
}

void beginPeriodIfDue(World& world) {
    ClubFlames& all = flames(world);
    if (now() < all.ends) return;
    if (all.ends > 0) endPeriod(world);
    all.ends = now() + Period;
}

void update(Account& me) {
    const Club* club = clubOf(me);
    updateGuild(me, club);
    if (!club) return;
    welcomeRunners(me.world);  // before the period ends, so that their fire still counts
    beginPeriodIfDue(me.world);
    FlameTries& mine = me.get<FlameTries>();
    if (now() >= mine.grabsBack) mine.grabs = 0;
    if (now() >= mine.defencesBack) mine.defences = 0;
    if (flameOf(me.world, club->id).runners.size() < FewestThieves) sendThief(me, *club);
}

}  // namespace

UnseenFight flameFight(Account& guard, const MSG_RESP_FLAME_DEFEND& fight, uint32_t seed) {
    constexpr int longest = 200;  // more than the client's time limit
    const auto stand = [](HeroSpec hero, E_Game_Camp_State camp) {
        return [=](const SceneStage& stage) mutable {
            if (const auto at = SceneBattleBridge::flamePlace(camp, stage))
                hero.x = uint16_t(at->x), hero.y = uint16_t(at->y);
            return std::vector{hero};
        };
    };
    const Hero* own = guard.get<Heroes>().find(uint32_t(fight.ownHero));
    return {.mode = StateFlame,
            .seed = seed,
            .seconds = longest,
            .attackers = stand(own ? specOf(guard, *own) : HeroSpec{}, CampAttacker),
            .defenders = stand(SceneBattleBridge::flameThief(fight), CampDefender),
            .attackersLook = Facing::DownRight,
            .othersLook = Facing::UpLeft};
}

void InstallFlame() {
    deleteWithGuild(&ClubFlames::all);
    on(2400, sendInfo);
    on(sendRanks);
    on(2404, sendRunners);
    on(steal);
    on(2408, sendThieves);
    on(2410, sendGuards);
    on(fightThief);
    on(handleResult);
    on(2415, payReward);
    on(2419, sendRecords);
    whenHeroRemoved([](Account& me, uint8_t hero) {
        for (auto& [club, flame] : flames(me.world).all)
            std::erase_if(flame.runners,
                          [&](const Runner& r) { return r.userId == me.userId && r.hero == hero; });
    });
    // A login ends a fight against a thief, and so does setting out to another battle.
    beforeNextBattle([](Account& me) { me.get<FlameTries>().stops = 0; });
    whileAway([](Account& me) {
        me.get<FlameTries>().stops = 0;
        limitToHighest(me.get<FlameTries>().rewardValue);
    });
    eachStep(update);
}

}  // namespace sample
