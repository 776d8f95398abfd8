// Raids, from the menu in the town to the report and back to the town.
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Battle/kernel/UnitRows.h"
#include "Classes/Battle/video/GameBattlePlayer.h"
#include "Classes/Battle/video/VideoFileManager.h"
#include "Classes/Data/GearTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Dungeons/Dungeons.h"
#include "Classes/Logic/Friends/Friends.h"
#include "Classes/Logic/League/League.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Logic/Player/Entrances.h"
#include "Classes/Logic/Town/Spells.h"
#include "Classes/Logic/scene/BattleScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/HealthBar.h"
#include "Classes/Logic/scene/act/MagicPlayer.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "Classes/Net/NetCenter/GuildDomainRecords.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/NetCenter/PetsMessages.h"
#include "Classes/Net/NetCenter/RunesMessages.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/Platform/device/StageHub.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "Classes/UI/Battle/BattleReportFrame.h"
#include "Classes/UI/Battle/VisitFrame.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Partner/VelmoraShareFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_ProgressEx.h"
#include "engine/files/Files.h"
#include "server/Bag.h"
#include "server/Barracks.h"
#include "server/GuildDomain.h"
#include "server/Heroes.h"
#include "server/Purse.h"
#include "server/Raid.h"
#include "server/Runes.h"
#include "server/ServerBattle.h"
#include "server/Town.h"
#include "server/World.h"
#include "tests/support/Frame.h"
#include "tests/support/GameTest.h"
#include "tests/support/Writing.h"

namespace {

constexpr engine::Point Meadow{1400, 2560};  // at the map's edge
constexpr engine::Point MeadowInWindow{232, 625};
constexpr engine::Point Yard{4608, 2560};  // before the Great Lamp
constexpr int HeroesOffered = 5;           // who are offered first; then come three kinds of soldiers
constexpr int32_t Coats = 6;               // a buff of the guild: its units take less damage

struct RaidTest : GameTest {
    RaidTest() { enterMainCity(); }
    ~RaidTest() override {
        battle->Close();
        game->SetGameState(StateMainCity);
    }

    void raid() {
        GameFrame* city = GameFrame::Instance();
        tap(city, "AttackCanvas.AttackImg");
        tap(city, "ShowAttackMoreBtnCanvas.AttackCanvas");
        ASSERT_TRUE(until([this] { return game->GetState() == StateRaid; }));
        frame(10);
    }
    D_ListBox* strip(const char* list) { return control<D_ListBox>(battle, list); }
    void touch(int between) {
        down(MeadowInWindow);
        frame();
        up(MeadowInWindow);
        frame(between);
    }
    // Sends the chosen unit, as a tap on the map does.
    int send(engine::Point at) { return battle->SendSoldier(at.x, at.y); }
    void sendAll() {
        while (send(Meadow) >= 0) {
        }
    }
    int attackers() {
        const auto& side = SceneBattleProcessor::Instance()->policy.sides[CampAttacker];
        return int(side.soldiers.size() + side.heroes.size());
    }
    int trained(uint16_t soldier) {
        int count = 0;
        for (const auto& [barracks, kinds] : player->GetTrainedSoldiers())
            if (auto kind = kinds.find(soldier); kind != kinds.end()) count += kind->second;
        return count;
    }

