// Enrolling for a war for territory, its ranking, and its end.
#include <vector>

#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Bag/GetRewardFrame.h"
#include "Classes/UI/Guild/ConsortiaActivityFrame.h"
#include "Classes/UI/Interlude/InterludeFrame.h"
#include "Classes/UI/Territory/TerritoryRankFrame.h"
#include "Classes/UI/Territory/TerritoryResultFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "tests/UI/TerritoryTest.h"

namespace {

constexpr uint32_t SomeTime = 600;  // seconds

TEST_F(TerritoryTest, a_guild_can_enrol_only_once) {
    sendPhase(War::Enrols, SomeTime);
    Screens::show("ConsortiaActivityFrame", {.tab = GuildActivityTerritory});
    const auto* enrolButton = Screens::get("ConsortiaActivityFrame")->get("DetailCanvas.Button_1");
    EXPECT_TRUE(enrolButton->isVisible());
    BaseFrame* enrolment = Screens::get("TerritoryEnrollFrame");
    enrolment->Show();
    tap(enrolment, "CheckCanvs_2");
    tap(enrolment, "OKCanvs");
    ASSERT_TRUE(until([this] { return server.count(Requests::EnrolForWar) == 1; }));
    EXPECT_EQ(server.last<MSG_REQUEST_TERRITORY_ENROLL>().slot, 2);
    Screens::close("ConsortiaActivityFrame");

    receive(MSG_RESP_TERRITORY_ENROLL{});
    Screens::show("ConsortiaActivityFrame", {.tab = GuildActivityTerritory});
    EXPECT_FALSE(enrolButton->isVisible());
    Screens::close("ConsortiaActivityFrame");
}

TEST_F(TerritoryTest, the_ranking_shows_how_many_forts_each_guild_holds) {
    auto* ranks = TerritoryRankFrame::Instance();
    ranks->Show(nullptr);
    auto* clubs = control<D_ListBox>(ranks, "CanvasRankBattle.ConsortiaListBox");
    ASSERT_TRUE(until([=] { return clubs->Count() > 0; }));
    int held = 0, shown = 0;
    for (const T_Ty_FortData& fort : war.map().forts)
        held += fort.type != T_Ty_FortData::Camp && war.GetTerritoryFort(fort.id)->holder;
    for (int i = 0; i < clubs->Count(); ++i)
        shown += std::stoi(clubs->Data(i)->Find<D_Label>("ItemCanvas.LabelForts")->GetText());
    EXPECT_GT(held, 0);
    EXPECT_EQ(shown, held);
}

struct TerritoryEndTest : TerritoryTest {
    // Sends the result of a war between three guilds. The last two guilds have equal results, and better ones
    // than the first guild.
    void endWar() {
        MSG_RESP_TERRITORY_RESULT m{};
        m.userId = player->GetUserId();
        for (uint32_t forts : {20, 50, 50}) {
            const uint32_t id = m.count + 1u;
            m.guilds[m.count++] = {
                .guildId = id, .name = "Club", .battlePower = 10, .forts = forts, .score = 30, .banner = 1};
        }
        receive(m);
    }

    TerritoryResultFrame* result = TerritoryResultFrame::Instance();
};

TEST_F(TerritoryEndTest, the_end_of_the_war_shows_the_ranking_and_the_reward) {
    endWar();
    std::vector<int> ranks;
    for (const War::Ranked& row : War::SortBattleRank({war.result().guilds, war.result().count}))
        ranks.push_back(row.rank);
    EXPECT_EQ(ranks, (std::vector<int>{0, 0, 2}));
    // A player who has joined his guild later sees why he gets no reward.
    for (auto [trunks, said] : {std::pair(0, "You came after this war"), {3, "3 Hero's Trunks"}}) {
        sendPhase(War::Waits, SomeTime, uint16_t(trunks));
        EXPECT_THAT(textOf(result, "CanvasResult.PayLabel"), testing::StartsWith(said));
    }
    EXPECT_EQ(textOf(result, "CanvasResult.CanvasItem1.LabelPoints"), "30 points");
    // The result counts as a window, so that no guide opens over it.
    EXPECT_TRUE(Screens::isWindowOpen());
    // The reward can be taken on this screen.
    EXPECT_TRUE(isShown(result, "CanvasResult.BtnTake"));
    receive(MSG_RESP_TERRITORY_REWARD{});
    EXPECT_TRUE(isHidden(result, "CanvasResult.BtnTake"));
    GetRewardFrame::Instance()->Close();
    tap(result, "CanvasResult.BtnExit");
    frame(3);
    EXPECT_FALSE(map->IsShow());

    // If the war ends while the map is loading, the loading screen closes.
    sendPhase(War::Fights, SomeTime);
    Screens::show("ConsortiaActivityFrame", {.tab = GuildActivityTerritory});
    tap(Screens::get("ConsortiaActivityFrame"), "DetailCanvas.CanvasEnter");
    EXPECT_TRUE(Screens::isShown("ConsortiaActivityFrame"))
        << "the town flashes before the loading screen covers it";
    EXPECT_EQ(war.mapState(), War::Loading);
    endWar();
    EXPECT_TRUE(until([] { return !InterludeFrame::Instance()->IsShow(); }));
}

}  // namespace
