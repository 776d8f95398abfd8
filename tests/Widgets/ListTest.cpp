// Lists: which items are in the scene, taps and drags, the four fill orders, and reused items.
#include <set>

#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_ResImage.h"
#include "WidgetTest.h"

using namespace engine;

namespace {

// A list of 200 x 300 with items of 200 x 50, so that six are visible. One that scrolls to the side is 300
// x 200, with items of 50 x 200.
class ListTest : public WidgetTest {
protected:
    ~ListTest() override { g_explainResource = nullptr; }

    D_ListBox* list(int direction = ScrollView::Down) {
        const bool isDown = direction == ScrollView::Down;
        auto* list = makeControl<D_ListBox>(isDown ? 200.f : 300.f, isDown ? 300.f : 200.f, direction);
        list->setPosition(100, Bottom);
        auto* item = isDown ? makeControl<D_Canvas>(200.f, RowHeight) : makeControl<D_Canvas>(50.f, 200.f);
        item->SetTouchEnable(true);
        auto* text = makeControl<D_Label>(40.f, 40.f);
        text->SetText("?");
        item->Append(text, "Text");
        auto* lid = makeControl<D_Canvas>(20.f, 20.f);
        lid->SetTouchEnable(true);
        item->Append(lid, "Lid");
        EXPECT_TRUE(list->SetTemplate(item));
        return append(list);
    }
    // Returns a list with this number of rows. `events` records their clicks and other events.
    D_ListBox* listWithEvents(int rows) {
        D_ListBox* list = this->list();
        list->Build(rows);
        for (D_Canvas* row : list->GetItems()) {
            row->SetClickSound(0);  // as in screens, only taps click a row
            events.listen(row);
        }
        return list;
    }
    static int inScene(D_ListBox* list) {
        return int(std::ranges::count_if(list->GetItems(), &D_Canvas::isEntered));
    }

    // Heights in the window.
    static constexpr float RowHeight = 50, Bottom = 100, Top = 400;
    static float bottomOf(const D_Canvas* row) { return row->toWorld({0, 0}).y; }
    static float topOf(const D_Canvas* row) { return row->toWorld({0, RowHeight}).y; }
    static constexpr Point OnFirstRow{200, 380}, InTheMiddle{200, 200};

    Events events;
};

}  // namespace

TEST_F(ListTest, only_items_in_sight_are_in_the_scene) {
    D_ListBox* rows = list();
    ASSERT_TRUE(rows->Build(500));
    EXPECT_EQ(rows->Count(), 500);
    EXPECT_LE(inScene(rows), 7);
    EXPECT_TRUE(rows->Data(0)->isEntered());
    EXPECT_FALSE(rows->Data(499)->isEntered());
    rows->AdjustViewAtIndex(250);
    EXPECT_LE(inScene(rows), 8);
    EXPECT_FALSE(rows->Data(0)->isEntered());
    EXPECT_TRUE(rows->Data(250)->isEntered());
    EXPECT_FLOAT_EQ(topOf(rows->Data(250)), Top);
    for (bool visible : {false, true}) {
        rows->setVisible(visible);
        EXPECT_EQ(rows->Data(250)->isEntered(), visible);
    }
}

TEST_F(ListTest, a_list_without_a_template_still_creates_rows) {
    auto* bare = makeControl<D_ListBox>(200.f, 300.f);
    empty()->Append(bare, "Bare");
    ASSERT_NE(bare->Append(), nullptr);
    bare->Append()->SetText("Name", "Tilda");
    EXPECT_TRUE(bare->Build(3));
    EXPECT_NE(bare->Data(2), nullptr);
}

TEST_F(ListTest, a_tap_clicks_and_a_drag_does_not) {
    D_ListBox* rows = list();
    rows->Build(20);
    std::vector<bool> clicked;
    for (D_Canvas* item : rows->GetItems())
        item->AppendEvent(EvtClick, bind(&events, [&](D_Control*) { clicked.push_back(rows->IsClicked()); }));
    tap(OnFirstRow);
    EXPECT_THAT(clicked, testing::ElementsAre(true));
    const float before = rows->GetViewOffset().y;
    drag(InTheMiddle, InTheMiddle + Point{0, 30}, 3);
    EXPECT_FALSE(rows->IsClicked());
    EXPECT_GT(rows->GetViewOffset().y, before);
    for (size_t i = 1; i < clicked.size(); ++i) EXPECT_FALSE(clicked[i]);
}

