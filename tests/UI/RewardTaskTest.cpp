// The Notice Board: donations for its tasks, and its renewal after a day.
#include "Classes/Data/ItemKinds.h"
#include "Classes/Logic/Pets/Player_Pet.h"
#include "Classes/Logic/RewardTask/RewardTasks.h"
#include "Classes/Logic/Town/Spells.h"
#include "Classes/Logic/scene/HillSigns.h"
#include "Classes/Logic/scene/NodeTips.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/NetCenter/RewardTaskMessages.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/RewardTask/DraughtFrame.h"
#include "Classes/UI/RewardTask/RewardAlertFrame.h"
#include "Classes/UI/RewardTask/RewardTaskFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/Time.h"
#include "server/Bag.h"
#include "server/Feature.h"
#include "server/Purse.h"
#include "server/RewardTask.h"
#include "tests/support/GameTest.h"

namespace {

// Tasks by their ids.
enum : uint16_t {
    WinStage = 10101,
    WinRaid = 10301,
    CookSpell = 10701,
    FillPoorBox = 11001,
    FillPoorBoxThrice = 11003,  // the board never has this task
    SendHands = 11101,          // the player gives soldiers for this task
};
constexpr int PoorBoxPrice = 5'000;  // coins that the poor box takes

constexpr const char *CollectButton = "CanvasMain_1.InfoCanvs.GetCanvas",
                     *GoButton = "CanvasMain_1.InfoCanvs.GoCanvas",
                     *FinishButton = "CanvasMain_1.InfoCanvs.NeedCanvas";

struct RewardTaskTest : GameTest {
    RewardTaskTest() {
        enterMainCity();
        until([] { return rewardTasks->state() == RewardTasks::Running; });
    }
    ~RewardTaskTest() override {
        for (const char* screen : {"RewardAlertFrame", "DraughtFrame", "RewardTaskFrame", "PayAlertFrame"})
            Screens::close(screen, false);
    }
    // Puts new tasks on the notice board, which stay there longer than a test takes.
    void openNewBoard() {
        const double usual = std::exchange(sample::longestWait, sample::Hour);
        sample::renewBoard(server.account());
        ASSERT_TRUE(until([] { return rewardTasks->countdown() > sample::Hour / 2; }));
        sample::longestWait = usual;
    }
    // Taps a task in the window, which has to be open.
    void choose(uint16_t id) {
        const auto& tasks = rewardTasks->tasks();
        const auto cell = std::distance(tasks.begin(), tasks.find(id)) + 1;
        tap(board, "CanvasMain_1.Tasks.CanvasItem_" + std::to_string(cell));
    }
    static INode* sign() {
        return SceneManager::GetInstance()->GetSelfScene()->map()->GetMapNode(NoticeBoard);
    }
    static void tapOnTheHill() {
        SceneManager::GetInstance()->GetSelfScene()->MapTouched(NoticeGround, 0, 0, nullptr);
    }
    static ExtBattleTask task(uint16_t id) {
        ExtBattleTask found;
        rewardTasks->GetNormalRewardTask(id, found);
        return found;
    }
    RewardTaskFrame* board = RewardTaskFrame::Instance();
};

}  // namespace

TEST_F(RewardTaskTest, a_completed_task_gives_a_reward_and_is_marked_in_the_town) {
    EXPECT_EQ(rewardTasks->boardLook(), BoardHasReward);
    EXPECT_TRUE(NodeTips::find(sign(), Tip::Gather));
    tapOnTheHill();
    ASSERT_TRUE(board->IsShow());
    const int money = player->GetMoney();
    const auto draws = [] { return int(Player_Pet::Instance()->GetPetGashaponInfo().draws); };
    const int drawsBefore = draws();
    choose(WinStage);
    tap(board, CollectButton);
    ASSERT_TRUE(RewardAlertFrame::Instance()->IsShow());
    tap(RewardAlertFrame::Instance(), "CanvasMain.SubMitCanvas");
    EXPECT_TRUE(board->IsShow());
    ASSERT_TRUE(until([&] { return player->GetMoney() > money; }));
    EXPECT_TRUE(until([&] { return draws() == drawsBefore + 1; })) << "another egg can be drawn";
    EXPECT_TRUE(until([] { return rewardTasks->boardLook() == BoardOpen; }));
    EXPECT_TRUE(until([] { return !NodeTips::find(sign(), Tip::Gather); }));
}

