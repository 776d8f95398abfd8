// Collections of heroes: their guardians, the manual with its skins, and relics.
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Heroes/HeroManual.h"
#include "Classes/Net/HallowRecords.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/HeroCamps/HeroCampFrame.h"
#include "Classes/UI/HeroHallows/HeroHallowFrame.h"
#include "Classes/UI/HeroManual/HeroManualFrame.h"
#include "Classes/UI/HeroManual/HeroSkinChangeFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "tests/support/GameTest.h"

namespace {

constexpr uint16_t MartasSkin = 2111, FennsSkin = 2411;
enum Race : uint8_t { Lampfolk = 1, Mossfolk = 2, Windfolk = 3 };

struct HeroCollectionsTest : GameTest {
    HeroCollectionsTest() { enterMainCity(); }
    ~HeroCollectionsTest() override {
        for (BaseFrame* screen :
             std::initializer_list<BaseFrame*>{guardians, manual, relics, HeroSkinChangeFrame::Instance()})
            screen->Close();
    }

    HeroCampFrame* guardians = HeroCampFrame::Instance();
    HeroManualFrame* manual = HeroManualFrame::Instance();
    HeroHallowFrame* relics = HeroHallowFrame::Instance();
};

// --- Guardians

TEST_F(HeroCollectionsTest, guardians_awaken_together_and_are_upgraded_one_by_one) {
    using Answer = MSG_RESP_PROTECTOR_UPGRADE;
    // The offsets that real servers use.
    static_assert(offsetof(Answer, race) == 4 && offsetof(Answer, result) == 5);
    constexpr uint16_t woke = 4203, raised = 4205;
    receive(Answer{.head = {woke}});
    for (Race race : {Lampfolk, Mossfolk, Windfolk}) EXPECT_EQ(player->GetProtectorLvl(race), 1);
    receive(Answer{.head = {raised}, .race = Mossfolk});
    for (auto [id, hero] : player->GetHeroList())
        if (hero->fights()) {
            EXPECT_EQ(hero->GetProtectorLv(), hero->GetHeroInfo()->Race == Mossfolk ? 2 : 1) << id;
        }

    guardians->Show();
    guardians->_setCurHeroCampId(Windfolk);
    tap(guardians, "InfoCanvs.LeftCanvs.NextImg");  // after the last guardian follows the first one
    EXPECT_EQ(textOf(guardians, "InfoCanvs.LeftCanvs.NameCanvs.Name"), "Lampfolk");
}

TEST_F(HeroCollectionsTest, a_double_tap_raises_a_guardian_once) {
    guardians->Show();
    guardians->_setCurHeroCampId(Lampfolk);
    doubleTap(guardians, "InfoCanvs.LeftCanvs.GoUpgradeBtn");
    ASSERT_TRUE(until([this] { return player->GetProtectorLvl(Lampfolk) == 1; }));
    EXPECT_EQ(server.count(Requests::WakeGuardians), 1);
    tap(guardians, "InfoCanvs.LeftCanvs.GoUpgradeBtn");
    for (int level : {2, 3}) {
        doubleTap(guardians, "UpGradeCanvs.BottomCanvs.UpGradeBtn");
        frame(30);
        EXPECT_EQ(player->GetProtectorLvl(Lampfolk), level);
        EXPECT_EQ(server.count(Requests::UpgradeGuardian), level - 1);
    }
    for (const char* arrow : {"BackImg_1", "BackImg"}) {
        SCOPED_TRACE(arrow);
        EXPECT_TRUE(isShown(guardians, arrow));
        Stage::Instance()->keyBackClicked();
        EXPECT_TRUE(isHidden(guardians, arrow));
    }
    EXPECT_TRUE(guardians->IsShow());
}

// --- The manual and its skins

TEST_F(HeroCollectionsTest, the_manual_lists_obtainable_heroes_first) {
    player->SetHeroManualChip(OldBodkin, 60);
    for (uint16_t other : {MartaRye, FennRushlight, Burl, AuntSixpence, WispCaraway})
        player->SetHeroManualChip(other, 1);
    const auto heroes = heroManual();
    ASSERT_FALSE(heroes.empty());
    EXPECT_EQ(heroes[0].hero->Id, OldBodkin);  // only he has enough pieces; otherwise higher ids come first
    EXPECT_TRUE(canExchangeAnyHero());
    for (const UI_HeroManualInfo& purple : heroManual(QualityPurple))
        EXPECT_EQ(purple.hero->Quality, QualityPurple);
}

TEST_F(HeroCollectionsTest, enough_pieces_are_exchanged_for_a_heros_keepsake) {
    manual->Show(ManualAll, nullptr);
    const int pieces = player->GetHeroManualChip(Burl);
    const T_HeroManualInfo* entry = heroCampTables().GetHeroManualInfo(Burl);
    ASSERT_GE(pieces, entry->ExchangeNum);
    const auto keepsakes = [=] { return CItemMgr::Instance()->GetItemNumByID(entry->Item); };
    const int before = keepsakes();
    AlertFrame::Instance()->Show(AlertExchangeHero, {Burl}, manual);
    pressOk();
    EXPECT_TRUE(until([&] { return player->GetHeroManualChip(Burl) == pieces - entry->ExchangeNum; }));
    EXPECT_TRUE(until([&] { return keepsakes() == before + 1; }));
}

TEST_F(HeroCollectionsTest, the_manual_opens_again_on_the_page_that_was_left) {
    const std::pair<E_HeroManualFrameSubTab_Main, const char*> pages[] = {
        {ManualAll, "HeroMainCanvs.HeroManualListBox"},
        {ManualTalents, "TalentInfoCanvs"},
        {ManualSkins, "HeroMainCanvs.HeroSkinListBox"},
        {ManualHouseSkins, "HouseSkinCanvs"}};
    for (const auto& [tab, page] : pages) {
        manual->Show(tab, nullptr);
        manual->Close();
        manual->ShowFrame();
        EXPECT_TRUE(isShown(manual, page)) << page;
        manual->Close();
    }
}

TEST_F(HeroCollectionsTest, a_skin_at_its_highest_level_is_labelled) {
    receive(MSG_RESP_NEW_HEROSKINUP{.skin = FennsSkin, .level = 5});
    manual->ShowHeroSkinByMark(FennRushlight, FennsSkin);
    tap(manual, "HeroSkinCanvs.Canvs_1.GoUpgradeCanvs");
    EXPECT_EQ(textOf(manual, "HeroSkinCanvs.Canvs_2.Item_1.AddValue"), GetTextInfo(Texts::TopLevel));
}

TEST_F(HeroCollectionsTest, the_player_chooses_how_to_pay_for_a_skin_with_two_prices) {
    player->heroSkins.clear();
    // All skins are paid with this item.
    CItemMgr::Instance()->UpdateOneItem({.id = BoltOfCloth, .count = 99});
    manual->ShowHeroSkinByMark(FennRushlight, FennsSkin);
    tap(manual, "HeroSkinCanvs.Canvs_1.ExchangeCanvs");
    HeroSkinChangeFrame* choice = HeroSkinChangeFrame::Instance();
    ASSERT_TRUE(choice->IsShow());
    EXPECT_FALSE(manual->IsShow());
    tap(choice, "OKCanvs");  // no price is chosen
    EXPECT_TRUE(choice->IsShow());
    tap(choice, "CheckCanvs2");
    tap(choice, "OKCanvs");
    EXPECT_TRUE(manual->IsShow());
    ASSERT_TRUE(until([this] { return server.count(Requests::BuyHeroSkin) == 1; }));
    const auto request = server.last<MSG_REQUEST_HEROSKIN_EXCHANGE>();
    EXPECT_EQ(request.skin, FennsSkin);
    EXPECT_EQ(request.payment, SharedSkinItem);
}

TEST_F(HeroCollectionsTest, a_worn_skin_changes_the_heros_picture) {
    constexpr uint32_t martasId = 1;
    const Hero* marta = player->GetHeroById(martasId);
    const uint16_t plain = marta->GetBaseID();
    manual->ShowHeroSkinByMark(MartaRye, MartasSkin);
    tap(manual, "HeroSkinCanvs.Canvs_1.ExchangeCanvs");
    ASSERT_TRUE(until([&] { return marta->GetBaseID() != plain; }));
    EXPECT_STREQ(marta->GetHeroInfo()->Icon_s, "icon/hero/2111.png");
    EXPECT_EQ(marta->GetHeroInfo()->Mark, MartaRye);
    EXPECT_EQ(heroSkinTables().GetHeroSkinChangeId(marta->GetBaseID()), plain);
    manual->ShowHeroSkinByMark(MartaRye, HeroSkinPage::OwnLook);
    tap(manual, "HeroSkinCanvs.Canvs_1.ExchangeCanvs");
    EXPECT_TRUE(until([&] { return marta->GetBaseID() == plain; }));
}

TEST_F(HeroCollectionsTest, after_a_question_the_manual_shows_the_same_page_again) {
    manual->Show(ManualHouseSkins, nullptr);
    auto* houses = control<D_ListBox>(manual, "HouseSkinCanvs.BuildSkinListBox");
    ASSERT_GT(houses->Count(), 0);
    tap(houses->Data(0)->Find("ItemCanvas.BottomCanvs.ExchangeCanvs"));
    ASSERT_TRUE(alert());
    EXPECT_FALSE(manual->IsShow());
    tap(AlertFrame::Instance(), "CanvasMain.CloseImg");
    ASSERT_TRUE(until([&] { return manual->IsShow(); }));
    EXPECT_TRUE(houses->IsVisibleEx());
}

// --- Relics

TEST_F(HeroCollectionsTest, an_answer_about_one_relic_keeps_the_hero_chosen_for_another) {
    receive(MSG_RESP_HALLOW_INFO{.count = 2, .equipment = {1, 9}});
    relics->BaseFrame::Show();
    auto* list = control<D_ListBox>(relics, "MainCanvs.HallowListBox");
    tap(list->Data(0)->Find("ItemCanvs.HitImage"));
    tap(relics, "SiteCanvs.InfoCanvas.NextImg");
    auto* heroes = control<D_ListBox>(relics, "SiteCanvs.ListBoxCanvs.HeroListBox");
    ASSERT_GT(heroes->Count(), 0);
    tap(heroes->Data(0)->Find("HeroCanvs"));
    receive(MSG_RESP_HALLOW_EQUIP{.result = MSG_RESP_HALLOW_EQUIP::Equipped, .equipment = 1});
    server.requests.clear();
    tap(relics, "BackImg");
    ASSERT_TRUE(until([this] { return server.count(Requests::LendRelic) == 1; }));
    EXPECT_EQ(server.last<MSG_REQUEST_HALLOW_EQUIP>().count, 1);  // how many heroes wear it
}

TEST_F(HeroCollectionsTest, a_relic_can_be_raised_again_when_the_answer_was_lost) {
    receive(MSG_RESP_HALLOW_INFO{.count = 1, .equipment = {1}});
    relics->BaseFrame::Show();
    tap(control<D_ListBox>(relics, "MainCanvs.HallowListBox")->Data(0)->Find("ItemCanvs.HitImage"));
    tap(relics, "CanvasTab_2");
    auto* button = control<D_Control>(relics, "UpgradeCanvs.SubMitCanvas");
    ASSERT_TRUE(button->IsTouchEnable());
    tap(button);
    EXPECT_FALSE(button->IsTouchEnable());
    RequestLock::releaseAll();  // the connection was resumed
    EXPECT_TRUE(button->IsTouchEnable());
}

}  // namespace
