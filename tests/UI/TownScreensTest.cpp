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

    // Returns the player's last building of this kind, by object id; null: none.
    Building* last(HouseKind kind) {
        Building* found = nullptr;
        for (auto [id, building] : player->GetBuildingList())
            if (building->isA(kind)) found = building;
        return found;
    }
    // Holds a finger on the first soldier of a drill yard until `wait` returns.
    template <class Wait>
    void restOnSoldier(int32_t yard, Wait wait) {
        auto* screen = BarracksFrame::Instance();
        screen->Show(yard);
        frames(20);  // until the window has opened
        const D_Control* card = control<D_ListBox>(screen, "CanvasMain.CanvasSoldier.ListBoxSoldier")
                                    ->Data(0)
                                    ->Find("ItemCanvas");
        const engine::Point at = middleOf(card);
        down(at);
        wait();
        up(at);
    }
    // Confirms the price, if the game asks for that.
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
    // Returns the first cell of a list in the Spell Kitchen.
    D_Canvas* firstCell(const char* list) {
        return control<D_ListBox>(kitchen, list)->Data(0)->Find<D_Canvas>("CanvasItem");
    }

    static constexpr int AWhile = 60;  // after these frames the game has reacted to a tap
    TrainingFrame* school = TrainingFrame::Instance();
    PropRoomFrame* kitchen = PropRoomFrame::Instance();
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

TEST_F(TownScreensTest, only_one_spell_of_a_kind_can_be_held) {
    const Spells& spells = *playerSpells;
    Screens::show("PropRoomFrame");
    while (!spells.held().empty()) {
        const size_t held = spells.held().size();
        tap(firstCell("CanvasMain.CanvasTop.ListBoxMagic")->Find("ImgCancel"));
        ASSERT_TRUE(until([&] { return spells.held().size() < held; }));
    }
    D_Canvas* recipe = firstCell("CanvasMain.CanvasMagic.ListBoxMagicInfo");
    const int spell = recipe->getTag();
    tap(recipe);
    pay();
    ASSERT_TRUE(until([&] { return !spells.held().empty(); }));
    EXPECT_EQ(spells.held().front(), spell);
    tap(recipe);
    pay();
    frame(AWhile);
    EXPECT_EQ(spells.held().size(), 1u);
}

TEST_F(TownScreensTest, refining_a_spell_can_be_finished_for_sparks) {
    const Spells& spells = *playerSpells;
    Screens::show("PropRoomFrame");
    D_Canvas* recipe = firstCell("CanvasMain.CanvasMagic.ListBoxMagicInfo");
    const int spell = recipe->getTag(), level = spells.GetMagicLevel(spell);
    tap(recipe->Find("LvlUpImg"));
    tap(kitchen, "CanvasInfo.CanvsTop.CanvasUpgrade.UpgradeBtn");
    pay();
    ASSERT_TRUE(until([&] { return spells.refining() == spell; }));
    tap(kitchen, "CanvasInfo.CanvsTop.CanvasUpgrade.FinishBtn");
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
    constexpr int most = 3;
    auto* screen = HeroTowerFrame::Instance();
    const Building* tower = last(HouseKind::BoltTower);
    ASSERT_TRUE(tower);
    // No hero has a post, neither in the game nor on the server.
    for (auto [id, hero] : player->GetHeroList()) hero->site = 0;
    for (auto& house : server.account().get<sample::Town>().buildings) house.stored = 0;
    Screens::show("HeroTowerFrame", {.building = tower->GetID()});
    const auto crew = [&] { return int(player->GeBuildingBindHero(tower->GetID()).count); };
    while (crew()) {
        const int before = crew();
        tap(screen, "HeroCanvas.HeroCanvsTop");
        ASSERT_TRUE(until([&] { return crew() < before; }));
    }
    const auto addHero = [&] { tap(screen, "ListBoxCanvs.HeroListBox.0.HeroCanvs"); };
    for (int i = 0; i < most; ++i) {
        addHero();
        ASSERT_TRUE(until([&] { return crew() == i + 1; }));
    }
    EXPECT_FALSE(player->GetBuildingBindHeroLevelInfo(tower->GetID()).empty());
    EXPECT_TRUE(isShown(screen, "HeroCanvas.HeroCanvsTop.Foot")) << "the ground of his level";
    addHero();
    frame(AWhile);
    EXPECT_EQ(crew(), most);
}

