// Races on the Contest Green: the player's opponents, the heroes who defend his place, and the rewards for
// it.
#include <algorithm>
#include <type_traits>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/Heroes.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/scene/map/SceneMap.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Net/NetCenter/PartnerMessages.h"
#include "Classes/Net/NetCenter/RacingMessages.h"
#include "server/Deeds.h"
#include "server/Feature.h"
#include "server/Festivals.h"
#include "server/Friends.h"
#include "server/Heroes.h"
#include "server/Mail.h"
#include "server/RaceCheck.h"
#include "server/RacingLadder.h"
#include "server/Town.h"
#include "server/TriesLeft.h"
#include "server/UnseenRace.h"

namespace sample {

namespace {

constexpr int FreeRefreshes = 5;                     // free refreshes a day
constexpr int TryReturns = Hour, Season = 14 * Day;  // seconds
constexpr int Green = gameState(StateArena).map;
// How many opponents and reports the game is sent.
constexpr size_t Offered = std::extent_v<decltype(MSG_RESP_NEW_RACING_INFO::enemies)>,
                 Reports = std::extent_v<decltype(MSG_RESP_NEW_RACING_INFO::reports)>;

struct Races {
    uint8_t triesLeft = MostRaces, freeRefreshes = FreeRefreshes;
    double nextTry = 0;     // when the player gets one more try, unless he has all
    double nextDay = 0;     // when he is paid for his place, and gets free refreshes
    double seasonEnds = 0;  // end of the season whose reward is still due
    double lastSeen = 0;
    std::vector<int64_t> rivals;  // the opponents from whom he can choose; empty: they are chosen anew
    int64_t against = 0;          // the opponent whom he has challenged; 0: none
    int32_t video = 0;            // id for the video of that race
    struct Report {
        int64_t rival;
        uint32_t video;
        uint8_t attacked, attackerWon;  // `attacked`: the player was the attacker
        int32_t change;                 // how the player's place in the ranking has changed
        double when;
    };
    std::vector<Report> reports;  // oldest first
    struct Placed {
        uint8_t hero, cell;
    };
    std::vector<Placed> defence;
    bool isRunning = false;  // the race has begun, and has cost a try
    double began = 0;

