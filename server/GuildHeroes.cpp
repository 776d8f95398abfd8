// The heroes of a guild: members donate to raise their levels, and they defend the guild's domain from its
// porches.
#include <algorithm>

#include "Classes/Data/StaticDB.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "server/Feature.h"
#include "server/GuildDomain.h"
#include "server/Rewards.h"

namespace sample {

namespace {

using News = MSG_RESP_CONSORTIACHATBRO;
using GuildHero = MSG_RESP_GUILD_HERO_INFO_TEMP;

// How often a player has donated, and when the count starts anew.
struct Donations {
    int32_t given = 0;
    double restored = 0;
    auto fields() { return std::tie(given, restored); }

    static Donations& of(Account& me) {
        Donations& mine = me.get<Donations>();
        if (now() >= mine.restored) mine.given = 0;
        return mine;
    }
    int left() const { return std::max(hillTables().donationLimit - given, 0); }
    int32_t seconds() const { return given ? secondsUntil(restored) : 0; }
};

void tellGuide(World& world, const Club& club, const GuildHero& guide) {
    News news{};
    news.kind = News::HeroJoined;
    news.hero = guide;
    tellClub(world, club, news);
}

void sendDonations(Account& me) {  // message 3541
    const Donations& mine = Donations::of(me);
    MSG_RESP_GUILD_DONATE_NUM m{};
    m.left = uint16_t(mine.left());
    m.seconds = mine.seconds();
    me.send(m);
}

// Returns the gifts that can be donated on a day: one of each quality.
std::vector<uint16_t> giftsOn(int64_t day) {
    std::vector<uint16_t> gifts;
    for (int quality = 0; quality < 3; ++quality) {
        std::vector<uint16_t> all;
        for (auto [id, gift] : hillTables().donations())
            if (gift->quality == quality) all.push_back(uint16_t(id));
        if (!all.empty()) gifts.push_back(all[size_t(day) % all.size()]);
    }
    return gifts;
}

// The day whose gifts the client shows. If the player stays in the domain over midnight, these are still
// yesterday's.
struct GiftsShown {
    int64_t day = 0;
    auto fields() { return std::tie(); }
};
bool isOffered(Account& me, uint32_t gift) {
    const int64_t day = std::max(me.get<GiftsShown>().day, today() - 1);
    return std::ranges::count(giftsOn(day), gift) > 0;
}

}  // namespace

// Sends the guild's heroes. Has to come before the buildings, since porches refer to them.
void sendGuildHeroes(Account& me) {
    const Club* club = clubOf(me);
    if (!club) return;
    MSG_RESP_GUILD_HERO_INFO m{};
    for (const GuildHero& guide : hillOf(me.world, *club).guides)
        if (size_t(m.count) < std::size(m.heroes)) m.heroes[m.count++] = guide;
    me.send(m);
    MSG_RESP_GUILD_DONATE_LIST choices{};
    for (uint16_t gift : giftsOn(me.get<GiftsShown>().day = today())) choices.choices[choices.count++] = gift;
    me.send(choices);
    sendDonations(me);
}

namespace {

// Tells a player that he can donate again, so that he needn't leave the domain for it.
void restoreDonations(Account& me) {
    if (me.get<Donations>().given && !Donations::of(me).given) sendDonations(me);
}

// --- Levels and stars

const T_HeroInfo* rowOf(const GuildHero& guide) { return tables().GetHeroInfo(guide.hero); }

bool learn(Account& me, GuildHero& guide, const MSG_REQUEST_GUILD_DONATE& request, int times) {
    const T_HeroInfo* row = rowOf(guide);
    if (request.kind == DonateStar) {
        const int level = hillTables().GetHeroLevel(guide.hero, uint32_t(guide.experience));
        const auto* star = hillTables().GetGuildDonateHeroStarConfig(uint16_t(level));
        if (!star || !row || !row->NextID || !take(me, star->Demand)) return false;
        guide.starPoints += uint32_t(hillTables().promotionExp * times);
        give(me, hillTables().promotionReward);
        return true;
    }
    const GuildDonateSingleConfig* gift = hillTables().GetGuildDonateSingleConfig(request.value);
    if (!gift || !isOffered(me, request.value) || !take(me, gift->Demand)) return false;
    if (request.kind == DonateSkill)
        guide.skillExperience += uint32_t(gift->SkillExp * times);
    else
        guide.experience += gift->LvExp * times;
    earn(me, GuildPoints, gift->Integral);
    return true;
}

void donate(Account& me, const MSG_REQUEST_GUILD_DONATE& request) {  // message 3538
    const Club* club = clubOf(me);
    GuildHero* guide = club ? hillOf(me.world, *club).guide(request.hero) : nullptr;
    if (!guide) return;
    Donations& mine = Donations::of(me);
    MSG_RESP_GUILD_DONATE m{};
    m.kind = request.kind;
    // Every fifth gift counts twice.
    m.times = uint8_t(me.get<Donations>().given % 5 == 4 ? 2 : 1);
    m.result = !mine.left() || !learn(me, *guide, request, m.times);
    if (!m.result && !mine.given++) mine.restored = now() + seconds(hillTables().donationCooldown);
    me.send(m);
    sendDonations(me);
    if (!m.result) tellGuide(me.world, *club, *guide);
}

void promote(Account& me, const DomainChoice& request) {  // message 3542
    const Club* club = guildLedBy(me);
    GuildHero* guide = club ? hillOf(me.world, *club).guide(request.target) : nullptr;
    const T_HeroInfo* row = guide ? rowOf(*guide) : nullptr;
    if (!row || !row->NextID) return;
    const int level = hillTables().GetHeroLevel(guide->hero, uint32_t(guide->experience));
    const auto* star = hillTables().GetGuildDonateHeroStarConfig(uint16_t(level));
    if (level < int(row->MaxLvl) || !star || int64_t(guide->starPoints) < star->NeedExp) return;
    guide->hero = uint16_t(row->NextID);
    guide->starPoints = 0;
    tellGuide(me.world, *club, *guide);
}

// --- New heroes, and their porches

void invite(Account& me, const DomainChoice& request) {  // message 3544
    Club* club = guildLedBy(me);
    const T_HeroInfo* row = tables().GetHeroInfo(request.target);
    if (!club || !row || !hillTables().guides().contains(row->Id) || club->wealth < row->DungeonStar) return;
    std::vector<GuildHero>& guides = hillOf(me.world, *club).guides;
    if (std::ranges::any_of(guides, [&](const GuildHero& guide) { return rowOf(guide)->Mark == row->Mark; }))
        return;
    club->wealth -= row->DungeonStar;
    GuildHero guide{};
    guide.id = uint16_t(guides.size() + 1);
    guide.hero = row->Id;
    guides.push_back(guide);
    sendGuildWealth(me, *club);
    tellGuide(me.world, *club, guide);
}

void sit(World& world, const Club& club, HillHouse& porch, GuildHero* guide) {
    porch.value = guide ? guide->id : 0;
    if (guide) {
        guide->site = porch.id;
        tellGuide(world, club, *guide);
    }
    tellHouse(world, club, porch, DomainHeroPlaced);
}

void seat(Account& me, const MSG_REQUEST_SET_GUILD_HERO_BASE& request) {  // message 3560
    const Club* club = guildLedBy(me);
    if (!club) return;
    Hill& hill = hillOf(me.world, *club);
    HillHouse* porch = hill.find(request.building);
    GuildHero* guide = hill.guide(request.hero);
    if (!porch || (guide && guide->site)) return;
    if (GuildHero* before = hill.guide(porch->value)) {
        before->site = 0;
        tellGuide(me.world, *club, *before);
    }
    sit(me.world, *club, *porch, guide);
}

}  // namespace

void fillPorches(World& world, const Club& club) {
    constexpr uint8_t porch = 6;
    Hill& hill = hillOf(world, club);
    for (HillHouse& house : hill.houses) {
        if (house.kind != porch || house.level < 0 || house.value) continue;
        const auto idle =
            std::ranges::find(hill.guides, 0, [](const GuildHero& guide) { return int(guide.site); });
        if (idle == hill.guides.end()) return;
        sit(world, club, house, &*idle);
    }
}

void InstallGuildGuides() {
    on(donate);
    on(3542, promote);
    on(3544, invite);
    on(seat);
    eachStep(restoreDonations);
}

}  // namespace sample
