// The uncharted map: how the player enters it, walks over a floor, and gets to the next one.
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/StaticDB_Uncharted.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/Uncharted/Player_Uncharted.h"
#include "Classes/Logic/Uncharted/UnchartedBattles.h"
#include "Classes/Logic/Uncharted/UnchartedPlayer.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Net/HeroGrowthRecords.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/NetCenter/PetsMessages.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "Classes/UI/Interlude/InterludeCloudFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "server/Bag.h"
#include "server/Heroes.h"
#include "server/Raid.h"
#include "server/ServerBattle.h"
#include "tests/support/GameTest.h"

namespace {

struct UnchartedTest : GameTest {
    UnchartedTest() {
        enterMainCity();
        lands->Clear();
        GetMainPlayer()->SetBattlePower(1'000'000);
    }
    ~UnchartedTest() override {
        game->SetGameState(StateMainCity);
        lands->Clear();
    }

    // Enters the map. If `status` isn't `Running`, the server then sends this status.
    void enter(uint8_t status = Player_Uncharted::Running) {
        EXPECT_TRUE(lands->GoToUncharted());
        EXPECT_TRUE(until([this] { return lands->IsActive(); }));
        if (status != Player_Uncharted::Running) {
            MSG_RESP_UNCHARTED_INFO m{};
            m.season = 1000;
            m.status = status;
            receive(m);
        }
        EXPECT_TRUE(until([this] { return !clouds->IsShow(); }));
    }
    int find(UnchartedField::Kind kind) const {
        for (int cell = 0; cell < PuzzleMapRegion::Cells; ++cell)
            if (const UnchartedField* field = moor->GetField(cell); field && field->kind() == kind)
                return cell;
        return -1;
    }
    void goTo(int cell) {
        moor->PickUpMapCell(cell);
        moor->MoveTo(cell);
        EXPECT_FALSE(moor->CanMsgExcute());
        EXPECT_TRUE(until([this] { return moor->CanMsgExcute(); }));
        EXPECT_EQ(moor->GetHeroCellID(), cell);
    }

    void rest() {
        sample::put(server.account(), TrailSnack, 5);
        playerItemUse->BatchUseItem(TrailSnack, 5);
        frame(10);
    }
    void goDown() {
        const int floor = lands->floor();
        rest();
        goTo(find(UnchartedField::Exit));
        lands->UnchartedRefresh(UnchartedDown);
        EXPECT_TRUE(until(
            [=, this] { return lands->floor() > floor && !clouds->IsShow() && moor->IsOperateable(); }));
    }

    // Battles can take longer than `until` waits.
    void waitForBattlesEnd() {
        for (int i = 0; i < 3 && !server.count(Requests::FinishBattle); ++i)
            until([this] { return server.count(Requests::FinishBattle) > 0; });
    }

