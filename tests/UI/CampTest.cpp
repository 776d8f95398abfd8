// The Folk paths (camp dungeon): battles on their floors and against the boss, and the rankings of both.
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Battle/kernel/Region.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Camp/CampTeams.h"
#include "Classes/Logic/Camp/Player_Camp.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/NetCenter/RanksMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Camp/CampBattleFrame.h"
#include "Classes/UI/Camp/CampBattleReportFrame.h"
#include "Classes/UI/Camp/CampBossFrame.h"
#include "Classes/UI/Camp/CampDungeonFrame.h"
#include "Classes/UI/Camp/CampPopFrame.h"
#include "Classes/UI/Camp/CampRankFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_EditBox.h"
#include "Classes/Widgets/D_ListBox.h"
#include "server/Raid.h"
#include "server/ServerBattle.h"
#include "tests/support/GameTest.h"
#include "tests/support/Requests.h"

namespace {

struct CampTest : GameTest {
    CampTest() {
        enterMainCity();
        HeroIds heroes;
        for (const auto& [id, hero] : player->GetHeroList())
            if (hero->GetHeroInfo() && !hero->GetHeroInfo()->UnFight) heroes.push_back(int32_t(id));
        UserLocalData::Instance()->heroGroups(LocalCampDungeon) = {heroes, {}, {}};
        // For an hour, heroes of race 1 can fight against the boss of race 2.
        season.seconds = 3'600;
        season.race = 1;  // from 0
        season.boss = SoupGrumble;
        season.attempts = 2;
        season.levels = 3;
        season.heroBonus = season.raceBonus = 120;
        receive(season);
        HeroIds team;
        for (int32_t id : heroes)
            if (CampTeams::mayFaceBoss(*player->GetHeroById(uint32_t(id)))) team.push_back(id);
        UserLocalData::Instance()->heroes(LocalCampBoss) = team;
    }
    // Sends the next hero to a free cell near the edge of the map.
    void place() {
        constexpr int cells = 80, row = cells - 2;
        for (int column = 4; column < cells; column += 2) {
            const engine::Point at = SceneManager::GetInstance()->GetCurMap()->grid().GetMapPositionByCell(
                MainArea, column, row, CellPoint::Centre);
            float x = at.x, y = at.y;
            if (battle->SendSoldier(x, y) >= 0) return;
        }
        FAIL() << "nowhere to land";
    }
    // Begins the battle on the player's floor.
    void descend() {
        auto* paths = CampDungeonFrame::Instance();
        paths->Show();
        tap(paths, "AttackBtn");
        EXPECT_TRUE(paths->IsShow()) << townFlashes;
        ASSERT_TRUE(until([this] { return game->GetState() == StateCampDungeon && battle->IsShow(); }));
        EXPECT_FALSE(paths->IsShow());
        frame(2);
    }
    void goToBoss() {
        boss->Show();
        tap(boss, "InfoCanvs.BottomCanvs.Challenge");
        EXPECT_TRUE(boss->IsShow()) << townFlashes;
        ASSERT_TRUE(until([this] { return server.count(Requests::FaceCampBoss) == 1; }));
        frame(10);
        if (game->GetState() == StateCampBoss) return;
        // On Sundays the servers refuse the boss, so that the test sends an answer itself.
        CampTeams::setOutToBoss();
        MSG_RESP_CAMP_BOSS_BATTLE m{};
        m.level = 5;
        m.skillLevel = 1;
        m.boss = SoupGrumble;
        m.x = m.y = 40;
        m.repress = m.repressed = 100;
        m.hp = 70'000;
        m.maxHP = 90'000;
        receive(m);
        ASSERT_TRUE(until([this] { return game->GetState() == StateCampBoss && battle->IsShow(); }));
        frame(2);
    }
    // The boss in the battle.
    static CBaseSoldier* foe() {
        const auto& heroes = SceneBattleProcessor::Instance()->policy.side(CampDefender).heroes;
        return heroes.size() == 1 ? *heroes.begin() : nullptr;
    }
    void tapEnd() { tap(battle, "CanvasCenter.BtnEndBattle"); }
    // Ends the battle, and waits until the server has got the request for its result.
    void endBattle() {
        tapEnd();
        ASSERT_TRUE(until([this] { return server.count(Requests::FinishBattle) == 1; }));
    }

