// A player whose game sends any request that he likes, and an honest one on the same server.
#include <cstdlib>

#include "Classes/Data/UnitKinds.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/NetCenter/RacingMessages.h"
#include "Classes/Net/NetCenter/RewardTaskMessages.h"
#include "Classes/Net/NetCenter/SandTableMessages.h"
#include "server/Barracks.h"
#include "server/RacingLadder.h"
#include "server/SandTable.h"
#include "tests/server/Valley.h"

namespace sample {
namespace {

// --- Random requests

class Cheat {
public:
    explicit Cheat(uint32_t seed) : m_seed(seed) {
        for (Account* player : {&me, &honest}) Valley::signIn(*player);
    }

    World world;
    Account &me = *world.find(Tilda), &honest = *world.find(Pim);
    std::map<int, int64_t> earned;  // all gains of each currency; what he spends isn't subtracted

    // Sends each request that the server has a handler for.
    void askForEverything() {
        for (uint16_t id : requests()) {
            uint32_t fields[MaxMessage / sizeof(uint32_t)];
            fill(fields);
            const MsgHead head{uint16_t(draw()), id};
            std::memcpy(fields, &head, sizeof head);
            const bool isWhole = draw() % 4;
            const size_t length =
                isWhole ? sizeof fields : sizeof head + draw() % (sizeof fields - sizeof head);
            ask(Message({reinterpret_cast<const uint8_t*>(fields), length}));
        }
    }

private:
    // Fills a request in one of four ways: with the same number in all fields, with numbers that count up,
    // with some zeros, or at random.
    void fill(std::span<uint32_t> fields) {
        enum { Same, Counting, Wide, Mixed };
        const uint32_t kind = draw() % 4;
        const uint32_t first = number();
        for (uint32_t i = 0; i < fields.size(); ++i) {
            if (kind == Same) fields[i] = first;
            if (kind == Counting) fields[i] = first + i;
            if (kind == Wide) fields[i] = i % 2 ? 0 : first;
            if (kind == Mixed) fields[i] = number();
        }
    }
    void ask(const Message& message) {
        const Purse before = me.get<Purse>();
        answerRequest(me, message);
        for (int kind = 0; kind < int(std::size(before.amounts)); ++kind)
            earned[kind] += std::max(me.get<Purse>().amounts[kind] - before.amounts[kind], 0);
        for (Account* reader : {&me, &honest})
            for (const Message& answer : Valley::sentTo(*reader))
                ASSERT_EQ(answer.as<MsgHead>().length, answer.length())
                    << "in the answer to " << message.id();
    }
    uint32_t draw() { return (m_seed = m_seed * 1664525 + 1013904223) >> 8; }
    // Returns a number that may be the id of a building, hero, item or player, in fields of any width, or no
    // id at all.
    uint32_t number() {
        const uint32_t few = draw() % 16, many = draw() % 160, thing = 1 + draw() % 400;
        const uint32_t all[] = {0,
                                few,
                                many,
                                few * 0x01010101,
                                few * 0x00010001,
                                Pim,
                                Tilda,
                                UINT32_MAX,
                                INT32_MAX,
                                uint32_t(INT32_MIN),
                                1 << 16 | few,
                                few << 16 | thing,
                                UINT16_MAX << 16 | thing,
                                draw()};
        return all[draw() % std::size(all)];
    }
    uint32_t m_seed;
};

// Returns what a player has, by name. No request of another player may reduce these amounts.
std::map<std::string, int64_t> belongings(Account& who) {
    std::map<std::string, int64_t> all;
    all["heroes"] = int64_t(who.get<Heroes>().crew.size());
    for (const Building& house : who.get<Town>().buildings) all["levels of buildings"] += 1 + house.level;
    for (const auto& [yard, soldiers] : who.get<Barracks>().soldiers)
        for (auto [soldier, count] : soldiers) all["soldiers"] += count;
    const auto& amounts = who.get<Purse>().amounts;
    for (size_t kind = 0; kind < std::size(amounts); ++kind)
        all["currency " + std::to_string(kind)] = amounts[kind];
    return all;
}

size_t memoryOf(World& world) {  // bytes of both players and of the shared data
    size_t size = 0;
    for (const Account* who : {world.find(Tilda), world.find(Pim), &world.sharedData()})
        for (const auto& [name, bytes] : who->memory()) size += bytes.size();
    return size;
}

// The environment variable CHEATS sets how many days are tried, each with other random numbers.
TEST_F(Valley, random_requests_gain_nothing_and_harm_no_other_player) {
    // The most that a player can honestly earn in a day by gifts, tasks and events, with a margin.
    constexpr std::pair<Money, int64_t> aDay[] = {{Coins, 2'000'000}, {Dew, 2'000'000},   {Ribbons, 40'000},
                                                  {Sparks, 300},      {Keepsakes, 2'000}, {RedInk, 5'000}};
    constexpr size_t mostMemory = 100'000;
    constexpr int rounds = 200;
    const char* wanted = std::getenv("CHEATS");
    const int days = wanted ? std::atoi(wanted) : 8;
    for (int day = 1; day <= days && !HasFailure(); ++day) {
        SCOPED_TRACE("day " + std::to_string(day));
        Cheat cheat(uint32_t(day) * 7919);
        const std::map<std::string, int64_t> before = belongings(cheat.honest);
        for (int round = 0; round < rounds; ++round) {
            // In half of the rounds the player can pay for everything.
            const bool isRich = round >= rounds / 2;
            if (isRich)
                for (int32_t& amount : cheat.me.get<Purse>().amounts) amount = 1'000'000;
            cheat.askForEverything();
        }
        for (auto [money, most] : aDay) EXPECT_LE(cheat.earned[money], most) << "currency " << int(money);
        EXPECT_LE(cheat.me.get<Heroes>().crew.size(), UINT8_MAX);
        EXPECT_LE(memoryOf(cheat.world), mostMemory);
        std::map<std::string, int64_t> after = belongings(cheat.honest);
        for (const auto& [what, amount] : before) EXPECT_GE(after[what], amount) << what;
        for (Account* player : {&cheat.me, &cheat.honest}) signIn(*player);
    }
}

// --- Cheats that need several matching requests, which random ones don't find

TEST_F(Valley, a_race_that_was_not_run_pays_nothing) {
    const MSG_REQUEST_NEW_RACING_BATTLE_END victory{.result = 1};
    const auto challenge = [this] {
        ask(MSG_REQUEST_RACINGINFO{});
        ask(MSG_REQUEST_NEW_RACING_BATTLE{.enemy = last<MSG_RESP_NEW_RACING_INFO>(me).enemies[0].userId});
    };
    const int32_t ribbons = purse[Ribbons];
    for (int i = 0; i < 5; ++i) {
        challenge();
        ask(victory);
    }
    EXPECT_EQ(purse[Ribbons], ribbons);
    const int32_t place = placeInRaces(me);
    for (int i = 0; i < 5; ++i) {
        challenge();
        ask(StartRace);
        wait(60 * i);  // a race that is too short, or without any of his heroes
        ask(victory);
    }
    EXPECT_EQ(placeInRaces(me), place);
}

TEST_F(Valley, a_new_task_board_does_not_pay_for_the_same_task_again) {
    constexpr int32_t firstTask = 10'101;
    ask(CollectTask, firstTask);  // the task is completed from the beginning
    const int32_t coins = purse[Coins];
    for (int i = 0; i < 5; ++i) {
        ask(PinUpNewTasks);
        ask(CollectTask, firstTask);
    }
    EXPECT_EQ(purse[Coins], coins);
}

TEST_F(Valley, cancelling_a_recruit_refunds_exactly_his_price) {
    const int32_t yard = idOf(Houses::DrillYard);
    const auto train = [&] {
        ask(MSG_REQUEST_CREATESOLDIER{.barracks = yard, .soldier = Panhead, .count = 1});
    };
    const auto cancel = [&] {
        ask(SendRecruitHome, MSG_REQUEST_SOLDIER{.barracks = yard, .soldier = Panhead});
    };
    const int trained = done(me, Deed::TrainSoldier);
    for (int i = 0; i < 5; ++i) {
        train();
        cancel();
    }
    EXPECT_EQ(done(me, Deed::TrainSoldier), trained);
    // The refund is what the recruit has cost, even if his kind has become dearer since.
    const int32_t dew = purse[Dew];
    train();
    ++me.get<Barracks>().levels[Panhead];
    cancel();
    EXPECT_EQ(purse[Dew], dew);
}

TEST_F(Valley, an_id_that_is_sent_twice_counts_once) {
    const int32_t post = idOf(Houses::HedgeWall), level = me.get<Town>().find(post)->level;
    ask(MSG_REQUEST_UPGRADEWALL{.count = 3, .walls = {uint16_t(post), uint16_t(post), uint16_t(post)}});
    EXPECT_EQ(me.get<Town>().find(post)->level, level + 1);

    const auto seatOnAllPorches = [this](int32_t hero) {
        for (const Building& porch : std::vector(me.get<Town>().buildings))
            if (isA(porch, HouseKind::HeroPorch))
                ask(MSG_REQUEST_SETHEROBASE{.building = porch.id, .hero = hero});
    };
    const auto seats = [this](int32_t hero) { return std::ranges::count(porchHeroes(me), hero); };
    constexpr int32_t best = 10, relative = 6;
    seatOnAllPorches(best);
    EXPECT_EQ(seats(best), 1);
    me.get<Heroes>().find(relative)->kind = me.get<Heroes>().find(best)->kind;
    seatOnAllPorches(relative);
    EXPECT_EQ(seats(best) + seats(relative), 1);  // only one hero of a family can have a porch

    const auto lookout = uint16_t(idOf(Houses::SlingerTower));
    const auto free = std::ranges::find_if(me.get<Heroes>().crew,
                                           [this](const Hero& hero) { return !hasPost(me, hero.id); });
    ask(MSG_REQUEST_BUILDINGBINDHERO{.building = lookout, .count = 2, .heroes = {free->id, free->id}});
    EXPECT_EQ(me.get<Heroes>().towers[lookout].size(), 1u);
}

TEST_F(Valley, donating_too_few_soldiers_completes_no_task) {
    ask(AskForBoard);
    const auto board = last<MSG_RESP_EXTBATTLETASKINFO>(me);
    for (const ExtBattleTask& task : Message::entries(board.tasks, board.count))
        ask(MSG_REQUEST_DONATESOLDIERTASK{
            .task = task.id, .count = 1, .soldiers = {{.soldier = Panhead, .count = 2}}});
    ask(AskForBoard);
    const auto after = last<MSG_RESP_EXTBATTLETASKINFO>(me);
    for (int i = 0; i < board.count; ++i)
        EXPECT_EQ(after.tasks[i].done, board.tasks[i].done) << after.tasks[i].id;
}

TEST_F(Valley, another_players_field_can_be_taken_only_from_beside_it) {
    using Answer = MSG_RESP_SANDTABLEPLAYER;
    constexpr int field = 5;
    ask(MSG_REQUEST_SANDTABLEPVPFIELD{});
    for (const auto& [cell, result] : {std::pair(0, Answer::NotTheirs), {field - 1, Answer::May}}) {
        me.get<SandTable>().cell = cell;
        ask(TakeField, MSG_REQUEST_SHAREDFIELD{.field = field});
        EXPECT_EQ(last<Answer>(me).result, result);
    }
}

TEST_F(Valley, a_chest_on_the_sand_table_can_be_taken_only_where_and_when_it_is) {
    constexpr int field = 5;
    constexpr uint8_t aChest = 0, theBoss = 2;  // whose turn it is: the chest's, or the boss's
    ask(MSG_REQUEST_SANDTABLEPVPFIELD{});
    SandTable& table = me.get<SandTable>();
    for (const auto& [cell, turn] : {std::pair(0, aChest), {field, theBoss}}) {
        table.surprise = field;
        table.nextSurprise = turn;
        table.cell = cell;
        ask(MSG_REQUEST_ADVANCEDEVENTTRIGGER{.kind = TriggerNewChest});
        EXPECT_EQ(heard<MSG_RESP_UPDATECHESTINFO>(), 0);
    }
}

TEST_F(Valley, a_shared_field_keeps_ink_without_room_and_stays_below_the_players_level) {
    constexpr int64_t number = 5;
    constexpr int32_t room = 40, stored = 100;
    ask(MSG_REQUEST_SANDTABLEPVPFIELD{});
    SandTable::FieldHolder& field = *holderOfField(me, number);
    field.owner = Tilda;
    field.stored = stored;
    purse[BlueInk] = SandTableRules::MostInk - room;
    ask(GatherSharedField, MSG_REQUEST_SHAREDFIELD{.field = number});
    EXPECT_EQ(purse[BlueInk], SandTableRules::MostInk);
    EXPECT_GE(field.stored, stored - room);

    purse[RedInk] = 1'000'000;
    for (const auto& [experience, grows] : {std::pair(0, false), {1'000'000, true}}) {
        me.get<SandTable>().exp = experience;
        const int32_t before = field.exp;
        ask(UpgradeSharedField, MSG_REQUEST_SHAREDFIELD{.field = number});
        EXPECT_EQ(field.exp > before, grows);
    }
}

}  // namespace
}  // namespace sample
