// The main city's display: its menus, the buttons of a chosen building, and what it tells by itself.
#include "Classes/UI/Town/GameFrame.h"

#include "Classes/Data/MagicTables.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Friends/FriendLove.h"
#include "Classes/Logic/Friends/Friends.h"
#include "Classes/Logic/scene/node/NodeInfo.h"
#include "Classes/UI/Base/Screens.h"
#include "Classes/UI/Shop/ShopFrame.h"
#include "Classes/UI/Town/BuildUpgradeFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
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

TEST_F(CityTest, a_new_spell_waits_until_it_is_seen) {
    city->UnLockMagic(3);
    city->UnLockMagic(6);
    city->UnLockMagic(3);
    const auto see = [&](uint16_t spell) {
        tap(city, "MagicCanvas");
        ASSERT_TRUE(Screens::isShown("GuideFrameMagicUnLock"));
        const T_MagicInfo* row = StaticDB::Instance()->GetMagicInfo(spell);
        EXPECT_EQ(
            control<D_Label>(Screens::get("GuideFrameMagicUnLock"), "CanvasMain.ContentCanvs.TitleLabel")
                ->GetText(),
            GetTextInfo(uint32_t(row->Levels[0].NameID)));
        Screens::close("GuideFrameMagicUnLock", false);
    };
    see(3);
    EXPECT_TRUE(shows("MagicCanvas"));
    see(6);
    EXPECT_FALSE(shows("MagicCanvas"));
}

TEST_F(CityTest, menus_open_one_at_a_time_and_numbers_come_from_the_features) {
    tap(city, "AttackCanvas.AttackImg");
    EXPECT_TRUE(shows("ShowAttackMoreBtnCanvas"));
    EXPECT_TRUE(shows("ShowAttackMoreBtnCanvas.MultiPveCanvas"));  // the server hasn't opened it
    tap(city, "AttackCanvas.HeroBtnCanvas");
    EXPECT_FALSE(shows("ShowAttackMoreBtnCanvas"));
    EXPECT_TRUE(shows("ShowHeroMoreBtnCanvas"));

    // Nobody else wants anything of the player.
    *playerFriends = {};
    *playerFriendLove = {};
    static int letters = 0;
    GameFrame::countBy(TipRooms, [] { return letters; });
    letters = 3;
    city->ReflashTip(TipRooms, 99);
    EXPECT_EQ(textOf("CanvasShop.RoomCanvas.NumCanvas.NameLabel"), "3");
    letters = 0;
    city->ReflashTip(TipRooms, 99);
    EXPECT_FALSE(shows("CanvasShop.RoomCanvas.NumCanvas"));
}

TEST_F(CityTest, a_building_shows_what_its_next_level_brings_and_costs) {
    Building* mill = first(0, 4);
    auto* screen = BuildUpgradeFrame::Instance();
    screen->Show(mill, true);
    EXPECT_EQ(control<D_Label>(screen, "TitleLabel")->GetText(), "Penny Mill, level 4 to 5");
    auto* values = control<D_ListBox>(screen, "CanvasMain.InfoListBox");
    const auto row = [&](int i) {
        return values->Data(i)->Find<D_Label>("ItemTypeLabel")->GetText() + " " +
               values->Data(i)->Find<D_Label>("ItemValueLabel")->GetText() + " " +
               values->Data(i)->Find<D_Label>("ItemValueLabelAdd")->GetText();
    };
    EXPECT_EQ(row(1), "An hour 1600 +1600");
    EXPECT_EQ(control<D_Label>(screen, "CanvasMain.CanvasUpgrade.UpgradeBtn.NumLabel")->GetText(),
              std::to_string(player->GetPayInfoBuilding(mill->GetBaseID(), 5).amount));

    screen->Close();
    screen->Show(mill, false);
    EXPECT_EQ(control<D_Label>(screen, "TitleLabel")->GetText(), "Penny Mill, level 4");
    EXPECT_FALSE(control<D_Control>(screen, "CanvasMain.CanvasUpgrade")->IsVisibleEx());
    screen->Close();
}

