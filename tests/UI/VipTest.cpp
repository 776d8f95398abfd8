// VIP levels, which depend on payments, with the table of the partner's edition.
#include "Classes/Data/Row.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Data/VipLevels.h"
#include "Classes/Net/NetCenter/VipMessages.h"
#include "Classes/UI/Vip/VipFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "tests/support/GameTest.h"

namespace {

// How much a player of each level has paid. The highest level is 4, which needs 200.
constexpr int32_t Level3 = 199, Level4 = 500;

struct VipTest : GameTest {
    VipTest() {
        VipLevels::get().load(Row(Tinyxml_loader::LoadTiXmlCodument("qz_data/Vip_Level.xml")));
        enterMainCity();
        player->SetRMB(0);
    }
    ~VipTest() override {
        player->SetRMB(0);
        screen->Close(false);
        VipLevels::get().load(Row());
    }
    int levels() {  // how many levels the list has
        return control<D_ListBox>(screen, "ListBoxVipBtn")->Count();
    }

    VipFrame* screen = VipFrame::Instance();
};

}  // namespace

TEST_F(VipTest, the_window_lists_the_levels_from_the_players_own_upwards) {
    screen->Show();
    EXPECT_EQ(levels(), 6);  // levels 0 to 4, and one that isn't open yet
    EXPECT_GT(control<D_ListBox>(screen, "ListBoxRewardAddInfo")->Count(), 0);
    player->SetRMB(Level3);
    EXPECT_EQ(levels(), 3);
    EXPECT_EQ(textOf(screen, "NextVipTipCanvas.LabelMoney"), "1");
    player->SetRMB(Level4);
    EXPECT_EQ(levels(), 2);
    EXPECT_TRUE(isHidden(screen, "NextVipTipCanvas"));
}

TEST_F(VipTest, a_higher_level_adds_builders_and_hero_places) {
    const int builders = player->GetBuildingQueueMax(), places = player->GetHeroGridCount();
    player->SetRMB(Level3);
    EXPECT_EQ(player->GetVipLevel(), 3);
    EXPECT_EQ(player->GetBuildingQueueMax(), std::min(builders + 1, MostBuilders));
    EXPECT_EQ(player->GetHeroGridCount(), places + 3);
}

TEST_F(VipTest, the_daily_reward_needs_a_level_and_adds_its_hero_once) {
    screen->Show();
    EXPECT_TRUE(isHidden(screen, "RecieveCanvas"));
    player->SetRMB(Level3);
    tap(screen, "RecieveCanvas");
    EXPECT_TRUE(until([&] { return server.count(Requests::TakeVipReward) == 1; }));

    const size_t heroes = player->GetHeroList().size();
    constexpr uint16_t unknownKind = 9'999;
    const MSG_RESP_GAINVIPAWARD award{.taken = 1, .hero = 200, .kind = unknownKind};
    receive(award);
    receive(award);
    EXPECT_EQ(player->GetHeroList().size(), heroes + 1);
    EXPECT_FALSE(control<D_Control>(screen, "RecieveCanvas")->IsTouchEnable());
}
