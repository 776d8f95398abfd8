// Verses and runes, from the workshop to the heroes who carry them, and relics.
#include "Classes/Data/GearTables.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/HeroHallows/HeroHallows.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Net/HallowRecords.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/Runes/ComposeHeroPosyFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "tests/support/GameTest.h"
#include "tests/support/Writing.h"

namespace {

// The ids of lines are 3'000 + 100 * verse + 10 * line + level, those of runes 4'000 + 10 * kind + level.
// The player has the four lines of a verse at level 5, which can be exchanged for a rune.
enum : uint16_t {
    FirstLine = 3111,
    BetterFirstLine = 3112,
    SecondLine = 3121,
    FirstOfFour = 3115,
    Rune = 4011,
    BetterRune = 4012
};

struct GearTest : GameTest {
    GearTest() { enterMainCity(); }
    ~GearTest() override {
        workshop->Close();
        heroes->Close();
    }

    static int held(uint16_t item) { return CItemMgr::Instance()->GetItemNumByID(item); }
    // Taps an item in a list. `columns`: how many columns the list has.
    void tapItem(BaseFrame* screen, const std::string& path, uint16_t item, int columns = 2) {
        auto* list = control<D_ListBox>(screen, path);
        for (int i = 0; i < columns * list->Count(); ++i)
            if (D_Control* cell =
                    list->Data(i / columns)->Find("ItemCanvas_" + std::to_string(i % columns + 1));
                cell->isVisible() && cell->getTag() == item)
                return tap(cell);
        ADD_FAILURE() << item << " isn't offered";
    }
    void openWorkshop(E_ComposeHeroPosyFrameTab tab) {
        workshop->Show(nullptr);
        workshop->ChangeTab(tab);
    }

    ComposeHeroPosyFrame* workshop = ComposeHeroPosyFrame::Instance();
    HeroFrame* heroes = HeroFrame::Instance();
};

}  // namespace

// --- The workshop

TEST_F(GearTest, lines_and_ink_limit_how_many_verse_lines_can_be_upgraded) {
    const int ink = gearTables().GetEquipmentLvlInfo(BetterFirstLine)->Essence;
    struct Case {
        int lines, results, inkFor, most;  // how many the player has, and has ink for; how many he can make
    };
    for (const Case& c : {Case{.lines = 30, .results = 0, .inkFor = 7, .most = 7},
                          {.lines = 30, .results = 0, .inkFor = 5, .most = 5},
                          {.lines = 8, .results = 1, .inkFor = 50, .most = 2},
                          {.lines = 3, .results = 0, .inkFor = 50, .most = 0}}) {
        CItemMgr::Instance()->setCount({FirstLine, uint16_t(c.lines)});
        CItemMgr::Instance()->setCount({BetterFirstLine, uint16_t(c.results)});
        player->SetRedEssence(uint32_t(c.inkFor * ink));
        openWorkshop(ComposeTabLines);
        tapItem(workshop, "MainCanvs.PosyListCanvs.ListBoxPosy", FirstLine);
        tapQuickly(workshop->get("MainCanvs.CanvsTop.ComposeCanvs"), 3);
        ASSERT_EQ(isShown(workshop, "PopCanvs_Upgrade"), c.most > 1) << c.lines;
        if (!c.most) continue;
        tap(workshop, "PopCanvs_Upgrade.CanvasMore.tomaxBtn");
        EXPECT_EQ(textOf(workshop, "PopCanvs_Upgrade.CanvasMore.CountLabel"), std::to_string(c.most));
        tap(workshop->get("PopCanvs_Upgrade.CanvasMore.plusBtn"));  // grey
        EXPECT_TRUE(isShown(workshop, "PopCanvs_Upgrade"));
        tap(workshop, "PopCanvs_Upgrade.CloseImg");
    }
}

