// Heirlooms, which awakened heroes wear: how the player gets, upgrades, refines and promotes them, and their
// skills.
#include "Classes/Data/GearTables.h"
#include "Classes/Data/HeroGrowth.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/SoulArms/Player_SoulArms.h"
#include "Classes/Net/NetCenter/SoulArmsMessages.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/SoulArms/SoulArmsInfoFrame.h"
#include "Classes/UI/SoulArms/SoulArmsSkillFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "server/Heroes.h"
#include "server/Purse.h"
#include "tests/support/GameTest.h"

namespace {

// Ids of heirlooms. At first, the player has a promoted Long Wick, and a Mallet that can be promoted.
enum Heirloom : uint16_t { LongWick = 1, Mallet = 2, Ladle = 3, Umbrella = 4 };

struct HeirloomsTest : GameTest {
    HeirloomsTest() { enterMainCity(); }
    ~HeirloomsTest() override {
        skills->Close();
        smithy->Close();
    }

    enum Sleep { Asleep, Awake };
    Hero* firstHero(Sleep sleep) {
        for (auto [id, hero] : player->GetHeroList())
            if (const T_HeroInfo* kind = hero->GetHeroInfo();
                kind && !kind->UnFight && bool(kind->Awake) == (sleep == Awake))
                return hero;
        return nullptr;
    }
    // Replaces all heirlooms of the player by a Ladle, which fits the families of these two heroes and has
    // two refined values.
    void giveLadleTo(const Hero& one, const Hero& other) {
        MSG_RESP_SOULARMS_INFO m{};
        m.userId = player->GetUserId();
        m.count = 1;
        m.arms[0] = {.id = Ladle,
                     .level = 7,
                     .refineCount = 2,
                     .markCount = 2,
                     .refines = {1, 9},
                     .marks = {one.GetHeroInfo()->Mark, other.GetHeroInfo()->Mark}};
        player->soulArms.clear();
        receive(m);
    }
    // Opens the page on which the Long Wick gets new values, and locks the values at these places.
    void lockValues(std::initializer_list<int> places) {
        smithy->ShowSoulArmsUpdateInfo(soulArmsTables().GetSoulArmsBaseInfo(LongWick), SoulArmsTabRefine);
        auto* values = control<D_ListBox>(smithy, "RefiningCanvs.InfoCanvs.RefiningListBox");
        ASSERT_EQ(values->Count(), 6);
        for (int place : places) tap(values->Data(place)->Find("ItemCanvas.ImgLock"));
    }
    // Returns bytes of the first request with this number.
    std::string sentBytes(uint16_t request, size_t from, size_t count) {
        const auto sent = std::ranges::find(server.requests, request, &SampleServer::Request::id);
        return sent == server.requests.end() ? "" : sent->bytes.substr(from, count);
    }

    SoulArmsInfoFrame* smithy = SoulArmsInfoFrame::Instance();
    SoulArmsSkillFrame* skills = SoulArmsSkillFrame::Instance();
};

}  // namespace

// --- Who wears them

TEST_F(HeirloomsTest, only_awakened_heroes_wear_their_heirloom) {
    const Hero *awake = firstHero(Awake), *asleep = firstHero(Asleep);
    ASSERT_TRUE(awake && asleep);
    giveLadleTo(*awake, *asleep);
    ASSERT_TRUE(awake->GetSoulArms());
    EXPECT_FALSE(asleep->GetSoulArms());

    const SoulArmsInfoNode& ladle = *awake->GetSoulArms();
    const SoulArmsLVInfo& level = *soulArmsTables().GetSoulArmsLVInfo(ladle.level);
    int hp = level.Hp, attack = level.Attack;
    for (size_t i = 0; i < ladle.refineCount; ++i) {
        hp += soulArmsTables().GetSoulArmsRefrineAttributeByID(ladle.refines[i])->HP;
        attack += soulArmsTables().GetSoulArmsRefrineAttributeByID(ladle.refines[i])->Attack;
    }
    uint32_t sums[7] = {};
    Player_SoulArms::Instance()->GetSoulArmsAttrAdd(ladle, sums);
    EXPECT_EQ(int(sums[BonusHP]), hp);
    EXPECT_EQ(int(sums[BonusAttack]), attack);
}

TEST_F(HeirloomsTest, a_hero_gets_his_heirloom_as_soon_as_he_is_awakened) {
    const Hero* awake = firstHero(Awake);
    Hero* sleeper = firstHero(Asleep);
    ASSERT_TRUE(awake && sleeper);
    giveLadleTo(*awake, *sleeper);
    constexpr int awakened = 5;  // the family's number plus 5 is its awakened kind
    sleeper->SetBaseID(uint16_t(sleeper->GetHeroInfo()->Mark + awakened));
    player->soulArms.CheckEquipSoulArms(*sleeper);
    ASSERT_TRUE(sleeper->GetSoulArms());
    EXPECT_EQ(sleeper->GetSoulArms(), awake->GetSoulArms());
    // Heroes must not keep pointers to deleted heirlooms.
    player->soulArms.clear();
    EXPECT_FALSE(awake->GetSoulArms() || sleeper->GetSoulArms());
}

