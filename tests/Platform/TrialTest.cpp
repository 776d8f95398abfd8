// Touch scripts find what a player would touch, by its name.
#include "Classes/Platform/Trial.h"

#include "Classes/Platform/base/Screens.h"
#include "engine/scene/Director.h"
#include "tests/support/GameTest.h"

TEST_F(GameTest, scripts_know_screens_and_controls_by_name) {
    enterMainCity();
    Trial::open("-");
    EXPECT_FALSE(Trial::placeOf("BagFrame.ItemListBox.0"));
    Trial::open("BagFrame");
    frame();
    ASSERT_TRUE(Screens::isShown("BagFrame"));
    const auto close = Trial::placeOf("BagFrame.CloseImg");
    ASSERT_TRUE(close);
    const engine::Size window = engine::Director::winSize();
    EXPECT_GT(close->x, window.width / 2);
    EXPECT_LT(close->y, window.height / 4);
    EXPECT_TRUE(Trial::placeOf("BagFrame.ItemListBox.0"));
    EXPECT_FALSE(Trial::placeOf("BagFrame.Nobody"));
}
