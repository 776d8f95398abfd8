// The world boss: requests for his state, donations, games, battles and rewards.
#include <algorithm>

#include "Classes/Battle/kernel/SceneBattleProcessor.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/HeroSpec.h"
#include "Classes/Logic/WorldBoss/WorldBossMgr.h"
#include "Classes/Logic/WorldBoss/WorldBossOnePlayer.h"
#include "Classes/Logic/scene/NodeTips.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/WorldBoss/WorldBossActivityDonateFrame.h"
#include "Classes/UI/WorldBoss/WorldBossActivityLeaderFrame.h"
#include "Classes/UI/WorldBoss/WorldBossBattleReportFrame.h"
#include "Classes/UI/WorldBoss/WorldBossFrame.h"
#include "Classes/UI/WorldBoss/WorldBossOneBattleFrame.h"
#include "Classes/UI/WorldBoss/WorldBossTrickFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/Time.h"
#include "engine/scene/Director.h"
#include "server/Bag.h"
#include "server/Raid.h"
#include "server/ServerBattle.h"
#include "server/WorldBoss.h"
#include "tests/support/GameTest.h"
#include "tests/support/Moment.h"

namespace {

struct WorldBossTest : GameTest {
    WorldBossTest() {
        setTime(Noon);  // in the evening the legion is gone
        enterMainCity();
        boss->Clear();
    }
    ~WorldBossTest() override {
        boss->Clear();
        engine::Time::setCalendar(testMoment());
    }

    // `day`: counted from the day of the tests.
    static void setTime(int64_t time, int64_t day = 0) {
        engine::Time::setCalendar((testMoment() / Day + day) * Day + time);
    }
    void meet() {
        boss->MyRequestWorldBossInfo();
        EXPECT_TRUE(until([this] { return boss->IsInit() && boss->IsSelfInit(); }));
    }
    void lookInUntilEvening() {
        constexpr double hour = 3'600'000;
        for (int later = 0; later < 7; ++later) {
            engine::Time::step(hour);
            boss->Clear();
            meet();
        }
    }

