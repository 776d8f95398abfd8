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
#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/Town/BuildUpgradeFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_Progress.h"
#include "engine/scene/Director.h"
#include "engine/scene/Host.h"
#include "engine/scene/Touch.h"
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
    // Returns a bubble, mark or bar over a building; null if there is none.
    static D_Canvas* tipOf(const Building* building, Tip tip) {
        return static_cast<D_Canvas*>(NodeTips::find(building->GetNode(), tip));
    }
    static bool shows(const Building* building, Tip tip) {
        const engine::Node* node = NodeTips::find(building->GetNode(), tip);
        return node && node->isVisible();
    }
    // Fills a building, and updates its bubble.
    static constexpr float Much = 9'000;  // enough for a bubble
    void fill(Building* building, float stored = Much) {
        constexpr float productionStep = 6;  // seconds
        building->SetStored(stored);
        building->Update(productionStep);
        home->SetBuildingGainres(building);
    }
    void tapBubble(const Building* building) {
        home->_onImgCollectClick(tipOf(building, Tip::Gather)->GetControl("CanvasItem"));
    }
    // How many requests to collect a building's resources the server has got.
    int asked() {
        frame(30);  // until all requests are sent
        return server.count(Requests::Gather);
    }

    SelfScene* home = SceneManager::GetInstance()->GetSelfScene();
};

TEST_F(HomeHillTest, a_bubble_under_a_bar_of_the_towns_screen_is_hidden) {
    Building* press = the(DewPress);
    fill(press);
    auto* bubble = tipOf(press, Tip::Gather)->Find<D_Canvas>("CanvasItem");
    D_Control* bar = GameFrame::Instance()->get("ForceCanvs");
    const Point before = bar->getPosition();
    bar->setPosition(bar->getParent()->toLocal(bubble->toWorld({})));
    frame(10);
    EXPECT_EQ(bubble->Find<D_Image>("ImgBkg")->getOpacity(), 0);
    bar->setPosition(before);
}

TEST_F(HomeHillTest, a_drag_that_begins_on_a_bubble_moves_the_map) {
    Building* press = the(DewPress);
    fill(press);
    frame(2);
    const D_Control* bubble = tipOf(press, Tip::Gather)->GetControl("CanvasItem");
    const engine::Size size = bubble->getContentSize();
    const Point from = bubble->toWorld({size.width / 2, size.height / 2}),
                before = home->map()->GetViewRect().origin;
    constexpr int steps = 4, step = 10;
    const auto finger = [&](engine::TouchDispatcher::Phase phase, int moved) {
        engine::hostTouch(phase, 0, from.x + float(moved), engine::Director::winSize().height - from.y);
        frame();
    };
    finger(engine::TouchDispatcher::Down, 0);
    for (int i = 1; i <= steps; ++i) finger(engine::TouchDispatcher::Moved, i * step);
    EXPECT_LT(home->map()->GetViewRect().origin.x, before.x);
    finger(engine::TouchDispatcher::Up, steps * step);
    EXPECT_EQ(asked(), 0);
}

TEST_F(HomeHillTest, a_full_mill_shows_its_bubble_while_there_is_room_for_coins) {
    Building *mill = the(PennyMill), *press = the(DewPress);
    fill(mill);
    fill(press);
    EXPECT_TRUE(shows(mill, Tip::Gather) && shows(press, Tip::Gather));

    player->SetMoney(player->GetMaxMoney());
    home->SetBuildingGainres(mill);
    home->SetBuildingGainres(press);
    EXPECT_FALSE(shows(mill, Tip::Gather));
    EXPECT_TRUE(shows(press, Tip::Gather));
    player->GainresBuilding(mill, false);  // the building's button "Collect"
    EXPECT_EQ(textOf(MsgInfoFrame::Instance(), "MsgInfoCanvas2.Label"), GetTextInfo(TextCoinCellarFull));

    player->SetMoney(0);
    constexpr float little = 10;
    fill(mill, little);
    EXPECT_FALSE(shows(mill, Tip::Gather));
    constexpr int32_t makesNothing = -60;  // see `BuildingEntry::workTime`
    fill(mill);
    mill->SetWorkTime(makesNothing);
    home->SetBuildingGainres(mill);
    EXPECT_FALSE(shows(mill, Tip::Gather));
}