TEST_F(ListTest, the_distance_that_a_finger_moves_decides_between_tap_and_drag) {
    listWithEvents(20);
    const auto clicks = [&](float way, int steps) {
        events.seen.clear();
        drag(InTheMiddle, InTheMiddle + Point{0, way}, steps);
        frames(60);  // until the list has stopped
        return events.count(EvtClick);
    };
    for (int steps : {1, 12, 60}) {
        EXPECT_EQ(clicks(100, steps), 0) << steps;
        EXPECT_EQ(events.count(EvtHeld), 0) << steps;
        EXPECT_EQ(clicks(12, steps), 1) << steps;  // a thumb rolls
    }
}

TEST_F(ListTest, a_pressed_row_springs_back_when_the_finger_scrolls) {
    const D_Canvas* row = listWithEvents(20)->Data(0);
    const auto isPressed = [row] { return row->getScale() < 1; };
    down(OnFirstRow);
    EXPECT_TRUE(isPressed());
    move(OnFirstRow + Point{0, -10});
    EXPECT_TRUE(isPressed());
    move(OnFirstRow + Point{0, -20});
    EXPECT_FALSE(isPressed());
    up(OnFirstRow + Point{0, -20});
}

TEST_F(ListTest, rolling_in_one_direction_and_then_dragging_in_the_other_is_a_drag) {
    listWithEvents(20);
    down(InTheMiddle);
    for (float y : {-12, -2, 8}) move(InTheMiddle + Point{0, y});
    up(InTheMiddle + Point{0, 8});
    pause();
    EXPECT_EQ(events.count(EvtClick), 0);
}

TEST_F(ListTest, a_tap_that_stops_a_moving_list_selects_nothing) {
    listWithEvents(100);
    for (const bool hasPaused : {false, true}) {
        drag(InTheMiddle, InTheMiddle + Point{0, 100}, 3);
        if (hasPaused) pause();  // the list seems to stand still
        events.seen.clear();
        tap(InTheMiddle);
        EXPECT_EQ(events.count(EvtClick), hasPaused);
    }
}

TEST_F(ListTest, a_list_that_does_not_scroll_also_tells_taps_from_drags) {
    listWithEvents(2);
    drag({200, 360}, {200, 395}, 60);  // the finger stays on the first row
    EXPECT_EQ(events.count(EvtClick), 0);
    EXPECT_EQ(events.count(EvtHeld), 0);
    tap({200, 360});
    EXPECT_EQ(events.count(EvtClick), 1);
}

TEST_F(ListTest, a_tap_on_a_resource_explains_it_also_in_reused_rows) {
    auto* rows = makeControl<D_ListBox>(200.f, 300.f);
    auto* item = makeControl<D_Canvas>(200.f, RowHeight);
    auto* icon = makeControl<D_ResImage>(40.f, 40.f);
    icon->SetTouchEnable(true);
    item->Append(icon, "Icon");
    rows->SetTemplate(item);
    append(rows);

    std::vector<int> explained;
    g_explainResource = [&](int resource) { explained.push_back(resource); };
    for (int resource : {1, 2}) {
        rows->Build(20);
        rows->Data(0)->Find<D_ResImage>("Icon")->SetResID(resource);
        pause();
        tap(middle(rows->Data(0)->Find("Icon")));
    }
    EXPECT_THAT(explained, testing::ElementsAre(1, 2));
    const Point icons = middle(rows->Data(3)->Find("Icon"));
    drag(icons, icons + Point{0, 60}, 3);
    EXPECT_EQ(explained.size(), 2u);
}

