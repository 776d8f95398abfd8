// The Calling Bell: what new heroes cost, and that hurried taps pay only once.
#include "Classes/Data/ItemKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Heroes/HeroRecruits.h"
#include "Classes/Net/RecruitRecords.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/UI/Activity/SmashEggRewardFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "server/Purse.h"
#include "tests/UI/HeroScreenTest.h"

namespace {

struct HeroRecruitTest : HeroScreenTest {
    ~HeroRecruitTest() override { player->heroesAsItems = 0; }

    D_Control* card(int i) {
        return control<D_ListBox>(bell, "RecruitCanvsMenu.RecruitListBox")->Data(i)->Find("ItemCanvas");
    }
    // Opens the bell, and waits until its special offers have arrived.
    void open() {
        bell->ShowHeroRecruitMenu(nullptr);
        ASSERT_TRUE(until([] { return playerRecruits->limited.open; }));
    }
    size_t heroCount() const { return player->GetHeroList().size(); }

    // Buttons on the page with new heroes: they draw one hero, or three.
    const std::string once = "HeroRecruiCanvs.RecruitCanvs.CashCanvs.OnceCanvs",
                      threeTimes = "HeroRecruiCanvs.RecruitCanvs.CashCanvs.MultCanvs";
};

TEST_F(HeroRecruitTest, the_first_recruit_is_free_and_only_the_next_asks_before_paying) {
    open();
    const int sparks = player->GetCredit();
    const size_t before = heroCount();
    server.links[player->GetUserId()].delay = 500;  // milliseconds
    tapOn(card(0));
    EXPECT_FALSE(card(0)->IsTouchEnable());  // until the hero arrives
    ASSERT_TRUE(until([&] { return heroCount() == before + 1; }));
    EXPECT_EQ(player->GetCredit(), sparks);
    EXPECT_FALSE(player->IsHeroRecruitFree());
    EXPECT_TRUE(isShown(bell, "HeroRecruiCanvs.InfoCanvs.RecruitInfo_2.HeroImg"));
    EXPECT_TRUE(isHidden(bell, "HeroRecruiCanvs.InfoCanvs.RecruitInfo_1"));

    EXPECT_FALSE(isShown(bell, once));  // not before the hero is shown
    seconds(1);
    tap(bell, once);
    ASSERT_TRUE(PayAlertFrame::Instance()->IsShow());
    payNow();
    ASSERT_TRUE(until([&] { return heroCount() == before + 2; }));
    EXPECT_EQ(player->GetCredit(), sparks - 100);
    seconds(1);
    tap(bell, once);
    EXPECT_FALSE(PayAlertFrame::Instance()->IsShow());
    EXPECT_TRUE(until([&] { return heroCount() == before + 3; }));
}

TEST_F(HeroRecruitTest, a_button_below_a_new_hero_leads_to_a_porch_for_him) {
    player->_bindHeroBase(player->GetBuildingByBaseId(Houses::HeroPorch), nullptr);
    open();
    const size_t before = heroCount();
    tapOn(card(0));
    ASSERT_TRUE(until([&] { return heroCount() == before + 1; }));
    seconds(1);
    tap(bell, "HeroRecruiCanvs.PorchCanvs.GoBtn");
    EXPECT_FALSE(bell->IsShow());
    EXPECT_TRUE(Screens::isShown("HeroSiteFrame"));
    Screens::close("HeroSiteFrame");
}

TEST_F(HeroRecruitTest, ten_heroes_at_once_are_shown_in_a_list) {
    bell->ShowTabType(LotteryTab);
    open();
    const size_t before = heroCount();
    tapOn(card(0));
    ASSERT_TRUE(PayAlertFrame::Instance()->IsShow());
    payNow();
    ASSERT_TRUE(until([&] { return heroCount() == before + 10; }));
    EXPECT_TRUE(isShown(bell, "InfoLotteryCanvs"));
    constexpr int rows = 5;  // each row has two heroes
    EXPECT_EQ(control<D_ListBox>(bell, "InfoLotteryCanvs.HeroLotteryListBox")->Count(), rows);
}

TEST_F(HeroRecruitTest, quick_taps_during_the_animation_recruit_one_hero) {
    player->SetHonorPoint(server.account().get<sample::Purse>()[sample::Ribbons] = 50'000);
    bell->ShowTabType(HonorTab);
    bell->ShowHeroRecruitMenu(nullptr);
    tapOn(card(0));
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
TEST_F(HeroRecruitTest, quick_taps_of_two_thumbs_recruit_only_once) {
    bell->ShowHeroRecruitMenu(nullptr);
    tapOn(card(1));
    payNow();
    const auto *three = control<D_Control>(bell, threeTimes), *one = control<D_Control>(bell, once);
    int calls = 1;
    for (int rhythm : {2, 4, 7, 10, 14}) {
        SCOPED_TRACE(rhythm);
        ASSERT_TRUE(until([=] { return three->IsVisibleEx(); }));
        frame(60);
        tapAhead(three, three, rhythm, one);
        EXPECT_EQ(server.count(Requests::RecruitHero), ++calls);
    }
}

TEST_F(HeroRecruitTest, buttons_work_again_after_a_refused_recruit) {
    // The server knows of fewer sparks than the game does.
    int32_t& sparks = server.account().get<sample::Purse>()[sample::Sparks];
    const int32_t owned = std::exchange(sparks, 0);
    player->SetHeroRecruitFreeTime(1'000);
    open();
    for (int tap = 0; tap < 2; ++tap) bell->Confirmed({.draw = DrawOne});
    ASSERT_TRUE(until([&] { return player->GetCredit() == 0; }));
    seconds(1);
    EXPECT_EQ(server.count(Requests::RecruitHero), 1);
    sparks = owned;
    player->SetCredit(owned);
    const size_t before = heroCount();
    tapOn(card(0));
    EXPECT_TRUE(until([&] { return heroCount() == before + 1; }));
}

TEST_F(HeroRecruitTest, cards_work_again_after_a_hero_has_come_behind_another_window) {
    bell->ShowTabType(LimitedTab);
    open();
    const size_t before = heroCount();
    server.links[player->GetUserId()].delay = 2'000;  // milliseconds
    tapOn(card(0));
    EXPECT_FALSE(card(0)->IsTouchEnable());
    tapOn(static_cast<D_Canvas*>(card(0))->Find("InfoImg"));
    ASSERT_FALSE(bell->IsShow());
    ASSERT_TRUE(until([&] { return heroCount() > before; }));
    tap(SmashEggRewardFrame::Instance(), "CloseImg");
    ASSERT_TRUE(bell->IsShow());
    EXPECT_TRUE(card(0)->IsTouchEnable());
}

TEST_F(HeroRecruitTest, heroes_arrive_as_items_if_the_player_has_chosen_so) {
    player->heroesAsItems = 1;
    const size_t heroesBefore = heroCount();
    const auto keepsakes = [] {
        int count = 0;
        for (const auto& [id, item] : CItemMgr::Instance()->GetItems())
            if (GetItemMatchHeroDBInfo(id)) count += item.count;
        return count;
    };
    const int before = keepsakes();
    constexpr int callingCards = 78;  // an item whose button in the bag opens the bell
    ASSERT_TRUE(Shortcuts::go(From::Bag, callingCards));
    ASSERT_TRUE(until([] { return playerRecruits->limited.open; }));
    tapOn(card(0));
    EXPECT_TRUE(until([&] { return keepsakes() == before + 3; }));
    EXPECT_TRUE(until([&] { return isShown(bell, "HeroRecruiCanvs.InfoCanvs.RecruitInfo_3.HeroImg"); }));
    EXPECT_EQ(heroCount(), heroesBefore);

    // The offer ends while its heroes are shown.
    ASSERT_EQ(playerRecruits->limited.mark, HeroRecruits::Offer::Marked);
    receive(MSG_RESP_HEROAC_INFO{.closed = 1});
    seconds(1);
    EXPECT_EQ(playerRecruits->limited.mark, HeroRecruits::Offer::Quiet);  // the bell isn't marked
    tap(bell, "BackImg");
    auto* tabs = control<D_ListBox>(bell, "TabCanvs.TabListBox");
    int chosen = 0;
    for (int i = 0; i < tabs->Count(); ++i) chosen += tabs->Data(i)->Find("ItemCanvas.BkSelImg")->isVisible();
    EXPECT_EQ(chosen, 1);
}

}  // namespace
