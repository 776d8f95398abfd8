// Scripts find screens and controls by their names, to touch them as a player would.
#include "Classes/Platform/RemoteControl.h"

#include "Classes/Platform/Ask.h"
#include "Classes/Platform/base/AlertKinds.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/ExitFrame.h"
#include "engine/scene/Director.h"
#include "engine/scene/Host.h"
#include "engine/scene/Touch.h"
#include "tests/support/GameTest.h"

TEST_F(GameTest, scripts_find_screens_and_controls_by_name) {
    enterMainCity();
    RemoteControl::open("-");
    EXPECT_FALSE(RemoteControl::placeOf("BagFrame.ItemListBox.0"));
    RemoteControl::open("BagFrame");
    frame();
    ASSERT_TRUE(Screens::isShown("BagFrame"));
    const auto close = RemoteControl::placeOf("BagFrame.CloseImg");
    ASSERT_TRUE(close);
    const engine::Size window = engine::Director::winSize();
    EXPECT_GT(close->x, window.width / 2);
    EXPECT_LT(close->y, window.height / 4);
    EXPECT_TRUE(RemoteControl::placeOf("BagFrame.ItemListBox.0"));
    EXPECT_FALSE(RemoteControl::placeOf("BagFrame.Nobody"));
}

TEST_F(GameTest, enter_and_escape_press_the_buttons_of_a_question) {
    constexpr bool enter = true, escape = false;
    enterMainCity();
    // Taps where a key should. Returns false if there is no such place.
    const auto press = [this](bool yes) {
        const auto place = placeOfAnswer(yes);
        for (int phase : {engine::TouchDispatcher::Down, engine::TouchDispatcher::Up})
            if (place) engine::hostTouch(phase, 0, place->x, place->y);
        frame(20);
        return place.has_value();
    };
    EXPECT_FALSE(press(enter));
    EXPECT_FALSE(press(escape));
    int agreed = 0;
    const auto agree = [&](auto&) { ++agreed; };
    // `onOk` returns the action that it replaces; they are put back below.
    const auto leave = ExitFrame::onOk(AskLeaveGuild, agree), raise = ExitFrame::onOk(AskRaiseBuff, agree);
    for (E_ExitFrameType kind : {AskLeaveGuild, AskRaiseBuff, AskOther}) {
        SCOPED_TRACE(kind);
        if (kind == AskOther)
            askPlayer(Texts::Ok, [&] { ++agreed; });
        else
            ExitFrame::Instance()->Show(kind);
        agreed = 0;
        frame(20);
        EXPECT_FALSE(press(escape));  // works as the back key here
        EXPECT_TRUE(press(enter));  // if the player would lose something, "Cancel" is the highlighted button
        EXPECT_FALSE(Screens::isShown("ExitFrame"));
        EXPECT_EQ(agreed, kind != AskLeaveGuild);
    }
    ExitFrame::onOk(AskLeaveGuild, leave);
    ExitFrame::onOk(AskRaiseBuff, raise);
    for (bool key : {enter, escape}) {
        SCOPED_TRACE(key);
        Alerts::ask(AlertOwnText);
        frame(20);
        ASSERT_TRUE(Alerts::shownKind());
        EXPECT_TRUE(press(key));
        EXPECT_FALSE(Alerts::shownKind());
    }
}