TEST_F(ListTest, a_rebuilt_list_uses_its_items_again_without_their_handlers) {
    D_ListBox* rows = list();
    rows->Build(10);
    const std::vector<D_Canvas*> before(rows->GetItems().begin(), rows->GetItems().end());
    for (D_Canvas* item : before) {
        events.listen(item);
        item->Find<D_Label>("Text")->SetText("used");
        item->GetControl("Lid")->setVisible(false);
        item->GetControl("Lid")->SetScaleFixed(0.5);
    }
    rows->RemoveAll();
    EXPECT_EQ(rows->Count(), 0);
    EXPECT_EQ(rows->Data(0), nullptr);
    for (int i = 0; i < 10; ++i) EXPECT_EQ(rows->Append(), before[i]);
    EXPECT_EQ(rows->Data(3)->Find<D_Label>("Text")->GetText(), "used");
    EXPECT_TRUE(rows->Data(3)->GetControl("Lid")->isVisible());
    EXPECT_EQ(rows->Data(3)->GetControl("Lid")->getScale(), 0.5f);
    tap(OnFirstRow);
    EXPECT_EQ(events.count(EvtClick), 0);
    rows->Build(5);
    EXPECT_EQ(rows->Data(0), before[0]);
    EXPECT_EQ(rows->GetFreeItems().size(), 5u);
    EXPECT_FALSE(rows->Build(-1));
    EXPECT_EQ(rows->Count(), 5);
}

TEST_F(ListTest, a_click_may_empty_and_refill_the_list) {
    struct Screen : Ref {
        D_ListBox* rows;
        int refills = 0, laterHandlers = 0;
        void refill(D_Control*) {
            ++refills;
            rows->RemoveAll();
            for (int i = 0; i < 3; ++i) rows->Append()->AppendEvent(EvtClick, this, &Screen::refill);
        }
        void later(D_Control*) { ++laterHandlers; }
    } screen;
    screen.rows = list();
    screen.refill(nullptr);
    for (D_Canvas* item : screen.rows->GetItems()) item->AppendEvent(EvtClick, &screen, &Screen::later);
    tap(OnFirstRow);
    EXPECT_EQ(screen.refills, 2);
    EXPECT_EQ(screen.laterHandlers, 0);  // these handlers were removed with the rows
}

TEST_F(ListTest, items_fill_the_list_in_four_orders) {
    constexpr int Down = ScrollView::Down, Across = ScrollView::Across;
    struct {
        int direction;
        D_TableViewHFillOrder across;
        D_TableViewVFillOrder down;
        Point first, second, last;  // corners in the window
    } cases[] = {
        {Down, FillLeftRight, FillTopDown, {100, 350}, {100, 300}, {100, 100}},
        {Down, FillRightLeft, FillTopDown, {100, 350}, {100, 300}, {100, 100}},
        {Down, FillLeftRight, FillBottomUp, {100, 100}, {100, 150}, {100, 350}},
        {Across, FillLeftRight, FillTopDown, {100, 100}, {150, 100}, {350, 100}},
        {Across, FillRightLeft, FillTopDown, {350, 100}, {300, 100}, {100, 100}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message()
                     << "direction " << c.direction << ", across " << c.across << ", down " << c.down);
        m_frame.reset();
        D_ListBox* items = list(c.direction);
        items->table()->SetTableViewHFillOrder(c.across);
        items->table()->SetTableViewVFillOrder(c.down);
        items->Build(10);
        EXPECT_EQ(items->Data(0)->toWorld({0, 0}), c.first);
        EXPECT_EQ(items->Data(1)->toWorld({0, 0}), c.second);
        constexpr bool toEnd = true;
        items->table()->ReflashOffset(toEnd);
        EXPECT_TRUE(items->Data(9)->isEntered());
        EXPECT_FALSE(items->Data(0)->isEntered());
        // A removed item leaves no gap, at either end.
        items->Remove(0);
        EXPECT_EQ(items->Data(8)->toWorld({0, 0}), c.last);
        items->AdjustViewAtIndex(0);
        items->Remove(8);
        EXPECT_EQ(items->Data(0)->toWorld({0, 0}), c.first);
    }
}

TEST_F(ListTest, short_lists_do_not_scroll) {
    D_ListBox* rows = list();
    rows->Build(3);
    drag(OnFirstRow, InTheMiddle);
    EXPECT_FLOAT_EQ(topOf(rows->Data(0)), Top);
}

