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
    const auto stores = [&] { return std::pair(int(first->GetStored()), int(second->GetStored())); };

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
    constexpr int id = 3;
    build(CoinCellar, id);
    GameObject* twin = GameObjectManager::Instance()->CreateObject(ObjectBuilding, CoinCellar);
    twin->SetID(id);
    constexpr bool addToScene = true;
    EXPECT_FALSE(player->_addBuilding(static_cast<Building*>(twin), !addToScene));
    EXPECT_NE(player->GetBuilding(id), twin);
    EXPECT_TRUE(GameObjectManager::Instance()->DestoryObject(twin));
    EXPECT_FALSE(GameObjectManager::Instance()->DestoryObject(twin));
}

TEST_F(PlayerTest, objects_of_unknown_kinds_are_not_made) {
    constexpr int unknown = 999;
    EXPECT_EQ(GameObjectManager::Instance()->CreateObject(ObjectBuilding, unknown), nullptr);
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
    EXPECT_EQ(mill->GetNodeLvl(), 202);  // level 2 of the third look
    mill->SetBuildSkinLvlInfo(nullptr);
    EXPECT_EQ(mill->GetNodeLvl(), 2);
}

TEST_F(PlayerTest, listeners_are_told_of_new_values) {
    static std::vector<std::pair<int, int>> heard;
    // Listeners are never removed. So they are added only once, even if the test is repeated.
    [[maybe_unused]] static const bool areAdded = [] {
        NC::AddListener(NC::Coins, [] { heard.emplace_back(NC::Coins, NC::GetCurrentArg<int>(1)); });
        NC::AddListener(NC::BlueInk,
                        [] { heard.emplace_back(NC::BlueInk, int(NC::GetCurrentArg<unsigned>(1))); });
        NC::AddListener(NC::BattlePower, [] { heard.emplace_back(NC::BattlePower, 0); });
        return true;
    }();
    heard.clear();
    player->SetMoney(7);
    player->SetMaxMoney(9);
    player->SetBlueEssence(8);
    player->SetBattlePower(100);
    EXPECT_EQ(heard,
              (std::vector<std::pair<int, int>>{{NC::Coins, 7}, {NC::BlueInk, 8}, {NC::BattlePower, 0}}));
}

constexpr int Minute = 60, Hour = 60 * Minute;

TEST_F(PlayerTest, prices_in_sparks_follow_their_formulas) {
    constexpr int free = 5 * Minute;
    EXPECT_EQ(Player::TimeExchange(free), 0);
    EXPECT_EQ(Player::TimeExchange(free + 1), 1);
    EXPECT_EQ(Player::TimeExchange(free + Hour), 10);
    EXPECT_EQ(Player::TimeExchange(free + 10 * Hour), 92);
    EXPECT_EQ(Player::SoldierTimeExchange(Hour), 20);
    EXPECT_EQ(Player::SoldierTimeExchange(10 * Hour), 184);
    EXPECT_EQ(Player::ProduceExchange(100'000, PayMoney), 46);
    EXPECT_EQ(Player::ProduceExchange(0, PayMoney), 0);
    EXPECT_EQ(Player::ProduceExchange(100'000, PayCredits), 0);
}

TEST_F(PlayerTest, the_work_on_a_building_has_the_price_of_its_time) {
    Building* mill = build(PennyMill, 1);
    mill->SetWorkTime(Hour + 5 * Minute);
    EXPECT_EQ(Player::BuildingTimeExchange(*mill), 10);
    constexpr int cannotBeBought = 999'999;
    mill->SetWorkTime(-5);
    EXPECT_EQ(Player::BuildingTimeExchange(*mill), cannotBeBought);
}

TEST_F(PlayerTest, the_price_of_another_opponent_depends_on_the_battle_power) {
    player->SetBattlePower(45'000);
    EXPECT_EQ(player->GetFindBattleMoney(), 500);
    player->SetBattlePower(12'345);
    EXPECT_EQ(player->GetFindBattleMoney(), 173);
}

TEST_F(PlayerTest, the_strength_of_an_enemy_is_relative_to_the_players) {
    constexpr unsigned equal = 5, most = 4 * equal;
    ChoosePlayer* enemy = ChoosePlayer::Instance();
    player->SetBattlePower(100);
    enemy->SetBattlePower(300);
    EXPECT_EQ(enemy->GetRelativeStrength(), 3 * equal);
    enemy->SetBattlePower(5000);
    EXPECT_EQ(enemy->GetRelativeStrength(), most);
    player->SetBattlePower(0);
    enemy->SetBattlePower(1);
    EXPECT_EQ(enemy->GetRelativeStrength(), most);
}

}  // namespace
