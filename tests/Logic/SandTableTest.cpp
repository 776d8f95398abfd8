// The Sand Table: its fields, its events and its battles.
#include "Classes/Data/ItemKinds.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Logic/SandTable/SandTableBattles.h"
#include "Classes/Logic/scene/NodeTips.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Net/NetCenter/BossRecords.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/SandTable/STAlertFrame.h"
#include "Classes/UI/SandTable/STMainFrame.h"
#include "Classes/UI/SandTable/ST_StreasureChestFrame.h"
#include "Classes/UI/SandTable/SandTableMonsterBattleFrame.h"
#include "engine/scene/Host.h"
#include "server/Raid.h"
#include "server/SandTable.h"
#include "tests/support/GameTest.h"

namespace {

// On the sample server's Sand Table fields 1, 3, 6 and 8 give ink, 2 and 7 have a find, 4 is shared, and 5
// has guards.
struct SandTableTest : GameTest {
    SandTableTest() {
        enterMainCity();
        table->Clear();
    }
    ~SandTableTest() override {
        game->SetGameState(StateMainCity);
        table->Clear();
    }
    void open() {
        EXPECT_TRUE(player->GoToPuzzle());
        EXPECT_TRUE(until([this] { return table->IsOperateable() && table->GetField(Find)->IsActive(); }));
    }
    void goTo(int cell) {
        table->PickUpMapCell(cell);
        table->MoveTo(cell);
        EXPECT_TRUE(until([=, this] { return table->IsOperateable() && table->GetHeroCellID() == cell; }));
    }
    void attackGuards() {
        goTo(Guards);
        ASSERT_TRUE(Screens::isShown("SandTableMonsterFrame"));
        Screens::close("SandTableMonsterFrame", false);
        constexpr int lineup = 1;
        SandTableBattles::AttackSandTableMonster(lineup);
        ASSERT_TRUE(until([this] { return game->GetState() == StateSandTableMonster; }));
    }
    void returnToTable() {
        EXPECT_TRUE(player->GoToPuzzle());
        EXPECT_TRUE(until([this] { return table->IsOperateable(); }));
    }

    // --- Messages
    // Replaces the events that the sample server has sent: there is no chest, shop or boss.
    static void receiveNoEvents() { receive(MSG_RESP_SANDTABLEADVANCEDEVENT{}); }
    // A list of guards with a single team.
    static constexpr uint8_t Waiting = 0, Beaten = MSG_RESP_SANDTABLEVENT_TEMP::Over;
    static void receiveGuards(uint8_t state) {
        MSG_RESP_SANDTABLEECTYPE m{};
        m.count = 1;
        m.teams[0] = {.cell = Guards, .id = 3, .state = state};
        receive(m);
    }
    static void receiveChest(std::array<uint32_t, 3> prices) {
        MSG_RESP_UPDATECHESTINFO m{.chest = {.cell = Guards, .status = ChestInfo::Offered, .seconds = 600}};
        std::ranges::copy(prices, m.chest.prices);
        receive(m);
    }

