// The Fog Road: from the town to a stage, through its battle, and home with stars; then a sweep.
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/Items.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/Dungeons/Dungeons.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Bag/GetRewardFrame.h"
#include "Classes/UI/Bag/ItemUsePopFrame.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "Classes/UI/Battle/BattleReportFrame.h"
#include "Classes/UI/Dungeons/CleanHeroSetting.h"
#include "Classes/UI/Dungeons/DungenMainFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "server/Barracks.h"
#include "server/Raid.h"
#include "tests/support/GameTest.h"

namespace {

constexpr int FirstValley = 1, SecondValley = 2;
// Ids of stages. The player has passed all stages before `Town`.
constexpr uint16_t LastOfFirst = 8, Town = 204, AfterTown = 205;

struct DungeonScreenTest : GameTest {
    DungeonScreenTest() { enterMainCity(); }
    ~DungeonScreenTest() override {
        road->Close();
        battle->Close();
        game->SetGameState(StateMainCity);
    }
    // Returns the list of valleys.
    D_ListBox* doors() { return control<D_ListBox>(road, "CanvasMain.ListBoxDungen"); }
    bool isOpen(int door) { return doors()->Data(door)->Find("CanvasItem")->IsTouchEnable(); }
    // Returns a stage of the valley that is shown. A closed stage is found by its negative id.
    D_Canvas* stage(int id) {
        auto* map = control<D_ListBox>(road, "CanvasSub.ListBoxSub");
        return map->Count() ? dynamic_cast<D_Canvas*>(map->Data(0)->GetControl(std::to_string(id))) : nullptr;
    }

    // Opens the Fog Road from the town.
    void openRoad() {
        tap(GameFrame::Instance(), "AttackCanvas.AttackImg");
        tap(GameFrame::Instance(), "ShowAttackMoreBtnCanvas.DungenCanvas");
        ASSERT_TRUE(road->IsShow());
    }
    // Chooses a stage of the valley, and starts its battle with a second tap.
    void setOut(int valley, int to) {
        road->ShowSubByGroupId(valley);
        for (int taps = 0; taps < 2; ++taps, frame(30)) tap(stage(to));
    }
    // Sends all soldiers, side by side.
    void sendAll() {
        for (int place = 0, sent = 0; sent >= 0; ++place) {
            float x = 1400 + 48 * float(place % 40), y = 2560 + 24 * float(place % 40);
            sent = battle->SendSoldier(x, y);
        }
    }

