// The loading screen between two game states.
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Dungeons/Dungeons.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Net/RoleInfo.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Dungeons/DungenMainFrame.h"
#include "Classes/UI/Interlude/InterludeCloudFrame.h"
#include "Classes/UI/Interlude/InterludeFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "tests/support/GameTest.h"

namespace {

struct InterludeTest : GameTest {
    InterludeFrame* interlude = InterludeFrame::Instance();
    const std::function<void()> timeIsUp = interlude->timeIsUp;  // restored at the end
    ~InterludeTest() override {
        interlude->timeIsUp = timeIsUp;
        interlude->Close();
    }
    static void fadeOut() { seconds(0.4f); }  // longer than the loading screen takes to fade out
    bool backIsReady() { return control<D_Canvas>(interlude, "CanvasBack")->IsTouchEnable(); }
    // The answer to the request for a battle: the other player's town.
    static void townArrives() {
        ChoosePlayer::Instance()->forBattle = true;
        MSG_RESP_ROLEINFO m{.userId = 6};  // any player would do
        setText(m.name, "Neighbour");
        receive(m);
    }
};

TEST_F(InterludeTest, after_the_back_button_a_late_answer_starts_no_battle) {
    enterMainCity();
    constexpr int backSeconds = 6;
    ASSERT_TRUE(Battles::setOut({BattlePlayer, ChoosePlayer::Instance(), backSeconds}));
    interlude->PlayStart(0);  // ignored, since the loading screen is already shown
    interlude->Update(backSeconds - 0.1f);
    EXPECT_FALSE(backIsReady());
    interlude->Update(0.2f);
    ASSERT_TRUE(backIsReady());
    EXPECT_FALSE(interlude->CheckIsBack());
    tap(interlude, "CanvasBack");
    EXPECT_FALSE(player->GetBattleRequest());

    // The answer arrives too late.
    townArrives();
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_TRUE(interlude->IsShow());
    fadeOut();
    EXPECT_FALSE(interlude->IsShow());

    // Without a tap on the back button the battle begins.
    ASSERT_TRUE(Battles::setOut({BattlePlayer, ChoosePlayer::Instance(), Battles::NoWayBack}));
    townArrives();
    EXPECT_EQ(game->GetState(), StateRaid);

    // When the player sets out for the next town, the last one is removed from the map.
    fadeOut();
    ASSERT_TRUE(Battles::setOut({BattleSearch, ChoosePlayer::Instance(), Battles::SearchSeconds}));
    EXPECT_EQ(control<D_Image>(interlude, "BkImg")->getOpacity(), 255) << "The empty map is seen";
    game->SetGameState(StateMainCity);
}

TEST_F(InterludeTest, a_window_stays_until_the_loading_screen_covers_it) {
    enterMainCity();
    DungenMainFrame* road = DungenMainFrame::Instance();
    road->Show();
    AttackDungen(1);
    ASSERT_TRUE(interlude->IsShow());
    EXPECT_TRUE(road->IsShow()) << "The town flashes between the two";
    Stage::Instance()->keyBackClicked();  // ignored, as the player is on his way
    EXPECT_TRUE(road->IsShow());
    seconds(0.2f);
    EXPECT_FALSE(road->IsShow());
    // If nothing is fading in, a window closes at once.
    interlude->Close();
    road->Show();
    AttackDungen(1);
    EXPECT_FALSE(road->IsShow());
}

TEST_F(InterludeTest, the_loading_screen_can_be_left_if_no_answer_arrives) {
    enterMainCity();
    constexpr int onlyWhenLost = 0, afterSixSeconds = 6;
    for (int backSeconds : {onlyWhenLost, afterSixSeconds}) {
        SCOPED_TRACE(backSeconds);
        interlude->PlayStart(backSeconds);
        interlude->Update(afterSixSeconds + 1);
        EXPECT_EQ(backIsReady(), backSeconds == afterSixSeconds);
        if (backIsReady()) tap(interlude, "CanvasBack");
        fadeOut();
        EXPECT_TRUE(interlude->IsShow());  // the answer may still arrive
        interlude->Update(InterludeFrame::LostSeconds);
        ASSERT_TRUE(backIsReady());
        tap(interlude, "CanvasBack");
        fadeOut();
        EXPECT_FALSE(interlude->IsShow());
    }
}

TEST_F(InterludeTest, the_loading_screen_counts_down_the_last_seconds) {
    int started = 0;
    interlude->timeIsUp = [&] { ++started; };
    interlude->PlayStartForMultiPve(InterludeCoop, nullptr);
    interlude->SetTimeDown(3);
    std::string seen;               // the numbers that were shown, each one once
    for (int i = 0; i < 40; ++i) {  // for four seconds
        interlude->Update(0.1f);
        const std::string text = textOf(interlude, "TimedownLabel");
        if (seen.empty() || seen.back() != text.back()) seen += text;
    }
    EXPECT_EQ(seen, "3210");
    EXPECT_EQ(started, 1);
    // The panel with both players fits on the narrowest screens.
    EXPECT_LE(control<D_Canvas>(interlude, "CanvsMultiInfo")->Width(), interlude->layout()->Width());
}

TEST_F(InterludeTest, clouds_open_only_after_they_have_covered_the_screen) {
    struct Map : engine::Ref {
        int changed = 0;
        void change() { ++changed; }
    };
    auto map = engine::Ptr<Map>::adopt(new Map);
    InterludeCloudFrame* clouds = InterludeCloudFrame::Instance();
    clouds->PlayStart(engine::bind(map.get(), &Map::change));
    clouds->PlayEnd();
    EXPECT_TRUE(clouds->IsPlayingStart());
    seconds(0.3f);  // the clouds need 0.4 seconds to close
    EXPECT_EQ(map->changed, 0);
    seconds(0.2f);
    EXPECT_EQ(map->changed, 1);
    EXPECT_TRUE(clouds->IsShow());
    seconds(0.5f);
    EXPECT_FALSE(clouds->IsShow());

    clouds->PlayStart(engine::bind(map.get(), &Map::change));
    clouds->Close();
    seconds(1);
    EXPECT_EQ(map->changed, 1);
}

}  // namespace
