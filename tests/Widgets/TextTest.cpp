// Labels, text fields and long texts.
#include "Classes/Platform/base/Languages.h"
#include "Classes/Widgets/D_EditBox.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_LabelBMFont.h"
#include "Classes/Widgets/LabelManager.h"
#include "Classes/Widgets/QZScrollLabel.h"
#include "WidgetTest.h"

using namespace engine;

namespace {

class TextTest : public WidgetTest {
protected:
    TextTest() { g_strFontRoot = "font/"; }
    ~TextTest() override {
        g_Lang = Language::NoneYet;
        g_IsFontTTF = false;
    }
    void add(D_Control* control) {
        if (!m_frame) empty();
        m_frame->Append(control, "Control" + std::to_string(m_frame->ControlEnd() - m_frame->ControlBegin()));
    }
    // font/test.fnt: lines of 20, every glyph 10 wide.
    D_Label* label(float width, float height, float size) {
        auto* label = makeControl<D_Label>(width, height);
        label->SetBmpFont("test.fnt");
        label->SetFontSize(size);
        add(label);
        return label;
    }
    D_EditBox* box(float width, float fontSize = 0) {
        auto* box = makeControl<D_EditBox>(width, 23.f, 0.f, 0.f, fontSize);
        add(box);
        return box;
    }
    static void type(const std::string& text) {
        hostText(text);
        frames();
    }
    static void backspace() {
        hostBackspace();
        frames();
    }
};

}  // namespace

TEST_F(TextTest, long_texts_in_bitmap_fonts_shrink_until_they_fit) {
    // Each letter is 10 wide. A text wider than 100 is drawn at 0.9, 0.8, … of its size, until it fits.
    struct {
        const char* text;
        float width;
    } cases[] = {{"abcdefghij", 100}, {"abcdefghijklm", 91}, {"abcdefghijklmnopqrs", 95}};
    for (const auto& c : cases) {
        D_Label* text = label(100, 20, 20);
        text->SetText(c.text);
        EXPECT_NEAR(text->getFontContentSize().width, c.width, 0.1) << c.text;
    }
    D_Label* narrow = label(5, 20, 20);
    narrow->SetText("abcdefghijklmnopqrst");
    EXPECT_NEAR(narrow->getFontContentSize().width, 5, 0.1);
}

TEST_F(TextTest, a_word_is_divided_only_if_the_text_would_get_too_small_otherwise) {
    struct {
        const char* text;
        Size drawn;
        bool divided;
    } cases[] = {{"abcdefghij", {90, 18}, false},  // a slightly smaller text is better than a divided word
                 {"abcdefgh-ijkl", {90, 40}, false},
                 {"abcdefghijklmno", {72, 36}, true}};
    for (const auto& c : cases) {
        D_Label* text = label(95, 60, 20);
        text->SetMultline(true);
        text->SetText(c.text);
        EXPECT_EQ(text->getFontContentSize(), c.drawn) << c.text;
        EXPECT_EQ(text->dividesWord(), c.divided) << c.text;
    }
}

TEST_F(TextTest, long_numbers_are_drawn_in_groups_of_three_digits) {
    struct {
        const char *text, *drawn;
    } cases[] = {{"2026/12/24", "2026/12/24"}, {"8.7.2026, 12:00", "8.7.2026, 12:00"},
                 {"-6400", "-6 400"},          {"24600", "24 600"},
                 {"+1234567", "+1 234 567"},   {"84000/120000", "84 000/120 000"},
                 {"Ann12345", "Ann12345"}};
    for (const auto& c : cases) {
        D_Label* text = label(400, 20, 20);
        text->SetText(c.text);
        EXPECT_NEAR(text->getFontContentSize().width, 10.f * float(strlen(c.drawn)), 0.1) << c.text;
        EXPECT_EQ(text->GetText(), c.text);
    }
}

TEST_F(TextTest, a_text_set_while_hidden_is_drawn_when_shown) {
    D_Label* text = label(200, 20, 20);
    text->setVisible(false);
    text->SetText("abcde");
    EXPECT_TRUE(text->children().empty());
    text->setVisible(true);
    ASSERT_EQ(text->children().size(), 1u);
    EXPECT_EQ(text->children()[0]->getContentSize().width, 50);
    text->SetText("");
    EXPECT_EQ(text->children()[0]->getContentSize().width, 0);
}