TEST_F(HomeHillTest, the_picture_and_window_of_a_dew_press_show_how_it_fills) {
    Building* press = the(DewPress);
    const auto room = float(press->GetBuildLvlInfo()->Resources_Stored);
    constexpr float nearlyHalf = 0.495f;  // when the press is half full, its picture changes
    press->SetStored(room * nearlyHalf);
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
    const std::string heldBefore = held();
    for (int i = 0; i < 100 && press->GetStored() < room / 2; ++i) press->Update(5);
    EXPECT_EQ(press->GetNode()->GetStatus(), before + 1);
    EXPECT_NE(held(), heldBefore);
}

TEST_F(HomeHillTest, one_tap_collects_from_all_mills_as_far_as_there_is_room) {
    const auto mills = all(PennyMill);
    for (Building* mill : mills) fill(mill);
    fill(the(DewPress));
    player->SetMoney(player->GetMaxMoney() - 20'000);
    const int before = server.count(Requests::Gather);
    tapBubble(mills[1]);
    EXPECT_EQ(mills[1]->GetStored(), 0);
    EXPECT_FALSE(shows(mills[1], Tip::Gather));
    fill(mills[0]);
    tapBubble(mills[0]);  // too soon after the first tap
    EXPECT_TRUE(mills[0]->IsCollectable());
    // After the tap, a further mill is emptied if the coins requested so far fit into the store. So two more
    // mills are emptied, and the last one stays full.
    EXPECT_EQ(asked() - before, 3);
    EXPECT_TRUE(the(DewPress)->IsCollectable());
    EXPECT_FALSE(player->GainresBuilding(the(DrillYard), true)) << "a drill yard has nothing to collect";
}

TEST_F(HomeHillTest, what_is_collected_while_the_connection_is_lost_arrives_afterwards) {
    Building* mill = the(PennyMill);
    fill(mill);
    server.hangUp();
    ASSERT_TRUE(until([] { return g_GameSrvConnetState == LinkLost; }));
    tapBubble(mill);
    ASSERT_EQ(mill->GetStored(), 0);
    EXPECT_TRUE(until([this] { return server.count(Requests::Gather) > 0; }));
}

TEST_F(HomeHillTest, only_the_most_important_offer_is_shown_over_the_altar) {
    Building* altar = the(CallingBell);
    const auto picture = [&] {
        return tipOf(altar, Tip::Gather)->Find<D_Image>("CanvasItem.CollectImg")->GetImage().name;
    };
    constexpr uint32_t later = 100;  // seconds
    home->SetBuildingGainres(altar);
    EXPECT_TRUE(shows(altar, Tip::Gather));
    EXPECT_FALSE(shows(altar, Tip::Upgrade));
    const std::string freeHero = picture();
    player->SetHeroRecruitFreeTime(later);
    home->SetBuildingGainres(altar);
    EXPECT_NE(picture(), freeHero);  // the next offer is a free talent
    player->SetHeroRefreshTalentFreeTime(later);
    home->SetBuildingGainres(altar);
    EXPECT_FALSE(shows(altar, Tip::Gather));
    EXPECT_EQ(shows(altar, Tip::Upgrade), HomeNews::waits(News::Promotion));
}

TEST_F(HomeHillTest, signs_grow_less_than_the_town_and_tapping_one_selects_its_building) {
    EXPECT_TRUE(shows(the(DrillYard), Tip::Mark));  // the drill yards of the sample town are full
    const Point yard = the(DrillYard)->GetNode()->getPosition();
    const auto sign = [&] { return tipOf(the(DrillYard), Tip::Mark)->GetControl("CanvasItem"); };
    const auto width = [&] { return sign()->toWorldTransform().a * sign()->getContentSize().width; };
    const auto zoomTo = [&](float windows) {
        home->map()->SetZoomScale(home->map()->zoomToWindows(windows), 0);
        frames(1);
    };
    constexpr float near = 4, far = 1;
    const float before = width();
    zoomTo(near);
    EXPECT_NEAR(width() / before, 1.3f, 0.01f);  // the town has grown more than its signs
    home->ReplaceBuilding(the(DrillYard), the(DrillYard)->GetNode());
    zoomTo(far);
    EXPECT_NEAR(width() / before, 0.85f, 0.01f) << "also over a new house";
    zoomTo(near);
    home->map()->CameraMoveTo(int(yard.x), int(yard.y), 0);
    // A tap on the sign selects its building, whatever is behind the sign.
    tap(sign());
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
    EXPECT_EQ(tipOf(the(DrillYard), Tip::Mark)->Find<D_Label>("CanvasItem.LabelFull")->GetText(), "Empty");
    // Soldiers who died in the last battle can be trained again from each drill yard.
    player->lostSoldiers[id][Panhead] = 2;
    player->UpdateBarrackSpace();
    for (const Building* yard : all(DrillYard)) EXPECT_TRUE(shows(yard, Tip::Gather));
}

TEST_F(HomeHillTest, an_empty_hero_porch_has_a_mark) {
    Building* porch = the(HeroPorch);
    home->UpdateHeroSiteSpace(porch);
    EXPECT_FALSE(shows(porch, Tip::Mark));
    constexpr float noHero = -1;
    porch->SetStored(noHero);
    home->UpdateHeroSiteSpace(porch);
    EXPECT_TRUE(shows(porch, Tip::Mark));
}

TEST_F(HomeHillTest, the_trail_sign_has_a_mark_only_with_enough_battle_power) {
    INode* trailSign = home->map()->GetMapNode(TrailSign);
    constexpr uint32_t tooLittle = 10'000;
    for (uint32_t power : {tooLittle, tooLittle + 1}) {
        player->SetBattlePower(power);
        const engine::Node* mark = NodeTips::find(trailSign, Tip::Adventures);
        EXPECT_EQ(mark && mark->isVisible(), power > tooLittle) << power;
    }
}

TEST_F(HomeHillTest, buildings_keep_their_cells_when_the_map_changes_its_colour) {
    const Building* mill = the(PennyMill);
    const auto isCovered = [&] {
        return home->GetCellValue(mill->GetX() + 1, mill->GetY() + 1) >= DefenseInfo::Road;
    };
    ASSERT_TRUE(isCovered());
    const int before = home->GetMapId();
    bool hasChanged = false;
    for (const auto& [skin, data] : ShopConfig::Instance()->sceneSkins()) {
        player->SetSceneSkinId(skin);
        EXPECT_TRUE(isCovered()) << skin;
        hasChanged |= home->GetMapId() != before;
    }
    EXPECT_TRUE(hasChanged);
    // If the map's colour has expired, or this version doesn't have it, the original map is shown.
    player->SetSceneSkinId(Player::NoSceneSkin);
    EXPECT_EQ(home->GetMapId(), before);
}

// A negative work time counts up to 0: see `Building::SetWorkTime`.
TEST_F(HomeHillTest, a_bar_shows_how_long_a_builder_still_needs) {
    Building* mill = the(PennyMill);
    const auto time = [&] {
        home->UpdateBuildingProgress(mill);
        D_Canvas* bar = tipOf(mill, Tip::Progress);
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
    // The dark plate behind the time is as wide as the time.
    auto* label = tipOf(mill, Tip::Progress)->Find<D_Label>("Time");
    const engine::Node* plate = std::ranges::min(label->children(), {}, &engine::Node::getZ);
    EXPECT_EQ(plate->getZ(), BackgroundZ);
    EXPECT_GT(plate->getContentSize().width, label->textRect().size.width);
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
    const Point choice = ground + Point{400, 0};  // position of one of the two choices beside the signpost
    constexpr int noArea = -1;
    const auto tap = [&](Point at, int area) { home->MapTouched(area, int(at.x), int(at.y), nullptr); };
    tap(ground, AlarmGround);
    EXPECT_EQ(choices(), 2);
    player->SetBattlePower(100);  // the player is too weak for either choice: both stay open
    tap(choice, noArea);
    EXPECT_EQ(choices(), 2);
    player->SetBattlePower(100'000);
    tap(choice, noArea);
    EXPECT_EQ(choices(), 0);

    tap(ground, AlarmGround);
    tap(ground, TrailGround);  // the choices of the other signpost replace them
    EXPECT_EQ(choices(), 2);
    tap(ground, AlarmGround);  // closes the choices of this signpost, as the tap is beside them
    EXPECT_EQ(choices(), 0);
}

}  // namespace
