// Goblins: how they walk by, how they are invited, and what they pay.
#include "Classes/Data/GoblinTable.h"
#include "Classes/Data/Items.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/Goblin/Player_Npc.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/scene/NodeTips.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/life/GameAIManager.h"
#include "Classes/Net/NetCenter/GoblinMessages.h"
#include "Classes/UI/Goblin/NpcAlertFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "engine/scene/Director.h"
#include "tests/support/GameTest.h"

namespace {

constexpr uint16_t CoinTent = 41;          // kind of the building
constexpr int Tent = 900;                  // id of a tent in the town
constexpr int MinuteLeft = -60, Done = 0;  // values for `Building::SetWorkTime`

struct GoblinTest : GameTest {
    GoblinTest() { enterMainCity(); }

    // Adds the tent of the first goblin, as the server does after he was invited.
    Building* settle(int workTime) {
        constexpr uint8_t firstGoblin = 1;
        auto tent =
            static_cast<Building*>(GameObjectManager::Instance()->CreateObject(ObjectBuilding, CoinTent));
        tent->SetID(Tent);
        tent->SetLvl(1);
        tent->SetWorkTime(workTime);
        tent->SetPos(64, 70);  // a free cell
        EXPECT_TRUE(player->_addBuilding(tent, true));
        receive(MSG_RESP_GOBLIN_EVENT_TRIGGER{.building = Tent, .goblin = firstGoblin});
        return tent;
    }
    // Lets the people in the town decide what to do next.
    void think() {
        for (int i = 0; i < 3; ++i) life->AI(0.2f);
    }

