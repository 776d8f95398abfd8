// The screen of the town: its menus, icons and side panel, and what it announces.
#include <algorithm>

#include "Classes/Data/MagicTables.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Data/TaskTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Friends/FriendLove.h"
#include "Classes/Logic/Friends/Friends.h"
#include "Classes/Logic/Object/INode.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/SelfScene.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Shop/ShopFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "tests/UI/CityTest.h"

namespace {

constexpr int TwoSeconds = 60;  // in frames; an achievement would be shown within this time

int someAchievement() {
    int task = 1;
    while (!taskTables().GetTaskInfo(uint16_t(task))) ++task;
    return task;
}

}  // namespace

TEST_F(CityTest, the_town_shows_name_battle_power_and_free_builders) {
    EXPECT_EQ(textOf("ForceCanvs.NameLabel"), "Tilda");
    EXPECT_EQ(textOf("ForceCanvs.ForceLabel"), "24 600");
    EXPECT_EQ(textOf("FarmerCanvs.Label"), "4/4");
    EXPECT_TRUE(isShown(city, "CashRewardCanvas"));
    first(HouseKind::PennyMill)->SetWorkTime(60);
    player->UpdatePlayerData(VipChanged);
    EXPECT_EQ(textOf("FarmerCanvs.Label"), "3/4");
    EXPECT_TRUE(isShown(city, "FarmerCanvs.BtnImg"));
    player->SetBuildingQueueMax(MostBuilders);
    player->UpdatePlayerData(VipChanged);
    EXPECT_TRUE(isHidden(city, "FarmerCanvs.BtnImg")) << "he can't buy a sixth builder";
}

// An icon that shines all the time, or among many others, is soon overlooked.
TEST_F(CityTest, icons_shine_one_at_a_time_for_some_seconds) {
    // An effect is an `INode` among the icon's parts.
    const auto glints = [this](const char* icon) {
        const auto& parts = control<D_Control>(city, icon)->children();
        return std::any_of(parts.begin(), parts.end(),
                           [](engine::Node* part) { return dynamic_cast<INode*>(part) != nullptr; });
    };
    const char *rewards = "CashRewardCanvas", *fair = "NewActivityExCanvas";
    constexpr int visits = 8;  // in so many visits each icon has its turn
    bool haveRewardsGlinted = false, hasFairGlinted = false;
    for (int visit = 0; visit < visits; ++visit) {
        city->Close();
        city->ShowFrame();
        EXPECT_FALSE(glints(rewards) && glints(fair));
        haveRewardsGlinted |= glints(rewards);
        hasFairGlinted |= glints(fair);
    }
    EXPECT_TRUE(haveRewardsGlinted && hasFairGlinted);
    EXPECT_TRUE(until([&] { return !glints(rewards) && !glints(fair); }));
}

TEST_F(CityTest, the_side_panel_is_hidden_while_a_building_is_selected) {
    choose(first(HouseKind::DrillYard));
    EXPECT_TRUE(isHidden(city, "ShowHiddenBtn"));
    EXPECT_TRUE(isHidden(city, "HiddenBtnCanvas"));
    choose(nullptr);
    EXPECT_TRUE(isShown(city, "ShowHiddenBtn"));
    tap(city, "ShowHiddenBtn");
    seconds(1);
    EXPECT_TRUE(isShown(city, "HiddenBtnCanvas"));
    EXPECT_TRUE(isHidden(city, "ShowHiddenBtn"));
    choose(nullptr);
    EXPECT_TRUE(isHidden(city, "HiddenBtnCanvas"));
    EXPECT_TRUE(isShown(city, "ShowHiddenBtn"));
}

TEST_F(CityTest, after_a_battle_the_camera_shows_the_town) {
    NormalMap* hill = SceneManager::GetInstance()->GetSelfScene()->map();
    const auto view = [&] { return hill->GetViewRect().origin; };
    const engine::Point town = view();
    hill->CameraMoveTo(0, 0, 0);
    ASSERT_NE(view(), town);
    GameLogic::Instance()->SetGameState(StateRaid);
    GameLogic::Instance()->SetGameState(StateMainCity);
    EXPECT_EQ(view(), town);
}

TEST_F(CityTest, the_side_panel_opens_once_and_closes_by_itself) {
    EXPECT_TRUE(until([this] { return isShown(city, "HiddenBtnCanvas"); }));
    EXPECT_TRUE(until([this] {
        EXPECT_FALSE(isShown(city, "ShowHiddenBtn") && isShown(city, "HiddenBtnCanvas"));
        return isShown(city, "ShowHiddenBtn");
    }));
    city->Close();
    city->Show();
    seconds(1);
    EXPECT_TRUE(isHidden(city, "HiddenBtnCanvas"));
}

TEST_F(CityTest, new_spells_are_announced_until_the_player_has_seen_each) {
    constexpr uint16_t firecracker = 3, hailOfPeas = 6;
    for (int spell : {firecracker, hailOfPeas, firecracker}) city->UnLockMagic(spell);
    const auto see = [&](uint16_t spell) {
        const char* window = "GuideFrameMagicUnLock";
        tap(city, "MagicCanvas");
        ASSERT_TRUE(Screens::isShown(window));
        const T_MagicInfo* row = magicTables().GetMagicInfo(spell);
        EXPECT_EQ(control<D_Label>(Screens::get(window), "CanvasMain.ContentCanvs.TitleLabel")->GetText(),
                  GetTextInfo(uint32_t(row->Levels[0].NameID)));
        Screens::close(window);
    };
    see(firecracker);
    EXPECT_TRUE(isShown(city, "MagicCanvas"));
    see(hailOfPeas);
    EXPECT_TRUE(isHidden(city, "MagicCanvas"));
}

