// The sizes of texts, on which screens depend, and that texts are drawn.
#include "engine/base/WholeWords.h"
#include "engine/files/Files.h"
#include "engine/render/Image.h"
#include "engine/scene/Host.h"
#include "engine/text/Alignment.h"
#include "engine/text/BitmapLabel.h"
#include "engine/text/Label.h"
#include "engine/text/TextField.h"
#include "engine/text/TextLayout.h"
#include "tests/support/Assets.h"
#include "tests/support/SurfaceTest.h"

namespace {

using namespace engine;

constexpr float lineHeight = 23;  // of texts of size 20

struct LabelTest : ShippedFonts, EngineTest {
    ~LabelTest() override { setWholeWords(""); }
};
struct LabelDrawingTest : ShippedFonts, SurfaceTest {};

TEST_F(LabelTest, a_label_knows_its_size_at_once) {
    Label* label = Label::create("", "Arial", 20);
    EXPECT_EQ(label->getContentSize(), (Size{0, lineHeight}));  // an empty text has the height of a line
    label->setText("Tilda");
    const Size latin = label->getContentSize();
    EXPECT_GT(latin.width, 30);
    EXPECT_EQ(latin.height, lineHeight);
    label->setText("蒂尔达");
    EXPECT_EQ(label->getContentSize().height, lineHeight);
    EXPECT_GT(label->getContentSize().width, 55);
    label->setText("Tilda\nTilda");
    EXPECT_EQ(label->getContentSize(), (Size{latin.width, 2 * lineHeight}));
    label->setFontSize(21);
    EXPECT_EQ(label->getContentSize().height, 2 * 25);  // 24.15, rounded up

    label->setFontSize(20);
    label->setText("Tilda");
    label->setDimensions({300, 0});
    EXPECT_EQ(label->getContentSize(), latin);
    label->setDimensions({300, 100});
    EXPECT_EQ(label->getContentSize(), (Size{300, 100}));
    label->setDimensions({});
    label->setText("Tilda  ");
    EXPECT_GT(label->getContentSize().width, latin.width + 8);  // the cursor is placed after the spaces
}

TEST_F(LabelTest, lines_break_between_words_or_between_chinese_characters) {
    struct {
        const char* text;
        float width;
        int lines;
    } cases[] = {
        {"one two three", 0, 1},          {"one two three", 100, 2}, {"unbreakablelongword", 130, 2},
        {"漢字漢字漢字漢字漢字", 100, 2}, {"one\n\ntwo", 100, 3},    {"", 100, 1},
    };
    for (const auto& c : cases) {
        Label* label = Label::create(c.text, "Arial", 20);
        label->setDimensions({c.width, 0});
        EXPECT_EQ(label->getContentSize().height, lineHeight * float(c.lines)) << c.text;
        EXPECT_TRUE(c.width == 0 || label->getContentSize().width <= c.width) << c.text;
    }
}

TEST_F(LabelTest, chinese_lines_break_between_words_and_never_hold_a_single_character) {
    setWholeWords("召喚 英雄 大明燈");
    struct {
        const char* text;
        std::vector<int> lines;  // the number of letters in each; five would fit
    } cases[] = {
        {"先蓋一座召喚鐘", {4, 3}}, {"一二三四英雄的家", {4, 4}},
        {"要等待3天才行", {3, 4}},  // a counted noun stays with its number
        {"一二三四「好」", {4, 3}}, {"一二三四五六", {3, 3}},
        {"一二三大明燈", {3, 3}},
    };
    for (const auto& c : cases) {
        std::vector<int> lines;
        constexpr float fontSize = 20;
        for (const PlacedGlyph& glyph : TextLayout::make(c.text, fontSize, 5 * fontSize).glyphs) {
            lines.resize(size_t(glyph.line) + 1);
            ++lines.back();
        }
        EXPECT_EQ(lines, c.lines) << c.text;
    }
}

TEST_F(LabelTest, numbers_after_arabic_words_keep_their_signs_in_place) {
    constexpr float fontSize = 20, unlimited = 0;
    for (const char* number : {"+20", "-15", "12%"}) {
        const auto alone = TextLayout::make(number, fontSize, unlimited).glyphs;
        const auto sentence = TextLayout::make(std::string("الضرر ") + number, fontSize, unlimited).glyphs;
        ASSERT_GT(sentence.size(), alone.size());
        // Glyphs are listed from the left, where the last word of an Arabic sentence is.
        for (size_t i = 0; i < alone.size(); ++i) {
            EXPECT_EQ(sentence[i].glyph, alone[i].glyph) << number;
            EXPECT_EQ(sentence[i].x, alone[i].x) << number;
        }
    }
}

struct BitmapLabelTest : LabelTest {
    BitmapLabel* label = BitmapLabel::create("Hello", "font/font_2.fnt", 0, TextAlignment::Left);
    const Size one = label->getContentSize();  // size of a single "Hello"
};

TEST_F(BitmapLabelTest, long_lines_wrap_between_words) {
    EXPECT_FALSE(BitmapLabel::create("text", "font/none.fnt", 0, TextAlignment::Left));
    label->setText("Hello Hello Hello");
    label->setMaxWidth(one.width * 1.5f);
    EXPECT_EQ(label->getContentSize(), (Size{one.width, one.height * 3}));
    label->setText("Hello\n+ 50 %");
    const Size whole = label->getContentSize();
    label->setText("Hello + 50 %");
    EXPECT_EQ(label->getContentSize(), whole);  // a number keeps its sign
}

TEST_F(BitmapLabelTest, centred_texts_have_lines_of_similar_length) {
    label->setMaxWidth(one.width * 3.5f);
    label->setText("Hello Hello Hello Hello");
    EXPECT_GT(label->getContentSize().width, one.width * 3);
    label->setAlignment(TextAlignment::Centre);
    EXPECT_EQ(label->getContentSize().height, one.height * 2);
    EXPECT_LT(label->getContentSize().width, one.width * 2.5f);
}

TEST_F(BitmapLabelTest, words_are_divided_only_if_the_label_allows_it) {
    label->setMaxWidth(one.width * 1.5f);
    label->setText("HelloHelloHello");
    EXPECT_EQ(label->getContentSize().height, one.height);
    label->setBreakAnywhere(true);
    EXPECT_GT(label->getContentSize().height, one.height);
    EXPECT_LE(label->getContentSize().width, one.width * 1.5f);
    label->setText("HelloHello");  // divided between syllables, with a hyphen
    EXPECT_EQ(label->getContentSize().height, one.height * 2);
    EXPECT_GT(label->getContentSize().width, one.width);
}

TEST_F(BitmapLabelTest, making_lines_equally_long_divides_no_word_that_fits) {
    label->setText("Hello-i-Hello");
    const Size whole = label->getContentSize();
    label->setAlignment(TextAlignment::Centre);
    label->setBreakAnywhere(true);
    label->setMaxWidth(whole.width * 1.05f);
    label->setText("i i Hello-i-Hello Hello");
    EXPECT_EQ(label->getContentSize(), (Size{whole.width, whole.height * 3}));
}

TEST_F(LabelTest, a_text_field_may_be_removed_while_text_is_entered) {
    struct Listener : Ref, TextFieldDelegate {
        std::function<bool()> typed = [] { return false; };
        bool onTextFieldInsertText(TextField*, const char*, int) override { return typed(); }
    } listener;
    TextField* field = TextField::create("Arial", 20);
    scene->addChild(field);
    field->setDelegate(&listener);
    field->attachWithIME();
    hostText("añ漢");
    hostBackspace();
    frame();
    EXPECT_EQ(field->getText(), "añ");
    listener.typed = [] { return true; };  // handled
    hostText("b");
    frame();
    EXPECT_EQ(field->getText(), "añ");
    listener.typed = [&] { return field->remove(), false; };
    hostText("c");
    hostText("d");
    frame();
    EXPECT_FALSE(TextInput::attached());
}

TEST_F(LabelDrawingTest, letters_are_drawn_inside_their_line) {
    Label* label = Label::create("Ág雾", "Arial", 40);  // this text is 46 units high
    label->setAnchor({0, 0});
    label->setPosition(100, 100);
    label->setColor({0, 255, 0});
    scene->addChild(label);
    frame();
    // Finds the edges of what is drawn.
    Image* picture = hostPicture();
    int left = picture->getWidth(), right = 0, top = 0, bottom = picture->getHeight();
    for (int row = 0; row < picture->getHeight(); ++row)
        for (int x = 0; x < picture->getWidth(); ++x) {
            const uint8_t* color = picture->pixels() + size_t(row) * picture->rowBytes() + size_t(x) * 3;
            EXPECT_EQ(color[0] + color[2], 0);  // neither red nor blue
            if (color[1] < 128) continue;
            const int y = picture->getHeight() - 1 - row;
            left = std::min(left, x);
            right = std::max(right, x);
            bottom = std::min(bottom, y);
            top = std::max(top, y);
        }
    EXPECT_NEAR(left, 101, 3);
    EXPECT_NEAR(right, 100 + label->getContentSize().width, 5);
    EXPECT_GE(bottom, 100);
    EXPECT_LT(bottom, 106);  // the tail of the g
    EXPECT_LE(top, 147);
    EXPECT_GT(top, 132);  // the accent is drawn, too
}

}  // namespace
