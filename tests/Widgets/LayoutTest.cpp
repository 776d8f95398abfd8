// Layout files: the places of controls, files that include or inherit others, and damaged files.
#include "Classes/Platform/base/Languages.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_LayoutSwitch.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_Scale9Sprite.h"
#include "WidgetTest.h"

using namespace engine;

namespace {

struct Place {
    std::string path;  // path of a control
    Rect rect;         // position and size in its canvas
};

void expectPlaces(D_Frame* frame, const std::vector<Place>& places) {
    for (const Place& place : places) {
        D_Control* control = frame->GetControl(place.path);
        ASSERT_TRUE(control) << place.path;
        Point at = control->getPosition();
        EXPECT_NEAR(at.x, place.rect.minX(), 0.01) << place.path;
        EXPECT_NEAR(at.y, place.rect.minY(), 0.01) << place.path;
        EXPECT_EQ(control->Width(), int(place.rect.size.width)) << place.path;
        EXPECT_EQ(control->Height(), int(place.rect.size.height)) << place.path;
    }
}

// Tests on a tablet, where a unit of layouts is a pixel.
class LayoutTest : public WidgetTest {
protected:
    ~LayoutTest() override { g_missingControl = {}; }
};
// Tests on a phone of 16:9.
class WideLayoutTest : public WidgetTest {
protected:
    WideLayoutTest() : WidgetTest(1280, 720) {}
};
// Tests on a longer phone, which is as high as the tablet.
class LongLayoutTest : public WidgetTest {
protected:
    LongLayoutTest() : WidgetTest(1706, 768) {}
};

}  // namespace

TEST_F(LayoutTest, controls_are_placed_where_their_layout_says) {
    D_Frame* frame = open("sample.xml");
    expectPlaces(frame, {{"Title", {312, 708, 400, 40}},
                         {"Button", {40, 40, 168, 66}},
                         {"Right", {914, 40, 100, 100}},
                         {"Canvas", {358.4f, 384, 307, 230}},
                         {"Canvas.Square", {10, 10, 58, 58}},
                         {"ListBox", {744, 368, 240, 300}},
                         {"ScrollView", {358.4f, 150, 300, 180}},
                         {"Custom", {600, 40, 80, 80}},
                         {"Custom.Icon", {12, 12, 56, 56}}});
    EXPECT_EQ(frame->GetRoot()->controls().size(), 16u);
    // Controls inside of lists and scroll views can't be found by a path.
    EXPECT_FALSE(frame->GetControl("ListBox.Text"));
    EXPECT_FALSE(frame->GetControl("ScrollView.Far"));
}

TEST_F(WideLayoutTest, in_a_wide_window_layouts_are_scaled_by_its_height) {
    const float scale = D_UI::Instance()->GetScale();
    EXPECT_FLOAT_EQ(scale, 720 / 768.f);
    expectPlaces(open("sample.xml"), {{"Button", {40 * scale, 40 * scale, 157, 61}},
                                      {"Right", {1280 - 93 - 10 * scale, 40 * scale, 93, 93}},
                                      {"Canvas", {448, 360, 384, 216}}});
}

// Nothing is moved on screens that aren't wider than 16:9.
TEST_F(LayoutTest, windows_for_long_phones_are_not_widened_on_a_tablet) {
    D_Frame* frame = open("long.xml");
    expectPlaces(frame, {{"Title", {4, 620, 952, 56}}, {"Tab_2", {400, 600, 160, 60}}});
    EXPECT_EQ(frame->Find<D_ListBox>("Bag")->CellsInRow("Row.Item_%d"), 4u);
}

TEST_F(WideLayoutTest, windows_for_long_phones_are_not_widened_on_ordinary_phones) {
    D_Frame* frame = open("long.xml");
    EXPECT_EQ(frame->Width(), 900);
    expectPlaces(frame, {{"Tab_2", {375, 562.5f, 150, 56}}, {"Left.Coin", {403.625f, 0, 37, 37}}});
}

