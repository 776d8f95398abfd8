// The flames of guilds: heroes fetch fire from other guilds, and fight against thieves.
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/GearTables.h"
#include "Classes/Logic/Flame/Flame.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/scene/NodeTips.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/NetCenter/PetsMessages.h"
#include "Classes/Net/NetCenter/RunesMessages.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/UI/Common/EventHelpFrame.h"
#include "Classes/UI/Flame/FlameBattleFrame.h"
#include "Classes/UI/Flame/FlameFrame.h"
#include "Classes/UI/Flame/FlameRewardFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_ListBox.h"
#include "server/Bag.h"
#include "server/Flame.h"
#include "server/Raid.h"
#include "tests/support/GameTest.h"
#include "tests/support/Requests.h"
#include "tests/support/Writing.h"

namespace {

struct FlameTest : GameTest {
    FlameTest() {
        enterMainCity();
        until([] { return Guild::record().guildId == NoGuild; });
        constexpr int anyGuild = 1;
        RequestJoinConsortia(anyGuild);
        until([] { return Guild::isMember(); });
        screen->Show(FlameOverview, nullptr);
        until([this] { return flame.isKnown(); });
        Messages::g_beforeHandler = [this](const Message& m) {
            if (m.id() == numberOf<MSG_RESP_FLAME_DEFEND>) told = m.as<MSG_RESP_FLAME_DEFEND>();
        };
    }
    ~FlameTest() override { Messages::g_beforeHandler = nullptr; }
    D_Canvas* row(const char* list, int i) {
        return control<D_ListBox>(screen, list)->Data(i)->Find<D_Canvas>("ItemCanvas");
    }
    void chooseAnybody(int hero = 0) {
        auto* heroes = control<D_ListBox>(screen, "InfoCanvas.HeroListBox");
        ASSERT_TRUE(until([=] { return heroes->Count() > hero; }));
        tap(heroes->Data(hero)->Find("HeroCanvs"));
        tap(screen, "InfoCanvas.CanvasBegin");
    }
    void goAfterOne(int hero = 0) {
        tap(screen, "CanvasTab_3");
        auto* thieves = control<D_ListBox>(screen, "DefendListCanvas.DefendListBox");
        ASSERT_TRUE(until([=] { return thieves->Count() > 0; }));
        tap(row("DefendListCanvas.DefendListBox", 0)->Find("DefendCanvs"));
        chooseAnybody(hero);
    }
    // Taps a button, and calls `meanwhile` while the finger is down.
    void press(D_Control* button, const std::function<void()>& meanwhile) {
        frame(20);
        const engine::Point at = middleOf(button);
        down(at);
        frame();
        meanwhile();
        up(at);
        frame();
    }
    // Enters the battle with the first thief.
    void catchOne(int hero = 0) {
        goAfterOne(hero);
        ASSERT_TRUE(until([this] { return game->GetState() == StateFlame; }));
    }