TEST_F(ListTest, removals_leave_no_gap_and_a_rebuilt_list_keeps_its_place) {
    D_ListBox* rows = list();
    rows->Build(10);
    rows->AdjustViewOffset({0, 0});  // scrolls to the last row
    rows->Remove(9);
    EXPECT_FLOAT_EQ(bottomOf(rows->Data(8)), Bottom);
    rows->AdjustViewAtIndex(2);
    const Point offset = rows->GetViewOffset();
    constexpr bool restore = true;
    rows->Build(9, restore, offset);
    EXPECT_EQ(rows->GetViewOffset(), offset);
}

TEST_F(ListTest, a_list_dragged_past_its_end_comes_back) {
    D_ListBox* rows = list();
    rows->Build(7);
    const Point from{200, 120}, to{200, 390};
    for (int steps : {3, 10, 100})
        for (int rests : {0, 10}) {  // frames for which the finger rests before it is lifted
            down(from);
            for (int i = 1; i <= steps; ++i) move(from + (to - from) * (float(i) / float(steps)));
            EXPECT_GT(bottomOf(rows->Data(6)), Bottom + 10);
            frames(rests);
            up(to);
            pause();
            EXPECT_FLOAT_EQ(bottomOf(rows->Data(6)), Bottom) << steps << ", " << rests;
        }
}

TEST_F(ListTest, a_list_pulled_as_far_as_it_goes_only_returns) {
    D_ListBox* rows = list();
    rows->Build(60);
    const Point from{200, 390}, to{200, 110.3f};
    down(from);
    for (int i = 1; i <= 10; ++i) move(from + (to - from) * (float(i) / 10));
    const float pulled = topOf(rows->Data(0));
    EXPECT_LT(pulled, Top - 10);
    up(to);
    EXPECT_GE(topOf(rows->Data(0)), pulled);
    pause();
    EXPECT_FLOAT_EQ(topOf(rows->Data(0)), Top);
}

TEST_F(ListTest, a_tap_does_not_move_a_short_chat) {
    D_ListBox* talk = list();
    constexpr bool toEnd = true;
    for (int i = 0; i < 2; ++i) talk->Append(toEnd);
    const D_Canvas *first = talk->Data(0), *last = talk->Data(1);
    talk->Data(1)->SetClickSound(0);
    events.listen(talk->Data(1));
    ASSERT_FLOAT_EQ(bottomOf(last), Bottom);
    drag({200, 120}, {200, 130});  // the thumb only rolls
    pause();
    EXPECT_EQ(events.count(EvtClick), 1);
    EXPECT_FLOAT_EQ(bottomOf(last), Bottom);
    drag({200, 120}, {200, 160});
    EXPECT_FLOAT_EQ(topOf(first), Top);
}

TEST_F(ListTest, two_fingers_that_start_on_one_spot_do_not_break_the_list) {
    D_ListBox* rows = list();
    rows->Build(20);
    const float y = float(m_height) - 200;  // counted from the top of the window
    hostTouch(TouchDispatcher::Down, 0, 200, y);
    hostTouch(TouchDispatcher::Down, 1, 200, y);
    frames();
    hostTouch(TouchDispatcher::Moved, 1, 260, y);
    frames();
    EXPECT_TRUE(std::isfinite(rows->GetViewOffset().y));
    EXPECT_TRUE(std::isfinite(rows->Data(0)->toWorld({0, 0}).y));
    hostTouch(TouchDispatcher::Up, 0, 200, y);
    hostTouch(TouchDispatcher::Up, 1, 260, y);
    frames();
}

TEST_F(ListTest, handlers_are_told_which_items_become_visible_or_hidden) {
    D_ListBox* rows = list();
    std::set<int> seen, gone;
    const auto note = [&](int event, std::set<int>& items) {
        rows->AppendEvent(event, bind(&events, [rows, &items](D_Control* item) {
                              items.insert(rows->GetItemPos(static_cast<D_Canvas*>(item)));
                          }));
    };
    note(EvtInSight, seen);
    note(EvtOutOfSight, gone);
    rows->Build(20);
    seen.clear();
    gone.clear();
    rows->AdjustViewAtIndex(10);
    EXPECT_TRUE(seen.contains(10));
    EXPECT_TRUE(gone.contains(0));
    EXPECT_FALSE(seen.contains(0));
}
