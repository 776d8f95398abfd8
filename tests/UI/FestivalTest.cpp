// The Fair Tent: when it is shown, its swaps of items and heroes, and its guide.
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

using Festival = MSG_RESP_FESTIVAL_INFO;

// Ids of the festival that `festival` returns, and of its only exchange.
constexpr uint8_t OwnFestival = 7;
constexpr uint16_t OwnExchange = 70;

int countOf(uint16_t item) { return CItemMgr::Instance()->GetItemNumByID(item); }
// Sets the number of tokens, as if the servers had sent it.
void setTokens(uint16_t count) { CItemMgr::Instance()->UpdateOneItem({FairToken, count}); }

struct FestivalTest : GameTest {
    FestivalTest() {
        enterMainCity();
        EXPECT_TRUE(until([] { return playerFestivals->IsOpen(); }));
        setTokens(20);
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
    // Returns a row of the page for swaps of items, or of heroes.
    D_Canvas* itemSwap(int row) { return rowOf("CanvsMain_1.ListBox", row); }
    D_Canvas* heroSwap(int row) { return rowOf("CanvsMain_2.ListBox", row); }
    D_Canvas* rowOf(const char* list, int row) {
        return control<D_ListBox>(screen, list)->Data(row)->Find<D_Canvas>("ItemCanvas");
    }

    FestivalFrame* screen = FestivalFrame::Instance();
};

// Returns a festival with a single exchange. The player can still make its exchange twice, for two tokens
// each.
Festival festival(uint32_t seconds, uint8_t state = Festival::Open) {
    Festival m{{}};
    m.seconds = seconds;
    m.id = OwnFestival;
    m.state = state;
    m.exchangeCount = m.takenCount = m.ofAll = m.number = 1;
    m.exchanges[0] = {.costs = {{RewardItem, FairToken, 2}},
                      .rewards = {{RewardItem, Hourglass5, 1}},
                      .limit = 5,
                      .id = OwnExchange};
    m.taken[0] = {.exchange = OwnExchange, .times = 3};
    return m;
}

bool requestSwaps(int count) {
    return playerFestivals->MyRequestFestivalExchange(OwnFestival, OwnExchange, count);
}
MSG_RESP_FESTIVAL_EXCHANGE refusal() {
    return {.result = MSG_RESP_FESTIVAL_EXCHANGE::Failed, .festival = OwnFestival};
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

    // When the festival ends, the open screen closes, and the game requests a new list.
    screen->Show();
    ASSERT_TRUE(screen->IsShow());
    const int asked = server.count(Requests::AskForFestivals);
    playerFestivals->Update(2);
    EXPECT_FALSE(screen->IsShow());
    frame(10);
    EXPECT_EQ(server.count(Requests::AskForFestivals), asked + 1);
}

TEST_F(FestivalTest, swaps_have_a_limit) {
    receive(festival(1'000));
    EXPECT_FALSE(requestSwaps(3));
    EXPECT_EQ(countOf(FairToken), 20);
    EXPECT_TRUE(requestSwaps(2));
    EXPECT_FALSE(requestSwaps(2)) << "before the answer";
    EXPECT_EQ(countOf(FairToken), 16);
}

TEST_F(FestivalTest, a_refused_swap_returns_the_items) {
    receive(festival(1'000));
    EXPECT_TRUE(requestSwaps(2));
    EXPECT_EQ(countOf(FairToken), 16);
    receive(refusal());
    EXPECT_EQ(countOf(FairToken), 20);

    // If the servers have sent a new number of tokens meanwhile, a refusal doesn't change it.
    EXPECT_TRUE(requestSwaps(1));
    setTokens(11);
    receive(refusal());
    EXPECT_EQ(countOf(FairToken), 11);
}

TEST_F(FestivalTest, swapped_items_arrive_in_the_bag) {
    constexpr int appleFair = 1, hourglassForTokens = 2;  // ids that the sample servers use
    screen->Show();
    ASSERT_EQ(screen->festival(), appleFair);
    const int hourglasses = countOf(Hourglass60);
    sample::put(server.account(), FairToken, 20);
    ASSERT_TRUE(until([] { return countOf(FairToken) >= 20; }));
    tap(itemSwap(1)->Find("ExchangeBtn"));
    auto* chooser = FestExchangePopFrame::Instance();
    ASSERT_TRUE(chooser->IsShow());
    tap(chooser, "PopFrame.CanvasMain.plusBtn");  // raises the number of swaps to two
    tap(chooser, "PopFrame.CanvasMain.ComfirmBtn");
    EXPECT_FALSE(chooser->IsShow());
    EXPECT_TRUE(until([&] { return countOf(Hourglass60) == hourglasses + 2; }));
    EXPECT_TRUE(
        until([] { return playerFestivals->GetFestivalExchangeNum(appleFair, hourglassForTokens) == 2; }));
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
        tap(heroSwap(0)->Find("ItemCanvas1.HeroCanvs"));
        D_Control* hero = control<D_ListBox>(chooser, "PopFrame.HeroListBox")->Data(0)->Find("ItemCanvas");
        GetMainPlayer()->GetHeroById(hero->getTag())->SetLvl(level);
        if (level == 1) tap(hero);  // the second time the hero is still selected
        tap(chooser, "PopFrame.SubMitCanvas");
        tap(heroSwap(0)->Find("ExchangeBtn"));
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
