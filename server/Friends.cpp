// Friends, the Friendship Dial, and hearts. `InstallFriends` at the end lists the requests;
// `doWhatIsDue` handles what simulated players do later.
#include "server/Friends.h"

#include <algorithm>
#include <span>
#include <utility>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Friends/FriendLove.h"
#include "Classes/Logic/Friends/Friends.h"
#include "Classes/Net/NetCenter/FriendLoveRecords.h"
#include "Classes/Net/NetCenter/FriendsMessages.h"
#include "engine/base/Time.h"
#include "server/Feature.h"
#include "server/Guild.h"
#include "server/Raid.h"
#include "server/Rewards.h"

namespace sample {

namespace {

constexpr size_t MostFriends = ::Friends::Most;
constexpr double AnswersAfter = 4, HeartComesAfter = 15;  // seconds

struct Presence {
    double seen = 0;                      // when the player was last online
    auto fields() { return std::tie(); }  // isn't saved
};

void add(std::vector<int64_t>& list, int64_t userId) {
    if (!isIn(list, userId)) list.push_back(userId);
}

// Returns the player's friends. The first call of each day resets what counts for one day.
Friends& today(Account& me) {
    Friends& mine = me.get<Friends>();
    if (isNewDay(mine.day)) {
        mine.sentTo.clear();
        mine.collectedFrom.clear();
        mine.rerolls = 0;
    }
    return mine;
}

// Returns a player's guild and its banner as one number, to notice changes; 0: he has no guild.
int32_t flagOf(Account& user) {
    const Club* club = clubOf(user);
    return club ? club->id * 256 + club->banner : 0;
}

// Sends these friends' names, power and guilds, in as many messages as needed.
void tellFriends(Account& me, const std::vector<int64_t>& users, MSG_RESP_FRIENDLIST::Mode mode = {}) {
    for (size_t i = 0; i < users.size();) {
        MSG_RESP_FRIENDLIST m{};
        m.mode = mode;
        for (; i < users.size() && m.count < std::size(m.friends); ++i) {
            Account* user = me.world.find(users[i]);
            if (!user) continue;
            FriendChatUserInfo& info = m.friends[m.count];
            setText(info.name, user->get<Profile>().name);
            info.userId = user->userId;
            info.battlePower = int32_t(user->get<Profile>().battlePower());
            const Club* club = clubOf(*user);
            info.guildId = club ? club->id : -1;
            setText(info.guildName, club ? club->name : "");
            m.banners[m.count] = club ? club->banner : 0;
            ++m.count;
            me.get<Friends>().flags[user->userId] = flagOf(*user);
        }
        me.send(m);
    }
}

// Returns when a player was last online, in seconds since 1970. For simulated players, and for those who
// haven't played yet, the time is made up.
uint32_t lastSeen(Account& user) {
    const int64_t minute = user.get<Grudges>().lastMinute;
    const bool plays = !isSimulated(user.userId) && minute;
    return uint32_t(plays ? minute * Minute : engine::Time::calendar() - user.userId % 40 * Hour);
}

// What has become of a friend's heart.
FriendStatus::Received heartOf(int64_t userId, const Friends& mine) {
    if (isIn(mine.waiting, userId)) return FriendStatus::Waits;
    if (isIn(mine.collectedFrom, userId)) return FriendStatus::Collected;
    return FriendStatus::Nothing;
}

// Sends which of these players are online, and what has become of their hearts.
void tellStatus(Account& me, const std::vector<int64_t>& users) {
    const Friends& mine = today(me);
    MSG_RESP_FRIENDSTATUS m{};
    for (int64_t id : users) {
        Account* user = me.world.find(id);
        if (!user || m.count == int(std::size(m.friends))) continue;
        FriendStatus& status = m.friends[m.count++];
        const bool online = isOnline(*user);
        status.userId = id;
        status.online = online ? 1 : FriendStatus::Offline;
        status.time = online ? uint32_t(engine::Time::calendar()) : lastSeen(*user);
        status.sent = isIn(mine.sentTo, id) ? FriendStatus::HasSent : FriendStatus::MaySend;
        status.received = heartOf(id, mine);
    }
    me.send(m);
}

void askStatus(Account& me, const MSG_REQUEST_FRIENDSTATUS& request) {  // message 1208
    if (request.mode == StatusOfListed) {
        const auto users = Message::entries(request.users, request.count);
        return tellStatus(me, {users.begin(), users.end()});
    }
    // The client shows the guild banners that it was sent last, so friends who have changed their guild are
    // sent again.
    Friends& mine = me.get<Friends>();
    std::vector<int64_t> changed;
    for (int64_t userId : mine.friends)
        if (Account* user = me.world.find(userId); user && mine.flags[userId] != flagOf(*user))
            changed.push_back(userId);
    tellFriends(me, changed);
    tellStatus(me, mine.friends);
}

// Sends names and power of recent contacts (message 1228) or of blocked players (1232).
template <class Users>
void tellPeople(Account& me, Number<MSG_RESP_RECENTCONTACT> id, const Users& users) {
    auto m = blank<MSG_RESP_RECENTCONTACT>(id);
    for (int64_t userId : users) {
        Account* user = me.world.find(userId);
        if (!user || m.count == int(std::size(m.users))) continue;
        MSG_RESP_RECENTCONTACT_TEMP& person = m.users[m.count++];
        person = {.userId = userId,
                  .battlePower = int32_t(user->get<Profile>().battlePower()),
                  .online = isOnline(*user)};
        setText(person.name, user->get<Profile>().name);
    }
    me.send(m);
}

// --- Friends and blocked players

void tellApplications(Account& me) {
    MSG_RESP_GETAPPLYFRDLIST m{};
    for (int64_t userId : me.get<Friends>().applicants) {
        Account* user = me.world.find(userId);
        if (!user || m.count == int(std::size(m.users))) continue;
        FriendApplication& person = m.users[m.count++];
        setText(person.name, user->get<Profile>().name);
        person.userId = userId;
        person.battlePower = int32_t(user->get<Profile>().battlePower());
    }
    me.send(m);
}

void tellNewFriend(Account& me, Account& other) {
    Friends& mine = me.get<Friends>();
    tellFriends(me, {other.userId}, MSG_RESP_FRIENDLIST::JustAdded);
    tellStatus(me, mine.friends);
    if (std::erase(mine.applicants, other.userId)) tellApplications(me);
}

void befriend(Account& me, Account& other) {
    add(me.get<Friends>().friends, other.userId);
    add(other.get<Friends>().friends, me.userId);
    tellNewFriend(me, other);
    tellNewFriend(other, me);
}

// Ends a friendship, and tells both clients. If there was none, only the player's own client gets an answer.
void unfriend(Account& me, Account& other) {
    for (auto [one, from] : {std::pair(&me, &other), {&other, &me}}) {
        MSG_RESP_ADDFRIENDEX m{};
        m.operation = EndFriendship;
        m.userId = from->userId;
        const bool wereFriends = std::erase(one->get<Friends>().friends, from->userId) > 0;
        if (wereFriends || one == &me) one->send(m);
    }
}

// Whether the player can ask another one for his friendship, or why not.
MSG_RESP_ADDFRIENDEX::Result resultOfAsking(Account& me, Account* other) {
    using Answer = MSG_RESP_ADDFRIENDEX;
    const Friends& mine = me.get<Friends>();
    if (!other || other == &me) return Answer::NoRoom;
    if (mine.friends.size() + mine.pendingAnswers.size() >= MostFriends) return Answer::NoRoom;
    if (isIn(mine.friends, other->userId)) return Answer::FriendsAlready;
    if (other->get<Friends>().friends.size() >= MostFriends) return Answer::TheirListIsFull;
    return Answer::Asked;
}

void changeFriendship(Account& me, const MSG_REQUEST_USER& request) {  // message 1221
    Account* other = me.world.find(request.userId);
    if (request.operation == EndFriendship) {
        if (other) unfriend(me, *other);
        return;
    }
    Friends& mine = me.get<Friends>();
    if (std::ranges::count(mine.pendingAnswers, request.userId, &Friends::Due::userId)) return;
    MSG_RESP_ADDFRIENDEX m{};
    m.operation = request.operation;
    m.userId = request.userId;
    m.result = resultOfAsking(me, other);
    me.send(m);
    // If the other player has blocked the sender, the sender isn't told.
    if (m.result != m.Asked || !mayAsk(me, *other)) return;
    if (isSimulated(other->userId))
        return mine.pendingAnswers.push_back({other->userId, now() + seconds(AnswersAfter)});
    add(other->get<Friends>().applicants, me.userId);
    tellApplications(*other);
}

void answerApplicant(Account& me, const MSG_REQUEST_USER& request) {  // message 1223
    Account* other = me.world.find(request.userId);
    Friends& mine = me.get<Friends>();
    if (!other || !isIn(mine.applicants, request.userId)) return;
    std::erase(mine.applicants, request.userId);
    if (request.operation != AcceptApplicant || mine.friends.size() >= MostFriends) return;
    if (other->get<Friends>().friends.size() < MostFriends) return befriend(me, *other);
    MSG_RESP_ADDFRIENDEX m{};
    m.result = m.TheirListIsFull;
    m.userId = request.userId;
    me.send(m);
}

void block(Account& me, const MSG_REQUEST_USER& request) {  // message 1229
    Account* other = me.world.find(request.userId);
    if (!other) return;
    Friends& mine = me.get<Friends>();
    const bool blocks = request.operation == BlockUser;
    MSG_RESP_ADDBLACKLIST m{};
    m.unblocked = !blocks;
    m.userId = request.userId;
    m.battlePower = int32_t(other->get<Profile>().battlePower());
    setText(m.name, other->get<Profile>().name);
    if (blocks) {
        add(mine.blocked, request.userId);
        std::erase(mine.applicants, request.userId);
        unfriend(me, *other);
    } else {
        std::erase(mine.blocked, request.userId);
    }
    me.send(m);
}

Account* findByName(World& world, const std::string& name) {
    constexpr int64_t mostInGroup = World::Villagers;  // the other two groups are smaller
    for (int64_t first : {int64_t(Tilda), int64_t(FirstSimulated), int64_t(FirstVillager)})
        for (int64_t id = first; id < first + mostInGroup; ++id)
            if (Account* user = world.find(id); user && isCalled(user->get<Profile>().name, name))
                return user;
    return nullptr;
}

void search(Account& me, const MSG_REQUEST_SEARCHUSER& request) {  // message 1119
    MSG_RESP_SEARCHUSER m{};
    Account* found = nullptr;
    switch (request.mode) {
        case SearchBy::Id: found = me.world.find(request.userId); break;
        case SearchBy::Name: found = findByName(me.world, text(request.name)); break;
    }
    m.result = !found;
    if (found) {
        m.userId = found->userId;
        m.battlePower = int32_t(found->get<Profile>().battlePower());
        setText(m.name, found->get<Profile>().name);
    }
    me.send(m);
}

// --- Hearts and the Friendship Dial. The client reads their limits and prices, too: qz_data/FLove.xml

constexpr DialReward item(uint16_t id, uint16_t amount = 1) { return {DialReward::Item, id, amount}; }
constexpr DialReward soul(uint16_t hero, uint16_t amount) { return {DialReward::HeroSoul, hero, amount}; }

// A day begins with the first eight prizes. Each reroll brings the next eight.
constexpr size_t Slots = 8;
constexpr DialReward rewards[] = {
    item(Hourglass5, 2),    soul(MartaRye, 3),      item(TrailSnack),        item(Megaphone),
    soul(FennRushlight, 2), item(Hourglass15),      item(WishingPenny),      soul(GrannyThistle, 3),
    item(BagOfCoins, 3),    soul(Burl, 2),          item(SweepTicket),       item(LoosePage, 2),
    soul(WispCaraway, 3),   item(StaminaItem),      item(ThumbedBook),       soul(TamParcel, 3),
    item(BagOfDew, 3),      soul(OldBodkin, 3),     item(TeamTicket),        item(CopperKey),
    soul(AuntSixpence, 2),  item(RibbonRoll),       item(NewTaskSlip),       soul(MartaRye, 4),
    item(Hourglass5, 3),    soul(FennRushlight, 3), item(ContestTicket),     item(ThankYouNotes),
    soul(GrannyThistle, 4), item(FairToken, 2),     item(OldRecipe),         soul(Burl, 3),
    item(BagOfCoins, 4),    soul(WispCaraway, 4),   item(TeamDefenceTicket), item(LoosePage, 3),
    soul(TamParcel, 4),     item(BlueInkwell),      item(KeepsakePouch),     soul(OldBodkin, 4),
    item(BagOfDew, 4),      soul(AuntSixpence, 3),  item(HeroBattleTicket),  item(TrailSnack, 2),
    soul(MartaRye, 5),      item(RedInkwell),       item(TalentTea),         soul(FennRushlight, 4)};
static_assert(std::size(rewards) % Slots == 0);

std::span<const DialReward> rewardsOf(const Friends& mine) {
    return std::span(rewards).subspan(mine.rerolls * Slots % std::size(rewards), Slots);
}

void tellDial(Account& me) {
    const Friends& mine = today(me);
    MSG_RESP_FRDLOVE_DIAL_INFO m{};
    m.rerolls = mine.rerolls;
    m.points = mine.points;
    m.collected = uint8_t(mine.collectedFrom.size());
    m.turns = mine.turns;
    m.rewardCount = uint8_t(Slots);
    std::ranges::copy(rewardsOf(mine), m.rewards);
    me.send(m);
}

void askDial(Account& me, const MSG_REQUEST_DIAL& m) {  // message 1234
    const int price = FriendLove::GetFLReGemCost(), most = FriendLove::GetFLReGemNum();
    if (m.rerolls && today(me).rerolls < most && pay(me, Sparks, price)) ++me.get<Friends>().rerolls;
    tellDial(me);
}

void turnDial(Account& me) {  // message 1238
    MSG_RESP_FRIEND_LOVE_TURN_DIAL m{};
    Friends& mine = today(me);
    const int price = FriendLove::GetFLOne();
    const bool canPay = mine.points >= price;
    m.result = !canPay;
    if (canPay) {
        constexpr int step = 5;  // slots that the dial moves on with each turn
        mine.points = uint8_t(mine.points - price);
        ++mine.turns;
        m.slot = uint8_t(mine.turns * step % Slots);
        m.won = rewardsOf(mine)[m.slot];
        give(me, m.won.goods());
    }
    m.points = mine.points;
    m.turns = mine.turns;
    me.send(m);
}

void sendHeart(Account& me, Account& to) {
    add(today(me).sentTo, to.userId);
    if (isSimulated(to.userId))  // simulated friends send one back
        return me.get<Friends>().hearts.push_back({to.userId, now() + seconds(HeartComesAfter)});
    add(today(to).waiting, me.userId);
    tellStatus(to, to.get<Friends>().friends);
}

void handleHearts(Account& me, const MSG_REQUEST_FRIENDLOVE& request) {  // message 1236
    Friends& mine = today(me);
    MSG_RESP_FRIEND_LOVE_OPERATE m{};
    m.operation = request.operation;
    const auto answer = [&](int64_t userId) { m.users[m.count++] = userId; };
    if (request.operation == FriendLoveOperate::Collect) {
        const bool hasEnough = int(mine.collectedFrom.size()) >= FriendLove::GetFLDayMaxNum() ||
                               mine.points >= FriendLove::GetFLMaxNum();
        const bool collects = !hasEnough && isIn(mine.waiting, request.target);
        m.result = !collects;
        if (collects) {
            std::erase(mine.waiting, request.target);
            add(mine.collectedFrom, request.target);
            ++mine.points;
            answer(request.target);
        }
    } else {
        for (int64_t userId : Message::entries(request.users, request.count)) {
            Account* to = me.world.find(userId);
            if (!to || !isIn(mine.friends, userId) || isIn(mine.sentTo, userId)) continue;
            sendHeart(me, *to);
            answer(userId);
        }
        m.code = m.count < request.count ? m.DoneForSome : m.DoneForAll;
    }
    m.points = mine.points;
    m.collected = uint8_t(mine.collectedFrom.size());
    me.send(m);
    // The game has already marked a heart as collected, even if there is no room for it.
    if (request.operation == FriendLoveOperate::SendToAll || m.result) tellStatus(me, mine.friends);
}

// --- Answers and hearts of simulated players

// Removes the entries that are due by now, and returns their players.
std::vector<int64_t> takeDue(std::vector<Friends::Due>& later) {
    std::vector<int64_t> users;
    std::erase_if(later, [&](const Friends::Due& entry) {
        if (entry.when > now()) return false;
        users.push_back(entry.userId);
        return true;
    });
    return users;
}

void doWhatIsDue(Account& me) {
    me.get<Presence>().seen = now();
    Friends& mine = me.get<Friends>();
    for (int64_t userId : takeDue(mine.pendingAnswers))
        if (Account* other = me.world.find(userId)) befriend(me, *other);
    const std::vector<int64_t> hearts = takeDue(mine.hearts);
    for (int64_t userId : hearts)
        if (!isIn(mine.collectedFrom, userId)) add(mine.waiting, userId);
    if (!hearts.empty()) tellStatus(me, mine.friends);
}

}  // namespace

bool isIn(const std::vector<int64_t>& list, int64_t userId) {
    return std::find(list.begin(), list.end(), userId) != list.end();
}

struct Calls : RateLimit {};
bool mayAsk(Account& me, Account& other) {
    constexpr double interval = ms(2);
    constexpr int atOnce = 15;
    return !isIn(other.get<Friends>().blocked, me.userId) && me.get<Calls>().allows(interval, atOnce);
}

bool isGone(Account& who) {
    constexpr double patience = ms(20);
    return !isSimulated(who.userId) && !who.isReachable() && now() - who.get<Presence>().seen > patience;
}

bool isOnline(const Account& who) { return who.online || (isSimulated(who.userId) && who.userId % 3 != 0); }

Friends::Friends(Account& owner) {
    if (owner.userId == Pim) friends = {Tilda};
    if (owner.userId != Tilda) return;
    friends = {Pim,
               FirstSimulated + 1,
               FirstSimulated + 2,
               FirstSimulated + 5,
               FirstSimulated + 7,
               FirstVillager + 6};
    applicants = {FirstVillager + 9, FirstSimulated + 4};
    blocked = {FirstSimulated + 8};
    waiting = {FirstSimulated + 1, FirstSimulated + 5};
    points = 7;
}

void InstallFriends() {
    on(search);
    on(askStatus);
    on(1221, changeFriendship);
    on(1223, answerApplicant);
    on(1225, tellApplications);
    on(+[](Account& me, const MSG_REQUEST_RECENTCONTACT& request) {
        tellPeople(me, 1228, Message::entries(request.users, request.count));
    });
    on(1229, block);
    on(1231, [](Account& me) { tellPeople(me, 1232, me.get<Friends>().blocked); });
    on(1234, askDial);
    on(handleHearts);
    on(1238, turnDial);
    atLogin([](Account& me) {
        tellFriends(me, me.get<Friends>().friends);
        tellStatus(me, me.get<Friends>().friends);
        if (!me.get<Friends>().applicants.empty()) tellApplications(me);
        tellDial(me);
    });
    eachStep(doWhatIsDue);
}

}  // namespace sample
