// What members give their guild each day.
#include <algorithm>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Guild/Guild.h"
#include "server/Feature.h"
#include "server/GuildOffice.h"

namespace sample {

namespace {

using News = MSG_RESP_CONSORTIACHATBRO;

void checkIn(Account& me) {  // message 2309
    Club* club = clubOf(me);
    ClubDay& today = ClubDay::of(me);
    if (!club || std::exchange(today.checkedIn, true)) return;
    for (const T_ConsortiaCheckInReward& reward : tables().guildCheckInRewards()) {
        if (reward.kind == reward.ForGuild)
            club->wealth += reward.amount;
        else
            earnPledges(me, reward.amount);
    }
    leaveGift(me);
    News news{};
    news.kind = News::WealthChanged;
    tellClub(me.world, *club, news);
    MSG_RESP_CONSORTIACHECKIN m{};
    m.wealth = me.get<Purse>()[GuildWealth];
    me.send(m);
}

// These return false if the member can't give so much: then nothing was taken.
bool giveNamePlates(Account& me, Club& club, int32_t amount) {
    if (amount > ::Guild::MostRenameItems - club.renameItems || !take(me, NamePlate, amount)) return false;
    club.renameItems += amount;
    return true;
}
bool giveKeepsakes(Account& me, Club& club, int32_t amount) {
    constexpr int32_t wealthEach = 10;
    ClubDay& today = ClubDay::of(me);
    const bool allowed = int64_t(today.donated) + amount <= tables().guildCosts().Shard;
    if (!allowed || !pay(me, Keepsakes, amount)) return false;
    today.donated += amount;
    club.find(me.userId)->contribution += amount;
    club.wealth += wealthEach * amount;
    earnPledges(me, amount);
    return true;
}

void donate(Account& me, const MSG_REQUEST_CONSORTIAPRESENT& request) {  // message 2212
    Club* club = clubOf(me);
    if (!club || request.amount < 1) return;
    News news{};
    bool given = false;
    switch (GuildPresent(request.kind)) {
        case PresentRenameItems:
            given = giveNamePlates(me, *club, request.amount);
            news = newsAbout(me.world, me.userId, News::RenameItems);
            news.renameItems = club->renameItems;
            break;
        case PresentKeepsakes:
            given = giveKeepsakes(me, *club, request.amount);
            news = newsAbout(me.world, me.userId, News::Donated);
            news.amount = request.amount;
            break;
        case OtherPresent: break;
    }
    MSG_RESP_CONSORTIAPRESENT m{};
    m.kind = request.kind;
    m.result = given ? m.Given : m.Refused;
    if (given) {
        me.get<ClubDay>().everDonated += request.amount;
        tellClub(me.world, *club, news);
    }
    me.send(m);
}

// Simulated members help their guild with what players may do each day, one member after the other.
struct NeighboursHelp {              // in World::sharedData()
    std::map<int32_t, double> next;  // when the next member of a guild helps
    uint32_t turn = 0;               // rises with each help, to choose another member
    auto fields() { return std::tie(next, turn); }
};

// Lets one member check in, or donate all keepsakes of the day if he has checked in already. Members who have
// done both are passed over.
void letMemberHelp(const Club& club, World& world, uint32_t turn) {
    const int32_t keepsakes = tables().guildCosts().Shard;
    for (size_t i = 0; i < club.members.size(); ++i) {
        const ClubMember& member = club.members[(turn + i) % club.members.size()];
        if (!isSimulated(member.userId) || member.daysAway) continue;
        Account& simulated = *world.find(member.userId);
        const ClubDay& today = ClubDay::of(simulated);
        if (!today.checkedIn) return checkIn(simulated);
        if (today.donated) continue;
        earn(simulated, Keepsakes, keepsakes);
        return donate(simulated, {.kind = PresentKeepsakes, .amount = keepsakes});
    }
}

void letMembersHelp(Account& me) {
    constexpr int every = 5 * Minute;
    const Club* club = clubOf(me);
    if (!club) return;
    NeighboursHelp& help = me.world.sharedData().get<NeighboursHelp>();
    double& next = help.next[club->id];
    if (next)
        next = std::max(next, now() - ms(Day));  // at most a day is made up for
    else
        next = now() - 2 * seconds(every);  // in the beginning, some members have helped already
    for (; now() >= next; next += seconds(every)) letMemberHelp(*club, me.world, ++help.turn);
}

}  // namespace

ClubDay& ClubDay::of(Account& me) {
    ClubDay& mine = me.get<ClubDay>();
    if (isNewDay(mine.day)) {
        mine.checkedIn = false;
        mine.donated = 0;
    }
    return mine;
}

int donationsOf(Account& me) { return me.get<ClubDay>().everDonated; }

void InstallGuildGifts() {
    deleteWithGuild(&NeighboursHelp::next);
    on(donate);
    on(2309, checkIn);
    eachStep(letMembersHelp);
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) {
        const ClubDay& today = ClubDay::of(owner);
        m.guildCheckedIn = today.checkedIn;
        m.guildDaily = uint32_t(today.donated);
    });
}

}  // namespace sample