TEST_F(GearTest, lines_can_be_melted_again_after_the_workshop_was_closed) {
    for (int round = 1; round <= 2; ++round) {
        workshop->Close();
        openWorkshop(ComposeTabMelting);
        const auto lines = [] { return held(FirstLine) + held(SecondLine); };
        const int before = lines();
        for (uint16_t line : {FirstLine, SecondLine})
            tapItem(workshop, "MeltingMainCanvs.PosyListCanvs.ListBoxPosy", line);
        tap(workshop, "MeltingMainCanvs.CanvsTop.ComposeCanvs");
        EXPECT_TRUE(until([&] { return lines() < before && server.count(Requests::MeltRunes) == round; }));
        frame(10);  // until the result is shown
    }
}

TEST_F(GearTest, the_four_lines_of_a_verse_can_be_exchanged_for_a_rune) {
    openWorkshop(ComposeTabExchange);
    const int runes = held(Rune);
    tapItem(workshop, "MeltingMainCanvs.PosyListCanvs.ListBoxPosy", FirstOfFour);
    tap(workshop, "MeltingMainCanvs.CanvsTop_Exchange.ComposeCanvs");
    tap(workshop, "PopCanvs_Exchange.CanvasMain.OkCanvs");
    EXPECT_TRUE(until([&] { return held(Rune) == runes + 1; }));
    EXPECT_EQ(held(FirstOfFour), 0);
}

TEST_F(GearTest, several_runes_make_a_better_one) {
    openWorkshop(ComposeTabRunes);
    const int runes = held(Rune), better = held(BetterRune);
    tapItem(workshop, "RuneUpgradeCanvs.RunesListCanvs.ListBoxRunes", Rune);
    tap(workshop, "RuneUpgradeCanvs.CanvsTop.UpgradeBtn");
    if (isShown(workshop, "PopCanvs_Upgrade")) {
        tap(workshop, "PopCanvs_Upgrade.CanvasMore.tomaxBtn");
        tap(workshop, "PopCanvs_Upgrade.OkCanvs");
    }
    EXPECT_TRUE(until([&] { return held(BetterRune) > better; }));
    EXPECT_LT(held(Rune), runes);
}

// --- Heroes

TEST_F(GearTest, versecraft_rises_only_with_enough_dew_and_stars) {
    constexpr int level = 22, highestWithFourStars = 23;
    // Added to the id of a hero with one star, this gives the same hero with four.
    constexpr int fourStars = 3;
    Hero* writer = player->GetHeroById(9);
    writer->SetBaseID(uint16_t(TheMayor + fourStars));
    const int dew = gearTables().GetInscriptionLvlInfo(highestWithFourStars)->Crystal;
    struct Case {
        int level, dew, requests;
    };
    for (const Case& c : {Case{.level = level, .dew = dew - 1, .requests = 0},
                          {.level = highestWithFourStars, .dew = 2 * dew, .requests = 0},
                          {.level = level, .dew = dew, .requests = 1}}) {
        writer->SetPosyInfo(uint8_t(c.level), 0, 0, 0, 0);
        player->SetBlueEssence(10'000'000);
        player->SetCrystal(c.dew);
        heroes->ShowHeroPosy(writer);
        tap(heroes, "HeroInfoCanvs.HeroPosyCanvs.Canvs_2.UpgradeCanvs");
        tap(heroes, "HeroInfoCanvs.HeroPosyCanvs.UpgradePosyPopCanvs.ComfirmBtn");
        frame(5);
        EXPECT_EQ(server.count(Requests::RaiseRune), c.requests) << c.level << ' ' << c.dew;
    }
}