TEST_F(LongLayoutTest, windows_use_the_width_of_a_long_phone) {
    constexpr float more = 306;  // nine tenths of the width that 16:9 leaves free
    D_Frame* frame = open("long.xml");
    EXPECT_EQ(frame->Width(), 960 + int(more));
    expectPlaces(frame, {{"Title", {4, 620, 952 + more, 56}},
                         {"Tab_1", {0, 600, 160, 60}},
                         {"Tab_2", {400 + more / 2, 600, 160, 60}},
                         {"Tab_3", {800 + more, 600, 160, 60}},
                         {"Card_1", {260 + more / 2, 500, 200, 80}},
                         {"Card_2", {500 + more / 2, 500, 200, 80}},
                         {"Cards", {20, 300, 920 + more, 200}},
                         {"Left", {0, 0, 480 + more, 300}},
                         {"Left.Name", {10, 0, 100, 30}},
                         {"Left.Coin", {430 + more, 0, 40, 40}},
                         {"Right", {480 + more, 0, 480, 300}}});
    EXPECT_EQ(frame->Find<D_ListBox>("Cards")->GetTemplate()->Width(), 100);
    EXPECT_EQ(frame->Find<D_ListBox>("Bag")->CellsInRow("Row.Item_%d"), 7u);
}

TEST_F(LayoutTest, right_and_top_have_precedence_over_other_positions) {
    D_Frame* frame = open("geometry.xml");
    expectPlaces(frame, {{"Odd.Rounded", {0, 0, 151, 100}},
                         {"Odd.ByHeight", {0, 0, 100, 50}},
                         {"Odd.ByWidth", {0, 0, 30, 151}},
                         {"Odd.Centred", {100, 75, 101, 50}},
                         {"Odd.HalfCentred", {100, 20, 101, 50}},
                         {"Right", {914, 648, 100, 100}},
                         {"PartRight", {668, 476, 100, 100}},
                         {"PartLeft", {256, 384, 100, 100}}});
    const Color3 black{0, 0, 0};
    // The colour in the layout lacks a number.
    EXPECT_EQ(frame->Find<D_Label>("TwoColours")->GetColor(), black);
    // Two controls without a name count; an unknown element and a second "Right" don't.
    EXPECT_EQ(frame->GetRoot()->controls().size(), 7u);
}

TEST_F(LayoutTest, layouts_inherit_controls_from_others) {
    D_Frame* frame = open("heir.xml");
    EXPECT_EQ(frame->Width(), 400);
    EXPECT_TRUE(frame->IsPop());
    EXPECT_TRUE(frame->IsInheritCtrl("Inherited"));
    EXPECT_FALSE(frame->IsInheritCtrl("Own"));
    EXPECT_EQ(frame->GetControl("Own")->getPosition().x, 390);
    EXPECT_TRUE(frame->GetControl("Styled.Inherited"));
}

TEST_F(LayoutTest, a_window_has_the_colours_of_its_group) {
    D_Frame* frame = open("moody.xml");
    EXPECT_EQ(frame->Find("Own")->GetBackgroundFile(), "ui/base/row_club.png");
    EXPECT_EQ(frame->Find<D_Image>("Tab")->GetImage().name, "ui/base/tab_club.png");
    EXPECT_EQ(frame->Find<D_Image>("Styled.Tab")->GetImage().name, "ui/base/tab_club.png");
    EXPECT_EQ(frame->Find("Pill")->GetBackgroundFile(), "ui/base/pill.png");
    // A window without colours of its own has those of the layout that it inherits.
    EXPECT_EQ(open("grounds.xml")->Find<D_Image>("Tab")->GetImage().name, "ui/base/tab_fair.png");
}

TEST_F(LayoutTest, a_layout_that_includes_itself_does_not_recurse_for_ever) {
    D_Frame* frame = open("endless.xml");
    EXPECT_TRUE(frame->GetControl("Styled"));
    EXPECT_FALSE(frame->GetControl("Styled.Styled"));
    EXPECT_TRUE(frame->GetControl("Custom"));
}

