// The window of the player's heroes: the list, a hero's page, and the windows in which he grows.
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/base/LocalFile.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Base/TapOn.h"
#include "Classes/UI/HeroManual/HeroManualFrame.h"
#include "Classes/UI/Heroes/HeroBars.h"
#include "Classes/UI/Heroes/HeroFrame_Preference.h"
#include "Classes/UI/Heroes/HeroHandleFrame.h"
#include "Classes/UI/Heroes/HeroPromotionFrame.h"
#include "Classes/UI/Heroes/HeroSources.h"
#include "server/Bag.h"
#include "tests/UI/HeroScreenTest.h"

namespace {

struct HeroFrameTest : HeroScreenTest {
    ~HeroFrameTest() override {
        HeroHandleFrame::Instance()->Close();
        HeroPromotionFrame::Instance()->Close();
        HeroManualFrame::Instance()->Close();
    }

    // Returns a cell by its position. The list consists of blocks with three rows and three columns, and each
    // of its entries is one column.
    D_Canvas* cell(int i) {
        constexpr int rows = 3, columns = 3, block = rows * columns;
        auto* list = control<D_ListBox>(heroes, "HeroMainCanvs.HeroListBoxCanvs.HeroListBox");
        D_Canvas* column = list->Data(i / block * columns + i % columns);
        const int row = i % block / columns;
        return column ? column->Find<D_Canvas>("HeroCanvs_" + std::to_string(row + 1)) : nullptr;
    }
    // Returns how many cells the list shows.
    int cells() {
        constexpr int most = 200;
        int count = 0;
        for (int i = 0; i < most; ++i) count += cell(i) && cell(i)->isVisible();
        return count;
    }
    // Shows only some heroes in the list. `tab`: "1" or "2"; `item`: an entry of that tab's menu.
    void filter(const std::string& tab, const std::string& item) {
        tap(heroes, "HeroCanvasTab_" + tab + ".CanvasTab");
        seconds(1);
        tap(heroes, "HeroCanvasTab_" + tab + ".ListCanvas." + item);
    }
    // Returns Fenn, with enough stars to write verses.
    Hero* poet() {
        constexpr uint16_t fiveStars = FennRushlight + 4;
        Hero* fenn = player->GetHeroById(FennsId);
        fenn->SetBaseID(fiveStars);
        return fenn;
    }

