// The world boss: requests for his state, donations, rewards, and battles against the leader of his legion.
#include "tests/Logic/WorldBossTest.h"

#include <algorithm>

#include "Classes/Battle/kernel/SceneBattleProcessor.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Object/HeroSpec.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/UI/WorldBoss/WorldBossActivityDonateFrame.h"
#include "Classes/UI/WorldBoss/WorldBossActivityLeaderFrame.h"
#include "Classes/UI/WorldBoss/WorldBossBattleReportFrame.h"
#include "Classes/UI/WorldBoss/WorldBossFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "server/Bag.h"

namespace {

// --- The event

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

TEST_F(WorldBossTest, a_tap_beside_the_ways_to_the_boss_does_not_reach_the_town_behind_them) {
    const D_Control* bag = GameFrame::Instance()->layout()->GetControl("AttackCanvas.BagHouseBtnCanvas");
    for (const bool isCovered : {true, false}) {
        if (isCovered) Screens::show("WorldBossFrame");
        frame(20);
        tap(middleOf(bag));
        EXPECT_EQ(Screens::isShown("BagFrame"), !isCovered);
        Screens::close("WorldBossFrame");
    }
}

TEST_F(WorldBossTest, the_legions_leader_can_be_fought_in_the_evening) {
    meet();
    meetEachHourUntilEvening();
    for (int activity : {WBLegion, WBTrick, WBDonation}) EXPECT_TRUE(boss->isCompleted(activity)) << activity;
    EXPECT_FALSE(boss->isCompleted(WBLeader));
}

TEST_F(WorldBossTest, a_player_who_comes_only_in_the_evening_meets_the_leader) {
    setTime(Evening, Tomorrow);
    meet();
    EXPECT_TRUE(boss->isOpen() && boss->info().leaderIsOpen);
    EXPECT_TRUE(boss->isCompleted(WBLegion) && !boss->isCompleted(WBLeader));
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

TEST_F(WorldBossTest, a_players_name_of_digits_is_not_drawn_as_an_amount) {
    Screens::show("WorldBossFrame");
    ASSERT_TRUE(until([this] { return boss->IsInit(); }));
    MSG_RESP_WORLDBOSS_INFO info = boss->info();
    setText(info.best[WBTrick], "12345");
    setText(info.best[WBLegion], "12 345");
    receive(info);
    const auto width = [](const char* entrance) {
        const std::string label = std::string("BossCanvas.") + entrance + ".Label";
        return control<D_Label>(WorldBossFrame::Instance(), label)->getFontContentSize().width;
    };
    constexpr const char *tricks = "CanvasBossActivity1", *legion = "CanvasBossActivity2";
    EXPECT_LT(width(tricks), width(legion));  // an amount would be wider, since it is drawn with a space
}

// --- The battle against the leader

TEST_F(WorldBossTest, a_fight_with_the_leader_without_units_ends_with_a_report) {
    meet();
    MSG_RESP_WORLDBOSS_LEGIONSTART start{};
    start.kind = LegionLeader;
    ASSERT_TRUE(
        Battles::setOut({.type = BattleLegionLeader, .enemy = DungePlayer::Instance(), .backSeconds = {}}));
    Hero* leader = HeroSpec{.kind = SoupGrumble, .id = 0, .level = 5}.make();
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

    // If the same result arrives again when the player is in another battle, it opens no report there.
    player->AttackPlayer(sample::FirstSimulated);
    ASSERT_TRUE(until([this] { return game->GetState() == StateRaid && BattleFrame::Instance()->IsShow(); }));
    frame(2);
    receive(result);
    EXPECT_FALSE(report->IsShow());
    EXPECT_EQ(BattleFrame::Instance()->GetStatus(), BattlePrepares);
    game->SetGameState(StateMainCity);
}

TEST_F(WorldBossTest, the_fight_begins_although_the_connection_was_lost_when_it_was_requested) {
    setTime(Evening, Tomorrow);
    meet();
    server.hangUp();
    ASSERT_TRUE(until([] { return g_GameSrvConnetState == LinkLost; }));
    boss->DoRequestWorldBossLegionStart();
    EXPECT_TRUE(until([this] { return game->GetState() == StateWorldBossLegion; }));
}

TEST_F(WorldBossTest, the_damage_in_the_report_is_saved_as_the_players_best) {
    setTime(Evening, Tomorrow);
    meet();
    // The player chooses a strong hero, and a second one of the same family.
    const auto isStrong = [](const auto& entry) { return entry.second->GetLvl() >= 100; };
    const auto& heroes = player->GetHeroList();
    const auto strong = std::ranges::find_if(heroes, isStrong);
    ASSERT_NE(strong, heroes.end());
    constexpr uint8_t twin = 90;
    player->SetHeroListData({.kind = strong->second->GetBaseID(), .id = twin});
    UserLocalData::Instance()->heroes(LocalWorldBoss) = {int32_t(strong->first), twin};
    Screens::show("WorldBossActivityLeaderFrame");
    auto* leader = WorldBossActivityLeaderFrame::Instance();
    tap(leader, "CanvasPage_Main.InfoRight.SelectHero");
    tap(leader, "CanvasPage_Hero.CanvasStart");
    EXPECT_TRUE(leader->IsShow()) << "the town flashes before the loading screen covers it";
    ASSERT_TRUE(until([&] { return game->GetState() == StateWorldBossLegion; }));
    EXPECT_FALSE(leader->IsShow());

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
    const std::string shown = control<D_Label>(report, "CanvasCenter.LabelContent")->GetText();
    boss->Clear();
    meet();
    EXPECT_GT(boss->self().leaderKills, 0);
    EXPECT_EQ(shown, WorldBossMgr::FormatThousandsSeparator(boss->self().leaderDamage));
}

// The story covers the button that leads to the battle.
TEST_F(WorldBossTest, a_tap_beside_the_leaders_story_closes_it) {
    setTime(Evening, Tomorrow);
    meet();
    Screens::show("WorldBossActivityLeaderFrame");
    auto* leader = WorldBossActivityLeaderFrame::Instance();
    const std::string story = "CanvasPage_Main.BossInfoCanvas",
                      about = "CanvasPage_Main.InfoRight.CanvasTop.";
    tap(leader, about + "InfoImg");
    EXPECT_TRUE(isShown(leader, story));
    tap(leader, about + "BossImg");
    EXPECT_TRUE(isHidden(leader, story));
}

// --- Donations and rewards

TEST_F(WorldBossTest, a_held_button_raises_a_donation_faster_but_not_beyond_the_limit) {
    meet();
    Screens::show("WorldBossActivityDonateFrame");
    auto* screen = WorldBossActivityDonateFrame::Instance();
    const auto chosen = [screen] {
        std::string text = control<D_Label>(screen, "InfoCanvas.haveNum")->GetText();
        std::erase(text, ' ');
        return std::stoi(text);
    };
    constexpr int coins = 400'000;  // the player may give more than this
    player->SetMoney(coins);
    screen->Refresh();
    const int step = chosen();
    // Holds the button until the amount has changed `changes` times. Returns by how much it has grown.
    const auto hold = [&](int changes) {
        const engine::Point more = middleOf(screen->layout()->GetControl("InfoCanvas.plusBtn"));
        const int before = chosen();
        down(more);
        for (int n = 0, last = before; n < changes && until([&] { return chosen() != last; }); ++n)
            last = chosen();
        const int held = chosen();
        up(more);
        return held - before;
    };
    // Each change is five times as large as the one before.
    EXPECT_EQ(hold(1), 5 * step);
    EXPECT_EQ(hold(2), (5 + 25) * step);
    hold(3);
    EXPECT_EQ(chosen(), coins);
    tap(screen, "SelectCanvas.BtnRight");
    EXPECT_EQ(textOf(screen, "SelectCanvas.NumLabel"),
              WorldBossMgr::FormatThousandsSeparator(player->GetCrystal()));
}

TEST_F(WorldBossTest, only_players_who_took_part_can_take_a_reward_and_only_once) {
    MSG_RESP_WORLDBOSS_INFO over{};
    over.isOpen = 1;
    over.completed[WBTrick] = 1;
    constexpr int untilReward = 5;
    over.rewardSeconds[WBTrick] = untilReward;
    receive(over);
    EXPECT_EQ(boss->GetRewardStatus(WBLegion), WorldBossMgr::RewardRuns);
    EXPECT_EQ(boss->GetRewardStatus(WBTrick), WorldBossMgr::RewardStillCounted);
    boss->Update(untilReward);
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
    meetEachHourUntilEvening();
    const auto [prize, count] = WorldBossMgr::GetReward(WBDonation, boss->rewardValue(WBDonation)).at(0);
    const auto item = uint16_t(prize);
    uint16_t& held = server.account().get<sample::Bag>().counts[item];
    const uint16_t before = held;
    held = itemTables().GetItemDBInfo(item)->StackNum;  // a full stack, so that no more fits into the bag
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

}  // namespace
