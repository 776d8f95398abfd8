// Talents of heroes: drawing, keeping and upgrading them, and the second talent.
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Net/RoleInfo.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Heroes/HeroTalentRefreshFrame.h"
#include "Classes/UI/Heroes/RefreshOptionFrame.h"
#include "Classes/UI/Shop/ItemShopFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "server/Bag.h"
#include "server/Heroes.h"
#include "tests/UI/HeroScreenTest.h"

namespace {

struct HeroTalentTest : HeroScreenTest {
    ~HeroTalentTest() override { screen->Close(); }

    // Returns the name of the talent that was drawn; empty: none.
    std::string drawn() { return textOf(screen, "TalentCanvs.NewCanvs.NameLabel"); }
    int requests() const { return server.count(Requests::DrawTalent); }

    HeroTalentRefreshFrame* screen = HeroTalentRefreshFrame::Instance();
    const std::string draw = "TalentCanvs.ReplaceCanvs.RefreshCanvs";  // the button that draws a talent
    Hero* tam = player->GetHeroById(TamsId);
};

TEST_F(HeroTalentTest, a_skin_unlocks_a_second_talent_and_both_can_be_swapped) {
    Hero* fenn = player->GetHeroById(FennsId);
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

TEST_F(HeroTalentTest, a_drawn_talent_replaces_the_old_one_only_if_confirmed) {
    const uint16_t before = tam->GetTalentID();
    screen->Show(TamsId, TalentRefreshTab);
    EXPECT_EQ(drawn(), "");
    tap(screen, draw);  // free
    ASSERT_TRUE(until([&] { return !drawn().empty(); }));
    EXPECT_EQ(tam->GetTalentID(), before);
    EXPECT_FALSE(player->IsHeroRefreshTalentFree());
    const std::string offered = drawn(), keep = "TalentCanvs.ReplaceCanvs.OKCanvs";
    ASSERT_TRUE(until([&] { return !control<D_Image>(screen, keep + ".Img")->IsGray(); }));
    tap(middleOf(control<D_Control>(screen, keep)));  // at once
    ASSERT_EQ(alert(), AlertKeepTalent);
    pressOk();
    ASSERT_TRUE(until([&] { return tam->GetTalentID() != before; }));
    EXPECT_EQ(textOf(screen, "TalentCanvs.CurrentCanvs.NameLabel"), offered);
    EXPECT_EQ(drawn(), "");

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
    const engine::Point ok = middleOf(control<D_Control>(AlertFrame::Instance(), "CanvasMain.SubMitCanvas"));
    seconds(1);  // until the button can be tapped
    // The tea is used although the connection is lost for a moment.
    server.hangUp();
    ASSERT_TRUE(until([] { return g_GameSrvConnetState == LinkLost; }));
    tap(ok);
    EXPECT_EQ(CItemMgr::Instance()->GetItemNumByID(TalentTea), tea - 1);
    EXPECT_TRUE(until([&] { return sample::countOf(server.account(), TalentTea) == tea - 1; }));
    EXPECT_TRUE(until([&] { return !drawn().empty(); }));
}

TEST_F(HeroTalentTest, a_talent_can_be_kept_after_a_hasty_tap_and_a_no) {
    screen->Show(TamsId, TalentRefreshTab);
    tap(screen, "TalentCanvs.ReplaceCanvs.RefreshOptionCanvs");
    RefreshOptionFrame::Instance()->Close();
    screen->SetRefreshOption(TalentForTea);
    tap(screen, draw);  // free
    ASSERT_TRUE(until([&] { return !drawn().empty(); }));
    frame(10);
    tap(middleOf(control<D_Control>(screen, draw)));  // before the talent can be kept
    ASSERT_EQ(alert(), AlertItemUse);
    tap(AlertFrame::Instance(), "CanvasMain.CloseImg");
    const auto* keep = control<D_Control>(screen, "TalentCanvs.ReplaceCanvs.OKCanvs");
    EXPECT_TRUE(until([&] { return keep->IsTouchEnable(); }));
}

TEST_F(HeroTalentTest, recipes_raise_a_talent_after_a_question) {
    const uint16_t before = tam->GetTalentID();
    const auto recipe = uint16_t(talentTables().GetTalentUpgradeInfo(before)->Item);
    sample::Account& me = server.account();
    const int owned = sample::countOf(me, recipe);
    const std::string raise = "TalentCanvs.UpgradeCanvs.UpgradeCanvs";
    const auto isAffordable = [&] { return control<D_Label>(screen, raise + ".NeedNum")->GetColor() != Red; };
    sample::take(me, recipe, owned);
    screen->Show(TamsId, TalentUpgradeTab);
    EXPECT_TRUE(until([&] { return !isAffordable(); }));
    sample::put(me, recipe, owned);
    EXPECT_TRUE(until(isAffordable));

    const std::string next = textOf(screen, "TalentCanvs.NewCanvs.SkillLvl");
    tap(screen, raise);
    ASSERT_EQ(alert(), AlertRaiseTalent);
    pressOk();
    tap(middleOf(control<D_Control>(screen, "TalentCanvs.UpgradeCanvs.ShopCanvs")));
    EXPECT_TRUE(until([&] { return tam->GetTalentID() == before + 1; }));
    tap(ItemShopFrame::Instance(), "CloseImg");
    EXPECT_TRUE(until([this] { return screen->IsShow(); }));
    EXPECT_EQ(textOf(screen, "TalentCanvs.CurrentCanvs.SkillLvl"), next);
}

TEST_F(HeroTalentTest, the_button_works_again_after_a_refused_draw) {
    constexpr double neverFree = 1e15;
    double& freeOnServer = server.account().get<sample::Heroes>().freeTalent;
    // The game still shows a free draw, but the server refuses it.
    const double due = std::exchange(freeOnServer, neverFree);
    screen->Show(TamsId, TalentRefreshTab);
    tap(screen, draw);
    ASSERT_TRUE(until([this] { return requests() == 1; }));
    seconds(1);
    EXPECT_EQ(drawn(), "");
    freeOnServer = due;
    tap(screen, draw);
    EXPECT_TRUE(until([&] { return !drawn().empty(); }));
}

// The answer arrives before the second tap, which must not lock the button without sending a request.
TEST_F(HeroTalentTest, a_double_tap_pays_for_one_talent_and_the_button_keeps_working) {
    screen->Show(TamsId, TalentRefreshTab);
    tap(screen, draw);  // free
    ASSERT_TRUE(until([this] { return !player->IsHeroRefreshTalentFree(); }));
    tap(screen, "TalentCanvs.ReplaceCanvs.RefreshOptionCanvs");
    RefreshOptionFrame::Instance()->Close();
    screen->SetRefreshOption(TalentForCredits);
    constexpr bool dontAskAgain = true;
    screen->Confirmed(PayTalent, dontAskAgain);
    ASSERT_TRUE(until([this] { return requests() == 2; }));

    // Returns how many sparks the draw costs.
    const auto drawWithDoubleTap = [&] {
        constexpr uint16_t noTalent = 0;
        seconds(3);
        screen->Remember(noTalent);  // otherwise a good talent would lead to a question
        const int before = requests(), sparks = player->GetCredit();
        doubleTap(screen, draw);
        seconds(3);
        EXPECT_EQ(requests(), before + 1);
        return sparks - player->GetCredit();
    };
    const int price = drawWithDoubleTap();
    EXPECT_GT(price, 0);
    EXPECT_EQ(drawWithDoubleTap(), price);

    // After a free draw, the second tap would cost sparks.
    server.account().get<sample::Heroes>().freeTalent = 0;
    player->SetHeroRefreshTalentFreeTime(0);
    EXPECT_EQ(drawWithDoubleTap(), 0);
}

TEST_F(HeroTalentTest, a_drawn_talent_survives_a_new_login) {
    constexpr int kind = 2;
    PlayerHub::clear(player->GetUserId());
    PlayerHub::fill(MSG_RESP_ROLEINFO{.pendingTalent = sample::talentOf(kind)});
    screen->Show(TamsId, TalentRefreshTab);
    EXPECT_NE(drawn(), "");
}

}  // namespace
