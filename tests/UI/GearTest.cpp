// What heroes wear: heirlooms from the smithy, verses and runes from the workshop, and relics.
#include "Classes/Data/GameStates.h"
#include "Classes/Data/GearTables.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/HeroHallows/HeroHallows.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Logic/SoulArms/Player_SoulArms.h"
#include "Classes/Net/HallowRecords.h"
#include "Classes/Net/NetCenter/SoulArmsMessages.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/Runes/ComposeHeroPosyFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/SoulArms/SoulArmsInfoFrame.h"
#include "Classes/UI/SoulArms/SoulArmsSkillFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "server/Heroes.h"
#include "server/Purse.h"
#include "tests/support/GameTest.h"
#include "tests/support/Writing.h"

namespace {

struct GearTest : GameTest {
    GearTest() { enterMainCity(); }
    ~GearTest() override {
        smithy->Close();
        workshop->Close();
        heroes->Close();
    }
    const Hero* hero(bool awakened) {
        for (auto [id, hero] : player->GetHeroList())
            if (const T_HeroInfo* kind = hero->GetHeroInfo();
                kind && !kind->UnFight && bool(kind->Awake) == awakened)
                return hero;
        return nullptr;
    }

    SoulArmsInfoFrame* smithy = SoulArmsInfoFrame::Instance();
    ComposeHeroPosyFrame* workshop = ComposeHeroPosyFrame::Instance();
    HeroFrame* heroes = HeroFrame::Instance();
};

TEST_F(GearTest, only_awakened_heroes_wear_their_heirloom) {
    const Hero *awake = hero(true), *asleep = hero(false);
    ASSERT_TRUE(awake && asleep);
    MSG_RESP_SOULARMS_INFO m{};
    m.userId = player->GetUserId();
    m.count = 1;
    m.arms[0] = {.id = 3,
                 .level = 7,
                 .refineCount = 2,
                 .markCount = 2,
                 .refines = {1, 9},
                 .marks = {awake->GetHeroInfo()->Mark, asleep->GetHeroInfo()->Mark}};
    player->soulArms.clear();
    receive(m);
    ASSERT_TRUE(awake->GetSoulArms());
    EXPECT_FALSE(asleep->GetSoulArms());
    const SoulArmsLVInfo& level = *soulArmsTables().GetSoulArmsLVInfo(7);
    int hp = level.Hp, attack = level.Attack;
    for (uint16_t id : {1, 9}) {
        hp += soulArmsTables().GetSoulArmsRefrineAttributeByID(id)->HP;
        attack += soulArmsTables().GetSoulArmsRefrineAttributeByID(id)->Attack;
    }
    uint32_t sums[7] = {};
    Player_SoulArms::Instance()->GetSoulArmsAttrAdd(*awake->GetSoulArms(), sums);
    EXPECT_EQ(int(sums[0]), hp);
    EXPECT_EQ(int(sums[1]), attack);

    // A hero gets his heirloom as soon as he is awakened.
    Hero* sleeper = player->GetHeroById(uint32_t(asleep->GetID()));
    sleeper->SetBaseID(uint16_t(asleep->GetHeroInfo()->Mark + 5));
    player->soulArms.CheckEquipSoulArms(*sleeper);
    EXPECT_EQ(sleeper->GetSoulArms(), awake->GetSoulArms());
    // Heroes must not keep pointers to deleted heirlooms.
    player->soulArms.clear();
    EXPECT_FALSE(awake->GetSoulArms() || sleeper->GetSoulArms());
}

TEST_F(GearTest, refining_keeps_locked_values_and_charges_for_them) {
    const SoulArmsBaseInfo* kind = soulArmsTables().GetSoulArmsBaseInfo(1);
    ASSERT_TRUE(kind);
    smithy->ShowSoulArmsUpdateInfo(kind, SoulArmsTabRefine);
    auto* values = control<D_ListBox>(smithy, "RefiningCanvs.InfoCanvs.RefiningListBox");
    ASSERT_EQ(values->Count(), 6);
    for (int i : {0, 2, 5}) tap(values->Data(i)->Find("ItemCanvas.ImgLock"));
    const auto before = std::to_array(player->soulArms.GetSoulArm(1)->refines);
    const int price = soulArmsTables().soulArmsRules().CashRefresh + soulArmsTables().GetSoulArmsLockCash(3);
    EXPECT_EQ(textOf(smithy, "RefiningCanvs.InfoCanvs.AdvancedRefBtnCanvs.NumLabel"), std::to_string(price));
    const int64_t sparks = player->GetCredit();
    tap(smithy, "RefiningCanvs.InfoCanvs.AdvancedRefBtnCanvs");
    if (alert()) pressOk();  // asks first if a good value could be lost
    frame(5);
    if (PayAlertFrame::Instance()->IsShow()) payNow();
    ASSERT_TRUE(until([&] { return server.count(Requests::PolishHeirloom) == 1; }));
    const std::string& request =
        std::ranges::find(server.requests, Requests::PolishHeirloom, &SampleServer::Request::id)->bytes;
    EXPECT_EQ(request.substr(11, 4), std::string("\3\0\2\5", 4));
    ASSERT_TRUE(until([&] { return player->GetCredit() == sparks - price; }));
    const auto after = std::to_array(player->soulArms.GetSoulArm(1)->refines);
    for (size_t i : {0u, 2u, 5u}) EXPECT_EQ(after[i], before[i]);
    // If merit pays for the refining, the question names both prices: merit, and sparks for the locked
    // values.
    seconds(4);
    player->SetMeritWealth(100'000);
    tap(values->Data(5)->Find("ItemCanvas.ImgLock"));
    smithy->RequestRefreshAttributeByAlert(RefineForMerit);
    ASSERT_TRUE(PayAlertFrame::Instance()->IsShow());
    const auto& question = control<D_Label>(PayAlertFrame::Instance(), "CanvasMain.TipLabel")->GetText();
    const int thanks = soulArmsTables().soulArmsRules().FeatsRefresh;
    for (int part : {thanks, int(soulArmsTables().GetSoulArmsLockCash(2))})
        EXPECT_TRUE(question.find(std::to_string(part)) != question.npos) << question;
    tap(PayAlertFrame::Instance(), "CloseImg");
    tap(values->Data(5)->Find("ItemCanvas.ImgLock"));
    // If the answer is lost with the connection, the button has to work again.
    smithy->RequestRefreshAttribute(RefineForMerit);
    const auto* button = control<D_Control>(smithy, "RefiningCanvs.InfoCanvs.AdvancedRefBtnCanvs");
    EXPECT_FALSE(button->IsTouchEnable());
    RequestLock::releaseAll();
    EXPECT_TRUE(button->IsTouchEnable());

    smithy->Close();
    // Reads the settings again, as after a restart.
    UserLocalData::Instance()->ClearData();
    UserLocalData::Instance()->LoadUserLocalData(LocalSoulArmsLock);
    EXPECT_EQ(UserLocalData::Instance()->GetSoulArmsLock().at(1), (std::vector{0, 2, 5}));
}

TEST_F(GearTest, lines_and_ink_limit_how_many_verse_lines_can_be_upgraded) {
    constexpr uint16_t line = 3111, better = 3112;
    const int ink = gearTables().GetEquipmentLvlInfo(better)->Essence;
    struct Case {
        int lines, results, inkFor, most;
    };
    for (const Case& c : {Case{30, 0, 7, 7}, {30, 0, 5, 5}, {8, 1, 50, 2}, {3, 0, 50, 0}}) {
        CItemMgr::Instance()->setCount({line, uint16_t(c.lines)});
        CItemMgr::Instance()->setCount({better, uint16_t(c.results)});
        player->SetRedEssence(uint32_t(c.inkFor * ink));
        workshop->Show(nullptr);
        auto* list = control<D_ListBox>(workshop, "MainCanvs.PosyListCanvs.ListBoxPosy");
        for (int i = 0; i < 2 * list->Count(); ++i) {
            D_Control* cell = list->Data(i / 2)->Find("ItemCanvas_" + std::to_string(i % 2 + 1));
            if (cell->isVisible() && cell->getTag() == line) tap(cell);
        }
        tapQuickly(workshop->get("MainCanvs.CanvsTop.ComposeCanvs"), 3);
        ASSERT_EQ(isShown(workshop, "PopCanvs_Upgrade"), c.most > 1) << c.lines;
        if (!c.most) continue;
        tap(workshop, "PopCanvs_Upgrade.CanvasMore.tomaxBtn");
        EXPECT_EQ(textOf(workshop, "PopCanvs_Upgrade.CanvasMore.CountLabel"), std::to_string(c.most));
        tap(workshop, "PopCanvs_Upgrade.CloseImg");
    }
}

TEST_F(GearTest, verses_can_be_melted_or_exchanged_for_runes_and_runes_upgraded) {
    constexpr uint16_t line = 3111, other = 3121, wholeVerse = 3115, rune = 4011;
    CItemMgr* bag = CItemMgr::Instance();
    const auto held = [=](uint16_t id) { return int(bag->GetItemNumByID(id)); };
    const auto choose = [&](const std::string& path, uint16_t item) {
        auto* list = control<D_ListBox>(workshop, path);
        for (int i = 0; i < 2 * list->Count(); ++i)
            if (D_Control* cell = list->Data(i / 2)->Find("ItemCanvas_" + std::to_string(i % 2 + 1));
                cell->getTag() == item)
                return tap(cell);
        ADD_FAILURE() << item << " isn't offered";
    };
    workshop->Show(nullptr);
    // Lines can be melted again after the workshop was closed and opened.
    for (int round = 1; round <= 2; ++round) {
        workshop->Close();
        workshop->Show(nullptr);
        workshop->ChangeTab(ComposeTabMelting);
        const int before = held(line) + held(other);
        choose("MeltingMainCanvs.PosyListCanvs.ListBoxPosy", line);
        choose("MeltingMainCanvs.PosyListCanvs.ListBoxPosy", other);
        tap(workshop, "MeltingMainCanvs.CanvsTop.ComposeCanvs");
        EXPECT_TRUE(until(
            [&] { return held(line) + held(other) < before && server.count(Requests::MeltRunes) == round; }));
        frame(10);  // until the result is shown
    }

    workshop->ChangeTab(ComposeTabExchange);
    const int runes = held(rune);
    choose("MeltingMainCanvs.PosyListCanvs.ListBoxPosy", wholeVerse);
    tap(workshop, "MeltingMainCanvs.CanvsTop_Exchange.ComposeCanvs");
    tap(workshop, "PopCanvs_Exchange.CanvasMain.OkCanvs");
    EXPECT_TRUE(until([&] { return held(rune) == runes + 1; }));
    EXPECT_EQ(held(wholeVerse), 0);

    workshop->ChangeTab(ComposeTabRunes);
    const uint16_t better = rune + 1;
    const int before = held(better);
    choose("RuneUpgradeCanvs.RunesListCanvs.ListBoxRunes", rune);
    tap(workshop, "RuneUpgradeCanvs.CanvsTop.UpgradeBtn");
    if (isShown(workshop, "PopCanvs_Upgrade")) {
        tap(workshop, "PopCanvs_Upgrade.CanvasMore.tomaxBtn");
        tap(workshop, "PopCanvs_Upgrade.OkCanvs");
    }
    EXPECT_TRUE(until([&] { return held(better) > before; }));
    EXPECT_LT(held(rune), runes);
}

TEST_F(GearTest, versecraft_rises_only_with_enough_dew_and_stars) {
    Hero* writer = player->GetHeroById(9);
    writer->SetBaseID(524);  // four stars
    constexpr int level = 22, topOfFourStars = 23;
    const int dew = gearTables().GetInscriptionLvlInfo(topOfFourStars)->Crystal;
    struct Case {
        int level, dew, requests;
    };
    for (const Case& c : {Case{level, dew - 1, 0}, {topOfFourStars, 2 * dew, 0}, {level, dew, 1}}) {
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
    constexpr uint16_t firstLine = 3115, rune = 4011;
    for (auto [id, hero] : player->GetHeroList()) letWrite(server.account(), id, 15);
    ASSERT_TRUE(heroes->ShowHeroPosy());
    const std::string page = "HeroInfoCanvs.HeroPosyCanvs.";
    const auto putOn = [&](uint16_t item) {
        auto* list = control<D_ListBox>(heroes, page + "PosyListCanvs.ListBoxPosy");
        for (int i = 0; i < 3 * list->Count(); ++i)
            if (D_Control* cell = list->Data(i / 3)->Find("ItemCanvas_" + std::to_string(i % 3 + 1));
                cell->getTag() == item) {
                tap(cell);
                return tap(heroes, page + "InfoPopCanvs.InlayCanvs");
            }
        ADD_FAILURE() << item << " isn't offered";
    };
    const auto writer = [&]() -> const Hero* {
        for (auto [id, hero] : player->GetHeroList())
            if (hero->HasPosys()) return hero;
        return nullptr;
    };
    ASSERT_FALSE(writer());
    tap(heroes, page + "CanvsTop.TabCanvs.Tab_1");
    tap(heroes, page + "CanvsPosyItems.ItemCanvs_1");
    putOn(firstLine);
    ASSERT_TRUE(until([&] { return writer() && !std::ranges::count(writer()->GetPosys(), 0); }));
    const Hero* hero = writer();
    EXPECT_EQ(std::vector(hero->GetPosys().begin(), hero->GetPosys().end()),
              (std::vector<uint16_t>{3115, 3125, 3135, 3145}));
    EXPECT_EQ(CItemMgr::Instance()->GetItemNumByID(firstLine), 0);

    tap(heroes, page + "CanvsTop.TabCanvs.Tab_2");
    tap(heroes, page + "RunesItem");
    putOn(rune);
    ASSERT_TRUE(until([&] { return hero->HasPosys() == RuneWritten; }));
    EXPECT_EQ(hero->GetPosyIdByIndex(0), rune);
    EXPECT_TRUE(until([&] { return CItemMgr::Instance()->GetItemNumByID(firstLine) == 1; }));

    // Takes the rune off again.
    tap(heroes, page + "RunesItem");
    tap(heroes, page + "CanvasItemMenu_Runes.CanvasUnInlay");
    EXPECT_TRUE(until([&] { return !hero->HasPosys(); }));
}

TEST_F(GearTest, a_player_gets_an_heirloom_only_with_its_hero_and_can_upgrade_it) {
    constexpr uint16_t umbrella = 4;
    BaseFrame* hall = Screens::get("SoulArmsHallFrame");
    hall->Show();
    D_Canvas* first = control<D_ListBox>(hall, "CanvasMain.SoulArmsListBox")
                          ->Data(0)
                          ->Find<D_Canvas>("ItemCanvas.CanvasInfo0");
    ASSERT_EQ(first->getTag(), umbrella);
    // The servers refuse it while the hero is missing. Then it can be requested again.
    auto& crew = server.account().get<sample::Heroes>().crew;
    const auto awake = std::exchange(crew, {});
    tap(first->Find("CanvasConfirm"));
    ASSERT_TRUE(until([&] { return server.count(Requests::WakeHeirloom) == 1; }));
    frame(10);
    crew = awake;
    tapQuickly(control<D_ListBox>(hall, "CanvasMain.SoulArmsListBox")
                   ->Data(0)
                   ->Find("ItemCanvas.CanvasInfo0.CanvasConfirm"),
               3);
    ASSERT_TRUE(until([&] { return player->soulArms.GetSoulArm(umbrella); }));
    frame(10);
    EXPECT_FALSE(Screens::isShown("SoulArmsInfoFrame")) << "the third tap was for what had moved there";
    const SoulArmsInfoNode* arms = player->soulArms.GetSoulArm(umbrella);
    const auto wears = [=](const auto& hero) { return hero.second->GetSoulArms() == arms; };
    EXPECT_EQ(std::ranges::count_if(player->GetHeroList(), wears), 1);
    hall->Close();

    smithy->ShowSoulArmsUpdateInfo(soulArmsTables().GetSoulArmsBaseInfo(umbrella), SoulArmsTabUpgrade);
    const uint32_t stones = player->soulArms.points;
    const int level = arms->level;
    const auto* raise = control<D_Control>(smithy, "SoulArmsInfoCanvs.UpgradeCanvs.UpgradeBtnCanvs");
    frame(60);
    tapAhead(raise, raise);
    EXPECT_EQ(player->soulArms.GetSoulArm(umbrella)->level, level + 1);
    EXPECT_LT(player->soulArms.points, stones);
}

TEST_F(GearTest, after_a_refusal_a_skill_can_be_drawn_again_and_accepted) {
    constexpr uint16_t spyglass = 1;
    auto* skills = SoulArmsSkillFrame::Instance();
    const SoulArmsInfoNode& own = *player->soulArms.GetSoulArm(spyglass);
    int32_t& sparks = server.account().get<sample::Purse>()[sample::Sparks];
    const int32_t held = std::exchange(sparks, 0);
    skills->Show();
    for (int draw = 0; draw < 3; ++draw) {
        skills->DoReqRefreshSkill(SoulArmsSkillFrame::Credits);
        if (draw) continue;  // the third call comes before an answer, and isn't sent
        ASSERT_TRUE(until([&] { return player->GetCredit() == 0; }));
        frame(10);
        sparks = held;
        player->SetCredit(held);
    }
    ASSERT_TRUE(until([&] { return player->soulArms.candidate; }));
    frame(10);
    EXPECT_EQ(server.count(Requests::DrawHeirloomSkill), 2);

    const uint16_t drawn = player->soulArms.candidate;
    tap(skills, "CanvasMain.SkillInfoCanvs.ChangeConfirm");
    pressOk();
    ASSERT_TRUE(until([&] { return own.skill == drawn && !player->soulArms.candidate; }));
    skills->Close();

    // Polish that is used in the bag also draws a skill.
    FunctionHelp::WantToDo(HelpUseItem, OldPolish, skills);
    pressOk();
    EXPECT_TRUE(until([&] { return player->soulArms.candidate; }));
    EXPECT_TRUE(skills->IsShow());
    skills->Close();
}

// The promotion costs two heroes. The player gives the last hero of the list, and a crest in place of the
// other.
TEST_F(GearTest, promoting_an_heirloom_takes_the_chosen_hero_and_crest) {
    constexpr uint16_t mallet = 2;
    smithy->ShowSoulArmsUpdateInfo(soulArmsTables().GetSoulArmsBaseInfo(mallet), SoulArmsTabUpgrade);
    tap(smithy, "SoulArmsInfoCanvs.UpgradeCanvs.AdvancedBtnCanvs");
    BaseFrame* promotion = Screens::get("SoulArmsPromotionFrame");
    tap(promotion, "CanvasMain.BottomCanvs.HeroCanvs");
    auto* choices = control<D_ListBox>(promotion, "CanvasMain.HeroListCanvs.HeroListBox");
    D_Control* last = nullptr;
    for (int i = 0; i < 2 * choices->Count(); ++i)
        if (D_Control* cell = choices->Data(i / 2)->Find("HeroCanvs" + std::to_string(i % 2 + 1));
            cell->isVisible())
            last = cell;
    tap(last);
    tap(choices->Data(0)->Find("HeroCanvs1"));
    tap(promotion, "CanvasMain.HeroListCanvs.RtnTermCanvs");
    tap(promotion, "CanvasMain.BottomCanvs.PromotionCanvs");
    const size_t heroes = player->GetHeroList().size();
    pressOk();
    ASSERT_TRUE(until([&] { return player->soulArms.GetSoulArm(mallet)->advanced; }));
    const auto request =
        std::ranges::find(server.requests, Requests::PromoteHeirloom, &SampleServer::Request::id);
    EXPECT_EQ(request->bytes.substr(10, 3), std::string("\1\1\0", 3));  // crests, heroes, keepsakes
    EXPECT_TRUE(until([&] { return Screens::isShown("SoulArmsPromotionEffectFrame"); }));
    EXPECT_EQ(player->GetHeroList().size(), heroes - 1);
    Screens::close("SoulArmsPromotionEffectFrame", false);
}

TEST_F(GearTest, polish_needs_a_promoted_heirloom) {
    MSG_RESP_SOULARMS_INFO m{};
    m.userId = player->GetUserId();
    m.count = 2;
    m.arms[0] = {.id = 1, .level = 7};
    m.arms[1] = {.id = 3, .level = 20};
    for (uint8_t finished : {0, 1}) {
        SCOPED_TRACE(int(finished));
        m.arms[1].advanced = finished;
        player->soulArms.clear();
        receive(m);
        EXPECT_FALSE(playerItemUse->ConfirmUseFromAlert({-1, OldPolish}));
        EXPECT_EQ(Screens::isShown("SoulArmsSkillFrame"), bool(finished));
    }
    Screens::close("SoulArmsSkillFrame", false);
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
    // A change of a relic that is at its highest level is ignored, and other relics stay.
    const uint8_t raised = player->GetHallow()[0];
    const T_Hallow* relic = heroBonusTables().GetHallowInfoByEqpt(raised);
    const std::vector<uint8_t> owned{relic->equipment.rbegin()->first, raised};
    player->SetHallow(owned.size(), owned.data());
    receive(MSG_RESP_HALLOW_CHANGE{{2905}, 0, owned[0]});
    EXPECT_EQ(HeroHallows::owned(), owned);
    player->SetHallow(1, &raised);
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

}  // namespace