    Player_Npc* pedlars = Player_Npc::Instance();
    GameAIManager* life = GameAIManager::Instance();
};

TEST_F(GoblinTest, a_free_goblin_walks_by_with_the_offers) {
    EXPECT_EQ(pedlars->GetUsableGoblinWithEventNum(), 3);
    think();
    INode* goblin = life->goblin();
    ASSERT_TRUE(goblin);
    EXPECT_TRUE(goblin->IsMoving());
    EXPECT_TRUE(NodeTips::find(goblin, Tip::Visitor));
    seconds(1);
    life->StopNpcGoblinMove();
    EXPECT_FALSE(goblin->IsMoving());
    life->ContinueNpcGoblinMove();
    EXPECT_TRUE(goblin->IsMoving());
}

TEST_F(GoblinTest, free_goblins_leave_on_a_new_day_and_others_are_requested) {
    think();
    ASSERT_TRUE(life->goblin());
    PlayerHub::daily();
    EXPECT_EQ(pedlars->goblins().size(), 0u);
    think();
    EXPECT_FALSE(life->goblin());
    constexpr float longestPause = 101;  // seconds
    const int before = server.count(Requests::AskForPedlars);
    pedlars->Update(longestPause);
    EXPECT_TRUE(until([&] { return server.count(Requests::AskForPedlars) > before; }));
}

TEST_F(GoblinTest, an_invited_goblin_puts_up_his_tent) {
    SelfScene* home = SceneManager::GetInstance()->GetSelfScene();
    constexpr float atOnce = 0;
    home->map()->CameraMoveTo(4608, 1000, atOnce);  // to free ground
    pedlars->choose(*pedlars->GetGoblin(1));
    ASSERT_TRUE(home->GetTestAddNode());
    home->DoBuildingCreate();
    ASSERT_TRUE(until([&] { return pedlars->GetGoblin(1)->building >= 0; }));
    const Building* tent = player->GetBuilding(pedlars->GetGoblin(1)->building);
    ASSERT_TRUE(tent);
    EXPECT_EQ(tent->GetBaseID(), CoinTent);
    EXPECT_FALSE(tent->IsIdle());
}

TEST_F(GoblinTest, a_town_has_room_for_a_limited_number_of_tents) {
    constexpr int builders = 2;  // two builders allow one tent
    player->SetBuildingQueueMax(builders);
    ASSERT_EQ(pedlars->GetGoblinBuildingQueueMax(), 1);
    EXPECT_EQ(pedlars->CheckCreateBuilding(false), Player_Npc::RoomFree);
    Building* tent = settle(MinuteLeft);
    EXPECT_EQ(pedlars->GetUsableGoblinWithEventNum(), 2);
    EXPECT_EQ(pedlars->CheckCreateBuilding(true), Player_Npc::RoomTaken);
    EXPECT_FALSE(NodeTips::find(tent->GetNode(), Tip::Gather));
    tent->SetWorkTime(Done);
    SceneManager::GetInstance()->GetSelfScene()->UpdateHouseTips(tent);
    EXPECT_TRUE(NodeTips::find(tent->GetNode(), Tip::Gather));
    EXPECT_EQ(pedlars->CheckCreateBuilding(true), Player_Npc::RoomFinished);
    EXPECT_EQ(alert(), AlertTakeFromGoblin);
    pressOk();
    EXPECT_TRUE(NpcAlertFrame::Instance()->IsShow());
}

TEST_F(GoblinTest, a_tap_beside_the_offers_closes_them_and_one_on_them_does_not) {
    constexpr int untilOpen = 30;  // frames
    auto* offers = NpcAlertFrame::Instance();
    const engine::Size window = engine::Director::winSize();
    offers->Show(NpcAlertFrame::Choose);
    frame(untilOpen);
    tap({window.width / 2, window.height * 0.75f});  // the text above the offers
    EXPECT_TRUE(offers->IsShow());
    tap({window.width * 0.05f, window.height * 0.1f});
    frame(5);
    EXPECT_FALSE(offers->IsShow());

    offers->Show(NpcAlertFrame::Choose);
    frame(untilOpen);
    tap(offers, "CloseImg");
    EXPECT_FALSE(offers->IsShow());
}

TEST_F(GoblinTest, a_goblins_reward_grows_with_the_players_rank) {
    const T_GoblinEvent& offer = *pedlars->GetGoblin(1)->GetEventInfo();
    ASSERT_EQ(resourceOfCost(offer.Type), Resource::Coins);
    const int bonus = player->GetNobilibyInfo()->GoblinAdd;
    EXPECT_GT(bonus, 0);
    EXPECT_EQ(Player_Npc::GetMyGoblinEventReceive(offer, Player_Npc::Twice).BaseYield,
              2 * (offer.BaseYield + offer.BaseYield * bonus / 100));
}

TEST_F(GoblinTest, a_button_of_the_tent_shows_the_reward) {
    player->PickUpGameObject(settle(Done));
    GameFrame::Instance()->RefreshTipBtn(GameFrame::AtOnce);
    tap(GameFrame::Instance(), "ButtomCanvas.CollectBtn");
    EXPECT_TRUE(NpcAlertFrame::Instance()->IsShow());
}

TEST_F(GoblinTest, a_goblins_reward_needs_room_and_is_taken_when_the_server_agrees) {
    Building* tent = settle(Done);
    player->SetMoney(player->GetMaxMoney());
    EXPECT_FALSE(pedlars->CheckGainResValid(Tent, Player_Npc::Once));
    player->SetMoney(0);
    EXPECT_TRUE(pedlars->CheckGainResValid(Tent, Player_Npc::Once));
    constexpr int otherBuilding = 1;
    EXPECT_FALSE(pedlars->CheckGainResValid(otherBuilding, Player_Npc::Once));
    pedlars->GainResBuilding(Tent, Player_Npc::Once);
    EXPECT_TRUE(until([&] { return server.count(Requests::ReceivePedlar) > 0; }));

    MSG_RESP_GOBLIN_RECEIVE m{.building = Tent, .amount = 5300, .type = CostMoney, .error = 1};
    receive(m);
    EXPECT_TRUE(pedlars->GetGoblinFromBuilding(Tent));
    m.error = 0;
    receive(m);
    EXPECT_FALSE(pedlars->GetGoblinFromBuilding(Tent));
    EXPECT_FALSE(NodeTips::find(tent->GetNode(), Tip::Gather)->isVisible());
}

}  // namespace
