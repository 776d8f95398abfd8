// A hasty thumb slides while it taps. Buttons that pay, attack or end something ignore such a tap, unless the
// thumb only rolled.
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Town/Training.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/UI/Barracks/BarracksFrame.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/HomeLayout/EditFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/Shop/ShopFrame.h"
#include "Classes/UI/Town/BuildUpgradeFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "tests/support/GameTest.h"

namespace {

using engine::Point;

struct HastyThumbTest : GameTest {
    HastyThumbTest() { enterMainCity(); }
    ~HastyThumbTest() override { FrameManager::Instance()->CloseAllFrame(); }

    // Runs frames for a second: until windows have opened or closed, and the next tap isn't a double tap.
    void pause() { frame(30); }

    // Moves the finger, and lifts it at `to`. On the way the phone reports `steps` positions.
    void slide(Point from, Point to, int steps) {
        down(from);
        frame();
        for (int step = 1; step <= steps; ++step) {
            move(from + (to - from) * (float(step) / float(steps)));
            frame();
        }
        up(to);
        pause();
    }

    // Opens the first town that the player could attack.
    void lookForATown() {
        tap(GameFrame::Instance(), "AttackCanvas.AttackImg");
        tap(GameFrame::Instance(), "ShowAttackMoreBtnCanvas.AttackCanvas");
        ASSERT_TRUE(until([this] { return game->GetState() == StateRaid; }));
    }

    Building* drillYard() const { return player->GetSoldierBuildings().front(); }
};

TEST_F(HastyThumbTest, a_sliding_tap_neither_pays_nor_ends_anything) {
    Building* yard = drillYard();
    const struct Deed {
        const char* name;
        BaseFrame* screen;
        std::function<void()> open;
        const char* button;
        std::function<bool()> isDone;
    } deeds[] = {
        {"a house is raised", BuildUpgradeFrame::Instance(),
         [&] { BuildUpgradeFrame::Instance()->Show(yard, BuildUpgradeFrame::Upgrade); },
         "CanvasMain.CanvasUpgrade.UpgradeBtn", [] { return !BuildUpgradeFrame::Instance()->IsShow(); }},
        {"sparks are paid", PayAlertFrame::Instance(),
         [&] { PayAlertFrame::Instance()->DoPay(PayCredits, 40, PayFinishWork, {yard->GetID()}); },
         "CanvasMain.SubMitCanvas", [] { return !PayAlertFrame::Instance()->IsShow(); }},
        {"a house is taken down", AlertFrame::Instance(),
         [&] {
             Alerts::ask(AlertRemoveBuilding, {yard->GetID(), yard->GetBaseID()});
         },
         "CanvasMain.SubMitCanvas", [] { return alert() == 0; }},
        {"the next town is paid", BattleFrame::Instance(), [&] { lookForATown(); }, "CanvasNext",
         [&] { return server.count(Requests::RaidTown) == 2; }},
        {"the fight ends", BattleFrame::Instance(), [] {}, "CanvasCenter.BtnEndBattle",
         [&] { return game->GetState() == StateMainCity; }},
    };
    for (const Deed& deed : deeds) {
        SCOPED_TRACE(deed.name);
        deed.open();
        auto* button = control<D_Control>(deed.screen, deed.button);
        ASSERT_TRUE(until([=] { return button->IsVisibleEx() && button->IsTouchEnable(); }));
        pause();
        const Point middle = middleOf(button), half{50, 0};  // 8.5 mm from end to end
        for (int steps : {0, 1, 8}) {
            slide(middle - half, middle + half, steps);
            EXPECT_FALSE(deed.isDone()) << steps;
        }
        EXPECT_EQ(button->getScale(), 1) << "it stays pressed";
        // A slow tap that rolls by a millimetre works.
        const Point rolled = middle + Point{11, 0};
        down(middle);
        frame(15);
        move(rolled);
        frame(15);
        up(rolled);
        frame();
        ASSERT_TRUE(until(deed.isDone));
        pause();
    }
}

TEST_F(HastyThumbTest, taking_a_rock_away_needs_a_clean_tap) {
    EditFrame::Instance()->Show();
    EXPECT_TRUE(EditFrame::Instance()->get("ButtomCanvas.DeleteBtn")->IsFinal());
}

// The display of the balance looks like a price, but a tap there costs nothing. So it reacts to a sliding
// tap.
TEST_F(HastyThumbTest, a_sliding_tap_on_the_balance_opens_the_shop) {
    pause();
    const Point purse = middleOf(control<D_Control>(GameFrame::Instance(), "PlayerBaseInfo.CashCanvs"));
    slide(purse - Point{30, 0}, purse + Point{30, 0}, 4);
    EXPECT_TRUE(ShopFrame::Instance()->IsShow());
}

// All taps count, since nothing new has appeared below the finger.
TEST_F(HastyThumbTest, repeated_taps_on_the_same_card_all_count) {
    const int place = drillYard()->GetID();
    ASSERT_TRUE(until([=, this] { return player->GetTrainedSoldiers().count(place); }));
    const auto trained = player->GetTrainedSoldiers().at(place);
    for (const auto& [soldier, count] : trained)
        player->AddTrainedSoldiers(place, soldier, -count);  // makes space for others
    BarracksFrame* screen = BarracksFrame::Instance();
    screen->Show(place);
    D_Control* card =
        control<D_ListBox>(screen, "CanvasMain.CanvasSoldier.ListBoxSoldier")->Data(0)->Find("ItemCanvas");
    pause();
    const auto ordered = [=] { return playerTraining->queuedSpace(place); };
    constexpr int taps = 4;
    for (int rhythm : {5, 9, 13, 17}) {  // frames from tap to tap: 0.17 to 0.57 seconds
        const int before = ordered();
        for (int i = 0; i < taps; ++i) {
            down(middleOf(card));
            frame(2);
            up(middleOf(card));
            frame(rhythm - 2);
        }
        EXPECT_EQ(ordered(), before + taps) << rhythm;
        pause();
    }
}

// A button that neither pays, attacks nor ends anything works if the finger is lifted inside it.
TEST_F(HastyThumbTest, a_sliding_tap_still_closes_a_window) {
    BuildUpgradeFrame* window = BuildUpgradeFrame::Instance();
    window->Show(drillYard(), BuildUpgradeFrame::Information);
    pause();
    const Point cross = middleOf(control<D_Control>(window, "CloseImg"));
    slide(cross - Point{10, 10}, cross + Point{10, 10}, 4);
    EXPECT_FALSE(window->IsShow());
}

}  // namespace
