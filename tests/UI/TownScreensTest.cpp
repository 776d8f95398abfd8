// Screens of buildings: the drill school, the spell kitchen, towers and drill yards.
#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/MagicTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Town/Spells.h"
#include "Classes/Logic/Town/Training.h"
#include "Classes/Logic/Town/UsedSpells.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Barracks/BarracksAllBuyAlertFrame.h"
#include "Classes/UI/Barracks/BarracksAllFrame.h"
#include "Classes/UI/Barracks/BarracksFrame.h"
#include "Classes/UI/Barracks/TrainingFrame.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/UI/Common/InfoFrame.h"
#include "Classes/UI/Heroes/HeroTotemFrame.h"
#include "Classes/UI/Heroes/HeroTowerFrame.h"
#include "Classes/UI/PropRoom/PropRoomFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/Town/BuildUpgradeAddTimeFrame.h"
#include "Classes/UI/Town/BuildUpgradeFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "server/Bag.h"
#include "server/Barracks.h"
#include "server/Town.h"
#include "tests/support/GameTest.h"

namespace {

struct TownScreensTest : GameTest {
    TownScreensTest() { enterMainCity(); }
    ~TownScreensTest() override { FrameManager::Instance()->CloseAllFrame(); }
    // Holds a finger on the first soldier of a drill yard until `wait` returns.
    template <class Wait>
    void restOnSoldier(int32_t yard, Wait wait) {
        auto* screen = BarracksFrame::Instance();
        screen->Show(yard);
        frames(20);
        const D_Control* card = control<D_ListBox>(screen, "CanvasMain.CanvasSoldier.ListBoxSoldier")
                                    ->Data(0)
                                    ->Find("ItemCanvas");
        const engine::Point at = middleOf(card);
        down(at);
        wait();
        up(at);
    }
    void pay() {
        auto* question = PayAlertFrame::Instance();
        if (question->IsShow()) tap(question, "CanvasMain.SubMitCanvas");
    }
    testing::AssertionResult upgradePanheads() {
        Screens::show("TrainingFrame");
        tap(school, "CanvasMain.CanvasSoldier.Soldier_1");
        tap(school, "CanvasLearn.UpgradeBtn");
        pay();
        return until([this] { return player->soldierUpgrade.soldier == Panhead; });
    }
    D_Canvas* cell(const char* list, int index) {
        return control<D_ListBox>(PropRoomFrame::Instance(), list)->Data(index)->Find<D_Canvas>("CanvasItem");
    }

    TrainingFrame* school = TrainingFrame::Instance();
};

}  // namespace

TEST_F(TownScreensTest, the_upgrade_of_a_soldier_can_be_sped_up) {
    const int before = player->GetSoldierLevel(Panhead);
    ASSERT_TRUE(upgradePanheads());
    EXPECT_TRUE(isShown(school, "CanvasLearn.CanvasTopUpgrade"));
    EXPECT_TRUE(isHidden(school, "CanvasLearn.UpgradeBtn"));
    tap(school, "CanvasLearn.CanvasTopUpgrade.CanvasSpeed");
    pay();
    ASSERT_TRUE(until([&] { return player->soldierUpgrade.soldier < 0; }));
    EXPECT_EQ(player->GetSoldierLevel(Panhead), before + 1);
    EXPECT_TRUE(isShown(school, "CanvasLearn.UpgradeBtn"));
}

TEST_F(TownScreensTest, a_screen_is_up_to_date_after_a_question_closes) {
    ASSERT_TRUE(upgradePanheads());
    PaidActions::ask(PayCredits, 1, PayFinishSoldierUpgrade, {}, school);
    ASSERT_FALSE(school->IsShow());
    PaidActions::run(PayFinishSoldierUpgrade, {});  // as if the upgrade had ended by itself
    ASSERT_TRUE(until([&] { return player->soldierUpgrade.soldier < 0; }));
    tap(PayAlertFrame::Instance(), "CloseImg");
    EXPECT_TRUE(isShown(school, "CanvasLearn.UpgradeBtn"));
    EXPECT_TRUE(isHidden(school, "CanvasLearn.CanvasTopUpgrade"));
}