TEST_F(TownScreensTest, a_double_tap_posts_a_hero_and_does_not_remove_him_again) {
    const Building* porch = last(HouseKind::HeroPorch);
    ASSERT_TRUE(porch);
    const auto hasHero = [&] {
        return std::ranges::any_of(player->GetHeroList(),
                                   [&](const auto& entry) { return entry.second->site == porch->GetID(); });
    };
    player->SetHeroBase(*porch, nullptr);
    ASSERT_TRUE(until([&] { return !hasHero(); }));
    Screens::show("HeroSiteFrame", {.building = porch->GetID()});
    doubleTap(Screens::get("HeroSiteFrame"), "ListBoxCanvs.HeroListBox.0.HeroCanvs");
    frame(AWhile);
    EXPECT_TRUE(hasHero());
}

TEST_F(TownScreensTest, a_carved_post_takes_one_hero_as_its_model) {
    auto* screen = HeroTotemFrame::Instance();
    const Building* post = last(HouseKind::CarvedPost);
    ASSERT_TRUE(post);
    Screens::show("HeroTotemFrame", {.building = post->GetID()});
    const auto model = [&] { return player->heroOn(*post); };
    if (model()) {
        tap(screen, "HeroCanvas.HeroCanvsTop");
        ASSERT_TRUE(until([&] { return !model(); }));
    }
    tap(screen, "ListBoxCanvs.HeroListBox.0.HeroCanvs");
    ASSERT_TRUE(until([&] { return model(); }));
    EXPECT_EQ(textOf(screen, "HeroCanvas.BuildingSkillLvl"), "/" + std::to_string(post->GetLvl()));
    tap(screen, "HeroCanvas.HeroCanvsTop");
    EXPECT_TRUE(until([&] { return !model(); }));
}

TEST_F(TownScreensTest, lost_soldiers_are_replaced_with_one_tap) {
    const auto& trained = player->GetTrainedSoldiers();  // trained soldiers by drill yard and kind
    ASSERT_FALSE(trained.empty());
    const int32_t yard = trained.begin()->first;
    const uint16_t soldier = trained.begin()->second.begin()->first;
    constexpr int lost = 2;
    auto* screen = BarracksAllFrame::Instance();
    Screens::show("BarracksAllFrame");
    EXPECT_EQ(textOf(screen, "CanvasMain.CanvasSoldier.Empty.Label"),
              "Nobody is waiting to be trained again.");
    player->lostSoldiers[yard][soldier] = lost;
    EXPECT_EQ(GetCanBuildSoldierSize(), 1);
    screen->RefreshShow();
    // Holding a finger on the card adds one soldier after the other. A tap on the added soldiers removes one
    // of them.
    const auto firstItem = [&](const char* list) {
        return control<D_ListBox>(screen, list)->Data(0)->Find<D_Canvas>("ItemCanvas");
    };
    D_Canvas* card = firstItem("CanvasMain.CanvasSoldier.ListBoxSoldier");
    const engine::Point at = middleOf(card);
    down(at);
    frames(20);  // time enough to add all soldiers
    up(at);
    EXPECT_EQ(card->Find<D_Label>("LabelCrys")->GetText(), "0/2");
    D_Canvas* added = firstItem("CanvasMain.CanvasTop.CanvasPro.ListBoxPro");
    EXPECT_EQ(added->Find<D_Label>("LabelNum")->GetText(), "2");
    tap(added);
    EXPECT_EQ(card->Find<D_Label>("LabelCrys")->GetText(), "1/2");
    tap(screen, "CanvasMain.CanvasTop.CanvasTotal.CanvasAddAll");
    tap(screen, "CanvasMain.CanvasTop.CanvasTotal.CanvasBuyAll");
    pay();
    ASSERT_TRUE(until([&] { return playerTraining->GetBuildSoldierList(yard); }));
    EXPECT_EQ(playerTraining->GetBuildSoldierList(yard)->front().count, lost);
    EXPECT_EQ(GetCanBuildSoldierSize(), 0);
    EXPECT_FALSE(screen->IsShow());

    // Sparks can finish the training if the drill yard has space.
    auto* offer = BarracksAllBuyAlertFrame::Instance();
    EXPECT_FALSE(offer->IsShow()) << "the yard is full";
    server.account().get<sample::Barracks>().soldiers[yard][soldier] -= lost;
    player->AddTrainedSoldiers(yard, soldier, -lost);
    const int before = trained.at(yard).at(soldier);
    ASSERT_TRUE(offer->isCanShow());
    offer->Show();
    tap(offer, "CanvasMain.SubMitCanvas");
    ASSERT_TRUE(until([&] { return !playerTraining->GetBuildSoldierList(yard); }));
    EXPECT_EQ(trained.at(yard).at(soldier), before + lost);
}

