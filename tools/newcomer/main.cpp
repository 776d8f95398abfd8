// Simulates the first days of a player who spends no money and plays three times a day. He collects, wishes,
// raids towns that he can beat, trains, and builds what he can pay. Prints one row for each day. With a
// folder of the game's data it continues the town that was begun there, and saves it for the game.
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <memory>
#include <string>

#include "Classes/Data/Buildings.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Net/NetCenter/ActivityMessages.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Net/NetCenter/CashRewardsMessages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/NetCenter/SignInMessages.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "Classes/Net/NetCenter/WishingWellMessages.h"
#include "engine/base/Time.h"
#include "engine/files/Files.h"
#include "server/Barracks.h"
#include "server/Deeds.h"
#include "server/Feature.h"
#include "server/Heroes.h"
#include "server/Mail.h"
#include "server/Raid.h"
#include "server/Store.h"
#include "server/Town.h"
#include "tests/support/Onslaught.h"
#include "tests/support/Requests.h"

namespace sample {
namespace {

using namespace Houses;
using namespace Requests;
constexpr uint8_t FairLetter = 2;
constexpr int Won = 50;  // percent
// The share of a town's savings that raiders can rob, in 1/10000. `fight` requires it, but only `percent` of
// its result is used here.
constexpr uint16_t RaidersPart = 2'500;

class Week {
public:
    explicit Week(const std::string& valley) {
        engine::Time::step(0);
        if (!valley.empty()) m_store = std::make_unique<Store>(valley, world);
        comeHome();
    }
    ~Week() {
        if (m_store) m_store->save(world);
    }

    void day(int number) {
        m_today = {};
        for (double pause : {0., 5., 6.}) {  // in the morning, at noon, in the evening
            if (pause > 0) rest(pause);
            visit();
        }
        tell(number);
        rest(12);  // the visits themselves have taken the last hour of the day
    }

private:
    struct Today {
        int won = 0, lost = 0, raided = 0, works = 0;
        int64_t gathered = 0, robbed = 0, given = 0, bought = 0;
    };

    template <class Record>
    void ask(std::type_identity_t<Number<Record>> id, Record record) {
        static_cast<MsgHead&>(record.head) = {sizeof record, id};
        answerRequest(me, Message(record));
        me.outbox.clear();
    }
    template <KnowsNumber Record>
    void ask(const Record& record) {
        answerRequest(me, Message(record));
        me.outbox.clear();
    }
    void askFor(uint16_t id, int32_t value = 0) { ask(id, MSG_REQUEST_VALUE{{}, 0, value}); }

    void comeHome() {
        me.online = true;
        const size_t before = me.get<Mail>().reports.size();
        sendLoginData(me);
        m_today.raided += int(me.get<Mail>().reports.size() - before);
        me.outbox.clear();
    }
    void rest(double hours) {
        me.online = false;
        engine::Time::step(hours * ms(Hour));
        comeHome();
    }
    void wait(double seconds) {
        engine::Time::step(ms(seconds));
        step(me);
        me.outbox.clear();
    }

    // Plays for twenty minutes, and three more for each raid.
    void visit() {
        takeGifts();
        for (int round = 0; round < 4; ++round) {
            gather();
            spend();
            train();
            raid();
            wait(5 * Minute);
        }
        gather();
        spend();
    }

    int64_t coins() { return me.get<Purse>()[Coins]; }

    void gather() {
        const int64_t before = coins();
        for (const Building& house : std::vector<Building>(town().buildings)) askFor(Gather, house.id);
        m_today.gathered += coins() - before;
    }

    // Collects the sparks for achievements, ranks and daily tasks.
    void takeSparks() {
        for (int goal = 1; goal <= 25; ++goal) askFor(TakeTaskReward, goal);
        askFor(OpenNobilityBox);
        for (int chore : {1, 176, 179}) askFor(FinishChore, chore), askFor(PayForChore, chore);
        constexpr uint8_t news = 5;
        for (uint8_t take : {0, 1}) ask(MSG_REQUEST_GAINCASHAWARD{.take = take, .task = news});
        ask(TakeNoticeReward, MSG_REQUEST_AC_GAME{.mark = FairLetter});
    }

