// In a single frame, a thumb that scrolls slowly moves less than a thumb that rolls during a tap. Still it
// must not press any button, however often the phone reports its position.
#include "Classes/Net/Changes.h"
#include "Classes/UI/Barracks/BarracksFrame.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/UI/Ranks/RankFrame.h"
#include "Classes/UI/Shop/ShopFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "tests/support/GameTest.h"

namespace {

using engine::Point;

struct SlowScrollTest : GameTest {
    SlowScrollTest() { enterMainCity(); }
    ~SlowScrollTest() override { FrameManager::Instance()->CloseAllFrame(); }

    static constexpr int TwoSeconds = 60;  // frames

    // Scrolls for two seconds, during which the phone reports `steps` positions.
    void scroll(Point from, Point way, int steps) {
        down(from);
        for (int step = 1, framesDone = 0; step <= steps; ++step) {
            move(from + way * (float(step) / float(steps)));
            for (; framesDone < TwoSeconds * step / steps; ++framesDone) frame();
        }
        up(from + way);
        frame();
    }

    // Returns the working buttons of the last row that is completely visible.
    static std::vector<D_Control*> buttonsOf(const D_ListBox* list) {
        std::vector<D_Control*> buttons;
        for (int row = list->Count() - 1; row >= 0 && buttons.empty(); --row) {
            const D_Canvas* item = list->Data(row);
            const engine::Rect view = list->table()->viewInWorld();
            const Point low = item->toWorld({1, 1}),
                        high = item->toWorld({float(item->Width()) - 1, float(item->Height()) - 1});
            if (item->isEntered() && view.contains(low) && view.contains(high)) collectButtons(item, buttons);
        }
        return buttons;
    }
    static void collectButtons(const D_Canvas* canvas, std::vector<D_Control*>& buttons) {
        for (D_Control* control : canvas->controls()) {
            if (control->IsVisibleEx() && control->IsTouchEnable() && control->doesSomething())
                buttons.push_back(control);
            if (const auto* inner = dynamic_cast<const D_Canvas*>(control)) collectButtons(inner, buttons);
        }
    }
};

TEST_F(SlowScrollTest, slow_scrolling_presses_no_button) {
    const struct Case {
        const char* name;
        BaseFrame* screen;
        std::function<void()> open;
        const char* list;
    } cases[] = {
        {"attacks", RankFrame::Instance(), [] { RankFrame::Instance()->Show(RankFrame::Power); },
         "RankCanvas.RankList"},
        {"houses", ShopFrame::Instance(), [] { ShopFrame::Instance()->Show(ShopHouses); },
         "SubCanvas.SubListBox"},
        {"soldiers", BarracksFrame::Instance(),
         [this] {
             for (const auto& [id, building] : player->GetBuildingList())
                 if (building->isA(HouseKind::DrillYard)) BarracksFrame::Instance()->Show(id);
         },
         "CanvasMain.CanvasSoldier.ListBoxSoldier"},
    };
    for (const auto& [name, screen, open, path] : cases) {
        open();
        auto* list = control<D_ListBox>(screen, path);
        const auto scrollsAcross = [=] {
            return list->table()->getContentSize().width > list->table()->getViewSize().width;
        };
        const auto scrollsDown = [=] {
            return list->table()->getContentSize().height > list->table()->getViewSize().height;
        };
        ASSERT_TRUE(until([=] { return scrollsAcross() || scrollsDown(); })) << name;
        frame(20);
        const Point way = scrollsAcross() ? Point{-200, 0} : Point{0, 200};  // 17 mm
        const Point start = list->GetViewOffset();
        const int before = g_changes;
        const std::vector<D_Control*> buttons = buttonsOf(list);
        ASSERT_FALSE(buttons.empty()) << name;
        for (const D_Control* button : buttons)
            for (int steps : {12, 60, 240}) {
                SCOPED_TRACE(std::string(name) + ", " + button->GetName() + " in " + std::to_string(steps));
                scroll(middleOf(button), way, steps);
                EXPECT_GT((list->GetViewOffset() - start).length(), 100);
                EXPECT_EQ(g_changes, before);
                ASSERT_EQ(FrameManager::Instance()->GetFrontFrame(), screen);
                ASSERT_EQ(game->GetState(), StateMainCity);
                list->AdjustViewOffset(start);
                frame(TwoSeconds);
            }
        screen->Close();
    }
}

TEST_F(SlowScrollTest, a_tap_of_a_rolling_thumb_does_not_scroll_the_list) {
    RankFrame::Instance()->Show(RankFrame::Power);
    const auto* list = control<D_ListBox>(RankFrame::Instance(), "RankCanvas.RankList");
    const D_TableView* table = list->table();
    ASSERT_TRUE(until([=] { return table->getContentSize().height > table->getViewSize().height; }));
    frame(20);
    const Point start = list->GetViewOffset(), at = table->viewInWorld().origin + Point{60, 150};
    const Point rolled = at + Point{0, 11};  // a millimetre, in one step
    down(at);
    frame();
    move(rolled);
    frame();
    up(rolled);
    frame(TwoSeconds);
    EXPECT_EQ(list->GetViewOffset(), start);
}

}  // namespace
