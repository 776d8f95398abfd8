// Labels and long texts.
#include <cstring>

#include "Classes/Platform/base/Languages.h"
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
    // A label with the font of font/test.fnt: at the size 20, lines are 20 high and letters 10 wide.
    D_Label* label(float width, float height, float fontSize) {
        auto* label = makeControl<D_Label>(width, height);
        label->SetBmpFont("test.fnt");
        label->SetFontSize(fontSize);
        return append(label);
    }
};

}  // namespace

TEST_F(TextTest, long_texts_in_bitmap_fonts_shrink_until_they_fit) {
    // A text wider than its label is drawn at 0.9, 0.8, … of its size, until it fits.
    struct {
        const char* text;
        float width;
    } cases[] = {{"abcdefghij", 100}, {"abcdefghijklm", 130 * 0.7f}, {"abcdefghijklmnopqrs", 190 * 0.5f}};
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
    constexpr float line = 23;  // at a font size of 20, to which the label's height reduces it
    EXPECT_EQ(text->getFontContentSize().height, line);
    text->SetText("one line that is much longer than its place");
    EXPECT_NEAR(text->getFontContentSize().width, 200, 0.1);
    text->SetText("one line");
    EXPECT_EQ(text->getFontContentSize().height, line);
    text->SetMultline(true);
    text->SetText("so many words that they need more than one line of two hundred units");
    EXPECT_GT(text->getFontContentSize().height, line);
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
    text->SetText("\u4e16\u754c");  // two letters, as wide as high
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
    D_Label* label = pool->Create();
    empty()->GetRoot()->addChild(label);
    label->setScale(3);
    pool->Destory(label);
    EXPECT_FALSE(label->getParent());
    EXPECT_EQ(pool->Create(), label);
    EXPECT_EQ(label->getScale(), 1);

    auto* notFromThePool = makeControl<D_Label>(10.f, 10.f);
    m_frame->GetRoot()->addChild(notFromThePool);
    pool->Destory(notFromThePool);
    EXPECT_FALSE(notFromThePool->getParent());
    EXPECT_NE(pool->Create(), notFromThePool);
    pool->Destory(label);

    // Labels that were taken but aren't shown yet are not given out again.
    D_Label *one = pool->Create(), *other = pool->Create();
    EXPECT_NE(one, other);
    for (D_Label* taken : {one, other}) pool->Destory(taken);
}

TEST_F(TextTest, a_long_text_scrolls_page_by_page) {
    constexpr float pageHeight = 60, textHeight = 180;
    D_Label* model = label(200, pageHeight, 20);
    model->SetMultline(true);
    QZScrollLabel* text = QZScrollLabel::create(model);
    append(text);
    constexpr bool forward = true, back = false;
    EXPECT_FALSE(text->SetText("short"));
    text->ScrollStep(forward);
    EXPECT_TRUE(text->SetText("1\n2\n3\n4\n5\n6\n7\n8\n9"));
    const auto offset = [&] { return text->view()->getContentOffset().y; };
    constexpr float top = pageHeight - textHeight;
    EXPECT_FLOAT_EQ(offset(), top);
    for (float y : {top + pageHeight, 0.f, 0.f}) {
        text->ScrollStep(forward);
        EXPECT_FLOAT_EQ(offset(), y);
    }
    for (int i = 0; i < 4; ++i) text->ScrollStep(back);
    EXPECT_FLOAT_EQ(offset(), top);
}