TEST_F(LayoutTest, frames_are_found_by_name_until_they_are_deleted) {
    EXPECT_FALSE(D_UI::Instance()->LoadFrame("ui/missing.xml"));
    open("base.xml");
    EXPECT_EQ(D_UI::Instance()->GetFrame("Base"), m_frame.get());
    EXPECT_FALSE(D_UI::Instance()->LoadFrame("ui/heir.xml", "Base"));
    m_frame.reset();
    EXPECT_FALSE(D_UI::Instance()->GetFrame("Base"));
}

TEST_F(LayoutTest, a_missing_control_is_reported_and_replaced_by_a_stand_in) {
    std::vector<std::string> missing;
    g_missingControl = [&](const D_Canvas*, const std::string& path) { missing.push_back(path); };
    D_Frame* frame = open("base.xml");
    frame->Find<D_Label>("Panel.Text")->SetText("nobody sees this");
    auto* list = frame->Find<D_ListBox>("List");
    list->Append()->Find<D_Label>("Name")->SetText("nor this");
    EXPECT_EQ(frame->Find("Inherited"), frame->GetControl("Inherited"));
    EXPECT_THAT(missing, testing::ElementsAre("Panel.Text", "List"));
}

// In "turned.xml", texts are at the left; in its copies in "arab/" and "left/" at the right and at the left.
TEST_F(LayoutTest, a_frame_is_mirrored_for_languages_read_from_right_to_left) {
    D_UI::Instance()->SetLayoutFolder("ui/");
    D_Frame* frame = open("turned.xml");
    auto* list = frame->Find<D_ListBox>("List");
    list->Append();
    const auto expectText = [&](float x, float markX) {
        EXPECT_EQ(frame->Find("Panel.Text")->getPositionX(), x);
        EXPECT_EQ(list->Data(0)->Find("Text")->getPositionX(), x);
        EXPECT_EQ(frame->Find("Part.Mark")->getPositionX(), markX);
    };
    const auto switchTo = [&](int language) {
        g_Lang = uint8_t(language);
        D_LayoutSwitch::SwitchLayout("turned.xml", frame);
    };
    switchTo(Language::French);
    expectText(10, 5);
    switchTo(Language::Arabic);
    expectText(140, 55);
    EXPECT_EQ(frame->Find<D_Label>("Panel.Text")->GetHorizontalAlignment(), AlignRight);
    // It also changes back if another language was chosen in between.
    g_Lang = Language::English;
    switchTo(Language::French);
    expectText(10, 5);
}

TEST_F(LayoutTest, a_new_frame_is_mirrored_as_soon_as_it_is_created) {
    D_UI::Instance()->SetLayoutFolder("ui/");
    g_Lang = Language::Arabic;
    m_frame.reset(D_LayoutSwitch::CreateFrame("turned.xml"));
    EXPECT_EQ(m_frame->Find("Panel.Text")->getPositionX(), 140);
    EXPECT_EQ(m_frame->Find("Part.Mark")->getPositionX(), 55);
}

TEST_F(LayoutTest, a_frame_written_and_read_again_is_the_same) {
    const std::string path = testing::TempDir() + "written.xml";
    D_Frame* frame = open("sample.xml");
    std::vector<Place> places;
    for (const D_Control* control : frame->GetRoot()->controls())
        if (control->geometry.relative == 0)
            places.push_back({control->GetName(),
                              {control->getPosition(), {float(control->Width()), float(control->Height())}}});
    constexpr bool relative = false, compact = false;
    ASSERT_TRUE(frame->Export(path, relative, compact));
    const std::unique_ptr<D_Frame> again(D_Frame::createWithFile(path));
    ASSERT_TRUE(again);
    expectPlaces(again.get(), places);
    EXPECT_TRUE(dynamic_cast<D_Scale9Sprite*>(again->GetRoot()->children().front()));  // the panel was kept
    EXPECT_EQ(again->Find<D_Label>("Label")->GetText(), frame->Find<D_Label>("Label")->GetText());
}
