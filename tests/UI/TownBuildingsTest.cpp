// Buildings in the town: their buttons, their window, and their construction.
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/MagicTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Town/MissingHouse.h"
#include "Classes/Logic/Town/Spells.h"
#include "Classes/Logic/Town/UsedSpells.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/SelfScene.h"
#include "Classes/Logic/scene/node/NodeInfo.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/UI/Heroes/Porches.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/Shop/ShopFrame.h"
#include "Classes/UI/Town/BuildUpgradeFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "server/PropRoom.h"
#include "tests/UI/CityTest.h"

namespace {

struct TownBuildingsTest : CityTest {
    using Kinds = std::vector<int>;  // functions of buttons, each an `E_BtnFuncType`
    // Selects a building, and returns the buttons that the town shows for it.
    Kinds buttonsOf(Building* building) {
        player->PickUpGameObject(building);
        city->RefreshTipBtn(GameFrame::AtOnce);
        return city->bar().shown();
    }
    int freeBuilders() const { return player->GetBuildingQueueMax() - player->GetBuildingQueueNum(); }

    // Taps the player's building with this id on the map until it is selected. The first tap may only collect
    // what the building has produced.
    void tapBuilding(uint16_t house) {
        constexpr int finger = 0;
        for (int taps = 0; taps < 2 && !player->GetPickedObject(); ++taps) {
            INode* node = player->GetBuildingByBaseId(house)->GetNode();
            SceneManager::GetInstance()->GetSelfScene()->MapTouched(finger, int(node->getPositionX()),
                                                                    int(node->getPositionY()), node);
        }
        seconds(0.5f);
    }
    // Returns the names of the selected building's buttons, from the left.
    std::vector<std::string> shownButtons() {
        std::map<float, std::string> byPosition;
        for (const auto& button : control<D_Canvas>(city, "ButtomCanvas")->controls())
            if (button->isVisible() && button->getTag() > 0)
                byPosition[button->getPositionX()] = button->GetName();
        std::vector<std::string> names;
        for (const auto& [x, name] : byPosition) names.push_back(name);
        return names;
    }
    // Some buttons are hidden until the player has used a spell, or is in a guild.
    void useSpellAndJoinGuild() {
        server.account().get<sample::Spells>().held.clear();
        playerSpells->RequestMagicInfo();
        ASSERT_TRUE(until([this] { return playerSpells->held().empty(); }));
        usedSpells->record((*magicTables().magics().begin()).id);
        RequestJoinConsortia(1);
        ASSERT_TRUE(until([] { return Guild::isMember(); }));
        ASSERT_TRUE(until([] { return Alerts::shownKind() == AlertTerritoryWar; }));
        Alerts::close();
    }
};

}  // namespace

TEST_F(TownBuildingsTest, each_building_has_its_own_buttons) {
    Building* mill = first(HouseKind::PennyMill);
    EXPECT_EQ(buttonsOf(mill), (Kinds{BtnInfo, BtnUpgrade, BtnCollect}));
    EXPECT_EQ(textOf("ButtomTitleLabel"), "Penny Mill, level 4");
    EXPECT_EQ(buttonsOf(first(HouseKind::DrillYard)),
              (Kinds{BtnInfo, BtnUpgrade, BtnFunction, BtnBarracksAll}));
    EXPECT_EQ(buttonsOf(first(HouseKind::HedgeWall)), (Kinds{BtnInfo, BtnSelectRow, BtnUpgrade}));
    EXPECT_EQ(buttonsOf(first(HouseType::Wild)), Kinds{BtnDelete});

    player->PickUpGameObject(nullptr);
    city->RefreshTipBtn(GameFrame::AtOnce);
    seconds(1);
    EXPECT_FALSE(city->IsRefreshTipBtnShow());
}

TEST_F(TownBuildingsTest, while_a_building_is_upgraded_it_has_other_buttons) {
    Building* mill = first(HouseKind::PennyMill);
    constexpr int anHour = 3'600, lastMinutes = 200;  // seconds
    // The player can use a speed-up item or, without one, sparks. The last minutes are free.
    mill->SetWorkTime(anHour);
    EXPECT_EQ(buttonsOf(mill), (Kinds{BtnInfo, BtnCancel, BtnSpeedItem, BtnCollect}));
    mill->SetWorkTime(lastMinutes);
    EXPECT_EQ(buttonsOf(mill), (Kinds{BtnInfo, BtnCancel, BtnSpeed, BtnCollect}));
    EXPECT_EQ(textOf("ButtomCanvas.SpeedBtn.NumLabel"), "Free");
}