TEST_F(TownScreensTest, only_one_spell_of_a_kind_can_be_held_and_it_can_be_refined) {
    const Spells& spells = *playerSpells;
    auto* kitchenFrame = PropRoomFrame::Instance();
    Screens::show("PropRoomFrame");
    while (!spells.held().empty()) {
        const size_t held = spells.held().size();
        tap(cell("CanvasMain.CanvasTop.ListBoxMagic", 0)->Find("ImgCancel"));
        ASSERT_TRUE(until([&] { return spells.held().size() < held; }));
    }
    D_Canvas* recipe = cell("CanvasMain.CanvasMagic.ListBoxMagicInfo", 0);
    const int spell = recipe->getTag();
    tap(recipe);
    pay();
    ASSERT_TRUE(until([&] { return !spells.held().empty(); }));
    EXPECT_EQ(spells.held().front(), spell);
    tap(recipe);
    pay();
    frame(60);
    EXPECT_EQ(spells.held().size(), 1u) << "one of each kind";

    const int level = spells.GetMagicLevel(spell);
    tap(recipe->Find("LvlUpImg"));
    tap(kitchenFrame, "CanvasInfo.CanvsTop.CanvasUpgrade.UpgradeBtn");
    pay();
    ASSERT_TRUE(until([&] { return spells.refining() == spell; }));
    tap(kitchenFrame, "CanvasInfo.CanvsTop.CanvasUpgrade.FinishBtn");
    pay();
    ASSERT_TRUE(until([&] { return spells.refining() != spell; }));
    EXPECT_EQ(spells.GetMagicLevel(spell), level + 1);
}

TEST_F(TownScreensTest, a_used_spell_can_be_made_again_with_one_tap) {
    usedSpells->kinds.clear();
    PropRoomFrame::FastMagicSupply();
    EXPECT_FALSE(PayAlertFrame::Instance()->IsShow()) << "nothing was used yet";
    const int spell = (*magicTables().magics().begin()).id;
    usedSpells->record(spell);
    usedSpells->record(spell);
    EXPECT_EQ(usedSpells->kinds.size(), 1u);
    playerSpells->use(spell);
    PropRoomFrame::FastMagicSupply();
    pay();
    EXPECT_TRUE(until([&] { return std::ranges::count(playerSpells->held(), spell) == 1; }));
}

TEST_F(TownScreensTest, a_tower_has_a_crew_of_at_most_three_heroes) {
    constexpr size_t most = 3;
    auto* screen = HeroTowerFrame::Instance();
    const Building* tower = nullptr;
    for (auto [id, building] : player->GetBuildingList())
        if (building->isA(HouseKind::BoltTower)) tower = building;
    ASSERT_TRUE(tower);
    for (auto [id, hero] : player->GetHeroList()) hero->site = 0;  // all heroes are free
    for (auto& house : server.account().get<sample::Town>().buildings) house.stored = 0;
    Screens::show("HeroTowerFrame", {.building = tower->GetID()});
    const auto tenants = [&] { return size_t(player->GeBuildingBindHero(tower->GetID()).count); };
    while (tenants()) {
        const size_t before = tenants();
        tap(screen, "HeroCanvas.HeroCanvsTop");
        ASSERT_TRUE(until([&] { return tenants() < before; }));
    }
    const auto moveIn = [&] {
        tap(control<D_ListBox>(screen, "ListBoxCanvs.HeroListBox")->Data(0)->Find("HeroCanvs"));
    };
    for (size_t i = 0; i < most; ++i) {
        moveIn();
        ASSERT_TRUE(until([&] { return tenants() == i + 1; }));
    }
    EXPECT_FALSE(player->GetBuildingBindHeroLevelInfo(tower->GetID()).empty());
    moveIn();
    frame(60);
    EXPECT_EQ(tenants(), most) << "there is no fourth bed";
}

TEST_F(TownScreensTest, a_double_tap_posts_a_hero_and_does_not_remove_him_again) {
    const Building* porch = nullptr;
    for (auto [id, building] : player->GetBuildingList())
        if (building->isA(HouseKind::HeroPorch)) porch = building;
    ASSERT_TRUE(porch);
    const auto sits = [&] {
        return std::ranges::any_of(player->GetHeroList(),
                                   [&](const auto& entry) { return entry.second->site == porch->GetID(); });
    };
    player->SetHeroBase(*porch, nullptr);
    ASSERT_TRUE(until([&] { return !sits(); }));
    Screens::show("HeroSiteFrame", {.building = porch->GetID()});
    doubleTap(Screens::get("HeroSiteFrame"), "ListBoxCanvs.HeroListBox.0.HeroCanvs");
    frame(30);
    EXPECT_TRUE(sits());
}

