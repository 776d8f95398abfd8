// The nights on which Grumbles attack a guild's domain. The server decides how a night ends; clients only
// show it.
#include <algorithm>
#include <cmath>

#include "Classes/Battle/kernel/BattleMath.h"
#include "Classes/Battle/video/VideoFileManager.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/GuildDomain/GuildDefence.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "engine/base/Random.h"
#include "server/Feature.h"
#include "server/GuildDomain.h"
#include "server/Ranking.h"
#include "server/Rewards.h"
#include "server/TownField.h"

namespace sample {

namespace {

using News = MSG_RESP_CONSORTIACHATBRO;

constexpr uint32_t FirstVideo = 901'000'000;  // ids of videos of nights begin here
using ::battle::FramesASecond;

// How long each guild's best night took, in milliseconds.
struct NightTimes {  // in World::sharedData()
    std::map<int32_t, int32_t> byClub;
    auto fields() { return std::tie(byClub); }
};

// Nights that are being fought, which other members can watch. The server has played them to the end already,
// but the result only counts for the guild when the fighter has seen it. In World::sharedData().
struct NightsUnderWay {
    struct Night {
        uint16_t level = 0;  // the night's number
        int64_t fighter = 0;
        double ends = 0;   // when the fighter has seen the whole night
        int32_t took = 0;  // milliseconds
        bool held = false;
        uint32_t video = 0;
        std::string messages;  // the video as clients download it
        auto fields() { return std::tie(level, fighter, ends, took, held, video, messages); }
    };
    std::map<int32_t, Night> byClub;
    uint32_t lastVideo = FirstVideo;
    auto fields() { return std::tie(byClub, lastVideo); }
};

// The rewards that a player has taken: the day of the last daily one, and the highest night whose first
// victory was paid.
struct NightsPaid {
    int64_t day = -1;
    int32_t first = 0;
    auto fields() { return std::tie(day, first); }
};

// The waves of attackers: the first one comes after two seconds, then one every ten seconds. From the third
// night on a large Grumble comes with the last wave.
constexpr int Waves = 5, FirstFrame = 2 * FramesASecond, FramesAWave = 10 * FramesASecond;
uint16_t frameOf(int wave) { return uint16_t(FirstFrame + (wave - 1) * FramesAWave); }

MSG_RESP_GUILD_DEFEND_MONSTER_SOLDIER soldiersOf(int night) {
    MSG_RESP_GUILD_DEFEND_MONSTER_SOLDIER m{};
    for (int wave = 1; wave <= Waves; ++wave) {
        auto& group = m.groups[m.count++];
        group.frame = frameOf(wave);
        group.count = 1;
        group.monsters[0] = {.id = uint16_t(1 + (night + wave) % 3),
                             .level = uint8_t(std::min(1 + night / 2, 10)),
                             .count = uint8_t(std::min((night + wave) / 2, 3 + wave))};
    }
    return m;
}

MSG_RESP_GUILD_DEFEND_MONSTER_HERO heroesOf(int night) {
    MSG_RESP_GUILD_DEFEND_MONSTER_HERO m{};
    constexpr int idsAWave = 10;
    uint16_t id = 1'000;
    for (int wave = 1; wave <= Waves; ++wave) {
        auto& group = m.groups[m.count++];
        group.frame = frameOf(wave);
        group.count = 1;
        const bool last = wave == Waves && night > 2;
        group.monsters[0] = {.kind = last ? LargeGrumbles[night % 3] : uint16_t(CupGrumble),
                             .talent = 0,
                             .firstId = id,
                             .level = uint8_t(std::clamp(2 * night + wave - Waves, 1, 100)),
                             .skillLevel = 1,
                             .count = uint8_t(last ? 1 : std::min((night + wave) / 6, 3))};
        id = uint16_t(id + idsAWave);
    }
    return m;
}

NightsUnderWay& underWay(World& world) { return world.sharedData().get<NightsUnderWay>(); }

const NightsUnderWay::Night* nightOf(World& world, const Club& club) {
    const auto& all = underWay(world).byClub;
    const auto night = all.find(club.id);
    return night == all.end() ? nullptr : &night->second;
}

// Returns the number of the night whose daily reward waits for the player; 0: none.
uint16_t unpaidNight(Account& me, const ClubNights& nights) {
    return me.get<NightsPaid>().day == today() ? 0 : uint16_t(std::max(nights.level - 1, 0));
}

// Fills in the values about nights. While a night is being fought, it takes the place of the best one.
void describe(Account& member, const Club& club, auto& m) {
    const ClubNights& nights = hillOf(member.world, club).nights;
    const NightsUnderWay::Night* running = nightOf(member.world, club);
    m.defendLevel = nights.level;
    m.defendFights = nights.day == today() ? nights.fights : 0;
    m.defendReward = unpaidNight(member, nights);
    m.defendRecordLevel = running ? running->level : nights.record;
    m.defendRecordTime = int32_t(running ? uint32_t(std::ceil(running->ends / 1'000)) : nights.time);
    m.defendRecordVideo = int32_t(running ? running->video : nights.video);
}

// Sends all members the values about nights. `fighter` is the member who has just begun one; 0: none has.
void tellNights(World& world, const Club& club, int64_t fighter = 0) {
    const News news = newsAbout(world, fighter, News::DefendValues);
    tellClub(world, club, news, [&](Account& member, News& his) { describe(member, club, his); });
}

// A night as the server plays it, and as the client of each member shows it.
struct NightBattle final : BattleOwner {
    TownField field;
    std::vector<DefenceWave> waves;
    int frames = 0;  // frames that the night took

    explicit NightBattle(uint32_t seed) : field(*this, seed) {}
    bool addDueWave(uint16_t frame) override { return field.addDueWave(waves, frame); }

    // Plays the night, and returns whether the guild holds it: at least two thirds of the buildings are left
    // in the end. Walls and traps don't count.
    bool playUntilDawn() {
        constexpr int dawn = 180 * FramesASecond;
        SceneBattleProcessor& battle = field.battle;
        field.begin(StateGuildDefend);
        const int all = battle.policy.GetBuildingNum(CampDefender);
        int standing = all;
        for (; frames < dawn && !battle.IsEnd(); ++frames) {
            battle.Run();
            if (!battle.IsEnd()) standing = battle.policy.GetBuildingNum(CampDefender);
        }
        if (!battle.IsEnd()) battle.EndBattle();
        return 3 * standing >= 2 * all;
    }
};

// Ends a night, and tells the members.
void end(World& world, const Club& club) {
    auto over = underWay(world).byClub.extract(club.id);
    if (!over) return;
    const NightsUnderWay::Night& night = over.mapped();
    if (night.held) {
        ClubNights& nights = hillOf(world, club).nights;
        nights.record = night.level;
        nights.level = uint16_t(night.level + 1);
        nights.time = uint32_t(now() / 1'000);
        nights.video = night.video;
        nights.messages = night.messages;
        world.sharedData().get<NightTimes>().byClub[club.id] = night.took;
    }
    tellNights(world, club);
    News news{};
    news.kind = News::GiftWaits;
    if (night.held) tellClub(world, club, news);
}

MSG_RESP_GUILD_DEFEND_BUILD housesOn(const Hill& hill) {
    MSG_RESP_GUILD_DEFEND_BUILD m{};
    for (const HillHouse& house : hill.houses) {
        if (house.level < 0 || size_t(m.count) >= std::size(m.buildings)) continue;
        auto& record = m.buildings[m.count++];
        record.x = house.x, record.y = house.y, record.id = house.id;
        record.kind = house.kind, record.level = uint8_t(house.level), record.value = house.hero;
    }
    return m;
}

MSG_RESP_GUILD_DEFEND_HERO heroesOnPorches(const Hill& hill) {
    MSG_RESP_GUILD_DEFEND_HERO m{};
    for (const auto& guildHero : hill.guildHeroes) {
        if (!guildHero.site || size_t(m.count) >= std::size(m.heroes)) continue;
        const uint8_t level = hillTables().GetHeroLevel(guildHero.hero, uint32_t(guildHero.experience));
        m.heroes[m.count++] = {.id = guildHero.id,
                               .kind = guildHero.hero,
                               .talent = guildHero.talent,
                               .level = level,
                               .skillLevel = 1};
    }
    return m;
}

bool mayBegin(World& world, const Club& club, ClubNights& nights, int32_t night) {
    if (isNewDay(nights.day)) nights.fights = 0;
    return !nightOf(world, club) && night == nights.level && nights.fights < hillTables().defendBattles &&
           hillTables().defends().find(uint16_t(night));
}

// Plays a night to its end, and sends the player's game what it needs to show the same. These messages are
// also the night's video.
void playNight(Account& me, const Club& club, const Hill& hill, int night) {
    std::string messages;
    const auto send = [&](const auto& record) {
        messages.append(reinterpret_cast<const char*>(&record), sizeof record);
        me.send(record);
    };
    const auto houses = housesOn(hill);
    const auto guildHeroes = heroesOnPorches(hill);
    const auto soldiers = soldiersOf(night);
    const auto heroes = heroesOf(night);
    send(houses);
    send(guildHeroes);
    send(soldiers);
    send(heroes);
    MSG_RESP_GUILD_DEFEND start{};
    start.seed = uint32_t(engine::randomInt());
    NightBattle battle(start.seed);
    addMonsters(battle.waves, soldiers);
    addMonsters(battle.waves, heroes);
    battle.field.defend(houses, guildHeroes);
    MSG_RESP_GUILD_DEFEND_RESULT result{};
    result.win = battle.playUntilDawn() && guildHeroes.count;  // without a hero on a porch, the night is lost
    send(result);
    start.video = ++underWay(me.world).lastVideo;
    send(start);
    constexpr double untilItShows = 10'000;  // milliseconds that the game needs to load the hill
    const int32_t took = battle.frames * 1'000 / FramesASecond;
    underWay(me.world).byClub[club.id] = {.level = uint16_t(night),
                                          .fighter = me.userId,
                                          .ends = now() + untilItShows + took,
                                          .took = took,
                                          .held = result.win != 0,
                                          .video = start.video,
                                          .messages = VideoFileManager::packVideo(messages)};
    tellNights(me.world, club, me.userId);
}

void fight(Account& me, const DomainLongRequest& request) {  // message 3551
    Club* club = guildLedBy(me);
    finishNight(me);
    Hill* hill = club ? &hillOf(me.world, *club) : nullptr;
    if (!hill || !mayBegin(me.world, *club, hill->nights, request.value)) {
        MSG_RESP_GUILD_DEFEND refusal{};
        refusal.result = 1;
        return me.send(refusal);
    }
    fillPorches(me.world, *club);
    ++hill->nights.fights;
    playNight(me, *club, *hill, request.value);
}

void endNights(Account& me) {
    std::vector<const Club*> over;
    for (const Club& club : clubs(me.world).all)
        if (const auto* night = nightOf(me.world, club); night && now() >= night->ends) over.push_back(&club);
    for (const Club* club : over) end(me.world, *club);
}

// Whether the player can take this reward. Rewards for first victories are taken one after the other.
bool isDue(Account& me, const Club& club, const MSG_REQUEST_GUILD_DEFEND_GET_REWARD& request) {
    const bool isHeld = request.level < hillOf(me.world, club).nights.level;
    if (!isHeld) return false;
    const NightsPaid& mine = me.get<NightsPaid>();
    return request.kind == DefendDaily ? mine.day != today() : request.level == mine.first + 1;
}

void payFor(Account& me, const MSG_REQUEST_GUILD_DEFEND_GET_REWARD& request) {  // message 3557
    const Club* club = clubOf(me);
    const ConsortiaDefend* row = hillTables().defends().find(uint16_t(request.level));
    const bool wasCut = row && row->Id != request.level;  // `level` has more bits than ids
    if (!club || !row || wasCut) return;
    const bool pays = isDue(me, *club, request);
    if (pays && request.kind == DefendDaily) {
        me.get<NightsPaid>().day = today();
        give(me, row->Everyday1);
        earnPledges(me, NightHeld);
    } else if (pays) {
        me.get<NightsPaid>().first = request.level;
        for (const auto& reward : row->Reward) give(me, reward);
    }
    MSG_RESP_GUILD_DEFEND_GET_REWARD m{};
    m.kind = request.kind;
    m.level = request.level;
    m.result = !pays;
    me.send(m);
}

std::vector<Points> ranks(Account& me) {
    std::vector<Points> all;
    const auto& times = me.world.sharedData().get<NightTimes>().byClub;
    for (Club& club : clubs(me.world).all) {
        const int record = hillOf(me.world, club).nights.record;
        if (!record) continue;
        const auto known = times.find(club.id);
        // Guilds begin with a record that they haven't fought for: its time is made up.
        const int time = known == times.end() ? 60'000 + 1'000 * record : known->second;
        all.push_back(
            {.userId = club.leader()->userId, .first = time, .second = record, .secondCounts = true});
    }
    std::ranges::sort(all, {}, &Points::first);  // by time: the ranking keeps this order within a night
    return all;
}

}  // namespace

std::string videoOfNight(World& world, uint32_t video) {
    for (const auto& [club, night] : underWay(world).byClub)
        if (night.video == video) return night.messages;
    for (const Club& club : clubs(world).all)
        if (const ClubNights& nights = hillOf(world, club).nights; video && nights.video == video)
            return nights.messages;
    return {};
}

void showNights(Account& me, const Club& club, MSG_RESP_CONSORTIAMYSELF& m) { describe(me, club, m); }

void finishNight(Account& me) {
    const Club* club = clubOf(me);
    const NightsUnderWay::Night* night = club ? nightOf(me.world, *club) : nullptr;
    if (night && night->fighter == me.userId) end(me.world, *club);
}

void InstallGuildNights() {
    deleteWithGuild(&NightTimes::byClub);
    deleteWithGuild(&NightsUnderWay::byClub);
    on(3551, fight);
    on(payFor);
    onRanking(RankGuildDefence, ranks);
    eachStep(endNights);
    whileAway(finishNight);
    inRoleInfo([](Account& me, MSG_RESP_ROLEINFO& m) {
        m.guildDefendReward = uint16_t(me.get<NightsPaid>().first);
    });
}

}  // namespace sample