// If a hero gets one line of a whole verse, he wears all four lines. A rune replaces them.
TEST_F(GearTest, one_line_gives_a_hero_its_whole_verse_and_a_rune_replaces_it) {
    constexpr uint8_t versecraft = 15;
    for (auto [id, hero] : player->GetHeroList()) letWrite(server.account(), id, versecraft);
    ASSERT_TRUE(heroes->ShowHeroPosy());
    const std::string page = "HeroInfoCanvs.HeroPosyCanvs.";
    const auto putOn = [&](uint16_t item) {
        constexpr int columns = 3;
        tapItem(heroes, page + "PosyListCanvs.ListBoxPosy", item, columns);
        tap(heroes, page + "InfoPopCanvs.InlayCanvs");
    };
    const auto writer = [&]() -> const Hero* {
        for (auto [id, hero] : player->GetHeroList())
            if (hero->HasPosys()) return hero;
        return nullptr;
    };
    ASSERT_FALSE(writer());
    tap(heroes, page + "CanvsTop.TabCanvs.Tab_1");
    tap(heroes, page + "CanvsPosyItems.ItemCanvs_1");
    putOn(FirstOfFour);
    ASSERT_TRUE(until([&] { return writer() && !std::ranges::count(writer()->GetPosys(), 0); }));
    const Hero* hero = writer();
    EXPECT_THAT(hero->GetPosys(), testing::ElementsAre(3115, 3125, 3135, 3145));
    EXPECT_EQ(held(FirstOfFour), 0);

    tap(heroes, page + "CanvsTop.TabCanvs.Tab_2");
    tap(heroes, page + "RunesItem");
    putOn(Rune);
    ASSERT_TRUE(until([&] { return hero->HasPosys() == RuneWritten; }));
    EXPECT_EQ(hero->GetPosyIdByIndex(0), Rune);
    EXPECT_TRUE(until([&] { return held(FirstOfFour) == 1; }));

    // Takes the rune off again.
    tap(heroes, page + "RunesItem");
    tap(heroes, page + "CanvasItemMenu_Runes.CanvasUnInlay");
    EXPECT_TRUE(until([&] { return !hero->HasPosys(); }));
}

// --- Relics

TEST_F(GearTest, some_feature_checks_the_condition_of_each_relic) {
    int relics = 0;
    for (int id = 1; id <= UINT8_MAX; ++id) {
        const T_Hallow* relic = heroBonusTables().GetHallowInfoByID(uint8_t(id));
        if (!relic) continue;
        ++relics;
        EXPECT_TRUE(HeroHallows::hasRequirement(*relic)) << "relic " << id;
    }
    EXPECT_GT(relics, 0);
}

TEST_F(GearTest, recycled_relics_return_their_full_price) {
    constexpr int cost = 500;
    Hero* carrier = player->GetHeroList().begin()->second;
    carrier->hallow = player->GetHallow()[0];
    ASSERT_TRUE(carrier->hallow);
    Player_Res::Instance()->recycled = cost;  // as the login would set it
    const int64_t thanks = player->GetMeritWealth();
    const uint8_t before = player->GetHallow()[0];
    HeroHallows::requestLevelUp(before);  // this price is returned, too
    ASSERT_TRUE(until([&] { return player->GetHallow()[0] != before; }));
    EXPECT_EQ(player->GetMeritWealth() + Player_Res::Instance()->recycled, thanks + cost);

    BaseFrame* recycling = Screens::get("HallowResRecycleFrame");
    recycling->Show();
    tap(recycling, "MainCanvs.BottomCanvs.GetCanvs");
    frame(20);
    ASSERT_EQ(server.count(Requests::RecycleRelics), 0);  // it needs a confirmation
    pressOk();
    EXPECT_TRUE(until([&] { return !player->GetHallow()[0]; }));
    EXPECT_EQ(player->GetMeritWealth(), thanks + cost);
    EXPECT_FALSE(carrier->hallow);

    tap(recycling, "MainCanvs.BottomCanvs.GetCanvs");  // no relic is left
    frame(20);
    EXPECT_EQ(server.count(Requests::RecycleRelics), 1);
    recycling->Close();
}

TEST_F(GearTest, an_upgrade_of_a_relic_at_its_highest_level_changes_nothing) {
    const uint8_t own = player->GetHallow()[0];
    const T_Hallow* relic = heroBonusTables().GetHallowInfoByEqpt(own);
    ASSERT_TRUE(relic);
    const uint8_t highest = relic->equipment.rbegin()->first;
    const std::vector<uint8_t> owned{highest, own};
    player->SetHallow(owned.size(), owned.data());
    receive(MSG_RESP_HALLOW_CHANGE{.head = {2905}, .result = MSG_RESP_HALLOW_CHANGE::Done, .id = highest});
    EXPECT_EQ(HeroHallows::owned(), owned);
}
