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

struct AnswerTest : GameTest {
    static constexpr bool Enter = true, Escape = false;
    int agreed = 0;  // how often the player has agreed to a question

    AnswerTest() {
        enterMainCity();
        const auto agree = [this](auto&) { ++agreed; };
        m_leaveGuild = ExitFrame::onOk(AskLeaveGuild, agree);
        m_raiseBuff = ExitFrame::onOk(AskRaiseBuff, agree);
    }
    ~AnswerTest() override {
        ExitFrame::onOk(AskLeaveGuild, m_leaveGuild);
        ExitFrame::onOk(AskRaiseBuff, m_raiseBuff);
    }

    // Taps the button that this key stands for. Returns false if there is none.
    bool press(bool key) {
        const auto place = placeOfAnswer(key);
        for (int phase : {engine::TouchDispatcher::Down, engine::TouchDispatcher::Up})
            if (place) engine::hostTouch(phase, 0, place->x, place->y);
        frame(20);
        return place.has_value();
    }

private:
    ExitFrame::Action m_leaveGuild, m_raiseBuff;  // the game's own actions
};

TEST_F(AnswerTest, enter_and_escape_tap_nothing_without_a_question) {
    EXPECT_FALSE(press(Enter));
    EXPECT_FALSE(press(Escape));
}

TEST_F(AnswerTest, enter_taps_the_highlighted_button_of_a_question) {
    for (E_ExitFrameType kind : {AskLeaveGuild, AskRaiseBuff, AskOther}) {
        SCOPED_TRACE(kind);
        if (kind == AskOther)
            askPlayer(Texts::Ok, [&] { ++agreed; });
        else
            ExitFrame::Instance()->Show(kind);
        agreed = 0;
        frame(20);
        EXPECT_FALSE(press(Escape));  // here this key works as the back key
        EXPECT_TRUE(press(Enter));  // if the player would lose something, "Cancel" is the highlighted button
        EXPECT_FALSE(Screens::isShown("ExitFrame"));
        EXPECT_EQ(agreed, kind != AskLeaveGuild);
    }
}

TEST_F(AnswerTest, enter_and_escape_close_a_notice) {
    for (bool key : {Enter, Escape}) {
        SCOPED_TRACE(key);
        Alerts::ask(AlertOwnText);
        frame(20);
        ASSERT_TRUE(Alerts::shownKind());
        EXPECT_TRUE(press(key));
        EXPECT_FALSE(Alerts::shownKind());
    }
}
