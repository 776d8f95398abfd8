// The Fair Tent: exchanges have a limit, and a refused exchange returns the items.
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Festivals/PlayerFestival.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/HillSigns.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Festivals/FestExchangePopFrame.h"
#include "Classes/UI/Festivals/FestivalFrame.h"
#include "Classes/UI/Festivals/FestivalHeroSelectFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "server/Bag.h"
#include "tests/support/GameTest.h"

namespace {

constexpr uint16_t Token = 80;
constexpr int Apples = 1;           // id of a festival on the sample servers
constexpr uint8_t OwnFestival = 7;  // the festival that `festival` makes, and its only exchange
constexpr uint16_t OwnExchange = 70;

using Festival = MSG_RESP_FESTIVAL_INFO;

struct FestivalTest : GameTest {
    FestivalTest() {
        enterMainCity();
        EXPECT_TRUE(until([] { return playerFestivals->IsOpen(); }));
        CItemMgr::Instance()->UpdateOneItem({Token, 20}, true);
    }
    ~FestivalTest() override {
        for (const char* name :
             {"AlertFrame", "FestExchangePopFrame", "FestivalHeroSelectFrame", "FestivalFrame"})
            Screens::close(name, false);
    }
    static bool tentStands() {
        const INode* tent = SceneManager::GetInstance()->GetSelfScene()->GetMapLayer()->GetMapNode(FairTent);
        return tent && !tent->hidden;
    }
    D_Canvas* row(bool heroes, int index) {
        auto* list = control<D_ListBox>(screen, heroes ? "CanvsMain_2.ListBox" : "CanvsMain_1.ListBox");
        return list->Data(index)->Find<D_Canvas>("ItemCanvas");
    }
    static int tokens() { return CItemMgr::Instance()->GetItemNumByID(Token); }

    FestivalFrame* screen = FestivalFrame::Instance();
};

// Returns the only festival of a list, with a single exchange.
Festival festival(uint32_t seconds, uint8_t state = Festival::Open) {
    Festival m{{}};
    m.seconds = seconds;
    m.id = OwnFestival;
    m.state = state;
    m.exchangeCount = m.takenCount = m.ofAll = m.number = 1;
    m.exchanges[0] = {.costs = {{RewardItem, Token, 2}},
                      .rewards = {{RewardItem, Hourglass5, 1}},
                      .limit = 5,
                      .id = OwnExchange};
    m.taken[0] = {.exchange = OwnExchange, .times = 3};
    return m;
}

}  // namespace

TEST_F(FestivalTest, the_tent_is_shown_only_during_a_festival) {
    constexpr uint8_t over = 1;
    EXPECT_TRUE(tentStands());
    receive(festival(100, over));
    EXPECT_FALSE(playerFestivals->IsOpen());
    EXPECT_FALSE(tentStands());
    receive(festival(2));
    EXPECT_TRUE(tentStands());
    screen->Show();
    ASSERT_TRUE(screen->IsShow());
    const int asked = server.count(Requests::AskForFestivals);
    playerFestivals->Update(2);
    EXPECT_FALSE(screen->IsShow());
    frame(10);
    EXPECT_EQ(server.count(Requests::AskForFestivals), asked + 1);
}

TEST_F(FestivalTest, exchanges_have_a_limit_and_a_refused_one_returns_the_items) {
    const auto swap = [](int times) {
        return playerFestivals->MyRequestFestivalExchange(OwnFestival, OwnExchange, times);
    };
    receive(festival(1'000));
    EXPECT_FALSE(swap(3));
    EXPECT_EQ(tokens(), 20);
    EXPECT_TRUE(swap(2));
    EXPECT_FALSE(swap(2)) << "before the answer";
    EXPECT_EQ(tokens(), 16);
    MSG_RESP_FESTIVAL_EXCHANGE refusal{{}, MSG_RESP_FESTIVAL_EXCHANGE::Failed, OwnFestival};
    receive(refusal);
    EXPECT_EQ(tokens(), 20);

    // If the servers have sent a new number of tokens meanwhile, a refusal doesn't change it.
    EXPECT_TRUE(swap(1));
    CItemMgr::Instance()->UpdateOneItem({Token, 11}, true);
    receive(refusal);
    EXPECT_EQ(tokens(), 11);
}

TEST_F(FestivalTest, exchanged_items_arrive_in_the_bag) {
    screen->Show();
    ASSERT_EQ(screen->festival(), Apples);
    const int hourglasses = CItemMgr::Instance()->GetItemNumByID(Hourglass60);
    sample::put(server.account(), Token, 20);
    ASSERT_TRUE(until([&] { return tokens() >= 20; }));
    tap(row(false, 1)->Find("ExchangeBtn"));
    auto* chooser = FestExchangePopFrame::Instance();
    ASSERT_TRUE(chooser->IsShow());
    tap(chooser, "PopFrame.CanvasMain.plusBtn");
    tap(chooser, "PopFrame.CanvasMain.ComfirmBtn");
    EXPECT_FALSE(chooser->IsShow());
    EXPECT_TRUE(until([&] { return CItemMgr::Instance()->GetItemNumByID(Hourglass60) == hourglasses + 2; }));
    EXPECT_TRUE(until([] { return playerFestivals->GetFestivalExchangeNum(Apples, 2) == 2; }));
}

TEST_F(FestivalTest, giving_away_a_strong_hero_needs_a_confirmation_with_his_name) {
    Festival guests = festival(1'000);
    guests.kind = Festival::SwapsHeroes;
    guests.exchanges[0] = {.heroes = {{.kind = OldBodkin, .level = 1, .skillLevel = 1}},
                           .rewards = {{RewardItem, SurpriseParcel, 2}},
                           .limit = 5,
                           .id = OwnExchange};
    receive(guests);
    screen->Show();
    auto* chooser = FestivalHeroSelectFrame::Instance();
    for (const auto& [level, named] : {std::pair(1u, ""), {200u, "Old Bodkin"}}) {
        SCOPED_TRACE(level);
        tap(row(true, 0)->Find("ItemCanvas1.HeroCanvs"));
        D_Control* hero = control<D_ListBox>(chooser, "PopFrame.HeroListBox")->Data(0)->Find("ItemCanvas");
        GetMainPlayer()->GetHeroById(hero->getTag())->SetLvl(level);
        if (level == 1) tap(hero);  // the second time the hero is still selected
        tap(chooser, "PopFrame.SubMitCanvas");
        tap(row(true, 0)->Find("ExchangeBtn"));
        ASSERT_TRUE(Screens::isShown("AlertFrame"));
        EXPECT_EQ(textOf(AlertFrame::Instance(), "CanvasMain.LimitLabel"), named);
        Screens::close("AlertFrame", false);
    }
}

TEST_F(FestivalTest, the_guide_for_a_new_festival_starts_once) {
    StepManager* steps = StepManager::Instance();
    UserLocalData::Instance()->SetFestivalVersion(0);
    EXPECT_TRUE(playerFestivals->CheckFestivalGuide());
    EXPECT_TRUE(steps->IsRunning(Guide::Festival));
    steps->Pause();
    EXPECT_FALSE(playerFestivals->CheckFestivalGuide());
    steps->FinishGuide(Guide::Festival);
}