    // Collects the daily wish and sign-in prize, the rewards of the task board and of the first week, and a
    // free hero, and opens all bags.
    void takeGifts() {
        takeSparks();
        const int64_t before = coins();
        askFor(OpenWellBox);
        for (int theme = 1; theme <= 7; ++theme)
            ask(MSG_REQUEST_WISHING{.theme = uint32_t(theme), .mark = 1});
        for (uint8_t day = 0; day < 7; ++day) ask(SignToday, MSG_REQUEST_SIGN{.day = day});
        for (int task = 10'101; task <= 11'203; ++task) askFor(CollectTask, task);
        for (int goal = 1; goal <= 25; ++goal)
            for (int step = 0; step < 3; ++step) askFor(TakeWeekReward, goal);
        if (me.get<Heroes>().crew.size() < me.get<Heroes>().places)
            ask(RecruitHero, MSG_REQUEST_CREATEHERO{.kind = RecruitFree, .count = 1});
        for (uint16_t bag : {BagOfCoins, BagOfDew})
            for (int left = countOf(me, bag); left > 0; --left)
                ask(MSG_REQUEST_USEITEM{.count = 1, .items = {{bag, 1}}});
        m_today.given += coins() - before;
        for (const Building& house : std::vector<Building>(town().buildings))
            if (house.baseId == HeroPorch && !house.stored) takePlace(house);
    }
    void takePlace(const Building& porch) {
        for (const Hero& hero : me.get<Heroes>().crew) {
            constexpr uint16_t helpers[] = {StrawFellow, GildedFellow};  // they can only teach other heroes
            const bool stands = std::ranges::any_of(town().buildings, [&](const Building& other) {
                return other.baseId == HeroPorch && other.stored == hero.id;
            });
            if (!stands && !std::ranges::count(helpers, hero.kind))
                return ask(MSG_REQUEST_SETHEROBASE{.building = porch.id, .hero = hero.id});
        }
    }

    // Builds the Great Lamp first, and then what is cheap. While the stores have room for the price of the
    // next lamp, he saves for it.
    void spend() {
        bool builds = true;
        while (builds && town().jobs.size() < town().builders) {
            builds = false;
            const T_BuildLvlInfo* lamp =
                next(*std::ranges::find(town().buildings, GreatLamp, &Building::baseId));
            const bool saves = lamp && lamp->Upgrade_Gold <= uint32_t(capacityFor(me, Coins));
            std::multimap<int64_t, MSG_REQUEST_BUILD> plans;  // by price
            for (const Building& house : town().buildings)
                if (const T_BuildLvlInfo* level = house.workTime ? nullptr : next(house))
                    plans.emplace(house.baseId == GreatLamp ? 0 : priceOf(*level),
                                  MSG_REQUEST_BUILD{.building = house.id});
            for (const auto& [kind, most] :
                 levelOf(*std::ranges::find(town().buildings, GreatLamp, &Building::baseId))->BuildingNum)
                if (const T_BuildLvlInfo* first = tables().GetBuildLvlInfo(kind, 1);
                    first && kind != HedgeWall && kind != Mousetrap)
                    if (std::ranges::count(town().buildings, kind, &Building::baseId) < most)
                        plans.emplace(priceOf(*first), MSG_REQUEST_BUILD{.baseId = kind, .building = -1});
            for (auto& [price, plan] : plans) {
                if (saves && price > coins() / 3) break;
                if ((builds = build(plan))) break;
            }
            // If he has too few coins, he pays with sparks, for the Great Lamp first.
            for (auto& [price, plan] : plans) {
                if (builds) break;
                plan.credits = 1;
                builds = build(plan);
            }
        }
    }
    static int64_t priceOf(const T_BuildLvlInfo& level) { return level.Upgrade_Gold + level.Upgrade_Crystal; }
    static const T_BuildLvlInfo* next(const Building& house) {
        return tables().GetBuildLvlInfo(house.baseId, uint8_t(house.level + 2));
    }
    bool build(MSG_REQUEST_BUILD plan) {
        const size_t before = town().jobs.size();
        const int64_t had = coins();
        const T_BuildLvlInfo* level =
            plan.building < 0 ? tables().GetBuildLvlInfo(uint8_t(plan.baseId), 1)
                              : next(*std::ranges::find(town().buildings, plan.building, &Building::id));
        for (uint16_t x = 7; x < 73; x += plan.building < 0 ? 2 : 80)
            for (uint16_t y = 7; y < 73 && town().jobs.size() == before; y += plan.building < 0 ? 2 : 80) {
                plan.x = x, plan.y = y;
                ask(plan);
            }
        if (town().jobs.size() > before && level)
            m_today.bought += std::max<int64_t>(level->Upgrade_Gold - had, 0);
        m_today.works += town().jobs.size() > before;
        return town().jobs.size() > before;
    }

