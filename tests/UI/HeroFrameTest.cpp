// The heroes' screens, with the sample account and its server.
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Heroes/HeroRecruits.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/RecruitRecords.h"
#include "Classes/Net/RoleInfo.h"
#include "Classes/Platform/base/LocalFile.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/UI/Heroes/HeroBars.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/Heroes/HeroFrame_Preference.h"
#include "Classes/UI/Heroes/HeroFrame_Recruit.h"
#include "Classes/UI/Heroes/HeroHandleFrame.h"
#include "Classes/UI/Heroes/HeroPromotionFrame.h"
#include "Classes/UI/Heroes/HeroTalentRefreshFrame.h"
#include "Classes/UI/Heroes/RefreshOptionFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "server/Bag.h"
#include "server/Heroes.h"
#include "server/Purse.h"
#include "tests/support/GameTest.h"

namespace {

constexpr uint32_t Marta = 1, Fenn = 2, Tam = 6, Straw = 7, Mayor = 9, Sixpence = 10;  // ids of heroes
constexpr uint16_t Book = 202;
constexpr uint16_t AwakenedFenn = FennRushlight + 4;  // a kind that can learn verses

struct HeroFrameTest : GameTest {
    HeroFrameTest() {
        enterMainCity();
        // Removes the two heroes with the highest levels, whom HeroCareerTest.cpp uses.
        for (uint32_t veteran : {Mayor, Sixpence}) player->RemoveHeroByID(int(veteran));
    }
    ~HeroFrameTest() override {
        for (BaseFrame* frame : std::initializer_list<BaseFrame*>{heroes, HeroHandleFrame::Instance(),
                                                                  HeroPromotionFrame::Instance(), bell})
            frame->Close();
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
    int cells() {
        int count = 0;
        for (int i = 0; i < 200; ++i) count += cell(i) && cell(i)->isVisible();
        return count;
    }
    void tapOn(D_Control* control) {
        frames(10);
        tap(middleOf(control));
    }

    HeroFrame* heroes = HeroFrame::Instance();
    HeroFrame_Recruit* bell = HeroFrame_Recruit::Instance();
};

TEST_F(HeroFrameTest, the_list_shows_heroes_then_free_places_then_one_for_sale) {
    heroes->Show();
    const int places = player->GetHeroGridCount();
    EXPECT_EQ(textOf(heroes, "HeroMainCanvs.NumCanvs.Label"), "10/" + std::to_string(places));
    EXPECT_EQ(cells(), places + 1);
    EXPECT_EQ(cell(0)->getTag(), int(Fenn));  // a hero of the highest quality
    constexpr int gildedFellow = 8, freePlace = 0, forSale = -1;
    EXPECT_EQ(cell(9)->getTag(), gildedFellow);  // a hero who never fights
    EXPECT_EQ(cell(10)->getTag(), freePlace);
    EXPECT_EQ(cell(places)->getTag(), forSale);

    // After one question, a Spare Bed adds a place. The cell that is for sale moves on by one.
    sample::put(server.account(), HeroPlaceItem, 1);
    ASSERT_TRUE(until([] { return playerItemUse->CanUseItem(HeroPlaceItem) > 0; }));
    tap(heroes, "HeroMainCanvs.NumCanvs");
    ASSERT_EQ(alert(), AlertBuyHeroPlace);
    pressOk();
    EXPECT_EQ(alert(), 0);
    ASSERT_TRUE(until([&] { return player->GetHeroGridCount() == places + 1; }));
    EXPECT_EQ(cell(places)->getTag(), freePlace);
    EXPECT_EQ(cell(places + 1)->getTag(), forSale);
    EXPECT_EQ(cells(), places + 2);

    // Choosing one filter resets the other.
    tap(heroes, "HeroCanvasTab_1.CanvasTab");
    seconds(1);
    tap(heroes, "HeroCanvasTab_1.ListCanvas.Item_1");
    EXPECT_EQ(cells(), 5);
    EXPECT_TRUE(isHidden(heroes, "HeroMainCanvs.NumCanvs.ImgBk1"));
    tap(heroes, "HeroCanvasTab_2.CanvasTab");
    seconds(1);
    tap(heroes, "HeroCanvasTab_2.ListCanvas.Item_2");
    EXPECT_EQ(cells(), 3);
    tap(heroes, "HeroCanvasTab_2.CanvasTab");
    seconds(1);
    tap(heroes, "HeroCanvasTab_2.ListCanvas.TitleItem");
    EXPECT_EQ(cells(), places + 2);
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
    EXPECT_TRUE(player->GetHeroById(Fenn)->locked);
    EXPECT_TRUE(g_mapUserCacheData[player->GetUserId()].contains(int(Fenn)));
    doubleTap(heroes, "HeroInfoCanvs.LeftCanvs.LockImg");
    EXPECT_FALSE(g_mapUserCacheData[player->GetUserId()].contains(int(Fenn)));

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
    const Hero* fenn = player->GetHeroById(Fenn);
    for (bool comesFromBell : {true, false}) {
        heroes->DirectShowHeroInfo(fenn);
        if (comesFromBell) heroes->SetReturnFrame(bell);
        heroes->Close();
    }
    heroes->DirectShowHeroInfo(fenn);
    tap(heroes, "BackImg");
    EXPECT_TRUE(isShown(heroes, "HeroMainCanvs"));
}

TEST_F(HeroFrameTest, a_skin_unlocks_a_second_talent_and_both_can_be_swapped) {
    Hero* fenn = player->GetHeroById(Fenn);
    heroes->Show();
    heroes->ShowHeroTalentInfo(fenn);
    const std::string second = "HeroInfoCanvs.BaseInfoCanvs.TalentCanvs.CanvasSecondTalent";
    const int before = server.count(Requests::LearnSecondTalent);
    tap(heroes, second);  // without a skin only a message appears
    frame(5);
    EXPECT_EQ(server.count(Requests::LearnSecondTalent), before);

    std::vector<T_HeroSkinInfo> skins;
    ASSERT_TRUE(heroSkinTables().GetHeroSkin(fenn->GetBaseID(), skins));
    sample::put(server.account(), uint16_t(skins[0].Item), skins[0].ItemNum);
    RequestHeroSkinExchange(uint16_t(skins[0].SkinId), OwnSkinItem);
    ASSERT_TRUE(until([this] { return server.count(Requests::BuyHeroSkin) == 1; }));
    frame(5);
    heroes->Refresh();
    tap(heroes, second);
    ASSERT_TRUE(until([&] { return fenn->talent2 != 0; }));
    const uint16_t first = fenn->GetTalentID(), other = fenn->talent2;
    tap(heroes, second);
    ASSERT_TRUE(until([&] { return fenn->GetTalentID() == other; }));
    EXPECT_EQ(fenn->talent2, first);
    seconds(2);
    EXPECT_TRUE(isShown(heroes, second));
}

TEST_F(HeroFrameTest, a_drawn_talent_replaces_the_old_one_only_if_confirmed) {
    auto* screen = HeroTalentRefreshFrame::Instance();
    Hero* tam = player->GetHeroById(Tam);
    const uint16_t before = tam->GetTalentID();
    const std::string draw = "TalentCanvs.ReplaceCanvs.RefreshCanvs",
                      fresh = "TalentCanvs.NewCanvs.NameLabel";
    screen->Show(Tam, TalentRefreshTab);
    EXPECT_EQ(textOf(screen, fresh), "");
    tap(screen, draw);  // free
    ASSERT_TRUE(until([&] { return !textOf(screen, fresh).empty(); }));
    EXPECT_EQ(tam->GetTalentID(), before);
    EXPECT_FALSE(player->IsHeroRefreshTalentFree());
    seconds(3);
    const std::string drawn = textOf(screen, fresh);
    tap(screen, "TalentCanvs.ReplaceCanvs.OKCanvs");
    ASSERT_EQ(alert(), AlertKeepTalent);
    pressOk();
    ASSERT_TRUE(until([&] { return tam->GetTalentID() != before; }));
    EXPECT_EQ(textOf(screen, "TalentCanvs.CurrentCanvs.NameLabel"), drawn);
    EXPECT_EQ(textOf(screen, fresh), "");

    // The next tap opens the question how to pay, which is asked only once. The tap after it asks whether to
    // use tea.
    seconds(3);
    const int tea = CItemMgr::Instance()->GetItemNumByID(TalentTea);
    tap(screen, draw);
    ASSERT_TRUE(RefreshOptionFrame::Instance()->IsShow());
    tap(RefreshOptionFrame::Instance(), "CanvasMain.SubMitCanvas");
    seconds(1);
    tap(screen, draw);
    ASSERT_EQ(alert(), AlertItemUse);
    pressOk();
    ASSERT_TRUE(until([&] { return CItemMgr::Instance()->GetItemNumByID(TalentTea) == tea - 1; }));
    screen->Close();
    seconds(1);

    screen->Show(Tam, TalentUpgradeTab);
    const uint16_t now = tam->GetTalentID();
    tap(screen, "TalentCanvs.UpgradeCanvs.UpgradeCanvs");
    ASSERT_EQ(alert(), AlertRaiseTalent);
    pressOk();
    EXPECT_TRUE(until([&] { return tam->GetTalentID() == now + 1; }));
    screen->Close();
}

TEST_F(HeroFrameTest, books_raise_a_hero_up_to_the_limit_of_his_stars) {
    auto* desk = HeroHandleFrame::Instance();
    Hero* tam = player->GetHeroById(Tam);
    const int owned = CItemMgr::Instance()->GetItemNumByID(Book);
    desk->goShow(Tam, HandleExp);
    auto* shelf = control<D_ListBox>(desk, "HeroDevourCanvs.ChoiceCanvs.BookListBox");
    ASSERT_EQ(shelf->Count(), 1);
    // Level 20 takes 19,000 points, and a book gives 5,000: a fifth one would be wasted.
    for (int i = 0; i < 6; ++i) tapOn(shelf->Data(0)->Find("ItemCanvs"));
    EXPECT_EQ(textOf(desk, "HeroDevourCanvs.InfoCanvs.SkillCanvs.LvAddNumLabel"), "+19");
    tap(desk, "HeroDevourCanvs.InfoCanvs.UpgradeCanvs");
    ASSERT_TRUE(until([&] { return tam->GetLvl() == 20; }));
    EXPECT_EQ(CItemMgr::Instance()->GetItemNumByID(Book), owned - 4);

    // Now the hero can get another star on the same page.
    EXPECT_TRUE(isShown(desk, "HeroDevourCanvs.PromotionCanvs"));
    EXPECT_TRUE(isHidden(desk, "HeroDevourCanvs.InfoCanvs.UpgradeCanvs"));
    const int money = player->GetMoney();
    tap(desk, "HeroDevourCanvs.PromotionCanvs.BtnPromotion");
    ASSERT_TRUE(until([&] { return tam->GetHeroInfo()->Star == 2; }));
    EXPECT_EQ(player->GetMoney(), money - 2000);
    EXPECT_TRUE(isShown(desk, "HeroDevourCanvs.ChoiceCanvs"));
}

TEST_F(HeroFrameTest, a_hero_learns_skills_from_heroes_without_a_post) {
    Hero* fenn = player->GetHeroById(Fenn);
    heroes->Show();
    heroes->ShowHeroInfo(fenn);
    tap(heroes, "HeroInfoCanvs.BaseInfoCanvs.SkillInfoCanvs.UpgradeCanvs");
    const std::string info = "HeroDevourCanvs.InfoCanvs.";
    // Five heroes can teach: Tam, the two who never fight, and the two newest. The others are posted on
    // porches.
    auto* teachers = control<D_ListBox>(heroes, "HeroDevourCanvs.ChoiceCanvs.HeroListBox");
    ASSERT_EQ(teachers->Count(), 5);
    tapOn(teachers->Data(0)->Find("HeroCanvs"));
    const std::string one = textOf(heroes, info + "SkillCanvs.ExpAddNumLabel");
    EXPECT_NE(one, "+0");
    tapOn(teachers->Data(0)->Find("HeroCanvs"));
    EXPECT_EQ(textOf(heroes, info + "SkillCanvs.ExpAddNumLabel"), "+0");
    tap(heroes, info + "QuickAddCanvs");
    tap(heroes, info + "UpgradeCanvs");  // a question, since a precious hero is among them
    ASSERT_EQ(alert(), AlertTeachersPrecious);
    pressOk();
    ASSERT_TRUE(until([&] { return player->GetHeroList().size() < 8; })) << player->GetHeroList().size();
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
    EXPECT_EQ(UserLocalData::Instance()->heroes(LocalHeroPreference), HeroIds{int(Fenn)});
}

TEST_F(HeroFrameTest, a_hero_needs_a_high_enough_level_and_the_price_for_a_star) {
    auto* window = HeroPromotionFrame::Instance();
    Hero* marta = player->GetHeroById(Marta);
    const std::string row = "HeroPromotionCanvs.InfoCanvs.AtrCanvs.AttackCanvs.",
                      button = "HeroPromotionCanvs.InfoCanvs.TermCanvs.UpgradeCanvs";
    window->Show(player->GetHeroById(Tam));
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

TEST_F(HeroFrameTest, the_first_recruit_is_free_and_only_the_next_asks_before_paying) {
    bell->ShowHeroRecruitMenu(nullptr);
    ASSERT_TRUE(until([&] { return playerRecruits->limited.open; }));
    const auto card = [&](int i) {
        return control<D_ListBox>(bell, "RecruitCanvsMenu.RecruitListBox")->Data(i)->Find("ItemCanvas");
    };
    const int credit = player->GetCredit();
    const size_t before = player->GetHeroList().size();
    tapOn(card(0));
    ASSERT_TRUE(until([&] { return player->GetHeroList().size() == before + 1; }));
    EXPECT_EQ(player->GetCredit(), credit);
    EXPECT_FALSE(player->IsHeroRecruitFree());
    EXPECT_TRUE(isShown(bell, "HeroRecruiCanvs.InfoCanvs.RecruitInfo_2.HeroImg"));
    EXPECT_TRUE(isHidden(bell, "HeroRecruiCanvs.InfoCanvs.RecruitInfo_1"));

    const std::string once = "HeroRecruiCanvs.RecruitCanvs.CashCanvs.OnceCanvs";
    EXPECT_FALSE(isShown(bell, once));  // not before the hero is shown
    seconds(1);
    tap(bell, once);
    ASSERT_TRUE(PayAlertFrame::Instance()->IsShow());
    payNow();
    ASSERT_TRUE(until([&] { return player->GetHeroList().size() == before + 2; }));
    EXPECT_EQ(player->GetCredit(), credit - 100);
    seconds(1);
    tap(bell, once);
    EXPECT_FALSE(PayAlertFrame::Instance()->IsShow());
    ASSERT_TRUE(until([&] { return player->GetHeroList().size() == before + 3; }));

    // Ten heroes at once are shown in a list.
    tap(bell, "BackImg");
    bell->Close();
    seconds(1);
    bell->ShowTabType(LotteryTab);
    bell->ShowHeroRecruitMenu(nullptr);
    tapOn(card(0));
    ASSERT_TRUE(PayAlertFrame::Instance()->IsShow());
    payNow();
    ASSERT_TRUE(until([&] { return player->GetHeroList().size() == before + 13; }));
    EXPECT_TRUE(isShown(bell, "InfoLotteryCanvs"));
    EXPECT_EQ(control<D_ListBox>(bell, "InfoLotteryCanvs.HeroLotteryListBox")->Count(), 5);
}

TEST_F(HeroFrameTest, quick_taps_during_the_animation_recruit_one_hero) {
    player->SetHonorPoint(server.account().get<sample::Purse>()[sample::Ribbons] = 50'000);
    bell->ShowTabType(HonorTab);
    bell->ShowHeroRecruitMenu(nullptr);
    tapOn(control<D_ListBox>(bell, "RecruitCanvsMenu.RecruitListBox")->Data(0)->Find("ItemCanvas"));
    ASSERT_TRUE(until([this] { return server.count(Requests::RecruitHero) == 1; }));
    const auto* again = control<D_Control>(bell, "HeroRecruiCanvs.RecruitCanvs.HonorCanvs.HonorOnceCanvs");
    int calls = 1;
    for (int rhythm : {7, 8, 9, 10, 11, 12, 14, 16}) {  // one of them taps just when the price appears
        SCOPED_TRACE(rhythm);
        frame(60);
        ASSERT_TRUE(again->IsVisibleEx());
        tapAhead(again, again, rhythm);
        EXPECT_EQ(server.count(Requests::RecruitHero), ++calls);
    }
}

// Each thumb taps another button with a price. The game asks only before the first payment, so both buttons
// would pay at once.
TEST_F(HeroFrameTest, quick_taps_of_two_thumbs_recruit_only_once) {
    bell->ShowHeroRecruitMenu(nullptr);
    tapOn(control<D_ListBox>(bell, "RecruitCanvsMenu.RecruitListBox")->Data(1)->Find("ItemCanvas"));
    payNow();
    const std::string buttons = "HeroRecruiCanvs.RecruitCanvs.CashCanvs.";
    const auto *three = control<D_Control>(bell, buttons + "MultCanvs"),
               *once = control<D_Control>(bell, buttons + "OnceCanvs");
    int calls = 1;
    for (int rhythm : {2, 4, 7, 10, 14}) {
        SCOPED_TRACE(rhythm);
        ASSERT_TRUE(until([=] { return three->IsVisibleEx(); }));
        frame(60);
        tapAhead(three, three, rhythm, once);
        EXPECT_EQ(server.count(Requests::RecruitHero), ++calls);
    }
}

TEST_F(HeroFrameTest, buttons_work_again_after_a_refused_recruit_or_talent) {
    // The server knows of fewer sparks than the game does.
    int32_t& sparks = server.account().get<sample::Purse>()[sample::Sparks];
    const int32_t owned = std::exchange(sparks, 0);
    player->SetHeroRecruitFreeTime(1000);
    bell->ShowHeroRecruitMenu(nullptr);
    ASSERT_TRUE(until([&] { return playerRecruits->limited.open; }));
    D_Control* card =
        control<D_ListBox>(bell, "RecruitCanvsMenu.RecruitListBox")->Data(0)->Find("ItemCanvas");
    for (int tap = 0; tap < 2; ++tap) bell->Confirmed({.draw = DrawOne});
    ASSERT_TRUE(until([&] { return player->GetCredit() == 0; }));
    seconds(1);
    EXPECT_EQ(server.count(Requests::RecruitHero), 1);
    sparks = owned;
    player->SetCredit(owned);
    const size_t before = player->GetHeroList().size();
    tapOn(card);
    EXPECT_TRUE(until([&] { return player->GetHeroList().size() == before + 1; }));
    bell->Close();
    seconds(1);

    auto* talents = HeroTalentRefreshFrame::Instance();
    const std::string draw = "TalentCanvs.ReplaceCanvs.RefreshCanvs";
    talents->Show(Tam, TalentRefreshTab);
    double& free = server.account().get<sample::Heroes>().freeTalent;
    const double due = std::exchange(free, 1e15);
    tap(talents, draw);
    ASSERT_TRUE(until([&] { return server.count(Requests::DrawTalent) == 1; }));
    seconds(1);
    EXPECT_EQ(textOf(talents, "TalentCanvs.NewCanvs.NameLabel"), "");
    free = due;
    tap(talents, draw);
    EXPECT_TRUE(until([&] { return !textOf(talents, "TalentCanvs.NewCanvs.NameLabel").empty(); }));
    talents->Close();
}

// The answer arrives before the second tap, which must not lock the button without sending a request.
TEST_F(HeroFrameTest, a_double_tap_pays_for_one_talent_and_the_button_keeps_working) {
    auto* talents = HeroTalentRefreshFrame::Instance();
    const std::string draw = "TalentCanvs.ReplaceCanvs.RefreshCanvs";
    talents->Show(Tam, TalentRefreshTab);
    tap(talents, draw);  // free
    ASSERT_TRUE(until([&] { return !player->IsHeroRefreshTalentFree(); }));
    tap(talents, "TalentCanvs.ReplaceCanvs.RefreshOptionCanvs");
    RefreshOptionFrame::Instance()->Close();
    talents->SetRefreshOption(TalentForCredits);
    constexpr bool dontAskAgain = true;
    talents->Confirmed(PayTalent, dontAskAgain);
    ASSERT_TRUE(until([this] { return server.count(Requests::DrawTalent) == 2; }));
    const auto drawTwice = [&] {
        seconds(3);
        talents->Remember(0);  // otherwise a good talent would lead to a question
        const int before = server.count(Requests::DrawTalent), sparks = player->GetCredit();
        doubleTap(talents, draw);
        seconds(3);
        EXPECT_EQ(server.count(Requests::DrawTalent), before + 1);
        return sparks - player->GetCredit();
    };
    const int price = drawTwice();
    EXPECT_GT(price, 0);
    EXPECT_EQ(drawTwice(), price);

    // After a free draw, the second tap would cost sparks.
    server.account().get<sample::Heroes>().freeTalent = 0;
    player->SetHeroRefreshTalentFreeTime(0);
    EXPECT_EQ(drawTwice(), 0);
    talents->Close();
}

TEST_F(HeroFrameTest, heroes_arrive_as_items_if_the_player_has_chosen_so) {
    player->heroesAsItems = 1;
    const size_t heroes = player->GetHeroList().size();
    const auto things = [&] {
        int count = 0;
        for (const auto& [id, item] : CItemMgr::Instance()->GetItems())
            if (GetItemMatchHeroDBInfo(id)) count += item.count;
        return count;
    };
    const int before = things();
    constexpr int callingCards = 78;  // an item whose button in the bag opens the bell
    ASSERT_TRUE(Shortcuts::go(From::Bag, callingCards));
    ASSERT_TRUE(until([&] { return playerRecruits->limited.open; }));
    tapOn(control<D_ListBox>(bell, "RecruitCanvsMenu.RecruitListBox")->Data(0)->Find("ItemCanvas"));
    EXPECT_TRUE(until([&] { return things() == before + 3; }));
    EXPECT_TRUE(until([&] { return isShown(bell, "HeroRecruiCanvs.InfoCanvs.RecruitInfo_3.HeroImg"); }));
    EXPECT_EQ(player->GetHeroList().size(), heroes);
    player->heroesAsItems = 0;

    // The offer ends while its heroes are shown.
    MSG_RESP_HEROAC_INFO over{};
    over.closed = 1;
    ASSERT_EQ(playerRecruits->limited.mark, HeroRecruits::Offer::Marked);
    receive(over);
    seconds(1);
    EXPECT_EQ(playerRecruits->limited.mark, HeroRecruits::Offer::Quiet);  // the bell isn't marked
    tap(bell, "BackImg");
    auto* tabs = control<D_ListBox>(bell, "TabCanvs.TabListBox");
    int marked = 0;
    for (int i = 0; i < tabs->Count(); ++i) marked += tabs->Data(i)->Find("ItemCanvas.BkSelImg")->isVisible();
    EXPECT_EQ(marked, 1);
}

TEST_F(HeroFrameTest, a_drawn_talent_survives_a_new_login) {
    MSG_RESP_ROLEINFO role{};
    role.pendingTalent = 21;
    PlayerHub::clear(player->GetUserId());
    PlayerHub::fill(role);
    auto* screen = HeroTalentRefreshFrame::Instance();
    screen->Show(Tam, TalentRefreshTab);
    EXPECT_NE(textOf(screen, "TalentCanvs.NewCanvs.NameLabel"), "");
    screen->Close();
}

// While a small window is open, the list behind it ignores taps. So the window has to be closed before the
// player can choose another hero.
TEST_F(HeroFrameTest, a_small_window_is_closed_when_the_heroes_open_again) {
    Hero* poet = player->GetHeroById(Fenn);
    poet->SetBaseID(AwakenedFenn);
    for (const bool closes : {true, false}) {
        SCOPED_TRACE(closes);
        heroes->ShowHeroPosy(poet);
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
    heroes->ShowHeroInfo(player->GetHeroById(Fenn));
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
    Hero* poet = player->GetHeroById(Fenn);
    poet->SetBaseID(AwakenedFenn);
    poet->SetPosyInfo(6, 0, 0, 0, 0);
    heroes->ShowHeroPosy(poet);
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

}  // namespace
