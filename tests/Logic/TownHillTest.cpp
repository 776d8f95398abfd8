// What the town shows over its buildings: marks, bubbles, progress bars and signposts. And how resources are
// collected.
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/ShopConfig.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/scene/HillSigns.h"
#include "Classes/Logic/scene/HomeNews.h"
#include "Classes/Logic/scene/NodeTips.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/Town/BuildUpgradeFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_Progress.h"
#include "tests/support/GameTest.h"

using engine::Point;

namespace {

using namespace Houses;

enum : uint32_t { TextCoinCellarFull = 990740 };

struct HomeHillTest : GameTest {
    HomeHillTest() {
        enterMainCity();
        player->SetMoney(1000);
        player->SetCrystal(1000);
    }

    // All buildings of a kind, in the order in which they were built.
    std::vector<Building*> all(uint16_t kind) const {
        std::vector<Building*> found;
        for (auto [id, building] : player->GetBuildingList())
            if (building->GetBaseID() == kind) found.push_back(building);
        return found;
    }
    Building* the(uint16_t kind) const { return all(kind).front(); }
    static bool shows(const Building* building, Tip tip) {
        const engine::Node* there = NodeTips::find(building->GetNode(), tip);
        return there && there->isVisible();
    }
    // Fills a building, and updates its bubble.
    void fill(Building* building, float stored) {
        building->SetStored(stored);
        building->Update(6);  // long enough for a step of production
        home->SetBuildingGainres(building);
    }
    void tapBubble(const Building* building) {
        auto bubble = static_cast<D_Canvas*>(NodeTips::find(building->GetNode(), Tip::Gather));
        home->_onImgCollectClick(bubble->GetControl("CanvasItem"));
    }
    // How many requests to collect a building's resources the server has got.
    int asked() {
        frame(30);  // until all requests are sent
        return server.count(Requests::Gather);
    }

