// Tests the guides of later features: for which players they begin, and that each one can be followed to its
// end.
#include <algorithm>
#include <vector>

#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Camp/Player_Camp.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Logic/scene/HillSigns.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/UI/Base/ShadeFrame.h"
#include "Classes/UI/Battle/BattleReportFrame.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Guide/IGuideFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "tests/UI/GuideTest.h"
#include "tests/support/LastStep.h"

namespace {

constexpr int PowerOfExperienced = 10'000;  // from this battle power on, guides to modes don't begin any more
constexpr int EnoughPower = 9'000;          // a battle power with which the modes are open

struct LaterGuidesTest : GuideTest {
    LaterGuidesTest() {
        sample::longestWait = 86'400;  // otherwise the Notice Board would close after some seconds
        enterMainCity();
    }
    ~LaterGuidesTest() override {
        steps->ResetAll();
        closeWindows();
    }

    // Taps where the guide points until it ends. Returns its last step, or 0 if it doesn't start.
    int walk(Guide guide) {
        finishAllBut(guide);
        if (!steps->CheckGuideByFormShow(guide)) return 0;
        const IGuideFrame* screen = Guides::get(guide);
        int last = screen->step();
        for (int taps = 0; taps < 40 && screen->IsShow(); ++taps) {
            last = std::max(last, screen->step());
            followHand();
        }
        EXPECT_FALSE(screen->IsShow()) << screen->step();
        EXPECT_TRUE(finished(guide));
        return last;
    }

