// Heroes beyond their last star: awakening, peak levels, and heroes in exchange for keepsakes.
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

constexpr uint32_t Mayor = 9, Sixpence = 10;

struct HeroCareerTest : GameTest {
    HeroCareerTest() { enterMainCity(); }
    ~HeroCareerTest() override {
        for (BaseFrame* screen : std::initializer_list<BaseFrame*>{
                 HeroAwakeFrame::Instance(), HeroClipFrame::Instance(), HeroPeakLevelFrame::Instance(),
                 HeroPeakLevelBookFrame::Instance(), HeroSelectFrame::Instance(),
                 HeroHandleFrame::Instance()})
            screen->Close(false);
    }
    bool canTap(BaseFrame* screen, const std::string& path) {
        return control<D_Control>(screen, path)->IsTouchEnable();
    }
};

}  // namespace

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
    auto* family = control<D_ListBox>(screen, "CanvasPopChooseHero.HeroListBox");
    ASSERT_GE(family->Count(), 1);
    const int keepsakes = player->GetHeroClip();
    player->SetHeroClip(row->HeroChipInstead - 1);
    tap(family->Data(0)->Find("HeroCanvs"));
    EXPECT_FALSE(canTap(screen, wake));
    player->SetHeroClip(keepsakes);
    tap(family->Data(0)->Find("HeroCanvs"));
    EXPECT_TRUE(canTap(screen, wake));
    tap(screen, "CanvasPopChooseHero.RtnTermCanvs");
    tap(screen, wake);
    tap(screen, "CanvasPop.CanvasMain.SubMitCanvas");
    tap(screen, "CanvasPop.CanvasMain.SubMitCanvas");
    const uint16_t awakened = row->NextId;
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
    const std::string climb = "CanvsStar.RightInfoCanvs.UpgradeCanvs";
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
    const int value = itemTables().GetItemDBInfo(uint16_t(shelf->Data(0)->Find("ItemCanvs")->getTag()))->Data;
    const int most = (need + value - 1) / value;
    for (int i = 0; i < most + 2; ++i) tap(shelf->Data(0)->Find("ItemCanvs"));
    EXPECT_EQ(textOf(books, "HeroDevourCanvs.InfoCanvs.SkillCanvs.ExpAddNumLabel"),
              "+" + std::to_string(most * value));
    tap(books, "HeroDevourCanvs.InfoCanvs.UpgradeCanvs");
    ASSERT_TRUE(until([&] { return int64_t(hero->peakExp) >= need; }));
    tap(books, "BackImg");
    EXPECT_TRUE(canTap(screen, climb));
}

TEST_F(HeroCareerTest, the_ring_shows_the_progress_to_the_next_peak_level) {
    auto* screen = HeroPeakLevelFrame::Instance();
    Hero* hero = player->GetHeroById(Sixpence);
    hero->SetTopLevel(8);
    hero->peakExp = uint32_t(heroBonusTables().GetTopLevelInfoByLvl(9)->NeedExp / 2);
    screen->ShowType(PeakRing, Sixpence);
    const std::string info = "CanvsStar.InfoCanvs.";
    auto* ring = control<D_TimerImage>(screen, info + "RingImg");
    EXPECT_FLOAT_EQ(ring->getPercentage(), 30);
    // The light is at the end of the ring's filled part: 30 percent are 108 degrees.
    const auto middle = [](const D_Control& c) {
        return c.getPosition() + engine::Point{c.getContentSize().width, c.getContentSize().height} * 0.5f;
    };
    const engine::Point way = middle(*control<D_Control>(screen, info + "lightImg")) - middle(*ring);
    EXPECT_NEAR(std::atan2(way.x, way.y) * 180 / 3.14159, 108, 0.5);

    // The server has stored less experience, and refuses the next level. Then the button has to work again.
    server.account().get<sample::Heroes>().find(Sixpence)->peakLevel = 8;
    hero->peakExp *= 2;
    player->SetMoney(10'000'000);
    player->SetRedEssence(10'000'000);
    screen->RefreshAll();
    const std::string climb = "CanvsStar.RightInfoCanvs.UpgradeCanvs";
    ASSERT_TRUE(canTap(screen, climb));
    tap(screen, climb);
    EXPECT_FALSE(canTap(screen, climb));
    EXPECT_TRUE(until([&] { return canTap(screen, climb); }));
    EXPECT_EQ(hero->GetTopLevel(), 8);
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
    player->SetHeroClip(3 * price + 1);
    tap(card);
    tap(screen, "CanvasPop.CanvasMain.CountCanvas.tomaxBtn");
    EXPECT_EQ(textOf(screen, "CanvasPop.ComfirmBtn.MoneyLabel"), std::to_string(3 * price));
    player->SetHeroClip(keepsakes);
    tap(screen, "CanvasPop.ComfirmBtn");
    EXPECT_TRUE(until([&] { return player->GetHeroList().size() == heroes + 3; }));
    EXPECT_EQ(player->GetHeroClip(), keepsakes - 3 * price);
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
