// Heroes beyond their last star: awakening, peak levels, and heroes in exchange for keepsakes.
#include <cmath>

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/UI/Heroes/HeroAwakeFrame.h"
#include "Classes/UI/Heroes/HeroClipFrame.h"
#include "Classes/UI/Heroes/HeroHandleFrame.h"
#include "Classes/UI/Heroes/HeroPeakLevelBookFrame.h"
#include "Classes/UI/Heroes/HeroPeakLevelFrame.h"
#include "Classes/UI/Heroes/HeroSelectFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_TimerImage.h"
#include "server/Bag.h"
#include "server/Heroes.h"
#include "tests/support/GameTest.h"

namespace {

constexpr uint32_t Mayor = 9, Sixpence = 10;  // ids of two heroes: the Mayor can awaken, Sixpence is awakened

struct HeroCareerTest : GameTest {
    HeroCareerTest() { enterMainCity(); }
    ~HeroCareerTest() override {
        for (BaseFrame* screen : std::initializer_list<BaseFrame*>{
                 HeroAwakeFrame::Instance(), HeroClipFrame::Instance(), HeroPeakLevelFrame::Instance(),
                 HeroPeakLevelBookFrame::Instance(), HeroSelectFrame::Instance(),
                 HeroHandleFrame::Instance()})
            screen->Close();
    }
    bool canTap(BaseFrame* screen, const std::string& path) {
        return control<D_Control>(screen, path)->IsTouchEnable();
    }