TEST_F(HeirloomsTest, a_player_gets_an_heirloom_only_with_its_hero_and_can_upgrade_it) {
    BaseFrame* hall = Screens::get("SoulArmsHallFrame");
    hall->Show();
    const auto firstCell = [=] {
        return control<D_ListBox>(hall, "CanvasMain.SoulArmsListBox")
            ->Data(0)
            ->Find<D_Canvas>("ItemCanvas.CanvasInfo0");
    };
    ASSERT_EQ(firstCell()->getTag(), Umbrella);
    // The servers refuse it while the hero is missing. Then it can be requested again.
    auto& crew = server.account().get<sample::Heroes>().crew;
    const auto heroes = std::exchange(crew, {});
    tap(firstCell()->Find("CanvasConfirm"));
    ASSERT_TRUE(until([&] { return server.count(Requests::WakeHeirloom) == 1; }));
    frame(10);  // until the refusal has arrived
    crew = heroes;
    tapQuickly(firstCell()->Find("CanvasConfirm"), 3);
    ASSERT_TRUE(until([&] { return player->soulArms.GetSoulArm(Umbrella); }));
    frame(10);
    EXPECT_FALSE(Screens::isShown("SoulArmsInfoFrame")) << "the third tap was for what had moved there";
    const SoulArmsInfoNode* umbrella = player->soulArms.GetSoulArm(Umbrella);
    const auto wears = [=](const auto& hero) { return hero.second->GetSoulArms() == umbrella; };
    EXPECT_EQ(std::ranges::count_if(player->GetHeroList(), wears), 1);
    hall->Close();

    smithy->ShowSoulArmsUpdateInfo(soulArmsTables().GetSoulArmsBaseInfo(Umbrella), SoulArmsTabUpgrade);
    const uint32_t stones = player->soulArms.points;
    const int level = umbrella->level;
    const auto* raise = control<D_Control>(smithy, "SoulArmsInfoCanvs.UpgradeCanvs.UpgradeBtnCanvs");
    frame(60);  // a pause, since the button ignores quick taps
    tapAhead(raise, raise);
    EXPECT_EQ(player->soulArms.GetSoulArm(Umbrella)->level, level + 1);
    EXPECT_LT(player->soulArms.points, stones);
}

// --- Refining

TEST_F(HeirloomsTest, refining_keeps_locked_values_and_charges_for_them) {
    lockValues({0, 2, 5});
    const auto before = std::to_array(player->soulArms.GetSoulArm(LongWick)->refines);
    const int price = soulArmsTables().soulArmsRules().CashRefresh + soulArmsTables().GetSoulArmsLockCash(3);
    EXPECT_EQ(textOf(smithy, "RefiningCanvs.InfoCanvs.AdvancedRefBtnCanvs.NumLabel"), std::to_string(price));
    const int64_t sparks = player->GetCredit();
    tap(smithy, "RefiningCanvs.InfoCanvs.AdvancedRefBtnCanvs");
    if (alert()) pressOk();  // asks first if a good value could be lost
    frame(5);
    if (PayAlertFrame::Instance()->IsShow()) payNow();
    ASSERT_TRUE(until([&] { return server.count(Requests::PolishHeirloom) == 1; }));
    // At this byte the request has the number of locked values, and then their places.
    constexpr size_t lockedCount = 11;
    EXPECT_EQ(sentBytes(Requests::PolishHeirloom, lockedCount, 4), std::string("\3\0\2\5", 4));
    ASSERT_TRUE(until([&] { return player->GetCredit() == sparks - price; }));
    const auto after = std::to_array(player->soulArms.GetSoulArm(LongWick)->refines);
    for (size_t i : {0u, 2u, 5u}) EXPECT_EQ(after[i], before[i]);
}

