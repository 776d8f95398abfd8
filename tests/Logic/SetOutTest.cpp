// If the server never answers a request for a battle, the player can go on without another login.
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Defence/Defence.h"
#include "Classes/Logic/Dungeons/Dungeons.h"
#include "Classes/Logic/GuildBoss/GuildBoss.h"
#include "Classes/Logic/League/League.h"
#include "Classes/Logic/Player/Entrances.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Defence/DefensiveBattleFrame.h"
#include "Classes/UI/Interlude/InterludeFrame.h"
#include "server/Feature.h"
#include "tests/support/GameTest.h"

namespace {

struct SetOutTest : GameTest {
    SetOutTest() { enterMainCity(); }
    ~SetOutTest() override { game->SetGameState(StateMainCity); }

    // Seconds after which the game expects no answer any more: while the loading screen is shown, and without
    // it.
    static constexpr float Lost = 30, LostWithoutScreen = 15;
    InterludeFrame* interlude = InterludeFrame::Instance();  // the loading screen
};

TEST_F(SetOutTest, after_a_lost_answer_the_next_battle_can_be_requested) {
    constexpr int64_t neighbour = sample::FirstSimulated;
    constexpr bool paid = false;
    const struct {
        uint16_t request;
        std::function<void()> setOut;
    } modes[] = {
        {Requests::VisitTown, [this] { player->VisitPlayer(neighbour, EntranceNone); }},
        {Requests::FindLeagueRival, [] { League::AttackLeague(League::NextTown); }},
        {Requests::EnterDungeon, [] { AttackDungen(1); }},
        {Requests::BeginNight, [] { playerDefence->AttackDefensiveBattle(1); }},
        {Requests::FightClubBoss, [] { playerGuildBoss->EnterConsortiaBoss(paid); }},
    };
    for (const auto& mode : modes) {
        SCOPED_TRACE(mode.request);
        server.answer(mode.request, [](const auto&) {});
        mode.setOut();
        EXPECT_TRUE(until([&] { return server.count(mode.request) == 1; }));
        EXPECT_TRUE(player->GetBattleRequest());
        if (interlude->IsShow()) {
            interlude->Update(Lost + 1);
            tap(interlude, "CanvasBack");
            seconds(1);
        } else {
            RequestLock::advance(LostWithoutScreen + 1);
        }
        EXPECT_FALSE(player->GetBattleRequest());
        EXPECT_FALSE(interlude->IsShow());
        EXPECT_EQ(game->GetState(), StateMainCity);
    }
    player->AttackPlayer(neighbour);
    EXPECT_TRUE(until([this] { return game->GetState() == StateRaid; }));
}

TEST_F(SetOutTest, a_cancelled_search_ends_even_if_the_server_never_answers) {
    server.answer(Requests::FindLeagueRival, [](const auto&) {});
    League::AttackLeague(League::NextTown);
    ASSERT_TRUE(until([&] { return server.count(Requests::FindLeagueRival) == 1; }));
    interlude->Update(Battles::SearchSeconds + 1);
    tap(interlude, "CanvasBack");
    EXPECT_TRUE(interlude->IsShow());  // the answer may still arrive
    interlude->Update(Lost);
    seconds(1);
    EXPECT_FALSE(interlude->IsShow());
    EXPECT_FALSE(player->GetBattleRequest());
}

// The defence is paid for, so that it still begins if the player waits for it. If he has closed its window,
// it is given up.
TEST_F(SetOutTest, a_defence_that_arrives_late_begins_only_if_the_player_waits) {
    DefensiveBattleFrame* nights = DefensiveBattleFrame::Instance();
    for (const bool waits : {true, false}) {
        SCOPED_TRACE(waits);
        std::string held;  // the request, which the server answers later
        server.answer(Requests::BeginNight, [&](const SampleServer::Request& asked) { held = asked.bytes; });
        nights->Show();
        playerDefence->AttackDefensiveBattle(1);
        ASSERT_TRUE(until([&] { return !held.empty() && !player->GetBattleRequest(); }));
        if (!waits) nights->Close();
        const int givenUp = server.count(Requests::FinishBattle);
        sample::answerRequest(server.account(),
                              Message({reinterpret_cast<const uint8_t*>(held.data()), held.size()}));
        frame(60);
        EXPECT_EQ(game->GetState(), waits ? StateDefence : StateMainCity);
        EXPECT_EQ(server.count(Requests::FinishBattle), givenUp + !waits);
        game->SetGameState(StateMainCity);
    }
}

}  // namespace