    struct Walk {
        Guide guide;
        const char* from = nullptr;  // the screen on which the guide begins; null: the town
        int skipped = 0;             // steps at its end that the player doesn't need now
    };
    // Checks that each guide leads the player to its last step.
    void walkToTheEnd(const std::vector<Walk>& walks) {
        for (const Walk& each : walks) {
            closeWindows();
            player->SetBattlePower(EnoughPower);  // earlier guides have changed it
            if (each.from) Screens::show(each.from);
            EXPECT_EQ(walk(each.guide), lastShownStep(each.guide) - each.skipped)
                << Guides::screenName(each.guide);
        }
    }
};

TEST_F(LaterGuidesTest, the_guide_of_the_notice_board_returns_the_camera_to_the_town) {
    const NormalMap& hill = *SceneManager::GetInstance()->GetSelfScene()->GetMapLayer();
    const auto sees = [&](const INode* node) { return hill.GetViewRect().contains(node->getPosition()); };
    ASSERT_GT(walk(Guide::RewardTask), 0);
    EXPECT_TRUE(sees(player->GetCityCenter()->GetNode()));
    EXPECT_FALSE(sees(hill.GetMapNode(NoticeBoard)));
}

TEST_F(LaterGuidesTest, tapping_where_guides_point_finishes_them) {
    // The last step of the Notice Board's guide is shown only if a reward waits there.
    Screens::show("RewardTaskFrame");
    frame(40);
    const auto* collect =
        control<D_Control>(Screens::get("RewardTaskFrame"), "CanvasMain_1.InfoCanvs.GetCanvas");
    const bool rewardWaits = collect->IsVisibleEx() && collect->IsTouchEnable();
    walkToTheEnd({{.guide = Guide::RewardTask, .skipped = !rewardWaits},
                  {Guide::SevenDay},
                  {Guide::CampActive},
                  {Guide::JoinConsortia},
                  {Guide::HeroClip, "HeroClipFrame"},
                  {Guide::Nobility},
                  {Guide::HeroTopLevel},
                  {Guide::Best3, "Best3RacingFrame"}});

    // These guides lead to buildings that the player doesn't have.
    for (uint16_t house : {Houses::Smithy, Houses::CarvedPost})
        player->DestroyBuilding(player->GetBuildingByBaseId(house)->GetID());
    walkToTheEnd({{Guide::SoulArms}, {Guide::BuildingTotem}});

    // This guide is for players who haven't played at the Sand Table yet. It ends there, outside the town.
    closeWindows();
    GetPuzzlePlayer()->exp = 1;
    EXPECT_EQ(walk(Guide::SandTable), 0);
    EXPECT_TRUE(finished(Guide::SandTable));
    GetPuzzlePlayer()->exp = 0;
    walkToTheEnd({{Guide::SandTable}});
}

TEST_F(LaterGuidesTest, the_town_stays_dark_until_the_notice_that_follows_a_guide) {
    ASSERT_GT(walk(Guide::SevenDay), 0);
    using Gift = MSG_RESP_PRESENTATIONNOTIFY;
    receive(Gift{.kind = Gift::Coins, .value = 300});
    BaseFrame* week = Screens::get("SevenDayFrame");
    ShadeFrame* shade = ShadeFrame::Instance();
    tap(week, "CloseImg");
    ASSERT_TRUE(until([&] {
        EXPECT_TRUE(shade->IsShow() && control<D_Image>(shade, "ImgBkg")->getOpacity() == 255);
        return !week->layout()->IsVisible();
    }));
    EXPECT_EQ(alert(), AlertOwnText);
}

TEST_F(LaterGuidesTest, guides_explain_a_guild_to_its_new_member) {
    constexpr int32_t club = 1;
    ASSERT_TRUE(until([] { return Guild::record().guildId == NoGuild; }));
    RequestJoinConsortia(club);
    ASSERT_TRUE(until([] { return Guild::record().guildId == club; }));
    walkToTheEnd({{Guide::ConsortiaActivity},
                  {Guide::ConsortiaBoss, "ConsortiaBossFrame"},
                  {Guide::MyConsortia, "MyConsortiaFrame"}});
    ASSERT_TRUE(Shortcuts::go(From::House, BtnGuildDomain));
    ASSERT_TRUE(until([this] { return game->GetState() == StateGuildDomain; }));
    walkToTheEnd({{Guide::ConsortiaBuff, "ConsortiaResearchFrame"}});
}

TEST_F(LaterGuidesTest, strong_players_see_no_guides_for_beginners) {
    player->heroBattleAttempts = 1;
    for (Guide guide : {Guide::Racing, Guide::TeamDungeon, Guide::HeroBattle, Guide::WorldBoss, Guide::League,
                        Guide::MultiPve, Guide::Best3Start}) {
        player->SetBattlePower(PowerOfExperienced);
        EXPECT_EQ(walk(guide), 0) << Guides::screenName(guide);
    }
}

TEST_F(LaterGuidesTest, the_guide_to_guilds_waits_until_the_players_guild_is_known) {
    player->SetBattlePower(EnoughPower);
    MSG_RESP_CONSORTIAMYSELF own = Guild::record();
    ASSERT_EQ(own.guildId, NoGuild);
    own.guildId = GuildNotKnownYet;
    receive(own);
    finishAllBut(Guide::JoinConsortia);
    frame(60);
    EXPECT_FALSE(steps->IsRunning() || finished(Guide::JoinConsortia));
    own.guildId = NoGuild;
    receive(own);
    EXPECT_TRUE(until([this] { return steps->IsRunning(Guide::JoinConsortia); }));
}

// The report hides the town's buttons, to which they point.
TEST_F(LaterGuidesTest, guides_wait_until_the_report_of_a_raid_is_closed) {
    player->SetBattlePower(EnoughPower);
    ASSERT_TRUE(until([] { return Guild::record().guildId == NoGuild; }));
    Screens::show("EmailFrame");
    BattleReportFrame::Instance()->Show(MSG_RESP_READEMAIL{});
    finishAllBut(Guide::JoinConsortia);
    frame(60);
    EXPECT_FALSE(steps->IsRunning());
    tap(BattleReportFrame::Instance(), "ExitBtn");
    ASSERT_TRUE(Screens::isShown("EmailFrame"));
    tap(Screens::get("EmailFrame"), "CloseImg");
    EXPECT_TRUE(until([this] { return steps->IsRunning(Guide::JoinConsortia); }));
}

TEST_F(LaterGuidesTest, guides_of_the_folk_moot_can_start_again_after_its_removal) {
    finishAll();
    Player_Camp::CheckCampGuide();
    EXPECT_TRUE(finished(Guide::CampDungeon) && finished(Guide::CampActive));
    player->DestroyBuilding(player->GetBuildingByBaseId(Houses::FolkMoot)->GetID());
    Player_Camp::CheckCampGuide();
    EXPECT_FALSE(finished(Guide::CampDungeon) || finished(Guide::CampActive));
}

}  // namespace