    static constexpr int64_t Day = 86'400, Noon = Day / 2, Evening = 19 * Day / 24;
    static constexpr int64_t Tomorrow = 1;
    WorldBossMgr* boss = WorldBossMgr::Instance();
};

TEST_F(WorldBossTest, a_closed_world_boss_is_requested_again_after_ten_seconds) {
    Screens::show("WorldBossFrame");
    EXPECT_TRUE(until([this] { return boss->IsInit(); }));
    server.requests.clear();
    receive(MSG_RESP_WORLDBOSS_INFO{});
    EXPECT_EQ(boss->state(), WorldBossMgr::AsksAgain);
    for (int second = 0; second < 8; ++second) boss->Update(1);
    frame(3);  // meanwhile the game may call `Update(1)` itself
    EXPECT_EQ(server.count(Requests::AskForWorldBoss), 0);
    boss->Update(2);
    boss->MyRequestWorldBossInfo();  // a request is on its way already
    EXPECT_TRUE(until([this] { return boss->state() == WorldBossMgr::Open; }));
    EXPECT_EQ(server.count(Requests::AskForWorldBoss), 1);
}

TEST_F(WorldBossTest, the_legions_leader_can_be_fought_in_the_evening) {
    meet();
    lookInUntilEvening();
    for (int activity : {WBLegion, WBTrick, WBDonation}) EXPECT_TRUE(boss->isCompleted(activity)) << activity;
    EXPECT_FALSE(boss->isCompleted(WBLeader));
}

TEST_F(WorldBossTest, a_fight_with_the_leader_without_units_ends_with_a_report) {
    meet();
    MSG_RESP_WORLDBOSS_LEGIONSTART start{};
    start.kind = LegionLeader;
    ASSERT_TRUE(Battles::setOut({BattleLegionLeader, DungePlayer::Instance(), {}}));
    auto* leader = HeroSpec{.kind = SoupGrumble, .id = 0, .level = 5}.make();
    ASSERT_TRUE(leader);
    DungePlayer::Instance()->AddHero(leader);
    receive(start);
    ASSERT_EQ(game->GetState(), StateWorldBossLegion);
    frame(5);
    tap(BattleFrame::Instance(), "CanvasCenter.BtnEndBattle");
    EXPECT_EQ(game->GetState(), StateWorldBossLegion);
    MSG_RESP_WORLDBOSS_LEGIONATTACKRESULT result{};
    result.kind = LegionLeader;
    receive(result);
    auto* report = WorldBossBattleReportFrame::Instance();
    ASSERT_TRUE(report->IsShow());
    tap(report, "ExitBtn");
    EXPECT_EQ(game->GetState(), StateMainCity);

    // The same result arrives again, when the player is in another battle.
    player->AttackPlayer(sample::FirstSimulated);
    ASSERT_TRUE(until([this] { return game->GetState() == StateRaid && BattleFrame::Instance()->IsShow(); }));
    frame(2);
    receive(result);
    EXPECT_FALSE(report->IsShow());
    EXPECT_EQ(BattleFrame::Instance()->GetStatus(), BattlePrepares);
    game->SetGameState(StateMainCity);
}

TEST_F(WorldBossTest, the_damage_in_the_report_is_saved_as_the_players_best) {
    setTime(Evening, Tomorrow);
    meet();
    const auto isStrong = [](const auto& entry) { return entry.second->GetLvl() >= 100; };
    const auto& heroes = player->GetHeroList();
    const auto strong = std::ranges::find_if(heroes, isStrong);
    ASSERT_NE(strong, heroes.end());
    constexpr int32_t twin = 90;
    player->SetHeroListData({.kind = strong->second->GetBaseID(), .id = uint8_t(twin)});
    UserLocalData::Instance()->heroes(LocalWorldBoss) = {int32_t(strong->first), twin};
    Screens::show("WorldBossActivityLeaderFrame");
    auto* leader = WorldBossActivityLeaderFrame::Instance();
    tap(leader, "CanvasPage_Main.InfoRight.SelectHero");
    tap(leader, "CanvasPage_Hero.CanvasStart");
    ASSERT_TRUE(until([&] { return game->GetState() == StateWorldBossLegion; }));
    auto* battle = BattleFrame::Instance();
    const engine::Point middle = SceneManager::GetInstance()->GetCurMap()->grid().GetMapPositionByCell(
        MainArea, 40, 40, CellPoint::Centre);
    battle::Point at{middle.x, middle.y};
    ASSERT_TRUE(until([&] { return battle->IsShow() && battle->Deploy(at); }));
    EXPECT_TRUE(until([this] { return server.count(Requests::SendHero) == 1; }))
        << "nobody knows of his hero";
    ASSERT_EQ(player->battleSet.heroes.size(), 2u);
    EXPECT_FALSE(battle->Deploy(at)) << "two of a family";
    // The leader revives each time, even if the Mayor's skill silences all enemies near him.
    const SceneBattleProcessor* kernel = SceneBattleProcessor::Instance();
    ASSERT_TRUE(until([&] { return kernel->GetRevivalBossNum() > 3; }));
    EXPECT_FALSE(kernel->policy.sides[CampDefender].heroes.empty());
    tap(battle, "CanvasCenter.BtnEndBattle");
    auto* report = WorldBossBattleReportFrame::Instance();
    ASSERT_TRUE(until([&] { return report->IsShow(); }));
    const auto* said = dynamic_cast<D_Label*>(report->layout()->GetControl("CanvasCenter.LabelContent"));
    boss->Clear();
    meet();
    EXPECT_GT(boss->self().leaderKills, 0);
    EXPECT_EQ(said->GetText(), WorldBossMgr::FormatThousandsSeparator(boss->self().leaderDamage));
}

TEST_F(WorldBossTest, a_held_button_raises_a_donation_faster_but_not_beyond_the_limit) {
    meet();
    Screens::show("WorldBossActivityDonateFrame");
    auto* screen = WorldBossActivityDonateFrame::Instance();
    const auto chosen = [screen] {
        auto* label = dynamic_cast<D_Label*>(screen->layout()->GetControl("InfoCanvas.haveNum"));
        std::string text = label->GetText();
        std::erase(text, ' ');
        return std::stoi(text);
    };
    player->SetMoney(400'000);
    screen->Refresh();
    const int step = chosen();
    const auto hold = [&](int beats) {
        const engine::Point more = middleOf(screen->layout()->GetControl("InfoCanvas.plusBtn"));
        const int before = chosen();
        down(more);
        for (int n = 0, last = before; n < beats && until([&] { return chosen() != last; }); ++n)
            last = chosen();
        const int held = chosen();
        up(more);
        return held - before;
    };
    EXPECT_EQ(hold(1), 5 * step);
    EXPECT_EQ(hold(2), 30 * step);
    hold(3);
    EXPECT_EQ(chosen(), 400'000);
    tap(screen, "SelectCanvas.BtnRight");
    EXPECT_EQ(textOf(screen, "SelectCanvas.NumLabel"),
              WorldBossMgr::FormatThousandsSeparator(player->GetCrystal()));
}

TEST_F(WorldBossTest, only_players_who_took_part_can_take_a_reward_and_only_once) {
    MSG_RESP_WORLDBOSS_INFO over{};
    over.isOpen = 1;
    over.completed[WBTrick] = 1;
    over.rewardSeconds[WBTrick] = 5;
    receive(over);
    EXPECT_EQ(boss->GetRewardStatus(WBLegion), WorldBossMgr::RewardRuns);
    EXPECT_EQ(boss->GetRewardStatus(WBTrick), WorldBossMgr::RewardStillCounted);
    boss->Update(5);
    EXPECT_EQ(boss->GetRewardStatus(WBTrick), WorldBossMgr::RewardNone);
    MSG_RESP_WORLDBOSS_SELF self{};
    self.rank[WBTrick] = 3;
    receive(self);
    EXPECT_EQ(boss->MyRequestWorldGainReward(WBTrick), WorldBossMgr::RewardReady);
    EXPECT_EQ(boss->MyRequestWorldGainReward(WBTrick), WorldBossMgr::RewardTaken);
}

TEST_F(WorldBossTest, a_reward_waits_until_there_is_room_in_the_bag) {
    meet();
    RequestDonateres(WBCoins, 50'000);
    ASSERT_TRUE(until([this] { return boss->self().donation > 0; }));
    lookInUntilEvening();
    const auto [prize, count] = WorldBossMgr::GetReward(WBDonation, boss->rewardValue(WBDonation)).at(0);
    const auto item = uint16_t(prize);
    uint16_t& held = server.account().get<sample::Bag>().counts[item];
    const uint16_t before = std::exchange(held, itemTables().GetItemDBInfo(item)->StackNum);
    ASSERT_EQ(boss->MyRequestWorldGainReward(WBDonation), WorldBossMgr::RewardReady);
    EXPECT_EQ(boss->GetRewardStatus(WBDonation), WorldBossMgr::RewardTaken);
    ASSERT_TRUE(until([this] { return boss->GetRewardStatus(WBDonation) == WorldBossMgr::RewardReady; }));
    held = before;
    boss->MyRequestWorldGainReward(WBDonation);
    EXPECT_TRUE(until([&] { return CItemMgr::Instance()->GetItemNumByID(item) == before + int(count); }));
    EXPECT_EQ(boss->GetRewardStatus(WBDonation), WorldBossMgr::RewardTaken);
}

TEST_F(WorldBossTest, the_reward_for_a_beaten_leader_can_still_be_taken) {
    Screens::show("WorldBossFrame");
    ASSERT_TRUE(until([this] { return boss->IsInit() && boss->IsSelfInit(); }));
    MSG_RESP_WORLDBOSS_INFO over{};
    over.secondsToOpen = 3600;
    over.leaderIsOpen = over.leader = over.completed[WBLeader] = 1;
    receive(over);
    MSG_RESP_WORLDBOSS_SELF self{};
    self.rank[WBLeader] = 1;
    receive(self);
    tap(WorldBossFrame::Instance(), "BossCanvas.CanvasBossActivity4");
    frame(3);
    ASSERT_TRUE(WorldBossActivityLeaderFrame::Instance()->IsShow());
    EXPECT_EQ(boss->GetRewardStatus(WBLeader), WorldBossMgr::RewardReady);
}

TEST_F(WorldBossTest, a_players_name_of_digits_is_not_drawn_as_an_amount) {
    Screens::show("WorldBossFrame");
    ASSERT_TRUE(until([this] { return boss->IsInit(); }));
    MSG_RESP_WORLDBOSS_INFO info = boss->info();
    setText(info.best[WBTrick], "12345");
    setText(info.best[WBLegion], "12 345");
    receive(info);
    const auto width = [](const char* canvas) {
        return control<D_Label>(WorldBossFrame::Instance(), std::string("BossCanvas.") + canvas + ".Label")
            ->getFontContentSize()
            .width;
    };
    EXPECT_LT(width("CanvasBossActivity1"), width("CanvasBossActivity2"));
}

TEST_F(WorldBossTest, percentages_are_rounded_down_and_large_numbers_grouped) {
    MSG_RESP_WORLDBOSS_INFO almost{};
    almost.rate[WBLegion] = 99.999f;
    receive(almost);
    EXPECT_NE(boss->GetActivityCompleteRateDes(WBLegion).find("99.99%"), std::string::npos);
    EXPECT_NE(boss->GetActivityCompleteRateDes(WBTrick).find("0.00%"), std::string::npos);
    EXPECT_EQ(WorldBossMgr::FormatThousandsSeparator(9999), "9999");
    EXPECT_EQ(WorldBossMgr::FormatThousandsSeparator(10'000), "10 000");
    EXPECT_EQ(WorldBossMgr::FormatThousandsSeparator(-5), "0");
}

TEST_F(WorldBossTest, in_the_evening_the_legion_is_over_and_its_leader_can_be_attacked) {
    setTime(Evening, Tomorrow);
    meet();
    EXPECT_TRUE(boss->isOpen() && boss->info().leaderIsOpen);
    EXPECT_TRUE(boss->isCompleted(WBLegion) && !boss->isCompleted(WBLeader));
}

// --- Tricks

TEST_F(WorldBossTest, three_games_follow_each_other_and_taps_skip_animations) {
    meet();
    auto* games = WorldBossTrickFrame::Instance();
    const auto title = [&] {
        return dynamic_cast<D_Label*>(games->layout()->GetControl("TitleCanvas.Label"))->GetText();
    };
    const auto skip = [&] { tap(games, "NextCanvas"); };
    boss->MyRequestChallengeTrick();
    boss->MyRequestChallengeTrick();  // only one request at a time
    ASSERT_TRUE(until([&] { return games->IsShow(); }));
    EXPECT_EQ(server.count(Requests::BeginTricks), 1);
    for (const char* number : {"1/3", "2/3", "3/3"}) {
        SCOPED_TRACE(number);
        EXPECT_EQ(title(), number);
        const int asked = server.count(Requests::AskForTrick);
        tap(games, "EntranceCanvas.EnterCanvas");
        ASSERT_TRUE(until([&] { return title() != number; }));
        EXPECT_EQ(server.count(Requests::AskForTrick), asked + 1);
        skip();  // skips the announcement and the dealing of cards
        skip();
        Stage::Instance()->keyBackClicked();
        EXPECT_TRUE(games->IsShow() && AlertFrame::Instance()->IsShow());
        AlertFrame::Instance()->Close();
        const int answered = server.count(Requests::FinishTrick);
        const uint32_t before = boss->self().score;
        for (const char* choice :
             {"LuckCardCanvas.Card2Canvas", "PaidChanceCanvas.SubMitCanvas", "HeroMemoryCanvas.Skill1Canvas",
              "HeroMemoryCanvas.SubMitCanvas", "TrickQuestionCanvas.RightCanvas"})
            if (games->layout()->GetControl(choice)->IsVisibleEx()) tap(games, choice);
        ASSERT_TRUE(until([&] { return server.count(Requests::FinishTrick) == answered + 1; }));
        frame(20);
        EXPECT_GE(boss->self().score, before);
        skip();
        if (title().find('/') == std::string::npos && games->IsShow())
            skip();  // the first tap has only skipped the end of the game
    }
    EXPECT_FALSE(games->IsShow());
    EXPECT_TRUE(Screens::isShown("WorldBossActivityTrickFrame"));
}

TEST_F(WorldBossTest, games_that_begin_during_a_battle_open_after_it) {
    meet();
    auto* games = WorldBossTrickFrame::Instance();
    MSG_RESP_WORLDBOSS_CHALLENGETRICK run{};
    run.games = 3;
    server.answer(Requests::BeginTricks, [](const auto&) {});
    BattleFrame* raid = BattleFrame::Instance();
    for (const bool arrives : {true, false}) {
        SCOPED_TRACE(arrives);
        boss->MyRequestChallengeTrick();
        if (!arrives) server.answer(Requests::RaidTown, [](const auto&) {});
        player->AttackPlayer(sample::FirstSimulated);
        ASSERT_TRUE(
            until([=, this] { return !arrives || (game->GetState() == StateRaid && raid->IsShow()); }));
        receive(run);
        EXPECT_FALSE(games->IsShow());
        constexpr float longerThanLocks = 16;
        arrives ? tap(raid, "CanvasCenter.BtnEndBattle") : RequestLock::advance(longerThanLocks);
        EXPECT_TRUE(until([=] { return games->IsShow(); }));
        Screens::closeAll();
        Screens::show("GameFrame");
    }
}

TEST_F(WorldBossTest, a_game_whose_request_is_lost_can_be_left) {
    meet();
    server.answer(Requests::AskForTrick, [](const auto&) {});
    auto* games = WorldBossTrickFrame::Instance();
    boss->MyRequestChallengeTrick();
    ASSERT_TRUE(until([&] { return games->IsShow(); }));
    tap(games, "EntranceCanvas.EnterCanvas");
    frame(5);
    tap(games, "HomeCanvas");
    pressOk();
    EXPECT_FALSE(games->IsShow());
}

TEST_F(WorldBossTest, the_card_that_the_player_chose_shows_his_prize) {
    const TrickGame::Values dealt{10, 20, 20, 60, 100, 200};
    for (size_t chosen = 0; chosen < dealt.size(); ++chosen) {
        TrickGame::Values shown = revealedCards(dealt, 20, chosen);
        EXPECT_EQ(shown[chosen], 20u);
        std::sort(shown.begin(), shown.end());
        EXPECT_EQ(shown, dealt);  // no value is lost
    }
    EXPECT_EQ(revealedCards(dealt, 35, 4)[4], 35u);
}

// --- The legion

struct LegionTest : WorldBossTest {
    LegionTest() {
        UserLocalData::Instance()->ClearData();
        meet();
        game->SetGameState(StateWorldBossMap);
    }
    ~LegionTest() override {
        if (game->GetState() != StateMainCity) game->SetGameState(StateMainCity);
    }
    Building* find(HouseKind kind) {
        for (auto [id, building] : town->GetBuildingList())
            if (building->isA(kind)) return building;
        return nullptr;
    }

    WorldBossOnePlayer* town = GetWorldBossOnePlayer();
};

TEST_F(LegionTest, each_plan_keeps_its_buildings_and_their_guards) {
    Building* porch = find(HouseKind::HeroPorch);
    ASSERT_TRUE(porch && porch->GetNode());
    const int guards = int(town->GetBattleHeros().size()), all = town->laid();
    EXPECT_GT(guards, 0);
    EXPECT_EQ(town->store().count(), 0);
    town->RemoveBuilding(porch);
    EXPECT_EQ(int(town->GetBattleHeros().size()), guards - 1);
    tap(WorldBossOneBattleFrame::Instance(), "EditCanvas.TopCanvas.PreImg");
    EXPECT_EQ(town->layoutIndex(), 2);
    EXPECT_EQ(town->laid(), all);  // a new plan starts with the buildings as at home
    tap(WorldBossOneBattleFrame::Instance(), "EditCanvas.TopCanvas.NextImg");
    EXPECT_EQ(town->layoutIndex(), 0);
    EXPECT_EQ(town->laid(), all - 1);
    EXPECT_EQ(int(town->GetBattleHeros().size()), guards - 1);

    // A building that doesn't fit stays in the box. On free ground it is placed together with its guard.
    town->choose(town->store().groups().front().key());
    const Building* other =
        find(HouseKind::HeroPorch) == porch ? find(HouseKind::SlingerTower) : find(HouseKind::HeroPorch);
    const int column = porch->GetX(), row = porch->GetY();
    town->placeChosen(other->GetX(), other->GetY());
    EXPECT_EQ(town->store().count(), 1);
    town->placeChosen(column, row);
    EXPECT_EQ(town->store().count(), 0);
    EXPECT_EQ(int(town->GetBattleHeros().size()), guards);
}

TEST_F(LegionTest, a_porch_without_a_guard_has_a_mark) {
    Building* porch = nullptr;
    for (auto [id, building] : town->GetBuildingList())
        if (building->isA(HouseKind::HeroPorch) && building->GetStored() > 0) porch = building;
    ASSERT_TRUE(porch && porch->GetNode());
    const auto says = [&] {
        const engine::Node* mark = NodeTips::find(porch->GetNode(), Tip::Mark);
        return mark && mark->isVisible();
    };
    const Hero* guard = town->heroOn(*porch);
    EXPECT_FALSE(says());
    town->station(*porch, nullptr);
    EXPECT_TRUE(says());
    town->station(*porch, guard);
    EXPECT_FALSE(says());
}

TEST_F(LegionTest, a_deleted_hero_cannot_guard_a_tower) {
    Building* tower = find(HouseKind::BoltTower)   ? find(HouseKind::BoltTower)
                      : find(HouseKind::SoupTower) ? find(HouseKind::SoupTower)
                                                   : find(HouseKind::ChimeTower);
    ASSERT_TRUE(tower);
    std::vector<uint8_t> free;
    for (auto [id, hero] : town->GetHeroList())
        if (!hero->site && !hero->totem && free.size() < 2) free.push_back(uint8_t(id));
    ASSERT_EQ(free.size(), 2u);
    town->setCrew(*tower, {free[0], 250, free[1]});
    EXPECT_EQ(town->GeBuildingBindHero(tower->GetID()).count, 2);
    EXPECT_EQ(town->GetHeroById(free[1])->tower, tower->GetID());
}

TEST_F(LegionTest, a_town_is_sent_in_parts_and_its_battle_ends_with_a_report) {
    const int sent = server.count(Requests::SendBossTown);
    RequestWorldBossBuildingPosInfo(std::vector<WBBuildingPosInfo>(450));
    ASSERT_TRUE(until([&] { return server.count(Requests::SendBossTown) == sent + 3; }));
    const int counts[] = {200, 200, 50};
    for (int part = 0; part < 3; ++part) {
        MSG_REQUEST_WORLDBOSS_BUILDINGPOSINFO m{};
        const std::string& bytes = server.requests[server.requests.size() - size_t(3 - part)].bytes;
        std::memcpy(&m, bytes.data(), std::min(bytes.size(), sizeof m));
        EXPECT_EQ(m.part, part + 1);
        EXPECT_EQ(m.parts, 3);
        EXPECT_EQ(m.count, counts[part]);
    }

    server.requests.clear();
    tap(WorldBossOneBattleFrame::Instance(), "EditCanvas.BtnAttr");
    ASSERT_TRUE(until([this] { return game->GetState() == StateWorldBossBattle; }));
    const std::vector<uint16_t> expected = {Requests::SendBossTown, Requests::SeatBossHeroes,
                                            Requests::ChooseHeroes, Requests::FightBossLegion};
    std::vector<uint16_t> order;
    for (const auto& request : server.requests)
        if (std::ranges::count(expected, request.id)) order.push_back(request.id);
    EXPECT_EQ(order, expected);
    for (int second = 0; second < 14; ++second) frame(30);  // until the first attackers have entered
    tap(WorldBossOneBattleFrame::Instance(), "BattleCanvas.BtnBattleEnd");
    ASSERT_TRUE(until([] { return Screens::isShown("WorldBossBattleReportFrame"); }));
    EXPECT_EQ(server.count(Requests::HitBossLegion), 1);
    EXPECT_FALSE(Screens::isShown("WorldBossOneBattleFrame"));
    tap(WorldBossBattleReportFrame::Instance(), "ExitBtn");
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_TRUE(Screens::isShown("WorldBossActivityOneFrame"));
}

// The boss takes the damage of the server's own simulation, which must have the same result as the game.
TEST_F(LegionTest, game_and_server_compute_the_same_fight) {
    sample::Account& me = server.account();
    tap(WorldBossOneBattleFrame::Instance(), "EditCanvas.BtnAttr");
    ASSERT_TRUE(until([this] { return game->GetState() == StateWorldBossBattle; }));
    const std::shared_ptr<sample::ServerBattle> simulation = me.get<sample::Raid>().simulation;
    ASSERT_TRUE(simulation);
    const auto isOver = [] { return Screens::isShown("WorldBossBattleReportFrame"); };
    for (int i = 0; i < 40 && !isOver(); ++i) until(isOver);  // the fight takes longer than one `until`
    ASSERT_TRUE(isOver());
    EXPECT_TRUE(simulation->checksumsMatch());
    const auto seen = lastRequest<MSG_REQUEST_WORLDBOSS_LEGIONATTACKHP>();
    EXPECT_GT(seen.damage, 0);
    EXPECT_EQ(me.get<sample::BossShare>().lastLegion, seen.damage);
}

TEST_F(LegionTest, a_battle_whose_result_is_lost_can_be_left) {
    for (uint16_t finish : {Requests::FinishBattle, Requests::HitBossLegion})
        server.answer(finish, [](const auto&) {});
    auto* screen = WorldBossOneBattleFrame::Instance();
    tap(screen, "EditCanvas.BtnAttr");
    ASSERT_TRUE(until([this] { return game->GetState() == StateWorldBossBattle; }));
    tap(screen, "BattleCanvas.BtnBattleEnd");
    constexpr int aboutSevenSeconds = 200;  // after five seconds without a result the player can leave
    frame(aboutSevenSeconds);
    EXPECT_EQ(game->GetState(), StateWorldBossBattle);
    tap(screen, "BattleCanvas.BtnBattleEnd");
    EXPECT_EQ(game->GetState(), StateMainCity);
}

}  // namespace
