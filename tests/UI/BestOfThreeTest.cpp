// Best of three: a hero can be in one line-up only, the player chooses the order of the line-ups, and a match
// ends when a side has won two rounds.
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Logic/BestOfThree/BestOfThree.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/BestOfThree/Best3BattleFrame.h"
#include "Classes/UI/BestOfThree/Best3BattleReportFrame.h"
#include "Classes/UI/BestOfThree/Best3RacingFrame.h"
#include "Classes/UI/BestOfThree/Best3TeamFrame.h"
#include "Classes/UI/HeroTeams/FormationAlertFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "server/BestOfThree.h"
#include "server/Heroes.h"
#include "server/Raid.h"
#include "tests/support/GameTest.h"

namespace {

constexpr const char *Attack = "OrderCanvas.BtnCanvas.BtnAttack", *Save = "SettingCanvas.BtnCanvas.BtnSave",
                     *EndButton = "CanvasCenter.BtnEndBattle", *Refresh = "CanvasMain.RefreshCanvs",
                     *Ranking = "CanvasMain.CanvsTop.CanvasLeft.Ranklist";
// Cells of a line-up, which count from 0. In messages they count from 1.
constexpr int FirstCell = 0, SecondCell = 1, MiddleCell = 4, LastCell = 8;
constexpr int Second = 30;            // in frames; the servers answer within this time
constexpr uint32_t Strong = 200'000;  // experience with which a hero wins alone

struct BestOfThreeTest : GameTest {
    BestOfThreeTest() { enterMainCity(); }
    ~BestOfThreeTest() override {
        for (BaseFrame* screen : std::initializer_list<BaseFrame*>{report, battle, season, teams})
            screen->Close();
        if (game->GetState() != StateMainCity) game->SetGameState(StateMainCity);
    }

    // Returns the first hero of the list for whom `isWanted` is true; null: none.
    template <class Condition>
    D_Canvas* findListed(Condition isWanted) {
        auto* list = control<D_ListBox>(teams, "SettingCanvas.ListBoxHero");
        for (int i = 0; i < list->Count(); ++i)
            if (auto* cell = list->Data(i)->Find<D_Canvas>("ItemCanvas"); isWanted(cell)) return cell;
        return nullptr;
    }
    D_Canvas* listed(int hero) {
        return findListed([=](D_Canvas* cell) { return cell->getTag() == hero; });
    }
    D_Canvas* firstFree() {
        return findListed([](D_Canvas* cell) { return cell->IsTouchEnable(); });
    }
    void tapFront(int cell) {
        tap(teams->card(teams->front())->Find("CellCanvas.Cell" + std::to_string(cell) + ".TouchArea"));
    }
    // Places the first free hero of the list on the front card, and returns his id.
    int place(int cell) {
        D_Canvas* item = firstFree();
        if (!item) return 0;
        const int hero = item->getTag();
        tap(item);
        tapFront(cell);
        return hero;
    }
    void turn() {
        const size_t before = teams->front();
        tap(teams, "SettingCanvas.BtnRightRotate");
        ASSERT_TRUE(until([&] { return teams->front() != before && !teams->isTurning(); }));
    }
    // Saves one hero for each line-up, and returns their ids.
    std::array<int, Best3Rounds> prepare() {
        model->GoToBest3Racing();
        EXPECT_TRUE(until([&] { return teams->IsShow(); }));
        std::array<int, Best3Rounds> heroes{};
        for (int i = 0; i < Best3Rounds; ++i) {
            heroes[teams->front()] = place(MiddleCell);
            turn();
        }
        tap(teams, Save);
        EXPECT_TRUE(until([&] { return model->info.rank && season->IsShow(); }));
        return heroes;
    }
    // Opens the line-ups for a match against the first opponent.
    void challengeFirst() {
        auto* rivals = control<D_ListBox>(season, "CanvasMain.CanvasEnemy.ListBoxEnemy");
        ASSERT_GT(rivals->Count(), 0);
        tap(rivals->Data(0)->Find("CanvasItem"));
        ASSERT_TRUE(teams->IsShow());
    }
    testing::AssertionResult reach(Best3BattleFrame::E_Best3BattleStatus status) {
        return until([=, this] { return battle->status() == status; });
    }
    // Challenges the first opponent, with the line-ups in their own order, and waits for the first round.
    testing::AssertionResult beginMatch() {
        challengeFirst();
        tap(teams, Attack);
        return reach(Best3BattleFrame::Fights);
    }
    testing::AssertionResult endRound() {
        return until([this] { return battle->status() != Best3BattleFrame::Fights; });
    }

