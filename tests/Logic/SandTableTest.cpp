// The Sand Table: paths over its grid, its fields, and its events.
#include "Classes/Data/ItemKinds.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Logic/SandTable/SandTableBattles.h"
#include "Classes/Logic/scene/NodeTips.h"
#include "Classes/Logic/scene/PuzzleScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Net/NetCenter/BossRecords.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/SandTable/STAlertFrame.h"
#include "Classes/UI/SandTable/STMainFrame.h"
#include "Classes/UI/SandTable/ST_StreasureChestFrame.h"
#include "Classes/UI/SandTable/SandTableMonsterBattleFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "engine/scene/Host.h"
#include "server/Raid.h"
#include "server/SandTable.h"
#include "tests/support/GameTest.h"

namespace {

using Pos = PuzzleMapRegion::Pos;

int cellAt(int x, int y) { return PuzzleMapRegion::Point2PuzzleCell({x, y}); }

PuzzleMapRegion openRegion() {
    PuzzleMapRegion region;
    for (int cell = 0; cell < PuzzleMapRegion::Cells; ++cell) region.AddPuzzle(cell, true);
    return region;
}

TEST(PuzzleMapRegionTest, cells_are_numbered_in_a_spiral_around_the_middle) {
    const std::pair<int, Pos> known[] = {{0, {4, 4}}, {1, {3, 3}},  {4, {5, 4}},  {8, {3, 4}},
                                         {9, {2, 2}}, {24, {2, 3}}, {49, {0, 0}}, {80, {0, 1}}};
    for (auto [cell, at] : known) {
        SCOPED_TRACE(cell);
        Pos found;
        EXPECT_TRUE(PuzzleMapRegion::PuzzleCell2Point(cell, found));
        EXPECT_EQ(found, at);
        EXPECT_EQ(PuzzleMapRegion::Point2PuzzleCell(at), cell);
    }
    Pos none;
    EXPECT_FALSE(PuzzleMapRegion::PuzzleCell2Point(-1, none) || PuzzleMapRegion::PuzzleCell2Point(81, none));
    EXPECT_EQ(cellAt(9, 0), -1);
}

TEST(PuzzleMapRegionTest, the_shortest_path_goes_down_first_and_around_closed_cells) {
    PuzzleMapRegion region = openRegion();
    using Way = std::vector<int>;
    EXPECT_EQ(region.StartSearch(cellAt(4, 4), cellAt(5, 5)), (Way{cellAt(4, 5), cellAt(5, 5)}));
    EXPECT_EQ(region.StartSearch(cellAt(4, 4), cellAt(6, 4)), (Way{cellAt(5, 4), cellAt(6, 4)}));
    EXPECT_TRUE(region.StartSearch(3, 3).empty());

    // A corridor through the whole grid: the path has all of its 48 steps.
    for (int row = 1; row < 9; row += 2)
        for (int x = 0; x < 9; ++x) region.AddPuzzle(cellAt(x, row), x == (row % 4 == 1 ? 8 : 0));
    EXPECT_EQ(region.StartSearch(cellAt(0, 0), cellAt(8, 8)).size(), 48u);
    region.AddPuzzle(cellAt(8, 8), false);
    EXPECT_TRUE(region.StartSearch(cellAt(0, 0), cellAt(8, 8)).empty());
}

struct AreaTest : ScreenTest {
    AreaDetect::AreaDetectListener listener{
        [this](const std::vector<int>& cells) { layers.push_back(cells.size()); }, [this] { ++ended; }};
    std::vector<size_t> layers;
    int ended = 0;
};

TEST_F(AreaTest, reachable_cells_are_found_at_once_or_layer_by_layer) {
    const PuzzleMapRegion region = openRegion();
    const auto detect = engine::Ptr<AreaDetect>::adopt(new AreaDetect(region));
    detect->FindOnce(0, 3, listener);
    EXPECT_EQ(std::exchange(layers, {}), (std::vector<size_t>{25}));
    detect->FindOnce(0, 0, listener);
    EXPECT_EQ(std::exchange(layers, {}), (std::vector<size_t>{1}));
    EXPECT_EQ(std::exchange(ended, 0), 2);

    detect->FindLayer(0, 3, listener);
    frames(4);
    EXPECT_EQ(layers.size(), 1u);
    frames(10);
    EXPECT_EQ(std::exchange(layers, {}), (std::vector<size_t>{1, 4, 8, 12}));
    EXPECT_EQ(std::exchange(ended, 0), 1);
    detect->FindLayer(0, 3, listener);
    frames(4);
    detect->Stop();
    frames(10);
    EXPECT_EQ(layers.size(), 1u);
    EXPECT_EQ(ended, 0);
}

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
        game->SetGameState(StateSandTable);
        EXPECT_TRUE(until([this] { return table->IsOperateable() && table->GetField(Find)->IsActive(); }));
    }
    // The list of guards, with a single team.
    static MSG_RESP_SANDTABLEECTYPE guards(uint8_t state) {
        MSG_RESP_SANDTABLEECTYPE m{};
        m.count = 1;
        m.teams[0] = {.cell = Guards, .id = 3, .state = state};
        return m;
    }
    void goTo(int cell) {
        table->PickUpMapCell(cell);
        table->MoveTo(cell);
        EXPECT_TRUE(until([=, this] { return table->IsOperateable() && table->GetHeroCellID() == cell; }));
    }

    static constexpr int Ink = 1, Find = 2, Guards = 5;
    static constexpr uint8_t Waiting = 0, Beaten = MSG_RESP_SANDTABLEVENT_TEMP::Over;  // states of guards
    PuzzlePlayer* table = PuzzlePlayer::Instance();
};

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
    std::vector<int> way;
    EXPECT_EQ(table->MeasureMovePath(0, way), PuzzlePlayer::WayHere);
    EXPECT_EQ(table->MeasureMovePath(80, way), PuzzlePlayer::WayNotNow);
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
    const auto shared = std::ranges::find_if(
        table->fields(), [](const auto& entry) { return entry.second->GetType() == SandTableField::Shared; });
    ASSERT_NE(shared, table->fields().end());
    MSG_RESP_SANDTABLEPVPFIELD m{};
    m.count = 1;
    m.fields[0] = {.id = 1, .owner = 77, .seconds = INT32_MIN + 1'000, .cell = uint8_t(shared->first)};
    receive(m);
    EXPECT_TRUE(until([&] { return shared->second->owner() == 77; }));
    frames(60);  // fields are updated once a second
    EXPECT_TRUE(shared->second->IsActive());
}