    static constexpr int Ink = 1, Find = 2, Guards = 5;  // cells
    PuzzlePlayer* table = PuzzlePlayer::Instance();
};

// --- Fields

TEST_F(SandTableTest, the_map_is_complete_in_any_order_of_messages) {
    MSG_RESP_SANDTABLEBUILDINFO ink{};
    ink.count = 1;
    ink.fields[0] = {.cell = Ink, .level = 1, .stored = 40};
    receive(ink);  // it arrives before the map is open
    game->SetGameState(StateSandTable);
    EXPECT_TRUE(until([this] { return table->IsOperateable(); }));
    for (const auto& [cell, field] : table->fields())
        EXPECT_TRUE(field->IsActive()) << "field " << cell << " of type " << field->GetType();
    EXPECT_EQ(table->fields().size(), 9u);
}

TEST_F(SandTableTest, a_chosen_field_shows_the_path_and_each_step_takes_stamina) {
    open();
    receive(MSG_RESP_SP_INFO{.stamina = 2});
    constexpr int here = 0, missing = PuzzleMapRegion::Cells - 1;
    std::vector<int> way;
    EXPECT_EQ(table->MeasureMovePath(here, way), PuzzlePlayer::WayHere);
    EXPECT_EQ(table->MeasureMovePath(missing, way), PuzzlePlayer::WayNotNow);
    EXPECT_EQ(table->MeasureMovePath(Find, way), PuzzlePlayer::WayFree);
    table->PickUpMapCell(Find);
    EXPECT_EQ(table->GetPickedObject(), table->GetField(Find));

    server.requests.clear();
    table->MoveTo(Find);
    EXPECT_FALSE(table->CanMsgExcute());
    receive(MSG_RESP_SP_INFO{.stamina = 64, .cell = Find});  // handled when the hero has arrived
    EXPECT_EQ(table->stamina, 1);
    EXPECT_TRUE(until([this] { return table->CanMsgExcute(); }));
    EXPECT_EQ(table->stamina, 64);
    EXPECT_TRUE(Screens::isShown("STL_EventInfoFrame"));
    EXPECT_TRUE(until([this] { return server.count(Requests::MoveOnTable) == 1; }));
}

TEST_F(SandTableTest, the_open_window_of_a_field_is_updated) {
    open();
    auto* window = STAlertFrame::Instance();
    window->ShowFieldInfo(Ink);
    ASSERT_TRUE(window->IsShow());
    const auto shown = [&] { return textOf(window, "InfoCanvs.StockNum"); };
    receive(MSG_RESP_GAINSANDTABLEBUILDRES{.cell = Ink, .stored = 7});
    EXPECT_TRUE(shown().starts_with("7/")) << shown();
}

TEST_F(SandTableTest, another_players_field_stays_active_even_if_its_time_is_negative) {
    open();
    constexpr int64_t neighbour = 77;
    const auto shared = std::ranges::find_if(
        table->fields(), [](const auto& entry) { return entry.second->GetType() == SandTableField::Shared; });
    ASSERT_NE(shared, table->fields().end());
    MSG_RESP_SANDTABLEPVPFIELD m{};
    m.count = 1;
    m.fields[0] = {.id = 1, .owner = neighbour, .seconds = INT32_MIN + 1'000, .cell = uint8_t(shared->first)};
    receive(m);
    EXPECT_TRUE(until([&] { return shared->second->owner() == neighbour; }));
    constexpr int twoSeconds = 60;  // in frames; fields are updated once a second
    frames(twoSeconds);
    EXPECT_TRUE(shared->second->IsActive());
}

TEST_F(SandTableTest, a_new_owner_can_collect_even_a_small_amount_at_once) {
    open();
    const auto canBeTaken = [this](const auto& entry) {
        const auto* record = table->GetSandTablePvpFieldById(entry.first);
        return record && record->seconds >= SandTableRules::ProtectionSeconds;
    };
    ASSERT_TRUE(until([&] { return std::ranges::any_of(table->fields(), canBeTaken); }));
    const auto& [cell, field] = *std::ranges::find_if(table->fields(), canBeTaken);
    server.account().get<sample::SandTable>().cell = cell;
    SandTableBattles::AttackSandTablePlayer(table->GetSandTablePvpFieldById(cell)->id);
    ASSERT_TRUE(until([this] { return game->GetState() == StateSandTablePlayer; }));
    for (uint32_t foe = 0; foe <= UINT8_MAX; ++foe)  // reports all enemies as dead
        sample::handleEnemyLoss(server.account(), {.kind = LostHero, .id = foe});
    tap(SandTableMonsterBattleFrame::Instance(), "CanvasCenter.BtnEndBattle");
    ASSERT_TRUE(until([] { return Screens::isShown("SandTableMonsterBattleReportFrame"); }));
    Screens::close("SandTableMonsterBattleReportFrame", false);
    returnToTable();

    ASSERT_TRUE(until([&] { return table->IsOperateable() && field->IsOwer() && field->stored() > 0; }));
    EXPECT_TRUE(field->IsFullEnough());
    const int before = field->stored();
    ASSERT_TRUE(until([&] { return field->stored() > before; }));
    EXPECT_TRUE(field->IsFullEnough());
    const int ink = int(player->GetBlueEssence());
    EXPECT_TRUE(table->GainResource(field.get(), PuzzlePlayer::OnlyWorthwhile));
    EXPECT_TRUE(until([&] { return int(player->GetBlueEssence()) > ink; }));
    EXPECT_FALSE(field->IsFullEnough());
}

TEST_F(SandTableTest, one_tap_collects_from_all_fields_over_several_frames) {
    open();
    receive(MSG_RESP_SP_INFO{.stamina = 60, .exp = 3'000});  // at this level the table has more fields
    Screens::close("STAlertFrame", false);
    EXPECT_TRUE(until([this] { return table->IsOperateable(); }));
    constexpr int count = 10, inOneFrame = 9;
    MSG_RESP_SANDTABLEBUILDINFO ink{};
    std::vector<SandTableField*> fields;
    for (const auto& [cell, field] : table->fields())
        if (field->GetType() == SandTableField::Resource && ink.count < count) {
            ink.fields[ink.count++] = {.cell = int16_t(cell), .level = 1, .stored = 300};
            fields.push_back(field.get());
        }
    ASSERT_EQ(ink.count, count);
    receive(ink);
    frame(2);
    const auto empty = [&] { return std::ranges::count(fields, 0, &SandTableField::stored); };
    const uint32_t had = player->GetBlueEssence();
    player->SetBlueEssence(UINT32_MAX);  // no more fits
    EXPECT_FALSE(table->GainResource(fields.front(), PuzzlePlayer::OnlyWorthwhile));
    player->SetBlueEssence(had);
    EXPECT_TRUE(table->GainResource(fields.front(), PuzzlePlayer::OnlyWorthwhile));
    EXPECT_EQ(empty(), inOneFrame);
    table->update(0);
    EXPECT_EQ(empty(), count);
}

TEST_F(SandTableTest, a_new_login_while_the_map_appears_leads_to_the_town) {
    EXPECT_TRUE(player->GoToPuzzle());
    frame();
    engine::hostSleep(100'000);  // so long that the game logs in again
    ASSERT_TRUE(until(
        [this] { return server.count(Requests::LogInToGame) == 2 && game->GetState() == StateMainCity; }));
    EXPECT_FALSE(Screens::isShown("STMainFrame"));
}

TEST_F(SandTableTest, experience_is_never_negative) {
    receive(MSG_RESP_SP_INFO{.exp = INT32_MIN});
    EXPECT_EQ(table->exp, 0);
}

// --- Events

TEST_F(SandTableTest, a_chest_shows_its_boxes_and_disappears_with_the_last_one) {
    open();
    receiveNoEvents();
    receiveGuards(Beaten);
    receiveChest({1, 2, 3});
    const SandTableField* field = table->GetField(Guards);
    EXPECT_EQ(field->mark(), SandTableField::Chest);
    ASSERT_TRUE(field->GetNode());
    const engine::Node* count = NodeTips::find(field->GetNode(), Tip::Count);
    EXPECT_TRUE(count->isVisible());
    EXPECT_LT(count->getPositionY(), 0);  // on the boxes, not on the field behind them
    for (uint8_t box = 0; box < 3; ++box) {
        EXPECT_EQ(field->mark(), SandTableField::Chest);
        receive(MSG_RESP_CHESTOPEN{.box = box, .item = Hourglass5, .count = 1});
    }
    constexpr uint8_t missingBox = 200;
    receive(MSG_RESP_CHESTOPEN{.box = missingBox, .item = Hourglass5, .count = 1});
    EXPECT_EQ(field->mark(), SandTableField::NoMark);
    EXPECT_FALSE(field->GetNode());
}

TEST_F(SandTableTest, a_box_that_the_server_keeps_closed_costs_nothing) {
    open();
    constexpr uint32_t ink = 100, price = 30;
    player->SetBlueEssence(ink);
    receiveNoEvents();
    receiveChest({price, 40, 50});
    auto* chest = ST_StreasureChestFrame::Instance();
    chest->Show();
    ASSERT_TRUE(chest->IsShow());
    constexpr int firstBox = 0;
    chest->BuyItem(firstBox);
    chest->Refresh();  // the game does this after the warning of a full bag
    chest->BuyItem(firstBox);
    EXPECT_EQ(player->GetBlueEssence(), ink - price) << "a second tap pays nothing";
    chest->Close(false);
    chest->Show();
    receive(MSG_RESP_CHESTOPEN{.result = MSG_RESP_CHESTOPEN::Refused});
    EXPECT_EQ(player->GetBlueEssence(), ink);
}

TEST_F(SandTableTest, each_box_costs_more_than_the_last_even_before_that_has_opened) {
    open();
    constexpr uint32_t ink = 200;
    player->SetBlueEssence(ink);
    receiveNoEvents();
    receiveChest({30, 40, 50});
    auto* chest = ST_StreasureChestFrame::Instance();
    chest->Show();
    for (int box : {0, 1, 2}) chest->BuyItem(box);
    EXPECT_EQ(player->GetBlueEssence(), ink - 30 - 40 - 50);
}

TEST_F(SandTableTest, the_shop_closes_when_its_time_is_over) {
    open();
    receiveNoEvents();
    receive(MSG_RESP_UPDATERANDOMSHOPINFO{
        .count = 1,
        .goods =
            {{.id = 1, .item = CopperKey, .count = 1, .priceType = SandTableGoods::BlueInk, .unitPrice = 40}},
        .seconds = 3});
    Screens::show("ST_EventShopFrame");
    ASSERT_TRUE(Screens::isShown("ST_EventShopFrame"));
    EXPECT_TRUE(until([] { return !Screens::isShown("ST_EventShopFrame"); }));

    // Also while the player is asked whether he pays.
    receive(MSG_RESP_UPDATERANDOMSHOPINFO{
        .count = 1,
        .goods =
            {{.id = 1, .item = CopperKey, .count = 1, .priceType = SandTableGoods::Sparks, .unitPrice = 1}},
        .seconds = 3});
    Screens::show("ST_EventShopFrame");
    tap(Screens::get("ST_EventShopFrame"), "MainCanvas.SubListBox.0.ItemCanvas_2");
    tap(Screens::get("ST_EventShopFrame"), "CanvasPop.ComfirmBtn");
    ASSERT_TRUE(Screens::isShown("PayAlertFrame"));
    EXPECT_TRUE(until([] { return !Screens::isShown("PayAlertFrame"); }));
}

TEST_F(SandTableTest, an_event_appears_only_after_the_guards_are_beaten) {
    open();
    receiveNoEvents();
    receiveGuards(Waiting);
    // If the victory raises the player's level, the messages arrive in this order.
    receive(MSG_RESP_UPDATEADVANCEDEVENT{.cell = Guards});
    EXPECT_EQ(table->GetField(Guards)->mark(), SandTableField::NoMark);
    receiveGuards(Beaten);
    EXPECT_EQ(table->GetField(Guards)->mark(), SandTableField::Surprise);
}

TEST_F(SandTableTest, the_new_fields_of_a_level_are_shown_before_other_events) {
    open();
    constexpr size_t newFields = 4;
    constexpr int32_t secondLevel = 200;  // experience
    const size_t before = table->fields().size();
    Screens::show("GetRewardFrame");
    MSG_RESP_SANDTABLEADVANCEDEVENT_TRIGGER boss{};
    boss.kinds = boss.Boss;
    receive(boss);
    receive(MSG_RESP_SP_INFO{.stamina = 60, .exp = secondLevel});
    EXPECT_EQ(table->revealed().size(), newFields);
    EXPECT_FALSE(table->CanMsgExcute());
    receive(MSG_RESP_SP_INFO{.stamina = 33, .exp = secondLevel});  // handled when the fields have been shown
    EXPECT_EQ(table->stamina, 60);
    ASSERT_TRUE(Screens::isShown("STAlertFrame"));
    // The boss, who was announced before, has to wait until the reward and this window are closed.
    Screens::close("GetRewardFrame", false);
    constexpr int twoSeconds = 60;  // in frames
    frame(twoSeconds);
    Screens::close("STAlertFrame", false);
    EXPECT_TRUE(until([this] { return table->CanMsgExcute(); }));
    EXPECT_EQ(table->fields().size(), before + newFields);
    // The hero can also go to new fields that are still empty.
    for (const auto& [cell, field] : table->fields())
        EXPECT_TRUE(field->IsCompleted()) << "field " << cell << " of type " << field->GetType();
    EXPECT_TRUE(until([this] { return table->stamina == 33; }));
}

// --- Battles

TEST_F(SandTableTest, the_map_stays_as_it_is_during_a_battle_with_guards) {
    open();
    const SandTableField* field = table->GetField(Guards);
    ASSERT_EQ(field->GetType(), SandTableField::Monster);
    attackGuards();
    EXPECT_EQ(table->GetLoaderState(), PuzzlePlayer::InBackground);
    ASSERT_TRUE(Screens::isShown("SandTableMonsterBattleFrame"));
    EXPECT_TRUE(until([] { return Screens::isShown("SandTableMonsterBattleReportFrame"); }));
    Screens::close("SandTableMonsterBattleReportFrame", false);
    returnToTable();
    EXPECT_EQ(table->GetField(Guards), field);
    EXPECT_FALSE(Screens::isShown("SandTableMonsterBattleFrame"));
    game->SetGameState(StateMainCity);
    EXPECT_EQ(table->GetLoaderState(), PuzzlePlayer::Idle);
}

TEST_F(SandTableTest, after_a_victory_over_guards_the_event_on_their_field_is_shown) {
    open();
    receiveNoEvents();
    attackGuards();
    receiveGuards(Beaten);
    receive(MSG_RESP_UPDATEADVANCEDEVENT{.cell = Guards});
    const int chores = server.count(Requests::FinishChore);
    returnToTable();
    EXPECT_TRUE(until([this] { return table->GetField(Guards)->mark() == SandTableField::Surprise; }));
    EXPECT_EQ(server.count(Requests::FinishChore), chores + 1);
    EXPECT_TRUE(until([] { return isShown(STMainFrame::Instance(), "ButtomCanvas.FunctionBtn"); }));
}

TEST_F(SandTableTest, a_fight_whose_result_is_lost_leads_back_to_the_map) {
    open();
    server.answer(Requests::FinishBattle, [](const auto&) {});
    attackGuards();
    const auto fighters = [] { return SceneBattleProcessor::Instance()->policy.GetObjectNum(CampAttacker); };
    ASSERT_TRUE(until([=] { return fighters() > 0; }));
    receive(MSG_RESP_SAND_TABLE_PVP{});  // the result of another battle
    EXPECT_GT(fighters(), 0);
    tap(SandTableMonsterBattleFrame::Instance(), "CanvasCenter.BtnEndBattle");
    constexpr int aboutSevenSeconds = 200;  // after five seconds without a result the player can leave
    frame(aboutSevenSeconds);
    EXPECT_EQ(game->GetState(), StateSandTableMonster);
    tap(SandTableMonsterBattleFrame::Instance(), "CanvasCenter.BtnEndBattle");
    EXPECT_EQ(game->GetState(), StateSandTable);
    EXPECT_TRUE(until([this] { return table->IsOperateable(); }));
}

TEST_F(SandTableTest, a_request_for_a_missing_boss_does_not_block_the_next_battle) {
    open();
    constexpr int64_t noHelper = 0;
    SandTableBattles::AttackSandTableBoss(FreeAttack, noHelper);  // the town has had no boss yet
    ASSERT_EQ(player->GetBattleRequest(), BattleSandTableBoss);
    EXPECT_TRUE(until([this] { return !player->GetBattleRequest(); }));
    EXPECT_EQ(game->GetState(), StateSandTable);
    EXPECT_TRUE(table->IsOperateable());
}

}  // namespace