    static constexpr int FreePlace = 0, ForSale = -1;  // tags of cells without a hero
};

TEST_F(HeroFrameTest, the_list_shows_heroes_then_free_places_then_one_for_sale) {
    heroes->Show();
    const int places = player->GetHeroGridCount();
    EXPECT_EQ(textOf(heroes, "HeroMainCanvs.NumCanvs.Label"), "10/" + std::to_string(places));
    EXPECT_EQ(cells(), places + 1);
    EXPECT_EQ(cell(0)->getTag(), int(FennsId));    // a hero of the highest quality
    EXPECT_EQ(cell(9)->getTag(), int(GildedsId));  // a hero who never fights
    EXPECT_EQ(cell(10)->getTag(), FreePlace);
    EXPECT_EQ(cell(places)->getTag(), ForSale);

    // After one question, a Spare Bed adds a place. The cell that is for sale moves on by one.
    sample::put(server.account(), HeroPlaceItem, 1);
    ASSERT_TRUE(until([] { return playerItemUse->CanUseItem(HeroPlaceItem) > 0; }));
    tap(heroes, "HeroMainCanvs.NumCanvs");
    ASSERT_EQ(alert(), AlertBuyHeroPlace);
    pressOk();
    EXPECT_EQ(alert(), 0);
    ASSERT_TRUE(until([&] { return player->GetHeroGridCount() == places + 1; }));
    EXPECT_EQ(cell(places)->getTag(), FreePlace);
    EXPECT_EQ(cell(places + 1)->getTag(), ForSale);
    EXPECT_EQ(cells(), places + 2);
}

TEST_F(HeroFrameTest, choosing_one_filter_of_the_list_resets_the_other) {
    heroes->Show();
    const int all = cells();
    filter("1", "Item_1");
    EXPECT_EQ(cells(), 5);
    EXPECT_TRUE(isHidden(heroes, "HeroMainCanvs.NumCanvs.ImgBk1"));
    filter("2", "Item_2");
    EXPECT_EQ(cells(), 3);
    filter("2", "TitleItem");
    EXPECT_EQ(cells(), all);
}

TEST_F(HeroFrameTest, a_heros_page_shows_his_post_skills_and_talents) {
    heroes->Show();
    // The list keeps its scroll position, so the test scrolls it to the start.
    control<D_ListBox>(heroes, "HeroMainCanvs.HeroListBoxCanvs.HeroListBox")->AdjustViewAtIndex(0);
    tapOn(cell(0));
    EXPECT_EQ(textOf(heroes, "HeroInfoCanvs.LeftCanvs.NameCanvs.NameLabel"), "Fenn Rushlight");
    EXPECT_TRUE(isShown(heroes, "HeroInfoCanvs.LeftCanvs.UpgradeCanvs"));
    EXPECT_TRUE(isShown(heroes, "HeroInfoCanvs.LeftCanvs.ButtomCanvs.PostionCanvs.SiteIconImg"));
    EXPECT_TRUE(isShown(heroes, "HeroInfoCanvs.BaseInfoCanvs.SkillInfoCanvs"));

    doubleTap(heroes, "HeroInfoCanvs.LeftCanvs.LockImg");
    EXPECT_TRUE(player->GetHeroById(FennsId)->locked);
    EXPECT_TRUE(g_mapUserCacheData[player->GetUserId()].contains(int(FennsId)));
    doubleTap(heroes, "HeroInfoCanvs.LeftCanvs.LockImg");
    EXPECT_FALSE(g_mapUserCacheData[player->GetUserId()].contains(int(FennsId)));

    tap(heroes, "HeroInfoCanvs.BaseInfoCanvs.SkillChangeCanvs.TalentCanvs");
    EXPECT_TRUE(isShown(heroes, "HeroInfoCanvs.BaseInfoCanvs.TalentCanvs.CanvasSecondTalent"));
    // The hero before the first one is the last one, who never fights and has no talents.
    tap(heroes, "HeroInfoCanvs.LeftCanvs.PreImg");
    EXPECT_EQ(textOf(heroes, "HeroInfoCanvs.LeftCanvs.NameCanvs.NameLabel"), "Gilded Fellow");
    EXPECT_TRUE(isHidden(heroes, "HeroInfoCanvs.BaseInfoCanvs.SkillChangeCanvs.TalentCanvs"));
    EXPECT_TRUE(isShown(heroes, "HeroInfoCanvs.BaseInfoCanvs.SkillInfoCanvs"));
    tap(heroes, "HeroInfoCanvs.LeftCanvs.NextImg");
    EXPECT_EQ(textOf(heroes, "HeroInfoCanvs.LeftCanvs.NameCanvs.NameLabel"), "Fenn Rushlight");

    tap(heroes, "BackImg");
    EXPECT_TRUE(isShown(heroes, "HeroMainCanvs"));
}

TEST_F(HeroFrameTest, the_back_button_does_not_lead_to_a_screen_from_an_earlier_visit) {
    const Hero* fenn = player->GetHeroById(FennsId);
    for (bool comesFromBell : {true, false}) {
        heroes->DirectShowHeroInfo(fenn);
        if (comesFromBell) heroes->SetReturnFrame(bell);
        heroes->Close();
    }
    heroes->DirectShowHeroInfo(fenn);
    tap(heroes, "BackImg");
    EXPECT_TRUE(isShown(heroes, "HeroMainCanvs"));
}

TEST_F(HeroFrameTest, books_raise_a_hero_up_to_the_limit_of_his_stars) {
    auto* desk = HeroHandleFrame::Instance();
    Hero* tam = player->GetHeroById(TamsId);
    const int owned = CItemMgr::Instance()->GetItemNumByID(ThumbedBook);
    desk->goShow(TamsId, HandleExp);
    auto* shelf = control<D_ListBox>(desk, "HeroDevourCanvs.ChoiceCanvs.BookListBox");
    ASSERT_EQ(shelf->Count(), 1);
    // Level 20 takes 19,000 points, and a book gives 5,000: a fifth one would be wasted.
    for (int i = 0; i < 6; ++i) tapOn(shelf->Data(0)->Find("ItemCanvs"));
    const auto levels = [=] { return textOf(desk, "HeroDevourCanvs.InfoCanvs.SkillCanvs.LvAddNumLabel"); };
    EXPECT_EQ(levels(), "+19");
    // While the connection is lost, the books stay on the table. The player would waste the next ones.
    server.hangUp();
    ASSERT_TRUE(until([] { return g_GameSrvConnetState == LinkLost; }));
    ::tapOn(control<D_Control>(
        desk, "HeroDevourCanvs.InfoCanvs.UpgradeCanvs"));  // at once, before the connection is resumed
    EXPECT_EQ(levels(), "+19");
    ASSERT_TRUE(until([] { return g_GameSrvConnetState == LinkUp; }));
    tap(desk, "HeroDevourCanvs.InfoCanvs.UpgradeCanvs");
    ASSERT_TRUE(until([&] { return tam->GetLvl() == 20; }));
    EXPECT_EQ(CItemMgr::Instance()->GetItemNumByID(ThumbedBook), owned - 4);

    // Now the hero can get another star on the same page.
    EXPECT_TRUE(isShown(desk, "HeroDevourCanvs.PromotionCanvs"));
    EXPECT_TRUE(isHidden(desk, "HeroDevourCanvs.InfoCanvs.UpgradeCanvs"));
    const int money = player->GetMoney();
    tap(desk, "HeroDevourCanvs.PromotionCanvs.BtnPromotion");
    ASSERT_TRUE(until([&] { return tam->GetHeroInfo()->Star == 2; }));
    EXPECT_EQ(player->GetMoney(), money - 2000);
    EXPECT_TRUE(isShown(desk, "HeroDevourCanvs.ChoiceCanvs"));
}

TEST_F(HeroFrameTest, the_answer_does_not_cut_off_the_effect_on_a_book_that_is_read) {
    auto* desk = HeroHandleFrame::Instance();
    const Hero* tam = player->GetHeroById(TamsId);
    desk->goShow(TamsId, HandleExp);
    tapOn(control<D_ListBox>(desk, "HeroDevourCanvs.ChoiceCanvs.BookListBox")->Data(0)->Find("ItemCanvs"));
    const auto* lesson = control<D_Control>(desk, "HeroDevourCanvs.InfoCanvs.SkillCanvs.ImgCanvs");
    const size_t parts = lesson->children().size();
    const auto level = tam->GetLvl();
    tap(desk, "HeroDevourCanvs.InfoCanvs.UpgradeCanvs");
    ASSERT_TRUE(until([&] { return tam->GetLvl() > level; }));
    EXPECT_GT(lesson->children().size(), parts);
}

TEST_F(HeroFrameTest, a_hero_learns_skills_from_heroes_without_a_post) {
    Hero* fenn = player->GetHeroById(FennsId);
    heroes->Show();
    heroes->ShowHeroInfo(fenn);
    tap(heroes, "HeroInfoCanvs.BaseInfoCanvs.SkillInfoCanvs.UpgradeCanvs");
    const std::string info = "HeroDevourCanvs.InfoCanvs.";
    // Five heroes can teach: Tam, the two who never fight, and the two newest. The others are posted on
    // porches.
    auto* teachers = control<D_ListBox>(heroes, "HeroDevourCanvs.ChoiceCanvs.HeroListBox");
    ASSERT_EQ(teachers->Count(), 5);
    const auto promised = [&] { return textOf(heroes, info + "SkillCanvs.ExpAddNumLabel"); };
    tapOn(teachers->Data(0)->Find("HeroCanvs"));
    EXPECT_NE(promised(), "+0");
    tapOn(teachers->Data(0)->Find("HeroCanvs"));
    EXPECT_EQ(promised(), "+0");
    const size_t before = player->GetHeroList().size();
    tap(heroes, info + "QuickAddCanvs");
    tap(heroes, info + "UpgradeCanvs");  // a question, since a precious hero is among them
    ASSERT_EQ(alert(), AlertTeachersPrecious);
    pressOk();
    constexpr size_t atLeast = 3;  // the heroes who teach are used up: at least so many
    ASSERT_TRUE(until([&] { return player->GetHeroList().size() <= before - atLeast; }));
    EXPECT_GT(fenn->GetSkillExp(), 0u);
    seconds(5);
    EXPECT_EQ(textOf(heroes, info + "SkillCanvs.ExpNumLabel"),
              HeroSkillBar(fenn->GetBaseID(), fenn->GetSkillLvl(), fenn->GetSkillExp()).text());
}

TEST_F(HeroFrameTest, preferred_heroes_are_saved) {
    auto* screen = HeroFrame_Preference::Instance();
    screen->Show();
    auto* all = control<D_ListBox>(screen, "HeroPreferenceCanvas.CanvsBottom.HeroListBox");
    ASSERT_EQ(all->Count(), 8);
    for (int i : {1, 0, 2}) tapOn(all->Data(i)->Find("HeroCanvs"));
    tapOn(all->Data(2)->Find("HeroCanvs"));
    const std::string cell = "HeroPreferenceCanvas.CanvsTop.SelectedListBox.RowCanvs_1.HeroCanvs_1";
    EXPECT_EQ(control<D_Control>(screen, cell)->getTag(), all->Data(1)->Find("HeroCanvs")->getTag());
    // The first tap removes a hero. The second doesn't remove the next hero, who has moved up.
    doubleTap(screen, cell);
    screen->Close();
    seconds(1);
    UserLocalData::Instance()->ClearData();
    EXPECT_EQ(UserLocalData::Instance()->heroes(LocalHeroPreference), HeroIds{int(FennsId)});
}

TEST_F(HeroFrameTest, a_hero_needs_a_high_enough_level_and_the_price_for_a_star) {
    auto* window = HeroPromotionFrame::Instance();
    Hero* marta = player->GetHeroById(MartasId);
    const std::string row = "HeroPromotionCanvs.InfoCanvs.AtrCanvs.AttackCanvs.",
                      button = "HeroPromotionCanvs.InfoCanvs.TermCanvs.UpgradeCanvs";
    window->Show(player->GetHeroById(TamsId));
    EXPECT_FALSE(control<D_Control>(window, button)->IsTouchEnable());
    window->Close();
    seconds(1);

    player->SetHonorPoint(100);
    window->Show(marta);
    const std::string promised = textOf(window, row + "NewNum");
    tap(window, button);
    frame(5);
    EXPECT_EQ(server.count(Requests::PromoteHero), 0);
    window->Close();
    seconds(1);

    player->SetHonorPoint(12'000);
    window->Show(marta);
    tap(window, button);
    ASSERT_TRUE(until([&] { return marta->GetHeroInfo()->Star == 2; }));
    EXPECT_EQ(textOf(window, row + "CurNum"), promised);
    EXPECT_EQ(std::to_string(marta->GetAttack()), promised);
    EXPECT_FALSE(control<D_Control>(window, button)->IsTouchEnable());  // Marta has level 20, and needs 40

    // The back key returns to the heroes, not to the town.
    Stage::Instance()->keyBackClicked();
    EXPECT_FALSE(window->IsShow());
    EXPECT_TRUE(HeroFrame::Instance()->IsShow());
}

// While a small window is open, the list behind it ignores taps. So the window has to be closed before the
// player can choose another hero.
TEST_F(HeroFrameTest, a_small_window_is_closed_when_the_heroes_open_again) {
    for (const bool closes : {true, false}) {
        SCOPED_TRACE(closes);
        heroes->ShowHeroPosy(poet());
        tap(heroes, "HeroInfoCanvs.HeroPosyCanvs.Canvs_2.UpgradeCanvs");
        ASSERT_TRUE(isShown(heroes, "HeroInfoCanvs.HeroPosyCanvs.UpgradePosyPopCanvs"));
        if (closes) {
            heroes->Close();
            heroes->Show();
        } else {
            tap(heroes, "CanvasTab_1");
            tap(heroes, "BackImg");
        }
        tapOn(cell(0));
        EXPECT_TRUE(isShown(heroes, "HeroInfoCanvs.BaseInfoCanvs"));
        heroes->Close();
    }
}

TEST_F(HeroFrameTest, a_guide_to_a_hero_in_the_list_ends_when_the_list_closes) {
    StepManager* steps = StepManager::Instance();
    steps->SetGuide(~guideBit(Guide::HeroPromotion) & INT64_MAX, 0);
    heroes->Show();
    ASSERT_TRUE(steps->IsRunning(Guide::HeroPromotion));
    PlayerHub::tick(1);
    EXPECT_TRUE(steps->IsRunning(Guide::HeroPromotion));
    heroes->ShowHeroInfo(player->GetHeroById(FennsId));
    PlayerHub::tick(1);
    EXPECT_FALSE(steps->IsRunning());
    steps->ResetAll();
}

TEST_F(HeroFrameTest, progress_bars_start_anew_at_each_level_and_are_full_at_the_last) {
    const auto shown = [](HeroBar bar) { return bar.text(); };
    EXPECT_EQ(shown(HeroExpBar(MartaRye, 1, 40)), "40/100");
    EXPECT_EQ(shown(HeroExpBar(MartaRye, 2, 150)), "50/200");
    const int most = HeroSkillLevels(MartaRye);
    EXPECT_EQ(shown(HeroSkillBar(MartaRye, 1, 10)), "10/150");  // blue heroes need 1.5 times the experience
    EXPECT_TRUE(HeroSkillBar(MartaRye, most, 0).full());
}

// While the description of a verse's line is open, the button behind it ignores taps.
TEST_F(HeroFrameTest, the_description_of_a_verse_blocks_the_button_behind_it) {
    const std::string page = "HeroInfoCanvs.HeroPosyCanvs.";
    constexpr uint8_t versecraft = 6;
    Hero* fenn = poet();
    fenn->SetPosyInfo(versecraft, 0, 0, 0, 0);  // Fenn has no lines yet
    heroes->ShowHeroPosy(fenn);
    tap(heroes, page + "CanvsTop.TabCanvs.Tab_1");
    tap(heroes, page + "CanvsPosyItems.ItemCanvs_1");
    auto* lines = control<D_ListBox>(heroes, page + "PosyListCanvs.ListBoxPosy");
    ASSERT_GT(lines->Count(), 0);
    tap(lines->Data(0)->Find("ItemCanvas_1"));
    ASSERT_TRUE(isShown(heroes, page + "InfoPopCanvs"));
    auto* button = control<D_Control>(heroes, page + "Canvs_2.UpgradeCanvs");
    tapOn(button);
    EXPECT_TRUE(isHidden(heroes, page + "UpgradePosyPopCanvs"));
    tap(heroes, page + "InfoPopCanvs.CloseImg");
    tapOn(button);
    EXPECT_TRUE(isShown(heroes, page + "UpgradePosyPopCanvs"));
}

TEST_F(HeroFrameTest, the_first_source_of_a_heros_values_opens_its_screen) {
    heroes->DirectShowHeroInfo(player->GetHeroById(BurlsId));
    tap(heroes, "HeroInfoCanvs.BaseInfoCanvs.SkillChangeCanvs.AttrCanvs");
    tap(heroes, "HeroInfoCanvs.BaseInfoCanvs.AttrCanvs.BaseAtrCanvs.BtnAddMore");
    auto* sources = control<D_ListBox>(heroes, "HeroInfoCanvs.HeroAtrrMoreCanvs.ArrAddDetailListBox");
    tap(sources->Data(0)->Find("AtrrCanvs.AtrrListanvs.HeroSkincanvs.GotoCanvs"));
    EXPECT_TRUE(HeroManualFrame::Instance()->IsShow());
}

TEST_F(HeroFrameTest, all_sources_of_values_are_closed_to_heroes_who_never_fight) {
    const Hero* straw = player->GetHeroById(StrawsId);
    ASSERT_FALSE(straw->fights());
    int expected = HeroSources_End;  // the sources are listed from the last to the first
    for (const auto& [source, card] : heroSources(*straw)) {
        SCOPED_TRACE(source);
        EXPECT_EQ(source, --expected);
        EXPECT_EQ(card.status, HeroSourceCard::Closed);
        EXPECT_FALSE(card.hint.empty());
        EXPECT_FALSE(card.canRaise);
    }
    EXPECT_EQ(expected, 0);
}

}  // namespace
