// Features for which players collect heroes: fates, guardians, the manual with its skins, and relics.
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/HeroFate/Player_HeroFate.h"
#include "Classes/Logic/Heroes/HeroManual.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Net/HallowRecords.h"
#include "Classes/Net/HeroFateRecords.h"
#include "Classes/Net/HeroesRecords.h"
#include "Classes/Net/NetCenter/HeroFateMessages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/HeroCamps/HeroCampFrame.h"
#include "Classes/UI/HeroFate/HeroFateHomeFrame.h"
#include "Classes/UI/HeroFate/HeroFateUpgradeFrame.h"
#include "Classes/UI/HeroFate/HeroFateViewFrame.h"
#include "Classes/UI/HeroHallows/HeroHallowFrame.h"
#include "Classes/UI/HeroManual/HeroManualFrame.h"
#include "Classes/UI/HeroManual/HeroSkinChangeFrame.h"
#include "Classes/UI/HeroTeams/FormationAlertFrame.h"
#include "Classes/UI/Heroes/HeroBindFrame.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/Heroes/HeroHandleFrame.h"
#include "Classes/UI/Heroes/HeroSources.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/render/TintedNode.h"
#include "server/Heroes.h"
#include "tests/support/GameTest.h"

namespace {

constexpr uint32_t FennsId = 2, BurlsId = 3, StrawsId = 7;  // ids of the player's heroes
constexpr uint16_t MartasSkin = 2111, FennsSkin = 2411;
constexpr SingleHeroFateInfo FennRises{.map = 1, .level = 4, .hero = FennRushlight, .value = 5'000};
constexpr uint16_t OpenChest = 3626;  // request
constexpr uint16_t Portrait = 206, Cloth = 207;

struct HeroCollectionsTest : GameTest {
    HeroCollectionsTest() {
        enterMainCity();
        server.requests.clear();
    }
    ~HeroCollectionsTest() override {
        for (BaseFrame* screen : std::initializer_list<BaseFrame*>{
                 HeroFateHomeFrame::Instance(), HeroFateUpgradeFrame::Instance(), HeroCampFrame::Instance(),
                 HeroManualFrame::Instance(), HeroSkinChangeFrame::Instance(), HeroBindFrame::Instance(),
                 HeroHallowFrame::Instance(), HeroFrame::Instance()})
            screen->Close();
    }

    static void have(uint16_t item, uint16_t count) { CItemMgr::Instance()->UpdateOneItem({item, count}); }

    static void fates(std::initializer_list<SingleHeroFateInfo> list) {
        MSG_RESP_HEROFATE_INFO m{.pages = 1, .page = 1};
        for (const SingleHeroFateInfo& fate : list) m.fates[m.fateCount++] = fate;
        receive(m);
    }
    template <class Record>
    std::vector<Record> sent() {
        std::vector<Record> records;
        for (const auto& request : server.requests)
            if (request.id == numberOf<Record>) {
                Record record{};
                std::memcpy(static_cast<void*>(&record), request.bytes.data(),
                            std::min(sizeof record, request.bytes.size()));
                records.push_back(record);
            }
        return records;
    }
};

TEST_F(HeroCollectionsTest, a_valley_lists_heroes_whose_fate_can_begin_first_and_missing_ones_last) {
    constexpr uint8_t valley = 2;
    fates({{.map = valley, .level = 0, .hero = OldBodkin, .value = 5},
           {.map = valley, .level = 1, .hero = Burl, .value = 9},
           {.map = valley, .level = 2, .hero = SomebodyElse, .value = 9}});
    HeroFateHomeFrame* home = HeroFateHomeFrame::Instance();
    home->Show(valley);
    auto* list = control<D_ListBox>(home, "MainCanvas.BottomCanvas.InfoCanvas.HeroListBox");
    std::vector<int> marks;
    for (int i = 0; i < list->Count(); ++i) marks.push_back(list->Data(i)->Find("ItemCanvas")->getTag());
    EXPECT_EQ(marks, (std::vector<int>{OldBodkin, SomebodyElse, Burl, AuntSixpence}));
    tap(home, "MainCanvas.BtnRight");  // the first valley follows the last open one
    tap(home, "MainCanvas.BtnRight");
    EXPECT_EQ(textOf(home, "MainCanvas.LeftTopCanvas.LabelName"), "Lamplight Valley");
}

TEST_F(HeroCollectionsTest, chests_of_a_valley_open_in_their_order_whichever_is_tapped) {
    const uint8_t valley = heroFateTables().GetHeroFateInfo(OldBodkin)->Map;
    // Two families are enough for two of the three chests.
    fates({{.map = valley, .hero = OldBodkin, .value = 5},
           {.map = valley, .level = 1, .hero = Burl, .value = 9}});
    const uint16_t first = heroFateTables().GetHeroFateMapInfo(valley)->chapters[0].GiveItem.id;
    HeroFateHomeFrame* home = HeroFateHomeFrame::Instance();
    home->Show(valley);
    tap(home, "MainCanvas.LeftTopCanvas");
    const int held = CItemMgr::Instance()->GetItemNumByID(first);
    for (const bool full : {true, false}) {
        have(first, full ? uint16_t(itemTables().GetItemDBInfo(first)->StackNum) : uint16_t(held));
        tap(home, "StoryCanvas.BottomCanvas.RewardCanvas2");
        frame(10);
        EXPECT_EQ(server.count(OpenChest), !full);
    }
}

// From a fate the player goes to the hero's books, to the page where the hero learns from other heroes, and
// back.
TEST_F(HeroCollectionsTest, the_way_back_from_a_heros_books_leads_over_the_same_screens) {
    const int map = heroFateTables().GetHeroFateInfo(FennRushlight)->Map;
    HeroFateViewFrame* view = HeroFateViewFrame::Instance();
    HeroHandleFrame* books = HeroHandleFrame::Instance();
    HeroFrame* heroes = HeroFrame::Instance();
    const auto raise = [&] {
        auto* rows = control<D_ListBox>(view, "CanvasMain.AttrListBox");
        tap(rows->Data(1)->Find("ItemCanvas.ImgUpgrade"));
        ASSERT_TRUE(books->IsShow());
        EXPECT_FALSE(view->IsShow());
    };
    for (BaseFrame* parent : {static_cast<HeroFrame*>(nullptr), heroes}) {
        SCOPED_TRACE(parent != nullptr);
        if (parent) heroes->DirectShowHeroInfo(player->GetHeroById(FennsId));
        view->Show(uint8_t(map), FennRushlight, parent);
        EXPECT_EQ(
            control<D_ListBox>(view, "CanvasMain.AttrListBox")
                ->Data(0)
                ->Find<D_Label>("ItemCanvas.TotleLabel")
                ->GetText(),
            "+" + std::to_string(Player_HeroFate::Instance()->GetSingleHeroFateInfo(FennRushlight)->value));
        raise();
        tap(books, "BackImg");
        ASSERT_TRUE(view->IsShow());
        raise();
        tap(books, "CanvasTab_2");
        ASSERT_TRUE(heroes->IsShow());
        parent ? Stage::Instance()->keyBackClicked() : tap(heroes, "SkillBackImg");
        ASSERT_TRUE(view->IsShow());
        EXPECT_FALSE(heroes->IsShow());
        EXPECT_EQ(control<D_Control>(view, "BackImg")->isVisible(), parent != nullptr);
        if (parent) tap(view, "BackImg");
        EXPECT_EQ(heroes->IsShow(), parent != nullptr);
        EXPECT_FALSE(heroes->get("SkillBackImg")->isVisible());
        view->Close();
    }
}

TEST_F(HeroCollectionsTest, the_points_of_a_fate_are_those_of_its_strongest_hero) {
    Player_HeroFate* fates = Player_HeroFate::Instance();
    std::map<uint16_t, int> best;
    for (auto [id, hero] : player->GetHeroList()) {
        int& value = best[hero->GetHeroInfo()->Mark];
        value = std::max(value, fates->CalcHeroFate(hero));
    }
    const auto value = [&] { return int(fates->GetSingleHeroFateInfo(FennRushlight)->value); };
    EXPECT_GT(value(), 0);
    for (auto [mark, points] : best)
        if (const SingleHeroFateInfo* fate = fates->GetSingleHeroFateInfo(mark)) {
            EXPECT_EQ(fate->value, points) << mark;
        }
    for (sample::Hero& hero : server.account().get<sample::Heroes>().crew)
        if (hero.kind == FennRushlight) hero.skillExp = 1'000'000;
    EXPECT_TRUE(until([&] { return value() > best[FennRushlight]; }));
}

TEST_F(HeroCollectionsTest, a_portrait_can_replace_the_hero_that_raising_a_fate_costs) {
    fates({FennRises});
    const uint16_t card = Player_HeroFate::_getHeroCardIDByHeroMark(FennRushlight);
    ASSERT_TRUE(card);
    have(card, 0), have(Portrait, 3);
    HeroFateUpgradeFrame* screen = HeroFateUpgradeFrame::Instance();
    screen->Show(FennRushlight);
    tap(screen, "CanvasMain.BottomCanvs.UpGradeCanvs");
    EXPECT_TRUE(sent<MSG_REQUEST_HEROFATE_UPGRADE>().empty());  // no hero is chosen yet
    tap(screen, "CanvasMain.BottomCanvs.HeroCanvs");
    tap(control<D_ListBox>(screen, "CanvasMain.HeroListCanvs.HeroListBox")->Data(0)->Find("HeroCanvs1"));
    tap(screen, "CanvasMain.BottomCanvs.UpGradeCanvs");
    ASSERT_TRUE(until([&] { return !sent<MSG_REQUEST_HEROFATE_UPGRADE>().empty(); }));
    const auto m = sent<MSG_REQUEST_HEROFATE_UPGRADE>().front();
    EXPECT_EQ(m.hero, FennRushlight);
    EXPECT_EQ(m.upgrade, 1);
    EXPECT_EQ(m.substitutes, 1);
    EXPECT_EQ(m.cards, 0);

    // After a refusal the button works again, even if other records have arrived meanwhile.
    fates({FennRises});
    receive(MSG_RESP_HEROFATE_UPGRADE{.result = MSG_RESP_HEROFATE_UPGRADE::Refused, .hero = FennRushlight});
    seconds(1);  // a pause, since the button ignores quick taps
    EXPECT_TRUE(control<D_Control>(screen, "CanvasMain.BottomCanvs.UpGradeCanvs")->IsTouchEnable());
}

TEST_F(HeroCollectionsTest, quick_taps_raise_a_fate_by_one_level) {
    const auto level = [] { return int(Player_HeroFate::Instance()->GetSingleHeroFateInfo(Burl)->level); };
    HeroFateUpgradeFrame* screen = HeroFateUpgradeFrame::Instance();
    screen->Show(Burl);
    const auto* button = control<D_Control>(screen, "CanvasMain.BottomCanvs.UpGradeCanvs");
    for (int next : {1, 2}) {  // the first level is free, the second costs ribbons
        frame(60);
        tapAhead(button, button);
        EXPECT_EQ(level(), next);
    }
}

TEST_F(HeroCollectionsTest, the_upgrade_button_is_pale_while_it_ignores_taps) {
    HeroFateUpgradeFrame* screen = HeroFateUpgradeFrame::Instance();
    screen->Show(Burl);
    auto* button = control<D_Control>(screen, "CanvasMain.BottomCanvs.UpGradeCanvs");
    const auto isPale = [](engine::Node* node, const auto& again) -> bool {
        if (const auto* picture = dynamic_cast<engine::TintedNode*>(node))
            return picture->getDisplayedOpacity() < 255;
        return std::ranges::any_of(node->children(),
                                   [&](engine::Node* child) { return again(child, again); });
    };
    const auto level = [] { return int(Player_HeroFate::Instance()->GetSingleHeroFateInfo(Burl)->level); };
    for (int next : {1, 2}) {
        SCOPED_TRACE(next);
        ASSERT_FALSE(isPale(button, isPale));
        tap(button);
        ASSERT_TRUE(until([&] { return level() == next; }));
        frame(3);
        EXPECT_TRUE(isPale(button, isPale));
        frame(24);
    }
}

TEST_F(HeroCollectionsTest, the_chosen_hero_is_kept_while_a_question_is_open) {
    fates({FennRises});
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

TEST_F(HeroCollectionsTest, guardians_awaken_together_and_are_upgraded_one_by_one) {
    struct Answer {
        Head<Answer, 4203, 4205> head;
        uint8_t camp, result;
    };
    constexpr uint16_t woke = 4203, raised = 4205;
    receive(Answer{{woke}, 0, 0});
    for (int camp = 1; camp <= 3; ++camp) EXPECT_EQ(player->GetProtectorLvl(camp), 1);
    receive(Answer{{raised}, 2, 0});
    for (auto [id, hero] : player->GetHeroList())
        if (!hero->GetHeroInfo()->UnFight) {
            EXPECT_EQ(hero->GetProtectorLv(), hero->GetHeroInfo()->Race == 2 ? 2 : 1) << id;
        }

    HeroCampFrame* screen = HeroCampFrame::Instance();
    screen->Show();
    screen->_setCurHeroCampId(3);
    tap(screen, "InfoCanvs.LeftCanvs.NextImg");
    EXPECT_EQ(textOf(screen, "InfoCanvs.LeftCanvs.NameCanvs.Name"), "Lampfolk");
}

TEST_F(HeroCollectionsTest, a_double_tap_raises_a_guardian_once) {
    HeroCampFrame* screen = HeroCampFrame::Instance();
    screen->Show();
    screen->_setCurHeroCampId(1);
    doubleTap(screen, "InfoCanvs.LeftCanvs.GoUpgradeBtn");
    ASSERT_TRUE(until([&] { return player->GetProtectorLvl(1) == 1; }));
    EXPECT_EQ(server.count(Requests::WakeGuardians), 1);
    tap(screen, "InfoCanvs.LeftCanvs.GoUpgradeBtn");
    for (int level : {2, 3}) {
        doubleTap(screen, "UpGradeCanvs.BottomCanvs.UpGradeBtn");
        frame(30);
        EXPECT_EQ(player->GetProtectorLvl(1), level);
        EXPECT_EQ(server.count(Requests::UpgradeGuardian), level - 1);
    }
    for (const char* arrow : {"BackImg_1", "BackImg"}) {
        SCOPED_TRACE(arrow);
        EXPECT_TRUE(isShown(screen, arrow));
        Stage::Instance()->keyBackClicked();
        EXPECT_TRUE(isHidden(screen, arrow));
    }
    EXPECT_TRUE(screen->IsShow());
}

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

TEST_F(HeroCollectionsTest, enough_pieces_are_exchanged_for_a_hero) {
    HeroManualFrame* manual = HeroManualFrame::Instance();
    manual->Show(ManualAll, nullptr);
    const int pages = player->GetHeroManualChip(Burl);
    const T_HeroManualInfo* entry = heroCampTables().GetHeroManualInfo(Burl);
    ASSERT_GE(pages, entry->ExchangeNum);
    const int before = CItemMgr::Instance()->GetItemNumByID(entry->Item);
    AlertFrame::Instance()->Show(AlertExchangeHero, {Burl}, manual);
    pressOk();
    EXPECT_TRUE(until([&] { return player->GetHeroManualChip(Burl) == pages - entry->ExchangeNum; }));
    EXPECT_TRUE(until([&] { return CItemMgr::Instance()->GetItemNumByID(entry->Item) == before + 1; }));
}

TEST_F(HeroCollectionsTest, the_manual_opens_again_at_its_last_page) {
    HeroManualFrame* manual = HeroManualFrame::Instance();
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
    receive(MSG_RESP_NEW_HEROSKINUP{{}, FennsSkin, 0, 5});
    HeroManualFrame* manual = HeroManualFrame::Instance();
    manual->ShowHeroSkinByMark(FennRushlight, FennsSkin);
    tap(manual, "HeroSkinCanvs.Canvs_1.GoUpgradeCanvs");
    EXPECT_EQ(textOf(manual, "HeroSkinCanvs.Canvs_2.Item_1.AddValue"), GetTextInfo(Texts::TopLevel));
}

TEST_F(HeroCollectionsTest, the_player_chooses_how_to_pay_for_a_skin_with_two_prices) {
    player->heroSkins.clear();
    have(Cloth, 99);
    HeroManualFrame* manual = HeroManualFrame::Instance();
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
    using Buy = MSG_REQUEST_HEROSKIN_EXCHANGE;
    ASSERT_TRUE(until([&] { return !sent<Buy>().empty(); }));
    EXPECT_EQ(sent<Buy>().front().skin, FennsSkin);
    EXPECT_EQ(sent<Buy>().front().payment, SharedSkinItem);
}

TEST_F(HeroCollectionsTest, after_a_question_the_manual_shows_the_same_page_again) {
    HeroManualFrame* manual = HeroManualFrame::Instance();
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

TEST_F(HeroCollectionsTest, an_answer_about_one_relic_keeps_the_hero_chosen_for_another) {
    const MSG_RESP_HALLOW_INFO two{{}, 2, {1, 9}, {}};
    receive(two);
    HeroHallowFrame* relics = HeroHallowFrame::Instance();
    relics->BaseFrame::Show();
    auto* list = control<D_ListBox>(relics, "MainCanvs.HallowListBox");
    tap(list->Data(0)->Find("ItemCanvs.HitImage"));
    tap(relics, "SiteCanvs.InfoCanvas.NextImg");
    auto* heroes = control<D_ListBox>(relics, "SiteCanvs.ListBoxCanvs.HeroListBox");
    ASSERT_GT(heroes->Count(), 0);
    tap(heroes->Data(0)->Find("HeroCanvs"));
    receive(MSG_RESP_HALLOW_EQUIP{{}, 0, 1, 0, {}, 0});
    server.requests.clear();
    tap(relics, "BackImg");
    ASSERT_TRUE(until([&] { return !sent<MSG_REQUEST_HALLOW_EQUIP>().empty(); }));
    EXPECT_EQ(sent<MSG_REQUEST_HALLOW_EQUIP>().front().count, 1);
}

TEST_F(HeroCollectionsTest, a_relic_can_be_raised_again_when_the_answer_was_lost) {
    receive(MSG_RESP_HALLOW_INFO{{}, 1, {1}, {}});
    HeroHallowFrame* relics = HeroHallowFrame::Instance();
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

TEST_F(HeroCollectionsTest, a_worn_skin_changes_the_heros_picture) {
    const auto marta = std::ranges::find_if(player->GetHeroList(), [](const auto& entry) {
        return entry.second->GetHeroInfo()->Mark == MartaRye;
    });
    ASSERT_NE(marta, player->GetHeroList().end());
    Hero* hero = marta->second;
    const uint16_t plain = hero->GetBaseID();
    HeroManualFrame* manual = HeroManualFrame::Instance();
    manual->ShowHeroSkinByMark(MartaRye, MartasSkin);
    tap(manual, "HeroSkinCanvs.Canvs_1.ExchangeCanvs");
    ASSERT_TRUE(until([&] { return hero->GetBaseID() != plain; }));
    EXPECT_STREQ(hero->GetHeroInfo()->Icon_s, "icon/hero/2111.png");
    EXPECT_EQ(hero->GetHeroInfo()->Mark, MartaRye);
    EXPECT_EQ(heroSkinTables().GetHeroSkinChangeId(hero->GetBaseID()), plain);
    manual->ShowHeroSkinByMark(MartaRye, 0);
    tap(manual, "HeroSkinCanvs.Canvs_1.ExchangeCanvs");
    EXPECT_TRUE(until([&] { return hero->GetBaseID() == plain; }));
}

TEST_F(HeroCollectionsTest, the_vanguard_keeps_its_order_and_heroes_can_get_pets) {
    HeroBindFrame* screen = HeroBindFrame::Instance();
    screen->ShowHero(BurlsId);
    auto* list = control<D_ListBox>(screen, "CanvsHero.CanvsBottom.HeroListBox");
    const auto id = [&](int i) { return list->Data(i)->Find("HeroCanvs")->getTag(); };
    for (int i : {2, 0}) tap(list->Data(i)->Find("HeroCanvs"));
    tap(screen, "CloseImg");
    ASSERT_TRUE(FormationAlertFrame::Instance()->IsShow());
    tap(FormationAlertFrame::Instance(), "CanvasInfo.CanvasMain.SubMitCanvas");
    EXPECT_EQ(UserLocalData::Instance()->heroes(LocalHeroBinding), (HeroIds{id(2), id(0)}));
    seconds(1);
    EXPECT_FALSE(screen->IsShow());

    screen->ShowHero(BurlsId);
    tap(screen, "CanvasTab_2");
    EXPECT_TRUE(isShown(screen, "CanvsPet"));
    tap(control<D_ListBox>(screen, "CanvsPet.PetCanvs.PetListBox")->Data(0)->Find("Canvs_1"));
    ASSERT_TRUE(until([&] { return player->GetHeroById(BurlsId)->companion; }));
}

TEST_F(HeroCollectionsTest, the_first_source_of_a_heros_values_opens_its_screen) {
    HeroFrame* heroes = HeroFrame::Instance();
    heroes->DirectShowHeroInfo(player->GetHeroById(BurlsId));
    tap(heroes, "HeroInfoCanvs.BaseInfoCanvs.SkillChangeCanvs.AttrCanvs");
    tap(heroes, "HeroInfoCanvs.BaseInfoCanvs.AttrCanvs.BaseAtrCanvs.BtnAddMore");
    tap(control<D_ListBox>(heroes, "HeroInfoCanvs.HeroAtrrMoreCanvs.ArrAddDetailListBox")
            ->Data(0)
            ->Find("AtrrCanvs.AtrrListanvs.HeroSkincanvs.GotoCanvs"));
    EXPECT_TRUE(HeroManualFrame::Instance()->IsShow());
}

TEST_F(HeroCollectionsTest, all_sources_of_values_are_closed_to_heroes_who_never_fight) {
    const Hero* straw = player->GetHeroById(StrawsId);
    ASSERT_TRUE(straw->GetHeroInfo()->UnFight);
    int expected = SourcePeak;
    for (const auto& [source, card] : heroSources(*straw)) {
        SCOPED_TRACE(source);
        EXPECT_EQ(source, expected--);
        EXPECT_EQ(card.status, HeroSourceCard::Closed);
        EXPECT_FALSE(card.hint.empty());
        EXPECT_FALSE(card.canRaise);
    }
    EXPECT_EQ(expected, -1);
}

}  // namespace