    BattleFrame* battle = BattleFrame::Instance();
    BattleReportFrame* report = BattleReportFrame::Instance();
};

TEST_F(RaidTest, a_raid_begins_and_ends_in_the_town_and_brings_loot) {
    raid();
    EXPECT_EQ(server.count(Requests::RaidTown), 1);
    const ChoosePlayer* enemy = ChoosePlayer::Instance();
    const int savings = enemy->GetStorageMoney();
    EXPECT_GT(savings, 0);
    EXPECT_FALSE(enemy->GetName().empty() || enemy->GetBuildingList().empty());
    EXPECT_FALSE(SceneBattleProcessor::Instance()->policy.sides[CampDefender].heroes.empty());
    EXPECT_EQ(battle->GetStatus(), BattlePrepares);

    const int money = player->GetMoney();
    EXPECT_EQ(send(Meadow), SelectHero);
    EXPECT_EQ(battle->GetStatus(), BattleRuns);
    sendAll();
    EXPECT_EQ(attackers(), HeroesOffered + 36 + 36 + 6);
    ASSERT_TRUE(until([&] { return player->GetMoney() > money || attackers() == 0; }));
    EXPECT_GT(player->GetMoney(), money);
    EXPECT_LT(enemy->GetStorageMoney(), savings);

    tap(battle, "CanvasCenter.BtnEndBattle");
    ASSERT_TRUE(until([this] { return report->IsShow(); }));
    EXPECT_FALSE(battle->IsShow());
    EXPECT_EQ(server.count(Requests::FinishBattle), 1);
    EXPECT_EQ(server.count(Requests::SendHero), HeroesOffered);
    EXPECT_GE(server.count(Requests::SendSoldier), 1);
    EXPECT_EQ(attackers(), 0);

    const int won = player->GetMoney();
    frame(5);
    tap(report, isShown(report, "ExitBtn") ? "ExitBtn" : "StrongCanvs.ExitBtn");
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_TRUE(GameFrame::Instance()->IsShow());
    EXPECT_EQ(player->GetMoney(), won);
    EXPECT_EQ(server.account().get<sample::Purse>()[sample::Coins], won);
    EXPECT_FALSE(SceneManager::GetInstance()->FindScene(SceneKind::Battle));
}

TEST_F(RaidTest, a_defeat_costs_the_honour_that_was_at_stake) {
    raid();
    const auto text = [](BaseFrame* screen, const char* path) { return textOf(screen, path); };
    const std::string stake = text(battle, "CanvasRightTop.DefeatHonorCanvas.LabelNum");
    EXPECT_TRUE(isShown(battle, "CanvasRightTop.DefeatHonorCanvas"));
    EXPECT_LT(std::stoi(stake), 0);
    const int honor = int(player->GetHonorPoint());
    send(Meadow);
    tap(battle, "CanvasCenter.BtnEndBattle");
    ASSERT_TRUE(until([this] { return report->IsShow(); }));
    EXPECT_EQ(text(report, "CanvasWinFlag.ImageWinBkg.Word"), "Not this time");
    EXPECT_EQ(text(report, "CanvasCenter.CanvasRes.CanvasHonor.LabelNum"), stake);
    // The report leaves out what wasn't won.
    EXPECT_TRUE(isHidden(report, "CanvasCenter.CanvasRes.CanvasMoney"));
    frame(5);
    EXPECT_EQ(int(player->GetHonorPoint()), honor + std::stoi(stake));
}

// The text below an amount moves the amount up, but only in a report that shows it.
TEST_F(RaidTest, a_report_shows_the_loot_that_did_not_fit_into_the_stores) {
    raid();
    player->SetMoney(player->GetMaxMoney());
    player->SetCrystal(player->GetMaxCrystal());
    sendAll();
    ASSERT_TRUE(until([this] { return battle->leftBehind().money > 0 || attackers() == 0; }));
    ASSERT_GT(battle->leftBehind().money, 0);
    tap(battle, "CanvasCenter.BtnEndBattle");
    ASSERT_TRUE(until([this] { return report->IsShow(); }));
    const std::string coins = "CanvasCenter.CanvasRes.CanvasMoney.";
    const auto* amount = control<D_Label>(report, coins + "LabelNum");
    const auto* noRoom = control<D_Label>(report, coins + "LabelNoRoom");
    EXPECT_TRUE(noRoom->IsVisibleEx());
    const float lifted = amount->getPositionY();
    report->Close();
    report->ShowDungeonCleanInfo(*dungeonTables().GetDungenInfo(1), false, 0, [] {});
    EXPECT_FALSE(noRoom->isVisible());
    EXPECT_LT(amount->getPositionY(), lifted);
    report->Close();
}

TEST_F(RaidTest, a_report_shows_only_the_stored_part_of_a_bonus) {
    raid();
    constexpr int fifteenPercentMore = 5, room = 100;
    sample::Account& me = server.account();
    me.get<sample::Raid>().buffs[fifteenPercentMore] = 1;
    me.get<sample::Purse>()[sample::Coins] = sample::roomFor(me, sample::Coins) - room;
    sendAll();
    ASSERT_TRUE(until([&] { return me.get<sample::Raid>().money == room || attackers() == 0; }));
    tap(battle, "CanvasCenter.BtnEndBattle");
    ASSERT_TRUE(until([this] { return report->IsShow(); }));
    const std::string resources = "CanvasCenter.CanvasRes.";
    EXPECT_EQ(textOf(report, resources + "CanvasMoney.LabelNum"), "87");
    EXPECT_EQ(textOf(report, resources + "LabelMoneyAdd"), "+13");
    report->Close();
}

// The server simulates a battle from the operations that it is sent, so that these must contain everything
// that decides it.
TEST_F(RaidTest, a_battle_can_be_repeated_exactly_from_its_operations) {
    using Batch = MSG_REQUEST_CLIENT_OPERATION;
    SceneBattleInterface* battles = SceneBattleInterface::Instance();
    ASSERT_TRUE(until([] { return !playerSpells->held().empty(); }));
    g_bLowConfig = true;  // spells take effect at once
    server.replaceMessage = [](std::string message) {
        if (MSG_RESP_BATTLE_OPERATION m; message.size() == sizeof m) {
            std::memcpy(&m, message.data(), sizeof m);
            m.seed = 4711, m.mode = m.Synchronised;
            if (m.head.id == numberOf<MSG_RESP_BATTLE_OPERATION>) std::memcpy(message.data(), &m, sizeof m);
        }
        return std::vector{message};
    };
    const auto practise = [&](const std::function<void()>& act) {
        server.requests.clear();
        EXPECT_TRUE(player->CheckBattle());
        playerFriends->PlayerFriend(sample::FirstSimulated, 0, false);
        EXPECT_TRUE(until([this] { return battle->IsShow(); }));
        act();
        EXPECT_GT(battle->damage(), 0);
        battle->endBattle();
        game->SetGameState(StateMainCity);
        frame(10);
        std::vector<Batch> heard;
        for (const auto& request : server.requests)
            if (request.id == Requests::SendMoves) {
                std::memcpy(&heard.emplace_back(), request.bytes.data(), request.bytes.size());
                heard.back().sequence = 0;
            }
        return heard;
    };

    const std::vector<Batch> first = practise([&] {
        while (send(Meadow) >= 0) frame(5);
        tap(strip("CanvasMagic.ListBoxMagic")->Data(0)->Find("ItemCanvas"));
        EXPECT_EQ(send(Yard), SelectMagic);
        frame(300);
    });
    ASSERT_GT(first.size(), 10u);
    for (const Batch& batch : first) battles->recorded.add(batch);
    BattleSteps& steps = StageHub::get().battles[size_t(BattleKind::Scene)];
    const BattleSteps before = steps;
    int step = 0;
    steps.step = [&] {
        battles->test(step++);
        before.step();
    };
    const std::vector<Batch> second =
        practise([&] { until([&] { return size_t(step) > 60 * first.size(); }); });
    steps = before;
    ASSERT_GE(second.size(), first.size());
    for (size_t i = 0; i < first.size(); ++i)
        EXPECT_EQ(std::memcmp(&first[i], &second[i], sizeof(Batch)), 0) << "after " << i << " batches";

    battles->recorded = {};
    server.replaceMessage = nullptr;
    g_bLowConfig = false;
}

// A battle pays by the server's own simulation, which must have the same result as the game.
TEST_F(RaidTest, game_and_server_compute_the_same_fight) {
    sample::Account& me = server.account();
    const auto has = [](uint16_t from) {
        while (!gearTables().GetConsumeItemInfo(from)) ++from;
        return from;
    };
    const auto gear = [&](int hero, uint16_t item, int places) {
        sample::put(me, item, places);
        letWrite(me, uint32_t(hero));
        for (int place = 1; place <= places; ++place) RequestInlayHeroPosy(InlayIntoEmpty, hero, item, place);
    };
    // Tilda's heroes have a verse, a rune, a pet and guardians. The towers of the enemy towns have crews.
    constexpr uint16_t pet = 40001, firstRune = LastLine + 1;
    gear(1, has(1), 4), gear(2, has(firstRune), 1);
    RequestPetPossessionHero(pet, 1);
    RequestProtectorActivate(1);
    me.get<sample::Heroes>().crew.front().skillExp = 5'000;
    for (int neighbour = 4; neighbour < 8; ++neighbour) {
        sample::Account& town = *server.world.find(sample::FirstSimulated + neighbour);
        for (const sample::Building& house : town.get<sample::Town>().buildings)
            if (sample::isA(house, HouseType::Defence) && town.get<sample::Heroes>().towers.empty())
                town.get<sample::Heroes>().towers[house.id] = {
                    uint8_t(town.get<sample::Heroes>().crew.size())};
    }
    server.world.find(sample::Pim)->get<sample::Profile>().device = "his";  // a player owns Pim's town
    frame(200);
    ASSERT_TRUE(player->GetHeroById(1)->companion);
    ASSERT_TRUE(player->GetHeroById(1)->HasPosys());

    auto anywhere = [&, place = 0]() mutable {
        for (int tries = 0; tries < 500; ++tries, ++place)
            if (send({float(700 + place * 937 % 7'800), float(700 + place * 571 % 3'700)}) >= 0) return true;
        return false;
    };
    const std::pair<const char*, std::function<void()>> outings[] = {
        {"small town", [&] { player->AttackPlayer(sample::FirstSimulated + 4); }},
        {"practice", [&] { playerFriends->PlayerFriend(sample::FirstSimulated + 7, 0, false); }},
        {"large town", [&] { player->AttackPlayer(sample::FirstSimulated + 6); }},
        {"Fog Road", [] { AttackDungen(204); }},
        {"hard road", [] { AttackDungen(1101); }},
        {"another player, whom somebody has robbed today",
         [&] {
             sample::Account& pim = *server.world.find(sample::Pim);
             for (const sample::Building& house : sample::filledTown(pim))
                 sample::robHouse(pim, house, house.stored / 15);
             player->AttackPlayer(pim.userId);
         }},
    };
    for (const auto& [name, setOut] : outings) {
        SCOPED_TRACE(name);
        g_bLowConfig = !g_bLowConfig;
        me.get<sample::Barracks>() = sample::Barracks(me);
        me.get<sample::Heroes>().recover.clear();
        engine::Time::step(86'400'000.0);
        enterMainCity();
        // For the server, hero 2 still recovers; in the game he has recovered already.
        me.get<sample::Heroes>().recover[2] = sample::now() + 2'000;
        ASSERT_TRUE(player->CheckBattle());
        setOut();
        ASSERT_TRUE(until([this] { return battle->IsShow(); }));
        const sample::Raid& raid = me.get<sample::Raid>();
        const std::shared_ptr<sample::ServerBattle> simulation = raid.simulation;
        ASSERT_TRUE(simulation);
        ++me.get<sample::Barracks>().levels[1];  // this upgrade comes too late for the battle
        while (anywhere()) frame(attackers() % 7);
        EXPECT_GT(attackers(), 5);
        if (D_ListBox* spells = strip("CanvasMagic.ListBoxMagic"); spells->Count()) {
            tap(spells->Data(0)->Find("ItemCanvas"));
            send(Yard);
        }
        for (int i = 0; i < 3 && !report->IsShow(); ++i) until([this] { return report->IsShow(); });
        ASSERT_TRUE(report->IsShow());
        frame(10);
        EXPECT_TRUE(simulation->checksumsMatch());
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
        report->Close();
        game->SetGameState(StateMainCity);
        frame(10);
    }
    g_bLowConfig = false;
}

TEST_F(RaidTest, a_game_sends_all_operations_before_it_may_be_closed) {
    raid();
    const sample::Raid& seen = server.account().get<sample::Raid>();
    sendAll();
    for (int percent = 0, times = 0; times < 3; ++times, percent = battle->damage()) {
        ASSERT_TRUE(until([&] { return battle->damage() > percent || report->IsShow(); }));
        ASSERT_FALSE(report->IsShow());
        game->SendPending();
        for (int i = 0; i < 100 && seen.percent < battle->damage(); ++i) server.step();
        EXPECT_EQ(seen.percent, battle->damage());
    }
    EXPECT_TRUE(seen.simulation->checksumsMatch());
}

TEST_F(RaidTest, buffs_of_the_guild_work_in_the_league_on_the_server_too) {
    sample::Account& me = server.account();
    sample::Club& club = sample::clubs(server.world).all.front();
    club.members.push_back({me.userId});
    sample::hillOf(server.world, club).buffs = {Coats};
    me.get<sample::Purse>()[sample::GuildWealth] = 100'000;
    RequestDomainBuyBuffer(Coats, BuyDomainBuff);
    ASSERT_TRUE(until([&] { return !sample::boughtBuffs(me).empty(); }));

    HeroIds& lineup = UserLocalData::Instance()->heroes(LocalLeague);
    const HeroIds before = std::exchange(lineup, {1, 2, 3});
    League::AttackLeague(League::NextTown);
    ASSERT_TRUE(until([this] { return battle->IsShow(); }));
    const std::shared_ptr<sample::ServerBattle> simulation = me.get<sample::Raid>().simulation;
    sendAll();
    ASSERT_TRUE(until([this] { return report->IsShow(); }));
    EXPECT_TRUE(simulation->checksumsMatch());
    EXPECT_EQ(me.get<sample::Raid>().percent, battle->damage());
    report->Close();
    lineup = before;
}

TEST_F(RaidTest, a_buff_of_the_guild_works_for_each_unit_that_enters) {
    raid();
    MSG_RESP_DOMAIN_BATTLE_BUFFER coats{.buffs = {Coats}, .count = 1};
    receive(coats);
    const auto& heroes = SceneBattleProcessor::Instance()->policy.sides[CampAttacker].heroes;
    for (size_t sent = 1; sent <= 2; ++sent) {
        send(Meadow);
        ASSERT_EQ(heroes.size(), sent);
        EXPECT_TRUE(until([&] { return heroes.back()->buffs.damageTaken < 1; }));
        EXPECT_NEAR(heroes.back()->buffs.damageTaken, 0.98, 0.001);
    }
    // The buff isn't a spell on the map, for which the end of the battle would wait.
    EXPECT_FALSE(MagicPlayer::GetInstance()->IsPlaying());
}

TEST_F(RaidTest, units_cannot_land_among_buildings) {
    raid();
    EXPECT_EQ(send(Yard), -1);
    EXPECT_EQ(attackers(), 0);
    EXPECT_EQ(battle->GetStatus(), BattlePrepares);
    auto* scene = static_cast<BattleScene*>(SceneManager::GetInstance()->GetCurScene());
    engine::Point off{-5000, -5000};
    EXPECT_EQ(scene->GetCellValueByPosion(off, false), 255);
    // A tap beside the map counts as one at its edge.
    EXPECT_EQ(scene->GetCellValueByPosion(off, true), 0);
    EXPECT_GT(off.x, -5000);
}

TEST_F(RaidTest, taps_on_controls_over_the_map_send_no_unit) {
    raid();
    SceneManager::GetInstance()->GetCurScene()->GetMapLayer()->CameraMoveTo(int(Meadow.x), int(Meadow.y), 0);
    frame(5);
    for (const char* part : {"CanvasCenter.CanvasTime", "CanvasRightTop.NameGround", "SelfMoneyCanvs"}) {
        tap(middleOf(battle->get(part)));
        EXPECT_EQ(attackers(), 0) << part;
    }
    tap({512, 384});
    EXPECT_EQ(attackers(), 1);
    // A tap just below the button doesn't end the battle.
    const D_Control* end = battle->get("CanvasCenter.BtnEndBattle");
    tap(end->toWorld({end->getContentSize().width / 2, -5}));
    frame(10);
    EXPECT_EQ(attackers(), 1);
    EXPECT_EQ(battle->GetStatus(), BattleRuns);
}

TEST_F(RaidTest, a_held_finger_sends_one_soldier_after_the_other) {
    raid();
    for (int hero = 0; hero < HeroesOffered; ++hero) send(Meadow);
    const int heroes = attackers();
    down(MeadowInWindow);
    frame(12);
    EXPECT_EQ(attackers(), heroes);
    frame(18);  // a second has passed
    const int sent = attackers() - heroes;
    EXPECT_GE(sent, 4);
    EXPECT_LE(sent, 10);

    // All soldiers of one kind are sent, and none of the next.
    const auto left = [&](int place) {
        auto* item = strip("CanvasSoldier.ListBoxSoldier")->Data(place)->Find<D_Canvas>("ItemCanvas");
        return item->Find<D_Label>("LabelNum")->GetText();
    };
    const std::string next = left(HeroesOffered + 1);
    frame(600);
    up(MeadowInWindow);
    frame();
    EXPECT_EQ(left(HeroesOffered), "x0");
    EXPECT_EQ(left(HeroesOffered + 1), next);
}

TEST_F(RaidTest, taps_from_before_the_raid_send_no_unit_and_quick_ones_only_one_hero) {
    GameFrame* city = GameFrame::Instance();
    tap(city, "AttackCanvas.AttackImg");
    frame(15);
    tap(city, "ShowAttackMoreBtnCanvas.AttackCanvas");
    while (game->GetState() != StateRaid) touch(6);
    for (int i = 0; i < 15; ++i) touch(6);
    EXPECT_EQ(attackers(), 0);
    EXPECT_EQ(battle->GetStatus(), BattlePrepares);
    frame(30);
    for (int i = 0; i < 3; ++i) touch(5);
    EXPECT_EQ(attackers(), 1);
    frame(10);
    touch(1);
    EXPECT_EQ(attackers(), 2);
}

TEST_F(RaidTest, taps_in_haste_after_the_last_soldier_send_no_hero) {
    raid();
    auto* last = strip("CanvasSoldier.ListBoxSoldier")->Data(HeroesOffered + 2)->Find<D_Canvas>("ItemCanvas");
    const std::string text = last->Find<D_Label>("LabelNum")->GetText();
    const int left = std::stoi(text.substr(1));
    tap(last);
    for (int i = 0; i < left + 5; ++i) touch(4);
    for (int i = 0; i < 5; ++i) touch(12);
    EXPECT_EQ(last->Find<D_Label>("LabelNum")->GetText(), "x0");
    EXPECT_EQ(attackers(), left);
    frame(20);
    touch(1);
    EXPECT_EQ(attackers(), left + 1) << "he has paused, and means whoever is chosen now";
}

TEST_F(RaidTest, a_slow_drag_moves_the_map_and_sends_no_unit) {
    raid();
    const NormalMap* map = SceneManager::GetInstance()->GetCurScene()->GetMapLayer();
    const engine::Point before = map->ScenePointToMapPoint({});
    constexpr int frames = 90;
    down(MeadowInWindow);
    frame();
    for (int i = 1; i <= frames; ++i) {
        move(MeadowInWindow + engine::Point{float(i), 0});
        frame();
    }
    up(MeadowInWindow + engine::Point{frames, 0});
    frame(10);
    EXPECT_EQ(attackers(), 0);
    EXPECT_LT(map->ScenePointToMapPoint({}).x, before.x - 50);
}

TEST_F(RaidTest, the_unit_that_is_sent_next_is_visible_in_the_list) {
    const int32_t yard = player->GetTrainedSoldiers().begin()->first;
    for (uint16_t kind : {2, 3, 4, 5, 6, 7, 8}) player->AddTrainedSoldiers(yard, kind, 1);
    raid();
    D_ListBox* offered = strip("CanvasSoldier.ListBoxSoldier");
    ASSERT_GT(offered->Count(), 9);
    EXPECT_EQ(offered->GetViewOffset().x, 0);
    for (int hero = 0; hero < HeroesOffered; ++hero) send(Meadow);
    frame(20);
    EXPECT_EQ(offered->GetViewOffset().x, 0);
    sendAll();
    frame(20);
    EXPECT_LT(offered->GetViewOffset().x, 0);
}

TEST_F(RaidTest, a_search_that_cannot_be_paid_never_ends_on_an_empty_map) {
    raid();
    const int money = player->GetMoney();
    server.account().get<sample::Purse>()[sample::Coins] = 0;
    player->SetMoney(0);
    tap(battle, "CanvasNext");
    frame(10);
    EXPECT_EQ(server.count(Requests::RaidTown), 1);  // the player stays in this town
    EXPECT_TRUE(battle->IsShow());
    EXPECT_EQ(battle->GetStatus(), BattlePrepares);

    player->SetMoney(money);  // only the server knows that he can't pay
    tap(battle, "CanvasNext");
    ASSERT_TRUE(until([this] { return game->GetState() == StateMainCity; }));
    EXPECT_TRUE(GameFrame::Instance()->IsShow());
}

TEST_F(RaidTest, before_the_attack_the_player_can_leave_or_search_on) {
    raid();
    const std::string first = ChoosePlayer::Instance()->GetName();
    tap(battle, "CanvasNext");
    const auto isNext = [&] { return ChoosePlayer::Instance()->GetName() != first && battle->IsShow(); };
    // Taps on the map during the search send no units.
    for (int taps = 0, more = 0; more < 6 && taps < 500; ++taps, more += isNext()) touch(6);
    ASSERT_TRUE(isNext());
    EXPECT_EQ(attackers(), 0);
    EXPECT_EQ(game->GetState(), StateRaid);
    EXPECT_FALSE(SceneBattleProcessor::Instance()->policy.sides[CampDefender].heroes.empty());
    tap(battle, "CanvasCenter.BtnEndBattle");
    EXPECT_EQ(game->GetState(), StateMainCity);
    frame(20);
    EXPECT_FALSE(report->IsShow());
    EXPECT_TRUE(player->CheckBattle());
}

TEST_F(RaidTest, a_raid_starts_and_ends_by_itself_when_the_time_is_up) {
    raid();
    const auto time = [this] { return textOf(battle, "CanvasCenter.CanvasTime.LabelTime"); };
    battle->Update(20);
    EXPECT_EQ(battle->GetStatus(), BattlePrepares);
    battle->Update(20);
    EXPECT_EQ(battle->GetStatus(), BattleRuns);
    EXPECT_EQ(time(), "3m 0s");
    battle->Update(119);
    EXPECT_EQ(time(), "1m 1s");
    battle->Update(1);
    EXPECT_EQ(time(), "60s");
    battle->Update(60);
    EXPECT_EQ(battle->GetStatus(), BattleFinishes);
    ASSERT_TRUE(until([this] { return report->IsShow(); }));
}

TEST_F(RaidTest, a_hint_shows_how_much_is_missing_for_the_next_star) {
    raid();
    const D_Control* hint = control<D_Control>(battle, "CanvasNearStar");
    // The Great Lamp is worth a star, but there is none before half of the town is destroyed.
    for (CBaseBuilding* house : SceneBattleProcessor::Instance()->region.buildings) {
        if (!battle::isHouse(*house, HouseKind::GreatLamp)) continue;
        const int32_t hp = std::exchange(house->hp, 0);
        battle->SetDamageStar(26, 0);
        house->hp = hp;
    }
    EXPECT_EQ(textOf(battle, "CanvasNearStar.Label"), "24% more for two stars");
    const struct {
        uint8_t percent, stars;
        const char* missing;  // null: too far from the next star, so that no hint is shown
    } cases[] = {{12, 0, nullptr}, {46, 0, "4"}, {51, 1, "39"}, {83, 1, "7"}, {84, 2, nullptr}, {97, 2, "3"}};
    for (const auto& [percent, stars, missing] : cases) {
        SCOPED_TRACE(int(percent));
        battle->SetDamageStar(percent, stars);
        ASSERT_EQ(hint->isVisible(), missing != nullptr);
        const std::string said = missing ? textOf(battle, "CanvasNearStar.Label") : "";
        EXPECT_TRUE(said.starts_with(missing ? missing : ""));
    }
}

TEST_F(RaidTest, a_refused_battle_leads_back_to_the_town) {
    raid();
    send(Meadow);
    receive(MSG_RESP_FINISHBATTLE{.head = {}, .refused = 1});
    EXPECT_EQ(alert(), AlertBattleRefused);
    pressOk();
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_TRUE(GameFrame::Instance()->IsShow());
    EXPECT_FALSE(report->IsShow());
}

TEST_F(RaidTest, a_result_that_comes_late_ends_no_other_raid) {
    server.answer(Requests::FinishBattle, [](const auto&) {});
    for (const bool left : {false, true}) {
        SCOPED_TRACE(left);
        raid();
        send(Meadow);
        if (left) break;
        tap(battle, "CanvasCenter.BtnEndBattle");
        EXPECT_TRUE(until([this] { return server.count(Requests::FinishBattle) == 1; }));
        game->SetGameState(StateMainCity);
    }
    receive(MSG_RESP_FINISHBATTLE{});
    EXPECT_EQ(battle->GetStatus(), BattleRuns);
    EXPECT_FALSE(report->IsShow());
}

// The server sends the results in order, without saying which battle they belong to.
TEST_F(RaidTest, each_result_is_shown_for_its_own_raid) {
    server.answer(Requests::FinishBattle, [](const auto&) {});
    const MSG_RESP_FINISHBATTLE first{.head = {}, .result = 40, .money = 111},
        second{.head = {}, .result = 100, .money = 222};
    for (const bool firstIsLost : {false, true}) {
        SCOPED_TRACE(firstIsLost);
        for (const bool leaves : {true, false}) {
            SCOPED_TRACE(leaves);
            raid();
            send(Meadow);
            const int asked = server.count(Requests::FinishBattle);
            tap(battle, "CanvasCenter.BtnEndBattle");
            EXPECT_TRUE(until([&] { return server.count(Requests::FinishBattle) == asked + 1; }));
            if (leaves) game->SetGameState(StateMainCity);
        }
        if (!firstIsLost) receive(first);
        EXPECT_FALSE(report->IsShow());
        receive(second);
        if (firstIsLost) frame(100);
        ASSERT_TRUE(report->IsShow());
        EXPECT_EQ(textOf(report, "CanvasCenter.CanvasRes.CanvasMoney.LabelNum"), "222");
        tap(report, "ExitBtn");
        EXPECT_EQ(game->GetState(), StateMainCity);
    }
    raid();
    send(Meadow);
    receive(second);
    EXPECT_EQ(battle->GetStatus(), BattleRuns);
}

// Players of the partner's edition have these buttons instead of the plain exit.
TEST_F(RaidTest, a_victory_can_be_shared_from_the_report) {
    raid();
    send(Meadow);
    tap(battle, "CanvasCenter.BtnEndBattle");
    receive(MSG_RESP_FINISHBATTLE{.head = {}, .result = 95});
    ASSERT_TRUE(report->IsShow());
    auto* exits = control<D_Control>(report, "VelmoraCanvs");
    EXPECT_EQ(exits->isVisible(), IsVelmoraVersion());
    exits->setVisible(true);
    VelmoraShareFrame* share = VelmoraShareFrame::Instance();
    tap(report, "VelmoraCanvs.CanvasShare");
    ASSERT_TRUE(share->IsShow());
    EXPECT_TRUE(report->IsShow());
    EXPECT_TRUE(exits->IsVisibleEx());  // hidden only in the picture that is shared
    EXPECT_NE(control<D_Image>(share, "CanvsMain.FrameCanvs.TextImg")->GetImage().name.find("share_text_2"),
              std::string::npos);
    const char* flaunt = "CanvsMain.ZQCanvs.FlauntCanvs";
    tap(share, flaunt);
    EXPECT_FALSE(control<D_Control>(share, flaunt)->IsTouchEnable());  // it can be tapped only once
    tap(share, "CanvsMain.CloseImg");
    frame(30);
    EXPECT_FALSE(share->IsShow());

    tap(report, "VelmoraCanvs.CanvasShare");
    EXPECT_TRUE(control<D_Control>(share, flaunt)->IsTouchEnable());
    report->Close();
    EXPECT_FALSE(share->IsShow());
}

TEST_F(RaidTest, closing_an_alert_does_not_end_a_raid) {
    raid();
    for (int kind : {AlertFriendlyOver, AlertNotNow, AlertGiftArrived}) {
        AlertFrame::Instance()->Show(kind);
        ASSERT_EQ(alert(), kind);
        AlertFrame::Instance()->Close();
        EXPECT_EQ(game->GetState(), StateRaid) << kind;
    }
    EXPECT_GE(send(Meadow), 0);
}

TEST_F(RaidTest, health_bars_still_work_if_the_server_sends_enemy_heroes_again) {
    constexpr uint16_t id = numberOf<MSG_RESP_HEROINFOEX>;
    Frame heroes(id, 0);
    server.sent = [&](const std::string& message) {
        if (Frame(id, 4).bytes.substr(2) == message.substr(2, 2)) heroes.bytes = message;
    };
    raid();
    server.sent = nullptr;
    std::map<const CBaseSoldier*, engine::Ptr<INode>> figures;
    for (const CBaseSoldier* unit : SceneBattleProcessor::Instance()->policy.sides[CampDefender].heroes)
        figures[unit] = unit->gameObject->GetNode();
    ASSERT_FALSE(figures.empty());
    ASSERT_FALSE(heroes.bytes.empty());
    heroes.arrive();

    sendAll();
    // Their health bars still follow the battle.
    EXPECT_TRUE(until([&] {
        return std::ranges::any_of(figures, [](const auto& entry) {
            const auto [unit, figure] = entry;
            if (unit->hp >= unit->maxHp) return false;
            auto* bar = figure->findChild(HealthBar::GroupTag)->findChild(HealthBar::HealthTag);
            return static_cast<D_ProgressEx*>(bar)->GetCurrentValue() < unit->maxHp;
        });
    }));
}

TEST_F(RaidTest, the_back_key_opens_and_closes_the_question_whether_to_leave) {
    raid();
    for (bool asks : {true, false}) {
        Stage::Instance()->keyBackClicked();
        EXPECT_EQ(Screens::isShown("ExitFrame"), asks);
    }
    EXPECT_TRUE(battle->IsShow());
}

TEST_F(RaidTest, a_report_is_closed_only_by_its_buttons) {
    raid();
    send(Meadow);
    tap(battle, "CanvasCenter.BtnEndBattle");
    ASSERT_TRUE(until([this] { return report->IsShow(); }));
    Stage::Instance()->keyBackClicked();
    EXPECT_TRUE(report->IsShow());
    EXPECT_FALSE(Screens::isShown("ExitFrame"));
    tap(report, isShown(report, "ExitBtn") ? "ExitBtn" : "StrongCanvs.ExitBtn");
    EXPECT_FALSE(report->IsShow());
    EXPECT_EQ(game->GetState(), StateMainCity);
}

// While the server computes the result, an alert may open.
TEST_F(RaidTest, a_report_under_an_alert_gets_no_touches) {
    raid();
    send(Meadow);
    tap(battle, "CanvasCenter.BtnEndBattle");
    AlertFrame::Instance()->Show(AlertNotNow);
    ASSERT_TRUE(until([this] { return report->IsShow(); }));
    const std::string leave = isShown(report, "ExitBtn") ? "ExitBtn" : "StrongCanvs.ExitBtn";
    tap(control<D_Control>(report, leave));  // at its place, under the alert
    EXPECT_TRUE(report->IsShow());
    AlertFrame::Instance()->Close();
    frame(30);  // else this tap would count as a repetition
    tap(report, leave);
    EXPECT_FALSE(report->IsShow());
}

TEST_F(RaidTest, a_battle_can_begin_with_a_spell) {
    raid();
    tap(strip("CanvasMagic.ListBoxMagic")->Data(0)->Find("ItemCanvas"));
    ASSERT_EQ(send(Yard), SelectMagic);
    EXPECT_EQ(battle->GetStatus(), BattleRuns);
    const sample::Raid& seen = server.account().get<sample::Raid>();
    ASSERT_TRUE(until([&] { return seen.begun || !seen.spells.empty(); }));
    EXPECT_TRUE(seen.begun);
    EXPECT_TRUE(until([&] { return !seen.spells.empty(); }));
}

TEST_F(RaidTest, spells_of_one_group_wait_for_each_other) {
    enum { pepper = 1, firecracker = 3, hail = 6 };
    MSG_RESP_MAGICINFO spells{};
    for (int32_t spell : {pepper, firecracker, hail}) spells.held[spells.heldCount++] = spell;
    receive(spells);
    raid();
    const auto item = [this](int spell) -> D_Control* {
        D_ListBox* list = strip("CanvasMagic.ListBoxMagic");
        for (int i = 0; i < list->Count(); ++i)
            if (D_Control* found = list->Data(i)->Find("ItemCanvas"); found->getTag() == spell) return found;
        return nullptr;
    };
    tap(item(hail));
    ASSERT_EQ(send(Yard), SelectMagic);
    EXPECT_EQ(strip("CanvasMagic.ListBoxMagic")->Count(), 3);  // the others stay where they are
    EXPECT_FALSE(item(firecracker)->IsTouchEnable());
    EXPECT_TRUE(item(pepper)->IsTouchEnable());
    ASSERT_TRUE(until([&] { return item(firecracker)->IsTouchEnable(); }));
    tap(item(firecracker));
    EXPECT_EQ(send(Yard), SelectMagic);
}

TEST_F(RaidTest, spells_are_shown_in_the_video) {
    raid();
    BattleHub::get().reportId = 77;
    ASSERT_EQ(send(Meadow), SelectHero);
    frame(10);
    tap(strip("CanvasMagic.ListBoxMagic")->Data(0)->Find("ItemCanvas"));
    ASSERT_EQ(send(Yard), SelectMagic);
    frame(90);
    tap(battle, "CanvasCenter.BtnEndBattle");
    std::string packed, raw;
    ASSERT_TRUE(until([&] {  // the file is deleted as soon as the servers have it
        packed = engine::readFile(engine::writablePath() + "UP/77.gz").value_or("");
        return !packed.empty();
    }));
    ASSERT_TRUE(until([this] { return report->IsShow(); }));
    EXPECT_EQ(server.account().get<sample::Raid>().spells.size(), 1u);
    BattleHub::get().reportId = 0;
    ASSERT_TRUE(VideoFileManager::unpackVideo(packed, raw));
    auto video = video::read(raw);
    ASSERT_TRUE(video);
    int falls = 0, works = 0;
    for (const auto& [number, shown] : video->frames)
        for (const video::Init& entry : shown.inits) {
            falls += entry.typeAndCamp == video::Init::FallingSpell;
            works +=
                entry.typeAndCamp == video::Init::unitOf(UnitType::Spell, CampAttacker) && entry.staticId;
        }
    EXPECT_EQ(falls, 1);
    EXPECT_EQ(works, 1);
    report->Close();
    game->SetGameState(StateMainCity);

    ASSERT_TRUE(GameBattlePlayer::Instance()->Play(std::move(*video)));
    EXPECT_TRUE(until([] { return MagicPlayer::GetInstance()->IsPlaying(); }));
    game->ReloadGame();  // the connection is lost; the next video can be watched all the same
    EXPECT_FALSE(GameBattlePlayer::Instance()->GetVideoPlaying());
}

TEST_F(RaidTest, the_league_shows_its_prize_and_skips_heroes_who_have_fought) {
    BattleHub& hub = BattleHub::get();
    player->_initBattleSoldiers();
    const uint32_t first = player->battleSet.heroes.at(0), second = player->battleSet.heroes.at(1);
    int searched = 0;
    const auto installed = std::tuple(hub.heroCheck, hub.leaguePrize, hub.nextLeagueBattle);
    hub.heroCheck = [=](uint32_t hero) { return hero == first ? FamilyHasGone : MayGo; };
    hub.leaguePrize = [] { return LeaguePrize{.honor = 12, .points = 34, .searches = 3}; };
    hub.nextLeagueBattle = [&] { ++searched; };
    raid();
    game->SetGameState(StateMainCity);
    player->_initBattleSoldiers();
    ChoosePlayer::Instance()->SetSceneSkinId(0);
    g_BattleType = BattleLeague;
    ASSERT_TRUE(game->SetGameState(StateLeague));
    frame(10);
    const auto text = [this](const char* path) { return textOf(battle, path); };
    EXPECT_EQ(text("CanvasRightTop.MoneyCanvas.LabelNum"), "12");
    EXPECT_EQ(text("CanvasRightTop.CrystalCanvas.LabelNum"), "34");
    EXPECT_EQ(text("CanvasNext.LabelNum"), "3/5");
    EXPECT_EQ(send(Meadow), SelectHero);
    EXPECT_EQ(player->battleSet.placed, std::vector<uint32_t>{second});
    // The first hero can't be chosen by a tap either.
    while (send(Meadow) >= 0) {
    }
    tap(strip("CanvasSoldier.ListBoxSoldier")->Data(0)->Find("ItemCanvas"));
    EXPECT_EQ(send(Meadow), -1);

    g_BattleType = 0;
    std::tie(hub.heroCheck, hub.leaguePrize, hub.nextLeagueBattle) = installed;
}

// The screens that watch a defence end it like any other battle.
TEST_F(RaidTest, a_watched_defence_can_end) {
    game->SetGameState(StateDefence);
    EXPECT_TRUE(player->FinishAttack());
    frame(10);
    EXPECT_EQ(server.count(Requests::FinishBattle), 1);
}

TEST_F(RaidTest, only_one_raid_is_requested_at_a_time_and_never_on_oneself) {
    player->AttackPlayer(player->GetUserId());
    EXPECT_FALSE(player->GetBattleRequest());
    player->AttackPlayer(sample::FirstSimulated, EntranceRanks);
    player->AttackPlayer(sample::FirstSimulated + 1, EntranceChat);
    EXPECT_EQ(player->entrance, EntranceRanks);
    receive(MSG_RESP_BATTLEPLAYER{.result = MSG_RESP_BATTLEPLAYER::IsProtected});
    EXPECT_FALSE(player->GetBattleRequest());
    EXPECT_FALSE(ChoosePlayer::Instance()->forBattle);
}

TEST_F(RaidTest, a_visit_shows_a_town_without_a_battle) {
    player->VisitPlayer(sample::FirstSimulated, 0);
    ASSERT_TRUE(until([this] { return game->GetState() == StateVisit; }));
    EXPECT_FALSE(ChoosePlayer::Instance()->GetBuildingList().empty());
    EXPECT_TRUE(SceneBattleProcessor::Instance()->region.buildings.empty());
    tap(VisitFrame::Instance(), "CanvasExit");
    EXPECT_EQ(game->GetState(), StateMainCity);
}

TEST_F(RaidTest, healthy_heroes_on_porches_take_part_in_a_raid) {
    player->_initBattleSoldiers();
    EXPECT_EQ(player->battleSet.heroes.size(), 5u);
    EXPECT_EQ(player->battleSet.soldiers[1].count, 36);
    EXPECT_EQ(player->battleSet.soldiers[1].level, 4);
    EXPECT_EQ(player->battleSet.spells.size(), 3u);
    player->_doDeadHero(1);
    EXPECT_GT(player->GetHeroById(1)->reviveTime, 100);
    player->_initBattleSoldiers(true);
    EXPECT_EQ(player->battleSet.heroes.size(), 4u);
    EXPECT_TRUE(player->battleSet.soldiers.empty());
}

TEST_F(RaidTest, a_dead_soldier_of_an_unknown_drill_yard_is_subtracted_from_the_fullest_one) {
    const auto& yards = player->GetTrainedSoldiers();
    const auto first = yards.begin()->first, last = yards.rbegin()->first;
    player->BattleLosingSoldier(1, first);
    EXPECT_EQ(yards.at(first).at(1), 11);
    player->BattleLosingSoldier(1, -1);  // two drill yards have equally many: the first one loses a soldier
    EXPECT_EQ(yards.at(last).at(1), 12);
    EXPECT_EQ(trained(1), 34);
    player->BattleLosingSoldier(99, -1);  // no drill yard has one
    EXPECT_EQ(trained(1), 34);
}

TEST(Raid, stars_and_percentage_are_read_from_the_result) {
    constexpr struct {
        uint8_t result, stars, percent;
    } results[] = {{0xE4, 3, 100}, {0x5A, 2, 90}, {0xB2, 2, 50}, {0x32, 1, 50}, {0x31, 0, 49}, {0xB1, 0, 49}};
    for (auto [result, stars, percent] : results)
        EXPECT_EQ(Player::GetWinFlag(result), stars << 8 | percent) << int(result);
}

TEST_F(RaidTest, the_report_lists_the_losses_of_both_sides) {
    raid();
    const auto count = [this](const char* list) {  // each row has two units
        const auto* rows = control<D_ListBox>(report, std::string(list) + ".ListBoxBattle");
        return 2 * rows->Count() -
               (rows->Count() && !rows->Data(rows->Count() - 1)->Find("Fallen_2")->isVisible());
    };
    const auto lists = [&](const char* units) {
        MSG_RESP_FINISHBATTLE m{};
        setText(m.units, units);
        report->Show(m);
        return std::pair(count("CanvasRight"), count("CanvasLeft"));
    };
    EXPECT_EQ(lists("1,3#211,20;2,5;3"), std::pair(2, 2));
    EXPECT_EQ(lists("12;9999,1;"), std::pair(0, 0));  // unknown units
    EXPECT_EQ(lists("1;2"), std::pair(0, 0));         // incomplete entries
    EXPECT_EQ(lists(";,;x#1;#;"), std::pair(0, 1));

    // In reports from the mail the player is the defender.
    MSG_RESP_READEMAIL mail{.units = "1,3#2,2#211,20;2,5;"};
    report->Show(mail);
    EXPECT_EQ(count("CanvasLeft"), 3);
    EXPECT_EQ(count("CanvasRight"), 1);
    report->Close();
}

}  // namespace
