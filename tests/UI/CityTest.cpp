// The main city's display: its menus, the buttons of a chosen building, and what it tells by itself.
#include "Classes/UI/MainCity/GameFrame.h"

#include "Classes/Widgets/D_Label.h"
#include "tests/support/GameTest.h"

namespace {

struct CityTest : GameTest {
    CityTest() { enterMainCity(); }

    Building* first(int type, int subType) {
        for (auto [id, building] : player->GetBuildingList())
            if (building->is(type, subType)) return building;
        return nullptr;
    }
    std::vector<int> buttonsOf(Building* building) {
        player->PickUpGameObject(building, false);
        city->RefreshTipBtn(false);
        return city->bar().shown();
    }
    std::string textOf(const std::string& path) { return control<D_Label>(city, path)->GetText(); }
    bool shows(const std::string& path) { return control<D_Control>(city, path)->IsVisibleEx(); }

    GameFrame* city = GameFrame::Instance();
};

TEST_F(CityTest, it_tells_what_the_player_has) {
    EXPECT_EQ(textOf("ForceCanvs.NameLabel"), "Tilda");
    EXPECT_EQ(textOf("ForceCanvs.ForceLabel"), "24 600");
    EXPECT_EQ(textOf("FarmerCanvs.Label"), "4/4");
    first(0, 4)->SetWorkTime(60);
    player->UpdatePlayerData(VipChanged);
    EXPECT_EQ(textOf("FarmerCanvs.Label"), "3/4");
    EXPECT_TRUE(shows("FarmerCanvs.BtnImg"));
    player->SetBuildingQueueMax(5);
    player->UpdatePlayerData(VipChanged);
    EXPECT_FALSE(shows("FarmerCanvs.BtnImg"));
}

TEST_F(CityTest, each_building_has_its_own_buttons) {
    using Kinds = std::vector<int>;
    Building* mill = first(0, 4);
    EXPECT_EQ(buttonsOf(mill), (Kinds{BtnInfo, BtnUpgrade, BtnCollect}));
    EXPECT_EQ(textOf("ButtomTitleLabel"), "Penny Mill, level 4");
    EXPECT_EQ(buttonsOf(first(0, 3)), (Kinds{BtnInfo, BtnUpgrade, BtnFunction, BtnBarracksAll}));
    EXPECT_EQ(buttonsOf(first(1, 4)), (Kinds{BtnInfo, BtnSelectRow, BtnUpgrade}));
    EXPECT_EQ(buttonsOf(first(3, 0)), Kinds{BtnDelete});

    // At work: items would finish it sooner; without them it costs credits, and the last minutes are free.
    mill->SetWorkTime(3600);
    EXPECT_EQ(buttonsOf(mill), (Kinds{BtnInfo, BtnCancel, BtnSpeedItem, BtnCollect}));
    mill->SetWorkTime(200);
    EXPECT_EQ(buttonsOf(mill), (Kinds{BtnInfo, BtnCancel, BtnSpeed, BtnCollect}));
    EXPECT_EQ(textOf("ButtomCanvas.SpeedBtn.NumLabel"), "Free");

    player->PickUpGameObject(nullptr, false);
    city->RefreshTipBtn(false);
    seconds(1);
    EXPECT_FALSE(city->IsRefreshTipBtnShow());
}

TEST_F(CityTest, menus_open_one_at_a_time_and_numbers_come_from_the_features) {
    tap(city, "AttackCanvas.AttackImg");
    EXPECT_TRUE(shows("ShowAttackMoreBtnCanvas"));
    tap(city, "AttackCanvas.HeroBtnCanvas");
    EXPECT_FALSE(shows("ShowAttackMoreBtnCanvas"));
    EXPECT_TRUE(shows("ShowHeroMoreBtnCanvas"));

    static int letters = 0;
    GameFrame::countBy(TipMail, [] { return letters; });
    letters = 3;
    city->ReflashTip(TipMail, 99);
    EXPECT_EQ(textOf("CanvasShop.EmailCanvas.NumCanvas.NameLabel"), "3");
    letters = 0;
    city->ReflashTip(TipMail, 99);
    EXPECT_FALSE(shows("CanvasShop.EmailCanvas.NumCanvas"));
}

}  // namespace
