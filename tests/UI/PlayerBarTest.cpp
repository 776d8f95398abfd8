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
            display.UpdatePlayerInfoData(type, false);
    }
    std::string money() { return textOf(&display, "PlayerBaseInfo.AttrCanvs.MoneyCanvs.Label"); }
};

}  // namespace

TEST_F(PlayerBarTest, numbers_count_up_or_down_to_their_new_value) {
    EXPECT_EQ(money(), "5 000");
    player->PlayerBase::SetMoney(10'000);
    display.UpdatePlayerInfoData(MoneyChanged, true);
    frames(25);
    EXPECT_EQ(money(), "7 500");
    frames(30);
    EXPECT_EQ(money(), "10 000");
    // Small changes are counted in single steps, also downwards.
    player->PlayerBase::SetMoney(9'990);
    display.UpdatePlayerInfoData(MoneyChanged, true);
    frames(4);
    EXPECT_EQ(money(), "9 996");
    frames(10);
    EXPECT_EQ(money(), "9 990");
}

TEST_F(PlayerBarTest, the_bar_shows_the_last_value_when_it_opens_again) {
    D_Control* icon = display.layout()->GetControl("PlayerBaseInfo.AttrCanvs.MoneyCanvs.Image");
    player->PlayerBase::SetMoney(8'000);
    display.UpdatePlayerInfoData(MoneyChanged, true);
    frames(5);
    EXPECT_NE(icon->getScaleX(), 1);
    player->PlayerBase::SetMoney(9'000);
    display.Show();
    frames(5);
    EXPECT_EQ(money(), "9 000");
    EXPECT_FLOAT_EQ(icon->getScaleX(), 1);
}

TEST_F(PlayerBarTest, the_shop_button_appears_when_coins_fall_below_half_the_limit) {
    auto button = [&] {
        return display.layout()->GetControl("PlayerBaseInfo.AttrCanvs.ShowGoldBtnCanvs")->isVisible();
    };
    EXPECT_FALSE(button());
    player->PlayerBase::SetMoney(4'900);
    display.UpdatePlayerInfoData(MoneyChanged, false);
    EXPECT_TRUE(button());
}

TEST_F(PlayerBarTest, the_panel_of_all_resources_unfolds) {
    D_Control* panel = display.layout()->GetControl("PlayerBaseInfo.CanvasResInfo");
    EXPECT_FALSE(panel->isVisible());
    player->SetMeritWealth(2'500'000);
    tap(&display, "PlayerBaseInfo.AttrCanvs.ShowInfoBtnCanvs.Up");
    frames(10);
    EXPECT_TRUE(panel->IsVisibleEx());
    EXPECT_FLOAT_EQ(panel->getScaleY(), 1);
    EXPECT_EQ(textOf(&display, "PlayerBaseInfo.CanvasResInfo.MeritCanvs.Label"), "2 500 000");
    // A large amount must not cover its limit beside it.
    const auto placeOf = [&](const char* label) {
        auto* shown =
            control<D_Label>(&display, std::string("PlayerBaseInfo.CanvasResInfo.HonorCanvs.") + label);
        return shown->toWorldTransform().apply(shown->textRect());
    };
    player->SetHonorPoint(50'000'000);
    display.UpdateResInfo();
    EXPECT_EQ(textOf(&display, "PlayerBaseInfo.CanvasResInfo.HonorCanvs.MaxLabel"), "50 000 000");
    EXPECT_LT(placeOf("Label").maxX(), placeOf("MaxLabel").minX());
    tap(&display, "PlayerBaseInfo.AttrCanvs.ShowInfoBtnCanvs.Up");
    frames(10);
    EXPECT_FALSE(panel->isVisible());
}

TEST_F(PlayerBarTest, the_bar_avoids_a_camera_cut_out) {
    D_Control* bar = display.layout()->GetControl("PlayerBaseInfo.AttrCanvs");
    float x = bar->getPosition().x;
    D_UI::Instance()->SetScreenOffset(30, 40);
    EXPECT_FLOAT_EQ(bar->getPosition().x, x - 40);
    display.Close();
    display.Show();
    EXPECT_FLOAT_EQ(bar->getPosition().x, x - 40);
    D_UI::Instance()->SetScreenOffset(0, 0);
    EXPECT_FLOAT_EQ(bar->getPosition().x, x);
}
