// A guild's chests, which its members earn together, the gifts that they leave for each other, and their
// daily pay. On the screen, this is the Chest House.
#include <algorithm>
#include <functional>
#include <map>
#include <utility>

#include "Classes/Data/StaticDB.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "Classes/Net/NetCenter/GuildDomainRecords.h"
#include "engine/base/Time.h"
#include "server/Feature.h"
#include "server/Friends.h"
#include "server/GuildOffice.h"

namespace sample {

namespace {

constexpr size_t GiftsADay = 3;   // in each guild
constexpr uint8_t RingLevel = 1;  // the row of the table of chests that says how many points fill the ring

struct Chest {
    uint16_t id = 0;
    uint8_t kind = 1;  // from 1 to `DomainChest::Kinds`
    double ends = 0;   // when the chest disappears
    auto fields() { return std::tie(id, kind, ends); }
};

// What a member has taken today, and the chests that wait for him.
struct Welfare {
    std::vector<Chest> chests;
    int64_t day = 0;
    std::vector<int64_t> takenGifts;  // the numbers of gifts of which he has taken a share today
    bool paid = false;                // whether he has taken his pay today
    int32_t earned = 0;               // counts his chests of today; above a limit he gets none
    auto fields() { return std::tie(chests, day, takenGifts, paid, earned); }

    static Welfare& of(Account& me) {
        Welfare& mine = me.get<Welfare>();
        if (isNewDay(mine.day)) {
            mine.takenGifts.clear();
            mine.paid = false;
            mine.earned = 0;
        }
        std::erase_if(mine.chests, [](const Chest& chest) { return now() >= chest.ends; });
        return mine;
    }
};

// The ring of a guild, which fills as members earn pledges. When it is full, the members get a chest.
struct Ring {
    int64_t day = 0;
    int32_t filled = 0;                 // points towards the next chest
    uint16_t chests = 0;                // how many chests the guild has earned today
    uint16_t lastId = 0;                // id of the last chest
    std::map<int64_t, int32_t> makers;  // the points that each member has earned today
    // Members who have left a gift today. The gift of the first one has the number 1.
    std::vector<int64_t> givers;
    auto fields() { return std::tie(day, filled, chests, lastId, makers, givers); }

