// Defences of the town: against five nights of attacks, and against invading heroes.
#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <set>

#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/GearTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Defence/Defence.h"
#include "Classes/Logic/HeroBattle/HeroBattle.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Net/NetCenter/DefenceMessages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/NetCenter/PetsMessages.h"
#include "Classes/Net/NetCenter/RunesMessages.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Defence/DefendsiveBattleWatchFrame.h"
#include "Classes/UI/Defence/DefensiveBattleFrame.h"
#include "Classes/UI/Defence/DefensiveBattleReportFrame.h"
#include "Classes/UI/Dungeons/CleanHeroSetting.h"
#include "Classes/UI/HeroBattle/HeroBattleFrame.h"
#include "Classes/UI/HeroBattle/HeroBattleWatchFrame.h"
#include "Classes/UI/Interlude/InterludeFrame.h"
#include "Classes/UI/Mail/EmailFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_Progress.h"
#include "server/Bag.h"
#include "server/Barracks.h"
#include "server/Raid.h"
#include "server/Runes.h"
#include "server/ServerBattle.h"
#include "tests/support/GameTest.h"
#include "tests/support/Writing.h"

namespace {

const std::string Page1 = "CanvsMain.CanvasPage_1.";  // begins the paths of controls on both entry screens
constexpr int TwentySeconds = 600;  // frames, after which the game no longer waits for an answer

// A server that accepts connections and never answers.
struct SilentServer {
    SilentServer() {
        sockaddr_in any{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t length = sizeof any;
        auto* name = reinterpret_cast<sockaddr*>(&any);
        if (bind(line, name, length) || listen(line, 8) || getsockname(line, name, &length)) std::abort();
        address = "http://127.0.0.1:" + std::to_string(ntohs(any.sin_port)) + "/";
    }
    ~SilentServer() { close(line); }

    const int line = socket(AF_INET, SOCK_STREAM, 0);
    std::string address;
};

struct DefenceTest : GameTest {
    DefenceTest() { enterMainCity(); }
    ~DefenceTest() override {
        for (BaseFrame* screen : std::initializer_list<BaseFrame*>{night, report, nights, invaders, invasion})
            screen->Close();
        if (game->GetState() != StateMainCity) game->SetGameState(StateMainCity);
    }
    void ignore(uint16_t request) {  // the server no longer answers this request
        server.answer(request, [](const auto&) {});
    }
    bool isAttacked() const { return SceneBattleProcessor::Instance()->policy.GetObjectNum(CampAttacker); }
    void hold() {  // waits until all attackers have come and died
        ASSERT_TRUE(until([&] { return isAttacked(); }));
        ASSERT_TRUE(until([&] { return !isAttacked(); }));
    }
    void chooseInvader() {
        invasion->Show();
        ASSERT_TRUE(until([&] { return player->heroBattleAttempts > 0; }));
        auto* offered = control<D_ListBox>(invasion, "CanvsMain.CanvasPageHero.ListBoxBattleHero");
        tap(offered->Data(0)->Find("CanvasItem"));
    }
    void startInvasion() {
        chooseInvader();
        tap(invasion, Page1 + "ButtonStart");
    }
    // Beats an invader. Returns while the screen is still waiting for the server's answer with the reward.
    void beatInvader() {
        startInvasion();
        ASSERT_TRUE(until([&] { return game->GetState() == StateHeroInvasion; }));
        hold();
        ASSERT_TRUE(until([&] { return invaders->status() == WatchWaitReward; }));
    }
    // Starts a replay from a battle report, and cancels it before the video has arrived.
    void leaveReplay() {
        const SilentServer videos;
        const std::string usual = std::exchange(clientConfig().videoPull, videos.address);
        EmailFrame* mail = EmailFrame::Instance();
        mail->Show();
        auto* reports = control<D_ListBox>(mail, "EMailCanvss.CanvasMain.BattleListBox");
        ASSERT_TRUE(until([=] { return reports->Count() > 0; }));
        frame(20);  // until the window has opened fully
        tap(reports->Data(0)->Find("ItemCanvas.ImgPlay"));
        seconds(0.2f);  // until the loading screen covers the letters
        InterludeFrame* interlude = InterludeFrame::Instance();
        interlude->Update(7);  // after these seconds the player can turn back
        ASSERT_FALSE(mail->IsShow());
        tap(interlude, "CanvasBack");
        EXPECT_TRUE(mail->IsShow());
        mail->Close();
        clientConfig().videoPull = usual;
        seconds(1);
    }

