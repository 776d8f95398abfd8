// Fields in which the player types.
#include "Classes/Platform/base/Languages.h"
#include "Classes/Widgets/D_EditBox.h"
#include "Classes/Widgets/D_Label.h"
#include "WidgetTest.h"

using namespace engine;

namespace {

class TextFieldTest : public WidgetTest {
protected:
    TextFieldTest() { g_strFontRoot = "font/"; }

    // A field at the bottom left of the window.
    D_EditBox* box(float width) { return add<D_EditBox>(width, 23.f); }
    static void type(const std::string& text) {
        hostText(text);
        frames();
    }
    static void backspace() {
        hostBackspace();
        frames();
    }
    static constexpr Point InTheBox{10, 10}, Elsewhere{500, 500};
};

}  // namespace

TEST_F(TextFieldTest, typing_stops_at_the_length_limit_without_splitting_a_character) {
    D_EditBox* edit = box(300);
    edit->setInputMaxLength(8);
    tap(InTheBox);
    type("a\u00E9\n\U0001F35C!more");  // 1 + 2 + 4 + 1 bytes
    EXPECT_EQ(edit->GetText(), "a\u00E9\U0001F35C!");
    backspace();
    backspace();
    EXPECT_EQ(edit->GetText(), "a\u00E9");
    edit->SetText("abcdefg\u00E9");
    EXPECT_EQ(edit->GetText(), "abcdefg");
}

TEST_F(TextFieldTest, a_field_for_numbers_accepts_only_digits) {
    D_EditBox* edit = box(300);
    edit->SetNumberOnly(true);
    tap(InTheBox);
    type("1a2 3");
    EXPECT_EQ(edit->GetText(), "123");
}

TEST_F(TextFieldTest, only_the_open_field_receives_text) {
    D_EditBox* edit = box(300);
    tap(InTheBox);
    type("123");
    tap(Elsewhere);
    type("4");
    EXPECT_EQ(edit->GetText(), "123");
    edit->SetEditEnable(false);
    tap(InTheBox);
    type("4");
    EXPECT_EQ(edit->GetText(), "123");
}

TEST_F(TextFieldTest, the_enter_key_ends_typing_and_presses_the_fields_button) {
    D_EditBox* edit = box(300);
    D_Canvas* send = append(touchable({400, 300, 100, 100}));
    Events events;
    events.listen(send);
    edit->setEnterButton(send->GetName());
    tap(InTheBox);
    type("soup\nwith bread");  // pasted
    EXPECT_EQ(events.count(EvtClick), 0);
    type("\n");
    EXPECT_EQ(events.count(EvtClick), 1);
    type("!");
    EXPECT_EQ(edit->GetText(), "soupwith bread");
    send->SetEnabled(false);
    tap(InTheBox);
    type("\n");
    EXPECT_EQ(events.count(EvtClick), 1);
}

TEST_F(TextFieldTest, a_menu_over_a_field_gets_the_touch) {
    D_EditBox* edit = box(300);
    append(touchable({0, 0, 100, 23}));  // this control covers a third of the field
    tap(InTheBox);
    type("a");
    EXPECT_EQ(edit->GetText(), "");
    tap({200, 10});
    type("b");
    EXPECT_EQ(edit->GetText(), "b");
}

TEST_F(TextFieldTest, a_field_opens_wherever_its_box_is_touched_and_closes_with_any_other_touch) {
    constexpr int overOthers = -11;  // like a window with another one open behind it
    empty()->SetEvtPriority(overOthers);
    const Point margin{14, 17};
    auto* edit = add<D_EditBox>(290.f, 60.f, margin.x, margin.y);
    append(touchable({400, 300, 100, 100}));
    frames();
    const Point besideTheBox{100, 66};
    for (Point at : {Point{20, 5}, Point{280, 55}, besideTheBox}) {
        tap(at);
        type("a");
        tap({450, 350});  // taps another control
        type("b");
    }
    EXPECT_EQ(edit->GetText(), "aaa");
}

TEST_F(TextFieldTest, a_field_is_mirrored_for_languages_read_from_right_to_left) {
    D_EditBox* edit = box(300);
    edit->SetTip("abc");
    const auto& parts = edit->field()->children();
    ASSERT_EQ(parts.size(), 2u);
    const Node* caret = parts[0];
    auto* hint = dynamic_cast<D_Label*>(parts[1]);
    const auto expectIn = [&](uint8_t language, float caretX, D_TextAlignmentH alignment) {
        g_Lang = language;
        m_frame->GetRoot()->ReflashFont();
        EXPECT_EQ(caret->getPositionX(), caretX);
        EXPECT_EQ(hint->GetHorizontalAlignment(), alignment);
    };
    expectIn(Language::Arabic, 300, AlignRight);
    expectIn(Language::English, 0, AlignLeft);
}

TEST_F(TextFieldTest, a_field_shows_the_end_of_a_long_text) {
    D_EditBox* edit = box(100);
    const std::string text(60, 'm');
    edit->SetText(text);
    EXPECT_LE(edit->field()->getContentSize().width, 100);
    const auto shown = [&] { return edit->field()->Label::getText(); };
    const size_t length = shown().size();
    EXPECT_LT(length, text.size());
    tap(InTheBox);
    for (size_t i = 0; i < length; ++i) backspace();
    EXPECT_EQ(edit->GetText().size(), text.size() - length);
    EXPECT_FALSE(shown().empty());
}
