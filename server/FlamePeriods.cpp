// What happens to the guilds' flames without a request: heroes bring stolen fire home, simulated thieves set out,
// and periods end.
#include <algorithm>
#include <functional>

#include "Classes/Net/NetCenter/GuildMessages.h"
#include "server/Feature.h"
#include "server/Flame.h"
#include "server/Guild.h"

namespace sample {

namespace {

constexpr double Period = ms(20 * Hour);  // then members are rewarded, and all flames start again
constexpr size_t FewestThieves = 2;       // with fewer on their way to a flame, a simulated one is sent

// Moves the fire that a hero has stolen from one flame to that of his own guild.
void bringFireHome(World& world, ClubFlame& from, const FlameRunner& runner) {
    constexpr uint16_t most = 2;  // the fire that a hero can carry
    const uint16_t carried = std::min(from.value, most);
    from.value = uint16_t(from.value - carried);
    if (const Club* home = clubs(world).of(runner.userId)) feed(flameOf(world, home->id), carried);
    countHelp(world, runner.userId, runner.backAt);  // not now(), which is later if the servers were stopped
}

// Returns the level of a simulated thief. If his number is odd, he is nearly as strong as the player's best
// hero, else as one of the player's best five.
uint16_t thiefLevel(Account& me, int32_t number) {
    constexpr int weaker = 2;
    constexpr size_t best = 5;
    std::vector<int> levels{1};  // for players without heroes
    for (const Hero& own : me.get<Heroes>().crew) levels.push_back(levelOf(own));
    std::ranges::sort(levels, std::greater{});
    const bool meetsBest = number % 2;
    const size_t rank = meetsBest ? 0 : size_t(number / 2) % std::min(levels.size(), best);
    return uint16_t(std::max(levels[rank] - weaker, 1));
}

// Sends a simulated thief from another guild. The thief's number decides who he is; with some numbers, none
// is sent.
void sendThief(Account& me, const Club& club) {
    const std::vector<Club>& all = clubs(me.world).all;
    const int32_t number = ++flames(me.world).lastNumber;
    const Club& theirs = all[size_t(number) % all.size()];
    const int64_t userId = theirs.members[size_t(number) * 3 % theirs.members.size()].userId;
    const auto& crew = me.world.find(userId)->get<Heroes>().crew;
    if (theirs.id == club.id || crew.empty() || !isSimulated(userId)) return;
    const Hero& hero = crew[size_t(number) % crew.size()];
    const double setOut = now() - ms(number % 3 * 2 * Minute);  // some have been on their way for a while
    flameOf(me.world, club.id)
        .runners.push_back({.userId = userId,
                            .number = number,
                            .hero = uint8_t(hero.id),
                            .kind = hero.kind,
                            .level = thiefLevel(me, number),
                            .club = club.id,
                            .setOut = setOut,
                            .backAt = setOut + flameTravelTime(hero.kind)});
    tellFlame(me.world, club);
}

// Notices when the player has joined or left a guild. `club`: his guild now, or null.
void updateGuild(Account& me, const Club* club) {
    FlameTries& mine = me.get<FlameTries>();
    const int32_t before = mine.club;
    if (club)
        mine.club = club->id;
    else if (before)
        mine.club = FlameTries::NoClub;
    if (before && before != mine.club) mine.clubSince = now();
}

// Ends a period: the members are rewarded for the value of their flame. If the last reward wasn't taken, the
// higher one remains. A member who has changed his guild during the period is rewarded only for the time
// since then.
void endPeriod(World& world) {
    for (Account* player : world.players())
        if (const Club* club = clubOf(*player)) {
            FlameTries& mine = player->get<FlameTries>();
            const uint16_t notTaken = mine.rewardWaits ? mine.rewardValue : uint16_t(0);
            const double part = std::clamp((now() - mine.clubSince) / Period, 0.0, 1.0);
            mine.rewardValue = std::max(uint16_t(part * flameOf(world, club->id).value), notTaken);
            mine.rewardWaits = true;
        }
    for (auto& [club, flame] : flames(world).all) flame = {};
    flames(world).records.clear();
    MSG_RESP_CONSORTIACHATBRO news{};
    news.kind = news.FlameLit;
    for (const Club& club : clubs(world).all) tellClub(world, club, news);
}

// Whether a hero has arrived. He hasn't while a guard fights him who is going to win.
bool isHome(World& world, const FlameRunner& runner) {
    if (now() < runner.backAt) return false;
    const FlameTries* guard = defenderAgainst(world, runner.number);
    return !guard || guard->mayWinFrom <= 0;
}

// Moves the fire of the heroes who are home by now, and removes them from the flames' lists.
void welcomeRunners(World& world) {
    for (const Club& club : clubs(world).all) {
        ClubFlame& flame = flameOf(world, club.id);
        const auto home = std::ranges::stable_partition(
            flame.runners, [&](const FlameRunner& runner) { return !isHome(world, runner); });
        const std::vector<FlameRunner> arrived(home.begin(), home.end());
        flame.runners.erase(home.begin(), home.end());
        for (const FlameRunner& runner : arrived) {
            bringFireHome(world, flame, runner);
            tellOwner(world, runner);
            if (const Club* theirs = clubs(world).of(runner.userId)) tellFlame(world, *theirs);
        }
        if (!arrived.empty()) tellFlame(world, club);
    }
}

// Ends the period if its time is over, and begins the next one.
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

void InstallFlamePeriods() { eachStep(update); }

}  // namespace sample