    DefensiveBattleFrame* nights = DefensiveBattleFrame::Instance();
    DefendsiveBattleWatchFrame* night = DefendsiveBattleWatchFrame::Instance();
    DefensiveBattleReportFrame* report = DefensiveBattleReportFrame::Instance();
    HeroBattleFrame* invasion = HeroBattleFrame::Instance();
    HeroBattleWatchFrame* invaders = HeroBattleWatchFrame::Instance();
};

TEST_F(DefenceTest, a_level_is_won_after_five_nights) {
    nights->Show();
    tap(nights, Page1 + "ButtonStart");
    ASSERT_TRUE(until([&] { return game->GetState() == StateDefence; }));
    EXPECT_FALSE(nights->IsShow());
    EXPECT_EQ(ChoosePlayer::Instance()->GetBuildingCount(), player->GetBuildingCount());
    EXPECT_EQ(ChoosePlayer::Instance()->GetHeroList().size(), player->GetHeroList().size());
    EXPECT_EQ(night->status(), WatchPrepare);
    EXPECT_EQ(server.count(Requests::SendAttackers), 0);
    const int first = playerDefence->currentNight, last = first + 4;
    ASSERT_TRUE(until([&] { return night->status() == WatchBattle; }));
    EXPECT_EQ(textOf(night, "CanvasCenter.CanvasTime.LabelTip"), GetTextInfo(Texts::FightEndsIn));
    for (int now = first; now <= last; ++now) {
        hold();
        ASSERT_TRUE(until([&] { return playerDefence->currentNight > now || report->IsShow(); }));
        EXPECT_EQ(server.count(Requests::FinishBattle), now - first + 1);
    }
    EXPECT_EQ(playerDefence->currentNight, last);
    EXPECT_TRUE(report->IsShow());
    EXPECT_EQ(server.count(Requests::SendAttackers), 5);
    EXPECT_EQ(server.count(Requests::OpenBox), 5);  // one for each night
    tap(report, "BtnReturnHome");
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_TRUE(nights->IsShow());
    EXPECT_TRUE(playerDefence->isOpen(last + 1));
}

// Rewards of defences depend on the servers' simulation. Everything that decides a battle has to be the same
// there.
struct SameFightTest : DefenceTest {
    // Gives the player all that could make the two fights different: one hero gets a line of a verse, then a
    // rune that replaces it, and a pet. All heroes get a guardian, and another hero is posted in a tower.
    void prepare() {
        constexpr uint8_t poet = 1, guard = 6;
        constexpr uint16_t pet = 40001;
        const auto firstItemFrom = [](uint16_t item) {
            while (!gearTables().GetConsumeItemInfo(item)) ++item;
            return item;
        };
        letWrite(me, poet);
        const uint16_t items[] = {firstItemFrom(1), firstItemFrom(LastLine + 1)};
        for (int i = 0; i < int(std::size(items)); ++i) {
            sample::put(me, items[i], 1);
            RequestInlayHeroPosy(InlayIntoEmpty, poet, items[i], i + 1);
        }
        RequestPetPossessionHero(pet, poet);
        RequestProtectorActivate(1);
        uint16_t tower = 0;
        for (const auto& [id, house] : player->GetBuildingList())
            if (house->takesCrew() && !tower) tower = uint16_t(id);
        RequestBuildingBindHero(tower, {guard});
        frame(200);  // time enough for the answers to all requests
        ASSERT_TRUE(player->GetHeroById(poet)->companion);
        ASSERT_TRUE(player->GetHeroById(guard)->tower);
    }
    // Watches a battle, and compares its end with that of the simulation.
    void watch(E_Game_State state, const std::function<bool()>& isOver) {
        SCOPED_TRACE(gameState(state).name);
        ASSERT_TRUE(until([&] { return game->GetState() == state; }));
        const std::shared_ptr<sample::ServerBattle> simulation = me.get<sample::Raid>().simulation;
        ASSERT_TRUE(simulation);
        // Such a battle takes longer than `until` waits.
        for (int i = 0; i < 40 && !isOver(); ++i) until(isOver);
        ASSERT_TRUE(isOver());
        EXPECT_TRUE(simulation->checksumsMatch());
        for (const auto& [yard, kinds] : me.get<sample::Barracks>().soldiers)
            for (auto [kind, count] : kinds)
                EXPECT_EQ(count, player->GetTrainedSoldiers().at(yard).at(kind)) << kind;
        for (const auto& [id, hero] : player->GetHeroList())
            EXPECT_EQ(me.get<sample::Heroes>().recover.contains(uint8_t(id)), hero->reviveTime > 0) << id;
    }

