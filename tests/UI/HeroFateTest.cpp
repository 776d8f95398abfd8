// The fates of hero families: their valleys and chests, and what raises a fate.
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/HeroFate/Player_HeroFate.h"
#include "Classes/Net/HeroFateRecords.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/HeroFate/HeroFateHomeFrame.h"
#include "Classes/UI/HeroFate/HeroFateUpgradeFrame.h"
#include "Classes/UI/HeroFate/HeroFateViewFrame.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/Heroes/HeroHandleFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "server/Heroes.h"
#include "tests/support/GameTest.h"

namespace {

constexpr uint32_t FennsId = 2;     // id of the player's Fenn
constexpr uint16_t Portrait = 206;  // an item that can be given in place of a hero
constexpr SingleHeroFateInfo FennRises{.map = 1, .level = 4, .hero = FennRushlight, .value = 5'000};
const std::string UpgradeButton = "CanvasMain.BottomCanvs.UpGradeCanvs";

struct HeroFateTest : GameTest {
    HeroFateTest() { enterMainCity(); }
    ~HeroFateTest() override {
        HeroFateHomeFrame::Instance()->Close();
        HeroFateUpgradeFrame::Instance()->Close();
        HeroFrame::Instance()->Close();
    }

    static void have(uint16_t item, uint16_t count) { CItemMgr::Instance()->UpdateOneItem({item, count}); }
    // Receives these fates in place of the player's.
    static void receiveFates(std::initializer_list<SingleHeroFateInfo> fates) {
        MSG_RESP_HEROFATE_INFO m{.pages = 1, .page = 1};
        for (const SingleHeroFateInfo& fate : fates) m.fates[m.fateCount++] = fate;
        receive(m);
    }
    static const SingleHeroFateInfo& fateOf(uint16_t family) {
        return *Player_HeroFate::Instance()->GetSingleHeroFateInfo(family);
    }
};

TEST_F(HeroFateTest, a_valley_lists_heroes_whose_fate_can_begin_first_and_missing_ones_last) {
    constexpr uint8_t valley = 2;
    receiveFates({{.map = valley, .level = 0, .hero = OldBodkin, .value = 5},
                  {.map = valley, .level = 1, .hero = Burl, .value = 9},
                  {.map = valley, .level = 2, .hero = SomebodyElse, .value = 9}});
    HeroFateHomeFrame* home = HeroFateHomeFrame::Instance();
    home->Show(valley);
    auto* list = control<D_ListBox>(home, "MainCanvas.BottomCanvas.InfoCanvas.HeroListBox");
    std::vector<int> families;
    for (int i = 0; i < list->Count(); ++i) families.push_back(list->Data(i)->Find("ItemCanvas")->getTag());
    EXPECT_EQ(families, (std::vector<int>{OldBodkin, SomebodyElse, Burl, AuntSixpence}));
    tap(home, "MainCanvas.BtnRight");  // the first valley follows the last open one
    tap(home, "MainCanvas.BtnRight");
    EXPECT_EQ(textOf(home, "MainCanvas.LeftTopCanvas.LabelName"), "Lamplight Valley");
}

TEST_F(HeroFateTest, chests_of_a_valley_open_in_their_order_whichever_is_tapped) {
    const uint8_t valley = heroFateTables().GetHeroFateInfo(OldBodkin)->Map;
    // Two families are enough for two of the three chests.
    receiveFates({{.map = valley, .hero = OldBodkin, .value = 5},
                  {.map = valley, .level = 1, .hero = Burl, .value = 9}});
    const uint16_t firstGift = heroFateTables().GetHeroFateMapInfo(valley)->chapters[0].GiveItem.id;
    const auto held = uint16_t(CItemMgr::Instance()->GetItemNumByID(firstGift));
    HeroFateHomeFrame* home = HeroFateHomeFrame::Instance();
    home->Show(valley);
    tap(home, "MainCanvas.LeftTopCanvas");
    const std::string secondChest = "StoryCanvas.BottomCanvas.RewardCanvas2";

    // A full stack: no more of them fit into the bag.
    have(firstGift, itemTables().GetItemDBInfo(firstGift)->StackNum);
    tap(home, secondChest);
    frame(10);
    EXPECT_EQ(server.count(Requests::OpenFateChest), 0);
    have(firstGift, held);
    tap(home, secondChest);
    frame(10);
    EXPECT_EQ(server.count(Requests::OpenFateChest), 1);
}

// From a fate the player goes to the hero's books, to the page where the hero learns from other heroes, and
// back.
TEST_F(HeroFateTest, the_way_back_from_a_heros_books_leads_over_the_same_screens) {
    const uint8_t map = heroFateTables().GetHeroFateInfo(FennRushlight)->Map;
    HeroFateViewFrame* view = HeroFateViewFrame::Instance();
    HeroHandleFrame* books = HeroHandleFrame::Instance();
    HeroFrame* heroes = HeroFrame::Instance();
    const auto row = [=](int i) { return control<D_ListBox>(view, "CanvasMain.AttrListBox")->Data(i); };
    const auto goToBooks = [&] {
        tap(row(1)->Find("ItemCanvas.ImgUpgrade"));
        ASSERT_TRUE(books->IsShow());
        EXPECT_FALSE(view->IsShow());
    };
    for (const bool comesFromHeroes : {false, true}) {
        SCOPED_TRACE(comesFromHeroes);
        if (comesFromHeroes) heroes->DirectShowHeroInfo(player->GetHeroById(FennsId));
        view->Show(map, FennRushlight, comesFromHeroes ? heroes : nullptr);
        EXPECT_EQ(row(0)->Find<D_Label>("ItemCanvas.TotleLabel")->GetText(),
                  "+" + std::to_string(fateOf(FennRushlight).value));
        goToBooks();
        tap(books, "BackImg");
        ASSERT_TRUE(view->IsShow());

        goToBooks();
        tap(books, "CanvasTab_2");
        ASSERT_TRUE(heroes->IsShow());
        if (comesFromHeroes)
            Stage::Instance()->keyBackClicked();
        else
            tap(heroes, "SkillBackImg");
        ASSERT_TRUE(view->IsShow());
        EXPECT_FALSE(heroes->IsShow());

        EXPECT_EQ(control<D_Control>(view, "BackImg")->isVisible(), comesFromHeroes);
        if (comesFromHeroes) tap(view, "BackImg");
        EXPECT_EQ(heroes->IsShow(), comesFromHeroes);
        EXPECT_FALSE(heroes->get("SkillBackImg")->isVisible());
        view->Close();
    }
}

TEST_F(HeroFateTest, the_points_of_a_fate_are_those_of_its_strongest_hero) {
    Player_HeroFate* fates = Player_HeroFate::Instance();
    std::map<uint16_t, int> best;  // points by the heroes' family
    for (auto [id, hero] : player->GetHeroList()) {
        int& points = best[hero->GetHeroInfo()->Mark];
        points = std::max(points, fates->CalcHeroFate(hero));
    }
    EXPECT_GT(int(fateOf(FennRushlight).value), 0);
    for (auto [family, points] : best)
        if (const SingleHeroFateInfo* fate = fates->GetSingleHeroFateInfo(family)) {
            EXPECT_EQ(fate->value, points) << family;
        }
    for (sample::Hero& hero : server.account().get<sample::Heroes>().crew)
        if (hero.kind == FennRushlight) hero.skillExp = 1'000'000;
    EXPECT_TRUE(until([&] { return int(fateOf(FennRushlight).value) > best[FennRushlight]; }));
}

TEST_F(HeroFateTest, a_fate_shows_the_skin_that_its_hero_puts_on) {
    constexpr uint16_t martasSkin = 2111;
    constexpr bool lent = false;
    ASSERT_EQ(fateOf(MartaRye).hero, MartaRye);
    RequestUseHeroSkin(martasSkin, lent, MartaRye);
    EXPECT_TRUE(until([] { return fateOf(MartaRye).hero == MartaRye + sample::SkinOffset; }));
}

TEST_F(HeroFateTest, a_portrait_can_replace_the_hero_that_raising_a_fate_costs) {
    receiveFates({FennRises});
    const uint16_t card = Player_HeroFate::_getHeroCardIDByHeroMark(FennRushlight);
    ASSERT_TRUE(card);
    have(card, 0);
    have(Portrait, 3);
    HeroFateUpgradeFrame* screen = HeroFateUpgradeFrame::Instance();
    screen->Show(FennRushlight);
    tap(screen, UpgradeButton);
    EXPECT_EQ(server.count(Requests::RaiseFate), 0);  // no hero is chosen yet
    tap(screen, "CanvasMain.BottomCanvs.HeroCanvs");
    tap(control<D_ListBox>(screen, "CanvasMain.HeroListCanvs.HeroListBox")->Data(0)->Find("HeroCanvs1"));
    tap(screen, UpgradeButton);
    ASSERT_TRUE(until([this] { return server.count(Requests::RaiseFate) > 0; }));
    const auto m = server.last<MSG_REQUEST_HEROFATE_UPGRADE>();
    EXPECT_EQ(m.hero, FennRushlight);
    EXPECT_EQ(m.upgrade, 1);
    EXPECT_EQ(m.substitutes, 1);
    EXPECT_EQ(m.cards, 0);

    // After a refusal the button works again, even if other records have arrived meanwhile.
    receiveFates({FennRises});
    receive(MSG_RESP_HEROFATE_UPGRADE{.result = MSG_RESP_HEROFATE_UPGRADE::Refused, .hero = FennRushlight});
    seconds(1);  // a pause, since the button ignores quick taps
    EXPECT_TRUE(control<D_Control>(screen, UpgradeButton)->IsTouchEnable());
}

TEST_F(HeroFateTest, quick_taps_raise_a_fate_by_one_level) {
    HeroFateUpgradeFrame* screen = HeroFateUpgradeFrame::Instance();
    screen->Show(Burl);
    const auto* button = control<D_Control>(screen, UpgradeButton);
    for (int next : {1, 2}) {  // the first level is free, the second costs ribbons
        frame(60);
        tapAhead(button, button);
        EXPECT_EQ(int(fateOf(Burl).level), next);
    }
}

TEST_F(HeroFateTest, the_upgrade_button_is_pale_while_it_ignores_taps) {
    HeroFateUpgradeFrame* screen = HeroFateUpgradeFrame::Instance();
    screen->Show(Burl);
    auto* button = control<D_Control>(screen, UpgradeButton);
    constexpr int framesToTurnPale = 3, framesToIgnoreTaps = 24;
    for (int next : {1, 2}) {
        SCOPED_TRACE(next);
        ASSERT_FALSE(isPale(button));
        tap(button);
        ASSERT_TRUE(until([&] { return int(fateOf(Burl).level) == next; }));
        frame(framesToTurnPale);
        EXPECT_TRUE(isPale(button));
        frame(framesToIgnoreTaps);
    }
}

TEST_F(HeroFateTest, the_chosen_hero_is_kept_while_a_question_is_open) {
    receiveFates({FennRises});
    have(Portrait, 3);
    HeroFrame* heroes = HeroFrame::Instance();
    heroes->DirectShowHeroInfo(player->GetHeroById(FennsId));
    tap(heroes, "CanvasTab_4");
    const std::string page = "HeroInfoCanvs.FateUpgradeCanvs.";
    const auto chosen = [&] { return textOf(heroes, page + "BottomCanvs.HeroCanvs.HaveNumLabel"); };
    tap(heroes, page + "BottomCanvs.HeroCanvs");
    tap(control<D_ListBox>(heroes, page + "HeroListCanvs.HeroListBox")->Data(0)->Find("HeroCanvs1"));
    ASSERT_EQ(chosen(), "1");
    AlertFrame::Instance()->Show(AlertOwnText, {}, heroes);
    EXPECT_FALSE(heroes->IsShow());
    tap(AlertFrame::Instance(), "CanvasMain.CloseImg");
    ASSERT_TRUE(heroes->IsShow());
    EXPECT_EQ(chosen(), "1");
}

}  // namespace
