// The player and his town: resources, buildings and prices. EmptyTown.h has the town without buildings.
#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/HomeTables.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/PaidActions.h"
#include "tests/support/EmptyTown.h"

namespace {

using namespace Houses;
const T_BuildLvlInfo& firstLevel(uint16_t house) { return *buildingTables().GetBuildLvlInfo(house, 1); }

struct PlayerTest : EmptyTown {};

TEST_F(PlayerTest, money_fills_one_store_after_the_other) {
    Building *first = build(CoinCellar, 3), *second = build(CoinCellar, 8);
    const auto room = int(firstLevel(CoinCellar).Resources_Stored);
    EXPECT_EQ(player->GetMaxMoney(), 2 * room);
    auto stores = [&] { return std::pair(int(first->GetStored()), int(second->GetStored())); };

    player->UpdateMoney(room + 300);
    EXPECT_EQ(stores(), std::pair(room, 300));
    player->UpdateMoney(room + 300);
    EXPECT_EQ(stores(), std::pair(room, 300));
    player->ModifyMoney(-room - 100);
    EXPECT_EQ(stores(), std::pair(0, 200));
    // Coins beyond the capacity of all stores still belong to the player.
    player->UpdateMoney(10 * room);
    EXPECT_EQ(stores(), std::pair(room, room));
    EXPECT_EQ(player->GetMoney(), 10 * room);
    player->ModifyMoney(INT32_MAX);
    EXPECT_EQ(player->GetMoney(), INT32_MAX);
}

TEST_F(PlayerTest, amounts_of_money_are_never_negative) {
    player->UpdateMoney(INT32_MIN);
    player->UpdateCrystal(INT32_MIN);
    player->SetConsortiaWealth(INT32_MIN);
    EXPECT_EQ(player->GetMoney(), 0);
    EXPECT_EQ(player->GetCrystal(), 0);
    EXPECT_EQ(player->GetConsortiaWealth(), 0);
}

TEST_F(PlayerTest, a_second_building_with_the_same_id_is_refused) {
    build(CoinCellar, 3);
    GameObject* twin = GameObjectManager::Instance()->CreateObject(ObjectBuilding, CoinCellar);
    twin->SetID(3);
    EXPECT_FALSE(player->_addBuilding(static_cast<Building*>(twin), false));
    EXPECT_NE(player->GetBuilding(3), twin);
    EXPECT_TRUE(GameObjectManager::Instance()->DestoryObject(twin));
    EXPECT_FALSE(GameObjectManager::Instance()->DestoryObject(twin));
    EXPECT_EQ(GameObjectManager::Instance()->CreateObject(ObjectBuilding, 999), nullptr);
    EXPECT_EQ(GameObjectManager::Instance()->CreateObject(ObjectSandTableField, CoinCellar), nullptr);
}

TEST_F(PlayerTest, a_mill_works_in_steps_of_five_seconds) {
    constexpr float stepsAnHour = 3'600 / 5;
    const float step = float(firstLevel(PennyMill).Resource_Productivity) / stepsAnHour;
    const auto room = float(firstLevel(PennyMill).Resources_Stored);
    Building* mill = build(PennyMill, 1);
    mill->Update(12);  // one step now; the next one follows without waiting
    EXPECT_FLOAT_EQ(mill->GetStored(), step);
    mill->Update(0);
    EXPECT_FLOAT_EQ(mill->GetStored(), 2 * step);
    mill->Update(0);
    EXPECT_FLOAT_EQ(mill->GetStored(), 2 * step);
    EXPECT_FALSE(mill->IsCollectable());
    for (float made = 0; made < room; made += step) mill->Update(5);
    EXPECT_FLOAT_EQ(mill->GetStored(), room);
    EXPECT_TRUE(mill->IsCollectable());

    // The first step after a message of the server doesn't count. A negative time stops the production.
    mill->SetWorkTime(-30);
    mill->SetStored(0);
    mill->Update(10);
    EXPECT_EQ(mill->GetWorkTime(), -30);
    mill->Update(10);
    EXPECT_EQ(mill->GetWorkTime(), -20);
    EXPECT_EQ(mill->GetStored(), 0);
    mill->Update(40);
    EXPECT_EQ(mill->GetWorkTime(), 0);
    EXPECT_EQ(mill->GetSpareTotalTime(), 30);
}

TEST_F(PlayerTest, losses_and_bonuses_are_reset_for_the_next_town) {
    player->lostSoldiers[7][1] = 2;
    player->productionFactor = 2;
    player->Init();
    EXPECT_TRUE(player->lostSoldiers.empty());
    EXPECT_EQ(player->productionFactor, 1);
}

TEST_F(PlayerTest, a_skin_changes_the_picture_of_a_building) {
    Building* mill = build(PennyMill, 1, 2);
    const T_BuildSkinTypeInfo lanterns{.TypeMark = 3};
    const T_BuildSkinInfo skin{.SkinId = 1, .type = &lanterns};
    const T_BuildSkinLvlInfo level{.Lv = 1, .skin = &skin};
    mill->SetBuildSkinLvlInfo(&level);
    EXPECT_EQ(mill->GetNodeLvl(), 202);
    mill->SetBuildSkinLvlInfo(nullptr);
    EXPECT_EQ(mill->GetNodeLvl(), 2);
}

TEST_F(PlayerTest, listeners_are_told_of_new_values) {
    static std::vector<std::pair<int, int>> heard;
    static bool listening = [] {
        NC::AddListener(NC::Coins, [] { heard.emplace_back(NC::Coins, NC::GetCurrentArg<int>(1)); });
        NC::AddListener(NC::BlueInk,
                        [] { heard.emplace_back(NC::BlueInk, int(NC::GetCurrentArg<unsigned>(1))); });
        NC::AddListener(NC::BattlePower, [] { heard.emplace_back(NC::BattlePower, 0); });
        return true;
    }();
    EXPECT_TRUE(listening);
    heard.clear();
    player->SetMoney(7);
    player->SetMaxMoney(9);
    player->SetBlueEssence(8);
    player->SetBattlePower(100);
    EXPECT_EQ(heard,
              (std::vector<std::pair<int, int>>{{NC::Coins, 7}, {NC::BlueInk, 8}, {NC::BattlePower, 0}}));
}

TEST_F(PlayerTest, prices_in_sparks_follow_their_formulas) {
    EXPECT_EQ(Player::TimeExchange(300), 0);
    EXPECT_EQ(Player::TimeExchange(301), 1);
    EXPECT_EQ(Player::TimeExchange(3900), 10);
    EXPECT_EQ(Player::TimeExchange(36300), 92);
    EXPECT_EQ(Player::SoldierTimeExchange(3600), 20);
    EXPECT_EQ(Player::SoldierTimeExchange(36000), 184);
    EXPECT_EQ(Player::ProduceExchange(100000, PayMoney), 46);
    EXPECT_EQ(Player::ProduceExchange(0, PayMoney), 0);
    EXPECT_EQ(Player::ProduceExchange(100000, PayCredits), 0);
    player->SetBattlePower(45000);
    EXPECT_EQ(player->GetFindBattleMoney(), 500);
    player->SetBattlePower(12345);
    EXPECT_EQ(player->GetFindBattleMoney(), 173);
    Building* mill = build(PennyMill, 1);
    mill->SetWorkTime(3900);
    EXPECT_EQ(Player::BuildingTimeExchange(*mill), 10);
    mill->SetWorkTime(-5);
    EXPECT_EQ(Player::BuildingTimeExchange(*mill), 999999);
}

TEST_F(PlayerTest, the_strength_of_an_enemy_is_relative_to_the_players) {
    ChoosePlayer* enemy = ChoosePlayer::Instance();
    player->SetBattlePower(100);
    enemy->SetBattlePower(300);
    EXPECT_EQ(enemy->GetRelativeStrength(), 15u);
    enemy->SetBattlePower(5000);
    EXPECT_EQ(enemy->GetRelativeStrength(), 20u);
    player->SetBattlePower(0);
    enemy->SetBattlePower(1);
    EXPECT_EQ(enemy->GetRelativeStrength(), 20u);
}

}  // namespace