TEST_F(TownScreensTest, a_carved_post_takes_one_hero_as_its_model) {
    auto* screen = HeroTotemFrame::Instance();
    const Building* post = nullptr;
    for (auto [id, building] : player->GetBuildingList())
        if (building->bindsHero() && !building->isA(HouseKind::HeroPorch)) post = building;
    if (!post) GTEST_SKIP() << "the town has no post yet";
    Screens::show("HeroTotemFrame", {.building = post->GetID()});
    const auto model = [&] { return player->heroOn(*post); };
    if (model()) {
        tap(screen, "HeroCanvas.HeroCanvsTop");
        ASSERT_TRUE(until([&] { return !model(); }));
    }
    tap(control<D_ListBox>(screen, "ListBoxCanvs.HeroListBox")->Data(0)->Find("HeroCanvs"));
    ASSERT_TRUE(until([&] { return model(); }));
    EXPECT_EQ(textOf(screen, "HeroCanvas.BuildingSkillLvl"), "/" + std::to_string(post->GetLvl()));
}

TEST_F(TownScreensTest, lost_soldiers_are_replaced_with_one_tap) {
    const auto& trained = player->GetTrainedSoldiers();
    ASSERT_FALSE(trained.empty());
    const int32_t yard = trained.begin()->first;
    const uint16_t soldier = trained.begin()->second.begin()->first;
    auto* screen = BarracksAllFrame::Instance();
    Screens::show("BarracksAllFrame");
    EXPECT_EQ(textOf(screen, "CanvasMain.CanvasSoldier.Empty.Label"),
              "Nobody is waiting to be trained again.");
    player->lostSoldiers[yard][soldier] = 2;
    EXPECT_EQ(GetCanBuildSoldierSize(), 1);
    screen->RefreshShow();
    // Holding a finger on the card adds one soldier after the other.
    auto* card = control<D_ListBox>(screen, "CanvasMain.CanvasSoldier.ListBoxSoldier")
                     ->Data(0)
                     ->Find<D_Canvas>("ItemCanvas");
    const engine::Point at = middleOf(card);
    down(at);
    frames(20);
    up(at);
    EXPECT_EQ(card->Find<D_Label>("LabelCrys")->GetText(), "0/2");
    EXPECT_EQ(control<D_ListBox>(screen, "CanvasMain.CanvasTop.CanvasPro.ListBoxPro")
                  ->Data(0)
                  ->Find<D_Label>("ItemCanvas.LabelNum")
                  ->GetText(),
              "2");
    tap(control<D_ListBox>(screen, "CanvasMain.CanvasTop.CanvasPro.ListBoxPro")->Data(0)->Find("ItemCanvas"));
    EXPECT_EQ(card->Find<D_Label>("LabelCrys")->GetText(), "1/2");
    tap(screen, "CanvasMain.CanvasTop.CanvasTotal.CanvasAddAll");
    tap(screen, "CanvasMain.CanvasTop.CanvasTotal.CanvasBuyAll");
    pay();
    ASSERT_TRUE(until([&] { return playerTraining->GetBuildSoldierList(yard); }));
    EXPECT_EQ(playerTraining->GetBuildSoldierList(yard)->front().count, 2);
    EXPECT_EQ(GetCanBuildSoldierSize(), 0);
    EXPECT_FALSE(screen->IsShow());

    // Sparks can finish the training if the drill yard has space.
    auto* offer = BarracksAllBuyAlertFrame::Instance();
    EXPECT_FALSE(offer->IsShow()) << "the yard is full";
    auto& trainedThere = server.account().get<sample::Barracks>().soldiers[yard];
    trainedThere[soldier] -= 2;
    player->AddTrainedSoldiers(yard, soldier, -2);
    const int before = trained.at(yard).at(soldier);
    ASSERT_TRUE(offer->isCanShow());
    offer->Show();
    tap(offer, "CanvasMain.SubMitCanvas");
    ASSERT_TRUE(until([&] { return !playerTraining->GetBuildSoldierList(yard); }));
    EXPECT_EQ(trained.at(yard).at(soldier), before + 2);
}