TEST_F(SandTableTest, a_new_owner_can_collect_even_a_small_amount_at_once) {
    open();
    const auto isOpen = [this](const auto& entry) {
        const auto* record = table->GetSandTablePvpFieldById(entry.first);
        return record && record->seconds >= SandTableRules::ProtectionSeconds;
    };
    ASSERT_TRUE(until([&] { return std::ranges::any_of(table->fields(), isOpen); }));
    const auto& [cell, field] = *std::ranges::find_if(table->fields(), isOpen);
    server.account().get<sample::SandTable>().cell = cell;
    SandTableBattles::AttackSandTablePlayer(table->GetSandTablePvpFieldById(cell)->id);
    ASSERT_TRUE(until([this] { return game->GetState() == StateSandTablePlayer; }));
    for (uint32_t foe = 0; foe < 256; ++foe)
        sample::handleEnemyLoss(server.account(), {.kind = LostHero, .id = foe});
    tap(SandTableMonsterBattleFrame::Instance(), "CanvasCenter.BtnEndBattle");
    ASSERT_TRUE(until([] { return Screens::isShown("SandTableMonsterBattleReportFrame"); }));
    Screens::close("SandTableMonsterBattleReportFrame", false);
    player->GoToPuzzle();
    ASSERT_TRUE(until([&] { return table->IsOperateable() && field->IsOwer() && field->stored() > 0; }));
    EXPECT_TRUE(field->IsFullEnough());
    const double before = field->stored();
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
    MSG_RESP_SANDTABLEBUILDINFO ink{};
    Screens::close("STAlertFrame", false);
    EXPECT_TRUE(until([this] { return table->IsOperateable(); }));
    std::vector<SandTableField*> fields;
    for (const auto& [cell, field] : table->fields())
        if (field->GetType() == SandTableField::Resource && ink.count < 10) {
            ink.fields[ink.count++] = {.cell = int16_t(cell), .level = 1, .stored = 300};
            fields.push_back(field.get());
        }
    ASSERT_EQ(ink.count, 10);
    receive(ink);
    frame(2);
    server.requests.clear();
    const auto empty = [&] {
        return std::count_if(fields.begin(), fields.end(), [](auto* field) { return field->stored() == 0; });
    };
    const uint32_t had = player->GetBlueEssence();
    player->SetBlueEssence(UINT32_MAX);  // no more fits
    EXPECT_FALSE(table->GainResource(fields.front(), PuzzlePlayer::OnlyWorthwhile));
    player->SetBlueEssence(had);
    EXPECT_TRUE(table->GainResource(fields.front(), PuzzlePlayer::OnlyWorthwhile));
    EXPECT_EQ(empty(), 9);
    table->update(0);
    EXPECT_EQ(empty(), 10);
}

