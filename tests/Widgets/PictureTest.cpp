// Images, bars, timers and scrolling views.
#include "Classes/Platform/base/Languages.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ProgressEx.h"
#include "Classes/Widgets/D_ScrollView.h"
#include "Classes/Widgets/D_ScrollViewEx.h"
#include "Classes/Widgets/D_TimerImage.h"
#include "Classes/Widgets/ProgressManager.h"
#include "WidgetTest.h"
#include "engine/render/NineSlice.h"
#include "engine/render/Sprite.h"

using namespace engine;

namespace {

class PictureTest : public WidgetTest {};

constexpr const char* wide = "ui/base/button.png";  // 96 x 66
constexpr const char* coin = "ui/base/coin.png";    // 48 x 48
constexpr Color3 untinted{255, 255, 255};

}  // namespace

TEST_F(PictureTest, the_size_mode_decides_how_a_picture_fits_its_control) {
    auto* image = add<D_Image>(192.f, 192.f);
    image->SetImage(ImgFile, wide);
    struct {
        D_ImgSizeMode mode;
        float scaleX, scaleY;
        Point place;  // position of the picture in the control
    } cases[] = {
        {SizeFit, 2, 2, {0, 30}}, {SizeNatural, 1, 1, {48, 63}}, {SizeStretch, 2, 192 / 66.f, {0, 0}}};
    for (const auto& c : cases) {
        image->SetSizeMode(c.mode);
        EXPECT_FLOAT_EQ(image->sprite()->getScaleX(), c.scaleX);
        EXPECT_FLOAT_EQ(image->sprite()->getScaleY(), c.scaleY);
        EXPECT_NEAR((image->sprite()->getPosition() - c.place).length(), 0, 0.01);
    }
}

TEST_F(PictureTest, a_picture_is_loaded_only_while_it_is_visible) {
    auto* image = add<D_Image>(50.f, 50.f);
    image->setVisible(false);
    image->SetImage(ImgFile, coin);
    EXPECT_FALSE(image->sprite());
    image->setVisible(true);
    EXPECT_TRUE(image->sprite());
    m_frame->SetVisible(false);
    EXPECT_FALSE(image->sprite());
    m_frame->SetVisible(true);
    EXPECT_TRUE(image->sprite());
    image->SetImage(ImgFile, "ui/base/missing.png");
    EXPECT_EQ(image->GetImage().name, "");
    image->SetImage(ImgFile, "");
    EXPECT_FALSE(image->sprite());
}

TEST_F(PictureTest, after_its_animation_an_image_shows_its_own_picture_again) {
    const std::string first = "ui/base/pill.png", second = "ui/base/row.png";
    auto* image = add<D_Image>(50.f, 50.f);
    image->SetImage(ImgFile, coin);
    for (const std::string& frame : {first, second}) image->AppendAnimFrame(ImgFile, frame);
    int ended = 0;
    Events owner;
    constexpr int passes = 2;
    const auto play = [&] { image->PlayAnim(bind(&owner, [&](D_Control*) { ++ended; }), passes); };
    play();
    std::vector<std::string> shown;
    for (int i = 0; i < 6; ++i) {
        frames();
        shown.push_back(image->GetImage().name);
    }
    // Between the passes, the last frame is shown twice as long.
    EXPECT_THAT(shown, testing::ElementsAre(first, second, second, first, second, coin));
    EXPECT_EQ(ended, 1);

    // Leaving the scene ends the animation.
    play();
    frames();
    m_frame->SetVisible(false);
    m_frame->SetVisible(true);
    frames(5);
    EXPECT_EQ(image->GetImage().name, coin);
    EXPECT_EQ(ended, 1);
}

TEST_F(PictureTest, a_grey_image_regains_its_colours_with_a_new_picture) {
    auto* image = add<D_Image>(50.f, 50.f);
    image->SetBackground(ImgFile, "ui/base/row.png");
    auto* ground = dynamic_cast<TintedNode*>(image->children()[0]);
    ASSERT_TRUE(ground);
    image->SetImage(ImgFile, coin);
    image->SetGray(true);
    EXPECT_TRUE(image->IsGray());
    EXPECT_NE(ground->getColor(), untinted);
    image->SetImage(ImgFile, wide);
    EXPECT_FALSE(image->IsGray());
    EXPECT_EQ(ground->getColor(), untinted);
}

TEST_F(PictureTest, bars_are_filled_in_proportion_to_their_value) {
    auto* bar = add<D_ProgressEx>(96.f, 66.f);
    bar->SetContentImage(ImgFile, wide);
    struct {
        int value, maximum;
        float width;
    } cases[] = {{50, 100, 48}, {-5, 100, 0}, {150, 100, 96}, {5, 0, 0}};
    auto shownWidth = [&] { return static_cast<Node*>(bar->children()[0])->getContentSize().width; };
    for (const auto& c : cases) {
        bar->SetMaximum(c.maximum);
        bar->SetContentValue(c.value);
        EXPECT_FLOAT_EQ(shownWidth(), c.width) << c.value;
    }
}

