// Best of three: matches of up to three rounds against simulated players, of whom five are offered at a time.
// A season lasts a week.
#include <algorithm>
#include <array>
#include <set>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Object/HeroSpec.h"
#include "engine/base/Time.h"
#include "server/BattlePower.h"
#include "server/BestOfThree.h"
#include "server/Defenders.h"
#include "server/Feature.h"
#include "server/Heroes.h"
#include "server/Raid.h"
#include "server/TriesLeft.h"

namespace sample {

namespace {

constexpr int Week = 7 * Day;
constexpr int LineupStep = 10;  // see `Best3Season::team`
constexpr uint32_t ReceiptsOfWonMatch = 20, ReceiptsOfLostMatch = 5;

struct Best3Season {
    int64_t day = -1;
    uint32_t score = 0, reward = 0;      // `reward`: sparks that wait to be collected
    uint8_t battles = 0, refreshes = 0;  // count against the limits of `day`
    uint32_t offeredBefore = 0;          // how many opponents were offered before the present ones
    std::map<int32_t, int32_t> team;     // hero ids, by `LineupStep` * line-up + position
    bool played = false;                 // whether the player has fought on `day`
    auto fields() { return std::tie(day, score, reward, battles, refreshes, offeredBefore, team, played); }
};

// The running match, which isn't saved.
struct Best3Match {
    int64_t opponent = 0;       // 0: no match
    BestOfThree::Match sent{};  // the records that were sent to the client
    std::vector<uint8_t> won;   // for each round so far, whether the player has won it
    auto fields() { return std::tuple<>(); }
};

// --- Ranks

struct Place {
    int64_t user;
    uint32_t score;
};

// A simulated player always has the same score, from 20 to 659.
uint32_t scoreOf(int64_t villager) { return uint32_t(20 + (villager * 37 + villager % 7 * 90) % 640); }

// All players, the best first. The player himself is among them once he has line-ups or a score.
std::vector<Place> ranks(Account& me) {
    std::vector<Place> places;
    for (int64_t i = 0; i < World::Villagers; ++i)
        places.push_back({FirstVillager + i, scoreOf(FirstVillager + i)});
    if (const uint32_t own = me.get<Best3Season>().score; own || !me.get<Best3Season>().team.empty())
        places.push_back({me.userId, own});
    std::stable_sort(places.begin(), places.end(), [](auto& a, auto& b) { return a.score > b.score; });
    return places;
}

uint32_t rankOf(Account& me) {  // the player's rank, from 1; 0: none
    const std::vector<Place> places = ranks(me);
    const auto own =
        std::find_if(places.begin(), places.end(), [&](auto& place) { return place.user == me.userId; });
    return own == places.end() ? 0 : uint32_t(own - places.begin()) + 1;
}

int64_t weekOf(int64_t day) { return day * Day / Week; }

// Returns the player's season after paying for the days since he was last here.
Best3Season& seasonOf(Account& me) {
    Best3Season& mine = me.get<Best3Season>();
    const int64_t day = today();
    if (mine.day == day) return mine;
    if (mine.day < 0) mine.day = day;
    // A past day with a match pays by the player's rank. A new season begins with half the score of the last
    // one.
    for (; mine.day < day && mine.score; ++mine.day) {
        const auto level = uint8_t(tables().GetBest3Level(mine.score));
        if (mine.played) mine.reward += uint32_t(tables().GetBest3CreditReward(level, rankOf(me)));
        mine.played = false;
        if (weekOf(mine.day) != weekOf(mine.day + 1)) mine.score /= 2;
    }
    mine.day = day;
    mine.battles = mine.refreshes = 0;
    mine.played = false;
    return mine;
}

// The opponents whom the player can challenge now. All villagers take turns, since their number has no common
// divisor with `step`.
std::array<int64_t, Best3Opponents> offeredTo(Account& me) {
    constexpr uint32_t step = 11;
    std::array<int64_t, Best3Opponents> users;
    uint32_t next = me.get<Best3Season>().offeredBefore;
    for (int64_t& user : users) user = FirstVillager + next++ * step % World::Villagers;
    return users;
}

// Fills the opponents into an answer.
template <class Record>
void offer(Account& me, Record& m) {
    for (int64_t user : offeredTo(me)) {
        constexpr uint16_t faces[] = {OldBodkin, MartaRye, WispCaraway, GrannyThistle, FennRushlight};
        Best3Opponent& one = m.opponents[m.count++];
        one.userId = user;
        if (Account* villager = me.world.find(user)) setText(one.name, villager->get<Profile>().name);
        one.score = scoreOf(user);
        one.hero = faces[user % int64_t(std::size(faces))];
    }
}

void sendInfo(Account& me) {  // message 2803
    const Best3Season& mine = seasonOf(me);
    MSG_RESP_BEST3_INFO m{};
    m.key = uint64_t(me.userId);
    m.rank = mine.team.empty() ? 0 : rankOf(me);
    m.score = mine.score;
    m.reward = mine.reward;
    m.level = uint8_t(tables().GetBest3Level(mine.score));
    m.battles = mine.battles;
    m.refreshes = mine.refreshes;
    offer(me, m);
    me.send(m);
}

void sendRanks(Account& me, const MSG_REQUEST_BEST3_RANKING& request) {  // message 2813
    const std::vector<Place> places = ranks(me);
    MSG_RESP_BEST3_RANKING m{};
    m.level = uint8_t(tables().GetBest3Level(me.get<Best3Season>().score));
    m.ownScore = me.get<Best3Season>().score;
    m.total = uint32_t(places.size());
    m.page = std::min(request.page, (m.total - 1) / uint32_t(m.EntriesAPage));
    for (auto* row = m.entries; const Place& place : pageOf(places, m.page, m.EntriesAPage)) {
        if (Account* player = me.world.find(place.user)) setText(row->name, player->get<Profile>().name);
        row++->score = place.score;
    }
    me.send(m);
}

// --- Line-ups

Best3Hero record(const Hero& hero, int position) {
    return {.exp = hero.exp,
            .skillExp = hero.skillExp,
            .kind = hero.kind,
            .talent = hero.talent,
            .position = uint8_t(position),
            .id = hero.id,
            .peakLevel = hero.peakLevel};
}

Best3Lineups lineupsOf(Account& me) {
    Best3Lineups lineups{};
    for (auto [place, id] : me.get<Best3Season>().team)
        if (const Hero* hero = me.get<Heroes>().find(uint32_t(id))) {
            Best3Lineup& lineup = lineups[size_t(place / LineupStep) % Best3Rounds];
            if (lineup.count < Best3Lineup::Most)
                lineup.heroes[lineup.count++] = record(*hero, place % LineupStep);
        }
    return lineups;
}

// Stores the line-ups. Returns false, and stores nothing, if one of them is empty or too long, a hero isn't the
// player's or has no valid position, or two heroes are of one family.
bool store(Account& me, const Best3Lineups& lineups) {
    std::set<int> families;
    std::map<int32_t, int32_t> team;
    for (int i = 0; i < Best3Rounds; ++i) {
        const Best3Lineup& lineup = lineups[size_t(i)];
        if (!lineup.count || lineup.count > Best3Lineup::Most) return false;
        for (const Best3Hero& hero : Message::entries(lineup.heroes, lineup.count)) {
            const Hero* known = me.get<Heroes>().find(hero.id);
            const T_HeroInfo* kind = known ? tables().GetHeroInfo(known->kind) : nullptr;
            if (!kind || !hero.hasPosition() || !families.insert(kind->Mark).second) return false;
            team[i * LineupStep + hero.position] = hero.id;
        }
    }
    me.get<Best3Season>().team = team;
    return true;
}

void setLineups(Account& me, const MSG_REQUEST_BEST3_SET_LINEUP& request) {  // message 2807
    MSG_RESP_BEST3_SET_LINEUP m{};
    m.result = store(me, request.lineups) ? m.Done : m.WrongLineup;
    m.lineups = lineupsOf(me);
    me.send(m);
}

void sendLineups(Account& me) {  // message 2805
    MSG_RESP_BEST3_GET_LINEUP m{};
    m.userId = me.userId;
    m.lineups = lineupsOf(me);
    me.send(m);
}

// A simulated player has three heroes in each round, about as strong as the challenger's.
Best3Lineups lineupsOfOpponent(Account& me, int64_t user) {
    constexpr uint16_t kinds[] = {OldBodkin,   MartaRye,      FennRushlight, Burl,        SomebodyElse,
                                  WispCaraway, GrannyThistle, TamParcel,     AuntSixpence};
    constexpr uint8_t firstId = 101, positions[] = {2, 4, 6};
    static_assert(std::size(kinds) == Best3Rounds * std::size(positions));
    uint64_t sum = 0;
    const auto& crew = me.get<Heroes>().crew;
    for (const Hero& hero : crew) sum += hero.exp;
    const uint64_t average = sum / std::max<size_t>(crew.size(), 1);
    const uint32_t percent = 60 + scoreOf(user) / 10;
    Best3Lineups lineups{};
    for (size_t i = 0; i < std::size(kinds); ++i) {
        Best3Lineup& lineup = lineups[i / std::size(positions)];
        Best3Hero& hero = lineup.heroes[lineup.count++];
        hero.kind = kinds[(i + size_t(user)) % std::size(kinds)];
        hero.exp = uint32_t(average * percent / 100);
        hero.id = uint8_t(firstId + i);
        hero.position = positions[i % std::size(positions)];
    }
    return lineups;
}

// Message 2809.
void sendOpponentLineups(Account& me, const MSG_REQUEST_BEST3_OPPONENT_LINEUP& request) {
    if (!me.world.find(request.opponent)) return;
    MSG_RESP_BEST3_OPPONENT_LINEUP m{};
    m.userId = request.opponent;
    m.lineups = lineupsOfOpponent(me, m.userId);
    me.send(m);
}

// --- A match

void beginRound(Account& me) {
    Best3Match& match = me.get<Best3Match>();
    const int64_t opponent = match.opponent;  // `startWatchedBattle` clears it
    startWatchedBattle(me);
    match.opponent = opponent;
    Siege& siege = me.get<Siege>();
    siege.begin();
    const Best3Lineup& foes = match.sent.other.lineups[match.won.size()];
    for (const Best3Hero& hero : Message::entries(foes.heroes, foes.count)) siege.heroes.push_back(hero.id);
}

// Checks a challenge, and stores its line-ups if it is granted.
MSG_RESP_BEST3_BATTLE_WITH_LINEUP::Result accept(Account& me, const MSG_REQUEST_BEST3_BATTLE& request) {
    using Answer = MSG_RESP_BEST3_BATTLE_WITH_LINEUP;
    if (seasonOf(me).battles >= tables().best3Limits().BattleNumberMax) return Answer::NoBattleLeft;
    if (!std::ranges::count(offeredTo(me), request.opponent)) return Answer::OpponentGone;
    return store(me, request.lineups) ? Answer::Granted : Answer::WrongLineup;
}

void challenge(Account& me, const MSG_REQUEST_BEST3_BATTLE& request) {  // message 2826
    BestOfThree::Match records{};
    MSG_RESP_BEST3_BATTLE_WITH_LINEUP& m = records.own;
    m.opponent = request.opponent;
    m.result = accept(me, request);
    if (m.result) return me.send(m);
    Best3Season& mine = seasonOf(me);
    ++mine.battles;
    mine.played = true;
    m.lineups = lineupsOf(me);
    records.other.lineups = lineupsOfOpponent(me, request.opponent);
    me.get<Best3Match>() = {.opponent = request.opponent, .sent = records, .won = {}};
    me.send(records.otherArms);  // the client needs this message first, and `own` last
    me.send(records.otherSkins);
    me.send(records.ownArms);
    me.send(records.ownSkins);
    me.send(records.other);
    beginRound(me);
    me.send(m);
}

void endMatch(Account& me) {
    Best3Match& match = me.get<Best3Match>();
    MSG_RESP_BEST3_BATTLE_RESULT m{};
    std::ranges::copy(match.won, m.won.begin());  // rounds that weren't fought stay 0
    m.score = m.isVictory() ? ScoreOfWonMatch : ScoreOfLostMatch;
    m.receipts = m.isVictory() ? ReceiptsOfWonMatch : ReceiptsOfLostMatch;
    const T_Best3_Level* level =
        tables().GetBest3LvlInfo(uint8_t(tables().GetBest3Level(me.get<Best3Season>().score)));
    if (level) m.receipts += m.receipts * level->Addition / 100;
    me.send(m);
    match.opponent = 0;
    Best3Season& mine = me.get<Best3Season>();
    mine.score += m.score;
    earn(me, Receipts, int32_t(m.receipts));
    if (!m.isVictory()) return;
    mine.offeredBefore += Best3Opponents;
    MSG_RESP_BEST3_WIN_REFRESH next{};
    next.score = mine.score;
    offer(me, next);
    me.send(next);
}

// Whether the player wins the current round when the server plays it.
bool winsRound(Account& me) {
    const Best3Match& match = me.get<Best3Match>();
    const size_t round = match.won.size();
    const auto fallen = best3Round(match.sent, int(round) + 1, me.get<Raid>().seed).play().fallen;
    const Best3Lineup& foes = match.sent.other.lineups[round];
    return std::ranges::all_of(Message::entries(foes.heroes, foes.count),
                               [&](const Best3Hero& foe) { return fallen.contains(foe.id); });
}

// Ends a round. Returns false for battles of other modes.
bool finish(Account& me, const BattleEnd& how) {
    Best3Match& match = me.get<Best3Match>();
    if (!match.opponent) return false;
    if (!how.gaveUp) match.won.push_back(me.get<Siege>().isOver() && winsRound(me));
    const size_t rounds = match.won.size();
    const bool isDecided = rounds == Best3Rounds || (rounds == 2 && match.won[0] == match.won[1]);
    if (how.gaveUp || isDecided) {
        endMatch(me);
    } else {
        me.send(MSG_RESP_BEST3_BATTLE_ROUND{.won = match.won.back(), .next = uint8_t(rounds + 1)});
        beginRound(me);
    }
    return true;
}

// --- New opponents, rewards and tickets

void refresh(Account& me) {  // message 2811
    Best3Season& mine = seasonOf(me);
    MSG_RESP_BEST3_REFRESH m{};
    m.result = mine.refreshes < tables().best3Limits().RefreshNumberMax ? m.Done : m.NoRefreshLeft;
    if (!m.result) {
        ++mine.refreshes;
        mine.offeredBefore += Best3Opponents;
        offer(me, m);
    }
    me.send(m);
}

void payReward(Account& me) {  // message 2823
    MSG_RESP_BEST3_REWARD m{};
    m.credits = std::exchange(seasonOf(me).reward, 0u);
    m.refused = !m.credits;
    me.send(m);
    if (m.credits) earn(me, Sparks, int32_t(m.credits));
}

// Called when the player has used tickets.
void playAgain(Account& me, int times) {
    Best3Season& mine = seasonOf(me);
    mine.battles = uint8_t(std::max(mine.battles - times, 0));
    MSG_RESP_BEST3_SYN_NUMBER m{};
    m.battles = mine.battles;
    m.refreshes = mine.refreshes;
    me.send(m);
}

}  // namespace

UnseenFight best3Round(const BestOfThree::Match& match, int round, uint32_t seed) {
    constexpr int longest = 200;  // seconds; more than the client's time limit
    constexpr bool own = true, other = false;
    const auto side = [=, &match](bool isOwn) {
        return [=, &match](const SceneStage& stage) {
            return BestOfThree::fightersIn(match, round, isOwn, stage);
        };
    };
    return {.mode = StateBestOfThree,
            .seed = seed,
            .seconds = longest,
            .attackers = side(own),
            .defenders = side(other),
            .attackersLook = Facing::UpLeft,
            .othersLook = Facing::DownRight};
}

void InstallBestOfThree() {
    whenUsed(Best3Ticket, playAgain);
    inTriesLeft([](Account& me, TriesLeft& m) { m.bestOfThree = seasonOf(me).battles; });
    on(2801, [](Account& me) {
        me.send(MSG_RESP_BEST3_REMAIN_TIME{.seconds = uint32_t(Week - engine::Time::calendar() % Week)});
    });
    on(2803, sendInfo);
    on(2805, sendLineups);
    on(setLineups);
    on(sendOpponentLineups);
    on(2811, refresh);
    on(sendRanks);
    on(2823, payReward);
    onlyWhile(hasOpened<FeatureBestOfThree>, {numberOf<MSG_REQUEST_BEST3_BATTLE>});
    on(challenge);
    onBattleEnd(finish);
    beforeNextBattle([](Account& me) { me.get<Best3Match>().opponent = 0; });
    atLogin([](Account& me) { me.get<Best3Match>().opponent = 0; });
}

}  // namespace sample