    sample::Account& me = server.account();
};

TEST_F(SameFightTest, game_and_server_compute_the_same_fight) {
    prepare();
    startInvasion();
    watch(StateHeroInvasion, [&] { return invaders->status() == WatchBattleReport; });
    tap(invaders, "ResultCanvas.BtnReturnHome");
    invasion->Close();
    playerDefence->AttackDefensiveBattle(1);
    watch(StateDefence, [&] { return report->IsShow(); });
    EXPECT_EQ(playerDefence->currentNight, 5);
}

TEST_F(DefenceTest, a_bar_shows_the_time_until_the_next_attempt) {
    nights->Show();
    const auto* bar = nights->get<D_Progress>(Page1 + "CountCanvs.CountProgress1");
    const int whole = defenceTables().defensiveBattleLimits().CD;
    constexpr uint32_t tooLong = 0x80000000;
    for (auto [seconds, filled] : std::map<uint32_t, int>{{0, whole}, {60, whole - 60}, {tooLong, 0}}) {
        receive(MSG_RESP_INSTANCE_INFO{.seconds = seconds});
        EXPECT_EQ(bar->GetCurrentValue(), filled) << seconds;
    }
}

TEST_F(DefenceTest, the_best_night_is_zero_before_the_first_win) {
    // The screen keeps the level that a player has chosen, so that this test needs another player.
    player->SetUserId(player->GetUserId() + 1);
    for (auto [night, best] : std::map<uint16_t, std::string>{{0, "0"}, {1, "1-1"}, {7, "2-2"}}) {
        receive(MSG_RESP_INSTANCE_INFO{.attempts = 3, .cleared = night});
        nights->Show();
        EXPECT_EQ(textOf(nights, Page1 + "LabelDoneNum"), best);
        nights->Close();
    }
}

TEST_F(DefenceTest, quick_taps_sweep_a_level_only_once) {
    playerDefence->highestWon = 5;
    UserLocalData::Instance()->heroes(LocalSweepHeroes) = {1};
    CleanHeroSetting* heroes = CleanHeroSetting::Instance();
    heroes->Show(SweepsDefence, 1);
    ASSERT_TRUE(playerItemUse->CanUseItem(DefenceTicket));
    for (int quick = 0; quick < 2; ++quick) {
        tap(heroes, "CanvsMain.CanvasRight.CanvasStart");
        receive(MSG_RESP_INSTANCE_INFO{.seconds = 60});  // after the sweep no attempt is left
    }
    EXPECT_FALSE(AlertFrame::Instance()->IsShow());
    frame(30);  // a second request would arrive within this time
    EXPECT_EQ(server.count(Requests::SweepNight), 1);

    // Without an attempt, "Again" leads back to the town and its music, and offers to use a ticket.
    ASSERT_TRUE(until([this] { return report->IsShow(); }));
    receive(MSG_RESP_INSTANCE_INFO{.seconds = 60});
    tap(report, "CleanCanvs.CleanBtn");
    EXPECT_FALSE(report->IsShow());
    EXPECT_EQ(AudioManager::Instance()->music(), uint16_t(Music::Home));
    tap(AlertFrame::Instance(), "CanvasMain.SubMitCanvas");
    ASSERT_TRUE(until([this] { return report->IsShow(); }));
    EXPECT_FALSE(Screens::isShown("ItemInfoAlertFrame")) << "It would lie behind the report";
}

TEST_F(DefenceTest, after_a_refused_start_the_window_can_be_closed) {
    ignore(Requests::BeginNight);
    nights->Show();
    tap(nights, Page1 + "ButtonStart");
    tap(nights, "CloseImg");
    EXPECT_TRUE(nights->IsShow());
    receive(MSG_RESP_INSTANCE_START{.refused = 1});
    EXPECT_FALSE(player->GetBattleRequest());
    tap(nights, "CloseImg");
    EXPECT_FALSE(nights->IsShow());
}

// Cancelling a replay must not be taken for leaving the next battle.
TEST_F(DefenceTest, a_cancelled_replay_does_not_end_the_next_defence) {
    for (const int state : {StateDefence, StateHeroInvasion}) {
        SCOPED_TRACE(state);
        leaveReplay();
        if (state == StateDefence)
            playerDefence->AttackDefensiveBattle(1);
        else
            startInvasion();
        ASSERT_TRUE(until([&] { return game->GetState() == state; }));
        frame(10);
        EXPECT_EQ(server.count(Requests::FinishBattle), 0);
        game->SetGameState(StateMainCity);
    }
}

TEST_F(DefenceTest, a_cancelled_replay_does_not_cancel_the_requested_defence) {
    ignore(Requests::BeginNight);
    playerDefence->AttackDefensiveBattle(1);
    leaveReplay();
    EXPECT_EQ(server.count(Requests::FinishBattle), 0);
    receive(MSG_RESP_INSTANCE_START{.refused = 0});
    EXPECT_EQ(game->GetState(), StateDefence);
}

TEST_F(DefenceTest, a_late_answer_does_not_start_a_defence) {
    ignore(Requests::BeginNight);
    // The answer is late: the player has started a raid meanwhile.
    playerDefence->AttackDefensiveBattle(1);
    frame(TwentySeconds);
    player->AttackPlayer(sample::FirstSimulated);
    ASSERT_TRUE(until([&] { return game->GetState() == StateRaid; }));
    receive(MSG_RESP_INSTANCE_START{.refused = 0});
    EXPECT_EQ(game->GetState(), StateRaid);
    game->SetGameState(StateMainCity);
    // The answer arrives twice: the second time the player is in his town again.
    playerDefence->AttackDefensiveBattle(1);
    receive(MSG_RESP_INSTANCE_START{.refused = 0});
    ASSERT_EQ(game->GetState(), StateDefence);
    game->SetGameState(StateMainCity);
    receive(MSG_RESP_INSTANCE_START{.refused = 0});
    EXPECT_EQ(game->GetState(), StateMainCity);
}

TEST_F(DefenceTest, a_beaten_invader_leaves_a_reward) {
    chooseInvader();
    const int attempts = player->heroBattleAttempts;
    tap(invasion, Page1 + "ButtonStart");
    ASSERT_TRUE(until([&] { return game->GetState() == StateHeroInvasion; }));
    // The start of the battle uses the attempt, so that a defeat uses it, too.
    EXPECT_TRUE(until([&] { return player->heroBattleAttempts == attempts - 1; }));
    EXPECT_FALSE(invasion->IsShow());
    const uint16_t hero = playerHeroBattle->hero;
    EXPECT_NE(hero, 0);
    hold();
    ASSERT_TRUE(until([&] { return invaders->status() == WatchBattleReport; }));
    EXPECT_EQ(server.count(Requests::AskForInvaders), 1);
    EXPECT_EQ(server.count(Requests::TakeInvaderReward), 1);
    tap(invaders, "ResultCanvas.BtnReturnHome");
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_TRUE(invasion->IsShow());
    EXPECT_EQ(playerHeroBattle->hero, 0);
    EXPECT_TRUE(playerHeroBattle->isBeaten(hero, false));
}

TEST_F(DefenceTest, the_report_of_a_lost_battle_lists_all_losses) {
    startInvasion();
    ASSERT_TRUE(until([&] { return isAttacked(); }));
    defeat(CampDefender);
    tap(invaders, "CanvasCenter.BtnEndBattle");
    ASSERT_TRUE(until([&] { return invaders->status() == WatchBattleReport; }));
    EXPECT_TRUE(isHidden(invaders, "ResultCanvas.EffectCanvas.CanvasPlay")) << "Victory!";
    const std::string losses = "ResultCanvas.Pane.Losses.";
    const Hero* first = nullptr;
    for (const auto& [id, hero] : player->GetHeroList())
        if (hero->site && !first) first = hero;
    ASSERT_TRUE(first);
    auto* fallen = control<D_ListBox>(invaders, losses + "Fallen");
    EXPECT_EQ(fallen->Data(0)->Find<D_Label>("One.LabelNum")->GetText(), levelText(int(first->GetLvl())));
    std::set<uint16_t> soldiers;
    for (const auto& [barracks, kinds] : player->lostSoldiers)
        for (auto [soldier, count] : kinds) soldiers.insert(soldier);
    EXPECT_EQ(fallen->Count(), int(player->lostHeroes.size() + soldiers.size())) << "and nobody is left out";
    EXPECT_EQ(textOf(invaders, losses + "Nobody"), "");
    tap(invaders, "ResultCanvas.FailBtnCavas.FailBtnReturnHome");
}

TEST_F(DefenceTest, a_player_can_leave_if_the_invader_has_no_reward) {
    ignore(Requests::TakeInvaderReward);
    beatInvader();
    receive(MSG_RESP_HERO_INVADE_REWARD{.refused = 1});
    tap(invaders, "ResultCanvas.BtnReturnHome");
    EXPECT_EQ(game->GetState(), StateMainCity);
}

TEST_F(DefenceTest, a_player_can_leave_if_the_reward_never_arrives) {
    ignore(Requests::TakeInvaderReward);
    beatInvader();
    tap(invaders, "CanvasCenter.BtnEndBattle");
    EXPECT_EQ(game->GetState(), StateHeroInvasion);  // the answer may still arrive
    // After this time the screen no longer waits for the answer.
    frame(200);
    tap(invaders, "CanvasCenter.BtnEndBattle");
    EXPECT_EQ(game->GetState(), StateMainCity);
}

TEST_F(DefenceTest, a_player_can_leave_if_the_invaders_never_arrive) {
    ignore(Requests::AskForInvaders);
    startInvasion();
    ASSERT_TRUE(until([&] { return server.count(Requests::AskForInvaders) > 0; }));
    frame(10);
    tap(invaders, "CanvasCenter.BtnEndBattle");
    ASSERT_TRUE(until([&] { return invaders->status() == WatchBattleReport; }));
    tap(invaders, "ResultCanvas.FailBtnCavas.FailBtnReturnHome");
    EXPECT_EQ(game->GetState(), StateMainCity);
}

TEST_F(DefenceTest, a_refused_invasion_can_be_tried_again) {
    ignore(Requests::FightInvader);
    chooseInvader();
    D_Control* start = invasion->get(Page1 + "ButtonStart");
    tap(start);
    EXPECT_FALSE(start->IsTouchEnable());
    Stage::Instance()->keyBackClicked();
    EXPECT_TRUE(invasion->IsShow()) << "The battle may begin at any moment";
    receive(MSG_RESP_HERO_INVADE_START{.refused = 1});
    EXPECT_TRUE(start->IsTouchEnable());
    EXPECT_TRUE(invasion->get("BackImg")->IsTouchEnable());

    // If no answer arrives, the button works again after some time.
    tap(start);
    EXPECT_FALSE(start->IsTouchEnable());
    frame(TwentySeconds);
    EXPECT_TRUE(start->IsTouchEnable());
}

}  // namespace
