// VIP levels, which depend on payments, with the table of the partner's edition.
#include "Classes/Data/Row.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Data/VipLevels.h"
#include "Classes/Net/NetCenter/VipMessages.h"
#include "Classes/UI/Vip/VipFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "tests/support/GameTest.h"

namespace {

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
    int levels() { return control<D_ListBox>(screen, "ListBoxVipBtn")->Count(); }

    VipFrame* screen = VipFrame::Instance();
};

}  // namespace

TEST_F(VipTest, a_higher_vip_level_adds_builders_hero_places_and_a_daily_reward) {
    screen->Show();
    EXPECT_EQ(levels(), 6);  // levels 0 to 4, and one that isn't open yet
    EXPECT_GT(control<D_ListBox>(screen, "ListBoxRewardAddInfo")->Count(), 0);
    EXPECT_TRUE(isHidden(screen, "RecieveCanvas"));

    const int builders = player->GetBuildingQueueMax(), places = player->GetHeroGridCount();
    player->SetRMB(199);
    EXPECT_EQ(player->GetVipLevel(), 3);
    EXPECT_EQ(player->GetBuildingQueueMax(), std::min(builders + 1, 5));
    EXPECT_EQ(player->GetHeroGridCount(), places + 3);
    EXPECT_EQ(levels(), 3);
    EXPECT_EQ(textOf(screen, "NextVipTipCanvas.LabelMoney"), "1");
    tap(screen, "RecieveCanvas");
    EXPECT_TRUE(until([&] { return server.count(Requests::TakeVipReward) == 1; }));

    const size_t heroes = player->GetHeroList().size();
    MSG_RESP_GAINVIPAWARD award{.head = {}, .taken = 1, .hero = 200, .kind = 9'999};
    receive(award);
    receive(award);  // the same hero is added only once
    EXPECT_EQ(player->GetHeroList().size(), heroes + 1);
    EXPECT_FALSE(control<D_Control>(screen, "RecieveCanvas")->IsTouchEnable());

    player->SetRMB(500);
    EXPECT_EQ(levels(), 2);
    EXPECT_TRUE(isHidden(screen, "NextVipTipCanvas"));
}