TEST_F(TownBuildingsTest, the_panel_of_few_buttons_has_room_for_the_buildings_name) {
    // A bramble that is being cleared has no buttons, only its name on a panel.
    Building* bramble = first(HouseType::Wild);
    bramble->SetWorkTime(8);
    EXPECT_EQ(buttonsOf(bramble), Kinds{});
    EXPECT_TRUE(isShown(city, "ButtomTitleLabel") && isShown(city, "ButtomCanvas.Ground"));
    // A store of the highest level has a single button.
    Building* cellar = first(HouseKind::CoinCellar);
    cellar->SetLvl(uint8_t(cellar->GetBuildInfo()->Levels.size()));
    EXPECT_EQ(buttonsOf(cellar), Kinds{BtnInfo});
    EXPECT_GT(control<D_Control>(city, "ButtomCanvas.Ground")->getContentSize().width,
              control<D_Label>(city, "ButtomTitleLabel")->getFontContentSize().width);
}

TEST_F(TownBuildingsTest, every_button_of_every_building_works) {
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
    player->SetMoney(0);  // so that the game asks whether sparks may pay for new spells
    useSpellAndJoinGuild();
    const auto works = [this](const Button& button) {
        const int before = server.count(button.request);
        tap(city, std::string("ButtomCanvas.") + button.control);
        return until([&] { return button.request ? server.count(button.request) > before : button.works(); });
    };
    for (const auto& [house, buttons] : houses) {
        tapBuilding(house);
        SCOPED_TRACE(textOf("ButtomTitleLabel"));
        std::vector<std::string> expected;
        for (const Button& button : buttons) expected.push_back(button.control);
        EXPECT_EQ(shownButtons(), expected);
        for (const Button& button : buttons) {
            SCOPED_TRACE(button.control);
            if (!player->GetPickedObject()) tapBuilding(house);
            if (house == Houses::PennyMill) player->GetBuildingByBaseId(house)->SetStored(500);
            EXPECT_TRUE(works(button));
            // Returns to the town, with no building selected.
            if (game->GetState() != StateMainCity) game->SetGameState(StateMainCity);
            FrameManager::Instance()->CloseAllFrame();
            city->Show();
            player->PickUpGameObject(nullptr);
            frame(3);
        }
    }
}

