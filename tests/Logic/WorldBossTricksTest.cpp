// The small games against the world boss.
#include "tests/Logic/WorldBossTest.h"

#include <algorithm>

#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/WorldBoss/WorldBossTrickFrame.h"
#include "Classes/Widgets/D_Label.h"

namespace {

TEST_F(WorldBossTest, three_games_follow_each_other_and_taps_skip_animations) {
    meet();
    auto* games = WorldBossTrickFrame::Instance();
    const auto title = [&] { return control<D_Label>(games, "TitleCanvas.Label")->GetText(); };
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
        skip();  // skips the announcement
        skip();  // skips the dealing of the cards
        Stage::Instance()->keyBackClicked();
        EXPECT_TRUE(games->IsShow() && AlertFrame::Instance()->IsShow());
        AlertFrame::Instance()->Close();
        const int answered = server.count(Requests::FinishTrick);
        const uint32_t before = boss->self().score;
        // The kind of the game is random. Makes a choice in the game that is shown.
        for (const char* choice :
             {"LuckCardCanvas.Card2Canvas", "PaidChanceCanvas.SubMitCanvas", "HeroMemoryCanvas.Skill1Canvas",
              "HeroMemoryCanvas.SubMitCanvas", "TrickQuestionCanvas.RightCanvas"})
            if (control<D_Control>(games, choice)->IsVisibleEx()) tap(games, choice);
        ASSERT_TRUE(until([&] { return server.count(Requests::FinishTrick) == answered + 1; }));
        constexpr int untilAnswered = 20;
        frame(untilAnswered);
        EXPECT_GE(boss->self().score, before);
        skip();
        // If the title isn't a number yet, the tap has only skipped the end of the game.
        if (title().find('/') == std::string::npos && games->IsShow()) skip();
    }
    EXPECT_FALSE(games->IsShow());
    EXPECT_TRUE(Screens::isShown("WorldBossActivityTrickFrame"));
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
    EXPECT_EQ(revealedCards(dealt, 35, 4)[4], 35u);  // the prize is shown even if it was on none of the cards
}

// --- Games that the server begins late

struct LateGamesTest : WorldBossTest {
    LateGamesTest() {
        run.games = 3;
        meet();
        server.answer(Requests::BeginTricks, [](const auto&) {});
        boss->MyRequestChallengeTrick();
    }

    MSG_RESP_WORLDBOSS_CHALLENGETRICK run{};  // the server's answer, which the tests send
    WorldBossTrickFrame* games = WorldBossTrickFrame::Instance();
};

TEST_F(LateGamesTest, games_that_begin_during_a_battle_open_after_it) {
    BattleFrame* raid = BattleFrame::Instance();
    player->AttackPlayer(sample::FirstSimulated);
    ASSERT_TRUE(until([=, this] { return game->GetState() == StateRaid && raid->IsShow(); }));
    receive(run);
    EXPECT_FALSE(games->IsShow());
    tap(raid, "CanvasCenter.BtnEndBattle");
    EXPECT_TRUE(until([this] { return games->IsShow(); }));
}

TEST_F(LateGamesTest, games_that_begin_before_a_battle_open_if_it_never_begins) {
    server.answer(Requests::RaidTown, [](const auto&) {});
    player->AttackPlayer(sample::FirstSimulated);
    receive(run);
    EXPECT_FALSE(games->IsShow());
    constexpr float longerThanLocks = 16;
    RequestLock::advance(longerThanLocks);
    EXPECT_TRUE(until([this] { return games->IsShow(); }));
}

}  // namespace
