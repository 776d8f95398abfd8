// The screen of the town: its menus and icons, the buttons of a selected building, and messages.
#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/MagicTables.h"
#include "Classes/Data/Modes.h"
#include "Classes/Data/TaskTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Friends/FriendLove.h"
#include "Classes/Logic/Friends/Friends.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Town/MissingHouse.h"
#include "Classes/Logic/Town/Spells.h"
#include "Classes/Logic/Town/UsedSpells.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/SelfScene.h"
#include "Classes/Logic/scene/node/NodeInfo.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/UI/Heroes/Porches.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/Shop/ShopFrame.h"
#include "Classes/UI/Town/BuildUpgradeFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "server/PropRoom.h"
#include "tests/support/GameTest.h"

namespace {

struct CityTest : GameTest {
    CityTest() { enterMainCity(); }

    template <class Kind>
    Building* first(Kind kind) {
        for (auto [id, building] : player->GetBuildingList())
            if (building->isA(kind)) return building;
        return nullptr;
    }
    std::vector<int> buttonsOf(Building* building) {
        player->PickUpGameObject(building);
        city->RefreshTipBtn(false);
        return city->bar().shown();
    }
    std::string textOf(const std::string& path) { return control<D_Label>(city, path)->GetText(); }

    GameFrame* city = GameFrame::Instance();
};

TEST_F(CityTest, the_town_shows_name_battle_power_and_free_builders) {
    EXPECT_EQ(textOf("ForceCanvs.NameLabel"), "Tilda");
    EXPECT_EQ(textOf("ForceCanvs.ForceLabel"), "24 600");
    EXPECT_EQ(textOf("FarmerCanvs.Label"), "4/4");
    EXPECT_TRUE(isShown(city, "CashRewardCanvas"));
    first(HouseKind::PennyMill)->SetWorkTime(60);
    player->UpdatePlayerData(VipChanged);
    EXPECT_EQ(textOf("FarmerCanvs.Label"), "3/4");
    EXPECT_TRUE(isShown(city, "FarmerCanvs.BtnImg"));
    player->SetBuildingQueueMax(5);
    player->UpdatePlayerData(VipChanged);
    EXPECT_TRUE(isHidden(city, "FarmerCanvs.BtnImg"));
}

// An icon that shines all the time, or among many others, is soon overlooked.
TEST_F(CityTest, icons_shine_one_at_a_time_for_some_seconds) {
    const auto glints = [this](const char* icon) {
        const auto& parts = control<D_Control>(city, icon)->children();
        return std::any_of(parts.begin(), parts.end(),
                           [](engine::Node* part) { return dynamic_cast<INode*>(part) != nullptr; });
    };
    bool rewards = false, fair = false;
    for (int visit = 0; visit < 8; ++visit) {
        city->Close();
        city->ShowFrame();
        EXPECT_FALSE(glints("CashRewardCanvas") && glints("NewActivityExCanvas"));
        rewards |= glints("CashRewardCanvas");
        fair |= glints("NewActivityExCanvas");
    }
    EXPECT_TRUE(rewards && fair);
    EXPECT_TRUE(until([&] { return !glints("CashRewardCanvas") && !glints("NewActivityExCanvas"); }));
}

TEST_F(CityTest, each_building_has_its_own_buttons) {
    using Kinds = std::vector<int>;
    Building* mill = first(HouseKind::PennyMill);
    EXPECT_EQ(buttonsOf(mill), (Kinds{BtnInfo, BtnUpgrade, BtnCollect}));
    EXPECT_EQ(textOf("ButtomTitleLabel"), "Penny Mill, level 4");
    EXPECT_EQ(buttonsOf(first(HouseKind::DrillYard)),
              (Kinds{BtnInfo, BtnUpgrade, BtnFunction, BtnBarracksAll}));
    EXPECT_EQ(buttonsOf(first(HouseKind::HedgeWall)), (Kinds{BtnInfo, BtnSelectRow, BtnUpgrade}));
    EXPECT_EQ(buttonsOf(first(HouseType::Wild)), Kinds{BtnDelete});

    // During an upgrade the player can use a speed-up item or, without one, sparks. The last minutes are
    // free.
    mill->SetWorkTime(3600);
    EXPECT_EQ(buttonsOf(mill), (Kinds{BtnInfo, BtnCancel, BtnSpeedItem, BtnCollect}));
    mill->SetWorkTime(200);
    EXPECT_EQ(buttonsOf(mill), (Kinds{BtnInfo, BtnCancel, BtnSpeed, BtnCollect}));
    EXPECT_EQ(textOf("ButtomCanvas.SpeedBtn.NumLabel"), "Free");
    // A bramble that is being cleared has no buttons, only its name on a panel.
    Building* bramble = first(HouseType::Wild);
    bramble->SetWorkTime(8);
    EXPECT_EQ(buttonsOf(bramble), Kinds{});
    EXPECT_TRUE(isShown(city, "ButtomTitleLabel") && isShown(city, "ButtomCanvas.Ground"));
    // The panel of a single button is wide enough for the name.
    Building* cellar = first(HouseKind::CoinCellar);
    cellar->SetLvl(uint8_t(cellar->GetBuildInfo()->Levels.size()));
    EXPECT_EQ(buttonsOf(cellar), Kinds{BtnInfo});
    EXPECT_GT(control<D_Control>(city, "ButtomCanvas.Ground")->getContentSize().width,
              control<D_Label>(city, "ButtomTitleLabel")->getFontContentSize().width);

    player->PickUpGameObject(nullptr);
    city->RefreshTipBtn(false);
    seconds(1);
    EXPECT_FALSE(city->IsRefreshTipBtnShow());
}

TEST_F(CityTest, the_side_panel_is_hidden_while_a_building_is_selected) {
    const auto choose = [this](Building* house) {
        player->PickUpGameObject(house);
        seconds(1);
    };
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
    EXPECT_TRUE(
        until([this] { return isShown(city, "ShowHiddenBtn") && isHidden(city, "HiddenBtnCanvas"); }));
    city->Close();
    city->Show();
    seconds(1);
    EXPECT_TRUE(isHidden(city, "HiddenBtnCanvas"));
}

TEST_F(CityTest, new_spells_are_announced_until_the_player_has_seen_each) {
    city->UnLockMagic(3);
    city->UnLockMagic(6);
    city->UnLockMagic(3);
    const auto see = [&](uint16_t spell) {
        tap(city, "MagicCanvas");
        ASSERT_TRUE(Screens::isShown("GuideFrameMagicUnLock"));
        const T_MagicInfo* row = magicTables().GetMagicInfo(spell);
        EXPECT_EQ(
            control<D_Label>(Screens::get("GuideFrameMagicUnLock"), "CanvasMain.ContentCanvs.TitleLabel")
                ->GetText(),
            GetTextInfo(uint32_t(row->Levels[0].NameID)));
        Screens::close("GuideFrameMagicUnLock", false);
    };
    see(3);
    EXPECT_TRUE(isShown(city, "MagicCanvas"));
    see(6);
    EXPECT_TRUE(isHidden(city, "MagicCanvas"));
}

TEST_F(CityTest, a_feature_can_add_an_icon_without_moving_the_others) {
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
    const auto place = [this](const std::string& icon) {
        const auto* there = control<D_Control>(city, icon);
        return std::pair(there->getPositionY(), there->getPositionX());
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
    int deed = 1;
    while (!taskTables().GetTaskInfo(uint16_t(deed))) ++deed;
    Screens::show("SettingFrame");
    for (int i = 0; i < 2; ++i) city->AchievementTaskCompleted(deed);
    frame(60);
    EXPECT_TRUE(isHidden(city, "ImageAchievementPlay"));
    Screens::close("SettingFrame", false);
    EXPECT_TRUE(until([this] { return isShown(city, "ImageAchievementPlay"); }));
    EXPECT_TRUE(until([this] { return isHidden(city, "ImageAchievementPlay"); }));
    for (int i = 0; i < 60; ++i) {
        frame();
        ASSERT_TRUE(isHidden(city, "ImageAchievementPlay"));
    }
}

TEST_F(CityTest, no_achievement_is_shown_while_a_building_is_being_placed) {
    int deed = 1;
    while (!taskTables().GetTaskInfo(uint16_t(deed))) ++deed;
    auto* shop = ShopFrame::Instance();
    shop->Show(ShopHouses);
    city->AchievementTaskCompleted(deed);
    // Buildings that the player can build are listed first.
    tap(control<D_ListBox>(shop, "SubCanvas.SubListBox")->Data(0)->Find("Card_1.Front"));
    frame(60);
    SelfScene* home = SceneManager::GetInstance()->GetSelfScene();
    ASSERT_FALSE(shop->IsShow());
    EXPECT_TRUE(home->GetTestAddNode());
    EXPECT_TRUE(isHidden(city, "ImageAchievementPlay"));
    home->CancelTestAddBuilding();
    EXPECT_TRUE(until([this] { return isShown(city, "ImageAchievementPlay"); }));
}

TEST_F(CityTest, only_one_menu_is_open_and_features_can_add_numbers_to_icons) {
    tap(city, "AttackCanvas.AttackImg");
    EXPECT_TRUE(isShown(city, "ShowAttackMoreBtnCanvas"));
    EXPECT_TRUE(isShown(city, "ShowAttackMoreBtnCanvas.MultiPveCanvas"));
    tap(city, "AttackCanvas.HeroBtnCanvas");
    EXPECT_TRUE(isHidden(city, "ShowAttackMoreBtnCanvas"));
    EXPECT_TRUE(isShown(city, "ShowHeroMoreBtnCanvas"));

    // Clears all other counts of this icon.
    *playerFriends = {};
    *playerFriendLove = {};
    static int letters = 0;
    City::addCounter(TipRooms, [] { return letters; });
    letters = 3;
    city->ReflashTip(TipRooms, 99);
    EXPECT_EQ(textOf("CanvasShop.RoomCanvas.NumCanvas.NameLabel"), "3");
    letters = 0;
    city->ReflashTip(TipRooms, 99);
    EXPECT_TRUE(isHidden(city, "CanvasShop.RoomCanvas.NumCanvas"));
}

TEST_F(CityTest, a_building_shows_what_its_next_level_brings_and_costs) {
    Building* mill = first(HouseKind::PennyMill);
    auto* screen = BuildUpgradeFrame::Instance();
    screen->Show(mill, BuildUpgradeFrame::Upgrade);
    EXPECT_EQ(control<D_Label>(screen, "TitleLabel")->GetText(), "Penny Mill, level 4 to 5");
    auto* values = control<D_ListBox>(screen, "CanvasMain.InfoListBox");
    const auto row = [&](int i) {
        return values->Data(i)->Find<D_Label>("ItemTypeLabel")->GetText() + " " +
               values->Data(i)->Find<D_Label>("ItemValueLabel")->GetText() + " " +
               values->Data(i)->Find<D_Label>("ItemValueLabelAdd")->GetText();
    };
    EXPECT_EQ(row(1), "An hour 1 600 +1 600");
    EXPECT_EQ(control<D_Label>(screen, "CanvasMain.CanvasUpgrade.UpgradeBtn.NumLabel")->GetText(),
              FormatThousandsSeparator(player->GetPayInfoBuilding(mill->GetBaseID(), 5).amount, ' '));

    screen->Close();
    screen->Show(mill, BuildUpgradeFrame::Information);
    EXPECT_EQ(control<D_Label>(screen, "TitleLabel")->GetText(), "Penny Mill, level 4");
    EXPECT_TRUE(isHidden(screen, "CanvasMain.CanvasUpgrade"));
    screen->Close();
}

TEST_F(CityTest, construction_follows_the_servers_messages) {
    Building* mill = first(HouseKind::PennyMill);
    const int id = mill->GetID(), free = player->GetBuildingQueueMax() - player->GetBuildingQueueNum();
    MSG_RESP_CREATEBUILDING begins{.baseId = Houses::PennyMill, .level = 3, .building = id, .workTime = 360};
    receive(begins);
    EXPECT_FALSE(mill->IsIdle());
    EXPECT_EQ(player->GetBuildingQueueMax() - player->GetBuildingQueueNum(), free - 1);
    EXPECT_EQ(mill->GetLvl(), 4);
    frame(90);
    EXPECT_LT(mill->GetWorkTime(), 360);

    const engine::Weak<INode> before(mill->GetNode());
    BuildUpgradeFrame* offer = BuildUpgradeFrame::Instance();
    offer->Show(mill, BuildUpgradeFrame::Upgrade);
    receive(MSG_RESP_BUILDCOMPLETED{{}, id});
    frame();
    EXPECT_TRUE(offer->IsShow()) << "it goes on with the next level";
    offer->Close();
    EXPECT_TRUE(mill->IsIdle());
    EXPECT_EQ(mill->GetLvl(), 5);
    EXPECT_FALSE(before);
    ASSERT_TRUE(mill->GetNode());
    EXPECT_EQ(mill->GetNode()->GetNodeInfo()->level, 5);

    // Repeated answers don't raise a building above its highest level.
    const int highest = int(mill->GetBuildInfo()->Levels.size());
    for (int i = 0; i < highest + 3; ++i) receive(MSG_RESP_BUILDCOMPLETED{{}, id});
    EXPECT_EQ(mill->GetLvl(), highest);

    // A new building is removed if its construction is cancelled.
    constexpr int32_t another = 9999;
    begins.building = another;
    begins.level = -1;
    begins.x = 64, begins.y = 70;
    receive(begins);
    ASSERT_TRUE(player->GetBuilding(another));
    receive(MSG_RESP_CANCELBUILD{.building = another});
    EXPECT_FALSE(player->GetBuilding(another));
    receive(MSG_RESP_CANCELBUILD{.building = another});

    // What was found below a bramble is shown before the bramble disappears.
    const int bramble = first(HouseType::Wild)->GetID();
    receive(MSG_RESP_DELBUILDINGCOMPLETED{{}, bramble, 50});
    frame(5);
    EXPECT_TRUE(player->GetBuilding(bramble));
    frame(40);
    EXPECT_FALSE(player->GetBuilding(bramble));
}

TEST_F(CityTest, a_double_tap_on_a_bramble_does_not_pay_for_clearing_it) {
    SelfScene* hill = SceneManager::GetInstance()->GetSelfScene();
    NormalMap* map = hill->GetMapLayer();
    Building* bramble = first(HouseType::Wild);
    const auto* clear = control<D_Control>(city, "ButtomCanvas.DelBtn");
    const auto choose = [&](bool chosen) {
        player->PickUpGameObject(chosen ? bramble : nullptr);
        city->RefreshTipBtn(true);
        frame(30);
    };
    choose(true);
    const engine::Point button = middleOf(clear);
    choose(false);
    const auto touch = [&](int between) {
        down(button);
        frame();
        up(button);
        frame(between);
    };
    // Moves the map until the bramble is at the place where its button will appear.
    const engine::Point at = bramble->GetNode()->getPosition();
    map->lookAt(at, 0.5f, 0);
    frame(5);
    const engine::Point aside = map->ScenePointToMapPoint({512, 384}) - map->ScenePointToMapPoint(button);
    map->lookAt(at + aside, 0.5f, 0);
    frame(5);
    const int money = player->GetMoney();
    touch(8);
    EXPECT_EQ(player->GetPickedObject(), bramble);
    touch(30);
    EXPECT_EQ(player->GetMoney(), money);
    touch(5);
    EXPECT_LT(player->GetMoney(), money) << "now he has seen the price";
}

TEST_F(CityTest, the_shop_shows_why_a_ware_cannot_be_bought) {
    auto* shop = ShopFrame::Instance();
    shop->Show(ShopStores);
    auto* cards = control<D_ListBox>(shop, "SubCanvas.SubListBox");
    const auto text = [&](int card, const char* label) {
        auto* front = cards->Data(card / 2)->Find<D_Canvas>(card % 2 ? "Card_2.Front" : "Card_1.Front");
        return front->Find<D_Label>(label)->GetText();
    };
    // The player has 180,000 of at most 270,000 coins. The cards offer a tenth of the maximum, a half, which
    // is too much, and all that is missing.
    EXPECT_EQ(text(0, "TipLabel"), "27\u202F000 coins");
    EXPECT_EQ(text(1, "ReasonLabel"), "There's no room for it.");
    EXPECT_EQ(text(2, "TipLabel"), "90\u202F000 coins");
    EXPECT_EQ(text(2, "Price.Num"), std::to_string(Player::ProduceExchange(90'000, 1)));
    EXPECT_EQ(text(6, "NumLabel"), "4/5");
    player->SetMoney(player->GetMaxMoney());
    EXPECT_EQ(text(2, "ReasonLabel"), "There's no room for it.");

    EXPECT_TRUE(isShown(shop, "ChatCanvas")) << "nobody helps with a payment";
    EXPECT_EQ(shop->whyNot(3), "");
    EXPECT_EQ(shop->whyNot(4), "You have as many as you can have.");
    player->GetCityCenter()->SetLvl(1);
    EXPECT_NE(shop->whyNot(3), "");
    shop->Close();
}

// If the building can't be built yet, the text says why, instead of sending the player to the shop.
TEST_F(CityTest, the_text_for_a_missing_building_names_what_it_needs) {
    Building* lamp = player->GetCityCenter();
    receive(MSG_RESP_DELBUILDINGCOMPLETED{{}, first(HouseKind::FolkMoot)->GetID()});
    ASSERT_TRUE(until([this] { return !player->GetBuildingByBaseId(Houses::FolkMoot); }));
    lamp->SetLvl(2);
    EXPECT_EQ(whyNoHouse(Houses::FolkMoot), "Folk Moot: first bring your Great Lamp to level 3.");
    lamp->SetLvl(3);
    player->SetBattlePower(19'999);
    EXPECT_EQ(whyNoHouse(Houses::FolkMoot),
              "You can build the Folk Moot once your battle power is 20\u202F000.");
    player->SetBattlePower(20'000);
    EXPECT_EQ(whyNoHouse(Houses::FolkMoot), "Build the Folk Moot first. The shop has it.");
    first(HouseKind::EggLoft)->SetLvl(0);
    EXPECT_EQ(whyNoHouse(Houses::EggLoft), "Egg Loft: still being built.");
}

// Without a free porch, the player is sent to the shop, or to the Great Lamp if it allows no further porch
// yet.
TEST_F(CityTest, without_a_free_porch_the_player_is_shown_how_to_get_one) {
    Building* last = player->GetBuildingByBaseId(Houses::HeroPorch);
    player->DestroyBuilding(last->GetID());
    for (auto [id, house] : player->GetBuildingList())
        if (house->isA(HouseKind::HeroPorch)) house->SetStored(float(player->GetHeroList().begin()->first));
    Building* lamp = player->GetCityCenter();
    const int needed =
        player->GetBuildingNextLevelByID(Houses::HeroPorch, player->GetBuildingNumByID(Houses::HeroPorch));
    for (const bool large : {true, false}) {
        lamp->SetLvl(uint8_t(large ? needed : needed - 1));
        Porches::go(BuildUpgradeFrame::Instance());
        EXPECT_EQ(Screens::isShown("ShopFrame"), large);
        EXPECT_EQ(isShown(city, "ButtomCanvas"), !large);  // the lamp's menu
        Screens::close("ShopFrame", false);
    }
}

TEST_F(CityTest, every_button_of_every_building_works) {
    struct Button {
        const char* control;
        std::function<bool()> works;
        uint16_t request = 0;  // for a button that only sends this request
    };
    const auto opens = [](const char* control, const char* screen) {
        return Button{control, [=] { return Screens::isShown(screen); }};
    };
    const auto main = [&](const char* screen) { return opens("FunctionBtn", screen); };
    const Button info = opens("InfoBtn", "BuildUpgradeFrame"),
                 upgrade = opens("UpgradeBtn", "BuildUpgradeFrame"),
                 crew = opens("HeroInBtn", "HeroTowerFrame");
    constexpr uint16_t bramble = 101;
    const struct {
        uint16_t house;
        std::vector<Button> buttons;  // from the left
    } houses[] = {
        {Houses::GreatLamp,
         {info, upgrade, opens("MoneyBtn", "PlayerMoneyFrame"), opens("AchieveBtn", "AchievementFrame")}},
        {Houses::CallingBell,
         {info, upgrade, main("HeroFrame"), opens("HeroBookBtn", "HeroFrame_Recruit"),
          opens("HeroPosyBtn", "HeroFrame")}},
        {Houses::DrillYard,
         {info, upgrade, main("BarracksFrame"), opens("BarracksAllBtn", "BarracksAllFrame")}},
        {Houses::PennyMill, {info, upgrade, {"CollectBtn", {}, Requests::Gather}}},
        {Houses::CoinCellar, {info, upgrade}},
        {Houses::SlingerTower, {info, upgrade, opens("EvolutionBtn", "BuildEvolutionFrame")}},
        {Houses::BoltTower, {info, upgrade, crew}},
        {Houses::SoupTower, {info, upgrade, crew}},
        {Houses::ContestGreen,
         {info, upgrade, main("RacingFrame"), opens("LeagueBtn", "LeagueFrame"),
          opens("Best3Btn", "Best3TeamFrame"), opens("HeroChampionshipBtn", "HeroChampionshipFrame")}},
        {Houses::SpellKitchen,
         {info,
          upgrade,
          main("PropRoomFrame"),
          {"MagicSupplyBtn", [] { return PayAlertFrame::Instance()->IsShow(); }},
          opens("HallowBtn", "HallowResRecycleFrame")}},
        {Houses::HeroPorch, {info, upgrade, main("HeroSiteFrame"), opens("HeroHotKeyBtn", "HeroBindFrame")}},
        {Houses::DrillSchool, {info, upgrade, main("TrainingFrame")}},
        {Houses::ChimeTower, {info, upgrade, crew}},
        {Houses::HedgeWall, {info, {"SelectRowBtn", [this] { return player->IsPickedRow(); }}, upgrade}},
        {Houses::LuggageRoom,
         {info, upgrade, main("BagFrame"), opens("RunesBtn", "RunesFrame"),
          opens("ItemShopBtn", "ItemShopFrame")}},
        {Houses::Mousetrap, {info, {"DelBtn", [] { return alert() == AlertRemoveBuilding; }}}},
        {Houses::CarvedPost, {info, upgrade, opens("HeroTotemInBtn", "HeroTotemFrame")}},
        {Houses::EggLoft,
         {info, upgrade, main("PetFrame"), opens("PetOpenEggBtn", "PetHatcheryFrame"),
          opens("PetNewEggBtn", "Pet_GashaponFrame")}},
        {Houses::Smithy,
         {info, upgrade, opens("SADevourBtn", "SoulArmsDevourFrame"),
          opens("SAHallBtn", "SoulArmsHallFrame")}},
        {Houses::FolkMoot,
         {info, upgrade, opens("CampMapBtn", "HeroFateMapFrame"), opens("CampDungeonBtn", "CampDungeonFrame"),
          opens("HeroCampBtn", "HeroCampFrame")}},
        {bramble, {{"DelBtn", {}, Requests::Demolish}}},
        {Houses::ClubHouse,
         {info,
          upgrade,
          opens("ConsortiaBtn", "MyConsortiaFrame"),
          {"ConsortiaDomainBtn", [this] { return game->GetState() == StateGuildDomain; }},
          opens("ConActivityBtn", "ConsortiaActivityFrame")}},
    };
    // Some buttons need a spell that was used, or a guild.
    player->SetMoney(0);
    server.account().get<sample::Spells>().held.clear();
    playerSpells->RequestMagicInfo();
    ASSERT_TRUE(until([this] { return playerSpells->held().empty(); }));
    usedSpells->record((*magicTables().magics().begin()).id);
    RequestJoinConsortia(1);
    ASSERT_TRUE(until([] { return Guild::isMember(); }));
    ASSERT_TRUE(until([] { return Alerts::shownKind() == AlertTerritoryWar; }));
    Alerts::close();  // an alert that this test doesn't need

    const auto choose = [this](uint16_t house) {
        // The first tap may only collect what the building has produced.
        for (int taps = 0; taps < 2 && !player->GetPickedObject(); ++taps) {
            INode* node = player->GetBuildingByBaseId(house)->GetNode();
            SceneManager::GetInstance()->GetSelfScene()->MapTouched(0, int(node->getPositionX()),
                                                                    int(node->getPositionY()), node);
        }
        seconds(0.5f);
    };
    const auto offered = [this] {
        std::map<float, std::string> fromLeft;
        for (const auto& button : control<D_Canvas>(city, "ButtomCanvas")->controls())
            if (button->isVisible() && button->getTag() > 0)
                fromLeft[button->getPositionX()] = button->GetName();
        std::vector<std::string> names;
        for (const auto& [x, name] : fromLeft) names.push_back(name);
        return names;
    };
    const auto worksAs = [this](const Button& button) {
        const int before = server.count(button.request);
        tap(city, std::string("ButtomCanvas.") + button.control);
        return until([&] { return button.request ? server.count(button.request) > before : button.works(); });
    };
    for (const auto& [house, buttons] : houses) {
        choose(house);
        SCOPED_TRACE(textOf("ButtomTitleLabel"));
        std::vector<std::string> expected;
        for (const Button& button : buttons) expected.push_back(button.control);
        EXPECT_EQ(offered(), expected);
        for (const Button& button : buttons) {
            SCOPED_TRACE(button.control);
            if (!player->GetPickedObject()) choose(house);
            if (house == Houses::PennyMill) player->GetBuildingByBaseId(house)->SetStored(500);
            EXPECT_TRUE(worksAs(button));
            if (game->GetState() != StateMainCity) game->SetGameState(StateMainCity);
            FrameManager::Instance()->CloseAllFrame();
            city->Show();
            player->PickUpGameObject(nullptr);
            frame(3);
        }
    }
}

}  // namespace
