// The heroes of a guild: members donate to raise their levels, and they defend the guild's domain from its
// porches.
#include <algorithm>

#include "Classes/Data/HouseKinds.h"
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

    // Returns the player's donations. When their time is over, they are reset.
    static Donations& of(Account& me) {
        Donations& mine = me.get<Donations>();
        if (now() >= mine.restored) mine.given = 0;
        return mine;
    }
    int left() const { return std::max(hillTables().donationLimit - given, 0); }
    int32_t seconds() const { return given ? secondsUntil(restored) : 0; }  // until `restored`
};

void sendGuildHero(World& world, const Club& club, const GuildHero& guildHero) {
    News news{};
    news.kind = News::HeroJoined;
    news.hero = guildHero;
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
    for (int quality = 0; quality < GuildDonateSingleConfig::Qualities; ++quality) {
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
    auto fields() { return std::tie(); }  // isn't saved
};
bool isOffered(Account& me, uint32_t gift) {
    const int64_t day = std::max(me.get<GiftsShown>().day, today() - 1);
    return std::ranges::count(giftsOn(day), gift) > 0;
}

// Tells a player that he can donate again, so that he needn't leave the domain for it.
void restoreDonations(Account& me) {
    const bool hadDonated = me.get<Donations>().given > 0;
    if (hadDonated && Donations::of(me).given == 0) sendDonations(me);
}

// --- Levels and stars

const T_HeroInfo* rowOf(const GuildHero& guildHero) { return tables().GetHeroInfo(guildHero.hero); }
int levelOf(const GuildHero& guildHero) {
    return hillTables().GetHeroLevel(guildHero.hero, uint32_t(guildHero.experience));
}
// Returns what the hero needs for his next star; null if he can't get one at his level.
const GuildDonateHeroStarConfig* nextStarOf(const GuildHero& guildHero) {
    return hillTables().GetGuildDonateHeroStarConfig(uint16_t(levelOf(guildHero)));
}
// What a hero costs the guild. The column has another meaning for players' heroes.
int32_t priceOf(const T_HeroInfo& row) { return row.DungeonStar; }

// These return false, and take nothing, if the player can't donate this. `times`: how often the gift counts.
bool donateForStar(Account& me, GuildHero& guildHero, int times) {
    const T_HeroInfo* row = rowOf(guildHero);
    const GuildDonateHeroStarConfig* star = nextStarOf(guildHero);
    if (!star || !row || !row->NextID || !take(me, star->Demand)) return false;
    guildHero.starPoints += uint32_t(hillTables().promotionExp * times);
    give(me, hillTables().promotionReward);
    return true;
}
bool donateGift(Account& me, GuildHero& guildHero, const MSG_REQUEST_GUILD_DONATE& request, int times) {
    const GuildDonateSingleConfig* gift = hillTables().GetGuildDonateSingleConfig(request.value);
    if (!gift || !isOffered(me, request.value) || !take(me, gift->Demand)) return false;
    if (request.kind == DonateSkill)
        guildHero.skillExperience += uint32_t(gift->SkillExp * times);
    else
        guildHero.experience += gift->LvExp * times;
    earn(me, GuildPoints, gift->Integral);
    return true;
}

void donate(Account& me, const MSG_REQUEST_GUILD_DONATE& request) {  // message 3538
    const Club* club = clubOf(me);
    GuildHero* guildHero = club ? hillOf(me.world, *club).guildHero(request.hero) : nullptr;
    if (!guildHero) return;
    Donations& mine = Donations::of(me);
    MSG_RESP_GUILD_DONATE m{};
    m.kind = request.kind;
    // Every fifth gift counts twice.
    constexpr int bonusEvery = 5;
    m.times = uint8_t((mine.given + 1) % bonusEvery == 0 ? 2 : 1);
    const bool given =
        mine.left() && (request.kind == DonateStar ? donateForStar(me, *guildHero, m.times)
                                                   : donateGift(me, *guildHero, request, m.times));
    m.result = !given;
    if (given) {
        if (mine.given == 0) mine.restored = now() + seconds(hillTables().donationCooldown);
        ++mine.given;
    }
    me.send(m);
    sendDonations(me);
    if (given) sendGuildHero(me.world, *club, *guildHero);
}

void promote(Account& me, const DomainChoice& request) {  // message 3542
    const Club* club = guildLedBy(me);
    GuildHero* guildHero = club ? hillOf(me.world, *club).guildHero(request.target) : nullptr;
    const T_HeroInfo* row = guildHero ? rowOf(*guildHero) : nullptr;
    if (!row || !row->canBePromoted(levelOf(*guildHero))) return;
    const GuildDonateHeroStarConfig* star = nextStarOf(*guildHero);
    if (!star || int64_t(guildHero->starPoints) < star->NeedExp) return;
    guildHero->hero = uint16_t(row->NextID);
    guildHero->starPoints = 0;
    sendGuildHero(me.world, *club, *guildHero);
}

// --- New guild heroes, and placing them on porches

void recruit(Account& me, const DomainChoice& request) {  // message 3544
    Club* club = guildLedBy(me);
    const T_HeroInfo* row = tables().GetHeroInfo(request.target);
    if (!club || !row || !hillTables().guildHeroes().contains(row->Id) || club->wealth < priceOf(*row))
        return;
    std::vector<GuildHero>& guildHeroes = hillOf(me.world, *club).guildHeroes;
    // Rows with the same `Mark` are stages of one hero.
    const auto isSameHero = [&](const GuildHero& other) { return rowOf(other)->Mark == row->Mark; };
    if (std::ranges::any_of(guildHeroes, isSameHero)) return;
    club->wealth -= priceOf(*row);
    GuildHero guildHero{};
    guildHero.id = uint16_t(guildHeroes.size() + 1);
    guildHero.hero = row->Id;
    guildHeroes.push_back(guildHero);
    sendGuildWealth(me, *club);
    sendGuildHero(me.world, *club, guildHero);
}

// `guildHero`: null leaves the porch empty.
void placeOnPorch(World& world, const Club& club, HillHouse& porch, GuildHero* guildHero) {
    porch.hero = guildHero ? guildHero->id : 0;
    if (guildHero) {
        guildHero->site = porch.id;
        sendGuildHero(world, club, *guildHero);
    }
    tellHouse(world, club, porch, DomainHeroPlaced);
}

void placeHero(Account& me, const MSG_REQUEST_SET_GUILD_HERO_BASE& request) {  // message 3560
    const Club* club = guildLedBy(me);
    if (!club) return;
    Hill& hill = hillOf(me.world, *club);
    HillHouse* porch = hill.find(request.building);
    GuildHero* guildHero = hill.guildHero(request.hero);
    if (!porch || (guildHero && guildHero->site)) return;
    if (GuildHero* before = hill.guildHero(porch->hero)) {
        before->site = 0;
        sendGuildHero(me.world, *club, *before);
    }
    placeOnPorch(me.world, *club, *porch, guildHero);
}

}  // namespace