    void train() {
        for (const Building& yard : std::vector<Building>(town().buildings))
            for (int i = 0; yard.baseId == DrillYard && i < 40; ++i)
                ask(MSG_REQUEST_CREATESOLDIER{
                    .barracks = yard.id, .soldier = i % 2 ? Pebbler : Panhead, .count = 1});
        for (int32_t soldier : {Panhead, Pebbler}) askFor(UpgradeSoldier, soldier);
    }
    int soldiers() {
        int all = 0;
        for (const auto& [yard, kinds] : me.get<Barracks>().soldiers)
            for (auto [kind, count] : kinds) all += count;
        return all;
    }

    // Raids the town that the search has found, or one of the next two if he can't beat it. Players soon
    // learn to judge that.
    void raid() {
        if (soldiers() < 10 || !me.get<Heroes>().recover.empty()) return;
        const int64_t before = coins();
        Fight result;
        for (int look = 0; look < 3 && result.percent < Won; ++look) {
            constexpr int64_t anybody = -1;
            ask(MSG_REQUEST_BATTLEPLAYER{.user = anybody});
            Account* enemy = world.find(me.get<Raid>().enemy);
            if (!enemy) return;
            result = fight(me, *enemy, uint32_t(++m_raids), RaidersPart);
        }
        attackWithAll(
            me, [this](const auto& record) { answerRequest(me, Message(record)); },
            [this](double s) { wait(s); });
        askFor(FinishBattle);
        ++(me.get<Raid>().percent >= Won ? m_today.won : m_today.lost);
        m_today.robbed += coins() - before;
    }

    void tell(int day) {
        const Building& lamp = *std::ranges::find(town().buildings, GreatLamp, &Building::baseId);
        std::printf(
            "| %d | %d | %u | %lld of %d | %lld | %lld | %lld | %lld | %d of %d | %d | %d | %d | %d |\n", day,
            lamp.level + 1, me.get<Profile>().battlePower(), static_cast<long long>(coins()),
            capacityFor(me, Coins), static_cast<long long>(m_today.gathered),
            static_cast<long long>(m_today.robbed), static_cast<long long>(m_today.given),
            static_cast<long long>(m_today.bought), m_today.won, m_today.won + m_today.lost, m_today.raided,
            soldiers(), int(me.get<Heroes>().crew.size()), m_today.works);
        std::fflush(stdout);
    }

    Town& town() { return me.get<Town>(); }

    World world;
    std::unique_ptr<Store> m_store;
    Account& me = *world.find(Newcomer);
    Today m_today;
    int m_raids = 0;
};

}  // namespace
}  // namespace sample

int main(int argc, char** argv) {
    const auto build = std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path();
    const auto folder = build / "newcomer/";
    std::filesystem::create_directories(folder);
    engine::hostFolders(build / "assets/", folder);
    sample::installFeatures();
    sample::longestWait = sample::Unlimited;
    std::puts(
        "| Day | Lamp | Battle power | Coins | from mills | from raids | as gifts | for sparks | Raids won | "
        "Was raided | "
        "Soldiers | Heroes | Works begun |\n"
        "|---|---|---|---|---|---|---|---|---|---|---|---|---|");
    sample::Week week(argc > 2 ? std::string(argv[2]) + "/valley.db" : "");
    for (int day = 1, days = argc > 1 ? std::atoi(argv[1]) : 10; day <= days; ++day) week.day(day);
}