TEST_F(TownScreensTest, resources_missing_for_an_upgrade_can_be_replaced_with_sparks) {
    constexpr int level = 2;  // the next level needs no other building
    Building* yard = player->GetSoldierBuildings().front();
    yard->SetLvl(level);
    const PayInfo price = player->GetPayInfoBuilding(yard->GetBaseID(), level + 1);
    ASSERT_EQ(price.kind, PayCrystal);
    player->SetCrystal(price.amount - 2'000);  // a spark pays for the missing 2,000
    auto* screen = BuildUpgradeFrame::Instance();
    screen->Show(yard, BuildUpgradeFrame::Upgrade);
    auto* values = control<D_ListBox>(screen, "CanvasMain.InfoListBox");
    std::string morePlaces;
    for (int i = 0; i < values->Count(); ++i)
        if (values->Data(i)->Find<D_Label>("ItemTypeLabel")->GetText() == "Places")
            morePlaces = values->Data(i)->Find<D_Label>("ItemValueLabelAdd")->GetText();
    const int places = yard->GetBuildLvlInfo()->Soldiers_Total_Number,
              placesThen = yard->GetBuildInfo()->Levels[level].Soldiers_Total_Number;  // counts from 0
    EXPECT_EQ(morePlaces, "+" + std::to_string(placesThen - places));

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
    constexpr int level = 2;
    Building* yard = player->GetSoldierBuildings().front();
    yard->SetLvl(level);
    player->SetCrystal(player->GetPayInfoBuilding(yard->GetBaseID(), level + 1).amount);
    std::vector<Building*> busy;
    for (auto [id, building] : player->GetBuildingList())
        if (building->isA(HouseKind::PennyMill) && busy.size() < 2) busy.push_back(building);
    ASSERT_EQ(busy.size(), 2u);
    constexpr int32_t twoHours = 7'200;
    int32_t workTime = 0;
    for (const Building* mill : busy) {
        workTime += twoHours;
        receive(MSG_RESP_CREATEBUILDING{.baseId = Houses::PennyMill,
                                        .level = mill->GetLvl() - 1,
                                        .building = mill->GetID(),
                                        .workTime = workTime});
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
    constexpr int anHour = 3'600;
    sample::build(me, *me.get<sample::Town>().find(yard->GetID()), anHour);
    ASSERT_TRUE(until([&] { return !yard->IsIdle(); }));
    auto* screen = BuildUpgradeAddTimeFrame::Instance();
    Screens::show("BuildUpgradeAddTimeFrame", {.building = yard->GetID()});
    frame(AWhile);
    EXPECT_TRUE(screen->IsShow());
    me.get<sample::Town>().jobs.back().ends = 0;  // the server finishes it now
    ASSERT_TRUE(until([&] { return yard->IsIdle(); }));
    EXPECT_FALSE(screen->IsShow());
}

TEST_F(TownScreensTest, the_shown_number_of_soldiers_changes_when_one_is_dismissed) {
    auto* screen = BuildUpgradeFrame::Instance();
    const int32_t yard = player->GetTrainedSoldiers().begin()->first;
    screen->Show(player->GetBuilding(yard), BuildUpgradeFrame::Information);
    const auto shownNumber = [&] {
        D_Canvas* first = control<D_ListBox>(screen, "ButtomCanvas.ListBoxSoldier")->Data(0);
        return std::string(first->Find<D_Label>("ItemCanvas.LabelNum")->GetText());
    };
    const std::string before = shownNumber();
    tap(screen, "ButtomCanvas.ListBoxSoldier.0.ItemCanvas.ImgCancel");
    EXPECT_TRUE(until([&] { return shownNumber() != before; })) << "still " << before;
}

TEST_F(TownScreensTest, holding_a_finger_trains_one_soldier_after_the_other) {
    const int32_t yard = player->GetSoldierBuildings().front()->GetID();
    const auto trained = [this] { return server.count(Requests::TrainSoldiers); };
    restOnSoldier(yard, [&] { EXPECT_TRUE(until([&] { return trained() == 3; })); });
    frame(AWhile);
    EXPECT_EQ(trained(), 3) << "letting go trains nobody";
}

TEST_F(TownScreensTest, training_by_holding_a_finger_stops_when_the_yard_is_full) {
    constexpr int free = 4;
    const int32_t yard = player->GetSoldierBuildings().front()->GetID();
    while (Training::capacity(yard) - playerTraining->trainedSpace(yard) < free)
        ASSERT_TRUE(player->AddTrainedSoldiers(yard, Panhead, -1));
    restOnSoldier(yard, [this] { frame(2 * AWhile); });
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
    const std::string skins = "ButtomCanvas_Skin.ListBoxBuildSkin",
                      buttons = "CanvsTop_Skin.InfoCanvs.CanvasUpgrade.";
    ASSERT_EQ(control<D_ListBox>(screen, skins)->Count(), 2) << "the plain one, and one to buy";
    const auto isPlain = [&] { return house->GetSkinMarkID() == PlainLook; };
    const auto addedLife = [&] {
        return player->buildingSkins.GetPlayerBuildSkinAdd(house->GetBaseID(), SkinAddsHp);
    };
    tap(screen, skins + ".1.CanvasItem");
    tap(screen, buttons + "ExchangeBtn");
    pressOk();
    ASSERT_TRUE(until([&] { return !isPlain(); }));
    const int before = addedLife();
    tap(screen, buttons + "UpgradeBtn");
    ASSERT_TRUE(until([&] { return addedLife() > before; }));
    tap(screen, skins + ".0.CanvasItem");
    tap(screen, buttons + "UseBtn");
    EXPECT_TRUE(until(isPlain));
}

TEST_F(TownScreensTest, a_tap_on_ribbons_in_the_resource_panel_explains_them) {
    auto* city = GameFrame::Instance();
    tap(city, "PlayerBaseInfo.AttrCanvs.ShowInfoBtnCanvs.Up");
    seconds(0.3f);
    tap(city, "PlayerBaseInfo.CanvasResInfo.HonorCanvs");
    ASSERT_TRUE(InfoFrame::Instance()->IsShow());
    constexpr uint32_t TextAboutRibbons = 116;
    EXPECT_EQ(textOf(InfoFrame::Instance(), "ContentLabel"), GetTextInfo(TextAboutRibbons));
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
        Screens::close(screen);
    }
}