    Player_Uncharted* lands = Player_Uncharted::Instance();
    UnchartedPlayer* moor = UnchartedPlayer::Instance();
    InterludeCloudFrame* clouds = InterludeCloudFrame::Instance();
};

TEST_F(UnchartedTest, the_loading_clouds_open_over_the_uncharted_map_or_the_town) {
    enter();
    EXPECT_EQ(game->GetState(), StateUnchartedMap);
    EXPECT_TRUE(moor->IsOperateable());
    EXPECT_GE(find(UnchartedField::Monster), 0);
    EXPECT_GE(find(UnchartedField::Boss), 0);
    EXPECT_GE(find(UnchartedField::Exit), 0);
    moor->ReturnHome();
    EXPECT_EQ(moor->GetLoaderState(), UnchartedPlayer::Idle);

    constexpr uint8_t unknownStatus = 4;
    enter(unknownStatus);
    EXPECT_EQ(game->GetState(), StateMainCity);
}

TEST_F(UnchartedTest, the_loading_clouds_open_again_if_an_answer_is_lost) {
    auto& link = server.links[player->GetUserId()];
    link.pausedUntil = 1e18;
    EXPECT_TRUE(lands->GoToUncharted());
    frame(60);
    EXPECT_TRUE(clouds->IsShow());
    RequestLock::releaseAll();  // as a resumed connection does
    EXPECT_TRUE(until([this] { return !clouds->IsShow(); }));
    EXPECT_EQ(game->GetState(), StateMainCity);
    link.pausedUntil = 0;
}

TEST_F(UnchartedTest, between_seasons_the_uncharted_map_is_empty) {
    enter(Player_Uncharted::Ranking);
    EXPECT_FALSE(lands->IsActive());
    EXPECT_TRUE(lands->IsRankActive());
    EXPECT_LT(find(UnchartedField::Monster), 0);
    EXPECT_LT(find(UnchartedField::Boss), 0);
    lands->Update(2000);
    EXPECT_EQ(game->GetState(), StateMainCity);
}

TEST_F(UnchartedTest, a_chosen_path_is_kept_while_the_lineup_is_changed) {
    enter();
    auto* display = Screens::get("UNC_MainFrame");
    const auto offersWay = [=] { return isShown(display, "ButtomCanvas.MoveBtn"); };
    EXPECT_FALSE(offersWay());
    moor->PickUpMapCell(find(UnchartedField::Monster));
    EXPECT_TRUE(until(offersWay));

    auto* editor = Screens::get("HeroTeamFrame");
    tap(display, "TeamCanvas");
    ASSERT_TRUE(editor->IsShow());
    EXPECT_FALSE(offersWay());
    tap(editor, "BtnCanvas.BtnReset");
    tap(editor, "ListBoxHero.0.ItemCanvas");
    tap(editor, "HeroTeamListCanvas.HeroTeamListSubCanvas.HeroTeamCanvas_1.CellCanvas.Cell4.TouchArea");
    tap(editor, "BtnCanvas.BtnSave");
    tap(editor, "BtnClose");
    EXPECT_FALSE(editor->IsShow());
    frame(30);
    EXPECT_TRUE(offersWay());
}

TEST_F(UnchartedTest, beaten_monsters_disappear_from_their_field_and_their_window) {
    enter();
    const int camp = find(UnchartedField::Monster), before = moor->GetSp();
    goTo(camp);
    EXPECT_LT(moor->GetSp(), before);
    EXPECT_TRUE(Screens::isShown("UNC_MonsterFrame"));
    EXPECT_TRUE(until([this] { return lands->GetMonsterLineUp().has_value(); }));

    MSG_RESP_UNCHARTED_SYNC_MAPINFO beaten{};
    beaten.kind = beaten.Changed;
    beaten.floor = 1;
    beaten.sp = 7;
    beaten.map = lands->info().map;
    beaten.map.monsterCount = 0;
    receive(beaten);
    EXPECT_EQ(moor->GetField(camp)->kind(), UnchartedField::Plain);
    EXPECT_EQ(moor->GetSp(), 7);
    EXPECT_FALSE(Screens::isShown("UNC_MonsterFrame"));
}

// In this battle the player gives no orders after the start: he can only watch or give up. So the server
// simulates it in advance, to know which monsters can die.
TEST_F(UnchartedTest, battles_on_the_uncharted_map_end_alike_in_game_and_server) {
    sample::Account& me = server.account();
    constexpr int snail = 40001, itsHero = 2;
    RequestPetPossessionHero(snail, itsHero);
    RequestProtectorActivate(1);
    ASSERT_TRUE(until([=, this] { return player->GetHeroById(itsHero)->companion; }));
    CHeroTeamMgr* teams = CHeroTeamMgr::Instance();
    enter();
    int victories = 0, defeats = 0;
    const auto fight = [&](const HeroLineup& lineup) {
        teams->UpdateTeam(TeamUncharted, {lineup}, false);
        teams->SetUNCHomeTeamActive(1);
        teams->RequestUNCSaveLineup(CHeroTeamMgr::unchartedRequest(lineup), LineupSavedSilently);
        rest();
        const int camp = find(UnchartedField::Monster);
        if (moor->GetHeroCellID() != camp) goTo(camp);
        ASSERT_TRUE(until([this] { return lands->GetMonsterLineUp().has_value(); }));
        server.requests.clear();
        UnchartedBattles::AttackUnchartedMonster(camp);
        ASSERT_TRUE(until([this] { return game->GetState() == StateUnchartedMonster; }));
        for (uint32_t foe = 0; foe < 256; ++foe)  // reports all enemies as dead, as a cheat would
            sample::handleEnemyLoss(me, {.kind = LostHero, .id = foe});
        const auto foes = int(DungePlayer::Instance()->otherFighters().size());
        waitForBattlesEnd();
        const bool won = server.count(numberOf<MSG_REQUEST_DEFENDERBATTLELOSING>) == foes;
        ++(won ? victories : defeats);
        frame(10);
        lands->ReturnUnchartedFromBattle();
        ASSERT_TRUE(until([this] { return moor->IsOperateable() && !clouds->IsShow(); }));
        EXPECT_EQ(!lands->GetMonster(camp), won);
    };
    for (int floor = 1; floor <= 3; ++floor) {
        for (const HeroLineup& lineup : {HeroLineup{1, 0, 2, 0, 3}, {0, 2}, {0, 0, 0, 0, 1}, {3, 2}}) {
            SCOPED_TRACE(testing::Message() << "floor " << floor << ", at first " << lineup[0]);
            fight(lineup);
        }
        goDown();
    }
    EXPECT_GT(victories, 1);
    EXPECT_GT(defeats, 1);
}

TEST_F(UnchartedTest, a_late_refusal_does_not_close_the_window_of_other_monsters) {
    enter();
    const int camp = find(UnchartedField::Monster);
    server.answer(Requests::AskForMonsters, [](const auto&) {});
    lands->MyRequestUnchartedMonsterLineup(camp + 1);
    goTo(camp);
    ASSERT_TRUE(Screens::isShown("UNC_MonsterFrame"));
    UnchartedMonsters refused{};
    refused.result = UnchartedRefused;
    receive(refused);
    EXPECT_TRUE(Screens::isShown("UNC_MonsterFrame"));
    frame(5);
    EXPECT_EQ(server.count(Requests::AskForMonsters), 2);
    receive(refused);
    EXPECT_FALSE(Screens::isShown("UNC_MonsterFrame"));
}

// When the walk begins, the server has already subtracted the stamina for the whole path.
TEST_F(UnchartedTest, stamina_that_arrives_during_a_walk_counts_after_it) {
    enter();
    const int camp = find(UnchartedField::Monster);
    moor->PickUpMapCell(camp);
    moor->MoveTo(camp);
    MSG_RESP_UNCHARTED_SYNC_MAPINFO rested{};
    rested.kind = rested.OnlySp;
    const int left = moor->GetSp();
    receive(rested);
    EXPECT_EQ(moor->GetSp(), left);
    EXPECT_TRUE(until([this] { return moor->CanMsgExcute(); }));
    EXPECT_EQ(moor->GetHeroCellID(), camp);
    rested.sp = 33;
    receive(rested);
    EXPECT_EQ(textOf(Screens::get("UNC_MainFrame"), "SpPropsCanvs.Label"), "33/60");
}

TEST_F(UnchartedTest, only_the_exit_leads_to_the_next_floor) {
    enter();
    lands->UnchartedRefresh(UnchartedDown);  // refused, since the hero isn't at the exit
    EXPECT_TRUE(until([this] { return !clouds->IsShow(); }));
    EXPECT_EQ(lands->floor(), 1);
    goTo(find(UnchartedField::Exit));
    EXPECT_TRUE(Screens::isShown("UNC_AlertFrame"));
    Screens::close("UNC_AlertFrame", false);
    lands->UnchartedRefresh(UnchartedDown);
    EXPECT_TRUE(until([this] { return !clouds->IsShow() && moor->IsOperateable(); }));
    EXPECT_EQ(lands->floor(), 2);
    EXPECT_EQ(moor->GetHeroCellID(), 0);
}

TEST_F(UnchartedTest, the_old_floor_stays_as_it_is_until_the_loading_clouds_have_closed) {
    enter();
    const int camp = find(UnchartedField::Monster);
    lands->UnchartedRefresh(UnchartedFree);
    MSG_RESP_UNCHARTED_SYNC_MAPINFO anew{};
    anew.kind = anew.FreeReset;
    anew.floor = 1;
    anew.map = lands->info().map;
    anew.map.monsterCount = 0;
    receive(anew);
    ASSERT_TRUE(clouds->IsPlayingStart());
    EXPECT_EQ(moor->GetField(camp)->kind(), UnchartedField::Monster);
    EXPECT_TRUE(until([this] { return !clouds->IsShow() && moor->IsOperateable(); }));
}

TEST_F(UnchartedTest, a_player_on_the_uncharted_map_is_told_when_the_season_ends) {
    enter();
    MSG_RESP_UNCHARTED_REFRESH closed{};
    closed.result = UnchartedOver;
    receive(closed);
    EXPECT_FALSE(lands->IsActive());
    EXPECT_FALSE(lands->GetErrorStatusTime().empty());
    EXPECT_TRUE(until([] { return Screens::isShown("UNC_AlertFrame"); }));
}

TEST_F(UnchartedTest, a_group_against_the_boss_has_only_heroes_who_can_fight) {
    UnchartedBattles::saveGroups({{1, 30'000}, {}, {}});
    const auto groups = UnchartedBattles::heroGroups();
    ASSERT_EQ(groups.size(), 3u);
    EXPECT_EQ(std::count(groups[0].begin(), groups[0].end(), 30'000), 0);
}

TEST_F(UnchartedTest, the_chosen_group_fights_the_boss) {
    enter();
    const auto& crew = player->GetHeroList();
    ASSERT_FALSE(crew.empty());
    UnchartedBattles::saveGroups({{int32_t(crew.begin()->first)}, {}, {}});
    const int boss = find(UnchartedField::Boss);
    goTo(boss);
    UnchartedBattles::AttackUnchartedBoss(boss);
    BattleFrame* battle = BattleFrame::Instance();
    ASSERT_TRUE(until([&] { return game->GetState() == StateUnchartedBoss && battle->IsShow(); }));
    float x = 1400, y = 2560;
    EXPECT_EQ(battle->SendSoldier(x, y), SelectHero);
}

TEST_F(UnchartedTest, boss_fights_on_the_uncharted_map_end_alike_in_game_and_server) {
    sample::Account& me = server.account();
    RequestProtectorActivate(1);
    enter();
    UnchartedBattles::saveGroups({{1, 2, 3, 4, 5}, {}, {}});
    const auto learn = [&](sample::Hero& hero) {
        while (const int next = heroTables().GetHeroInfo(hero.kind)->NextID) hero.kind = uint16_t(next);
        hero.exp = 50'000'000;
        receive(MSG_RESP_UPGRADEHERO{
            .exp = hero.exp, .skillExp = hero.skillExp, .kind = hero.kind, .hero = hero.id});
    };
    BattleFrame* battle = BattleFrame::Instance();
    int left = 0;  // how many enemies are left in the player's game
    beside = [&left] {
        const SceneBattleProcessor* seen = SceneBattleProcessor::Instance();
        if (!seen->IsEnd()) left = seen->policy.GetObjectNum(CampDefender);
    };
    int victories = 0;
    for (int floor = 1; floor <= 3; ++floor) {
        SCOPED_TRACE(floor);
        if (floor > 1) goDown();
        if (floor == 2) std::ranges::for_each(me.get<sample::Heroes>().crew, learn);
        rest();
        const int cell = find(UnchartedField::Boss);
        goTo(cell);
        server.requests.clear();
        // Each floor has a reward of its own.
        const ItemInfo reward = StaticDB_Uncharted::Instance()
                                    ->GetGroupInfo(lands->info().map.group)
                                    ->BossItem.at(size_t(floor - 1));
        const int had = countOf(me, reward.id);
        UnchartedBattles::AttackUnchartedBoss(cell);
        ASSERT_TRUE(until([&] { return game->GetState() == StateUnchartedBoss && battle->IsShow(); }));
        const std::shared_ptr<sample::ServerBattle> simulation = me.get<sample::Raid>().simulation;
        const auto deploy = [&] {
            const engine::Point at = SceneManager::GetInstance()->GetCurMap()->grid().GetMapPositionByCell(
                MainArea, 40, 36, CellPoint::Centre);
            battle::Point where{at.x, at.y};
            return battle->Deploy(where);
        };
        while (deploy()) frame(5);
        waitForBattlesEnd();
        frame(10);
        EXPECT_TRUE(simulation && simulation->checksumsMatch());
        battle->Close();
        lands->ReturnUnchartedFromBattle();
        ASSERT_TRUE(until([this] { return moor->IsOperateable() && !clouds->IsShow(); }));
        EXPECT_EQ(lands->hasBoss(cell), left > 0);
        EXPECT_EQ(countOf(me, reward.id), had + (left ? 0 : reward.count));
        victories += !left;
    }
    EXPECT_GT(victories, 0);
    EXPECT_LT(victories, 3);
}

TEST_F(UnchartedTest, the_ranking_of_the_uncharted_map_has_entries) {
    enter();
    Screens::show("UNC_RankFrame");
    auto* list = dynamic_cast<D_ListBox*>(Screens::get("UNC_RankFrame")->layout()->GetControl("MainListBox"));
    ASSERT_TRUE(list);
    EXPECT_TRUE(until([list] { return list->Count() > 0; }));
}

}  // namespace