    MSG_RESP_FLAME_DEFEND told{};  // the server's last answer when a hero set out to stop a thief
    Flame& flame = *playerFlame;
    FlameFrame* screen = FlameFrame::Instance();
    FlameBattleFrame* fight = FlameBattleFrame::Instance();
};

TEST_F(FlameTest, a_hero_who_fetches_fire_cannot_be_chosen_again) {
    tap(screen, "CanvasTab_2");
    auto* clubs = control<D_ListBox>(screen, "GrabListCanvas.GrabListBox");
    ASSERT_TRUE(until([=] { return clubs->Count() > 1; }));
    D_Control* fetch = nullptr;  // the player's own guild has no such button
    for (int i = 0; !fetch || !fetch->isVisible(); ++i)
        fetch = row("GrabListCanvas.GrabListBox", i)->Find("GrabCanvs");
    tap(fetch);
    auto* heroes = control<D_ListBox>(screen, "InfoCanvas.HeroListBox");
    chooseAnybody();
    const int free = heroes->Count();
    EXPECT_TRUE(until([=] { return heroes->Count() == free - 1; }));
    EXPECT_EQ(flame.grabs(), Flame::Tries - 1);
    EXPECT_TRUE(until([this] {
        return control<D_ListBox>(screen, "InfoCanvas.GrabCanvas.GrabHeroListBox")->Count() == 1;
    }));
}

TEST_F(FlameTest, the_chosen_thief_is_kept_while_the_help_is_open) {
    tap(screen, "CanvasTab_3");
    auto* thieves = control<D_ListBox>(screen, "DefendListCanvas.DefendListBox");
    ASSERT_TRUE(until([=] { return thieves->Count() > 0; }));
    EXPECT_TRUE(isShown(screen, "SelfInfoCanvs"));
    tap(row("DefendListCanvas.DefendListBox", 0)->Find("DefendCanvs"));
    auto* heroes = control<D_ListBox>(screen, "InfoCanvas.HeroListBox");
    ASSERT_TRUE(until([=] { return heroes->Count() > 0; }));
    tap(screen, "InfoImg");
    ASSERT_FALSE(screen->IsShow());
    tap(EventHelpFrame::Instance(), "BackImg");
    ASSERT_TRUE(screen->IsShow());
    EXPECT_TRUE(until([=] { return heroes->Count() > 0; }));
    chooseAnybody();
    EXPECT_TRUE(until([this] { return game->GetState() == StateFlame; }));
}

TEST_F(FlameTest, a_tap_works_even_if_the_list_is_refreshed_during_it) {
    tap(screen, "CanvasTab_3");
    auto* thieves = control<D_ListBox>(screen, "DefendListCanvas.DefendListBox");
    ASSERT_TRUE(until([=] { return thieves->Count() > 1; }));
    press(row("DefendListCanvas.DefendListBox", 1)->Find("DefendCanvs"), [this] { screen->Update(1); });
    EXPECT_TRUE(isShown(screen, "InfoCanvas"));
    // The tap is ignored if the row shows another thief by then.
    tap(screen, "BackImg");
    press(row("DefendListCanvas.DefendListBox", 0)->Find("DefendCanvs"), [this] {
        MSG_RESP_FLAME_DEFEND_LIST others{};
        others.total = 2;
        others.thieves[0].id = 7;
        receive(others);
    });
    EXPECT_TRUE(isHidden(screen, "InfoCanvas"));
}

TEST_F(FlameTest, answers_for_a_hidden_page_are_shown_when_it_opens_again) {
    MSG_RESP_FLAME_RANK clubs{};
    MSG_RESP_FLAME_DEFEND_LIST thieves{};
    MSG_RESP_FLAME_RECORD records{};
    clubs.total = thieves.total = records.total = 1;
    const struct {
        const char *tab, *list;
        uint16_t request;
        std::function<void()> answer;
    } pages[] = {
        {"CanvasTab_2", "GrabListCanvas.GrabListBox", Requests::AskForFlameClubs, [=] { receive(clubs); }},
        {"CanvasTab_3", "DefendListCanvas.DefendListBox", Requests::AskForThieves, [=] { receive(thieves); }},
        {"CanvasTab_4", "RecordCanvas.RecodeListBox", Requests::AskForFlameHelpers,
         [=] { receive(records); }}};
    for (const auto& page : pages) {
        server.answer(page.request, [](const auto&) {});
        for (const char* away : {"CanvasTab_1", "InfoImg"}) {
            auto* list = control<D_ListBox>(screen, page.list);
            list->RemoveAll();
            tap(screen, page.tab);
            tap(screen, away);
            page.answer();
            if (!screen->IsShow()) tap(EventHelpFrame::Instance(), "BackImg");
            tap(screen, page.tab);
            EXPECT_EQ(list->Count(), 1) << page.list << " after " << away;
        }
    }
}

TEST_F(FlameTest, a_fight_is_reported_once) {
    catchOne();
    ASSERT_TRUE(fight->IsShow());
    const auto& sides = SceneBattleProcessor::Instance()->policy.sides;
    ASSERT_TRUE(until(
        [&] { return sides[CampAttacker].heroes.size() == 1 && sides[CampDefender].heroes.size() == 1; }));
    for (int second = 0; second < 190; ++second) fight->Update(1);  // the time is up before a hero has won
    fight->BattleEnd(true);                                         // a victory after that doesn't count
    frame(5);
    EXPECT_EQ(server.count(Requests::ReportThief), 1);
    tap(fight, "CanvasWinFlag.CanvasReportExit");
    frame(5);
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_TRUE(screen->IsShow());
}

TEST_F(FlameTest, a_late_answer_does_not_block_the_next_battle) {
    server.answer(Requests::StopThief, [](const auto&) {});
    goAfterOne();
    EXPECT_TRUE(player->GetBattleRequest());
    frame(600);
    receive(MSG_RESP_FLAME_DEFEND{});  // the answer arrives late
    EXPECT_TRUE(until([this] { return server.count(Requests::ReportThief) == 1; }))
        << "others think that he is fought";
    player->AttackPlayer(sample::FirstSimulated);
    EXPECT_TRUE(until([this] { return game->GetState() == StateRaid; }));
    game->SetGameState(StateMainCity);
}

TEST_F(FlameTest, game_and_server_compute_the_same_fight) {
    const SceneBattleProcessor& battle = *SceneBattleProcessor::Instance();
    sample::Account& me = server.account();
    // One hero gets a verse, another one a pet, and all have a guardian.
    constexpr uint16_t pet = 40001;
    uint16_t line = 1;
    while (!gearTables().GetConsumeItemInfo(line)) ++line;
    sample::put(me, line, 4);
    letWrite(me, 1);
    for (int place = 1; place <= 4; ++place) RequestInlayHeroPosy(InlayIntoEmpty, 1, line, place);
    RequestPetPossessionHero(pet, 2);
    RequestProtectorActivate(1);
    ASSERT_TRUE(
        until([this] { return player->GetHeroById(1)->HasPosys() && player->GetHeroById(2)->companion; }));
    int victories = 0, defeats = 0;
    for (int i = 0; i < 6; ++i) {
        SCOPED_TRACE(i);
        const int before = flame.info().value;
        catchOne(i);
        const auto seen = sample::flameFight(me, told, me.get<sample::Raid>().seed).play();
        int frames = 0;
        ASSERT_TRUE(until([&] { return !battle.IsEnd(); }));
        ASSERT_TRUE(until([&] {
            if (battle.IsEnd()) return true;
            frames = battle.GetCurrFPS();
            return false;
        }));
        EXPECT_FLOAT_EQ(seen.seconds, float(frames) / 30);
        frame(10);
        // The screen shows the same result and reward as the servers.
        const bool won = fight->get("CanvasWinFlag.Pane.CanvasResult.LabelResult")->IsVisibleEx();
        ++(won ? victories : defeats);
        EXPECT_EQ(seen.winner > 0, won);
        EXPECT_EQ(flame.info().value, before + won);
        EXPECT_EQ(fight->get("CanvasWinFlag.Pane.CanvasGain")->IsVisibleEx(), won);
        if (won) {
            EXPECT_EQ(textOf(fight, "CanvasWinFlag.Pane.CanvasGain.Pledges.Label"), "+ 10");
            EXPECT_EQ(textOf(fight, "CanvasWinFlag.Pane.CanvasGain.Flame.Label"),
                      std::to_string(before + 1) + "/100");
        }
        tap(fight, "CanvasWinFlag.CanvasReportExit");
        ASSERT_TRUE(until([this] { return game->GetState() == StateMainCity; }));
    }
    EXPECT_GT(victories, 0);
    EXPECT_GT(defeats, 0);
}

TEST_F(FlameTest, a_higher_flame_gives_a_larger_reward) {
    frame(60);                           // until all requested data has arrived
    MSG_RESP_CONSORTIACHATBRO nights{};  // defences of the guild's hill, without a reward
    nights.kind = nights.DefendValues;
    nights.guildId = Guild::record().guildId;
    receive(nights);
    MSG_RESP_FLAME_INFO m{};
    m.userId = player->GetUserId();
    m.left = 3'600, m.value = 60, m.most = 100;
    receive(m);
    EXPECT_EQ(flame.reward().honor, 900);  // more than half full
    m.rewardWaits = 1, m.rewardValue = 90, m.rewardRow = 1;
    receive(m);
    EXPECT_EQ(flame.reward().honor, 1'800);
    const auto hangsOverTheClub = [this] {
        frame(60);
        const Building* house = player->GetBuildingByBaseId(Houses::ClubHouse);
        const engine::Node* bubble = NodeTips::find(house->GetNode(), Tip::Gather);
        return bubble && bubble->isVisible();
    };
    EXPECT_TRUE(hangsOverTheClub());
    receive(MSG_RESP_FLAME_REWARD{.honor = 1'800, .keepsakes = 1'800});
    EXPECT_EQ(flame.info().rewardWaits, 0);
    EXPECT_FALSE(hangsOverTheClub());
    EXPECT_TRUE(FlameRewardFrame::Instance()->IsShow());
    tap(FlameRewardFrame::Instance(), "SubMitCanvas");
    EXPECT_TRUE(screen->IsShow());
}

}  // namespace