TEST_F(SandTableTest, a_chest_shows_its_boxes_and_disappears_with_the_last_one) {
    open();
    MSG_RESP_SANDTABLEADVANCEDEVENT guests{};
    receive(guests);
    receive(guards(Beaten));
    MSG_RESP_UPDATECHESTINFO news{
        .chest = {.cell = Guards, .status = ChestInfo::Offered, .prices = {1, 2, 3}, .seconds = 600}};
    receive(news);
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
    player->SetBlueEssence(100);
    receive(MSG_RESP_SANDTABLEADVANCEDEVENT{.head = {}});
    receive(MSG_RESP_UPDATECHESTINFO{
        .chest = {.cell = Guards, .status = ChestInfo::Offered, .prices = {30, 40, 50}, .seconds = 600}});
    auto* chest = ST_StreasureChestFrame::Instance();
    chest->Show();
    ASSERT_TRUE(chest->IsShow());
    chest->BuyItem(0);
    chest->Refresh();  // the game does this after the warning of a full bag
    chest->BuyItem(0);
    EXPECT_EQ(player->GetBlueEssence(), 70u) << "a second tap pays nothing";
    chest->Close(false);
    chest->Show();
    receive(MSG_RESP_CHESTOPEN{.result = MSG_RESP_CHESTOPEN::Refused});
    EXPECT_EQ(player->GetBlueEssence(), 100u);
}

TEST_F(SandTableTest, the_shop_closes_when_its_time_is_over) {
    open();
    receive(MSG_RESP_SANDTABLEADVANCEDEVENT{.head = {}});
    MSG_RESP_UPDATERANDOMSHOPINFO shop{
        .count = 1,
        .goods =
            {{.id = 1, .item = CopperKey, .count = 1, .priceType = SandTableGoods::BlueInk, .unitPrice = 40}},
        .seconds = 3};
    receive(shop);
    Screens::show("ST_EventShopFrame");
    ASSERT_TRUE(Screens::isShown("ST_EventShopFrame"));
    EXPECT_TRUE(until([] { return !Screens::isShown("ST_EventShopFrame"); }));
}

TEST_F(SandTableTest, an_event_appears_only_after_the_guards_are_beaten) {
    open();
    MSG_RESP_SANDTABLEADVANCEDEVENT guests{};
    receive(guests);
    receive(guards(Waiting));
    // If the victory raises the player's level, the messages arrive in this order.
    receive(MSG_RESP_UPDATEADVANCEDEVENT{.cell = Guards});
    EXPECT_EQ(table->GetField(Guards)->mark(), SandTableField::NoMark);
    receive(guards(Beaten));
    EXPECT_EQ(table->GetField(Guards)->mark(), SandTableField::Surprise);
}

