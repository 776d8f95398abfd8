// Advice on how to become stronger, and the screens that it opens.
#include "Classes/Data/HomeTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Activity/GrowthPage.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "tests/support/GameTest.h"

namespace {

constexpr uint32_t TeamDungeons = 34593;  // id of the text with which an entry is named

struct GrowthPageTest : GameTest {
    GrowthPageTest() {
        enterMainCity();
        screen->Show(GrowthGuideTab);
    }
    ~GrowthPageTest() override { screen->Close(); }

    D_ListBox* menu() { return control<D_ListBox>(screen, "CanvasMain_2.CanvasLeft.MenuListBox"); }
    D_ListBox* entries() { return control<D_ListBox>(screen, "CanvasMain_2.CanvasList.ListBox"); }
    // Returns the entry with this text as its name; null if it isn't listed.
    D_Canvas* entry(uint32_t name) {
        for (D_Canvas* row : entries()->GetItems())
            if (row->Find<D_Label>("ItemCanvas.LabelName")->GetText() == GetTextInfo(name))
                return row->Find<D_Canvas>("ItemCanvas");
        return nullptr;
    }
    CashRewardFrame* screen = CashRewardFrame::Instance();
};

TEST_F(GrowthPageTest, entries_show_how_many_attempts_are_left) {
    // If the server sends more than eight, no attempt is left.
    for (const auto& [done, left] : std::map<uint16_t, std::string>{{3, "5"}, {9, "0"}}) {
        SCOPED_TRACE(done);
        receive(MSG_RESP_PLAYERBATTLENUMINFO{.teamDungeons = done});
        ASSERT_TRUE(entry(TeamDungeons));
        EXPECT_EQ(entry(TeamDungeons)->Find<D_Label>("NumCanvas.Num")->GetText(), left);
    }
    EXPECT_TRUE(menu()->Data(0)->Find("ItemCanvas.ImgNew")->IsVisibleEx());
}

TEST_F(GrowthPageTest, new_data_does_not_scroll_the_list) {
    auto* list = entries();
    ASSERT_GT(list->Count(), 4);
    scrollTo(list, 2);
    const engine::Point place = list->GetViewOffset();
    auto* tip = control<D_Canvas>(screen, "CanvasMain_2.CanvasPop");
    tap(list->Data(2)->Find("ItemCanvas.IconCanvs"));
    receive(MSG_RESP_PLAYERBATTLENUMINFO{.teamDungeons = 3});
    EXPECT_TRUE(tip->IsVisibleEx());
    EXPECT_EQ(list->GetViewOffset(), place);
    screen->Close();
    screen->ShowFrame();
    EXPECT_EQ(list->GetViewOffset(), place);
    EXPECT_TRUE(entry(TeamDungeons)->Find("NumCanvas")->IsVisibleEx());  // the number of attempts left
    tap(menu()->Data(1)->Find("ItemCanvas"));
    tap(menu()->Data(0)->Find("ItemCanvas"));
    EXPECT_NE(list->GetViewOffset(), place);
    EXPECT_FALSE(tip->isVisible());
}

// The help has the same list, with the same buttons.
TEST_F(GrowthPageTest, every_button_leads_somewhere) {
    player->SetBattlePower(50'000);
    RequestJoinConsortia(1);
    ASSERT_TRUE(until([] { return Guild::isMember(); }));
    for (const T_GuideHelpTypeInfo& group : homeTables().GetGuideHelpTypes())
        for (const T_GuideHelpInfo& entry : group.entries) {
            if (!entry.State) continue;
            for (From door : {From::Growth, From::Help})
                EXPECT_TRUE(Shortcuts::isOpen(door, int(entry.CommentID))) << entry.CommentID;
        }
}

TEST_F(GrowthPageTest, a_possible_promotion_of_a_hero_is_listed_first) {
    Hero* hero = nullptr;
    for (const auto& [id, each] : player->GetHeroList())
        if (each->IsCanPromotionOnly() && !hero) hero = each;
    ASSERT_TRUE(hero);
    Screens::show("CashRewardFrame", {.tab = GrowthGuideTab, .id = ReadyNow});
    D_Canvas* first = entry(Texts::PromoteHero);
    ASSERT_TRUE(first);
    EXPECT_EQ(first->getParent(), entries()->Data(0));
    EXPECT_NE(first->Find<D_Label>("TipLabel")->GetText(), "");
    tap(first->Find("GoBtn"));
    EXPECT_TRUE(HeroFrame::Instance()->IsShow());
    EXPECT_EQ(textOf(HeroFrame::Instance(), "HeroInfoCanvs.LeftCanvs.NameCanvs.NameLabel"),
              GetTextInfo(uint32_t(hero->GetHeroInfo()->NameID)));
    HeroFrame::Instance()->Close();
}

}  // namespace
