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

struct BestOfThreeTest : GameTest {
    BestOfThreeTest() { enterMainCity(); }
    ~BestOfThreeTest() override {
        for (BaseFrame* screen : std::initializer_list<BaseFrame*>{report, battle, season, teams})
            screen->Close();
        if (game->GetState() != StateMainCity) game->SetGameState(StateMainCity);
    }

    D_Canvas* listed(int hero) {
        auto* list = control<D_ListBox>(teams, "SettingCanvas.ListBoxHero");
        for (int i = 0; i < list->Count(); ++i)
            if (auto* cell = list->Data(i)->Find<D_Canvas>("ItemCanvas"); cell->getTag() == hero) return cell;
        return nullptr;
    }
    // Places the first free hero of the list on the front card, and returns his id.
    int place(int cell) {
        auto* list = control<D_ListBox>(teams, "SettingCanvas.ListBoxHero");
        for (int i = 0; i < list->Count(); ++i) {
            auto* item = list->Data(i)->Find<D_Canvas>("ItemCanvas");
            if (!item->IsTouchEnable()) continue;
            const int hero = item->getTag();
            tap(item);
            tap(teams->card(teams->front())->Find("CellCanvas.Cell" + std::to_string(cell) + ".TouchArea"));
            return hero;
        }
        return 0;
    }
    void turn() {
        const size_t before = teams->front();
        tap(teams, "SettingCanvas.BtnRightRotate");
        ASSERT_TRUE(until([&] { return teams->front() != before && !teams->isTurning(); }));
    }
    // Saves one hero for each line-up, and returns their ids.
    std::array<int, 3> prepare() {
        model->GoToBest3Racing();
        EXPECT_TRUE(until([&] { return teams->IsShow(); }));
        std::array<int, 3> heroes{};
        for (int i = 0; i < 3; ++i) {
            heroes[teams->front()] = place(4);
            turn();
        }
        tap(teams, "SettingCanvas.BtnCanvas.BtnSave");
        EXPECT_TRUE(until([&] { return model->info.rank && season->IsShow(); }));
        return heroes;
    }
    void challengeFirst() {
        auto* rivals = control<D_ListBox>(season, "CanvasMain.CanvasEnemy.ListBoxEnemy");
        ASSERT_GT(rivals->Count(), 0);
        tap(rivals->Data(0)->Find("CanvasItem"));
        ASSERT_TRUE(teams->IsShow());
    }

    // Gives up a match whose result doesn't arrive.
    void leaveWithoutReport() {
        constexpr float patience = 6;  // seconds until the button works again
        tap(battle, "CanvasCenter.BtnEndBattle");
        battle->Update(patience);
        tap(battle, "CanvasCenter.BtnEndBattle");
    }

    // Spreads the player's heroes over the line-ups, as far as these have room.
    void joinAll() {
        Best3Lineups all = model->lineups();
        size_t next = 0;
        for (const auto& [id, hero] : player->GetHeroList()) {
            Best3Lineup& lineup = all[next++ % all.size()];
            if (lineup.count == Best3Lineup::Most) continue;
            Best3Hero& joins = lineup.heroes[lineup.count];
            joins.id = uint8_t(id);
            joins.position = lineup.count++;  // the hero from `prepare` is at position 5
        }
        model->SetBest3Lineup(all, false);
    }
    // Sets the experience of the first hero of each line-up on the servers, which counts from the next match
    // on.
    void strengthen(uint32_t exp) {
        for (const Best3Lineup& lineup : model->lineups())
            server.account().get<sample::Heroes>().find(lineup.heroes[0].id)->exp = exp;
    }

    BestOfThree* model = BestOfThree::Instance();
    Best3RacingFrame* season = Best3RacingFrame::Instance();
    Best3TeamFrame* teams = Best3TeamFrame::Instance();
    Best3BattleFrame* battle = Best3BattleFrame::Instance();
    Best3BattleReportFrame* report = Best3BattleReportFrame::Instance();
};

