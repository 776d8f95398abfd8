// The server simulates each raid from the operations that the game sends, and pays by the result of its
// simulation. So the game has to compute the same result.
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/GearTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Dungeons/Dungeons.h"
#include "Classes/Logic/Friends/Friends.h"
#include "Classes/Logic/Player/Entrances.h"
#include "Classes/Logic/Town/Spells.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/NetCenter/PetsMessages.h"
#include "Classes/Net/NetCenter/RunesMessages.h"
#include "Classes/Platform/device/StageHub.h"
#include "server/Bag.h"
#include "server/Barracks.h"
#include "server/Heroes.h"
#include "server/ServerBattle.h"
#include "server/Town.h"
#include "tests/Logic/RaidTest.h"
#include "tests/support/Writing.h"

using Batch = MSG_REQUEST_CLIENT_OPERATION;

struct SimulatedRaidTest : RaidTest {
    ~SimulatedRaidTest() override {
        server.replaceMessage = nullptr;
        steps = stepsBefore;
        battles->recorded = {};
    }

    void practiseAgainst(int64_t userId) {
        constexpr bool revives = false;
        playerFriends->PlayerFriend(userId, EntranceNone, revives);
    }
    // Lets all battles have the same random numbers.
    void fixSeed() {
        server.replaceMessage = [](const std::string& message) -> std::vector<std::string> {
            using Operations = MSG_RESP_BATTLE_OPERATION;
            Operations m;
            if (message.size() != sizeof m) return {message};
            std::memcpy(&m, message.data(), sizeof m);
            if (m.head.id != numberOf<Operations>) return {message};
            m.seed = 4711;
            m.mode = Operations::Synchronised;
            return {std::string(reinterpret_cast<const char*>(&m), sizeof m)};
        };
    }
    // Practises against a simulated player: `act` plays the battle. Returns the operations that the server
    // got.
    std::vector<Batch> practise(const std::function<void()>& act) {
        server.requests.clear();
        EXPECT_TRUE(player->CheckBattle());
        practiseAgainst(sample::FirstSimulated);
        EXPECT_TRUE(until([this] { return battle->IsShow(); }));
        act();
        EXPECT_GT(battle->damage(), 0);
        battle->endBattle();
        game->SetGameState(StateMainCity);
        frame(10);
        std::vector<Batch> sent;
        for (const auto& request : server.requests)
            if (request.id == Requests::SendMoves) {
                std::memcpy(&sent.emplace_back(), request.bytes.data(), request.bytes.size());
                sent.back().sequence = 0;
            }
        return sent;
    }

    // Gives heroes all that counts in battles: a verse, a rune, a pet, guardians, a better skill.
    void equipHeroes() {
        constexpr uint16_t pet = 40001, firstLine = 1, firstRune = LastLine + 1;
        wear(1, itemFrom(firstLine), 4);
        wear(2, itemFrom(firstRune), 1);
        RequestPetPossessionHero(pet, 1);
        RequestProtectorActivate(1);
        me.get<sample::Heroes>().crew.front().skillExp = 5'000;
        frame(200);
        EXPECT_TRUE(player->GetHeroById(1)->companion);
        EXPECT_TRUE(player->GetHeroById(1)->HasPosys());
    }
    static uint16_t itemFrom(uint16_t id) {  // the first verse or rune with this id or a higher one
        while (!gearTables().GetConsumeItemInfo(id)) ++id;
        return id;
    }
    void wear(int hero, uint16_t item, int places) {
        sample::put(me, item, places);
        letWrite(me, uint32_t(hero));
        for (int place = 1; place <= places; ++place) RequestInlayHeroPosy(InlayIntoEmpty, hero, item, place);
    }
    // Puts a hero into the first tower of a simulated player, unless he has heroes in towers.
    void crewTowers(int64_t userId) {
        sample::Account& owner = *server.world.find(userId);
        auto& heroes = owner.get<sample::Heroes>();
        for (const sample::Building& house : owner.get<sample::Town>().buildings)
            if (sample::isA(house, HouseType::Defence) && heroes.towers.empty())
                heroes.towers[house.id] = {uint8_t(heroes.crew.size())};
    }

    // Sends the chosen unit to another place each time. False if no place takes it, as when no unit is left.
    bool sendAnywhere() {
        for (int tries = 0; tries < 500; ++tries, ++m_place)
            if (send({float(700 + m_place * 937 % 7'800), float(700 + m_place * 571 % 3'700)}) >= 0)
                return true;
        return false;
    }
    // Expects the same result, losses and loot on the server as in the game.
    void compare() {
        const sample::Raid& raid = raidOnServer();
        EXPECT_EQ(raid.percent, battle->damage());
        EXPECT_EQ(me.get<sample::Purse>()[sample::Coins], player->GetMoney());
        if (!raid.practice) {
            EXPECT_EQ(raid.money, battle->broughtHome().money);
        }
        std::map<uint16_t, int> left;
        for (const auto& [yard, kinds] : me.get<sample::Barracks>().soldiers)
            for (auto [kind, count] : kinds) left[kind] += count;
        for (auto [kind, count] : left) EXPECT_EQ(count, trained(kind)) << kind;
        for (const auto& [id, hero] : player->GetHeroList())
            EXPECT_EQ(me.get<sample::Heroes>().recover.contains(uint8_t(id)), hero->reviveTime > 0) << id;
    }