    const std::string climb = "CanvsStar.RightInfoCanvs.UpgradeCanvs";  // the button of HeroPeakLevelFrame
};

TEST_F(HeroCareerTest, keepsakes_can_replace_the_hero_that_an_awakening_costs) {
    auto* screen = HeroAwakeFrame::Instance();
    Hero* hero = player->GetHeroById(Mayor);
    const T_HeroAwakeInfo* row = heroSkinTables().GetHeroAwarkInfo(hero->GetBaseID());
    ASSERT_TRUE(row);
    sample::put(server.account(), row->ItemNeed.id, 99);
    frame(5);
    screen->Show(hero);
    const std::string wake = "HeroAwakeCanvs.TermCanvs.AwakeCanvs";
    EXPECT_FALSE(canTap(screen, wake));
    tap(screen, "HeroAwakeCanvs.TermCanvs.HeroCanvs");
    auto* choices = control<D_ListBox>(screen, "CanvasPopChooseHero.HeroListBox");
    ASSERT_GE(choices->Count(), 1);
    D_Control* forKeepsakes = choices->Data(0)->Find("HeroCanvs");
    const int keepsakes = player->GetHeroClip();
    player->SetHeroClip(row->HeroChipInstead - 1);
    tap(forKeepsakes);
    EXPECT_FALSE(canTap(screen, wake));
    player->SetHeroClip(keepsakes);
    tap(forKeepsakes);
    EXPECT_TRUE(canTap(screen, wake));
    tap(screen, "CanvasPopChooseHero.RtnTermCanvs");
    tap(screen, wake);
    const uint16_t awakened = row->NextId;
    for (int taps = 0; taps < 2; ++taps) tap(screen, "CanvasPop.CanvasMain.SubMitCanvas");
    ASSERT_TRUE(until([&] { return hero->GetBaseID() == awakened; }));
    EXPECT_EQ(server.count(Requests::AwakenHero), 1);
    EXPECT_EQ(hero->GetExp(), 0);
    EXPECT_EQ(hero->GetHeroInfo()->Awake, 1);
    EXPECT_EQ(player->GetHeroClip(), keepsakes - row->HeroChipInstead);
}

TEST_F(HeroCareerTest, peak_levels_need_experience_from_books) {
    auto* screen = HeroPeakLevelFrame::Instance();
    Hero* hero = player->GetHeroById(Sixpence);
    screen->ShowNoHero();
    ASSERT_TRUE(screen->IsShow());
    EXPECT_TRUE(canTap(screen, climb));  // the first peak level needs no books
    tap(screen, climb);
    EXPECT_FALSE(canTap(screen, climb));
    ASSERT_TRUE(until([&] { return hero->GetTopLevel() == 1; }));
    EXPECT_FALSE(canTap(screen, climb));

    // The next peak level needs experience. The player can choose only as many books as it takes.
    const int32_t need = heroBonusTables().GetTopLevelInfoByLvl(2)->NeedExp;
    tap(screen, "CanvsStar.InfoCanvs.UpdateExpImg");
    auto* books = HeroPeakLevelBookFrame::Instance();
    ASSERT_TRUE(books->IsShow());
    auto* shelf = control<D_ListBox>(books, "HeroDevourCanvs.ChoiceCanvs.BookListBox");
    ASSERT_GE(shelf->Count(), 1);
    D_Control* book = shelf->Data(0)->Find("ItemCanvs");
    const int expOfBook = itemTables().GetItemDBInfo(uint16_t(book->getTag()))->Data;
    const int most = (need + expOfBook - 1) / expOfBook;
    for (int i = 0; i < most + 2; ++i) tap(book);
    EXPECT_EQ(textOf(books, "HeroDevourCanvs.InfoCanvs.SkillCanvs.ExpAddNumLabel"),
              "+" + std::to_string(most * expOfBook));
    tap(books, "HeroDevourCanvs.InfoCanvs.UpgradeCanvs");
    ASSERT_TRUE(until([&] { return int64_t(hero->peakExp) >= need; }));
    tap(books, "BackImg");
    EXPECT_TRUE(canTap(screen, climb));
}

TEST_F(HeroCareerTest, the_ring_shows_the_progress_to_the_next_peak_level) {
    auto* screen = HeroPeakLevelFrame::Instance();
    Hero* hero = player->GetHeroById(Sixpence);
    constexpr uint16_t secondStep = StepsOfPeak + 2;  // the second step of the second peak
    hero->SetTopLevel(secondStep);
    hero->peakExp = uint32_t(heroBonusTables().GetTopLevelInfoByLvl(secondStep + 1)->NeedExp / 2);
    screen->ShowType(PeakRing, Sixpence);
    const std::string info = "CanvsStar.InfoCanvs.";
    auto* ring = control<D_TimerImage>(screen, info + "RingImg");
    // The ring's first sign is at 3 percent, the second one at 23. The hero is halfway along the 14 percent
    // that lead to the third.
    constexpr int filled = 3 + 20 + 14 / 2;
    EXPECT_FLOAT_EQ(ring->getPercentage(), filled);
    // The light is at the end of the ring's filled part.
    const auto middle = [](const D_Control& c) {
        return c.getPosition() + engine::Point{c.getContentSize().width, c.getContentSize().height} * 0.5f;
    };
    const engine::Point way = middle(*control<D_Control>(screen, info + "lightImg")) - middle(*ring);
    EXPECT_NEAR(std::atan2(way.x, way.y) * 180 / 3.14159, filled * 3.6, 0.5);
}

TEST_F(HeroCareerTest, the_button_works_again_after_a_refused_peak_level) {
    constexpr uint16_t reached = 8;
    auto* screen = HeroPeakLevelFrame::Instance();
    Hero* hero = player->GetHeroById(Sixpence);
    // The game shows more experience than the server has stored.
    server.account().get<sample::Heroes>().find(Sixpence)->peakLevel = reached;
    hero->SetTopLevel(reached);
    hero->peakExp = uint32_t(heroBonusTables().GetTopLevelInfoByLvl(reached + 1)->NeedExp);
    player->SetMoney(10'000'000);
    player->SetRedEssence(10'000'000);
    screen->ShowType(PeakRing, Sixpence);
    ASSERT_TRUE(canTap(screen, climb));
    tap(screen, climb);
    EXPECT_FALSE(canTap(screen, climb));
    EXPECT_TRUE(until([&] { return canTap(screen, climb); }));
    EXPECT_EQ(hero->GetTopLevel(), reached);
}

TEST_F(HeroCareerTest, the_highest_number_of_heroes_is_what_the_keepsakes_pay_for) {
    auto* screen = HeroClipFrame::Instance();
    player->heroesAsItems = 0;
    screen->Show(nullptr);
    auto* offers = control<D_ListBox>(screen, "HeroCanvs.HeroListBox");
    ASSERT_GE(offers->Count(), 1);
    D_Control* card = offers->Data(0)->Find("InfoCanvs");
    const int price = int(heroCampTables().GetHeroClipNum(uint16_t(card->getTag())));
    const int keepsakes = player->GetHeroClip();
    const size_t heroes = player->GetHeroList().size();
    constexpr int affordable = 3;
    player->SetHeroClip(affordable * price + 1);
    tap(card);
    tap(screen, "CanvasPop.CanvasMain.CountCanvas.tomaxBtn");
    EXPECT_EQ(textOf(screen, "CanvasPop.ComfirmBtn.MoneyLabel"), std::to_string(affordable * price));
    player->SetHeroClip(keepsakes);
    tap(screen, "CanvasPop.ComfirmBtn");
    EXPECT_TRUE(until([&] { return player->GetHeroList().size() == heroes + affordable; }));
    EXPECT_EQ(player->GetHeroClip(), keepsakes - affordable * price);
}

TEST_F(HeroCareerTest, books_from_the_bag_open_a_choice_of_heroes) {
    auto* picker = HeroSelectFrame::Instance();
    auto* lessons = HeroHandleFrame::Instance();
    for (E_HeroHandle books : {HandleExp, HandleSkill}) {
        SCOPED_TRACE(books);
        picker->goShow(books);
        auto* list = control<D_ListBox>(picker, "HeroMainCanvs.HeroListBoxCanvs.HeroListBox");
        ASSERT_GE(list->Count(), 2);
        tap(list->Data(1)->Find("HeroCanvs_1"));
        ASSERT_TRUE(lessons->IsShow());
        EXPECT_FALSE(picker->IsShow());
        EXPECT_EQ(control<D_Control>(lessons, "HeroDevourCanvs.InfoCanvs1")->isVisible(),
                  books == HandleSkill);
        tap(lessons, "BackImg");
        EXPECT_TRUE(picker->IsShow());
    }
}

}  // namespace
