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
            if (m.id() == numberOf<MSG_RESP_FLAME_DEFEND>) lastFight = m.as<MSG_RESP_FLAME_DEFEND>();
        };
    }
    ~FlameTest() override { Messages::g_beforeHandler = nullptr; }
    D_Canvas* row(const char* list, int i) {
        return control<D_ListBox>(screen, list)->Data(i)->Find<D_Canvas>("ItemCanvas");
    }
    // Opens the list of thieves, and waits until it has at least this number of them.
    void openThieves(int least = 1) {
        tap(screen, guardTab);
        auto* thieves = control<D_ListBox>(screen, thiefList);
        ASSERT_TRUE(until([=] { return thieves->Count() >= least; }));
    }
    // The button that opens the page on which the player chooses who stops the thief.
    D_Control* stopButton(int thief) { return row(thiefList, thief)->Find("DefendCanvs"); }
    // Sends the hero in this row of the list against the thief.
    void sendHero(int index = 0) {
        auto* heroes = control<D_ListBox>(screen, heroList);
        ASSERT_TRUE(until([=] { return heroes->Count() > index; }));
        tap(heroes->Data(index)->Find("HeroCanvs"));
        tap(screen, "InfoCanvas.CanvasBegin");
    }
    // Sends a hero to stop the first thief.
    void sendGuard(int hero = 0) {
        openThieves();
        tap(stopButton(0));
        sendHero(hero);
    }
    // Taps a button, and calls `meanwhile` while the finger is down.
    void press(D_Control* button, const std::function<void()>& meanwhile) {
        frame(20);  // until the screen has opened
        const engine::Point at = middleOf(button);
        down(at);
        frame();
        meanwhile();
        up(at);
        frame();
    }
    // Gives one of the player's heroes a verse, another one a pet, and all a guardian.
    void equipHeroes() {
        constexpr uint8_t poet = 1, petOwner = 2, anyRace = 1;
        constexpr uint16_t pet = 40001;
        constexpr int linesOfAVerse = 4;
        uint16_t line = 1;
        while (!gearTables().GetConsumeItemInfo(line)) ++line;
        sample::put(server.account(), line, linesOfAVerse);
        letWrite(server.account(), poet);
        for (int place = 1; place <= linesOfAVerse; ++place)
            RequestInlayHeroPosy(InlayIntoEmpty, poet, line, place);
        RequestPetPossessionHero(pet, petOwner);
        RequestProtectorActivate(anyRace);
        ASSERT_TRUE(until([this] {
            return player->GetHeroById(poet)->HasPosys() && player->GetHeroById(petOwner)->companion;
        }));
    }
    // Sends a hero to stop the first thief, and enters the battle.
    void beginFight(int hero = 0) {
        sendGuard(hero);
        ASSERT_TRUE(until([this] { return game->GetState() == StateFlame; }));
    }

    static constexpr auto fetchTab = "CanvasTab_2", guardTab = "CanvasTab_3";
    static constexpr auto guildList = "GrabListCanvas.GrabListBox",
                          thiefList = "DefendListCanvas.DefendListBox", heroList = "InfoCanvas.HeroListBox";

    // Watches the fight until one of the heroes has won.
    void watchFight(float& seconds) {
        constexpr float framesASecond = 30;
        const SceneBattleProcessor& battle = *SceneBattleProcessor::Instance();
        ASSERT_TRUE(until([&] { return !battle.IsEnd(); }));
        ASSERT_TRUE(until([&] {
            if (battle.IsEnd()) return true;
            seconds = float(battle.GetCurrFPS()) / framesASecond;
            return false;
        }));
    }

    // The state of a flame whose reward waits for the player.
    MSG_RESP_FLAME_INFO withReward() const {
        MSG_RESP_FLAME_INFO m{};
        m.userId = player->GetUserId();
        m.left = 3'600;  // at 0 the game would request the state again
        m.rewardWaits = 1;
        m.rewardValue = 90;
        m.rewardRow = 1;  // this row pays 20 ribbons for each point
        return m;
    }

    MSG_RESP_FLAME_DEFEND lastFight{};  // the server's last answer when a hero set out to stop a thief
    Flame& flame = *playerFlame;
    FlameFrame* screen = FlameFrame::Instance();
    FlameBattleFrame* fight = FlameBattleFrame::Instance();
};