TEST_F(CityTest, work_begins_runs_and_ends_as_the_server_says) {
    Building* mill = first(0, 4);
    const int id = mill->GetID(), free = player->GetBuildingQueueMax() - player->GetBuildingQueueNum();
    struct {
        MsgHead head{24, 1301};
        uint16_t baseId = 4, spare = 0;
        int32_t level = 3, building, workTime = 360;
        uint16_t x = 0, y = 0;
    } begins{.building = id};
    receive(begins);
    EXPECT_FALSE(mill->IsIdle());
    EXPECT_EQ(player->GetBuildingQueueMax() - player->GetBuildingQueueNum(), free - 1);
    EXPECT_EQ(mill->GetLvl(), 4);
    frame(90);
    EXPECT_LT(mill->GetWorkTime(), 360);

    struct Done {
        MsgHead head;
        int32_t building;
    };
    const engine::Weak<INode> before(mill->GetNode());
    BuildUpgradeFrame* offer = BuildUpgradeFrame::Instance();
    offer->Show(mill, true);
    receive(Done{{8, 1304}, id});
    frame();
    EXPECT_TRUE(offer->IsShow()) << "it goes on with the next level";
    offer->Close();
    EXPECT_TRUE(mill->IsIdle());
    EXPECT_EQ(mill->GetLvl(), 5);
    EXPECT_FALSE(before);
    ASSERT_TRUE(mill->GetNode());
    EXPECT_EQ(mill->GetNode()->GetNodeInfo()->level, 5);

    // An answer that comes again and again lifts nothing higher than it can be.
    const int highest = int(mill->GetBuildInfo()->Levels.size());
    for (int i = 0; i < highest + 3; ++i) receive(Done{{8, 1304}, id});
    EXPECT_EQ(mill->GetLvl(), highest);

    // One that is called off before it stood is gone.
    struct Cancelled {
        MsgHead head;
        int32_t building;
        uint8_t error;
    };
    begins.building = 9999;
    begins.level = -1;
    begins.x = 64, begins.y = 70;
    receive(begins);
    ASSERT_TRUE(player->GetBuilding(9999));
    receive(Cancelled{{12, 1306}, 9999, 0});
    EXPECT_FALSE(player->GetBuilding(9999));
    receive(Cancelled{{12, 1306}, 9999, 0});

    // What lay under a bramble is shown before it goes.
    struct Cleared {
        MsgHead head;
        int32_t building, amount;
    };
    const int bramble = first(3, 0)->GetID();
    receive(Cleared{{12, 1327}, bramble, 50});
    frame(5);
    EXPECT_TRUE(player->GetBuilding(bramble));
    frame(40);
    EXPECT_FALSE(player->GetBuilding(bramble));
}

TEST_F(CityTest, the_shop_knows_what_there_is_room_for) {
    auto* shop = ShopFrame::Instance();
    shop->Show(ShopStores);
    auto* cards = control<D_ListBox>(shop, "SubCanvas.SubListBox");
    const auto text = [&](int card, const char* label) {
        auto* front = cards->Data(card / 2)->Find<D_Canvas>(card % 2 ? "Card_2.Front" : "Card_1.Front");
        return front->Find<D_Label>(label)->GetText();
    };
    // Of 270,000 there are 180,000: a tenth more, a half too many, and what is missing.
    EXPECT_EQ(text(0, "TipLabel"), "27000 coins");
    EXPECT_EQ(text(1, "ReasonLabel"), "There's no room for that much.");
    EXPECT_EQ(text(2, "TipLabel"), "90000 coins");
    EXPECT_EQ(text(2, "Price.Num"), std::to_string(Player::ProduceExchange(90'000, 1)));
    EXPECT_EQ(text(6, "NumLabel"), "4/5");
    player->SetMoney(player->GetMaxMoney());
    EXPECT_EQ(text(2, "ReasonLabel"), "There's no room for that much.");

    EXPECT_EQ(shop->whyNot(3), "");
    EXPECT_EQ(shop->whyNot(4), "You have all that there may be.");
    player->GetCityCenter()->SetLvl(1);
    EXPECT_NE(shop->whyNot(3), "");
    shop->Close();
}

}  // namespace
