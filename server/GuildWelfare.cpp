// The chest house of a club: chests that come while its members play, gifts that lie about, and daily pay.
#include "Classes/Data/StaticDB.h"
#include "Classes/Net/GuildDomainRecords.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "engine/base/Time.h"
#include "server/Feature.h"
#include "server/Friends.h"
#include "server/Guild.h"

namespace sample {

namespace {

constexpr int Day = 86'400, ChestLasts = 7'200, ChestEvery = 600, Gifts = 3;

struct Chest {
    uint16_t id = 0;
    uint8_t kind = 1;
    double ends = 0;
    auto fields() { return std::tie(id, kind, ends); }
};

struct Welfare {
    std::vector<Chest> chests;
    double nextChest = 0;
    uint16_t lastId = 0, earned = 0;  // chests today
    int64_t day = 0;
    std::vector<int64_t> gifts;  // that he has taken today
    bool paid = false;
    auto fields() { return std::tie(chests, nextChest, lastId, earned, day, gifts, paid); }

    static Welfare& of(Account& me) {
        Welfare& mine = me.get<Welfare>();
        const int64_t today = engine::Time::calendar() / Day;
        if (std::exchange(mine.day, today) != today) mine.earned = 0, mine.gifts.clear(), mine.paid = false;
        std::erase_if(mine.chests, [](const Chest& chest) { return now() >= chest.ends; });
        return mine;
    }
    uint8_t percent() const {
        const double left = secondsUntil(nextChest) / std::max(seconds(ChestEvery) / 1000, 1.0);
        return uint8_t(100 * (1 - std::clamp(left, 0.0, 1.0)));
    }
};

DomainChest recordOf(const Chest& chest) {
    return {uint32_t(secondsUntil(chest.ends)), chest.id, chest.kind, 0};
}

// --- Chests

void sendChests(Account& me, const DomainLongRequest&) {  // 3516
    const Welfare& mine = Welfare::of(me);
    MSG_RESP_DOMAIN_GUILDCHEST m{};
    m.points = mine.earned;
    m.level = 1;
    m.percent = mine.percent();
    m.progress = m.percent;
    for (const Chest& chest : mine.chests) m.chests[m.count++] = recordOf(chest);
    me.send(m);
}

void bringChests(Account& me) {
    constexpr size_t most = 20;
    if (!clubOf(me)) return;
    Welfare& mine = me.get<Welfare>();
    if (!mine.nextChest) mine.nextChest = now() + seconds(ChestEvery);
    // Those that came while he was away are still there, unless they have gone meanwhile.
    mine.nextChest = std::max(mine.nextChest, now() - ChestLasts * 1000.0 + 1);
    for (; now() >= mine.nextChest; mine.nextChest += seconds(ChestEvery)) {
        if (Welfare::of(me).chests.size() >= most || mine.earned >= tables().welfareUnlimited()) continue;
        ++mine.earned;
        const Chest& chest = mine.chests.emplace_back(
            Chest{++mine.lastId, uint8_t(1 + mine.lastId % 3), mine.nextChest + ChestLasts * 1000.0});
        MSG_RESP_DOMAIN_BROADCAST m{};
        m.kind = m.ChestCame;
        m.level = 1;
        m.chest = recordOf(chest);
        me.send(m);
    }
}

// --- Gifts that the club leaves for its members, the same for each: one a day for every member, up to three

int giftsOf(const Club* club) { return club ? int(std::min<size_t>(club->members.size(), Gifts)) : 0; }

void sendGifts(Account& me, const DomainRequest&) {  // 3517
    const Club* club = clubOf(me);
    if (!club) return;
    const Welfare& mine = Welfare::of(me);
    MSG_RESP_DOMAIN_REDPACKET m{};
    m.last = 1;
    for (int id = 1; id <= giftsOf(club); ++id) {
        auto& gift = m.packets[m.count++];
        gift.seconds = Day - int32_t(engine::Time::calendar() % Day);
        gift.id = uint16_t(id), gift.gift = uint8_t(id), gift.shares = 3;
        gift.taken = isIn(mine.gifts, int64_t(id));
        setText(gift.sender, club->name);
    }
    me.send(m);
}

uint16_t sparksIn(int gift) { return uint16_t(1 + 2 * gift); }

void take(Account& me, const DomainChoice& request) {  // 3520
    enum : uint8_t { done, hadIt };
    Welfare& mine = Welfare::of(me);
    MSG_RESP_DOMAIN_GAINWELFARE m{};
    m.kind = request.kind;
    m.packet = request.target;
    if (request.kind == WelfareChests) {
        for (const Chest& chest : std::exchange(mine.chests, {}))
            if (const DomainWelfareChestsInfo* row = tables().GetDomainWelfareChestsInfo(chest.kind))
                put(me, row->ItemID);
    } else {
        const int64_t gift = request.target;
        if (gift < 1 || gift > giftsOf(clubOf(me))) return;
        m.result = isIn(mine.gifts, gift) ? hadIt : done;
        m.amount = sparksIn(request.target);
        if (m.result == done) {
            mine.gifts.push_back(gift);
            earn(me, Sparks, m.amount);
        }
    }
    me.send(m);
}

void sendTakers(Account& me, const DomainChoice& request) {  // 3522
    const Club* club = clubOf(me);
    if (!club) return;
    MSG_RESP_DOMAIN_REDPACKET_RECORD m{};
    const auto add = [&](Account& taker, int amount) {
        m.takers[m.count].amount = uint16_t(amount);
        setText(m.takers[m.count++].name, taker.get<Profile>().name);
    };
    for (size_t i = 0; i < club->members.size() && m.count < std::size(m.takers); ++i) {
        Account& member = *me.world.find(club->members[i].userId);
        if (isNeighbour(member.userId) && i >= 3 && i < 7)
            add(member, 2 + int(i) % 4);
        else if (isIn(Welfare::of(member).gifts, int64_t(request.target)))
            add(member, sparksIn(request.target));
    }
    me.send(m);
}

// --- Who has worked most

void sendRanks(Account& me, const MSG_REQUEST_DOMAIN_CHEST_RANK& request) {  // 3524
    const Club* club = clubOf(me);
    if (!club) return;
    std::vector<std::pair<int, std::string>> all;
    for (const ClubMember& member : club->members) {
        Account& account = *me.world.find(member.userId);
        all.emplace_back(Welfare::of(account).earned, account.get<Profile>().name);
    }
    std::ranges::stable_sort(all, std::greater{}, &std::pair<int, std::string>::first);
    MSG_RESP_DOMAIN_CHEST_RANK m{};
    m.page = request.page;
    m.valid = 1;
    m.total = uint8_t(all.size());
    for (size_t i = 0; i < all.size(); ++i) {
        if (all[i].second == me.get<Profile>().name)
            m.ownValue = uint16_t(all[i].first), m.ownRank = uint16_t(i + 1);
        const size_t row = i - size_t(std::max(request.page, 0)) * std::size(m.entries);
        if (row >= std::size(m.entries)) continue;
        m.entries[row].value = uint16_t(all[i].first);
        setText(m.entries[row].name, all[i].second);
    }
    me.send(m);
}

// --- Pay

constexpr int32_t PayInThanks = 200;

void sendSalary(Account& me) {
    constexpr uint8_t thanks = 1;
    const bool paid = Welfare::of(me).paid;
    MSG_RESP_GUILD_SALARY_INFO m{};
    m.open = 1;
    m.finished = paid;
    m.seconds = Day - int32_t(engine::Time::calendar() % Day);
    m.amount = paid ? 0 : PayInThanks;
    m.nextAmount = PayInThanks;
    m.reward = m.nextReward = thanks;
    m.activePercent = m.activePercentNow = 10;
    me.send(m);
}

void paySalary(Account& me, const DomainRequest&) {  // 2353
    const bool possible = clubOf(me) && !Welfare::of(me).paid;
    if (possible) {
        Welfare::of(me).paid = true;
        earn(me, Thanks, PayInThanks);
    }
    MSG_RESP_GUILD_SALARY_REWARD m{};
    m.result = !possible;
    me.send(m);
}

}  // namespace

void InstallGuildWelfare() {
    on(3516, sendChests);
    on(3517, sendGifts);
    on(3520, take);
    on(3522, sendTakers);
    on(sendRanks);
    on(
        2351, +[](Account& me, const DomainRequest&) {
            if (clubOf(me)) sendSalary(me);
        });
    on(2353, paySalary);
    eachStep(bringChests);
    // What waits for him.
    atLogin([](Account& me) {
        if (!clubOf(me)) return;
        sendSalary(me);
        if (!Welfare::of(me).chests.empty()) me.send(answer(3529, 0));
    });
}

}  // namespace sample