    DungenMainFrame* road = DungenMainFrame::Instance();
    BattleFrame* battle = BattleFrame::Instance();
};

TEST_F(DungeonScreenTest, a_second_tap_on_a_stage_starts_its_battle) {
    openRoad();
    ASSERT_EQ(doors()->Count(), 3);
    EXPECT_TRUE(isOpen(0));
    EXPECT_TRUE(isOpen(1));
    EXPECT_FALSE(isOpen(2));  // the second valley isn't passed yet

    road->ShowSubByGroupId(FirstValley);
    ASSERT_TRUE(stage(LastOfFirst));
    road->ShowSubByGroupId(SecondValley);
    EXPECT_FALSE(stage(LastOfFirst));  // the list shows only the second valley
    ASSERT_TRUE(stage(Town));
    EXPECT_TRUE(stage(-AfterTown));  // this stage is still closed
    doubleTap(stage(Town));
    EXPECT_EQ(server.count(Requests::EnterDungeon), 0) << "he has only chosen it";
    frame(30);  // without this pause, the next tap would count as a repetition
    EXPECT_TRUE(isShown(road, "CanvasSub.ButtomCanvas"));
    EXPECT_TRUE(isHidden(road, "CanvasSub.ButtomCanvas.CanvasClean"));
    tap(stage(Town));
    ASSERT_TRUE(until([this] { return game->GetState() == StateDungeon; }));
    EXPECT_EQ(server.count(Requests::EnterDungeon), 1);
    EXPECT_FALSE(road->IsShow());
    EXPECT_EQ(DungePlayer::Instance()->GetName(), dungeonTables().GetDungenInfo(Town)->GetName());
    EXPECT_GT(DungePlayer::Instance()->GetStorageMoney(), 0);
    constexpr int groundOfValley = 52;
    EXPECT_EQ(SceneManager::GetInstance()->GetCurScene()->GetMapId(), groundOfValley);
}

TEST_F(DungeonScreenTest, a_victory_earns_stars_and_opens_the_next_stage) {
    // Adds enough soldiers to defeat any stage of the second valley.
    constexpr uint16_t added = 100;
    auto& [yard, soldiers] = *server.account().get<sample::Barracks>().soldiers.begin();
    soldiers[Panhead] += added;
    player->AddTrainedSoldiers(yard, Panhead, added);
    openRoad();
    setOut(SecondValley, Town);
    ASSERT_TRUE(until([this] { return game->GetState() == StateDungeon; }));
    frame(10);
    sendAll();
    BattleReportFrame* report = BattleReportFrame::Instance();
    for (int i = 0; i < 4 && !report->IsShow(); ++i)  // the battle may last longer than `until` waits
        until([=] { return report->IsShow(); });
    EXPECT_TRUE(SceneBattleProcessor::Instance()->policy.sides[CampDefender].heroes.empty());
    ASSERT_TRUE(report->IsShow());
    EXPECT_EQ(playerDungeons->GetDungensStar(Town), Dungeons::MostStars);
    const auto* fallen = control<D_ListBox>(report, "CanvasRight.ListBoxBattle");
    EXPECT_EQ(fallen->Data(0)->Find<D_Label>("Fallen_2.LabelNum")->GetText(), "Lv10");

    // The player goes on tapping at the place where the exit appears. The report must stay open.
    const auto* exit = control<D_Control>(report, "ExitBtn");
    const float below = report->layout()->GetRoot()->getPositionY();
    const engine::Point at = exit->toWorld({float(exit->Width()) / 2, float(exit->Height()) / 2 - below});
    const auto touch = [&](int between) {
        down(at);
        frame(2);
        up(at);
        frame(between);
    };
    for (int taps = 0; taps < 10; ++taps) touch(12);  // too slowly for a double tap
    EXPECT_TRUE(report->IsShow());
    frame(30);
    touch(2);
    EXPECT_EQ(game->GetState(), StateMainCity);
    road->ShowSubByGroupId(SecondValley);
    EXPECT_TRUE(stage(AfterTown));
}

TEST_F(DungeonScreenTest, destroying_the_main_building_earns_a_second_star) {
    constexpr uint16_t parlour = 22;  // the main building's kind
    openRoad();
    setOut(SecondValley, Town);
    ASSERT_TRUE(until([this] { return game->GetState() == StateDungeon; }));
    const Building* house = DungePlayer::Instance()->GetBuildingByBaseId(parlour);
    ASSERT_TRUE(house);
    frame(10);
    engine::Point edge{1400, 2560};
    ASSERT_GE(battle->SendSoldier(edge.x, edge.y), 0);
    // So much of the town is destroyed; without the main building that is worth one star.
    constexpr int8_t percent = 60;
    sample::handleEnemyLoss(
        server.account(), {.value = house->GetID(), .kind = LostBuilding, .id = parlour, .percent = percent});
    player->FinishAttack();
    EXPECT_TRUE(until([] { return playerDungeons->GetDungensStar(Town) == 2; }));
}

TEST_F(DungeonScreenTest, stars_that_arrive_late_count_for_the_stage_that_earned_them) {
    const auto enter = [this](int valley, int to) {
        road->Show();
        setOut(valley, to);
        ASSERT_TRUE(until([this] { return battle->GetStatus() == BattlePrepares; }));
    };
    enter(SecondValley, Town);
    battle->SetStatus(BattleRuns);
    leaveWithoutResult(battle);
    enter(FirstValley, LastOfFirst);
    const int before = playerDungeons->GetDungensStarSum();
    constexpr uint8_t allDestroyed = 100;  // percent
    receive(MSG_RESP_FINISHBATTLE{.head = {}, .result = allDestroyed});
    EXPECT_EQ(playerDungeons->GetDungensStar(Town), Dungeons::MostStars);
    EXPECT_EQ(playerDungeons->GetDungensStarSum(), before + Dungeons::MostStars);
    EXPECT_EQ(battle->GetStatus(), BattlePrepares);
}

TEST_F(DungeonScreenTest, the_next_chest_appears_after_the_rewards_are_closed) {
    road->Show();
    road->ShowSubByGroupId(FirstValley);
    const char* chest = "CanvasSub.RewardCanvas";
    tap(road, chest);
    EXPECT_TRUE(isHidden(road, chest));
    ASSERT_TRUE(until([] { return GetRewardFrame::Instance()->IsShow(); }));
    Stage::Instance()->keyBackClicked();
    EXPECT_FALSE(GetRewardFrame::Instance()->IsShow());
    EXPECT_TRUE(isShown(road, chest));
}

TEST_F(DungeonScreenTest, a_sweep_sends_the_chosen_heroes_and_pays_at_once) {
    constexpr int lostHero = 99;  // a hero whom the player no longer has
    const int attempts = player->GetEctypeNum();
    UserLocalData::Instance()->heroes(LocalSweepHeroes) = {1, 2, lostHero};
    CleanHeroSetting::Instance()->Show(SweepsDungeon, LastOfFirst);
    const int money = player->GetMoney();
    for (int taps = 0; taps < 2; ++taps)  // the second tap is ignored
        tap(CleanHeroSetting::Instance(), "CanvsMain.CanvasRight.CanvasStart");
    ASSERT_TRUE(until([] { return BattleReportFrame::Instance()->IsShow(); }));
    EXPECT_FALSE(CleanHeroSetting::Instance()->IsShow());
    ASSERT_EQ(server.count(Requests::SweepDungeon), 1);
    const auto sent =
        std::ranges::find(server.requests, uint16_t(Requests::SweepDungeon), &SampleServer::Request::id);
    constexpr size_t heroesAt = 12;  // here the request has the number of heroes, and then their ids
    EXPECT_EQ(sent->bytes.substr(heroesAt, 4), std::string("\2\1\2\0", 4));
    EXPECT_EQ(player->GetEctypeNum(), attempts - 1);
    EXPECT_TRUE(until([&] { return player->GetMoney() > money; }));
    tap(BattleReportFrame::Instance(), "CleanCanvs.ExitBtn");
    EXPECT_TRUE(road->IsShow());
    EXPECT_EQ(textOf(GameFrame::Instance(), "PlayerBaseInfo.AttrCanvs.MoneyCanvs.Label"),
              amountText(int(player->GetMoney())));
    // Without attempts, a tap offers a ticket for new ones.
    player->SetEctypeNum(0);
    road->ShowDungeon(DungeonsNormal);
    tap(road, "CanvasMain.CanvasTop");
    ASSERT_TRUE(ItemUsePopFrame::Instance()->IsShow());
    tap(ItemUsePopFrame::Instance(), "CanvasInfo.UseBtn");
    EXPECT_TRUE(until([&] { return player->GetEctypeNum() == attempts; }));
}

TEST_F(DungeonScreenTest, the_report_of_a_late_sweep_waits_until_the_player_has_closed_his_window) {
    BaseFrame* report = BattleReportFrame::Instance();
    server.links[player->GetUserId()].delay = 1'000;  // milliseconds
    UserLocalData::Instance()->heroes(LocalSweepHeroes) = {1};
    CleanHeroSetting::Instance()->Show(SweepsDungeon, LastOfFirst);
    tap(CleanHeroSetting::Instance(), "CanvsMain.CanvasRight.CanvasStart");
    Screens::show("EmailFrame");
    frame(90);
    EXPECT_FALSE(report->IsShow());
    // If the player returns to the Fog Road, he sees the report there.
    Screens::show("DungenMainFrame");
    ASSERT_TRUE(until([=] { return report->IsShow(); }));
    tap(report, "CleanCanvs.CleanBtn");
    Screens::show("EmailFrame");
    frame(90);
    constexpr bool animated = true;
    Screens::close("EmailFrame", animated);
    ASSERT_TRUE(until([=] { return report->IsShow(); }));
    // Without another attempt, "Once more" leads back to the town and its music.
    player->SetEctypeNum(0);
    CItemMgr::Instance()->setCount({SweepTicket, 0});
    tap(report, "CleanCanvs.CleanBtn");
    EXPECT_FALSE(report->IsShow());
    EXPECT_EQ(AudioManager::Instance()->music(), uint16_t(Music::Home));
}

TEST_F(DungeonScreenTest, buying_attempts_leaves_the_dungeon_screen_open) {
    CItemMgr::Instance()->setCount({SweepTicket, 0});
    player->SetEctypeNum(0);
    road->ShowDungeon(DungeonsNormal);
    tap(road, "CanvasMain.CanvasTop");
    ASSERT_TRUE(PayAlertFrame::Instance()->IsShow());
    payNow();
    EXPECT_TRUE(until([&] { return player->GetEctypeNum() > 0; }));
    EXPECT_EQ(server.count(Requests::BuyDungeonTry), 1);
    EXPECT_TRUE(road->IsShow());
}

}  // namespace