    // From now on, the servers don't send the results of battles.
    void loseResults() {
        server.answer(Requests::FinishBattle, [](const auto&) {});
    }
    // Gives up a match whose result doesn't arrive.
    void leaveWithoutReport() {
        constexpr float patience = 6;  // seconds until the button works again
        tap(battle, EndButton);
        battle->Update(patience);
        tap(battle, EndButton);
    }

    // Adds a hero to a line-up that `prepare` has made, in which the middle cell is taken.
    static void join(Best3Lineup& lineup, uint32_t hero) {
        Best3Hero& joins = lineup.heroes[lineup.count];
        joins.id = uint8_t(hero);
        joins.position = lineup.count++;
    }
    // Spreads the player's heroes over the line-ups, as far as these have room.
    void joinAll() {
        Best3Lineups all = model->lineups();
        size_t next = 0;
        for (const auto& [id, hero] : player->GetHeroList())
            if (Best3Lineup& lineup = all[next++ % all.size()]; lineup.count < Best3Lineup::Most)
                join(lineup, id);
        model->SetBest3Lineup(all, BestOfThree::DontSave);
    }
    // Sets the experience of the first hero of each line-up on the servers, which counts from the next match
    // on.
    void strengthen(uint32_t exp) {
        for (const Best3Lineup& lineup : model->lineups())
            server.account().get<sample::Heroes>().find(lineup.heroes[0].id)->exp = exp;
    }

    struct Round {
        bool isWon;
        float seconds;
    };
    // Watches the round that has begun, until it is over.
    Round watch() {
        const SceneBattleProcessor& fight = *SceneBattleProcessor::Instance();
        int frames = 0, others = 0;
        EXPECT_TRUE(until([&] {
            if (fight.IsEnd()) return true;
            frames = fight.GetCurrFPS();
            others = fight.policy.GetObjectNum(CampDefender);
            return false;
        }));
        return {.isWon = !others, .seconds = float(frames) / battle::FramesASecond};
    }
    // Simulates the same round on the servers.
    Round simulate() {
        const uint32_t seed = server.account().get<sample::Raid>().seed;
        const auto end = sample::best3Round(model->match, battle->round() + 1, seed).play();
        return {.isWon = end.winner > 0, .seconds = end.seconds};
    }