TEST_F(RewardTaskTest, soldiers_can_be_donated_to_a_task) {
    constexpr int donated = 3;  // so many soldiers are enough for the task
    const auto soldiersInTown = [this] {
        int sum = 0;
        for (const auto& [yard, soldiers] : player->GetTrainedSoldiers())
            for (auto [soldier, count] : soldiers) sum += count;
        return sum;
    };
    openNewBoard();
    const int before = soldiersInTown();
    Screens::show("RewardTaskFrame", {});
    choose(SendHands);
    tap(board, GoButton);
    DraughtFrame* draught = DraughtFrame::Instance();
    ASSERT_TRUE(draught->IsShow());
    auto* offer = control<D_ListBox>(draught, "CanvasSoldier.ListBoxSoldier");
    const auto offered = [=] { return offer->Data(0)->Find<D_Label>("ItemCanvas.LabelNum")->GetText(); };
    for (int i = 0; i < donated; ++i) tap(offer->Data(0)->Find("ItemCanvas"));
    const std::string rest = offered();
    tap(draught, "DonateCanvs");
    EXPECT_EQ(offered(), rest) << "who is on his way can't be sent twice";
    ASSERT_TRUE(until([] { return task(SendHands).done; }));
    EXPECT_EQ(offered(), rest);
    EXPECT_EQ(soldiersInTown(), before - donated);
    tap(draught, "CloseImg");
    EXPECT_TRUE(board->IsShow());
    EXPECT_TRUE(isShown(board, CollectButton));
}

TEST_F(RewardTaskTest, the_question_about_a_donation_names_its_amount) {
    openNewBoard();
    Screens::show("RewardTaskFrame", {});
    choose(FillPoorBox);
    tap(board, GoButton);
    EXPECT_EQ(textOf(AlertFrame::Instance(), "CanvasMain.TipLabel"), "Give 5\u202F000 coins.");
    AlertFrame::Instance()->Close();
}

TEST_F(RewardTaskTest, a_donation_is_accepted_once_and_only_for_its_task) {
    constexpr float pause = 6;  // seconds until an equal request may be sent again
    openNewBoard();
    const int money = player->GetMoney();
    for (uint16_t id : {FillPoorBoxThrice, WinRaid, FillPoorBox, FillPoorBox}) {
        RequestDonateresourcetask(id);
        seconds(pause);
    }
    EXPECT_TRUE(until([] { return task(FillPoorBox).done; }));
    EXPECT_EQ(player->GetMoney(), money - PoorBoxPrice);
    EXPECT_EQ(server.account().get<sample::Purse>()[sample::Coins], money - PoorBoxPrice);
}

TEST_F(RewardTaskTest, collecting_all_rewards_early_earns_a_bonus) {
    openNewBoard();
    constexpr int enough = 200;  // enough progress for each task
    const auto kindOf = [](uint16_t id) { return id / 100; };
    for (const auto& [id, task] : rewardTasks->tasks())
        sample::advanceTasks(server.account(), kindOf(id), enough);
    const auto areAll = [](uint8_t ExtBattleTask::*doneOrCollected) {
        return std::ranges::all_of(rewardTasks->tasks(),
                                   [=](const auto& entry) { return entry.second.*doneOrCollected > 0; });
    };
    ASSERT_TRUE(until([=] { return areAll(&ExtBattleTask::done); }));
    for (const auto& [id, task] : rewardTasks->tasks()) RequestGainbattletaskaward(id);
    ASSERT_TRUE(until([=] { return areAll(&ExtBattleTask::collected); }));
    RewardAlertFrame* award = RewardAlertFrame::Instance();
    frame(10);
    EXPECT_FALSE(award->IsShow()) << "the board's own gifts still wait";
    const int tickets = sample::countOf(server.account(), SweepTicket);
    RequestGainbattletaskaward(rewardTasks->milestone()->id);
    ASSERT_TRUE(until([=] { return award->IsShow(); }));
    EXPECT_EQ(sample::countOf(server.account(), SweepTicket), tickets + 3) << "the last of its gifts";
    const int promised = std::stoi(textOf(award, "CanvasMain.Rewards.Reward_1.Num"));
    const int ribbons = int(player->GetHonorPoint());
    EXPECT_GT(promised, 0);
    tap(award, "CanvasMain.SubMitCanvas");
    EXPECT_TRUE(until([&] { return int(player->GetHonorPoint()) == ribbons + promised; }));
}

TEST_F(RewardTaskTest, making_a_spell_completes_its_task) {
    constexpr int hotPepper = 1;  // id of the spell
    openNewBoard();
    EXPECT_FALSE(task(CookSpell).done);
    playerSpells->BuyMagicProps(hotPepper);
    EXPECT_TRUE(until([] { return task(CookSpell).done; }));
}