TEST_F(BestOfThreeTest, a_hero_is_in_one_lineup_only_and_unsaved_changes_are_asked_about) {
    const std::array<int, 3> heroes = prepare();
    EXPECT_EQ(model->GetBest3EmptyLineup(), 0);
    Screens::show("Best3TeamFrame");
    for (int hero : heroes) {
        SCOPED_TRACE(hero);
        ASSERT_TRUE(listed(hero));
        EXPECT_FALSE(listed(hero)->IsTouchEnable());  // a hero who is in a line-up can't be chosen again
    }
    tap(teams, "CloseImg");
    EXPECT_FALSE(teams->IsShow());

    Screens::show("Best3TeamFrame");
    ASSERT_GT(place(0), 0);
    tap(teams, "CloseImg");
    EXPECT_TRUE(FormationAlertFrame::Instance()->IsShow());
    tap(FormationAlertFrame::Instance(), "CanvasInfo.CloseImg");
    EXPECT_FALSE(teams->IsShow());
    EXPECT_EQ(model->lineups()[0].count + model->lineups()[1].count + model->lineups()[2].count, 3);
}

TEST_F(BestOfThreeTest, a_full_lineup_takes_no_sixth_hero) {
    prepare();
    Screens::show("Best3TeamFrame");
    const auto firstFree = [this]() -> D_Canvas* {
        auto* list = control<D_ListBox>(teams, "SettingCanvas.ListBoxHero");
        for (int i = 0; i < list->Count(); ++i)
            if (auto* item = list->Data(i)->Find<D_Canvas>("ItemCanvas"); item->IsTouchEnable()) return item;
        return nullptr;
    };
    ASSERT_TRUE(firstFree());
    const int spared = firstFree()->getTag();
    for (const auto& [id, hero] : player->GetHeroList()) {
        Best3Lineups more = model->lineups();
        Best3Lineup& first = more[0];
        if (int(id) == spared || first.count == Best3Lineup::Most) continue;
        first.heroes[first.count].id = uint8_t(id);
        first.heroes[first.count].position = first.count;  // the hero from `prepare` is at position 5
        ++first.count;
        model->SetBest3Lineup(more, false);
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
    tap(teams->card(0)->Find("CellCanvas.Cell8.TouchArea"));
    EXPECT_EQ(power->GetText(), before);
}

TEST_F(BestOfThreeTest, two_won_rounds_end_a_match) {
    const std::array<int, 3> heroes = prepare();
    strengthen(200'000);
    challengeFirst();
    tap(teams, "OrderCanvas.Team2Canvas");
    tap(teams, "OrderCanvas.Team1Canvas");
    tap(teams, "OrderCanvas.BtnCanvas.BtnAttack");
    ASSERT_TRUE(until([&] { return game->GetState() == StateBestOfThree; }));
    const auto sent = lastRequest<MSG_REQUEST_BEST3_BATTLE>();
    EXPECT_EQ(sent.lineups[0].heroes[0].id, heroes[1]);
    EXPECT_EQ(sent.lineups[1].heroes[0].id, heroes[0]);
    EXPECT_EQ(sent.lineups[2].heroes[0].id, heroes[2]);

    const uint32_t score = model->info.score;
    for (int round = 0; round < 2; ++round) {
        ASSERT_TRUE(until([&] { return battle->status() == Best3BattleFrame::Fights; }));
        EXPECT_EQ(DungePlayer::Instance()->ownFighters()[0]->GetID(), heroes[size_t(1 - round)]);
        EXPECT_EQ(battle->round(), round);
        ASSERT_TRUE(until([&] { return battle->status() != Best3BattleFrame::Fights; }));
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
    const SceneBattleProcessor& fight = *SceneBattleProcessor::Instance();
    int won = 0, lost = 0;
    for (const auto& [exp, together] :
         {std::pair(0u, false), {200'000u, false}, {2'000u, true}, {60'000u, true}}) {
        SCOPED_TRACE(testing::Message() << exp << ' ' << together);
        if (together) joinAll();
        strengthen(exp);
        challengeFirst();
        tap(teams, "OrderCanvas.BtnCanvas.BtnAttack");
        const uint32_t score = model->info.score;
        int rounds = 0;
        while (!report->IsShow()) {
            ASSERT_TRUE(until([&] { return battle->status() == Best3BattleFrame::Fights; }));
            const auto seen = sample::best3Round(model->match, battle->round() + 1,
                                                 server.account().get<sample::Raid>().seed)
                                  .play();
            int frames = 0, others = 0;
            ASSERT_TRUE(until([&] {
                if (fight.IsEnd()) return true;
                frames = fight.GetCurrFPS();
                others = fight.policy.GetObjectNum(CampDefender);
                return false;
            }));
            EXPECT_EQ(seen.winner > 0, !others);
            EXPECT_FLOAT_EQ(seen.seconds, float(frames) / 30);
            rounds += !others;
            ++(others ? lost : won);
            ASSERT_TRUE(
                until([&] { return report->IsShow() || battle->status() == Best3BattleFrame::HeroesEnter; }));
        }
        EXPECT_EQ(model->info.score - score,
                  rounds >= 2 ? sample::ScoreOfWonMatch : sample::ScoreOfLostMatch);
        tap(report, "ExitBtn");
    }
    EXPECT_GT(won, 0);
    EXPECT_GT(lost, 0);
}

TEST_F(BestOfThreeTest, rounds_won_only_in_the_client_earn_no_score) {
    prepare();
    const Best3Lineup first = model->lineups()[0];
    RequestBest3SetLineup({first, first, first});
    RequestBest3GetLineup();
    frame(30);
    EXPECT_EQ(model->GetBest3EmptyLineup(), 0);  // the servers have refused line-ups with the same hero

    strengthen(0);
    challengeFirst();
    tap(teams, "OrderCanvas.BtnCanvas.BtnAttack");
    for (int round = 0; round < 2; ++round) {
        ASSERT_TRUE(until([&] { return battle->status() == Best3BattleFrame::Fights; }));
        defeat(CampDefender);
        ASSERT_TRUE(until([&] { return battle->status() != Best3BattleFrame::Fights; }));
    }
    ASSERT_TRUE(until([&] { return report->IsShow(); }));
    EXPECT_EQ(model->info.score, sample::ScoreOfLostMatch);
}

TEST_F(BestOfThreeTest, a_late_round_result_still_starts_the_next_round) {
    prepare();
    challengeFirst();
    tap(teams, "OrderCanvas.BtnCanvas.BtnAttack");
    ASSERT_TRUE(until([&] { return battle->status() == Best3BattleFrame::Fights; }));
    defeat(CampAttacker);
    ASSERT_TRUE(until([&] { return battle->status() == Best3BattleFrame::Fights && battle->round() == 1; }));

    server.answer(Requests::FinishBattle, [](const auto&) {});
    constexpr float longerThanARound = 1000, pause = 5;
    battle->Update(longerThanARound);
    for (int pauses = 0; pauses < 2; ++pauses) battle->Update(pause);
    EXPECT_EQ(battle->status(), Best3BattleFrame::RoundEnded);
    MSG_RESP_BEST3_BATTLE_ROUND won{};
    won.won = 1;
    won.next = 3;
    receive(won);
    EXPECT_TRUE(until([&] { return battle->status() == Best3BattleFrame::Fights && battle->round() == 2; }));

    // If the result never arrives, the player can leave the battle.
    leaveWithoutReport();
    EXPECT_EQ(game->GetState(), StateMainCity);
    ASSERT_TRUE(season->IsShow());
    MSG_RESP_BEST3_BATTLE_RESULT late{};
    late.score = sample::ScoreOfWonMatch;
    receive(late);
    EXPECT_EQ(textOf(season, "CanvasMain.CanvsTop.CanvasLeft.LabelNum"), std::to_string(model->info.score));
}

TEST_F(BestOfThreeTest, a_late_result_does_not_end_the_next_match) {
    prepare();
    server.answer(Requests::FinishBattle, [](const auto&) {});
    MSG_RESP_BEST3_BATTLE_RESULT first{}, second{};
    first.score = sample::ScoreOfWonMatch, second.score = sample::ScoreOfLostMatch;
    for (const bool leaves : {true, false}) {
        SCOPED_TRACE(leaves);
        challengeFirst();
        tap(teams, "OrderCanvas.BtnCanvas.BtnAttack");
        ASSERT_TRUE(until([&] { return battle->status() == Best3BattleFrame::Fights; }));
        if (!leaves) break;
        leaveWithoutReport();
        ASSERT_TRUE(season->IsShow());
    }
    const uint32_t score = model->info.score;
    receive(first);
    EXPECT_EQ(battle->status(), Best3BattleFrame::Fights);
    EXPECT_EQ(model->info.score, score + first.score);
    tap(battle, "CanvasCenter.BtnEndBattle");
    receive(second);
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
    frame(30);
    EXPECT_EQ(server.count(Requests::AskForBest3), 2);
    EXPECT_EQ(server.count(Requests::SetBest3Lineups), 1);
}

TEST_F(BestOfThreeTest, giving_up_ends_the_match_with_a_report) {
    prepare();
    challengeFirst();
    tap(teams, "OrderCanvas.BtnCanvas.BtnAttack");
    ASSERT_TRUE(until([&] { return battle->status() == Best3BattleFrame::Fights; }));
    tap(battle, "CanvasCenter.BtnEndBattle");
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
    for (int between : {5, 9, 14}) {
        const int before = server.count(Requests::FightBest3Rival);
        tap(teams, "OrderCanvas.Team1Canvas");
        tap(teams, "OrderCanvas.Team2Canvas");
        frame(30);
        tapQuickly(teams->get("OrderCanvas.BtnCanvas.BtnAttack"), 4, between);
        frame(90);
        EXPECT_EQ(server.count(Requests::FightBest3Rival), before + 1) << between;
    }
}

TEST_F(BestOfThreeTest, after_a_refused_challenge_the_attack_button_works_again) {
    prepare();
    challengeFirst();
    server.answer(Requests::FightBest3Rival, [](const auto&) {});
    tap(teams, "OrderCanvas.BtnCanvas.BtnAttack");
    ASSERT_TRUE(until([&] { return server.count(Requests::FightBest3Rival) == 1; }));
    EXPECT_FALSE(teams->get("OrderCanvas.BtnCanvas.BtnAttack")->IsTouchEnable());
    MSG_RESP_BEST3_BATTLE_WITH_LINEUP no{};
    no.result = no.NoBattleLeft;
    receive(no);
    EXPECT_EQ(model->battlesLeft(), 0);
    EXPECT_TRUE(teams->IsShow());
    EXPECT_TRUE(teams->get("OrderCanvas.BtnCanvas.BtnAttack")->IsTouchEnable());
}

TEST_F(BestOfThreeTest, a_challenge_without_an_answer_can_be_made_again) {
    prepare();
    challengeFirst();
    server.answer(Requests::FightBest3Rival, [](const auto&) {});
    const D_Control* fight = teams->get("OrderCanvas.BtnCanvas.BtnAttack");
    for (int asked = 1; asked <= 2; ++asked) {
        tap(teams, "OrderCanvas.BtnCanvas.BtnAttack");
        ASSERT_TRUE(until([&] { return server.count(Requests::FightBest3Rival) == asked; }));
        frame(60);
        EXPECT_FALSE(fight->IsTouchEnable());
        RequestLock::advance(16);
        EXPECT_TRUE(until([&] { return fight->IsTouchEnable(); }));
    }
    tap(teams, "CloseImg");
    EXPECT_TRUE(season->IsShow());
}

TEST_F(BestOfThreeTest, heroes_placed_during_saving_stay_in_the_editor) {
    prepare();
    Screens::show("Best3TeamFrame");
    std::vector<SampleServer::Request> saved;
    server.answer(Requests::SetBest3Lineups, [&](const auto& request) { saved.push_back(request); });
    ASSERT_TRUE(place(0));
    tap(teams, "SettingCanvas.BtnCanvas.BtnSave");
    const int later = place(1);
    ASSERT_TRUE(until([&] { return saved.size() == 1; }));
    MSG_RESP_BEST3_SET_LINEUP done{};
    std::ranges::copy(model->lineups(), done.lineups);
    receive(done);
    EXPECT_FALSE(listed(later)->IsTouchEnable());
    EXPECT_TRUE(teams->get("SettingCanvas.BtnCanvas.BtnSave")->IsTouchEnable());
}

TEST_F(BestOfThreeTest, rivals_can_be_refreshed_five_times_a_day) {
    prepare();
    tap(season, "CanvasMain.CanvsTop.CanvasLeft.Ranklist");
    auto* ranks = control<D_ListBox>(season, "RankCanvas.RankList");
    ASSERT_TRUE(until([&] { return ranks->Count() > 0; }));
    tap(season, "BackImg");
    tap(season, "CanvasMain.RefreshCanvs");
    EXPECT_FALSE(season->get("CanvasMain.RefreshCanvs")->IsTouchEnable());
    tap(season, "CanvasMain.CanvsTop.CanvasLeft.Ranklist");
    tap(season, "BackImg");  // returning to the first page enables the button again, even after the season
    EXPECT_TRUE(season->get("CanvasMain.RefreshCanvs")->IsTouchEnable());
    for (int i = 0; i < 7; ++i) {
        tap(season, "CanvasMain.RefreshCanvs");
        season->Update(4);
    }
    EXPECT_EQ(model->refreshesLeft(), 0);
    until([&] { return server.count(Requests::OfferOtherRivals) >= 5; });
    EXPECT_EQ(server.count(Requests::OfferOtherRivals), 5);
}

}  // namespace
