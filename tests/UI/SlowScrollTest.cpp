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

    // Scrolls for two seconds, during which the phone reports `steps` positions.
    void scroll(Point from, Point way, int steps) {
        constexpr int frames = 60;
        down(from);
        for (int step = 1, shown = 0; step <= steps; ++step) {
            const Point at = from + way * (float(step) / float(steps));
            move(at);
            for (; shown < frames * step / steps; ++shown) frame();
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
            if (item->isEntered() && view.contains(low) && view.contains(high)) collect(item, buttons);
        }
        return buttons;
    }
    static void collect(const D_Canvas* canvas, std::vector<D_Control*>& buttons) {
        for (D_Control* control : canvas->controls()) {
            if (control->IsVisibleEx() && control->IsTouchEnable() && control->doesSomething())
                buttons.push_back(control);
            if (const auto* inner = dynamic_cast<const D_Canvas*>(control)) collect(inner, buttons);
        }
    }
};

TEST_F(SlowScrollTest, slow_scrolling_presses_no_button) {
    const struct Shelf {
        const char* name;
        std::function<BaseFrame*()> open;
        const char* list;
    } shelves[] = {
        {"attacks", [] { return RankFrame::Instance()->Show(RankFrame::Power), RankFrame::Instance(); },
         "RankCanvas.RankList"},
        {"houses", [] { return ShopFrame::Instance()->Show(ShopHouses), ShopFrame::Instance(); },
         "SubCanvas.SubListBox"},
        {"soldiers",
         [this]() -> BaseFrame* {
             for (const auto& [id, building] : player->GetBuildingList())
                 if (building->isA(HouseKind::DrillYard)) BarracksFrame::Instance()->Show(id);
             return BarracksFrame::Instance();
         },
         "CanvasMain.CanvasSoldier.ListBoxSoldier"},
    };
    for (const Shelf& shelf : shelves) {
        BaseFrame* screen = shelf.open();
        auto* list = control<D_ListBox>(screen, shelf.list);
        const auto room = [=] {
            const engine::Size view = list->table()->getViewSize(), content = list->table()->getContentSize();
            return engine::Size{view.width - content.width, view.height - content.height};
        };
        ASSERT_TRUE(until([=] { return room().width < 0 || room().height < 0; })) << shelf.name;
        frame(20);
        const Point way = room().width < 0 ? Point{-200, 0} : Point{0, 200};  // 17 mm
        const Point start = list->GetViewOffset();
        const int before = g_changes;
        const std::vector<D_Control*> buttons = buttonsOf(list);
        ASSERT_FALSE(buttons.empty()) << shelf.name;
        for (const D_Control* button : buttons)
            for (int steps : {12, 60, 240}) {
                SCOPED_TRACE(std::string(shelf.name) + ", " + button->GetName() + " in " +
                             std::to_string(steps));
                scroll(middleOf(button), way, steps);
                EXPECT_GT((list->GetViewOffset() - start).length(), 100);
                EXPECT_EQ(g_changes, before);
                ASSERT_EQ(FrameManager::Instance()->GetFrontFrame(), screen);
                ASSERT_EQ(game->GetState(), StateMainCity);
                list->AdjustViewOffset(start, false);
                frame(60);
            }
        screen->Close();
    }
}

TEST_F(SlowScrollTest, a_tap_of_a_rolling_thumb_does_not_scroll_the_list) {
    RankFrame::Instance()->Show(RankFrame::Power);
    auto* list = control<D_ListBox>(RankFrame::Instance(), "RankCanvas.RankList");
    ASSERT_TRUE(
        until([=] { return list->table()->getViewSize().height < list->table()->getContentSize().height; }));
    frame(20);
    const Point start = list->GetViewOffset(), at = list->table()->viewInWorld().origin + Point{60, 150};
    const Point rolled = at + Point{0, 11};  // a millimetre, in one step
    down(at);
    frame();
    move(rolled);
    frame();
    up(rolled);
    frame();
    frame(60);
    EXPECT_EQ(list->GetViewOffset(), start);
}

}  // namespace