    static constexpr const char* townFlashes = "the town flashes before the loading screen covers it";
    MSG_RESP_CAMP_BOSS_SEASON_INFO season{};
    CampBattleFrame* battle = CampBattleFrame::Instance();
    CampBattleReportFrame* report = CampBattleReportFrame::Instance();
    CampBossFrame* boss = CampBossFrame::Instance();
};

// The reward of a stage depends on the damage that the servers have computed.
TEST_F(CampTest, game_and_server_compute_the_same_fight) {
    RequestProtectorActivate(1);
    descend();
    const sample::Raid& raid = server.account().get<sample::Raid>();
    const std::shared_ptr<sample::ServerBattle> again = raid.simulation;
    ASSERT_TRUE(again);
    for (size_t left = player->battleSet.heroes.size(); left > 0; --left) {
        place();
        frame(40);
    }
    ASSERT_TRUE(until([this] { return report->IsShow(); }));
    EXPECT_TRUE(again->checksumsMatch());
    EXPECT_GT(battle->damage(), 0);
    EXPECT_EQ(raid.percent, battle->damage());
}

TEST_F(CampTest, the_report_of_a_won_stage_shows_its_reward_and_leads_to_the_dungeon_screen) {
    const int floor = playerCamp->progress();
    descend();
    EXPECT_EQ(server.last<MSG_REQUEST_VALUE>(Requests::ClimbCamp).value, floor);
    EXPECT_EQ(server.last<MSG_REQUEST_VALUE>(Requests::ChooseHeroes).value, StateCampDungeon);
    EXPECT_TRUE(isShown(battle, "CanvasCampDungeon.Reward_1"));
    EXPECT_EQ(battle->GetStatus(), BattlePrepares);
    place();
    EXPECT_EQ(battle->GetStatus(), BattleRuns);
    EXPECT_TRUE(until([this] { return server.count(Requests::SendHero) == 1; }));

    MSG_RESP_FINISHBATTLE result{};
    result.result = 100;
    result.campRewardCount = 1;
    result.campRewards[0] = {.kind = CostHonor, .amount = 20};
    receive(result);
    EXPECT_FALSE(battle->IsShow());
    EXPECT_TRUE(isShown(report, "CanvasWin.Gifts.Reward_1"));
    EXPECT_TRUE(isHidden(report, "CanvasWin.Gifts.Reward_2"));
    tap(report, "ExitBtn");
    ASSERT_TRUE(until([this] { return game->GetState() == StateMainCity; }));
    EXPECT_TRUE(until([] { return CampDungeonFrame::Instance()->IsShow(); }));
}

TEST_F(CampTest, rewards_can_only_be_taken_if_there_is_room_for_them) {
    const CampGift gift{.kind = CostMoney, .amount = 1'000};
    playerCamp->SetDailyReward(1, &gift);
    player->SetMoney(player->GetMaxMoney() - 1'000);
    EXPECT_TRUE(playerCamp->CheckGainDailyRewardValid(Player_Camp::NoCard));
    player->SetMoney(player->GetMaxMoney());
    EXPECT_FALSE(playerCamp->CheckGainDailyRewardValid(Player_Camp::NoCard));
    // Clearing a floor for the first time brings ribbons. Since the player can't hold more, the battle
    // doesn't start.
    player->SetHonorPoint(int(GetPlayerRes(Resource::Ribbons).cap));
    playerCamp->AttackCampDungeon(playerCamp->GetAttackCampDungeonId());
    frame(10);
    EXPECT_EQ(server.count(Requests::ClimbCamp), 0);
}

TEST_F(CampTest, the_back_key_closes_one_screen_at_a_time) {
    Screens::show("CampDungeonFrame");
    Screens::show("CampDungeonTeamFrame");
    for (const char* open : {"CampDungeonTeamFrame", "CampDungeonFrame"}) {
        SCOPED_TRACE(open);
        ASSERT_TRUE(Screens::isShown(open));
        Stage::Instance()->keyBackClicked();
        EXPECT_FALSE(Screens::isShown(open));
        EXPECT_FALSE(Screens::isShown("ExitFrame"));
        frame(10);
    }
}

TEST_F(CampTest, leaving_before_a_hero_was_placed_shows_no_report) {
    descend();
    tapEnd();
    EXPECT_TRUE(until([this] { return game->GetState() == StateMainCity; }));
    EXPECT_FALSE(report->IsShow());
    EXPECT_TRUE(CampDungeonFrame::Instance()->IsShow());
    EXPECT_FALSE(player->GetBattleRequest());
}

TEST_F(CampTest, a_player_can_leave_if_the_result_never_arrives) {
    server.answer(Requests::FinishBattle, [](const auto&) {});
    descend();
    place();
    constexpr int aSecond = 30, untilResultIsLate = 16 * aSecond;  // frames
    tapEnd();
    frame(aSecond);
    EXPECT_NE(game->GetState(), StateMainCity);
    tapEnd();
    frame(untilResultIsLate);
    EXPECT_EQ(server.count(Requests::FinishBattle), 1);
    tapEnd();
    EXPECT_TRUE(until([this] { return game->GetState() == StateMainCity; }));
}

TEST_F(CampTest, the_damage_to_the_boss_is_sent_to_the_server) {
    goToBoss();
    EXPECT_TRUE(isShown(battle, "CanvasBosses.CanvasBoss_0"));
    place();
    const CBaseSoldier* unit = foe();
    ASSERT_TRUE(unit);
    ASSERT_TRUE(until([=] { return unit->hp < unit->maxHp; }));
    const int32_t left = unit->hp;
    endBattle();
    const auto told = server.last<MSG_REQUEST_ATTACKCAMPBOSSHP>();
    EXPECT_EQ(told.damage, DungePlayer::Instance()->GetBossMaxHP() - left);
    EXPECT_EQ(told.boss, 1);

    MSG_RESP_CAMP_BOSS_BATTLE_RESULT result{};
    result.result = result.Paid;
    result.count = 3;
    for (auto& gift : result.gifts) gift = {.kind = RewardItem, .id = TeamTicket, .amount = 1};
    receive(result);
    EXPECT_TRUE(isShown(report, "CanvasBossWin.Gifts.Reward_2"));
    tap(report, "ExitBtn");
    EXPECT_TRUE(until([this] { return boss->IsShow(); }));
}

TEST_F(CampTest, the_report_of_a_lost_boss_fight_shows_the_damage) {
    goToBoss();
    place();
    ASSERT_TRUE(foe());
    foe()->hp = DungePlayer::Instance()->GetBossMaxHP() / 2;
    endBattle();
    receive(MSG_RESP_CAMP_BOSS_BATTLE_RESULT());
    EXPECT_TRUE(isHidden(report, "CanvasBossWin"));
    EXPECT_EQ(textOf(report, "CanvasLost.LabelContent"), "You took 50% off him.");
    tap(report, "ExitBtn");
}

TEST_F(CampTest, the_boss_page_shows_attempts_and_after_the_season_the_podium) {
    Screens::show("CampBossFrame");
    EXPECT_TRUE(isShown(boss, "InfoCanvs"));
    EXPECT_EQ(textOf(boss, "InfoCanvs.BottomCanvs.Rank.Num"), "4000+");
    EXPECT_EQ(textOf(boss, "InfoCanvs.BottomCanvs.Challenge.times"), "2/2");

    // No free attempt is left. Of the five that can be bought for sparks, one was bought.
    MSG_RESP_CAMP_BOSS_SYN_INFO changes{.bought = 1};
    receive(changes);
    EXPECT_EQ(textOf(boss, "InfoCanvs.BottomCanvs.Challenge.times"), "4/5");
    EXPECT_TRUE(isShown(boss, "InfoCanvs.BottomCanvs.Challenge.plus"));

    season.state = Player_Camp::PodiumWithRanks;
    receive(season);
    EXPECT_TRUE(isShown(boss, "PodiumCanvs.RankImg"));
    EXPECT_TRUE(CampTeams::forBoss().empty());
}

TEST_F(CampTest, a_new_day_renews_attempts_only_while_the_boss_is_open) {
    for (auto [state, left] : {std::pair(Player_Camp::Open, 2), std::pair(Player_Camp::Podium, 0)}) {
        season.state = uint8_t(state);
        season.attempts = 0;
        receive(season);
        PlayerHub::daily();
        EXPECT_EQ(playerCamp->seasonInfo().attempts, left);
    }
}

TEST_F(CampTest, a_boss_buff_can_be_bought_and_returned) {
    Screens::show("CampBossFrame");
    auto* pop = CampPopFrame::Instance();
    tap(boss, "InfoCanvs.BottomCanvs.Buff");
    ASSERT_TRUE(pop->IsShow());
    tap(pop, "CanvasBuyBuff.ItemCanvas2");
    tap(pop, "CanvasBuyBuff.BtnBuy");
    payNow();
    constexpr uint32_t second = 19;  // the spell of the second buff
    ASSERT_TRUE(until([] { return playerCamp->seasonInfo().buff == second; }));
    frame(3);
    tap(boss, "InfoCanvs.BottomCanvs.Buff");
    tap(pop, "CanvasSoldBuff.BtnSold");
    EXPECT_TRUE(until([] { return playerCamp->seasonInfo().buff == 0; }));
}

struct CampRankTest : CampTest {
    CampRankTest() { ranks->Show(CampRankFrame::Dungeon); }
    // Receives the second of three pages, which has two entries. The player has rank 12.
    void receivePage(RankType type) {
        MSG_RESP_RANKINFO m{};
        m.type = type;
        m.page = 1;
        m.total = 25;
        m.count = 2;
        m.ownRank = 12;
        m.entries[0].user = 7;
        MSG_RESP_RANKINFO::Entry& own = m.entries[1];
        own.user = player->GetUserId();
        own.extra = 125'400;                      // milliseconds
        own.second = playerCamp->progress() - 1;  // the last floor that the player has cleared
        receive(m);
    }
    CampRankFrame* ranks = CampRankFrame::Instance();
};

TEST_F(CampRankTest, the_page_of_another_ranking_only_changes_the_players_rank) {
    receivePage(RankCampBoss);
    EXPECT_EQ(control<D_ListBox>(ranks, "CanvasDungeon.RankList")->Count(), 0);
    EXPECT_EQ(playerCamp->seasonInfo().rank, 12u);
}

TEST_F(CampRankTest, a_page_shows_its_entries_and_below_them_the_player) {
    receivePage(RankCampDungeon);
    auto* list = control<D_ListBox>(ranks, "CanvasDungeon.RankList");
    EXPECT_EQ(list->Count(), 2);
    EXPECT_FALSE(list->Data(1)->Find("ItemCanvs.ViewCanvs")->isVisible());
    EXPECT_EQ(textOf(ranks, "CanvasDungeon.SelfInfoCanvs.TimeNumLabel"), "02:05.4");
    EXPECT_TRUE(isShown(ranks, "CanvasDungeon.SelfInfoCanvs.ChallengeCanvs"));
    EXPECT_EQ(textOf(ranks, "CanvasDungeon.PageCanvs.PageLabel"), "2/3");
}

TEST_F(CampRankTest, in_place_of_a_page_that_is_too_high_the_last_one_is_requested) {
    receivePage(RankCampDungeon);
    control<D_EditBox>(ranks, "CanvasDungeon.PageCanvs.EditPage")->SetText("9");
    tap(ranks, "CanvasDungeon.PageCanvs.ImgPageSearch");
    tap(ranks, "CanvasDungeon.PageCanvs.FirstBtn");  // this tap is ignored until the page arrives
    ASSERT_TRUE(until([this] { return server.count(Requests::AskForRanks) == 2; }));
    EXPECT_EQ(server.last<MSG_REQUEST_RANKINFO>().page, 2);
}

TEST_F(CampTest, after_a_refused_daily_reward_the_game_requests_the_current_state) {
    const CampGift gift{.kind = CostHonor, .amount = 10};
    playerCamp->SetDailyReward(1, &gift);
    playerCamp->GainDailyReward(Player_Camp::NoCard);
    const auto asked = server.count(Requests::AskForCampSteps);
    receive(MSG_RESP_CAMP_DUNGEON_DAY_REWARD{.result = 1});
    EXPECT_TRUE(until([&] { return server.count(Requests::AskForCampSteps) == asked + 1; }));
}

}  // namespace