TEST_F(RewardTaskTest, the_amount_that_a_task_needs_grows_with_the_player) {
    receive(MSG_RESP_EXTBATTLETASKINFO{.state = RewardTasks::Running,
                                       .count = 2,
                                       .seconds = 100,
                                       .scale = 10,
                                       .tasks = {{.id = WinStage}, {.id = WinRaid}}});
    EXPECT_EQ(rewardTasks->GetNeedNum("power%30,4"), 75) << "30 / 4 * scale";
    EXPECT_EQ(rewardTasks->GetNeedNum("power%30,4,5"), 75 + 5);
    EXPECT_EQ(rewardTasks->GetNeedNum("power%30,4", {.perTask = true}), 75 * 2);
    EXPECT_EQ(rewardTasks->GetNeedNum("power%1,1000"), 1) << "never less";
    for (const char* unusable : {"", "30", "power%30,0", "30,4"})
        EXPECT_EQ(rewardTasks->GetNeedNum(unusable), -1);
}

TEST_F(RewardTaskTest, items_can_finish_open_tasks_but_not_replace_them) {
    EXPECT_FALSE(Shortcuts::go(From::Bag, NewTaskSlip));
    EXPECT_FALSE(Screens::isShown("RewardTaskFrame"));
    EXPECT_TRUE(Shortcuts::go(From::Bag, DoneStamp));
    EXPECT_TRUE(Screens::isShown("RewardTaskFrame"));
    Screens::close("RewardTaskFrame", false);
}

TEST_F(RewardTaskTest, during_the_pause_new_tasks_have_a_price) {
    receive(MSG_RESP_EXTBATTLETASKINFO{
        .state = RewardTasks::Pausing, .user = player->GetUserId(), .seconds = 100, .scale = 10});
    const auto markAt = [] { return NodeTips::find(sign(), Tip::Mark)->getPosition(); };
    const engine::Point before = markAt();
    seconds(2);
    EXPECT_EQ(markAt(), before) << "the mark doesn't move";
    tapOnTheHill();
    EXPECT_FALSE(board->IsShow());
    EXPECT_TRUE(PayAlertFrame::Instance()->IsShow());
}

TEST_F(RewardTaskTest, the_end_of_the_tasks_is_announced_only_on_the_open_board) {
    for (bool isOpen : {false, true}) {
        SCOPED_TRACE(isOpen);
        RequestBattletaskguide();  // the server sends the current board
        ASSERT_TRUE(until([] { return rewardTasks->countdown() > 1; }));
        Screens::show("RewardTaskFrame", {});
        if (!isOpen) board->Close();
        seconds(float(rewardTasks->countdown()) + 1.5f);
        EXPECT_EQ(alert(), isOpen ? AlertTasksGone : 0);
    }
}

TEST_F(RewardTaskTest, a_task_that_was_taken_down_cannot_be_finished_for_sparks) {
    openNewBoard();
    Screens::show("RewardTaskFrame", {});
    choose(WinRaid);
    tap(board, FinishButton);
    ASSERT_TRUE(PayAlertFrame::Instance()->IsShow());
    receive(MSG_RESP_EXTBATTLETASKINFO{
        .state = RewardTasks::Pausing, .user = player->GetUserId(), .seconds = 100, .scale = 10});
    EXPECT_FALSE(PayAlertFrame::Instance()->IsShow());
    EXPECT_EQ(alert(), AlertTasksGone);
}

TEST_F(RewardTaskTest, a_new_day_resets_the_number_of_tasks_finished_by_paying) {
    openNewBoard();
    RequestSpeedbattletask(WinRaid);
    ASSERT_TRUE(until([] { return rewardTasks->quickFinishes == 1; }));
    constexpr int notSent = -1;
    rewardTasks->quickFinishes = notSent;
    engine::Time::step(sample::ms(sample::Day));
    ASSERT_TRUE(until([] { return rewardTasks->quickFinishes != notSent && rewardTasks->state() > 0; }));
    EXPECT_EQ(rewardTasks->quickFinishes, 0);
}

TEST_F(RewardTaskTest, after_a_day_of_absence_the_board_has_new_tasks) {
    openNewBoard();
    std::vector<int16_t> states;  // the state of each board that the server sends
    server.sent = [&](const std::string& bytes) {
        const Message message({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
        using Board = MSG_RESP_EXTBATTLETASKINFO;
        if (message.id() == numberOf<Board>) states.push_back(message.as<Board>().state);
    };
    engine::Time::step(sample::ms(sample::Day));
    ASSERT_TRUE(until([&] { return !states.empty(); }));
    frame(10);
    server.sent = nullptr;  // the server still sends messages after the test
    for (int16_t state : states) EXPECT_EQ(state, RewardTasks::Running);
}