    SelfScene* home = SceneManager::GetInstance()->GetSelfScene();
};

TEST_F(HomeHillTest, a_full_mill_shows_its_bubble_while_there_is_room_for_coins) {
    Building *mill = the(PennyMill), *press = the(DewPress);
    fill(mill, 9000);
    fill(press, 9000);
    EXPECT_TRUE(shows(mill, Tip::Gather) && shows(press, Tip::Gather));

    // A bubble is hidden where it would be under a bar of the town's screen.
    auto bubble =
        static_cast<D_Canvas*>(NodeTips::find(press->GetNode(), Tip::Gather))->Find<D_Canvas>("CanvasItem");
    D_Control* bar = GameFrame::Instance()->get("ForceCanvs");
    const engine::Point place = bar->getPosition();
    bar->setPosition(bar->getParent()->toLocal(bubble->toWorld({})));
    frame(10);
    EXPECT_EQ(bubble->Find<D_Image>("ImgBkg")->getOpacity(), 0);
    bar->setPosition(place);

    player->SetMoney(player->GetMaxMoney());
    home->SetBuildingGainres(mill);
    home->SetBuildingGainres(press);
    EXPECT_FALSE(shows(mill, Tip::Gather));
    EXPECT_TRUE(shows(press, Tip::Gather));
    player->GainresBuilding(mill, false);  // the building's button "Collect"
    EXPECT_EQ(textOf(MsgInfoFrame::Instance(), "MsgInfoCanvas2.Label"), GetTextInfo(TextCoinCellarFull));

    player->SetMoney(0);
    fill(mill, 10);
    EXPECT_FALSE(shows(mill, Tip::Gather));
    fill(mill, 9000);
    mill->SetWorkTime(-60);
    home->SetBuildingGainres(mill);
    EXPECT_FALSE(shows(mill, Tip::Gather));
}

TEST_F(HomeHillTest, the_picture_and_window_of_a_dew_press_show_how_it_fills) {
    Building* press = the(DewPress);
    const auto room = float(press->GetBuildLvlInfo()->Resources_Stored);
    press->SetStored(room * 0.495f);
    home->UpdateCapacity(press);
    const int before = press->GetNode()->GetStatus();
    BuildUpgradeFrame::Instance()->Show(press, BuildUpgradeFrame::Information);
    const auto held = [] {
        return BuildUpgradeFrame::Instance()
            ->get<D_ListBox>("CanvasMain.InfoListBox")
            ->Data(0)
            ->Find<D_Label>("ItemValueLabel")
            ->GetText();
    };
    const std::string first = held();
    for (int i = 0; i < 100 && press->GetStored() < room / 2; ++i) press->Update(5);
    EXPECT_EQ(press->GetNode()->GetStatus(), before + 1);
    EXPECT_NE(held(), first);
}

TEST_F(HomeHillTest, one_tap_collects_from_all_mills_as_far_as_there_is_room) {
    const auto mills = all(PennyMill);
    for (Building* mill : mills) fill(mill, 9000);
    fill(the(DewPress), 9000);
    player->SetMoney(player->GetMaxMoney() - 20'000);
    const int before = server.count(Requests::Gather);
    tapBubble(mills[1]);
    EXPECT_EQ(mills[1]->GetStored(), 0);
    EXPECT_FALSE(shows(mills[1], Tip::Gather));
    fill(mills[0], 9000);
    tapBubble(mills[0]);  // too soon after the first tap
    EXPECT_TRUE(mills[0]->IsCollectable());
    // After the tap, a further mill is emptied if the coins requested so far fit into the store. So two more
    // mills are emptied, and the last one stays full.
    EXPECT_EQ(asked() - before, 3);
    EXPECT_TRUE(the(DewPress)->IsCollectable());

    EXPECT_FALSE(player->GainresBuilding(the(DrillYard), true));
}

TEST_F(HomeHillTest, only_the_most_important_offer_is_shown_over_the_altar) {
    Building* altar = the(CallingBell);
    const auto look = [&] {
        home->SetBuildingGainres(altar);
        return std::pair(shows(altar, Tip::Gather), shows(altar, Tip::Upgrade));
    };
    const auto bubble = [&] {
        return static_cast<D_Canvas*>(NodeTips::find(altar->GetNode(), Tip::Gather))
            ->Find<D_Image>("CanvasItem.CollectImg")
            ->GetImage()
            .name;
    };
    EXPECT_EQ(look(), std::pair(true, false));
    const std::string book = bubble();
    player->SetHeroRecruitFreeTime(100);
    look();
    EXPECT_NE(bubble(), book);  // the next offer is a free talent
    player->SetHeroRefreshTalentFreeTime(100);
    EXPECT_FALSE(look().first);
    EXPECT_EQ(look().second, HomeNews::waits(News::Promotion));
}

TEST_F(HomeHillTest, signs_grow_less_than_the_town_and_tapping_one_selects_its_building) {
    EXPECT_TRUE(shows(the(DrillYard), Tip::Mark));  // the drill yards of the sample town are full
    const engine::Point yard = the(DrillYard)->GetNode()->getPosition();
    const auto word = [&] {
        return static_cast<D_Canvas*>(NodeTips::find(the(DrillYard)->GetNode(), Tip::Mark))
            ->GetControl("CanvasItem");
    };
    const auto width = [&] { return word()->toWorldTransform().a * word()->getContentSize().width; };
    const float first = width();
    home->map()->SetZoomScale(home->map()->zoomToWindows(4), 0);
    frames(1);
    EXPECT_NEAR(width() / first, 1.3f, 0.01f);  // the town has grown more than its signs
    home->ReplaceBuilding(the(DrillYard), the(DrillYard)->GetNode());
    home->map()->SetZoomScale(home->map()->zoomToWindows(1), 0);
    frames(1);
    EXPECT_NEAR(width() / first, 0.85f, 0.01f) << "also over a new house";
    home->map()->SetZoomScale(home->map()->zoomToWindows(4), 0);
    home->map()->CameraMoveTo(int(yard.x), int(yard.y), 0);
    // A tap on the sign selects its building, whatever is behind the sign.
    tap(word());
    EXPECT_EQ(player->GetPickedObject(), the(DrillYard));
}

TEST_F(HomeHillTest, the_great_lamps_flag_stays_after_an_upgrade) {
    Building* lamp = the(GreatLamp);
    home->UpdateCityCenterTip();
    ASSERT_TRUE(shows(lamp, Tip::Achievements));
    home->ReplaceBuilding(lamp, lamp->GetNode());
    EXPECT_TRUE(shows(lamp, Tip::Achievements));
}

TEST_F(HomeHillTest, an_empty_drill_yard_shows_that_it_needs_soldiers) {
    const int32_t id = the(DrillYard)->GetID();
    for (auto [soldier, count] : std::map(player->GetTrainedSoldiers().at(id)))
        player->AddTrainedSoldiers(id, soldier, -count);
    home->UpdateBarrackSpace(the(DrillYard));
    EXPECT_TRUE(shows(the(DrillYard), Tip::Mark));
    auto* sign = static_cast<D_Canvas*>(NodeTips::find(the(DrillYard)->GetNode(), Tip::Mark));
    EXPECT_EQ(sign->Find<D_Label>("CanvasItem.LabelFull")->GetText(), "Empty");
    // Soldiers who died in the last battle can be trained again from each drill yard.
    player->lostSoldiers[id][Panhead] = 2;
    player->UpdateBarrackSpace();
    for (const Building* yard : all(DrillYard)) EXPECT_TRUE(shows(yard, Tip::Gather));
}

TEST_F(HomeHillTest, an_empty_hero_porch_has_a_mark) {
    Building* porch = the(HeroPorch);
    home->UpdateHeroSiteSpace(porch);
    EXPECT_FALSE(shows(porch, Tip::Mark));
    porch->SetStored(-1);  // no hero
    home->UpdateHeroSiteSpace(porch);
    EXPECT_TRUE(shows(porch, Tip::Mark));
}

TEST_F(HomeHillTest, the_trail_sign_has_a_mark_only_with_enough_battle_power) {
    INode* trailSign = home->map()->GetMapNode(TrailSign);
    for (uint32_t power : {10'000u, 10'001u}) {
        player->SetBattlePower(power);
        const engine::Node* mark = NodeTips::find(trailSign, Tip::Adventures);
        EXPECT_EQ(mark && mark->isVisible(), power > 10'000) << power;
    }
}

TEST_F(HomeHillTest, buildings_keep_their_cells_when_the_map_changes_its_colour) {
    const Building* mill = the(PennyMill);
    const auto isCovered = [&] {
        return home->GetCellValue(mill->GetX() + 1, mill->GetY() + 1) >= DefenseInfo::Road;
    };
    ASSERT_TRUE(isCovered());
    const int before = home->GetMapId();
    int maps = 0;
    for (const auto& [skin, data] : ShopConfig::Instance()->sceneSkins()) {
        player->SetSceneSkinId(skin);
        EXPECT_TRUE(isCovered()) << skin;
        maps += home->GetMapId() != before;
    }
    EXPECT_GT(maps, 0);
    // If the map's colour has expired, or this version doesn't have it, the original map is shown.
    player->SetSceneSkinId(Player::NoSceneSkin);
    EXPECT_EQ(home->GetMapId(), before);
}

TEST_F(HomeHillTest, a_bar_shows_how_long_a_builder_still_needs) {
    Building* mill = the(PennyMill);
    const auto time = [&] {
        home->UpdateBuildingProgress(mill);
        auto bar = static_cast<D_Canvas*>(NodeTips::find(mill->GetNode(), Tip::Progress));
        return bar ? bar->Find<D_Label>("Time")->GetText() : "none";
    };
    EXPECT_EQ(time(), "none");
    mill->SetWorkTime(-3661);
    EXPECT_EQ(time(), "1h1m01s");
    mill->Update(1);
    mill->Update(3660.6f);
    EXPECT_EQ(time(), "0s");
    mill->SetWorkTime(INT32_MIN);
    EXPECT_EQ(time(), "11574d1h46m");
    mill->SetWorkTime(0);
    EXPECT_EQ(time(), "none");
}

TEST_F(HomeHillTest, a_signpost_offers_two_choices) {
    NormalMap* map = home->map();
    const auto choices = [&] {
        int count = 0;
        map->ForeachNode([&](INode* node) { count += node->layerKind == LayerTop; });
        return count;
    };
    Shortcuts::on("DefensiveBattleFrame", [](const ScreenTarget&) { return true; });
    const Point ground = map->grid().GetMapPositionByCell(AlarmGround, 3, 3, CellPoint::TopCorner);
    const auto tap = [&](Point at, int area) { home->MapTouched(area, int(at.x), int(at.y), nullptr); };
    tap(ground, AlarmGround);
    EXPECT_EQ(choices(), 2);
    player->SetBattlePower(100);  // the player is too weak for either choice: both stay open
    tap(ground + Point{400, 0}, -1);
    EXPECT_EQ(choices(), 2);
    player->SetBattlePower(100'000);
    tap(ground + Point{400, 0}, -1);
    EXPECT_EQ(choices(), 0);

    tap(ground, AlarmGround);
    tap(ground, TrailGround);  // the choices of the other signpost replace them
    EXPECT_EQ(choices(), 2);
    tap(ground, AlarmGround);  // closes the choices of this signpost, as the tap is beside them
    EXPECT_EQ(choices(), 0);
}

}  // namespace
