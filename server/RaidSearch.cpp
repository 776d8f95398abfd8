// Finds a town for a raid, and starts the raid.
#include <algorithm>
#include <utility>

#include "Classes/Data/SharedRules.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Net/NetCenter/FriendsMessages.h"
#include "server/Feature.h"
#include "server/Friends.h"
#include "server/Guild.h"
#include "server/Heroes.h"
#include "server/Mail.h"
#include "server/Raid.h"
#include "server/Rivals.h"
#include "server/ServerBattle.h"
#include "server/Town.h"

namespace sample {

namespace {

struct Searches {
    std::vector<int64_t> found;  // owners of the towns that the player has seen, the latest first
    auto fields() { return std::tie(found); }
};

struct Savings {
    double counted = 0;  // when the town's savings were last increased
};

// Adds what a simulated player has earned since the last call. It never raises his savings above what he
// began with.
void addEarnings(Account& simulated) {
    // The share of his full savings; 1: all of them.
    const double earned = savedSince(simulated.get<Savings>().counted);
    for (auto [kind, full] : {std::pair{Coins, simulated.begins.money}, {Dew, simulated.begins.crystal}}) {
        int32_t& has = simulated.get<Purse>()[kind];
        if (has < full) has = std::min(full, has + int32_t(full * earned));
    }
}

// Whether another player fights in this town, or looks at it before his raid. `counts` chooses which raids
// count.
bool isUsedByOthers(Account& me, const Account& town, bool (*counts)(const Raid&) = nullptr) {
    return std::ranges::any_of(me.world.accounts(), [&](auto& entry) {
        Account& other = *entry.second;
        const Raid& raid = other.get<Raid>();
        return other.isReachable() && &other != &me && raid.enemy == town.userId && raid.lasts() &&
               (!counts || counts(raid));
    });
}

// Whether another raid blocks this town. Practice doesn't, nor a raid without attackers on the map: a friend
// of the owner could block it all day.
bool othersRaid(Account& me, const Account& town) {
    return isUsedByOthers(me, town, [](const Raid& raid) {
        return raid.robs() && raid.simulation && raid.simulation->isUnderAttack();
    });
}

// Whether the search may find the town of this player: it can be robbed, and he is neither a friend nor a
// member of the same guild.
bool mayBeFound(Account& me, Account& other) {
    const Club* club = clubOf(me);
    return !isSimulated(other.userId) && &other != &me && !isSafe(other) &&
           !isIn(me.get<Friends>().friends, other.userId) && !(club && clubOf(other) == club) &&
           !othersRaid(me, other);
}

// The towns that the search can find: those of players who aren't much stronger, and of the simulated ones
// whose towns grow with the player's.
std::vector<Account*> townsLikeHis(Account& me) {
    std::vector<Account*> towns;
    constexpr int atMostAbove = 5;  // levels above his own
    const int highest = me.get<Profile>().level + atMostAbove;
    for (auto& [id, other] : me.world.accounts())
        if (mayBeFound(me, *other) && other->get<Profile>().level <= highest) towns.push_back(other.get());
    for (const PlayerStart& rival : rivals())
        if (Account* town = me.world.find(rival.userId); !isUsedByOthers(me, *town)) towns.push_back(town);
    return towns;
}

// Returns the owner of a town that the player has never seen, or else hasn't seen for the longest time. Null
// if there is no town.
Account* findTown(Account& me) {
    const std::vector<Account*> towns = townsLikeHis(me);
    const std::vector<int64_t>& seen = me.get<Searches>().found;
    // Returns how many other towns he has seen after this one; for a town that he has never seen, the highest
    // number.
    const auto age = [&](Account* town) { return std::ranges::find(seen, town->userId) - seen.begin(); };
    const auto next = std::ranges::max_element(towns, {}, age);
    return next == towns.end() ? nullptr : *next;
}

// Returns the player with this id. If the id is 0 or less, searches for a town and returns its owner. Null if
// there is none.
Account* choose(Account& me, int64_t userId) {
    if (userId == me.userId) return nullptr;
    Account* found = userId > 0 ? me.world.find(userId) : findTown(me);
    if (found && !isUsedByOthers(me, *found)) updateRival(*found, me);
    return found;
}

// Shows the town of a given player. This request can't search for a town, since a search has its price.
void look(Account& me, const MSG_REQUEST_CHOOSEPLAYER& m) {
    if (Account* owner = m.user > 0 ? choose(me, m.user) : nullptr) showTown(me, *owner);
}

// Returns the id of the raid's video; 0 if the defender is simulated, since nobody would watch it.
uint32_t addVideo(Account& me, const Account& defender) {
    uint32_t& video = me.get<Raid>().video;
    video = isSimulated(defender.userId) ? 0 : nextVideo(me);
    return video;
}

void setOut(Account& me, const MSG_REQUEST_BATTLEPLAYER& m) {
    using Answer = MSG_RESP_BATTLEPLAYER;
    const bool isSearch = m.user <= 0;
    // A search costs coins only if the player is still at the town that his last search has found.
    const bool searchesOn = isSearch && me.get<Raid>().enemy;
    const int32_t price = searchesOn ? nextRivalPrice(me.get<Profile>().battlePower()) : 0;
    Account* enemy = me.get<Purse>()[Coins] >= price ? choose(me, m.user) : nullptr;
    Answer found{.result = enemy ? Answer::Found : Answer::NobodyFound};
    if (enemy && isSafe(*enemy)) found.result = Answer::IsProtected;
    if (enemy && !isSearch && othersRaid(me, *enemy)) found.result = Answer::IsRaided;
    if (found.result != Answer::Found) return me.send(found);
    pay(me, Coins, price);
    markSeen(me, enemy->userId);
    reviveForBattle(me, m.flag);
    me.get<Town>().protectedUntil = 0;  // raiders lose their protection
    startBattle(me, *enemy, {.picked = isSearch});
    found.reportId = addVideo(me, *enemy);
    if (const Club* club = clubOf(*enemy)) {
        setText(found.guild, club->name);
        found.banner = club->banner;
    }
    me.send(found);
    attackTown(me, *enemy, StateRaid);
}

// Starts a practice battle, in which neither side loses anything.
void practise(Account& me, const MSG_REQUEST_PLAYERFRIEND& request) {  // message 1243
    // Real players get a report each time, so only their friends may practise with them.
    const bool mayPractise = isSimulated(request.userId) || isIn(me.get<Friends>().friends, request.userId);
    Account* partner = mayPractise ? choose(me, request.userId) : nullptr;
    if (!partner) return;
    reviveForBattle(me, request.revive);
    startBattle(me, *partner, {.practice = true});
    me.send(MSG_RESP_PLAYERFRIEND{.reportId = addVideo(me, *partner)});
    attackTown(me, *partner, StateFriendBattle);
}

}  // namespace

int32_t ribbonsIn(Account& town) {
    return isSimulated(town.userId) ? town.get<Purse>()[Ribbons] : 2 * town.get<Profile>().level;
}

void markSeen(Account& me, int64_t owner) {
    std::vector<int64_t>& seen = me.get<Searches>().found;
    std::erase(seen, owner);
    seen.insert(seen.begin(), owner);
}

void showTown(Account& me, Account& owner) {
    if (isSimulated(owner.userId) && !isRival(owner.userId)) addEarnings(owner);
    sendTown(owner, me);
}

void InstallRaidSearch() {
    on(look);
    on(setOut);
    on(practise);
}

}  // namespace sample