TEST_F(TownScreensTest, resources_missing_for_an_upgrade_can_be_replaced_with_sparks) {
    Building* yard = player->GetSoldierBuildings().front();
    yard->SetLvl(2);  // the next level needs no other building
    const PayInfo price = player->GetPayInfoBuilding(yard->GetBaseID(), 3);
    ASSERT_EQ(price.kind, PayCrystal);
    player->SetCrystal(price.amount - 2000);
    auto* screen = BuildUpgradeFrame::Instance();
    screen->Show(yard, BuildUpgradeFrame::Upgrade);
    auto* rows = control<D_ListBox>(screen, "CanvasMain.InfoListBox");
    std::string more;
    for (int i = 0; i < rows->Count(); ++i)
        if (rows->Data(i)->Find<D_Label>("ItemTypeLabel")->GetText() == GetTextInfo(1106))
            more = rows->Data(i)->Find<D_Label>("ItemValueLabelAdd")->GetText();
    const auto& levels = yard->GetBuildInfo()->Levels;
    EXPECT_EQ(more, "+" + std::to_string(levels[2].Soldiers_Total_Number - levels[1].Soldiers_Total_Number));

    auto* question = PayAlertFrame::Instance();
    tap(screen, "CanvasMain.CanvasUpgrade.UpgradeBtn");
    ASSERT_TRUE(question->IsShow());
    EXPECT_FALSE(screen->IsShow());
    EXPECT_EQ(textOf(question, "CanvasMain.SubMitCanvas.NumLabel"), "1");
    tap(question, "CloseImg");
    ASSERT_TRUE(screen->IsShow()) << "he has thought better of it";
    tap(screen, "CanvasMain.CanvasUpgrade.UpgradeBtn");
    pay();
    EXPECT_FALSE(screen->IsShow());
    EXPECT_TRUE(until([this] { return server.count(Requests::BuildHouse) == 1; }));
}

TEST_F(TownScreensTest, without_a_free_builder_the_shortest_job_can_be_finished_for_sparks) {
    Building* yard = player->GetSoldierBuildings().front();
    yard->SetLvl(2);
    player->SetCrystal(player->GetPayInfoBuilding(yard->GetBaseID(), 3).amount);
    std::vector<Building*> busy;
    for (auto [id, building] : player->GetBuildingList())
        if (building->isA(HouseKind::PennyMill) && busy.size() < 2) busy.push_back(building);
    ASSERT_EQ(busy.size(), 2u);
    MSG_RESP_CREATEBUILDING begins{.baseId = Houses::PennyMill};
    for (Building* mill : busy) {
        begins.level = mill->GetLvl() - 1, begins.building = mill->GetID(), begins.workTime += 7'200;
        receive(begins);
    }
    player->SetBuildingQueueMax(player->GetBuildingQueueNum());
    BuildUpgradeFrame::Instance()->Show(yard, BuildUpgradeFrame::Upgrade);
    tap(BuildUpgradeFrame::Instance(), "CanvasMain.CanvasUpgrade.UpgradeBtn");
    ASSERT_TRUE(PayAlertFrame::Instance()->IsShow());
    const int least = Player::BuildingTimeExchange(*busy[0]);
    EXPECT_LT(least, Player::BuildingTimeExchange(*busy[1]));
    EXPECT_EQ(textOf(PayAlertFrame::Instance(), "CanvasMain.SubMitCanvas.NumLabel"), std::to_string(least));
}

TEST_F(TownScreensTest, a_tap_on_a_missing_requirement_selects_its_building) {
    Building *yard = player->GetSoldierBuildings().front(), *lamp = player->GetCityCenter();
    lamp->SetLvl(1);
    auto* screen = BuildUpgradeFrame::Instance();
    screen->Show(yard, BuildUpgradeFrame::Upgrade);
    EXPECT_TRUE(isHidden(screen, "CanvasMain.CanvasUpgrade.UpgradeBtn"));
    tap(screen, "CanvasMain.CanvasUpgrade.UpgradeLabelTip");
    EXPECT_FALSE(screen->IsShow());
    EXPECT_EQ(player->GetPickedObject(), lamp);
}

TEST_F(TownScreensTest, the_speed_up_window_closes_when_the_building_is_finished) {
    const Building* yard = player->GetSoldierBuildings().front();
    sample::Account& me = server.account();
    sample::build(me, *me.get<sample::Town>().find(yard->GetID()), 3600);
    ASSERT_TRUE(until([&] { return !yard->IsIdle(); }));
    auto* screen = BuildUpgradeAddTimeFrame::Instance();
    Screens::show("BuildUpgradeAddTimeFrame", {.building = yard->GetID()});
    frame(60);
    EXPECT_TRUE(screen->IsShow());
    me.get<sample::Town>().jobs.back().ends = 0;
    ASSERT_TRUE(until([&] { return yard->IsIdle(); }));
    EXPECT_FALSE(screen->IsShow());
}

TEST_F(TownScreensTest, the_shown_number_of_soldiers_changes_when_one_is_dismissed) {
    auto* screen = BuildUpgradeFrame::Instance();
    const int32_t yard = player->GetTrainedSoldiers().begin()->first;
    BuildUpgradeFrame::Instance()->Show(player->GetBuilding(yard), BuildUpgradeFrame::Information);
    const auto counted = [&] {
        D_Canvas* first = control<D_ListBox>(screen, "ButtomCanvas.ListBoxSoldier")->Data(0);
        return std::string(first->Find<D_Label>("ItemCanvas.LabelNum")->GetText());
    };
    const std::string before = counted();
    tap(control<D_ListBox>(screen, "ButtomCanvas.ListBoxSoldier")->Data(0)->Find("ItemCanvas.ImgCancel"));
    EXPECT_TRUE(until([&] { return counted() != before; })) << "still " << before;
}