// Sends the guild's heroes. Has to come before the buildings, since porches refer to them.
void sendGuildHeroes(Account& me) {
    const Club* club = clubOf(me);
    if (!club) return;
    MSG_RESP_GUILD_HERO_INFO m{};
    for (const GuildHero& guildHero : hillOf(me.world, *club).guildHeroes)
        if (size_t(m.count) < std::size(m.heroes)) m.heroes[m.count++] = guildHero;
    me.send(m);
    MSG_RESP_GUILD_DONATE_LIST choices{};
    me.get<GiftsShown>().day = today();
    for (uint16_t gift : giftsOn(today())) choices.choices[choices.count++] = gift;
    me.send(choices);
    sendDonations(me);
}

void fillPorches(World& world, const Club& club) {
    Hill& hill = hillOf(world, club);
    for (HillHouse& house : hill.houses) {
        const bool isBuilt = house.level >= 0;
        if (house.baseId() != ClubHouses::ClubPorch || !isBuilt || house.hero) continue;
        const auto idle = std::ranges::find(hill.guildHeroes, 0,
                                            [](const GuildHero& guildHero) { return int(guildHero.site); });
        if (idle == hill.guildHeroes.end()) return;
        placeOnPorch(world, club, house, &*idle);
    }
}

void InstallGuildHeroes() {
    on(donate);
    on(3542, promote);
    on(3544, recruit);
    on(placeHero);
    eachStep(restoreDonations);
}

}  // namespace sample