    BestOfThree* model = BestOfThree::Instance();
    Best3RacingFrame* season = Best3RacingFrame::Instance();
    Best3TeamFrame* teams = Best3TeamFrame::Instance();
    Best3BattleFrame* battle = Best3BattleFrame::Instance();
    Best3BattleReportFrame* report = Best3BattleReportFrame::Instance();
};

TEST_F(BestOfThreeTest, a_hero_can_be_in_one_lineup_only) {
    const std::array<int, Best3Rounds> heroes = prepare();
    EXPECT_EQ(model->GetBest3EmptyLineup(), 0);
    Screens::show("Best3TeamFrame");
    for (int hero : heroes) {
        SCOPED_TRACE(hero);
        ASSERT_TRUE(listed(hero));
        EXPECT_FALSE(listed(hero)->IsTouchEnable());
    }
    tap(teams, "CloseImg");
    EXPECT_FALSE(teams->IsShow());
}

TEST_F(BestOfThreeTest, unsaved_changes_are_asked_about) {
    prepare();
    Screens::show("Best3TeamFrame");
    ASSERT_GT(place(FirstCell), 0);
    tap(teams, "CloseImg");
    EXPECT_TRUE(FormationAlertFrame::Instance()->IsShow());
    tap(FormationAlertFrame::Instance(), "CanvasInfo.CloseImg");
    EXPECT_FALSE(teams->IsShow());
    EXPECT_EQ(model->lineups()[0].count + model->lineups()[1].count + model->lineups()[2].count, 3);
}

TEST_F(BestOfThreeTest, a_full_lineup_takes_no_sixth_hero) {
    prepare();
    Screens::show("Best3TeamFrame");
    ASSERT_TRUE(firstFree());
    const int spared = firstFree()->getTag();
    for (const auto& [id, hero] : player->GetHeroList()) {
        Best3Lineups lineups = model->lineups();
        if (int(id) == spared || lineups[0].count == Best3Lineup::Most) continue;
        join(lineups[0], id);
        model->SetBest3Lineup(lineups, BestOfThree::DontSave);  // leaves out heroes who can't join
    }
    ASSERT_EQ(model->lineups()[0].count, Best3Lineup::Most);
    Screens::show("Best3TeamFrame");
    ASSERT_EQ(teams->front(), 0u);
    turn();
    ASSERT_TRUE(firstFree());
    tap(firstFree());
    turn();
    turn();
    ASSERT_EQ(teams->front(), 0u);
    const auto* power = control<D_Label>(teams, "CanvasTop.Power.LabelHeroTeamPower");
    const std::string before = power->GetText();
    tapFront(LastCell);
    EXPECT_EQ(power->GetText(), before);
}

TEST_F(BestOfThreeTest, two_won_rounds_end_a_match) {
    const std::array<int, Best3Rounds> heroes = prepare();
    strengthen(Strong);
    challengeFirst();
    tap(teams, "OrderCanvas.Team2Canvas");
    tap(teams, "OrderCanvas.Team1Canvas");
    tap(teams, Attack);
    ASSERT_TRUE(until([&] { return game->GetState() == StateBestOfThree; }));
    const auto sent = server.last<MSG_REQUEST_BEST3_BATTLE>();
    EXPECT_EQ(sent.lineups[0].heroes[0].id, heroes[1]);
    EXPECT_EQ(sent.lineups[1].heroes[0].id, heroes[0]);
    EXPECT_EQ(sent.lineups[2].heroes[0].id, heroes[2]);

    const uint32_t score = model->info.score;
    for (int round = 0; round < 2; ++round) {
        ASSERT_TRUE(reach(Best3BattleFrame::Fights));
        EXPECT_EQ(DungePlayer::Instance()->ownFighters()[0]->GetID(), heroes[size_t(1 - round)]);
        EXPECT_EQ(battle->round(), round);
        ASSERT_TRUE(endRound());
    }
    ASSERT_TRUE(until([&] { return report->IsShow(); }));
    EXPECT_EQ(server.count(Requests::FinishBattle), 2);
    EXPECT_GT(model->info.score, score);
    EXPECT_TRUE(isHidden(report, "Pane.ResultRound.ImgRes3"));
    tap(report, "ExitBtn");
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_TRUE(season->IsShow());
}

TEST_F(BestOfThreeTest, game_and_server_compute_the_same_fight) {
    prepare();
    struct Case {
        uint32_t exp;
        bool areAllTogether;  // whether all heroes are in the line-ups from this round on
    };
    int won = 0, lost = 0;
    for (const auto [exp, areAllTogether] :
         {Case{0, false}, Case{Strong, false}, Case{2'000, true}, Case{60'000, true}}) {
        SCOPED_TRACE(testing::Message() << exp << ' ' << areAllTogether);
        if (areAllTogether) joinAll();
        strengthen(exp);
        ASSERT_TRUE(beginMatch());
        const uint32_t score = model->info.score;
        int wonHere = 0;
        while (!report->IsShow()) {
            ASSERT_TRUE(reach(Best3BattleFrame::Fights));
            const Round expected = simulate(), seen = watch();
            EXPECT_EQ(seen.isWon, expected.isWon);
            EXPECT_FLOAT_EQ(seen.seconds, expected.seconds);
            wonHere += seen.isWon;
            ++(seen.isWon ? won : lost);
            ASSERT_TRUE(
                until([&] { return report->IsShow() || battle->status() == Best3BattleFrame::HeroesEnter; }));
        }
        EXPECT_EQ(model->info.score - score,
                  wonHere >= 2 ? sample::ScoreOfWonMatch : sample::ScoreOfLostMatch);
        tap(report, "ExitBtn");
    }
    EXPECT_GT(won, 0);
    EXPECT_GT(lost, 0);
}

TEST_F(BestOfThreeTest, the_servers_refuse_lineups_with_the_same_hero) {
    prepare();
    const Best3Lineup first = model->lineups()[0];
    RequestBest3SetLineup({first, first, first});
    RequestBest3GetLineup();
    frame(Second);
    EXPECT_EQ(model->GetBest3EmptyLineup(), 0);
}

TEST_F(BestOfThreeTest, rounds_won_only_in_the_client_earn_no_score) {
    prepare();
    strengthen(0);
    ASSERT_TRUE(beginMatch());
    for (int round = 0; round < 2; ++round) {
        ASSERT_TRUE(reach(Best3BattleFrame::Fights));
        defeat(CampDefender);
        ASSERT_TRUE(endRound());
    }
    ASSERT_TRUE(until([&] { return report->IsShow(); }));
    EXPECT_EQ(model->info.score, sample::ScoreOfLostMatch);
}

TEST_F(BestOfThreeTest, a_late_round_result_still_starts_the_next_round) {
    prepare();
    ASSERT_TRUE(beginMatch());
    defeat(CampAttacker);
    ASSERT_TRUE(until([&] { return battle->status() == Best3BattleFrame::Fights && battle->round() == 1; }));

    loseResults();
    constexpr float longerThanARound = 1000, pause = 5;  // seconds
    battle->Update(longerThanARound);
    for (int pauses = 0; pauses < 2; ++pauses) battle->Update(pause);
    EXPECT_EQ(battle->status(), Best3BattleFrame::RoundEnded);
    receive(MSG_RESP_BEST3_BATTLE_ROUND{.won = 1, .next = 3});
    EXPECT_TRUE(until([&] { return battle->status() == Best3BattleFrame::Fights && battle->round() == 2; }));
}

TEST_F(BestOfThreeTest, a_match_without_a_result_can_be_left_and_still_counts) {
    prepare();
    loseResults();
    ASSERT_TRUE(beginMatch());
    leaveWithoutReport();
    EXPECT_EQ(game->GetState(), StateMainCity);
    ASSERT_TRUE(season->IsShow());
    const uint32_t score = model->info.score;
    receive(MSG_RESP_BEST3_BATTLE_RESULT{.score = sample::ScoreOfWonMatch});
    EXPECT_EQ(model->info.score, score + sample::ScoreOfWonMatch);
    EXPECT_EQ(textOf(season, "CanvasMain.CanvsTop.CanvasLeft.LabelNum"), std::to_string(model->info.score));
}

TEST_F(BestOfThreeTest, a_late_result_does_not_end_the_next_match) {
    prepare();
    loseResults();
    ASSERT_TRUE(beginMatch());
    leaveWithoutReport();
    ASSERT_TRUE(season->IsShow());
    ASSERT_TRUE(beginMatch());
    const uint32_t score = model->info.score;
    // Result of the match that the player has left.
    receive(MSG_RESP_BEST3_BATTLE_RESULT{.score = sample::ScoreOfWonMatch});
    EXPECT_EQ(battle->status(), Best3BattleFrame::Fights);
    EXPECT_EQ(model->info.score, score + sample::ScoreOfWonMatch);
    tap(battle, EndButton);
    receive(MSG_RESP_BEST3_BATTLE_RESULT{.score = sample::ScoreOfLostMatch});
    EXPECT_TRUE(report->IsShow());
}

TEST_F(BestOfThreeTest, refused_lineups_are_not_sent_again_and_again) {
    prepare();
    season->Close();
    model->info = {};
    server.answer(Requests::AskForBest3, [this](const auto&) {
        const MSG_RESP_BEST3_INFO unranked{};
        server.send({reinterpret_cast<const char*>(&unranked), sizeof unranked});
    });
    server.requests.clear();
    model->GoToBest3Racing();
    EXPECT_TRUE(until([&] { return teams->IsShow(); }));
    frame(Second);
    EXPECT_EQ(server.count(Requests::AskForBest3), 2);
    EXPECT_EQ(server.count(Requests::SetBest3Lineups), 1);
}

TEST_F(BestOfThreeTest, giving_up_ends_the_match_with_a_report) {
    prepare();
    ASSERT_TRUE(beginMatch());
    tap(battle, EndButton);
    ASSERT_TRUE(until([&] { return report->IsShow(); }));
    EXPECT_FALSE(player->GetBattleRequest());
    tap(report, "ExitBtn");
    EXPECT_TRUE(season->IsShow());
}

TEST_F(BestOfThreeTest, quick_taps_challenge_a_rival_once) {
    prepare();
    server.answer(Requests::FightBest3Rival, [](const auto&) {
        MSG_RESP_BEST3_BATTLE_WITH_LINEUP no{};
        no.result = no.LineupChanged;  // the player can tap again at once
        receive(no);
    });
    challengeFirst();
    for (int between : {5, 9, 14}) {  // frames from tap to tap
        const int before = server.count(Requests::FightBest3Rival);
        tap(teams, "OrderCanvas.Team1Canvas");
        tap(teams, "OrderCanvas.Team2Canvas");
        frame(Second);
        tapQuickly(teams->get(Attack), 4, between);
        frame(3 * Second);
        EXPECT_EQ(server.count(Requests::FightBest3Rival), before + 1) << between;
    }
}

TEST_F(BestOfThreeTest, after_a_refused_challenge_the_attack_button_works_again) {
    prepare();
    challengeFirst();
    server.answer(Requests::FightBest3Rival, [](const auto&) {});
    tap(teams, Attack);
    ASSERT_TRUE(until([&] { return server.count(Requests::FightBest3Rival) == 1; }));
    EXPECT_FALSE(teams->get(Attack)->IsTouchEnable());
    MSG_RESP_BEST3_BATTLE_WITH_LINEUP no{};
    no.result = no.NoBattleLeft;
    receive(no);
    EXPECT_EQ(model->battlesLeft(), 0);
    EXPECT_TRUE(teams->IsShow());
    EXPECT_TRUE(teams->get(Attack)->IsTouchEnable());
}

TEST_F(BestOfThreeTest, a_challenge_without_an_answer_can_be_made_again) {
    prepare();
    challengeFirst();
    server.answer(Requests::FightBest3Rival, [](const auto&) {});
    constexpr float longEnough = 16;  // seconds, after which an answer counts as lost
    const D_Control* attack = teams->get(Attack);
    for (int challenges = 1; challenges <= 2; ++challenges) {
        tap(teams, Attack);
        ASSERT_TRUE(until([&] { return server.count(Requests::FightBest3Rival) == challenges; }));
        frame(2 * Second);
        EXPECT_FALSE(attack->IsTouchEnable());
        RequestLock::advance(longEnough);
        EXPECT_TRUE(until([&] { return attack->IsTouchEnable(); }));
    }
    tap(teams, "CloseImg");
    EXPECT_TRUE(season->IsShow());
}

TEST_F(BestOfThreeTest, heroes_placed_during_saving_stay_in_the_editor) {
    prepare();
    Screens::show("Best3TeamFrame");
    int saves = 0;
    server.answer(Requests::SetBest3Lineups, [&](const auto&) { ++saves; });
    ASSERT_TRUE(place(FirstCell));
    tap(teams, Save);
    const int later = place(SecondCell);
    ASSERT_TRUE(until([&] { return saves == 1; }));
    receive(MSG_RESP_BEST3_SET_LINEUP{.lineups = model->lineups()});
    EXPECT_FALSE(listed(later)->IsTouchEnable());
    EXPECT_TRUE(teams->get(Save)->IsTouchEnable());
}

TEST_F(BestOfThreeTest, returning_to_the_first_page_enables_the_refresh_button_again) {
    prepare();
    tap(season, Ranking);
    auto* ranks = control<D_ListBox>(season, "RankCanvas.RankList");
    ASSERT_TRUE(until([&] { return ranks->Count() > 0; }));
    tap(season, "BackImg");
    tap(season, Refresh);
    EXPECT_FALSE(season->get(Refresh)->IsTouchEnable());
    tap(season, Ranking);
    tap(season, "BackImg");  // works also after the season, when nothing counts the seconds any more
    EXPECT_TRUE(season->get(Refresh)->IsTouchEnable());
}

TEST_F(BestOfThreeTest, rivals_can_be_refreshed_five_times_a_day) {
    prepare();
    constexpr int limit = 5;
    constexpr float pause = 4;  // seconds until the button works again
    for (int i = 0; i < limit + 2; ++i) {
        tap(season, Refresh);
        season->Update(pause);
    }
    EXPECT_EQ(model->refreshesLeft(), 0);
    EXPECT_TRUE(until([&] { return server.count(Requests::OfferOtherRivals) >= limit; }));
    EXPECT_EQ(server.count(Requests::OfferOtherRivals), limit);
}

}  // namespace