TEST_F(TextTest, texts_in_outline_fonts_fit_their_label_and_can_wrap) {
    D_Label* text = label(200, 20, 24);
    text->SetBmpFont("");
    text->SetText("one line");
    EXPECT_EQ(text->getFontContentSize().height, 23);  // the font size is reduced to 20
    text->SetText("one line that is much longer than its place");
    EXPECT_NEAR(text->getFontContentSize().width, 200, 0.1);
    text->SetText("one line");
    EXPECT_EQ(text->getFontContentSize().height, 23);
    text->SetMultline(true);
    text->SetText("so many words that they need more than one line of two hundred units");
    EXPECT_GT(text->getFontContentSize().height, 23);
    EXPECT_LE(text->getFontContentSize().width, 200);
}

TEST_F(TextTest, arabic_uses_outline_fonts_until_the_language_changes) {
    g_Lang = Language::Arabic;
    D_Label* text = label(200, 20, 20);
    text->SetText("abc");
    EXPECT_TRUE(g_IsFontTTF);
    EXPECT_FALSE(text->IsBmpFont());
    g_Lang = Language::English;
    text->ReflashFont();
    EXPECT_FALSE(g_IsFontTTF);
    EXPECT_TRUE(text->IsBmpFont());
    EXPECT_EQ(text->getFontContentSize().width, 30);
}

TEST_F(TextTest, letters_missing_in_a_bitmap_font_are_drawn_in_an_outline_font) {
    D_Label* text = label(200, 20, 20);
    text->SetText("\u4e16\u754c");
    EXPECT_NEAR(text->getFontContentSize().width, 40, 2);
    text->SetText("abc");
    EXPECT_EQ(text->getFontContentSize().width, 30);
}

TEST_F(TextTest, right_to_left_lines_do_not_reverse_latin_words_and_numbers) {
    struct {
        std::u32string text, drawn;
    } cases[] = {
        {U"\u0627\u0628 \u062A", U"\u062A \u0628\u0627"},
        {U"\u0627\u0628 Soup 12", U"12 Soup \u0628\u0627"},
        {U"\u0627 (7)", U"(7) \u0627"},
        {U"\u0627\u0628\n\u062A\u062B", U"\u0628\u0627\n\u062B\u062A"},
        {U"", U""},
    };
    for (const auto& c : cases) EXPECT_EQ(D_LabelBMFont::createArialLineStr(c.text), c.drawn);
}

TEST_F(TextTest, labels_are_reused_after_they_were_returned) {
    LabelManager* pool = LabelManager::Instance();
    D_Label* first = pool->Create();
    empty()->GetRoot()->addChild(first);
    first->setScale(3);
    pool->Destory(first);
    EXPECT_FALSE(first->getParent());
    EXPECT_EQ(pool->Create(), first);
    EXPECT_EQ(first->getScale(), 1);
    auto* stranger = makeControl<D_Label>(10.f, 10.f);
    m_frame->GetRoot()->addChild(stranger);
    pool->Destory(stranger);
    EXPECT_FALSE(stranger->getParent());
    EXPECT_NE(pool->Create(), stranger);
    pool->Destory(first);

    // Labels that were taken but aren't shown yet are not given out again.
    D_Label *one = pool->Create(), *other = pool->Create();
    EXPECT_NE(one, other);
    for (D_Label* label : {one, other}) pool->Destory(label);
}

TEST_F(TextTest, typing_stops_at_the_length_limit_without_splitting_a_character) {
    D_EditBox* edit = box(300);
    edit->setInputMaxLength(8);
    tap({10, 10});
    type("a\u00E9\n\U0001F35C!more");  // 1 + 2 + 4 + 1 bytes
    EXPECT_EQ(edit->GetText(), "a\u00E9\U0001F35C!");
    backspace();
    backspace();
    EXPECT_EQ(edit->GetText(), "a\u00E9");
    edit->SetText("abcdefg\u00E9");
    EXPECT_EQ(edit->GetText(), "abcdefg");
    edit->SetNumberOnly(true);
    edit->SetText("");
    type("1a2 3");
    EXPECT_EQ(edit->GetText(), "123");
    // Only the open field receives text.
    tap({500, 500});
    type("4");
    EXPECT_EQ(edit->GetText(), "123");
    edit->SetEditEnable(false);
    tap({10, 10});
    type("4");
    EXPECT_EQ(edit->GetText(), "123");
}