    auto fields() {
        return std::tie(triesLeft, freeRefreshes, nextTry, nextDay, seasonEnds, lastSeen, rivals, against,
                        video, reports, defence, isRunning, began);
    }
};

// --- Line-ups

struct Runner {
    const Hero* hero;
    uint8_t cell;  // number of the hero's square on his side of the map
};

// Returns a player's best heroes, and places them on the first squares of the side.
std::vector<Runner> bestOf(Account& who, E_Game_Camp_State camp) {
    std::vector<const Hero*> best;
    for (const Hero& hero : who.get<Heroes>().crew)
        if (const T_HeroInfo* row = tables().GetHeroInfo(hero.kind); row && !row->UnFight)
            best.push_back(&hero);
    std::ranges::stable_sort(best, std::greater{}, [](const Hero* hero) { return levelOf(*hero); });
    std::vector<Runner> all;
    for (const auto& [number, square] : SceneMap::Instance()->GetArenaCells(Green, mapSideOf(camp))) {
        if (all.size() == std::min(best.size(), MostRacers)) break;
        all.push_back({.hero = best[all.size()], .cell = uint8_t(number)});
    }
    return all;
}

// Returns the heroes who defend a player's place: those that he has placed, or else his best ones.
std::vector<Runner> defenders(Account& who) {
    std::vector<Runner> all;
    for (const Races::Placed& placed : who.get<Races>().defence)
        if (const Hero* hero = who.get<Heroes>().find(placed.hero)) all.push_back({hero, placed.cell});
    return all.empty() ? bestOf(who, CampDefender) : all;
}

NewRacingEnemyInfo infoOf(Account& rival) {
    NewRacingEnemyInfo m{};
    m.userId = rival.userId;
    m.power = int32_t(rival.get<Profile>().battlePower());
    m.rank = placeOf(rival);
    setText(m.name, rival.get<Profile>().name);
    for (const auto& [hero, cell] : defenders(rival)) {
        RacingHero& slot = m.heroes[m.count++];
        slot.hero = hero->kind;
        slot.level = uint8_t(levelOf(*hero));
        slot.cell = cell;
        slot.talent = hero->talent;
        const HeroSpec spec = specOf(rival, *hero);
        slot.skillLevel = uint8_t(spec.skillLevel);
        std::ranges::copy(spec.posys, slot.posys);
        slot.posyLevel = spec.posyLevel;
        slot.hallow = spec.hallow;
    }
    // Many simulated players have the same heroes, so the id decides whose portrait is shown.
    if (m.count) m.face = m.heroes[size_t(rival.userId) / World::simulatedPlayers().size() % m.count].hero;
    return m;
}

// Returns the pets, heirlooms and further bonuses of a player's heroes; none for simulated players.
NewRacingEnemyInfoXData extrasOf(Account& rival) {
    NewRacingEnemyInfoXData m{.userId = rival.userId};
    if (isSimulated(rival.userId)) return m;
    for (const auto& [hero, cell] : defenders(rival)) {
        const HeroSpec spec = specOf(rival, *hero);
        if (const HeroSpec::Pet& pet = spec.pet; pet.kind)
            m.pets[m.petCount++] = {.skillExp = pet.skillExp.value_or(0),
                                    .kind = pet.kind,
                                    .level = uint8_t(pet.level),
                                    .hero = hero->kind};
        if (spec.soulArms.id) {
            EctypeSoulArms& arms = m.soulArms[m.soulArmsCount++] = spec.soulArms;
            arms.hero = hero->kind;
        }
        const size_t at = m.bonusCount++;
        m.fates[at] = {.hero = hero->kind, .level = spec.fateLevel};
        std::ranges::copy(spec.skin, m.skins[at].bonuses);
        m.skins[at].hero = hero->kind;
        m.guardians[at] = {.hero = hero->kind, .level = spec.protectorLevel};
        m.peaks[at] = {.hero = hero->kind, .level = spec.peakLevel};
    }
    return m;
}

// Chooses opponents with places close to the player's, above and below. After a refresh they are new ones, as
// far as possible.
void chooseRivals(Account& me) {
    Races& races = me.get<Races>();
    const std::vector<int64_t>& places = ladder(me.world).places;
    const int own = placeOf(me) - 1;
    const std::vector<int64_t> before = std::exchange(races.rivals, {});
    for (int step : {-1, -2, -4, 1, 3, -3, 2, -6, 5, 4, -5, -8, 7, 6}) {
        const int index = own + step;
        if (index < 0 || index >= int(places.size()) || races.rivals.size() == Offered) continue;
        if (const int64_t id = places[size_t(index)]; !isIn(before, id)) races.rivals.push_back(id);
    }
    for (int64_t id : before)
        if (races.rivals.size() < Offered && id != me.userId) races.rivals.push_back(id);
    std::ranges::sort(races.rivals, std::less{}, [&](int64_t id) { return placeOf(*me.world.find(id)); });
}

// --- Messages to the game

// Returns the seconds until the player gets another try; 0 if he has all.
int32_t nextTryIn(const Races& races) {
    return races.triesLeft < MostRaces ? secondsUntil(races.nextTry) : 0;
}

void sendTopNames(Account& me) {
    MSG_RESP_FRONT_RANK m{};
    m.board = FrontRacing;
    for (int64_t id : ladder(me.world).places) {
        if (m.count == std::size(m.entries)) break;
        auto& entry = m.entries[m.count++];
        setText(entry.name, me.world.find(id)->get<Profile>().name);
        entry.value = m.count;
    }
    me.send(m);
}

void sendInfo(Account& me) {
    Races& races = me.get<Races>();
    Ladder& all = ladder(me.world);
    if (races.rivals.empty()) chooseRivals(me);
    MSG_RESP_NEW_RACING_INFO m{};
    m.userId = me.userId;
    m.rank = placeOf(me);
    m.seasonLeft = secondsUntil(all.seasonEnds);
    m.recoversIn = nextTryIn(races);
    m.left = races.triesLeft;
    m.mayUseTicket = 1;
    m.freeRefreshes = races.freeRefreshes;
    std::vector<NewRacingEnemyInfoXData> extras;
    for (int64_t id : races.rivals) {
        Account& rival = *me.world.find(id);
        m.enemies[m.enemyCount++] = infoOf(rival);
        if (!isSimulated(id)) extras.push_back(extrasOf(rival));
    }
    storeRivals(me, std::span(m.enemies, m.enemyCount), extras);
    for (const Races::Report& report : races.reports) {
        NewRacingReportInfo& row = m.reports[m.reportCount++];
        row = {.video = report.video,
               .attacked = report.attacked,
               .seconds = int32_t((now() - report.when) / 1'000),
               .change = report.change,
               .attackerWon = report.attackerWon};
        setText(row.name, me.world.find(report.rival)->get<Profile>().name);
    }
    me.send(m);
    for (const NewRacingEnemyInfoXData& rival : extras)
        me.send(MSG_RESP_NEW_RACING_INFO_XDATA{.count = 1, .enemies = {rival}});
}

void sendTries(Account& me) {
    const Races& races = me.get<Races>();
    me.send(MSG_RESP_NEW_RACING_ADD_NUM{.left = races.triesLeft, .recoversIn = nextTryIn(races)});
}

void sendDefence(Account& me) {
    MSG_RESP_NEW_RACING_DEFEND_LINEUP m{.userId = me.userId};
    for (const Races::Placed& placed : me.get<Races>().defence)
        if (const Hero* hero = me.get<Heroes>().find(placed.hero)) {
            auto& entry = m.heroes[m.count++];
            entry.kind = hero->kind;
            entry.cell = placed.cell;
        }
    me.send(m);
}

// --- Requests

void answerInfo(Account& me, const MSG_REQUEST_RACINGINFO& request) {  // message 1750
    Races& races = me.get<Races>();
    // If no free refresh is left, a request for one costs sparks, as a paid refresh does.
    if (request.mode == RacingFreeRefresh && races.freeRefreshes) {
        --races.freeRefreshes;
        chooseRivals(me);
    } else if (request.mode != RacingInfo && pay(me, Sparks, tables().GetRacingConfig().PayRefreshPrice)) {
        chooseRivals(me);
    }
    sendTopNames(me);
    sendInfo(me);
}

// Sends the defending heroes of a friend, for a race that doesn't count.
void showFriend(Account& me, const MSG_REQUEST_BETWEEN& request) {  // message 1766
    MSG_RESP_FRIEND_NEW_RACING_INFO m{};
    if (request.friendId != me.userId && isIn(ladder(me.world).places, request.friendId)) {
        Account& friendly = *me.world.find(request.friendId);
        m.enemy = infoOf(friendly);
        m.extras = extrasOf(friendly);
    }
    m.result = m.enemy.count ? m.Stands : m.HasNobody;
    me.send(m);
}

void challenge(Account& me, const MSG_REQUEST_NEW_RACING_BATTLE& request) {  // message 1760
    Races& races = me.get<Races>();
    MSG_RESP_NEW_RACING_BATTLE m{.result = MSG_RESP_NEW_RACING_BATTLE::PlaceHasMoved, .enemy = request.enemy};
    if (isIn(races.rivals, request.enemy) && races.triesLeft) {
        m.result = m.Granted;
        races.against = request.enemy;
        races.isRunning = false;
        races.video = int32_t(nextVideo(me));
        m.report = races.video;
    }
    me.send(m);
}

// Called when the player has placed his heroes.
void beginRace(Account& me) {  // message 1762
    Races& races = me.get<Races>();
    if (!races.against || (!races.isRunning && !races.triesLeft)) return;
    // If the game repeats the request, it hasn't got the answer: this costs no second try. It gets no new
    // seed either, since the race may already run.
    if (!std::exchange(races.isRunning, true)) {
        races.began = now();
        me.send(MSG_RESP_BATTLE_OPERATION{.head = {},
                                          .seed = startRace(me),
                                          .mode = MSG_RESP_BATTLE_OPERATION::Synchronised,
                                          .target = MSG_RESP_BATTLE_OPERATION::OfArena});
        useUp(races.triesLeft, MostRaces, races.nextTry, TryReturns);
    }
    races.rivals.clear();  // they are chosen anew after the race
    me.send(answer(1763, 0));
    sendTries(me);
}

// Records the result of a race. If the attacker has won against a better place, the two change places. Both
// get a report.
void recordRace(Account& attacker, Account& defender, bool won, int32_t video, double when) {
    const int32_t attackersPlace = placeOf(attacker), defendersPlace = placeOf(defender);
    const int32_t climbs = won ? std::max(attackersPlace - defendersPlace, 0) : 0;
    std::vector<int64_t>& places = ladder(attacker.world).places;
    if (climbs) std::swap(places[size_t(attackersPlace - 1)], places[size_t(defendersPlace - 1)]);
    const auto report = [&](Account& who, const Account& other, int32_t change) {
        auto& reports = who.get<Races>().reports;
        reports.push_back({.rival = other.userId,
                           .video = uint32_t(video),
                           .attacked = &who == &attacker,
                           .attackerWon = won,
                           .change = change,
                           .when = when});
        if (reports.size() > Reports) reports.erase(reports.begin());
    };
    report(attacker, defender, climbs);
    report(defender, attacker, -climbs);
    defender.send(MSG_RESP_RACINRANK{.rank = placeOf(defender)});
}

// Ends the player's race, if one has begun.
void endRace(Account& me, bool won) {
    Races& races = me.get<Races>();
    const int64_t against = std::exchange(races.against, 0);
    if (!std::exchange(races.isRunning, false)) return;
    if (const RacingEachPrize* prize = tables().GetRacingEachPrize(placeOf(me)))
        earn(me, Ribbons, won ? prize->won : prize->lost);
    recordRace(me, *me.world.find(against), won, races.video, now());
    races.rivals.clear();
    did(me, Deed::Race);
}

// Called when the player's game reports the result. A victory counts only if the simulation on the server has
// it, too.
void checkResult(Account& me, const MSG_REQUEST_NEW_RACING_BATTLE_END& request) {  // message 1764
    const Races& races = me.get<Races>();
    if (!races.isRunning) return;
    constexpr double fastest = ms(5);
    bool won = request.result == RacingWon && now() - races.began >= fastest;
    if (won) {
        UnseenRace again = runAgain(me, races.against);
        won = again.attackerWon;
        keepVideo(me.world, uint32_t(races.video), std::move(again.video));
    }
    endRace(me, won);
    me.send(MSG_RESP_RACINRANK{.rank = placeOf(me)});
    if (won) dropFestivalItem(me);
}

// A player whose game ends during a race has lost it, as if he had left it himself.
void loseRace(Account& me) {
    constexpr bool won = false;
    endRace(me, won);
}

void placeDefence(Account& me, const MSG_REQUEST_NEW_RACING_SAVE_DEFEND_LINEUP& request) {  // message 1754
    auto& defence = me.get<Races>().defence;
    defence.clear();
    std::set<int> families;
    for (const RacingHero& slot : Message::entries(request.heroes, request.count))
        if (SceneMap::Instance()->GetArenaCell(Green, mapSideOf(CampDefender), slot.cell) &&
            heroForTeam(me, slot.hero, families))
            defence.push_back({uint8_t(slot.hero), slot.cell});
    sendDefence(me);
}

// --- What happens over time

RaceSide sideOf(Account& owner, const std::vector<Runner>& runners) {
    RaceSide side{.power = int32_t(owner.get<Profile>().battlePower())};
    for (const auto& [hero, cell] : runners)
        side.racers.push_back({.hero = specOf(owner, *hero), .cell = cell});
    return side;
}

// If the player was away for some hours, a simulated player from a lower place races against him.
void beChallenged(Account& me) {
    Races& races = me.get<Races>();
    constexpr double shortest = ms(4 * Hour);
    const double away = races.lastSeen ? now() - races.lastSeen : 0;
    if (away < shortest || !placeInRaces(me)) return;
    const auto video = int32_t(nextVideo(me));
    // One of the next three players below him: `placeOf` counts from 1, `places` from 0.
    const std::vector<int64_t>& places = ladder(me.world).places;
    const size_t below = size_t(placeOf(me) + video % 3);
    if (below >= places.size()) return;
    Account& rival = *me.world.find(places[below]);
    if (!isSimulated(rival.userId)) return;  // real players decide themselves
    UnseenRace result =
        race(sideOf(rival, bestOf(rival, CampAttacker)), sideOf(me, defenders(me)), uint32_t(video));
    keepVideo(me.world, uint32_t(video), std::move(result.video));
    const double when = now() - away / 2;
    recordRace(rival, me, result.attackerWon, video, when);
}

// Pays the reward for the player's place among all players, once for each of the last `days` days, also for
// days without a login. If a season has ended, adds the reward for his place among those of his title.
void payPlaces(Account& me, int days, bool seasonEnded) {
    MSG_RESP_NEW_RACING_REWARD_INFO m{.rank = placeOf(me)};
    if (seasonEnded) m.seasonRank = placeInClass(me);
    const std::pair<const RacingReward*, int> rewards[] = {{tables().GetRacingAward(m.rank), days},
                                                           {tables().GetRacingSeasonAward(m.seasonRank), 1}};
    for (auto [reward, times] : rewards)
        if (reward)
            for (const RacingRewardItem& item : reward->items)
                earn(me, item.id == RacingRewardItem::Ribbons ? Ribbons : Receipts, item.count * times);
    me.send(m);
}

void passTime(Account& me) {
    Races& races = me.get<Races>();
    Ladder& all = ladder(me.world);
    races.lastSeen = now();
    if (now() >= all.seasonEnds) all.seasonEnds = now() + ms(Season);  // real time, also with --quick
    if (races.nextTry && regain(races.triesLeft, MostRaces, races.nextTry, TryReturns)) {
        if (races.triesLeft == MostRaces) races.nextTry = 0;
        sendTries(me);
    }
    if (now() < races.nextDay) return;
    const int days = races.nextDay ? 1 + int((now() - races.nextDay) / ms(Day)) : 0;
    races.nextDay = midnight();
    races.freeRefreshes = FreeRefreshes;
    const double paidUntil = std::exchange(races.seasonEnds, all.seasonEnds);
    const bool seasonEnded = paidUntil && paidUntil != all.seasonEnds;
    // Beginners have to race first. Accounts that begin at a higher level count as if they had.
    const bool hasRaced = me.begins.level > 1 || done(me, Deed::Race);
    if (days && hasRaced) payPlaces(me, days, seasonEnded);
}

// Called when the player has used tickets.
void useTickets(Account& me, int tickets) {
    Races& races = me.get<Races>();
    races.triesLeft = uint8_t(std::min(races.triesLeft + tickets, MostRaces));
    sendTries(me);
}

}  // namespace

void InstallRacing() {
    whenUsed(ContestTicket, useTickets);
    inTriesLeft([](Account& me, TriesLeft& m) { m.races = me.get<Races>().triesLeft; });
    on(answerInfo);
    on(placeDefence);
    onlyWhile(hasBuilt<Houses::ContestGreen>, {numberOf<MSG_REQUEST_NEW_RACING_BATTLE>});
    on(challenge);
    on(1762, beginRace);
    on(checkResult);
    on(1766, showFriend);
    on(1727, [](Account&) {});  // races against friends don't count
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) {
        m.racingUsed = uint8_t(MostRaces - owner.get<Races>().triesLeft);
    });
    whileAway(loseRace);
    whileAway(beChallenged);
    atLogin(sendDefence);
    atLogin([](Account& me) {
        if (const int32_t place = placeInRaces(me)) me.send(MSG_RESP_RACINRANK{.rank = place});
    });
    eachStep(passTime);
}

}  // namespace sample