TEST_F(TownScreensTest, holding_a_finger_trains_one_soldier_after_the_other) {
    const int32_t yard = player->GetSoldierBuildings().front()->GetID();
    restOnSoldier(
        yard, [this] { EXPECT_TRUE(until([this] { return server.count(Requests::TrainSoldiers) == 3; })); });
    frame(60);
    EXPECT_EQ(server.count(Requests::TrainSoldiers), 3) << "letting go orders nobody";
}

TEST_F(TownScreensTest, training_by_holding_a_finger_stops_when_the_yard_is_full) {
    constexpr int free = 4;
    const int32_t yard = player->GetSoldierBuildings().front()->GetID();
    while (Training::capacity(yard) - playerTraining->trainedSpace(yard) < free)
        ASSERT_TRUE(player->AddTrainedSoldiers(yard, Panhead, -1));
    restOnSoldier(yard, [this] { frame(120); });
    EXPECT_EQ(server.count(Requests::TrainSoldiers), free);
    EXPECT_TRUE(playerTraining->CheckSpeedSoldier(yard)) << "nobody can be hurried";
}

TEST_F(TownScreensTest, the_skin_of_a_building_can_be_bought_upgraded_and_removed) {
    sample::put(server.account(), TealPaintPot, 10);
    frame(5);
    auto* screen = BuildUpgradeFrame::Instance();
    Building* house = player->GetBuildingByBaseId(Houses::PennyMill);
    ASSERT_TRUE(house);
    screen->Show(house, BuildUpgradeFrame::Information);
    tap(screen, "Tab_2");
    auto* looks = control<D_ListBox>(screen, "ButtomCanvas_Skin.ListBoxBuildSkin");
    ASSERT_EQ(looks->Count(), 2);
    const std::string buttons = "CanvsTop_Skin.InfoCanvs.CanvasUpgrade.";
    const auto painted = [&] { return house->GetNodeLvl() > 100; };
    tap(looks->Data(1)->Find("CanvasItem"));
    tap(screen, buttons + "ExchangeBtn");
    pressOk();
    ASSERT_TRUE(until(painted));
    const int before = player->buildingSkins.GetPlayerBuildSkinAdd(house->GetBaseID(), SkinAddsHp);
    tap(screen, buttons + "UpgradeBtn");
    ASSERT_TRUE(until([&] {
        return player->buildingSkins.GetPlayerBuildSkinAdd(house->GetBaseID(), SkinAddsHp) > before;
    }));
    tap(looks->Data(0)->Find("CanvasItem"));
    tap(screen, buttons + "UseBtn");
    EXPECT_TRUE(until([&] { return !painted(); }));
}

TEST_F(TownScreensTest, a_tap_on_ribbons_in_the_resource_panel_explains_them) {
    auto* city = GameFrame::Instance();
    tap(city, "PlayerBaseInfo.AttrCanvs.ShowInfoBtnCanvs.Up");
    seconds(0.3f);
    tap(city, "PlayerBaseInfo.CanvasResInfo.HonorCanvs");
    ASSERT_TRUE(InfoFrame::Instance()->IsShow());
    EXPECT_EQ(textOf(InfoFrame::Instance(), "ContentLabel"), GetTextInfo(116));
}

TEST_F(TownScreensTest, icons_beside_a_number_explain_it) {
    const std::pair<const char*, const char*> icons[] = {{"STMainFrame", "SpExpCanvs.BtnImg"},
                                                         {"UNC_MainFrame", "SpPropsCanvs.BtnImg"},
                                                         {"UNC_MainFrame", "ExpCanvs.BtnImg"}};
    for (const auto& [screen, icon] : icons) {
        Screens::show(screen);
        tap(Screens::get(screen), icon);
        BaseFrame* tip = Screens::get("ResTipInfoPopFrame");
        ASSERT_TRUE(tip->IsShow()) << screen;
        EXPECT_NE(textOf(tip, "CanvasInfo.NameLabel"), "") << screen << "." << icon;
        EXPECT_NE(textOf(tip, "CanvasInfo.ContentLabel"), "") << screen << "." << icon;
        tip->Close();
        Screens::close(screen, false);
    }
}
