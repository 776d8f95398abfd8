// The resource bar that several main displays share.
#include "Classes/Logic/Player/Player.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"
#include "tests/support/GameTest.h"

using namespace engine;

namespace {

struct PlayerBarTest : GameTest {
    PlayerInfoFrame& display = *GameFrame::Instance();

    PlayerBarTest() {
        enterMainCity();
        player->SetMaxMoney(10'000);
        player->SetMaxCrystal(10'000);
        player->PlayerBase::SetMoney(5'000);
        player->PlayerBase::SetCrystal(9'000);
        display.Show();
        for (int type : {MoneyChanged, MaxMoneyChanged, CrystalChanged})
            display.UpdatePlayerInfoData(type, AtOnce);
    }
    static constexpr bool AtOnce = false, Counting = true;
    // Changes the player's coins. The bar shows the new number at once, or counts up or down to it.
    void setMoney(int coins, bool counting) {
        player->PlayerBase::SetMoney(coins);
        display.UpdatePlayerInfoData(MoneyChanged, counting);
    }
    std::string money() { return textOf(&display, "PlayerBaseInfo.AttrCanvs.MoneyCanvs.Label"); }
};

}  // namespace

TEST_F(PlayerBarTest, numbers_count_up_or_down_to_their_new_value) {
    EXPECT_EQ(money(), "5 000");
    setMoney(10'000, Counting);
    frames(25);
    EXPECT_EQ(money(), "7 500");
    frames(30);
    EXPECT_EQ(money(), "10 000");
    // Small changes are counted in single steps, also downwards.
    setMoney(9'990, Counting);
    frames(4);
    EXPECT_EQ(money(), "9 996");
    frames(10);
    EXPECT_EQ(money(), "9 990");
}

TEST_F(PlayerBarTest, the_bar_shows_the_last_value_when_it_opens_again) {
    D_Control* icon = display.layout()->GetControl("PlayerBaseInfo.AttrCanvs.MoneyCanvs.Image");
    setMoney(8'000, Counting);
    frames(5);
    EXPECT_NE(icon->getScaleX(), 1);  // the icon pulses
    player->PlayerBase::SetMoney(9'000);
    display.Show();
    frames(5);
    EXPECT_EQ(money(), "9 000");
    EXPECT_FLOAT_EQ(icon->getScaleX(), 1);
}

TEST_F(PlayerBarTest, the_shop_button_appears_when_coins_fall_below_half_the_limit) {
    const D_Control* button = display.layout()->GetControl("PlayerBaseInfo.AttrCanvs.ShowGoldBtnCanvs");
    EXPECT_FALSE(button->isVisible());
    setMoney(4'900, AtOnce);
    EXPECT_TRUE(button->isVisible());
}

TEST_F(PlayerBarTest, the_panel_of_all_resources_unfolds) {
    const std::string path = "PlayerBaseInfo.CanvasResInfo.";
    const D_Control* panel = display.layout()->GetControl("PlayerBaseInfo.CanvasResInfo");
    const auto tapArrow = [&] {
        tap(&display, "PlayerBaseInfo.AttrCanvs.ShowInfoBtnCanvs.Up");
        frames(10);  // until the panel has unfolded or folded
    };
    EXPECT_FALSE(panel->isVisible());
    player->SetMeritWealth(2'500'000);
    tapArrow();
    EXPECT_TRUE(panel->IsVisibleEx());
    EXPECT_FLOAT_EQ(panel->getScaleY(), 1);
    EXPECT_EQ(textOf(&display, path + "MeritCanvs.Label"), "2 500 000");
    // A large amount must not cover its limit beside it.
    const auto placeOf = [&](const char* label) {
        const auto* shown = control<D_Label>(&display, path + "HonorCanvs." + label);
        return shown->toWorldTransform().apply(shown->textRect());
    };
    player->SetHonorPoint(50'000'000);
    display.UpdateResInfo();
    EXPECT_EQ(textOf(&display, path + "HonorCanvs.MaxLabel"), "50 000 000");
    EXPECT_LT(placeOf("Label").maxX(), placeOf("MaxLabel").minX());
    tapArrow();
    EXPECT_FALSE(panel->isVisible());
}

TEST_F(PlayerBarTest, the_bar_avoids_a_camera_cut_out) {
    const D_Control* bar = display.layout()->GetControl("PlayerBaseInfo.AttrCanvs");
    const float x = bar->getPositionX();
    constexpr int atTheLeft = 30, atTheRight = 40;
    D_UI::Instance()->SetScreenOffset(atTheLeft, atTheRight);
    EXPECT_FLOAT_EQ(bar->getPositionX(), x - atTheRight);
    display.Close();
    display.Show();
    EXPECT_FLOAT_EQ(bar->getPositionX(), x - atTheRight);
    D_UI::Instance()->SetScreenOffset(0, 0);
    EXPECT_FLOAT_EQ(bar->getPositionX(), x);
}