TEST_F(SandTableTest, after_a_victory_over_guards_the_event_on_their_field_is_shown) {
    open();
    MSG_RESP_SANDTABLEADVANCEDEVENT guests{};
    receive(guests);
    goTo(Guards);
    Screens::close("SandTableMonsterFrame", false);
    SandTableBattles::AttackSandTableMonster(1);
    EXPECT_TRUE(until([this] { return game->GetState() == StateSandTableMonster; }));
    receive(guards(Beaten));
    receive(MSG_RESP_UPDATEADVANCEDEVENT{.cell = Guards});
    constexpr uint16_t didChore = 1911;
    const int chores = server.count(didChore);
    EXPECT_TRUE(player->GoToPuzzle());
    EXPECT_TRUE(until([this] { return table->GetField(Guards)->mark() == SandTableField::Surprise; }));
    EXPECT_EQ(server.count(didChore), chores + 1);
    EXPECT_TRUE(until([] { return isShown(STMainFrame::Instance(), "ButtomCanvas.FunctionBtn"); }));
}

TEST_F(SandTableTest, the_new_fields_of_a_level_are_shown_before_other_events) {
    open();
    const size_t before = table->fields().size();
    Screens::show("GetRewardFrame");
    MSG_RESP_SANDTABLEADVANCEDEVENT_TRIGGER boss{};
    boss.kinds = boss.Boss;
    receive(boss);
    receive(MSG_RESP_SP_INFO{.stamina = 60, .exp = 200});
    EXPECT_EQ(table->revealed().size(), 4u);
    EXPECT_FALSE(table->CanMsgExcute());
    receive(MSG_RESP_SP_INFO{.stamina = 33, .exp = 200});
    EXPECT_EQ(table->stamina, 60);
    ASSERT_TRUE(Screens::isShown("STAlertFrame"));
    // The boss, who was announced before, has to wait until the reward and this window are closed.
    Screens::close("GetRewardFrame", false);
    frame(60);
    Screens::close("STAlertFrame", false);
    EXPECT_TRUE(until([this] { return table->CanMsgExcute(); }));
    EXPECT_EQ(table->fields().size(), before + 4);
    // The hero can also go to new fields that are still empty.
    for (const auto& [cell, field] : table->fields())
        EXPECT_TRUE(field->IsCompleted()) << "field " << cell << " of type " << field->GetType();
    EXPECT_TRUE(until([this] { return table->stamina == 33; }));
}

TEST_F(SandTableTest, experience_is_never_negative) {
    receive(MSG_RESP_SP_INFO{.exp = INT32_MIN});
    EXPECT_EQ(table->exp, 0);
}

TEST_F(SandTableTest, the_map_stays_as_it_is_during_a_battle_with_guards) {
    open();
    const SandTableField* field = table->GetField(Guards);
    ASSERT_EQ(field->GetType(), SandTableField::Monster);
    goTo(Guards);
    ASSERT_TRUE(Screens::isShown("SandTableMonsterFrame"));
    Screens::close("SandTableMonsterFrame", false);
    SandTableBattles::AttackSandTableMonster(1);
    EXPECT_TRUE(until([this] { return game->GetState() == StateSandTableMonster; }));
    EXPECT_EQ(table->GetLoaderState(), PuzzlePlayer::InBackground);
    ASSERT_TRUE(Screens::isShown("SandTableMonsterBattleFrame"));
    EXPECT_TRUE(until([] { return Screens::isShown("SandTableMonsterBattleReportFrame"); }));
    Screens::close("SandTableMonsterBattleReportFrame", false);
    EXPECT_TRUE(player->GoToPuzzle());
    EXPECT_TRUE(until([this] { return table->IsOperateable(); }));
    EXPECT_EQ(table->GetField(Guards), field);
    EXPECT_FALSE(Screens::isShown("SandTableMonsterBattleFrame"));
    game->SetGameState(StateMainCity);
    EXPECT_EQ(table->GetLoaderState(), PuzzlePlayer::Idle);
}

TEST_F(SandTableTest, a_fight_whose_result_is_lost_leads_back_to_the_map) {
    open();
    goTo(Guards);
    Screens::close("SandTableMonsterFrame", false);
    server.answer(Requests::FinishBattle, [](const auto&) {});
    SandTableBattles::AttackSandTableMonster(1);
    ASSERT_TRUE(until([this] { return game->GetState() == StateSandTableMonster; }));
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
