// The battle in which a team defends its common base against waves of monsters.
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Net/NetCenter/PetsMessages.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/TeamDungeon/TeamDungeonBattleReportFrame.h"
#include "server/Defenders.h"
#include "server/Raid.h"
#include "server/ServerBattle.h"
#include "tests/UI/TeamDefendTest.h"
#include "tests/support/Defeat.h"

namespace {

struct TeamDefendBattleTest : TeamDefendTest {
    bool isInReport(const std::string& path) const {
        return report->layout()->GetControl(path)->IsVisibleEx();
    }
    bool isBoxShown() const { return isInReport("Pane.RewardCanvas.CanvasItem_1"); }

    TeamDungeonBattleReportFrame* report = TeamDungeonBattleReportFrame::Instance();
};

TEST_F(TeamDefendBattleTest, all_members_of_a_room_defend_one_base) {
    openRoomWithOthers();
    beginBattle();
    const std::vector<TeamDefender> fighters = rooms->fighters();
    size_t houses = 0;
    for (const auto& fighter : fighters) houses += fighter.player.layout.count;
    const BuildingList& base = ChoosePlayer::Instance()->GetBuildingList();
    EXPECT_EQ(base.size(), houses);
    EXPECT_EQ(base.rbegin()->first, int32_t(houses));  // the ids go on from member to member
    ASSERT_FALSE(rooms->GetMonsterRush().empty());
    EXPECT_EQ(rooms->GetMonsterRush()[0].frame, 300);

    // A member leaves the battle.
    const TeamDefendPlayerInfo& friendly = fighters.back().player;
    receive(MSG_RESP_ROOM_USER{.head = {2712}, .userId = friendly.userId});
    EXPECT_TRUE(textOf(MsgInfoFrame::Instance(), "MsgInfoCanvas2.Label").starts_with(friendly.name));

    // Defeats each wave at once, up to the last one, and sets the same result on the servers.
    ASSERT_TRUE(until([this] {
        if (SceneBattleProcessor::Instance()->policy.GetObjectNum(CampAttacker)) defeat(CampAttacker);
        server.account().get<sample::Siege>() = {.came = true};
        return report->IsShow();
    }));

    // First the reward for a first victory is shown, and then the boxes.
    tap(report, "ButtonCa.ExitBtn");
    ASSERT_TRUE(until([this] { return isBoxShown(); }));
    tap(report, "Pane.RewardCanvas.CanvasItem_1");
    tap(report, "ButtonCa.ExitBtn");
    EXPECT_FALSE(report->IsShow());
    EXPECT_TRUE(screen->IsShow());
    EXPECT_EQ(game->GetState(), StateTeamDefend);
    EXPECT_EQ(AudioManager::Instance()->music(), uint16_t(Music::Home));
    tap(screen, "LobbyCanvas.Panel.CloseImg");
    EXPECT_EQ(game->GetState(), StateMainCity);
}

TEST_F(TeamDefendBattleTest, a_wave_can_have_more_than_255_soldiers) {
    openRoom();
    beginBattle();
    constexpr uint8_t level = 2, ofNewerGame = 99;
    const std::array<uint8_t, 50> wave{
        50,          0,                  // length of the message
        0xa7,        0x0a,               // message 2727
        1,           0,                  // number of waves
        150,         0,                  // the frame in which the wave enters
        2,           0,                  // two groups of soldiers
        Panhead,     level, 0x2c, 0x01,  // 300 soldiers of this kind
        ofNewerGame, level, 5,    0,     // the game leaves out this unknown kind
    };
    receive(wave);
    const auto& attackers = SceneBattleProcessor::Instance()->policy.side(CampAttacker).soldiers;
    ASSERT_TRUE(until([&] { return !attackers.empty(); }));
    EXPECT_EQ(attackers.size(), 300u);
}

TEST_F(TeamDefendBattleTest, a_battle_with_too_many_attackers_is_cancelled) {
    openRoom();
    tap(screen, "RoomCanvas.BottomCanvs.BeginBattleCanvs");
    ASSERT_TRUE(until([this] { return player->GetBattleRequest() == BattleTeamDefend; }));
    MSG_RESP_TEAMDEFEND_SOLDIERS crowd{.count = 1};
    crowd.waves[0] = {.frame = 300, .count = 1, .groups = {{.kind = Panhead, .level = 2, .count = 1'001}}};
    receive(crowd);
    const int ended = server.count(Requests::FinishBattle);
    EXPECT_TRUE(until([this] { return game->GetState() == StateMainCity; }));
    EXPECT_TRUE(until([&] { return server.count(Requests::FinishBattle) > ended; }));
    EXPECT_TRUE(MsgInfoFrame::Instance()->IsShow());
    EXPECT_FALSE(Screens::isShown("InterludeFrame"));
}

TEST_F(TeamDefendBattleTest, only_the_players_own_heroes_count_as_lost) {
    openRoomWithOthers();
    const uint8_t own = ownLayout().porches[0].id;
    beginBattle();
    size_t heroes = 0;
    for (const auto& fighter : rooms->fighters()) heroes += fighter.player.layout.porches[0].id != 0;
    ASSERT_GT(heroes, 1u);
    defeat(CampDefender);
    frame(30);
    EXPECT_EQ(player->lostHeroes, std::vector<uint32_t>{own});
}

TEST_F(TeamDefendBattleTest, leaving_before_the_last_wave_loses_the_battle) {
    openRoom();
    beginBattle();
    tap(BattleFrame::Instance(), "CanvasCenter.BtnEndBattle");
    ASSERT_TRUE(until([this] { return report->IsShow(); }));
    tap(report, "ButtonCa.ExitBtn");
    EXPECT_FALSE(isBoxShown());
    EXPECT_EQ(game->GetState(), StateTeamDefend);
}

// A team's victory and reward depend on the servers' simulation.
TEST_F(TeamDefendBattleTest, game_and_server_compute_the_same_fight) {
    constexpr uint16_t pet = 40001;
    sample::Account& me = server.account();
    // The pet follows the hero whom `savePlan` posts on a porch.
    RequestPetPossessionHero(pet, uint8_t(player->GetHeroList().begin()->first));
    frame(50);
    savePlan();
    const struct {
        uint16_t stage;
        int neighbours;  // how many neighbours defend the base with the player
    } evenings[] = {{2001, 3}, {2005, 2}, {2008, 3}, {2008, 0}};
    sample::addTries(me, sample::TeamDefences, int(std::size(evenings)));
    me.get<sample::Profile>().level = 100;  // all stages are open
    int victories = 0;
    for (auto [stage, neighbours] : evenings) {
        SCOPED_TRACE(testing::Message() << "stage " << stage << " with " << neighbours << " neighbours");
        frame(10);
        rooms->enter(stage, AnyRoom::OwnRoom);
        ASSERT_TRUE(until([this] { return rooms->room() != 0; }));
        for (int i = 0; i < neighbours; ++i)
            sample::joinRoom(server.world, *sample::roomOf(me, sample::TeamDefences), Neighbour + 4 * i + 1);
        RequestTeamDefendRoomReady();
        ASSERT_TRUE(until([this] { return game->GetState() == StateTeamDefendBattle; }));
        const std::shared_ptr<sample::ServerBattle> again = me.get<sample::Raid>().simulation;
        ASSERT_TRUE(again);
        const SceneBattleProcessor& battle = *SceneBattleProcessor::Instance();
        EXPECT_FALSE(battle.region.pets.empty());
        // How many buildings and attackers there were shortly before the end.
        int standing = 0, attackers = 0;
        const auto ends = [&] {
            const int houses = battle.policy.GetBuildingNum(CampDefender),
                      units = battle.policy.GetObjectNum(CampAttacker);
            const bool isCleared = !houses && !units;  // the report may open some frames later
            if (!battle.IsEnd() && !isCleared) {
                standing = houses;
                attackers = units;
            }
            return report->IsShow();
        };
        for (int i = 0; i < 3 && !report->IsShow(); ++i) until(ends);  // longer than one `until` waits
        ASSERT_TRUE(report->IsShow());
        EXPECT_TRUE(again->checksumsMatch());
        // If the battle has ended before the night, one side has lost all its units: the side that had fewer.
        constexpr int night = 165'000;  // milliseconds
        const bool holds = standing > (battle.GetBattleTimeMS() < night ? attackers : 0);
        EXPECT_EQ(isBoxShown() || isInReport("Pane.RewardCanvas.FirstRewardCanvas"), holds);
        victories += holds;
        report->Close();
        GameStateMgr::Instance()->PopGameState(StateTeamDefendBattle);
        frame(10);
    }
    EXPECT_GT(victories, 0);
    EXPECT_LT(victories, int(std::size(evenings)));
}

}  // namespace