TEST_F(PictureTest, an_image_can_show_a_part_of_its_picture) {
    auto* image = add<D_Image>(96.f, 66.f);
    image->SetImage(ImgFile, wide);
    const auto shownWidth = [&] { return image->sprite()->getContentSize().width; };
    image->SetRatio(1, 4);
    EXPECT_FLOAT_EQ(shownWidth(), 24);
    g_Lang = Language::Arabic;  // the image fills from the right
    image->SetRatio(1, 4);
    EXPECT_FLOAT_EQ(image->sprite()->getPositionX(), 72);
    EXPECT_FLOAT_EQ(image->sprite()->getTextureRect().minX(),
                    0.75f * float(image->sprite()->getTexture()->getWidth()));
    g_Lang = Language::English;
    image->SetRatio(1, 4);
    image->setVisible(false);  // a hidden picture can release its texture and load it again
    image->releaseTexture();
    image->setVisible(true);
    image->reloadTexture();
    EXPECT_FLOAT_EQ(shownWidth(), 24);
    image->SetRatio(1, 0);
    EXPECT_FLOAT_EQ(shownWidth(), 0);
}

TEST_F(PictureTest, a_layered_bar_reaches_its_value_in_eighty_frames) {
    auto* bar = add<D_Progress>(100.f, 20.f);
    bar->AppendContent(ImgFile, wide);
    bar->SetMaximum(100);
    constexpr bool animated = true;
    bar->SetContentValue(100, animated);
    const auto shownPart = [&] { return bar->layers()[0].node->getScaleX(); };
    frames(40);
    EXPECT_NEAR(shownPart(), 0.5, 0.02);
    frames(42);
    EXPECT_FLOAT_EQ(shownPart(), 1);
    bar->SetContentValue(150);
    EXPECT_EQ(bar->GetCurrentValue(), 100);
    bar->ModifyContentValue(-130);
    EXPECT_EQ(bar->GetCurrentValue(), -30);
    bar->SetMaximum(0);
    EXPECT_FLOAT_EQ(shownPart(), 0);
}

TEST_F(PictureTest, a_cool_down_calls_its_handler_once) {
    auto* timer = add<D_TimerImage>(50.f, 50.f);
    timer->SetImage(ImgFile, coin);
    int ended = 0;
    Events owner;
    timer->RunCDTime(1, bind(&owner, [&](D_Control*) { ++ended; }));
    frames(FramesPerSecond / 2);
    EXPECT_NEAR(timer->getPercentage(), 50, 5);
    EXPECT_EQ(ended, 0);
    frames(FramesPerSecond);
    EXPECT_FLOAT_EQ(timer->getPercentage(), 0);
    EXPECT_EQ(ended, 1);
}

TEST_F(PictureTest, scrolling_views_stay_inside_their_content) {
    auto* view = add<D_ScrollView>(300.f, 200.f);
    view->setViewContentSize({600, 400});
    auto* pin = makeControl<D_Canvas>(1.f, 1.f);
    pin->setPosition(300, 200);
    view->Append(pin, "Pin");
    view->CameraMoveTo({300, 200});
    EXPECT_EQ(pin->toWorld({0, 0}), (Point{150, 100}));
    view->CameraMoveTo({600, 400});
    EXPECT_EQ(pin->toWorld({0, 0}), (Point{0, 0}));
}

TEST_F(PictureTest, unless_it_is_forced_only_content_taller_than_its_view_scrolls) {
    auto* content = add<D_ScrollViewEx>(300.f, 400.f);
    const auto scrolls = [&](E_Bounce_Type type, float viewHeight) {
        content->setViewSize({310, viewHeight});
        content->SetBounceType(type);
        return content->IsScrollable();
    };
    EXPECT_TRUE(scrolls(BounceAuto, 300));
    EXPECT_FALSE(scrolls(BounceAuto, 400));
    EXPECT_FALSE(scrolls(BounceOff, 300));
    EXPECT_TRUE(scrolls(BounceOn, 400));
}

TEST_F(PictureTest, reused_bars_have_the_new_size) {
    ProgressManager* pool = ProgressManager::Instance();
    D_Progress* bar = pool->Create(100, 10);
    empty()->GetRoot()->addChild(bar);
    pool->Destory(bar);
    EXPECT_EQ(pool->Create(50, 20), bar);
    EXPECT_EQ(bar->Width(), 50);
    EXPECT_FALSE(bar->getParent());
    pool->Destory(bar);
}