    SceneBattleInterface* battles = SceneBattleInterface::Instance();
    BattleSteps& steps = StageHub::get().battles[size_t(BattleKind::Scene)];
    const BattleSteps stepsBefore = steps;

private:
    int m_place = 0;
};

// The operations must contain everything that decides a battle.
TEST_F(SimulatedRaidTest, a_battle_can_be_repeated_exactly_from_its_operations) {
    ASSERT_TRUE(until([] { return !playerSpells->held().empty(); }));
    g_bLowConfig = true;  // spells take effect at once
    fixSeed();
    const std::vector<Batch> first = practise([this] {
        while (send(Meadow) >= 0) frame(5);
        tap(firstSpell());
        EXPECT_EQ(send(Yard), SelectMagic);
        frame(300);
    });
    ASSERT_GT(first.size(), 10u);
    for (const Batch& batch : first) battles->recorded.add(batch);
    int step = 0;
    steps.step = [&] {
        battles->test(step++);
        stepsBefore.step();
    };
    constexpr size_t longest = 60;  // frames of a batch
    const std::vector<Batch> second =
        practise([&] { until([&] { return size_t(step) > longest * first.size(); }); });
    steps = stepsBefore;
    ASSERT_GE(second.size(), first.size());
    for (size_t i = 0; i < first.size(); ++i)
        EXPECT_EQ(std::memcmp(&first[i], &second[i], sizeof(Batch)), 0) << "after " << i << " batches";
}

TEST_F(SimulatedRaidTest, game_and_server_compute_the_same_fight) {
    equipHeroes();
    constexpr int64_t small = sample::FirstSimulated + 4, large = small + 2, forPractice = small + 3;
    for (int64_t neighbour = small; neighbour <= forPractice; ++neighbour) crewTowers(neighbour);
    sample::Account& pim = *server.world.find(sample::Pim);
    pim.get<sample::Profile>().device = "his";  // a player owns Pim's town
    const std::pair<const char*, std::function<void()>> outings[] = {
        {"small town", [&] { player->AttackPlayer(small); }},
        {"practice", [&] { practiseAgainst(forPractice); }},
        {"large town", [&] { player->AttackPlayer(large); }},
        {"Fog Road", [] { AttackDungen(204); }},
        {"hard road", [] { AttackDungen(1101); }},
        {"another player, whom somebody has robbed today",
         [&] {
             for (const sample::Building& house : sample::filledTown(pim))
                 sample::robHouse(pim, house, house.stored / 15);
             player->AttackPlayer(pim.userId);
         }},
    };
    for (const auto& [name, setOut] : outings) {
        SCOPED_TRACE(name);
        g_bLowConfig = !g_bLowConfig;  // the result doesn't depend on it
        me.get<sample::Barracks>() = sample::Barracks(me);
        me.get<sample::Heroes>().recover.clear();
        engine::Time::step(sample::ms(sample::Day));
        enterMainCity();
        // For the server, hero 2 still recovers; in the game he has recovered already.
        me.get<sample::Heroes>().recover[2] = sample::now() + 2'000;
        ASSERT_TRUE(player->CheckBattle());
        setOut();
        ASSERT_TRUE(until([this] { return battle->IsShow(); }));
        const std::shared_ptr<sample::ServerBattle> simulation = raidOnServer().simulation;
        ASSERT_TRUE(simulation);
        ++me.get<sample::Barracks>().levels[Panhead];  // this upgrade comes too late for the battle
        while (sendAnywhere()) frame(attackers() % 7);
        EXPECT_GT(attackers(), 5);
        if (strip("CanvasMagic.ListBoxMagic")->Count()) {
            tap(firstSpell());
            send(Yard);
        }
        // The battle can last longer than `until` waits.
        for (int i = 0; i < 3 && !report->IsShow(); ++i) until([this] { return report->IsShow(); });
        ASSERT_TRUE(report->IsShow());
        frame(10);
        EXPECT_TRUE(simulation->checksumsMatch());
        compare();
        report->Close();
        game->SetGameState(StateMainCity);
        frame(10);
    }
}

TEST_F(SimulatedRaidTest, a_game_sends_all_operations_before_it_may_be_closed) {
    raid();
    const sample::Raid& onServer = raidOnServer();
    sendAll();
    for (int percent = 0, times = 0; times < 3; ++times, percent = battle->damage()) {
        ASSERT_TRUE(until([&] { return battle->damage() > percent || report->IsShow(); }));
        ASSERT_FALSE(report->IsShow());
        game->SendPending();
        for (int i = 0; i < 100 && onServer.percent < battle->damage(); ++i) server.step();
        EXPECT_EQ(onServer.percent, battle->damage());
    }
    EXPECT_TRUE(onServer.simulation->checksumsMatch());
}