TEST_F(CityTest, a_feature_can_add_an_icon_without_moving_the_others) {
    // Features can't remove their icons. So this icon outlives the test, which hides it at the end.
    static bool isHot = false;
    static int opened = 0;
    City::addIcon({.name = "BreadCanvas",
                   .picture = "ui/res/main/letter.png",
                   .open = [] {},
                   .state = [] { return CityIcon{.shown = isHot}; }});
    City::addIcon({.name = "TeaCanvas",
                   .picture = "ui/res/main/letter.png",
                   .open = [] { ++opened; },
                   .state = [] { return CityIcon{.shown = isHot, .time = "1h", .news = true}; }});
    // Returns an icon's position. The higher the icon is on the screen, the greater is the value.
    const auto place = [this](const std::string& name) {
        const auto* icon = control<D_Control>(city, name);
        return std::pair(icon->getPositionY(), icon->getPositionX());
    };
    City::refresh();
    EXPECT_TRUE(isHidden(city, "TeaCanvas"));
    const auto fair = place("NewActivityExCanvas"), week = place("SevenDayCanvas");
    isHot = true;
    City::refresh();
    EXPECT_EQ(place("NewActivityExCanvas"), fair);
    EXPECT_EQ(place("SevenDayCanvas"), week);
    EXPECT_EQ(textOf("TeaCanvas.TimeLabel"), "1h");
    EXPECT_TRUE(isShown(city, "TeaCanvas.ImgBk"));
    EXPECT_TRUE(isHidden(city, "BreadCanvas.ImgBk"));
    EXPECT_LT(place("TeaCanvas"), place("BreadCanvas"));  // news doesn't change its place
    tap(city, "TeaCanvas");
    EXPECT_EQ(opened, 1);
    isHot = false;
}

TEST_F(CityTest, an_achievement_is_shown_once_the_open_window_has_closed) {
    const int task = someAchievement();
    Screens::show("SettingFrame");
    for (int i = 0; i < 2; ++i) city->AchievementTaskCompleted(task);
    frame(TwoSeconds);
    EXPECT_TRUE(isHidden(city, "ImageAchievementPlay"));
    Screens::close("SettingFrame");
    EXPECT_TRUE(until([this] { return isShown(city, "ImageAchievementPlay"); }));
    EXPECT_TRUE(until([this] { return isHidden(city, "ImageAchievementPlay"); }));
    for (int i = 0; i < TwoSeconds; ++i) {
        frame();
        ASSERT_TRUE(isHidden(city, "ImageAchievementPlay")) << "it is shown a second time";
    }
}

TEST_F(CityTest, no_achievement_is_shown_while_a_building_is_being_placed) {
    auto* shop = ShopFrame::Instance();
    shop->Show(ShopHouses);
    city->AchievementTaskCompleted(someAchievement());
    // Buildings that the player can build are listed first.
    tap(control<D_ListBox>(shop, "SubCanvas.SubListBox")->Data(0)->Find("Card_1.Front"));
    frame(TwoSeconds);
    SelfScene* home = SceneManager::GetInstance()->GetSelfScene();
    ASSERT_FALSE(shop->IsShow());
    EXPECT_TRUE(home->GetTestAddNode());
    EXPECT_TRUE(isHidden(city, "ImageAchievementPlay"));
    home->CancelTestAddBuilding();
    EXPECT_TRUE(until([this] { return isShown(city, "ImageAchievementPlay"); }));
}

TEST_F(CityTest, only_one_menu_is_open) {
    tap(city, "AttackCanvas.AttackImg");
    EXPECT_TRUE(isShown(city, "ShowAttackMoreBtnCanvas"));
    EXPECT_TRUE(isShown(city, "ShowAttackMoreBtnCanvas.MultiPveCanvas"));
    tap(city, "AttackCanvas.HeroBtnCanvas");
    EXPECT_TRUE(isHidden(city, "ShowAttackMoreBtnCanvas"));
    EXPECT_TRUE(isShown(city, "ShowHeroMoreBtnCanvas"));
}

TEST_F(CityTest, features_can_add_to_the_number_on_a_button) {
    // Clears all other things that this button counts.
    *playerFriends = {};
    *playerFriendLove = {};
    static int letters = 0;  // the counter outlives this test
    City::addCounter(TipRooms, [] { return letters; });
    constexpr int ignored = 99;  // this badge is always counted
    letters = 3;
    city->ReflashTip(TipRooms, ignored);
    EXPECT_EQ(textOf("CanvasShop.RoomCanvas.NumCanvas.NameLabel"), "3");
    letters = 0;
    city->ReflashTip(TipRooms, ignored);
    EXPECT_TRUE(isHidden(city, "CanvasShop.RoomCanvas.NumCanvas"));
}