TEST_F(FlameTest, a_hero_who_fetches_fire_cannot_be_chosen_again) {
    tap(screen, fetchTab);
    auto* clubs = control<D_ListBox>(screen, guildList);
    ASSERT_TRUE(until([=] { return clubs->Count() > 1; }));
    D_Control* fetch = nullptr;  // the player's own guild has no such button
    for (int i = 0; !fetch || !fetch->isVisible(); ++i) fetch = row(guildList, i)->Find("GrabCanvs");
    tap(fetch);
    auto* heroes = control<D_ListBox>(screen, heroList);
    sendHero();
    const int free = heroes->Count();
    EXPECT_TRUE(until([=] { return heroes->Count() == free - 1; }));
    EXPECT_EQ(flame.grabs().left, Flame::MostTries - 1);
    EXPECT_TRUE(until([this] {
        return control<D_ListBox>(screen, "InfoCanvas.GrabCanvas.GrabHeroListBox")->Count() == 1;
    }));
}

TEST_F(FlameTest, the_chosen_thief_is_kept_while_the_help_is_open) {
    openThieves();
    EXPECT_TRUE(isShown(screen, "SelfInfoCanvs"));
    server.links[player->GetUserId()].delay = 500;  // milliseconds
    tap(stopButton(0));
    EXPECT_EQ(textOf(screen, "InfoCanvas.LabelTip"), "") << "Nobody knows yet who is free";
    auto* heroes = control<D_ListBox>(screen, heroList);
    ASSERT_TRUE(until([=] { return heroes->Count() > 0; }));
    EXPECT_NE(textOf(screen, "InfoCanvas.LabelTip"), "");
    tap(screen, "InfoImg");
    ASSERT_FALSE(screen->IsShow());
    tap(EventHelpFrame::Instance(), "BackImg");
    ASSERT_TRUE(screen->IsShow());
    EXPECT_TRUE(until([=] { return heroes->Count() > 0; }));
    sendHero();
    EXPECT_TRUE(until([this] { return game->GetState() == StateFlame; }));
}