TEST_F(TextTest, the_enter_key_ends_typing_and_presses_the_fields_button) {
    D_EditBox* edit = box(300);
    auto* send = makeControl<D_Canvas>(100.f, 100.f);
    send->SetTouchEnable(true);
    send->setPosition(400, 300);
    m_frame->Append(send, "Send");
    Events events;
    events.listen(send);
    edit->setEnterButton("Send");
    tap({10, 10});
    type("soup\nwith bread");  // pasted
    EXPECT_EQ(events.count(EvtClick), 0);
    type("\n");
    EXPECT_EQ(events.count(EvtClick), 1);
    type("!");
    EXPECT_EQ(edit->GetText(), "soupwith bread");
    send->SetEnabled(false);
    tap({10, 10});
    type("\n");
    EXPECT_EQ(events.count(EvtClick), 1);
}

TEST_F(TextTest, a_menu_over_a_field_gets_the_touch) {
    D_EditBox* edit = box(300);
    auto* menu = makeControl<D_Canvas>(100.f, 23.f);
    menu->SetTouchEnable(true);
    m_frame->Append(menu, "Menu");
    tap({10, 10});
    type("a");
    EXPECT_EQ(edit->GetText(), "");
    tap({200, 10});
    type("b");
    EXPECT_EQ(edit->GetText(), "b");
}

TEST_F(TextTest, a_field_opens_wherever_its_box_is_touched_and_closes_with_any_other_touch) {
    auto* edit = makeControl<D_EditBox>(290.f, 60.f, 14.f, 17.f);
    auto* button = makeControl<D_Canvas>(100.f, 100.f);
    button->SetTouchEnable(true);
    button->setPosition(400, 300);
    constexpr int overOthers = -11;  // like a window with another one open behind it
    empty()->SetEvtPriority(overOthers);
    m_frame->Append(edit, "Box");
    m_frame->Append(button, "Button");
    frames();
    for (Point at : {Point{20, 5}, Point{280, 55}, Point{100, 66}}) {  // the last point is slightly outside
        tap(at);
        type("a");
        tap({450, 350});
        type("b");
    }
    EXPECT_EQ(edit->GetText(), "aaa");
}

TEST_F(TextTest, a_field_is_mirrored_for_languages_read_from_right_to_left) {
    D_EditBox* edit = box(300);
    edit->SetTip("abc");
    const auto& parts = edit->field()->children();
    ASSERT_EQ(parts.size(), 2u);
    const Node* caret = parts[0];
    auto* hint = dynamic_cast<D_Label*>(parts[1]);
    for (auto [language, x, side] :
         {std::tuple{Language::Arabic, 300.f, AlignRight}, {Language::English, 0.f, AlignLeft}}) {
        g_Lang = language;
        m_frame->GetRoot()->ReflashFont();
        EXPECT_EQ(caret->getPositionX(), x);
        EXPECT_EQ(hint->GetHorizontalAlignment(), side);
    }
}

TEST_F(TextTest, a_field_shows_the_end_of_a_long_text) {
    D_EditBox* edit = box(100);
    std::string text(60, 'm');
    edit->SetText(text);
    EXPECT_LE(edit->field()->getContentSize().width, 100);
    size_t shown = edit->field()->Label::getText().size();
    EXPECT_LT(shown, text.size());
    tap({10, 10});
    for (size_t i = 0; i < shown; ++i) backspace();
    EXPECT_EQ(edit->GetText().size(), 60 - shown);
    EXPECT_FALSE(edit->field()->Label::getText().empty());
}

TEST_F(TextTest, a_long_text_scrolls_page_by_page) {
    D_Label* model = label(200, 60, 20);
    model->SetMultline(true);
    QZScrollLabel* text = QZScrollLabel::create(model);
    m_frame->Append(text, "Scroll");
    EXPECT_FALSE(text->SetText("short"));
    text->ScrollStep(true);
    EXPECT_TRUE(text->SetText("1\n2\n3\n4\n5\n6\n7\n8\n9"));  // 180 high
    float top = text->view()->getContentOffset().y;
    EXPECT_FLOAT_EQ(top, -120);
    for (float y : {-60.f, 0.f, 0.f}) {
        text->ScrollStep(true);
        EXPECT_FLOAT_EQ(text->view()->getContentOffset().y, y);
    }
    for (int i = 0; i < 4; ++i) text->ScrollStep(false);
    EXPECT_FLOAT_EQ(text->view()->getContentOffset().y, top);
}