TEST_F(HeirloomsTest, refining_for_thanks_names_both_prices_if_values_are_locked) {
    lockValues({0, 2});
    player->SetMeritWealth(100'000);
    smithy->RequestRefreshAttributeByAlert(RefineForMerit);
    ASSERT_TRUE(PayAlertFrame::Instance()->IsShow());
    const auto& question = control<D_Label>(PayAlertFrame::Instance(), "CanvasMain.TipLabel")->GetText();
    const int thanks = soulArmsTables().soulArmsRules().FeatsRefresh,
              sparks = soulArmsTables().GetSoulArmsLockCash(2);
    for (int price : {thanks, sparks})
        EXPECT_TRUE(question.find(std::to_string(price)) != question.npos) << question;
    tap(PayAlertFrame::Instance(), "CloseImg");
}

TEST_F(HeirloomsTest, an_heirloom_can_be_refined_again_after_a_lost_answer) {
    lockValues({});
    const auto* button = control<D_Control>(smithy, "RefiningCanvs.InfoCanvs.AdvancedRefBtnCanvs");
    smithy->RequestRefreshAttribute(RefineForMerit);
    EXPECT_FALSE(button->IsTouchEnable());
    RequestLock::releaseAll();  // as after a lost connection
    EXPECT_TRUE(button->IsTouchEnable());
}

TEST_F(HeirloomsTest, locks_of_refined_values_are_stored) {
    lockValues({0, 2, 5});
    smithy->Close();
    // Reads the settings again, as after a restart.
    UserLocalData::Instance()->ClearData();
    UserLocalData::Instance()->LoadUserLocalData(LocalSoulArmsLock);
    EXPECT_EQ(UserLocalData::Instance()->GetSoulArmsLock().at(LongWick), (std::vector{0, 2, 5}));
}

// --- Promotion and skills

// The promotion costs two heroes. The player gives the last hero of the list, and a crest in place of the
// other.
TEST_F(HeirloomsTest, promoting_an_heirloom_takes_the_chosen_hero_and_crest) {
    smithy->ShowSoulArmsUpdateInfo(soulArmsTables().GetSoulArmsBaseInfo(Mallet), SoulArmsTabUpgrade);
    tap(smithy, "SoulArmsInfoCanvs.UpgradeCanvs.AdvancedBtnCanvs");
    BaseFrame* promotion = Screens::get("SoulArmsPromotionFrame");
    tap(promotion, "CanvasMain.BottomCanvs.HeroCanvs");
    auto* choices = control<D_ListBox>(promotion, "CanvasMain.HeroListCanvs.HeroListBox");
    D_Control* lastHero = nullptr;
    for (int i = 0; i < 2 * choices->Count(); ++i)
        if (D_Control* cell = choices->Data(i / 2)->Find("HeroCanvs" + std::to_string(i % 2 + 1));
            cell->isVisible())
            lastHero = cell;
    tap(lastHero);
    D_Control* crest = choices->Data(0)->Find("HeroCanvs1");
    tap(crest);
    tap(promotion, "CanvasMain.HeroListCanvs.RtnTermCanvs");
    tap(promotion, "CanvasMain.BottomCanvs.PromotionCanvs");
    const size_t heroes = player->GetHeroList().size();
    pressOk();
    ASSERT_TRUE(until([&] { return player->soulArms.GetSoulArm(Mallet)->advanced; }));
    // From this byte on, the request has the numbers of crests, heroes and keepsakes.
    constexpr size_t replaced = 10;
    EXPECT_EQ(sentBytes(Requests::PromoteHeirloom, replaced, 3), std::string("\1\1\0", 3));
    EXPECT_TRUE(until([&] { return Screens::isShown("SoulArmsPromotionEffectFrame"); }));
    EXPECT_EQ(player->GetHeroList().size(), heroes - 1);
    Screens::close("SoulArmsPromotionEffectFrame", false);
}

TEST_F(HeirloomsTest, after_a_refusal_a_skill_can_be_drawn_again_and_accepted) {
    int32_t& sparks = server.account().get<sample::Purse>()[sample::Sparks];
    const int32_t held = std::exchange(sparks, 0);
    skills->Show();
    skills->DoReqRefreshSkill(SoulArmsSkillFrame::Credits);
    ASSERT_TRUE(until([&] { return player->GetCredit() == 0; }));
    frame(10);  // until the refusal has arrived
    sparks = held;
    player->SetCredit(held);
    skills->DoReqRefreshSkill(SoulArmsSkillFrame::Credits);
    // The second request isn't sent, since the first one isn't answered yet.
    skills->DoReqRefreshSkill(SoulArmsSkillFrame::Credits);
    ASSERT_TRUE(until([&] { return player->soulArms.candidate; }));
    frame(10);
    EXPECT_EQ(server.count(Requests::DrawHeirloomSkill), 2);

    const uint16_t drawn = player->soulArms.candidate;
    tap(skills, "CanvasMain.SkillInfoCanvs.ChangeConfirm");
    pressOk();
    const SoulArmsInfoNode& wick = *player->soulArms.GetSoulArm(LongWick);
    EXPECT_TRUE(until([&] { return wick.skill == drawn && !player->soulArms.candidate; }));
}

TEST_F(HeirloomsTest, polish_that_is_used_in_the_bag_draws_a_skill) {
    FunctionHelp::WantToDo(HelpUseItem, OldPolish, skills);
    pressOk();
    EXPECT_TRUE(until([&] { return player->soulArms.candidate; }));
    EXPECT_TRUE(skills->IsShow());
}

TEST_F(HeirloomsTest, polish_needs_a_promoted_heirloom) {
    MSG_RESP_SOULARMS_INFO m{};
    m.userId = player->GetUserId();
    m.count = 2;
    m.arms[0] = {.id = LongWick, .level = 7};
    m.arms[1] = {.id = Ladle, .level = 20};
    for (uint8_t promoted : {0, 1}) {
        SCOPED_TRACE(int(promoted));
        m.arms[1].advanced = promoted;
        player->soulArms.clear();
        receive(m);
        EXPECT_FALSE(playerItemUse->ConfirmUseFromAlert({OnNothing, OldPolish}));
        EXPECT_EQ(skills->IsShow(), bool(promoted));
    }
}