TEST_F(TownBuildingsTest, a_building_shows_what_its_next_level_brings_and_costs) {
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

TEST_F(TownBuildingsTest, construction_follows_the_servers_messages) {
    Building* mill = first(HouseKind::PennyMill);
    const int id = mill->GetID(), free = freeBuilders();
    receive(MSG_RESP_CREATEBUILDING{
        .baseId = Houses::PennyMill, .level = mill->GetLvl() - 1, .building = id, .workTime = 360});
    EXPECT_FALSE(mill->IsIdle());
    EXPECT_EQ(freeBuilders(), free - 1);
    EXPECT_EQ(mill->GetLvl(), 4);
    frame(90);
    EXPECT_LT(mill->GetWorkTime(), 360);

    const engine::Weak<INode> before(mill->GetNode());
    BuildUpgradeFrame* offer = BuildUpgradeFrame::Instance();
    offer->Show(mill, BuildUpgradeFrame::Upgrade);
    receive(MSG_RESP_BUILDCOMPLETED{.building = id});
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
    for (int i = 0; i < highest + 3; ++i) receive(MSG_RESP_BUILDCOMPLETED{.building = id});
    EXPECT_EQ(mill->GetLvl(), highest);
}

TEST_F(TownBuildingsTest, a_new_building_is_removed_if_its_construction_is_cancelled) {
    constexpr int32_t id = 9'999;
    constexpr int32_t beingBuilt = -1;
    receive(MSG_RESP_CREATEBUILDING{
        .baseId = Houses::PennyMill, .level = beingBuilt, .building = id, .workTime = 360, .x = 64, .y = 70});
    ASSERT_TRUE(player->GetBuilding(id));
    receive(MSG_RESP_CANCELBUILD{.building = id});
    EXPECT_FALSE(player->GetBuilding(id));
    receive(MSG_RESP_CANCELBUILD{.building = id});  // a repeated answer does no harm
}

TEST_F(TownBuildingsTest, what_was_found_below_a_bramble_is_shown_before_it_disappears) {
    for (const bool goesOn : {false, true}) {
        SCOPED_TRACE(goesOn);
        const Building* bramble = first(HouseType::Wild);
        const int id = bramble->GetID();
        tapBuilding(bramble->GetBaseID());
        receive(MSG_RESP_DELBUILDINGCOMPLETED{.building = id, .amount = 50});
        frame(5);
        EXPECT_TRUE(player->GetBuilding(id));
        if (goesOn) {  // the player already selects another building
            player->PickUpGameObject(nullptr);
            tapBuilding(Houses::GreatLamp);
        }
        frame(40);
        EXPECT_FALSE(player->GetBuilding(id));
    }
}

TEST_F(TownBuildingsTest, a_double_tap_on_a_bramble_does_not_pay_for_clearing_it) {
    SelfScene* hill = SceneManager::GetInstance()->GetSelfScene();
    NormalMap* map = hill->GetMapLayer();
    Building* bramble = first(HouseType::Wild);
    const auto* clear = control<D_Control>(city, "ButtomCanvas.DelBtn");
    constexpr int aMoment = 8, aSecond = 30;  // frames
    const auto select = [&](Building* building) {
        player->PickUpGameObject(building);
        city->RefreshTipBtn(GameFrame::Animated);
        frame(aSecond);
    };
    select(bramble);
    const engine::Point button = middleOf(clear);
    select(nullptr);
    const auto tapAndWait = [&](int frames) {
        tap(button);
        frame(frames - 1);
    };
    // Moves the map until the bramble is at the place where its button will appear.
    constexpr engine::Point middle{512, 384};  // middle of the window
    constexpr float zoom = 0.5f;
    const engine::Point at = bramble->GetNode()->getPosition();
    map->lookAt(at, zoom, 0);
    frame(5);
    const engine::Point aside = map->ScenePointToMapPoint(middle) - map->ScenePointToMapPoint(button);
    map->lookAt(at + aside, zoom, 0);
    frame(5);
    const int money = player->GetMoney();
    tapAndWait(aMoment);
    EXPECT_EQ(player->GetPickedObject(), bramble);
    tapAndWait(aSecond);
    EXPECT_EQ(player->GetMoney(), money);
    tapAndWait(aMoment);
    EXPECT_LT(player->GetMoney(), money) << "now he has seen the price";
}

TEST_F(TownBuildingsTest, the_shop_shows_why_a_ware_cannot_be_bought) {
    auto* shop = ShopFrame::Instance();
    shop->Show(ShopStores);
    auto* cards = control<D_ListBox>(shop, "SubCanvas.SubListBox");
    // Each row of the list has two cards.
    const auto text = [&](int card, const char* label) {
        auto* front = cards->Data(card / 2)->Find<D_Canvas>(card % 2 ? "Card_2.Front" : "Card_1.Front");
        return front->Find<D_Label>(label)->GetText();
    };
    // The player has 180,000 of at most 270,000 coins, so that half of the maximum is too much.
    constexpr int tenth = 0, half = 1, missing = 2, builder = 6;
    EXPECT_EQ(text(tenth, "TipLabel"), "27\u202F000 coins");
    EXPECT_EQ(text(half, "ReasonLabel"), "There's no room for it.");
    EXPECT_EQ(text(missing, "TipLabel"), "90\u202F000 coins");
    EXPECT_EQ(text(missing, "Price.Num"), std::to_string(Player::ProduceExchange(90'000, Resource::Coins)));
    EXPECT_EQ(text(builder, "NumLabel"), "4/5");
    player->SetMoney(player->GetMaxMoney());
    EXPECT_EQ(text(missing, "ReasonLabel"), "There's no room for it.");
    EXPECT_TRUE(isShown(shop, "ChatCanvas")) << "nobody helps with a payment";
    shop->Close();
}

TEST_F(TownBuildingsTest, the_shop_shows_why_a_building_cannot_be_built) {
    const ShopFrame* shop = ShopFrame::Instance();
    EXPECT_EQ(shop->whyNot(Houses::DrillYard), "");
    EXPECT_EQ(shop->whyNot(Houses::PennyMill), "You have as many as you can have.");
    player->GetCityCenter()->SetLvl(1);
    EXPECT_NE(shop->whyNot(Houses::DrillYard), "");
}

// If the building can't be built yet, the text says why, instead of sending the player to the shop.
TEST_F(TownBuildingsTest, the_text_for_a_missing_building_names_what_it_needs) {
    Building* lamp = player->GetCityCenter();
    receive(MSG_RESP_DELBUILDINGCOMPLETED{.building = first(HouseKind::FolkMoot)->GetID()});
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
TEST_F(TownBuildingsTest, without_a_free_porch_the_player_is_shown_how_to_get_one) {
    Building* last = player->GetBuildingByBaseId(Houses::HeroPorch);
    player->DestroyBuilding(last->GetID());
    for (auto [id, house] : player->GetBuildingList())
        if (house->isA(HouseKind::HeroPorch)) house->SetStored(float(player->GetHeroList().begin()->first));
    Building* lamp = player->GetCityCenter();
    const int needed =
        player->GetBuildingNextLevelByID(Houses::HeroPorch, player->GetBuildingNumByID(Houses::HeroPorch));
    for (const bool allowsPorch : {true, false}) {
        lamp->SetLvl(uint8_t(allowsPorch ? needed : needed - 1));
        Porches::go(BuildUpgradeFrame::Instance());
        EXPECT_EQ(Screens::isShown("ShopFrame"), allowsPorch);
        // If the shop has no further porch, the lamp is selected, and its buttons are shown.
        EXPECT_EQ(isShown(city, "ButtomCanvas"), !allowsPorch);
        Screens::close("ShopFrame");
    }
}
