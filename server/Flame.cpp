// The guilds' flames: their lists, heroes who are sent to steal fire from those of other guilds, and the rewards.
#include "server/Flame.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "Classes/Data/SharedRules.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Flame/Flame.h"
#include "Classes/Net/NetCenter/FlameMessages.h"
#include "server/Feature.h"
#include "server/Guild.h"

namespace sample {

namespace {

// The guild whose flame the client shows, or has shown last, with the player's heroes on their way there.
struct WatchedFlame {
    uint32_t club = 0;
    auto fields() { return std::tie(); }  // isn't saved
};

// Whether the runner is this hero of the player.
bool isHero(const FlameRunner& runner, const Account& me, uint32_t hero) {
    return runner.userId == me.userId && runner.hero == hero;
}

// Older saved data has values up to 1000.
void limitToHighest(uint16_t& value) { value = std::min(value, HighestFlame); }

}  // namespace

ClubFlames& flames(World& world) { return world.sharedData().get<ClubFlames>(); }

ClubFlame& flameOf(World& world, int32_t club) {
    static ClubFlame nobodys;
    if (!clubs(world).find(club)) return nobodys = {};
    ClubFlame& flame = flames(world).all[club];
    limitToHighest(flame.value);
    return flame;
}

void feed(ClubFlame& flame, uint16_t fire) {
    flame.value = std::min<uint16_t>(uint16_t(flame.value + fire), HighestFlame);
}

void countHelp(World& world, int64_t userId, double when) {
    ClubFlames::Helped& record = flames(world).records[userId];
    record = {.points = uint16_t(record.points + 1), .last = uint32_t(when / 1'000)};
}

double flameTravelTime(uint16_t kind) {
    const T_HeroInfo* row = tables().GetHeroInfo(kind);
    return ms(secondsToFlame(row ? row->Move_Speed : 0));
}

bool isFreeForFlame(Account& me, const Hero& hero) {
    const T_HeroInfo* kind = tables().GetHeroInfo(hero.kind);
    const auto isUnderWay = [&](const FlameRunner& runner) { return isHero(runner, me, hero.id); };
    return kind && !kind->UnFight && levelOf(hero) >= Flame::LeastLevel &&
           std::ranges::none_of(flames(me.world).all, [&](const auto& flame) {
               return std::ranges::any_of(flame.second.runners, isUnderWay);
           });
}

void useFlameTry(uint8_t& used, double& back) {
    constexpr double returnAfter = ms(30 * Minute);  // counted from the first try
    if (!used++) back = now() + returnAfter;
}

uint32_t triesRestoredIn(uint8_t used, double back) { return used ? uint32_t(secondsUntil(back)) : 0; }

// --- What members are sent

namespace {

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

uint8_t rewardRowOf(const FlameTries& mine) {
    return tables().GetFlameRewardIndex(uint16_t(mine.rewardValue * 100 / HighestFlame));
}

void sendInfo(Account& me, const MSG_REQUEST_FLAME_PLAIN&) {  // message 2400
    const Club* club = clubOf(me);
    if (!club) return;
    const FlameTries& mine = me.get<FlameTries>();
    MSG_RESP_FLAME_INFO m{};
    m.userId = me.userId;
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
    constexpr uint16_t high = HighestFlame / 2;
    if (request.onlyHigh)
        std::erase_if(clubs, [&](int32_t id) { return flameOf(me.world, id).value < high; });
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
                  .thieves = uint16_t(flame.runners.size())};
    }
    me.send(m);
}

// Lists the heroes who can be sent, in one of the two records that have such a list.
template <class Record>
void listFree(Account& me, Record& m) {
    for (const Hero& hero : me.get<Heroes>().crew)
        if (m.freeCount < std::size(m.free) && isFreeForFlame(me, hero)) m.free[m.freeCount++] = hero.id;
}

void sendRunners(Account& me, const MSG_REQUEST_FLAME_GRAB_HERO& request) {  // message 2404
    const FlameTries& mine = me.get<FlameTries>();
    me.get<WatchedFlame>().club = request.guildId;
    MSG_RESP_FLAME_GRAB_HERO m{};
    m.triesUsed = mine.grabs;
    m.restoredIn = triesRestoredIn(mine.grabs, mine.grabsBack);
    listFree(me, m);
    for (const FlameRunner& runner : flameOf(me.world, int32_t(request.guildId)).runners)
        if (runner.userId == me.userId && m.travellerCount < std::size(m.travellers))
            m.travellers[m.travellerCount++] = {.hero = runner.hero,
                                                .total = int32_t((runner.backAt - runner.setOut) / 1'000),
                                                .travelled = int32_t((now() - runner.setOut) / 1'000)};
    me.send(m);
}

void sendThieves(Account& me, const MSG_REQUEST_FLAME_PAGE& request) {  // message 2408
    const Club* club = clubOf(me);
    if (!club) return;
    const ClubFlame& flame = flameOf(me.world, club->id);
    MSG_RESP_FLAME_DEFEND_LIST m{};
    m.value = flame.value;
    m.page = request.page;
    m.total = uint16_t(flame.runners.size());
    for (FlameThief* row = m.thieves; const FlameRunner& runner : pageOf(flame.runners, request.page)) {
        const Club* theirs = clubs(me.world).of(runner.userId);
        FlameThief& thief = *row++;
        thief = {.userId = runner.userId,
                 .number = runner.number,
                 .kind = runner.kind,
                 .level = runner.level,
                 .banner = theirs ? theirs->banner : uint8_t(0),
                 .left = secondsUntil(runner.backAt)};
        setText(thief.guild, theirs ? theirs->name : "");
        setText(thief.player, me.world.find(runner.userId)->get<Profile>().name);
    }
    me.send(m);
}

void sendGuards(Account& me, const MSG_REQUEST_FLAME_GRAB_HERO&) {  // message 2410
    const FlameTries& mine = me.get<FlameTries>();
    MSG_RESP_FLAME_DEFEND_HERO m{};
    m.triesUsed = mine.defences;
    m.restoredIn = triesRestoredIn(mine.defences, mine.defencesBack);
    listFree(me, m);
    me.send(m);
}

}  // namespace

void tellOwner(World& world, const FlameRunner& runner) {
    Account* owner = world.find(runner.userId);
    const auto club = uint32_t(runner.club);
    if (owner && owner->isReachable() && owner->get<WatchedFlame>().club == club)
        sendRunners(*owner, {.guildId = club});
}

void tellFlame(World& world, const Club& club) {
    for (const ClubMember& member : club.members)
        if (Account* account = world.find(member.userId); account && account->isReachable()) {
            const LanguageScope him(account->language);
            sendInfo(*account, {});
            sendThieves(*account, {});
        }
}

// --- Stealing fire

namespace {

// Whether the player can send this hero to the guild's flame, or why not.
MSG_RESP_FLAME_GRAB::Result maySteal(Account& me, const Hero* hero, const Club* club) {
    using Answer = MSG_RESP_FLAME_GRAB;
    const Club* home = clubOf(me);
    if (!hero) return Answer::NoHero;
    if (!club || !home || club == home) return Answer::NoFlame;
    if (me.get<FlameTries>().grabs >= Flame::MostTries) return Answer::NoTry;
    return isFreeForFlame(me, *hero) ? Answer::Goes : Answer::HeroIsAway;
}

void steal(Account& me, const MSG_REQUEST_FLAME_GRAB& request) {  // message 2406
    FlameTries& mine = me.get<FlameTries>();
    const Hero* hero = me.get<Heroes>().find(request.hero);
    const Club* club = clubs(me.world).find(int32_t(request.guildId));
    MSG_RESP_FLAME_GRAB m{};
    m.hero = request.hero;
    m.result = maySteal(me, hero, club);
    if (m.result == m.Goes) {
        useFlameTry(mine.grabs, mine.grabsBack);
        flameOf(me.world, club->id)
            .runners.push_back({.userId = me.userId,
                                .number = ++flames(me.world).lastNumber,
                                .hero = uint8_t(hero->id),
                                .kind = hero->kind,
                                .level = uint16_t(levelOf(*hero)),
                                .club = club->id,
                                .setOut = now(),
                                .backAt = now() + flameTravelTime(hero->kind)});
        tellFlame(me.world, *club);
    }
    m.triesUsed = mine.grabs;
    m.restoredIn = triesRestoredIn(mine.grabs, mine.grabsBack);
    me.send(m);
}

// --- Rewards, and the members who have helped

void payReward(Account& me, const MSG_REQUEST_FLAME_PLAIN&) {  // message 2415
    FlameTries& mine = me.get<FlameTries>();
    const FlameReward* times = tables().GetFlameReward(rewardRowOf(mine));
    MSG_RESP_FLAME_REWARD m{};
    const bool waited = std::exchange(mine.rewardWaits, false);
    m.result = !waited || !times;  // 0 is success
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
        setText(row->player, profile.name);
        ++row;
    }
    me.send(m);
}

}  // namespace

void InstallFlame() {
    deleteWithGuild(&ClubFlames::all);
    on(2400, sendInfo);
    on(sendRanks);
    on(2404, sendRunners);
    on(steal);
    on(2408, sendThieves);
    on(2410, sendGuards);
    on(2415, payReward);
    on(2419, sendRecords);
    whenHeroRemoved([](Account& me, uint8_t hero) {
        for (auto& [club, flame] : flames(me.world).all)
            std::erase_if(flame.runners, [&](const FlameRunner& runner) { return isHero(runner, me, hero); });
    });
    whileAway([](Account& me) { limitToHighest(me.get<FlameTries>().rewardValue); });
}

}  // namespace sample