TEST_F(FlameTest, a_tap_works_even_if_the_list_is_refreshed_during_it) {
    openThieves(2);
    press(stopButton(1), [this] { screen->Update(1); });
    EXPECT_TRUE(isShown(screen, "InfoCanvas"));
    // The tap is ignored if the row shows another thief by then.
    tap(screen, "BackImg");
    press(stopButton(0), [this] {
        constexpr int64_t anotherOwner = 7;
        MSG_RESP_FLAME_DEFEND_LIST others{};
        others.total = 2;
        others.thieves[0].userId = anotherOwner;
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
    } pages[] = {{fetchTab, guildList, Requests::AskForFlameClubs, [=] { receive(clubs); }},
                 {guardTab, thiefList, Requests::AskForThieves, [=] { receive(thieves); }},
                 {"CanvasTab_4", "RecordCanvas.RecodeListBox", Requests::AskForFlameHelpers,
                  [=] { receive(records); }}};
    for (const auto& page : pages) {
        server.answer(page.request, [](const auto&) {});  // sends no answer: `page.answer` does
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

TEST_F(FlameTest, a_banner_that_was_paid_glows_each_time_the_window_opens) {
    MSG_RESP_CONSORTIAMYSELF guild = Guild::record();
    guild.banner = 1;  // costs sparks
    receive(guild);
    const auto partsOfBanner = [this] {
        screen->Close();
        screen->Show();
        return screen->get("BaseInfoCanvas.MarkImg")->children().size();
    };
    const size_t first = partsOfBanner();
    EXPECT_EQ(partsOfBanner(), first) << "its glow is missing";
}

TEST_F(FlameTest, its_time_also_runs_for_a_player_who_may_not_take_part_yet) {
    constexpr int twoSeconds = 60;  // frames
    frame(twoSeconds);              // until the server has answered all requests
    MSG_RESP_FLAME_INFO m = withReward();
    m.opensIn = 600;
    receive(m);
    frame(twoSeconds);
    EXPECT_GT(flame.opensIn(), 0);
    EXPECT_LT(flame.secondsLeft(), m.left);
}

TEST_F(FlameTest, a_fight_is_reported_once) {
    beginFight();
    ASSERT_TRUE(fight->IsShow());
    const auto& sides = SceneBattleProcessor::Instance()->policy.sides;
    ASSERT_TRUE(until(
        [&] { return sides[CampAttacker].heroes.size() == 1 && sides[CampDefender].heroes.size() == 1; }));
    constexpr int pastTheEnd = 190;  // seconds
    // The time ends before a hero has won.
    for (int second = 0; second < pastTheEnd; ++second) fight->Update(1);
    fight->BattleEnd(true);  // a victory after that doesn't count
    frame(5);
    EXPECT_EQ(server.count(Requests::ReportThief), 1);
    tap(fight, "CanvasWinFlag.CanvasReportExit");
    frame(5);
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_TRUE(screen->IsShow());
}

TEST_F(FlameTest, a_late_answer_does_not_block_the_next_battle) {
    constexpr int untilGivenUp = 600;  // frames; the game waits for an answer for a shorter time
    server.answer(Requests::StopThief, [](const auto&) {});  // no answer
    sendGuard();
    EXPECT_TRUE(player->GetBattleRequest());
    frame(untilGivenUp);
    receive(MSG_RESP_FLAME_DEFEND{});  // the answer arrives late
    EXPECT_TRUE(until([this] { return server.count(Requests::ReportThief) == 1; }))
        << "others think that he is fought";
    player->AttackPlayer(sample::FirstSimulated);
    EXPECT_TRUE(until([this] { return game->GetState() == StateRaid; }));
    game->SetGameState(StateMainCity);
}

TEST_F(FlameTest, game_and_server_compute_the_same_fight) {
    constexpr int fights = 6;  // in each fight another hero is sent
    const std::string pane = "CanvasWinFlag.Pane.";
    sample::Account& me = server.account();
    equipHeroes();
    int victories = 0, defeats = 0;
    for (int hero = 0; hero < fights; ++hero) {
        SCOPED_TRACE(hero);
        const int before = flame.info().value;
        beginFight(hero);
        const auto onServer = sample::flameFight(me, lastFight, me.get<sample::Raid>().seed).play();
        float seconds = 0;
        watchFight(seconds);
        EXPECT_FLOAT_EQ(onServer.seconds, seconds);
        frame(10);  // until the reward has arrived
        // The screen shows the same result and reward as the servers.
        const bool won = fight->get(pane + "CanvasResult.LabelResult")->IsVisibleEx();
        ++(won ? victories : defeats);
        EXPECT_EQ(onServer.winner > 0, won);
        EXPECT_EQ(flame.info().value, before + won);
        EXPECT_EQ(fight->get(pane + "CanvasGain")->IsVisibleEx(), won);
        if (won) {
            EXPECT_EQ(textOf(fight, pane + "CanvasGain.Pledges.Label"), "+ 10");
            EXPECT_EQ(textOf(fight, pane + "CanvasGain.Flame.Label"), std::to_string(before + 1) + "/100");
        }
        tap(fight, "CanvasWinFlag.CanvasReportExit");
        ASSERT_TRUE(until([this] { return game->GetState() == StateMainCity; }));
    }
    EXPECT_GT(victories, 0);
    EXPECT_GT(defeats, 0);
}

TEST_F(FlameTest, a_higher_flame_gives_a_larger_reward) {
    MSG_RESP_FLAME_INFO m{};
    m.userId = player->GetUserId();
    m.most = 100;
    m.value = 60;  // a flame that is more than half full pays 15 ribbons for each point
    receive(m);
    EXPECT_EQ(flame.reward().honor, 60 * 15);
    receive(withReward());
    EXPECT_EQ(flame.reward().honor, 90 * 20);
}

TEST_F(FlameTest, a_bubble_over_the_club_house_shows_that_a_reward_waits) {
    frame(60);                           // until all requested data has arrived
    MSG_RESP_CONSORTIACHATBRO nights{};  // defences of the guild's hill, without a reward
    nights.kind = nights.DefendValues;
    nights.guildId = Guild::record().guildId;
    receive(nights);
    receive(withReward());
    const auto hangsOverTheClub = [this] {
        frame(60);  // bubbles are updated about once a second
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
