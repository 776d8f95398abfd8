// Icons that only the partner's edition shows in the town, and the screens that they open.
#include "Classes/Data/TextTables.h"
#include "Classes/Net/NetCenter/OnlineAwardMessages.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Activity/OnlineAwardFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "tests/support/GameTest.h"

namespace {

struct PartnerEditionTest : GameTest {
    PartnerEditionTest() { enterMainCity(); }
    ~PartnerEditionTest() override { Screens::close("GuideFrameMainTaskCompleted", false); }
};

}  // namespace

TEST_F(PartnerEditionTest, other_editions_hide_the_partners_icons) {
    for (const char* icon : {"VipRewardCanvas", "OnlineAwardCanvas", "MainTaskCanvas"})
        EXPECT_EQ(control<D_Control>(GameFrame::Instance(), icon)->isVisible(), IsVelmoraVersion()) << icon;
}

TEST_F(PartnerEditionTest, without_a_main_task_a_message_opens_instead_of_its_screen) {
    Screens::show("MainTaskFrame");
    EXPECT_FALSE(Screens::isShown("MainTaskFrame"));
    EXPECT_TRUE(Screens::isShown("GuideFrameMainTaskCompleted"));
}

TEST_F(PartnerEditionTest, a_message_names_each_reward_for_staying_online) {
    using Answer = MSG_RESP_GAINONLINEAWARD;
    OnlineAwardFrame* window = OnlineAwardFrame::Instance();
    const auto told = [&](int32_t result, uint8_t step, uint8_t isTaken) -> std::string {
        window->Close(false);
        receive(Answer{.head = {}, .result = result, .step = step, .isTaken = isTaken});
        return window->IsShow() ? textOf(window, "CanvasMain.ContentCanvs.TxtLabel") : "";
    };
    constexpr uint32_t thirdReward = 2400023, fourthReward = 2400024;  // texts
    EXPECT_EQ(told(Answer::Taken, 3, 0), GetTextInfo(thirdReward));
    EXPECT_EQ(told(Answer::Taken, 3, 1), GetTextInfo(fourthReward));
    EXPECT_EQ(told(Answer::Taken, 9, 0), "");
    EXPECT_EQ(told(Answer::NotYet, 3, 0), "");
    EXPECT_EQ(told(Answer::Refused, 3, 0), "");
}