    static int32_t pointsAChest() {
        const DomainWelfareChestsInfo* row = tables().GetDomainWelfareChestsInfo(RingLevel);
        return std::max<int32_t>(row ? row->RequiredActivity : 0, 1);
    }
    uint8_t percent() const { return uint8_t(100 * filled / pointsAChest()); }
    // No more chests can be earned today.
    bool rests() const { return chests >= tables().welfareChestsMax(); }
};
struct Rings {  // by guild, in World::sharedData()
    std::map<int32_t, Ring> byClub;
    auto fields() { return std::tie(byClub); }
};
// A new day begins with the points that the ring had, but without chests, helpers and gifts.
Ring& ringOf(World& world, const Club& club) {
    Ring& ring = world.sharedData().get<Rings>().byClub[club.id];
    if (isNewDay(ring.day)) {
        ring.chests = 0;
        ring.makers.clear();
        ring.givers.clear();
    }
    return ring;
}

DomainChest recordOf(const Chest& chest) {
    return {.seconds = uint32_t(secondsUntil(chest.ends)), .id = chest.id, .kind = chest.kind};
}

// Fills in the fields about the next chest.
void describe(const Ring& ring, auto& m) {
    m.level = RingLevel;
    m.progress = uint16_t(ring.filled);
    m.percent = ring.percent();
}

// --- Chests

void sendChests(Account& me) {  // message 3516
    const Club* club = clubOf(me);
    if (!club) return;
    const Ring& ring = ringOf(me.world, *club);
    MSG_RESP_DOMAIN_GUILDCHEST m{};
    m.chestsToday = ring.chests;
    m.coolDown = ring.rests() ? uint32_t(secondsUntil(midnight())) : 0;
    describe(ring, m);
    for (const Chest& chest : Welfare::of(me).chests) m.chests[m.count++] = recordOf(chest);
    me.send(m);
}

// Gives a chest to each member who is a real player.
void bringChest(World& world, const Club& club, Ring& ring) {
    ++ring.chests;
    const uint16_t id = ++ring.lastId;
    const Chest chest{.id = id,
                      .kind = uint8_t(1 + id % DomainChest::Kinds),  // the kinds take turns
                      .ends = now() + ms(Day)};
    MSG_RESP_DOMAIN_BROADCAST m{};
    m.kind = m.ChestCame;
    describe(ring, m);
    m.chest = recordOf(chest);
    for (Account* player : world.players()) {
        if (clubOf(*player) != &club) continue;
        Welfare& his = Welfare::of(*player);
        // The daily limit also counts chests of other guilds, so that changing the guild brings no more.
        if (his.chests.size() >= DomainChest::MostWaiting || ++his.earned > tables().welfareChestsMax())
            continue;
        his.chests.push_back(chest);
        player->send(m);
    }
}

// --- Gifts from the first members who check in each day. A gift's number is also its row in the table

uint16_t sparksInShare(int gift) { return uint16_t(1 + 2 * gift); }

int sharesOf(int gift) {
    const DomainWelfareGiftsInfo* row = tables().GetDomainWelfareInfo(uint16_t(gift));
    return row ? row->GiftsTotal : 1;
}

// Returns the members who have taken their share of a gift. Simulated members take at most half of the
// shares.
std::vector<Account*> takersOf(World& world, const Club& club, int gift) {
    std::vector<Account*> takers;
    for (const ClubMember& member : club.members) {
        Account& account = *world.find(member.userId);
        const bool took = isSimulated(member.userId)
                              ? ClubDay::of(account).checkedIn && int(takers.size()) < sharesOf(gift) / 2
                              : isIn(Welfare::of(account).takenGifts, int64_t(gift));
        if (took) takers.push_back(&account);
    }
    return takers;
}

void sendGifts(Account& me, const DomainRequest&) {  // message 3517
    const Club* club = clubOf(me);
    if (!club) return;
    const Welfare& mine = Welfare::of(me);
    MSG_RESP_DOMAIN_REDPACKET m{};
    m.last = 1;
    for (int64_t giver : ringOf(me.world, *club).givers) {
        auto& gift = m.packets[m.count++];
        gift.seconds = secondsUntil(midnight());
        gift.id = gift.gift = m.count;
        gift.shares =
            uint8_t(std::max(sharesOf(gift.id) - int(takersOf(me.world, *club, gift.id).size()), 1));
        gift.taken = isIn(mine.takenGifts, int64_t(gift.id));
        setText(gift.sender, nameOf(me.world, giver));
    }
    me.send(m);
}

// Gives the member what is in his chests.
void openChests(Account& me) {
    for (const Chest& chest : std::exchange(Welfare::of(me).chests, {}))
        if (const DomainWelfareChestsInfo* row = tables().GetDomainWelfareChestsInfo(chest.kind))
            put(me, row->ItemID);
}

// Gives the member his share of a gift, and sends the other members the list of gifts again.
void takeShare(Account& me, const Club& club, int gift) {
    Welfare::of(me).takenGifts.push_back(gift);
    earn(me, Sparks, sparksInShare(gift));
    for (Account* player : me.world.players())
        if (player != &me && clubOf(*player) == &club) sendGifts(*player, {});
}

void take(Account& me, const DomainChoice& request) {  // message 3520
    MSG_RESP_DOMAIN_GAINWELFARE m{};
    m.kind = request.kind;
    m.packet = request.target;
    if (request.kind == WelfareChests) {
        openChests(me);
        return me.send(m);
    }
    const int gift = request.target;
    const Club* club = clubOf(me);
    if (!club || gift < 1 || size_t(gift) > ringOf(me.world, *club).givers.size()) return;
    m.amount = sparksInShare(gift);
    if (isIn(Welfare::of(me).takenGifts, int64_t(gift)))
        m.result = m.HadIt;
    else
        takeShare(me, *club, gift);
    me.send(m);
}

void sendTakers(Account& me, const DomainChoice& request) {  // message 3522
    const Club* club = clubOf(me);
    if (!club) return;
    MSG_RESP_DOMAIN_REDPACKET_RECORD m{};
    for (Account* taker : takersOf(me.world, *club, request.target)) {
        if (m.count == std::size(m.takers)) break;
        m.takers[m.count].amount = sparksInShare(request.target);
        setText(m.takers[m.count++].name, taker->get<Profile>().name);
    }
    me.send(m);
}

// --- The ranking of helpers

void sendRanks(Account& me, const MSG_REQUEST_DOMAIN_CHEST_RANK& request) {  // message 3524
    const Club* club = clubOf(me);
    if (!club) return;
    std::vector<std::pair<int, int64_t>> all;  // each member's points and user id
    for (const ClubMember& member : club->members)
        all.emplace_back(ringOf(me.world, *club).makers[member.userId], member.userId);
    std::ranges::stable_sort(all, std::greater{}, &std::pair<int, int64_t>::first);
    MSG_RESP_DOMAIN_CHEST_RANK m{};
    m.page = request.page;
    m.valid = 1;
    m.total = uint8_t(all.size());
    const size_t begin = size_t(std::max(request.page, 0)) * std::size(m.entries);
    for (size_t i = 0; i < all.size(); ++i) {
        const auto [points, userId] = all[i];
        if (userId == me.userId) {
            m.ownValue = uint16_t(points);
            m.ownRank = uint16_t(i + 1);
        }
        if (i < begin || i >= begin + std::size(m.entries)) continue;
        auto& entry = m.entries[i - begin];
        entry.value = uint16_t(points);
        setText(entry.name, nameOf(me.world, userId));
    }
    me.send(m);
}

// --- Daily pay

constexpr int32_t PayInThanks = 200;

// The bonus on a member's daily pay, in percent.
struct Extra {
    int club = 0;  // for each chest that the guild has earned today
    int own = 0;   // for his own help with the chests
    int32_t pay() const { return PayInThanks * (100 + club + own) / 100; }
};
Extra extraOf(Account& me) {
    constexpr int32_t pointsAPercent = 10, mostOwn = 50;
    const Club* club = clubOf(me);
    if (!club) return {};
    Ring& ring = ringOf(me.world, *club);
    return {.club = ring.chests, .own = std::min(ring.makers[me.userId] / pointsAPercent, mostOwn)};
}

void sendSalary(Account& me) {  // message 2351
    if (!clubOf(me)) return;
    const bool paid = Welfare::of(me).paid;
    const Extra extra = extraOf(me);
    MSG_RESP_GUILD_SALARY_INFO m{};
    m.open = 1;
    m.finished = paid;
    m.seconds = Day - int32_t(engine::Time::calendar() % Day);
    m.amount = paid ? 0 : extra.pay();
    m.nextAmount = PayInThanks;
    m.reward = m.nextReward = m.Thanks;
    m.activePercent = m.activePercentNow = uint16_t(extra.club);
    m.personalPercent = m.personalPercentNow = uint16_t(extra.own);
    me.send(m);
}

// The guild and the day of the last message about the player's pay.
struct ToldPay {
    int32_t club = NoGuild;
    int64_t day = 0;
    auto fields() { return std::tie(); }  // isn't saved
    bool operator==(const ToldPay&) const = default;
};

// Sends the pay that waits to new members, and to all members when a day begins: the town then shows a mark.
void tellPay(Account& me) {
    const Club* club = clubOf(me);
    const ToldPay present{.club = club ? club->id : NoGuild, .day = today()};
    if (std::exchange(me.get<ToldPay>(), present) != present) sendSalary(me);
}

void paySalary(Account& me, const DomainRequest&) {  // message 2353
    const bool isDue = clubOf(me) && !Welfare::of(me).paid;
    if (isDue) {
        Welfare::of(me).paid = true;
        earn(me, Thanks, extraOf(me).pay());
    }
    MSG_RESP_GUILD_SALARY_REWARD m{};
    m.result = !isDue;
    me.send(m);
}

// Shows a member's client that chests or gifts wait for him.
void tellWaiting(Account& member) {
    constexpr uint16_t somethingWaits = 3529;
    member.send(answer(somethingWaits, 0));
}

bool hasNewGift(Account& me) {
    const Club* club = clubOf(me);
    return club && Welfare::of(me).takenGifts.size() < ringOf(me.world, *club).givers.size();
}

}  // namespace

void earnPledges(Account& member, int pledges) {
    earn(member, GuildWealth, pledges);
    const Club* club = clubOf(member);
    if (!club) return;
    World& world = member.world;
    Ring& ring = ringOf(world, *club);
    ring.makers[member.userId] += pledges;
    if (ring.rests()) return;
    ring.filled += pledges;
    while (ring.filled >= Ring::pointsAChest() && !ring.rests()) {
        ring.filled -= Ring::pointsAChest();
        bringChest(world, *club, ring);
    }
    for (Account* player : world.players())
        if (clubOf(*player) == club) sendChests(*player);
}

// The member has to be in a guild.
void leaveGift(Account& member) {
    const Club* club = clubOf(member);
    std::vector<int64_t>& givers = ringOf(member.world, *club).givers;
    if (givers.size() >= GiftsADay) return;
    givers.push_back(member.userId);
    for (Account* player : member.world.players())
        if (clubOf(*player) == club) tellWaiting(*player);
}

void InstallGuildWelfare() {
    deleteWithGuild(&Rings::byClub);
    on(3516, sendChests);
    on(3517, sendGifts);
    on(3520, take);
    on(3522, sendTakers);
    on(sendRanks);
    on(2351, sendSalary);
    on(2353, paySalary);
    eachStep(tellPay);
    atLogin([](Account& me) {
        if (!clubOf(me)) return;
        sendSalary(me);
        if (!Welfare::of(me).chests.empty() || hasNewGift(me)) tellWaiting(me);
    });
}

}  // namespace sample
